#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// The display over a map: its counters follow the shown profile. It opens what other parts of the game ask a screen for,
// covers the screen while they wait for something, and has the pulse of the game: days begin with it.
class BaseMainUI : public Component {
public:
    // The first beat comes within it: a map that wants to be ready for that calls it last.
    void OnShow() override;
    void OnHide() override { Hear(false); }

    // The shops for what the player is short of
    void OpenDiamondShop();
    void OpenGoldShop();
    static void OpenStrengthShop();
    // The avatars; a task that sends the player there points at one.
    void ClickHeadBtn(int tasktype);

    // 1 when the first of two builds such as "1.4.10" is newer, -1 when the second one is.
    static int compareVersion(const std::string& version1, const std::string& version2);

    // Takes all touches until it is hidden. When that takes long the player may hide it.
    static void showTopMask(bool isShowAni, float numOpacity);
    static void hideTopMask();

protected:
    virtual void UpdateCounters() = 0;
    // What this map counts by itself
    virtual void EachSecond() {}

private:
    Task Pulse();
    void Hear(bool on);
    void OnUpdateCounters(const EventData&) { UpdateCounters(); }
    void OnShowVersionPanel(const EventData&);
    void OnOpenDiamondShopEvent(const EventData&);
    void OnOpenGoldBuyEvent(const EventData& event);
    void OnOpenHeadEvent(const EventData& event) { ClickHeadBtn(event.data.To<int>()); }
    void OnShowTopMaskEvent(const EventData& event);
    void OnAddSceneMoney(const EventData& event);
    void OnActivityItemEvent(const EventData& event);
};
