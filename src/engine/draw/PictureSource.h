#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/Atlas.h"

class PicturePack;
struct PackedPicture;

enum class Shade : uint8_t { None, Grey, White };

// Where a picture's pixels come from. It can be read beside the game.
struct PictureSource {
    const PicturePack* pack = nullptr;
    const PackedPicture* packed = nullptr;
    std::shared_ptr<const std::vector<uint8_t>> own;  // in place of a pack
    int width = 0, height = 0;
    Shade shade = Shade::None;

    // Whole, three quarters, half, three eighths …
    static constexpr int kSizes = 9;
    // Of its width that a picture keeps in this size
    static float PartOf(int size) { return (size % 2 ? 0.75f : 1) / float(1 << size / 2); }

    AtlasPiece Read(int size) const;
};
