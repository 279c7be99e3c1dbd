#include "game/core/GameModelManager.h"

#include <algorithm>
#include <filesystem>
#include <memory>

#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "game/core/HeadModel.h"
#include "game/core/rows/DressListInfo.h"
#include "game/core/rows/HelpInfo.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/RandomPlayerInfo.h"
#include "game/core/rows/SpeakerInfo.h"

static KeyedTable s_items("itemList", &ItemInfo::itemId);
static Table<ItemChangeInfo> s_changes("changeList");
static KeyedTable s_levels("levelList", &LevelInfo::level);
static KeyedTable s_heads("headInfoList", &HeadInfo::id);
static KeyedTable s_frames("headKuangInfoList", &HeadKuangInfo::id);
static Table<DressListInfo> s_dresses("dressListInfos", "acitivtyExcel");
static Table<StoryInfo> s_stories("storyList");
static KeyedTable s_speakers("speakerList", &SpeakerInfo::speakId);
static Table<LoadTipsInfo> s_tips("loadTipsList");
static Table<RandomPlayerInfo> s_rivals("randomPlayerList");
static Table<HelpInfo> s_help("helpInfoList");

static std::unique_ptr<GameModelManager>& Held() {
    static std::unique_ptr<GameModelManager> instance;
    return instance;
}

GameModelManager& GameModelManager::Instance() {
    if (!Held())
        Held() = std::make_unique<GameModelManager>();
    return *Held();
}

void GameModelManager::Reset() {
    Held() = nullptr;
    AnyTable::ForgetAll();
}

const Dict<std::string, Rec<ItemInfo>>& GameModelManager::itemDic() { return s_items.ByKey(); }
Rec<ItemInfo> GameModelManager::GetItemInfoById(const std::string& itemId) { return itemDic().Get(itemId); }

std::string GameModelManager::GetPicByItemId(const std::string& itemId) {
    Rec<ItemInfo> item = GetItemInfoById(itemId);
    return item ? item->pic : itemId;
}

std::vector<std::string> GameModelManager::GetComposeChain(const std::string& itemId) {
    std::vector<std::string> chain;
    auto isNew = [&](const Rec<ItemInfo>& item) { return item && !Holds(chain, item->itemId); };
    for (Rec<ItemInfo> item = GetItemInfoById(itemId); isNew(item); item = GetItemInfoById(item->composeId))
        chain.push_back(item->itemId);
    auto before = [&] { return s_items.First([&](const ItemInfo& row) { return row.composeId == chain.front(); }); };
    for (Rec<ItemInfo> item = chain.empty() ? nullptr : before(); isNew(item); item = before())
        chain.insert(chain.begin(), item->itemId);
    return chain.size() > 1 ? chain : std::vector<std::string>();
}

GameModelManager::List<ItemInfo> GameModelManager::GetItemInfoListByType(const std::string& itemType) {
    return s_items.All([&](const ItemInfo& row) { return row.itemType == itemType; });
}

GameModelManager::List<ItemChangeInfo>& GameModelManager::changeList() { return s_changes.Rows(); }

Rec<ItemChangeInfo> GameModelManager::GetChangeInfo(const std::string& itemId) {
    return s_changes.First([&](const ItemChangeInfo& row) { return row.oItemId == itemId; });
}

static std::vector<std::filesystem::path> TextFiles() {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/texts", none))
        if (file.path().extension() == ".csv")
            files.push_back(file.path());
    std::sort(files.begin(), files.end());
    return files;
}

// The language table is written by many hands: every file of content/texts is a part of it.
const Dict<int, Rec<LanguageInfo>>& GameModelManager::languageDic() {
    if (m_textsRead)
        return m_texts;
    m_textsRead = true;
    for (const auto& file : TextFiles()) {
        RowPlaces places;
        auto texts = ReadTable<LanguageInfo>(file.string(), &places);
        for (size_t i = 0; i < texts.size(); ++i)
            if (m_texts.Has(texts[i]->id))
                WarnTwice(places.Of(i), "text " + std::to_string(texts[i]->id));
            else
                m_texts[texts[i]->id] = texts[i];
    }
    return m_texts;
}
Rec<LanguageInfo> GameModelManager::GetLanguageInfoById(int id) { return languageDic().Get(id); }

void GameModelManager::LoadProductFromJson() {
    std::string file = ContentFolder() + "/tables/qx_recharge_product.json", rows;
    m_products = ReadFile(file, rows) ? FromJson<RechargeProductArray>("{\"products\":" + rows + "}") : nullptr;
    if (m_products)
        return;
    LogWarn("%s: can't be read", file.c_str());
    m_products = std::make_shared<RechargeProductArray>();
}

Rec<ProductInfo> GameModelManager::GetProduct(const std::string& drives, const std::string& productid) {
    if (!m_products)
        LoadProductFromJson();
    return m_products->GetProductInfo(drives, productid);
}

const Dict<int, Rec<LevelInfo>>& GameModelManager::levelUpDic() { return s_levels.ByKey(); }
Rec<LevelInfo> GameModelManager::GetLevelUpInfo(int level) { return levelUpDic().Get(level); }
GameModelManager::List<HeadInfo>& GameModelManager::headInfoList() { return s_heads.Rows(); }
Rec<HeadInfo> GameModelManager::GetHeadInfo(int id) {
    auto owned = HeadModel::Instance().stateInfo->Find(id);
    return owned ? owned : s_heads.Find(id);
}
GameModelManager::List<HeadKuangInfo>& GameModelManager::headKuangInfoList() { return s_frames.Rows(); }
Rec<HeadKuangInfo> GameModelManager::GetHeadKuangInfo(int id) { return s_frames.Find(id); }
GameModelManager::List<DressListInfo> GameModelManager::GetDressListInfoByRoleId(int roleId) {
    return s_dresses.All([=](const DressListInfo& row) { return row.roleId == roleId; });
}
GameModelManager::List<StoryInfo>& GameModelManager::listStory() { return s_stories.Rows(); }
Rec<SpeakerInfo> GameModelManager::GetSpeaker(int speakId) { return s_speakers.Find(speakId); }
GameModelManager::List<LoadTipsInfo>& GameModelManager::loadTipsList() { return s_tips.Rows(); }
GameModelManager::List<RandomPlayerInfo>& GameModelManager::randomPlayerList() { return s_rivals.Rows(); }

GameModelManager::List<HelpInfo> GameModelManager::GetHelpInfoByTitle(int title) {
    return s_help.All([=](const HelpInfo& row) { return row.title == title; });
}

std::vector<int> GameModelManager::GetHelpTitleList() {
    std::vector<int> titles;
    for (const auto& row : s_help.Rows())
        if (!Holds(titles, row->title))
            titles.push_back(row->title);
    return titles;
}
