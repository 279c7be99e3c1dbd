#pragma once

#include <string>
#include <string_view>

// A text that stands for a value in a layout. Where a number is wanted it is one to its end, or a ValueError.
struct Written {
    std::string text;
};

// Whether it is one to its end: "0,5" and "1O" aren't. Blanks around it don't matter.
bool IsNumber(std::string_view text);
