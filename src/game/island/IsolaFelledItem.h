#pragma once

#include "game/board/FellingItem.h"
#include "game/island/IsolaStateInfo.h"

// A tree, a rock or whatever else stands in the way on an island. Some grow back, as long as the island has parts where
// more of them are needed.
class IsolaFelledItem : public FellingItem {
protected:
    std::vector<Step> Steps() const override;
    Progress RecordAt(const std::string& cell) override;
    void RemoveRecord() override;
    std::string UsedUp(const Step& last) override;

private:
    Rec<IsolaFelledStateInfo> m_felledStateInfo;
};
