/*
 * Shows the lake: the main dialog with the catch so far, the panel that reveals a new catch, and
 * the fisher on the map. A click on the button closes the dialog and then casts, or looks for a
 * rod source if there is none. Cast opens the catch panel with the counts and sends Fish to the
 * fisher; the panel stays hidden while he works, then shows the catch. Closing it sends the points
 * flying, though they were added during the cast.
 */
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/BezierUtils.h"
#include "game/core/Texts.h"
#include "game/events/fishing/FishEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"

static FishEvent& Lake() { return FishEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFishDlg", {
    .layout = "FishDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The lake with all that swims in it, and what has been caught so far
class FishDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickCast();
    // Where the fisher says that a gift lies
    void ClickBucket();

protected:
    void Refresh() override;

private:
    Ref<ActButton> m_cast = Child("view/act");
};

// What the rods have brought, as soon as the fisher is done
class FishComplete : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();

    std::vector<int> fish;

private:
    void ShowCatch();
};

// He sits in his boat, and stands up for rods. Fish jump around him.
class FishNpc : public EventFigure {
public:
    // Idle never ends by itself; it is started once here and runs beside whatever Fish plays.
    void OnFirstFrame() override {
        EventFigure::OnFirstFrame();
        At<Figure>("boat/role").Play(0, "stand", true);
        Start(Idle());
    }
    void Fish();

private:
    Task Idle();
    void Jump(Object* fish);

    Ref<Object> m_fish = Child("fish"), m_splashes = Child("splashes");
};
}
COMPONENT(FishDlg, TrackDlg, ClickCast, ClickBucket);
COMPONENT(FishComplete, BaseDialog, ClickClose);
COMPONENT(FishNpc, EventFigure, Fish);

static const bool s_catch = DialogManager::Add("OpenFishComplete", {
    .layout = "FishComplete",
    .pass = [](Object& dialog, const Value& fish) { dialog.Get<FishComplete>()->fish = fish.To<std::vector<int>>(); }});

// The index in the list is the index of the child, so the layout needs a child for each kind, in
// the order of the counts. With onlyCaught, kinds with a count of 0 are hidden; without it they
// stay and read x0.
static void ShowFish(Object& row, const std::vector<int>& fish, bool onlyCaught) {
    for (size_t kind = 0; kind < fish.size(); ++kind) {
        Object* shown = row.ChildAt(int(kind));
        shown->SetActive(!onlyCaught || fish[kind] > 0);
        shown->At<Label>("num").SetText("x" + ToText(fish[kind]));
    }
}

void FishDlg::InitUI() {
    At<Host>("view/shore/host").hasNothing = FishEvent::Rods().empty();
    TrackDlg::InitUI();
}

void FishDlg::Refresh() {
    constexpr int kCast = 97310;
    TrackDlg::Refresh();
    if (!Lake().HasRun())
        return;
    int rods = int(FishEvent::Rods().size());
    m_cast->Show(rods ? kCast : Texts::find, "fishing/button", rods);
    m_cast->Owner().SetActive(Lake().IsOpen());
    ShowFish(At<Object>("view/shore/fish"), Lake().run->fishNum, false);
    // The share of the last gift's points: 150 of 600 would show a quarter of the carp.
    At<ProgressPicture>("view/shore/line/carp").Show(float(Lake().Points()) / float(Lake().Gifts().back().needed));
}

// Without a rod it leads to what makes one.
void FishDlg::ClickCast() {
    auto rods = FishEvent::Rods();
    if (Closing())
        return;
    // The cast waits until the dialog has closed. By then the rod may be gone or the event over,
    // so the rod is held as a Ref and both are checked again.
    if (!rods.empty() && Lake().IsOpen())
        CloseAction([rod = Ref(rods.front()->Get<BaseItem>())] {
            if (rod && Lake().IsOpen())
                Lake().Cast(*rod);
        });
    else
        CloseAction();
    // Uses the list fetched before closing, so one click either casts or searches, not both.
    if (rods.empty() && Lake().IsOpen())
        Lake().Find();
}

void FishDlg::ClickBucket() {
    if (Lake().HasReward())
        ClickGetReward();
    else
        At<Host>("view/shore/host").ClickHost();
}

void FishComplete::InitUI() {
    constexpr float kFishing = 2.8f;
    // A list that came too short is filled up with zeros, giving one count for each kind.
    fish.resize(FishEvent::kKinds);
    for (const char* part : {"bg", "view"})
        At<Object>(part).SetActive(false);
    // The dialog already exists during these 2.8 seconds, with background and view switched off,
    // which leaves the fisher in sight.
    After(&Owner(), kFishing, [this] { ShowCatch(); });
}

void FishComplete::ShowCatch() {
    Sounds::Play("role_jihuo");
    for (const char* part : {"bg", "view"})
        At<Object>(part).SetActive(true);
    Spin(Owner().Find("view/rays"), 24);
    ShowFish(At<Object>("view/fish"), fish, true);
    ScaleTo(&At<Object>("view/fish"), 0, 0.4f).From().SetEase(Ease::OutBack);
}

void FishComplete::ClickClose() {
    if (Closing())
        return;
    LogInfo("isOpenFishDlg==%s", Lake().HasReward() ? "True" : "False");
    // Place and points are worked out now, before the dialog closes, because the callback runs
    // when the view may no longer be there.
    CloseAction([from = At<Object>("view/fish").Position(), points = FishEvent::Worth(fish)] {
        Hooks::rewardFlies("fishIcon", from, points);
    });
}

void FishNpc::Jump(Object* fish) {
    constexpr float kSeconds = 0.9f, kTurn = 55;
    constexpr Vec3 kHigh{30, 150}, kFar{60, 0};
    // An active fish is still in the air. Starting again would take a point on its path as the new
    // start and leave it there for good.
    if (fish->Active())
        return;
    auto splash = [this](Vec3 place) { Layouts::Create("fishSplash", m_splashes)->SetLocalPosition(place); };
    Vec3 start = fish->LocalPosition();
    fish->SetActive(true);
    fish->SetLocalRotation(kTurn);
    splash(start);
    RotateTo(fish, -kTurn, kSeconds).SetEase(Ease::Linear);
    PathTo(fish, BezierUtils::GetBeizerPointList(start, start + kHigh, start + kFar, 12), kSeconds, false, true)
        .SetEase(Ease::Linear)
        .OnEnd([=] {
            splash(start + kFar);
            // Back to the start, so that the next jump begins at the same place and the fish
            // doesn't wander by 60 each time.
            fish->SetLocalPosition(start);
            fish->SetActive(false);
        });
}

Task FishNpc::Idle() {
    for (;;) {
        co_await Seconds(float(Random::Range(5, 10)));
        // Both draws may hit the same fish; the second then does nothing.
        for (int jumps = 0; jumps < 2; ++jumps)
            Jump(m_fish->ChildAt(Random::Range(0, m_fish->ChildCount())));
    }
}

void FishNpc::Fish() {
    // Staggered, the first fish after 0.5 seconds, the third after 0.8. One that Idle has already
    // sent up is left out.
    for (int i = 0; i < m_fish->ChildCount(); ++i)
        After(m_fish, 0.5f + 0.15f * float(i), [this, fish = m_fish->ChildAt(i)] { Jump(fish); });
    auto fisher = Owner().Find("boat/role")->Get<Figure>();
    fisher->Play(0, "fish", false);
    fisher->OnClipEnd(this, [fisher](const std::string&) { fisher->Play(0, "stand", true); });
}
