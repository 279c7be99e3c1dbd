#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

// The text of an order, from which alone follows what it gives. It may come from a newer or an older game: what isn't there, or
// what this version doesn't know, throws, and the price comes in gems. So all of it is read before anything is given.
class OrderText {
public:
    // Its pieces stand between these signs.
    explicit OrderText(const std::string& text, std::string_view signs = ",");

    static constexpr int kMostStamina = 10000;  // of a piggy bank: other versions have other ones

    const std::string& Piece(size_t place) const { return m_pieces.at(place); }
    // A whole number within these bounds
    int Number(size_t place, int least, int most) const;
    // "2075,150;1720,1": each of them is a thing or a currency of this version.
    static std::vector<ItemReawrdInfo> Goods(const std::string& pairs);

private:
    std::vector<std::string> m_pieces;
};
