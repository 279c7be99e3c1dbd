#pragma once

#include "game/board/BaseItem.h"
#include "game/maps/island/IsolaExcelData.h"
#include "game/maps/island/IsolaItem.h"

struct EventData;

// Something broken on an island, such as a bridge. Whoever brings what it lacks mends it for good, and may open a part of
// the island with it.
class LandXiuFuItem : public BaseItem {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void OnFirstFrame() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return false; }
    void ClickPrefaItem() override;
    int TapHint() const override;

    // The player has just been sent here: arrows lead the way.
    void ShowArrowPaths();
    bool IsFixed() const;
    // Takes the thing that it lacks off the board.
    void Fix(Object& needed);

protected:
    void ShowLook() override;

private:
    void Hear(bool on);
    void OnFelled(const EventData& event);
    void OnCells(const EventData&);
    void ShowNeed();  // with a tick while it lies on the island
    void Free();  // nothing stands before it any more

    Rec<LandFixInfo> _landFixinfo;
    TaskRef m_asking;
};

// What a repair lacks. It knows where it is needed.
class LandXiufuNeedItem : public IsolaItem {
public:
    void ClickPrefaItem() override;
    int TapHint() const override;
    void ClickFindBtnEvent();
    void ClickAddBtnEvent();
    void ClickRedPointEvent();

private:
    LandXiuFuItem* FixItem() const;
};
