/*
 * Follows the story event through its chapters: tokens pay for steps, the last step gives the
 * chapter's prize, and tickets, tales and the shelf on the board change with the chapter.
 * TellChapter goes straight through one chapter, while the dialog tests leave the last step to
 * taps. Work at the shelf, item 10810, also earns free shelves, 10861, which are kept in a list
 * apart from the run. SetUp marks the lessons as seen, and the tests about a lesson set it back.
 */
#include "engine/data/Store.h"
#include "game/board/ItemSprite.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/Guide.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class ChaptersTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        for (const char* lesson : {"isIsolaGradeGuid", "secondChapterGuide", "lastChapterGuide"})
            Store::SetInt(lesson, 9);
        Announce(45);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        event.freeKuang.clear();
        // The free shelves are stored apart from the run, so clearing the run leaves them. Without
        // the save they would come back when the list is next read.
        event.freeKuang.Save();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static int On(const char* id) { return Board().GetItemNumById(id); }
    // To its end; what that gives.
    std::vector<ItemReawrdInfo> TellChapter() {
        // The tokens have to last for the whole chapter, as the loop ends only when a step gives a
        // prize.
        event.run->changeItemNum = 40;
        std::vector<ItemReawrdInfo> prizes;
        while (prizes.empty())
            prizes = event.Step();
        return prizes;
    }
    IsolaGradeEvent& event = IsolaGradeEvent::Instance();
};
}

TEST_F(ChaptersTest, EachChapterHasItsTalesAndItsPrize) {
    Board().CreateItemByPosition("10812", {});
    // The fourth row has the ticket and tale of the third: after the last chapter the story stays
    // there and can be told again, for another prize.
    struct { const char *ticket, *tale; int prize; } const kChapters[] = {
        {"10815", "10812", 1711}, {"10825", "10822", 10851}, {"10835", "10832", 10852}, {"10835", "10832", 2148}};
    for (const auto& chapter : kChapters) {
        EXPECT_EQ(event.Ticket(), chapter.ticket);
        EXPECT_EQ(On(chapter.tale), 1) << chapter.tale;
        EXPECT_EQ(event.NextStep(), 0u);
        EXPECT_EQ(TellChapter().at(0).itemId, chapter.prize);
    }
    EXPECT_EQ(Board().GetItemByItemId("10810")->Get<ItemSprite>()->PictureName(), "itemIcon/10810_3");
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(30));
    EXPECT_EQ(event.GetCurChapter(), 3);
}

TEST_F(ChaptersTest, TalesThatWaitInTheShelfGoOnInTheNewChapter) {
    // A reference to the shelf's own list, so the changes made by each new chapter are seen
    // without looking it up again. 10811 becomes 10821 and then 10831, while 10841 belongs to no
    // chapter and stays.
    const auto& waiting = Board().GetItemByItemId("10810")->Get<KanFaItem>()->Work().drops;
    *waiting = {"10811", "10841", "10813"};
    TellChapter();
    EXPECT_EQ(*waiting, (std::vector<std::string>{"10821", "10841", "10823"}));
    TellChapter();
    EXPECT_EQ(*waiting, (std::vector<std::string>{"10831", "10841", "10833"}));
}

TEST_F(ChaptersTest, WhoHasTheFrameGetsARoyalBox) {
    HeadModel::Instance().AddHeadKuangToList(30);
    // The frame comes with the third chapter, so two have to be told first. Its place in the
    // prizes is taken by 2139.
    TellChapter();
    TellChapter();
    auto prizes = TellChapter();
    ASSERT_EQ(prizes.size(), 2u);
    EXPECT_EQ(prizes[1].itemId, 2139);
}

TEST_F(ChaptersTest, WorkAtTheShelfBringsAFreeOneWithTheChosenTreasure) {
    auto shelf = Board().GetItemByItemId("10810")->Get<KanFaItem>();
    event.run->useTili = 150;
    KanFaItem::stepDone(*shelf);
    EXPECT_EQ(On("10861"), 1);
    // What goes beyond the price of a shelf is kept for the next one, and not set to zero.
    EXPECT_EQ(event.run->useTili, 5);
    event.freeKuang.front()->kuangId = "2263";
    // Stands for an ordinary roll, which the free shelf must replace with drops of its own, the
    // last one from the family of the chosen treasure.
    std::vector<std::string> drops{"1"};
    KanFaItem::rolled(*Board().GetItemByItemId("10861")->Get<KanFaItem>(), drops);
    ASSERT_FALSE(drops.empty());
    for (const std::string& drop : drops)
        EXPECT_NE(drop, "1");
    EXPECT_EQ(ItemRows::GetItemInfoById(drops.back())->itemType,
              ItemRows::GetItemInfoById("520")->itemType) << drops.back();
    Play(5);  // its time begins when it has been seen
    Clock::Shift(1800);
    Play(2.2f);
    EXPECT_EQ(On("10861"), 0);
}

TEST_F(ChaptersTest, FreeShelvesComeAsFastAsTheyAreEarnedAndKeepTheirTreasure) {
    // Enough for two shelves, with another treasure chosen before each call. Each shelf must keep
    // the one that was chosen when it came.
    event.run->useTili = 300;
    event.run->choseKuang = "2261";
    event.shelves.Call();
    Clock::Shift(25 * 3600);  // nobody has looked there
    event.run->choseKuang = "2264";
    event.shelves.Call();
    ASSERT_EQ(On("10861"), 2);
    const char* const kFamilies[] = {"320", "620"};
    const char* const kLooks[] = {"itemIcon/2261", "itemIcon/2264"};
    auto shelves = Board().GetItemListByItemId("10861");
    for (size_t i = 0; i < 2; ++i) {
        EXPECT_EQ(shelves[i]->Get<ItemSprite>()->PictureName(), kLooks[i]);
        std::vector<std::string> drops;
        KanFaItem::rolled(*shelves[i]->Get<KanFaItem>(), drops);
        ASSERT_FALSE(drops.empty());
        EXPECT_EQ(ItemRows::GetItemInfoById(drops.back())->itemType,
                  ItemRows::GetItemInfoById(kFamilies[i])->itemType) << drops.back();
    }
}

TEST_F(ChaptersTest, PagesAreOfUseAsLongAsTheStoryIsTold) {
    Board().CreateItemByPosition("10841", {});
    EXPECT_EQ(On("10841"), 1);
    Clock::Shift(3 * 86400);
    Play(3);
    Board().CreateItemByPosition("10841", {});
    // Zero also tells that the page laid down before the end is gone, and not only that no new one
    // can be made.
    EXPECT_EQ(On("10841"), 0);
}

TEST_F(ChaptersTest, PagesBringPointsFromTheThirdOn) {
    Board().HasCome(Board().CreateItemByPosition("10842", {}), Came::Made);
    EXPECT_EQ(event.run->jifenSum, 0);
    Board().HasCome(Board().CreateItemByPosition("10843", {}), Came::Made);
    EXPECT_EQ(event.run->jifenSum, 4);
    // Both pages are noted in the list, though only the later one has brought points.
    EXPECT_EQ(event.run->isolaList.size(), 2u);
}

// The prize is the player's when the last step is taken; then it shows itself, and the next chapter stands in the book.
TEST_F(ChaptersTest, ATakenStepLeadsOnAndTheLastOneTurnsThePage) {
    event.run->changeItemNum = 40;
    // Stops before the last step, which is then taken through the dialog.
    while (event.NextStep() < 7)
        event.Step();
    EXPECT_TRUE(SideButtons::Of("isolagradeTili"));
    TakePicture("tale-map");
    event.Open();
    Play(2);
    TakePicture("tale-7");
    TapOn("IsolaGradeDlg/view/act");
    Play(1);
    TakePicture("tale-marbles");
    TapOn("TrailReward/view/balls/place1/ball");
    Play(1.5f);
    TakePicture("tale-marble");
    TapOn("TrailReward/view/btns/linqubtn");
    Play(1);
    ASSERT_TRUE(Scene::Find("ChapterPrize"));
    TakePicture("tale-prize");
    // The prize is booked while its dialog is still open, so leaving now would lose nothing.
    EXPECT_EQ(event.run->isGetFinReward, 1);
    Close("ChapterPrize");
    Play(1);
    TakePicture("tale-next");
    EXPECT_TRUE(Scene::Find("IsolaGradeDlg/view/others/leftname/check")->Active());
    TapOn("IsolaGradeDlg/view/giftsBtn");
    Play(0.5f);
    TakePicture("tale-gifts");
    EXPECT_TRUE(Scene::Find("IsolaGradeDlg/view/gifts"));
    TapOn("IsolaGradeDlg/view/gifts/close");
    Play(0.5f);
    EXPECT_FALSE(Scene::Find("IsolaGradeDlg/view/gifts"));
    TapOn("IsolaGradeDlg/view/close");
    Play(2);
    EXPECT_TRUE(Scene::Find("StroyDialogNew")) << "the keeper tells of the next chapter";
}

TEST_F(ChaptersTest, TheKeepersWordWaitsForWhoeverLeftBefore) {
    TellChapter();
    // The chapter was told without any dialog, so the keeper has had no chance to speak before the
    // player enters again.
    Enter();
    Play(3);
    EXPECT_TRUE(Scene::Find("StroyDialogNew"));
}

TEST_F(ChaptersTest, TokensOfAToldChapterAreStillGood) {
    TellChapter();
    int tokens = event.Tickets();
    // The second chapter has a ticket of its own by now, 10825, but the old one still counts as
    // one token.
    Board().CreateItemByPosition("10815", {})->Send("ClickPrefaItem");
    Play(1);
    EXPECT_EQ(event.Tickets(), tokens + 1);
}

// Both dialogs are closed within the same second.
TEST_F(ChaptersTest, APickedMarbleIsThePlayersAlsoWhenTimeRunsOut) {
    event.Step();
    event.run->changeItemNum = 1;
    event.Open();
    Play(2);
    TapOn("IsolaGradeDlg/view/act");
    Play(1);
    TapOn("TrailReward/view/balls/place1/ball");
    Play(1.5f);
    // Noted after the marble was picked and before its dialog closes, so the difference is what
    // closing and the end have paid.
    Ledger before = Owned();
    Clock::Shift(event.LeftTime());
    TapOn("TrailReward/view/close");
    Play(0.4f);
    Close("IsolaGradeDlg");
    EXPECT_FALSE(event.HasRun());
    Ledger now = Owned();
    // Which marble lies under the ball is left to chance, so any one of the three prizes will do.
    EXPECT_TRUE(now["2091"] > before["2091"] || now["1910"] > before["1910"] || now["2015"] >= before["2015"] + 40);
}

TEST_F(ChaptersTest, WhatTheLessonLightsLeadsToTheShelfWithTheFirstTap) {
    Store::SetInt("isIsolaGradeGuid", 2);
    // Without tokens the button can't take a step and leads to the shelf instead, where the arrow
    // waits.
    event.run->changeItemNum = 0;
    Guide::ForgetPlayer();
    event.Open();
    Play(2);
    ASSERT_TRUE(Scene::Find("IsolaGradeDlg/guideMask"));
    TapOn("IsolaGradeDlg/view/act");
    Play(1.5f);
    EXPECT_FALSE(Scene::Find("IsolaGradeDlg"));
    EXPECT_TRUE(Board().GetItemByItemId("10810")->Find("jianTou"));
}

TEST_F(ChaptersTest, TheLessonWaitsUntilTheGiftsHaveBeenSeen) {
    Store::SetInt("isIsolaGradeGuid", 0);
    // These points make a gift due, so the dialog opens with the gifts in front, and the mask may
    // come only after they are closed.
    event.AddPoints(8);
    event.Open();
    Play(2);
    TakePicture("tale-lesson");
    EXPECT_FALSE(Scene::Find("IsolaGradeDlg/guideMask"));
    TapOn("IsolaGradeDlg/view/gifts/close");
    Play(1);
    EXPECT_TRUE(Scene::Find("IsolaGradeDlg/guideMask"));
}
