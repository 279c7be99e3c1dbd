#include "engine/core/Elements.h"

#include <map>

#include "engine/core/Strings.h"

float Attributes::Number(const char* name, float otherwise) const {
    return Has(name) ? float(ToDouble(Text(name))) : otherwise;
}

bool Attributes::Truth(const char* name, bool otherwise) const {
    return Has(name) ? Text(name) == "1" || Text(name) == "true" : otherwise;
}

Vec2 Attributes::Pair(const char* name, Vec2 otherwise) const {
    if (!Has(name))
        return otherwise;
    auto parts = Split(Text(name), ',');
    float x = float(ToDouble(parts[0]));
    return {x, parts.size() > 1 ? float(ToDouble(parts[1])) : x};
}

Color Attributes::Colour(const char* name, Color otherwise) const {
    return Has(name) ? Color::Hex(Text(name)) : otherwise;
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
