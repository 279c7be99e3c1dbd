#pragma once

#include <string>

class Object;

// Tables, letters and costumes name pictures, too: one that would be drawn and isn't there is told, once for each.
void TellMissing(const std::string& picture, const Object& owner);
