/*
 * Draws characters into the atlas and measures them, with FreeType for the pictures and HarfBuzz
 * for joined writing and kerning. Open loads the faces, and nearly everything else works on the
 * one shared state that it fills. Text that needs it goes through Join first, which swaps emoji
 * and Arabic for glyph numbers beyond Unicode; Get and Advance take these like characters, because
 * FaceOf resolves both. Measures are in shares of the font size, so one cached value serves all
 * sizes. Pictures, outlines, advances and kernings are cached when first asked for, and
 * SetLanguage drops those that depend on the exchanged face.
 */
#include "engine/draw/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ft.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Utf8.h"

using Shape = std::unique_ptr<FT_GlyphRec, decltype(&FT_Done_Glyph)>;

namespace {
// These are places in FontState::faces, so the order must be that of the Add calls in Open. If a
// font fails to load, those behind it move up; code that picks a face by its name here therefore
// first makes sure that there are kFonts of them.
enum Font { Latin, MoreLatin, Cjk, Greek, Arabic, Emoji, kFonts };

struct FontState {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;  // in the order of Font; the first that has a character draws it
    hb_font_t* house = nullptr;  // knows which letters stand closer
    std::string cjk;
    OfScene<std::unordered_map<uint64_t, Glyph>> glyphs;
    std::unordered_map<uint64_t, Shape> shapes;  // from which they are drawn at all places between two pixels
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, float> kernings;
    // The same value that CjkIndex gives for languages it doesn't name.
    int cjkIndex = 2;
};
}

static FontState s_fonts;

// What Join gives: a font's own glyph. It takes a number that no character has.
constexpr char32_t kFirstGlyph = 0x110000;
// The upper bits name the font, the lower 16 the glyph. Glyph 0x25 of Arabic (4) becomes 0x110000
// + 0x40000 + 0x25 = 0x150025, and FaceOf takes it apart again in the same way.
static char32_t GlyphOf(Font font, uint32_t index) { return kFirstGlyph + (char32_t(font) << 16) + (index & 0xFFFF); }

// Places of the languages' forms in the collection.
static int CjkIndex(const std::string& language) {
    if (language == "ry")
        return 0;
    if (language == "hy")
        return 1;
    return language == "ft" ? 3 : 2;
}

// A font that can't be opened leaves no gap in the list. Open notices it by the count.
static void Add(const std::string& file, int index) {
    FT_Face face;
    if (FT_New_Face(s_fonts.library, file.c_str(), index, &face) == 0)
        s_fonts.faces.push_back(face);
    else
        LogWarn("no font: %s", file.c_str());
}

bool Glyphs::Open(const std::string& folder) {
    // This also puts cjkIndex back to 2, so a language has to be set after Open, not before.
    Close();
    if (FT_Init_FreeType(&s_fonts.library) != 0)
        return false;
    Add(folder + "/fredoka-latin-600-normal.woff2", 0);
    Add(folder + "/fredoka-latin-ext-600-normal.woff2", 0);
    // Kerning comes from the first face alone. The HarfBuzz font holds its own reference to it.
    if (!s_fonts.faces.empty())
        s_fonts.house = hb_ft_font_create_referenced(s_fonts.faces.front());
    s_fonts.cjk = folder + "/NotoSansCJK-Bold.ttc";
    Add(s_fonts.cjk, s_fonts.cjkIndex);
    Add(folder + "/Comfortaa-Bold.ttf", 0);
    Add(folder + "/Lemonada-Bold.otf", 0);
    Add(folder + "/NotoColorEmoji.ttf", 0);
    // False if a font is missing, but those that were loaded stay usable: FaceOf searches whatever
    // is there.
    return s_fonts.faces.size() == kFonts;
}

void Glyphs::Close() {
    // The order matters: the HarfBuzz font refers to a face, and the outlines were allocated by
    // the library, so both must go before it. FT_Done_FreeType then closes the remaining faces
    // itself.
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
    FT_Face face;
    if (s_fonts.faces.size() < kFonts || FT_New_Face(s_fonts.library, s_fonts.cjk.c_str(), index, &face) != 0)
        return;
    // The new face is open before the old one is closed, so a failure above leaves the old one in
    // use.
    FT_Done_Face(std::exchange(s_fonts.faces[Cjk], face));
    // Any of these may come from the old face. The kernings can stay, since they are from the
    // first face only.
    s_fonts.glyphs = {};
    s_fonts.shapes.clear();
    s_fonts.advances.clear();
}

// With Cyrillic
static bool IsGreek(char32_t c) { return c >= 0x370 && c < 0x530; }

// Finds the face that draws a character and sets index to its glyph there. If no face has it, the
// result is glyph 0 of the first face, the font's sign for a missing character. Null only when no
// font is loaded.
static FT_Face FaceOf(char32_t character, FT_UInt& index) {
    if (const size_t font = (character - kFirstGlyph) >> 16; character >= kFirstGlyph && font < s_fonts.faces.size()) {
        index = (character - kFirstGlyph) & 0xFFFF;
        return s_fonts.faces[font];
    }
    // The font for Chinese has some of these letters, too, but a word is in one hand.
    if (IsGreek(character) && s_fonts.faces.size() == kFonts && (index = FT_Get_Char_Index(s_fonts.faces[Greek], character)))
        return s_fonts.faces[Greek];
    for (FT_Face face : s_fonts.faces)
        if ((index = FT_Get_Char_Index(face, character)))
            return face;
    index = 0;
    return s_fonts.faces.empty() ? nullptr : s_fonts.faces.front();
}

// Turns FreeType's grey coverage into white pixels whose alpha is the coverage. A letter without
// pixels, such as a space, keeps an empty glyph and takes no room in the atlas.
static void Keep(Glyph& glyph, const FT_BitmapGlyph drawn) {
    const FT_Bitmap& bitmap = drawn->bitmap;
    if (bitmap.width == 0 || bitmap.rows == 0)
        return;
    // An empty rim, for where the letter doesn't lie exactly on the pixels.
    int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4, 255);
    for (size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = 0;
    // Shifted by one pixel each way because of the rim. Rows lie pitch bytes apart, which needn't
    // be the width.
    for (unsigned y = 0; y < bitmap.rows; ++y)
        for (unsigned x = 0; x < bitmap.width; ++x)
            pixels[(size_t(y + 1) * size_t(width) + x + 1) * 4 + 3] = bitmap.buffer[int(y) * bitmap.pitch + int(x)];
    glyph.place = Atlas::Put(pixels.data(), width, height);
    // The box is relative to the pen on the baseline, with y upwards, and includes the rim. With
    // top 10 and 12 rows, height is 14 and the lower edge 10 + 1 - 14 = -3: one below the letter's
    // own edge at -2.
    glyph.box = {float(drawn->left - 1), float(drawn->top + 1 - height), float(width), float(height)};
}

// The font has emoji in one size only, as pictures.
static FT_GlyphSlot LoadPicture(FT_Face face, FT_UInt index) {
    // The slot belongs to the face, and the next glyph loaded from it overwrites the picture. It
    // must be used before that.
    return FT_Select_Size(face, 0) == 0 && FT_Load_Glyph(face, index, FT_LOAD_COLOR) == 0 ? face->glyph : nullptr;
}

static bool IsPicture(FT_Face face) { return face && !FT_IS_SCALABLE(face); }

// Each pixel is the mean of those that it stands for. They come as blue, green, red and alpha, premultiplied.
static void KeepPicture(Glyph& glyph, FT_Face face, FT_UInt index, int pixels) {
    const FT_GlyphSlot slot = LoadPicture(face, index);
    if (!slot || slot->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return;
    const FT_Bitmap& from = slot->bitmap;
    // From the font's one size to the wanted one: if that is 100 and 25 pixels are asked for, a
    // picture 120 wide becomes 30 wide.
    const float scale = float(pixels) / float(face->size->metrics.y_ppem);
    const int width = std::max(1, int(std::lround(float(from.width) * scale)));
    const int height = std::max(1, int(std::lround(float(from.rows) * scale)));
    std::vector<uint8_t> to(size_t(width) * size_t(height) * 4);
    // The source rows or columns behind one target pixel. From 10 to 4, place 1 covers 10 / 4 = 2
    // up to, but without, 20 / 4 = 5. When enlarging, begin and end can coincide; the maximum then
    // still gives one source pixel, so the division for alpha below is never by zero.
    auto range = [](int place, int places, unsigned all) {
        const unsigned begin = unsigned(place) * all / unsigned(places), end = unsigned(place + 1) * all / unsigned(places);
        return std::pair(begin, std::max(end, begin + 1));
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const auto [top, bottom] = range(y, height, from.rows);
            const auto [left, right] = range(x, width, from.width);
            unsigned sum[4] = {};
            for (unsigned row = top; row < bottom; ++row)
                for (unsigned column = left; column < right; ++column)
                    for (unsigned part = 0; part < 4; ++part)
                        sum[part] += from.buffer[int(row) * from.pitch + int(column * 4 + part)];
            uint8_t* pixel = &to[(size_t(y) * size_t(width) + size_t(x)) * 4];
            // Dividing by the summed alpha undoes the premultiplication, and 2 - part turns blue,
            // green, red into red, green, blue. A sum of 64 with alpha 128 gives 64 * 255 / 128 =
            // 127. Where all is transparent, the pixel stays zero and nothing is divided.
            for (unsigned part = 0; part < 3 && sum[3]; ++part)
                pixel[part] = uint8_t(std::min(255u, sum[2 - part] * 255 / sum[3]));
            pixel[3] = uint8_t(sum[3] / ((bottom - top) * (right - left)));
        }
    glyph.place = Atlas::Put(to.data(), width, height);
    const float top = std::round(float(slot->bitmap_top) * scale);
    glyph.box = {std::round(float(slot->bitmap_left) * scale), top - float(height), float(width), float(height)};
    glyph.coloured = true;
}

// Its letters are thinner than those of the house font.
static void Thicken(FT_Face face, int pixels) {
    constexpr float kBy = 0.035f;
    // In 64ths of a pixel, as FreeType counts: at 40 pixels, 0.035 * 64 * 40 gives 89, about 1.4
    // pixels.
    const FT_Pos by = FT_Pos(kBy * 64 * float(pixels));
    FT_Outline_Embolden(&face->glyph->outline, by);
    // Emboldening lets the outline grow to the right and upwards. Half of it back keeps the letter
    // centred where it was.
    FT_Outline_Translate(&face->glyph->outline, -by / 2, -by / 2);
}

// Its outline in place of the letter, if one is asked for: making it takes longer than all the rest.
static Shape MakeShape(char32_t character, int pixels, int outline) {
    FT_UInt index;
    FT_Face face = FaceOf(character, index);
    FT_Glyph shape = nullptr;
    // Bitmaps are refused because only an outline can be stroked and moved by parts of a pixel.
    // Without hinting, the shape doesn't snap to the pixel grid, so it is the same for each step.
    if (!face || FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) != 0 ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) != 0)
        return {nullptr, FT_Done_Glyph};
    if (s_fonts.faces.size() == kFonts && face == s_fonts.faces[Greek])
        Thicken(face, pixels);
    // A copy of its own, since the slot changes with the next letter. The caller owns it through
    // the Shape.
    if (FT_Get_Glyph(face->glyph, &shape) != 0)
        return {nullptr, FT_Done_Glyph};
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(s_fonts.library, &stroker);
        // The outline's width is counted in kSteps to a pixel, FreeType's radius in 64ths: an
        // outline of kSteps is one pixel.
        FT_Stroker_Set(stroker, outline * 64 / Glyphs::kSteps, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border, that is the letter grown by the radius, and frees the plain
        // letter that it replaces.
        FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    return {shape, FT_Done_Glyph};
}

constexpr size_t kMostShapes = 3000;  // a kilobyte each

// The key packs character, pixels, outline and step into one number: 'A' at 32 pixels with outline
// 2 and step 3 is 0x4100200023. So step must stay below 16, outline below 4096 and pixels below
// 65536, or two glyphs would share a key. Shapes are kept without the step, as one outline serves
// all of them.
const Glyph& Glyphs::Get(char32_t character, int pixels, int step, int outline) {
    const uint64_t key = uint64_t(character) << 32 | uint64_t(pixels) << 16 | uint64_t(outline) << 4;
    auto [at, added] = s_fonts.glyphs.Now().try_emplace(key | uint64_t(step));
    Glyph& glyph = at->second;
    // The entry exists before anything is drawn, so a glyph that fails stays empty and isn't tried
    // again.
    if (!added)
        return glyph;
    FT_UInt index;
    if (FT_Face face = FaceOf(character, index); IsPicture(face)) {
        // Pictures have no outline: asking for one gives an empty glyph.
        if (outline == 0)
            KeepPicture(glyph, face, index, pixels);
        return glyph;
    }
    // Dropping them all costs only the time to make them again; finished pictures are kept
    // elsewhere. It must happen before the search, whose result it would invalidate.
    if (s_fonts.shapes.size() > kMostShapes)
        s_fonts.shapes.clear();
    auto shape = s_fonts.shapes.find(key);
    if (shape == s_fonts.shapes.end())
        shape = s_fonts.shapes.emplace(key, MakeShape(character, pixels, outline)).first;
    FT_Glyph drawn = shape->second.get();
    // Moves the letter right by step / kSteps of a pixel, in 64ths.
    FT_Vector pen{step * 64 / kSteps, 0};
    // The last 0 keeps the cached shape alive: on success drawn points to a new bitmap glyph,
    // which is freed below. On failure it still points to the cached shape, so it must not be
    // freed here.
    if (!drawn || FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &pen, 0) != 0)
        return glyph;
    Keep(glyph, reinterpret_cast<FT_BitmapGlyph>(drawn));
    FT_Done_Glyph(drawn);
    return glyph;
}

// In shares of the font size: 600 units of 1000 are 0.6, or 24 pixels at size 40. If the character
// can't be loaded, 0 is remembered.
float Glyphs::Advance(char32_t character) {
    auto [at, added] = s_fonts.advances.try_emplace(character);
    FT_UInt index;
    // The face is looked up only for a new entry. With null, both branches below are skipped and
    // the kept value is returned.
    FT_Face face = added ? FaceOf(character, index) : nullptr;
    if (IsPicture(face)) {
        if (const FT_GlyphSlot slot = LoadPicture(face, index))
            at->second = float(slot->advance.x) / 64 / float(face->size->metrics.y_ppem);
    } else if (face && FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0)
        at->second = float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
    return at->second;
}

// Joined characters

static bool IsArabic(char32_t c) {
    return (c >= 0x600 && c <= 0x6FF) || (c >= 0x750 && c <= 0x77F) || (c >= 0xFB50 && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC);
}

// The last two ranges also count as IsArabic. ShapeArabic compares both answers, so such digits
// form a run of their own but still use the Arabic font.
static bool IsNumber(char32_t c) { return (c >= '0' && c <= '9') || (c >= 0x660 && c <= 0x669) || (c >= 0x6F0 && c <= 0x6F9); }

// Points above and below letters: names are read without them.
static bool IsVowel(char32_t c) { return (c >= 0x64B && c <= 0x65F) || c == 0x670; }

constexpr char32_t kJoiner = 0x200D, kAsPicture = 0xFE0F, kKeycap = 0x20E3;

// The range at 0xE0020 holds the tags that spell out some flags. The joiner isn't here, because it
// counts only behind an emoji, which EmojiLength checks.
static bool IsEmoji(char32_t c) {
    return (c >= 0x1F000 && c < 0x20000) || (c >= 0xE0020 && c < 0xE0080) || c == kAsPicture || c == kKeycap;
}

// Gives the glyphs in the order in which they stand on the screen, from left to right, even for
// text that runs the other way. Offsets and advances from HarfBuzz are dropped; widths come from
// Advance.
static std::u32string Shaped(Font font, hb_direction_t direction, std::u32string_view text) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), 0, int(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    // After the guess, so that the caller's direction holds, whatever the characters suggest.
    hb_buffer_set_direction(buffer, direction);
    hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_font_t* shaper = hb_ft_font_create_referenced(s_fonts.faces[font]);
    hb_shape(shaper, buffer, nullptr, 0);
    unsigned count;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    std::u32string shaped;
    // After shaping, codepoint holds the glyph's index in the font, no longer a character.
    for (unsigned i = 0; i < count; ++i)
        shaped += GlyphOf(font, glyphs[i].codepoint);
    hb_font_destroy(shaper);
    hb_buffer_destroy(buffer);
    return shaped;
}

// How much of it are emoji, with all that belongs to them
static size_t EmojiLength(std::u32string_view text) {
    auto is = [&](size_t i, auto... wanted) { return i < text.size() && ((text[i] == wanted) || ...); };
    auto drawn = [&](size_t i) { return i < text.size() && FT_Get_Char_Index(s_fonts.faces[Emoji], text[i]); };
    size_t length = 0;
    // A plain digit counts only with a sign behind it that makes it a picture: '1', 0xFE0F, 0x20E3
    // gives 3, but "12" gives 0. Behind a joiner, whatever the emoji font can draw belongs to it.
    // Emoji in a row are taken together.
    while ((length < text.size() && IsEmoji(text[length])) || (drawn(length) && is(length + 1, kAsPicture, kKeycap)) ||
           (length > 0 && (is(length, kJoiner) || (is(length - 1, kJoiner) && drawn(length)))))
        ++length;
    return length;
}

// From an Arabic letter to the last one, or to a number behind it
static size_t ArabicLength(std::u32string_view text) {
    constexpr std::u32string_view kBetween = U" !'(),-.";
    size_t length = 0;
    // Length moves only at letters and numbers, so blanks and marks count only if more follows.
    // Three letters and then " 12 abc" give 6: the blank after the number stays outside.
    for (size_t i = 0; i < text.size() && IsArabic(text.front()); ++i) {
        if (IsArabic(text[i]) || IsNumber(text[i]))
            length = i + 1;
        else if (kBetween.find(text[i]) == kBetween.npos)
            break;
    }
    return length;
}

// Words run from right to left, and numbers among them from left to right.
static std::u32string ShapeArabic(std::u32string_view text) {
    std::u32string shaped;
    for (size_t end; !text.empty(); text.remove_prefix(end)) {
        const bool arabic = IsArabic(text.front()), number = IsNumber(text.front());
        // Letters and numbers are gathered into runs of one kind; anything else is a part of one
        // character.
        for (end = 1; (arabic || number) && end < text.size() && IsArabic(text[end]) == arabic && IsNumber(text[end]) == number;)
            ++end;
        std::u32string part(text.substr(0, end));
        // Shaped keeps no offsets, so such points couldn't be put in their places.
        std::erase_if(part, IsVowel);
        // Each part goes in front of the earlier ones: a word, a blank and "12" become "12", the
        // blank, the word. The digits keep their own order. Marks are shaped from right to left,
        // which lets HarfBuzz mirror brackets.
        shaped = Shaped(arabic ? Arabic : Latin, number ? HB_DIRECTION_LTR : HB_DIRECTION_RTL, part) + shaped;
    }
    return shaped;
}

// The result is for drawing and measuring here, not for reading: it has numbers that are no
// Unicode characters, and Arabic in the order of the screen. Text without Arabic or emoji comes
// back unchanged, as does all text while a font is missing, since Shaped picks faces by their
// place.
std::string Glyphs::Join(const std::string& text) {
    std::u32string characters;
    bool joins = false;
    for (std::string_view rest = text; !rest.empty();) {
        characters += NextCharacter(rest);
        joins = joins || IsArabic(characters.back()) || IsEmoji(characters.back());
    }
    if (!joins || s_fonts.faces.size() < kFonts)
        return text;
    std::string joined;
    for (std::u32string_view rest = characters; !rest.empty();) {
        std::u32string next(1, rest.front());
        size_t length = 1;
        // Length is set within the call and tells below how much to skip. It is at least 1, so the
        // loop ends.
        if (size_t emoji = EmojiLength(rest))
            next = Shaped(Emoji, HB_DIRECTION_LTR, rest.substr(0, length = emoji));
        else if (size_t arabic = ArabicLength(rest))
            next = ShapeArabic(rest.substr(0, length = arabic));
        for (char32_t character : next)
            AppendCharacter(joined, character);
        rest.remove_prefix(length);
    }
    return joined;
}

static int WidthOf(const char32_t* letters, unsigned count) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(letters), int(count), 0, int(count));
    hb_buffer_guess_segment_properties(buffer);
    // Ligatures are off for the whole text: one sign for two letters would have another width, and
    // Kerning would take the difference for kerning.
    hb_feature_t separate{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)};
    hb_shape(s_fonts.house, buffer, &separate, 1);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    int width = 0;
    for (unsigned i = 0; i < count; ++i)
        width += places[i].x_advance;
    hb_buffer_destroy(buffer);
    return width;
}

// What a pair is wider or narrower than its two letters alone, as a share of the font size: 1150 -
// 600 - 580 = -30 units of 1000 give -0.03. It stays 0 unless the first face has both letters, so
// glyphs from Join get none.
float Glyphs::Kerning(char32_t left, char32_t right) {
    auto [at, added] = s_fonts.kernings.try_emplace(uint64_t(left) << 32 | right);
    FT_Face face = s_fonts.faces.empty() ? nullptr : s_fonts.faces.front();
    if (!added || !face || !FT_Get_Char_Index(face, left) || !FT_Get_Char_Index(face, right))
        return at->second;
    int scale = int(face->units_per_EM);
    // One unit of HarfBuzz is now one of the font's, so dividing by the same scale gives the
    // share.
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
    // The font counts the descender downwards as negative; the result is a positive depth.
    return -float(face->descender) / float(face->units_per_EM);
}
