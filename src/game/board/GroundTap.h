#pragma once

#include "engine/core/Math.h"
#include "game/core/Hook.h"

struct Touch;

// The finger that has just tapped ground on which nothing stands, and over which nothing hears taps, or none. Nobody taps who carries
// something, and the magnets mean things alone.
const Touch* GroundTap();
// Also where something over it does, which answers that way.
const Touch* TappedGround();
inline Hook<bool(Vec3 world)> overGround;
