/*
 * Finds pictures by name in packs or among added files and brings their pixels to textures in the
 * size a drawing needs. Find and Add fill a cache kept by shade; a Picture holds a PictureSource,
 * and Place settles where its pixels lie. With patience above zero, Place hands the reading to a
 * PieceMaker, answers with what can stand in and notes the lack in Pictures::missing; PutRead
 * later lays the results on the textures. Otherwise it reads on the spot. Orders hold bare
 * pointers to pictures and packs, so Add and Close drop them before destroying either.
 */
#include "engine/draw/Pictures.h"

#include <SDL_image.h>

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <utility>

#include "engine/draw/Drawing.h"
#include "engine/draw/PicturePack.h"
#include "engine/draw/PieceMaker.h"
#include "engine/draw/Window.h"

namespace {
// Lets the maps be searched by string_view, without building a string for the lookup.
struct NameHash {
    using is_transparent = void;
    size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
};

// Members are destroyed from last to first: the reader joins its workers while the packs they read
// from still stand, so packs must stay declared above it.
struct PictureState {
    std::vector<std::unique_ptr<PicturePack>> packs;
    std::optional<PieceMaker> reader{std::in_place};
    // By shade; none for names that were asked for in vain.
    std::unordered_map<std::string, std::unique_ptr<Picture>, NameHash, std::equal_to<>> found[3];
};
}

static PictureState& State() {
    static PictureState state;
    return state;
}

// The overhang takes no room in the box, so it is taken off the borders' width. With size 100 x
// 100, drawn 110 wide, borders of 35 left and right and a box of 30 x 80, this is min(1, 0.8, 30 /
// 60) = 0.5.
float Picture::BorderScale(Vec2 box) const {
    float overhang = drawn.x - size.x;
    return std::min({1.f, box.y / size.y, box.x / (left + right - overhang)});
}

// Sizes shrink as the index grows, so the first with a texture is the largest. When none has one,
// the answer has a negative texture, which callers must check.
const TexturePlace& Picture::Largest(const Sizes& sizes) {
    auto found = std::ranges::find_if(sizes, [](const InSize& size) { return size.place.texture >= 0; });
    return found == sizes.end() ? sizes[0].place : found->place;
}

const TexturePlace& Picture::Place(float pixelsPerUnit) const {
    if (m_sizes.Age() != Atlas::Age())
        m_old = Atlas::IsOld(m_sizes.Age()) ? Largest(m_sizes.Before()) : TexturePlace();
    // Somewhat more pixels than the screen's: smoothing looks at four.
    constexpr float kEnough = 1.1f;
    // Takes the smallest size that still has enough pixels. A source 400 wide, drawn 200 units
    // wide at 1 pixel a unit, needs 220: size 1 keeps 300 and will do, size 2 keeps 200 and won't,
    // so size 1 is taken.
    int size = 0;
    while (size + 1 < PictureSource::kSizes &&
           float(m_source.width) * PictureSource::PartOf(size + 1) >= drawn.x * pixelsPerUnit * kEnough)
        ++size;
    const TexturePlace& place = m_sizes.Now()[size_t(size)].place;
    if (place.texture < 0 && Drawing::patience > 0)
        return Await(size);
    if (place.texture < 0)
        Put(size, m_source.Read(size));
    return place;
}

void Picture::Put(int size, const AtlasPiece& piece) const {
    TexturePlace& place = m_sizes.Now()[size_t(size)].place;
    place = Atlas::Put(piece);
    // A width of 101 in half size ends at u0 + 50.5, so the drawn piece keeps its true
    // proportions.
    m_clearCorner = piece.corner;
    // Odd sizes were rounded up: the last pixel is covered in part.
    place.u1 = place.u0 + float(m_source.width) * PictureSource::PartOf(size);
    place.v1 = place.v0 + float(m_source.height) * PictureSource::PartOf(size);
}

// What takes its place until it has come
const TexturePlace& Picture::Await(int size) const {
    uint32_t& asked = m_sizes.Now()[size_t(size)].asked;
    // A number still under way isn't asked for twice. 0 counts as come, and so does an order that
    // was given up, so both lead to a new one. The worker gets its own copy of the source, which
    // also keeps added pixels alive while it reads.
    if (Pictures::HasCome(asked))
        asked = State().reader->Ask([source = m_source, size] { return source.Read(size); },
                                    [this, size, age = Atlas::Age()](AtlasPiece& piece) {
                                        // A piece asked for at another age is dropped: true ends
                                        // the order without putting it. False from PutSome keeps
                                        // the order first in line for another call.
                                        const bool wanted = age == Atlas::Age();
                                        if (wanted && !Atlas::PutSome(piece))
                                            return false;
                                        if (wanted)
                                            Put(size, piece);
                                        return true;
                                    });
    auto& missing = Pictures::missing;
    // The lack is noted even when another size stands in, so that one can wait for the right one
    // by its number.
    missing.number = std::max(missing.number, asked);
    const TexturePlace& other = Largest(m_sizes.Now());
    if (other.texture >= 0)
        return other;
    bool hasOld = m_old.texture >= 0 && Atlas::Renewing();
    missing.isOld |= hasOld;
    missing.leavesGap |= !hasOld;
    return hasOld ? m_old : other;
}

Pictures::Missing Pictures::missing;

// Given up counts as come, too: it tells that nothing is under way, not that a texture is there.
bool Pictures::HasCome(uint32_t number) { return number <= State().reader->Settled(); }

void Pictures::PutRead(float seconds) { State().reader->PutReady(seconds); }

void Pictures::AwaitNext(float seconds) { State().reader->Await(seconds); }

bool Pictures::Open(const std::string& folder) {
    auto pack = std::make_unique<PicturePack>();
    if (!pack->Open(folder))
        return false;
    State().packs.push_back(std::move(pack));
    return true;
}

void Pictures::TurnTo(const std::string& scene) {
    State().reader->GiveUp();
    Atlas::TurnTo(scene);
}

void Pictures::Reset() {
    State().reader->GiveUp();
    Atlas::Close();
}

void Pictures::Close() {
    Reset();
    // Destroying the old reader joins its workers, so this must come before the packs go. The new
    // one counts from 0 again, so pictures that remember old numbers must go as well. Pointers
    // handed out by Find and Add end here.
    State().reader.emplace();
    for (auto& pictures : State().found)
        pictures.clear();
    State().packs.clear();
}

// Looks in the packs alone, not among added pictures. A name that two packs share comes twice.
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

const Picture* Pictures::Find(std::string_view name) { return Find(name, Shade::None); }

// Only a tiny one is looked at.
static std::optional<Color> PlainColor(const PicturePack& pack, const PackedPicture& packed) {
    constexpr int kTiny = 16;
    if (packed.w * packed.h > kTiny)
        return {};
    const std::vector<uint8_t> pixels = pack.Pixels(packed);
    // Compares each byte with the same channel of the pixel before, so that all must equal the
    // first pixel.
    for (size_t i = 4; i < pixels.size(); ++i)
        if (pixels[i] != pixels[i - 4])
            return {};
    return Color(pixels[0], pixels[1], pixels[2], pixels[3]);
}

const Picture* Pictures::Find(std::string_view name, Shade shade) {
    auto& found = State().found[int(shade)];
    if (auto at = found.find(name); at != found.end())
        return at->second.get();
    // The empty entry is made first, so that a name sought in vain is remembered and not looked up
    // again. A pack must therefore be open before its names are asked for.
    std::unique_ptr<Picture>& picture = found[std::string(name)];
    if (shade != Shade::None) {
        if (const Picture* plain = Find(name, Shade::None)) {
            // A shade shares the source and measures of the plain picture but needs places of its
            // own, or it would be drawn with the other's pixels.
            picture = std::make_unique<Picture>(*plain);
            picture->m_source.shade = shade;
            picture->m_sizes = {};
        }
        return picture.get();
    }
    const PicturePack* pack = nullptr;
    const PackedPicture* packed = nullptr;
    // The pack opened first wins when several have the name.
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
    picture->plain = PlainColor(*pack, *packed);
    picture->m_source = {.pack = pack, .packed = packed, .width = packed->w, .height = packed->h};
    return picture.get();
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// Photographs are larger than any screen.
static Surface Shrunk(Surface pixels, int most) {
    int longer = std::max(pixels->w, pixels->h);
    if (longer <= most)
        return pixels;
    // With most = 1600, 3200 x 2400 becomes 1600 x 1200. A very narrow picture keeps at least one
    // pixel: 8000 x 3 would otherwise end with a height of 0.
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
    auto* first = static_cast<const uint8_t*>(pixels->pixels);
    // Copies the surface in one go, which counts on rows without gaps between them: a pitch of w *
    // 4.
    picture->m_source = {.own = std::make_shared<std::vector<uint8_t>>(first, first + pixels->w * pixels->h * 4),
                         .width = pixels->w,
                         .height = pixels->h};
    // Must come before the replaced pictures are destroyed, as orders point to them. Others that
    // lose their order ask again at their next Place.
    State().reader->GiveUp();  // an older one of this name may be among what is read
    // Shades are copies of the plain picture, or empty if there was none; without them Find makes
    // new ones from the new pixels.
    for (Shade shade : {Shade::Grey, Shade::White})
        State().found[int(shade)].erase(name);
    auto& place = State().found[int(Shade::None)][name];
    place = std::move(picture);
    return place.get();
}
