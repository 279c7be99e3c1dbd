#pragma once

#include <map>
#include <string>

#include "game/core/Hook.h"
#include "game/ui/BaseDialog.h"

// Sells what an order lacks, for gems. Whoever opens it fills `itemDic`.
class BuyDialog : public BaseDialog {
public:
    void InitUI() override;
    void ClickFindBtn();

    std::map<std::string, int> itemDic;  // how many of each
    // The shop has one for sale now, and turns to it when "OpenShopDialg" is called with its id.
    static inline Hook<bool(const std::string& itemId)> shopSells;

private:
    std::string FieldForSale() const;
    Object* Source() const;
    void Bought();
};
