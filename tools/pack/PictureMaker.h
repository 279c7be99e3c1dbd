#pragma once

#include <cstdint>
#include <string>

#include "Picture.h"
#include "Recipe.h"

// "#rrggbb". Throws where that is something else.
Color ReadColor(std::string_view text);
// Shades, hue, saturation, brightness, tint and alpha, as the options say.
void Recolor(Raster& raster, const Options& options);

// Makes pictures from recipes: finds the sources and lays the layers over each other. A recipe that names one drawing
// and nothing else gives that drawing as it is, with its own size and borders.
class PictureMaker {
public:
    PictureMaker(const Recipes& recipes, std::string setFolder, std::string svgFolder, uint64_t start)
        : m_recipes(recipes), m_set(std::move(setFolder)), m_svg(std::move(svgFolder)), m_start(start) {}

    // Changes with anything that the picture is made from. Throws where a source is missing.
    uint64_t Mark(const Recipe& recipe, int depth = 0) const;
    Picture Make(const Recipe& recipe) const;

private:
    std::string File(const RecipeLayer& layer) const;
    const Recipe& Other(const RecipeLayer& layer, int depth) const;
    Raster Source(const RecipeLayer& layer, int size, int depth) const;
    Picture Layers(const Recipe& recipe, int size, int depth) const;

    const Recipes& m_recipes;
    std::string m_set, m_svg;
    uint64_t m_start;
};
