#pragma once

#include "game/board/CountTimeScript.h"
#include "game/board/RipeningItem.h"
#include "game/maps/island/IsolaItem.h"

// A spring of stamina. It gives three times, rests for an hour in between, and then has run dry.
class TiLiSpringItem : public RipeningItem<IsolaItem> {
protected:
    void Remember() override;
    bool Remembers() const override { return bool(m_tiliiteminfo); }
    void Forget() override;
    std::vector<std::string> Ripe() const override;
    void Taken(std::vector<std::string> left) override;
    void TappedAtRest() override;
    void ShowRest() override;

private:
    Rec<TiLiItemInfo> m_tiliiteminfo;
    Ref<CountTimeScript> m_rest;
};
