#pragma once

#include "game/core/Tables.h"
#include "game/core/rows/LanguageInfo.h"

// All texts in one language, read anew: whoever asks keeps them, and the others take no memory.
Dict<int, std::string> TextsIn(std::string LanguageInfo::*language);
