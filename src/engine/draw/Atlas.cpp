#include "engine/draw/Atlas.h"

#include <SDL.h>

#include <algorithm>
#include <climits>
#include <cstring>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Sdl.h"

// Graphics libraries take this one as it is, and draw each piece anew to turn round another.
constexpr Uint32 kForm = SDL_PIXELFORMAT_ARGB8888;
// Pieces are surrounded by copies of their outermost pixels, so that smoothing never takes in a neighbour.
constexpr int kRim = 1;
constexpr int kWhite = 4;
// Sides of the texture on which most lies, and of those that are made when it is full, while one plays: a small one takes less
// time.
constexpr int kFirst = 2048, kFurther = 768;
// Of a scene that one has left, so many pixels are kept: several times as much gathers while many dialogs are opened.
constexpr int kMostKept = kFirst * kFirst * 5 / 2;
constexpr int kSpares = 2, kMostSpares = 4;  // of the small ones, for the next dialog or scene
// What is larger than this gets a texture of its own: a few such pictures would leave no room for the many small ones, between
// which drawing goes to and fro.
constexpr int kLargestPiece = 512;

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
    bool isOwned = false;         // by somebody who removes it
    bool isOld = false;           // drawn from, until all have moved to a new one
    bool isLast = false;          // shows what the last scene did
};

struct AtlasState {
    std::vector<Sheet> sheets;
    std::vector<Sheet> spares;  // nobody draws from them. Making one takes a moment, and so does ending one
    std::string scene, lastScene;
    uint32_t age = 1, lastAge = 0, oldAge = 0, newest = 1;
    uint32_t life = 1;
};
}

static AtlasState s_atlas;

static bool IsShared(const Sheet& sheet) { return sheet.free && !sheet.isOld && !sheet.isLast; }

// Where one was removed there is room.
static int Keep(Sheet sheet) {
    auto& sheets = s_atlas.sheets;
    auto free = std::ranges::find_if(sheets, [](const Sheet& other) { return !other.texture; });
    if (free == sheets.end())
        free = sheets.insert(free, Sheet());
    *free = std::move(sheet);
    return int(free - sheets.begin());
}

static void Destroy(Sheet& sheet) {
    if (sheet.texture)
        SDL_DestroyTexture(sheet.texture);
    sheet = {};
}

static Sheet Make(int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(WindowRenderer(), kForm, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture)
        LogWarn("no texture: %s", SDL_GetError());
    return {texture, width, height};
}

// What it showed before is still on it.
static Sheet Take(int width, int height) {
    auto& spares = s_atlas.spares;
    auto spare = std::ranges::find_if(spares, [=](const Sheet& other) { return other.width == width && other.height == height; });
    if (spare == spares.end())
        return Make(width, height);
    SDL_Texture* texture = spare->texture;
    spares.erase(spare);
    return {texture, width, height};
}

static void PutWhite(Sheet& sheet) {
    std::vector<uint8_t> white(kWhite * kWhite * 4, 255);
    SDL_Rect corner{0, 0, kWhite, kWhite};
    sheet.free.emplace(sheet.width, sheet.height).Place(kWhite, kWhite, corner.x, corner.y);
    SDL_UpdateTexture(sheet.texture, &corner, white.data(), kWhite * 4);
}

static void GiveUp(Sheet& sheet) {
    if (sheet.texture)
        s_atlas.spares.push_back({sheet.texture, sheet.width, sheet.height});
    sheet = {};
}

static int CountOf(int side, const std::vector<Sheet>& sheets) {
    return int(std::ranges::count_if(sheets, [=](const Sheet& sheet) {
        return sheet.width == side && sheet.height == side && !sheet.isOwned;
    }));
}

static int SparesOf(int side) { return CountOf(side, s_atlas.spares); }

static void GiveUpLast() {
    for (Sheet& sheet : s_atlas.sheets)
        if (sheet.isLast)
            GiveUp(sheet);
    s_atlas.lastScene.clear();
}

// With room for any piece beside its white spot
static int AddShared() {
    const int side = std::ranges::none_of(s_atlas.sheets, IsShared) ? kFirst : kFurther;
    if (side == kFirst && SparesOf(kFirst) == 0)
        GiveUpLast();
    Sheet sheet = Take(side, side);
    PutWhite(sheet);
    return Keep(std::move(sheet));
}

static int SheetFor(int width, int height, int& x, int& y) {
    auto& sheets = s_atlas.sheets;
    for (size_t i = 0; i < sheets.size(); ++i)
        if (IsShared(sheets[i]) && sheets[i].free->Place(width, height, x, y))
            return int(i);
    int added = AddShared();
    sheets[size_t(added)].free->Place(width, height, x, y);
    return added;
}

// To the order in which textures have their colours
static void Turn(const uint8_t* from, uint8_t* to, size_t pixels) {
    for (const uint8_t* end = from + pixels * 4; from < end; from += 4, to += 4) {
        uint32_t pixel = uint32_t(from[3]) << 24 | uint32_t(from[0]) << 16 | uint32_t(from[1]) << 8 | from[2];
        std::memcpy(to, &pixel, 4);
    }
}

AtlasPiece Atlas::Prepare(const uint8_t* pixels, int width, int height) {
    bool isLarge = std::max(width, height) + kRim * 2 > kLargestPiece;
    AtlasPiece piece{width, height, isLarge ? 0 : kRim};
    if (width <= 0 || height <= 0)
        return piece;
    size_t wide = size_t(width + piece.rim * 2) * 4;
    piece.pixels.resize(wide * size_t(height + piece.rim * 2));
    uint8_t* row = piece.pixels.data();
    for (int y = -piece.rim; y < height + piece.rim; ++y, row += wide) {
        const uint8_t* from = pixels + ptrdiff_t(std::clamp(y, 0, height - 1)) * width * 4;
        ::Turn(from, row + piece.rim * 4, size_t(width));
        if (piece.rim > 0) {
            std::memcpy(row, row + 4, 4);
            std::memcpy(row + wide - 4, row + wide - 8, 4);
        }
    }
    return piece;
}

static TexturePlace PutOn(Sheet sheet, const uint8_t* pixels) {
    SDL_UpdateTexture(sheet.texture, nullptr, pixels, sheet.width * 4);
    float right = float(sheet.width), low = float(sheet.height);
    return {Keep(std::move(sheet)), 0, 0, right, low};
}

TexturePlace Atlas::Put(const AtlasPiece& piece) {
    if (!WindowRenderer() || piece.pixels.empty())
        return {};
    if (piece.texture >= 0)
        return {piece.texture, 0, 0, float(piece.width), float(piece.height)};
    if (piece.rim == 0)
        return PutOn(Take(piece.width, piece.height), piece.pixels.data());
    SDL_Rect target{0, 0, piece.width + piece.rim * 2, piece.height + piece.rim * 2};
    int sheet = SheetFor(target.w, target.h, target.x, target.y);
    SDL_UpdateTexture(Texture(sheet), &target, piece.pixels.data(), target.w * 4);
    float left = float(target.x + piece.rim), top = float(target.y + piece.rim);
    return {sheet, left, top, left + float(piece.width), top + float(piece.height)};
}

bool Atlas::PutSome(AtlasPiece& piece) {
    constexpr int kAtOnce = 1 << 18;  // pixels
    if (!WindowRenderer() || piece.rim > 0 || piece.width * piece.height <= kAtOnce)
        return true;
    if (piece.texture < 0) {
        piece.texture = Keep(Take(piece.width, piece.height));
        return false;
    }
    const int rows = std::min(piece.height - piece.filled, kAtOnce / piece.width + 1);
    Fill(piece.texture, &piece.pixels[size_t(piece.filled) * size_t(piece.width) * 4], piece.filled, rows);
    piece.filled += rows;
    return piece.filled == piece.height;
}

TexturePlace Atlas::PlaceAlone(int width, int height) {
    if (!WindowRenderer() || width <= 0 || height <= 0)
        return {};
    Sheet sheet = Make(width, height);
    sheet.isOwned = true;
    return {Keep(std::move(sheet)), 0, 0, float(width), float(height)};
}

void Atlas::Fill(int texture, const uint8_t* rows, int first, int count) {
    const int width = s_atlas.sheets[size_t(texture)].width;
    const SDL_Rect part{0, first, width, count};
    SDL_UpdateTexture(Texture(texture), &part, rows, width * 4);
}

void Atlas::Turn(std::vector<uint8_t>& pixels) { ::Turn(pixels.data(), pixels.data(), pixels.size() / 4); }

void Atlas::Remove(int texture) { Destroy(s_atlas.sheets[size_t(texture)]); }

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
    return shared == s_atlas.sheets.end() ? AddShared() : int(shared - s_atlas.sheets.begin());
}

int Atlas::Count() { return int(std::ranges::count_if(s_atlas.sheets, &Sheet::texture)); }

static bool CanDrawInto() {
    SDL_RendererInfo info;
    return SDL_GetRendererInfo(WindowRenderer(), &info) == 0 && info.flags & SDL_RENDERER_TARGETTEXTURE &&
           !(info.flags & SDL_RENDERER_SOFTWARE);
}

int Atlas::Canvas(int old, int width, int height) {
    if (!WindowRenderer() || !CanDrawInto())
        return -1;
    if (old >= 0 && Size(old) == Vec2(float(width), float(height)))
        return old;
    Release(old);
    SDL_Texture* texture = SDL_CreateTexture(WindowRenderer(), kForm, SDL_TEXTUREACCESS_TARGET, width, height);
    return texture ? Keep({.texture = texture, .width = width, .height = height, .isOwned = true}) : -1;
}

void Atlas::Release(int canvas) {
    if (canvas >= 0)
        Remove(canvas);
}

void Atlas::TurnTo(const std::string& scene) {
    EndRenewal();
    const bool comesBack = scene == s_atlas.lastScene;
    if (!comesBack)
        GiveUpLast();
    int kept = 0;
    for (Sheet& sheet : s_atlas.sheets) {
        sheet.isLast = sheet.texture && !sheet.isOwned && !sheet.isLast;
        kept += sheet.isLast ? sheet.width * sheet.height : 0;
    }
    s_atlas.lastScene = std::exchange(s_atlas.scene, scene);
    std::swap(s_atlas.age, s_atlas.lastAge);
    if (!comesBack)
        s_atlas.age = ++s_atlas.newest;
    if (kept > kMostKept)
        GiveUpLast();
    // Nobody plays now. Besides this scene's large texture there is always another one, for a renewal: the last scene's or
    // a spare.
    if (WindowRenderer() && CountOf(kFirst, s_atlas.sheets) + SparesOf(kFirst) < 2)
        s_atlas.spares.push_back(Make(kFirst, kFirst));
    while (Tidy()) {
    }
}

bool Atlas::Tidy() {
    auto& spares = s_atlas.spares;
    auto surplus = std::ranges::find_if(spares, [](const Sheet& spare) {
        const bool isFirst = spare.width == kFirst, isKept = spare.width == spare.height && (isFirst || spare.width == kFurther);
        return !isKept || SparesOf(spare.width) > (isFirst ? 1 : kMostSpares);
    });
    if (surplus != spares.end()) {
        Destroy(*surplus);
        spares.erase(surplus);
        return true;
    }
    if (!WindowRenderer() || SparesOf(kFurther) >= kSpares)
        return false;
    spares.push_back(Make(kFurther, kFurther));
    return true;
}

void Atlas::Renew() {
    for (Sheet& sheet : s_atlas.sheets)
        sheet.isOld = sheet.texture && !sheet.isOwned && !sheet.isLast;
    s_atlas.oldAge = std::exchange(s_atlas.age, ++s_atlas.newest);
}

bool Atlas::Renewing() { return std::ranges::any_of(s_atlas.sheets, &Sheet::isOld); }

bool Atlas::IsOld(uint32_t age) { return age == s_atlas.oldAge && Renewing(); }

void Atlas::EndRenewal() {
    for (Sheet& sheet : s_atlas.sheets)
        if (sheet.isOld)
            GiveUp(sheet);
}

void Atlas::Close() {
    std::ranges::for_each(s_atlas.sheets, Destroy);
    std::ranges::for_each(s_atlas.spares, Destroy);
    s_atlas.sheets.clear();
    s_atlas.spares.clear();
    s_atlas.lastScene.clear();
    s_atlas.age = ++s_atlas.newest;
    ++s_atlas.life;
}

uint32_t Atlas::Age() { return s_atlas.age; }

uint32_t Atlas::Life() { return s_atlas.life; }

int Atlas::SharedCount() { return int(std::ranges::count_if(s_atlas.sheets, IsShared)); }
