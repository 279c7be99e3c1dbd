// The pets' tokens, and what is missing to each one's next star.

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/life/pets/PetLook.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"

namespace {
class PetBagPanel : public BaseDialog {
public:
    void InitUI() override;

private:
    void UpdateItem(Object& entry, int petid);
    void ClickItem(Object& entry, int petid);
};

// A pet with all its stars has no use for tokens: one of them becomes coins.
class PetFullStar : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtnEvent();

    int petId = 0;
    std::function<void()> callBack;
};
}
COMPONENT(PetBagPanel, BaseDialog);
COMPONENT(PetFullStar, BaseDialog, ClickBtnEvent);

static Rec<PetData> PetOf(int petid) { return PetSystemCtl::Instance().data->GetPetDataById(petid); }

void PetBagPanel::InitUI() {
    auto pets = PetSystemCtl::Instance().data->GetCanEggPets();
    std::ranges::sort(pets);
    Object* content = At<Object>("view/list").Find("content");
    Object* model = content->ChildAt(0);
    for (int petid : pets) {
        Object* entry = model->Copy(content);
        UpdateItem(*entry, petid);
        entry->Get<Button>()->clicked.Listen(this, [=, this] { ClickItem(*entry, petid); });
    }
    model->Destroy();
}

void PetBagPanel::UpdateItem(Object& entry, int petid) {
    const Color kShort = Color::Hex("#FF6A5C");
    Rec<PetData> pet = PetOf(petid);
    int need = pet->ChipsForStar();
    entry.Find("icon")->Get<Image>()->SetPicture(PetLook::TokenOf(petid));
    PetLook::ShowStars(*entry.Find("stars"), pet->star);
    entry.Find("bar")->Get<Slider>()->SetValue(need ? std::min(1.f, float(pet->chipnum) / float(need)) : 1);
    auto text = entry.Find("bar/text")->Get<Label>();
    text->SetText(ToText(pet->chipnum) + "/" + ToText(need));
    text->SetColor(pet->chipnum >= need ? Color() : kShort);
}

void PetBagPanel::ClickItem(Object& entry, int petid) {
    Rec<PetData> pet = PetOf(petid);
    if (Closing())
        return;
    if (pet->star >= PetData::kFullStar && pet->chipnum > 0) {
        if (auto* trade = PartOf<PetFullStar>(DialogManager::Call("OpenPetSystemDlg", "PetFullStar"))) {
            trade->petId = petid;
            trade->callBack = [this, entry = Ref<Object>(&entry), petid] {
                if (entry)
                    UpdateItem(*entry, petid);
            };
        }
    } else if (pet->chipnum < pet->ChipsForStar()) {
        PetLook::OfferFair(*this);
    } else {
        CloseAction();
        if (Object* stars = DialogManager::Call("OpenPetSystemDlg", "PetAddStarPanel"))
            stars->Send("ShowPet", petid);
    }
}

void PetFullStar::InitUI() { At<Image>("view/icon").SetPicture(PetLook::TokenOf(petId)); }

void PetFullStar::ClickBtnEvent() {
    if (Closing() || !PetSystemCtl::Instance().SellChip(*PetOf(petId)))
        return;
    FlyingReward::FlyGoldItem("2015", At<Object>("view/icon").Position(), PetSystemCtl::kChipWorth);
    callBack();
    CloseAction();
}
