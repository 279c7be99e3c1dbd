#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/PictureSource.h"

// A picture that can be drawn. Its lengths are in units.
struct Picture {
    Vec2 size;                                       // native size
    // From the native corner to the drawn piece; negative where a shadow hangs out.
    float trimLeft = 0, trimTop = 0;
    Vec2 drawn;                                      // size of the drawn piece
    float left = 0, top = 0, right = 0, bottom = 0;  // nine-slice borders, from the drawn piece's edges
    std::optional<Color> plain;                      // of one that is the same all over: it needs no texture

    bool IsSliced() const { return left + top + right + bottom > 0; }
    // How much borders and overhang shrink when a sliced picture is drawn at this size. Below the native height all shrinks
    // evenly, so that corners stay round.
    float BorderScale(Vec2 box) const;

    // Where it lies on a texture, in a size that fits so many screen pixels a unit. While one plays, it is read beside the
    // game: until then another size serves, or none.
    const TexturePlace& Place(float pixelsPerUnit) const;
    // The part of the drawn piece's sides that is clear at each corner, as far as it is known
    float ClearCorner() const { return m_clearCorner; }

private:
    friend class Pictures;

    struct InSize {
        TexturePlace place;
        uint32_t asked = 0;  // the number under which it is read
    };
    using Sizes = std::array<InSize, PictureSource::kSizes>;
    static const TexturePlace& Largest(const Sizes& sizes);
    void Put(int size, const AtlasPiece& piece) const;
    const TexturePlace& Await(int size) const;

    PictureSource m_source;
    mutable OfScene<Sizes> m_sizes;
    mutable float m_clearCorner = 0;
    mutable TexturePlace m_old;  // while all moves to a new texture
};

// All pictures by name: those prepared with the build, and those that come while the game runs. They are read and go to a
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
    // Asks the disk for a picture ahead of its first drawing.
    static void Load(std::string_view name);

    // Another scene comes: what is still shown comes back by itself.
    static void TurnTo(const std::string& scene);
    // Forgets the textures themselves after the graphics device was lost; everything comes back by itself.
    static void Reset();
    static int TextureCount();

    // What drawing has asked for in vain
    struct Missing {
        uint32_t number = 0;     // of the last one, or 0
        bool leavesGap = false;  // nothing stands in for one
        bool isOld = false;      // what does is about to be given up
    };
    static Missing missing;
    static bool HasCome(uint32_t number);
    // Puts what has been read on the textures, for about so many seconds.
    static void PutRead(float seconds);
    static void AwaitNext(float seconds);
};
