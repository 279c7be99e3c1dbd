#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/EventManager.h"

// The display over a map: its counters follow the shown profile, and rewards fly to them. The saved profile has what
// flies already; an icon that arrives only moves the shown number.
class BaseMainUI : public Component {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // Up to five icons from a place in the world to the item's counter, the amount shared among them. What is on its way
    // when the map is left counts at once.
    static void FlyGoldItem(const std::string& itemId, Vec3 from, int amount);
    void ClickHeadBtn();

protected:
    virtual void UpdateCounters();
    void Told(const EventData&) { UpdateCounters(); }
    virtual Object* CounterOf(const std::string& itemId) const;

private:
    static inline Ref<BaseMainUI> s_current;
};
