#pragma once

#include <string_view>

#include "Brush.h"
#include "Dice.h"

enum class Underfoot { Flowers, Grass, Leaves, Snow, Cobbles, Shells, Furrows };

// A place under the sky. 0 is no colour: there is none of it.
struct Outdoors {
    std::string_view name;
    uint32_t sky[3] = {};  // from the top to the horizon
    uint32_t sun = 0;      // its glow
    bool stars = false, moon = false;
    float horizon = 0;     // part of the height; 0 is the usual one
    uint32_t hills[2] = {}, sea[2] = {}, trunks[2] = {}, planks[2] = {}, ground[2] = {};
    Underfoot bits = Underfoot::Flowers;
    uint32_t falls = 0, floats = 0;  // through the air
    uint32_t light = 0;              // over all, and how deep
    float deep = 0;
    bool rays = false;

    bool IsClouds() const { return !hills[0] && !sea[0]; }
};

const Outdoors* FindOutdoors(std::string_view name);
void DrawOutdoors(Raster& raster, const Outdoors& place);

void DrawHill(Brush& brush, float y, float dip, Color above, Color below);
void DrawPuff(Brush& brush, Vec2 middle, float radius, Color color);
