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

const TexturePlace& Picture::Place(float pixelsPerUnit) const {
    if (m_age != Atlas::Age()) {
        std::fill_n(m_places, kSizes, TexturePlace{});
        m_age = Atlas::Age();
    }
    // Smoothing looks at four pixels, so up to twice as many as the screen's lose nothing.
    constexpr float kEnough = 2.2f;
    int halvings = 0;
    float pixels = float(m_width) / drawn.x;
    for (; pixels > pixelsPerUnit * kEnough && halvings < kSizes - 1; pixels /= 2)
        ++halvings;
    TexturePlace& place = m_places[halvings];
    if (place.texture < 0)
        place = Pictures::Put(*this, halvings);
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

// Each pixel becomes the mean of four, the clear ones counting little: their colour can't be seen.
static Pixels Halve(const Pixels& large) {
    Pixels small{{}, (large.width + 1) / 2, (large.height + 1) / 2};
    small.rgba.resize(size_t(small.width) * size_t(small.height) * 4);
    uint8_t* to = small.rgba.data();
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x, to += 4) {
            int right = std::min(x * 2 + 1, large.width - 1), below = std::min(y * 2 + 1, large.height - 1);
            int sum[3] = {}, weights = 0, alpha = 0;
            for (auto [px, py] : {std::pair(x * 2, y * 2), {right, y * 2}, {x * 2, below}, {right, below}}) {
                const uint8_t* from = &large.rgba[(size_t(py) * size_t(large.width) + size_t(px)) * 4];
                int weight = from[3] * 16 + 1;
                for (int i = 0; i < 3; ++i)
                    sum[i] += from[i] * weight;
                weights += weight;
                alpha += from[3];
            }
            for (int i = 0; i < 3; ++i)
                to[i] = uint8_t((sum[i] + weights / 2) / weights);
            to[3] = uint8_t((alpha + 2) / 4);
        }
    return small;
}

TexturePlace Pictures::Put(const Picture& picture, int halvings) {
    const uint8_t* from = picture.m_pixels;
    constexpr size_t kMost = 4 << 20;
    if (State().read > kMost)
        DropPixels();
    if (!picture.m_own)
        State().read += size_t(picture.m_width) * size_t(picture.m_height) * 4;
    if (halvings == 0 && picture.m_shade == Shade::None)
        return Atlas::Put(from, picture.m_width, picture.m_height);
    Pixels pixels{{from, from + picture.m_width * picture.m_height * 4}, picture.m_width, picture.m_height};
    if (picture.m_shade != Shade::None)
        TakeColours(pixels, picture.m_shade);
    for (int i = 0; i < halvings; ++i)
        pixels = Halve(pixels);
    TexturePlace place = Atlas::Put(pixels.rgba.data(), pixels.width, pixels.height);
    // Odd sizes were rounded up: the last pixel is covered in part.
    float part = 1.f / float(1 << halvings);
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
