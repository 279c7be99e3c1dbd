#pragma once

#include "game/board/ItemCreateFactory.h"

// What makes room on a full map.
struct MoreRoom {
    // Of these, what a tap takes up or, where somebody is free to build, a site that merges as soon as it is built. None without any
    static Object* Among(const ItemCreateFactory& board, const ItemCreateFactory::Items& things);
    // On the map that is shown to a merge that takes nothing that somebody waits for, then to such a thing, and then to any merge. False
    // where nothing makes room.
    static bool Lead();
    // Tells whoever would be led to what finds no room that it is missing, and leads there.
    static void Ask();
    // The same at a thing whose goods find none. False where they do.
    static bool IsMissedAt(Object* thing);
};
