/*
 * Gives a job at once to a red worker with time enough for it. Without one a question opens, and
 * its OK button gives the job to the worker with the longest time; closing it otherwise sends
 * nobody.
 */
#include "game/land/UseRedWorkerNotenough.h"

#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"

COMPONENT(UseRedWorkerNotenough, BaseDialog, ClickOkBtn);

constexpr int kNotEnoughTime = 1057;

void UseRedWorkerNotenough::SendHelp(int time, Use use) {
    if (auto worker = GameData::Instance().playInfoCtl.GetRedWorkByTime(time))
        return use(worker);
    auto question = DialogManager::Open<UseRedWorkerNotenough>("UseRedWorkerNotenough");
    question->UpdateTime(time);
    // The worker is looked up at the tap, since times may have changed while the question was
    // open.
    question->callBackClickEvent = [use = std::move(use)] { use(GameData::Instance().playInfoCtl.GetRedWorkLongTime()); };
}

void UseRedWorkerNotenough::InitUI() {
    std::string worker = Texts::Sprite(ItemIds::redWorker);
    At<Label>("view/desc1").SetText(Replace(Texts::Of(kNotEnoughTime), "|icon|", worker));
}

void UseRedWorkerNotenough::UpdateTime(int time) { At<Label>("view/timeTf").SetText(TimeUtil::FormatTime(time)); }

void UseRedWorkerNotenough::ClickOkBtn() {
    // A second tap during closing would send help twice.
    if (Closing())
        return;
    if (callBackClickEvent)
        callBackClickEvent();
    CloseAction();
}
