#pragma once

#include <functional>

#include "game/board/BaseItem.h"
#include "game/ui/BaseDialog.h"

// What has given all its presents isn't left standing about: it can be traded for something of use.
struct SpentItem {
    // The panel over it; a question mark explains the item.
    static void Offer(BaseItem& item, std::function<void()> help);
    // What one gets for it
    static void Explain(const BaseItem& item);
    static const char* GivesWay(const std::string& itemId);
};

// Asks before it goes.
class BalloonChange : public BaseDialog {
public:
    void ClickOkBtn();

    Ref<BaseItem> item;
};
