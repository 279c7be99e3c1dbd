/*
 * Keeps two views of one board in step: m_openDic, which holds a record for each opened cell, and
 * idleList, which points to those records that are free to be filled. Reading or replacing the
 * saved board empties idleList, and initIdleLise has to build it again before the searches find
 * free cells. From then on UpdateMapInfo moves a cell in or out of the list as its record changes.
 * The searches either rank idleList by distance or walk the dictionary from cell to cell.
 * Unlocking goes through UpdateOpenMapDic, so a cell that opens is listed, announced and saved in
 * one go.
 */
#include "game/board/GameMapInfoManager.h"

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"

// The order matters to the walk in GetNearTile, where the last free neighbour of a cell wins.
constexpr Cell kEdges[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};

static Rec<ItemInfo> ItemOn(const GameMapInfoManager::Tile& tile) {
    return ItemRows::GetItemInfoById(tile->itemId);
}

GameMapInfoManager::GameMapInfoManager(std::string mapName, DocumentMember::Place place)
    : m_openDic(mapName + "OpenMapDic", WhenMissing::Skip, std::move(place)) {
    // Both handlers are added before Read, so that they are in place for the first reading too.
    // The list shares its records with the dictionary, and after a new reading it could still
    // point to records that the board no longer holds.
    m_openDic.onRead.Add([this] { ClearIdleList(); });
    m_openDic.onReplaced.Add([this] { ClearIdleList(); });
    m_openDic.Read();
}

bool GameMapInfoManager::IsOpenByPost(const std::string& key) const {
    Tile tile = GetMapTileInfoByLocal(key);
    return tile && tile->openType == 4;
}

int GameMapInfoManager::IsInIdleList(const std::string& localPos) const {
    for (size_t i = 0; i < idleList.size(); ++i)
        if (idleList[i]->localPos == localPos)
            return int(i);
    return -1;
}

// The cell is looked up by its place and not by its record, because info may be a new record for a
// cell that is already listed. A cell counts as free here when it is empty and not locked.
void GameMapInfoManager::UpdateMapInfo(const Tile& info) {
    m_openDic[info->localPos] = info;
    int listed = IsInIdleList(info->localPos);
    if (!info->Empty() || info->limit) {
        if (listed >= 0)
            idleList.erase(idleList.begin() + listed);
    } else if (listed < 0) {
        idleList.push_back(info);
    } else {
        // The list must hold the same record as the dictionary, or later changes would miss one of
        // them.
        idleList[size_t(listed)] = info;
    }
}

void GameMapInfoManager::UpdateOpenMapDic(const Tile& info) {
    UpdateMapInfo(info);
    // Sent after the list has been brought up to date, so that the number of free cells is the new
    // one.
    EventManager::dispatchEvent(EventType::UPDATEEMPTYTILE, ManyCellsLeft());
    SaveOpenMapDic();
}

// Changes the records alone; idleList isn't touched.
void GameMapInfoManager::ResetItemToEmpty() {
    for (auto& [key, tile] : m_openDic)
        if (tile->itemId == "0")
            tile->itemId.clear();
}

void GameMapInfoManager::AddToIdleList(const Tile& info) {
    if (info->Empty() && !Holds(idleList, info))
        idleList.push_back(info);
}

// A save that comes from elsewhere may hold what is no cell, or one that doesn't know its place.
void GameMapInfoManager::MendCells() {
    // Keys are gathered first and removed afterwards, since removing entries would disturb the
    // loop that runs over them.
    std::vector<std::string> strange;
    for (auto& [key, tile] : m_openDic) {
        Cell cell = Cell::Of(key);
        // A key has to survive being read as a cell and written again. Text that is no cell, or
        // that is written in another way, comes back different and is dropped, as are missing
        // records and cells with a z other than 0.
        if (!tile || cell.Key() != key || cell.z != 0) {
            strange.push_back(key);
        } else if (tile->localPos != key) {
            // The key wins over what the record says of its place, and the world place is worked
            // out anew from it.
            tile->localPos = key;
            tile->wordpPos = Grid::Write(Grid::ToWorld(cell));
        }
    }
    for (const std::string& key : strange)
        m_openDic.Remove(key);
}

void GameMapInfoManager::initIdleLise() {
    // Comes first, because the loop below looks into each record and would fail on a missing one.
    MendCells();
    // What is listed already isn't added twice, so this may be called again. Entries that are in
    // the list stay there without being tested anew.
    std::set<const MapTileInfo*> listed;
    for (const Tile& tile : idleList)
        listed.insert(tile.get());
    for (const auto& [key, tile] : m_openDic)
        if (tile->Empty() && !tile->limit && tile->IsOpen() && !listed.contains(tile.get()))
            idleList.push_back(tile);
}

// Every choice of so many cells is equally likely.
std::vector<GameMapInfoManager::Tile> GameMapInfoManager::ChooseTiles(int numRequire) const {
    // A number below zero counts as none, and one above the free cells as all of them, so no place
    // in the result stays null.
    int wanted = std::clamp(numRequire, 0, ManyCellsLeft());
    std::vector<Tile> chosen(size_t(wanted), nullptr);
    // Goes through the list once from its end and takes each cell with the chance of those still
    // wanted among those still left. For 2 out of 3, the last cell has a chance of 2/3; if it is
    // passed over, the chance for the others is 2/2 and both are taken. The result is filled from
    // its end as well and keeps the order of the list.
    for (int left = ManyCellsLeft(); left > 0 && wanted > 0; --left)
        if (Random::Range(0.f, 1.f) <= float(wanted) / float(left))
            chosen[size_t(--wanted)] = idleList[size_t(left - 1)];
    return chosen;
}

static int Distance(Cell a, Cell b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

// The distances aren't left in the cells: each search would change half of the saved map. Straight behind a friend and their wish
// nothing is seen: of cells that are as near, that one comes last.
std::vector<GameMapInfoManager::Tile> GameMapInfoManager::SortedByDistance(std::vector<Tile> tiles, Cell from) const {
    using Rank = std::pair<int, bool>;
    std::vector<std::pair<Rank, Tile>> byDistance;
    for (Tile& tile : tiles) {
        const Cell cell = Cell::Of(tile->localPos);
        // On the diagonal where x and y grow alike. From (0, 0), the cells (1, 1) and (2, 0) are
        // both 2 away, but (1, 1) ranks as (2, true) and comes after (2, 0). It still comes before
        // a cell that is 3 away.
        const bool isBehind = cell.x > from.x && cell.x - from.x == cell.y - from.y;
        byDistance.emplace_back(Rank(Distance(cell, from), isBehind), std::move(tile));
    }
    // Stable, so cells of equal rank keep the order in which they were handed in. Callers append
    // their extra cells at the end, which puts these behind free cells of the same rank.
    std::ranges::stable_sort(byDistance, {}, &std::pair<Rank, Tile>::first);
    std::ranges::transform(byDistance, tiles.begin(), [](auto& entry) { return std::move(entry.second); });
    return tiles;
}

// The parent's cell takes part even when something stands on it. The result may be shorter than
// num, and is empty when num is zero or less.
std::vector<GameMapInfoManager::Tile> GameMapInfoManager::GetNearTile(Cell local, int num, const std::string& parentLocal) const {
    auto tiles = idleList;
    if (Tile parent = parentLocal.empty() ? nullptr : GetMapTileInfoByLocal(parentLocal))
        tiles.push_back(parent);
    tiles = SortedByDistance(std::move(tiles), local);
    tiles.resize(std::min(tiles.size(), size_t(std::max(0, num))));
    return tiles;
}

// With a mapType other than 0 the nearest free cell inside that event's area is taken. If the area
// has none, the nearest of all is, and null is returned only when no cell is free.
GameMapInfoManager::Tile GameMapInfoManager::GetDropTitle(Cell local, int mapType) const {
    auto tiles = SortedByDistance(idleList, local);
    if (mapType != 0)
        for (const Tile& tile : tiles)
            if (PlayerView::Now().inEventArea(mapType, tile->localPos))
                return tile;
    return tiles.empty() ? nullptr : tiles.front();
}

Cell GameMapInfoManager::GetNearTileInfo(Cell local, const std::vector<Cell>& leaving, const std::vector<std::string>& taken) const {
    auto tiles = idleList;
    for (Cell cell : leaving)
        if (Tile tile = GetMapTileInfoByLocal(cell.Key()))
            tiles.push_back(tile);
    for (const Tile& tile : SortedByDistance(std::move(tiles), local))
        if (!Holds(taken, tile->localPos))
            return Cell::Of(tile->localPos);
    return {};
}

// Walks outwards from local in steps over cells of the board; a place without a record blocks the
// way. Occupied cells are walked over, and the first cell with a free neighbour ends the search.
// Local itself is never the answer, as it is marked before its neighbours are looked at.
Cell GameMapInfoManager::GetNearTile(Cell local, const std::vector<Cell>& leaving, const std::vector<std::string>& excluded) const {
    std::deque<Cell> queue{local};
    std::set<Cell> expanded;
    while (!queue.empty()) {
        Cell cell = queue.front();
        queue.pop_front();
        // A cell can be queued from several sides; only its first turn counts.
        if (!expanded.insert(cell).second)
            continue;
        // From an excluded cell the walk only goes on: its free neighbours are queued like
        // occupied ones instead of being taken.
        bool passOnly = Holds(excluded, cell.Key());
        std::optional<Cell> found;
        for (Cell edge : kEdges) {
            Cell next{cell.x + edge.x, cell.y + edge.y};
            Tile tile = GetMapTileInfoByLocal(next.Key());
            if (!tile || expanded.contains(next))
                continue;
            bool free = tile->Empty() || Holds(leaving, next);
            if (free && !passOnly)
                found = next;
            else
                queue.push_back(next);
        }
        if (found)
            return *found;
    }
    return {};
}

std::vector<GameMapInfoManager::Tile> GameMapInfoManager::GetRoundsItems(Cell start, int count) const {
    auto holds = [=](const Tile& tile) {
        Rec<ItemInfo> item = ItemOn(tile);
        const bool open = tile->openType == 4 || tile->openType == 0;
        return open && !tile->limit && tile->flagItemId.empty() && !(item && item->IsObstacle());
    };
    // Sorted by ring first and by steps within the ring. Around (0, 0), the cell (1, 0) has the
    // key (1, 1), (1, 1) has (1, 2), and (2, 0) has (2, 2), so the corner of the inner ring comes
    // before the outer one. The start is ring 0 and is left out.
    std::multimap<std::pair<int, int>, Tile> rings;
    for (const auto& [key, tile] : m_openDic) {
        Cell cell = Cell::Of(key);
        int ring = std::max(std::abs(cell.x - start.x), std::abs(cell.y - start.y));
        if (ring > 0 && holds(tile))
            rings.emplace(std::pair(ring, Distance(cell, start)), tile);
    }
    std::vector<Tile> result;
    for (auto at = rings.begin(); at != rings.end() && int(result.size()) < count; ++at)
        result.push_back(at->second->Clone());
    return result;
}

GameMapInfoManager::Tile GameMapInfoManager::GetNeedOpenTile(Cell local, int ring) const {
    std::vector<Cell> cells;
    // The left and right sides with their corners come first, then the top and bottom without
    // them, so no corner is listed twice. Ring 1 gives 6 + 2 = 8 cells.
    for (int row = ring; row >= -ring; --row)
        for (int x : {-ring, ring})
            cells.push_back(local + Cell{x, row});
    for (int column = 1 - ring; column < ring; ++column)
        for (int y : {ring, -ring})
            cells.push_back(local + Cell{column, y});
    // Cells in the middle of a side come before the corners: for ring 1, the four at distance 1
    // before the four at distance 2.
    std::stable_sort(cells.begin(), cells.end(), [=](Cell a, Cell b) { return Distance(a, local) < Distance(b, local); });
    for (Cell cell : cells) {
        Tile tile = GetMapTileInfoByLocal(cell.Key());
        Rec<ItemInfo> item = tile ? ItemOn(tile) : nullptr;
        if (item && !tile->limit && (item->kindType == ItemInfo::Felling || item->itemType == FamilyIds::islanders))
            return tile;
    }
    return nullptr;
}

void GameMapInfoManager::OpenNearTile(const std::string& localStr, std::vector<std::string>& checkList) {
    Cell cell = Cell::Of(localStr);
    for (Cell edge : {Cell{0, 1}, Cell{0, -1}, Cell{-1, 0}, Cell{1, 0}}) {
        Tile tile = GetMapTileInfoByLocal((cell + edge).Key());
        if (!tile || !tile->limit)
            continue;
        Rec<ItemInfo> item = ItemOn(tile);
        // An obstacle is unlocked too, but isn't handed on, so the opening stops there until it
        // has been cleared.
        if (!item || (item->kindType != ItemInfo::Felling && item->itemType != FamilyIds::islanders && item->itemType != FamilyIds::cliffs))
            checkList.push_back(tile->localPos);
        // Has to be cleared before the update, which wouldn't list a locked cell as free. It also
        // keeps a cell from being added to checkList a second time.
        tile->limit = false;
        UpdateOpenMapDic(tile);
        EventManager::dispatchEvent(EventType::OPENLOCKTILE, tile);
    }
    // The cell that has been dealt with leaves the list; OpenAllNear ends because of this.
    std::erase(checkList, localStr);
}

void GameMapInfoManager::OpenAllNear(const std::string& localStr) {
    std::vector<std::string> checkList;
    OpenNearTile(localStr, checkList);
    while (!checkList.empty())
        OpenNearTile(std::string(checkList.front()), checkList);
}

// One unlocked neighbour is enough, whether it is bare or carries something, unless that is of the
// Felling kind.
bool GameMapInfoManager::CheckAroundIsOpen(const std::string& localPos) const {
    Cell cell = Cell::Of(localPos);
    for (Cell edge : kEdges) {
        Tile tile = GetMapTileInfoByLocal((cell + edge).Key());
        if (!tile || tile->limit)
            continue;
        Rec<ItemInfo> item = ItemOn(tile);
        if (!item || item->kindType != ItemInfo::Felling)
            return true;
    }
    return false;
}

GameMapInfoManager& GlobalManager::mainMapCtl() {
    static GameMapInfoManager board("", {18, "openMapKeyList", "openMapValueList", WhenAbsent::Clear});
    return board;
}

GameMapInfoManager& GlobalManager::zoomMapCtl() {
    static GameMapInfoManager board("ZooScene", {20, "openZooMapKeyList", "openZooMapValueList"});
    return board;
}

GameMapInfoManager& GlobalManager::isolaMapCtl() {
    static GameMapInfoManager board("LandActivity", {35, "LandActivityOpenMapKeys", "LandActivityOpenMapValues"});
    return board;
}

// The exploration's own record carries its board.
GameMapInfoManager& GlobalManager::explormapctl() {
    static GameMapInfoManager board("ExplorScene", {});
    return board;
}

// What stands on an island that is for sale doesn't count: nobody has to buy one.
static bool IsGone(const std::string& itemId) {
    const auto& board = GlobalManager::mainMapCtl().m_openDic;
    // An item on the open board settles it. Otherwise the areas are searched for cells that aren't
    // open yet and would bring the item with them.
    if (std::ranges::any_of(board, [&](const auto& entry) { return entry.second->itemId == itemId; }))
        return false;
    for (const auto& [area, tiles] : LandRows::MainMapTypeTileDic()) {
        const auto row = LandRows::GetMainUnLock(area);
        if (row && row->needRole < 0)
            continue;
        for (const auto& tile : tiles)
            if (tile->itemId == itemId && !board.Has(tile->localPos))
                return false;
    }
    return true;
}

static const bool s_boards = Models::Register([] {
    // The calls are there to make the boards, so that they exist before somebody asks for them.
    // The exploration's board isn't among them and is made by its first call.
    GlobalManager::mainMapCtl();
    GlobalManager::zoomMapCtl();
    GlobalManager::isolaMapCtl();
    PlayerView::Now().cellOpen = [](const std::string& cell) { return GlobalManager::mainMapCtl().m_openDic.Has(cell); };
    TaskModel::isGone.Add(IsGone);
});
