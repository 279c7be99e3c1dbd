/*
 * Gives the valley's tests a player of level 12, a fresh expedition and short ways to reach the
 * model, the board and the scene. SetUp clears the old state, creates the expedition and enters;
 * TearDown clears it again, because the controllers are single instances that outlast a test.
 * Enter plays a kill and a restart: it reads the saved slots again and then loads the scene. Pass
 * and Frames let time go by, and Settle closes the stories and dialogs that would otherwise cover
 * the valley.
 */
#pragma once

#include <algorithm>
#include <cstdio>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorBoxItem.h"
#include "game/maps/valley/ExplorItemCreate.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/valley/ExplorSceneItem.h"
#include "game/maps/valley/ExplorSceneView.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/BaseDialog.h"
#include "tests/game/GameTest.h"
#include "tests/game/play/Readable.h"

// A player in the Lost Valley, who may be killed there at any moment. SIZE=1000x750 and LANGUAGE=dy choose how pictures of it look.
class ValleyVisit : public GameTest {
protected:
    using Config = ExplorConfigManager;

    void SetUp() override {
        // The size is read before the base class sets up the game, the language is applied after
        // it.
        if (const char* size = std::getenv("SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        GameTest::SetUp();
        if (const char* language = std::getenv("LANGUAGE"))
            Speak(language);
        Forget();
        GameData::Instance().playInfo->playerLevel = 12;
        GameData::Instance().playInfo.Save();
        Ctl().CreateOpenInfo();
        Enter();
    }
    void TearDown() override {
        Forget();
        GameTest::TearDown();
    }
    static void Forget() {
        // These are the same six slots that Enter reads. A new slot belongs in both places, or it
        // would leak into the next test or keep unsaved values through a kill.
        Ctl().openData.OnNeverMet();
        Ctl().openTimesInfos.OnNeverMet();
        Model().explorData.OnNeverMet();
        Model().taskInfos.OnNeverMet();
        Model().npcPos.OnNeverMet();
        Blanket().m_openDic.OnNeverMet();
        Blanket().ClearIdleList();
    }
    // As after a kill: from what is saved.
    static void Enter() {
        for (SaveSlot* slot : {static_cast<SaveSlot*>(&Ctl().openData), static_cast<SaveSlot*>(&Ctl().openTimesInfos),
                               static_cast<SaveSlot*>(&Model().explorData), static_cast<SaveSlot*>(&Model().taskInfos),
                               static_cast<SaveSlot*>(&Model().npcPos), static_cast<SaveSlot*>(&Blanket().m_openDic)})
            slot->Read();
        CommondInfo::NameScene = ExplorOpenCtl::scene;
        Scene::Load(ExplorOpenCtl::scene);
        Frames(30);
    }
    static void Pass(float seconds) {
        constexpr float kStep = 0.1f;
        // Time passes in steps of a tenth of a second, so half a second takes about five frames;
        // rounding can add one.
        for (float left = seconds; left > 0; left -= kStep)
            App::Frame(kStep);
    }
    // Reads what is told and closes what shows itself.
    static void Settle() {
        // Closing one dialog can bring up the next, so it looks again after each pause. It gives
        // up after 60 rounds instead of hanging.
        for (int i = 0; i < 60 && (Scene::Find<BaseStoryDialog>() || Scene::Find<BaseDialog>()); ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            for (auto* dialog : Scene::FindAll<BaseDialog>())
                dialog->CloseAction();
            Pass(0.6f);
        }
    }

    // These are looked up on each call. Don't keep a reference to a scene object across Enter,
    // which loads the scene again.
    static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }
    static ExplorModel& Model() { return ExplorModel::Instance(); }
    static GameMapInfoManager& Blanket() { return GlobalManager::explormapctl(); }
    static ExplorItemCreate& Board() { return *Scene::Find<ExplorItemCreate>(); }
    static ExplorSceneItem& Thing(int index) { return *ExplorSceneView::Instance()->Thing(index); }
    static ExplorBoxItem* Box(const std::string& kind, int index) {
        // The configuration knows the kind and index, the scene knows the object, and the position
        // joins them. It returns null if the box has no object in the scene.
        for (const auto& row : Config::Boxes())
            if (row->kind == kind && row->boxindex == index)
                for (auto* item : Scene::FindAll<ExplorBoxItem>())
                    if ((item->Owner().Position() - ExplorGround::ToWorld(row->arenaid, row->x, row->y)).Length() < 0.01f)
                        return item;
        return nullptr;
    }
    static int Have(int itemId) { return int(Board().GetItemsById(itemId).size()); }
    static void Put(int itemId, int count) { Board().Drop(std::vector(size_t(count), ToText(itemId)), {}); }
    // Finished entries are counted, so a result of 1 also shows that the task wasn't recorded
    // twice.
    static int Done(int taskId) {
        return int(std::ranges::count_if(Model().taskInfos, [=](const auto& task) { return task->taskid == taskId && task->state; }));
    }
    static bool AnyFree() { return !Model().Explorers()[0]->workdstate || !Model().Explorers()[1]->workdstate; }
    static void Merge(int itemId, int count) {
        auto info = ItemRows::GetItemInfoById(ToText(itemId));
        std::vector<std::string> cells;
        // The caller makes sure that enough pieces are there. Each one tells its cell before it is
        // destroyed, as the new item is made from these cells. Five pieces give two, other counts
        // give one.
        for (Object* item : Board().GetItemsById(itemId))
            if (int(cells.size()) < count) {
                cells.push_back(item->Get<BaseMoveCtl>()->Tile()->localPos);
                item->Send("DestroyItem");
            }
        Board().CreateComposeEvent(info, ItemRows::GetItemInfoById(info->composeId), cells, count == 5 ? 2 : 1, 0);
    }
};
