#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/draw/Visual.h"

// Text in its object's rectangle, which it never leaves: it shrinks first, then it wraps. It may hold
// <color=#E22727>coloured</color> parts and pictures of items, <sprite name="2015">.
class Label : public Visual {
public:
    enum class Across { Left, Centre, Right };
    enum class Along { Top, Middle, Bottom };

    const std::string& GetText() const { return m_text; }
    void SetText(const std::string& text);
    // Text of other players: shown as it is, whatever it looks like.
    void SetPlainText(const std::string& text);

    float FontSize() const { return m_size; }
    void SetFontSize(float units);
    void SetColor(Color color);
    // A rim around the letters; width 0 takes it away.
    void SetOutline(Color color, float width);
    // A soft copy below, so many units down.
    void SetShadow(Color color, float below);
    void SetAlign(Across across, Along along);
    // Whether longer texts break into lines at the size asked for, rather than shrink on one line.
    void SetWrap(bool wrap);

    // The size that the text takes now, in units.
    Vec2 TextSize() const;
    // Where it stands, in its object's units.
    Rect TextBox() const;
    // The letters' size after the text has shrunk to its room.
    float ShownSize() const { return Arranged().size; }
    int LineCount() const;

    Signal<> changed;  // its text, or its letters' size

    // Whose picture stands for an item's name in a text; the game knows.
    static void SetSpriteNames(std::function<std::string(const std::string&)> names);

protected:
    void Paint(Painter& painter) override;
    bool IsExact() const override { return true; }

private:
    struct Piece {
        char32_t character = 0;
        std::string picture;  // instead of a character
        Color color;
        float start = 0;      // of its room on the line
        float x = 0;          // where it is drawn
        int line = 0;
    };
    // Where a line may end: Chinese and Japanese between phrases, as one would speak, or between any two characters.
    enum class Breaks { Phrases, Words, Anywhere };
    struct Layout {
        std::vector<Piece> pieces;
        std::vector<float> widths;  // of the lines
        float size = 0;             // after shrinking
        Breaks breaks = Breaks::Words;
    };

    void Change(const std::string& text, bool plain);
    std::vector<Piece> Parse() const;
    static bool IsClock(const std::vector<Piece>& pieces);
    void Arrange(Layout& layout, float size, float width, Breaks breaks = Breaks::Words) const;
    const Layout& Arranged() const;
    bool FitInto(Vec2 room) const;
    bool LeavesLittle() const;
    void Balance(float wide, Breaks breaks) const;

    std::string m_text;
    bool m_plain = false;
    float m_size = 20;
    Color m_color;
    Color m_rim{0x6B, 0x3F, 0x1D};
    float m_rimWidth = 0;
    Color m_shadow;
    float m_shadowBelow = 0;
    Across m_across = Across::Centre;
    Along m_along = Along::Middle;
    bool m_wrap = false;

    mutable Layout m_layout;
    mutable Vec2 m_room{-1, -1};  // for which the layout was made
};
