/*
 * Energy stays useful below kPlenty, or until all land is open.
 */
#include "game/land/LandPrice.h"

#include "game/core/GameData.h"
#include "game/core/rows/LandRows.h"

bool LandPrice::IsEnergyOfUse() { return GameData::Instance().playInfo->nengLiang < kPlenty || !LandRows::AllMapIsOpen(); }
