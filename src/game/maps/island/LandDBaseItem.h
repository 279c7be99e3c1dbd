#pragma once

#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "game/board/BaseItem.h"

// An island's harbour, where cargo is handed in. What was in it comes out around the harbour, as far as there is room; the
// rest waits there.
class LandDBaseItem : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnClick(const Touch& touch) override;
    void OnLandDBaseExchangeEvent(BaseItem& cargo);

private:
    void DropItem();
    void ShowItemTip();

    Ref<Object> itemTips;
};
