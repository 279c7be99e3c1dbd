#pragma once

#include "game/ui/Pages.h"

// The pages of the first purchase's offers: as many can be reached as it still has.
class ScrollPage : public Pages {
protected:
    int Count() const override;
};
