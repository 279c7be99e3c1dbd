#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"
#include "game/story/Stories.h"

// What the main map tells and teaches as it opens: a new land's lesson when its story is over, the two who wait on the
// beach for work, and after a start the stories that the last one was too short for.
class Chapters : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override { Stories::TellMissed(); }
    void OnHide() override { Hear(false); }

private:
    void Hear(bool on);
    void LandOpened(const EventData& event);
    Task Teach(int mapType);
    void BoardStands(const EventData& event);
    void FunctionOpened(const EventData& event);
    static void WorkersJoin();
};
