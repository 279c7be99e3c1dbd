/*
 * Gathers painted quads as vertices in screen pixels and hands them to SDL in as few calls as it
 * can. Begin sets scale and target, Add turns a quad into four corners, and Flush draws what has
 * gathered. Texture, blend mode, mask and target hold for a whole call, so whatever changes one of
 * them flushes first. Soft edges and the software renderer may cut a quad into more, but the
 * vertices stay in groups of four in the same corner order, on which the indices rely.
 */
#include "engine/draw/Batch.h"

#include "engine/core/Object.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/SoftEdges.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"

void Batch::Begin(const Rect& shown, int canvas) {
    quads = calls = switches = 0;
    m_shown = m_box = shown;
    const Vec2 size = canvas < 0 ? Window::Size() : Atlas::Size(canvas);
    // Pixels for a unit: 16 units shown on 1920 pixels give 120. Neither side of the shown part
    // may be 0.
    m_scale = {size.x / shown.w, size.y / shown.h};
    m_before = SDL_GetRenderTarget(WindowRenderer());
    if (canvas >= 0)
        SDL_SetRenderTarget(WindowRenderer(), Atlas::Texture(canvas));
    m_texture = -1;
    // Without a white spot the first plain quad asks the atlas for a texture instead of taking -1.
    m_white = {};
    SDL_RendererInfo info;
    m_plain = SDL_GetRendererInfo(WindowRenderer(), &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

// What has gathered belongs to this target and this mask, so it is drawn before either is given
// back.
void Batch::End() {
    Flush();
    SetMask(nullptr);
    if (m_before != SDL_GetRenderTarget(WindowRenderer()))
        SDL_SetRenderTarget(WindowRenderer(), m_before);
}

// A canvas begins clear, with alpha 0. A negative number leads back to the target that Begin
// found, and what is there stays.
void Batch::TurnTo(int canvas) {
    Flush();
    SetMask(nullptr);
    SDL_SetRenderTarget(WindowRenderer(), canvas < 0 ? m_before : Atlas::Texture(canvas));
    if (canvas < 0)
        return;
    SDL_SetRenderDrawColor(WindowRenderer(), 0, 0, 0, 0);
    SDL_RenderClear(WindowRenderer());
}

void Batch::SetMask(const Object* mask) {
    if (mask == m_mask)
        return;
    Flush();
    m_mask = mask;
    m_box = Mask::Leave(mask, m_shown);
    Vec2 low = ToScreen({m_box.x, m_box.y + m_box.h}), high = ToScreen({m_box.x + m_box.w, m_box.y});
    // Both edges are rounded, not the size: from 10.4 to 20.6 becomes 10 to 21, and a neighbour
    // that begins at 20.6 meets it without a gap.
    SDL_Rect clip{int(std::lround(low.x)), int(std::lround(low.y)), 0, 0};
    clip.w = int(std::lround(high.x)) - clip.x;
    clip.h = int(std::lround(high.y)) - clip.y;
    SDL_RenderSetClipRect(WindowRenderer(), mask ? &clip : nullptr);
    m_fades.clear();
    // The soft edges of masks further up count too; where several overlap, their parts are
    // multiplied.
    for (; mask; mask = mask->Parent())
        AddFades(*mask);
}

void Batch::AddFades(const Object& mask) {
    auto edges = mask.Get<SoftEdges>();
    if (!edges)
        return;
    Rect box = mask.Box();
    Vec2 low = ToScreen(mask.ToWorld({box.x, box.y}).XY()), high = ToScreen(mask.ToWorld({box.x + box.w, box.y + box.h}).XY());
    Vec2 pixels{(high.x - low.x) / box.w, (high.y - low.y) / box.h};  // a unit; screens count downwards
    // Each fade runs inwards from its edge. If a box reaches from 300 at the bottom to 100 at the
    // top and is 2 units high, a unit is -100 pixels: half a unit fades from 300 to 250 below and
    // from 100 to 150 above. A width of 0 must add none, or Seen would divide by zero.
    auto add = [&](float width, bool across, float from, float unit) {
        if (width > 0)
            m_fades.push_back({across, from, from + width * unit});
    };
    add(edges->left, true, low.x, pixels.x);
    add(edges->right, true, high.x, -pixels.x);
    add(edges->bottom, false, low.y, pixels.y);
    add(edges->top, false, high.y, -pixels.y);
}

// 0 at the edge, 1 where the fade ends, whichever way it runs: from 300 to 250, a corner at 275
// gives 0.5.
float Batch::Fade::Seen(const SDL_Vertex& corner) const {
    return std::clamp(((across ? corner.position.x : corner.position.y) - from) / (to - from), 0.f, 1.f);
}

// A quad's colours run evenly from corner to corner: it is cut where a fade begins and where it ends.
void Batch::FadeOut(size_t first) {
    // The end is taken before cutting, as Cut appends its second halves. These already end at this
    // line, but the next line has to go through them too.
    for (const Fade& fade : m_fades)
        for (float at : {fade.from, fade.to})
            for (size_t quad = first, end = m_vertices.size(); quad < end; quad += 4)
                Cut(quad, fade.across, at);
    for (size_t corner = first; corner < m_vertices.size(); ++corner)
        for (const Fade& fade : m_fades) {
            uint8_t& alpha = m_vertices[corner].color.a;
            alpha = uint8_t(float(alpha) * fade.Seen(m_vertices[corner]) + 0.5f);
        }
}

// Plain colours come from the white spot of whatever texture is in use.
void Batch::Use(const PaintedQuad& quad) {
    // A plain quad between two letters of one texture thus needs no switch. Only when the current
    // texture has no white spot is another one taken.
    int texture = quad.texture >= 0 ? quad.texture : m_white.x > 0 ? m_texture : Atlas::WhiteTexture();
    if (texture == m_texture && quad.blend == m_blend)
        return;
    // Flush draws with m_texture and m_blend, so it must come before they change.
    Flush();
    switches += texture != m_texture;
    m_texture = texture;
    m_blend = quad.blend;
    m_white = Atlas::White(m_texture);
}

void Batch::Add(const PaintedQuad& quad, const Vec2* places, float alpha, Vec2 shift) {
    Use(quad);
    // The library's own renderer cuts fractions off; graphics hardware rounds.
    if (m_plain)
        shift += {0.5f, 0.5f};
    size_t first = m_vertices.size();
    m_vertices.resize(first + 4);
    // Good only until FadeOut or SplitLarge lets the vector grow; from then on the index counts.
    SDL_Vertex* corners = &m_vertices[first];
    for (size_t i = 0; i < 4; ++i) {
        Vec2 screen = ToScreen(places[i]) + shift;
        Vec2 uv = quad.texture < 0 ? m_white : quad.uvs[i];
        Color color = quad.colors[i];
        // Rounded to the nearest: 255 at half alpha gives 128. The alpha has to lie between 0 and
        // 1 to fit a byte.
        uint8_t seen = uint8_t(float(color.a) * alpha + 0.5f);
        // This mode adds the source colour as it is, so alpha is multiplied in here: 200 at 128
        // becomes 100.
        if (quad.blend == Blend::Laid)
            color = {color.r * seen / 255, color.g * seen / 255, color.b * seen / 255};
        corners[i] = {{screen.x, screen.y}, {color.r, color.g, color.b, seen}, {uv.x, uv.y}};
    }
    if (!m_fades.empty())
        FadeOut(first);
    // SplitLarge sees to the pieces it appends by itself, so the end stays where it was.
    for (size_t piece = first, end = m_vertices.size(); m_plain && piece < end; piece += 4)
        SplitLarge(piece, 0);
    ++quads;
}

static SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b, float part = 0.5f) {
    auto mix = [part](float x, float y) { return x + (y - x) * part; };
    auto tone = [mix](uint8_t x, uint8_t y) { return uint8_t(mix(x, y)); };
    return {{mix(a.position.x, b.position.x), mix(a.position.y, b.position.y)},
            {tone(a.color.r, b.color.r), tone(a.color.g, b.color.g), tone(a.color.b, b.color.b), tone(a.color.a, b.color.a)},
            {mix(a.tex_coord.x, b.tex_coord.x), mix(a.tex_coord.y, b.tex_coord.y)}};
}

// In two along a line across the screen, or up it, when the line runs through the quad.
void Batch::Cut(size_t quad, bool across, float at) {
    // Copied, because the quad is overwritten below while its old corners are still needed.
    SDL_Vertex corners[4];
    std::copy_n(&m_vertices[quad], 4, corners);
    auto place = [&](int corner) { return across ? corners[corner].position.x : corners[corner].position.y; };
    // The sides that lead over the line begin at the first corner, and end at the second or at the fourth.
    bool toSecond = std::abs(place(1) - place(0)) > std::abs(place(3) - place(0));
    int end = toSecond ? 1 : 3;
    // A line at 250 through a side from 300 to 100 gives 0.25. A side without length gives
    // infinity or no number at all, and the test below turns both away.
    float part = (at - place(0)) / (place(end) - place(0));
    if (!(part > 0 && part < 1))
        return;
    SDL_Vertex near = Between(corners[0], corners[end], part), far = Between(corners[4 - end], corners[2], part);
    SDL_Vertex *one = &m_vertices[quad];
    // The quad keeps its first corner and the side beside it; the appended one takes the rest.
    // Both name their corners in the old order, so the same indices fit.
    one[end] = near;
    one[2] = far;
    m_vertices.insert(m_vertices.end(), {near, toSecond ? corners[1] : far, corners[2], toSecond ? far : corners[3]});
}

// The library's own renderer counts in 32 bits: where triangles are large, it would read beyond the texture.
void Batch::SplitLarge(size_t first, int depth) {
    constexpr float kLarge = 400 * 400;  // four times this, times the texture's width, fits
    constexpr int kDeepest = 10;
    SDL_Vertex a = m_vertices[first], b = m_vertices[first + 1], c = m_vertices[first + 2], d = m_vertices[first + 3];
    float up = std::hypot(b.position.x - a.position.x, b.position.y - a.position.y);
    float across = std::hypot(c.position.x - b.position.x, c.position.y - b.position.y);
    // A quad of 1600 by 900 is halved four times, always across its longer side, into 16 pieces of
    // 400 by 225. The depth keeps a huge one to 1024 pieces.
    if (up * across < kLarge || depth == kDeepest)
        return;
    size_t second = m_vertices.size();
    m_vertices.resize(second + 4);
    SDL_Vertex *one = &m_vertices[first], *two = &m_vertices[second];
    std::copy(one, one + 4, two);
    if (up > across) {
        one[1] = two[0] = Between(a, b);
        one[2] = two[3] = Between(d, c);
    } else {
        one[2] = two[1] = Between(b, c);
        one[3] = two[0] = Between(a, d);
    }
    SplitLarge(first, depth + 1);
    SplitLarge(second, depth + 1);
}

static SDL_BlendMode ModeOf(Blend blend) {
    static const SDL_BlendMode laid =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return blend == Blend::Laid ? laid : blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
}

// Clears the canvas and draws the quads with a batch of its own, one unit to a pixel. What another
// batch has gathered stays with that one, and the target is put back afterwards.
void Batch::DrawInto(int canvas, const std::vector<PaintedQuad>& quads) {
    SDL_Renderer* renderer = WindowRenderer();
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, Atlas::Texture(canvas));
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    Batch batch;
    Vec2 size = Atlas::Size(canvas);
    batch.m_shown = batch.m_box = {0, 0, size.x, size.y};
    batch.m_scale = {1, 1};
    for (const PaintedQuad& quad : quads)
        batch.Add(quad, quad.places, 1, {});
    batch.Flush();
    SDL_SetRenderTarget(renderer, before);
}

void Batch::Flush() {
    if (m_vertices.empty())
        return;
    SDL_Renderer* renderer = WindowRenderer();
    SDL_Texture* texture = Atlas::Texture(m_texture);
    SDL_BlendMode blend = ModeOf(m_blend);
    if (texture) {
        SDL_SetTextureBlendMode(texture, blend);
        Vec2 size = Atlas::Size(m_texture);
        // Places on a texture are kept in pixels until here, while SDL wants parts of its size.
        // They are changed in place, which is right only because the vertices are dropped after
        // the call.
        for (SDL_Vertex& vertex : m_vertices)
            vertex.tex_coord = {vertex.tex_coord.x / size.x, vertex.tex_coord.y / size.y};
    }
    SDL_SetRenderDrawBlendMode(renderer, blend);
    int count = int(m_vertices.size() / 4);
    // Indices depend on nothing but a quad's number, so they are kept and only added to when a
    // call is larger than those before. Quad 1 has 4, 5, 6 and 4, 6, 7.
    for (int quad = int(m_indices.size() / 6); quad < count; ++quad)
        for (int corner : {0, 1, 2, 0, 2, 3})
            m_indices.push_back(quad * 4 + corner);
    SDL_RenderGeometry(renderer, texture, m_vertices.data(), count * 4, m_indices.data(), count * 6);
    Window::HandOn();
    m_vertices.clear();
    ++calls;
}
