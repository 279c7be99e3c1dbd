#pragma once

#include "engine/data/Record.h"

// A question that players ask, with its answer.
struct HelpInfo {
    int index = 0;
    int title = 0;
    int question = 0;
    int answer = 0;

    RECORD(HelpInfo, index, title, question, answer);
};
