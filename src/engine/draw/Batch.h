#pragma once

#include <SDL.h>

#include <vector>

#include "engine/draw/Painter.h"

class Object;

// Gathers quads of one texture, blend and mask, and draws them in one call. For the drawing's own source files.
class Batch {
public:
    // A new frame, in which this part of the world fills the window, or a canvas of the atlas.
    void Begin(const Rect& shown, int canvas = -1);
    void End();
    // What follows goes into an empty canvas as large as that, until it is turned back with -1.
    void TurnTo(int canvas);

    // From now on only what the masks from this object upwards leave is drawn.
    void SetMask(const Object* mask);
    const Rect& Box() const { return m_box; }
    // The corners lie in the world; the shift is in pixels.
    void Add(const PaintedQuad& quad, const Vec2* places, float alpha, Vec2 shift);

    // Draws quads with corners in pixels, from the upper left, into a texture of the atlas.
    static void DrawInto(int canvas, const std::vector<PaintedQuad>& quads);

    // The screen counts downwards from its upper edge.
    Vec2 ToScreen(Vec2 world) const {
        return {(world.x - m_shown.x) * m_scale.x, (m_shown.y + m_shown.h - world.y) * m_scale.y};
    }

    // In the frame.
    int quads = 0;
    int calls = 0;
    int switches = 0;  // from one texture to another

private:
    // An edge of a mask, along which things fade out: none of them is seen at `from`, all at `to`, in pixels.
    struct Fade {
        bool across;
        float from, to;
        float Seen(const SDL_Vertex& corner) const;
    };
    void AddFades(const Object& mask);
    void FadeOut(size_t first);
    void Cut(size_t quad, bool across, float at);
    void Use(const PaintedQuad& quad);
    void SplitLarge(size_t first, int depth);
    void Flush();

    std::vector<SDL_Vertex> m_vertices;
    std::vector<int> m_indices;
    Rect m_shown, m_box;  // in the world
    Vec2 m_scale;
    const Object* m_mask = nullptr;
    SDL_Texture* m_before = nullptr;  // into which others draw
    std::vector<Fade> m_fades;
    int m_texture = -1;
    Vec2 m_white;  // on the texture in use; none where it holds a single piece
    Blend m_blend = Blend::Normal;
    bool m_plain = false;
};
