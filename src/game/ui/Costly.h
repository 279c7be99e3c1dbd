#pragma once

#include "engine/core/Component.h"

// On a button that nobody should hit twice, or by mistake, and that doesn't show a price: it costs money, an account or the language,
// or its second tap undoes the first. SecondTap takes it for dear.
class Costly : public Component {};
