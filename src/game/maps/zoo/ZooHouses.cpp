// Fully grown animals move into a house of their own: the first of a family into its area, which opens as a whole. Each that grows
// up later makes the house a level better.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Feast.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/maps/zoo/ZoomMapCtl.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"

static RoleData& Zoo() { return RoleData::Instance(); }
// Null for an animal without a house of its own, which the callers use as the test for fully
// grown.
static Rec<ZooRoomConfig> HouseOf(const std::string& animal) { return GameModelManager::Instance().GetZooRoomConfig(animal); }

static int ExperienceOf(const ItemInfo& animal) {
    static constexpr int kByQuality[] = {30, 30, 40, 50};
    auto row = GameModelManager::Instance().ZooZooInfo().Get(ToInt(animal.itemId));
    // The quality is clamped to the table, so 5 counts as 3 and gives 50; an animal without a row
    // gets 30.
    return kByQuality[row ? std::clamp(row->quality, 0, 3) : 0];
}

// House, land and experience are saved in one frame; then it is told, and seen.
static bool MoveIn(Object& animal, ZoomItemCreateCtl& board) {
    constexpr float kFlight = 0.5f, kJoy = 1;
    const Rec<ItemInfo> info = animal.Get<BaseItem>()->Info();
    auto config = HouseOf(info->itemId);
    auto area = GameModelManager::Instance().GetZooUnLockInfoByAnimal(ToInt(info->itemId));
    auto land = Scene::Find<ZoomMapCtl>();
    if (!area || !land)
        return false;
    land->OpenMapByUnLockInfo(*area);
    Cell place = Cell::Of(area->position);
    if (!board.HasRoomForLarge(place))
        return false;
    // From here on the family counts as housed, so LetMoveIn no longer picks its other animals.
    Zoo().AddZooRoomInfo(*config);
    Object* house = board.CreateLarge(config->itemId, place);
    // Both places and a copy of the look are taken before the animal is destroyed; the copy makes
    // the flight later.
    Vec3 start = animal.Position(), end = house->Position();
    Ref<Object> flying = animal.CopyLook(animal.Parent());
    animal.Send("DestroyItem");
    ZoomItemCreateCtl::AddExperience(ExperienceOf(*info), start);
    // A lift tween still running on the new house could work against the scale of 0 set next,
    // which keeps it unseen until the flight is over.
    Tweens::KillId("lift", house);
    house->SetLocalScale(0);
    // This runs later, when its turn among the news comes, so it captures copies and holds the
    // house by reference object instead of a bare pointer.
    BasePanel::Tell(BasePanel::House, "ZooRoomUnLockPanel", info->itemId, [=, house = Ref<Object>(house)] {
        LookOn(kFlight + kJoy);
        EventManager::dispatchEvent(EventType::MOVECAMERA, end);
        auto way = BezierUtils::GetBeizerPointList(start, CommonUtils::CalcControlPosUp(start, end, 2, {0, 1}), end, 12);
        PathTo(flying, way, kFlight, false).OnEnd([=] {
            flying->Destroy();
            Sounds::Play("build_castle");
            Celebrate(*house->Get<BaseItem>());
            EventManager::dispatchEvent(EventType::ZOOUNLOCKANIMAL, area);
            BasePanel::Teach("house", ZooLessons::HouseStands);
        });
    }, info->itemId);
    return true;
}

// Gives whether anything does.
static bool PointAtWhatIsInTheWay(const Object& animal, const ZoomItemCreateCtl& board) {
    constexpr int kInTheWay = 177202;
    auto area = GameModelManager::Instance().GetZooUnLockInfoByAnimal(ToInt(animal.Get<BaseItem>()->Info()->itemId));
    if (!area)
        return false;
    const Cell place = Cell::Of(area->position);
    bool any = false;
    // No early exit, so everything on the square gets its arrow; tip and camera follow once,
    // afterwards.
    for (Cell cell : BaseMoveCtl::Square(place))
        if (Object* item = board.GetItemByLoacl(cell)) {
            item->Get<BaseItem>()->ShowJianTou();
            any = true;
        }
    if (any) {
        Hooks::showTip(kInTheWay);
        EventManager::dispatchEvent(EventType::MOVECAMERA, Grid::Centre(place));
    }
    return any;
}

// Where something stands in the way they wait until it has gone. In each visit the player is told so once.
static Task LetMoveIn(ZoomItemCreateCtl* board) {
    constexpr float kLook = 0.8f;
    bool told = false;
    for (bool any = true; any;) {
        co_await Seconds(kLook);
        auto grown = board->Where([](const MapTileInfo& tile, const ItemInfo& info) {
            auto config = tile.IsOpen() ? HouseOf(info.itemId) : nullptr;
            return config && !Zoo().GetZooRoomInfo(config->itemId);
        });
        any = !grown.empty();
        // any_of stops at the first that moves in, so there is at most one per round. That matters
        // because a move destroys items and changes the board, while the list was gathered before;
        // the next round gathers it anew.
        const bool moves = std::ranges::any_of(grown, [=](Object* animal) { return MoveIn(*animal, *board); });
        // Pointing waits until nobody moved, the map is uncovered and no finger is down. If
        // nothing was found to point at, told stays false and the next round tries again.
        if (!moves && !told && !PopupQueue::MapCovered() && Touches::Count() == 0)
            told = std::ranges::any_of(grown, [=](const Object* animal) { return PointAtWhatIsInTheWay(*animal, *board); });
    }
}

static const bool s_hears = ZoomItemCreateCtl::arrived.Add([](const ItemInfo& info, ZoomItemCreateCtl& board, Came way) {
    // Shared by all arrivals, so a single task serves every waiting animal and a new one starts
    // only after the last has ended.
    static TaskRef waits;
    auto config = HouseOf(info.itemId);
    if (config && way != Came::Freed && !Zoo().GetZooRoomInfo(config->itemId) && !waits.Running())
        waits = board.Start(LetMoveIn(&board));
    // Counts only animals that were just made, not those that arrive in other ways, and does so
    // whether or not the house already stands.
    if (config && way == Came::Made)
        Zoo().AnimalIsMade(*config);
});
