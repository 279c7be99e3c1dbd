#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

// The attributes of an element as its widget reads them. What nobody asks for is a mistake that the check tells.
class Attributes {
public:
    virtual ~Attributes() = default;
    virtual bool Has(const char* name) const = 0;
    virtual std::string Text(const char* name, const std::string& otherwise = "") const = 0;
    float Number(const char* name, float otherwise = 0) const;
    int Whole(const char* name, int otherwise = 0) const { return int(Number(name, float(otherwise))); }
    bool Truth(const char* name, bool otherwise = false) const;
    Vec2 Pair(const char* name, Vec2 otherwise = {}) const;  // "3,4"
    Color Colour(const char* name, Color otherwise = {}) const;
};

// Screens, widgets and board items as designers write them: content/layouts/NAME.xml, an element a widget.
// CONTRIBUTING.md and content/layouts/README.md tell the format.
class Layouts {
public:
    // Builds a layout and shows it under the parent in one go. None, with one warning, when there is no such layout.
    static Object* Create(const std::string& name, Object* parent = nullptr);
    static std::unique_ptr<Object> Build(const std::string& name);
    static bool Exists(const std::string& name);
    // Scenes are the same, from content/scenes; each of their top elements becomes a top object.
    static bool BuildScene(const std::string& name);
    static bool SceneExists(const std::string& name);
    // The pictures that a scene shows from its beginning.
    static std::vector<std::string> PicturesOf(const std::string& scene);

    // The text behind a number that stands in a layout.
    static void SetTexts(std::function<std::string(int)> texts);
    static std::string TextOf(const std::string& textOrNumber);
    // Everything wrong with a layout, a line each: unknown elements, attributes, scripts, operations and references.
    static std::vector<std::string> Check(const std::string& name);
    static std::vector<std::string> All();
    static void Forget();

    // A widget brings its element: layouts write <image …>, and this fills the new object.
    using Element = std::function<void(Object&, const Attributes&)>;
    static bool AddElement(const char* name, Element element);
};
