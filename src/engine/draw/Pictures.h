#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

// A piece of a texture that can be drawn. Sizes are in units, places on the texture run from 0 to 1.
struct Picture {
    int texture = -1;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
    Vec2 size;                                // native size
    float trimLeft = 0, trimTop = 0;          // from the native corner to the drawn piece; negative where a shadow hangs out
    Vec2 drawn;                               // size of the drawn piece
    float left = 0, top = 0, right = 0, bottom = 0;  // nine-slice borders, from the drawn piece's edges

    bool IsSliced() const { return left + top + right + bottom > 0; }
    // How much borders and overhang shrink when a sliced picture is drawn at this size.
    float BorderScale(Vec2 box) const;
};

enum class Shade : uint8_t { None, Grey, White };

// All pictures by name: those prepared with the build, and those that come while the game runs. Textures are made when
// first needed. A picture that doesn't exist is none.
class Pictures {
public:
    static bool Open(const std::string& folder);
    static void Close();

    static const Picture* Find(std::string_view name);
    // The same picture without its colours, or as a white shape.
    static const Picture* Find(std::string_view name, Shade shade);
    // Reads a downloaded picture file; none when it is no picture or too large.
    static const Picture* Add(const std::string& name, std::string_view file);

    // Every prepared picture whose name has one of these beginnings.
    static std::vector<std::string> NamesWith(const std::vector<std::string>& beginnings);
    // What still has to be read before the picture can be drawn.
    static long MissingBytes(std::string_view name);

    // Forgets textures after the graphics device was lost; pictures come back by themselves.
    static void Reset();
    static int TextureCount();
};

// A texture on which small pieces find a place as they come: glyphs, shades.
class GrowingPage {
public:
    // Puts pixels (red, green, blue, alpha, straight) onto a page and tells where; false when they are too large.
    bool Put(const uint8_t* pixels, int width, int height, int pitch, int& texture, Rect& place);
    void Clear();

    static constexpr int size = 1024;

private:
    int m_texture = -1;
    int m_x = 0, m_y = 0, m_row = 0;
};
