#include "engine/draw/Batch.h"

#include "engine/draw/Atlas.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"

void Batch::Begin(const Rect& shown) {
    quads = calls = 0;
    m_shown = m_box = shown;
    m_scale = {Window::Size().x / shown.w, Window::Size().y / shown.h};
    m_texture = -1;
    m_white = {};
    SDL_RendererInfo info;
    m_plain = SDL_GetRendererInfo(WindowRenderer(), &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

void Batch::End() {
    Flush();
    SetMask(nullptr);
}

void Batch::SetMask(const Object* mask) {
    if (mask == m_mask)
        return;
    Flush();
    m_mask = mask;
    m_box = Mask::Leave(mask, m_shown);
    Vec2 low = ToScreen({m_box.x, m_box.y + m_box.h}), high = ToScreen({m_box.x + m_box.w, m_box.y});
    SDL_Rect clip{int(std::lround(low.x)), int(std::lround(low.y)), 0, 0};
    clip.w = int(std::lround(high.x)) - clip.x;
    clip.h = int(std::lround(high.y)) - clip.y;
    SDL_RenderSetClipRect(WindowRenderer(), mask ? &clip : nullptr);
}

// Plain colours come from the white spot of whatever texture is in use.
void Batch::Use(const PaintedQuad& quad) {
    int texture = quad.texture >= 0 ? quad.texture : m_white.x > 0 ? m_texture : Atlas::WhiteTexture();
    if (texture == m_texture && quad.blend == m_blend)
        return;
    Flush();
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
    SDL_Vertex* corners = &m_vertices[first];
    for (size_t i = 0; i < 4; ++i) {
        Vec2 screen = ToScreen(places[i]) + shift;
        Vec2 uv = quad.texture < 0 ? m_white : quad.uvs[i];
        Color color = quad.colors[i];
        uint8_t seen = uint8_t(float(color.a) * alpha + 0.5f);
        corners[i] = {{screen.x, screen.y}, {color.r, color.g, color.b, seen}, {uv.x, uv.y}};
    }
    if (m_plain)
        SplitLarge(first, 0);
    ++quads;
}

static SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b) {
    auto middle = [](uint8_t x, uint8_t y) { return uint8_t((x + y) / 2); };
    return {{(a.position.x + b.position.x) / 2, (a.position.y + b.position.y) / 2},
            {middle(a.color.r, b.color.r), middle(a.color.g, b.color.g), middle(a.color.b, b.color.b),
             middle(a.color.a, b.color.a)},
            {(a.tex_coord.x + b.tex_coord.x) / 2, (a.tex_coord.y + b.tex_coord.y) / 2}};
}

// The library's own renderer counts in 32 bits: where triangles are large, it would read beyond the texture.
void Batch::SplitLarge(size_t first, int depth) {
    constexpr float kLarge = 500 * 500;
    constexpr int kDeepest = 10;
    SDL_Vertex a = m_vertices[first], b = m_vertices[first + 1], c = m_vertices[first + 2], d = m_vertices[first + 3];
    float up = std::hypot(b.position.x - a.position.x, b.position.y - a.position.y);
    float across = std::hypot(c.position.x - b.position.x, c.position.y - b.position.y);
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

void Batch::Flush() {
    if (m_vertices.empty())
        return;
    SDL_Renderer* renderer = WindowRenderer();
    SDL_Texture* texture = Atlas::Texture(m_texture);
    SDL_BlendMode blend = m_blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    if (texture) {
        SDL_SetTextureBlendMode(texture, blend);
        Vec2 size = Atlas::Size(m_texture);
        for (SDL_Vertex& vertex : m_vertices)
            vertex.tex_coord = {vertex.tex_coord.x / size.x, vertex.tex_coord.y / size.y};
    }
    SDL_SetRenderDrawBlendMode(renderer, blend);
    int count = int(m_vertices.size() / 4);
    for (int quad = int(m_indices.size() / 6); quad < count; ++quad)
        for (int corner : {0, 1, 2, 0, 2, 3})
            m_indices.push_back(quad * 4 + corner);
    SDL_RenderGeometry(renderer, texture, m_vertices.data(), count * 4, m_indices.data(), count * 6);
    m_vertices.clear();
    ++calls;
}
