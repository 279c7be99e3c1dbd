/*
 * Shows the costume party: a gift track, the current errands and a curtain that follows the
 * points. Refresh redraws it all from DressEvent, and the main button either does the first errand
 * that is ready or goes to look for cloth. ClickGetBtn lets DressEvent::Do take the cloth and add
 * the points, then hands over the reward itself, since Do leaves paying to its caller.
 * PartyPicture is a small component that fills a picture or a figure from the current costume.
 */
#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/Trade.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/costumes/CostumeGuide.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/ProgressPicture.h"

static DressEvent& Party() { return DressEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenDressDlg", {
    .layout = "DressDialog", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The tailor's errands, and the costume behind a curtain that rises with the points
class DressDialog : public TrackDlg {
public:
    void InitUI() override;
    void ClickGetBtn(int errand);
    void ClickFindBtn();
    void ClickAct();
    // Closing carries the guide along as its callback, so the way to the friend begins from here.
    void CickBtnCloseEvent() { CloseAction(CostumeGuide::Begin); }
    void ClickFaDaJing() { DialogManager::Call("OpenYiGuiDlog", Party().Costume().dressInfoId); }

protected:
    void Refresh() override;

private:
    static void ShowErrand(Object& card, const Rec<DressTaskInfo>& errand);
    int FirstReady() const;
};

// Shows something of the party that is on: its wardrobe, a step of its cloth, or its costume.
class PartyPicture : public Component {
public:
    void OnFirstFrame() override;

    int step = 0;  // of the cloth; 0 is the wardrobe, -1 the costume
};
}
COMPONENT(DressDialog, TrackDlg, ClickGetBtn, ClickFindBtn, ClickAct, CickBtnCloseEvent, ClickFaDaJing);
COMPONENT(PartyPicture, Component);
SETTINGS(PartyPicture, step);

void DressDialog::InitUI() {
    // Set before the base class sets up the dialog, so the host already knows whether an errand is
    // ready. HasRun comes first because FirstReady reads the run's errands.
    At<Host>("view/friend/host").hasNothing = Party().HasRun() && FirstReady() < 0;
    TrackDlg::InitUI();
}

// The errand that can be done; -1 for none
int DressDialog::FirstReady() const {
    const auto& errands = Party().Errands();
    auto ready = std::ranges::find_if(errands, [](const auto& errand) { return Party().CanDo(*errand); });
    return ready == errands.end() ? -1 : int(ready - errands.begin());
}

void DressDialog::Refresh() {
    TrackDlg::Refresh();
    if (!Party().HasRun())
        return;
    FillRow(At<Object>("view/errands"), Party().Errands(), ShowErrand);
    int ready = int(std::ranges::count_if(Party().Errands(), [](const auto& errand) { return Party().CanDo(*errand); }));
    // With errands ready the button offers the trade and carries their number; with none it offers
    // the search, and ClickAct follows the same split.
    At<ActButton>("view/act").Show(ready ? Texts::trade : Texts::find, "dressing/dummy", ready);
    At<Object>("view/act").SetActive(Party().IsOpen());
    At<Object>("view/stage/next").SetActive(!Party().AllTaken());
    At<Object>("view/aim").SetActive(Party().IsOpen() && !Party().AllTaken());
    // The share of the last gift's price: if that is 3500, then 1750 points show 0.5. Without the
    // casts whole-number division would give 0 until the end.
    At<ProgressPicture>("view/stage/curtain/cloth").Show(float(Party().Points()) / float(Party().Gifts().back().needed));
}

void DressDialog::ShowErrand(Object& card, const Rec<DressTaskInfo>& errand) {
    // Needs has already turned the steps into item numbers, so the amount held can be looked up
    // directly. Holding 2 of 3 shows 2/3 without the check.
    FillRow(*card.Find("needs"), Party().Needs(*errand), [](Object& cell, const ItemReawrdInfo& need) {
        const int held = Trade::Held(need.itemId);
        cell.Get<RewardCell>()->Show(need);
        cell.At<Label>("num").SetText(ToText(held) + "/" + ToText(need.itemNum));
        cell.Find("check")->SetActive(held >= need.itemNum);
    });
    // The card shows the first reward, the same one that ClickGetBtn gives. An errand therefore
    // needs at least one, as at(0) throws on an empty list.
    card.At<RewardCell>("rewards/cell").Show(GiftTrack::ParseRewards(errand->reward).at(0));
    card.At<Label>("rewards/points/num").SetText("x" + ToText(errand->rewardScore));
    card.Find("getBtn")->SetActive(Party().CanDo(*errand));
}

void DressDialog::ClickGetBtn(int errand) {
    if (Closing() || errand >= int(Party().Errands().size()))
        return;
    // Both the errand and its place on the screen are taken before Do, which removes it from the
    // list and reports a change; afterwards the index may mean another errand.
    Rec<DressTaskInfo> done = Party().Errands()[size_t(errand)];
    Vec3 from = At<Object>("view/errands").ChildAt(errand)->Find("rewards/cell")->Position();
    if (!Party().Do(done))
        return;
    Sounds::Play("gnome_build");
    Give(GiftTrack::ParseRewards(done->reward).at(0), from);
    FlyingReward::FlyGoldItem("dressIcon", from, done->rewardScore);
}

void DressDialog::ClickAct() {
    if (int ready = FirstReady(); ready >= 0)
        ClickGetBtn(ready);
    else
        ClickFindBtn();
}

void DressDialog::ClickFindBtn() {
    if (Closing())
        return;
    CloseAction();
    // Once the party is no longer open the button merely closes the dialog.
    if (Party().IsOpen())
        Party().Find();
}

void PartyPicture::OnFirstFrame() {
    if (!Party().HasRun())
        return;
    int costume = Party().Costume().dressInfoId;
    // An object with a Figure shows the costume whatever its step says. Otherwise -1 gives the
    // head icon, 0 the wardrobe item and a higher step that cloth.
    if (auto figure = Owner().Get<Figure>()) {
        figure->SetData(Wardrobe::FigureOf(costume));
        figure->Play(0, "lookabout", true);
    } else if (step < 0) {
        Owner().Get<Image>()->SetPicture("UIIcon/" + Wardrobe::HeadOf(costume));
    } else {
        int item = step ? Party().ClothOf(step) : Party().Costume().caiJiItemId;
        Owner().Get<Image>()->SetPicture(ItemRows::IconOf(ToText(item)));
    }
}
