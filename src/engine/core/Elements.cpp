/*
 * Turns attribute texts into typed values and keeps the table of functions that fill elements, by
 * element name. The readers fetch their text through Text() and give the caller's default back
 * when it is empty. A text that makes no sense goes to Doubt(), which doesn't stop the reading: a
 * value is still returned.
 */
#include "engine/core/Elements.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>

#include "engine/core/Strings.h"
#include "engine/core/Written.h"

float Attributes::Read(const char* name, std::string_view number) const {
    if (!IsNumber(number))
        Doubt(name, "is no number");
    return float(ToDouble(number));
}

float Attributes::Number(const char* name, float otherwise) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : Read(name, text);
}

bool Attributes::Truth(const char* name, bool otherwise) const {
    const std::string text = Text(name);
    if (text.empty())
        return otherwise;
    const bool isTrue = text == "1" || text == "true";
    if (!isTrue && text != "0" && text != "false")
        Doubt(name, "is neither 1 for yes nor 0 for no");
    // Whatever was doubted counts as false, so "yes" gives false.
    return isTrue;
}

Vec2 Attributes::Pair(const char* name, Vec2 otherwise) const {
    const std::string text = Text(name);
    if (text.empty())
        return otherwise;
    auto parts = Split(text, ',');
    const float x = Read(name, parts[0]);
    // A single number serves for both: "3" gives {3, 3}.
    if (parts.size() == 1)
        return {x, x};
    const float y = Read(name, parts[1]);
    // "0,5" is meant as one number: a corner or a mirror takes no more than 1.
    if (IsInt(parts[0]) && IsInt(parts[1]) && std::abs(y) > 1)
        Doubt(name, "is no number");
    return {x, y};
}

static bool IsColour(std::string_view text) {
    auto isDigit = [](unsigned char c) { return std::isxdigit(c); };
    // The sign and six or eight hex digits. The lambda takes unsigned char because isxdigit is
    // undefined for negative values.
    return text.starts_with('#') && (text.size() == 7 || text.size() == 9) && std::ranges::all_of(text.substr(1), isDigit);
}

Color Attributes::Colour(const char* name, Color otherwise) const {
    const std::string text = Text(name);
    if (text.empty())
        return otherwise;
    if (!IsColour(text))
        Doubt(name, "is no colour such as #FFE08A");
    return Color::Hex(text);
}

// Made when the first widget asks for it: that is before the game starts.
static std::map<std::string, Elements::Fill>& All() {
    static std::map<std::string, Elements::Fill> elements;
    return elements;
}

// The first fill under a name stays; a second one is dropped and false returned.
bool Elements::Add(const char* name, Fill fill) { return All().emplace(name, std::move(fill)).second; }

const Elements::Fill* Elements::Find(const std::string& name) {
    auto at = All().find(name);
    // The pointer stays good while more elements are added, as a std::map doesn't move its
    // entries.
    return at == All().end() ? nullptr : &at->second;
}
