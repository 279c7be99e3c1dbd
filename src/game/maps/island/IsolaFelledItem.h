#pragma once

#include "game/board/FellingItem.h"
#include "game/maps/island/IsolaStateInfo.h"

struct EventData;

// A tree, a rock or whatever else stands in the way on an island. The last of a kind may grow back, so that the player
// never runs out of what it gives. Some boulders give way only to a bomb, which another obstacle hides.
class IsolaFelledItem : public FellingItem {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void ClickPrefaItem() override;
    int TapHint() const override;
    int Wait() const override;
    void ClickCaijiTree();
    // Where one begins on a new island
    void ShowGuidArrowUI();
    bool GrowsBack() const;

protected:
    std::vector<Step> Steps() const override;
    Progress RecordAt(const std::string& cell) override;
    void RemoveRecord() override;
    void Begun(const Step&) override;
    std::string UsedUp(const Step& last) override;
    void YuanDifun() override;

private:
    static constexpr const char* kNeedsBomb = "2021";
    bool NeedsBomb() const { return m_itemInfo && m_itemInfo->itemType == kNeedsBomb; }
    bool LacksBomb() const;
    void Hear(bool on);
    void EndArrow(const EventData&);
    bool IsOfUse() const;
    void Blast(Object& bomb);
    void ExplainBombs();

    Rec<IsolaFelledStateInfo> m_felledStateInfo;
};
