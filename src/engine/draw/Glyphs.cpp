#include "engine/draw/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <unordered_map>
#include <vector>

#include "engine/core/Log.h"
#include "engine/draw/Pictures.h"

struct FontState {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;  // the first that has a character draws it
    std::string cjk;
    std::unordered_map<uint64_t, Glyph> glyphs;
    GrowingPage page;
    int cjkIndex = 2;
};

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
    s_fonts.cjk = folder + "/NotoSansCJK-Bold.ttc";
    Add(s_fonts.cjk, s_fonts.cjkIndex);
    return s_fonts.faces.size() == 3;
}

void Glyphs::Close() {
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
    Reset();
}

void Glyphs::Reset() {
    s_fonts.glyphs.clear();
    s_fonts.page.Clear();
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
    // An empty rim keeps neighbours on the texture from shining through.
    int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4, 255);
    for (size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = 0;
    for (unsigned y = 0; y < bitmap.rows; ++y)
        for (unsigned x = 0; x < bitmap.width; ++x)
            pixels[(size_t(y + 1) * size_t(width) + x + 1) * 4 + 3] = bitmap.buffer[int(y) * bitmap.pitch + int(x)];
    Rect place;
    if (!s_fonts.page.Put(pixels.data(), width, height, width * 4, glyph.texture, place))
        return;
    constexpr float kPage = GrowingPage::size;
    glyph.uv = {place.x / kPage, place.y / kPage, place.w / kPage, place.h / kPage};
    glyph.box = {float(drawn->left - 1), float(drawn->top + 1 - height), float(width), float(height)};
}

const Glyph& Glyphs::Get(char32_t character, int pixels, int outline) {
    uint64_t key = uint64_t(character) << 32 | uint64_t(pixels) << 8 | uint64_t(outline);
    auto [at, added] = s_fonts.glyphs.try_emplace(key);
    Glyph& glyph = at->second;
    FT_UInt index;
    FT_Face face = added ? FaceOf(character, index) : nullptr;
    if (!face)
        return glyph;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) != 0)
        return glyph;
    glyph.advance = float(face->glyph->linearHoriAdvance) / 65536;
    FT_Glyph shape;
    FT_Get_Glyph(face->glyph, &shape);
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(s_fonts.library, &stroker);
        FT_Stroker_Set(stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0)
        Keep(glyph, reinterpret_cast<FT_BitmapGlyph>(shape));
    FT_Done_Glyph(shape);
    return glyph;
}

float Glyphs::Kerning(char32_t left, char32_t right, int pixels) {
    FT_UInt a, b;
    FT_Face face = FaceOf(left, a);
    if (!face || !FT_HAS_KERNING(face) || FaceOf(right, b) != face)
        return 0;
    FT_Vector distance;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels));
    return FT_Get_Kerning(face, a, b, FT_KERNING_UNFITTED, &distance) == 0 ? float(distance.x) / 64 : 0;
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
