#pragma once

#include "game/board/CountTimeScript.h"
#include "game/board/RipeningItem.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"

struct ZooFarmInfo;

// A bush of the zoo. It bears several times, also while nobody is there; after its last harvest something else stands in its
// place.
class ZooFarmItem : public RipeningItem<ZooPrefabItem> {
public:
    void ClickPrefaItem() override { IsBusy() ? ZooPrefabItem::ClickPrefaItem() : RipeningItem::ClickPrefaItem(); }

protected:
    void Remember() override;
    bool Remembers() const override { return bool(m_farmStateInfo); }
    void Forget() override;
    std::vector<std::string> Ripe() const override;
    void Taken(std::vector<std::string> left) override;
    void TappedAtRest() override;
    void ShowRipe() override;
    void ShowRest() override;

private:
    Rec<ZooFarmInfo> Row() const;

    Rec<ZooFarmStateInfo> m_farmStateInfo;
    Ref<CountTimeScript> m_clock;
};
