#pragma once

#include <string>

// The language that the game speaks. The game has codes of its own for its ten, phones have others.
class Language {
public:
    // From now on, and at every start
    static void Choose(const std::string& code);
    // The one that is stored, or English.
    static void Recall();
};
