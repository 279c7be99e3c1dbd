#pragma once

#include "game/ui/BaseDialog.h"

// A question with two answers. What closing it means depends on the question.
class DescDialogTwo : public BaseDialog {
public:
    void UpdateDesc(int title, int desc);
    void OnClickOkBtn() { Answer(okCallBack); }
    void OnClickCancelBtn() { Answer(cancelCallBack); }
    void ClickClose() { Answer(type == MergeAnyway ? cancelCallBack : okCallBack); }

    std::function<void()> okCallBack;
    std::function<void()> cancelCallBack;

private:
    enum Type { Plain, MergeAnyway, PointsLeft };
    void Answer(const std::function<void()>& callBack);

    Type type = Plain;
};
