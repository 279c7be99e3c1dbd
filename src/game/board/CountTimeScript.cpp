#include "game/board/CountTimeScript.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"

COMPONENT(CountTimeScript, Component, ClickForFree);

constexpr int kFreeSeconds = 30;

CountTimeScript* CountTimeScript::Create(Object* item, std::function<int()> left) {
    auto* clock = Layouts::Create("CountTime", item)->Get<CountTimeScript>();
    clock->m_left = std::move(left);
    clock->Start(clock->Count());
    return clock;
}

// Its maker still says what follows: the time may be over already.
Task CountTimeScript::Count() {
    co_await NextFrame();
    for (int left = m_left(); left > 0; left = m_left()) {
        Owner().Find("view/time")->Get<Label>()->SetText(TimeUtil::FormatTime(left));
        Owner().Find("view/free")->SetActive(left <= kFreeSeconds);
        if (m_cdDlg)
            m_cdDlg->UpdateLeftTime(left);
        co_await Seconds(0.5f);
    }
    if (m_cdDlg)
        m_cdDlg->UpdateLeftTime(0);
    Sounds::Play("time_get");
    Owner().Destroy();
    onOver();
}

void CountTimeScript::End() {
    StopTasks();
    Owner().Destroy();
}

void CountTimeScript::ClickForFree() {
    if (m_left() <= kFreeSeconds)
        return onHurry();
    m_cdDlg = DialogManager::Open<CdDialog>("CdDialog");
    if (!m_cdDlg)
        return;
    m_cdDlg->UpdateLeftTime(m_left());
    m_cdDlg->callBackJiaSu = [self = Ref<CountTimeScript>(this)] {
        if (self)
            self->onHurry();
    };
    m_cdDlg->callBackStop = [self = Ref<CountTimeScript>(this)] {
        if (self)
            self->onStop();
    };
}
