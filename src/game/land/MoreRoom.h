#pragma once

#include <utility>

#include "game/board/ItemCreateFactory.h"

// What makes room on a full map.
struct MoreRoom {
    // Of these, what a tap takes up or, where somebody is free to build, a site that merges as soon as it is built. None without any
    static Object* Among(const ItemCreateFactory& board, const ItemCreateFactory::Items& things);
    // To a merge on the map that is shown or, without any, to such a thing. False where nothing makes room.
    static bool Lead();
    // Tells whoever would be led to what finds no room that it is missing, and leads there.
    static void Ask();
    // The same at a thing whose goods find none. False where they do.
    static bool IsMissedAt(Object* thing);

    // While one of these lives, Ask and IsMissedAt keep quiet: whoever only closes a page has asked for nothing.
    class Unasked {
    public:
        Unasked() : m_before(std::exchange(s_isUnasked, true)) {}
        Unasked(const Unasked&) = delete;
        ~Unasked() { s_isUnasked = m_before; }

    private:
        friend MoreRoom;
        bool m_before;
        static inline bool s_isUnasked = false;
    };
};
