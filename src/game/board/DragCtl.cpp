/*
 * Adds the main map's lessons, tasks and role level to the carrying and merging of BaseMoveCtl.
 * Each override does its own checks around the base method: MayPress and dragOneType hold the
 * player to the current lesson, OnRelease reports to the guide, and ActionEnd does the counting
 * for a merge.
 */
#include "game/board/DragCtl.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/board/MergeRule.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"

COMPONENT(DragCtl, BaseMoveCtl);

constexpr int kFirstMerges = 0, kFiveIntoTwo = 101, kWildcard = 103, kRedWorkers = 105;  // lessons

static Object* Guide() { return Scene::Find("Canvas/guideDlg"); }

// In these the taught item is the only one that can be touched, and it only goes where it merges.
static bool TeachesMerging() {
    int lesson = GameData::Instance().guidId;
    return lesson == kFirstMerges || lesson == kFiveIntoTwo || lesson == kWildcard;
}

// Compares only where the current lesson and step have a row. In lesson 101, step 0 admits just
// item 320, while step 1 has no row and admits everything.
static bool IsTaught(const std::string& itemId) {
    struct Row {
        int lesson, step;
        const char* itemId;
    };
    static const Row kItems[] = {{kFirstMerges, 0, "60"},  {kFirstMerges, 1, "70"}, {kFirstMerges, 2, "80"},
                                 {kFiveIntoTwo, 0, "320"}, {kWildcard, 0, "2100"},  {kWildcard, 1, "2110"}};
    const GameData& game = GameData::Instance();
    for (const Row& row : kItems)
        if (row.lesson == game.guidId && row.step == game.guidStep)
            return itemId == row.itemId;
    return true;
}

bool DragCtl::MayPress() {
    if (!IsTaught(Info()->itemId))
        return false;
    if (Object* guide = Guide())
        guide->Send("HideHandGuide");
    return true;
}

void DragCtl::OnRelease(const Touch& touch) {
    // Read before the release is handled, since that may end the preview and with it the group.
    bool merges = isCheck.size() >= 2;
    BaseMoveCtl::OnRelease(touch);
    if (Object* guide = TeachesMerging() ? Guide() : nullptr)
        guide->Send("MosueUpFun", merges);
}

void DragCtl::dragOneType() {
    bool isJob = Info()->itemId == "2115" && lastVec3Int == Cell{-2, 6};
    // Two others plus the carried item make the three that a merge needs. In the workers' lesson,
    // only item 2115 dropped on (-2, 6) may go on.
    bool astray = TeachesMerging() ? isCheck.size() < 2 : GameData::Instance().guidId == kRedWorkers && !isJob;
    if (astray)
        return CancelComp();
    BaseMoveCtl::dragOneType();
}

void DragCtl::ActionEnd() {
    int count = int(isCheck.size()) + 1;
    auto& game = GameData::Instance();
    auto& tables = GameModelManager::Instance();
    Rec<ItemInfo> target = tables.GetItemInfoById(PartOf<BaseMoveCtl>(Target())->Tile()->itemId);
    // May be null where the target has no next stage, hence the checks on it below.
    Rec<ItemInfo> made = tables.GetItemInfoById(target->composeId);
    // The hint about merging five comes once, up to level 7, after a merge of three or four that
    // makes no character.
    if (count <= 4 && game.playInfo->playerLevel <= 7 && !game.isShowFifToTwo && made && made->itemType != "99") {
        game.isShowFifToTwo = 1;
        Hooks::showTip(372);
    }
    bool isRole = made && made->itemType == "99";
    if (isRole) {
        ++game.playInfo->roleLevel;
        game.playInfo.Save();
    }
    BaseMoveCtl::ActionEnd();
    Hooks::dailyTask(1, 1);
    Hooks::weeklyTask(14, 1);
    Hooks::monthlyPassTask(7, 1);
    // Exactly five count for these tasks; a merge of six does not.
    if (count == 5) {
        Hooks::dailyTask(2, 1);
        Hooks::mainTask(10, "");
    }
    if (isRole)
        EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, made);
}
