#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/maps/zoo/ZooData.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/maps/zoo/ZoomMapCtl.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/BaseDialog.h"
#include "tests/game/GameTest.h"

// A player who comes into the zoo, and may be killed there at any moment.
class ZooVisit : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GameData::Instance().ReadLocalData();
        Forget();
        GameData::Instance().playInfo->playerLevel = 12;
        GameData::Instance().playInfo.Save();
        Enter();
    }
    void TearDown() override {
        Forget();
        GameTest::TearDown();
    }
    static void Forget() {
        ZooData::Instance().roleData.Clear();
        Map().m_openDic.Clear();
        Map().ClearIdleList();
    }
    // As after a kill: from what is saved.
    static void Enter() {
        ZooData::Instance().roleData.Read();
        Map().ClearIdleList();
        Map().m_openDic.Read();
        CommondInfo::NameScene = "ZoomScene";
        Scene::Load("ZoomScene");
        Frames(30);
    }
    // Reads what is told and closes what shows itself.
    static void Settle(int seconds = 12) {
        for (int i = 0; i < 2 * seconds; ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            for (auto* dialog : Scene::FindAll<BaseDialog>())
                dialog->CloseAction();
            Frames(30);
        }
    }
    static Object* Put(const std::string& itemId, Cell cell) { return Board().CreateItemByIdLocal(itemId, cell.Key()); }
    static std::string At(Cell cell) {
        auto tile = Map().GetMapTileInfoByLocal(cell.Key());
        return tile ? tile->itemId : "no land";
    }
    static RoleData& Zoo() { return RoleData::Instance(); }
    static GameMapInfoManager& Map() { return GlobalManager::zoomMapCtl(); }
    static ZoomItemCreateCtl& Board() { return *Scene::Find<ZoomItemCreateCtl>(); }
};
