/*
 * Counts the runs of an event's theme: adds one to its entry, or appends an entry that starts at
 * 1.
 */
#include "game/core/SharedRecords.h"

void OpenTimesInfo::Opened(std::vector<Rec<OpenTimesInfo>>& list, int id) {
    for (const auto& theme : list)
        if (theme->id == id) {
            ++theme->opentimes;
            return;
        }
    auto theme = std::make_shared<OpenTimesInfo>();
    theme->id = id;
    theme->opentimes = 1;
    list.push_back(theme);
}
