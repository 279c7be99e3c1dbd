/*
 * Turns a thing of a scene into pixels, scaled, turned and mirrored for the spot where it stands.
 * Place asks Find for the art, which is kept by kind, name, look and whole size: a person is laid
 * together from pieces, furniture is drawn from an SVG file, anything else comes from the picture
 * maker. Each way ends in an Art, whose foot, middle and scale let Place treat them alike. The
 * store of art changes after construction and is guarded by a lock. Mark hashes the sources
 * instead of asking for the art.
 */
#include "Props.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numbers>
#include <set>
#include <stdexcept>

#include "Brush.h"
#include "Csv.h"
#include "engine/draw/PicturePack.h"

// A person is put together in a square of 640 units, from pieces 512 units wide: two legs, a body and an arm.
static constexpr int personSize = 640, pieceSize = 512;
// Furniture is drawn 200 units wide, its foot at 0, 0.
static constexpr float furnitureSize = 200;

// The maker is kept by reference, so it must outlive this object.
Props::Props(const PictureMaker& maker, const std::string& folder) : m_maker(maker), m_folder(folder) {
    for (const CsvRow& row : ReadCsv(folder + "/people.csv"))
        for (const char* part : {"body", "arm", "legs"}) m_people[row["name"]][part] = row[part];
}

static Recipe RecipeOf(const std::string& text, int size) {
    Recipe recipe;
    recipe.text = text;
    recipe.size = size;
    recipe.layers = ReadLayers(text);
    return recipe;
}

static Recipe PictureRecipe(const Thing& thing) {
    // Only an svg: picture that stands larger than 256 is asked for at 512; a size of exactly 256
    // still gets 256.
    const bool isDrawn = thing.name.starts_with("svg:") && thing.size > 256;
    return RecipeOf(thing.look.empty() ? thing.name : thing.name + "(" + thing.look + ")", isDrawn ? 512 : 256);
}

// Trimming has left one empty row and column on each side.
Props::Art Props::Standing(Picture picture) {
    // Both are read before the raster is moved out, since the foot and the middle are worked out
    // after that.
    const float w = float(picture.raster.w), h = float(picture.raster.h);
    // The scale goes by the full width, so empty borders don't change it: 100 pixels left of 256
    // stand 50 wide at size 128.
    return {.pixels = std::move(picture.raster), .whole = picture.width, .foot = {w / 2, h - 1}, .middle = {w / 2, h / 2}};
}

Props::Art Props::Person(const Thing& thing) const {
    const auto person = m_people.find(thing.name);
    if (person == m_people.end()) throw std::runtime_error("nobody is called " + thing.name);
    Picture whole{.raster = Raster(personSize, personSize), .width = personSize, .height = personSize};
    // The pivot of a piece, in parts of it, lies so far beside the middle and above the feet.
    auto lay = [&](const std::string& part, float x, float up, Vec2 pivot) {
        const std::string& recipe = person->second.at(part);
        if (recipe.empty()) return;
        const Picture piece = m_maker.Make(RecipeOf(recipe, pieceSize));
        // The trims give the cropped raster back its spot in the full piece. Before them, the body
        // starts at 320 - 256 = 64 across and 620 - 24 - 512 = 84 down.
        const int left = int(320 + x - pivot.x * pieceSize + piece.trimX);
        const int top = int(620 - up - (1 - pivot.y) * pieceSize + piece.trimY);
        for (int row = 0; row < piece.raster.h; row++)
            for (int column = 0; column < piece.raster.w; column++)
                if (const int at = left + column, down = top + row; at >= 0 && down >= 0 && at < personSize && down < personSize)
                    whole.raster.Blend(at, down, piece.raster.At(column, row));
    };
    const bool trousers = person->second.at("legs").ends_with("trouser");
    // Later pieces cover earlier ones, so the body lies over the legs and the arm over the body.
    lay("legs", trousers ? -36 : -44, 192, {0.5f, 0.61f});
    lay("legs", trousers ? 30 : 36, 192, {0.5f, 0.61f});
    lay("body", 0, 24, {0.5f, 0});
    lay("arm", 46, 272, {0.36f, 0.64f});
    if (!thing.look.empty()) Recolor(whole.raster, Options(thing.look));
    // Standing counts on the empty row that trimming leaves below the feet, so this has to come
    // before it.
    Trim(whole);
    return Standing(std::move(whole));
}

std::string Props::FurnitureText(const std::string& name) const {
    const std::string file = m_folder + "/furniture/" + name + ".svg";
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error("no furniture " + name);
    const auto text = std::string(std::istreambuf_iterator(stream), {});
    CheckSvg(text, file);
    return text;
}

static std::string Attribute(const std::string& text, const std::string& name) {
    const size_t at = text.find(name + "=\"");
    if (at == text.npos) return {};
    const size_t from = at + name.size() + 2;
    return text.substr(from, text.find('"', from) - from);
}

static std::string HexText(Color color) {
    char text[8];
    auto byte = [](float part) { return int(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    std::snprintf(text, sizeof text, "#%02x%02x%02x", byte(color.r), byte(color.g), byte(color.b));
    return text;
}

// "tint" stands for the furniture's colour, "tint+40" for a lighter one, "tint-40" for a darker one.
static std::string Tinted(const std::string& text, Color tint) {
    std::string done;
    size_t from = 0;
    // Searching with the opening quote finds values only, so the attribute named tint, which
    // Furniture reads, is left as it is.
    for (size_t at; (at = text.find("\"tint", from)) != text.npos;) {
        const size_t end = text.find('"', at + 1);
        int by = 0;
        // from_chars reads a minus but no plus, so a plus is skipped. "tint+40" gives 40, which
        // Lit gets as 0.4; a bare "tint" leaves 0. The closing quote is copied in the next round.
        const size_t sign = text[at + 5] == '+' ? at + 6 : at + 5;
        std::from_chars(text.data() + sign, text.data() + end, by);
        done += text.substr(from, at + 1 - from) + HexText(Lit(tint, float(by) / 100));
        from = end;
    }
    return done + text.substr(from);
}

Props::Art Props::Furniture(const Thing& thing) const {
    std::string text = FurnitureText(thing.name);
    const std::string own = Attribute(text, "tint");
    // A tint in the look comes before the drawing's own, and white serves when neither is given.
    const Color tint = ReadColor(Options(thing.look).Text("tint", own.empty() ? "#ffffff" : own));
    float x = 0, y = 0, w = 0, h = 0;
    if (std::sscanf(Attribute(text, "viewBox").c_str(), "%f %f %f %f", &x, &y, &w, &h) != 4)
        throw std::runtime_error(thing.name + " has no viewBox");
    // Twice the size, so that a detail of 2 needs no enlarging up to size 700, where the limit
    // sets in. Size 300 gives 3 pixels a unit: a viewBox of -100 -80 200 90 becomes 600 by 270
    // pixels with its foot at 300, 240.
    const float pixels = std::min(thing.size * 2, 1400.f) / furnitureSize;
    Art art{.pixels = DrawSvg(Tinted(text, tint), int(std::ceil(w * pixels)), int(std::ceil(h * pixels))),
            .whole = furnitureSize * pixels, .foot = Vec2(-x, -y) * pixels};
    // Furniture turns around its foot, not around the middle of its pixels as pictures and people
    // do.
    art.middle = art.foot;
    return art;
}

std::shared_ptr<const Props::Art> Props::Find(const Thing& thing) const {
    const std::string key = thing.kind + ":" + thing.name + "(" + thing.look + ")" + std::to_string(int(thing.size));
    {
        std::lock_guard lock(m_lock);
        if (const auto known = m_known.find(key); known != m_known.end()) return known->second;
    }
    // Made outside the lock, so that threads needn't wait for each other's art. Two may then make
    // the same one; the later replaces the entry, and the shared pointer keeps the earlier alive
    // for whoever holds it.
    auto art = std::make_shared<const Art>(thing.kind == "friend"      ? Person(thing)
                                           : thing.kind == "furniture" ? Furniture(thing)
                                                                       : Standing(m_maker.Make(PictureRecipe(thing))));
    std::lock_guard lock(m_lock);
    return m_known[key] = art;
}

Stamp Props::Place(const Thing& thing, float detail) const {
    const std::shared_ptr<const Art> art = Find(thing);
    const float unit = thing.size * detail / art->whole;  // of one of its pixels
    const float angle = thing.turn * std::numbers::pi_v<float> / 180, flip = thing.flip ? -1.f : 1.f;
    const float c = std::cos(angle), s = std::sin(angle);
    // The way from foot to middle isn't turned: the given foot is where the unturned art stands,
    // and a turn then swings it around the middle.
    const Vec2 middle = thing.foot * detail - (art->foot - art->middle) * unit;

    const float right = float(art->pixels.w), bottom = float(art->pixels.h);
    Vec2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
    for (Vec2 corner : {Vec2(0, 0), Vec2(right, 0), Vec2(0, bottom), Vec2(right, bottom)}) {
        const Vec2 way = (corner - art->middle) * Vec2(flip * unit, unit);
        const Vec2 at = middle + Vec2(way.x * c - way.y * s, way.x * s + way.y * c);
        least = {std::min(least.x, at.x), std::min(least.y, at.y)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y)};
    }

    Stamp stamp;
    stamp.x = int(std::floor(least.x)), stamp.y = int(std::floor(least.y));
    stamp.pixels = Raster(int(std::ceil(most.x)) - stamp.x, int(std::ceil(most.y)) - stamp.y);
    // Shrunk art is sampled at several points per pixel: a unit of 0.5 gives 2 a side, so 4 points
    // with a share of 0.25 each. The 0.01 keeps a rounding error from making that 3, and 6 bounds
    // the work.
    const int points = std::clamp(int(std::ceil(1 / unit - 0.01f)), 1, 6);
    const float step = 1.f / float(points), share = step * step;
    for (int y = 0; y < stamp.pixels.h; y++)
        for (int x = 0; x < stamp.pixels.w; x++) {
            Color sum;
            for (int i = 0; i < points * points; i++) {
                const float u = float(stamp.x + x) + (float(i % points) + 0.5f) * step - middle.x;
                const float v = float(stamp.y + y) + (float(i / points) + 0.5f) * step - middle.y;
                // The way of the corners backwards: turned back first, then flipped and divided by
                // the unit.
                const Color point = art->pixels.Smooth((u * c + v * s) * flip / unit + art->middle.x, (v * c - u * s) / unit + art->middle.y);
                sum = {sum.r + point.r, sum.g + point.g, sum.b + point.b, sum.a + point.a};
            }
            stamp.pixels.At(x, y) = {sum.r * share, sum.g * share, sum.b * share, sum.a * share};
        }
    return stamp;
}

float Props::ShadowOf(const Thing& thing) const {
    static const std::set<std::string> flat = {"rug",  "blanket", "pond", "ice",    "path", "shelf",   "window", "night_window",
                                               "frame", "glow",   "line", "rainbow", "door", "firework"};
    // The list counts for furniture only; a picture of the same name keeps its shadow.
    if (thing.inAir || (thing.kind == "furniture" && flat.contains(thing.name))) return 0;
    const std::shared_ptr<const Art> art = Find(thing);
    return thing.kind == "furniture" ? thing.size : float(art->pixels.w) / art->whole * thing.size;
}

// Foot, turn and flip stay out of it, since they change how the art is placed and not what it is
// made from.
uint64_t Props::Mark(const Thing& thing) const {
    uint64_t mark = PictureHash(thing.kind + thing.name + thing.look);
    if (thing.kind == "furniture") return PictureHash(FurnitureText(thing.name), mark);
    if (thing.kind.empty()) return m_maker.Mark(PictureRecipe(thing), 0) ^ mark;
    // An unknown name still gets a mark, while Person would throw. The map holds the parts sorted,
    // so the same recipes are always hashed in the same order.
    if (const auto person = m_people.find(thing.name); person != m_people.end())
        for (const auto& [part, recipe] : person->second)
            if (!recipe.empty()) mark = PictureHash(std::to_string(m_maker.Mark(RecipeOf(recipe, pieceSize))), mark);
    return mark;
}
