/*
 * Cuts an order's text into pieces once, when it is built, and then hands them out as checked
 * numbers or goods, throwing std::out_of_range for whatever fails a check.
 */
#include "game/ui/OrderText.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Strings.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Rewards.h"

OrderText::OrderText(const std::string& text, std::string_view signs) {
    size_t from = 0;
    for (size_t end = 0; end != std::string::npos; from = end + 1) {
        end = text.find_first_of(signs, from);
        // Without a further sign `end` is npos, and substr takes all that is left. Empty pieces
        // are kept: "a,,b" gives three, and an empty text gives one.
        m_pieces.push_back(text.substr(from, end - from));
    }
}

int OrderText::Number(size_t place, int least, int most) const {
    const std::string& text = Piece(place);
    if (const int number = ToInt(text); IsInt(text) && number >= least && number <= most)
        return number;
    throw std::out_of_range("an order names \"" + text + "\", which isn't known here");
}

std::vector<ItemReawrdInfo> OrderText::Goods(const std::string& pairs) {
    std::vector<ItemReawrdInfo> goods = Rewards::Read(pairs);
    // Two pairs have to give two goods, or a part that couldn't be read would go unnoticed.
    const bool isWhole = !goods.empty() && goods.size() == Split(pairs, ';').size();
    if (!isWhole || !std::ranges::all_of(goods, [](const ItemReawrdInfo& one) {
            return one.itemNum > 0 && (Rewards::IsCounted(one.itemId) || ItemRows::GetItemInfoById(ToText(one.itemId)));
        }))
        throw std::out_of_range("an order names goods that aren't known here: " + pairs);
    return goods;
}
