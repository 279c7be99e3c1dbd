#pragma once

#include <string>

#include "engine/core/Object.h"

// The one thing to do in a world, in the template "act", with how much of it there is to use. It is green as long as that can be done,
// and blue when it only leads to where it comes from.
class ActButton : public Component {
public:
    void Show(int text, const std::string& icon, int count);
};
