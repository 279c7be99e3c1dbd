/*
 * Plays event boards the way a finger would, mostly by tapping and dragging what the scene shows.
 * PlayToTheLastGift holds the shared course: announce an event, then earn, move and clear popups
 * until each gift is taken, while the game is entered anew on every fifth move and must come back
 * with the same goods and progress. Each board's test only supplies how a move is paid for and how
 * it is made. The other tests look at presents from finished families, at the buttons of new
 * events, and at the sound of an empty purse.
 */
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/events/bingo/BinguoEvent.h"
#include "game/events/cakes/MergeCakeEvent.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/events/dice/DiceEvent.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"

namespace {
// A whole run of each board game, from its first popup to its last gift: a finger plays it, and the game is killed again and
// again in the middle of whatever moves.
class BoardRunsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        for (const char* lesson : {"magicguid", KnockIceCubesEvent::kLesson, "lotterydrawguid", "mergecakeguid", "knockIceTrackGuide"})
            Store::SetInt(lesson, 3);
    }
    // What a finger finds when it looks for something to tap
    static Object* Any(const std::string& path, const char* part = "") {
        // Without a part the children themselves are candidates; with one, the part of that name
        // inside each child is, and children that lack it are passed over. Nothing shown, or no
        // such path, gives null.
        std::vector<Object*> shown;
        if (auto all = Scene::Find(path))
            for (Object* one : all->Children())
                if (Object* target = *part ? one->Find(part).Get() : one; target && target->Shown())
                    shown.push_back(target);
        // The upper end of the range has to be exclusive, or the index could run past the last
        // candidate.
        return shown.empty() ? nullptr : shown[size_t(Random::Range(0, int(shown.size())))];
    }
    // Does nothing when there is no target, so a move made while the board is busy or covered is
    // simply lost and the next one tries again.
    static void TapAny(const std::string& path, const char* part = "") {
        if (Object* target = Any(path, part))
            Tap(target->Position());
    }
    // Taps through a story one step at a time. The limit of 40 taps, 20 seconds of play, keeps a
    // story that won't end from hanging the test.
    static void Listen() {
        for (int taps = 0; taps < 40 && Scene::Find("Canvas/StroyDialogNew"); ++taps) {
            Tap(View::ShownNow().Centre());
            Play(0.5f);
        }
    }
    // Takes what lies over the board, and closes it.
    static void Answer(const std::string& board) {
        // Goes through a copy, since tapping and closing may change the children of the canvas
        // meanwhile. An empty board name spares no dialog.
        for (Object* part : std::vector<Object*>(Scene::Find("Canvas")->Children())) {
            auto dialog = part->Get<BaseDialog>();
            if (!dialog || part->Name() == board || part->Dying())
                continue;
            // The claim button comes first, so that a gift is taken before its dialog goes. That
            // tap may already have begun to close it, hence the question before CloseAction.
            if (auto claim = part->Find("view/btns/claimBtn"); claim && claim->Shown())
                Tap(claim->Position());
            if (!dialog->Closing())
                dialog->CloseAction();
        }
    }
    // What has been won and is handed over as soon as the board is seen again
    static std::vector<ItemReawrdInfo> Waiting() {
        // Only these two boards are asked: a found mole or a fallen wall means a prize that is won
        // but may not have been handed over yet. For the others the list is empty.
        if (auto& wood = WhackMoleEvent::Instance(); wood.HasRun() && wood.Wood().IsMoleFound())
            return wood.Wood().Prize();
        if (auto& larder = KnockIceCubesEvent::Instance(); larder.HasRun() && larder.Wall().IsDown())
            return IceWall::PrizeOf(larder.Wall().Row());
        return {};
    }
    // Earn pays for a move and move makes it; both run once per round, after stories and popups
    // are out of the way. The board is opened again whenever it is gone, for example after the
    // game was entered anew.
    template <class Event>
    void PlayToTheLastGift(Event& event, const std::string& board, const std::function<void()>& earn, const std::function<void()>& move) {
        constexpr int kMostMoves = 400, kMerged = 6;
        const int levels = int(event.Levels().size());
        Announce(event.GetPlan().ids.front(), 0, "20");
        Play(3);
        ASSERT_TRUE(event.HasRun());
        // The last gift and the stock of it are noted before play, for the comparison at the end.
        const ItemReawrdInfo last = event.GiftOf(levels - 1, false).front();
        const int before = Owned()[ToText(last.itemId)];
        std::set<int> taken;
        // Ends when each level has been seen as taken. The limit on moves turns a board that no
        // longer advances into a failure naming the gift it hangs at.
        for (int moves = 0; int(taken.size()) < levels; ++moves) {
            ASSERT_LT(moves, kMostMoves) << "stuck at gift " << taken.size() + 1;
            Listen();
            if (!Scene::Find(board))
                event.Visit();
            Listen();
            Play(0.5f);
            Answer(board);
            earn();
            event.AddPoints(kMerged);  // something has been merged on the land
            move();
            // The random pause lets the restart below fall into different moments of whatever is
            // moving.
            Play(Random::Range(0.f, 3.f));
            for (int level = 0; level < levels; ++level)
                if (event.StateOf(level, false) == RewardCell::Taken)
                    taken.insert(level);
            // Only moves 4, 9, 14 and so on go further and restart the game.
            if (moves % 5 != 4)
                continue;
            // Two stocks are acceptable after the restart: the one from before, or that plus the
            // waiting prize. With 3 of an item owned and 2 waiting, 3 and 5 pass, while 4 means
            // that something was lost or given twice.
            Ledger owned = Owned(), withPrize = owned;
            for (const ItemReawrdInfo& prize : Waiting())
                withPrize[ToText(prize.itemId)] += prize.itemNum;
            const float reached = event.Progress();
            Enter();
            ASSERT_EQ(Owned(), Owned() == owned ? owned : withPrize) << "after move " << moves;
            ASSERT_EQ(event.Progress(), reached);
            for (int level : taken)
                ASSERT_EQ(event.StateOf(level, false), RewardCell::Taken);
        }
        // More than the gift is fine, since the same item may also have been won along the way.
        EXPECT_GE(Owned()[ToText(last.itemId)] - before, last.itemNum);
        // The whole length of the plan goes by at once, so the event is over. It gets up to 20
        // seconds to finish while its dialogs are answered.
        Clock::Shift(event.GetPlan().length);
        PopupQueue::GreetAgain();
        for (int seconds = 0; event.HasRun() && seconds < 20; ++seconds) {
            Play(1);
            Answer("");
        }
        EXPECT_FALSE(event.HasRun());
    }
};
}

// It gives a present each day; who taps it in the event's row reads which ones.
TEST_F(BoardRunsTest, TheLastThingOfEachFamilyGivesPresents) {
    auto& board = *ItemCreateManager::Instance();
    for (const char* item : {"12218", "11728", "12428", "12528", "12538"}) {
        Object* last = board.CreateItemByItemId(item, "0,0,0", {});
        ASSERT_TRUE(last) << item;
        Play(1.5f);
        TakePicture(std::string("last") + item);
        const int before = board.Count();
        // The first tap puts one more thing on the land. The second finds no present left and
        // opens the panel instead, which is closed so that the next item can't pass by finding it.
        Tap(last->Position());
        Play(1.5f);
        EXPECT_EQ(board.Count(), before + 1) << item;
        Tap(last->Position());
        Play(1);
        EXPECT_TRUE(Scene::Find("LandHourRewardPanel")) << item;
        TakePicture(std::string("presents") + item);
        Close("LandHourRewardPanel");
    }
}

TEST_F(BoardRunsTest, NewButtonsCall) {
    struct { int event; const char* button; } const kNew[] = {{46, "diceenterbtn"}, {47, "dressPumpkinbtn"}, {53, "knockIceCubesBtn"},
                                                              {58, "foodActBtn"}, {65, "mergeCakeBtn"}};
    for (const auto& c : kNew) {
        Announce(c.event, 0, "20");
        Play(2);
        Object* button = SideButtons::Of(c.button);
        ASSERT_TRUE(button) << c.button;
        EXPECT_TRUE(button->Find("buttonSays")) << c.button;
        auto arrow = Scene::Find("Canvas/buttonArrow");
        ASSERT_TRUE(arrow) << c.button;
        EXPECT_NEAR(arrow->Position().x, button->Position().x, 0.01f) << "also when the column has just come in";
        TakePicture(std::string("calls_") + c.button);
        // Two seconds have gone by already; after six more the button must have stopped talking.
        Play(6);
        EXPECT_FALSE(button->Find("buttonSays"));
    }
}

TEST_F(BoardRunsTest, WhoeverHasNothingLeftHearsIt) {
    PetSystemCtl::Instance().Record().isOpen = true;
    Announce(BinguoEvent::kAlbum);
    // Held refers to the event's own count, so setting it changes what the board believes is left.
    // With 1 the move goes through without the shortage sound; with 0 that sound must play and
    // neither of the two sounds of a move.
    auto listen = [](auto& event, int& held, const std::string& button) {
        SCOPED_TRACE(button);
        event.Open();
        Play(1);
        for (int left : {1, 0}) {
            held = left;
            // Silences the click before, whose sounds would otherwise be counted for this one.
            Sounds::StopEffects();
            Scene::Find(button)->Get<Button>()->Click();
            EXPECT_EQ(Sounds::Playing("gold_shortage"), !left);
            for (const char* goes : {"button", "dafuweng_tiaogezi"})
                EXPECT_FALSE(!left && Sounds::Playing(goes)) << goes;
            // Lets the move come to its end before the next click.
            Play(8);
        }
        Quiet();
    };
    // All four have to be announced before their runs are used below, as the counts live in those
    // runs.
    for (int event : {MergeCakeEvent::kId, DiceEvent::kId, LotteryDrawEvent::kId, BinguoEvent::kId})
        Announce(event);
    Quiet();
    auto &cakes = MergeCakeEvent::Instance();
    auto &dice = DiceEvent::Instance();
    auto &lanterns = LotteryDrawEvent::Instance();
    auto &hotel = BinguoEvent::Instance();
    listen(cakes, cakes.run->cakenum, "MergeCakeDlg/view/act");
    listen(dice, dice.run->dicenum, "DiceActivityDlg/view/dice/roll");
    listen(lanterns, lanterns.run->quanNum, "LotteryDraw/view/act");
    listen(hotel, hotel.run->qiuNum, "BinguoDlg/view/act");
}

TEST_F(BoardRunsTest, Riddle) {
    MagicEvent& event = MagicEvent::Instance();
    PlayToTheLastGift(event, "MagicDlg", [&] { event.UpdateGuoshiNum(MagicEvent::kCherry, 2); }, [] { TapAny("MagicDlg/view/choices"); });
}

TEST_F(BoardRunsTest, Ice) {
    KnockIceCubesEvent& event = KnockIceCubesEvent::Instance();
    PlayToTheLastGift(event, "KnockIceCubesActivity", [&] { event.hammers.Add(1); }, [] { TapAny("KnockIceCubesActivity/view/wall/ice"); });
}

TEST_F(BoardRunsTest, Chestnuts) {
    WhackMoleEvent& event = WhackMoleEvent::Instance();
    // The tap goes to the door inside a burrow, so a burrow whose door isn't shown is left out.
    PlayToTheLastGift(event, "WhackMoleDlg", [&] { event.hammers.Add(1); }, [] { TapAny("WhackMoleDlg/view/burrows", "door"); });
}

TEST_F(BoardRunsTest, Lanterns) {
    LotteryDrawEvent& event = LotteryDrawEvent::Instance();
    PlayToTheLastGift(event, "LotteryDraw", [&] { event.AddQuanNum(1); }, [] { TapOn("LotteryDraw/view/act"); });
}

TEST_F(BoardRunsTest, Cakes) {
    MergeCakeEvent& event = MergeCakeEvent::Instance();
    auto push = [&event] {
        // Looks for two cakes of one kind and drags the first pair found, one per move. The
        // dragged cake must be free, the other only not boxed, and the last kind is left out as it
        // has nothing to become.
        for (const Rec<CakeItemInfo>& one : event.run->cakesList)
            for (const Rec<CakeItemInfo>& other : event.run->cakesList)
                if (one != other && one->id == other->id && one->statue == CakeBoard::Free && other->statue != CakeBoard::Boxed && !CakeBoard::IsLast(one->id)) {
                    auto at = [](int cell) { return Scene::Find("MergeCakeDlg/view/board/cells/" + ToText(cell))->Position(); };
                    return Drag(at(one->gezi), at(other->gezi));
                }
    };
    PlayToTheLastGift(event, "MergeCakeDlg", [&] { event.cakes.Add(1); }, [&] {
        TapOn("MergeCakeDlg/view/act");
        // Gives the cake from the tap time to arrive before pairs are looked for.
        Play(0.6f);
        push();
    });
}
