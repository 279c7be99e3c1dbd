#include "engine/draw/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ft.h>

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Log.h"

using Shape = std::unique_ptr<FT_GlyphRec, decltype(&FT_Done_Glyph)>;

namespace {
struct FontState {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;  // the first that has a character draws it
    hb_font_t* house = nullptr;  // knows which letters stand closer
    std::string cjk;
    std::unordered_map<uint64_t, Glyph> glyphs;
    std::unordered_map<uint64_t, Shape> shapes;  // from which they are drawn at all places between two pixels
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, float> kernings;
    uint32_t age = 0;
    int cjkIndex = 2;
};
}

static FontState s_fonts;

// Places of the languages' forms in the collection.
static int CjkIndex(const std::string& language) {
    if (language == "ry")
        return 0;
    if (language == "hy")
        return 1;
    return language == "ft" ? 3 : 2;
}

static void Add(const std::string& file, int index) {
    FT_Face face;
    if (FT_New_Face(s_fonts.library, file.c_str(), index, &face) == 0)
        s_fonts.faces.push_back(face);
    else
        LogWarn("no font: %s", file.c_str());
}

bool Glyphs::Open(const std::string& folder) {
    Close();
    if (FT_Init_FreeType(&s_fonts.library) != 0)
        return false;
    Add(folder + "/fredoka-latin-600-normal.woff2", 0);
    Add(folder + "/fredoka-latin-ext-600-normal.woff2", 0);
    if (!s_fonts.faces.empty())
        s_fonts.house = hb_ft_font_create_referenced(s_fonts.faces.front());
    s_fonts.cjk = folder + "/NotoSansCJK-Bold.ttc";
    Add(s_fonts.cjk, s_fonts.cjkIndex);
    return s_fonts.faces.size() == 3;
}

void Glyphs::Close() {
    hb_font_destroy(s_fonts.house);
    s_fonts.shapes.clear();
    if (s_fonts.library)
        FT_Done_FreeType(s_fonts.library);
    s_fonts = {};
}

void Glyphs::SetLanguage(const std::string& language) {
    int index = CjkIndex(language);
    if (index == s_fonts.cjkIndex)
        return;
    s_fonts.cjkIndex = index;
    if (s_fonts.faces.size() < 3)
        return;
    FT_Done_Face(s_fonts.faces.back());
    s_fonts.faces.pop_back();
    Add(s_fonts.cjk, index);
    s_fonts.glyphs.clear();
    s_fonts.shapes.clear();
    s_fonts.advances.clear();
}

static FT_Face FaceOf(char32_t character, FT_UInt& index) {
    for (FT_Face face : s_fonts.faces)
        if ((index = FT_Get_Char_Index(face, character)))
            return face;
    index = 0;
    return s_fonts.faces.empty() ? nullptr : s_fonts.faces.front();
}

static void Keep(Glyph& glyph, const FT_BitmapGlyph drawn) {
    const FT_Bitmap& bitmap = drawn->bitmap;
    if (bitmap.width == 0 || bitmap.rows == 0)
        return;
    // An empty rim, for where the letter doesn't lie exactly on the pixels.
    int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4, 255);
    for (size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = 0;
    for (unsigned y = 0; y < bitmap.rows; ++y)
        for (unsigned x = 0; x < bitmap.width; ++x)
            pixels[(size_t(y + 1) * size_t(width) + x + 1) * 4 + 3] = bitmap.buffer[int(y) * bitmap.pitch + int(x)];
    glyph.place = Atlas::Put(pixels.data(), width, height);
    glyph.box = {float(drawn->left - 1), float(drawn->top + 1 - height), float(width), float(height)};
}

// Its outline in place of the letter, if one is asked for: making it takes longer than all the rest.
static Shape MakeShape(char32_t character, int pixels, int outline) {
    FT_UInt index;
    FT_Face face = FaceOf(character, index);
    FT_Glyph shape = nullptr;
    if (!face || FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) != 0 ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) != 0 || FT_Get_Glyph(face->glyph, &shape) != 0)
        return {nullptr, FT_Done_Glyph};
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(s_fonts.library, &stroker);
        FT_Stroker_Set(stroker, outline * 64 / Glyphs::kSteps, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    return {shape, FT_Done_Glyph};
}

constexpr size_t kMostShapes = 3000;  // a kilobyte each

const Glyph& Glyphs::Get(char32_t character, int pixels, int step, int outline) {
    if (s_fonts.age != Atlas::Age()) {
        s_fonts.glyphs.clear();
        s_fonts.age = Atlas::Age();
    }
    const uint64_t key = uint64_t(character) << 32 | uint64_t(pixels) << 16 | uint64_t(outline) << 4;
    auto [at, added] = s_fonts.glyphs.try_emplace(key | uint64_t(step));
    Glyph& glyph = at->second;
    if (!added)
        return glyph;
    if (s_fonts.shapes.size() > kMostShapes)
        s_fonts.shapes.clear();
    auto shape = s_fonts.shapes.find(key);
    if (shape == s_fonts.shapes.end())
        shape = s_fonts.shapes.emplace(key, MakeShape(character, pixels, outline)).first;
    FT_Glyph drawn = shape->second.get();
    FT_Vector pen{step * 64 / kSteps, 0};
    if (!drawn || FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &pen, 0) != 0)
        return glyph;
    Keep(glyph, reinterpret_cast<FT_BitmapGlyph>(drawn));
    FT_Done_Glyph(drawn);
    return glyph;
}

float Glyphs::Advance(char32_t character) {
    auto [at, added] = s_fonts.advances.try_emplace(character);
    FT_UInt index;
    FT_Face face = added ? FaceOf(character, index) : nullptr;
    if (face && FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0)
        at->second = float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
    return at->second;
}

static int WidthOf(const char32_t* letters, unsigned count) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(letters), int(count), 0, int(count));
    hb_buffer_guess_segment_properties(buffer);
    hb_feature_t separate{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)};
    hb_shape(s_fonts.house, buffer, &separate, 1);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    int width = 0;
    for (unsigned i = 0; i < count; ++i)
        width += places[i].x_advance;
    hb_buffer_destroy(buffer);
    return width;
}

float Glyphs::Kerning(char32_t left, char32_t right) {
    auto [at, added] = s_fonts.kernings.try_emplace(uint64_t(left) << 32 | right);
    FT_Face face = s_fonts.faces.empty() ? nullptr : s_fonts.faces.front();
    if (!added || !face || !FT_Get_Char_Index(face, left) || !FT_Get_Char_Index(face, right))
        return at->second;
    int scale = int(face->units_per_EM);
    hb_font_set_scale(s_fonts.house, scale, scale);
    char32_t pair[] = {left, right};
    at->second = float(WidthOf(pair, 2) - WidthOf(pair, 1) - WidthOf(pair + 1, 1)) / float(scale);
    return at->second;
}

float Glyphs::Ascent() {
    if (s_fonts.faces.empty())
        return 0.97f;
    FT_Face face = s_fonts.faces.front();
    return float(face->ascender) / float(face->units_per_EM);
}

float Glyphs::Descent() {
    if (s_fonts.faces.empty())
        return 0.24f;
    FT_Face face = s_fonts.faces.front();
    return -float(face->descender) / float(face->units_per_EM);
}
