/*
 * Counts the zeros in firstImPage; each entry with another value means one page fewer.
 */
#include "game/ui/ScrollPage.h"

#include <algorithm>

#include "game/core/GameData.h"

COMPONENT(ScrollPage, Pages);

int ScrollPage::Count() const {
    const auto& bought = GameData::Instance().playInfo->firstImPage;
    return int(std::count(bought.begin(), bought.end(), 0));
}
