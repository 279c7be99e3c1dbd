#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/EventManager.h"

// What an island has to show by itself comes one after another, the most urgent first, when nothing else covers the island
// and no finger is on it. The next one's turn comes as soon as the last one is gone, however it went.
class LandDialogs : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }

    enum Index { Story = -1, TaskDone, Trade, Rewards, AllDone, Complete, Level = 6 };

    // The same thing waits only once.
    static void OpenDiaogByName(const std::string& dlgname, int index, std::function<Object*()> open);
    bool IsInWaitList(const std::string& dlgname) const;

private:
    struct OpenListInfo {
        std::string dlgname;
        int index;
        std::function<Object*()> open;
    };
    void Hear(bool on);
    void OnPlayStoryEvent(const EventData& event);
    void OnOpenNpcExchange(const EventData& event);
    void OnCompletePlotEvent(const EventData& event);
    Task OpenListFun();
    bool Covered() const;

    std::vector<OpenListInfo> waitList;
    Ref<Object> m_dialog;
    TaskRef m_opening;
};
