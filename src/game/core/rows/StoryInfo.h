/*
 * Holds one line of a story as plain data; its speakId is the key by which StoryRows::GetSpeaker
 * finds who says it.
 */
#pragma once

#include "engine/data/Record.h"

// A line of a story and who says it.
struct StoryInfo {
    int id = 0;
    int sortId = 0;
    int speakId = 0;
    int position = 0;
    std::string story;
    std::string apperaType;
    std::string apperaCanshu;
    std::string taskIds;
    float normalSize = 0;
    float bigSize = 0;
    int sceneType = 0;
    float postY = 0;

    RECORD(StoryInfo, id, sortId, speakId, position, story, apperaType, apperaCanshu, taskIds, normalSize, bigSize,
           sceneType, postY);
};
