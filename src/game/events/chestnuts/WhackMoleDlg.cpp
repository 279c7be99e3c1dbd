/*
 * Shows the burrows and the chestnut store and plays out each knock. The outcome is settled in the
 * run as soon as the player taps; the timers and tweens only show it afterwards, so closing the
 * dialog halfway loses nothing and InitUI can pick up a level whose mole was already found. A tap
 * leads from ClickShaken through Open to WinLevel, whose prize dialog comes back to ShowLevel.
 * Delayed steps check again that there is a run, as it may have ended meanwhile.
 */
#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/PrizeDlg.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/ShownLater.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static WhackMoleEvent& Wood() { return WhackMoleEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenWhackMoleDlg", {
    .layout = "WhackMoleDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
static const bool s_track = DialogManager::Add("OpenWhackMoleReward", {
    .layout = "WhackMoleReward", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The wood in October: burrows at whose doors one knocks, and a log for the winter's store
class WhackMoleDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override { Wood().hammers.LeadBack(WhackMoleEvent::kMolehills); }
    void ClickShaken(int door);
    void ClickEnterBtn() { DialogManager::Call("OpenWhackMoleReward"); }
    void ClickGetReward() { ClickEnterBtn(); }

private:
    void TakeFree();
    void PointAtClosedDoor();
    void ShowLevel();
    void ShowStrip();
    void ShowStore();
    void TakeStored();
    void Refresh();
    void Open(int door, const Burrows::Found& found);
    void ComeOut(Object& burrow, const std::string& picture, const std::string& thing);
    void WinLevel();
    void RollIn(Vec3 from);
    void MoveHost(const Object* burrow);
    Task PeepOut();
    void TellOfLastDoor();
    void CoverDoors();

    Ref<Object> m_burrows = Child("view/burrows"), m_store = Child("view/store");
    ShownLater& m_later = Owner().Add<ShownLater>();
    // Each of these is set once per visit, tested and set in one go with std::exchange.
    bool m_hatPraised = false, m_lastDoorTold = false, m_quiet = false;
};

// The track, with the railway that the mole is building
class WhackMoleReward : public PassTrackDlg {
public:
    void InitUI() override {
        PassTrackDlg::InitUI();
        if (Wood().HasRun())
            At<ChainRow>("view/railway").Show(Wood().railway);
    }
};
}
// Methods listed here can be called by name from a layout or a button, as ShowLevel does with
// "ClickShaken"; a renamed method must be changed in both places.
COMPONENT(WhackMoleDlg, BaseDialog, ClickShaken, ClickEnterBtn, ClickGetReward);
COMPONENT(WhackMoleReward, PassTrackDlg);

void WhackMoleDlg::InitUI() {
    // Everything below reads the run, so without one the dialog closes at once.
    if (!Wood().HasRun())
        return CloseAction();
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    ShowLevel();
    ShowStore();
    Refresh();
    if (Wood().hammers.HasFree())
        TakeFree();
    if (Wood().AnyReady())
        ClickEnterBtn();
    if (Wood().Wood().IsMoleFound())  // the player left before he had said goodbye
        WinLevel();
    Start(PeepOut());
}

void WhackMoleDlg::Refresh() {
    if (!Wood().HasRun())
        return;
    At<Object>("view/state/points/red").SetActive(Wood().AnyReady());
    // Refresh runs at every change of the track, but the leaves may fall only once. The opening is
    // tested first, so the flag stays untouched while the event is open.
    if (!Wood().IsOpen() && !std::exchange(m_quiet, true))
        CoverDoors();
}

// Quiet hours: leaves fall over one door after another.
void WhackMoleDlg::CoverDoors() {
    constexpr float kHigh = 150, kFalls = 0.7f, kNext = 0.3f;
    float delay = 0;
    for (Object* burrow : m_burrows->Children()) {
        auto leaves = burrow->Find("leaves");
        // Doors that were opened already have their leaves and add no delay, so the others follow
        // each other without a gap.
        if (leaves->Active())
            continue;
        leaves->SetLast();
        leaves->SetActive(true);
        leaves->SetAlpha(0);
        // The resting place has to be read before the leaves are lifted, as the fall ends there.
        Vec3 rests = leaves->LocalPosition();
        leaves->SetLocalPosition(rests + Vec3(0, kHigh));
        FadeTo(leaves, 1, kFalls / 2).SetDelay(delay);
        MoveLocal(leaves, rests, kFalls).SetDelay(delay).SetEase(Ease::InOutSine);
        delay += kNext;
    }
}

// The caretaker has two for everybody, once a day.
void WhackMoleDlg::TakeFree() {
    constexpr int kForYou = 8271;
    constexpr float kGreets = 1.2f;
    // The hammers are taken right away; only the greeting waits, so leaving early doesn't cost
    // them.
    Wood().hammers.TakeFree();
    After(&Owner(), kGreets, [this] {
        At<Host>("view/corner/host").Say(Texts::Of(kForYou));
        PunchScale(&At<Object>("view/hammers"), 0.3f, 0.6f);
        Sounds::Play("get_duihuanhuobi");
        PointAtClosedDoor();
    });
}

void WhackMoleDlg::PointAtClosedDoor() {
    if (!Wood().HasRun())
        return;
    const std::vector<int>& doors = Wood().run->shakenState;
    // Relies on ShowLevel having created the burrows in the order of their doors.
    if (auto closed = std::ranges::find(doors, int(Burrows::Closed)); closed != doors.end())
        PointAtButton(m_burrows->ChildAt(int(closed - doors.begin())));
}

// Burrows

static const std::vector<Vec3>& PlacesOf(int burrows) {
    // The third number is the size of the burrow, not a depth: those further back are smaller. Any
    // count but 3 and 4 uses the row of five, so there must not be more doors than that.
    static const std::vector<Vec3> three{{-290, -24, 1}, {5, -100, 1.1f}, {300, -24, 1}},
        four{{-400, -46, 0.8f}, {-146, -130, 0.96f}, {150, -130, 0.96f}, {404, -46, 0.8f}},
        five{{-430, -36, 0.72f}, {-240, -150, 0.84f}, {5, -70, 1}, {250, -150, 0.84f}, {440, -36, 0.72f}};
    return burrows == 3 ? three : burrows == 4 ? four : five;
}

void WhackMoleDlg::ShowLevel() {
    constexpr float kRises = 0.3f, kNext = 0.08f;
    const std::vector<int>& doors = Wood().run->shakenState;
    MoveHost(nullptr);
    m_burrows->DestroyChildren();
    for (int door = 0; door < int(doors.size()); ++door) {
        Vec3 place = PlacesOf(int(doors.size()))[size_t(door)];
        Object* burrow = Layouts::Create("burrow", m_burrows);
        // The name is the number of the door. ClickShaken and Open find burrows by it, which still
        // works after Open has moved the mole's burrow to the end of the children.
        burrow->SetName(ToText(door));
        burrow->SetLocalPosition({place.x, place.y});
        // Burrows grow from nothing one after another; the fifth starts after 0.32 seconds.
        burrow->SetLocalScale(0);
        ScaleTo(burrow, place.z, kRises).SetDelay(kNext * float(door)).SetEase(Ease::OutBack);
        // The look follows the saved doors, so a level that was left halfway comes back with its
        // opened burrows covered.
        burrow->Find("leaves")->SetActive(doors[size_t(door)] != Burrows::Closed);
        for (const char* part : {"door", "lid"})
            burrow->Find(part)->SetActive(doors[size_t(door)] == Burrows::Closed);
        Button& knock = burrow->At<Button>("door");
        knock.click = "ClickShaken";
        knock.argument = ToText(door);
    }
    ShowStrip();
}

// Eight levels of the way, and what this one brings
void WhackMoleDlg::ShowStrip() {
    constexpr int kShown = 8;
    // Whole division finds the start of the strip: level 11 gives 10 / 8 * 8 + 1 = 9, so 9 to 16
    // are shown and the third mark is the current one.
    int level = Wood().run->level, first = (level - 1) / kShown * kShown + 1;
    for (int i = 0; i < kShown; ++i) {
        Object& mark = At<Object>("view/levels/" + ToText(i + 1));
        mark.At<Label>("num").SetText(ToText(first + i));
        mark.Find("check")->SetActive(first + i < level);
        mark.Find("now")->SetActive(first + i == level);
    }
    std::vector<ItemReawrdInfo> prize = Wood().Wood().Prize();
    At<RewardCell>("view/levels/prize").ShowGift(prize);
}

// Somebody else may still be coming out elsewhere: only the mole, with whom the level ends, makes all others wait.
void WhackMoleDlg::ClickShaken(int door) {
    constexpr int kNoHammers = 8001;
    constexpr float kKnocks = 0.45f, kRaised = 20, kStrikes = 66;
    if (Closing())
        return;
    if (!Wood().IsOpen())
        return (void)UITipsManager::ShowTextTips(Texts::Of(Texts::finished), 2.5f);
    if (Wood().Wood().IsMoleFound())
        return;
    if (Wood().hammers.IsMissed()) {
        PunchScale(&At<Object>("view/hammers"), 0.15f, 0.5f);  // there one sees how the next one comes
        UITipsManager::ShowTextTips(Texts::Of(kNoHammers), 3, Tone::No);
        return At<Host>("view/corner/host").React(Host::NothingLeft);
    }
    Burrows::Found found = Wood().Knock(door);
    // Closed means that the knock was refused, for instance at a door that has already been
    // opened.
    if (found.who == Burrows::Closed)
        return;
    // Granted at once but kept back from view until the animal shows it; Open lets it fly. Only
    // things have a count, so nobody, the chestnut and the mole skip this.
    if (found.thing.itemNum) {
        Rewards::Grant({found.thing});
        m_later.Keep({found.thing});
    }
    auto burrow = m_burrows->Find(ToText(door));
    // Switching the door off stops further taps and makes PeepOut pass this burrow by.
    burrow->Find("door")->SetActive(false);
    burrow->Find("peep")->SetActive(false);
    // PeepOut may be moving this lid. Its tween is stopped so that it can't work against Open, and
    // the lid is put back by hand; the eyes were hidden above because the stopped tween may never
    // get to do so.
    Tweens::Kill(burrow->Find("lid"));
    burrow->Find("lid")->SetLocalPosition({});
    auto hammer = burrow->Find("hammer");
    hammer->SetActive(true);
    hammer->SetLocalRotation(kRaised);
    // Six swings of 0.075 seconds make three strikes, down at about 0.08, 0.23 and 0.38 seconds.
    // The sounds below start at 0.07, 0.22 and 0.37 to meet them, so both must be changed
    // together.
    RotateTo(hammer, kStrikes, kKnocks / 6).SetLoops(6, Loop::BackAndForth);
    for (int knock = 0; knock < 3; ++knock)
        After(burrow, kKnocks / 3 * float(knock) + 0.07f, [burrow, knock] {
            Sounds::Play("wakuang", knock);
            Shake(burrow, {4, 3}, 2, 0.1f);
        });
    // a breath before the door opens, in which one may hear who is at home
    if (found.who != Burrows::Nobody)
        After(burrow, kKnocks, [] { Sounds::Play("mole_door"); });
    // The door opens 0.9 seconds after the tap. The result is captured by value, as the local one
    // is gone by then.
    After(burrow, kKnocks + 0.45f, [this, door, found, hammer] {
        hammer->SetActive(false);
        Open(door, found);
    });
}

void WhackMoleDlg::ComeOut(Object& burrow, const std::string& picture, const std::string& thing) {
    constexpr float kUp = 96, kBelow = -130;
    auto who = burrow.Find("hole/who");
    who->SetActive(true);
    who->At<Image>("picture").SetPicture(picture);
    who->At<Image>("thing").SetPicture(thing);
    // Starts below the edge of the hole, at the depth to which Open lets the visitor sink again.
    who->SetLocalPosition({0, kBelow});
    MoveLocalY(who, kUp, 0.35f).SetEase(Ease::OutBack);
}

// He is at home in one place at a time: what he says is heard at the door that he has opened.
void WhackMoleDlg::MoveHost(const Object* burrow) {
    constexpr float kBubble = 126;
    Object& host = At<Object>("view/corner/host");
    host.Find("picture")->SetActive(!burrow);
    // Without a burrow he goes back to his corner, where his picture is shown again.
    if (!burrow)
        return host.SetLocalPosition({kBubble - 6, 10});
    Vec3 place = burrow->LocalPosition();
    // From burrows on the right he speaks towards the left: x = 300 gives -52.8, x = -290 gives
    // -189.2. The point goes through world space because he isn't a child of the burrows.
    host.SetPosition(m_burrows->ToWorld({place.x + (place.x > 0 ? -2.8f : 0.8f) * kBubble, place.y - 60}));
}

void WhackMoleDlg::Open(int door, const Burrows::Found& found) {
    constexpr int kIsThisYours = 92124;
    constexpr float kStays = 1.1f, kTells = 0.75f, kSwings = 46, kHatHeight = 90, kHelmetHeight = 50;
    if (!Wood().HasRun())
        return;
    auto burrow = m_burrows->Find(ToText(door));
    Layouts::Create("leafBurst", burrow);
    auto lid = burrow->Find("lid");
    MoveLocalY(lid, kSwings, 0.2f).SetEase(Ease::OutQuad);
    FadeTo(lid, 0, 0.2f).OnEnd([lid] { lid->SetActive(false); });
    auto icon = [](int item) { return ItemRows::IconOf(ToText(item)); };
    if (found.who == Burrows::Mole) {
        const std::string& hat = Wood().run->hat;  // until there is one he wears his own
        ComeOut(*burrow, "chestnuts/mole", hat.empty() ? "chestnuts/helmet" : icon(ToInt(hat)));
        // Put last so that the mole and his rays are drawn over the neighbouring burrows.
        burrow->SetLast();
        burrow->Find("rays")->SetActive(true);
        burrow->Find("hole/who/thing")->SetLocalPosition({0, hat.empty() ? kHelmetHeight : kHatHeight});
        Sounds::Play("wajinling");
        MoveHost(burrow);
        if (!std::exchange(m_hatPraised, true))
            At<Host>("view/corner/host").Say(Texts::Of(kIsThisYours));
        // Returns before the steps at the end, so the mole stays out and no leaves cover him until
        // the level is won.
        After(burrow, 2 * kStays, [this] { WinLevel(); });
        return;
    }
    if (found.who == Burrows::Nobody) {
        ComeOut(*burrow, "chestnuts/eyes", "");
        Sounds::Play("nobody_in");
    } else if (found.who == Burrows::Chestnut) {
        ComeOut(*burrow, "chestnuts/squirrel", "");
        Sounds::Play("get_xp");
        // The nut sets off once the squirrel is up; RollIn redraws the store when it lands.
        After(burrow, 0.7f, [this, burrow] { RollIn(burrow->Position()); });
    } else {
        ComeOut(*burrow, door % 2 ? "chestnuts/hedgehog" : "chestnuts/rabbit", icon(found.thing.itemId));
        Sounds::Play("open_gift_box");
        // The thing leaves the animal's paws at the moment its copy flies off, so it is never seen
        // twice.
        After(burrow, 0.6f, [this, burrow, found] {
            burrow->At<Image>("hole/who/thing").SetPicture("");
            m_later.Fly({found.thing}, burrow->Position());
        });
    }
    // Told after the visitor has been seen but before he sinks back at 1.1 seconds.
    After(burrow, kTells, [this] { TellOfLastDoor(); });
    After(burrow, kStays, [burrow] {
        MoveLocalY(burrow->Find("hole/who"), -130, 0.25f).SetEase(Ease::InQuad).OnEnd([burrow] { burrow->Find("leaves")->SetActive(true); });
    });
}

// All the others were somebody else's. He says so once a visit.
void WhackMoleDlg::TellOfLastDoor() {
    constexpr int kThatIsMe = 92123;
    // Checked again because the mole may have been found at another door during the delay.
    if (!Wood().HasRun() || Wood().Wood().IsMoleFound())
        return;
    // With one door left and no mole yet, it has to be his.
    if (std::ranges::count(Wood().run->shakenState, int(Burrows::Closed)) == 1 && !std::exchange(m_lastDoorTold, true))
        At<Host>("view/corner/host").Say(Texts::Of(kThatIsMe));
}

// Whoever is at home wants to know who stands there and doesn't knock.
Task WhackMoleDlg::PeepOut() {
    constexpr float kPatience = 5, kLooks = 0.9f, kLifts = 40, kOpens = 0.2f;
    // Runs until the dialog goes. The wait comes first in each round, so a burrow that is passed
    // over costs a full pause and the loop can't spin.
    for (;;) {
        co_await Seconds(kPatience);
        int door = Random::Range(0, m_burrows->ChildCount());
        Object* burrow = m_burrows->ChildAt(door);
        auto lid = burrow->Find("lid");
        if (!burrow->Find("door")->Active())
            continue;
        burrow->Find("peep")->SetActive(true);
        MoveLocalY(lid, kLifts, kOpens).SetEase(Ease::OutBack);
        // The lid opens in 0.2 seconds and starts to close at 0.9; the eyes go only when it is
        // shut.
        MoveLocalY(lid, 0, kOpens / 2).SetDelay(kLooks).OnEnd([burrow] { burrow->Find("peep")->SetActive(false); });
        Sounds::Play("object_tap");
    }
}

void WhackMoleDlg::WinLevel() {
    // Reached from a timer as well as from InitUI, so the dialog may be closing by now.
    if (!Wood().HasRun() || Closing())
        return;
    // Read beforehand because LeaveLevel runs among the arguments below, whose order of evaluation
    // isn't fixed, and the prize belongs to the level being left.
    int level = Wood().run->level;
    // The prize dialog can outlive this one, so the callback holds a Ref and tests it before
    // showing the next level.
    PrizeDlg::Win("WhackMoleLevelReward", level, Wood().LeaveLevel(), [dialog = Ref(this)] {
        if (dialog && Wood().HasRun())
            dialog->ShowLevel();
    });
}

// The log

constexpr int kHollows = 12;

void WhackMoleDlg::ShowStore() {
    if (!Wood().HasRun())
        return;
    // Counts above twelve simply leave all hollows full.
    for (int i = 1; i <= kHollows; ++i)
        m_store->Find(ToText(i) + "/nut")->SetActive(i <= Wood().run->getLiziNum);
    for (const Rec<WhackMoleRewardInfo>& gift : WhackMoleEvent::Store()) {
        RewardCell& cell = m_store->At<RewardCell>("gift" + ToText(gift->id));
        // Whichever gift is tapped, everything that is ready is taken together.
        cell.take = [this] { TakeStored(); };
        cell.ShowGift(GiftTrack::ParseRewards(GiftTrack::ForSeason(gift->rewardList)), Wood().StateOf(*gift));
    }
}

void WhackMoleDlg::RollIn(Vec3 from) {
    // A copy travels and the original stays as the pattern. It hangs on the base view so that it
    // can cross from the burrows to the store.
    Object* nut = m_store->Find("nut")->CopyLook(m_baseView);
    nut->SetActive(true);
    nut->SetPosition(from);
    Spin(nut, 0.3f);
    // The chestnut is already counted, so the third one rolls to hollow 3; from the twelfth on
    // they all go to the last. The store is redrawn on landing, which fills the hollow just as the
    // copy disappears.
    MoveTo(nut, m_store->Find(ToText(std::min(Wood().run->getLiziNum, kHollows)))->Position(), 0.6f).SetEase(Ease::InQuad).OnEnd([this, nut] {
        nut->Destroy();
        ShowStore();
    });
}

void WhackMoleDlg::TakeStored() {
    for (const ItemReawrdInfo& reward : Wood().TakeStored())
        Give(reward, m_store->Position());
    // Redrawn after the taking, so that the gifts show their new state.
    ShowStore();
}
