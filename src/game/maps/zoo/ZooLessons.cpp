/*
 * Leads newcomers through the merges, the knocking chest, the first house with its shop, and the
 * gift bush. The value zooGuide holds the way as far as the chest: 0 and 1 are the two merges, 2
 * means the chest's story is due, 3 that the chest is pointed out. House and bush keep marks of
 * their own. Lessons and stories take turns: the end of a story starts a lesson through its
 * sequel, and the end of the merges plays the next story. GoOn picks all this up when a visit
 * begins.
 */
#include "game/maps/zoo/ZooLessons.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <string>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemPanel.h"
#include "game/board/LessonDark.h"
#include "game/board/ThreeAlike.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/IdleHint.h"
#include "game/land/PointAt.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooStories.h"
#include "game/story/Stories.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Guide.h"
#include "game/ui/PopupQueue.h"

static RoleData& Zoo() { return RoleData::Instance(); }
// The name alone is not enough: the functions below use the shown board without checking it again.
static bool InTheZoo() { return Scene::Name() == "ZoomScene" && ItemCreateFactory::Shown(); }

constexpr int kPostcard = 2310, kHoleInTheHedge = 2320, kKeepShut = 2330, kGiftBush = 2340;
constexpr const char* kKnockingChest = "3211";

// The postcard invites whoever hasn't found the way alone.
static const bool s_past = Stories::isPast.Add([](int story) {
    return story == kPostcard && Holds(GameData::Instance().playInfo->storyList, kHoleInTheHedge);
});

static Object* ItemOf(const char* itemId) { return InTheZoo() ? ItemCreateFactory::Shown()->GetItemByItemId(itemId) : nullptr; }

// What is said about it has room over it.
static void LookAt(Object* item) {
    // Null is let through, so that callers can hand over whatever a search gave them.
    if (item)
        EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position() + Vec3(0, 0.8f));
}

static void TellOfChest() {
    LookAt(ItemOf(kKnockingChest));
    EventManager::dispatchEvent(EventType::PLAYSTORY, kKeepShut);
}

// The first merges

namespace {
// One merge to be taught. The animal to carry is looked for at from, and at orFrom if that cell is
// empty; text is the number of the keeper's words.
struct FirstMerge {
    Cell from, orFrom, to;
    int text;
};

// All is dark but the animals that it is about, the keeper tells what to do, and a hand shows the way.
class ZooGuidPanel : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override { m_next = Start(GoOn(0)); }
    void OnUpdate() override;
    void OnHide() override { Hear(false); }
    void TapDark();

private:
    void Hear(bool on);
    Task GoOn(float look);
    void ShowStep(const FirstMerge& merge);
    void ShowHand();
    void HideHand();
    void OnTaken(const EventData&);
    void OnPutDown(const EventData& merged);
    void End();

    Vec3 m_start, m_end;
    double m_carried = 0;  // when an animal was last in a hand
    // While this runs, the next step is being prepared, and taps, merges and the waiting hand are
    // left out of account.
    TaskRef m_next;
    Ref<Object> m_hand = Child("hand");
};
}
COMPONENT(ZooGuidPanel, Component, TapDark);

// The first merge is made at -3,-3, and there the second looks for its animal first. The first has
// no other place to look, so it names the same cell twice.
static const FirstMerge kMerges[] = {{{-5, -4}, {-5, -4}, {-3, -3}, 95590}, {{-3, -3}, {-3, -4}, {-2, -3}, 95591}};

// There are two merges, so 2 is over, and so is 3, which belongs to the chest.
static bool IsOver() { return Zoo().zooGuide >= int(std::size(kMerges)); }

static BaseMoveCtl* StartOf(const FirstMerge& merge) {
    auto itemAt = [](Cell cell) { return ItemCreateFactory::Shown()->GetItemByLoacl(cell); };
    Object* item = itemAt(merge.from);
    return PartOf<BaseMoveCtl>(item ? item : itemAt(merge.orFrom));
}

// The one whose animals still lie together. Who has merged them already knows how, and who has carried one away will find out.
static const FirstMerge* NextMerge() {
    // IsOver has to come first, since zooGuide is used as an index: at 2 it would point behind the
    // last merge. Null also when nobody is at the start or nothing there would merge at the goal.
    const FirstMerge* merge = IsOver() ? nullptr : &kMerges[Zoo().zooGuide];
    const BaseMoveCtl* start = merge ? StartOf(*merge) : nullptr;
    return start && !start->MergesWith(merge->to).empty() ? merge : nullptr;
}

static void EndMerges() {
    // Jumps over merges that are left, for example from 0 straight to 2, and saves before the
    // story is asked for.
    Zoo().zooGuide = int(std::size(kMerges));
    RoleData::SaveRoleData();
    TellOfChest();
}

static Object* OpenMerge() {
    if (!InTheZoo() || IsOver())
        return nullptr;
    // The animals may no longer lie as the lesson needs them. Then no panel opens, and the chest's
    // story follows at once.
    if (!NextMerge()) {
        EndMerges();
        return nullptr;
    }
    Object* panel = Layouts::Create("ZooGuidePanel", Scene::Find("Canvas"));
    // The lessonRuns hook below looks for this very name under the canvas. With another one,
    // ZooItemMoveCtl would no longer hold back drops that don't merge.
    panel->SetName("guideDlg");
    return panel;
}

static void TeachMerging() { PopupQueue::OpenDiaogByName("ZooGuidePanel", BasePanel::Lesson, OpenMerge); }

void ZooGuidPanel::Hear(bool on) {
    EventManager::Hear(on, this, {{EventType::SELECSCENEITEM, &ZooGuidPanel::OnTaken}, {EventType::ZOOCOMPLETEGUIDE, &ZooGuidPanel::OnPutDown}});
}

// The next step, when one has seen what came of the last
Task ZooGuidPanel::GoOn(float look) {
    constexpr float kJourney = 0.9f;
    co_await Seconds(look);
    if (const FirstMerge* merge = NextMerge()) {
        ItemPanel::CloseAny();  // it would call the map back to itself
        View::Main()->Owner().Send("MoveWithNoCtl", Grid::Centre(merge->to));
        co_await Seconds(kJourney);
    }
    // Asked again after the journey, because the board may have changed in the meantime.
    const FirstMerge* merge = NextMerge();
    merge ? ShowStep(*merge) : End();
}

void ZooGuidPanel::ShowStep(const FirstMerge& merge) {
    // Needs a merge that NextMerge has just returned, as the start is used here without a check.
    const BaseMoveCtl& start = *StartOf(merge);
    m_start = start.Owner().Position();
    m_end = ItemCreateFactory::Shown()->GetItemByLoacl(merge.to)->Position();
    // The places left bright: the animal to carry and those it would merge with at the goal.
    std::vector<Vec3> places{m_start};
    for (const BaseMoveCtl* like : start.MergesWith(merge.to))
        places.push_back(like->Owner().Position());
    At<LessonDark>("dark").ShowAround(std::move(places));
    auto& words = At<Label>("box/text");
    words.SetText(Texts::Of(merge.text));
    FadeTo(&words.Owner(), 0, 0.2f).From();
    FadeTo(&Owner(), 1, 0.3f);
    ShowHand();
}

// Whoever finds no way on has it done for them, or goes on without it.
void ZooGuidPanel::TapDark() {
    if (m_next.Running())
        return;
    const FirstMerge* merge = NextMerge();
    // The animal is carried by itself if it can be. When no merge is left or CarryTo fails, the
    // whole lesson ends, so nobody is stuck in the dark.
    if (!merge || !StartOf(*merge)->CarryTo(merge->to))
        End();
}

void ZooGuidPanel::ShowHand() {
    m_hand->SetActive(true);
    m_hand->SetPosition(m_start);
    // A round takes 1.6 seconds, one for the way and 0.6 of rest, and repeats until HideHand kills
    // it.
    Sequence::On(m_hand).Append(MoveTo(m_hand, m_end, 1).SetEase(Ease::InOutSine)).Wait(0.6f).SetLoops(-1);
}

void ZooGuidPanel::HideHand() {
    Tweens::Kill(m_hand);
    m_hand->SetActive(false);
}

void ZooGuidPanel::OnTaken(const EventData&) {
    HideHand();
    m_carried = Clock::Time();
}

// Somebody who has put the animal down beside the others is shown again.
void ZooGuidPanel::OnUpdate() {
    constexpr double kPatience = 3;
    if (m_next.Running())
        return;
    // As long as the map can't be moved, the time is set anew in each frame, so the three seconds
    // count from the moment the hand is free again. Before the first animal is taken m_carried is
    // 0, and nothing has to be shown again.
    if (!GameCameraCtl::canmove())
        m_carried = Clock::Time();
    else if (m_carried > 0 && !m_hand->Active() && Clock::Time() - m_carried > kPatience)
        ShowHand();
}

void ZooGuidPanel::OnPutDown(const EventData& merged) {
    constexpr float kLook = 1;
    // ZooItemMoveCtl sends false for a drop it has refused, and that is no progress. The check for
    // a running step keeps a merge from being counted while the next one is still coming up.
    if (!merged.data.To<bool>() || Owner().Dying() || m_next.Running())
        return;
    HideHand();
    // Saved before the wait, so whoever leaves now goes on with the next merge. From 0 it becomes
    // 1 and the second merge is shown; from 1 it becomes 2, NextMerge finds nothing and the panel
    // ends.
    ++Zoo().zooGuide;
    RoleData::SaveRoleData();
    m_next = Start(GoOn(kLook));
}

void ZooGuidPanel::End() {
    constexpr float kFade = 0.18f;
    Drawing::GoOver(kFade);
    Owner().Destroy();
    EndMerges();
}

// What follows is pointed out where it stands.

static Guide s_chest({[] { return Zoo().zooGuide; }, [](int mark) {
                          // This guide shares zooGuide with the merges. Its one step therefore has
                          // mark 3, beyond the values 0 to 2 that they use.
                          Zoo().zooGuide = mark;
                          RoleData::SaveRoleData();
                      }},
                     [] { return ItemOf(kKnockingChest) != nullptr; }, {
    {.mark = 3, .find = [] { return ItemOf(kKnockingChest); }, .arrow = GuideBase::kAbove, .away = 40}});

namespace {
// Positions of the steps in s_house, in the same order.
enum HouseStep { Present, Shop };
}
static Guide s_house(Guide::Kept("zooHouseGuide"), InTheZoo, {
    {.mark = 1, .find = [] { return Zoo().HasFirstPresent() ? ItemOf(RoleData::firstHouse) : nullptr; }, .text = 95593},
    {.mark = 2, .target = "ui/shopBtn", .arrow = GuideBase::kAbove}});

constexpr const char* kBushLesson = "zooBushGuide";
static Object* RipeBush() {
    // Ripeness is read from the hint for a tap: the first bush whose hint is the one for
    // collecting is taken.
    if (InTheZoo())
        for (Object* bush : ItemCreateFactory::Shown()->GetItemListById(ItemIds::giftBush))
            if (bush->Get<BaseItem>()->TapHint() == Texts::tapToCollect)
                return bush;
    return nullptr;
}
// The guide may run as soon as a gift bush stands on the board, but its step finds only a ripe
// one.
static Guide s_bush(Guide::Kept(kBushLesson), [] { return ItemOf(ItemIds::giftBush) != nullptr; }, {{.mark = 1, .find = RipeBush, .text = 95592}});

void ZooLessons::HouseStands() {
    if (!InTheZoo() || !Zoo().GetZooRoomInfo(RoleData::firstHouse))
        return;
    s_house.Begin();
    s_house.GoOn();
    // If the present is gone already, its step is ended at once, which must come after Begin.
    // Otherwise the camera goes to the house while that step is due.
    if (!Zoo().HasFirstPresent())
        PresentIsTaken();
    else if (s_house.IsAt(Present))
        LookAt(ItemOf(RoleData::firstHouse));
}

void ZooLessons::PresentIsTaken() { s_house.Done(Present); }

static void ShowChest() {
    constexpr int kChest = 3;
    // From now on GoOn doesn't tell the chest's story again but lets s_chest point at it.
    Zoo().zooGuide = kChest;
    RoleData::SaveRoleData();
    LookAt(ItemOf(kKnockingChest));
    s_chest.GoOn();
}

// What follows the end of each story: the merges after 2320, the chest after 2330, the bush after
// 2340.
static const bool s_sequels = Stories::AddSequel(kHoleInTheHedge, TeachMerging) && Stories::AddSequel(kKeepShut, ShowChest) &&
                              Stories::AddSequel(kGiftBush, [] {
                                  LookAt(RipeBush());
                                  s_bush.Begin();
                              });

static bool LandOfBushIsOpen() {
    constexpr int kLevel = 5;
    return std::ranges::any_of(GameModelManager::Instance().GetZooMapUnLockList(), [](const auto& area) {
        return area->zooLevel == kLevel && Zoo().MapTypeIsOpen(area->maptype);
    });
}

static bool TaskAsksForGifts() {
    constexpr int kOfTheDay = 18, kOfTheWeek = 8;
    return DailyTaskModel::Instance().AskFor(kOfTheDay) || WeeklyTaskModel::Instance().AskFor(kOfTheWeek);
}

void ZooLessons::TellOfBush() {
    // Open land is enough by itself, even if no bush is ripe. A task alone needs a ripe one, or
    // there would be nothing to point at.
    if (Store::Int(kBushLesson) == 0 && !ZooStories::IsTold(kGiftBush) && (LandOfBushIsOpen() || (TaskAsksForGifts() && RipeBush())))
        EventManager::dispatchEvent(EventType::PLAYSTORY, kGiftBush);
}

void ZooLessons::BushIsRipe() {
    if (Store::Int(kBushLesson) == 0)
        BasePanel::Teach("bush", TellOfBush);
}

// A button that calls and to which nobody was led on this visit: the next one has buttons of its own.
static Object* CallingButton() {
    // The order of the paths decides. If all three buttons call, three calls return gift, shop and
    // handbook in turn, and a fourth returns null.
    static std::map<std::string, Ref<Object>> s_shown;
    for (const std::string path : {"Canvas/ui/giftBtn", "Canvas/ui/shopBtn", "Canvas/ui/handBookBtn"})
        if (auto dot = Scene::Find(path + "/redPoint"); dot && dot->Shown() && !s_shown[path])
            return s_shown[path] = dot->Parent();
    return nullptr;
}

// Somebody looks at a place where there is nothing to do: a present waits at the display, or elsewhere there is more to merge,
// a chest, or something ripe.
static void ShowWhatLeadsOn() {
    if (!InTheZoo())
        return;
    // Each find returns at once, so a single hint is given: a button before a merge, and a merge
    // before a chest or something ripe.
    if (Object* button = CallingButton())
        return PointAtButton(button);
    const auto board = ItemCreateFactory::Shown();
    if (const ThreeAlike likes(board->Map()); likes.Exist())
        return PointAt(likes);
    // Tiles with a limit are passed over.
    for (Object* item : board->Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
        if (const auto& thing = *item->Get<BaseItem>(); thing.Info()->kindType == ItemInfo::Chest || thing.TapHint() == Texts::tapToCollect)
            return LookAt(item);
}

static const bool s_runs = [] {
    IdleHint::nothingInSight.Add(ShowWhatLeadsOn);
    // Answers GameCameraCtl::lessonRuns, which ZooItemMoveCtl asks before it lets an animal be
    // dropped.
    GameCameraCtl::lessonRuns.Add([] { return Scene::Find("Canvas/guideDlg") && Scene::Name() == "ZoomScene"; });
    return true;
}();

void ZooLessons::GoOn() {
    constexpr int kMergesDone = int(std::size(kMerges));
    // With 0 or 1 the merges go on, and with 2 the chest's story comes. With 3 neither does, and
    // s_chest takes over in the loop below.
    if (Zoo().zooGuide < kMergesDone)
        TeachMerging();
    else if (Zoo().zooGuide == kMergesDone)
        TellOfChest();
    HouseStands();
    TellOfBush();
    for (auto [lesson, item] : {std::pair(&s_bush, RipeBush()), std::pair(&s_chest, ItemOf(kKnockingChest))}) {
        lesson->GoOn();
        // The camera goes only to a lesson whose first step is due. If both are, the chest comes
        // last and its camera move is the later one.
        if (lesson->IsAt(0))
            LookAt(item);
    }
}

bool ZooLessons::ShopIsNew() { return !Zoo()._sheepIsOpen && Zoo().GetZooRoomInfo(RoleData::firstHouse); }

void ZooLessons::ShopIsLeft() {
    if (!ShopIsNew())
        return;
    // Set and saved first, so ShopIsNew is false from here on and leaving the shop again does
    // nothing.
    Zoo()._sheepIsOpen = true;
    RoleData::SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    BasePanel::Tell(BasePanel::Lesson, "ZooMysticlePanel", {}, [] {
        // Looked up only when the callback runs, because she may be gone by then.
        if (auto director = Scene::Find("sheep"))
            director->Send("ShowArrowUI");
    });
}
