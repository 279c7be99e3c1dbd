#pragma once

#include "game/core/rows/TuJianInfo.h"
#include "game/ui/BaseDialog.h"

// A dialog with the entries of a picture book, a TuJIanItem each.
class PictureBook : public BaseDialog {
public:
    void ScaleView() override;
    void OnResize() override { ScaleView(); }
    // Opens an entry on the right page.
    virtual void Show(const Rec<TuJianInfo>&) {}
    // A gift was taken.
    virtual void UpdateRedPoint() {}

private:
    static constexpr Vec2 kWithoutTabs{1180, 792};
    void HangTabsBelow();
};
