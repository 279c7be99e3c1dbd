/*
 * Draws one alternative from a step's row; item and gift share an index, so both lists must be
 * equally long.
 */
#include "game/calendar/Wish.h"

#include "engine/core/Strings.h"

Wish Wish::Draw(const std::vector<Rec<WishRow>>& rows, int step) {
    const WishRow& row = *rows.at(size_t(std::clamp(step, 0, int(rows.size()) - 1)));
    auto items = Split(row.needItem, ','), gifts = Split(row.reward, ',');
    size_t drawn = size_t(Random::Range(0, int(items.size())));
    return {items[drawn], gifts.at(drawn)};
}
