#pragma once

#include "game/ui/BaseDialog.h"

// Somebody on the island is looking for what comes out of this. When it closes, the island shows where it stands.
class IsolaTipDlg : public BaseDialog {
public:
    static void Open(Object& toitem);
    void InitUI() override;
    void ClickCloseEvent();

    Ref<Object> toitem;
};
