#include "game/ui/DescDialogTwo.h"

#include "game/core/Texts.h"

COMPONENT(DescDialogTwo, BaseDialog, OnClickOkBtn, OnClickCancelBtn, ClickClose);

void DescDialogTwo::UpdateDesc(int title, int desc) {
    type = title == 1911 ? MergeAnyway : title == Texts::goodToKnow ? PointsLeft : Plain;
    // With points left the question is whether to leave: "Cancel" stays, and that is the OK here.
    At<Label>("view/cancelBtn/row/text").SetText(Texts::Of(type == PointsLeft ? 580 : Texts::cancel));
    At<Label>("view/okBtn/row/text").SetText(Texts::Of(type == PointsLeft ? Texts::cancel : 1914));
    At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    At<Label>("view/desc").SetText(Texts::Of(desc));
}

void DescDialogTwo::Answer(const std::function<void()>& callBack) {
    if (Closing())
        return;
    CloseAction();
    if (callBack)
        callBack();
}
