#include "engine/draw/Atlas.h"

#include <SDL.h>

#include <algorithm>
#include <climits>
#include <cstring>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Sdl.h"

// Pieces are surrounded by copies of their outermost pixels, so that smoothing never takes in a neighbour.
constexpr int kRim = 1;
constexpr int kWhite = 4;
constexpr int kWidth = 3072, kHeight = 2048;
// A further texture is made in the middle of a frame: it is small enough to take no time.
constexpr int kFurther = 768;
// What is larger than this gets a texture of its own.
constexpr int kLargestPiece = 1024;

namespace {
// The free room of a texture, seen as its upper edge: each step is a stretch of the same depth.
class Skyline {
public:
    Skyline(int width, int height) : m_width(width), m_height(height), m_steps{{0, 0, width}} {}

    bool Place(int wide, int high, int& x, int& y) {
        size_t best = m_steps.size();
        int lowest = INT_MAX;
        for (size_t i = 0; i < m_steps.size(); ++i) {
            int depth = DepthAt(i, wide);
            if (depth + high <= m_height && depth + high < lowest) {
                lowest = depth + high;
                best = i;
            }
        }
        if (best == m_steps.size())
            return false;
        x = m_steps[best].x;
        y = lowest - high;
        Cover(best, {x, lowest, wide});
        return true;
    }

private:
    struct Step {
        int x, depth, width;
    };

    // How deep a piece would lie that begins at this step; beyond the page where it doesn't fit.
    int DepthAt(size_t step, int wide) const {
        if (m_steps[step].x + wide > m_width)
            return m_height;
        int depth = 0;
        for (; wide > 0; wide -= m_steps[step++].width)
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

    int m_width, m_height;
    std::vector<Step> m_steps;
};

struct Sheet {
    SDL_Texture* texture = nullptr;
    int width = 0, height = 0;
    std::optional<Skyline> free;  // none where it holds a single piece
    bool isCanvas = false;
};

struct AtlasState {
    std::vector<Sheet> sheets;
    std::vector<uint8_t> rimmed;
    uint32_t age = 1;
};
}

static AtlasState s_atlas;

static bool IsShared(const Sheet& sheet) { return sheet.free.has_value(); }

static Sheet Make(int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(WindowRenderer(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture)
        LogWarn("no texture: %s", SDL_GetError());
    return {texture, width, height};
}

static void PutWhite(Sheet& sheet) {
    std::vector<uint8_t> white(kWhite * kWhite * 4, 255);
    SDL_Rect corner{0, 0, kWhite, kWhite};
    sheet.free.emplace(sheet.width, sheet.height).Place(kWhite, kWhite, corner.x, corner.y);
    SDL_UpdateTexture(sheet.texture, &corner, white.data(), kWhite * 4);
}

// With room for at least such a piece beside its white spot
static int AddShared(int width, int height) {
    bool first = std::ranges::none_of(s_atlas.sheets, IsShared);
    PutWhite(s_atlas.sheets.emplace_back(first ? Make(kWidth, kHeight)
                                               : Make(std::max(kFurther, kWhite + width), std::max(kFurther, height))));
    return Atlas::Count() - 1;
}

static int SheetFor(int width, int height, int& x, int& y) {
    auto& sheets = s_atlas.sheets;
    for (size_t i = 0; i < sheets.size(); ++i)
        if (sheets[i].free && sheets[i].free->Place(width, height, x, y))
            return int(i);
    int added = AddShared(width, height);
    sheets.back().free->Place(width, height, x, y);
    return added;
}

// The piece with a rim around it.
static const uint8_t* Rimmed(const uint8_t* pixels, int width, int height) {
    int wide = width + kRim * 2;
    s_atlas.rimmed.resize(size_t(wide) * size_t(height + kRim * 2) * 4);
    uint8_t* row = s_atlas.rimmed.data();
    for (int y = -kRim; y < height + kRim; ++y, row += wide * 4) {
        const uint8_t* from = pixels + ptrdiff_t(std::clamp(y, 0, height - 1)) * width * 4;
        std::memcpy(row, from, 4);
        std::memcpy(row + 4, from, size_t(width) * 4);
        std::memcpy(row + (width + 1) * 4, from + (width - 1) * 4, 4);
    }
    return s_atlas.rimmed.data();
}

TexturePlace Atlas::Put(const uint8_t* pixels, int width, int height) {
    if (!WindowRenderer() || width <= 0 || height <= 0)
        return {};
    int wide = width + kRim * 2, high = height + kRim * 2;
    if (wide > kLargestPiece || high > kLargestPiece)
        return PutAlone(pixels, width, height);
    SDL_Rect target{0, 0, wide, high};
    int sheet = SheetFor(wide, high, target.x, target.y);
    SDL_UpdateTexture(Texture(sheet), &target, Rimmed(pixels, width, height), wide * 4);
    float left = float(target.x + kRim), top = float(target.y + kRim);
    return {sheet, left, top, left + float(width), top + float(height)};
}

TexturePlace Atlas::PutAlone(const uint8_t* pixels, int width, int height) {
    if (!WindowRenderer() || width <= 0 || height <= 0)
        return {};
    auto& sheets = s_atlas.sheets;
    // Where one was removed there is room.
    auto own = std::ranges::find_if(sheets, [](const Sheet& sheet) { return !sheet.texture; });
    if (own == sheets.end())
        own = sheets.insert(own, Sheet());
    *own = Make(width, height);
    SDL_UpdateTexture(own->texture, nullptr, pixels, width * 4);
    return {int(own - sheets.begin()), 0, 0, float(width), float(height)};
}

void Atlas::Remove(int texture) {
    Sheet& sheet = s_atlas.sheets[size_t(texture)];
    SDL_DestroyTexture(sheet.texture);
    sheet = {};
}

SDL_Texture* Atlas::Texture(int texture) { return texture < 0 ? nullptr : s_atlas.sheets[size_t(texture)].texture; }

Vec2 Atlas::Size(int texture) {
    const Sheet& sheet = s_atlas.sheets[size_t(texture)];
    return {float(sheet.width), float(sheet.height)};
}

Vec2 Atlas::White(int texture) {
    return texture >= 0 && s_atlas.sheets[size_t(texture)].free ? Vec2(kWhite, kWhite) / 2 : Vec2();
}

int Atlas::WhiteTexture() {
    auto shared = std::ranges::find_if(s_atlas.sheets, IsShared);
    return shared == s_atlas.sheets.end() ? AddShared(0, 0) : int(shared - s_atlas.sheets.begin());
}

int Atlas::Count() { return int(s_atlas.sheets.size()); }

static bool CanDrawInto() {
    SDL_RendererInfo info;
    return SDL_GetRendererInfo(WindowRenderer(), &info) == 0 && info.flags & SDL_RENDERER_TARGETTEXTURE &&
           !(info.flags & SDL_RENDERER_SOFTWARE);
}

int Atlas::Canvas(int old, int width, int height) {
    if (!WindowRenderer() || !CanDrawInto())
        return -1;
    auto& sheets = s_atlas.sheets;
    if (old >= 0 && sheets[size_t(old)].width == width && sheets[size_t(old)].height == height)
        return old;
    Release(old);
    SDL_Texture* texture = SDL_CreateTexture(WindowRenderer(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height);
    if (!texture)
        return -1;
    auto free = std::ranges::find_if(sheets, [](const Sheet& sheet) { return sheet.isCanvas && !sheet.texture; });
    if (free == sheets.end())
        free = sheets.insert(free, Sheet{});
    *free = {texture, width, height, {}, true};
    return int(free - sheets.begin());
}

void Atlas::Release(int canvas) {
    if (canvas < 0)
        return;
    Sheet& sheet = s_atlas.sheets[size_t(canvas)];
    if (sheet.texture)
        SDL_DestroyTexture(sheet.texture);
    sheet = {.isCanvas = true};
}

int Atlas::CanvasCount() { return int(std::ranges::count_if(s_atlas.sheets, &Sheet::isCanvas)); }

void Atlas::Clear() {
    auto& sheets = s_atlas.sheets;
    auto kept = std::ranges::find_if(sheets, IsShared);
    if (kept == sheets.end())
        return Close();
    Sheet sheet = std::exchange(*kept, {});
    Close();
    PutWhite(sheets.emplace_back(std::move(sheet)));
}

void Atlas::Close() {
    for (const Sheet& sheet : s_atlas.sheets)
        if (sheet.texture)
            SDL_DestroyTexture(sheet.texture);
    s_atlas.sheets.clear();
    ++s_atlas.age;
}

uint32_t Atlas::Age() { return s_atlas.age; }
