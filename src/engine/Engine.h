#pragma once

// The engine's everyday headers, precompiled for the game.
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Visual.h"
#include "engine/input/Touch.h"
