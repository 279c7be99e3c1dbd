/*
 * Plays on an island's board the way a player does, by sending taps and button messages to
 * objects, and checks the island's own state: stamina, stars, bag, planes, clouds and repairs. The
 * fixture arrives on the wide island before a test begins. Many tests enter the island again in
 * the middle of an action, as if the game had been killed; what the action was to bring must then
 * be neither lost nor given twice. Shifting the clock lets time pass without playing, and running
 * frames lets timers, flights and dialogs catch up.
 */
#include "IslandVisit.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CountTimeScript.h"
#include "game/board/ItemSprite.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/stars/StarEvent.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaFelledItem.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/IsolaMapUI.h"
#include "game/maps/island/LandDBaseItem.h"
#include "game/shop/goods/ShopModel.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/Rewards.h"

namespace {

class IslandTest : public IslandVisit {
protected:
    void SetUp() override {
        IslandVisit::SetUp();
        Arrive(LandActivityInfo::Wide);
    }
};

}

TEST_F(IslandTest, WorkCostsItsOwnStaminaAndEverythingIsThereAgain) {
    TakePicture("island");
    auto trees = Board().GetItemListByKindType(ItemInfo::Felling);
    ASSERT_FALSE(trees.empty());
    // The island keeps its own stamina in tiLiNum, apart from the tiLi of home, which work here
    // must leave alone.
    int items = Board().Count(), stamina = GameData::Instance().playInfo->tiLi;
    trees.front()->Send("ClickPrefaItem");
    EXPECT_EQ(trees.front()->At<Label>("CaiJiTips/view/time").GetText(), Texts::Of(980)) << "it takes no time";
    trees.front()->Send("ClickCaiJi");
    EXPECT_LT(data.isolaStateInfo->tiLiNum, 75);
    EXPECT_EQ(GameData::Instance().playInfo->tiLi, stamina);
    int left = data.isolaStateInfo->tiLiNum;
    Enter();
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, left);
    EXPECT_EQ(Board().Count(), items);
    Clock::Shift(10 * 180);
    // Ten points at 180 seconds each, with 75 as the limit. HasStamina() already counts them
    // before a frame has run, while tiLiNum itself is checked after the frames have brought it up
    // to date.
    EXPECT_TRUE(Board().HasStamina(std::min(75, left + 10))) << "at once, when the player comes back";
    Frames(70);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, std::min(75, left + 10));
}

TEST_F(IslandTest, ItsStoryIsToldToItsEndOnce) {
    EXPECT_FALSE(Scene::Find("StroyDialogNew"));
    data.isolaStateInfo->firstEnter = 0;
    data.SaveIsolaStateInfo();
    constexpr int kOfAnEarlierIsland = 99102;
    // A place in an older story is still stored for this scene. The island's story has to start
    // over it instead of going on from there.
    Store::SetInt(Stories::BeingTold("LandActivity701Scene"), kOfAnEarlierIsland);
    // The first visit leaves the story unfinished, so the second has to bring it again.
    for (int visit = 0; visit < 2; ++visit) {
        Enter();
        EXPECT_NE(Store::Int(Stories::BeingTold()), kOfAnEarlierIsland);
        EXPECT_TRUE(Scene::Find("StroyDialogNew")) << (visit ? "it was broken off" : "");
    }
    for (int tap = 0; tap < 8 && Scene::Find("StroyDialogNew"); ++tap) {
        Scene::Find("StroyDialogNew")->Send("OnClickStep");
        Frames(60);
    }
    Enter();
    EXPECT_FALSE(Scene::Find("StroyDialogNew"));
}

TEST_F(IslandTest, WhatTheLastRunWasTellingIsntToldInTheNext) {
    constexpr int kLeftInTheMiddle = 99102;
    Arrive(LandActivityInfo::Stars);
    data.isolaStateInfo->firstEnter = 0;
    data.SaveIsolaStateInfo();
    // A run of the other kind tells no story here, so what is stored for the same scene must stay
    // unheard, on later visits too.
    Store::SetInt(Stories::BeingTold("LandActivity701Scene"), kLeftInTheMiddle);
    for (int visit = 0; visit < 3; ++visit) {
        Enter();
        EXPECT_FALSE(Scene::Find("StroyDialogNew")) << visit;
    }
}

TEST_F(IslandTest, EachStarLevelIsPaidOnceAndShownBeforeTheNext) {
    auto needed = [](int level) { return IslandRows::GetLandStarLevelInfo(level, 701)->needStar; };
    // Enough for two levels and one star over. Level 1 is taken at once, level 2 waits until the
    // first has been shown, and its stamina comes with it: 75 + 20 = 95, then 115 and 135, beyond
    // the usual 75.
    IslandStars::AddStarNum(needed(1) + needed(2) + 1);
    EXPECT_EQ(data.isolaStateInfo->starLevel, 1);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 95) << "before anybody has closed the dialog";
    Enter();  // closed by a kill instead
    EXPECT_EQ(data.isolaStateInfo->starLevel, 2);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 115);
    IslandStars::AddStarNum(needed(3));
    // The stars for level 3 are there, but the dialog for level 2 is still to be closed.
    EXPECT_EQ(data.isolaStateInfo->starLevel, 2);
    Frames(40);
    Ref<Object> dialog = Scene::Find("LandStateDlg");
    dialog->Send("ClickClose");
    dialog->Send("ClickClose");
    // Runs until the old dialog is gone and a new one is there; 120 frames are the limit.
    for (int i = 0; i < 120 && (dialog || !Scene::Find("LandStateDlg")); ++i)
        Frames(1);
    EXPECT_EQ(data.isolaStateInfo->starLevel, 3);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 135);
    dialog = Scene::Find("LandStateDlg");
    for (bool closes : {false, true}) {
        Input::Press(0, Window::Size() / 2);
        Frames(40);
        Input::Release(0);
        Frames(60);
        EXPECT_EQ(!dialog, closes) << "a touch that has begun before the star was up is meant for the island";
    }
}

TEST_F(IslandTest, GiftsOfTheStarTrackAreHandedOverOnTheIslandOnce) {
    data.isolaStateInfo->starLevel = 2;
    int gold = GameData::Instance().playInfo->gold, gems = GameData::Instance().playInfo->zuanShi;
    auto claim = [] {
        DialogManager::Call("OpenLandStarDlg");
        Frames(40);
        // Takes the normal row, opens the golden one and takes again; the last message has nothing
        // left to take.
        for (const char* step : {"ClickGetReward", "OpenBuyVou", "ClickGetReward", "ClickGetReward"})
            Scene::Find("LandActivityDlg")->Send(step);
        Scene::Find("LandActivityDlg")->Send("ClickClose");
        Frames(200);
    };
    // Claimed again after a new entry: the sums below are those of one round, so the taken gifts
    // were saved.
    claim();
    Enter();
    claim();
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + 100);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + 5) << "the golden row is free here";
    std::vector<std::string> brought;
    // Things for the island go aboard a plane, while coins and gems are credited directly.
    for (const auto& plane : data.isolaStateInfo->feijiList)
        brought.insert(brought.end(), plane->itemList.begin(), plane->itemList.end());
    EXPECT_EQ(brought, (std::vector<std::string>{"5641", "5642"}));
    EXPECT_TRUE(data.isolaStateInfo->AllRewardHasGet());
    data.isolaStateInfo->getStarBuyReward.pop_back();
    EXPECT_FALSE(data.isolaStateInfo->AllRewardHasGet()) << "golden gifts wait, too";
}

TEST_F(IslandTest, StarsThatWorkersEarnMeanwhileShowOnTheTrack) {
    DialogManager::Call("OpenLandStarDlg");
    Frames(60);
    auto shown = [] { return Scene::Find("LandActivityDlg/view/state/points/num")->Get<Label>()->GetText(); };
    const std::string before = shown();
    // The dialog stays open, so its number has to follow the change without being opened again.
    IslandStars::AddStarNum(3);
    Frames(2);
    EXPECT_NE(shown(), before);
    EXPECT_EQ(shown(), IslandStars::StarsText());
}

TEST_F(IslandTest, TheFirstOneSaysThatTheOthersWaitForItsLastStar) {
    DialogManager::Call("OpenLandStarDlg");
    Frames(60);
    EXPECT_EQ(Scene::Find("LandActivityDlg/view/shore/host/said/text")->Get<Label>()->GetText(), Texts::Of(150468));
}

TEST_F(IslandTest, FireworksGreetWhatHasBeenReachedAndBought) {
    data.isolaStateInfo->starLevel = 2;
    // The progress last shown belongs to an earlier level, so a level has been reached that the
    // track hasn't greeted yet.
    data.isolaStateInfo->starLastPro = 0.9f;  // of the level before
    DialogManager::Call("OpenLandStarDlg");
    auto track = Scene::Find("LandActivityDlg/view/track");
    // Counts the sparks among the direct children of the track; they go once they have burnt down,
    // which is why the number returns to 0.
    auto sparks = [&] { return std::ranges::count(track->Children(), "giftSparks", [](Object* part) { return part->Name(); }); };
    Frames(40);
    EXPECT_EQ(sparks(), 1);
    TakePicture("sparks");
    Frames(100);
    EXPECT_EQ(sparks(), 0);
    Scene::Find("LandActivityDlg")->Send("OpenBuyVou");
    Frames(2);
    EXPECT_GT(sparks(), 0) << "over the golden row";
    Scene::Find("LandActivityDlg")->Send("ClickClose");
    Frames(200);
}

TEST_F(IslandTest, WhoWaitsSeesSomethingHop) {
    std::vector<int> hops;
    for (int frame = 0; frame < 700; ++frame) {
        Frames(1);
        // The condition is true for everything on the board. A height above 1.1 counts as a hop,
        // and since frame numbers are stored in order, the front one is the first hop.
        for (Object* item : Board().Where([](const auto&, const auto&) { return true; }))
            if (item->LocalScale().y > 1.1f)
                hops.push_back(frame);
    }
    ASSERT_FALSE(hops.empty());
    EXPECT_GT(hops.front(), 450);
}

TEST_F(IslandTest, CloudsPartWhenTheirItemWasMade) {
    auto land = Scene::Find<IsolaMapCreateCtl>();
    // Called while the item for part 2 hasn't been made: the part must stay closed.
    land->ClickClearFogEvent(2);
    EXPECT_FALSE(IslandCells::MaptypeIsOpen(2));
    land->At<Button>("yun2/lockItem").Click();
    Frames(5);
    auto family = Scene::Find("Canvas/cloudNeed/family");
    ASSERT_NE(family, nullptr);
    EXPECT_GT(family->ChildCount(), 2) << "all that leads there";
    TakePicture("need");
    // Clouds that are being destroyed no longer count. There are none while the part is locked,
    // more than 3 once 5603 exists, and none again after the part has opened and they have faded.
    auto clouds = [=] {
        const auto all = land->Owner().AllDown<Sprite>();
        return std::ranges::count_if(all, [](Sprite* look) { return look->Owner().Name() == "yun" && !look->Owner().Dying(); });
    };
    EXPECT_EQ(clouds(), 0);
    Board().CreateItemByPosition("5603", {});
    Frames(5);
    EXPECT_GT(clouds(), 3) << "one sees what waits there, and that it isn't open yet";
    land->ClickClearFogEvent(2);
    Frames(2);
    EXPECT_GT(clouds(), 3) << "they fade";
    Frames(60);
    EXPECT_EQ(clouds(), 0);
    EXPECT_TRUE(IslandCells::MaptypeIsOpen(2));
    // The things of the opened land are saved, so entering again must not put them down twice.
    int items = Board().Count();
    Enter();
    EXPECT_EQ(Board().Count(), items);
    EXPECT_TRUE(IslandCells::MaptypeIsOpen(2));
}

TEST_F(IslandTest, AKeyLeadsToTheTreasureThatIsStillClosed) {
    Object* key = Board().CreateItemByPosition("5672", {});
    Ref<Object> chests[] = {Board().CreateItemByPosition("5683", {}), Board().CreateItemByPosition("5683", {})};
    Frames(60);
    // Uses the key and tells at which chest the arrow appears, or -1. The arrow is destroyed, so
    // the next call can't mistake it for a new one.
    auto chosen = [&] {
        key->Send("ClickPrefaItem");
        EXPECT_NE(key->Find("TreasureKeyTips"), nullptr);
        key->Send("ClickUseBtn");
        Frames(2);
        for (int i = 0; i < 2; ++i)
            if (auto arrow = chests[i]->Find("jianTou")) {
                arrow->Destroy();
                return i;
            }
        return -1;
    };
    int first = chosen();
    ASSERT_GE(first, 0);
    EXPECT_EQ(chosen(), first);
    // A chest counts as opened by the cell it stands on. With two chests the other one is 1 -
    // first, and when both are opened no arrow may come.
    data.Island()->AddToOpenBaoZang(chests[first]->Get<BaseItem>()->Tile()->localPos);
    EXPECT_EQ(chosen(), 1 - first);
    data.Island()->AddToOpenBaoZang(chests[1 - first]->Get<BaseItem>()->Tile()->localPos);
    EXPECT_EQ(chosen(), -1);
}

TEST_F(IslandTest, PlanesBringTheIslandsOwnThingsAndTakeTheOthersHome) {
    auto planes = [] { return Scene::FindAll<FeiJIItem>(); };
    // The keys and the crystal can be used here and come with the island's plane; 1720 goes to the
    // plane list of home.
    Rewards::Grant({{5672, 2}, {1720, 1}, {2110, 1}});
    Rewards::Fly({}, {});
    Frames(90);
    Enter();
    ASSERT_EQ(planes().size(), 1u);
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->feiJiList.at(0)->itemList, (std::vector<std::string>{"1720"}));
    int keys = Board().GetItemNumById("5672");
    View::Main()->Owner().SetPosition(Vec3(planes()[0]->Owner().Position().XY()));
    Frames(1);
    Input::Press(0, View::ToScreen(planes()[0]->Owner().Position()));
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(Board().GetItemNumById("5672"), keys + 2);
    EXPECT_EQ(Board().GetItemNumById("2110"), 1) << "it helps there";
    // The record goes as soon as the load is on the board, while the plane itself may still be
    // flying off.
    EXPECT_TRUE(data.isolaStateInfo->feijiList.empty());
    Frames(120);
    EXPECT_TRUE(planes().empty());
}

TEST_F(IslandTest, WhatComesOutOfThingsEarnsStarsOnce) {
    Arrive(LandActivityInfo::Wide);
    int stars = data.isolaStateInfo->starNum;
    std::vector<std::string> things{"5603", "5601"};
    // The two things bring four stars together when they appear. Entering again builds the same
    // board anew and must add none.
    Board().CreateItemByList(things, Map().idleList.front()->localPos, {});
    EXPECT_EQ(data.isolaStateInfo->starNum, stars + 3 + 1);
    Enter();
    EXPECT_EQ(data.isolaStateInfo->starNum, stars + 3 + 1);
}

TEST_F(IslandTest, WhatDropsGoesToItsLikeUnlessThatIsLockedAway) {
    Arrive(LandActivityInfo::Wide);
    Rec<MapTileInfo> near = Map().idleList.front(), far = Map().idleList.back();
    // A 5607 stands in a locked cell at the far end. It must not draw the new one to it, so that
    // stays in the cell asked for.
    far->itemId = "5607";
    far->limit = true;
    Map().UpdateOpenMapDic(far);
    Board().CreateSceneItem(ItemRows::GetItemInfoById("5607"), far, far->Stand(), Came::Opened);
    Board().CreateItemByItemId("5607", near->localPos, near->Stand());
    EXPECT_EQ(near->itemId, "5607");
}

TEST_F(IslandTest, WhatLiesAboutIsTakenUpOnce) {
    auto& player = GameData::Instance().playInfo;
    player->isOverShowCollectTili = true;
    player->isOpenCollectTili = 1;
    data.isolaStateInfo->tiLiNum = 0;
    data.isolaStateInfo->recoverTiLiTime = Clock::Now();
    Board().RemoveAllItemById("2071");
    Object* large = Board().CreateItemByPosition("2073", {});
    for (const char* id : {"2071", "2072", "2073", "5631", "5632"})
        Board().CreateItemByPosition(id, {});
    large->Send("ClickPrefaItem");
    Frames(5);
    // Of the four stamina things made here three are taken: one of the two 2073 stays behind.
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 15 + 5 + 10);
    EXPECT_EQ(Board().GetItemNumById("2073"), 1);
    Board().GetItemByItemId("5631")->Send("ClickPrefaItem");
    Enter();
    EXPECT_EQ(Board().GetItemByItemType("2009"), nullptr);
    EXPECT_EQ(data.Island()->GetBagItemNum(5631) + data.Island()->GetBagItemNum(5632), 2);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 30);
}

TEST_F(IslandTest, WhoAnswersWhetherATapTakesAllStaminaHasSetTheSwitch) {
    auto& player = GameData::Instance().playInfo;
    for (bool all : {false, true}) {
        SCOPED_TRACE(all);
        player->isOverShowCollectTili = false;
        // The switch starts the other way round, so the answer has to be what sets it.
        player->isOpenCollectTili = !all;  // somebody has turned it in the settings before
        Board().RemoveAllItemById("2071");
        Make("2071", 3)->Send("ClickPrefaItem");
        auto question = Scene::Find<QuestionDlg>();
        ASSERT_TRUE(question);
        all ? question->ClickOk() : question->ClickNo();
        Frames(60);
        // With No only the tapped one of the three goes and 2 are left; with Ok none is.
        EXPECT_EQ(Board().GetItemNumById("2071"), all ? 0 : 2);
        EXPECT_EQ(player->isOpenCollectTili, int(all));
    }
}

TEST_F(IslandTest, ABushKeepsWhatFindsNoRoom) {
    Object* bush = Board().CreateItemByPosition("5670", {});
    std::string cell = bush->Get<BaseItem>()->Tile()->localPos;
    // One cell is left.
    while (Map().hasIdleTile())
        Board().CreateItemByPosition("5676", {});
    Board().GetItemByItemId("5676")->Send("DestroyItem");
    Frames(60);
    bush->Send("ClickPrefaItem");
    // What didn't fit is kept under the cell of the bush, so it is found again after entering.
    auto left = IslandCells::GetDropInfoByLocal(cell);
    ASSERT_NE(left, nullptr);
    size_t waits = left->dropItemList.size();
    EXPECT_GT(waits, 0u);
    IslandSources::Show(bush);
    EXPECT_FALSE(bush->Find("jianTou")) << "first it needs room";
    Enter();
    Board().RemoveAllItemById("5676");
    int items = Board().Count();
    Board().GetItemByLocal(cell)->Send("ClickPrefaItem");
    Frames(5);
    // The waiting things come out and the bush itself goes, hence one less: with 3 waiting the
    // board grows by 2.
    EXPECT_EQ(Board().Count(), items + int(waits) - 1);
    EXPECT_TRUE(data.isolaStateInfo->dropInfoList.empty());
}

TEST_F(IslandTest, ASpringGivesThreeTimes) {
    Board().RemoveAllItemById("9200");
    Board().RemoveAllItemById("2071");
    Object* spring = Board().CreateItemByPosition("9200", {});
    // Two come with each gift: 2 and 4 in the loop, 6 after it. With the third gift the spring
    // disappears, so the loop ends before it.
    for (int given = 2; given <= 4; given += 2) {
        spring->Send("ClickPrefaItem");
        spring->Send("ClickPrefaItem");  // it rests
        EXPECT_EQ(Board().GetItemNumById("2071"), given);
        Enter();
        spring = Board().GetItemByItemId("9200");
        ASSERT_NE(spring, nullptr);
        TakePicture("spring");
        spring->Send("ClickPrefaItem");
        Frames(40);
        TakePicture("spring-rests");
        EXPECT_EQ(Scene::Find("CdDialog")->At<Label>("view/caitiao/title").GetText(), Texts::Of(8303));
        Clock::Shift(TiLiItemInfo::kRest + 1);
        Frames(70);
    }
    spring->Send("ClickPrefaItem");
    Frames(2);
    EXPECT_EQ(Board().GetItemNumById("2071"), 6);
    EXPECT_EQ(Board().GetItemByItemId("9200"), nullptr);
    EXPECT_TRUE(data.isolaStateInfo->tiLiItemInfos.empty());
}

TEST_F(IslandTest, OnlyABombClearsTheBoulder) {
    Board().RemoveAllItemById("5676");
    Object* boulder = Board().CreateItemByPosition("5678", {});
    std::string cell = boulder->Get<BaseItem>()->Tile()->localPos;
    Frames(60);
    auto blast = [&] {
        boulder->Send("ClickPrefaItem");
        ASSERT_NE(boulder->Find("CollectUI"), nullptr);
        boulder->Find("CollectUI")->Send("ClickCollectEvent");
        Frames(2);
    };
    blast();
    EXPECT_EQ(IslandCells::GetFelledStateInfo(cell)->curStep, 0);
    Board().CreateItemByPosition("5676", {});
    Frames(60);
    blast();
    // The game ends while the bomb flies.
    EXPECT_EQ(Board().GetItemNumById("5676"), 0);
    Enter();
    Frames(30);
    boulder = Board().GetItemByLocal(cell);
    ASSERT_NE(boulder, nullptr);
    // The bomb was spent and the step saved at the press, not at the impact, so breaking off loses
    // neither.
    EXPECT_EQ(IslandCells::GetFelledStateInfo(cell)->curStep, 1);
    int items = Board().Count();
    boulder->Send("ClickPrefaItem");
    Frames(5);
    EXPECT_GT(Board().Count(), items);
    EXPECT_EQ(IslandCells::GetFelledStateInfo(cell), nullptr);
}

TEST_F(IslandTest, TheLastThingToFellGrowsBack) {
    // With the other things to fell gone, the 5653 made next is the last of them.
    for (Object* thing : Board().GetItemListByKindType(ItemInfo::Felling))
        thing->Send("DestroyItem");
    Frames(60);
    const std::string cell = Make("5653")->Get<BaseItem>()->Tile()->localPos;
    for (int step = 0; step < 2; ++step) {
        // A round is work, 60 seconds of waiting and a tap to gather. After the second round the
        // thing is used up and would vanish, but as the last one it starts again at step 0.
        Board().GetItemByLocal(cell)->Send("ClickCaiJi");
        Clock::Shift(60);
        Frames(90);
        Board().GetItemByLocal(cell)->Send("ClickPrefaItem");
        Frames(60);
    }
    ASSERT_TRUE(Board().GetItemByLocal(cell));
    EXPECT_EQ(Board().GetItemByLocal(cell)->Get<BaseItem>()->Info()->itemId, "5653");
    EXPECT_EQ(IslandCells::GetFelledStateInfo(cell)->curStep, 0);
}

TEST_F(IslandTest, WhatTheCloudsNeedGrowsBack) {
    using Ids = std::vector<std::string>;
    // A row holds the opened parts, the things standing there and those that must grow back. On
    // parts 1 and 4, for example, a single 5651 beside a 5653 is renewed, but with a second 5651
    // neither kind is.
    const struct {
        std::vector<int> open;
        Ids stand, growBack;
    } kLands[]{
        {{1}, {"5651"}, {"5651"}},
        {{1}, {"5651", "5653"}, {}},  // either opens land with more of the other
        {{1, 4}, {"5651", "5653"}, {"5651"}},
        {{1, 4}, {"5651", "5654", "5653"}, {"5651"}},  // what never grows back is of no help
        {{1, 4}, {"5651", "5652", "5653"}, {}},
        {{1, 4}, {"5651", "5651", "5653"}, {}},
        {{1, 2, 3, 5, 6}, {"5651", "5653", "5677"}, {"5653"}},
    };
    for (const auto& [open, stand, growBack] : kLands) {
        data.isolaStateInfo->openMapTypeList = open;
        // Things of the former row are removed first, as they would count for the next.
        for (Object* thing : Board().GetItemListByKindType(ItemInfo::Felling))
            thing->Send("DestroyItem");
        for (const std::string& id : stand)
            Make(id);
        Ids found;
        for (const std::string& id : stand)
            if (Board().GetItemByItemId(id)->Get<IsolaFelledItem>()->GrowsBack())
                found.push_back(id);
        EXPECT_EQ(found, growBack) << testing::PrintToString(stand) << " on " << testing::PrintToString(open);
    }
}

TEST_F(IslandTest, TheFirstBombsAreExplained) {
    Object* store = Board().CreateItemByPosition("5677", {});
    std::string cell = store->Get<BaseItem>()->Tile()->localPos;
    Frames(30);
    // Entering between the rounds closes the first explanation, and the second bomb must come
    // without one.
    for (int visit = 0; visit < 2; ++visit) {
        *IslandCells::GetFelledStateInfo(cell) = {.itemId = 5677, .localplace = cell, .state = IsolaFelledStateInfo::Dropping, .dropList = {"5676"}};
        Board().GetItemByLocal(cell)->Send("ClickPrefaItem");
        Frames(30);
        EXPECT_EQ(Scene::Find("LandTypeThreeDesc") != nullptr, visit == 0);
        Enter();
    }
}

TEST_F(IslandTest, ABasketSortsAndLosesNothing) {
    for (const char* id : {"5605", "5642", "5605", "5642", "5605"})
        Board().CreateItemByPosition(id, {});
    Object* basket = Board().CreateItemByPosition("9299", {});
    Frames(60);
    basket->Send("ClickPrefaItem");
    std::map<std::string, int> before, after;
    auto count = [&](auto& counts) {
        for (const auto& [key, tile] : Map().m_openDic) {
            // The map's key and the tile's own position must agree, before the sorting and after
            // it.
            EXPECT_EQ(key, tile->localPos);
            ++counts[tile->itemId];
        }
    };
    count(before);
    basket->Send("ClickUseBtnEvent");
    Enter();
    count(after);
    // The only change allowed is that the basket is used up and its cell is empty. Kinds whose
    // count falls to 0 are erased, since the second count has no entry for them.
    --before["9299"], ++before[""];
    std::erase_if(before, [](const auto& entry) { return !entry.second; });
    EXPECT_EQ(after, before);
    // Row by row, each kind follows the other.
    std::map<std::pair<int, int>, std::string> rows;
    for (Object* item : Board().Where([](const MapTileInfo&, const ItemInfo& info) { return !info.IsObstacle() && info.itemType != "2019"; })) {
        const MapTileInfo& tile = *item->Get<BaseItem>()->Tile();
        // With -y first, the map runs from the highest row down, and within a row by growing x.
        rows[{-Cell::Of(tile.localPos).y, Cell::Of(tile.localPos).x}] = tile.itemId;
    }
    EXPECT_TRUE(std::ranges::is_sorted(rows, {}, [](const auto& entry) { return entry.second; }));
}

TEST_F(IslandTest, AFishermanAsksForMoreEachTime) {
    Object* fisher = Board().CreateItemByPosition("5679", {});
    std::string cell = fisher->Get<BaseItem>()->Tile()->localPos;
    auto crabs = [&](int count) {
        while (count--)
            Board().CreateItemByPosition("5622", {});
        Frames(60);
    };
    Board().RemoveAllItemById("5622");
    crabs(1);
    TakePicture("fisher");
    fisher->Send("ClickTips");
    EXPECT_EQ(Board().GetItemNumById("5622"), 1);
    // One crab on the board and two in the bag make three. He wants two, takes the one from the
    // board first, and one stays in the bag.
    data.Island()->AddItemToBagInfo(5622, 2);
    fisher->Send("ClickPrefaItem");
    Frames(30);
    TakePicture("talks");
    EXPECT_TRUE(fisher->Find("LandDNpcTaskTips/talk")->Active());
    EXPECT_EQ(Board().GetItemNumById("5622"), 1) << "a tap on him only lets him talk";
    fisher->Send("ClickTips");
    // What he gives for them isn't lost when the game ends at once.
    Enter();
    EXPECT_EQ(Board().GetItemNumById("5622"), 0);
    EXPECT_EQ(data.Island()->GetBagItemNum(5622), 1);
    // What he owes is recorded at the exchange, and handed out with the next tap on him.
    ASSERT_EQ(data.Island()->landnpcinfos.size(), 1u);
    int owed = int(data.Island()->landnpcinfos[0]->dropList.size()), items = Board().Count();
    EXPECT_GE(owed, 3);
    fisher = Board().GetItemByLocal(cell);
    fisher->Send("ClickPrefaItem");
    EXPECT_EQ(Board().Count(), items + owed);
    EXPECT_TRUE(data.Island()->landnpcinfos.empty());
    crabs(1);  // with the one in the bag two, but now he wants three
    fisher->Send("ClickTips");
    EXPECT_TRUE(data.Island()->landnpcinfos.empty());
    crabs(1);
    fisher->Send("ClickTips");
    EXPECT_EQ(data.Island()->landnpcinfos.size(), 1u);
}

TEST_F(IslandTest, AMendedBridgeLeadsOn) {
    Object* bridge = Board().CreateItemByPosition("5665", {});
    Frames(60);
    EXPECT_FALSE(bridge->Get<ItemSprite>()->Moves()) << "it is broken";
    auto wish = bridge->Find("ItemSceneTips/bubble");
    EXPECT_EQ(wish->Get<Image>()->PictureName(), "skin/tip") << "nothing to take";
    EXPECT_FALSE(wish->Find("check")->Active());
    TakePicture("bridge");
    std::vector<std::string> goods{"5673"};
    Board().CreateItemByList(goods, "0,0,0", {});
    Object* planks = Board().GetItemByItemId("5673");
    Frames(60);
    EXPECT_TRUE(wish->Find("check")->Active());
    EXPECT_TRUE(planks->Get<ItemSprite>()->Moves());
    TakePicture("planks");
    EXPECT_EQ(planks->Get<BaseItem>()->TapHint(), 130702);
    planks->Send("ClickPrefaItem");
    ASSERT_NE(planks->Find("LandXiufuTips"), nullptr);
    EXPECT_FALSE(IslandCells::MaptypeIsOpen(8));
    // The repair is entered and part 8 opened at the press, before the planks arrive, so entering
    // right after it must find both.
    planks->Send("ClickAddBtnEvent");
    // The planks are still flying.
    std::string cell = bridge->Get<BaseItem>()->Tile()->localPos;
    Enter();
    EXPECT_TRUE(IslandCells::MaptypeIsOpen(8));
    EXPECT_TRUE(data.Island()->FixItemIsFixed("5665"));
    EXPECT_EQ(Board().GetItemNumById("5673"), 0);
    ASSERT_NE(Board().GetItemByLocal(cell), nullptr);
    EXPECT_TRUE(Board().GetItemByLocal(cell)->Get<ItemSprite>()->Moves());
    // It needs no more of them.
    planks = Board().CreateItemByPosition("5673", {});
    // With the bridge mended, planks have no tap hint and open no repair tips any more.
    EXPECT_EQ(planks->Get<BaseItem>()->TapHint(), 0);
    planks->Send("ClickPrefaItem");
    EXPECT_EQ(planks->Find("LandXiufuTips"), nullptr);
}

// It costs the island's stamina, and is known, paid and counted when it stands.
TEST_F(IslandTest, TheFinestThingsTakeTimeToBuild) {
    auto& tables = GameModelManager::Instance();
    // A task about 5606 replaces the island's own, so the end of the building can be seen in it,
    // too.
    data.Island()->mainTaskIds = {std::make_shared<LandMainTaskState>(LandMainTaskState{61, 1, 0, 1, 5606})};
    std::string cell = Map().idleList.front()->localPos;
    Board().CreateComposeEvent(tables.GetItemInfoById("5605"), tables.GetItemInfoById("5606"), {cell}, 1, 0);
    Frames(60);
    TakePicture("site");
    // A site isn't the thing yet: neither stars nor a find come before it stands.
    EXPECT_FALSE(IslandCells::ItemIsInOpenMap(5606));
    EXPECT_EQ(data.isolaStateInfo->starNum, 0);
    Board().GetItemByLocal(cell)->Send("StartJianZao");
    // The second press must not cost again: 75 - 5 = 70.
    Board().GetItemByLocal(cell)->Send("StartJianZao");
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 70);
    Frames(30);
    TakePicture("building");
    // The star event for building is running, so the missing stars in the dialog come from the
    // place and not from a closed event. It is cleared afterwards.
    StarEvent::Of(StarEvent::Build).run->actState = BuildActStateInfo::Running;
    Board().GetItemByLocal(cell)->GetDown<CountTimeScript>()->ClickForFree();
    Frames(2);
    EXPECT_FALSE(Scene::Find("CdDialog")->Find("view/stars")->Active()) << "those are for what is built at home";
    StarEvent::Of(StarEvent::Build).run.Clear();
    Enter();
    EXPECT_FALSE(IslandCells::ItemIsInOpenMap(5606));
    Clock::Shift(301);
    Frames(70);
    EXPECT_TRUE(IslandCells::ItemIsInOpenMap(5606));
    EXPECT_TRUE(data.Island()->mainTaskIds.front()->Done());
    EXPECT_GT(data.isolaStateInfo->starLevel, 0);
    EXPECT_TRUE(data.isolaStateInfo->buildList.empty());
}

TEST_F(IslandTest, CargoIsUnpackedAtTheHarbour) {
    Object* cargo = Board().CreateItemByPosition("5671", {});
    while (Map().hasIdleTile())
        Board().CreateItemByPosition("5676", {});
    int items = Board().Count();
    // The board is full, so what is inside goes to basedrops. One piece then moves into the cell
    // of the used cargo, which leaves inside - 1 for the harbour.
    cargo->Send("ClickPrefaItem");
    size_t inside = data.Island()->basedrops.size();
    EXPECT_GE(inside, 3u);
    Frames(60);
    // The cargo itself has left room for one.
    EXPECT_EQ(data.Island()->basedrops.size(), inside - 1);
    Enter();
    Board().RemoveAllItemById("5676");
    int left = Board().Count();
    EXPECT_LT(left, items);
    Scene::Find<LandDBaseItem>()->OnClick({});
    EXPECT_TRUE(data.Island()->basedrops.empty());
    EXPECT_EQ(Board().Count(), left + int(inside) - 1);
}

// What stands in a thicket shows the way out, and is the player's when that is cleared.
TEST_F(IslandTest, AThicketOpens) {
    Rec<MapTileInfo> tile = Map().idleList.front();
    tile->itemId = "5607";
    tile->limit = true;
    Map().UpdateOpenMapDic(tile);
    Object* item = Board().CreateSceneItem(ItemRows::GetItemInfoById(tile->itemId), tile, tile->Stand(), Came::Opened);
    Frames(2);
    // A thing in a locked cell lies on the board but doesn't count as owned.
    EXPECT_FALSE(IslandCells::ItemIsInOpenMap(5607));
    item->Send("ClickPrefaItem");
    Frames(90);
    ASSERT_TRUE(Scene::Find("paths"));
    EXPECT_GT(Scene::Find("paths")->ChildCount(), 1);
    // Opening from the cell to the right reaches this one as a neighbour and lifts its lock.
    Map().OpenAllNear((Cell::Of(tile->localPos) + Cell{1, 0}).Key());
    EXPECT_TRUE(item->Get<BaseItem>()->CanMerge());
    EXPECT_TRUE(IslandCells::ItemIsInOpenMap(5607));
    tile->limit = true;
    data.Island()->typindex = LandActivityInfo::Stars;
    Scene::Find("paths")->Destroy();
    item->Send("ClickPrefaItem");
    Frames(2);
    EXPECT_FALSE(Scene::Find("paths")) << "elsewhere an arrow does";
}

TEST_F(IslandTest, WhatLiesBetweenRocksAndShoreComesToItsLike) {
    constexpr const char *kRock = "5653", *kShell = "5601";
    Board().RemoveAllItemById(kShell);
    const Cell nook = Cell::Of(Map().idleList.back()->localPos);
    // Neighbours without a tile are shore. The others are emptied first and then closed with
    // rocks, so the nook has no free cell beside it.
    for (Cell edge : {Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}})
        if (auto tile = Map().GetMapTileInfoByLocal((nook + edge).Key())) {
            if (Object* there = Board().GetItemByLocal(tile->localPos))
                there->Send("DestroyItem");
            Board().CreateItemByIdLocal(kRock, tile->localPos);
        }
    Board().CreateItemByIdLocal(kShell, nook.Key());
    // Brought from elsewhere, the second shell has no room next to the first. After entering both
    // must lie side by side, wherever that is.
    Make(kShell)->Get<BaseMoveCtl>()->CarryTo(nook);
    Enter();
    const auto shells = Board().GetItemListById(kShell);
    ASSERT_EQ(shells.size(), 2u);
    const auto around = Board().GetItemAroundItem(Cell::Of(shells[0]->Get<BaseItem>()->Tile()->localPos));
    EXPECT_TRUE(std::ranges::count(around, shells[1]));
}
