#pragma once

#include <string>
#include <string_view>

// Takes the first character off a text. A broken one counts as U+FFFD and takes one byte.
char32_t NextCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
int CharacterCount(std::string_view text);
// The text on one line, with U+FFFD in place of what is broken.
std::string Mended(std::string_view text);
