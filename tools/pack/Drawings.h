#pragma once

#include <span>
#include <string_view>

#include "Picture.h"
#include "Recipe.h"

// What no picture set has is drawn by code: controls, signs, effects, the ground of the land.
struct Drawing {
    std::string_view name;
    Picture (*draw)(const Options& options);
};

std::span<const Drawing> SignDrawings();
std::span<const Drawing> EffectDrawings();
std::span<const Drawing> WorldDrawings();
std::span<const Drawing> CarrierDrawings();

// Buttons, panels and cells share one build and differ by a row of a table. False where the name isn't in it.
bool DrawControl(std::string_view name, Picture& picture);

// Throws where there is no drawing of that name.
Picture Draw(std::string_view name, const Options& options);
