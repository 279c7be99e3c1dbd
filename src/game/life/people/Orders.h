#pragma once

#include <string>

#include "engine/core/Math.h"
#include "engine/core/Signal.h"
#include "engine/data/Record.h"
#include "game/core/Hook.h"
#include "game/core/ProgressRecords.h"

class ItemCreateFactory;

// What storybook friends wish for. Each has at most one order: it wants things from the bag, is cooked for a while, waits
// for room on the board and is handed over as a meal; then the friend rests and thinks of the next one. Every step is saved
// when it is taken.
class Orders {
public:
    static constexpr const char* kServed = "mbjt";  // how far the player has got with meals
    enum Served { NeverServed, ServedOnce, KnowsMeals };
    enum News { Nothing, Wished, Cooked, Rested };

    // Friends wish for things by now: that begins with the first field, somewhat later than the story speaks of it.
    static bool HaveBegun();
    // What time has brought a friend since this was asked last: once a second while they are on the map.
    static News Step(const std::string& roleId);
    // Asks the bag again whether everything is there.
    static void Refresh(OrderInfo& order);
    // How many pieces of its first, second … material the bag lacks.
    static int Missing(const OrderInfo& order, size_t material);

    // Takes what it needs out of the bag. False when something is missing.
    static bool Cook(OrderInfo& order);
    static int CookingTime(const OrderInfo& order);
    // Percent by which events and pets shorten it
    static int Discount();
    // Somebody has paid for the rest of the time.
    static void Finish(OrderInfo& order);
    // Puts the meal on the board, near its friend. False when it isn't done or there is no room, which the player is told.
    static bool HandOver(OrderInfo& order, ItemCreateFactory& board, const std::string& cell, Vec3 from, bool moveCamera);

    // While the event is on that gives stars for orders
    static bool GivesStars();
    // An order brings stars, from that place.
    static inline Hook<void(int stars, Vec3 from)> stars;

    // Some order has come, gone or got on.
    static inline Signal<> changed;
};
