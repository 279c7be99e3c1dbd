#pragma once

#include "game/board/Floating.h"
#include "game/core/EventManager.h"
#include "game/core/PlayInfo.h"

// The stars of a finished building. They float over it until a tap takes them, also after the next start.
class BuildActOverItem : public Floating {
public:
    static void Drop(int stars, Vec3 place);
    // All go. Gives how many stars they were.
    static int TakeAll();
    // Those that still lie there
    static void ShowAll();

    void OnShow() override { Hear(true); }
    void OnHide() override;

protected:
    void Clicked() override;
    void PutDown() override;

private:
    static void Create(const Rec<BuildActStarInfo>& info);
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::BUILDACTGAMEOVEREVENT, &BuildActOverItem::OnOver}}); }
    void OnOver(const EventData&);

    Rec<BuildActStarInfo> m_info;
};
