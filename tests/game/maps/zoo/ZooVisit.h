/*
 * Brings a player into the zoo scene and gives tests the means to act there and to look at the
 * result. Setting up wipes the zoo's progress, saves the level and the finished lessons, and then
 * enters, which reads the zoo's state back from what was saved. The role data and the land map can
 * be used before the scene is loaded, but the board is found in the scene.
 */
#pragma once

#include <map>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/maps/zoo/ZoomMapCtl.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/OpenBoxDlgNew.h"
#include "tests/game/GameTest.h"

// A player who comes into the zoo, and may be killed there at any moment.
class ZooVisit : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Comes before the lessons are saved, as it clears the same slot they are written to.
        Forget();
        GameData::Instance().playInfo->playerLevel = 12;
        GameData::Instance().playInfo.Save();
        KnowTheLessons();
        Enter();
    }
    void TearDown() override {
        Forget();
        GameTest::TearDown();
    }
    static void KnowTheLessons() {
        Zoo().zooGuide = 9;
        // Enter reads the slot again, so a zooGuide that was merely set in memory would be lost.
        RoleData::SaveRoleData();
        for (const char* lesson : {"zooHouseGuide", "zooBushGuide", "zooBagGuide", "zooDecorateGuide"})
            Store::SetInt(lesson, 9);
    }
    static void Forget() {
        RoleData::Slot().Clear();
        Map().m_openDic.Clear();
        Map().ClearIdleList();
    }
    // As after a kill: from what is saved.
    static void Enter() {
        // Both are read before the scene loads, so changes that were not saved are gone by then.
        RoleData::Slot().Read();
        Map().m_openDic.Read();
        CommondInfo::NameScene = "ZoomScene";
        Scene::Load("ZoomScene");
        Frames(30);
    }
    // Reads what is told and closes what shows itself.
    static void Settle(int seconds = 12) {
        // Each round passes 30 frames and counts as half a second: the usual 12 seconds are 24
        // rounds, or 720 frames. Looking anew in each round also catches what opens later.
        for (int i = 0; i < 2 * seconds; ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            for (auto* dialog : Scene::FindAll<BaseDialog>())
                dialog->CloseAction();
            Frames(30);
        }
    }
    static Object* Put(const std::string& itemId, Cell cell) { return Board().CreateItemByIdLocal(itemId, cell.Key()); }
    // Whoever taps a chest opens it, and has soon seen what came.
    static void Tap(Object* item) {
        item->Get<BaseItem>()->ClickPrefaItem();
        if (auto chest = Scene::Find<OpenBoxDlgNew>(); chest && chest->callBackOpen) {
            chest->ClickOpenEvent();
            chest->CloseAction();
            Frames(40);
        }
    }
    // Some of them may leave while others are tapped.
    static std::vector<Ref<Object>> Standing(const std::string& itemId) {
        auto items = Board().GetItemListById(itemId);
        return {items.begin(), items.end()};
    }
    // Counts things on closed or limited land too, which Kinds leaves out.
    static size_t Things() {
        size_t things = 0;
        for (const auto& [cell, tile] : Map().m_openDic)
            things += !tile->itemId.empty();
        return things;
    }
    // What stands on open land, by its kind
    static std::map<std::string, std::vector<std::string>> Kinds() {
        std::map<std::string, std::vector<std::string>> cells;
        for (const auto& [cell, tile] : Map().m_openDic)
            if (!tile->itemId.empty() && tile->IsOpen() && !tile->limit)
                cells[tile->itemId].push_back(cell);
        return cells;
    }
    // Three of a kind become one, wherever there are three, as long as the player has the patience.
    static int MergeAll(int most = 1000) {
        int merges = 0;
        // The flag is cleared before each pass and set again by a merge, so the loop ends after a
        // pass without one. Kinds is taken once per pass, so a kind merges at most once in it and
        // new items wait for the next. Nine of a kind take three passes to become three of the
        // next kind, which may merge in the fourth.
        for (bool again = true; std::exchange(again, false);)
            for (const auto& [itemId, places] : Kinds()) {
                auto info = GameModelManager::Instance().GetItemInfoById(itemId);
                if (!info || info->composeId.empty() || places.size() < 3 || merges == most)
                    continue;
                // The three go first, because the new item is placed on the cell of the first.
                for (size_t i = 0; i < 3; ++i)
                    Board().GetItemByLocal(places[i])->Send("DestroyItem");
                Board().CreateComposeEvent(info, GameModelManager::Instance().GetItemInfoById(info->composeId), {places[0]}, 1, 0);
                Frames(2);
                ++merges;
                again = true;
            }
        return merges;
    }
    // Gives an empty text for land with nothing on it, and "no land" where there is no tile.
    static std::string At(Cell cell) {
        auto tile = Map().GetMapTileInfoByLocal(cell.Key());
        return tile ? tile->itemId : "no land";
    }
    static RoleData& Zoo() { return RoleData::Instance(); }
    static GameMapInfoManager& Map() { return GlobalManager::zoomMapCtl(); }
    // Looked up on each call, since Enter loads the scene again; don't keep the reference across
    // it.
    static ZoomItemCreateCtl& Board() { return *Scene::Find<ZoomItemCreateCtl>(); }
};
