/*
 * Registers the island's item component with OrdinaryItem as its base.
 */
#include "game/island/IsolaItem.h"

COMPONENT(IsolaItem, OrdinaryItem);
