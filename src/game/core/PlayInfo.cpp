/*
 * Carries out the rules of the saved profile: which functions a level opens, whether a price can
 * be paid, how high stamina may rise and how much has come back. AfterLoad brings loaded amounts
 * into range before the others reckon with them. curTime and leftTime together describe the
 * running step of stamina, and TakeUntil moves them on, both for TakeTiLi and for the listener on
 * Stamina::comesBack. Some changes save at once, others leave that to the caller.
 */
#include "game/core/PlayInfo.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Stamina.h"
#include "game/core/rows/PlayerRows.h"

constexpr int kMostGems = 1000000;
constexpr int kMostOfAnything = 1000000000, kMostExtraExp = 1000;
constexpr int kTooManyGemsText = 113;
constexpr int kScorePause = 126 * 86400;
constexpr int kTiLiCapBuff = 12025;
constexpr int kDressRanking = 9;

static void Save() { GameData::Instance().playInfo.Save(); }

void WorkerInfo::ResetState() {
    position.clear();
    workerItemId.clear();
    leftTime = 0;
    state = 0;
}

// Nobody has less than nothing, and there must be room for what comes in.
void PlayInfo::AfterLoad() {
    for (int* amount : {&tiLi, &nengLiang, &gold, &zuanShi, &curExp, &seasonGold, &explorkey, &sunNengliang})
        *amount = std::clamp(*amount, 0, kMostOfAnything);
    addextraexp = std::clamp(addextraexp, 0, kMostExtraExp);
    // A shorter list from a save is filled up with zeros, which GetAllFirstReCharge takes as not
    // bought.
    firstImPage.resize(3);
    UpdateOpenFunList();
}

void PlayInfo::KeepPartOfLevel() {
    Rec<LevelInfo> level = PlayerRows::GetLevelUpInfo(playerLevel);
    if (!level || level->needExp <= 0)
        return;
    if (levelNeed > 0) {
        // With 130 of 100 and a new need of 200, part is 100 and becomes 200, so curExp ends at
        // 230: a full bar and the same 30 beyond it. The product is taken in 64 bits, as it may
        // not fit an int.
        const int part = std::min(curExp, levelNeed);  // what goes beyond belongs to the next level
        curExp += int(int64_t(part) * level->needExp / levelNeed) - part;
    }
    // Also noted when levelNeed was 0, where nothing can be scaled yet; the next change of the
    // table then has something to compare with.
    levelNeed = level->needExp;
}

bool PlayInfo::CanOpenScored() const {
    return !alreadyscored && GameData::Instance().scoringisopen && Clock::Since(int64_t(scroingtime)) > kScorePause;
}

// The extra is cut to whole points: 15 percent of 10 adds 1, and of 6 adds nothing.
int PlayInfo::GetExtraMergeExp(int addexp) const { return addexp + addextraexp * addexp / 100; }

bool PlayInfo::FunIsOpen(int funId) const { return Holds(openFunList, funId); }

void PlayInfo::UpdateOpenFunList() {
    struct Row {
        int level;
        std::vector<int> functions;
    };
    // The rows needn't be in order of level, since each is tested by itself. Level 7 opens 4, 7,
    // 10, 3, 8 and 13. Functions are only added, so one that was opened in another way stays.
    static const std::vector<Row> rows = {{6, {4, 7, 10}}, {5, {3, 8}}, {7, {13}}, {8, {12, 14, 16, 17}}, {10, {6}}};
    for (const Row& row : rows)
        for (int funId : row.functions)
            if (playerLevel >= row.level && !FunIsOpen(funId))
                openFunList.push_back(funId);
}

void PlayInfo::initWorker() {
    workers = {std::make_shared<WorkerInfo>(WorkerInfo{0}), std::make_shared<WorkerInfo>(WorkerInfo{1})};
}

bool PlayInfo::IsCanPlayBuildVideo() { return Clock::Since(cdStartTime) >= playCdTime; }

bool PlayInfo::GetAllFirstReCharge() const {
    return !firstImPage.empty() &&
           std::all_of(firstImPage.begin(), firstImPage.end(), [](int bought) { return bought == 1; });
}

bool PlayInfo::MoneyIsEngough(int costmoney) const {
    // Above this amount nothing can be bought, even if the gems would do.
    if (zuanShi > kMostGems) {
        Hooks::showTip(kTooManyGemsText);
        return false;
    }
    if (zuanShi >= costmoney)
        return true;
    EventManager::dispatchEvent(EventType::OPENDIAMONDSHOP, costmoney - zuanShi);
    // Compared again, so that gems which came in during the event count.
    return zuanShi >= costmoney;
}

bool PlayInfo::CoinIsEngough(int money, std::function<void()> callBack) const {
    if (gold >= money)
        return true;
    // The callback only travels with the event. With enough coins it is dropped uncalled, and the
    // caller goes on by the returned true.
    EventManager::dispatchEvent(EventType::OPENGOLDBUYDLG, OpenGoldDlgData{money - gold, std::move(callBack)});
    return gold >= money;
}

// Beyond the last row of the table the last one holds.
static int LevelMaxTiLi(int level) {
    for (; level > 0; --level)
        if (auto info = PlayerRows::GetLevelUpInfo(level))
            return info->maxTiLi;
    return 0;
}

int PlayInfo::GetLimitMaxTiLi() const {
    return LevelMaxTiLi(playerLevel) + addextramaxtli + int(Hooks::petBuff(kTiLiCapBuff));
}

static int TakeUntil(PlayInfo& player, int64_t moment) {
    Stamina stamina{player.tiLi, player.curTime, player.GetLimitMaxTiLi(), GameData::Instance().GetTiliLeftTime()};
    if (stamina.IsFull())
        return player.leftTime = 0;
    // A leftTime of 0 means that no point is under way. Then the step begins now; otherwise the
    // time spent at the cap would count as recovery.
    const bool grows = player.leftTime > 0;
    if (!grows)
        player.curTime = Clock::Now();
    const int points = stamina.Recover(moment);
    player.leftTime = stamina.IsFull() ? 0 : stamina.seconds;
    // A call that only moves the countdown writes nothing, so it can be made often.
    if (points > 0 || !grows)
        Save();
    return points;
}

static const bool s_comesBack = Stamina::comesBack.Add([](int64_t until) {
    // TakeUntil deals with the saved profile; its points are added to the shown stamina here.
    // TakeTiLi returns them instead and leaves the shown one to its caller.
    GameData::Instance().UIInfo.tiLi += TakeUntil(*GameData::Instance().playInfo, until);
});

int PlayInfo::TakeTiLi() {
    Stamina::EndHelp();
    return TakeUntil(*this, Clock::Now());
}

bool PlayInfo::CountTiLiEnough() const {
    int interval = GameData::Instance().GetTiliLeftTime();
    int64_t elapsed = Clock::Since(int64_t(curTime));
    int64_t points = elapsed / interval;
    int64_t rest = elapsed % interval;
    // The remainder may finish the step that was under way. With an interval of 120, 250 seconds
    // give 2 points and a rest of 10; a leftTime of 10 then adds a third.
    int extra = leftTime - rest < 1 ? 1 : 0;
    return tiLi + points + extra >= GetLimitMaxTiLi();
}

void PlayInfo::SetInfiniteTiliTime(int time) {
    if (Clock::Since(infTiliStartTime) >= infiniteTiliTime) {  // also when nobody has seen yet that the last one is over
        infTiliStartTime = Clock::Now();
        infiniteTiliTime = 0;
    }
    // A running period keeps its start and only grows: 1800 seconds, of which 600 are over, and
    // 1800 more make 3600, with 3000 left.
    infiniteTiliTime += time;
    Save();
}

Rec<RoleDressInfo> PlayInfo::GetRoleDressInfo(int roleId) const {
    return First(roleDressInfos, [=](const auto& info) { return info->roleId == roleId; });
}

void PlayInfo::AddRoleDressInfo(const Rec<RoleDressInfo>& info) {
    if (!Holds(roleDressInfos, info))
        roleDressInfos.push_back(info);
}

void PlayInfo::AddDressId(int id) {
    if (HasDressId(id))
        return;
    dressIdList.push_back(id);
    Hooks::rankingChanged(kDressRanking);
}

bool PlayInfo::HasDressId(int id) const { return Holds(dressIdList, id); }

void PlayInfo::AddSeasonMagic(const Rec<SeasonMagicInfo>& info) {
    if (Holds(seasonMagicList, info))
        return;
    seasonMagicList.push_back(info);
    // Counts what was ever added; RemoveSeasonMagic doesn't lower it.
    ++seasonItemIndex;
    Save();
}

void PlayInfo::RemoveSeasonMagic(const Rec<SeasonMagicInfo>& info) {
    if (std::erase(seasonMagicList, info))
        Save();
}

void PlayInfo::AddBuildActOverList(const Rec<BuildActStarInfo>& info) {
    buildActOverList.push_back(info);
    Save();
}

bool PlayInfo::RemoveBuildActOverList(const Rec<BuildActStarInfo>& info) {
    bool known = std::erase(buildActOverList, info) > 0;
    if (known)
        Save();
    return known;
}

void PlayInfo::AddSunEnergyActIndex(int num) {
    // The number replaces the old one, in spite of the method's name.
    sunEnergyActIndex = num;
    Save();
}
