#include "engine/core/Elements.h"

#include <map>

#include "engine/core/Strings.h"

float Attributes::Number(const char* name, float otherwise) const {
    const std::string text = Text(name);
    return text.empty() ? otherwise : float(ToDouble(text));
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
    float x = float(ToDouble(parts[0]));
    return {x, parts.size() > 1 ? float(ToDouble(parts[1])) : x};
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
