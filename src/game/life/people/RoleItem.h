#pragma once

#include "game/board/BaseItem.h"
#include "game/core/ProgressRecords.h"

class ItemSceneTips;
class RoleAni;
struct EventData;

// A storybook friend on the main map. They live there in person, think of an order now and then, and tell with a bubble
// how far it is.
class RoleItem : public BaseItem {
public:
    void OnCreate() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void UpdateSortOrder(int index) override;
    void Mark(Look look) override;
    // Hands over what is done, shows what is wished for, or opens the wardrobe.
    void ClickPrefaItem() override;
    int TapHint() const override;
    bool NeedsRoom() const override { return m_orderInfo && m_orderInfo->state == OrderInfo::complete; }
    // Whether there is something to change into
    bool HasWardrobe() const;
    bool inguid = false;  // the player is led to its wardrobe: the next tap opens that, whatever it has ordered
    // Stands out before the dark land in a costume that is only tried on, and goes back to what is worn.
    void ShowTestDress(const std::string& figure);
    void HideTestDress();

protected:
    void ShowLook() override {}  // the figure is all there is to see

private:
    Task FollowOrder();
    void UpdateTipObj();
    void HandOver(bool moveCamera);
    void OpenWardrobe() const;
    void OnGetReawrdOrder(const EventData& event);
    void OnDressed(const EventData& event);
    void OnBagChanged(const EventData& event);

    Rec<OrderInfo> m_orderInfo;
    Ref<ItemSceneTips> itemscentTips;
    Ref<RoleAni> m_roleAni;
    TaskRef m_orderState;
};
