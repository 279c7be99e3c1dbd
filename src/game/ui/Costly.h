#pragma once

#include "engine/core/Component.h"

// On a button that nobody should hit by mistake, since it costs money, an account or the language, and doesn't show that as a price:
// it answers no tap that follows another one (SecondTap). One that shows its price needs no more than that.
class Costly : public Component {};
