/*
 * Holds the state of the zoo in one saved record: habitats, bushes, level, currencies, bag,
 * handbook, animals and land. Callers change it through the methods here, which as a rule save
 * first and send their event afterwards, so listeners find the new state. The maps are flattened
 * into lists by BeforeSave and built again by AfterLoad; between the two the maps are what counts.
 * Experience drives the level one step at a time, with inLevelState holding back the next step
 * until LevelIsDone.
 */
#include "game/maps/zoo/RoleData.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/MyEnum.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ZooFarmInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/net/AdManager.h"
#include "game/ui/Rewards.h"

// Of the rankings
constexpr int kLevel = 2, kHabitats = 3, kHandbook = 4;

static const bool s_model = Models::Register([] {
    static Saved<Rec<RoleData>>& zoo = RoleData::Slot();
    zoo.onRead.Add([] {
        const GameModelManager& tables = GameModelManager::Instance();
        // Levels are indices into the table, so the bound is its last index: 49 for 50 rows. The
        // max keeps an empty table from giving -1.
        Unseen(zoo, "level").Level(zoo->_level, std::max(0, int(tables.ZooLevelInfo().size()) - 1));
        Unseen(zoo, "bag").Sort(zoo->_bagList, [&](int animal) { return tables.ZooZooInfo().Has(animal); });
    });
});

Saved<Rec<RoleData>>& RoleData::Slot() {
    // Made at the first call, so it is ready for other statics in whatever order they are set up.
    static Saved<Rec<RoleData>> slot{"roleData", WhenMissing::CreateEmpty, {32, "roleData"}};
    return slot;
}

void RoleData::SaveRoleData() { Slot().Save(); }

// Habitats

int ZooRoomInfo::GetLeftTime() { return state == Resting ? int(std::max<int64_t>(0, totalTime - Clock::Since(lastTime))) : 0; }

void ZooRoomInfo::Rest() {
    constexpr int kHour = 3600, kDay = 24;
    state = Resting;
    // Each level saves an hour: level 1 rests for 23 hours, level 5 for 19.
    totalTime = (kDay - level) * kHour;
    lastTime = Clock::Now();
}

Rec<ZooRoomInfo> RoleData::GetZooRoomInfo(const std::string& itemId) const {
    return First(zooRoomList, [&](const auto& room) { return room->itemId == itemId; });
}

// The point at which a habitat is counted when it is first built
static std::string PointOf(const std::string& room) {
    struct Run { int first, last, point; };
    // Ids map one to one onto points within a run: 4933 gives 48 + 4933 - 4931 = 50. The runs
    // yield 41 to 47, 48 to 52 and 53 to 57, so no point is used twice. An id outside them gets an
    // empty text, and AddZooRoomInfo then reports nothing.
    for (Run run : {Run{4901, 4907, 41}, {4931, 4935, 48}, {4951, 4955, 53}})
        if (int id = ToInt(room); id >= run.first && id <= run.last)
            return ToText(run.point + id - run.first);
    return "";
}

void RoleData::AddZooRoomInfo(const ZooRoomConfig& config) {
    // Building a habitat that is already there raises its level instead. At the last level nothing
    // is changed, saved or announced.
    if (auto room = GetZooRoomInfo(config.itemId)) {
        if (room->level < ZooRoomInfo::kLastLevel) {
            ++room->level;
            SaveRoleData();
            EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
        }
        return;
    }
    zooRoomList.push_back(std::make_shared<ZooRoomInfo>(
        ZooRoomInfo{.itemId = config.itemId, .level = 1, .rewardId = config.rewardId, .activeId = config.activeId}));
    // Animals made before their habitat are waiting in grownEarly. std::erase takes them out and
    // returns their number; the first is covered by the level 1 just given, so three of them lead
    // to level 3. The habitat must already be in the list, or the inner calls would build another
    // instead of raising this one.
    for (auto early = std::erase(grownEarly, config.activeId); early > 1; --early)
        AddZooRoomInfo(config);
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    if (std::string point = PointOf(config.itemId); !point.empty())
        AdManager::GameBuryingPoint(point);
    Hooks::rankingChanged(kHabitats);
}

void RoleData::AnimalIsMade(const ZooRoomConfig& room) {
    if (GetZooRoomInfo(room.itemId))
        return AddZooRoomInfo(room);
    // One entry for each animal, repeats included, since AddZooRoomInfo counts them later.
    grownEarly.push_back(room.activeId);
    SaveRoleData();
}

bool RoleData::HasFirstPresent() const {
    auto room = GetZooRoomInfo(firstHouse);
    return room && room->IsNew();
}

// Bushes

ZooFarmStateInfo ZooFarmStateInfo::New(const ZooFarmInfo& row, const std::string& cell) {
    constexpr int kHour = 3600;
    // A new bush starts ripe, with needTime filled in but not yet running. A growTime of 3600
    // still gives a watchTvTime of 1, 3601 gives 3.
    return {.itemId = row.itemId, .localplace = cell, .state = Ripe, .watchTvTime = row.growTime <= kHour ? 1 : 3,
            .needTime = row.growTime};
}

int ZooFarmStateInfo::GetLeftTime() {
    // Never below zero, however long ago the time ran out, and zero in states other than Growing.
    return state == Growing ? int(std::max<int64_t>(0, needTime - Clock::Since(curTime))) : 0;
}

void ZooFarmStateInfo::Grow(int seconds) {
    state = Growing;
    curTime = Clock::Now();
    needTime = seconds;
}

// Maps travel as two lists each.

template <class K, class V>
static void Split(const Dict<K, V>& map, std::vector<K>& keys, std::vector<V>& values) {
    // Both lists are filled in the same pass, so equal indices belong together. Join depends on
    // that.
    keys.clear();
    values.clear();
    for (const auto& [key, value] : map) {
        keys.push_back(key);
        values.push_back(value);
    }
}

template <class K, class V>
static void Join(Dict<K, V>& map, const std::vector<K>& keys, const std::vector<V>& values) {
    map.Clear();
    // Lists of unequal length lose the surplus: five keys and four values make four entries. A key
    // that comes twice keeps its last value.
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
        map[keys[i]] = values[i];
}

static Rec<ListDataClass> ListOf(std::vector<int> data) {
    return std::make_shared<ListDataClass>(ListDataClass{std::move(data)});
}

void RoleData::BeforeSave() {
    Split(_handbookInfo, _handbookInfoKey, _handbookInfoValue);
    Split(_numBuyBox, _numBuyBoxKey, _numBuyBoxValue);
    Split(_limit, _limitKey, _limitValue);
    Split(_decorateList, _decorateListKey, _decorateListValue);
    _shopGoodsKey.clear();
    _shopGoodsValue.clear();
    for (const auto& section : _shopGoods) {
        // The pair of lists has to exist before Split can fill it. An empty section leaves an
        // empty pair, so the later sections keep their index.
        _shopGoodsKey.push_back(ListOf({}));
        _shopGoodsValue.push_back(ListOf({}));
        Split(section, _shopGoodsKey.back()->data, _shopGoodsValue.back()->data);
    }
    _airListKey.clear();
    _airListValue.clear();
    for (const auto& [key, cargo] : _airList) {
        _airListKey.push_back(key);
        _airListValue.push_back(ListOf(cargo));
    }
}

void RoleData::AfterLoad() {
    Join(_handbookInfo, _handbookInfoKey, _handbookInfoValue);
    Join(_numBuyBox, _numBuyBoxKey, _numBuyBoxValue);
    Join(_limit, _limitKey, _limitValue);
    Join(_decorateList, _decorateListKey, _decorateListValue);
    _shopGoods.clear();
    for (size_t i = 0; i < std::min(_shopGoodsKey.size(), _shopGoodsValue.size()); ++i)
        Join(_shopGoods.emplace_back(), _shopGoodsKey[i]->data, _shopGoodsValue[i]->data);
    _airList.Clear();
    for (size_t i = 0; i < std::min(_airListKey.size(), _airListValue.size()); ++i)
        _airList[_airListKey[i]] = _airListValue[i]->data;
    // Values from the save are brought back into their ranges before others use them.
    _experience = std::max(0, _experience);
    _bagOrderType = std::clamp(_bagOrderType, 0, 2);
    _tradOrderType = std::clamp(_tradOrderType, 0, 2);
    _buyBagCapacity = std::max(0, _buyBagCapacity);
    // A magnet of type 0 stands for none and becomes null.
    if (magnetInfo && magnetInfo->type == 0)
        magnetInfo = nullptr;
}

// Level

int RoleData::CountLevelExperience() const { return GameModelManager::Instance().ZooLevelInfo()[size_t(_level)]->experience; }

// _level counts from 0, so with 50 rows level 49 is the last.
bool RoleData::IsLastLevel() const { return _level + 1 >= int(GameModelManager::Instance().ZooLevelInfo().size()); }

void RoleData::SetLevel(int level) {
    constexpr int kShopOpens = 3;
    _level = level;
    // Compared with the index, not with ShownLevel. The goods are made when exactly this level is
    // set.
    if (level == kShopOpens) {
        FreshGoods();
        EventManager::dispatchEvent(EventType::LEVELINLUCK);
    }
    AdManager::GameBuryingPoint(ToText(ShownLevel()));
}

void RoleData::SetExperience(int value) {
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    _experience = std::max(0, value);
    // CountLevelExperience reads the row of _level before IsLastLevel is asked, so _level must lie
    // within the table even at the end.
    bool rises = !inLevelState && _experience >= CountLevelExperience() && !IsLastLevel();
    if (rises) {
        // Paid before SetLevel, because the cost is read from the row of the level being left: 120
        // at a cost of 100 leaves 20. The reward below comes from the row of the level just
        // reached.
        _experience -= CountLevelExperience();
        // Set before the reward is granted, so a SetExperience that is reached from there cannot
        // raise a second level.
        inLevelState = true;
        SetLevel(_level + 1);
        paidLevel = Rewards::Of(levels[size_t(_level)]->rewardIdList, levels[size_t(_level)]->rewardNumList);
        Rewards::Grant(paidLevel);
    }
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    // The events wait until the new level and the rest of the experience are saved.
    if (rises) {
        EventManager::dispatchEvent(EventType::ZOOLEVELUPEVENT);
        Hooks::rankingChanged(kLevel);
    }
}

void RoleData::LevelIsDone() {
    inLevelState = false;
    // Sets the same value again to see whether it is enough for another level: with 130 left and a
    // cost of 100, the next one rises at once and 30 remain.
    SetExperience(_experience);
}

// Leaves, blueberries, sunflowers and gift points

void RoleData::AddGold(const std::string& itemId, int count) {
    (itemId == "3001" ? _greenGold : itemId == "3002" ? _blueGold : _yellowGold) += count;
    // An id other than 3001 and 3002 has gone to _yellowGold, whatever it is.
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOSPECIALCURRENCY);
}

void RoleData::SetGiftCount(int value) {
    _giftCount = value;
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
}

// Bag

int RoleData::CountBagCapacity() const {
    constexpr int kFirst = 24, kByLevel = 160, kMost = 300;
    // Room is 24 up to level index 6 and grows by 4 a level to 160, which index 40 reaches. Bought
    // room comes on top, up to 300 together: index 10 with 20 bought makes 24 + 16 + 20 = 60.
    return std::min(kMost, std::min(kByLevel, kFirst + 4 * std::max(0, _level - 6)) + _buyBagCapacity);
}

void RoleData::SetBagList(int itemId) {
    // Two animals of a kind are two equal entries, and TakeFromBag removes just the first of them.
    _bagList.push_back(itemId);
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOBAGCHANGE);
}

bool RoleData::TakeFromBag(int itemId) {
    auto place = std::ranges::find(_bagList, itemId);
    if (place == _bagList.end())
        return false;
    _bagList.erase(place);
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOBAGCHANGE);
    return true;
}

void RoleData::SetBuyBagCapacity(int value) {
    _buyBagCapacity = value;
    SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOBAGCHANGE);
}

// Handbook

void RoleData::SetHandbookInfo(const std::string& itemId, int state, Vec3 place) {
    // The state of a known item can only rise: where 2 is stored, 1 changes nothing. Such an item
    // is not shown going into the book again, nor does it touch the ranking.
    if (int* known = _handbookInfo.Find(itemId)) {
        *known = std::max(*known, state);
        return;
    }
    _handbookInfo[itemId] = state;
    // It is seen to go into the book, once there is one, if it has a place there.
    if (state == 1 && ShownLevel() >= MyEnum::LUCKHANDBOOKLEVEL && GameModelManager::Instance().GetZooHandBookByItemId(itemId))
        EventManager::dispatchEvent(EventType::ACTIVITYITEMEVENT, std::pair(ToInt(itemId), place));
    Hooks::rankingChanged(kHandbook);
}

// Animals

void RoleData::AddActiveAnimalType(int type) {
    AddOnce(activeAnimalList, type);
    SaveRoleData();
}

bool RoleData::GetItemIsActive(const std::string& itemId) const {
    // Animals are activated by type, so one entry covers all items of that type. An unknown id
    // counts as not active.
    auto animal = GameModelManager::Instance().ZooZooInfo().Get(ToInt(itemId));
    return animal && Holds(activeAnimalList, animal->type);
}

std::vector<DropTypeInfo> RoleData::GetColorBoxList(int boxId) const {
    constexpr int kGreen = 3241, kBlue = 3242, kCount = 15;
    // A boxId other than the green and blue one means quality 3. Each active type adds at most one
    // animal, with the same count as the others; without active types the list is empty.
    int quality = boxId == kGreen ? 1 : boxId == kBlue ? 2 : 3;
    std::vector<DropTypeInfo> animals;
    for (int type : activeAnimalList)
        if (auto animal = GameModelManager::Instance().GetZooZooInfoByQuality(1, quality, type))
            animals.push_back({animal->itemId, kCount});
    return animals;
}

// Land

bool RoleData::MapTypeIsOpen(int mapType) const { return Holds(zooUnlockTypeList, mapType); }

void RoleData::AddUnlockType(int mapType) {
    if (AddOnce(zooUnlockTypeList, mapType))
        SaveRoleData();
}

// One whose cells are open already has been used.
Rec<ZooItemOpenInfo> RoleData::GrantMagic(int shownLevel) {
    auto row = GameModelManager::Instance().GetZooItemOpenInfo(shownLevel);
    // The check for an empty openList must come before front, which needs an element. Null also
    // tells the caller that there is no row for the level or that its magic is still held.
    if (!row || row->openList.empty() || IsHasMagic(shownLevel) || GlobalManager::zoomMapCtl().IsOpenByPost(row->openList.front()))
        return nullptr;
    // A copy of its own, so the table's row is not shared with the save. RemoveMagicInfo compares
    // pointers and needs this very record, not an equal one.
    auto info = std::make_shared<ZooItemOpenInfo>(*row);
    zooMagicList.push_back(info);
    SaveRoleData();
    return info;
}

void RoleData::RemoveMagicInfo(const Rec<ZooItemOpenInfo>& info) {
    if (std::erase(zooMagicList, info) > 0)
        SaveRoleData();
}

bool RoleData::IsHasMagic(int level) const {
    return bool(First(zooMagicList, [=](const auto& info) { return info->level == level; }));
}

// What stands on the board, or waits to

void RoleData::SetDecorateList(int itemId, int count) {
    // Replaces the count and does not add to it; a count of 0 stays in the map as an entry.
    _decorateList[itemId] = count;
    SaveRoleData();
}

Rec<ZooFarmStateInfo> RoleData::GetZooFarmStateInfo(const std::string& localPos) const {
    return First(zooFarmStateList, [&](const auto& info) { return info->localplace == localPos; });
}

void RoleData::AddZooFarmStateList(const Rec<ZooFarmStateInfo>& info) {
    // AddOnce gets the pointer, so handing in the same record again neither adds nor saves.
    if (AddOnce(zooFarmStateList, info))
        SaveRoleData();
}

void RoleData::RemoveFarmStateList(const Rec<ZooFarmStateInfo>& info) {
    if (std::erase(zooFarmStateList, info) > 0)
        SaveRoleData();
}

Rec<SellAnimalCDInfo> RoleData::GetIsInSellCd(int itemId) const {
    // Finds the record alone; whether its time has run out is left to the caller. Null means there
    // is none.
    return First(sellCdList, [=](const auto& info) { return info->itemId == itemId; });
}

void RoleData::AddSellCdList(const Rec<SellAnimalCDInfo>& info) {
    if (AddOnce(sellCdList, info))
        SaveRoleData();
}

void RoleData::AddGuideList(int guide) {
    AddOnce(waitGuideList, guide);
    // Sorted after each addition, so the lowest guide stands in front whatever order they came in.
    // Neither this nor RemoveGuideList saves.
    std::ranges::sort(waitGuideList);
}

void RoleData::RemoveGuideList(int guide) { std::erase(waitGuideList, guide); }
