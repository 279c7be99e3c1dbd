#pragma once

#include "game/board/BaseItem.h"
#include "game/island/LandActivityInfo.h"

struct EventData;
struct ExchangNpcInfo;

// Somebody who lives on an island and asks for things, from the board or out of the bag. Whoever has them all hands them
// over with a tap. Some give something for it and stay, others go and leave something behind; the land around them opens.
class LandDNpcItem : public BaseItem {
public:
    // As the table of island people has them
    enum Type { Treasure = 3, Last = 4, Repeating = 6 };

    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return false; }
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork();
    // Their wish was tapped: gives what they ask for, or shows where it can be had.
    void ClickTips();

private:
    using Needs = std::vector<std::pair<std::string, int>>;

    void Hear(bool on);
    void OnNews(const EventData&) { ShowNeeds(); }
    Needs NeedsNow() const;
    int Have(const std::string& itemId) const;
    bool CheckAllComplete() const;
    bool IsDone() const;
    void ShowNeeds();
    void PointAt(const std::string& itemId) const;
    void Take(const std::string& itemId, int count) const;
    void NpcExhcange();
    void DropItem();

    Rec<ExchangNpcInfo> exchangNpcInfo;
    Rec<LandNpcInfo> landNpcInfo;  // what is still owed
    Ref<Object> m_tips;
};
