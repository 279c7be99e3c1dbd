#pragma once

#include "game/events/stars/StarEvent.h"
#include "game/ui/BaseDialog.h"

// Tells what the running star event is about.
class ContestPanel : public BaseDialog {
public:
    void InitUI() override;

    // Its dialogs have a host and a land of their own.
    static void ShowWorld(const StarEvent::Kind& kind, const Object& view);
    // A line that says what earns stars
    static std::string Describe(const StarEvent::Kind& kind);
};
