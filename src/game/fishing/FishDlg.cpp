/*
 * Shows the fishing event in a track dialog, in a dialog for a catch and in the fisher's
 * animation. The track dialog reads its counts from the run of FishEvent, while the catch is
 * handed over as a list when its dialog is opened. Both pass their counts to ShowFish, which fills
 * a row of the layout by position.
 */
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/events/TrackDlg.h"
#include "game/fishing/FishEvent.h"

static FishEvent& Lake() { return FishEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFishDlg", {
    .layout = "FishDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The gifts, and what has been caught so far
class FishDlg : public TrackDlg {
public:
    void OnClickFind() {
        if (Lake().IsOpen())
            Lake().FindSpot();
        CloseAction();
    }
    void ClickHelpBtn() { DialogManager::Open("FishShowDlg"); }

protected:
    void Refresh() override;
};

// What the rods have brought
class FishComplete : public BaseDialog {
public:
    void InitUI() override;

    std::vector<int> fish;
};

// He sits in his boat, and stands up for rods.
class FishNpc : public Component {
public:
    void OnFirstFrame() override { Owner().Find("boat/role")->Get<Figure>()->Play(0, "stand", true); }
    void Fish();
    void ClickTips() { Lake().Open(); }
};
}
COMPONENT(FishDlg, TrackDlg, OnClickFind, ClickHelpBtn);
COMPONENT(FishComplete, BaseDialog);
COMPONENT(FishNpc, Component, Fish, ClickTips);

static const bool s_catch = DialogManager::Add("OpenFishComplete", {
    .layout = "FishComplete", .sound = "role_jihuo",
    .pass = [](Object& dialog, const Value& fish) { dialog.Get<FishComplete>()->fish = fish.To<std::vector<int>>(); }});

// The index in the list is the kind, so the row needs one child with a "num" text per entry. With
// onlyCaught, {0, 2} hides the first child and shows the second as x2.
static void ShowFish(Object& row, const std::vector<int>& fish, bool onlyCaught) {
    for (size_t kind = 0; kind < fish.size(); ++kind) {
        Object* shown = row.ChildAt(int(kind));
        shown->SetActive(!onlyCaught || fish[kind] > 0);
        shown->Find("num")->Get<Text>()->SetText("x" + ToText(fish[kind]));
    }
}

void FishDlg::Refresh() {
    TrackDlg::Refresh();
    // Without a run there are no counts to show.
    if (Lake().HasRun())
        ShowFish(At<Object>("view/fish"), Lake().run->fishNum, false);
}

void FishComplete::InitUI() {
    Spin(Owner().Find("view/rays"), 24);
    if (!fish.empty())
        ShowFish(At<Object>("view/fish"), fish, true);
}

void FishNpc::Fish() {
    auto* fisher = Owner().Find("boat/role")->Get<Figure>();
    fisher->Play(0, "fish", false);
    // The clip plays once, so its end has to bring back the looping stand.
    fisher->OnClipEnd(this, [fisher](const std::string&) { fisher->Play(0, "stand", true); });
}
