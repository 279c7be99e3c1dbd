#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/core/Hook.h"

// Where the next harvest is on the player's land: what lies there, then where some is ripe or will be first, on a field or in an
// animal's stall. Who needs certain goods gets a new field before a worn-out one.
class Harvest {
public:
    explicit Harvest(std::vector<std::string> goods = {}) : m_goods(std::move(goods)) {}  // these alone, or whatever grows

    bool Exists() const;
    std::string Cell() const;  // "" where the way leads to the shop, or to clouds that hide a field
    void Lead() const;
    // How many pieces come at least without a new field or animal
    int Left() const;

    // The shop has one for sale now, and turns to it when "OpenShopDialg" is called with its id.
    static inline Hook<bool(const std::string& itemId)> shopSells;

private:
    bool Counts(const std::string& goods) const;
    std::vector<std::string> Places() const;
    std::string ForSale() const;
    int LandOfOne() const;

    std::vector<std::string> m_goods;
};
