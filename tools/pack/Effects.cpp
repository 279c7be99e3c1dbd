#include "Canvas.h"
#include "Drawings.h"

static Picture Glow(const Options&) {
    return Canvas(4, 4, 0, 1).Cover(Flat(Hex(0xFFFFFF))).Finish();
}

static constexpr Drawing effects[] = {
    {"white", Glow},
};

std::span<const Drawing> EffectDrawings() { return effects; }
