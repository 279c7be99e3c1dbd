#pragma once

#include <string>

#include "engine/core/Component.h"

// A button that does nothing but open a dialog, by the name of its opener.
class Door : public Component {
public:
    void OpenDoor(const std::string& opener);
};
