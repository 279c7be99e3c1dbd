#pragma once

#include "game/core/Tables.h"
#include "game/core/rows/StoryInfo.h"

struct SpeakerInfo;

// The stories' lines and who says them.
class StoryRows : public Lookups {
public:
    static List<StoryInfo>& listStory();
    static Rec<SpeakerInfo> GetSpeaker(int speakId);
};
