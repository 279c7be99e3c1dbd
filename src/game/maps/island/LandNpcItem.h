#pragma once

#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/LandActivityInfo.h"
#include "game/maps/island/LandPerson.h"

struct LandExChangeTaskInfo;

// One of an island's two traders. They always want something, and give something for it; then they want something else.
class LandNpcItem : public LandPerson {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    int TapHint() const override;
    void ClickTips() override;
    // Takes what they want, and gives for it. Nothing happens while it isn't all there.
    void StartExchange();

    int Trader() const;  // the first or the second
    bool Owes() const;   // what they give, as long as there was no room for it
    static LandNpcItem* Find(int trader);

protected:
    Needs NeedsNow() const override;
    bool Invites() const override;
    void ShowNeeds() override;
    void Answer() override { ClickTips(); }
    std::string Title() const override { return IslandTasks::NameOf(Trader()); }

private:
    Rec<NpcExchangTask> Task() const;
    void DropItem();
};
