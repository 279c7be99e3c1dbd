#pragma once

#include <string>

// "0.5" as the player's language writes it, with a point or a comma.
std::string Decimal(const std::string& number);
