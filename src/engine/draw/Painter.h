#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Pictures.h"

// Laid is for what was drawn into a texture before: its colours count as much as they cover.
enum class Blend : uint8_t { Normal, Add, Laid };

// Four corners in the visual's own units, lower left first, clockwise.
struct PaintedQuad {
    Vec2 places[4];
    Vec2 uvs[4];  // on the texture, in pixels
    Color colors[4];
    int texture = -1;  // none is a plain colour
    Blend blend = Blend::Normal;
    bool onGround = false;
};

// A straight edge that keeps the side to which its normal points.
struct CutEdge {
    Vec2 point, normal;
    float Inside(Vec2 place) const { return (place.x - point.x) * normal.x + (place.y - point.y) * normal.y; }
};

// What lies on the inner side of all edges, as quads again. The colours are those of the first corner.
void Cut(const PaintedQuad& quad, std::initializer_list<CutEdge> edges, std::vector<PaintedQuad>& pieces);
// An upright one without its corners, with such a part of each side.
void CutCorners(const PaintedQuad& quad, float part, std::vector<PaintedQuad>& pieces);

// What a visual paints with. It keeps what was painted, so that it needn't be painted again until it changes.
class Painter {
public:
    explicit Painter(std::vector<PaintedQuad>& quads, float pixels = 1e9f) : pixels(pixels), m_quads(quads) {}

    // Screen pixels for each unit that is painted: pictures and letters come in a size that fits.
    float pixels;
    // Everything that follows is tinted and blended so.
    Color tint;
    Blend blend = Blend::Normal;
    // Many pictures over each other that stay as they are: they are drawn into a texture once, and then that is drawn.
    bool still = false;
    // Pictures are asked for in this shade, and plain colours follow it.
    Shade shade = Shade::None;

    // A picture in a box: nine-sliced where it has borders, stretched otherwise, with what hangs out of its box.
    void Draw(const Picture& picture, Rect box, Color color = {});
    // Only a part of it, as fractions of the box from the lower left.
    void DrawPart(const Picture& picture, Rect box, Rect part, Color color = {});
    // The sector of a clock's hand that starts at the top; part 1 is the whole picture.
    void DrawSector(const Picture& picture, Rect box, float part, bool clockwise, Color color = {});
    void DrawTiled(const Picture& picture, Rect box, Color color = {});
    void Draw(const TexturePlace& place, Rect box, Color color);

    // What stands on the ground at this place casts it. All shadows of a layer are drawn before what stands there, so
    // that none lies over somebody's feet.
    void DrawShadow(Vec2 feet, float width, float alpha = 1);
    // The sun stands in the upper right: what is high throws its outline over the ground, to the upper left. A building
    // has a drawing of its own for it, named after the picture: "land/mill_shadow", on a sheet twice as wide and high.
    void CastShadow(const std::string& name, Rect box, bool flipped);

    void Fill(Rect box, Color color);
    // Corner colours: lower left, upper left, upper right, lower right.
    void Fill(Rect box, const Color (&colors)[4]);
    void Line(Vec2 from, Vec2 to, float width, Color color);
    void Put(PaintedQuad quad);

private:
    void DrawWithin(const Picture& picture, Rect box, std::initializer_list<CutEdge> edges, Color color);

    bool m_onGround = false;
    std::vector<PaintedQuad>& m_quads;
};
