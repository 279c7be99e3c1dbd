/*
 * Applies the main map's rules to the areas that LandAreas handles: rows come from LandRows, and
 * what is open from the player's openMapTypeList. The first frame gives up unused cells, begins
 * the first land, shows the rest, and then bounds the camera by the ground. Later changes come as
 * events, for a whole area or for a single plot. Opened then sorts the scenery anew and adds the
 * gem plots if the bay was opened.
 */
#include "game/land/GridManager.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/Scenery.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

COMPONENT(GridManager, LandAreas);

constexpr int kFirstLand = 1;
constexpr const char* kFirstSite = "-2,6,0";  // what stands here is still to be built

bool GridManager::IsOpen(int mapType) { return Holds(GameData::Instance().playInfo->openMapTypeList, mapType); }

Vec3 GridManager::MiddleOf(int type) { return Middle(In(LandRows::MainMapTypeTileDic(), type)); }

const LandAreas::Areas& GridManager::Land() const { return LandRows::MainMapTypeTileDic(); }

void GridManager::Remember(int type) { GameData::Instance().AddMapOpenType(type); }

void GridManager::OnShow() {
    LandAreas::OnShow();
    Hear(true);
}

void GridManager::OnHide() {
    LandAreas::OnHide();
    Hear(false);
}

void GridManager::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENMAPTYPE, &GridManager::OpenMap},
        {EventType::OPENSEASONTILE, &GridManager::OnOpenSeasonTile},
        {EventType::OPENZSDIKUAITILE, &GridManager::OnOpenZsDikuaiTile},
        {EventType::INITMAINITEMCOMPLETE, &GridManager::BringBuildings},
    });
}

void GridManager::OnFirstFrame() {
    auto& player = GameData::Instance().playInfo;
    // Workers are made and saved only where there are none, so those of a returning player stay as
    // they are.
    if (player->workers.empty()) {
        player->initWorker();
        player.Save();
    }
    GiveUpCells();
    // The fog has to lie there before Begin, or there would be nothing to part. A player past
    // guide 0 doesn't get it.
    if (!IsOpen(kFirstLand) && GameData::Instance().guidId == 0)
        CoverFirstLand();
    Begin(kFirstLand);
    ShowLand();
    BoundCamera();
    // This is for a bay opened in an earlier session. One that opens during play gets its plots
    // from Opened.
    if (IsOpen(pirateBay))
        OpenHaidaoDikuai();
    LoadMainBg();
}

// Before a new player's eyes the clouds part.
void GridManager::CoverFirstLand() {
    for (const auto& row : CellsOf(kFirstLand))
        m_fog->Set(Cell::Of(row->localPos), "fog");
    Sounds::Play("fog_open");
}

// Where nobody plays any more, something else may stand as soon as the cell is empty.
void GridManager::GiveUpCells() {
    auto& board = GlobalManager::mainMapCtl();
    // A cell with something on it keeps its record, so nothing of the player's is lost. The loop
    // goes over the table's rows and not over m_openDic, so removing from the latter doesn't
    // disturb it.
    for (const auto& row : CellsOf(0))
        if (auto tile = board.GetMapTileInfoByLocal(row->localPos); tile && tile->Empty())
            board.m_openDic.Remove(row->localPos);
}

// It goes as far as the land does.
void GridManager::BoundCamera() {
    // ShowPlots calls this again, since added ground can widen the bounds.
    if (auto camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera")))
        camera->bounds = m_ground->Bounds();
}

void GridManager::LoadMainBg() {
    // In spite of its name this is a number with three cases: 1 for Christmas, 2 for Halloween,
    // anything else for the normal background.
    int season = GameData::Instance().isChristmas;
    LogInfo("GameData.Instance.isChristmas==%d", season);
    Layouts::Create(season == 1 ? "mainbg_christmas" : season == 2 ? "mainbg_halloween" : "mainbg_normal");
    constexpr int kFairylandFriends = 12;
    if (GameData::Instance().playInfo->roleLevel >= kFairylandFriends && Layouts::Exists("fairyland"))
        Layouts::Create("fairyland")->SetName("fairylandnode");
}

// What leads to a friend who is awake is of no more use.
std::string GridManager::ItemOn(const MapTileInfo& row) const {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(row.itemId);
    return info ? ItemCreateManager::ChangeItemInfo(*info) : row.itemId;
}

void GridManager::Entered(const MapTileInfo& tile) {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(tile.itemId);
    // Only an item that takes time to build gets a record here. GuideDlg looks for one at the cell
    // -2,6 and doesn't show the red worker's steps without it.
    if (tile.localPos == kFirstSite && info && info->needTime > 0)
        BuildModel::Instance().CreateBuildInfo(*info, tile.localPos);
}

// Somebody has paid for it: the experience that it brings is saved together with the land, and flies off when that has been seen.
void GridManager::OpenMap(const EventData& event) {
    auto* area = event.data.If<Rec<MapUnLockInfo>>();
    if (!area || !*area)
        return;
    // It must stand before Earn and live until the end of the method, as it holds back the flight
    // of what is earned meanwhile.
    const FlyingReward::Later later(cloudsPart);
    // IsOpen is asked before the land is opened. With an addExp of 50 the first event brings 50,
    // and a repeated one for the same area 0.
    int type = (*area)->mapType, exp = IsOpen(type) ? 0 : (*area)->addExp;
    Rewards::Earn(ItemIds::kExperience, exp, MiddleOf(type));
    OpenMapByType(type);
}

void GridManager::Opened(int type) {
    // Scenery in the whole scene is sorted again, whichever area has opened.
    for (Scenery* sight : Scene::FindAll<Scenery>())
        sight->Sort();
    if (type == pirateBay)
        OpenHaidaoDikuai();
}
