/*
 * Checks what a player sees on the map: the looks that landmarks wear, the people who stroll
 * there, what turns see-through and what stands out while a story is told. The tests change the
 * state through GameData, GridManager or ItemCreateManager, send the event that announces it where
 * one is needed, let frames pass, and then read pictures, layers, tints and scales from the Scene.
 * Several call Enter and look their objects up again, which tells what was saved from what was
 * merely shown.
 */
#include "MapTest.h"
#include "engine/anim/Figure.h"
#include "engine/assets/Layouts.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Image.h"
#include "engine/draw/SeasonLook.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/land/AoxianDecorate.h"
#include "game/land/FeiJIItem.h"
#include "game/land/GridManager.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/Scenery.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/SeeThrough.h"
#include "game/land/Stroller.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

namespace {
class SightsTest : public MapTest {
protected:
    static AoxianDecorate& Sight(const char* name) { return *Scene::Find(name)->Get<AoxianDecorate>(); }
    static std::string LookOf(const char* name) { return Sight(name).Owner().Get<Sprite>()->PictureName(); }
    // Adds a look to those the player owns, without putting it on. To be worn it must be clicked
    // in the list, or saved with SaveAoxianUse and announced with UPDATEAOXIANIMG.
    static void Win(const char* type, const char* path) {
        GameData::Instance().playInfoCtl.AddAoxianItem(std::make_shared<AoxianDecorateInfo>(AoxianDecorateInfo{type, path, 1, 0}));
        Frames(70);
    }
    static void TapCastle() {
        // The camera goes to the very place that is tapped, two units above the castle's own
        // position, so the tap lands in the middle of the screen.
        View::Main()->Owner().SetPosition(Vec3(Sight("100").Owner().Position().XY()) + Vec3(0, 2));
        Tap(Sight("100").Owner().Position() + Vec3(0, 2));
        Frames(20);
    }
};
}

TEST_F(SightsTest, WhoHasAnotherLookForTheCastleChooses) {
    TapCastle();
    EXPECT_EQ(Scene::Find("DecorationUI"), nullptr) << "nothing to choose from";
    Win("100", "100_1");
    EXPECT_EQ(LookOf("100"), "UIIcon/100_0_0") << "it is won, not worn";
    TapCastle();
    ASSERT_NE(Scene::Find("DecorationUI"), nullptr);
    Sight("100").ClickChangeBtn();
    Frames(40);
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->LocalScale().x, 0);
    Scene::Find("DecorateDlg/view/list/content/100_1")->Get<Button>()->Click();
    EXPECT_EQ(LookOf("100"), "UIIcon/100_1_0");
    Scene::Find("DecorateDlg")->Send("CickBtnCloseEvent");
    Frames(60);
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->LocalScale().x, 1);
    EXPECT_EQ(Sight("100").Owner().Get<Sprite>()->GetLayer(), Layer::Default);
    // The list is closed by now, so this look can only come from what the click has saved.
    Enter();
    EXPECT_EQ(LookOf("100"), "UIIcon/100_1_0");
}

TEST_F(SightsTest, AGardenThatIsChosenStandsOutAtOnceAndTheMapMayBeLeft) {
    Win("104", "104_1");
    Sight("SeasonLand").ClickChangeBtn();
    Frames(40);
    Scene::Find("DecorateDlg/view/list/content/104_1")->Get<Button>()->Click();
    // The list isn't closed in this test, so its closing can't put the layer back. After Enter the
    // garden must lie on the default layer all the same.
    EXPECT_EQ(Scene::Find("seasonland_104")->AllDown<Sprite>().front()->GetLayer(), Layer::feiji);
    Enter();  // while the list is open
    EXPECT_EQ(Scene::Find("seasonland_104")->AllDown<Sprite>().front()->GetLayer(), Layer::Default);
}

TEST_F(SightsTest, OnlyTheWindmillWearsItsLookNotTheCloudsBeforeIt) {
    EXPECT_EQ(LookOf("101"), "UIIcon/101_0_0");
    EXPECT_EQ(Sight("101").At<Sprite>("clouds/cloud").PictureName(), "world/fog_cloud0");
}

TEST_F(SightsTest, StardustFallsFromTheStarlightMillAlone) {
    // Saves the look, announces it to landmark 101 and tells whether the stardust's child object
    // is there two frames later. The calls build on each other: the second one checks that the
    // child of the first is taken away again.
    auto wear = [](const char* look) {
        GameData::Instance().playInfoCtl.SaveAoxianUse(look, 101);
        EventManager::dispatchEvent(EventType::UPDATEAOXIANIMG, 101);
        Frames(2);
        return Sight("101").Owner().Find("look_101_4") != nullptr;
    };
    Win("101", "101_4");
    EXPECT_TRUE(wear("101_4"));
    EXPECT_FALSE(wear("101_0"));
}

TEST_F(SightsTest, AnIslandsLookIsShownAndTakenBack) {
    Living island;
    AoxianDecorate::islandsLook.Add(&island, [] { return std::string("103_1"); });
    EventManager::dispatchEvent(EventType::MOVETOAOXIAN, 103);
    Frames(2);
    EXPECT_NE(Sight("103").Owner().Find("ani"), nullptr) << "this one moves";
    // A tap somewhere else ends the showing: the moving child goes, and the landmark has its own
    // picture again.
    Input::Press(0, {20, 20});
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(Sight("103").Owner().Find("ani"), nullptr);
    EXPECT_EQ(LookOf("103"), "UIIcon/103_0_0");
}

TEST_F(SightsTest, TheGardenGoesWithTheSeasonUntilAnotherIsChosen) {
    EXPECT_NE(Scene::Find("seasonland_normal"), nullptr);
    GameData::Instance().isChristmas = 2;
    EventManager::dispatchEvent(EventType::UPDATEAOXIANIMG, 104);
    EXPECT_NE(Scene::Find("seasonland_halloween"), nullptr);
    Win("104", "104_1");
    GameData::Instance().playInfoCtl.SaveAoxianUse("104_1", 104);
    EventManager::dispatchEvent(EventType::UPDATEAOXIANIMG, 104);
    EXPECT_NE(Scene::Find("seasonland_104"), nullptr);
    EXPECT_EQ(Scene::Find("seasonland_halloween"), nullptr);
    // GameData is one instance for the whole process, so the season is put back for whatever runs
    // next.
    GameData::Instance().isChristmas = 0;
}

TEST_F(SightsTest, AtAFeastTheWholeLandLooksOtherwise) {
    static constexpr struct { const char *end, *ground; } kFeasts[] = {{"christmasClosetime", "snow"}, {"halloweenClosetime", "autumn"}};
    auto ground = [] { return SeasonLook::GroundOf(*PartOf<TileMap>(Scene::Find("Grid/ground"))->Tile({2, -4})); };
    auto sea = [] { return Scene::Find("Sea")->AllDown<Image>().front()->PictureName(); };
    // SeasonLook::Find gives the same picture as Pictures::Find where a name has no look of its
    // own for the season. A difference therefore means that the feast changes it.
    auto looksOtherwise = [](const char* name) { return SeasonLook::Find(name, Shade::None) != Pictures::Find(name); };
    const std::string before = ground();
    Scene::Find<GridManager>()->OpenMapByType(2);
    auto house = [] { return ItemCreateManager::Instance()->GetItemByItemId("390")->Find("Producer/house")->Get<Image>(); };
    for (const auto& feast : kFeasts) {
        // A feast runs until the time stored under its name: a day from now starts it, and the 0
        // at the end of the turn stops it. Without that 0 the second feast would be tested while
        // the first still runs.
        Store::SetInt(feast.end, Clock::Now() + 86400);
        Enter();
        EXPECT_EQ(ground(), feast.ground) << "it was " << before;
        EXPECT_EQ(sea(), std::string("world/water_") + feast.ground);
        EXPECT_TRUE(looksOtherwise("land/tree"));
        EXPECT_EQ(house()->PictureName(), SeasonLook::NameOf("producer/390"));
        for (const auto& [moving, picture] : {std::pair("alive_390", "land/fountain"), {"alive_490", "producer/490"}, {"alive_690", "producer/690"}}) {
            Ref<Object> body = Layouts::Create(moving, &ItemCreateManager::Instance()->Owner())->Find("body");
            Frames(2);
            EXPECT_EQ(body->Get<Image>()->PictureName(), SeasonLook::NameOf(picture)) << "also while it works";
            body->Parent()->Destroy();
        }
        EXPECT_FALSE(looksOtherwise("land/ghost")) << "it has one look all year";
        Frames(300);
        TakePicture(std::string("feast_") + feast.ground);
        Ref<Object> chest = DialogManager::Call("OpenBoxDlg", std::string("1720"));
        Frames(30);
        EXPECT_EQ(chest->At<Image>("view/ground").PictureName(), std::string("chest/ground_") + feast.ground);
        Store::SetInt(feast.end, 0);
    }
    Enter();
    EXPECT_EQ(ground(), before);
    EXPECT_EQ(sea(), "world/water");
    EXPECT_FALSE(looksOtherwise("land/tree"));
}

TEST_F(SightsTest, PeopleComeWithTheirLandAndStrollThere) {
    Object& gardener = *Scene::Find("gardener");
    EXPECT_EQ(gardener.Get<Figure>(), nullptr);
    Scene::Find<GridManager>()->OpenMapByType(gardener.Get<Stroller>()->land);
    EventManager::dispatchEvent(EventType::OPENYUNEVENT);
    ASSERT_NE(gardener.Get<Figure>(), nullptr);
    Vec3 first = gardener.Position(), far;
    // This is a minute at 60 frames a second. The farthest place is kept instead of the last,
    // since whoever strolls to and fro may end where they began. The first turn must set far in
    // any case, as it starts at the origin, which may be farther from the gardener than any place
    // on the way.
    for (int i = 0; i < 60 * 60; ++i) {
        Frames(1);
        if ((gardener.Position() - first).Length() > (far - first).Length() || i == 0)
            far = gardener.Position();
    }
    EXPECT_GT((far - first).Length(), 1);
    Enter();
    EXPECT_NE(Scene::Find("gardener")->Get<Figure>(), nullptr);
}

TEST_F(SightsTest, WhoStrollsStopsToSayHello) {
    Object& lady = *Scene::Find("lady");
    Scene::Find<GridManager>()->OpenMapByType(lady.Get<Stroller>()->land);
    EventManager::dispatchEvent(EventType::OPENYUNEVENT);
    Frames(60 * 6);
    auto& body = *lady.Get<Figure>();
    ASSERT_EQ(body.Playing(), "walk");
    View::Main()->Owner().SetPosition(lady.Position());
    Input::Press(0, View::ToScreen(lady.Position() + Vec3(0, 0.25f)));
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(body.Playing(), "welcome");
    Vec3 place = lady.Position();
    Frames(30);
    EXPECT_EQ(lady.Position(), place);
    // She still stood after 30 frames; 90 more are enough for the greeting to end, so it lasts no
    // longer than about two seconds.
    Frames(90);
    EXPECT_EQ(body.Playing(), "walk");
    EXPECT_NE(lady.Position(), place);

    GameData::Instance().guidId = GuideDlg::Wildcard;
    Frames(1);
    EXPECT_EQ(lady.Alpha(), 0) << "nobody stands before what a lesson shows";
}

// The castle's fountain stands where players once had a cell.
TEST_F(SightsTest, ACellThatIsNoLongerPlayedOnIsKeptUntilItIsEmpty) {
    auto& board = GlobalManager::mainMapCtl();
    ASSERT_FALSE(board.m_openDic.Has("0,0,0"));
    // The record of the neighbouring cell is cloned, so that moving it to 0,0,0 leaves the
    // neighbour itself alone. With item 320 on it the cell must outlast Enter; with an empty
    // itemId it must be gone. The comparison with 0 looks at the first character: '3' gives true,
    // the end of the empty text gives false.
    auto cell = board.GetMapTileInfoByLocal("1,0,0")->Clone();
    cell->localPos = "0,0,0";
    cell->wordpPos = "0,0,0";
    for (const char* item : {"320", ""}) {
        cell->itemId = item;
        board.UpdateMapInfo(cell);
        board.SaveOpenMapDic();
        Enter();
        EXPECT_EQ(board.m_openDic.Has("0,0,0"), *item != 0);
    }
}

TEST_F(SightsTest, CloudsPartBeforeANewPlayerOnly) {
    // Empties both the opened areas and the cells, and saves both, since Enter reads them again.
    // The two calls then differ in the stored GuideId alone, so that number decides whether clouds
    // part.
    auto comeToAnEmptyLand = [](int lesson) {
        player().openMapTypeList.clear();
        GameData::Instance().playInfo.Save();
        GlobalManager::mainMapCtl().m_openDic.Clear();
        GlobalManager::mainMapCtl().SaveOpenMapDic();
        Store::SetInt("GuideId", lesson);
        Enter();
        return Scene::Find("Grid/cloud") != nullptr;
    };
    EXPECT_FALSE(comeToAnEmptyLand(100));
    EXPECT_TRUE(comeToAnEmptyLand(0));
    Frames(150);
    EXPECT_EQ(Scene::Find("Grid/cloud"), nullptr);
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemByItemId("60")->LocalScale().x, 1);
}

TEST_F(SightsTest, OneSeesThroughATreeWhatMergesBehindIt) {
    auto& board = *ItemCreateManager::Instance();
    GridManager& land = *Scene::Find("Grid")->Get<GridManager>();
    for (int type : {2, 3, 4, 5, 6})
        land.OpenMapByType(type);
    Frames(120);
    // A tree of the clock wood, and the cell behind its crown
    const Cell tree{-8, -1}, behind{-7, 0};
    View::Main()->Owner().SetPosition(Grid::Centre(tree));
    Sprite* crown = nullptr;
    for (Scenery* scenery : Scene::FindAll<Scenery>())
        if (scenery->cell == tree.Key())
            crown = scenery->Owner().Get<Sprite>();
    ASSERT_NE(crown, nullptr);
    // Whatever stands behind the crown goes first, and the frames after it let the crown fade
    // back, so that 255 is a true beginning.
    if (Object* item = board.GetItemByLoacl(behind))
        item->Send("DestroyItem");
    Frames(120);
    EXPECT_EQ(crown->Tint().a, 255);
    // The light below the crown has a transparency of its own. Fading the tree may dim it, but
    // afterwards it must be back at 112 and not at the crown's 255; the 1 allows for rounding.
    constexpr int kSoft = 112;
    auto& light = Object::Create("light", &crown->Owner())->Add<Sprite>();
    light.SetTint(Color(255, 200, 100, kSoft));
    board.CreateItemByIdLocal("60", behind.Key());
    Frames(120);
    EXPECT_LT(crown->Tint().a, 140);
    board.GetItemByLoacl(behind)->Send("DestroyItem");
    Frames(120);
    EXPECT_EQ(crown->Tint().a, 255);
    EXPECT_NEAR(light.Tint().a, kSoft, 1);
}

TEST_F(SightsTest, ThroughALandmarkOneSeesGiftsAndWhatItsLandHasBrought) {
    auto& board = *ItemCreateManager::Instance();
    GridManager& land = *Scene::Find("Grid")->Get<GridManager>();
    for (int type : {2, 3, 4, 5, 6, 7})
        land.OpenMapByType(type);
    Frames(120);
    for (const char* name : {"101", "103"}) {  // the windmill, and the fountain in the middle
        SCOPED_TRACE(name);
        const Object& sight = *Scene::Find(name);
        const Sprite& picture = *sight.Get<Sprite>();
        const Cell foot = Cell::Of(sight.Get<Scenery>()->cell);
        View::Main()->Owner().SetPosition(sight.Position());
        Frames(120);
        std::string behind;
        std::vector<Object*> found;
        // Walks over a square of seven by seven cells that begins at the landmark's foot: way 9,
        // for one, is the cell 2 further in the first direction and 1 in the second. Way 0 would
        // be the foot itself. Cells that aren't hidden or don't belong to the map are passed over,
        // and the last one that is left serves for the items below.
        for (int way = 1; way < 49; ++way) {
            const std::string cell = (foot + Cell{way % 7, way / 7}).Key();
            if (!SeeThrough::AllHidden().contains(cell) || !GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell))
                continue;
            behind = cell;
            if (Object* item = board.GetItemByLocal(cell))
                found.push_back(item);
        }
        ASSERT_FALSE(behind.empty());
        // Obstacles don't count as something the land has brought. The landmark must be
        // see-through exactly when one of the items found is something else.
        const bool brings = std::ranges::any_of(found, [](Object* item) { return !item->Get<BaseItem>()->Info()->IsObstacle(); });
        EXPECT_EQ(picture.Tint().a < 140, brings);
        for (Object* item : found)
            item->Send("DestroyItem");
        for (auto [item, isGift] : {std::pair{"60", false}, {"860", false}, {"2150", true}, {"1720", true}}) {
            if (Object* before = board.GetItemByLocal(behind))
                before->Send("DestroyItem");
            Frames(2);
            board.CreateItemByIdLocal(item, behind);
            Frames(120);
            EXPECT_EQ(picture.Tint().a < 140, isGift) << item;
        }
        // Item 60 left the landmark opaque in the loop above. Now an arrow leads to it, and that
        // alone must make the landmark fade, until Tell(nullptr) ends the leading.
        board.ChangeItem(board.GetItemByLocal(behind), "60");
        board.ShowJianTou(behind);
        Frames(120);
        EXPECT_LT(picture.Tint().a, 140) << "they are led to it";
        ItemInfoBar::Tell(nullptr);
        Frames(120);
        EXPECT_GT(picture.Tint().a, 140);
    }
}

TEST_F(SightsTest, WhatWasClearedLeavesSomethingThatMakesRoom) {
    auto& board = *ItemCreateManager::Instance();
    auto traces = [] { return Scene::Find("traces")->ChildCount(); };
    EXPECT_EQ(traces(), 0);
    for (Object* obstacle : board.GetItemListByKindType(ItemInfo::Felling)) {
        // The cell is read before the obstacle is destroyed, because afterwards there is nothing
        // left to ask.
        std::string cell = obstacle->Get<BaseMoveCtl>()->Tile()->localPos;
        int before = traces();
        obstacle->Send("DestroyItem");
        Frames(70);
        EXPECT_EQ(traces(), before + 1);
        bool stands = Scene::Find("traces")->Children().back()->Get<Sprite>()->GetLayer() == Layer::Default;
        board.CreateItemByIdLocal("60", cell);
        Frames(70);
        // The bool counts as a number here. With no trace before, something that stands leaves 0 +
        // 0 once an item needs its cell, while flowers leave 0 + 1.
        EXPECT_EQ(traces(), before + !stands) << "what stands gives way, flowers lie below";
    }
    EXPECT_EQ(board.GetItemListByKindType(ItemInfo::Felling).size(), 0u);
}

TEST_F(SightsTest, WhatAStoryTellsOfIsSeenMeanwhile) {
    Rewards::Give({{60, 1}}, {});
    Frames(90);
    ASSERT_EQ(Scene::FindAll<FeiJIItem>().size(), 1u);
    const Object& plane = Scene::FindAll<FeiJIItem>()[0]->Owner();
    player().storyList = {31, 33};
    Object* coin = ItemCreateManager::Instance()->CreateItemByPosition("1960", {});
    ItemPanel::Toggle("CollectUI", coin);
    Object* chest = ItemCreateManager::Instance()->CreateItemByPosition("1720", {});
    ASSERT_TRUE(chest);
    Frames(120);
    auto story = Scene::Find("StroyDialogNew");
    ASSERT_TRUE(story);
    TakePicture("chest");
    EXPECT_FALSE(ItemPanel::IsOpen(coin)) << "it would shine, too, and call the map back to itself";
    auto speech = story->Find("desc");
    // The chest belongs to the map and the speech to the story, so both are brought into the
    // story's own space. Half the height above the middle of the speech is its upper edge, and the
    // chest must lie higher than that.
    EXPECT_GT(story->ToLocal(chest->Position()).y, story->ToLocal(speech->ToWorld({0, speech->Size().y / 2})).y);
    const Visual &look = *chest->Get<Sprite>(), &dark = *Scene::Root().Find("mapveil")->GetDown<Image>();
    EXPECT_TRUE(DrawOrder::Above(look, dark)) << "it stands out before the dark land";
    EXPECT_TRUE(DrawOrder::Above(dark, *plane.GetDown<Image>())) << "no plane hides it";
    story->Destroy();
    Frames(2);
    EXPECT_EQ(chest->Get<Sprite>()->GetLayer(), Layer::Default);
}

TEST_F(SightsTest, WhoTapsTheFirstPearlBeforeItsStoryKnows) {
    player().storyList = {32, 33};
    auto drop = [] { return ItemCreateManager::Instance()->CreateItemByPosition("1900", {}); };
    // The tap comes in the same frame as the pearl, before its story can begin. The second pearl
    // isn't tapped at all and must still bring no story, since the player has shown that they
    // know.
    drop()->Send("ClickPrefaItem");
    Frames(120);
    EXPECT_FALSE(Scene::Find("StroyDialogNew")) << "nothing stands there any more";
    drop();
    Frames(120);
    EXPECT_FALSE(Scene::Find("StroyDialogNew"));
}

TEST_F(SightsTest, WhoMergesTheFirstPearlsIsStillToldToTapThem) {
    player().storyList = {32, 33};
    auto& board = *ItemCreateManager::Instance();
    // The item changes before a frame has passed, so the story that 1900 was to bring has to hold
    // for 1910, too.
    board.ChangeItem(board.CreateItemByPosition("1900", {}), "1910");
    Frames(120);
    EXPECT_TRUE(Scene::Find("StroyDialogNew"));
}
