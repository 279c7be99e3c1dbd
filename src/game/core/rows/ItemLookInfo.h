#pragma once

#include "engine/data/Record.h"

// What makes an item on the board special to look at. Most items have no such row: they are their picture.
struct ItemLookInfo {
    std::string itemId;
    std::string clip;      // its motion, of those that figures know
    int rest = 0;          // seconds between two rounds of it; 0 goes on and on
    int shine = 0;         // a light runs over it now and then
    std::string effects;   // layouts beside it, each perhaps with its place: ItemGlow;ItemStars,0.05,0.3
    std::string figure;    // stands there in place of its picture

    // None for an ordinary item.
    static Rec<ItemLookInfo> Of(const std::string& itemId);

    RECORD(ItemLookInfo, itemId, clip, rest, shine, effects, figure);
};
