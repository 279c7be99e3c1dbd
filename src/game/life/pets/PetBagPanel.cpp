// The pets' tokens, and what is missing to each one's next star.

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Effects.h"
#include "engine/widgets/Slider.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/life/pets/PetLook.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"

namespace {
// A dialog whose perches are already laid out, each named after the id of its pet. InitUI goes
// through them, UpdateItem fills in one entry, and ClickItem decides where a touch leads: to the
// sale of a spare token, to the fair or to the star panel.
class PetBagPanel : public BaseDialog {
public:
    void InitUI() override;

private:
    float Grow();
    void UpdateItem(Object& entry, int petid);
    void ClickItem(Object& entry, int petid);
};

// A pet with all its stars has no use for tokens: one of them becomes coins.
class PetFullStar : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtnEvent();

    int petId = 0;
    // ClickBtnEvent calls this without asking whether it is set, so whoever opens the dialog has
    // to give one.
    std::function<void()> callBack;
};
}
COMPONENT(PetBagPanel, BaseDialog);
COMPONENT(PetFullStar, BaseDialog, ClickBtnEvent);

static Rec<PetData> PetOf(int petid) { return PetSystemCtl::Instance().data->GetPetDataById(petid); }

// Whoever hasn't been met is a shadow on their branch.
void PetBagPanel::InitUI() {
    if (!PetSystemCtl::Instance().data)
        return CloseAction();
    // Once only: Grow moves things down from where they stand, so a second call would lower them
    // again.
    const float size = Grow();
    const auto known = PetSystemCtl::Instance().data->GetCanEggPets();
    for (Object* perch : At<Object>("view/perches").Children()) {
        const int petid = ToInt(perch->Name());
        perch->Find("seat")->SetLocalScale(size);
        perch->Find("away")->SetLocalScale(size);
        Image& picture = perch->At<Image>("seat/pet");
        picture.SetPicture("UIIcon/pet_" + perch->Name());
        // Everyone starts as a shadow. UpdateItem lifts the colour once the pet has a star, so one
        // that can be drawn at the fair but hasn't come yet stays dark.
        picture.SetFlat(Color::Hex("#5F8A55"), 1);
        perch->Get<Button>()->SetInteractive(Holds(known, petid));
        if (!Holds(known, petid))
            continue;
        UpdateItem(*perch, petid);
        perch->Get<Button>()->clicked.Listen(this, [=, this] { ClickItem(*perch, petid); });
    }
}

// A higher screen has the branches further apart, and larger pets on them. The uppermost ones keep their heads below the title.
float PetBagPanel::Grow() {
    constexpr float kApart = 250, kLarger = 0.36f, kLower = 56;
    // With a view 125 higher than the design, part is 0.5: the upper things go down by 28 and the
    // pets grow to 1.18. From 250 on it stays at 1, and a lower view changes nothing.
    const float part = std::clamp((m_baseView->Size().y - Canvas::designSize.y) / kApart, 0.f, 1.f);
    for (Object* branch : At<Object>("view/high").Children())
        branch->SetLocalPosition(branch->LocalPosition() - Vec3(0, kLower * part));
    for (Object* perch : At<Object>("view/perches").Children())
        if (perch->AnchorMin().y == 1)
            perch->SetLocalPosition(perch->LocalPosition() - Vec3(0, kLower * part));
    return 1 + kLarger * part;
}

void PetBagPanel::UpdateItem(Object& entry, int petid) {
    const Color kEnough = Color::Hex("#1A8A0D"), kNone = Color::Hex("#FFF8E9"), kBrown = Color::Hex("#6B3F1D");
    constexpr int kToSpare = 171002, kHeavy = 12028;
    Rec<PetData> pet = PetOf(petid);
    const int need = pet->ChipsForStar();
    // A full pet is never ready, however many tokens it has left; those are the spare ones.
    const bool full = pet->star >= PetData::kFullStar, ready = !full && pet->chipnum >= need;
    if (pet->star > 0)
        entry.At<Image>("seat/pet").SetFlat({}, 0);
    entry.Find("away")->SetActive(pet->star == 0);
    if (petid == kHeavy)
        At<Object>("view/creaks").SetActive(pet->star > 0);
    entry.Find("ready")->SetActive(ready);
    // After InitUI this runs again only when a full pet has sold a token, and a full pet isn't
    // ready, so the effect isn't added twice.
    if (ready)
        entry.Find("seat")->Add<Beckoning>();
    Object& saved = *entry.Find("saved");
    saved.SetActive(true);
    saved.At<Image>("sign").SetPicture(ready ? "skin/card_done" : "skin/card");
    saved.At<Label>("name").SetText(Texts::Of(PetConfig::Of(petid)->nameid));
    saved.At<Image>("icon").SetPicture(PetLook::TokenOf(petid));
    PetLook::ShowStars(*saved.Find("stars"), pet->star);
    // Nothing needed counts as a full bar, which also avoids a division by 0. 15 tokens of 20 give
    // 0.75, and 30 of 20 stay at 1.
    saved.At<Slider>("bar").SetValue(need ? std::min(1.f, float(pet->chipnum) / float(need)) : 1);
    Label& text = saved.At<Label>("bar/text");
    const bool enough = pet->chipnum >= need;
    text.SetText((enough ? ToText(pet->chipnum) : "<color=#D0100C>" + ToText(pet->chipnum) + "</color>") + "/" + ToText(need));
    text.SetColor(enough ? Color() : kBrown);
    text.SetOutline(enough ? kEnough : kNone, 2);
    saved.Find("spare")->SetActive(full && pet->chipnum > 0);
    saved.At<Label>("spare/text").SetText(Replace(Texts::Of(kToSpare), "|param1|", ToText(pet->chipnum)));
}

void PetBagPanel::ClickItem(Object& entry, int petid) {
    Rec<PetData> pet = PetOf(petid);
    if (Closing())
        return;
    if (pet->star >= PetData::kFullStar && pet->chipnum > 0) {
        if (auto trade = PartOf<PetFullStar>(DialogManager::Call("OpenPetSystemDlg", "PetFullStar"))) {
            trade->petId = petid;
            // The entry is held as a Ref and asked for first, since the sale may come when it is
            // gone.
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
    // A sale that SellChip turns down leaves the dialog open, and no coins fly.
    if (Closing() || !PetSystemCtl::Instance().SellChip(*PetOf(petId)))
        return;
    FlyingReward::FlyGoldItem(ItemIds::coins, At<Object>("view/icon").Position(), PetSystemCtl::kChipWorth);
    callBack();
    CloseAction();
}
