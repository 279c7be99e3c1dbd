#include "game/island/LandDialogs.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/input/Touch.h"
#include "game/island/LandPlotPanel.h"
#include "game/island/LandStatueItem.h"
#include "game/island/LandStories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LandDialogs, Component);

void LandDialogs::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::PLAYSTORY, &LandDialogs::OnPlayStoryEvent},
        {EventType::OPENLANDACTIVITYSTORYEVENT, &LandDialogs::OnPlayStoryEvent},
        {EventType::OPENNPCEXCHANGEEVENT, &LandDialogs::OnOpenNpcExchange},
        {EventType::LANDCOMPLETEPLOTEVENT, &LandDialogs::OnCompletePlotEvent},
    });
}

void LandDialogs::OnPlayStoryEvent(const EventData& event) { LandStories::OpenStoryDlg(event.data.To<int>()); }

void LandDialogs::OnOpenNpcExchange(const EventData& event) {
    OpenDiaogByName("LandNpcExchangPanel", Trade, [index = event.data.To<int>() - 1] {
        return DialogManager::Call("OpenLandExchangePanel", index);
    });
}

void LandDialogs::OnCompletePlotEvent(const EventData& event) {
    LandStatueItem::AddPiece();
    LandPlotPanel::Show(event.data.To<int>());
}

void LandDialogs::OpenDiaogByName(const std::string& dlgname, int index, std::function<Object*()> open) {
    auto* queue = Scene::Find<LandDialogs>();
    if (!queue || queue->IsInWaitList(dlgname))
        return;
    auto place = std::ranges::upper_bound(queue->waitList, index, {}, &OpenListInfo::index);
    queue->waitList.insert(place, {dlgname, index, std::move(open)});
    if (!queue->m_opening.Running())
        queue->m_opening = queue->Start(queue->OpenListFun());
}

bool LandDialogs::IsInWaitList(const std::string& dlgname) const {
    return std::ranges::any_of(waitList, [&](const OpenListInfo& info) { return info.dlgname == dlgname; });
}

bool LandDialogs::Covered() const {
    return (m_dialog && m_dialog->Active() && !m_dialog->Dying()) || Touches::Count() > 0 || PopupQueue::MapCovered();
}

Task LandDialogs::OpenListFun() {
    constexpr float kBreath = 0.3f;
    while (!waitList.empty()) {
        co_await (Covered() ? Seconds(kBreath) : NextFrame());
        if (Covered())
            continue;
        OpenListInfo next = waitList.front();
        waitList.erase(waitList.begin());
        Guard("dialog", [&] { m_dialog = next.open(); });
    }
}
