/*
 * Reads the player's gold and zuanShi, and gives 0 for a negative balance.
 */
#include "game/core/ShownMoney.h"

#include <algorithm>

#include "game/core/GameData.h"

int ShownMoney::Coins() { return std::max(0, GameData::Instance().UIInfo.gold); }
int ShownMoney::Gems() { return std::max(0, GameData::Instance().UIInfo.zuanShi); }
