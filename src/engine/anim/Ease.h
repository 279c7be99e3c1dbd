#pragma once

#include "engine/anim/Tween.h"

// The way's part that is behind after this part of the time; both run from 0 to 1.
float Eased(Ease ease, float part);
