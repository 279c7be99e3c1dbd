#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// Lower-case hexadecimal texts.
std::string Md5(std::string_view text);
std::string Sha256(std::string_view text);
// Proves that whoever knows the secret said these words. The first tells what they are for: a proof of one thing is none
// of another.
std::string Sign(std::string_view secret, std::initializer_list<std::string_view> words);
// Unguessable: so many random bytes.
std::string RandomHex(int bytes);
// Takes the same time wherever the texts differ.
bool SameSecret(std::string_view a, std::string_view b);
