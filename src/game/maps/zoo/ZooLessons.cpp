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
#include "engine/input/Touch.h"
#include "engine/widgets/Veil.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/IdleHint.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooStories.h"
#include "game/story/Stories.h"
#include "game/ui/Guide.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static RoleData& Zoo() { return RoleData::Instance(); }
static bool InTheZoo() { return Scene::Name() == "ZoomScene" && ItemCreateFactory::Shown(); }

constexpr int kPostcard = 2310, kHoleInTheHedge = 2320, kKeepShut = 2330, kGiftBush = 2340;
constexpr const char *kKnockingChest = "3211", *kBush = "3120";

// The postcard invites whoever hasn't found the way alone.
static const bool s_past = Stories::isPast.Add([](int story) {
    return story == kPostcard && Holds(GameData::Instance().playInfo->storyList, kHoleInTheHedge);
});

static Object* ItemOf(const char* itemId) { return InTheZoo() ? ItemCreateFactory::Shown()->GetItemByItemId(itemId) : nullptr; }

// What is said about it has room over it.
static void LookAt(Object* item) {
    if (item)
        EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position() + Vec3(0, 0.8f));
}

static void TellOfChest() {
    LookAt(ItemOf(kKnockingChest));
    EventManager::dispatchEvent(EventType::PLAYSTORY, kKeepShut);
}

// The first merges

namespace {
struct FirstMerge {
    Cell from, orFrom, to;
    int text;
};

// All is dark but the animals that it is about, the keeper tells what to do, and a hand shows the way.
class ZooGuidPanel : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override { Start(ShowStep()); }
    void OnUpdate() override;
    void OnHide() override { Hear(false); }
    void TapDark();

private:
    void Hear(bool on);
    Task ShowStep();
    void ShowHole(bool isNew);
    void ShowHand();
    void OnTaken(const EventData&);
    void OnPutDown(const EventData& merged);
    Task GoOn();

    Vec3 m_start, m_end;
    double m_touched = 0, m_begun = 0;
    TaskRef m_next;
    Ref<Object> m_hand = Child("hand");
};

class ZooGuideDark : public Veil {
public:
    void OnCreate() override { SetTint(Color(0x14, 0x16, 0x2A).WithAlpha(0.62f)); }
    void OnClick(const Touch&) override { Owner().GetUp<ZooGuidPanel>()->TapDark(); }
};
}
COMPONENT(ZooGuidPanel, Component);
COMPONENT(ZooGuideDark, Veil);

static const FirstMerge kMerges[] = {{{-5, -4}, {-5, -4}, {-3, -3}, 95590}, {{-3, -3}, {-3, -4}, {-2, -3}, 95591}};

static Object* ItemAt(Cell cell) { return ItemCreateFactory::Shown()->GetItemByLoacl(cell); }

static Object* StartOf(const FirstMerge& merge) {
    Object* item = ItemAt(merge.from);
    return item ? item : ItemAt(merge.orFrom);
}

static bool IsOver() { return Zoo().zooGuide >= int(std::size(kMerges)); }

// Who has merged those animals already knows how.
static bool CanMerge() {
    const FirstMerge* merge = IsOver() ? nullptr : &kMerges[Zoo().zooGuide];
    return merge && StartOf(*merge) && ItemAt(merge->to);
}

static void EndMerges() {
    Zoo().zooGuide = int(std::size(kMerges));
    RoleData::SaveRoleData();
    TellOfChest();
}

static Object* OpenMerge() {
    if (!InTheZoo() || IsOver())
        return nullptr;
    if (!CanMerge()) {
        EndMerges();
        return nullptr;
    }
    Object* panel = Layouts::Create("ZooGuidePanel", Scene::Find("Canvas"));
    panel->SetName("guideDlg");
    return panel;
}

static void TeachMerging() { PopupQueue::OpenDiaogByName("ZooGuidePanel", BasePanel::Lesson, OpenMerge); }

void ZooGuidPanel::Hear(bool on) {
    EventManager::Hear(on, this, {{EventType::SELECSCENEITEM, &ZooGuidPanel::OnTaken}, {EventType::ZOOCOMPLETEGUIDE, &ZooGuidPanel::OnPutDown}});
}

Task ZooGuidPanel::ShowStep() {
    constexpr float kJourney = 0.9f;
    const FirstMerge& merge = kMerges[Zoo().zooGuide];
    ItemPanel::CloseAny();  // it would call the map back to itself
    View::Main()->Owner().Send("MoveWithNoCtl", Grid::Centre(merge.to));
    co_await Seconds(kJourney);
    Object *item = StartOf(merge), *target = ItemAt(merge.to);
    if (!item || !target)
        co_return Owner().Destroy();
    m_start = item->Position();
    m_end = target->Position();
    ShowHole(true);
    auto& words = At<Label>("box/text");
    words.SetText(Texts::Of(merge.text));
    FadeTo(&words.Owner(), 0, 0.2f).From();
    FadeTo(&Owner(), 1, 0.3f);
    ShowHand();
    m_begun = Clock::Time();
}

void ZooGuidPanel::ShowHole(bool isNew) {
    constexpr float kAround = 125;
    const Vec2 start = Owner().ToLocal(m_start), end = Owner().ToLocal(m_end);
    const Vec2 size(std::abs(end.x - start.x) + 2 * kAround, std::abs(end.y - start.y) + 2 * kAround);
    const Veil::Hole hole{Veil::Shape::Circle, (start + end) * 0.5f, size};
    isNew ? At<Veil>("veil").GlideTo(hole) : At<Veil>("veil").SetHole(hole);
}

// Whoever finds no way on has it done for them.
void ZooGuidPanel::TapDark() {
    constexpr double kPatience = 4;
    if (m_begun > 0 && Clock::Time() - m_begun > kPatience && CanMerge())
        StartOf(kMerges[Zoo().zooGuide])->Get<BaseMoveCtl>()->CarryTo(kMerges[Zoo().zooGuide].to);
}

void ZooGuidPanel::ShowHand() {
    m_hand->SetActive(true);
    m_hand->SetPosition(m_start);
    Sequence::On(m_hand).Append(MoveTo(m_hand, m_end, 1).SetEase(Ease::InOutSine)).Wait(0.6f).SetLoops(-1);
}

void ZooGuidPanel::OnTaken(const EventData&) {
    Tweens::Kill(m_hand);
    m_hand->SetActive(false);
    m_touched = Clock::Time();
}

// Somebody who has put the animal down beside the others is shown again.
void ZooGuidPanel::OnUpdate() {
    constexpr double kPatience = 3;
    if (m_start != m_end)
        ShowHole(false);  // it stays on the land, whatever the camera and the window do
    if (m_next.Running())
        return;
    if (Touches::Count() > 0)
        m_touched = Clock::Time();
    else if (m_touched > 0 && !m_hand->Active() && Clock::Time() - m_touched > kPatience)
        ShowHand();
}

void ZooGuidPanel::OnPutDown(const EventData& merged) {
    if (!merged.data.To<bool>() || Owner().Dying() || m_next.Running())
        return;
    ++Zoo().zooGuide;
    RoleData::SaveRoleData();
    m_begun = 0;
    m_next = Start(GoOn());
}

// When one has seen what came of it
Task ZooGuidPanel::GoOn() {
    constexpr float kLook = 1, kFade = 0.18f;
    co_await Seconds(kLook);
    if (CanMerge())
        co_return void(Start(ShowStep()));
    Drawing::GoOver(kFade);
    Owner().Destroy();
    EndMerges();
}

// What follows is pointed out where it stands.

static Guide s_chest({[] { return Zoo().zooGuide; }, [](int mark) {
                          Zoo().zooGuide = mark;
                          RoleData::SaveRoleData();
                      }},
                     [] { return ItemOf(kKnockingChest) != nullptr; }, {
    {.mark = 3, .find = [] { return ItemOf(kKnockingChest); }, .arrow = GuideBase::kAbove, .away = 40}});

namespace {
enum HouseStep { Present, Shop };
}
static Guide s_house(Guide::Kept("zooHouseGuide"), InTheZoo, {
    {.mark = 1, .find = [] { return Zoo().HasFirstPresent() ? ItemOf(RoleData::firstHouse) : nullptr; }, .text = 95593},
    {.mark = 2, .target = "ui/shopBtn", .arrow = GuideBase::kAbove}});

constexpr const char* kBushLesson = "zooBushGuide";
static Object* RipeBush() {
    if (InTheZoo())
        for (Object* bush : ItemCreateFactory::Shown()->GetItemListById(kBush))
            if (bush->Get<BaseItem>()->TapHint() == Texts::tapToCollect)
                return bush;
    return nullptr;
}
static Guide s_bush(Guide::Kept(kBushLesson), [] { return ItemOf(kBush) != nullptr; }, {{.mark = 1, .find = RipeBush, .text = 95592}});

void ZooLessons::HouseStands() {
    if (!InTheZoo() || !Zoo().GetZooRoomInfo(RoleData::firstHouse))
        return;
    s_house.Begin();
    s_house.GoOn();
    if (!Zoo().HasFirstPresent())
        PresentIsTaken();
    else if (s_house.IsAt(Present))
        LookAt(ItemOf(RoleData::firstHouse));
}

void ZooLessons::PresentIsTaken() { s_house.Done(Present); }

static void ShowChest() {
    constexpr int kChest = 3;
    Zoo().zooGuide = kChest;
    RoleData::SaveRoleData();
    LookAt(ItemOf(kKnockingChest));
    s_chest.GoOn();
}

static const bool s_sequels = Stories::AddSequel(kHoleInTheHedge, TeachMerging) && Stories::AddSequel(kKeepShut, ShowChest) &&
                              Stories::AddSequel(kGiftBush, [] {
                                  LookAt(RipeBush());
                                  s_bush.Begin();
                              });

void ZooLessons::TellOfBush() {
    constexpr int kLevel = 5;
    const bool isOpen = std::ranges::any_of(GameModelManager::Instance().GetZooMapUnLockList(), [](const auto& area) {
        return area->zooLevel == kLevel && Zoo().MapTypeIsOpen(area->maptype);
    });
    if (isOpen && Store::Int(kBushLesson) == 0 && !ZooStories::IsTold(kGiftBush))
        EventManager::dispatchEvent(EventType::PLAYSTORY, kGiftBush);
}

// Somebody looks at a place where there is nothing to do: a present waits at the display, or elsewhere there is more to merge,
// a chest, or something ripe.
static void ShowWhatLeadsOn() {
    if (!InTheZoo())
        return;
    for (const char* button : {"Canvas/ui/giftBtn", "Canvas/ui/shopBtn", "Canvas/ui/handBookBtn"})
        if (auto dot = Scene::Find(button + std::string("/redPoint")); dot && dot->Shown())
            return SideButtons::PointAt(dot->Parent());
    std::map<std::string, int> likes;
    for (Object* item : ItemCreateFactory::Shown()->GetMergeable())
        if (++likes[item->Get<BaseItem>()->Info()->itemId] == 3)
            return EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
    for (Object* item : ItemCreateFactory::Shown()->Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
        if (const auto& thing = *item->Get<BaseItem>(); thing.Info()->kindType == ItemInfo::Chest || thing.TapHint() == Texts::tapToCollect)
            return LookAt(item);
}

static const bool s_runs = [] {
    IdleHint::nothingInSight.Add(ShowWhatLeadsOn);
    GameCameraCtl::lessonRuns.Add([] { return Scene::Find("Canvas/guideDlg") && Scene::Name() == "ZoomScene"; });
    return true;
}();

void ZooLessons::GoOn() {
    constexpr int kMergesDone = int(std::size(kMerges));
    if (Zoo().zooGuide < kMergesDone)
        TeachMerging();
    else if (Zoo().zooGuide == kMergesDone)
        TellOfChest();
    HouseStands();
    TellOfBush();
    for (auto [lesson, item] : {std::pair(&s_bush, RipeBush()), std::pair(&s_chest, ItemOf(kKnockingChest))}) {
        lesson->GoOn();
        if (lesson->IsAt(0))
            LookAt(item);
    }
}

bool ZooLessons::ShopIsNew() { return !Zoo()._sheepIsOpen && Zoo().GetZooRoomInfo(RoleData::firstHouse); }

void ZooLessons::ShopIsLeft() {
    if (!ShopIsNew())
        return;
    Zoo()._sheepIsOpen = true;
    RoleData::SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    BasePanel::Tell(BasePanel::Lesson, "ZooMysticlePanel", {}, [] {
        if (auto director = Scene::Find("sheep"))
            director->Send("ShowArrowUI");
    });
}
