/*
 * Runs the pets on a real map, from the first opening through lanterns, levels and stars to the
 * fair, the album and the dialogs. SetUp opens the system, so a test begins with one pet, one
 * fruit and four lanterns, and Help sets a further pet to work. What a pet does is mostly measured
 * through the game's own calculations, such as building time or the stamina limit. Enter starts
 * again from what was saved, so calling it after a change also tests that the change was stored.
 * Clock::Shift moves the time, Frames lets the game run, and luck is seeded where its results are
 * counted.
 */
#include "game/life/pets/PetSystemCtl.h"

#include <gtest/gtest.h>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/BaseItem.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/life/people/Orders.h"
#include "game/life/pets/PetFair.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"

namespace {
class PetsTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 12;
        player().tiLi = 3000;
        // Saved at once, so that Enter finds this level and stamina again.
        GameData::Instance().playInfo.Save();
        Pets().OpenPetSystem();
    }
    static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }
    static PetSystemData& Data() { return *Pets().data; }
    // The result is dereferenced unchecked, so the id must already be in petDatas.
    static PetData& Pet(int id) { return *Data().GetPetDataById(id); }
    // A pet on a level, with its lantern burning
    static void Help(int id, int level) {
        Pets().AddPet(id)->level = level;
        // Sets the purse to exactly the one lantern that is spent on the next line, so a test that
        // counts lanterns must set its own number afterwards. There is one place for a lantern: to
        // help with another pet, the caller first sets petid of that place to 0, or the lighting
        // is refused.
        Data().buffactivitynum = 1;
        // A failed ASSERT leaves only Help, not the test that called it.
        ASSERT_TRUE(Pets().ActivityPetBuff(Pet(id)));
    }
};
}

TEST_F(PetsTest, TheFirstOneComesWithFruitAndALantern) {
    EXPECT_EQ(Data().uplevelnum, 1);
    EXPECT_EQ(Data().buffactivitynum, 4);
    ASSERT_EQ(Data().petDatas.size(), 1u);
    EXPECT_EQ(Pet(PetSystemCtl::kFirstPet).star, 1);
    EXPECT_EQ(Data().GetOpenSkillNum(), 1);
    // Three on top of the four. If a second opening handed out its gifts again, the next check
    // would find 11 instead of 7.
    Rewards::Grant({{12001, 3}});
    Pets().OpenPetSystem();
    EXPECT_EQ(Data().buffactivitynum, 7) << "it is opened once";
    Enter();
    EXPECT_EQ(Data().buffactivitynum, 7) << "saved";
    // The list also holds pets that aren't the player's yet, with star 0. Its size is therefore no
    // count of owned pets; CountPets is.
    ASSERT_EQ(Data().petDatas.size(), 5u) << "those of the fair are known now";
    EXPECT_EQ(Pet(12033).star, 0);
}

TEST_F(PetsTest, WhatComesBeforeThemWaits) {
    // Undoes the opening in SetUp. What is granted while the system is closed has to outlast Enter
    // and is paid out on opening, on top of the opening's own gifts: 4 + 3 lanterns and 1 + 2
    // fruit.
    Pets().data.Clear();
    Rewards::Grant({{12001, 3}, {12002, 2}, {12003, 1}, {12016, 1}, {12013, 2}});
    EXPECT_FALSE(Pets().PetSystemIsOpen());
    Enter();
    Pets().OpenPetSystem();
    EXPECT_EQ(Data().buffactivitynum, 7);
    EXPECT_EQ(Data().uplevelnum, 3);
    EXPECT_EQ(Data().raffleTickets, 1);
    EXPECT_EQ(Data().wannnengka, 1);
    EXPECT_EQ(Data().packs, (std::vector<int>{12013, 12013}));
    EXPECT_TRUE(Owned().count("12013") == 0) << "no plane brings them to the map";
}

// The story of the first one waits until the player has played on, but its button is there at once.
TEST_F(PetsTest, WhoIsQuickerThanTheStoryHearsItAtTheButton) {
    // Taken from the list, the first story counts as not told yet.
    std::erase(player().storyList, int{PetSystemCtl::kFirstStory});
    GameData::Instance().playInfo.Save();
    Enter();
    auto press = [] {
        SideButtons::Of("petBtn")->Get<Button>()->Click();
        Frames(60);
    };
    press();
    EXPECT_FALSE(DialogManager::IsOpen("PetDlg"));
    ASSERT_TRUE(Scene::Find<StoryDialogNew>());
    // Twenty is only an upper bound. The dialog is looked up again in each round because it is
    // gone after its last line.
    for (int line = 0; line < 20; ++line) {
        if (auto story = Scene::Find<StoryDialogNew>())
            story->OnClickStep();
        Frames(30);
    }
    EXPECT_TRUE(DialogManager::IsOpen("PetDlg") && DialogManager::IsOpen("PetGetDlg"));
    for (const char* dialog : {"PetGetDlg", "PetDlg"})
        Scene::Find(dialog)->Destroy();
    // Long enough for the story to start by itself, if being told at the button hadn't marked it
    // as told.
    Frames(60 * 40);
    EXPECT_FALSE(Scene::Find<StoryDialogNew>()) << "it is told once";
    press();
    EXPECT_TRUE(DialogManager::IsOpen("PetDlg"));
}

TEST_F(PetsTest, ALanternBurnsAsLongAsThePetHasStars) {
    PetData& plank = Pet(PetSystemCtl::kFirstPet);
    plank.star = 3;
    Rec<PetBuffGridData> lantern = Pets().ActivityPetBuff(plank);
    ASSERT_TRUE(lantern);
    EXPECT_EQ(lantern->GetLeftTime(), 6 * 3600);
    EXPECT_EQ(Data().buffactivitynum, 3);
    // Two of the six hours pass and four are left; the second lantern adds its six, which makes
    // ten.
    Clock::Shift(2 * 3600);
    Pets().ActivityPetBuff(plank);
    EXPECT_EQ(lantern->GetLeftTime(), 10 * 3600) << "the rest isn't lost";
    EXPECT_FALSE(Pets().ActivityPetBuff(*Pets().AddPet(12022))) << "there is only one";
    EXPECT_EQ(Data().buffactivitynum, 2) << "and nothing was paid";
    // Counted simply from its end, the lantern would now have 34 hours left. The ten hours have to
    // run from the new time, so that going forward by ten ends it.
    Clock::Shift(-86400);
    EXPECT_EQ(lantern->GetLeftTime(), 10 * 3600) << "a clock put back gives no more";
    Clock::Shift(10 * 3600);
    // Asked before UpdatePetBuffLeftTime has cleared the place: a lantern that has run out gives
    // nothing, even while its pet is still entered.
    EXPECT_EQ(Pets().GetAddBuffNum(plank.petid), 0);
    Pets().UpdatePetBuffLeftTime();
    EXPECT_EQ(lantern->petid, 0);
}

TEST_F(PetsTest, NoLanternBurnsForAPetThatIsntThere) {
    Pets().ActivityPetBuff(Pet(PetSystemCtl::kFirstPet));
    auto burnsFor = [](int pet) {
        // Writes the id straight into the record, past ActivityPetBuff, and has Enter load it. The
        // first pet is tried too, to show that a good record is left alone.
        Data().petBuffGridDatas[0]->petid = pet;
        Pets().data.Save();
        Enter();
        return Data().petBuffGridDatas[0]->petid;
    };
    EXPECT_EQ(burnsFor(PetSystemCtl::kFirstPet), PetSystemCtl::kFirstPet);
    EXPECT_EQ(burnsFor(12025), 0) << "a damaged record";
}

TEST_F(PetsTest, FruitAndTokensBuyLevelsAndStars) {
    PetData& plank = Pet(PetSystemCtl::kFirstPet);
    // The steps cost 1, 3, 5 and 7 fruit, so 16 goes down to 15, 12, 7 and 0. Levels count from 0:
    // after four steps the pet is at level 4, the fifth and last, and even 99 fruit buy nothing
    // more.
    Data().uplevelnum = 16;
    for (int left : {15, 12, 7, 0}) {
        EXPECT_TRUE(Pets().LevelUp(plank));
        EXPECT_EQ(Data().uplevelnum, left);
    }
    Data().uplevelnum = 99;
    EXPECT_FALSE(Pets().LevelUp(plank)) << "there is no sixth level";
    // The prices of the second to the fifth star, and one token over. With all stars reached that
    // one can only be sold, for 50 coins, and then there is nothing left to sell.
    plank.chipnum = 20 + 30 + 50 + 100 + 1;
    for (int star : {2, 3, 4, 5}) {
        EXPECT_TRUE(Pets().AddStar(plank));
        EXPECT_EQ(plank.star, star);
    }
    EXPECT_FALSE(Pets().AddStar(plank));
    int coins = player().gold;
    EXPECT_TRUE(Pets().SellChip(plank));
    EXPECT_FALSE(Pets().SellChip(plank));
    EXPECT_EQ(player().gold, coins + 50);
}

// Lanterns burn for four hours. What each has helped with counts until its end, in their order, also for who was away meanwhile.
TEST_F(PetsTest, StaminaHasComeBackAsFastAsItWasHelped) {
    constexpr int kRunner = 12022, kCook = 12032, kHour = 3600;
    const GameData& game = GameData::Instance();
    struct Case { int pet, day; std::vector<std::pair<int, double>> hours; };  // how long the day still lasts; hours, and how much faster
    // Gains are added, not multiplied: 0.25 from the day and 0.3 from the runner make 1.55 while
    // both last, and 1.3 when the day's two hours are over. The cook's case shows that a lantern
    // lit for another kind of help doesn't change stamina.
    for (const Case& c : {Case{0, 0, {{5, 1}}}, {kRunner, 0, {{4, 1.3}, {1, 1}}}, {kCook, 24, {{5, 1.25}}}, {0, 4, {{4, 1.25}, {1, 1}}},
                          {kRunner, 2, {{2, 1.55}, {2, 1.3}, {1, 1}}}}) {
        SCOPED_TRACE("pet " + ToText(c.pet) + ", day " + ToText(c.day));
        for (const auto& lantern : Data().petBuffGridDatas)
            lantern->petid = 0;
        if (c.pet)
            Help(c.pet, 4);
        Pets().data.Save();
        // What is stored is when the day's speed began, not when it ends: with 2 hours left it
        // began 22 hours ago. 0 means there is none.
        Store::SetInt("speedupTiliTime", c.day ? Clock::Now() - (24 - c.day) * kHour : 0);
        // Five hours bring up to about 134 points. The limit is raised well above that, so that it
        // can't cut the sum short.
        player().addextramaxtli = 1000;
        player().tiLi = 0;
        player().curTime = Clock::Now();
        player().leftTime = 1;
        GameData::Instance().playInfo.Save();
        Clock::Shift(5 * kHour);
        Enter();
        // The seconds for one point are rounded down before they divide the time. At 1.3 the usual
        // 180 become 138, so four hours bring 104.3 points, and the fifth hour at full length 20
        // more. The tolerance of 2 allows for broken points where the speed changes.
        double points = 0;
        for (auto [hours, speed] : c.hours)
            points += hours * kHour / std::floor(GameData::kTiLiSeconds / speed);
        EXPECT_NEAR(player().tiLi, points, 2);
        EXPECT_EQ(game.UIInfo.tiLi, player().tiLi);
    }
}

TEST_F(PetsTest, RoomForMoreStaminaIsFilledBeforeItGoes) {
    constexpr int kCellar = 12025;
    const int most = player().GetLimitMaxTiLi();
    Help(kCellar, 4);
    // At level 4 this is 40 points. At 180 seconds each they come back in two hours, before the
    // lantern goes out after four. The 30 hours below thus take in both the filling and the end of
    // the room, and the points above the old limit have to stay.
    const int room = player().GetLimitMaxTiLi() - most;
    ASSERT_GT(room, 0);
    player().tiLi = most;
    player().leftTime = 0;
    Frames(70);
    Clock::Shift(30 * 3600);
    Enter();
    EXPECT_EQ(player().GetLimitMaxTiLi(), most);
    EXPECT_EQ(player().tiLi, most + room);
}

TEST_F(PetsTest, WhoGoesForAWalkDoesSoAfterEachStart) {
    Pets().Show(Pet(PetSystemCtl::kFirstPet), true);
    Enter();
    // Enter has built the scene anew, so the walker can only be there because Show stored the
    // choice.
    auto walker = Scene::Find("petname_" + ToText(PetSystemCtl::kFirstPet));
    ASSERT_TRUE(walker);
    const Vec3 before = walker->Position();
    Frames(60);
    EXPECT_NE(walker->Position().x, before.x);
}

// What each of them changes, from nobody's help to that of the first level and the last.
TEST_F(PetsTest, EachHelpsWhereItShould) {
    // Both are static so that the lambdas below can use them without capturing anything.
    static const ItemInfo merged{.itemId = "1", .addExp = 50};
    static OrderInfo order;
    order.needTime1 = 1000;
    struct Case {
        int pet;
        const char* what;
        std::function<int()> measure;
        int alone, first, last;
    };
    GameData& game = GameData::Instance();
    int cap = player().GetLimitMaxTiLi();
    // Each row has its own measure and the three results expected: with no lantern, at level 0 and
    // at level 4. Broken results are rounded down: a tenth more speed makes 180 / 1.1 = 163.6
    // seconds, which counts as 163.
    const Case kCases[] = {
        {12021, "seconds of building", [&] { return game.GetBuildTime(1000); }, 1000, 900, 700},
        {12022, "seconds to the next stamina", [&] { return game.GetTiliLeftTime(); }, 180, 163, 138},
        {12025, "room for stamina", [&] { return player().GetLimitMaxTiLi(); }, cap, cap + 10, cap + 40},
        {12028, "room for stamina on islands", [] { return IsolaDataCtl::Instance().isolaStateInfo->GetIsolaMaxTili(); }, 75, 80, 100},
        {12031, "experience of a merge", [] { return BaseItem::ExpOf(merged); }, 50, 52, 60},
        {12032, "seconds of cooking", [] { return Orders::CookingTime(order); }, 1000, 900, 700},
        {12033, "seconds of growing", [] { return FarmModel::GrowingTime(1000); }, 1000, 900, 700}};
    for (const Case& c : kCases) {
        SCOPED_TRACE(c.what);
        Data().petBuffGridDatas[0]->petid = 0;
        EXPECT_EQ(c.measure(), c.alone);
        Help(c.pet, 0);
        EXPECT_EQ(c.measure(), c.first);
        // The lantern was lit at level 0 and isn't lit again, so the gain has to be worked out
        // from the pet's present level each time and not be kept from the lighting.
        Pet(c.pet).level = 4;
        EXPECT_EQ(c.measure(), c.last) << "what it has learnt counts at once";
        std::printf("%d %-28s %5d %5d %5d\n", c.pet, c.what, c.alone, c.first, c.last);
    }
}

// Those that help now and then: how often in a thousand times, and with how much.
TEST_F(PetsTest, WhatTheyMakeLessIsWrittenWithAMinus) {
    // Shares are written with a percent sign, while 12025 adds plain points. The signs follow the
    // direction of the number, not whether it is good for the player: less building time is a
    // minus.
    for (auto [pet, gain] : {std::pair{12021, "-10%"}, {12022, "+10%"}, {12024, "-4%"}, {12025, "+10"}})
        EXPECT_EQ(PetConfig::Of(pet)->Gain(0), gain);
}

TEST_F(PetsTest, SomeHelpByLuck) {
    Random::Seed(7);
    Object* tree = ItemCreateManager::Instance()->CreateItemByPosition("1250", {});
    auto item = tree->Get<BaseItem>();
    // Does the work a thousand times and compares the purse before and after each, so it sees what
    // was really paid, whatever the method called may report.
    auto count = [](int& purse, const std::function<void()>& work) {
        std::pair<int, int> found;  // times, and how much in all
        for (int i = 0; i < 1000; ++i) {
            int before = purse;
            work();
            found.first += purse > before;
            found.second += purse - before;
        }
        return found;
    };
    auto coins = [&] { return count(player().gold, [=] { item->PetBuffBackCoin(7); }); };
    auto stamina = [&] { return count(player().tiLi, [=] { item->PetBuffBackMainTili(7); }); };
    EXPECT_EQ(coins().first, 0);
    EXPECT_EQ(stamina().first, 0);
    Help(12027, 4);
    auto [finds, gold] = coins();
    // At a chance of 0.3 a thousand tries spread by about 14.5, so 50 is more than three times
    // that. The same holds for 45 around 200 further down, where the spread is about 12.6.
    EXPECT_NEAR(finds, 300, 50);
    EXPECT_EQ(gold, finds * 4) << "half of seven, and one";
    // Frees the only place, or Help would be refused for the next pet.
    Data().petBuffGridDatas[0]->petid = 0;
    Help(12029, 0);
    auto [returns, points] = stamina();
    EXPECT_NEAR(returns, 200, 45);
    EXPECT_EQ(points, returns * 1);
}

// A fifth more of 1 is nothing at once: it adds up, also from one start to the next, and the number that rises tells it.
TEST_F(PetsTest, SmallMergesBringMoreToo) {
    Help(12031, 4);
    std::string paid, told;
    for (int merge = 0; merge < 5; ++merge) {
        // Three merges have put by three fifths. If Enter lost them, the fifth merge would pay 1
        // instead of 2.
        if (merge == 3)
            Enter();
        auto& board = *ItemCreateManager::Instance();
        const auto made = ItemRows::GetItemInfoById("320");
        // Made only to learn a free cell: it is destroyed again, and the merge is then carried out
        // on that cell.
        Object* item = board.CreateItemByPosition(made->itemId, {});
        const std::string cell = item->Get<BaseItem>()->Tile()->localPos;
        item->Send("DestroyItem");
        const int before = player().curExp;
        board.CreateComposeEvent(made, made, {cell}, 1, 0);
        paid += ToText(player().curExp - before);
        // Rising numbers are told apart by their icon, and just those of experience are noted. All
        // of them are removed, so that the next round doesn't read them a second time.
        for (Object* part : board.Owner().Children())
            if (part->Name() == "addItemNum") {
                if (part->At<Image>("body/icon").PictureName() == ItemRows::IconOf(ItemIds::experience))
                    told += part->At<Label>("body/Text").GetText();
                part->Destroy();
            }
    }
    EXPECT_EQ(paid, "11112");
    EXPECT_EQ(told, "+1+1+1+1+2");
}

TEST_F(PetsTest, WorkIsDoneSooner) {
    auto seconds = [] {
        Object* tree = ItemCreateManager::Instance()->CreateItemByPosition("1250", {});
        Frames(60);
        tree->Send("ClickCaiJi");
        // Each call fells a tree of its own, and its job is the last in the list.
        return KanFaModel::Instance().kanFaList.back()->leftTime;
    };
    int alone = seconds();
    Help(12030, 4);
    // Computed in float and cut to a whole number, since a product in double could end one second
    // off.
    EXPECT_EQ(seconds(), int(0.7f * float(alone)));
}

// The fair

TEST_F(PetsTest, WhatIsDrawnIsThePlayersBeforeAnybodySeesIt) {
    player().playerLevel = 10;
    Data().UpdatePets();
    Data().raffleTickets = 7;
    // Ten draws cost 8 tickets. With 7 nothing may be drawn and nothing taken.
    EXPECT_TRUE(PetFair::Draw(10).empty());
    EXPECT_EQ(Data().raffleTickets, 7);
    for (int seed = 0; seed < 40; ++seed) {
        Random::Seed(uint64_t(seed));
        Data().raffleTickets = 8;
        Data().raffleTimes = 0;
        // Values everything the fair can give in one map. Tokens may turn into a pet by
        // themselves, so a pet with a star counts as the 30 tokens it takes, and the sum stays the
        // same whether they were exchanged or not.
        auto worth = [] {
            std::map<int, int> all{{12001, Data().buffactivitynum}, {12002, Data().uplevelnum}, {2078, player().tiLi}};
            for (const auto& pet : Data().petDatas)  // the first star is worth its tokens
                all[pet->petid] = pet->chipnum + (pet->star > 0 ? 30 : 0);
            return all;
        };
        auto expected = worth();
        // Adds up what Draw reports. A pet that moves in is worth 30, one that is already there
        // pays kTokensOfPet instead. A prize with an id that worth() doesn't know would leave an
        // extra entry and fail the comparison.
        for (const PetPrize& prize : PetFair::Draw(10)) {
            bool isNew = prize.what == PetPrize::Pet && prize.movesIn;
            expected[prize.id] += prize.what != PetPrize::Pet ? prize.count : isNew ? 30 : PetFair::kTokensOfPet;
        }
        Enter();  // killed while the tent still shakes
        EXPECT_EQ(worth(), expected) << seed;
        EXPECT_EQ(Data().raffleTickets, 0);
        // Ten draws for 8 tickets also count as only 8 towards the pets that are owed.
        EXPECT_EQ(Data().raffleTimes, 8);
    }
}

TEST_F(PetsTest, WhoIsInAHurryAtTheFairSeesThePrizes) {
    Data().UpdatePets();
    Data().raffleTickets = 100;
    auto find = [](const std::string& part) { return Scene::Find("PetGetChipPanel/view/" + part); };
    auto tap = [&](const char* button) {
        // A touch at the button's place instead of a call to its Click, so it reaches whatever
        // lies on top there.
        Tap(find(button)->Position());
        Frames(10);
    };
    for (const char* hurry : {"close", "fair/tenBtn", "fair/oneBtn"}) {
        SCOPED_TRACE(hurry);
        DialogManager::Call("OpenPetSystemDlg", "PetGetChipPanel");
        Frames(30);
        const int tickets = Data().raffleTickets;
        tap("fair/tenBtn");
        // While the tent still shakes, a touch on any of the three has to show the prizes at once,
        // neither closing the panel nor drawing again. The 8 tickets checked below show that one
        // draw was paid.
        tap(hurry);
        ASSERT_TRUE(find("prizes"));
        EXPECT_TRUE(find("prizes")->Active());
        Frames(200);  // the tent has come to rest
        EXPECT_EQ(find("prizes/list")->ChildCount(), 10) << "each once";
        EXPECT_EQ(tickets - Data().raffleTickets, 8);
        // News of a new pet or star may have opened above the panel and would catch the touch on
        // its close button.
        for (const char* news : {"PetGetDlg", "PetAddStarSuccess"})
            if (auto open = Scene::Find(news))
                open->Destroy();
        tap("close");
        Frames(30);
        EXPECT_FALSE(DialogManager::IsOpen("PetGetChipPanel"));
    }
}

TEST_F(PetsTest, TicketsForGemsAreSoldOnlyToWhoSaysYes) {
    struct Case { const char* offer; bool says; int gems, tickets; };
    // Five at once cost 700, which is 50 less than five times 150. The refusal comes first and
    // must leave both purses as they were.
    for (const Case& c : {Case{"five", false, 0, 0}, {"one", true, 150, 1}, {"five", true, 700, 5}}) {
        player().zuanShi = 2000;
        Data().raffleTickets = 0;
        DialogManager::Call("OpenPetSystemDlg", "PetGetChips");
        Frames(30);
        Scene::Find(std::string("PetGetChips/view/") + c.offer + "/buyBtn")->Get<Button>()->Click();
        Frames(30);
        TakePicture(std::string("tickets_") + c.offer);
        EXPECT_EQ(player().zuanShi, 2000) << "it is only asked";
        // Pressed twice with no frame in between, as by a nervous finger; the price may be taken
        // only once.
        for (int tap = 0; tap < 2; ++tap)
            Scene::Find("CostDiamond/view")->At<Button>(c.says ? "goldbtn" : "cancelBtn").Click();
        Frames(60);
        EXPECT_FALSE(DialogManager::IsOpen("CostDiamond"));
        EXPECT_EQ(player().zuanShi, 2000 - c.gems) << c.offer;
        EXPECT_EQ(Data().raffleTickets, c.tickets) << c.offer;
        Scene::Find("PetGetChips")->Destroy();
        Frames(2);
    }
}

// Those of the fair are in the list before they are the player's.
TEST_F(PetsTest, NobodyBuysALanternForAPetThatIsStillToCome) {
    Data().UpdatePets();
    for (int pets : {1, 2}) {
        SCOPED_TRACE(pets);
        if (pets == 2)
            Pets().AddPet(12022);
        // UpdatePets has put those of the fair into the list, but CountPets leaves them out. The
        // dialog's text has to follow this count.
        ASSERT_EQ(Pets().CountPets(), pets);
        DialogManager::Call("OpenPetSystemDlg", "PetDlg");
        Frames(30);
        Scene::Find("PetDlg/view/oak/lanterns")->ChildAt(1)->At<Button>("lamp").Click();
        Frames(30);
        EXPECT_EQ(Scene::Find("BuyGridConfirm")->At<Label>("view/desc").GetText(), Texts::Of(pets == 1 ? 8197 : 8196));
        for (const char* dialog : {"BuyGridConfirm", "PetDlg"})
            Scene::Find(dialog)->Destroy();
        Frames(2);
    }
}

TEST_F(PetsTest, StaminaFromTheFairFliesAndCountsOnce) {
    player().playerLevel = 10;
    Data().UpdatePets();
    DialogManager::Call("OpenPetSystemDlg", "PetGetChipPanel");
    Frames(30);
    const int before = player().tiLi;
    // Draws until stamina is among the prizes, thirty times at most. CloseTips comes first in each
    // round because the prizes of the last draw are still shown.
    for (int draws = 0; draws < 30 && player().tiLi == before; ++draws) {
        Scene::Find("PetGetChipPanel")->Send("CloseTips");
        Data().raffleTickets = 8;
        Scene::Find("PetGetChipPanel")->Send("ClickTenTime");
        Frames(200);
    }
    // The points are already in the purse here, before anything flies. The flight that CloseTips
    // starts is only for show and must not pay them again.
    const int won = player().tiLi;
    ASSERT_GT(won, before);
    Scene::Find("PetGetChipPanel")->Send("CloseTips");
    Frames(15);
    EXPECT_FALSE(Scene::FindAll<FlyingReward>().empty());
    TakePicture("fairflight");
    Frames(120);
    EXPECT_TRUE(Scene::FindAll<FlyingReward>().empty());
    EXPECT_EQ(player().tiLi, won);
}

TEST_F(PetsTest, TheFairOwesFourPetsAndGivesThem) {
    Data().UpdatePets();
    struct Case {
        int times, given;
        bool never, always;
    };
    // Times is what was drawn before, given how many of the owed pets have come. With none given
    // the 50th draw never brings one and the 60th does for certain; with one given the same holds
    // for the 120th and the 140th. When all four are given nothing is owed, even after 999.
    for (const Case& c : {Case{49, 0, true, false}, {59, 0, false, true}, {60, 0, false, true}, {61, 0, true, false},
                          {62, 0, false, true}, {500, 0, false, true}, {119, 1, true, false}, {139, 1, false, true},
                          {199, 2, true, false}, {219, 2, false, true}, {299, 3, true, false}, {400, 3, false, true},
                          {999, 4, true, false}})
        for (int seed = 0; seed < 20; ++seed) {
            Random::Seed(uint64_t(seed));
            Data().raffleTickets = 1;
            Data().raffleTimes = c.times;
            Data().fixRafflePets.assign(std::begin(PetSystemData::kFairPets), std::begin(PetSystemData::kFairPets) + c.given);
            PetFair::Draw(1);
            bool came = int(Data().fixRafflePets.size()) > c.given;
            // A case with neither mark would accept both outcomes; each here has one, which must
            // hold for all twenty seeds.
            EXPECT_TRUE(came ? !c.never : !c.always) << c.times;
            if (came) {
                EXPECT_EQ(std::ranges::count(Data().fixRafflePets, Data().fixRafflePets.back()), 1) << "nobody comes twice";
            }
        }
}

// What is drawn keeps to what was told, also while a pet is owed.
TEST_F(PetsTest, TheFairTellsItsTrueChances) {
    constexpr int kDraws = 2000;
    Data().UpdatePets();
    for (int times : {0, 56, 59}) {
        SCOPED_TRACE(times);
        Random::Seed(7);
        std::map<std::pair<int, int>, int> drawn;  // by what it is, and for goods by their number
        // Goods are counted apart by id, while pets and tokens each go into one sum, whichever pet
        // they are for.
        auto kind = [](const PetPrize& prize) { return std::pair(int(prize.what), prize.what == PetPrize::Goods ? prize.id : 0); };
        // Draw changes the count and the list of pets given, so both are put back before every
        // draw. It is called once more before Chances, which has to speak of the same state.
        auto next = [&] {
            Data().raffleTickets = 1;
            Data().raffleTimes = times;
            Data().fixRafflePets.clear();
        };
        for (int i = 0; i < kDraws; ++i) {
            next();
            ++drawn[kind(PetFair::Draw(1).at(0))];
        }
        next();
        float all = 0;
        for (const PetChance& chance : PetFair::Chances()) {
            // For 2000 draws the share spreads by 0.011 at most, so 0.035 is about three times
            // that. A kind that was never drawn reads as 0 from the map.
            EXPECT_NEAR(float(drawn[kind(chance.prize)]) / kDraws, chance.part, 0.035f) << chance.prize.what << " " << chance.prize.id;
            all += chance.part;
        }
        EXPECT_NEAR(all, 1, 0.001f);
    }
}

// The album

TEST_F(PetsTest, TheFairSellsTicketsAgainTheNextDay) {
    Data().oneBuyTime = Data().oneMaxBuy;
    Data().fifBuyTime = Data().fifMaxBuy;
    // The day changes while the game is running: there is no Enter, so the frames alone have to
    // notice it.
    Clock::Shift(Clock::kDay);
    Frames(90);
    EXPECT_EQ(Data().oneBuyTime, 0);
    EXPECT_EQ(Data().fifBuyTime, 0);
}

TEST_F(PetsTest, WhileAnAlbumIsOnItsPetLooksInAndTracksGiveGoodsForPets) {
    struct Case {
        int track, level;
        bool golden;
        int item;
    };
    // A row says which goods stand in for a track's own reward at a level, and 0 that it keeps its
    // own. Level 4 of track 47 is there twice, since only its golden side is replaced.
    const Case kCases[] = {{998, 1, false, 12013}, {998, 3, false, 0}, {999, 5, false, 12016}, {47, 3, false, 12012},
                           {47, 4, true, 12013},   {47, 4, false, 0},  {29, 8, false, 12014},  {1, 1, false, 0}};
    const std::vector<ItemReawrdInfo> kOwn{{2075, 5}};
    for (int album : {0, 12023}) {
        Living cards;
        // The answer is registered under cards, which lives for one pass, so each pass asks its
        // own album. With album 0 there is none, and every reward has to stay as it is.
        PetSystemCtl::petOfAlbum.Add(&cards, [=] { return album; });
        for (const Case& c : kCases)
            EXPECT_EQ(Replaced::Or(kOwn, c.track, c.level, c.golden).front().itemId, album && c.item ? c.item : 2075)
                << c.track << " " << c.level;
        EXPECT_EQ(DailyTaskModel::Instance().GiftOf(0).itemId, album ? 12013 : 1980);
        Rec<PetData> guest = Pets().GetActvityOpenPetId();
        ASSERT_EQ(bool(guest), album != 0);
        if (!guest)
            continue;
        EXPECT_TRUE(guest->limitflag);
        EXPECT_FALSE(Data().GetPetDataById(album)) << "it is only lent";
        Store::SetInt("petLesson", 9);
        DialogManager::Open("PetDlg");
        Frames(90);
        TakePicture("guest");
        Data().buffactivitynum = 1;
        auto lamp = Scene::Find("PetDlg/view/oak/lanterns/0/lamp");
        // Puts the guest in front. The first press of the lamp then only changes to an own pet and
        // costs nothing; the second one lights the lantern and takes it from the purse.
        Scene::Find("PetDlg/view/oak/pets")->Get<ScrollView>()->Content()->ChildAt(1)->At<Button>("hollow").Click();
        lamp->Get<Button>()->Click();
        EXPECT_EQ(Data().buffactivitynum, 1) << "a guest needs no light: an own pet comes forward";
        lamp->Get<Button>()->Click();
        EXPECT_EQ(Data().buffactivitynum, 0);
        Pets().AddPet(album);
        EXPECT_FALSE(Pets().GetActvityOpenPetId()) << "it has moved in";
    }
}

TEST_F(PetsTest, TheLessonLeavesAPetsFaceFree) {
    DialogManager::Open("PetDlg");
    for (int step = 0; step < 2; ++step) {
        Frames(90);
        auto said = Scene::Find("PetDlg/guideMask/said");
        ASSERT_TRUE(said && said->Shown()) << step;
        TakePicture("lesson" + ToText(step));
        auto face = Scene::Find("PetDlg/view/face");
        // Positions are in the world and sizes are not, so the distance is divided by the scale
        // first. Two boxes don't overlap in height if their middles are further apart than half of
        // both heights: for 100 and 200 that is more than 150.
        EXPECT_GT(std::abs(said->Position().y - face->Position().y) / face->WorldScale().y, (said->Size().y + face->Size().y) / 2) << step;
        Scene::Find("PetDlg/guideMask/anywhere")->Get<Button>()->Click();
    }
}

TEST_F(PetsTest, TheLessonGoesOnWhereItWasLeftAlsoAfterAKill) {
    auto told = [] {
        DialogManager::Open("PetDlg");
        Frames(90);
        auto said = Scene::Find("PetDlg/guideMask/said/text");
        return said ? said->Get<Label>()->GetText() : "";
    };
    EXPECT_EQ(told(), Texts::Of(27101));
    // Two touches lead on to the step that waits for the pet to be fed, where the level button is
    // pressed.
    for (int step = 0; step < 2; ++step, Frames(30))
        Scene::Find("PetDlg/guideMask/anywhere")->Get<Button>()->Click();
    // The first level costs one fruit, which is just what the opening gave.
    Scene::Find("PetDlg/view/panel/unmax/levelBtn")->Get<Button>()->Click();
    Enter();
    Living album;
    // A guest is there now, and the lesson must still open with the player's first pet in front.
    PetSystemCtl::petOfAlbum.Add(&album, [] { return 12023; });
    EXPECT_EQ(told(), Texts::Of(27104)) << "it has been fed";
    EXPECT_EQ(Scene::Find("PetDlg/view/panel/name/title")->Get<Label>()->GetText(), PetConfig::Of(PetSystemCtl::kFirstPet)->Name())
        << "the lesson speaks of it, whoever else looks in";
}

TEST_F(PetsTest, EachHasAPlaceInTheBagAndSaysWhatItSaves) {
    // The ids follow one another without a gap; the first one without a row ends the loop.
    for (int id = PetSystemCtl::kFirstPet; PetConfig::Of(id); ++id)
        Pets().AddPet(id);
    // With all its stars the pet can use no more tokens, so both are to spare. The other gets 20,
    // the price of a second star, and has to be marked as ready.
    Pet(12022).star = PetData::kFullStar;
    Pet(12022).chipnum = 2;
    Pet(12023).chipnum = 20;
    DialogManager::Open("PetBagPanel");
    Frames(40);
    auto perches = Scene::Find("PetBagPanel/view/perches");
    for (const auto& pet : Data().petDatas)
        EXPECT_TRUE(perches->Find(ToText(pet->petid)) && perches->Find(ToText(pet->petid) + "/saved")->Shown()) << pet->petid;
    EXPECT_FALSE(perches->Find("12021/ready")->Active());
    perches->At<Button>("12022").Click();
    Frames(40);
    // One press sells one of the two tokens, and the perch behind the dialog has to show it
    // without being opened again.
    Scene::Find("PetFullStar")->Send("ClickBtnEvent");
    EXPECT_EQ(perches->At<Label>("12022/saved/spare/text").GetText(), "1 to spare");
    Frames(40);
    EXPECT_TRUE(perches->Find("12023/ready")->Active());
    perches->At<Button>("12023").Click();
    Frames(40);
    EXPECT_TRUE(DialogManager::IsOpen("PetAddStarPanel"));
}
