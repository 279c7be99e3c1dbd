#include "engine/core/Elements.h"

#include <charconv>
#include <cmath>
#include <map>

#include "engine/core/Strings.h"

// A number is one to its end: "0.5m" and "O.5" aren't.
float Attributes::Read(const char* name, std::string_view number) const {
    number = Trim(number);
    double value = 0;
    const char* end = number.data() + number.size();
    if (auto read = std::from_chars(number.data() + number.starts_with('+'), end, value); read.ptr != end || read.ec != std::errc())
        IsNoNumber(name);
    return float(value);
}

float Attributes::Number(const char* name, float otherwise) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : Read(name, text);
}

bool Attributes::Truth(const char* name, bool otherwise) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : text == "1" || text == "true";
}

Vec2 Attributes::Pair(const char* name, Vec2 otherwise) const {
    const std::string text = Text(name);
    if (text.empty())
        return otherwise;
    auto parts = Split(text, ',');
    if (parts.size() == 1)
        parts.push_back(parts[0]);
    const Vec2 pair(Read(name, parts[0]), Read(name, parts[1]));
    // "0,5" is meant as one number: a corner or a mirror takes no more than 1.
    if (IsInt(parts[0]) && IsInt(parts[1]) && parts[0] != parts[1] && std::abs(pair.y) > 1)
        IsNoNumber(name);
    return pair;
}

Color Attributes::Colour(const char* name, Color otherwise) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : Color::Hex(text);
}

// Made when the first widget asks for it: that is before the game starts.
static std::map<std::string, Elements::Fill>& All() {
    static std::map<std::string, Elements::Fill> elements;
    return elements;
}

bool Elements::Add(const char* name, Fill fill) { return All().emplace(name, std::move(fill)).second; }

const Elements::Fill* Elements::Find(const std::string& name) {
    auto at = All().find(name);
    return at == All().end() ? nullptr : &at->second;
}
