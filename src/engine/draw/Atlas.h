#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Math.h"

struct SDL_Texture;

// Where a piece lies on a texture, in pixels, v downwards.
struct TexturePlace {
    int texture = -1;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

// Pixels as textures take them, so that putting them there takes no time. Those that share a texture have a rim.
struct AtlasPiece {
    int width = 0, height = 0, rim = 0;
    std::vector<uint8_t> pixels;
    float corner = 0;  // such a part of each side is clear at all four
    // The texture of a large one, as long as PutSome fills it, and so many of its rows
    int texture = -1, filled = 0;
};

// The textures from which everything is drawn. Pictures and letters find a place side by side when they are first
// drawn. One texture has room for all that a map and its display show: what lies on it is drawn in one call.
class Atlas {
public:
    // Pixels are red, green, blue, alpha, not premultiplied. What is too large gets a texture of its own.
    static TexturePlace Put(const uint8_t* pixels, int width, int height) { return Put(Prepare(pixels, width, height)); }
    static TexturePlace Put(const AtlasPiece& piece);
    // Some rows of a large piece, since all at once would hold a frame up. True when it can be put; it has to be asked until then,
    // and within one age.
    static bool PutSome(AtlasPiece& piece);
    // May be called beside the game.
    static AtlasPiece Prepare(const uint8_t* pixels, int width, int height);

    // A texture of its own, however small, until somebody removes it or the textures themselves are gone. It is filled row by
    // row, with pixels as textures take them.
    static TexturePlace PlaceAlone(int width, int height);
    static void Fill(int texture, const uint8_t* rows, int first, int count);
    // Makes such pixels of red, green, blue and alpha. May be called beside the game.
    static void Turn(std::vector<uint8_t>& pixels);
    static void Remove(int texture);

    static SDL_Texture* Texture(int texture);
    static Vec2 Size(int texture);
    // The middle of a texture's white spot, for plain colours; the origin where a texture holds a single piece.
    static Vec2 White(int texture);
    static int WhiteTexture();
    static int Count();

    // A texture to draw into. One that is asked for again keeps its number; `old` is -1 for a new one. -1 where the graphics
    // can't do that.
    static int Canvas(int old, int width, int height);
    static void Release(int canvas);

    // Another scene comes, and most of it lies elsewhere: whoever keeps places asks for the age. What the last one showed stays
    // until a third one needs the room, since players go to and fro. When they come back, so does its age.
    static void TurnTo(const std::string& scene);
    // Gives up all places of this scene, but they can be drawn until all who need them have moved. What is seen at one time
    // comes to lie on one texture again.
    static void Renew();
    static bool Renewing();
    static bool IsOld(uint32_t age);  // its places are those
    static void EndRenewal();
    // Destroys a texture that nobody needs any more, or makes one for what comes next: a quiet frame has time for one. False when
    // there was nothing to do.
    static bool Tidy();
    // The same when the textures themselves are gone.
    static void Close();
    static uint32_t Age();
    // Changes only with the textures themselves: what has one of its own lives as long.
    static uint32_t Life();
    // Textures that pieces share
    static int SharedCount();
};

// What has been put on the textures, by somebody who keeps the places: of this scene and of the last one.
template <class Places>
class OfScene {
public:
    Places& Now() {
        if (m_age == Atlas::Age())
            return m_places;
        std::swap(m_places, m_last);
        std::swap(m_age, m_lastAge);
        if (m_age != Atlas::Age())
            m_places = {};
        m_age = Atlas::Age();
        return m_places;
    }
    // Those that it had when it was last asked, and their age
    const Places& Before() const { return m_places; }
    uint32_t Age() const { return m_age; }

private:
    Places m_places, m_last;
    uint32_t m_age = 0, m_lastAge = 0;
};
