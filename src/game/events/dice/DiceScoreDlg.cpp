/*
 * Shows the gift track of the dice run together with the set that is being merged. If the set is
 * complete when the dialog opens, PutTogether moves the run on to the next one at once and only
 * then animates; its story is kept in m_story until the dialog is destroyed. Refresh keeps the
 * snow and the chain in step with the run, but leaves the chain alone while it is animated. Gifts
 * that are parts of the shore lead to LookAtShore, which hides the open dialogs and brings them
 * back afterwards.
 */
#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/Shores.h"
#include "game/events/dice/DiceEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"

static DiceEvent& Road() { return DiceEvent::Instance(); }

// One seaside layout serves every shore; the run's childid only decides between it and the plain
// one.
static const bool s_opener = DialogManager::Add("OpenDiceActivityScoreDlg", {
    .layout = "DiceScoreDlg", .name = "DiceScoreDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Road().IsByTheSea() ? "DiceScoreDlg1101" : "DiceScoreDlg"; }});

namespace {
// The track, and the set that is being put together. One that is complete leaves the map for it.
class DiceScoreDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickFdjEvent();

protected:
    void Refresh() override;

private:
    void ShowSet();
    void LookAtShore(int parts);
    Task PutTogether();

    int m_story = 0;  // follows when the map can be seen
};
}
COMPONENT(DiceScoreDlg, PassTrackDlg, ClickFdjEvent);

// The part of the shore for which it is, counted from 1; 0 if it is none
static int PlanIn(const ItemReawrdInfo& reward) {
    // Item 11831 gives part 1 and 11833 part 3, while 11830 gives 0 and so counts as none.
    const int part = reward.itemId - DiceEvent::kFirstPlan + 1;
    return part >= 1 && part <= Shores::kParts ? part : 0;
}

void DiceScoreDlg::InitUI() {
    // Set before the base InitUI, so that it is in place for whatever cells that builds. Gifts
    // that are no part get an empty action, which also clears one left from an earlier dressing.
    Owner().GetDown<RewardTrack>(true)->dress = [this](int, Object& stand) {
        RewardCell& gift = stand.At<RewardCell>("free");
        const int part = PlanIn(gift.Reward());
        gift.wait = part ? std::function<void()>([this, part] { LookAtShore(part); }) : nullptr;
    };
    PassTrackDlg::InitUI();
    if (!Road().HasRun())
        return;
    ShowSet();
    if (Road().IsSetDone())
        Start(PutTogether());
}

void DiceScoreDlg::Refresh() {
    constexpr float kSlips = 7, kSlowly = 0.8f;
    PassTrackDlg::Refresh();
    // At half the track the snow stands 3.5 lower than at the start.
    if (auto snow = Owner().Find("view/mountain/snow"))  // the mountain will soon have it over its eyes
        MoveLocalY(snow, -kSlips * Track().Progress(), kSlowly);
    // PutTogether has already moved the run to the next set while the old chain still jumps.
    // Showing the set now would swap it too early; PutTogether does so itself at the end.
    if (Road().HasRun() && !Tweens::Running(&At<Object>("view/chain")))
        ShowSet();
}

// What the set is about
static int WordsOfSet() {
    constexpr int kBay = 7995, kPier = 7985, kOneIsBack = 8017, kMerge = 8018;
    if (Road().IsByTheSea())
        return Road().run->childid == DiceEvent::kBay ? kBay : kPier;
    return Road().run->scoreLine == 1 ? kOneIsBack : kMerge;
}

void DiceScoreDlg::ShowSet() {
    const int sets = Road().run->scoreLine;
    At<ChainRow>("view/chain").Show(Road().Set());
    At<Object>("view/sets").SetActive(!Road().IsByTheSea());
    // With no set complete this reads 1/3; the cap keeps it at 3/3 once all are, instead of 4/3.
    At<Label>("view/sets/num").SetText(ToText(std::min(sets + 1, DiceEvent::kSets)) + "/" + ToText(DiceEvent::kSets));
    At<Label>("view/desc").SetText(Texts::Of(WordsOfSet()));
}

// All of it is saved before anything moves.
Task DiceScoreDlg::PutTogether() {
    constexpr int kStories = 3750;
    constexpr float kLooks = 0.6f, kLeaps = 0.5f;
    // Taken before the run moves on, as it depends on the set just finished: 3750 for the first,
    // 3760 for the second, 3770 for the third.
    m_story = kStories + 10 * Road().run->scoreLine;
    Stories::Await(m_story);
    Object& chain = At<Object>("view/chain");
    PunchScale(&chain, 0.12f, kLooks + kLeaps);
    if (Road().PutTogether())
        Give({DiceEvent::kLuckyDice, 1}, chain.Position());
    Sounds::Play("role_jihuo");
    At<Figure>("view/host/figure").Play(0, "cheer", true);
    // As long as the jump of the chain, 1.1 seconds. The run may end meanwhile, hence the check
    // after it.
    co_await Seconds(kLooks + kLeaps);
    if (Road().HasRun())
        ShowSet();
}

void DiceScoreDlg::OnDestroy() {
    if (m_story)
        Stories::Play(m_story);
}

void DiceScoreDlg::ClickFdjEvent() { LookAtShore(Shores::kParts); }

// On the main map the dialogs step aside for the coast itself; elsewhere there is a picture of it.
void DiceScoreDlg::LookAtShore(int parts) {
    if (Closing() || !Road().IsOpen())
        return;
    // Without an ItemCreateManager there is no map to show, so the picture named after the shore's
    // id is opened.
    if (!ItemCreateManager::Instance())
        return void(DialogManager::Open("DiceSeaboardDesc" + ToText(Road().run->childid)));
    std::vector<Ref<BaseDialog>> aside;
    for (const char* name : {"DiceActivityDlg", "DiceScoreDlg"})
        if (auto dialog = Scene::Find(name))
            aside.emplace_back(dialog->Get<BaseDialog>());
    // Holds its own copy of the list, as it is called long after this function has returned. A
    // dialog may be gone by then, so each is checked before it is shown again.
    auto back = [aside] {
        for (const auto& dialog : aside)
            if (dialog && !dialog->Owner().Dying())
                dialog->ShowAgain();
    };
    // Only the last dialog carries the action, so the coast is shown once, however many step
    // aside. The comparison is by address, which works because the loop takes references into the
    // list.
    for (const auto& dialog : aside)
        dialog->HidePanel(&dialog == &aside.back() ? [shore = Road().run->childid, parts, back] { Shores::looksAt(shore, parts, back); } : std::function<void()>());
}
