#include "engine/draw/Atlas.h"

#include <SDL.h>

#include <algorithm>
#include <climits>
#include <cstring>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Sdl.h"

// Pieces are surrounded by copies of their outermost pixels, so that smoothing never takes in a neighbour.
constexpr int kRim = 1;
constexpr int kWhite = 4;

// The free room of a page, seen as its upper edge: each step is a stretch of the same depth.
class Skyline {
public:
    bool Place(int width, int height, int& x, int& y) {
        size_t best = m_steps.size();
        int lowest = INT_MAX;
        for (size_t i = 0; i < m_steps.size(); ++i) {
            int depth = DepthAt(i, width);
            if (depth + height <= Atlas::size && depth + height < lowest) {
                lowest = depth + height;
                best = i;
            }
        }
        if (best == m_steps.size())
            return false;
        x = m_steps[best].x;
        y = lowest - height;
        Cover(best, {x, lowest, width});
        return true;
    }

private:
    struct Step {
        int x, depth, width;
    };

    // How deep a piece would lie that begins at this step; beyond the page where it doesn't fit.
    int DepthAt(size_t step, int width) const {
        if (m_steps[step].x + width > Atlas::size)
            return Atlas::size;
        int depth = 0;
        for (; width > 0; width -= m_steps[step++].width)
            depth = std::max(depth, m_steps[step].depth);
        return depth;
    }

    void Cover(size_t at, Step piece) {
        m_steps.insert(m_steps.begin() + ptrdiff_t(at), piece);
        int end = piece.x + piece.width;
        for (size_t next = at + 1; next < m_steps.size() && m_steps[next].x < end;) {
            int covered = std::min(end - m_steps[next].x, m_steps[next].width);
            m_steps[next].x += covered;
            m_steps[next].width -= covered;
            if (m_steps[next].width == 0)
                m_steps.erase(m_steps.begin() + ptrdiff_t(next));
            else
                break;
        }
    }

    std::vector<Step> m_steps{{0, 0, Atlas::size}};
};

struct Page {
    SDL_Texture* texture = nullptr;
    int number = -1;
    Skyline free;
};

struct AtlasState {
    std::vector<SDL_Texture*> textures;
    std::vector<Page> pages;
    std::vector<bool> white;  // by texture
    std::vector<uint8_t> rimmed;
    uint32_t age = 1;
};

static AtlasState s_atlas;

static int Make(int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(WindowRenderer(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture)
        LogWarn("no texture: %s", SDL_GetError());
    s_atlas.textures.push_back(texture);
    s_atlas.white.push_back(false);
    return int(s_atlas.textures.size()) - 1;
}

static Page& AddPage() {
    Page page;
    page.number = Make(Atlas::size, Atlas::size);
    page.texture = s_atlas.textures.back();
    s_atlas.white.back() = true;
    std::vector<uint8_t> white(kWhite * kWhite * 4, 255);
    SDL_Rect corner{0, 0, kWhite, kWhite};
    SDL_UpdateTexture(page.texture, &corner, white.data(), kWhite * 4);
    int x, y;
    page.free.Place(kWhite, kWhite, x, y);
    return s_atlas.pages.emplace_back(std::move(page));
}

// The piece with a rim around it.
static const uint8_t* Rimmed(const uint8_t* pixels, int width, int height, int pitch) {
    int wide = width + kRim * 2;
    s_atlas.rimmed.resize(size_t(wide) * size_t(height + kRim * 2) * 4);
    uint8_t* row = s_atlas.rimmed.data();
    for (int y = -kRim; y < height + kRim; ++y, row += wide * 4) {
        const uint8_t* from = pixels + ptrdiff_t(std::clamp(y, 0, height - 1)) * pitch;
        std::memcpy(row, from, 4);
        std::memcpy(row + 4, from, size_t(width) * 4);
        std::memcpy(row + (width + 1) * 4, from + (width - 1) * 4, 4);
    }
    return s_atlas.rimmed.data();
}

TexturePlace Atlas::Put(const uint8_t* pixels, int width, int height, int pitch) {
    if (!WindowRenderer() || width <= 0 || height <= 0)
        return {};
    int wide = width + kRim * 2, high = height + kRim * 2;
    if (wide > size / 2 || high > size / 2) {
        int own = Make(width, height);
        SDL_UpdateTexture(s_atlas.textures.back(), nullptr, pixels, pitch);
        return {own, 0, 0, 1, 1};
    }
    int x = 0, y = 0;
    Page* page = nullptr;
    for (Page& open : s_atlas.pages)
        if (open.free.Place(wide, high, x, y)) {
            page = &open;
            break;
        }
    if (!page) {
        page = &AddPage();
        page->free.Place(wide, high, x, y);
    }
    SDL_Rect target{x, y, wide, high};
    SDL_UpdateTexture(page->texture, &target, Rimmed(pixels, width, height, pitch), wide * 4);
    constexpr float kSize = size;
    return {page->number, float(x + kRim) / kSize, float(y + kRim) / kSize, float(x + kRim + width) / kSize,
            float(y + kRim + height) / kSize};
}

SDL_Texture* Atlas::Texture(int texture) { return texture < 0 ? nullptr : s_atlas.textures[size_t(texture)]; }

Vec2 Atlas::White(int texture) {
    constexpr float kMiddle = kWhite / 2.f / size;
    return texture >= 0 && s_atlas.white[size_t(texture)] ? Vec2(kMiddle, kMiddle) : Vec2();
}

int Atlas::WhiteTexture() { return s_atlas.pages.empty() ? AddPage().number : s_atlas.pages.front().number; }

int Atlas::Count() { return int(s_atlas.textures.size()); }

void Atlas::Clear() {
    for (SDL_Texture* texture : s_atlas.textures)
        SDL_DestroyTexture(texture);
    s_atlas.textures.clear();
    s_atlas.white.clear();
    s_atlas.pages.clear();
    ++s_atlas.age;
}

uint32_t Atlas::Age() { return s_atlas.age; }
