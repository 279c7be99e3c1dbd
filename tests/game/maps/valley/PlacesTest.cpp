/*
 * Checks the valley as a place: what each part costs to draw, which things leave traces or lights,
 * where a finger lands, where people can walk and what the display says. Most tests first change
 * the shared model, then call Enter, which builds the scene anew from what is saved, and then look
 * objects up by name or type. Changes made after Enter are shown through UpdateItem, a message to
 * the view or a few frames. Scene objects belong to one visit, so they have to be looked up again
 * after the next Enter.
 */
#include "ValleyVisit.h"

#include <cstdio>

#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/GameCameraCtl.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/valley/ExplorMainUI.h"
#include "game/maps/valley/ExplorTargetCtl.h"

// Parts are numbered from 0 to kParts - 1. The loops that open areas start at 1, while the one
// that takes pictures visits part 0 as well.
static constexpr int kParts = ExplorGround::parts;

// With LOOK=FOLDER it leaves a picture of each part, as it opens and when all is done, and tells how many calls draw it.
TEST_F(ValleyVisit, EachPartIsAPlaceOfItsOwn) {
    constexpr int kMost = 40;  // beyond which the textures are put in order
    for (bool done : {false, true}) {
        for (int part = 1; part < kParts; ++part)
            Model().OpenArea(part);
        // With done false no branch applies, as each condition tests it. With done true the order
        // decides: what Goes is removed even if it has a repairid, then a repairid replaces the
        // objid, and only the remaining things that are Stays are marked as repaired.
        for (const auto& thing : Model().explorData->sceneItemDatas)
            if (auto row = ExplorModel::RowOf(*thing); done && row->type == ExplorItemConfig::Goes)
                thing->isremove = true;
            else if (done && row->repairid)
                thing->objid = row->repairid;
            else if (done && row->type == ExplorItemConfig::Stays)
                thing->isrepair = true;
        // Enter reads the slots again, so flags set by hand must be saved first or they would be
        // gone.
        Model().explorData.Save();
        Enter();
        Settle();
        for (int part = 0; part < kParts; ++part) {
            constexpr float kAbove = 84 * View::unit;
            Scene::Find<GameCameraCtl>()->bounds = {-100, -100, 200, 200};
            View::Main()->Owner().SetPosition(Vec3(ExplorGround::MiddleOf(part) * View::unit) + Vec3(0, kAbove));
            Pass(0.5f);
            TakePicture((done ? "done_" : "place_") + ToText(part));
            // Drawing is switched on for two frames so that LastFrame has calls to count, and is
            // switched off again before the next part.
            App::SetBlind(false);
            Frames(2);
            App::SetBlind(true);
            const int calls = Drawing::LastFrame().calls;
            if (LookFolder())
                std::printf("part %d: %d calls\n", part, calls);
            // A frame in which nothing was drawn would pass the upper limit, so zero calls must
            // fail.
            EXPECT_GT(calls, 0);
            EXPECT_LT(calls, kMost);
        }
    }
}

TEST_F(ValleyVisit, WhatWasClearedLeavesATraceAndWhatIsDoneBringsLight) {
    constexpr int kCoconuts = 47, kHill = 79;
    // The view is fetched on each call, so the same lambda still counts correctly after Enter has
    // loaded the scene again.
    auto count = [](const char* name) {
        return std::ranges::count_if(ExplorSceneView::Instance()->Owner().AllDown<Sprite>(), [=](Sprite* sprite) { return sprite->Owner().Name() == name; });
    };
    for (int part : {2, 4})
        Model().OpenArea(part);
    Enter();
    EXPECT_EQ(count("trace"), 0);
    // Lights are compared with this first number instead of zero, because some may shine before
    // anything is done.
    const auto lights = count("valley_light");
    Model().GetSceneItemData(kCoconuts)->isremove = true;
    Model().GetSceneItemData(kHill)->isrepair = true;
    Model().explorData.Save();
    // The coconuts are refreshed through UpdateItem. The hill gets no such call; the whole view is
    // sent WanderOn instead.
    Thing(kCoconuts).UpdateItem();
    ExplorSceneView::Instance()->Owner().SendDown("WanderOn");
    EXPECT_EQ(count("trace"), 1);
    const auto lit = count("valley_light");
    EXPECT_GT(lit, lights) << "the road over the hill";
    // The second visit is built from the save alone and must show the same trace and lights,
    // neither lost nor doubled.
    Enter();
    EXPECT_EQ(count("trace"), 1);
    EXPECT_EQ(count("valley_light"), lit);
}

// Those that are alive have a body in place of their picture, also when they have become something else.
TEST_F(ValleyVisit, WhatIsDoneIsStillThere) {
    for (int part = 1; part < kParts; ++part)
        Model().OpenArea(part);
    Enter();
    for (const auto& data : Model().explorData->sceneItemDatas) {
        ExplorSceneItem& thing = Thing(data->itemindex);
        if (!thing.Owner().Active())
            continue;
        data->isrepair = true;
        thing.UpdateItem();
        Frames(1);
        // A child whose name begins with "alive_" stands in for the picture, so the sprite is
        // asked for its picture name only when there is no such child.
        const bool isAlive = std::ranges::any_of(thing.Owner().Children(), [](const Object* part) { return part->Name().starts_with("alive_"); });
        EXPECT_TRUE(isAlive || !thing.Owner().Get<Sprite>()->PictureName().empty()) << ExplorModel::LookOf(*data);
    }
}

TEST_F(ValleyVisit, APalmSoundsUnderAFingerAndNotItsNeighbour) {
    constexpr int kFirst = 35, kLast = 41;
    Model().OpenArea(2);
    Enter();
    // Each palm is touched 48 units to the left and to the right of its position, 100 units up.
    // Owners are compared by address, so a neighbour of the same kind doesn't pass.
    for (int palm = kFirst; palm <= kLast; ++palm)
        for (float side : {-48.f, 48.f})
            EXPECT_EQ(&Collider::Topmost(Thing(palm).Owner().Position() + Vec3(side, 100) * View::unit)->Owner(), &Thing(palm).Owner())
                << palm << " at " << side;
}

TEST_F(ValleyVisit, PeopleGoRoundTheWaterAndReachAllThatStandsThere) {
    for (int part = 1; part < kParts; ++part)
        Model().OpenArea(part);
    Enter();
    const ExplorGround& ground = Scene::Find<ExplorTargetCtl>()->ground;
    int waters = 0;
    for (const auto& row : Config::Scenery())
        if (row->flat == ExplorScenery::Water) {
            ++waters;
            EXPECT_FALSE(ground.IsFree(ExplorGround::ToWorld(row->arenaid, row->x, row->y))) << row->picture;
        }
    // Without a lower limit the loop above would also pass if it had met no water at all.
    EXPECT_GE(waters, 2);
    const auto& tiles = Scene::Find("valley/ground")->Get<TileMap>()->Tiles();
    const auto fords = std::ranges::count_if(tiles, [&](const auto& tile) { return tile.second == "pond" && ground.IsFree(Grid::Centre(tile.first)); });
    EXPECT_GE(fords, 1);
    EXPECT_LE(fords, 5) << "under the bridge, and nowhere else";
    constexpr int kTemple = 5;
    EXPECT_FALSE(ground.IsFree(ExplorGround::ToWorld(kTemple, 60, 70))) << "its front wall";
    constexpr float kReach = 0.8f;  // of somebody who works
    for (const auto& place : Config::Things()) {
        // The way leads to a point just before the thing, so its last step is measured against the
        // thing itself and may be up to kReach away. The check for an empty way must come first,
        // as back() needs an element.
        Vec3 goal = ExplorGround::ToWorld(place->arenaid, place->x, place->y);
        auto way = ground.Find(ExplorGround::ToWorld(0, -245, -165), goal - Vec3(0, ExplorGround::before), ExplorGround::ToWorld(0, -180, -180));
        ASSERT_FALSE(way.empty());
        EXPECT_LT((way.back() - goal).Length(), kReach) << place->objid << " in part " << place->arenaid;
    }
}

TEST_F(ValleyVisit, ItsDisplayIsUpToDate) {
    Settle();
    // The number is written straight into the profile and no event is sent, so the display has to
    // notice it by itself within 1.2 seconds.
    GameData::Instance().playInfo->explorkey = 3;
    Pass(1.2f);
    EXPECT_EQ(Scene::Find("ui/lock/num")->Get<Label>()->GetText(), "3") << "a key that was just won";

    Ctl().AddPoints(1);
    auto [points, need] = Ctl().NextLevel();
    EXPECT_EQ(Scene::Find("ui/trackBtn/bar/text")->Get<Label>()->GetText(), ToText(points) + "/" + ToText(need)) << "a point, too";

    constexpr int kBridge = 6;
    ExplorSceneView::canBeDone(Thing(kBridge));
    auto turn = [] { return Scene::Find("taskflag/way")->LocalRotation(); };
    const float before = turn();
    // The view moves off to one side of the bridge, and the arrow must turn by more than 10 to
    // keep pointing there.
    View::Main()->Owner().SetPosition(Thing(kBridge).Owner().Position() + Vec3(3, 3));
    Frames(2);
    EXPECT_GT(std::abs(turn() - before), 10) << "it points to the bridge from wherever one looks";
}

TEST_F(ValleyVisit, AChestOfOnesChoiceShowsWhatIsInIt) {
    Settle();
    DialogManager::Call("OpenExplorActivityDlg");
    Frames(40);
    Scene::Find<BaseDialog>()->ClickDescPage(ItemRows::GetItemInfoById("2143"), nullptr);
    Frames(40);
    EXPECT_TRUE(Scene::Find("OpenBoxDlgNew"));
    TakePicture("valleychest");
}

TEST_F(ValleyVisit, AnIslandsTasksStayOnTheIsland) {
    auto& islands = IsolaDataCtl::Instance();
    islands.isolaStateInfo = std::make_shared<IsolaStateInfo>();
    IslandRuns::InitFixLandInfo();
    islands.Island()->completetasknum = 1;
    Enter();
    EXPECT_FALSE(Scene::Find("landtasknode"));
    // The islands' state isn't among the slots that Forget clears, so it is cleared here or later
    // tests would find it.
    islands.isolaStateInfo.Clear();
}
