#include "engine/draw/Pictures.h"

#include <SDL_image.h>

#include <cstring>
#include <memory>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/draw/PicturePack.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/Textures.h"

static std::vector<SDL_Texture*> s_textures;

int Textures::Make(int width, int height) {
    SDL_Texture* texture = SDL_CreateTexture(WindowRenderer(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture)
        LogWarn("no texture: %s", SDL_GetError());
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    s_textures.push_back(texture);
    return int(s_textures.size()) - 1;
}

SDL_Texture* Textures::Get(int texture) { return texture < 0 ? nullptr : s_textures[size_t(texture)]; }

int Textures::Count() { return int(s_textures.size()); }

void Textures::Clear() {
    for (SDL_Texture* texture : s_textures)
        SDL_DestroyTexture(texture);
    s_textures.clear();
}

bool GrowingPage::Put(const uint8_t* pixels, int width, int height, int pitch, int& texture, Rect& place) {
    constexpr int kGap = 1;
    if (width + kGap > size || height + kGap > size)
        return false;
    if (m_x + width + kGap > size) {
        m_x = 0;
        m_y += m_row;
        m_row = 0;
    }
    if (m_texture < 0 || m_y + height + kGap > size) {
        m_texture = Textures::Make(size, size);
        m_x = m_y = m_row = 0;
        std::vector<uint8_t> clear(size_t(size) * size * 4);
        SDL_UpdateTexture(Textures::Get(m_texture), nullptr, clear.data(), size * 4);
    }
    SDL_Rect target{m_x, m_y, width, height};
    SDL_UpdateTexture(Textures::Get(m_texture), &target, pixels, pitch);
    texture = m_texture;
    place = {float(m_x), float(m_y), float(width), float(height)};
    m_x += width + kGap;
    m_row = std::max(m_row, height + kGap);
    return true;
}

void GrowingPage::Clear() { *this = {}; }

struct PictureState {
    PicturePack pack;
    std::vector<int> pageTextures;  // -1 until first drawn
    std::unordered_map<std::string, std::unique_ptr<Picture>> found[3];  // by shade
    GrowingPage shades;
};

static PictureState& State() {
    static PictureState state;
    return state;
}

float Picture::BorderScale(Vec2 box) const {
    float overhang = drawn.x - size.x;
    return std::min({1.f, box.y / size.y, box.x / (left + right - overhang)});
}

bool Pictures::Open(const std::string& folder) {
    bool open = State().pack.Open(folder);
    State().pageTextures.assign(size_t(State().pack.PageCount()), -1);
    return open;
}

void Pictures::Reset() {
    for (auto& pictures : State().found)
        pictures.clear();
    State().pageTextures.assign(State().pageTextures.size(), -1);
    State().shades.Clear();
    Textures::Clear();
}

void Pictures::Close() {
    Reset();
    State().pack.Close();
    State().pageTextures.clear();
}

std::vector<std::string> Pictures::NamesWith(const std::vector<std::string>& beginnings) {
    std::vector<std::string> names;
    for (const PackedPicture& packed : State().pack.Pictures()) {
        std::string_view name = State().pack.Name(packed);
        if (std::any_of(beginnings.begin(), beginnings.end(), [&](const auto& beginning) { return name.starts_with(beginning); }))
            names.emplace_back(name);
    }
    return names;
}

long Pictures::MissingBytes(std::string_view name) {
    const PackedPicture* packed = State().pack.Find(name);
    return packed && State().pageTextures[packed->page] < 0 ? long(packed->w) * packed->h * 4 : 0;
}

int Pictures::TextureCount() { return Textures::Count(); }

static int PageTexture(uint32_t page) {
    int& texture = State().pageTextures[page];
    if (texture < 0) {
        texture = Textures::Make(PicturePack::pageSize, PicturePack::pageSize);
        SDL_UpdateTexture(Textures::Get(texture), nullptr, State().pack.PagePixels(int(page)), PicturePack::pageSize * 4);
        State().pack.DropPage(int(page));
    }
    return texture;
}

static std::unique_ptr<Picture> Describe(const PackedPicture& packed) {
    auto picture = std::make_unique<Picture>();
    picture->size = {packed.width, packed.height};
    picture->trimLeft = packed.trimX;
    picture->trimTop = packed.trimY;
    picture->drawn = Vec2(packed.w, packed.h) / packed.scale;
    picture->left = packed.left;
    picture->top = packed.top;
    picture->right = packed.right;
    picture->bottom = packed.bottom;
    return picture;
}

static void Place(Picture& picture, int texture, Rect place, float pageSize) {
    picture.texture = texture;
    picture.u0 = place.x / pageSize;
    picture.v0 = place.y / pageSize;
    picture.u1 = (place.x + place.w) / pageSize;
    picture.v1 = (place.y + place.h) / pageSize;
}

// A copy of the picture's pixels with the colours taken out.
static bool PlaceShade(Picture& picture, const PackedPicture& packed, Shade shade) {
    const uint8_t* page = State().pack.PagePixels(int(packed.page));
    std::vector<uint8_t> pixels(size_t(packed.w) * packed.h * 4);
    for (int y = 0; y < packed.h; ++y) {
        const uint8_t* from = page + (size_t(packed.y + y) * PicturePack::pageSize + packed.x) * 4;
        uint8_t* to = &pixels[size_t(y) * packed.w * 4];
        for (int x = 0; x < packed.w; ++x, from += 4, to += 4) {
            uint8_t grey = shade == Shade::White ? 255 : uint8_t((from[0] * 77 + from[1] * 151 + from[2] * 28) >> 8);
            to[0] = to[1] = to[2] = grey;
            to[3] = from[3];
        }
    }
    State().pack.DropPage(int(packed.page));
    int texture;
    Rect place;
    if (!State().shades.Put(pixels.data(), packed.w, packed.h, packed.w * 4, texture, place))
        return false;
    Place(picture, texture, place, GrowingPage::size);
    return true;
}

const Picture* Pictures::Find(std::string_view name) { return Find(name, Shade::None); }

const Picture* Pictures::Find(std::string_view name, Shade shade) {
    auto& found = State().found[int(shade)];
    auto [at, added] = found.try_emplace(std::string(name));
    if (!added)
        return at->second.get();
    const PackedPicture* packed = State().pack.Find(name);
    if (!packed) {
        // A downloaded picture has no shades; its colours stay.
        const Picture* plain = shade == Shade::None ? nullptr : Find(name, Shade::None);
        if (plain)
            at->second = std::make_unique<Picture>(*plain);
        return at->second.get();
    }
    auto picture = Describe(*packed);
    if (WindowRenderer() && (shade == Shade::None || !PlaceShade(*picture, *packed, shade)))
        Place(*picture, PageTexture(packed->page),
              {float(packed->x), float(packed->y), float(packed->w), float(packed->h)}, PicturePack::pageSize);
    at->second = std::move(picture);
    return at->second.get();
}

const Picture* Pictures::Add(const std::string& name, std::string_view file) {
    constexpr int kLargest = 2048;
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> read(
        IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
    if (!read || read->w > kLargest || read->h > kLargest)
        return nullptr;
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> pixels(
        SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!pixels)
        return nullptr;
    auto picture = std::make_unique<Picture>();
    picture->size = picture->drawn = {float(pixels->w), float(pixels->h)};
    picture->texture = Textures::Make(pixels->w, pixels->h);
    picture->u1 = picture->v1 = 1;
    SDL_UpdateTexture(Textures::Get(picture->texture), nullptr, pixels->pixels, pixels->pitch);
    auto& place = State().found[int(Shade::None)][name];
    place = std::move(picture);
    return place.get();
}
