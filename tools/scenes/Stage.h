#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Props.h"

// A painted scene, and to which find each pixel belongs: -1 for scenery.
struct Painting {
    Raster picture;
    std::vector<int8_t> finds;

    int FindAt(int x, int y) const { return finds[size_t(y) * size_t(picture.w) + size_t(x)]; }
};

// Paints scenes: the place, everything that stands in it with its shadow, and the weather.
class Stage {
public:
    explicit Stage(const Props& props) : m_props(props) {}

    Painting Paint(const Scene& scene, const std::function<bool(const Thing&)>& isThere) const;
    Painting Paint(const Scene& scene, int side = 0) const {
        return Paint(scene, [=](const Thing& thing) { return !side || !thing.side || thing.side == side; });
    }

private:
    void Put(const Thing& thing, Painting& painting) const;

    const Props& m_props;
};
