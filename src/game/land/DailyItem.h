#pragma once

#include "game/land/ItemPrefaScript.h"

// Something that has a present for the player once a day, for so many days. It shows the present; a tap takes it. When it
// has given them all, it can be traded for something of use. What it remembers goes where it goes.
class DailyItem : public ItemPrefaScript {
public:
    void OnShow() override { Start(WatchTheDay()); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;

protected:
    void Built() override;
    void ShowPresent();

    // Finds its record, or begins one.
    virtual void Remember() = 0;
    virtual bool Remembers() const = 0;
    // What waits to be taken; nothing before the day is over.
    virtual std::string Present() const = 0;
    virtual bool IsSpent() const = 0;
    virtual void Taken() = 0;
    // Explains what it gives.
    virtual void ShowPresents() const = 0;

private:
    Task WatchTheDay();
    void Take(const std::string& present);
};
