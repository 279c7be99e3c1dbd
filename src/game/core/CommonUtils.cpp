#include "game/core/CommonUtils.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/PlayerView.h"

struct Language {
    const char* code;
    std::string LanguageInfo::*column;
    const char* country;
};
static constexpr std::array<Language, 10> kLanguages{{{"cn", &LanguageInfo::zhongwen, "CN"},
                                                      {"en", &LanguageInfo::yingwen, "GB"},
                                                      {"dy", &LanguageInfo::deyu, "DE"},
                                                      {"ry", &LanguageInfo::riyu, "JP"},
                                                      {"ft", &LanguageInfo::fanti, "TW"},
                                                      {"fy", &LanguageInfo::fayu, "FR"},
                                                      {"hy", &LanguageInfo::hanyu, "KR"},
                                                      {"yy", &LanguageInfo::Italian, "IT"},
                                                      {"pty", &LanguageInfo::putaoya, "PT"},
                                                      {"xby", &LanguageInfo::xibanya, "ES"}}};

// English for every other code.
static const Language& Current() {
    std::string code = PlayerView::Now().language();
    for (const Language& language : kLanguages)
        if (code == language.code)
            return language;
    return kLanguages[1];
}

std::string CommonUtils::SetLanguageText(int id) {
    Rec<LanguageInfo> text = GameModelManager::Instance().GetLanguageInfoById(id);
    return text ? (*text).*Current().column : "1";
}

// The letters' forms follow the language by themselves.
void CommonUtils::SetTextString(const std::string& str, Label* widget) {
    if (widget)
        widget->SetText(str);
}

std::string CommonUtils::GetSysLanguage() { return Current().country; }

std::string CommonUtils::GetPriceText(const std::string& price) {
    std::string shop = GetShopPriceText(price);
    return shop == price ? " US$ " + price : " ￥ " + shop;
}

std::string CommonUtils::GetShopPriceText(const std::string& price) {
    static const std::map<std::string, const char*> kYuan{
        {"0.99", "6.00"},   {"1.99", "12.00"},  {"2.99", "18.00"},   {"3.99", "25.00"},   {"4.99", "30.00"},
        {"5.99", "40.00"},  {"6.99", "45.00"},  {"9.99", "68.00"},   {"12.99", "88.00"},  {"15.99", "108.00"},
        {"19.99", "128.00"}, {"49.99", "328.00"}, {"99.99", "648.00"}};
    auto tier = kYuan.find(price);
    return IsChinese && tier != kYuan.end() ? tier->second : price;
}

int CommonUtils::GetCostByTime(int seconds) {
    constexpr int kFree = 30;
    // So many gems buy one minute each, the next hundred two minutes each …
    constexpr std::array<int, 5> kGems{2, 100, 200, 300, 9999};
    if (seconds <= kFree)
        return 0;
    int minutes = seconds / 60, bought = 0, gems = 0;
    for (size_t tier = 0; tier < kGems.size(); ++tier)
        for (int i = 0; i < kGems[tier]; ++i) {
            ++gems;
            bought += int(tier) + 1;
            if (bought >= minutes)
                return gems;
        }
    return gems;
}

std::string CommonUtils::ChangNumToString(int num) { return num <= 9999 ? ToText(num) : ToText(num / 1000) + "k"; }

int CommonUtils::GetReduceSeasonTime(int seconds) { return int(float(seconds) * 0.5f) / 5 * 5; }

bool CommonUtils::IsNumeric(const std::string& number) {
    std::string_view text = Trim(number);
    if (text.starts_with('+'))
        text.remove_prefix(1);
    return IsInt(text);
}

std::string CommonUtils::GetRoleItemIdByRoleLv(int level) { return ToText(level < 6 ? level * 10 : level + 45); }

std::vector<std::string> CommonUtils::AddCreateItemToList(const GameModelManager::Drops& drops) {
    const PlayerView& player = PlayerView::Now();
    std::vector<Rec<ItemInfo>> items;
    for (const auto& [id, count] : drops) {
        Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(id);
        if (!item || player.playerLevel() < item->level)
            continue;
        // Somebody who is here already needs nothing more.
        int role = IsNumeric(item->itemType) ? ToInt(item->itemType) : 0;
        if (role >= 1 && role <= 9 && player.roleLevel() >= role)
            continue;
        if (item->itemType == "24" && !player.functionOpen(9))
            continue;
        if ((item->kindType == 9 || item->kindType == 10) && player.farmState(item->kindType) > 1)
            continue;
        items.insert(items.end(), size_t(std::max(0, count)), item);
    }
    std::stable_sort(items.begin(), items.end(), [](const auto& a, const auto& b) { return a->sortIndex > b->sortIndex; });
    std::vector<std::string> ids;
    for (const auto& item : items)
        ids.push_back(item->itemId);
    return ids;
}
