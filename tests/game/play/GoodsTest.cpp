/*
 * These tests hand the same goods to a player on five maps and check that each promised thing is
 * owned exactly once, either on a land or still waiting in a plane or a list. SetUp puts the state
 * of several maps in place, Travel enters a scene and clears it of stories and dialogs, and Open
 * sets what lies behind the gift. Owned counts before and after, CloseAll and Unload let the
 * things arrive in between, and a last test taps descriptions of single things.
 */
#include "MapTest.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/shop/goods/Sold.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/NewGetRewardDlg.h"
#include "game/ui/World.h"

namespace {
// A player of all maps, who gets things of three of them.
class GoodsTest : public MapTest {
protected:
    using Things = std::map<std::string, int>;

    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 4;  // nobody shows them the way to the zoo
        Store::SetInt("zooHouseGuide", 9);
        RoleData::Instance().zooGuide = 9;
        RoleData::Instance()._level = 5;
        RoleData::SaveRoleData();
        ExplorOpenCtl::Instance().CreateOpenInfo();
        auto& islands = IsolaDataCtl::Instance();
        islands.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        IslandRuns::InitFixLandInfo();
        islands.isolaStateInfo->firstEnter = 2;
        islands.SaveIsolaStateInfo();
    }
    // The scene name is set before the scene is loaded. A fixed number of rounds then steps
    // through stories and closes dialogs, because closing one may bring up the next.
    static void Travel(const std::string& scene) {
        CommondInfo::NameScene = scene;
        Scene::Load(scene);
        for (int i = 0; i < 12; ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            CloseAll();
        }
        MakeRoom();
    }
    static void MakeRoom() {
        constexpr int kEnough = 20;
        auto board = ItemCreateFactory::Shown();
        if (!board || !board->Parcels())
            return;
        // Free cells are counted again before each item, so clearing stops as soon as the map
        // reports twenty of them. A scene whose board is absent or has no parcels is left as it
        // is.
        for (Object* item : board->Owner().Children())
            if (auto thing = item->Get<BaseItem>(); thing && board->Map().ManyCellsLeft() < kEnough)
                item->Send("DestroyItem");
        Frames(60);
    }
    // The frames at the start give dialogs time to appear. Reward dialogs go first through their
    // own click, and only after a pause are the remaining dialogs closed.
    static void CloseAll() {
        Frames(60);
        for (auto* parcel : Scene::FindAll<NewGetRewardDlg>())
            parcel->ClickCloseEvent();
        Frames(30);
        for (auto* dialog : Scene::FindAll<BaseDialog>())
            dialog->CloseAction();
        Frames(30);
    }
    enum Behind { Nothing, ADialog, AWorld };
    // Nothing yields null, and the "taken" way relies on that to choose between the dialog and
    // Rewards. The world is put together by hand: a dialog that fills the screen, with a World on
    // its child "view".
    static BaseDialog* Open(Behind behind) {
        if (behind == Nothing)
            return nullptr;
        if (behind == ADialog)
            return DialogManager::Open<BaseDialog>("WuxianTili").Get();
        auto world = Object::Detached("world");
        Object* view = Object::Attach(Object::Detached("view"), world.get());
        view->SetSize({1334, 750});
        view->Add<World>();
        world->Add<BaseDialog>().fillsScreen = true;
        return Object::Attach(std::move(world), Scene::Find("Canvas"))->Get<BaseDialog>().Get();
    }
    // Taps each plane, also one that shouldn't be there.
    static void Unload() {
        Frames(120);
        // Eight taps at most, so a plane that never leaves ends in a failed expectation instead of
        // an endless loop. The camera goes to the plane first, and its place is looked up anew for
        // each tap.
        for (int taps = 0; taps < 8 && Scene::Find("sceneFeiji"); ++taps) {
            Vec3 place = Scene::Find("sceneFeiji")->Position();
            View::Main()->Owner().SetPosition(Vec3(place.XY()));
            Frames(1);
            Tap(place);
            Frames(100);
            CloseAll();  // an offer may have come
        }
    }
    // How many of these are on a land, or wait for one.
    static Things Owned(const std::vector<ItemReawrdInfo>& goods) {
        Things owned;
        for (auto* map : {&GlobalManager::mainMapCtl(), &GlobalManager::isolaMapCtl(), &GlobalManager::zoomMapCtl()})
            for (const auto& [cell, tile] : map->m_openDic)
                ++owned[tile->itemId];
        for (const auto* planes : {&ShopModel::Instance().shopStateInfo->feiJiList, &IsolaDataCtl::Instance().isolaStateInfo->feijiList})
            for (const auto& plane : *planes)
                for (const std::string& item : plane->itemList)
                    ++owned[item];
        for (const std::string& item : RoleData::Instance().mainSceneItems)
            ++owned[item];
        for (const auto& [key, items] : RoleData::Instance()._airList)
            for (int item : items)
                ++owned[ToText(item)];
        // Reduced to the kinds in question, so other things on the maps don't disturb the
        // comparison. A kind that nobody owns gets an entry of 0, which keeps the keys the same
        // before and after.
        Things asked;
        for (const auto& [id, count] : goods)
            asked[ToText(id)] = owned[ToText(id)];
        return asked;
    }
};
}

TEST_F(GoodsTest, WhatIsPromisedIsOwnedOnceWhereverAndHoweverItComes) {
    const std::vector<ItemReawrdInfo> goods{{1720, 2}, {5672, 1}, {3170, 1}};
    static const char* const kOver[] = {" over nothing: ", " over a dialog: ", " over a world: "};
    using Way = std::function<void(BaseDialog*)>;
    const std::vector<std::pair<const char*, Way>> ways{
        {"bought", [&](BaseDialog*) { Sold::Give(goods); }},
        {"given", [&](BaseDialog*) { Rewards::Give(goods); }},
        {"taken", [&](BaseDialog* dialog) {
             for (const auto& one : goods)
                 dialog ? dialog->Give(one, {}) : Rewards::Give({one});
         }}};
    for (const std::string& map : {std::string("MainScene"), std::string("LandActivity701Scene"), std::string("ZoomScene"),
                                   std::string(ExplorOpenCtl::scene), std::string(FairytownDataCtl::scene)}) {
        Travel(map);
        for (Behind behind : {Nothing, ADialog, AWorld})
            for (const auto& [name, give] : ways) {
                SCOPED_TRACE(map + kOver[behind] + name);
                BaseDialog* dialog = Open(behind);
                Frames(40);
                // Things pile up over the 45 rounds of this test, so each round measures from what
                // is owned now. With three of 1720 before, a gift of two must give five.
                Things expected = Owned(goods);
                for (const auto& [id, count] : goods)
                    expected[ToText(id)] += count;
                give(dialog);
                // Counted twice: the goods must be booked before a single frame has passed, and
                // unloading the planes must neither lose nor double them.
                EXPECT_EQ(Owned(goods), expected) << "at once";
                CloseAll();
                Unload();
                EXPECT_EQ(Owned(goods), expected);
                EXPECT_EQ(Scene::Find("sceneFeiji"), nullptr);
            }
    }
}

TEST_F(GoodsTest, ATapExplainsTheThingsOfOtherMapsToo) {
    auto dialog = DialogManager::Open<BaseDialog>("WuxianTili");
    Frames(30);
    for (auto [itemId, page] : {std::pair{"3210", "ZooBoxListPanel"}, {"3410", "StatueDialog"}, {"1720", "DialogBoxDesc"}}) {
        dialog->ClickDescPage(ItemRows::GetItemInfoById(itemId), &dialog->Owner());
        EXPECT_TRUE(DialogManager::IsOpen(page)) << itemId;
    }
}
