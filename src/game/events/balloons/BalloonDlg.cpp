/*
 * Shows the fair's page with its gifts, a picture that fills with the points and one button.
 * Refresh sets the button by how many balloons float: to pop them, or to find more. A tap closes
 * the page first and then leads there on the map.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/balloons/BalloonEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"

static BalloonEvent& Fair() { return BalloonEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBalloonDlg", {
    .layout = "BalloonDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The fair with its wonder balloon, which is the last gift and rises with the points
class BalloonDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickAct();

protected:
    void Refresh() override;

private:
    void DropGifts();
};
}
COMPONENT(BalloonDlg, TrackDlg, ClickAct);

void BalloonDlg::InitUI() {
    At<Host>("view/friend/host").hasNothing = Fair().balloonJfList.empty();
    TrackDlg::InitUI();
    // The exchange sets the flag and hands back its old value, so the gifts drop once for a run;
    // saving keeps it so after a restart.
    if (Fair().HasRun() && !std::exchange(Fair().run->isPlayAni, true)) {
        Fair().run.Save();
        DropGifts();
    }
}

// The first time they fall into their places.
void BalloonDlg::DropGifts() {
    constexpr float kHigh = 500, kSeconds = 0.9f;
    Object& gifts = At<Object>("view/gifts");
    // The tween runs from the raised height to where the gifts stand now: from y 600 down to 100,
    // if 100 is their place.
    MoveLocalY(&gifts, gifts.LocalPosition().y + kHigh, kSeconds).From().SetEase(Ease::OutBounce);
}

void BalloonDlg::Refresh() {
    constexpr int kPop = 98133;
    TrackDlg::Refresh();
    if (!Fair().HasRun())
        return;
    int floating = int(Fair().balloonJfList.size());
    At<ActButton>("view/act").Show(floating ? kPop : Texts::find, "fair/pop", floating);
    At<Object>("view/act").SetActive(Fair().IsOpen());
    // Both are cast so that the share isn't cut to whole numbers: 150 points of 600 give 0.25.
    At<ProgressPicture>("view/sky/wonder").Show(float(Fair().Points()) / float(Fair().Gifts().back().needed));
}

// To what floats over the map, or to what sends up more
void BalloonDlg::ClickAct() {
    if (Closing())
        return;
    CloseAction();
    if (auto floating = Scene::FindAll<BalloonJfItem>(); !floating.empty())
        floating.front()->LeadTo();
    else if (Fair().IsOpen())
        Fair().Find();
}
