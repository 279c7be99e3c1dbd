/*
 * Draws the cave and turns clicks into calls on the event, which holds the run. After a change the
 * event saves and fires GiftTrack::changed, and the cave dialog redraws itself as a whole. Its
 * floors open the choice dialog, which writes the choice into the event and claims through the
 * cave dialog's TakeGift, so that a gift is marked and handed over in one place. The dialogs check
 * for a run before they draw, because parts of the event read it unchecked.
 */
#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Host.h"
#include "game/calendar/NeedRow.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/cave/PotholingEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardCell.h"

static PotholingEvent& Cave() { return PotholingEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenPotholingDlg", {
    .layout = "PotholingDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The cave with its floors. He hangs on his rope as deep as the player has let him down.
class PotholingDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickAct();
    void ClickChange(int floor);
    void ClickGetReward();
    void TakeGift(int floor);

    int event = 0;

private:
    void Refresh();
    void ShowFloor(int floor);
    void ShowRope();
    Object& Floor(int floor) const { return At<Object>("view/floors/" + ToText(floor + 1)); }

    // Depths start at 0, so the first ShowRope finds a difference and moves the plank.
    float m_depth = -1;
    Ref<ActButton> m_act = Child("view/act");
    Ref<Object> m_plank = Child("view/shaft/plank");
};

// Of what a floor offers the player chooses one, and may change that as long as it isn't taken.
class PotholingReward : public BaseDialog {
public:
    void ShowFloor(int floor);
    void ClickChoice(int choice);
    void ClickGetBtn();

private:
    void Refresh();
    void Place(Object& choice, int index, int count);
    void Shine(Object& choice);

    int m_floor = 0;
    // The choice that the beam points at, empty until the first one is lit.
    Ref<Object> m_lit;
};

class PotholingNpc : public EventFigure {
protected:
    // Needs no check for a run: without one, Needs() is an empty list.
    void Refresh() override { At<NeedRow>("tips/needs").Show(Cave().Needs()); }
};
}
COMPONENT(PotholingDlg, BaseDialog, ClickAct, ClickChange, ClickGetReward);
SETTINGS(PotholingDlg, event);
COMPONENT(PotholingReward, BaseDialog, ClickChoice, ClickGetBtn);
COMPONENT(PotholingNpc, EventFigure);

void PotholingDlg::InitUI() {
    if (!Cave().HasRun())
        return CloseAction();
    // True as well once the event has closed, since IsEnoughCurTask asks for an open event first.
    At<Host>("view/friend/host").hasNothing = !Cave().IsEnoughCurTask();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void PotholingDlg::Refresh() {
    // The run may have ended since the dialog opened, and MayGive reads the wish without a check.
    if (!Cave().HasRun())
        return;
    for (int floor = 0; floor < PotholingEvent::kFloors; ++floor)
        ShowFloor(floor);
    ShowRope();
    At<NeedRow>("view/wish/needs").Show(Cave().Needs());
    FillRow(At<Object>("view/wish/gives"), Cave().MayGive(), [](Object& cell, const std::string& gift) {
        cell.Get<RewardCell>()->Show({ToInt(gift), 1});
    });
    At<Object>("view/wish").SetActive(Cave().IsOpen());
    m_act->Owner().SetActive(Cave().IsOpen());
    bool enough = Cave().IsEnoughCurTask();
    m_act->Show(enough ? Texts::trade : Texts::find, "hole/rope", enough);
}

void PotholingDlg::ShowFloor(int floor) {
    Object& place = Floor(floor);
    auto state = Cave().StateOf(floor);
    place.At<Label>("floor/num").SetText(ToText(floor + 1));
    RewardCell& gift = place.At<RewardCell>("gift");
    gift.take = [=, this] { TakeGift(floor); };
    gift.Show(Cave().Chosen(floor), state);
    // While the event is open one may choose ahead for floors not yet reached. Afterwards just the
    // gifts that are ready can still be changed.
    place.Find("change")->SetActive(state != RewardCell::Taken && (Cave().IsOpen() || state == RewardCell::Ready));
}

// The deeper, the longer the rope: at its end they stand beside the dragon.
void PotholingDlg::ShowRope() {
    constexpr float kStep = 68, kSeconds = 1.2f;
    float depth = Cave().Depth();
    // Refresh comes with every change, also a mere choice of gift. Without this test each would
    // start the movement again. At depth 2.5 the plank ends at -170.
    if (std::exchange(m_depth, depth) == depth)
        return;
    MoveLocalY(m_plank, -kStep * depth, kSeconds).SetEase(Ease::InOutSine);
}

// What he is given flies to him on the map.
void PotholingDlg::ClickAct() {
    if (Closing())
        return;
    // HandIn returns false when the wish can't be met, and then the search begins if the event is
    // still open. The dialog closes either way, which leaves the map in view.
    if (Cave().HandIn())
        Sounds::Play("get_duihuanhuobi");
    else if (Cave().IsOpen())
        Cave().Find();
    CloseAction();
}

void PotholingDlg::ClickChange(int floor) {
    if (auto choice = Closing() ? nullptr : DialogManager::Open<PotholingReward>("PotholingReward"))
        choice->ShowFloor(floor);
}

void PotholingDlg::TakeGift(int floor) {
    // Take turns Ready into Taken, so a second click on the same gift ends here and nothing is
    // given twice.
    if (Closing() || Cave().StateOf(floor) != RewardCell::Ready)
        return;
    ItemReawrdInfo gift = Cave().Chosen(floor);
    Cave().Take(floor);
    Give(gift, Floor(floor).Find("gift")->Position());
}

// One gift is shown beside the counter, and that one is meant. Who hasn't chosen it first sees what else there is.
void PotholingDlg::ClickGetReward() {
    const auto gifts = Cave().AllGifts();
    // AllGifts has one entry for each floor, so when none is ready the search ends at index
    // kFloors.
    const int floor = int(std::ranges::find(gifts, RewardCell::Ready, &NextGift::state) - gifts.begin());
    if (floor == PotholingEvent::kFloors)
        return;
    if (Cave().HasChosen(floor))
        TakeGift(floor);
    else
        ClickChange(floor);
}

void PotholingReward::ShowFloor(int floor) {
    m_floor = floor;
    Refresh();
}

void PotholingReward::Refresh() {
    constexpr int kChoose = 265;
    if (!Cave().HasRun())
        return CloseAction();
    const auto choices = Cave().Choices(m_floor);
    const ItemReawrdInfo chosen = Cave().Chosen(m_floor);
    FillRow(At<Object>("view/choices"), choices, [&](Object& choice, const ItemReawrdInfo& gift, int i) {
        // The number counts too, since one item may be offered in different amounts.
        const bool isChosen = gift.itemId == chosen.itemId && gift.itemNum == chosen.itemNum;
        // Must come before Shine, which aims at the position that is set here.
        Place(choice, i, int(choices.size()));
        auto item = ItemRows::GetItemInfoById(ToText(gift.itemId));
        // The button hands this index to ClickChoice, which looks it up in a newly built list.
        // Both rely on Choices keeping its order.
        choice.Get<Button>()->argument = ToText(i);
        choice.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(gift.itemId)));
        choice.At<Label>("num").SetText("x" + ToText(gift.itemNum));
        choice.At<Label>("name/text").SetText(item ? Texts::Of(ToInt(item->itemName)) : "");
        for (const char* part : {"gou", "glow"})
            choice.Find(part)->SetActive(isChosen);
        choice.At<Image>("name").SetTint(isChosen ? Color(0xFF, 0xDC, 0x6E) : Color());
        ScaleTo(choice.Find("icon"), isChosen ? 1.14f : 1, 0.2f);
        if (isChosen)
            Shine(choice);
    });
    At<Label>("view/btn/row/text").SetText(Texts::Of(Cave().StateOf(m_floor) == RewardCell::Ready ? Texts::claim : kChoose));
}

// Those beside the lift hang lower.
void PotholingReward::Place(Object& choice, int index, int count) {
    constexpr float kRoom = 1310, kWidest = 328, kLow = -146, kRises = 46;
    // Five choices get 1310 / 5 = 262 each and stand at -524, -262, 0, 262 and 524. Three would
    // get 436 and are held to 328.
    const float wide = std::min(kWidest, kRoom / float(count)), off = float(index) - float(count - 1) / 2;
    // How far out a choice is, from 0 in the middle to 1 at either end; a single one would divide
    // by zero. Squared, it makes a curve: of five, the middle hangs at -146, its neighbours at
    // -134.5 and the outer ones at -100.
    const float part = count > 1 ? std::abs(off) * 2 / float(count - 1) : 0;
    choice.SetLocalPosition({off * wide, kLow + kRises * part * part});
    // Shrinks what is wider than its room, but enlarges nothing.
    choice.SetLocalScale(std::min(1.f, wide / choice.Size().x));
}

// The lamp turns to what is chosen.
void PotholingReward::Shine(Object& choice) {
    constexpr float kDegrees = 57.29578f, kLooksLow = 40;
    // Refresh lights the chosen one again on each redraw; the beam needs to turn just when it is
    // another.
    if (m_lit.Get() == &choice)
        return;
    Object& beam = At<Object>("view/beam");
    const Vec3 way = choice.LocalPosition() + Vec3(0, kLooksLow) - beam.LocalPosition();
    const float turn = std::atan2(way.y, way.x) * kDegrees;
    // A turn still under way from a quick click before would pull against the new one.
    Tweens::Kill(&beam);
    // The first time the beam jumps into place, later it swings.
    RotateTo(&beam, turn, m_lit ? 0.2f : 0);
    At<Object>("view/lift/miner").SetLocalScale({way.x < 0 ? -1.f : 1.f, 1, 1});
    m_lit = &choice;
}

void PotholingReward::ClickChoice(int choice) {
    // Choose makes the cave dialog redraw through GiftTrack::changed. This dialog doesn't listen
    // there, hence its own Refresh.
    Cave().Choose(m_floor, Cave().Choices(m_floor).at(size_t(choice)));
    Refresh();
}

void PotholingReward::ClickGetBtn() {
    if (Closing())
        return;
    // On a floor that isn't ready TakeGift does nothing, and the button merely closes: the choice
    // was saved when it was clicked.
    if (auto cave = Scene::Find<PotholingDlg>())
        cave->TakeGift(m_floor);
    CloseAction();
}
