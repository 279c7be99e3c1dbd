#pragma once

#include "game/board/RipeningItem.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/SpentItem.h"

// Something that has a present for the player once a day, for so many days. When it has given them all, it can be traded
// for something of use.
class DailyItem : public RipeningItem<ItemPrefaScript> {
public:
    void ClickPrefaItem() override;
    bool CanBeTraded() const { return Remembers() && IsSpent(); }

protected:
    // What waits to be taken; nothing before the day is over.
    virtual std::string Present() const = 0;
    virtual bool IsSpent() const = 0;
    virtual void Taken() = 0;
    // Explains what it gives.
    virtual void ShowPresents() const = 0;
    virtual void ExplainSpent() const { SpentItem::Explain(*this); }

    std::vector<std::string> Ripe() const override;
    void Taken(std::vector<std::string>) override { Taken(); }
    void TappedAtRest() override;
    void ShowRest() override;
};
