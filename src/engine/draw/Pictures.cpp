#include "engine/draw/Pictures.h"

#include <SDL_image.h>

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/draw/PicturePack.h"
#include "engine/draw/Window.h"

namespace {
struct NameHash {
    using is_transparent = void;
    size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
};

struct PictureState {
    std::vector<std::unique_ptr<PicturePack>> packs;
    size_t read = 0;  // bytes of the packs that were looked at
    // By shade; none for names that were asked for in vain.
    std::unordered_map<std::string, std::unique_ptr<Picture>, NameHash, std::equal_to<>> found[3];
};
}

static PictureState& State() {
    static PictureState state;
    return state;
}

float Picture::BorderScale(Vec2 box) const {
    float overhang = drawn.x - size.x;
    return std::min({1.f, box.y / size.y, box.x / (left + right - overhang)});
}

// Of its width that a picture keeps in this size
static float PartOf(int size) { return (size % 2 ? 0.75f : 1) / float(1 << size / 2); }

const TexturePlace& Picture::Place(float pixelsPerUnit) const {
    if (m_age != Atlas::Age()) {
        std::fill_n(m_places, kSizes, TexturePlace{});
        m_age = Atlas::Age();
    }
    // Somewhat more pixels than the screen's: smoothing looks at four.
    constexpr float kEnough = 1.1f;
    int size = 0;
    while (size + 1 < kSizes && float(m_width) * PartOf(size + 1) >= drawn.x * pixelsPerUnit * kEnough)
        ++size;
    TexturePlace& place = m_places[size];
    if (place.texture < 0)
        place = Pictures::Put(*this, size);
    return place;
}

bool Pictures::Open(const std::string& folder) {
    auto pack = std::make_unique<PicturePack>();
    if (!pack->Open(folder))
        return false;
    State().packs.push_back(std::move(pack));
    return true;
}

void Pictures::Forget() { Atlas::Clear(); }

void Pictures::Reset() { Atlas::Close(); }

void Pictures::Close() {
    Reset();
    for (auto& pictures : State().found)
        pictures.clear();
    State().packs.clear();
}

void Pictures::DropPixels() {
    if (std::exchange(State().read, 0) > 0)
        for (auto& pack : State().packs)
            pack->Drop();
}

std::vector<std::string> Pictures::NamesWith(const std::vector<std::string>& beginnings) {
    std::vector<std::string> names;
    for (auto& pack : State().packs)
        for (const PackedPicture& packed : pack->Pictures()) {
            std::string_view name = pack->Name(packed);
            if (std::ranges::any_of(beginnings, [&](const auto& beginning) { return name.starts_with(beginning); }))
                names.emplace_back(name);
        }
    return names;
}

void Pictures::Load(std::string_view name) {
    for (auto& pack : State().packs)
        if (const PackedPicture* packed = pack->Find(name))
            pack->ReadAhead(*packed);
}

int Pictures::TextureCount() { return Atlas::Count(); }

namespace {
struct Pixels {
    std::vector<uint8_t> rgba;
    int width = 0, height = 0;
};
}

static void TakeColours(Pixels& pixels, Shade shade) {
    for (uint8_t *pixel = pixels.rgba.data(), *end = pixel + pixels.rgba.size(); pixel < end; pixel += 4)
        pixel[0] = pixel[1] = pixel[2] =
            shade == Shade::White ? 255 : uint8_t((pixel[0] * 77 + pixel[1] * 151 + pixel[2] * 28) >> 8);
}

namespace {
// The two neighbours that make one pixel, and how much they count
struct Pair {
    int first, second, weight, weightOfSecond;
};
}

// Two become one, or four become three.
static std::vector<Pair> Pairs(int length, bool half) {
    std::vector<Pair> pairs(size_t(half ? (length + 1) / 2 : (length * 3 + 3) / 4));
    for (int i = 0; i < int(pairs.size()); ++i) {
        int first = half ? i * 2 : i / 3 * 4 + i % 3, second = half ? 1 : 1 + i % 3;
        pairs[size_t(i)] = {first, std::min(first + 1, length - 1), half ? 1 : 3 - i % 3, second};
    }
    return pairs;
}

// Clear pixels count little: their colour can't be seen.
static Pixels Shrink(const Pixels& large, bool half) {
    const std::vector<Pair> across = Pairs(large.width, half), down = Pairs(large.height, half);
    Pixels small{{}, int(across.size()), int(down.size())};
    small.rgba.resize(across.size() * down.size() * 4);
    const int all = half ? 4 : 16;
    uint8_t* to = small.rgba.data();
    for (const Pair& row : down) {
        const uint8_t* upper = &large.rgba[size_t(row.first) * size_t(large.width) * 4];
        const uint8_t* lower = &large.rgba[size_t(row.second) * size_t(large.width) * 4];
        for (const Pair& column : across) {
            int sum[3] = {}, weights = 0, alpha = 0;
            auto add = [&](const uint8_t* from, int part) {
                int weight = (from[3] * 16 + 1) * part;
                for (int i = 0; i < 3; ++i)
                    sum[i] += from[i] * weight;
                weights += weight;
                alpha += from[3] * part;
            };
            add(upper + column.first * 4, row.weight * column.weight);
            add(upper + column.second * 4, row.weight * column.weightOfSecond);
            add(lower + column.first * 4, row.weightOfSecond * column.weight);
            add(lower + column.second * 4, row.weightOfSecond * column.weightOfSecond);
            for (int i = 0; i < 3; ++i)
                to[i] = uint8_t((sum[i] + weights / 2) / weights);
            to[3] = uint8_t((alpha + all / 2) / all);
            to += 4;
        }
    }
    return small;
}

TexturePlace Pictures::Put(const Picture& picture, int size) {
    const uint8_t* from = picture.m_pixels;
    constexpr size_t kMost = 4 << 20;
    if (State().read > kMost)
        DropPixels();
    if (!picture.m_own)
        State().read += size_t(picture.m_width) * size_t(picture.m_height) * 4;
    if (size == 0 && picture.m_shade == Shade::None)
        return Atlas::Put(from, picture.m_width, picture.m_height);
    Pixels pixels{{from, from + picture.m_width * picture.m_height * 4}, picture.m_width, picture.m_height};
    if (picture.m_shade != Shade::None)
        TakeColours(pixels, picture.m_shade);
    for (int i = 0; i < size / 2; ++i)
        pixels = Shrink(pixels, true);
    if (size % 2)
        pixels = Shrink(pixels, false);
    TexturePlace place = Atlas::Put(pixels.rgba.data(), pixels.width, pixels.height);
    // Odd sizes were rounded up: the last pixel is covered in part.
    float part = PartOf(size);
    place.u1 = place.u0 + (place.u1 - place.u0) * float(picture.m_width) * part / float(pixels.width);
    place.v1 = place.v0 + (place.v1 - place.v0) * float(picture.m_height) * part / float(pixels.height);
    return place;
}

const Picture* Pictures::Find(std::string_view name) { return Find(name, Shade::None); }

const Picture* Pictures::Find(std::string_view name, Shade shade) {
    auto& found = State().found[int(shade)];
    if (auto at = found.find(name); at != found.end())
        return at->second.get();
    std::unique_ptr<Picture>& picture = found[std::string(name)];
    if (shade != Shade::None) {
        if (const Picture* plain = Find(name, Shade::None)) {
            picture = std::make_unique<Picture>(*plain);
            picture->m_shade = shade;
            picture->m_age = 0;
        }
        return picture.get();
    }
    const PicturePack* pack = nullptr;
    const PackedPicture* packed = nullptr;
    for (size_t i = 0; !packed && i < State().packs.size(); ++i) {
        pack = State().packs[i].get();
        packed = pack->Find(name);
    }
    if (!packed)
        return nullptr;
    picture = std::make_unique<Picture>();
    picture->size = {packed->width, packed->height};
    picture->trimLeft = packed->trimX;
    picture->trimTop = packed->trimY;
    picture->drawn = Vec2(packed->w, packed->h) / packed->scale;
    picture->left = packed->left;
    picture->top = packed->top;
    picture->right = packed->right;
    picture->bottom = packed->bottom;
    picture->m_pixels = pack->Pixels(*packed);
    picture->m_width = packed->w;
    picture->m_height = packed->h;
    return picture.get();
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// Photographs are larger than any screen.
static Surface Shrunk(Surface pixels, int most) {
    int longer = std::max(pixels->w, pixels->h);
    if (longer <= most)
        return pixels;
    auto shrink = [=](int length) { return std::max(1, int(int64_t(length) * most / longer)); };
    Surface small(SDL_CreateRGBSurfaceWithFormat(0, shrink(pixels->w), shrink(pixels->h), 32, SDL_PIXELFORMAT_RGBA32),
                  SDL_FreeSurface);
    if (small && SDL_SoftStretchLinear(pixels.get(), nullptr, small.get(), nullptr) != 0)
        small = nullptr;
    return small;
}

const Picture* Pictures::Add(const std::string& name, std::string_view file) {
    constexpr int kLargest = 8192, kKept = 1600;
    Surface read(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
    if (!read || read->w > kLargest || read->h > kLargest)
        return nullptr;
    Surface pixels(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (pixels)
        pixels = Shrunk(std::move(pixels), kKept);
    if (!pixels)
        return nullptr;
    auto picture = std::make_unique<Picture>();
    picture->size = picture->drawn = {float(pixels->w), float(pixels->h)};
    picture->m_width = pixels->w;
    picture->m_height = pixels->h;
    auto* first = static_cast<const uint8_t*>(pixels->pixels);
    picture->m_own = std::make_shared<std::vector<uint8_t>>(first, first + pixels->w * pixels->h * 4);
    picture->m_pixels = picture->m_own->data();
    for (Shade shade : {Shade::Grey, Shade::White})
        State().found[int(shade)].erase(name);
    auto& place = State().found[int(Shade::None)][name];
    place = std::move(picture);
    return place.get();
}
