#include "Canvas.h"
#include "Drawings.h"

static Picture White(const Options&) {
    return Canvas(4, 4, 0, 1).Cover(Flat(Hex(0xFFFFFF))).Finish();
}

static constexpr Drawing signs[] = {
    {"white", White},
};

std::span<const Drawing> SignDrawings() { return signs; }
