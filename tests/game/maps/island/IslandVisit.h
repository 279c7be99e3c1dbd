/*
 * Puts a player on an island whose state is fully known and loads its scene. Arrive builds that
 * state in memory, saves it and hands over to Enter, which reads it back, so a visit starts from
 * the saved records.
 */
#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameData.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "tests/game/GameTest.h"

// A player on the first island, which may play another kind.
class IslandVisit : public GameTest {
protected:
    void Arrive(int kind) {
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        Map().m_openDic.Dict::Clear();
        IslandRuns::InitFixLandInfo();
        data.Island()->typindex = kind;
        data.isolaStateInfo->tiLiNum = 75;
        data.isolaStateInfo->firstEnter = 2;
        data.SaveIsolaStateInfo();
        Enter();
    }
    void SetUp() override {
        GameTest::SetUp();
    }
    void TearDown() override {
        data.isolaStateInfo.Clear();
        Map().m_openDic.Clear();
        GameTest::TearDown();
    }
    // As after a kill: from what is saved.
    void Enter() {
        data.isolaStateInfo.Read();
        Map().m_openDic.Read();
        Scene::Load("LandActivity701Scene");
        Frames(30);
    }
    Object* Make(const std::string& id, int count = 1) {
        Object* item = nullptr;
        // The count is tested before it drops, so 3 makes three items and 0 makes none and returns
        // null. It must not be negative. With several, the last one made is returned.
        while (count--)
            item = Board().CreateItemByPosition(id, {});
        Frames(2);
        return item;
    }
    static GameMapInfoManager& Map() { return GlobalManager::isolaMapCtl(); }
    // The scene must have been loaded by Enter, because the search result is dereferenced at once.
    static IsolaItemCreateCtl& Board() { return *Scene::Find<IsolaItemCreateCtl>(); }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};
