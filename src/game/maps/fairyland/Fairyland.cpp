/*
 * Carries the player's fairyland forward and saves each step in the method that takes it. The
 * constructor listens to arriving items: they wake the levels that wait for them, and once all
 * levels are awake, merged treasures bring points instead. Buy turns points into looks and Wear
 * puts them on. The record is sorted against the tables whenever it is read, so the other methods
 * can rely on its shape.
 */
#include "game/maps/fairyland/Fairyland.h"

#include "engine/core/Strings.h"
#include "engine/core/Lists.h"
#include "game/board/BaseItem.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Unseen.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/ui/PopupQueue.h"

static const bool s_model = Models::Add<Fairyland>();

constexpr int kFriends = 14;

Fairyland& Fairyland::Instance() {
    static Fairyland fairyland;
    return fairyland;
}

// Mend comes last: it looks up the row of each level that is left and uses it without a check.
static void SortOut(Saved<Rec<FairylandInfo>>& dream) {
    auto isLevel = [](int level) { return bool(FairylandRows::RowOf(level)); };
    // 0 passes as known because it stands for a part that wears nothing.
    auto isLook = [](int id) { return id == 0 || FairylandRows::DecorationOf(id); };
    Unseen(dream, "levels").Sort(dream->activityLevels, isLevel);
    Unseen(dream, "rewards").Sort(dream->levelRewards, isLevel);
    Unseen(dream, "looks").Sort(dream->acquiredDecorations, isLook);
    // The loop below takes an entry for each of the parts, which a shorter saved list wouldn't
    // have.
    dream->decorations.resize(FairylandInfo::kParts);
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        Unseen(dream, "worn" + ToText(part)).Choice(dream->decorations[size_t(part - 1)], FairylandRows::DefaultDecoration(part), isLook);
    dream->Mend();
}

// Whoever has woken all of it counts one friend more in the rankings.
Fairyland::Fairyland() {
    fairylandInfo.onRead.Add([this] { SortOut(fairylandInfo); });
    // When all of it is awake, treasures that are merged bring points. The one that wakes the last of it doesn't yet.
    constexpr const char* kTreasures = "98";
    ItemCreateManager::arrived.Add(Came::Made, [this](const ItemInfo& info, Object* item) {
        if (info.itemType != kTreasures || info.eatExp <= 0 || !fairylandInfo->IsAllLevelActivity())
            return;
        fairylandInfo->score += info.eatExp;
        fairylandInfo.Save();
        BaseItem::ShowNumber(*item, points, info.eatExp);
    });
    // Stands after the scoring listener, which must judge an item before it wakes the last level.
    ItemCreateManager::arrived.Add(kAnyWay, [this](const ItemInfo& info, Object*) { ActivityLevel(ToInt(info.itemId)); });
    RankingListDataCtl::counted.Add([this](int type) {
        return type == RankingListDataCtl::Friends && fairylandInfo->IsAllLevelActivity() ? 1 : 0;
    });
}

bool Fairyland::IsAwake() { return GameData::Instance().playInfo->roleLevel >= kFriends; }

void Fairyland::ActivityLevel(int itemId) {
    if (!IsAwake())
        return;
    auto level = First(FairylandRows::Levels(), [=](const auto& row) { return row->needItemId == itemId; });
    // The record appends a level without looking, so this check is what keeps it from being listed
    // twice.
    if (!level || fairylandInfo->LevelIsActivated(level->level))
        return;
    fairylandInfo->ActivityLevel(*level);
    fairylandInfo.Save();
    Hooks::rankingChanged(RankingListDataCtl::Friends);
    EventManager::dispatchEvent(EventType::ACTIVITYFAIRYLANDPOSITION, level);
    // Many may wake when the land is laid out: those that open nothing share one look.
    if (fairylandInfo->isfirstopen)
        PopupQueue::AskFor(level->activePartsId ? DlgInfo{partWoken, level->level} : DlgInfo{woken, 0});
}

bool Fairyland::TakeReward(int level) {
    // A level that sleeps gives nothing, and one that was taken stays taken.
    if (!fairylandInfo->LevelIsActivated(level) || fairylandInfo->RewardIsGet(level))
        return false;
    // Marked and saved before anything is given, so asking again can't give it twice.
    fairylandInfo->AddGetRewards(level);
    fairylandInfo.Save();
    constexpr int kMoreExperience = 20, kMoreStamina = 5, kFrame = 60;
    auto& player = GameData::Instance().playInfo;
    // Only these levels give something lasting. Level 11 raises addextramaxtli by 5; level 8 would
    // merely be marked as taken, and the answer is still true.
    switch (level) {
        case 7: player->addextraexp += kMoreExperience; break;
        case 9: HeadModel::Instance().AddInfoToList(FairylandRows::RowOf(level)->rewardIcon); break;
        case 11: player->addextramaxtli += kMoreStamina; break;
        case 13: HeadModel::Instance().AddHeadKuangToList(kFrame); break;
        default: break;
    }
    player.Save();
    return true;
}

bool Fairyland::Buy(int decorationId) {
    auto row = FairylandRows::DecorationOf(decorationId);
    // Also false for an unknown look or one already owned. The price may use up all points but
    // never more: with 120 points a look for 100 leaves 20, one for 130 is refused.
    if (!row || fairylandInfo->IsHadDecoration(decorationId) || fairylandInfo->score < row->needscore)
        return false;
    fairylandInfo->score -= row->needscore;
    fairylandInfo->AddAcquiredDecoration(decorationId);
    fairylandInfo.Save();
    return true;
}

void Fairyland::Wear(int decorationId) {
    auto row = FairylandRows::DecorationOf(decorationId);
    if (!row || !fairylandInfo->IsHadDecoration(decorationId))
        return;
    // Parts count from 1 and the list from 0, so a look for part 3 goes to index 2 and replaces
    // what was there.
    fairylandInfo->decorations.at(size_t(row->partsId - 1)) = decorationId;
    fairylandInfo.Save();
}
