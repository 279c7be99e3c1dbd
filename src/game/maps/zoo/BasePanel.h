#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// A panel of the zoo: an ordinary dialog that tells its opener when it has gone. Who leaves the zoo meanwhile finds
// all as it is saved.
//     ZooMainUI::Open("ZooHabitatPanel", type, [] { … });
class BasePanel : public BaseDialog {
public:
    void OnDestroy() override;

    std::function<void()> hideCall;
};
