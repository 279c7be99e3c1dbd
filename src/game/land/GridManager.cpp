#include "game/land/GridManager.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(GridManager, Component);

constexpr int kWaiting = 2;                  // the open type of a cell that is only seen
constexpr const char* kFirstSite = "-2,6,0";  // what stands here is still to be built

static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }

const std::vector<Rec<MapTileInfo>>& GridManager::CellsOf(int type) {
    static const std::vector<Rec<MapTileInfo>> kNone;
    const auto& areas = GameModelManager::Instance().MainMapTypeTileDic();
    auto area = areas.find(type);
    return area == areas.end() ? kNone : area->second;
}

bool GridManager::IsOpen(int mapType) { return Holds(GameData::Instance().playInfo->openMapTypeList, mapType); }

void GridManager::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENMAPTYPE, &GridManager::OpenMap},
        {EventType::OPENWAITTILEEVENT, &GridManager::OnWaitOpen},
        {EventType::OPENLOCKTILE, &GridManager::OnUnlocked},
        {EventType::OPENSEASONTILE, &GridManager::OnOpenSeasonTile},
        {EventType::OPENZSDIKUAITILE, &GridManager::OnOpenZsDikuaiTile},
    });
}

void GridManager::OnFirstFrame() {
    InitGridManager();
    ShowLand();
    LoadMainBg();
}

void GridManager::InitGridManager() {
    auto& player = GameData::Instance().playInfo;
    if (player->workers.empty()) {
        player->initWorker();
        player.Save();
    }
    if (Map().m_openDic.Empty())
        return OpenMapByType(1);
    Map().initIdleLise();
    CatchUp();
    ItemCreateManager::Instance()->InitCreateItem();
}

// Open areas may have more cells than when the player was here last.
void GridManager::CatchUp() {
    for (int type : GameData::Instance().playInfo->openMapTypeList)
        for (const auto& row : CellsOf(type))
            if (!Map().m_openDic.Has(row->localPos))
                AddCell(row);
}

void GridManager::ShowLand() {
    for (const auto& [type, tiles] : GameModelManager::Instance().MainMapTypeTileDic()) {
        if (type == gemPlots || type == seasonPlots)
            continue;
        for (const auto& row : tiles) {
            Cell cell = Cell::Of(row->localPos);
            auto tile = Map().GetMapTileInfoByLocal(row->localPos);
            bool locked = tile ? tile->limit : row->isMove == 1;
            m_ground->Set(cell, locked ? row->limitIcon : row->openIcon);
            if (!tile && type > 0)
                m_fog->Set(cell, "fog");
        }
    }
    // What the player had before the land changed is kept.
    for (const auto& [key, tile] : Map().m_openDic)
        if (Cell cell = Cell::Of(key); !m_ground->Has(cell))
            m_ground->Set(cell, tile->openIcon);
    BoundCamera();
    if (IsOpen(pirateBay))
        OpenHaidaoDikuai();
}

// It goes as far as the land does.
void GridManager::BoundCamera() {
    if (auto* camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera")))
        camera->bounds = m_ground->Bounds();
}

void GridManager::LoadMainBg() {
    int season = GameData::Instance().isChristmas;
    Layouts::Create(season == 1 ? "mainbg_christmas" : season == 2 ? "mainbg_halloween" : "mainbg_normal");
    constexpr int kFairylandFriends = 12;
    if (GameData::Instance().playInfo->roleLevel >= kFairylandFriends && Layouts::Exists("fairyland"))
        Layouts::Create("fairyland")->SetName("fairylandnode");
}

// Areas

static Rec<MapTileInfo> CellOf(const Rec<MapTileInfo>& row) {
    Rec<MapTileInfo> tile = row->Clone();
    tile->wordpPos = Grid::Write(Grid::ToWorld(Cell::Of(tile->localPos)));
    return tile;
}

Rec<MapTileInfo> GridManager::AddCell(const Rec<MapTileInfo>& row) {
    Rec<MapTileInfo> tile = CellOf(row);
    tile->limit = tile->isMove == 1;
    tile->openType = 0;
    Map().UpdateMapInfo(tile);
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(tile->itemId);
    if (tile->localPos == kFirstSite && info && info->needTime > 0)
        BuildModel::Instance().CreateBuildInfo(*info, tile->localPos);
    return tile;
}

Object* GridManager::Open(const Rec<MapTileInfo>& row) {
    Rec<MapTileInfo> tile = AddCell(row);
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(tile->itemId);
    ItemCreateManager::Instance()->RemoveWaiting(tile->localPos);
    return info ? ItemCreateManager::Instance()->CreateSceneItem(info, tile, tile->Stand()) : nullptr;
}

// Somebody has paid for it: the experience that it brings is saved together with the land.
void GridManager::OpenMap(const EventData& event) {
    auto* area = event.data.If<Rec<MapUnLockInfo>>();
    if (!area || !*area)
        return;
    int type = (*area)->mapType, exp = IsOpen(type) ? 0 : (*area)->addExp;
    auto& profile = GameData::Instance().playInfo;
    profile->curExp += exp;
    profile.Save();
    OpenMapByType(type);
    Hooks::rewardFlies(ItemIds::experience, MiddleOf(type), exp);
}

// Seconds until the wind that blows from the middle of an area comes to a place.
static float WindComes(Vec3 place, Vec3 middle) { return (place - middle).Length() * 0.15f; }

// What stood under the clouds jumps up behind them.
static void Emerge(Object* item, Vec3 middle) {
    item->SetLocalScale(0);
    ScaleTo(item, 1, 0.4f).SetEase(Ease::OutBack).SetDelay(0.3f + WindComes(item->Position(), middle)).SetId("lift", item);
}

void GridManager::OpenMapByType(int type) {
    waitOpenMapTypes.erase(type);
    Vec3 middle = MiddleOf(type);
    bool clouded = PartClouds(type, middle);
    for (const auto& row : CellsOf(type)) {
        Object* item = Map().m_openDic.Has(row->localPos) ? nullptr : Open(row);
        if (item && clouded)
            Emerge(item, middle);
    }
    GameData::Instance().AddMapOpenType(type);
    Map().SaveOpenMapDic();
    if (type == pirateBay)
        OpenHaidaoDikuai();
}

// Whether there were any.
bool GridManager::PartClouds(int type, Vec3 middle) {
    constexpr float kSeconds = 0.7f;
    bool any = false;
    for (const auto& row : CellsOf(type)) {
        Cell cell = Cell::Of(row->localPos);
        if (!m_fog->Has(cell))
            continue;
        any = true;
        m_fog->Clear(cell);
        Vec3 place = Grid::Centre(cell);
        float wait = WindComes(place, middle);
        Object* cloud = Object::Create("cloud", &Owner());
        cloud->SetPosition(place);
        auto& picture = cloud->Add<Sprite>();
        picture.SetPicture("world/fog_cloud" + ToText(Random::Range(0, 4)));
        picture.SetOrder(aboveClouds);
        ::MoveTo(cloud, place + (place - middle) * 0.5f + Vec3(0, 0.8f), kSeconds).SetEase(Ease::InQuad).SetDelay(wait);
        FadeTo(cloud, 0, kSeconds).SetEase(Ease::InOutQuad).SetDelay(wait);
        ScaleTo(cloud, 0.4f, kSeconds).SetEase(Ease::InQuad).SetDelay(wait).OnEnd([cloud = Ref<Object>(cloud)] { cloud->Destroy(); });
    }
    return any;
}

// Always on its own ground, also when the area is bent about another.
Vec3 GridManager::MiddleOf(int type) {
    std::vector<Vec3> places;
    Vec3 sum;
    for (const auto& row : CellsOf(type))
        sum += places.emplace_back(Grid::Centre(Cell::Of(row->localPos)));
    Vec3 middle = sum * (1 / float(std::max<size_t>(1, places.size())));
    auto away = [=](Vec3 place) { return (place - middle).Length(); };
    auto nearest = std::min_element(places.begin(), places.end(), [&](Vec3 a, Vec3 b) { return away(a) < away(b); });
    return nearest == places.end() ? middle : *nearest;
}

void GridManager::OnWaitOpen(const EventData& event) {
    if (auto* type = event.data.If<int>())
        ShowWaitOpenMap(*type);
}

void GridManager::ShowWaitOpenMap(int type) {
    if (IsOpen(type) || !waitOpenMapTypes.insert(type).second)
        return;
    for (const auto& row : CellsOf(type)) {
        m_fog->Set(Cell::Of(row->localPos), "mist");
        if (Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(row->itemId)) {
            Rec<MapTileInfo> tile = CellOf(row);
            tile->openType = kWaiting;
            ItemCreateManager::Instance()->CreateSceneItem(info, tile, tile->Stand());
        }
    }
}

void GridManager::OnUnlocked(const EventData& event) {
    if (auto* tile = event.data.If<Rec<MapTileInfo>>())
        m_ground->Set(Cell::Of((*tile)->localPos), (*tile)->openIcon);
}
