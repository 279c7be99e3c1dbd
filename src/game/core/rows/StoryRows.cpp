/*
 * Hands out the story lines as one list and finds a speaker by the speakId that a line carries.
 */
#include "game/core/rows/StoryRows.h"

#include "game/core/rows/SpeakerInfo.h"

static Table<StoryInfo> s_stories("storyList");
static KeyedTable s_speakers("speakerList", &SpeakerInfo::speakId);

StoryRows::List<StoryInfo>& StoryRows::listStory() { return s_stories.Rows(); }
Rec<SpeakerInfo> StoryRows::GetSpeaker(int speakId) { return s_speakers.Find(speakId); }
