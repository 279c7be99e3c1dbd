/*
 * Joins the level tables with the player's saved records to tell which picture levels are open,
 * how many stars are won and which chests wait. GetFindFualtInfo makes a level's record on demand,
 * and callers change it in place, so they have to save it afterwards. The single instance also
 * takes in magnifier rewards and gives the star total to the rankings.
 */
#include "game/player/gallery/FindFaultDataCtl.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/ui/Rewards.h"

static const bool s_model = Models::Add<FindFaultDataCtl>();

static const bool s_reward = Rewards::AddCurrency(FindFaultDataCtl::kMagnifier, [](int count) {
    FindFaultDataCtl::Instance().findFaultData->fdjNum += count;
    FindFaultDataCtl::Instance().SaveFindFaultData();
});

FindFaultDataCtl& FindFaultDataCtl::Instance() {
    static FindFaultDataCtl controller;
    return controller;
}

FindFaultDataCtl::FindFaultDataCtl() {
    // Gives 0 for rankings other than Stars. Capturing this is fine because the instance is a
    // function's static and isn't destroyed while the game runs.
    RankingListDataCtl::counted.Add([this](int type) { return type == RankingListDataCtl::Stars ? GetAllStarNum() : 0; });
}

std::vector<int> FindFaultDataCtl::GetChapterByType(int type) {
    std::vector<int> chapters;
    for (const auto& level : m_levels.Rows())
        if (level->type == type)
            AddOnce(chapters, level->chapter);
    return chapters;
}

std::vector<Rec<FindFaultLevelInfo>> FindFaultDataCtl::GetLevelList(int type, int chapter) {
    return m_levels.All([=](const auto& level) { return level.type == type && level.chapter == chapter; });
}

Rec<FindFaultLevelInfo> FindFaultDataCtl::GetLevelInfo(int type, int chapter, int level) {
    return m_levels.First([=](const auto& row) { return row.type == type && row.chapter == chapter && row.level == level; });
}

Rec<FindDiffLevelInfo> FindFaultDataCtl::getFindDiffLevelInfo(int chapter, int level) {
    return m_differences.First([=](const auto& row) { return row.chapter == chapter && row.level == level; });
}

// Takes the level first and the chapter second, the reverse of the other lookups. Both are int, so
// swapped arguments compile and find a wrong row or none.
Rec<FindGoodsLevelInfo> FindFaultDataCtl::GetFindGoodHotAreaInfo(int level, int chapter) {
    return m_things.First([=](const auto& row) { return row.chapter == chapter && row.level == level; });
}

Rec<FindFaultInfo> FindFaultDataCtl::GetFindFualtInfo(int type, int chapter, int level, bool isCreate) {
    auto& infos = findFaultData->InfosOf(type);
    auto info = First(infos, [=](const Rec<FindFaultInfo>& one) {
        return one->type == type && one->chapter == chapter && one->level == level;
    });
    // Without isCreate, a level that has no record gives an empty one, so merely asking adds
    // nothing to the saved data.
    if (info || !isCreate)
        return info;
    info = std::make_shared<FindFaultInfo>();
    info->type = type;
    info->chapter = chapter;
    info->level = level;
    infos.push_back(info);
    SaveFindFaultData();
    // FindFaultBnt listens for this and works out its red dot again.
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
    return info;
}

// Besides saving, this reports a change in the star ranking, which SaveFindFaultData alone doesn't
// do.
void FindFaultDataCtl::UpdateFindFaultInfo() {
    SaveFindFaultData();
    Hooks::rankingChanged(RankingListDataCtl::Stars);
}

bool FindFaultDataCtl::GetLevelStar(int type, int chapter, int level) {
    auto before = GetFindFualtInfo(type, chapter, level - 1, false);
    // Level 1 has none before it and passes; level 3 needs a star on level 2.
    return level == 1 || (before && before->starNum > 0);
}

std::string FindFaultDataCtl::Key(int type, int chapter, int level) {
    std::string key = ToText(type) + "," + ToText(chapter);
    // Level 0 stands for the whole chapter: 1 and 101 give "1,101", while 1, 102 and 3 give
    // "1,102,3". The saved lists hold these texts, so another format would lose what was unlocked.
    return level ? key + "," + ToText(level) : key;
}

LevelState FindFaultDataCtl::GetLevelState(int type, int chapter, int level) {
    auto row = GetLevelInfo(type, chapter, level);
    if (!row)
        return NoSuchLevel;
    const PlayInfo& player = *GameData::Instance().playInfo;
    bool locked = false;
    // The lock from the table is tested before the star, and unlockedCs is read differently in
    // each case: a roleLevel, a land, a flag or a playerLevel. With NeedsLevel and 12, a player at
    // 11 gets NeedsLevel back, and one at 12 goes on to the star test. A type not listed here is
    // open without that test.
    switch (row->unlockedType) {
        case Open: break;
        case NeedsFriend: locked = player.roleLevel < row->unlockedCs; break;
        case NeedsLand: locked = !Holds(player.openMapTypeList, row->unlockedCs); break;
        case NeedsVideo: locked = row->unlockedCs == 1 && !Holds(findFaultData->unlockedCdLevel, Key(type, chapter, level)); break;
        case NeedsLevel: locked = player.playerLevel < row->unlockedCs; break;
        default: return Open;
    }
    if (locked)
        return LevelState(row->unlockedType);
    return GetLevelStar(type, chapter, level) ? Open : NeedsStar;
}

int FindFaultDataCtl::GetStarNumByType(int type) {
    int stars = 0;
    for (const auto& info : findFaultData->InfosOf(type))
        stars += info->starNum;
    return stars;
}

int FindFaultDataCtl::GetAllStarNum() {
    return GetStarNumByType(Differences) + GetStarNumByType(HiddenThings) + GetStarNumByType(Jigsaws);
}

int FindFaultDataCtl::GetStarNumByChapter(int type, int chapter) {
    int stars = 0;
    for (const auto& info : findFaultData->InfosOf(type))
        if (info->chapter == chapter)
            stars += info->starNum;
    return stars;
}

// Three stars a level, so a chapter of 5 levels needs 15.
int FindFaultDataCtl::GetAllStarNumByChapter(int type, int chapter) { return 3 * int(GetLevelList(type, chapter).size()); }

bool FindFaultDataCtl::IsChapterComplete(int type, int chapter) {
    return GetStarNumByChapter(type, chapter) >= GetAllStarNumByChapter(type, chapter);
}

bool FindFaultDataCtl::RewardWaits(int type, int chapter) {
    return IsChapterComplete(type, chapter) && !findFaultData->GetRewardState(type, chapter);
}

void FindFaultDataCtl::AddReward(int type, int chapter) {
    // Marks the chest as open, once, after which RewardWaits is false; nothing is handed out here.
    AddOnce(findFaultData->RewardsOf(type), chapter);
    SaveFindFaultData();
}
