#pragma once

#include "game/maps/island/LandActivityInfo.h"
#include "game/maps/island/LandPerson.h"

struct ExchangNpcInfo;

// Somebody who stands on an island and wants things, from the board or out of the bag. Whoever has them all hands them
// over with a tap on the wish, or on what they say about it. Some give something for it and stay, others go and leave something behind; the land around them opens.
class LandDNpcItem : public LandPerson {
public:
    // As the table of island people has them. When the last one of the first two kinds goes, what has waited for that
    // changes (families 2017 and 2018). The last one comes when nobody else is left who goes.
    enum Type { First = 1, Second = 2, Treasure = 3, Last = 4, Repeating = 6 };

    void OnFirstFrame() override { UpdateWaiting(Board()); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork();
    void ClickTips() override;
    void ClickNeed(int itemId) override;

    // Whoever things of this family wait for: those that change when somebody is gone
    static bool HasGone(const std::string& family, const ItemCreateFactory& board);
    // After a start, and whenever one of them has gone
    static void UpdateWaiting(ItemCreateFactory& board);

protected:
    Needs NeedsNow() const override;
    int Have(const std::string& itemId) const override;
    void ShowNeeds() override;

private:
    bool IsDone() const;
    bool Asks() const { return !landNpcInfo && !m_tileInfo->limit && !IsDone(); }
    void Answer();
    void LeadTo(const std::string& itemId) const;
    void NpcExhcange();
    void DropItem();

    Rec<ExchangNpcInfo> exchangNpcInfo;
    Rec<LandNpcInfo> landNpcInfo;  // what is still owed
};
