#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "engine/core/Object.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/ItemReawrdInfo.h"

// Rewards on their way from a dialog to the player. They are the player's, and saved, before anything flies: currencies
// in the profile, items in a delivery that a plane brings to the map.
class Rewards {
public:
    static std::vector<ItemReawrdInfo> Of(const std::vector<std::string>& ids, const std::vector<std::string>& counts);
    // "2075,150;1720,1"
    static std::vector<ItemReawrdInfo> Read(const std::string& pairs);
    // An event's own currency says how it is paid, or a plane would carry it to the map. From then on its icons only
    // show what has been paid.
    //     static const bool s_flour = Rewards::AddCurrency(2601, [](int count) { Bakery().AddFlour(count); });
    static bool AddCurrency(int itemId, std::function<void(int count)> pay, CodePlace code = CodePlace::Here());
    // Whether it is a number that is counted up, of the profile or of an event, and no thing for the map.
    static bool IsCounted(int itemId);
    // What work on a map brings is paid, and its icons scatter from there.
    static void Earn(int itemId, int count, Vec3 from);
    // Pays them, and shows it: the counters go up and the planes come. What nothing else shows is given in this way.
    static void Give(const std::vector<ItemReawrdInfo>& rewards, Vec3 from);
    static void Give(const std::vector<ItemReawrdInfo>& rewards);  // from the middle of the screen
    // The first half alone, for what flies later. Gives the delivery, if there is anything to deliver; one that is still being
    // loaded takes more.
    static Rec<FeiJiInfo> Grant(const std::vector<ItemReawrdInfo>& rewards, Rec<FeiJiInfo> delivery = nullptr);
    // The second half: currencies fly to their counters, planes to the map with what has been granted, and what belongs to
    // another map to the button that leads there.
    static void Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from);
    // Copies the row's first cell for each reward; they pop up one after another.
    static void Show(Object* row, const std::vector<ItemReawrdInfo>& rewards, float delay = 0);
};
