#pragma once

#include "engine/data/Record.h"

// Who speaks in stories: a figure and a name.
struct SpeakerInfo {
    int speakId = 0;
    std::string figure;
    int nameId = 0;
    RECORD(SpeakerInfo, speakId, figure, nameId);
};
