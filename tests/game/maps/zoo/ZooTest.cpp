/*
 * Covers the course of the zoo: its first story, levels and what they pay, families that move into
 * houses, lessons, airships and the traffic with the main map. Tests usually bring about a moment
 * directly, by a thing on a cell, a level or a stored lesson, and then let frames pass until the
 * scene has answered. Enter stands for a kill and a new start, so whatever is checked after it has
 * survived or been made up for. Settle goes between, so that waiting dialogs and stories don't get
 * in the way. Lists and hooks that outlive a test are emptied again where a test has filled them.
 */
#include "ZooVisit.h"

#include "engine/anim/Figure.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/land/FeiJIItem.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/life/tasks/Ways.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooPlace.h"
#include "game/maps/zoo/ZooRoomItem.h"
#include "game/maps/zoo/ZooYard.h"
#include "game/shop/offers/Magnet.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

// Lets animals grow up as the result of a merge, one on each given cell, without setting out those
// that would be merged.
static void Grow(const char* from, const char* to, std::vector<std::string> cells) {
    auto rowOf = [](const char* id) { return GameModelManager::Instance().GetItemInfoById(id); };
    // Counted before the call, because the arguments are evaluated in no fixed order and the move
    // could empty the list first.
    const int count = int(cells.size());
    Scene::Find<ZoomItemCreateCtl>()->CreateComposeEvent(rowOf(from), rowOf(to), std::move(cells), count, 0);
}

TEST_F(ZooVisit, BeginsWithRabbitsAndTheirMeadow) {
    EXPECT_TRUE(Zoo().activeAnimalList.empty());
    EXPECT_EQ(At({1, 2}), "no land");
    // Puts the player back before the first story. It has to be saved, since the next line starts
    // the game anew.
    GameData::Instance().playInfo->storyList.clear();
    Store::SetInt("storyId", 0);
    Zoo().zooGuide = 0;
    RoleData::SaveRoleData();
    Enter();  // killed before the first story could begin
    EXPECT_TRUE(Scene::Find<BaseStoryDialog>());
    Settle();
    EXPECT_EQ(Zoo().activeAnimalList, std::vector{1});
    EXPECT_EQ(Zoo().zooUnlockTypeList, (std::vector{1, 2}));
    EXPECT_EQ(At({2, 1}), "") << "the middle of the meadow is open,";
    EXPECT_EQ(At({7, 4}), "no land") << "the rest waits for a grown rabbit";
    size_t cells = Map().m_openDic.Count();
    for (int start = 0; start < 2; ++start) {
        Enter();
        Settle(3);
        // Further starts mustn't open the same land again or any more of it.
        EXPECT_EQ(Map().m_openDic.Count(), cells);
    }
}

TEST_F(ZooVisit, OnFullLandOnlyAGiftHopsAndNoWishBox) {
    constexpr const char* kWishBox = "3241";
    Settle();
    // Nothing that could be merged may stay, or a hint for it would mix with what is watched here.
    for (Object* animal : Board().GetMergeable())
        animal->Send("DestroyItem");
    while (Map().hasIdleTile())
        Put(kWishBox, Cell::Of(Map().idleList.front()->localPos));
    // Watches every frame and collects the kinds that were ever stretched beyond 1.2. A hop is
    // short and would be missed by a look at the end.
    const auto hopped = [] {
        std::set<std::string> kinds;
        for (int frame = 0; frame < 640; ++frame, Frames(1))
            for (const auto& [kind, cells] : Kinds())
                for (const std::string& cell : cells)
                    if (Board().GetItemByLocal(cell)->LocalScale().y > 1.2f)
                        kinds.insert(kind);
        return kinds;
    };
    const Cell cell = Cell::Of(Board().GetItemByItemId(kWishBox)->Get<BaseMoveCtl>()->Tile()->localPos);
    // The cell that is watched lies in the middle of the view.
    View::Main()->Owner().SetPosition(Vec3(Grid::Centre(cell).XY()));
    for (const auto& [thing, hops] : {std::pair(ItemIds::zooGift, std::set<std::string>{ItemIds::zooGift}), {kWishBox, {}}}) {
        // Both things take turns on the same cell, so that only their kind can make the
        // difference. The land is full again each time.
        Board().GetItemByLoacl(cell)->Send("DestroyItem");
        Put(thing, cell);
        EXPECT_EQ(hopped(), hops);
    }
}

// Somebody merges so fast that a level is reached before the first family could be told of.
TEST_F(ZooVisit, NoFamilyIsForgotten) {
    for (bool killed : {false, true}) {
        SCOPED_TRACE(killed);
        Forget();
        Map().m_openDic.Save();
        KnowTheLessons();
        Enter();
        // A whole level's experience at once, before the first family has been told of.
        ZoomItemCreateCtl::AddExperience(Zoo().CountLevelExperience(), {});
        if (killed)
            Enter();
        Settle(20);
        // The level brings the second family, but the first must come before it and not be
        // skipped, whether or not the game was killed in between.
        EXPECT_EQ(Zoo().activeAnimalList, (std::vector{1, 2}));
        EXPECT_EQ(Zoo().zooUnlockTypeList, (std::vector{1, 2, 3}));
        EXPECT_FALSE(Zoo().inLevelState);
    }
}

TEST_F(ZooVisit, EachLevelIsPaidOnceAndBringsItsAnimalsAndLand) {
    Settle();
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    int need = 0, coins = 0;
    for (int level = 0; level < 3; ++level) {
        // The experience stands in the row of the level that is left, the coins in the row of the
        // one that is reached. So rows 0 to 2 are added up for the one and 1 to 3 for the other.
        need += levels[size_t(level)]->experience;
        coins += ToInt(levels[size_t(level) + 1]->rewardNumList[0]);
    }
    ZoomItemCreateCtl::AddExperience(need, {});
    Frames(60);
    // The experience suffices for shown level 4, but only the first of the three steps has been
    // taken while its dialog is open.
    EXPECT_EQ(Zoo().ShownLevel(), 2) << "one after another";
    ASSERT_TRUE(Scene::Find("ZooLevelUp"));
    RoleData::Slot().Clear();
    // The display is brought level with the purse, so that a later difference can only come from
    // coins shown twice or not at all.
    GameData::Instance().UIInfo.gold = GameData::Instance().playInfo->gold;
    Enter();  // killed while the player reads it
    Settle(20);
    EXPECT_EQ(Zoo().ShownLevel(), 4);
    EXPECT_EQ(Zoo()._experience, 0);
    EXPECT_FALSE(Zoo().inLevelState);
    // The player starts with no coins, so the purse holds just the three rewards. The one for the
    // level that was cut short is neither lost nor paid again.
    EXPECT_EQ(GameData::Instance().playInfo->gold, coins);
    EXPECT_EQ(GameData::Instance().UIInfo.gold, coins) << "and nothing is shown twice";
    EXPECT_EQ(Zoo().activeAnimalList, (std::vector{1, 2, 8, 3}));
    EXPECT_EQ(Zoo().zooUnlockTypeList, (std::vector{1, 2, 3, 4, 5}));
    EXPECT_FALSE(Zoo()._shopGoods.empty()) << "the shop opens";
    EXPECT_TRUE(Zoo().IsHasMagic(3) && Zoo().IsHasMagic(4));
}

TEST_F(ZooVisit, SomeLevelsBringWhatNobodySells) {
    Settle();
    struct Gift { int level; const char* item; };
    for (auto [level, item] : {Gift{12, "3241"}, Gift{18, "3242"}, Gift{24, "3244"}}) {
        // For level 12 the zoo is set to 10; the full experience lifts it to 11, which is shown as
        // 12.
        Zoo()._level = level - 2;
        Zoo().SetExperience(Zoo().CountLevelExperience());
        ASSERT_EQ(Zoo().ShownLevel(), level);
        Enter();
        Settle();
        int aboard = 0;
        for (const auto& [key, cargo] : Zoo()._airList)
            aboard += int(std::ranges::count(cargo, ToInt(item)));
        // The airships of the earlier rounds may still be there, but each round asks for an item
        // of its own.
        EXPECT_EQ(aboard, 1) << item;
    }
}

TEST_F(ZooVisit, PetsOfTheMainMapTeachNothingHere) {
    Living pets;
    // A bonus as a pet would give it. If the zoo asked for it, the 8 points below would come out
    // differently.
    Hooks::petBuff.Add(&pets, [](int) { return 0.5f; });
    Rec<ItemInfo> rabbit = GameModelManager::Instance().GetItemInfoById("4013");
    ASSERT_EQ(rabbit->addExp, 8);
    int before = Zoo()._experience;
    Board().Pay(*rabbit, {});
    EXPECT_EQ(Zoo()._experience, before + 8);
    // The number the player reads must be the one that was really added, without the bonus as
    // well.
    EXPECT_EQ(Board().Earned(*rabbit), std::pair(std::string(ZoomItemCreateCtl::claws), 8)) << "and so it is told";
}

TEST_F(ZooVisit, TheFirstPetKnocksAtHome) {
    struct Heard : Living {
        void Story(const EventData& event) { stories.push_back(event.data.To<int>()); }
        std::vector<int> stories;
    } heard;
    EventManager::addEventListener(EventType::PLAYSTORY, {&heard, &Heard::Story});
    PetSystemCtl& pets = PetSystemCtl::Instance();
    pets.data.Clear();
    // Opens the pets for this player, who has none yet, so their first story is due. It must wait,
    // however often the zoo is entered.
    GameData::Instance().playInfo->openFunList.push_back(17);
    for (int visit = 0; visit < 2; ++visit) {
        Enter();
        Frames(90);
    }
    EXPECT_TRUE(pets.PetSystemIsOpen());
    EXPECT_FALSE(Holds(heard.stories, PetSystemCtl::kFirstStory));
    // The pets are shared by the whole program, so their data doesn't stay for the next test.
    pets.data.Clear();
}

TEST_F(ZooVisit, WhoLeftBeforeTheGiftBushWasExplainedHearsOfItLater) {
    constexpr int kStory = 2340, kItsLand = 6;
    struct Heard : Living {
        void Story(const EventData& event) { stories.push_back(event.data.To<int>()); }
        std::vector<int> stories;
    } heard;
    EventManager::addEventListener(EventType::PLAYSTORY, {&heard, &Heard::Story});
    Settle();
    Store::SetInt("zooBushGuide", 0);
    Enter();
    // The lesson is due, but the land it belongs to is still closed.
    EXPECT_FALSE(Holds(heard.stories, kStory));
    Zoo().AddUnlockType(kItsLand);
    Enter();
    EXPECT_TRUE(Holds(heard.stories, kStory));
    Settle();
    // Forgets what was heard so far, so that the last start is judged alone.
    heard.stories.clear();
    Enter();
    EXPECT_FALSE(Holds(heard.stories, kStory)) << "once";
}

TEST_F(ZooVisit, WhoComesForItsGiftsIsLedToThem) {
    Settle();
    ASSERT_TRUE(Board().CreateItemByPosition(ItemIds::zooGift, {}));
    const auto isPointedAt = [] {
        Frames(240);
        return Board().GetItemByItemId(ItemIds::zooGift)->Find("jianTou") != nullptr;
    };
    // The plain way to the zoo comes first, to show that the gift isn't pointed at without being
    // asked for.
    for (const bool comesForThem : {false, true}) {
        comesForThem ? Way::ZooGifts().lead() : Way::Zoo().lead();
        Frames(60);
        Enter();
        EXPECT_EQ(isPointedAt(), comesForThem);
    }
}

TEST_F(ZooVisit, TheFirstGrownAnimalMovesIntoItsHouse) {
    GameData::Instance().AddMapOpenType(1);
    Settle();
    const Cell place{-3, -5}, house{7, 4};
    Put("4015", place);
    int before = Zoo()._experience;
    Frames(60);
    EXPECT_EQ(At(place), "");
    EXPECT_EQ(At(house), "4901");
    // The house covers more cells than the one it is listed under, and the others carry its id as
    // a flag.
    EXPECT_EQ(Map().GetMapTileInfoByLocal(Cell{6, 3}.Key())->flagItemId, "4901");
    EXPECT_EQ(Zoo().GetZooRoomInfo("4901")->level, 1);
    // When the 30 points fill the first level, _experience starts again at 0. They are added back
    // then, so 0 + 30 and 30 + 0 both pass.
    EXPECT_EQ(Zoo()._experience + 30 * (Zoo()._level == 1), before + 30) << "30 are a level";
    ASSERT_TRUE(Scene::Find("ZooRoomUnLockPanel"));
    Enter();
    Settle();

    // A present, and most of a day until the next.
    auto room = [] { return Board().GetItemByItemId("4901")->Get<ZooRoomItem>(); };
    View::Main()->Owner().SetPosition({1.4f, 3, -10});
    Frames(90);
    EXPECT_TRUE(room()->Owner().Find("effect/roomready"));
    TakePicture("zoohouse-ready");
    EXPECT_TRUE(room()->Collect());
    EXPECT_TRUE(room()->Owner().Find("effect/roomrests"));
    Frames(90);
    TakePicture("zoohouse-rests");
    // A second collection right after the first brings nothing.
    EXPECT_FALSE(room()->Collect());
    Clock::Shift(22 * 3600);
    Enter();
    // After 22 hours it is still too early, and the restart hasn't shortened the wait. One hour
    // later the present is ready.
    EXPECT_FALSE(room()->Collect());
    Clock::Shift(3600);
    Frames(90);
    EXPECT_TRUE(room()->Owner().Find("effect/roomready"));
    EXPECT_TRUE(room()->Collect());
    // 15 leaves from the first present and 1 from the second.
    EXPECT_EQ(Zoo()._greenGold, 16) << "the first present is for a look into the shop";

    // The next one stays with the others and makes the house better.
    Grow("4014", "4015", {Cell{-2, -5}.Key()});
    Settle(3);
    EXPECT_EQ(Zoo().GetZooRoomInfo("4901")->level, 2);
    // Only the first one moves in. This one stays on its cell though it counts for the house.
    EXPECT_EQ(At({-2, -5}), "4015");
    // Once more for the same house, which brings it to level 3 for the picture.
    Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4015"));
    Frames(600);
    View::Main()->Owner().SetPosition({2.2f, 2, -10});
    TakePicture("zoohome");
}

TEST_F(ZooVisit, WhoStandsBesideARoofIsTouchedThemselves) {
    Settle();
    // The two neighbours that a roof could hide from the finger.
    const auto behind = [](Cell place) { return std::array{place + Cell{1, 0}, place + Cell{0, 1}}; };
    const auto room = std::ranges::find_if(Map().idleList, [&](const auto& tile) {
        const Cell place = Cell::Of(tile->localPos);
        // Needs a spot where the house fits and both cells behind it are open and empty.
        return Board().HasRoomForLarge(place) && std::ranges::all_of(behind(place), [](Cell cell) { return Map().IsInIdleList(cell.Key()) >= 0; });
    });
    ASSERT_NE(room, Map().idleList.end());
    // Copied out of the list now, because the house and the animals change idleList and the
    // iterator may not outlast that.
    const Cell place = Cell::Of((*room)->localPos);
    Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4015"));
    const Object* house = Board().CreateLarge("4901", place);
    Frames(60);
    // True if the thing itself would get a touch at that place, and not something drawn over it.
    auto isTouched = [](const Object* thing, Vec3 at) { return Collider::Topmost(at) == thing->Get<Collider>().Get(); };
    // The roof still belongs to the house where nobody stands beside it.
    EXPECT_TRUE(isTouched(house, house->Position() + Vec3(0, 0.8f)));
    for (Cell beside : behind(place)) {
        const Object* animal = Put("4011", beside);
        Frames(60);
        EXPECT_TRUE(isTouched(animal, animal->Position())) << beside.Key();
    }
}

TEST_F(ZooVisit, WhatStandsWhereAHouseBelongsIsPointedAt) {
    Settle();
    Put("4015", {-3, -5});
    Scene::Find<ZoomMapCtl>()->OpenMapByUnLockInfo(*GameModelManager::Instance().GetZooUnLockInfoByAnimal(4015));
    // One of the cells that the house needs, though not the one it is listed under.
    Ref<Object> rabbit = Put("4011", {6, 3});
    ASSERT_TRUE(rabbit);
    Frames(120);
    // The grown animal is there and the land is open, so only the rabbit keeps the house from
    // being built.
    EXPECT_FALSE(Zoo().GetZooRoomInfo("4901"));
    EXPECT_TRUE(rabbit->Find("jianTou"));
    TakePicture("zooblocked");
    rabbit->Send("DestroyItem");
    Frames(120);
    EXPECT_TRUE(Zoo().GetZooRoomInfo("4901")) << "then the animal moves in";
}

TEST_F(ZooVisit, WhoeverGrowsUpBeforeTheHouseStandsCountsForIt) {
    Settle();
    // Two grow up at once while there is no house. The first brings it to level 1, the second to
    // level 2, even though the game is started anew right after.
    Grow("4014", "4015", {Cell{-3, -5}.Key(), Cell{-2, -5}.Key()});
    Enter();
    Settle();
    EXPECT_EQ(Zoo().GetZooRoomInfo("4901")->level, 2);
    // Those who were noted for later have been counted and mustn't be counted again at the next
    // start.
    EXPECT_TRUE(Zoo().grownEarly.empty());
}

TEST_F(ZooVisit, TwoFamiliesThatGrowUpAtOnceAreBothToldBeforeTheirHouses) {
    Settle();
    Zoo().AddUnlockType(3);
    Enter();
    Settle(3);
    // A dialog that is already open holds back the news, so that both families have to wait for
    // their turn.
    PopupQueue::OpenDiaogByName("bag", 0, [] { return DialogManager::Open("ZooDecoratePanel"); });
    Put("4015", {-3, -5});
    Put("4025", {-2, -5});
    Frames(200);
    // Both houses exist by now, but neither has been told of yet.
    ASSERT_TRUE(Zoo().GetZooRoomInfo("4901") && Zoo().GetZooRoomInfo("4902"));
    Scene::Find("ZooDecoratePanel")->Get<BaseDialog>()->CloseAction();
    std::vector<Ref<Object>> news;
    for (int second = 0; second < 20; ++second) {
        Frames(60);
        // A panel that is just closing is still found in the next round. Comparing it with the
        // last one keeps it from being counted twice.
        if (auto panel = Scene::Find("ZooRoomUnLockPanel"); panel && (news.empty() || news.back() != panel)) {
            // A house keeps the size 0 until its news is read, and the families come in the order
            // in which they moved in.
            EXPECT_EQ(Board().GetItemByItemId(news.empty() ? "4901" : "4902")->LocalScale().x, 0) << "first it is told";
            news.emplace_back(panel);
            panel->Get<BaseDialog>()->CloseAction();
        } else if (auto other = Scene::Find<BaseDialog>())
            other->CloseAction();
    }
    EXPECT_EQ(news.size(), 2u);
    for (const char* house : {"4901", "4902"})
        EXPECT_EQ(Board().GetItemByItemId(house)->LocalScale().x, 1);
}

// A land's story is about a friend who is still to be found.
TEST_F(ZooVisit, WhoHasNotComeYetDoesNotTalk) {
    constexpr int kOfTheCats = 23205, kNext = 23207, kJack = 4;
    auto& player = *GameData::Instance().playInfo;
    Settle();
    for (int friends : {kJack - 1, kJack}) {
        // First with one friend too few for the story of land 5, then with just enough.
        player.roleLevel = friends;
        // Set back in each round, so that the same stories are open again the second time.
        player.storyList = {23203, 23204};
        for (int land : {5, 7})
            Zoo().AddUnlockType(land);
        // Reports ten merges without making them, as stories come after merges.
        for (int merges = 0; merges < 10; ++merges)
            BaseMoveCtl::merged(MapKind::Other, {3, 1, 0, GameModelManager::Instance().GetItemInfoById("4012")}, Board());
        Frames(60);
        // While the friend is missing, his story is passed over for the next one and not told
        // without him.
        EXPECT_EQ(Store::Int(Stories::BeingTold()), friends < kJack ? kNext : kOfTheCats);
        Settle(4);
    }
}

// A story was on the screen when the game was closed. Another phone has been on the main map since, and was told something there.
TEST_F(ZooVisit, TheLessonOfTheFirstHouseComesBackAfterAStory) {
    constexpr int kAboutTheRabbits = 23205;
    Settle();
    Store::SetInt("zooHouseGuide", 0);
    Put("4015", {-3, -5});
    Frames(60);
    auto tell = [](int story) { DialogManager::Open<StoryDialogNew>("StroyDialogNew")->UpdateBySotryId(story); };
    // This story stays on the screen when the scene changes, so it hasn't been heard to the end.
    tell(kAboutTheRabbits);
    Scene::Load("MainScene");
    Frames(60);
    // Another story is told on the main map and finished there. It mustn't take the place of the
    // one that the zoo still owes.
    tell(30);
    Settle(8);
    Enter();
    ASSERT_TRUE(Scene::Find<BaseStoryDialog>());
    EXPECT_EQ(Store::Int(Stories::BeingTold()), kAboutTheRabbits);
    Settle();
    EXPECT_TRUE(Scene::Find("Canvas/guideMask"));
    Tap(Board().GetItemByItemId("4901"));
    // The lesson's tap collects the first present, which is 15 leaves.
    EXPECT_EQ(Zoo()._greenGold, 15);
    EXPECT_EQ(Store::Int("zooHouseGuide"), 2) << "the shop is next, and not a present that is gone";
}

TEST_F(ZooVisit, AnAirshipBelongsToTheProgressThatHasIt) {
    Settle();
    std::string key = ZooCargo::Send({4011, 4011, 4011}, {1, 1});
    ASSERT_EQ(ZooCargo::Instance().List().back()->itemList.size(), 3u);
    // Says that the progress may have been exchanged, so what the airships remember can no longer
    // be relied on.
    Hooks::playerChanged();
    // The same airship by its key, with less aboard than before: one thing where there were three.
    Zoo()._airList[key] = {4011};
    EXPECT_EQ(ZooCargo::Instance().List().back()->itemList.size(), 1u) << "another phone has unloaded two";
}

// Bought on another phone, whose zoo has got further
TEST_F(ZooVisit, AMagnetThatIsPaidCanBeUsedAtAnyLevel) {
    constexpr int kWeek = 7 * 86400;
    EXPECT_FALSE(SideButtons::Of("magnetbtn"));
    // Paid for while the zoo hasn't yet got to the level that offers the magnet, as the missing
    // button shows.
    Magnet::Of("ZoomScene")->info()->PayForSenvenDay(kWeek);
    Enter();
    // A minute is allowed for the time that passes during the start.
    EXPECT_GT(Zoo().magnetInfo->GetLeftDuration(), kWeek - 60);
    EXPECT_TRUE(SideButtons::Of("magnetbtn"));
    Zoo().fufeidaoGuid = 1;  // the islands were shown today
    Hooks::showTip(Texts::boardIsFull);
    EXPECT_TRUE(Scene::Find("Canvas/buttonArrow")) << "it makes room";
    DialogManager::Open("MagentPanel");
    // The panel hides the zoo's own buttons by shrinking them to 0. They must be back after a
    // restart, even if the panel was never closed.
    EXPECT_EQ(Scene::Find("Canvas/ui")->LocalScale().x, 0);
    Enter();  // and the zoo can be left with it in hand
    EXPECT_EQ(Scene::Find("Canvas/ui")->LocalScale().x, 1);
    EXPECT_FALSE(CommondInfo::zoousemagent);
}

TEST_F(ZooVisit, WhoFindsTheirPlaceTakenWaits) {
    const Cell house{5, 9}, place{-3, -5};
    Settle();
    Zoo().SetHandbookInfo("4025", 1);
    Zoo().AddUnlockType(3);
    Enter();
    // The bench stands where the house of 4025 belongs.
    Object* bench = Put("5282", house);
    Put("4025", place);
    Frames(200);
    EXPECT_EQ(At(place), "4025");
    // No new merge or start is needed; once the place is free, the animal moves in by itself.
    bench->Send("DestroyItem");
    Frames(100);
    EXPECT_EQ(At(place), "");
    EXPECT_EQ(At(house), "4902");
}

TEST_F(ZooVisit, ANewLevelIsToldBeforeALessonGoesOn) {
    Settle();
    Zoo()._sheepIsOpen = true;
    Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4015"));
    // A level is now due as well as the lesson that was left halfway, and both want to show up at
    // the same start.
    Zoo().SetExperience(Zoo().CountLevelExperience());
    Store::SetInt("zooDecorateGuide", 1);
    Enter();
    Frames(90);
    EXPECT_TRUE(Scene::Find("ZooLevelUp"));
    // The lesson holds back while the level is on the screen, and comes when that has been read.
    EXPECT_FALSE(Scene::Find("Canvas/guideMask"));
    Settle();
    EXPECT_TRUE(Scene::Find("Canvas/guideMask"));
}

TEST_F(ZooVisit, OnlyWhatTheBookTellsOfFliesThere) {
    struct Seen : Living {
        void Item(const EventData& event) { items.push_back(event.data.To<std::pair<int, Vec3>>().first); }
        std::vector<int> items;
    } seen;
    Settle();
    // Listens only from here on, so that what came up while settling isn't counted.
    EventManager::addEventListener(EventType::ACTIVITYITEMEVENT, {&seen, &Seen::Item});
    Put("4014", {-3, -5});
    EXPECT_TRUE(seen.items.empty()) << "there is no book yet";
    // From this level on there is a book, and the same kind of Put now sends things to it.
    Zoo()._level = 3;
    for (const char* thing : {"4411", "3180", "3240", "5281"})
        Put(thing, Cell::Of(Map().idleList.front()->localPos));
    EXPECT_EQ(seen.items, (std::vector{4411, 5281})) << "chests have no page";
}

TEST_F(ZooVisit, WhatIsOfUseAtHomeGoesThere) {
    constexpr const char *kStatue = "2011", *kPot = "2012";
    auto atHome = [] {
        std::vector<std::string> items;
        for (const auto& plane : Deliveries::Main().List())
            items.insert(items.end(), plane->itemList.begin(), plane->itemList.end());
        return items;
    };
    Settle();
    const auto before = atHome();
    // One thing for home and one for the zoo on the same airship.
    ZooCargo::Send({2011, 4011}, {1, 1}, true);
    Rec<FeiJiInfo> plane = ZooCargo::Instance().List().back();
    EXPECT_TRUE(ZooCargo::Instance().TakeOut(*plane, {}));
    // Unloading has taken the statue off, and only the animal is left for the zoo's board.
    EXPECT_EQ(plane->itemList, std::vector<std::string>{"4011"});
    Zoo().toMainScenesList = {kPot};
    Hooks::gameReady();
    // A second report finds the list already sent and mustn't send the pot again.
    Hooks::gameReady();
    auto sent = atHome();
    // Drops what was under way before, so only the new deliveries are compared, in their order.
    sent.erase(sent.begin(), sent.begin() + std::ssize(before));
    EXPECT_EQ(sent, (std::vector<std::string>{kStatue, kPot}));
    // The deliveries at home outlive this test and are emptied.
    Deliveries::Main().List().clear();
}

TEST_F(ZooVisit, WhatIsWonInTheZooComesAtOnce) {
    Settle();
    const size_t before = Scene::FindAll<FeiJIItem>().size();
    Hooks::toZoo("4011", 1);
    Hooks::planesCome({});
    // No frame passes in between: the airship has to be there as soon as the call returns.
    EXPECT_EQ(Scene::FindAll<FeiJIItem>().size(), before + 1);
}

TEST_F(ZooVisit, WhatWasEarnedElsewhereArrivesOnce) {
    Settle();
    Hooks::toZoo("4011", 2);
    Hooks::toZoo("4021", 1);
    // They only wait in a list as long as the zoo isn't entered again.
    EXPECT_EQ(Zoo().mainSceneItems.size(), 3u);
    Enter();
    EXPECT_TRUE(Zoo().mainSceneItems.empty());
    // All three come with a single airship, and the waiting list is empty, so another start can't
    // bring them twice.
    ASSERT_EQ(Zoo()._airList.Count(), 1u);
    ZooCargo::Send({3240}, {1, 1});
    ZooCargo::Send({3240}, {1, 1});
    EXPECT_EQ(Zoo()._airList.Count(), 3u) << "two in the same second are two";
    ZooCargo::Instance().Save();
    Enter();
    // A copy, so that the numbers of the airships stay the same when one of them is removed.
    auto planes = ZooCargo::Instance().List();
    ASSERT_EQ(planes.size(), 3u);
    planes[1]->itemList.clear();
    ZooCargo::Instance().Remove(planes[1]);
    planes[0]->itemList.pop_back();
    // An airship that has moved must replace its old entry and not stand beside it.
    planes[0]->pos = "2,2,0";
    ZooCargo::Instance().Save();
    Enter();
    EXPECT_EQ(Zoo()._airList.Count(), 2u);
    size_t things = 0;
    for (const auto& [key, cargo] : Zoo()._airList)
        things += cargo.size();
    // Two of the three that came first and the one chest that wasn't removed.
    EXPECT_EQ(things, 3u);
}

TEST_F(ZooVisit, EveryHomeHasItsFenceAndPlants) {
    for (const auto& area : GameModelManager::Instance().GetZooMapUnLockList())
        Zoo().AddUnlockType(area->maptype);
    Enter();
    for (ZooFence* fence : Scene::FindAll<ZooFence>()) {
        EXPECT_TRUE(fence->IsWhole()) << fence->Owner().Name();
        for (Object* plant : fence->Owner().Children())
            EXPECT_TRUE(Pictures::Find(plant->Get<Sprite>()->PictureName())) << plant->Name();
    }
    // The number is checked too, because the loop above would pass without a single fence.
    EXPECT_EQ(Scene::FindAll<ZooFence>().size(), 30u);
}

TEST_F(ZooVisit, AHomeHasOneThingMoreWithEachLevelOfItsHouse) {
    constexpr int kAll = 3;
    GameData::Instance().AddMapOpenType(1);  // whoever travels has a land
    for (const auto& area : GameModelManager::Instance().GetZooMapUnLockList())
        Zoo().AddUnlockType(area->maptype);
    Enter();
    auto things = [](const char* name) {
        // Collects the things in all yards whose names begin with the given word.
        std::vector<Object*> found;
        for (ZooYard* yard : Scene::FindAll<ZooYard>())
            for (Object* thing : yard->Owner().Children())
                if (thing->Name().starts_with(name))
                    found.push_back(thing);
        return found;
    };
    EXPECT_TRUE(things("").empty()) << "nobody lives here";
    const auto& areas = GameModelManager::Instance().GetZooMapUnLockList();
    size_t homes = 0;
    for (int level = 1; level <= kAll; ++level) {
        // Counted anew in each round, since the same houses are visited again.
        homes = 0;
        for (const auto& area : areas)
            if (auto house = GameModelManager::Instance().GetZooRoomConfig(ToText(area->unLocalAnimal))) {
                // Each call raises the house by one level, the first from nothing to level 1.
                // Areas without a house for their animal are left out.
                Zoo().AddZooRoomInfo(*house);
                ++homes;
            }
        // Two paths come with the first level, a bed with the second and something to play with on
        // the third. What came earlier stays and isn't doubled.
        EXPECT_EQ(things("path").size(), 2 * homes);
        EXPECT_EQ(things("bed").size(), level > 1 ? homes : 0);
        EXPECT_EQ(things("play").size(), level > 2 ? homes : 0);
    }
    // One member of the family for each level, so three in each home at the end.
    EXPECT_EQ(things("family").size(), kAll * homes);
    for (const char* kind : {"bed", "play"})
        for (Object* thing : things(kind))
            EXPECT_TRUE(Pictures::Find(thing->Get<Sprite>()->PictureName())) << thing->Name();
    Frames(5);
    for (Object* animal : things("family"))
        EXPECT_TRUE(Pictures::Find("figure/" + animal->Get<Figure>()->DataName())) << animal->Get<Figure>()->DataName();
}
