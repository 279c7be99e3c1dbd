/*
 * Plays the pet card album from its first day to its last: an announced entry 1200 begins a run,
 * granted packs become cards on nine pages or points for doubles, full pages and a full album pay
 * gifts, and what is left is paid when the run is over. The tests work on the singletons
 * themselves, so a change made directly to the run is what the dialogs then show. They move time
 * with Clock::Shift, Frames and Play, and Enter() stands for a restart that has to find the same
 * album in the saved record.
 */
#include "game/events/petcards/PetAlbum.h"

#include <cstdio>
#include <numeric>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/widgets/Button.h"
#include "game/core/GameServerData.h"
#include "game/core/Texts.h"
#include "game/events/petcards/PetCardItem.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/shop/offers/PetCards.h"

namespace {
class PetAlbumTest : public EventTest {
protected:
    // With story 120203 already told and the pet system open, an announced album can begin at
    // once. AStoryTellsOfIt takes the story out again.
    void SetUp() override {
        EventTest::SetUp();
        player().storyList.push_back(120203);
        Pets().OpenPetSystem();
    }
    static PetAlbum& Album() { return PetAlbum::Instance(); }
    static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }
    // Needs a run, as it dereferences the album's pointer; a test that may have none asks HasRun()
    // first. The run is looked up on each call, so this stays right after Enter() or another
    // Announce().
    static PetGetActivityData& Run() { return *Album().run; }
    // All of a page, or all of the album
    static void Fill(int page = 0) {
        // Cards go straight onto the pages without a pack, and those already held are skipped.
        // Fill(1) on an empty album adds the 8 cards of page 1; a Fill() after it adds the other
        // 64.
        for (const auto& one : Run().leveldatas)
            for (int place = 0; place < one->total && (page == 0 || one->levelid == page); ++place)
                if (PetCard card = one->CardAt(place); !Run().CardHasGet(card))
                    one->AddCardToSaveList(card.index, card.star);
    }
    // A missing button ends only this helper and not the test that called it, since ASSERT returns
    // from the function it stands in. The steps after it still run.
    static void Press(const std::string& path) {
        auto button = Scene::Find(path);
        ASSERT_NE(button, nullptr) << path;
        button->Get<Button>()->Click();
        Frames(2);
    }
};
}

TEST_F(PetAlbumTest, BeginsWithinTenDaysAndEndsWithTheCalendar) {
    // A run ends 30 days after the entry's start, whenever the player joins. Eleven days after the
    // start it is too late to begin; after nine it still waits for level 9, and then 30 - 9 = 21
    // days are left.
    Announce(1200, 11 * Clock::kDay);
    EXPECT_FALSE(Album().HasRun());
    player().playerLevel = 8;
    Announce(1200, 9 * Clock::kDay);
    EXPECT_FALSE(Album().HasRun());
    player().playerLevel = 9;
    TimedEvent::EachSecond();
    ASSERT_TRUE(Album().IsOpen());
    EXPECT_EQ(Album().LeftTime(), 21 * Clock::kDay);
    EXPECT_EQ(Run().actid, 1201);
    EXPECT_EQ(Pets().petOfAlbum(), 12022);
    EXPECT_EQ(Pets().GetActvityOpenPetId()->petid, 12022) << "a guest";
    Clock::Shift(21 * Clock::kDay);
    EXPECT_EQ(Pets().petOfAlbum(), 0);
}

TEST_F(PetAlbumTest, ItsGuestLeavesTheTreeWithIt) {
    Announce(1200);
    Store::SetInt("petLesson", 9);
    Object* tree = DialogManager::Open("PetDlg");
    Frames(30);
    EXPECT_TRUE(tree->Find("view/panel/guest")->Active());
    // The tree stays open while the run ends, so its guest has to go without the dialog being
    // opened again. Another dialog still shows pet 12022 at that moment and must not keep it
    // there.
    Clock::Shift(30 * Clock::kDay);
    DialogManager::Open("PetAddStarPanel")->Send("ShowPet", 12022);  // whoever asked for it just then
    Press("PetAddStarPanel/view/right");
    Play(2);
    EXPECT_FALSE(tree->Find("view/panel/guest")->Active());
}

TEST_F(PetAlbumTest, AStoryTellsOfIt) {
    std::erase(player().storyList, 120203);
    Announce(1200);
    Rewards::Grant({{PetSystemCtl::FirstPack, 1}});
    EXPECT_FALSE(DialogManager::IsOpen("PetCardGetDlg")) << "nobody knows yet what these are";
    Play(3);
    ASSERT_TRUE(DialogManager::IsOpen("StroyDialogNew"));
    TakePicture("album_story");
    for (int taps = 0; taps < 6; ++taps)
        Tap(Scene::Find("Canvas")->Position());
    Play(2);
    EXPECT_TRUE(DialogManager::IsOpen("PetCardActvity"));
    EXPECT_EQ(Run().GetCurNum(), 2) << "they are inside";
    TakePicture("album_begins");
}

// OnNeverMet() drops the run so that the next Announce() has to pick an album again. Eight rounds
// lead from 1201 to 1208, each with a pet the player doesn't have.
TEST_F(PetAlbumTest, AlbumsTakeTurnsAndThoseWhosePetIsMissingComeFirst) {
    for (int album = 1201; album <= 1208; ++album) {
        Announce(1200);
        ASSERT_TRUE(Album().run);
        EXPECT_EQ(Run().actid, album);
        EXPECT_FALSE(Run().pethasget);
        Album().run.OnNeverMet();
    }
    Pets().AddPet(12022);
    Pets().AddPet(12024);
    Announce(1200);
    // After 1208 the turn would come back to 1201, but its pet 12022 lives here already, so 1202
    // is chosen.
    EXPECT_EQ(Run().actid, 1202);
    for (int pet = 12022; pet <= 12029; ++pet)
        Pets().AddPet(pet);
    Album().run.OnNeverMet();
    Announce(1200);
    EXPECT_EQ(Run().actid, 1201) << "all have moved in";
    EXPECT_TRUE(Run().pethasget);
}

// A round opens one pack of each grade, 2 + 2 + 3 + 4 + 5 = 16 cards, so 40 rounds draw 640 for 72
// places. At least 568 of them are doubles that must pay points.
TEST_F(PetAlbumTest, PacksHoldWhatTheyPromise) {
    OpenPetCards();
    int drawn = 0, points = 0;
    for (int round = 0; round < 40; ++round)
        for (int grade = 1; grade <= 5; ++grade) {
            static constexpr size_t kSizes[] = {2, 2, 3, 4, 5};
            auto cards = Album().OpenCardPackage(12010 + grade);
            ASSERT_EQ(cards.size(), kSizes[grade - 1]);
            EXPECT_EQ(cards[0].card.star, grade);
            drawn += int(cards.size());
            for (const DrawnCard& one : cards)
                points += one.again ? PetAlbum::kScoreOf[one.card.star - 1] : 0;
            // Taking the doubles off again leaves the number of new cards, which is what the album
            // must hold. A pack of 5 with 2 doubles adds 3.
            drawn -= int(std::ranges::count_if(cards, &DrawnCard::again));
        }
    EXPECT_EQ(Run().GetCurNum(), drawn);
    EXPECT_EQ(Run().score, points);
}

// New cards of a kind come from two pages at a time.
TEST_F(PetAlbumTest, PagesFillFromTheFirstOn) {
    OpenPetCards();
    auto pages = [](int star) {
        std::vector<int> ids;
        for (const auto& page : Run().GetRandomList(star))
            ids.push_back(page->levelid);
        return ids;
    };
    EXPECT_EQ(pages(1), (std::vector<int>{1, 2}));
    EXPECT_EQ(pages(5), (std::vector<int>{5, 6}));
    Fill(1);
    // A full page stays in the list and the next one joins it, so there are always two with room:
    // page 1 is full here, 2 and 3 are not. With the whole album full, each page that has such
    // cards is listed.
    EXPECT_EQ(pages(1), (std::vector<int>{1, 2, 3}));
    EXPECT_EQ(Run().leveldatas[0]->isreard, PetCardLevelData::unClaimed);
    Fill();
    EXPECT_EQ(pages(5), (std::vector<int>{5, 6, 7, 8, 9}));
}

// A pack that comes before the album waits in the pet data and opens with it. Cards and points are
// settled when a pack opens, not when the dialog shows them, so a restart in between loses nothing
// and draws nothing anew.
TEST_F(PetAlbumTest, WhatWasDrawnStaysDrawn) {
    Rewards::Grant({{12015, 1}});
    EXPECT_EQ(Pets().data->packs.size(), 1u) << "there is no album yet";
    OpenPetCards();
    Rewards::Grant({{12014, 2}, {12011, 1}});
    EXPECT_TRUE(DialogManager::IsOpen("PetCardGetDlg"));
    int held = Run().GetCurNum(), score = Run().score;
    EXPECT_GT(held, 0);
    Frames(1);
    Enter();  // killed before a single card was seen
    EXPECT_EQ(Run().GetCurNum(), held);
    EXPECT_EQ(Run().score, score);
    EXPECT_TRUE(Pets().data->packs.empty());
    EXPECT_TRUE(std::ranges::any_of(Run().leveldatas, [](const auto& page) { return page->HasNew(); })) << "and one finds them";
}

TEST_F(PetAlbumTest, PacksOpenOneAfterAnother) {
    OpenPetCards();
    Rewards::Grant({{12011, 1}, {12015, 1}});
    auto shown = [] {
        return std::ranges::count_if(Scene::Find("PetCardGetDlg/view/content")->Children(), [](Object* card) { return card->Active(); });
    };
    Play(0.5f);
    EXPECT_EQ(shown(), 0);
    TakePicture("album_pack");
    Press("PetCardGetDlg/bg");
    EXPECT_EQ(shown(), 2) << "a tap skips the bag";
    Press("PetCardGetDlg/bg");
    EXPECT_TRUE(DialogManager::IsOpen("PetCardGetDlg")) << "there is one more";
    Play(5);
    EXPECT_EQ(shown(), 5);
    TakePicture("album_cards");
    Press("PetCardGetDlg/view/content/0");  // a card is as good as the dark around it
    Play(1);
    EXPECT_FALSE(DialogManager::IsOpen("PetCardGetDlg"));
}

// Page 1 gives 8 cards and the two wild cards one each, which makes 10. A refused exchange must
// cost nothing, or the second wild card would be gone too early.
TEST_F(PetAlbumTest, WildCardsFillHoles) {
    OpenPetCards();
    Fill(1);
    Pets().Record().wannnengka = 2;
    Album().Open();
    Play(1);
    EXPECT_FALSE(Scene::Find("PetCardActvity/view/album/page/0/exchangbtn"));
    Press("PetCardActvity/view/state/wildbtn");
    Play(0.5f);
    TakePicture("album_wild");
    Press("PetCardActvity/view/album/page/7/exchangbtn");
    EXPECT_TRUE(Run().CardHasGet({2, 3, 0}));
    EXPECT_EQ(Pets().data->wannnengka, 1);
    Play(0.5f);
    ASSERT_TRUE(DialogManager::IsOpen("PetCardDetailPanel"));
    Tap(Scene::Find("PetCardDetailPanel/view/large/card")->Position());
    EXPECT_FALSE(DialogManager::IsOpen("PetCardDetailPanel")) << "the card, too, goes on";
    EXPECT_FALSE(Album().Exchange({2, 3, 0})) << "it is there already";
    EXPECT_TRUE(Album().Exchange({9, 5, 3}));
    EXPECT_FALSE(Album().Exchange({9, 5, 2})) << "there is no other";
    EXPECT_EQ(Run().GetCurNum(), 10);
}

TEST_F(PetAlbumTest, FullPagesAndTheFullAlbumPayOnce) {
    OpenPetCards();
    Fill();
    EXPECT_TRUE(Album().HasReward());
    int stamina = player().tiLi, gems = player().zuanShi;
    Album().Open();
    Play(1);
    // Each gift is pressed twice, and the second press must change nothing. The page brings 40
    // stamina; the great gift adds 340 - 40 = 300, along with 100 gems and the pet.
    Press("PetCardActvity/view/album/gift");
    Press("PetCardActvity/view/album/gift");
    EXPECT_EQ(player().tiLi, stamina + 40);
    Press("PetCardActvity/view/state/allGift");
    Press("PetCardActvity/view/state/allGift");
    EXPECT_EQ(player().tiLi, stamina + 340);
    EXPECT_EQ(player().zuanShi, gems + 100);
    EXPECT_TRUE(Pets().data->Owns(12022));
    EXPECT_TRUE(DialogManager::IsOpen("PetGetDlg"));
}

TEST_F(PetAlbumTest, PointsBuyPacksAndLaterOtherThings) {
    OpenPetCards(Clock::kDay);
    // One purchase takes the 120 points below 50, so the ware costs more than 70 and a second
    // press can't pay for it.
    Run().score = 120;
    DialogManager::Open("PetCardScoreShop");
    Play(1);
    int stamina = player().tiLi;
    Press("PetCardScoreShop/view/1/buyBtn");
    EXPECT_EQ(player().tiLi, stamina + 10);
    EXPECT_TRUE(DialogManager::IsOpen("PetCardGetDlg"));
    int left = Run().score;
    EXPECT_LT(left, 50);
    Press("PetCardScoreShop/view/1/buyBtn");
    EXPECT_EQ(Run().score, left) << "too few";
    Close("PetCardGetDlg");
    TakePicture("album_shop");
    Quiet();

    Run().score = 1260;
    Clock::Shift(Clock::kDay);
    Album().Open();
    Play(1);
    ASSERT_TRUE(DialogManager::IsOpen("PetCardScoreShop")) << "the last chance";
    int gems = player().zuanShi;
    Press("PetCardScoreShop/view/5/buyBtn");
    EXPECT_EQ(player().zuanShi, gems + 100);
    // The ware cost 1200, and the 60 points left are what makes the shop ask before it closes.
    EXPECT_EQ(Run().score, 60);
    Press("PetCardScoreShop/view/close");
    EXPECT_TRUE(DialogManager::IsOpen("DialogDecTwo")) << "there is something left";
    Press("DialogDecTwo/view/okBtn");
    Play(1);
    EXPECT_TRUE(DialogManager::IsOpen("PetCardScoreShop"));
    Press("PetCardScoreShop/view/close");
    Play(1);
    EXPECT_FALSE(DialogManager::IsOpen("PetCardScoreShop")) << "it reminds once";
}

// What the player hasn't taken comes with the first press, and the second one leaves.
TEST_F(PetAlbumTest, TheEndPaysWhatWaits) {
    Announce(1200);
    Fill(1);
    Fill(7);
    int stamina = player().tiLi, gems = player().zuanShi;
    Quiet();
    PopupQueue::GreetAgain();
    Clock::Shift(30 * Clock::kDay);
    Play(3);
    ASSERT_TRUE(DialogManager::IsOpen("PetCardActvity"));
    Press("PetCardActvity/view/close");
    EXPECT_EQ(player().tiLi, stamina + 40);
    EXPECT_EQ(player().zuanShi, gems + 40);
    Play(1);
    EXPECT_TRUE(DialogManager::IsOpen("PetCardActvity"));
    Press("PetCardActvity/view/close");
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("PetCardActvity"));
    EXPECT_FALSE(Album().HasRun());
    EXPECT_EQ(player().zuanShi, gems + 40);
}

TEST_F(PetAlbumTest, WhoPlaysAfterSomebodyWhoSawTheirOwnEndIsPaidToo) {
    Announce(1200);
    Run().score = 1260;
    // The record is copied as text before SawEnd() and read back after it, as when another
    // player's game is loaded into the same process. What SawEnd() noted must not count for the
    // loaded record, whose points are still to be paid.
    const auto theirs = GameServerData::FromText(GameData::Instance().SetGameServerData());
    Album().SawEnd();
    GameData::Instance().ParseServerData(*theirs);
    Quiet();
    const int gems = player().zuanShi;
    Clock::Shift(40 * Clock::kDay);
    Announce(1200);
    EXPECT_EQ(player().zuanShi, gems + 100) << "the next album has come before they saw how this one went";
}

TEST_F(PetAlbumTest, ADamagedRecordIsMended) {
    OpenPetCards();
    Fill(1);
    // Place 0 is listed twice, and 99 and -1 don't exist on a page of 8, so only 0 and 3 outlive
    // the loading.
    Run().leveldatas[0]->star1list = {0, 0, 99, -1, 3};
    Run().leveldatas[0]->starnums.clear();
    Run().leveldatas[3] = std::make_shared<PetCardLevelData>();
    Run().leveldatas.resize(5);
    Album().run.Save();
    Frames(1);
    Enter();
    ASSERT_EQ(Run().leveldatas.size(), 9u);
    EXPECT_EQ(Run().leveldatas[0]->star1list, (std::vector<int>{0, 3}));
    // The gift was unclaimed while the page was full. The state is worked out again from the two
    // cards that are left instead of being taken from the record.
    EXPECT_EQ(Run().leveldatas[0]->isreard, PetCardLevelData::notComplete);
    EXPECT_EQ(Run().leveldatas[3]->total, 8);
    Run().actid = 77;
    Album().run.Save();
    Frames(1);
    Enter();
    EXPECT_FALSE(Album().HasRun());
}

// Three players and their month: all that came out of packs is a card or its points, whatever was killed meanwhile, and all
// that was won is paid in the end, also to those who weren't there. With LOOK set it tells how each has done.
TEST_F(PetAlbumTest, AMonthOfCards) {
    struct Month {
        const char* player;
        int packsADay, days;
        int cardsFrom, cardsTo;
    };
    for (const Month& month : {Month{"eager", 4, 30, 66, 72}, Month{"casual", 2, 30, 50, 70}, Month{"absent", 4, 3, 10, 34}}) {
        SCOPED_TRACE(month.player);
        // Keeps a single pet, so that a great gift won in an earlier round can't make Owns(pet)
        // true in this one.
        Pets().data->petDatas.resize(1);
        Album().run.OnNeverMet();
        Announce(1200);
        ASSERT_TRUE(Album().IsOpen());
        Quiet();  // and was seen
        Pets().data->wannnengka = 0;
        int drawn = 0, spent = 0, wild = 0, album = Run().actid, pet = Album().GetActivityConfig()->petid;
        // A day is 60 seconds short here: 30 of them end about half an hour before the run does,
        // so the album can still be read after the loop.
        for (int day = 0; day < month.days; ++day, Clock::Shift(Clock::kDay - 60)) {
            for (int i = 0; i < month.packsADay; ++i) {
                // One figure for both outcomes: a new card adds 1000 and a double adds its points.
                // A pack takes neither away, so an unchanged figure means that it was lost.
                int pack = 12011 + (day + i) % 5, before = Run().GetCurNum() * 1000 + Run().score;
                Rewards::Grant({{pack, 1}});
                EXPECT_NE(Run().GetCurNum() * 1000 + Run().score, before);
                static constexpr int kSizes[] = {2, 2, 3, 4, 5};
                drawn += kSizes[pack - 12011];
                if (i == 0) {
                    Frames(1);
                    Enter();
                }
            }
            const PetAlbum::Ware& good = PetAlbum::Wares()[2];
            if (Album().Pay(good)) {
                spent += good.cost;
                drawn += 2;
                Rewards::Grant(good.goods);
            }
            // Days 6, 13, 20 and 27 qualify, so a full month gets 4 * 3 = 12 and the player with
            // three days gets none.
            if (day % 7 == 6)
                Rewards::Grant({{12016, 3}});
            // Goes on until no page has a hole or no wild card is left. Exchange() returns false
            // for a card that is held or when none is left to spend, so wild counts real exchanges
            // only. An open page allows at least one, which keeps the loop from running forever.
            for (auto page = Run().GetNoCompelte(); page && Pets().data->wannnengka > 0; page = Run().GetNoCompelte())
                for (int place = page->total - 1; place >= 0; --place)
                    wild += Album().Exchange(page->CardAt(place));
            Close("PetCardGetDlg");
        }
        int held = Run().GetCurNum(), pages = 0;
        for (const auto& page : Run().leveldatas)
            pages += page->IsAllComplete();
        EXPECT_GE(held, month.cardsFrom);
        EXPECT_LE(held, month.cardsTo);
        // Each card drawn or exchanged is either held or a double: 100 drawn, 12 wild and 70 held
        // make 42 doubles, whose points must lie between 42 and 336. Points already spent are
        // added back for this.
        int points = Run().score + spent, twice = drawn + wild - held;
        EXPECT_GE(points, twice) << "each double card brings one point at least";
        EXPECT_LE(points, twice * 8);
        if (LookFolder())
            std::printf("%s: album %d, %d cards drawn, %d wild, %d double, %d points, %d held on %d full pages\n", month.player, album,
                        drawn, wild, twice, points, held, pages);

        Quiet();
        Ledger before = Owned();
        // Has to be asked before the clock moves, as this run is gone afterwards. Points below the
        // least price don't count as waiting.
        bool waits = Album().HasReward() || Run().score >= PetAlbum::kLeastPrice, full = Run().AllComplete();
        Clock::Shift(40 * Clock::kDay);  // nobody is there when it ends, and the next one may begin
        Announce(1200);
        TimedEvent::EachSecond();
        EXPECT_NE(Album().run ? Run().actid : 0, album);
        EXPECT_EQ(Owned() != before, waits);
        EXPECT_EQ(Pets().data->Owns(pet), full);
        Quiet();
    }
}

// Each of the 576 cards has a name and a picture of its own. With LOOK set all pages leave theirs.
TEST_F(PetAlbumTest, TheGreatGiftTellsForWhomItIs) {
    OpenPetCards();
    Album().Open();
    Play(1);
    const auto tells = [] { return Scene::Find("PetCardActvity/view/state")->Find("tipsnode")->Active(); };
    EXPECT_FALSE(tells());
    Press("PetCardActvity/view/state/allGift");
    EXPECT_TRUE(tells());
    TakePicture("greatgift");
    Play(3);
    EXPECT_FALSE(tells());
}

TEST_F(PetAlbumTest, EveryPageIsThere) {
    // Collects the names of all albums, so no card may share its name even with one from another
    // album: 8 albums * 9 pages * 8 cards = 576.
    std::set<std::string> names;
    for (int album = 1201; album <= 1208; ++album) {
        OpenPetCards(Clock::kDay, album);
        ASSERT_EQ(Run().leveldatas.size(), 9u);
        EXPECT_TRUE(PetConfig::Of(Album().GetActivityConfig()->petid));
        Fill();
        for (const auto& page : Run().leveldatas) {
            SCOPED_TRACE(album * 10 + page->levelid);
            page->RemoveNewStarIndex();
            EXPECT_EQ(page->total, 8);
            EXPECT_EQ(std::accumulate(page->starnums.begin(), page->starnums.end(), 0), 8);
            EXPECT_FALSE(Rewards::Read(Album().GetCardDeck(page->levelid)->rewardlist).empty());
            EXPECT_GT(Plate::Read("albums/" + ToText(Album().GetCardDeck(page->levelid)->iconid)).width, 0);
            for (int place = 0; place < 8; ++place)
                EXPECT_TRUE(names.insert(Texts::Of(Album().CodeOf(page->CardAt(place)))).second) << place;
        }
        if (!LookFolder())
            continue;
        Album().Open();
        for (int page = 1; page <= 9; ++page) {
            Scene::Find("PetCardActvity")->Send("ClickPage", page);
            Play(0.5f);
            TakePicture("album_" + ToText(album) + "_" + ToText(page));
        }
        Close("PetCardActvity");
    }
    EXPECT_EQ(names.size(), 576u);
}

// Only for whoever balances it
TEST_F(PetAlbumTest, TheToolTouchesNobodysCards) {
    OpenPetCards();
    Object* tool = DialogManager::Open("PetCardTool");
    auto text = [&](const char* path) { return tool->At<Label>(path).GetText(); };
    int packs = 0;
    // Opens the five kinds of packs in turn until the label says that all card groups are full.
    // The limit of 1000 ends the loop if that never comes.
    for (; text("detailtf") != "所有卡组都已经满" && packs < 1000; ++packs)
        tool->Send("ClickChouJiang", packs % 5);
    EXPECT_LT(packs, 1000);
    EXPECT_EQ(tool->Find("kazu/zu_9")->ChildAt(4)->Get<Label>()->GetText(), "卡组9_5星：4");
    EXPECT_EQ(Run().GetCurNum(), 0);
    tool->Send("ClickResetBnt");
    EXPECT_EQ(text("btn/btn5/numtf"), "0");
}

TEST_F(PetAlbumTest, WhoHasJustComeOpensPacksWhenTheyPlay) {
    Announce(1200);
    Quiet();
    // After Welcome() a pack that comes outside a dialog is saved and waits until the player has
    // tapped the screen and some time has passed. Dialogs that are closed again by then don't
    // count.
    Scene::Find<PopupQueue>()->Welcome();
    for (const char* dialog : {"SettingDlg", "HelpDlg"}) {
        DialogManager::Open(dialog);
        Play(0.1f);
        Close(dialog);
    }
    Rewards::Grant({{PetSystemCtl::FirstPack, 1}});
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("PetCardGetDlg"));
    EXPECT_EQ(PetSystemCtl::Instance().data->packs.size(), 1u) << "saved as it is";
    Tap(View::ShownNow().Centre());
    Play(32);
    EXPECT_TRUE(DialogManager::IsOpen("PetCardGetDlg"));
    EXPECT_TRUE(PetSystemCtl::Instance().data->packs.empty());
    Close("PetCardGetDlg");

    // Puts the queue back to where the first half began, so only the open SettingDlg makes the
    // difference.
    Scene::Find<PopupQueue>()->Welcome();
    for (const char* dialog : {"SettingDlg", "HelpDlg"}) {
        DialogManager::Open(dialog);
        Play(0.1f);
        Close(dialog);
    }
    DialogManager::Open("SettingDlg");
    Rewards::Grant({{PetSystemCtl::FirstPack, 1}});
    EXPECT_TRUE(DialogManager::IsOpen("PetCardGetDlg")) << "at once for whoever gets it in a dialog";
}

TEST_F(PetAlbumTest, PacksThatStillWaitAtTheEndBelongToThisAlbum) {
    Announce(1200);
    Quiet();
    Pets().data->packs.assign(30, PetSystemCtl::LastPack);  // so many that some cards come twice, and pay
    Pets().data.Save();
    // The run is over by the clock, yet the packs must still open into it and not wait for the
    // next album. Points from doubles then count as a reward that waits.
    Clock::Shift(30 * Clock::kDay);
    TimedEvent::EachSecond();
    EXPECT_TRUE(Pets().data->packs.empty());
    ASSERT_TRUE(Album().HasReward());
    EXPECT_GT(Run().GetCurNum(), 0);
}
