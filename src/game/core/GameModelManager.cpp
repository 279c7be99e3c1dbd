#include "game/core/GameModelManager.h"

#include <algorithm>
#include <filesystem>
#include <memory>

#include "engine/core/Strings.h"
#include "game/core/PlayerView.h"

static std::unique_ptr<GameModelManager>& Held() {
    static std::unique_ptr<GameModelManager> instance;
    return instance;
}

GameModelManager& GameModelManager::Instance() {
    if (!Held())
        Held() = std::make_unique<GameModelManager>();
    return *Held();
}

void GameModelManager::Reset() { Held() = nullptr; }

std::string GameModelManager::GetPicByItemId(const std::string& itemId) {
    Rec<ItemInfo> item = GetItemInfoById(itemId);
    return item ? item->pic : itemId;
}

// The language table is written by many hands: every file of content/texts is a part of it.
Rec<LanguageInfo> GameModelManager::GetLanguageInfoById(int id) {
    if (m_texts.empty()) {
        std::error_code none;
        for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/texts", none))
            if (file.path().extension() == ".csv")
                for (const auto& text : ReadTable<LanguageInfo>(file.path().string()))
                    if (!m_texts.emplace(text->id, text).second)
                        LogWarn("%s: text %d exists already", file.path().filename().c_str(), text->id);
        m_texts.emplace(-1, nullptr);  // even without a file it has been read
    }
    auto at = m_texts.find(id);
    return at == m_texts.end() ? nullptr : at->second;
}

Rec<HeadInfo> GameModelManager::GetHeadInfo(int id) {
    return m_heads.First([=](const HeadInfo& row) { return row.id == id; });
}

Rec<HeadKuangInfo> GameModelManager::GetHeadKuangInfo(int id) {
    return m_frames.First([=](const HeadKuangInfo& row) { return row.id == id; });
}

Rec<ItemChangeInfo> GameModelManager::GetChangeInfo(const std::string& itemId) {
    return m_changes.First([&](const ItemChangeInfo& row) { return row.oItemId == itemId; });
}

Rec<JumpSack> GameModelManager::GetJumpSack(const std::string& itemId) {
    return m_parcels.First([id = ToInt(itemId)](const JumpSack& row) { return row.itemID == id; });
}

Rec<TuJianInfo> GameModelManager::GetTuJIanInfoByItemId(const std::string& itemId) {
    return m_book.First([&](const TuJianInfo& row) { return row.itemId == itemId; });
}

std::vector<Rec<ItemInfo>> GameModelManager::GetItemInfoListByType(const std::string& itemType) {
    return m_items.All([&](const ItemInfo& row) { return row.itemType == itemType; });
}

std::vector<Rec<TuJianInfo>> GameModelManager::GetTuJianBuyBigType(int bigType) {
    return m_book.All([=](const TuJianInfo& row) { return row.bigType == bigType; });
}

// Pages: runs of one type, each in its own order.
std::vector<std::vector<Rec<TuJianInfo>>> GameModelManager::GetTuJianTypeList(const std::vector<Rec<TuJianInfo>>& tuJianList) {
    std::vector<std::vector<Rec<TuJianInfo>>> runs;
    for (const auto& row : tuJianList) {
        if (runs.empty() || runs.back().front()->type != row->type)
            runs.emplace_back();
        runs.back().push_back(row);
    }
    for (auto& run : runs)
        std::stable_sort(run.begin(), run.end(), [](const auto& a, const auto& b) { return a->paixu < b->paixu; });
    return runs;
}

const std::map<int, std::vector<Rec<MapTileInfo>>>& GameModelManager::MainMapTypeTileDic() {
    if (m_tilesByType.empty())
        for (const auto& tile : m_tiles.Rows())
            m_tilesByType[tile->tileType].push_back(tile);
    return m_tilesByType;
}

Rec<MapTileInfo> GameModelManager::GetMapTileInfoByTypePos(int mapType, const std::string& cell) {
    auto area = MainMapTypeTileDic().find(mapType);
    if (area != MainMapTypeTileDic().end())
        for (const auto& tile : area->second)
            if (tile->localPos == cell)
                return tile;
    return nullptr;
}

int GameModelManager::GetItemMapConfigPos(const std::string& itemId) {
    for (const auto& [type, tiles] : MainMapTypeTileDic())
        for (const auto& tile : tiles)
            if (tile->itemId == itemId)
                return type;
    return -1;
}

std::vector<Rec<ZuanshiDikuaiInfo>>& GameModelManager::GetZsDikuaiList() {
    auto& plots = m_gemPlots.Rows();
    std::stable_sort(plots.begin(), plots.end(), [](const auto& a, const auto& b) { return a->index < b->index; });
    return plots;
}

Rec<ZuanshiDikuaiInfo> GameModelManager::GetCurOpenZsDikuai() {
    for (const auto& plot : GetZsDikuaiList())
        if (!PlayerView::Now().cellOpen(plot->post))
            return plot;
    return nullptr;
}
