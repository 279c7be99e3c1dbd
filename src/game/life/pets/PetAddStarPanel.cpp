// A pet as it looks with each of its stars, and the tokens that the next one takes.

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetLook.h"
#include "game/life/pets/PetNews.h"

namespace {
// ShowPet has to come first, as it fills m_pet and m_row for the other methods. If it can't, the
// panel closes, and the Closing checks keep later taps away from the empty records.
class PetAddStarPanel : public BaseDialog {
public:
    void ShowPet(int petid);
    void ClickAddStarBtn();
    void ClickLeftBtn() { ShowLevel(m_showLevel - 1); }
    void ClickRightBtn() { ShowLevel(m_showLevel + 1); }

private:
    void ShowLevel(int star);
    void ShowProgress();

    Rec<PetData> m_pet;
    Rec<PetConfig> m_row;
    // The star that is looked at, which the arrows move; the pet's own star is in m_pet.
    int m_showLevel = 1;
};
}
COMPONENT(PetAddStarPanel, BaseDialog, ShowPet, ClickAddStarBtn, ClickLeftBtn, ClickRightBtn);

// The album's pet can be looked at before it's there.
void PetAddStarPanel::ShowPet(int petid) {
    PetSystemCtl& pets = PetSystemCtl::Instance();
    m_pet = pets.data->GetPetDataById(petid);
    // A pet that the player's data doesn't have is shown with the record of the activity's pet.
    if (!m_pet)
        m_pet = pets.GetActvityOpenPetId();
    m_row = PetConfig::Of(petid);
    if (!m_pet || !m_row)
        return CloseAction();
    At<Label>("view/name").SetText(m_row->Name());
    ShowLevel(m_pet->StarShown());
}

void PetAddStarPanel::ShowLevel(int star) {
    if (Closing())  // perhaps because nobody is there
        return;
    // Keeps the arrows and a pet without a star within the looks there are: 0 is shown as 1.
    m_showLevel = std::clamp(star, 1, PetData::kFullStar);
    At<Object>("view/left").SetActive(m_showLevel > 1);
    At<Object>("view/right").SetActive(m_showLevel < PetData::kFullStar);
    PetLook::ShowStars(At<Object>("view/stars"), m_showLevel);
    At<Figure>("view/pet").SetData(m_row->Figure(m_showLevel));
    At<Figure>("view/pet").Play(0, "z-jie", true);
    ShowProgress();
}

void PetAddStarPanel::ShowProgress() {
    bool isThere = m_pet->star > 0 && !m_pet->limitflag, full = m_pet->star >= PetData::kFullStar;
    At<Object>("view/full").SetActive(full);
    At<Object>("view/notYet").SetActive(!isThere);
    // Tokens count towards the pet's own next star, so the bar is hidden while another star is
    // looked at.
    bool shown = !m_pet->limitflag && !full && m_showLevel == m_pet->StarShown();
    At<Object>("view/progress").SetActive(shown);
    if (!shown)
        return;
    int need = m_pet->ChipsForStar();
    At<Image>("view/progress/icon").SetPicture(PetLook::TokenOf(m_pet->petid));
    // The bar stops at full while the text goes on: 30 tokens of 20 give 1 and "30/20". The casts
    // keep the division from dropping the fraction.
    At<Slider>("view/progress/bar").SetValue(std::min(1.f, float(m_pet->chipnum) / float(need)));
    At<Label>("view/progress/bar/text").SetText(ToText(m_pet->chipnum) + "/" + ToText(need));
}

void PetAddStarPanel::ClickAddStarBtn() {
    if (Closing() || m_pet->limitflag || m_pet->star >= PetData::kFullStar)
        return;
    // When the star isn't granted, the fair is offered, and neither news nor events follow.
    if (!PetSystemCtl::Instance().AddStar(*m_pet))
        return PetLook::OfferFair(*this);
    // The part is empty if the window didn't open; the star counts all the same.
    if (auto news = PartOf<PetAddStarSuccess>(DialogManager::Call("OpenPetSystemDlg", "PetAddStarSuccess")))
        news->petId = m_pet->petid;
    // Goes to the new star, wherever the player had been looking, and so renews the progress as
    // well.
    ShowLevel(m_pet->star);
    EventManager::dispatchEvent(EventType::UPDATEPETPANEL);
    EventManager::dispatchEvent(EventType::UPDATEPETRED);
}
