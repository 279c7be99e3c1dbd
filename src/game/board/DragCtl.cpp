#include "game/board/DragCtl.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/board/GuideDlg.h"
#include "game/board/MergeRule.h"
#include "game/board/RedWorkerItem.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"

COMPONENT(DragCtl, BaseMoveCtl);

static Object* Guide() { return Scene::Find("Canvas/guideDlg"); }

// A lesson lets one kind be pressed at a time, and hears how it goes.
bool DragCtl::MayPress() {
    if (!GuideDlg::Allows(Info()->itemId))
        return false;
    if (Object* guide = Guide())
        guide->Send("HideHandGuide");
    return true;
}

void DragCtl::OnRelease(const Touch& touch) {
    bool merges = isCheck.size() >= 2;
    BaseMoveCtl::OnRelease(touch);
    if (Object* guide = Guide())
        guide->Send("MosueUpFun", merges);
}

// A red worker goes to work where he is put down. In a lesson nothing goes where it isn't meant to.
void DragCtl::dragOneType() {
    if (RedWorkerItem::Helps(*this, Grid::At(Owner().Position())))
        return;
    if (Guide() && isCheck.size() < 2)
        return CancelComp();
    BaseMoveCtl::dragOneType();
}

void DragCtl::ActionEnd() {
    int count = int(isCheck.size()) + 1;
    auto& game = GameData::Instance();
    auto& tables = GameModelManager::Instance();
    Rec<ItemInfo> target = tables.GetItemInfoById(PartOf<BaseMoveCtl>(Target())->Tile()->itemId);
    Rec<ItemInfo> made = tables.GetItemInfoById(target->composeId);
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
    if (count == 5) {
        Hooks::dailyTask(2, 1);
        Hooks::mainTask(10, "");
    }
    if (isRole)
        EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, made);
}
