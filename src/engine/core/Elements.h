#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

class Object;

// The attributes of an element as its widget reads them. What nobody asks for is a mistake that the check tells.
class Attributes {
public:
    virtual ~Attributes() = default;
    virtual std::string Text(const char* name, const std::string& otherwise = "") const = 0;
    bool Has(const char* name) const { return !Text(name).empty(); }
    float Number(const char* name, float otherwise = 0) const;
    int Whole(const char* name, int otherwise = 0) const { return int(Number(name, float(otherwise))); }
    bool Truth(const char* name, bool otherwise = false) const;
    Vec2 Pair(const char* name, Vec2 otherwise = {}) const;  // "3,4"
    Color Colour(const char* name, Color otherwise = {}) const;
    // What can't be meant is told by the check: `hidden="yes" is neither 1 for yes nor 0 for no`.
    virtual void Doubt(const char* /*name*/, const char* /*what*/) const {}

private:
    float Read(const char* name, std::string_view number) const;
};

// What layouts are made of. A widget brings its element: layouts write <figure …>, and this fills the new object.
class Elements {
public:
    using Fill = std::function<void(Object&, const Attributes&)>;
    static bool Add(const char* name, Fill fill);
    static const Fill* Find(const std::string& name);
};
