// Land that opens cell by cell: the island for gems, the season's clouds for its points.
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/GridManager.h"
#include "game/land/HaidaoCloudItem.h"

static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }

// Season plots take their ground from the player's present season stage, whatever their row says.
// Others use the row's openIcon.
static std::string GroundOf(const MapTileInfo& row) {
    static const std::vector<std::string> kSeasons{"violet", "violet", "sand", "field", "snow", "candy", "sand", "cloud"};
    return row.tileType == GridManager::seasonPlots ? EntryAt(kSeasons, PlayerView::Now().seasonStage()) : row.openIcon;
}

void GridManager::ShowPlots(int type) {
    for (const auto& row : CellsOf(type))
        m_ground->Set(Cell::Of(row->localPos), GroundOf(*row));
    // This comes after the ground has been set, because the camera's bounds are read from it.
    BoundCamera();
}

void GridManager::OpenHaidaoDikuai() {
    ShowPlots(gemPlots);
    // A plot whose cell is in m_openDic gets no cloud: of ten plots with three open, seven are
    // covered.
    for (const auto& plot : LandRows::zsDikuaiList())
        if (!Map().m_openDic.Has(plot->post))
            HaidaoCloudItem::Create(plot, &Owner());
}

void GridManager::OpenPlot(int type, const std::string& cell) {
    Rec<MapTileInfo> row = LandRows::GetMapTileInfoByTypePos(type, cell);
    // An unknown or already open cell is left alone, so a repeated event neither resets what
    // stands there nor saves again.
    if (!row || Map().m_openDic.Has(cell))
        return;
    m_ground->Set(Cell::Of(cell), GroundOf(*row));
    // A plot may open without an item. The ground is set and the board saved all the same; an item
    // grows from nothing in 0.2 seconds.
    if (Object* item = Open(row)) {
        item->SetLocalScale(0);
        ScaleTo(item, 1, 0.2f).SetEase(Ease::InQuad);
    }
    Map().SaveOpenMapDic();
}

void GridManager::OnOpenZsDikuaiTile(const EventData& event) {
    auto* plot = event.data.If<Rec<ZuanshiDikuaiInfo>>();
    if (!plot || !*plot)
        return;
    OpenPlot(gemPlots, (*plot)->post);
    // The current plot is looked up after the opening, so listeners hear the state that follows
    // it. They are told even if OpenPlot had nothing to do.
    EventManager::dispatchEvent(EventType::UPDATEOPENZSDIKUAITILE, LandRows::GetCurOpenZsDikuai());
}

void GridManager::OnOpenSeasonTile(const EventData& event) {
    auto* plot = event.data.If<Rec<SeasonUnLockInfo>>();
    if (!plot || !*plot)
        return;
    // It takes the same way as a gem plot, but the cell comes from positionStr and the row from
    // area 100.
    OpenPlot(seasonPlots, (*plot)->positionStr);
    EventManager::dispatchEvent(EventType::UPDATEOPENSEASONTILE, SeasonRows::GetCurOpenSeason());
}
