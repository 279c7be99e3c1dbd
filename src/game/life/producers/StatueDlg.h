#pragma once

#include "game/ui/BaseDialog.h"

// Explains in three pictures how something grows that isn't made by merging alone: a statue, a farm, what feeds them.
class StatueDlg : public BaseDialog {
public:
    static void Explain(const ItemInfo& item);
    void UpdateView(const ItemInfo& item);
};
