#pragma once

#include <string>

#include "engine/core/Object.h"

// A task, an order or anything else that waits in a world, as a round token: grey while something is missing, golden when
// it can be taken, green when it is done. Dots may lead from it to what it is about. In the template "token".
class Token : public Component {
public:
    enum State { Missing, Ready, Done };

    void OnCreate() override;
    // Under it stands what a tap does, a language text or 0.
    void Show(const std::string& icon, State state, const std::string& worth = {}, int act = 0);

    std::string to;  // "-120,40": where its dots lead, counted from here
};
