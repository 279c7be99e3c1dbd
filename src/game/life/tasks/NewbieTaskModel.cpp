/*
 * Holds the tasks of the first levels as saved copies of the table's rows, and passes the player's
 * deeds on to the counting in Goals. InitNewbieList has to fill the list first; until then no gift
 * can wait. Once all tasks are claimed, GiftWaits turns true, and SetTaskCom ends that for good by
 * setting the saved flag.
 */
#include "game/life/tasks/NewbieTaskModel.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"

static const bool s_model = Models::Add<NewbieTaskModel>();

NewbieTaskModel::NewbieTaskModel() : Goals(EventType::UpDateNewbieTaskEvent) {
    // Both hooks keep this pointer, so the model must live as long as they may fire; the static in
    // Instance() sees to that.
    Hooks::newbieTask.Add([this](int type, int num) { Count(type, num); });
    Hooks::newDay.Add([this] {
        constexpr int kCameBack = 1;
        // Day 1 is no return; from day 2 on, each new day counts one.
        if (Store::Int("loginDay") > 1)
            Count(kCameBack, 1);
    });
}

NewbieTaskModel& NewbieTaskModel::Instance() {
    static NewbieTaskModel model;
    return model;
}

// Whoever is past the first level when they come needs no first steps.
void NewbieTaskModel::InitNewbieList() {
    // TaskBar calls this whenever it is shown: a filled list stays as it is, or progress would be
    // lost.
    if (!Tasks().empty())
        return;
    bool late = GameData::Instance().playInfo->playerLevel > 1;
    for (const auto& row : TaskRows::newbieTaskList()) {
        // A copy, since the state is written into it and the table's row must stay untouched.
        newbieStateInfo->m_newbieTaskList.push_back(Clone(row));
        newbieStateInfo->m_newbieTaskList.back()->isReward = late ? Goal::Claimed : Goal::Running;
    }
    // Without this, a list that is claimed from the start would make GiftWaits true for
    // latecomers.
    newbieStateInfo->_taskAllComplete = late;
    Save();
}

bool NewbieTaskModel::GiftWaits() const {
    // An empty list has 0 of 0 claimed, which would pass for finished without the check in the
    // middle.
    return !taskAllComplete() && GetTotalTaskNum() > 0 && ClaimedNum() == GetTotalTaskNum();
}

bool NewbieTaskModel::SetTaskCom() {
    if (!GiftWaits())
        return false;
    newbieStateInfo->_taskAllComplete = true;
    Announce();
    return true;
}

// What is done before its level has come can't be claimed yet.
int NewbieTaskModel::GetRewardNum() const {
    const int level = GameData::Instance().playInfo->playerLevel;
    // The waiting gift adds 1 as a bool. Without it, at level 3, done tasks of levels 2, 3 and 4
    // make 2.
    return GiftWaits() + int(std::ranges::count_if(newbieStateInfo->m_newbieTaskList, [=](const auto& task) {
        return task->isReward == Goal::Done && task->level <= level;
    }));
}

Goals::List NewbieTaskModel::Page(int level) const {
    List page = InOrder();
    std::erase_if(page, [=](const auto& goal) { return static_cast<const NewbieTaskInfo&>(*goal).level != level; });
    return page;
}

Goals::List NewbieTaskModel::Tasks() const {
    return {newbieStateInfo->m_newbieTaskList.begin(), newbieStateInfo->m_newbieTaskList.end()};
}

// The downcasts rest on Tasks() handing out nothing but NewbieTaskInfo.
int NewbieTaskModel::ActionOf(const Goal& goal) const { return static_cast<const NewbieTaskInfo&>(goal).taskType; }

int NewbieTaskModel::TextOf(const Goal& goal) const { return ToInt(static_cast<const NewbieTaskInfo&>(goal).desc1); }

int NewbieTaskModel::HintOf(const Goal& goal) { return ToInt(static_cast<const NewbieTaskInfo&>(goal).desc2); }

static std::vector<Way> ToWildcard() {
    std::vector<Way> ways = Way::ToMore(ItemRows::GetComposeChain(ItemIds::wildcard));
    ways.insert(ways.begin(), Way::Item(ItemIds::wildcard));
    return ways;
}

const std::map<int, Ways>& NewbieTaskModel::Places() const {
    constexpr const char *kAlice = "20", *kCarrots = "930";
    static const Ways kFactory{Way::Item("1540"), Way::NextLand()};
    // Built once, at the first call, and kept: the item rows behind the compose chains must be
    // loaded by then. Types 1 and 4 have no entry.
    static const std::map<int, Ways> kPlaces{
        {2, {Way::Mergeable()}},
        {3, Way::ToMore(ItemRows::GetComposeChain(kAlice))},
        {5, {Way::Kind(ItemInfo::Felling)}},
        {6, {Way::Customer(), Way::Orders(), Way::Story(), Way::NextLand()}},
        {7, {Way::NextLand()}},
        {8, Way::ToChests()},
        {9, {Way::Work()}},
        {10, {Way::Dialog("MergeDialog")}},
        {11, {Way::Harvest({kCarrots})}},
        {12, {Way::Shop()}},
        {13, {Way::NextLand()}},
        {14, {Way::Story(), Way::NextLand()}},
        {15, {Way::Site(), Way::NewSite(), Way::NextLand(), Way::Mergeable()}},
        {16, {Way::Mergeable(), Way::Kind(ItemInfo::Felling)}},
        {17, {Way::LuckyCards()}},
        {18, {Way::Sun(), Way::Mergeable()}},
        {19, {Way::Item(ItemIds::luckyChest), Way::NextLand()}},
        {20, kFactory},
        {21, kFactory},
        {22, {Way::Kind(ItemInfo::RichTree), Way::NextLand()}},
        {23, {Way::Work({ItemInfo::RichTree}), Way::NextLand()}},
        {24, {Way::Item(ItemIds::cowShed), Way::NextLand()}},
        {25, ToWildcard()},
        {26, Way::ToMore(ItemRows::GetComposeChain(ItemIds::smallestOrb))},
    };
    return kPlaces;
}
