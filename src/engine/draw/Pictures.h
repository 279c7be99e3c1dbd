#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Atlas.h"

enum class Shade : uint8_t { None, Grey, White };

// A picture that can be drawn. Its lengths are in units.
struct Picture {
    Vec2 size;                                       // native size
    // From the native corner to the drawn piece; negative where a shadow hangs out.
    float trimLeft = 0, trimTop = 0;
    Vec2 drawn;                                      // size of the drawn piece
    float left = 0, top = 0, right = 0, bottom = 0;  // nine-slice borders, from the drawn piece's edges

    bool IsSliced() const { return left + top + right + bottom > 0; }
    // How much borders and overhang shrink when a sliced picture is drawn at this size.
    float BorderScale(Vec2 box) const;

    // Where it lies on a texture, in a size that fits so many screen pixels a unit.
    const TexturePlace& Place(float pixelsPerUnit) const;

private:
    friend class Pictures;
    static constexpr int kSizes = 9;  // whole, three quarters, half, three eighths …

    int m_width = 0, m_height = 0;
    const uint8_t* m_pixels = nullptr;  // in the pack, or its own
    std::shared_ptr<const std::vector<uint8_t>> m_own;
    Shade m_shade = Shade::None;
    mutable TexturePlace m_places[kSizes];
    mutable uint32_t m_age = 0;
};

// All pictures by name: those prepared with the build, and those that come while the game runs. Their pixels go to a
// texture when they are first drawn. A picture that doesn't exist is none.
class Pictures {
public:
    // Several folders may have a pack.
    static bool Open(const std::string& folder);
    static void Close();

    static const Picture* Find(std::string_view name);
    // The same picture without its colours, or as a white shape.
    static const Picture* Find(std::string_view name, Shade shade);
    // Reads a downloaded picture file; none when it is no picture or too large.
    static const Picture* Add(const std::string& name, std::string_view file);

    // Every prepared picture whose name has one of these beginnings.
    static std::vector<std::string> NamesWith(const std::vector<std::string>& beginnings);
    // Reads a picture from the disk ahead of its first drawing.
    static void Load(std::string_view name);

    // Makes room on the textures: what is still shown comes back by itself.
    static void Forget();
    // Forgets the textures themselves after the graphics device was lost; everything comes back by itself.
    static void Reset();
    static int TextureCount();

private:
    friend struct Picture;
    friend class Drawing;
    static TexturePlace Put(const Picture& picture, int size);
    // Gives back the memory of what was read from the pack.
    static void DropPixels();
};
