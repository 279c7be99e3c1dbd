#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// What the main map tells and teaches as it opens: it keeps the stories that have been asked for until they begin, and
// brings the lesson of a new land when its story is over.
class Chapters : public Component {
public:
    void OnShow() override;
    void OnFirstFrame() override;
    void OnHide() override;

private:
    void StoryAsked(const EventData& event);
    void LandOpened(const EventData& event);
    Task Teach(int mapType);
};
