#include "engine/draw/Label.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Reduced.h"

COMPONENT(Label, Visual, SetText, SetFontSize);

constexpr float kSmallest = 16;
constexpr float kLineHeight = 1.16f;
constexpr float kPictureHeight = 1.55f;  // of the text's size
constexpr float kLettersMiddle = 0.35f;  // above their line

static std::function<std::string(const std::string&)> s_spriteNames = [](const std::string& name) {
    return "itemIcon/" + name;
};

// The size asked for, or a larger one where all is shown smaller and a line of it has room.
static float Readable(float size, const Object& owner) {
    auto around = owner.GetUp<Reduced>();
    return around ? std::max(size, std::min(kSmallest / around->shown, owner.Size().y / kLineHeight)) : size;
}

void Label::SetSpriteNames(std::function<std::string(const std::string&)> names) { s_spriteNames = std::move(names); }

void Label::Change(const std::string& text, bool plain) {
    if (m_text == text && m_plain == plain)
        return;
    m_text = text;
    m_plain = plain;
    m_room = {-1, -1};
    Repaint();
    changed();
}

void Label::SetText(const std::string& text) { Change(text, false); }

void Label::SetPlainText(const std::string& text) { Change(text, true); }

void Label::SetFontSize(float units) {
    m_size = units;
    m_room = {-1, -1};
    Repaint();
    changed();
}

void Label::SetColor(Color color) {
    if (m_color == color)
        return;
    m_color = color;
    m_room = {-1, -1};
    Repaint();
}

void Label::SetOutline(Color color, float width) {
    m_rim = color;
    m_rimWidth = width;
    Repaint();
}

void Label::SetShadow(Color color, float below) {
    m_shadow = color;
    m_shadowBelow = below;
    Repaint();
}

void Label::SetAlign(Across across, Along along) {
    m_across = across;
    m_along = along;
    Repaint();
}

void Label::SetWrap(bool wrap) {
    m_wrap = wrap;
    m_room = {-1, -1};
    Repaint();
}

// The value of a tag such as <color=#E22727> or <sprite name="2015">, or nothing when it isn't that tag.
static bool TagValue(std::string_view tag, std::string_view name, std::string& value) {
    if (!tag.starts_with(name))
        return false;
    size_t equals = tag.find('=');
    if (equals == std::string_view::npos)
        return false;
    std::string_view text = Trim(tag.substr(equals + 1));
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"')
        text = text.substr(1, text.size() - 2);
    value = text;
    return true;
}

// Joiners, directions and forms, as names of players bring them along: they have no picture of their own.
static bool IsUnseen(char32_t c) {
    return (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) ||
           (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

static bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

std::vector<Label::Piece> Label::Parse() const {
    std::vector<Piece> pieces;
    std::vector<Color> colors{m_color};
    const std::string joined = Glyphs::Join(m_text);
    std::string_view text = joined;
    while (!text.empty()) {
        size_t end = text.front() == '<' && !m_plain ? text.find('>') : std::string_view::npos;
        if (end != std::string_view::npos) {
            std::string_view tag = text.substr(1, end - 1);
            std::string value;
            bool known = true;
            if (TagValue(tag, "color", value))
                colors.push_back(Color::Hex(value));
            else if (tag == "/color" && colors.size() > 1)
                colors.pop_back();
            else if (TagValue(tag, "sprite", value))
                pieces.push_back({0, s_spriteNames(value), {}});
            else
                known = false;
            if (known) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        if (char32_t character = NextCharacter(text); !IsUnseen(character))
            pieces.push_back({character, "", colors.back()});
    }
    return pieces;
}

// Its digits are equally wide, or it would tremble as time goes by.
bool Label::IsClock(const std::vector<Piece>& pieces) {
    for (size_t i = 1; i + 1 < pieces.size(); ++i)
        if (pieces[i].character == ':' && IsDigit(pieces[i - 1].character) && IsDigit(pieces[i + 1].character))
            return true;
    return false;
}

static bool Among(char32_t character, std::u32string_view set) { return set.find(character) != set.npos; }

// Chinese and Japanese are written without blanks.
static bool IsCjk(char32_t c) {
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0);
}

static bool MayBreakBetween(char32_t before, char32_t after) {
    // Pictures that touch belong together; beside a letter, one counts as one of their characters.
    if (!before && !after)
        return false;
    before = before ? before : U'图';
    after = after ? after : U'图';
    // French sets a blank before these.
    if (before == ' ')
        return !Among(after, U" !?:;»");
    return (IsCjk(before) || IsCjk(after)) && !Among(before, U"（「『【《〈([") &&
           !Among(after, U"、。，．！？：；）」』】》〉ー…々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]% ");
}

static bool IsHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309F; }

// After what ends a clause, and where a Japanese particle or ending is followed by a new word. After other hiragana words
// go on: お金, 贈り物, 受け取る.
static bool EndsPhrase(char32_t before, char32_t after) {
    return Among(before, U" 、。，！？；：」』…") || (IsHiragana(before) && after == U'「') ||
           (Among(before, U"をはがにでともやのへてただなるうくすむつぐぶぬいよねかばずらん") && !IsHiragana(after) && after != U'物');
}

// Whether the last line holds a single Chinese or Japanese letter, with or without a mark behind it.
static bool LeavesOneAlone(const auto& layout) {
    int last = int(layout.widths.size()) - 1, letters = 0;
    for (auto piece = layout.pieces.rbegin(); piece != layout.pieces.rend() && piece->line == last; ++piece) {
        if (Among(piece->character, U"、。！？…」』!?. "))
            continue;
        if (!IsCjk(piece->character))
            return false;
        ++letters;
    }
    return last > 0 && letters == 1;
}

// Lays the pieces on lines no wider than the width, breaking where the languages allow it, or within words.
void Label::Arrange(Layout& layout, float size, float width, Breaks breaks) const {
    constexpr float kClockDigit = 0.56f;
    bool clock = IsClock(layout.pieces);
    layout.size = size;
    layout.breaks = breaks;
    layout.widths = {0};
    float x = 0, widthToBreak = 0;
    size_t lineStart = 0, breakAt = 0;  // the last piece with which a new line may begin
    for (size_t i = 0; i < layout.pieces.size(); ++i) {
        Piece& piece = layout.pieces[i];
        const Piece* before = i > lineStart ? &layout.pieces[i - 1] : nullptr;
        float advance, inset = 0;
        if (!piece.picture.empty()) {
            const Picture* found = Pictures::Find(piece.picture);
            advance = size * kPictureHeight * (found ? found->size.x / found->size.y : 1);
        } else if (clock && IsDigit(piece.character)) {
            advance = kClockDigit * size;
            inset = (advance - Glyphs::Advance(piece.character) * size) / 2;
        } else {
            advance = Glyphs::Advance(piece.character) * size;
            // The font pulls some letters over the blank before them.
            if (before && before->character > ' ' && piece.character > ' ')
                x += Glyphs::Kerning(before->character, piece.character) * size;
        }
        if (before && (breaks == Breaks::Anywhere ||
                       (MayBreakBetween(before->character, piece.character) &&
                        (breaks == Breaks::Words || EndsPhrase(before->character, piece.character))))) {
            breakAt = i;
            widthToBreak = layout.widths.back();
        }
        bool newLine = piece.character == '\n';
        if (!newLine && piece.character != ' ' && x + advance > width && breakAt > lineStart) {
            // What follows the last break goes to the next line, this piece included.
            float shift = breakAt < i ? layout.pieces[breakAt].start : x;
            layout.widths.back() = widthToBreak;
            layout.widths.push_back(0);
            for (size_t moved = breakAt; moved < i; ++moved) {
                layout.pieces[moved].start -= shift;
                layout.pieces[moved].x -= shift;
                layout.pieces[moved].line = int(layout.widths.size()) - 1;
            }
            x -= shift;
            lineStart = breakAt;
        }
        piece.start = x;
        piece.x = x + inset;
        piece.line = int(layout.widths.size()) - 1;
        x += advance;
        if (newLine) {
            layout.widths.push_back(0);
            x = 0;
            lineStart = breakAt = i + 1;
        } else if (piece.character != ' ') {
            layout.widths.back() = x;
        }
    }
}

const Label::Layout& Label::Arranged() const {
    if (m_room != Owner().Size()) {
        m_room = Owner().Size();
        m_layout.pieces = Parse();
        if (FitInto(m_room) && m_layout.widths.size() > 1 && (m_across == Across::Centre || LeavesLittle()))
            Balance(m_room.x, m_layout.breaks);
    }
    return m_layout;
}

// A last word on a line of its own looks lost, wherever lines begin.
bool Label::LeavesLittle() const {
    constexpr float kLittle = 0.3f;
    return m_text.find('\n') == m_text.npos && m_layout.widths.back() < kLittle * *std::ranges::max_element(m_layout.widths);
}

// Centred lines read best when they are much the same length: the narrowest room that needs no more of them.
void Label::Balance(float wide, Breaks breaks) const {
    size_t lines = m_layout.widths.size();
    float size = m_layout.size, narrow = 0;
    for (int i = 0; i < 6; ++i) {
        float middle = (narrow + wide) / 2;
        Arrange(m_layout, size, middle, breaks);
        (m_layout.widths.size() > lines ? narrow : wide) = middle;
    }
    Arrange(m_layout, size, wide, breaks);
}

// False when there is too little room: lines may be too many then, and words are broken that are wider than it.
bool Label::FitInto(Vec2 room) const {
    constexpr float kEndless = 1e9f;
    auto fits = [&] {
        float widest = *std::max_element(m_layout.widths.begin(), m_layout.widths.end());
        float height = float(m_layout.widths.size()) * m_layout.size * kLineHeight;
        // A single line may be as high as its letters: boxes are often drawn tightly around them.
        return widest <= room.x + 0.5f && (height <= room.y + 0.5f || m_layout.widths.size() == 1);
    };
    const float wanted = Readable(m_size, Owner()), least = std::min(wanted, kSmallest);
    Arrange(m_layout, wanted, m_wrap && room.x > 0 ? room.x : kEndless);
    if (room.x <= 0)
        return false;
    bool hasPhrases = std::any_of(m_layout.pieces.begin(), m_layout.pieces.end(),
                                  [](const Piece& piece) { return IsCjk(piece.character); });
    if ((!m_wrap || !hasPhrases || m_layout.widths.size() == 1) && fits())
        return true;
    if (!m_wrap) {
        float widest = *std::max_element(m_layout.widths.begin(), m_layout.widths.end());
        Arrange(m_layout, std::max(least, wanted * room.x / widest * 0.995f), kEndless);
        if (fits())
            return true;
    }
    auto wraps = [&](float size, float width) {
        if (hasPhrases) {
            Arrange(m_layout, size, width, Breaks::Phrases);
            if (fits())
                return true;
        }
        Arrange(m_layout, size, width);
        return fits();
    };
    // A long word is better small than broken, and a last letter better a little smaller than alone.
    constexpr float kForWholeWords = 0.75f, kForCompany = 0.85f;
    // Japanese has no blanks between its words: only its phrases tell where they end.
    bool hasKana = std::any_of(m_layout.pieces.begin(), m_layout.pieces.end(), [](const Piece& piece) { return IsHiragana(piece.character); });
    for (float size = wanted; hasKana && size >= std::max(least, wanted * kForCompany); size -= 1) {
        Arrange(m_layout, size, room.x, Breaks::Phrases);
        if (fits() && !LeavesOneAlone(m_layout))
            return true;
    }
    for (float size = wanted; size >= least * kForWholeWords; size -= 1) {
        if (!wraps(size, room.x))
            continue;
        if (!LeavesOneAlone(m_layout))
            return true;
        for (float smaller = size - 1; smaller >= size * kForCompany; smaller -= 1)
            if (wraps(smaller, room.x) && !LeavesOneAlone(m_layout))
                return true;
        return wraps(size, room.x - size) || wraps(size, room.x);  // with one more on its line
    }
    Arrange(m_layout, least, room.x);
    if (*std::max_element(m_layout.widths.begin(), m_layout.widths.end()) > room.x + 0.5f)
        Arrange(m_layout, least, room.x, Breaks::Anywhere);
    return false;
}

Vec2 Label::TextSize() const {
    const Layout& layout = Arranged();
    return {*std::max_element(layout.widths.begin(), layout.widths.end()),
            float(layout.widths.size()) * layout.size * kLineHeight};
}

Rect Label::TextBox() const {
    const Layout& layout = Arranged();
    const Rect box = Owner().Box();
    Vec2 text = TextSize();
    // Pictures are higher than letters: where there is room, none reaches into the line above.
    const float lines = float(layout.widths.size());
    if (lines > 1 && std::ranges::any_of(layout.pieces, [](const Piece& piece) { return !piece.picture.empty(); }))
        text.y = std::clamp(box.h, text.y, lines * layout.size * kPictureHeight);
    const float fromLeft = 0.5f * float(m_across), fromTop = 0.5f * float(m_along);  // parts of the room that is left
    return {box.x + (box.w - text.x) * fromLeft, box.y + (box.h - text.y) * (1 - fromTop), text.x, text.y};
}

int Label::LineCount() const { return int(Arranged().widths.size()); }

void Label::Paint(Painter& painter) {
    const Layout& layout = Arranged();
    constexpr float kLargest = 400;
    float scale = std::min(painter.pixels, kLargest / layout.size);
    int pixels = std::max(1, int(std::lround(layout.size * scale)));
    const Rect text = TextBox();
    const float lineHeight = text.h / float(layout.widths.size()), top = text.y + text.h;
    float letters = (Glyphs::Ascent() + Glyphs::Descent()) * layout.size;
    auto place = [&](const Piece& piece) {
        const float left = text.x + (text.w - layout.widths[size_t(piece.line)]) * 0.5f * float(m_across);
        float base = top - lineHeight * float(piece.line) - (lineHeight - letters) / 2 - Glyphs::Ascent() * layout.size;
        return Vec2(left + piece.x, base);
    };
    // Base lines lie on whole pixels, letters on one of a few places between two: each is as sharp as it was drawn.
    auto draw = [&](const Piece& piece, int outline, Color color, float below = 0) {
        if (piece.character <= ' ')
            return;
        Vec2 pen = place(piece) * scale;
        int across = int(std::lround(pen.x * Glyphs::kSteps));
        int step = across & (Glyphs::kSteps - 1);
        const Glyph& glyph = Glyphs::Get(piece.character, pixels, step, outline);
        float x = float((across - step) / Glyphs::kSteps) + glyph.box.x;
        float y = float(std::lround(pen.y - below * scale)) + glyph.box.y;
        painter.Draw(glyph.place, {x / scale, y / scale, glyph.box.w / scale, glyph.box.h / scale},
                     glyph.coloured ? Color().WithAlpha(color.a / 255.f) : color);
    };
    // All shadows and rims first, so that none lies over a letter.
    int rim = std::min(int(std::lround(m_rimWidth * scale * Glyphs::kSteps)), 255);
    if (m_shadowBelow != 0)
        for (const Piece& piece : layout.pieces)
            draw(piece, rim, m_shadow, m_shadowBelow);
    if (rim > 0)
        for (const Piece& piece : layout.pieces)
            draw(piece, rim, m_rim.WithAlpha(m_rim.a / 255.f * piece.color.a / 255.f));
    for (const Piece& piece : layout.pieces) {
        draw(piece, 0, piece.color);
        const Picture* picture = piece.picture.empty() ? nullptr : Pictures::Find(piece.picture, painter.shade);
        if (!picture)
            continue;
        Vec2 pen = place(piece);
        float side = layout.size * kPictureHeight;
        float below = pen.y + layout.size * kLettersMiddle - side / 2;
        painter.Draw(*picture, {pen.x, below, side * picture->size.x / picture->size.y, side});
    }
}
