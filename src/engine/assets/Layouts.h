#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

// Screens, widgets and board items as designers write them: content/layouts/NAME.xml, an element a widget.
// CONTRIBUTING.md and content/layouts/README.md tell the format.
class Layouts {
public:
    // Builds a layout and shows it under the parent in one go. When it can't be built there is a warning, and an empty object
    // of its name: whoever looks for something in that ends there, and all else goes on.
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
    // Everything wrong with a layout, a line each: unknown elements, attributes, scripts, pictures, operations and references.
    static std::vector<std::string> Check(const std::string& name);
    // Each layout and scene tells the same when it is first built.
    static inline bool checks = false;
    static std::vector<std::string> All();
    static void Forget();
};
