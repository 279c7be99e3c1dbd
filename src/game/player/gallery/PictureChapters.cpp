/*
 * Decides from one table whether a chapter of a picture game is listed, open or still locked.
 * RuleOf finds the chapter's row, and IsListed, StateOf and NeedOf hold it against the player's
 * friends, level and seen videos. IsNew and the calls for attention build on that answer. Nothing
 * is kept here, so a change in the player's data shows at the next question.
 */
#include "game/player/gallery/PictureChapters.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "game/core/GameData.h"
#include "game/player/gallery/FindFaultDataCtl.h"

namespace {
// What need counts depends on lock: awake friends for NeedsFriend, the player's level for
// NeedsLevel. It stays 0 for NeedsVideo.
struct ChapterRule {
    int type, chapter;
    LevelState lock;
    int need = 0;
    int friends = 0;  // that have to be awake for it to be listed
    int after = 0;    // the chapter whose video comes first
};
}

// Differences 3 is listed from 2 friends on and opens at 4. Differences 102 is listed once the
// video of 101 was seen, and opens with its own.
static constexpr ChapterRule kRules[] = {
    {Differences, 2, NeedsFriend, 2},
    {Differences, 3, NeedsFriend, 4, 2},
    {Differences, 11, NeedsLevel, 7},
    {Differences, 101, NeedsVideo},
    {Differences, 102, NeedsVideo, 0, 0, 101},
    {HiddenThings, 1, NeedsFriend, 1},
    {HiddenThings, 2, NeedsFriend, 3, 1},
    {HiddenThings, 3, NeedsFriend, 5, 3},
    {HiddenThings, 11, NeedsLevel, 8},
    {HiddenThings, 101, NeedsVideo},
    {HiddenThings, 102, NeedsVideo, 0, 0, 101},
    {Jigsaws, 2, NeedsLevel, 11},
    {Jigsaws, 101, NeedsVideo},
};

// A chapter without a row gets kNone, which makes it listed and open from the start.
static const ChapterRule& RuleOf(int type, int chapter) {
    static constexpr ChapterRule kNone{0, 0, Open};
    auto rule = std::ranges::find_if(kRules, [=](const auto& one) { return one.type == type && one.chapter == chapter; });
    return rule == std::end(kRules) ? kNone : *rule;
}

static FindFaultDataCtl& Model() { return FindFaultDataCtl::Instance(); }

static bool VideoSeen(int type, int chapter) { return Holds(Model().findFaultData->unlockedCdChapter, Model().Key(type, chapter)); }

bool PictureChapters::IsListed(int type, int chapter) {
    const ChapterRule& rule = RuleOf(type, chapter);
    return GameData::Instance().playInfo->roleLevel >= rule.friends && (!rule.after || VideoSeen(type, rule.after));
}

LevelState PictureChapters::StateOf(int type, int chapter) {
    const ChapterRule& rule = RuleOf(type, chapter);
    const PlayInfo& player = *GameData::Instance().playInfo;
    bool locked = (rule.lock == NeedsFriend && player.roleLevel < rule.need) ||
                  (rule.lock == NeedsLevel && player.playerLevel < rule.need) ||
                  (rule.lock == NeedsVideo && !VideoSeen(type, chapter));
    return locked ? rule.lock : Open;
}

int PictureChapters::NeedOf(int type, int chapter) { return RuleOf(type, chapter).need; }

bool PictureChapters::IsNew(int type, int chapter) {
    // Chapters that wait for a video, or for nothing, have a need of 0 and so don't count as new.
    return RuleOf(type, chapter).need > 0 && StateOf(type, chapter) == Open &&
           !Model().GetFindFualtInfo(type, chapter, 1, false);
}

bool PictureChapters::Calls(int type) {
    return std::ranges::any_of(Model().GetChapterByType(type), [=](int chapter) {
        return IsNew(type, chapter) || Model().RewardWaits(type, chapter);
    });
}

bool PictureChapters::AnyCalls() {
    bool jigsawsWait = GameData::Instance().playInfo->playerLevel >= kJigsawLevel && !Model().findFaultData->openPuzzle;
    return jigsawsWait || Calls(Differences) || Calls(HiddenThings) || Calls(Jigsaws);
}
