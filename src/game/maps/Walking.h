#pragma once

#include <string>

#include "engine/anim/Figure.h"

// Whoever goes up a map is seen from behind, if somebody has drawn that: the figure "NAME_away". Who stands looks at us.
void PlayOnTheWay(Figure& body, Vec3 way, const std::string& clip, bool loop = true);
void PlayStanding(Figure& body, const std::string& clip, bool loop = true);
