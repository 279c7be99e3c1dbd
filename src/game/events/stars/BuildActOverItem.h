#pragma once

#include "game/calendar/FloatingPoints.h"
#include "game/core/EventManager.h"
#include "game/core/Hook.h"
#include "game/core/PlayInfo.h"

// The stars of a finished building, over it.
class BuildActOverItem : public FloatingPoints {
public:
    // The player has taken some.
    static inline Hook<void(int stars, Vec3 from)> taken;

    static void Drop(int stars, Vec3 place);
    // All go. Gives how many stars they were.
    static int TakeAll();
    // Those that still lie there
    static void ShowAll();

    void OnShow() override { Hear(true); }
    void OnHide() override;

protected:
    bool Remove() override;
    void Count() override;
    void Moved(const std::string& place) override;

private:
    static void Create(const Rec<BuildActStarInfo>& info);
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::BUILDACTGAMEOVEREVENT, &BuildActOverItem::OnOver}}); }
    void OnOver(const EventData&);

    Rec<BuildActStarInfo> m_info;
};
