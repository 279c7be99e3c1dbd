/*
 * Turns values into what the player reads or pays: label texts, shop prices, short numbers, the
 * gems for a wait, and the bend of a flight. Both price texts rest on GetShopPriceText, which
 * hands back its argument when it has no local tier; they compare its result with the argument to
 * choose the currency sign. Both curve methods share Beside. Apart from the texts set on widgets,
 * the methods change nothing and depend only on their arguments and the IsChinese switch.
 */
#include "game/core/CommonUtils.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <map>

#include "engine/core/Strings.h"
#include "engine/widgets/InputField.h"

void CommonUtils::SetTextString(const std::string& str, Label* widget) {
    if (widget)
        widget->SetText(str);
}

void CommonUtils::SetTextString(const std::string& str, InputField* widget) {
    if (widget)
        widget->SetText(str);
}

std::string CommonUtils::GetPriceText(const std::string& price) {
    std::string shop = GetShopPriceText(price);
    return shop == price ? " US$ " + price : " ￥ " + shop;
}

std::string CommonUtils::GetFormerPriceText(const std::string& price, float dollars) {
    std::string shop = GetShopPriceText(price);
    char text[32];
    // The dollars are scaled by the tier's own rate and cut to whole yuan: 9.99 dollars beside a
    // price of "4.99" give 9.99 * 30 / 4.99 = 60.06, shown as 60.00. Only prices found in the
    // table get here, so the divisor isn't zero.
    if (shop == price)
        std::snprintf(text, sizeof text, " US$ %.2f", double(dollars));
    else
        std::snprintf(text, sizeof text, " ￥ %.2f", std::floor(double(dollars) * ToDouble(shop) / ToDouble(price)));
    return text;
}

std::string CommonUtils::GetShopPriceText(const std::string& price) {
    static const std::map<std::string, const char*> kYuan{
        {"0.99", "6.00"},   {"1.99", "12.00"},  {"2.99", "18.00"},   {"3.99", "25.00"},   {"4.99", "30.00"},
        {"5.99", "40.00"},  {"6.99", "45.00"},  {"9.99", "68.00"},   {"12.99", "88.00"},  {"15.99", "108.00"},
        {"19.99", "128.00"}, {"49.99", "328.00"}, {"99.99", "648.00"}};
    // The match is by exact text, so "4.99" finds a tier and "4.990" doesn't.
    auto tier = kYuan.find(price);
    return IsChinese && tier != kYuan.end() ? tier->second : price;
}

// Walks gem by gem, each tier's gems buying one minute more than those before. 600 seconds are 10
// minutes: two gems buy 2, four more buy 8, so the cost is 6. From 31 to 59 seconds the minutes
// are 0, yet the first gem is still charged. A wait beyond all tiers costs their sum, 10601.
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

// The thousands are cut, not rounded: 12999 becomes "12k". Negative numbers stay in full.
std::string CommonUtils::ChangNumToString(int num) { return num <= 9999 ? ToText(num) : ToText(num / 1000) + "k"; }

// Half the time, cut down to a multiple of five: 47 gives 23, then 20. Below 10 seconds nothing is
// left.
int CommonUtils::GetReduceSeasonTime(int seconds) { return int(float(seconds) * 0.5f) / 5 * 5; }

bool CommonUtils::IsNumeric(const std::string& number) {
    std::string_view text = Trim(number);
    // The plus stays before a minus, since "+-5" would otherwise pass as "-5".
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    return IsInt(text);
}

// The part of the reference direction that stands at right angles to the way, as one unit; nothing for a way along it.
static Vec3 Beside(Vec3 way, Vec3 reference) {
    auto dot = [](Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    // Multiplying by the squared length of the way, instead of dividing by it, keeps a way of no
    // length harmless: the result is zero and the threshold below catches it.
    Vec3 beside = reference * dot(way, way) - way * dot(way, reference);
    float length = beside.Length();
    return length > 1e-5f ? beside * (1 / length) : Vec3();
}

// A center of 2 gives the middle; it must not be 0. The bend goes toward x, so a flight along x
// stays straight.
Vec3 CommonUtils::CalcControlPos(Vec3 startPos, Vec3 endPos, float offset, float center) {
    return (startPos + endPos) * (1 / center) + Beside(endPos - startPos, {1, 0}) * offset;
}

Vec3 CommonUtils::CalcControlPosUp(Vec3 startPos, Vec3 endPos, float offset, Vec3 otherDir) {
    return (startPos + endPos) * 0.5f + Beside(endPos - startPos, otherDir) * offset;
}
