/*
 * Shows a board of 25 rooms and plays what happens when an egg wakes one. The event spends the egg
 * and saves the room first, and the scene follows, so the saved run is ahead of the picture while
 * the egg flies. From a click the way leads through Wake and WakeUp to PayLines, which lights a
 * full line, shows its prize and gives it. PanelInit pays lines as well, for those that are still
 * open when the panel appears. The changed signal refreshes the counters and the nest, but not the
 * rooms, which ShowRoom redraws one at a time.
 */
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Host.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/CardPacks.h"
#include "game/events/bingo/BinguoEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"
#include "game/ui/UITipsManager.h"

static BinguoEvent& Hotel() { return BinguoEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBinguoDlg", {
    .layout = "BinguoDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The hotel. An egg flies to a room, who lives there wakes up, and a line that is awake has breakfast. Whoever leaves before
// that finds it paid when they are back.
class BinguoDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickBtn();
    void ClickHelp() { DialogManager::Open("BinguoShow"); }
    void ClickBox();

private:
    void Refresh();
    void ShowRoom(int room);
    void ShowPrizes();
    Task WakeUp(int room);
    void Speak(int room);
    void PayLines();
    void LightUp(int line);
    void Serve(const ItemReawrdInfo& prize);
    // Rooms count from 1, children from 0.
    Object& Room(int room) const { return *At<Object>("view/hotel/rooms").ChildAt(room - 1); }
};
}
COMPONENT(BinguoDlg, BaseDialog, ClickBtn, ClickHelp, ClickBox);

// The points of a pack fly to the button as soon as one sees it open.
static const bool s_packs = CardPacks::shown.Add([](int pack, Vec3 place) {
    // Packs opened while the event is closed send no points flying.
    if (Hotel().IsOpen())
        Hooks::rewardFlies("binguoIcon", place, BinguoEvent::PointsOf(pack));
});

void BinguoDlg::InitUI() {
    constexpr float kPitch = 98, kFloor = 84, kLeft = -216, kTop = 212;
    if (!Hotel().HasRun())
        return CloseAction();
    for (int room = 1; room <= BinguoEvent::kRooms; ++room) {
        Object* shown = Layouts::Create("binguoRoom", &At<Object>("view/hotel/rooms"));
        // Five rooms to a floor, from the top left: room 7 gets column 1 and floor 1 and stands at
        // (-118, 128).
        int column = (room - 1) % BinguoEvent::kSide, floor = (room - 1) / BinguoEvent::kSide;
        shown->SetLocalPosition({kLeft + kPitch * float(column), kTop - kFloor * float(floor)});
        shown->At<Label>("plate/num").SetText(ToText(room));
        // The run can end while the dialog is open, so the click asks for it again before it looks
        // at the room.
        shown->Get<Button>()->clicked.Listen(this, [=, this] {
            if (Hotel().HasRun() && Hotel().IsAwake(room))
                Speak(room);
        });
        ShowRoom(room);
    }
    At<Countdown>("view/time").Until(Clock::Now() + Hotel().LeftTime());
    At<Host>("view/hen/host").hasNothing = Hotel().run->qiuNum < 1;
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
    ShowPrizes();
    // The flag is set and saved before the help opens, so it comes by itself once in a run.
    if (!std::exchange(Hotel().run->openShow, 1)) {
        Hotel().run.Save();
        ClickHelp();
    }
}

void BinguoDlg::PanelInit() {
    // Pays lines that are full but unpaid, such as one whose scene didn't get as far as PayLines.
    if (Hotel().HasRun())
        PayLines();
}

void BinguoDlg::Refresh() {
    constexpr int kWake = 8332;
    if (!Hotel().HasRun())
        return;
    auto [points, needed] = Hotel().Goal();
    At<Slider>("view/points/bar").SetValue(float(points) / float(needed));
    At<Label>("view/points/num").SetText(ToText(points) + "/" + ToText(needed));
    At<ActButton>("view/act").Show(kWake, "bingo/egg", Hotel().run->qiuNum);
    At<Object>("view/act").SetActive(Hotel().IsOpen());
    Object& nest = At<Object>("view/hen/eggs");
    // Eggs fill the nest from its last child: of five children, two eggs show numbers 3 and 4.
    // With more eggs than children all are shown.
    for (int egg = 0; egg < nest.ChildCount(); ++egg)
        nest.ChildAt(egg)->SetActive(nest.ChildCount() - egg <= Hotel().run->qiuNum);  // the last one lies in the middle
}

// The owl has shut her shutters again. It counts.
void BinguoDlg::ShowRoom(int room) {
    constexpr int kOwl = 3;
    Object& shown = Room(room);
    bool awake = Hotel().IsAwake(room), open = awake && room != kOwl;
    int tone = (room + room / BinguoEvent::kSide) % 2;
    shown.Get<Image>()->SetPicture(open ? "bingo/guest" + ToText(room) : "bingo/shut" + ToText(tone));
    // A room that shows its guest needs neither number nor check. The check marks one that is
    // awake behind closed shutters.
    shown.Find("plate")->SetActive(!open);
    shown.Find("check")->SetActive(awake && !open);
}

void BinguoDlg::ShowPrizes() {
    for (int line = 0; line < BinguoEvent::kLines; ++line)
        At<RewardCell>("view/hotel/prizes/" + ToText(line))
            .Show(BinguoEvent::PrizeOf(line), Hotel().IsPaid(line) ? RewardCell::Taken : RewardCell::Waiting);
}

static void Refuse(int text) { UITipsManager::ShowTextTips(Texts::Of(text), 2.5f, Tone::No); }

void BinguoDlg::ClickBtn() {
    constexpr int kNoEggs = 8321;
    if (Closing() || !Hotel().HasRun())
        return;
    if (!Hotel().IsOpen())
        return Refuse(Texts::finished);
    // The egg is already spent and the room saved when Wake returns. As the event is open here, 0
    // means that no egg or no sleeper is left.
    if (int room = Hotel().Wake()) {
        Sounds::Play("drift_click");
        return (void)Start(WakeUp(room));
    }
    Refuse(kNoEggs);
    At<Host>("view/hen/host").React(Host::NothingLeft);
    // Without an egg the help opens by itself once, until a new day clears the flag.
    if (!std::exchange(Hotel().run->dayOpenShow, 1)) {
        Hotel().run.Save();
        ClickHelp();
    }
}

// Where eggs come from, or what to do with them
void BinguoDlg::ClickBox() {
    constexpr float kPoints = 2;
    if (Hotel().HasRun() && Hotel().run->qiuNum > 0)
        PointAtButton(&At<Object>("view/act"), kPoints);
    else
        ClickHelp();
}

Task BinguoDlg::WakeUp(int room) {
    constexpr float kLays = 0.8f, kGrows = 0.3f, kRolls = 0.5f, kFlies = 0.3f;
    constexpr Vec3 kAside{0.5f, 0.9f};
    constexpr int kQuiet = 92421, kNearly = 92179;
    Object &egg = At<Object>("view/egg"), &hen = At<Object>("view/hen/bird");
    // All flights share one egg object, so the button is locked until this one has landed. It is
    // freed before the run is checked, and so works again even if the run has ended.
    At<Button>("view/act").SetInteractive(false);
    PunchScale(&hen, 0.16f, kLays);
    co_await Seconds(kLays);
    egg.At<Label>("num").SetText(ToText(room));
    egg.SetPosition(hen.Position());
    egg.SetLocalScale(0);
    egg.SetActive(true);
    ScaleTo(&egg, 1, kGrows);
    // Twice the time it takes to grow: 0.3 seconds to grow and 0.3 to rest.
    co_await Seconds(2 * kGrows);
    MoveTo(&egg, hen.Position() + kAside, kRolls);
    co_await Seconds(kRolls);
    MoveTo(&egg, Room(room).Position(), kFlies);
    ScaleTo(&egg, 0.5f, kFlies);
    co_await Seconds(kFlies);
    egg.SetActive(false);
    At<Button>("view/act").SetInteractive(true);
    // The scene has waited 2.2 seconds by now, time enough for the run to end, and what follows
    // reads the run.
    if (!Hotel().HasRun())
        co_return;
    // The guest is set directly and not through ShowRoom, so that room 3 also opens for a moment.
    // The delayed ShowRoom below closes it again after 1.5 seconds.
    Room(room).Get<Image>()->SetPicture("bingo/guest" + ToText(room));
    Room(room).Find("plate")->SetActive(false);
    PunchScale(&Room(room), 0.4f, 0.5f);
    Sounds::Play("popup_open");
    Speak(room);
    // Asked before PayLines, which marks the ready lines as paid and would turn the answer to
    // false.
    bool breakfast = Hotel().HasReward();
    PayLines();
    // One reaction at most: a full hotel comes before a paid line, and a paid line before one that
    // is nearly full.
    if (Hotel().run->chosedNum.size() == BinguoEvent::kRooms)
        At<Host>("view/hen/host").Say(Texts::Of(kQuiet));
    else if (breakfast)
        At<Host>("view/hen/host").React(Host::Joy);
    else if (Hotel().IsNearly())
        At<Host>("view/hen/host").Say(Texts::Of(kNearly));
    After(&Room(room), 1.5f, [this, room] {
        if (Hotel().HasRun())
            ShowRoom(room);
    });
}

// What they say when they open their shutters
void BinguoDlg::Speak(int room) {
    constexpr int kFirstLine = 92367;
    constexpr float kAbove = 84, kReads = 3;
    Object& said = At<Object>("view/hotel/said");
    // One bubble serves all rooms. The fade still pending from the last speaker has to go, or it
    // would hide the new words too early.
    Tweens::Kill(&said);
    said.SetActive(true);
    said.SetAlpha(1);
    said.SetLocalPosition(Room(room).LocalPosition() + Vec3(0, kAbove));
    // The texts follow one another by room: room 1 has 92367, room 25 has 92391.
    said.At<Label>("text").SetText(Texts::Of(kFirstLine + room - 1));
    said.SetLocalScale(0.6f);
    ScaleTo(&said, 1, 0.3f).SetEase(Ease::OutBack);
    FadeTo(&said, 0, 0.4f).SetDelay(kReads);
}

void BinguoDlg::PayLines() {
    // ReadyLines returns a list of its own, so TakeLine may mark lines as paid during the loop. It
    // saves the mark before the prize is given, so a line isn't paid twice.
    for (int line : Hotel().ReadyLines()) {
        LightUp(line);
        auto& cell = At<RewardCell>("view/hotel/prizes/" + ToText(line));
        for (const ItemReawrdInfo& prize : Hotel().TakeLine(line)) {
            Serve(prize);
            Give(prize, cell.Owner().Position());
        }
        cell.SetState(RewardCell::Taken);
    }
    Refresh();  // with the last line all is done
}

// Breakfast, as large as the appetite
void BinguoDlg::Serve(const ItemReawrdInfo& prize) {
    constexpr float kStands = 2, kTurns = 12;
    Object &won = At<Object>("view/won"), &rays = At<Object>("view/won/rays");
    // A prize still on show is cut short, otherwise its delayed shrinking would hide the new one.
    Tweens::Kill(&won);
    Tweens::Kill(&rays);
    won.SetActive(true);
    won.SetLocalScale(0);
    At<Image>("view/won/icon").SetPicture(ItemRows::IconOf(ToText(prize.itemId)));
    Spin(&rays, kTurns);
    ScaleTo(&won, 1, 0.4f).SetEase(Ease::OutBack);
    // Shrinks two seconds after the start and is switched off at the end.
    ScaleTo(&won, 0, 0.3f).SetDelay(kStands).OnEnd([&won] { won.SetActive(false); });
}

void BinguoDlg::LightUp(int line) {
    constexpr float kNext = 0.1f, kShines = 1;
    float delay = 0;
    // The glow runs along the line: each room lights 0.1 seconds after the one before and stays
    // lit for a second, so the fifth shines from 0.4 to 1.4. The timers hang on the room, as the
    // glow itself is still to be switched on.
    for (int room : BinguoEvent::RoomsOf(line)) {
        auto glow = Room(room).Find("glow");
        After(glow->Parent(), delay, [glow] { glow->SetActive(true); });
        After(glow->Parent(), delay + kShines, [glow] { glow->SetActive(false); });
        delay += kNext;
    }
}
