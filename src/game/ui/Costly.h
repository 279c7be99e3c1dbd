#pragma once

#include "engine/core/Component.h"

// On a button that nobody should hit by mistake, since it costs money, an account, or gems that it doesn't show: a tap too many
// never reaches it. One that shows its price in gems needs no more than that.
class Costly : public Component {
public:
    static bool HasGemPrice(const Object& button);
};
