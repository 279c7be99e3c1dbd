#pragma once

#include <map>
#include <string>

#include "game/life/producers/Harvest.h"
#include "game/ui/BaseDialog.h"

// Sells what an order lacks, for gems. Whoever opens it fills `itemDic`.
class BuyDialog : public BaseDialog {
public:
    void InitUI() override;
    void ClickFindBtn();

    std::map<std::string, int> itemDic;  // how many of each

private:
    Harvest Source() const;
    void Bought();
};
