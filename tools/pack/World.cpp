#include "Canvas.h"
#include "Drawings.h"

static Picture Tile(const Options&) {
    return Canvas(4, 4, 0, 1).Cover(Flat(Hex(0xFFFFFF))).Finish();
}

static constexpr Drawing pieces[] = {
    {"white", Tile},
};

std::span<const Drawing> WorldDrawings() { return pieces; }
