/*
 * Shows the family picture with the gifts that its pieces bring. InitUI hands the gift row two
 * functions that look up a gift by its step number, so the steps have to keep the order of
 * PictureGifts. Once the panel is up, a coroutine uncovers the pieces in the event's unseen list
 * one by one and then refreshes the gifts.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/events/foodstall/FamilyPicture.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

static FoodActEvent& Supper() { return FoodActEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFoodPintu", {
    .layout = "FoodPintu", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The family picture and what its pieces bring. Those that have just been won come before the player's eyes.
class FoodPintu : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override { Start(ShowNew()); }
    void ClickGetReward() { m_gifts->TakeAll(); }

private:
    void Refresh();
    Task ShowNew();

    Ref<FamilyPicture> m_picture = Child("view/picture");
    Ref<RewardTrack> m_gifts = Child("view/gifts");
};
}
COMPONENT(FoodPintu, BaseDialog, ClickGetReward);

void FoodPintu::InitUI() {
    constexpr int kWin = 8297;
    if (!Supper().HasRun())
        return CloseAction();
    At<Label>("view/desc").SetText(Texts::WithSprites(kWin, ToText(FoodActEvent::kPiece)));
    std::vector<TrackStep> steps;
    for (const Rec<FoodActRewardInfo>& gift : FoodActEvent::PictureGifts())
        steps.push_back({FoodActEvent::GiftOf(*gift), {}, ToText(gift->needNum)});
    m_gifts->state = [](int step, bool) {  // the dialog may outlive the run
        return Supper().HasRun() ? Supper().StateOf(*FoodActEvent::PictureGifts()[size_t(step)]) : RewardCell::Taken;
    };
    m_gifts->take = [](int step, bool) { Supper().Take(*FoodActEvent::PictureGifts()[size_t(step)]); };
    m_gifts->SetSteps(steps);
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void FoodPintu::Refresh() {
    if (!Supper().HasRun())
        return;
    std::vector<int> needed;
    for (const Rec<FoodActRewardInfo>& gift : FoodActEvent::PictureGifts())
        needed.push_back(gift->needNum);
    m_picture->Refresh();
    m_gifts->SetProgress(RewardTrack::Progress(int(Supper().run->pintuList.size()), needed));
    m_gifts->Refresh();
    At<Button>("view/claimBtn").SetInteractive(m_gifts->AnyReady());
}

Task FoodPintu::ShowNew() {
    constexpr float kEach = 0.4f;
    // Noted first, because the loop empties the list.
    bool isNew = !Supper().unseen.empty();
    while (!Supper().unseen.empty()) {
        m_picture->Uncover(Supper().unseen.front());
        // Each piece leaves the list before the wait, so closing halfway keeps the rest for the
        // next visit and repeats none.
        Supper().unseen.erase(Supper().unseen.begin());
        co_await Seconds(kEach);
    }
    Refresh();
    // The closing scene needs new pieces and all 32 in place: with 31, or when a full picture is
    // opened again, it is left out. The run is asked for again since it may have ended during the
    // waits.
    if (!isNew || !Supper().HasRun() || int(Supper().run->pintuList.size()) < FoodActEvent::kPieces)
        co_return;
    Sounds::Play("role_jihuo");
    At<Object>("view/said").SetActive(true);
    PunchScale(m_picture->Owner().Find("you"), 0.4f, 0.6f);
}
