/*
 * Decides which items a player can use and which names of figures, heads and panels belong to
 * them. AddCreateItemToList looks up each drop, filters it through IsOfUse and returns plain ids
 * in placing order. The island names go through PanelNumber, which reads the open island from
 * PlayerView and swaps in another's number where panels are shared. The level, role, farm and
 * island state is read afresh at each call.
 */
#include <algorithm>
#include <map>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/PlayInfo.h"
#include "game/core/PlayerView.h"

// Ids go in tens up to level 5, then in ones: level 5 gives "50", level 6 "51" and level 15 "60",
// the last key in LoadRoleSpineAni.
std::string CommonUtils::GetRoleItemIdByRoleLv(int level) { return ToText(level < 6 ? level * 10 : level + 45); }

bool CommonUtils::IsOfUse(const ItemInfo& item) {
    const PlayerView& player = PlayerView::Now();
    // A type that is no number counts as 0 and so skips the role test.
    int role = IsNumeric(item.itemType) ? ToInt(item.itemType) : 0;
    // Types 1 to 9 stand for a role level and are refused once the player has reached it. Type
    // "24" waits for its function to open, and kinds 9 and 10 pass only while their farm state is
    // at most 1.
    return player.playerLevel() >= item.level && !(role >= 1 && role <= 9 && player.roleLevel() >= role) &&
           (item.itemType != "24" || player.functionOpen(PlayInfo::RedWorkers)) &&
           ((item.kindType != 9 && item.kindType != 10) || player.farmState(item.kindType) <= 1);
}

std::vector<std::string> CommonUtils::AddCreateItemToList(const GameModelManager::Drops& drops) {
    std::vector<Rec<ItemInfo>> items;
    for (const auto& [id, count] : drops) {
        // Unknown ids are skipped. A negative count is raised to 0 first, because as a size_t it
        // would become a huge number of copies.
        Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(id);
        if (item && IsOfUse(*item))
            items.insert(items.end(), size_t(std::max(0, count)), item);
    }
    // Higher sortIndex comes first; the stable sort leaves equal ones in the order of the drops.
    std::stable_sort(items.begin(), items.end(),
                     [](const auto& a, const auto& b) { return a->sortIndex > b->sortIndex; });
    std::vector<std::string> ids;
    for (const auto& item : items)
        ids.push_back(item->itemId);
    return ids;
}

std::string CommonUtils::LoadRoleSpineAni(const std::string& itemId) {
    static const std::map<std::string, const char*> kFigures{
        {"10", "xhm"}, {"20", "ald"},  {"30", "bxgz"}, {"40", "juren"}, {"50", "renyu"},
        {"51", "xfx"}, {"52", "hui"},  {"53", "shuimeiren"}, {"54", "hml"}, {"55", "xte"},
        {"56", "bxnw"}, {"57", "qwwz"}, {"58", "pnc"}, {"59", "hyj"}, {"60", "xfx"}};
    auto figure = kFigures.find(itemId);
    return figure == kFigures.end() ? "" : std::string("prefab/prefab_") + figure->second;
}

std::string CommonUtils::GetHeadNameById(const std::string& itemId) {
    // A head the player has dressed up goes before the item's own icon.
    std::string dressed = PlayerView::Now().dressHead(itemId);
    return dressed.empty() ? GameModelManager::Instance().IconOf(itemId) : "UIIcon/" + dressed;
}

// Some islands use the panels of others.
static std::string PanelNumber(const std::map<int, const char*>& shared) {
    int island = PlayerView::Now().islandActivity();
    // An island that isn't listed uses its own number. With the sell table, 512 leads to
    // "LandActivity507Sell", while 300 maps to no number and gives "LandActivitySell".
    auto other = shared.find(island);
    return other == shared.end() ? ToText(island) : other->second;
}

std::string CommonUtils::GetLandSellName() {
    return "LandActivity" +
           PanelNumber({{300, ""}, {301, ""}, {302, ""}, {405, "405"}, {406, "405"}, {506, "405"},
                        {512, "507"}, {513, "501"}, {713, "404"}}) +
           "Sell";
}

std::string CommonUtils::GetLandTaskName() {
    return "LandMainTaskRewardPanel" + PanelNumber({{508, "505"}, {512, "507"}, {611, "507"}, {513, "501"}});
}

std::string CommonUtils::GetLandActivitySceneName(int activeId) { return "LandActivity" + ToText(activeId) + "Scene"; }

void CommonUtils::DeleteExplorData(const std::string& key) { Store::Delete(key); }
