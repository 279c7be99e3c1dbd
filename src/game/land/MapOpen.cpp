#include "game/land/MapOpen.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/input/Rest.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/GroundTap.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/NextMagic.h"
#include "game/land/Pickups.h"
#include "game/land/UnderClouds.h"
#include "game/net/AdManager.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

COMPONENT(MapOpen, Component, ClickOpenEvent, ClickCloudsOf);

// Before an island that is sold stands its keeper.
static bool IsSold(const MapUnLockInfo& area) { return area.needRole < 0; }

// Everything of the level before must be open first, of the nearest one that has land. What that waits for itself is what
// players can do something about.
Rec<MapUnLockInfo> MapOpen::ComesBefore(const MapUnLockInfo& area) {
    int before = 0;
    for (const auto& other : LandRows::mainUnLockList())
        if (!IsSold(*other) && other->needLevel < area.needLevel)
            before = std::max(before, other->needLevel);
    for (const auto& other : LandRows::mainUnLockList())
        if (!IsSold(*other) && other->needLevel == before && !GridManager::IsOpen(other->mapType)) {
            Rec<MapUnLockInfo> first = ComesBefore(*other);
            return first ? first : other;
        }
    return nullptr;
}

Rec<MapUnLockInfo> MapOpen::PromisedBy(int level) {
    const Rec<MapUnLockInfo> land = First(LandRows::mainUnLockList(), [=](const auto& area) {
        return area->needLevel == level && !IsSold(*area) && !GridManager::IsOpen(area->mapType);
    });
    const Rec<MapUnLockInfo> before = land ? ComesBefore(*land) : nullptr;
    return before ? before : land;
}

// The level tells of what the next one opens. Where that is open already, or far away, players still see what comes next.
static bool IsAnnounced(const MapUnLockInfo& area) {
    Rec<LevelInfo> level = PlayerRows::GetLevelUpInfo(GameData::Instance().playInfo->playerLevel);
    return (level && Holds(level->mapTypeList, ToText(area.mapType))) ||
           std::ranges::none_of(LandRows::mainUnLockList(), [&](const auto& other) {
               return !IsSold(*other) && other->needLevel < area.needLevel && !GridManager::IsOpen(other->mapType);
           });
}

MapOpen::LevelState MapOpen::StateOf(const MapUnLockInfo& area) {
    using enum MapLockItem::LevelState;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (GridManager::IsOpen(area.mapType))
        return OPEN;
    if (area.needMagic < 0)
        return CLOSE;
    if (area.needLevel > player.playerLevel)
        return IsAnnounced(area) ? LOCKE : CLOSE;
    return ComesBefore(area) || area.needRole > player.roleLevel ? LOCKE : LOCKOPEN;
}

bool MapOpen::AnyToClear() {
    return std::ranges::any_of(LandRows::mainUnLockList(), [](const auto& area) {
        return !IsSold(*area) && StateOf(*area) == MapLockItem::LOCKOPEN &&
               GameData::Instance().playInfo->MagicIsEngough(area->needMagic);
    });
}

void MapOpen::OnShow() { Hear(true); }

void MapOpen::OnHide() {
    m_busy = 0;  // whoever leaves has seen enough of it
    Hear(false);
}

void MapOpen::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATELEVELUP, &MapOpen::OnLevelUp},
        {EventType::UPDATENENGLIANG, &MapOpen::UpdateLevelEvent},
        {EventType::OPENYUNEVENT, &MapOpen::UpdateLevelEvent},
        {EventType::COMPOSEROLEISOK, &MapOpen::OnFriendCame},
    });
}

// The player looks at the friend, not at the land that this one opens.
void MapOpen::OnFriendCame(const EventData&) {
    constexpr float kMeet = 1.5f;
    LookOn(kMeet);
    ++m_busy;
    Start(GoOn());
}

// Only when all has been told, and nothing is about to follow, may the next area call the camera. A story waits for the last coin.
Task MapOpen::GoOn() {
    co_await Until(PopupQueue::Quiet(1));
    --m_busy;
    ShowMarkers();
}

// Markers

// What one area has cost is missing for the others, which say so at once.
bool MapOpen::IsOutOfReach(const MapUnLockInfo& area) const {
    auto marker = m_markers.find(area.mapType);
    return marker != m_markers.end() && marker->second && marker->second->Find("energy")->Active() &&
           StateOf(area) == MapLockItem::LOCKOPEN && !GameData::Instance().playInfo->MagicIsEngough(area.needMagic);
}

void MapOpen::ShowMarkers() {
    for (const auto& area : LandRows::mainUnLockList())
        if (!IsSold(*area) && (m_busy == 0 || IsOutOfReach(*area)))
            ShowMarker(area);
    if (m_busy == 0)
        ShowPromised();
}

void MapOpen::OnLevelUp(const EventData&) {
    m_promised = PromisedBy(GameData::Instance().playInfo->playerLevel);
    ShowMarkers();
}

// Each land is shown once. One for which there is enough energy calls by itself, and those that cost none belong to the lessons.
void MapOpen::ShowPromised() {
    constexpr const char* kShown = "promisedLandShown";
    constexpr float kLook = 3;
    const Rec<MapUnLockInfo> land = std::exchange(m_promised, nullptr);
    if (!land || GridManager::IsOpen(land->mapType) || land->mapType <= Store::Int(kShown))
        return;
    Store::SetInt(kShown, land->mapType);
    const int price = land->needMagic;
    if (price == 0 || (StateOf(*land) == MapLockItem::LOCKOPEN && GameData::Instance().playInfo->MagicIsEngough(price)))
        return;
    LookOn(kLook);
    EventManager::dispatchEvent(EventType::MOVECAMERA, GridManager::MiddleOf(land->mapType));
}

void MapOpen::ShowMarker(const Rec<MapUnLockInfo>& area) {
    LevelState state = StateOf(*area);
    Ref<Object>& marker = m_markers[area->mapType];
    if (state == MapLockItem::OPEN || state == MapLockItem::CLOSE) {
        if (marker)
            marker->Destroy();
        return;
    }
    if (!marker) {
        marker = Layouts::Create("lock", &Owner());
        marker->SetName("level" + ToText(area->mapType));
        marker->SetPosition(GridManager::MiddleOf(area->mapType));
    }
    marker->Get<MapLockItem>()->UpdateLockState(state, area);
    if (state == MapLockItem::LOCKOPEN)
        EventManager::dispatchEvent(EventType::OPENWAITTILEEVENT, area->mapType);
}

// Taps on the clouds themselves

static Rec<MapUnLockInfo> AreaAt(Vec3 world) {
    std::string cell = Grid::At(world).Key();
    for (const auto& area : LandRows::mainUnLockList())
        if (!GridManager::IsOpen(area->mapType) && LandRows::GetMapTileInfoByTypePos(area->mapType, cell))
            return area;
    return nullptr;
}

void MapOpen::OnUpdate() {
    const Touch* tap = GroundTap();
    if (!tap)
        return;
    for (const auto& [type, marker] : m_markers)
        if (marker && marker->Get<MapLockItem>()->HasPriceAt(tap->world))
            return marker->Get<MapLockItem>()->ClickPrice();
    if (Rec<MapUnLockInfo> area = AreaAt(tap->world); area && (IsSold(*area) || StateOf(*area) != MapLockItem::CLOSE))
        ClickClouds(*area);
}

void MapOpen::AskForFriend(int role) {
    constexpr int kKnowsTheWay = 90260;
    std::string picture = Texts::Sprite(CommonUtils::GetRoleItemIdByRoleLv(role));
    UITipsManager::ShowUiTips(Replace(Texts::Of(kKnowsTheWay), "|role|", picture), Tone::Locked);
}

// The friend whom an area asks for shows how to be met.
static void ShowFriend(int role) {
    if (!DialogManager::Call("MergeRole", role))
        MapOpen::AskForFriend(role);
}

static void Advise(Object& map, const std::string& text, std::function<void()> lead) {
    constexpr float kRead = 1;
    UITipsManager::ShowUiTips(text, Tone::No);
    After(&map, kRead, [lead = std::move(lead)] {
        if (FingersRestFor() > kRead - 0.1f)  // or the player is about something else
            lead();
    });
}

// Where a tenth of what is missing lies on the land, it speaks of that. If it isn't enough, a merge makes more of it.
static void AskForEnergy(Object& map, int price) {
    constexpr int kMagicLifts = 619, kMergeOrbs = 2870;
    const int missing = price - GameData::Instance().playInfo->nengLiang;
    const std::string lies = TellWhatLies(ItemIds::energy, (missing + 9) / 10);
    if (lies.empty())
        Advise(map, Replace(Texts::Of(kMagicLifts), "|param1|", ToText(price)), [=] { NextMagic::Lead(missing); });
    else if (LiesFree(ItemIds::energy) < missing && NextMagic::AnyOrbsMerge())
        Advise(map, Texts::Of(kMergeOrbs), NextMagic::LeadToOrbs);
    else
        Advise(map, lies, NextMagic::LeadToLargestOrb);
}

// Tells what is missing, or leads to it.
void MapOpen::ClickClouds(const MapUnLockInfo& area) {
    constexpr int kNeedsLevel = 180, kNeighbourFirst = 299;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (IsSold(area))
        return Scene::Find("isle" + ToText(area.mapType))->Send("OnMouseClickEvent");
    if (player.roleLevel < area.needRole)
        ShowFriend(area.needRole);
    else if (player.playerLevel < area.needLevel)
        UITipsManager::ShowUiTips(Replace(Texts::Of(kNeedsLevel), "|level|", ToText(area.needLevel)), Tone::Locked);
    else if (Rec<MapUnLockInfo> before = ComesBefore(area)) {
        UITipsManager::ShowUiTips(Texts::Of(kNeighbourFirst), Tone::Locked);
        UnderClouds::LeadTo(before->mapType);
    } else if (player.nengLiang < area.needMagic) {
        AskForEnergy(Owner(), area.needMagic);
    }
}

// Opening

constexpr float kSeen = 3;  // from the tap on

// Land and price are saved in one frame; then the clouds part, the player has a look, and the story of the place begins.
void MapOpen::ClickOpenEvent(const Rec<MapUnLockInfo>& area) {
    auto& game = GameData::Instance();
    if (!area || StateOf(*area) != MapLockItem::LOCKOPEN || game.playInfo->nengLiang < area->needMagic)
        return;
    ++m_busy;
    LookOn(kSeen);  // before anybody hears of it who has something to say
    TeachOpening(area->mapType);
    EventManager::dispatchEvent(EventType::ONOPENFINDFAULTLEVEL);
    game.playInfoCtl.SumMagic(area->needMagic);
    EventManager::dispatchEvent(EventType::OPENMAPTYPE, area);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    if (area->mapType == 8)
        game.playInfoCtl.AddOpenFun(14);
    Hooks::newbieTask(13, 1);
    TaskModel::Instance().LandOpened();
    Report(area->mapType);
    Sounds::Play("fog_open");
    EventManager::dispatchEvent(EventType::OPENYUNEVENT, area);
    Start(TellStory(area));
}

// The tutorial goes on with the areas that it has led to.
void MapOpen::TeachOpening(int mapType) {
    static const std::map<int, int> kLessons{{3, 9}, {10, 100}};  // by their areas
    auto& game = GameData::Instance();
    auto lesson = kLessons.find(mapType);
    const bool isFirst = game.guidId == 1 || game.guidId == 2;  // the first orb lies there, or is taken up
    int next = lesson != kLessons.end() ? lesson->second : isFirst ? 3 : game.guidId;
    if (next == game.guidId)
        return;
    game.guidId = next;
    Store::SetInt("GuideId", next);
    if (next == 3) {
        AdManager::GameBuryingPoint("908");
        AdManager::Report("guide_finish_node", {{"guide_step5", "5"}});
    } else if (next == 9) {
        AdManager::GameBuryingPoint("20309");
        AdManager::Report("guide_finish_node", {{"guide_step9", "9"}});
    }
}

void MapOpen::Report(int mapType) {
    AdManager::GameBuryingPoint(ToText(mapType + (mapType == 10 || mapType == 40 ? 1100 : 1000)));
    if (mapType >= 2 && mapType <= 11)
        AdManager::Report("yunwu_level", {{"yunwu_kaiqi" + ToText(mapType - 1), ToText(mapType - 1)}});
}

Task MapOpen::TellStory(Rec<MapUnLockInfo> area) {
    co_await Seconds(kSeen);
    Stories::LandOpened(area->mapType);
    for (const auto& row : LandRows::MainMapTypeTileDic().at(area->mapType))
        if (auto tile = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(row->localPos); tile && !tile->limit)
            Stories::ItemMade(tile->itemId);
    Start(GoOn());
}
