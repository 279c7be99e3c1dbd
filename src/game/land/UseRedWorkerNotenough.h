#pragma once

#include <functional>

#include "game/core/PlayInfo.h"
#include "game/ui/BaseDialog.h"

// No red worker has time enough for a whole job: shall the one with the most of it help anyway?
class UseRedWorkerNotenough : public BaseDialog {
public:
    // Sends one who has time for all of it; without such a one it asks.
    using Use = std::function<void(const Rec<RedWorkerInfo>& worker)>;
    static void SendHelp(int time, Use use);

    void InitUI() override;
    void UpdateTime(int time);
    void ClickOkBtn();

    std::function<void()> callBackClickEvent;
};
