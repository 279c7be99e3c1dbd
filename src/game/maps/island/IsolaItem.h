#pragma once

#include "game/board/OrdinaryItem.h"
#include "game/maps/island/IsolaStateInfo.h"

// An ordinary item of an island. What is built there costs the island's stamina and needs nobody to be sent. Some hold things
// that wait on their cell until there is room around them: a bush has its fruit from the start, others give something when
// they come into being.
class IsolaItem : public OrdinaryItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override;
    bool NeedsRoom() const override { return m_isolaDropInfo || OrdinaryItem::NeedsRoom(); }
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork() override;
    // What waits in it to be taken
    std::vector<std::string> Waiting() const { return m_isolaDropInfo ? m_isolaDropInfo->dropItemList : std::vector<std::string>(); }
    // What an item holds. Coins and gems are the player's at once.
    static std::vector<std::string> Unpack(const ItemInfo& info, Vec3 from);
    // It has come into being, and needs no time to be built.
    void CreateOtherDrop();

protected:
    int SiteStamina() const override { return m_itemInfo->eatExp; }
    bool NeedsWorker() const override { return false; }
    void ShowSitePanel(Object& panel) override;

private:
    bool IsBush() const;
    std::vector<std::string> RollDrops();
    void PlaceDrops();
    void ShowDrops();

    Rec<IsolaDropInfo> m_isolaDropInfo;
};
