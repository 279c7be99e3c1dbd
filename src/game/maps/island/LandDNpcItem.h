#pragma once

#include "game/maps/island/IslandPeople.h"
#include "game/maps/island/LandActivityInfo.h"
#include "game/maps/island/LandPerson.h"

struct ExchangNpcInfo;

// Somebody who stands on an island and wants things, from the board or out of the bag. Whoever has them all hands them
// over with a tap on the wish, or on what they say about it. Some give something for it and stay, others go and leave something behind; the land around them opens.
class LandDNpcItem : public LandPerson {
public:
    void OnFirstFrame() override { IslandPeople::UpdateWaiting(Board()); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    int TapHint() const override;
    void GoBackWork();
    void ClickTips() override;
    void ClickNeed(int itemId) override;

protected:
    void ShowLook() override;
    Needs NeedsNow() const override;
    int Have(const std::string& itemId) const override;
    void ShowNeeds() override;
    void Answer() override;

private:
    bool IsDone() const;
    bool Asks() const { return !landNpcInfo && !m_tileInfo->limit && !IsDone(); }
    void Talk();
    void LeadTo(const std::string& itemId) const;
    void NpcExhcange();
    void DropItem();

    Rec<ExchangNpcInfo> exchangNpcInfo;
    Rec<LandNpcInfo> landNpcInfo;  // what is still owed
};
