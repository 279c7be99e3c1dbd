#pragma once

#include "engine/core/Component.h"

// Tells that something waits behind a button: it beats like a heart for as long as it is shown.
class RedPoint : public Component {
public:
    void OnShow() override;
    void OnHide() override;

    // Of many only the most pressing are lit beside the map: what can wait, anything else, what is gone tomorrow. The time that
    // a button shows tells by itself.
    enum Pressing { CanWait, Waits, EndsToday };
    Pressing Now() const;

    Pressing pressing = Waits;
};
