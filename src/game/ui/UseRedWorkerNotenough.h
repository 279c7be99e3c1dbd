#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// No red worker has time enough for a whole job: shall the one with the most of it help anyway?
class UseRedWorkerNotenough : public BaseDialog {
public:
    void InitUI() override;
    void UpdateTime(int time);
    void ClickOkBtn();

    std::function<void()> callBackClickEvent;
};
