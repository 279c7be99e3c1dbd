#include "game/land/ToldThing.h"
#include "game/maps/town/FairytownData.h"
#include "game/story/BaseStoryDialog.h"

// The fountain from which one sees the town
static const bool s_begins = BaseStoryDialog::begins.Add([](int storyId, Object& dialog) {
    constexpr int kInvitation = 10001;
    if (storyId == kInvitation)
        ToldThing::Show(dialog, FairytownAreaInfo::StatueOf(1));
});
