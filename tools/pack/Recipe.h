#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The options behind a layer's source: "(s=0.6 flip ground=snow)". Those of place and colour hold for every layer, the
// others are read by the drawing that the layer names.
class Options {
public:
    explicit Options(std::string_view text = {});
    bool Has(std::string_view name) const { return m_values.contains(name); }
    std::string_view Text(std::string_view name, std::string_view otherwise = {}) const;
    float Number(std::string_view name, float otherwise) const;
    bool Any() const { return !m_values.empty(); }
    const std::map<std::string, std::string, std::less<>>& All() const { return m_values; }

private:
    std::map<std::string, std::string, std::less<>> m_values;
};

struct RecipeLayer {
    std::string kind;  // "set", "svg", "draw" or "pic"
    std::string source;
    Options options;
};

// "1f337(s=0.6) + svg:badge". Throws where that can't be read.
std::vector<RecipeLayer> ReadLayers(std::string_view text);

// One row of content/pictures/*.csv: what a picture of the game is made of.
struct Recipe {
    std::string name, text, group;
    int size = 0;       // pixels of the longer side
    float rim = 0;      // width of a white line around it, in pixels
    std::string place;  // file and line, for messages
    std::vector<RecipeLayer> layers;
};

// All recipes by name. Faults are added to `faults`, each with file and line.
using Recipes = std::map<std::string, Recipe, std::less<>>;
Recipes ReadRecipes(const std::string& folder, std::vector<std::string>& faults);
