#pragma once

#include <string>
#include <string_view>

// Lower-case hexadecimal texts.
std::string Md5(std::string_view text);
std::string Sha256(std::string_view text);
std::string Hmac(std::string_view key, std::string_view text);
// Unguessable: so many random bytes.
std::string RandomHex(int bytes);
// Takes the same time wherever the texts differ.
bool SameSecret(std::string_view a, std::string_view b);
