#pragma once

#include "game/board/OrdinaryItem.h"

// An ordinary item of an island. What is built there costs the island's stamina and needs nobody to be sent.
class IsolaItem : public OrdinaryItem {
protected:
    int SiteStamina() const override { return m_itemInfo->eatExp; }
    bool NeedsWorker() const override { return false; }
};
