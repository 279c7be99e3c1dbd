#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Numbers and texts, always with a decimal point, whatever the system's locale.

// A text that doesn't begin with a number gives 0; blanks around it don't matter.
int ToInt(std::string_view text);
int64_t ToInt64(std::string_view text);
double ToDouble(std::string_view text);
bool IsInt(std::string_view text);
// The shortest text that reads back as the same number: 4.99, 6, 6.5.
std::string ToText(double value);
std::string ToText(float value);
std::string ToText(int value);
std::string ToText(int64_t value);

// "a;b;;c" at ";" gives "a", "b", "", "c"; an empty text gives one empty piece.
std::vector<std::string> Split(std::string_view text, char at);
std::string Join(const std::vector<std::string>& pieces, std::string_view with);
std::string Replace(std::string text, std::string_view what, std::string_view with);
std::string_view Trim(std::string_view text);
