#pragma once

#include <string>

// Values that their owners keep in the store by themselves travel in the cloud document, too. Those that every player has are
// listed in PlayerPrefsInfo.cpp; an owner whose keys are made up on the way tells of each when it is first written.
class Travelling {
public:
    static void Add(const std::string& key);
};
