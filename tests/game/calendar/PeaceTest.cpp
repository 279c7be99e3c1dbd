// Who comes once a day wants to play, whatever has begun meanwhile.
#include "EventTest.h"
#include "PlannedCalendar.h"
#include "engine/core/Lists.h"
#include "engine/draw/Drawing.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/events/fishing/FishEvent.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/events/missions/MissionEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OpenRoleDialog.h"
#include "game/life/tasks/TaskCompleteDlg.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Moment.h"
#include "game/ui/SawEnough.h"

namespace {
// Watches what PopupQueue opens, and when. The tests queue entries for a screen number of their
// own; its opener notes the entry's number in `came` and opens SettingDlg for it, so a test can
// play for some seconds and compare which entries have come, and in which order. PlayOn closes
// each screen and empties the notes, while tests that use Play alone let the notes add up and
// close the screen themselves. Waits often come in pairs, such as 28 and then 6 seconds, which
// puts the moment between 28 and 34.
class PeaceTest : public EventTest {
protected:
    // The notes are static, because the opener is registered once for all tests. Without this they
    // would carry over from one test to the next.
    void SetUp() override {
        EventTest::SetUp();
        came.clear();
        along = 0;
    }
    static void Leave(int64_t seconds) {
        // The clock moves between pause and resume, so the time passes while the game is away.
        App::paused();
        Clock::Shift(seconds);
        App::resumed();
    }
    // Somebody who plays has just been given something, and its screen is still open.
    static void SeeAReward() {
        // Ends with the reward's screen open. The caller destroys it, and with that begins the
        // pause after it.
        Quiet();
        Tap(View::ShownNow().Centre());
        Play(25);
        PopupQueue::GreetAgain();
        PopupQueue::AskFor({MainUI::kRewards});
        Play(2);
        ASSERT_TRUE(Scene::Find("NewGetRewardDlg"));
    }
    // A screen of the queue, and what each that came was about
    static constexpr int kScreen = -78, kAlong = 99;
    static inline std::vector<int> came;
    static inline int along = 0;  // the next one brings another along
    static inline const bool s_opener = PopupQueue::AddOpener(kScreen, [](const DlgInfo& info) {
        came.push_back(info.data);
        // `along` is emptied before asking, so the entry that is brought along doesn't bring a
        // further one.
        if (std::exchange(along, 0))
            PopupQueue::AskFor({kScreen, kAlong});
        return DialogManager::Open("SettingDlg");
    });
    // Closes each at once, and tells which they were.
    static std::vector<int> PlayOn(int seconds) {
        // A screen is closed in the same second in which it is found, so it doesn't hold up the
        // next one.
        for (; seconds > 0; --seconds) {
            Play(1);
            if (auto dialog = Scene::Find("SettingDlg"))
                dialog->Destroy();
        }
        // Leaves the notes empty, so the next call tells only what is new. What was noted before
        // this call and not yet taken is told as well.
        return std::exchange(came, {});
    }
};
}

// Sixty planned days, each with a new start and 15 seconds in which the player touches nothing.
// What covers the map counts, except for moments.
TEST_F(PeaceTest, EachDayGreetsItsPlayerWithTwoThingsAtMost) {
    player().playerLevel = 20;
    player().storyList.push_back(190);
    GameData::Instance().playInfo.Save();
    PlannedCalendar calendar{kNoon};
    int greeted = 0;
    for (int day = 1; day <= 60; ++day) {
        Clock::Shift(86400);
        calendar.Announce();
        Enter();
        std::vector<std::string> shown;
        for (int seconds = 0; seconds < 15; ++seconds) {
            Play(1);
            std::vector<Object*> parts = Scene::Find("Canvas")->Children();  // the list changes while they go
            for (Object* part : parts) {
                if (part->Name() == "PrefabmainPanel")
                    continue;
                if (PopupQueue::Covers(part) && !IsMoment(*part))
                    shown.push_back(part->Name());
                // All but the main panel goes, counted or not, to make room for what may wait
                // behind it.
                part->Destroy();
            }
        }
        EXPECT_LE(shown.size(), 2u) << "day " << day << ": " << Join(shown, " ");
        greeted += !shown.empty();
    }
    // Without this a queue that shows nothing at all would pass.
    EXPECT_GT(greeted, 40);
}

// Runs up to 600 frames of 1/60 second, which is 10 seconds, and stops with the first screen. So
// SceneSeenFor is read at the moment when the map gets covered.
TEST_F(PeaceTest, WhoComesToAMapSeesItBeforeAnythingCoversIt) {
    App::SetBlind(false);
    Drawing::patience = Drawing::usualPatience;
    Scene::Load("MainScene");
    App::Frame(0);
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 1});
    for (int frames = 0; frames < 600 && came.empty(); ++frames)
        App::Frame(1 / 60.f);
    const double seen = Drawing::SceneSeenFor();
    // The time has been read by now, and patience goes back to 0 for the tests that follow.
    Drawing::patience = 0;
    EXPECT_EQ(came.size(), 1u);
    EXPECT_GE(seen, 0.6);
    EXPECT_LT(seen, 2);
}

// PlayOn isn't used here, so `came` adds up over both starts: it is empty until the first tap,
// holds 7 after it, and must still hold a single 7 after the second start.
TEST_F(PeaceTest, WhatStaysComesAtTheNextStartAndOnce) {
    Quiet();
    Tap(View::ShownNow().Centre());
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 7}, PopupQueue::kStays);
    Play(12);
    // Twelve seconds are too short for an entry that stays, so it is still waiting when the game
    // starts anew.
    EXPECT_EQ(came.size(), 0u);
    for (int start : {2, 3}) {
        const auto before = came;
        Enter();
        Quiet();
        Play(40);
        EXPECT_EQ(came, before) << "before the player plays";
        Tap(View::ShownNow().Centre());
        Play(40);
        EXPECT_EQ(came, std::vector{7}) << start;
    }
}

TEST_F(PeaceTest, WhatHasWaitedLongestComesFirstAlsoAfterAStart) {
    // Each promise is a screen, a number and the time since when it waits, with semicolons between
    // them. The last piece doesn't have that form and must not keep the other two from coming.
    Store::SetText("promisedPopups", "-78,2," + ToText(Clock::Now() - 60) + ";-78,3," + ToText(Clock::Now()) + ";nonsense");
    Enter();
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    // 70 seconds leave room for two pauses of half a minute.
    EXPECT_EQ(PlayOn(70), (std::vector{2, 3}));
}

// A deed brings what belongs to it. The rest follows one by one, also for who leaves in between.
TEST_F(PeaceTest, WhatNobodyAskedForComesWhenTheMapHasLainFreeForHalfAMinute) {
    enum { Level, Recipe, Talk };
    Quiet();
    Tap(View::ShownNow().Centre());
    auto queue = Scene::Find<PopupQueue>();
    for (int stays : {Recipe, Talk}) {
        queue->AddDlgToList({kScreen, stays}, PopupQueue::kStays);
        // A second between them gives each its own time, so Recipe has waited longer than Talk.
        Clock::Shift(1);
    }
    // Without a second argument it is an answer to a deed, and goes ahead of those that stay.
    queue->AddDlgToList({kScreen, Level});
    EXPECT_EQ(PlayOn(28), std::vector<int>{Level});
    // Level came early in the 28 seconds, and the half minute counts from there.
    EXPECT_EQ(PlayOn(6), std::vector<int>{Recipe});
    PlayOn(20);
    // 20 seconds of the next half minute are over by now, and LookOn starts it anew. Otherwise 20
    // + 28 seconds would have been enough for Talk.
    LookOn(1);
    EXPECT_EQ(PlayOn(28), std::vector<int>()) << "a feast, or what somebody was led to";
    DialogManager::Open("PreviewDlg");
    EXPECT_EQ(PlayOn(40), std::vector<int>()) << "nor while they look at something else";
    Close("PreviewDlg");
    // Closing the panel starts the half minute anew as well, so the 40 seconds before it count for
    // nothing.
    EXPECT_EQ(PlayOn(28), std::vector<int>());
    EXPECT_EQ(PlayOn(6), std::vector<int>{Talk});
}

// Each part holds the entry back in another way: taps and keys 1.8 seconds apart, coins in flight,
// and an item's panel that is open. Once the last of them has ended, 3 seconds are enough.
TEST_F(PeaceTest, WhatNobodyAskedForWaitsForARest) {
    const int64_t tomorrow = Clock::Now() + Clock::kDay;
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, tomorrow);
    for (int taps = 0; taps < 8; ++taps) {
        Tap(View::ShownNow().Centre());
        Play(1.8f);
    }
    for (int keys = 0; keys < 4; ++keys) {
        Input::Strike(Input::Key::Back);
        Play(1.8f);
    }
    EXPECT_EQ(came.size(), 0u) << "the finger never rests";
    for (int coins = 0; coins < 5; ++coins) {
        FlyingReward::FlySceneGoldItem("2015", View::ShownNow().Centre(), 5);
        Play(0.7f);
    }
    EXPECT_EQ(came.size(), 0u) << "something flies all the while";
    Object* tapped = ItemCreateManager::Instance()->GetItemByKindType(ItemInfo::Felling);
    tapped->Send("ClickPrefaItem");
    Play(4);
    EXPECT_EQ(came.size(), 0u) << "the finger is on its way to a button of the panel";
    ItemPanel::CloseAny();
    Play(3);
    EXPECT_EQ(came.size(), 1u);
    Close("SettingDlg");
    Play(1);
    // The same panel again, now with an entry that is over. That one waits even 40 seconds until
    // the panel is closed.
    tapped->Send("ClickPrefaItem");
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::kOver);
    Play(40);
    EXPECT_EQ(came.size(), 1u) << "nor does a letter lie down on it";
    ItemPanel::CloseAny();
    Play(3);
    EXPECT_EQ(came.size(), 2u);
}

// A finger that stays down holds the queue back until another one taps. From then on it counts as
// resting, and the entry comes while the palm is still down.
TEST_F(PeaceTest, APalmThatRestsKeepsNothingAwayButAFingerThatHoldsSomethingDoes) {
    constexpr int kPalm = 7;
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    Input::Press(kPalm, {300, 250});
    Play(6);
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::kOver);
    Play(6);
    EXPECT_EQ(came.size(), 0u) << "it may hold something";
    Tap(View::ShownNow().Centre());
    Play(4);
    EXPECT_EQ(came.size(), 1u) << "another one has played";
    // Lifted at the end, so that this finger isn't still down in a later test.
    Input::Release(kPalm);
}

// Before the first tap two screens may come, and the order of asking doesn't decide which. Gift is
// queued last and yet leads, and News with one day left goes before Other with two. The price
// doesn't come at all, even with 40 seconds to itself.
TEST_F(PeaceTest, WhoComesSeesGiftsAndNewsAndNoPrices) {
    enum { Price, News, Gift, Other };
    Quiet();
    PopupQueue::GreetAgain();
    auto queue = Scene::Find<PopupQueue>();
    queue->Welcome();
    queue->AddDlgToList({kScreen, Price}, PopupQueue::kStays);
    EXPECT_EQ(PlayOn(40), std::vector<int>());
    queue->AddDlgToList({kScreen, Other}, Clock::Now() + 2 * Clock::kDay);
    queue->AddDlgToList({kScreen, News}, Clock::Now() + Clock::kDay);
    queue->AddDlgToList({kScreen, Gift}, PopupQueue::kOver);
    EXPECT_EQ(PlayOn(40), (std::vector<int>{Gift, News})) << "two before they play";
    Tap(View::ShownNow().Centre());
    // The tap begins the play. Other follows between 25 and 40 seconds after it, and the price is
    // still behind.
    EXPECT_EQ(PlayOn(25), std::vector<int>());
    EXPECT_EQ(PlayOn(15), std::vector<int>{Other});
}

// Entries with a time go by how soon it runs out, here half an hour, 5, 20 and 200 hours, whatever
// the order of asking. Each of them costs a coin, and so does the price. The letter and the gift
// cost none, so the first round shows four screens with two coins.
TEST_F(PeaceTest, WhatIsGoneFirstIsToldFirstAndAllButGiftsCostsACoin) {
    enum { Price, Weeks, Gift, Letter, Today, Tonight, Mine };
    constexpr int kHour = 3600;
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    const int64_t now = Clock::Now();
    PopupQueue::AskFor({kScreen, Price}, PopupQueue::kStays);
    for (auto [news, hours] : {std::pair(Weeks, 200), {Tonight, 5}, {Today, 20}})
        PopupQueue::AskFor({kScreen, news}, now + hours * kHour);
    PopupQueue::AskFor({kScreen, Letter}, PopupQueue::kLetter);
    PopupQueue::AskFor({kScreen, Gift}, PopupQueue::kOver);
    PopupQueue::AskFor({kScreen, Mine}, now + kHour / 2);
    EXPECT_EQ(PlayOn(200), (std::vector<int>{Letter, Gift, Mine, Tonight})) << "two coins";
    Clock::Shift(kHour);
    // An hour later there are two coins again. The price counts as gone in a week, which is 168
    // hours, so it goes before Weeks with its 200.
    EXPECT_EQ(PlayOn(200), (std::vector<int>{Today, Price})) << "as if it were gone in a week";
    Clock::Shift(kHour);
    EXPECT_EQ(PlayOn(200), std::vector<int>{Weeks});
}

TEST_F(PeaceTest, OnlyAnAnswerComesUnderATappingFinger) {
    enum { Gift, Waited, Answer };
    auto tap = [](int seconds) {
        // Two taps for each second asked for, with 0.4 seconds of play after each. tap(40) thus
        // plays for 32 seconds, so Gift stays away for want of rest and not of time.
        for (int half = 0; half < 2 * seconds; ++half) {
            Tap(View::ShownNow().Centre());
            Play(0.4f);
        }
    };
    auto queue = Scene::Find<PopupQueue>();
    Quiet();
    queue->Welcome();
    Play(1);
    Tap(View::ShownNow().Centre());
    queue->AddDlgToList({kScreen, Gift}, PopupQueue::kOver);
    tap(40);
    EXPECT_EQ(came, std::vector<int>());
    queue->AddDlgToList({kScreen, Answer});
    tap(1);
    EXPECT_EQ(came, std::vector<int>{Answer});
    Close("SettingDlg");
    // The notes weren't emptied, so Gift is added behind Answer once nobody taps any more.
    Play(35);
    EXPECT_EQ(came, (std::vector<int>{Answer, Gift})) << "the finger rests";
}

// A button of the second page may bring the next part of the story, but an event brings no third page of its own.
TEST_F(PeaceTest, WhatAPressedPageBringsComesAtOnceAlsoBeforeTheyPlay) {
    enum { First, Second, Third, Answer };
    Quiet();
    auto queue = Scene::Find<PopupQueue>();
    queue->Welcome();
    // Queued in reverse, as the one that was added last comes first.
    for (int left : {Third, Second, First})
        queue->AddDlgToList({kScreen, left});
    Play(3);
    Tap(View::ShownNow().Centre());
    Close("SettingDlg");
    // Set after the first page has come, so it is the second one that asks for another entry while
    // it opens.
    along = 1;
    Play(3);
    EXPECT_EQ(came, (std::vector<int>{First, Second}));
    Tap(View::ShownNow().Centre());
    PopupQueue::AskFor({kScreen, Answer});
    // The second page is still open here. PlayOn closes it after a second and the answer follows.
    // All three are told, because the notes still hold the first two.
    EXPECT_EQ(PlayOn(2), (std::vector<int>{First, Second, Answer}));
    EXPECT_EQ(PlayOn(20), std::vector<int>());
    Tap(View::ShownNow().Centre());
    EXPECT_EQ(PlayOn(28), std::vector<int>());
    // Each of the two needs its own half minute, and both fit into 28 + 70 seconds.
    EXPECT_EQ(PlayOn(70).size(), 2u) << "the third, and what the second has brought along";
}

// The letter comes within 3 seconds after the panel is closed. The gift must then keep its
// distance from the letter, between 20 and 30 seconds. The price comes last, though it was asked
// for first.
TEST_F(PeaceTest, PanelsThatPlayersOpenKeepPricesAwayButNoLetter) {
    enum { Price, Letter, Gift };
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    PopupQueue::AskFor({kScreen, Price}, PopupQueue::kStays);
    for (int gone : {Letter, Gift}) {
        DialogManager::Open("PreviewDlg");
        Play(2);
        PopupQueue::AskFor({kScreen, gone}, gone == Letter ? PopupQueue::kLetter : PopupQueue::kOver);
        Close("PreviewDlg");
        if (gone == Letter) {
            EXPECT_EQ(PlayOn(3), std::vector<int>{Letter});
        } else {
            EXPECT_EQ(PlayOn(20), std::vector<int>()) << "the letter came by itself";
            EXPECT_EQ(PlayOn(10), std::vector<int>{Gift});
        }
    }
    EXPECT_EQ(PlayOn(35), std::vector<int>{Price});
}

// The same story on two ways. Left over from before the start, it doesn't show up within 5
// seconds. Announced by PLAYSTORY it is there within 2, even ahead of a letter that was asked for
// earlier.
TEST_F(PeaceTest, AFriendWhoHasJustWokenSpeaksBeforeALetterIsRead) {
    constexpr int kAliceChats = 20, kLetter = 5;
    Quiet();
    Stories::Await(kAliceChats);
    Enter();
    Play(5);
    EXPECT_FALSE(Scene::Find("StroyDialogNew")) << "who has woken yesterday has time";
    // Takes away both the awaited story and its place in the queue, so what opens below comes from
    // the event alone.
    Stories::Drop(kAliceChats);
    PopupQueue::DropFromList(Stories::popup);
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    PopupQueue::AskFor({kScreen, kLetter}, PopupQueue::kLetter);
    EventManager::dispatchEvent(EventType::PLAYSTORY, int{kAliceChats});
    Play(2);
    EXPECT_TRUE(Scene::Find("StroyDialogNew"));
    Close("StroyDialogNew");
    EXPECT_EQ(PlayOn(4), std::vector<int>{kLetter});
}

// The reward's screen starts a half minute when it goes: nothing for 28 seconds, then the offer
// within the next 6.
TEST_F(PeaceTest, NobodyIsOfferedAnythingRightAfterALevel) {
    SeeAReward();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::kStays);
    Scene::Find("NewGetRewardDlg")->Destroy();
    Play(28);
    EXPECT_EQ(came.size(), 0u) << "they play on first";
    Play(6);
    EXPECT_EQ(came.size(), 1u);
}

// Absences of 25 and 240 seconds, and a clock that was set back by a day, all belong to the same
// visit. The three rounds of 9 seconds add up to 27 seconds of play, still too few for the entry,
// and the time away isn't added to them.
TEST_F(PeaceTest, WhoReadsAMessageGoesOnWhereTheyWere) {
    SeeAReward();
    Scene::Find("NewGetRewardDlg")->Destroy();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, Clock::Now() + Clock::kDay);
    for (int64_t seconds : {25, 240, -86400}) {
        const double played = PlayedFor();
        Leave(seconds);
        Play(9);
        EXPECT_EQ(came.size(), 0u) << "the pause after another screen isn't over: " << seconds;
        EXPECT_GT(PlayedFor(), played + 8);
    }
    // Ten minutes make it a new visit. The time played begins at 0, and the entry comes without
    // the rest of the old pause.
    Leave(600);
    EXPECT_EQ(PlayedFor(), 0) << "they have come anew";
    Play(5);
    EXPECT_EQ(came.size(), 1u);
}

// The queue that is asked at the end is the zoo's, as it is looked up after the other scene has
// been loaded. Even after ten minutes away and a touch on the map, it must not hold what was
// promised on the main map.
TEST_F(PeaceTest, WhatTheMainMapHasPromisedWaitsForItWhileSomebodyComesBackToTheZoo) {
    Quiet();
    Tap(View::ShownNow().Centre());
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 7}, PopupQueue::kStays);
    Scene::Load("ZoomScene");
    Play(2);
    for (Object* part : std::vector(Scene::Find("Canvas")->Children()))
        if (PopupQueue::Covers(part))
            part->Destroy();
    Leave(600);
    const Vec3 map = View::ShownNow().Centre();
    Drag(map, map);
    EXPECT_FALSE(Scene::Find<PopupQueue>()->IsInDlg(kScreen, 7));
}

// What stays counts as gone a week after it was asked for. On the first day the pack has 7 days
// left and the news has 3, so the news goes first. Five days later it is 2 against 3, and the pack
// goes first.
TEST_F(PeaceTest, WhatHasStayedForDaysGoesBeforeNews) {
    enum { Pack, Begun };
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::AskFor({kScreen, Pack}, PopupQueue::kStays);
    for (int day : {1, 6}) {
        // The factor is 0 in the first round and 1 in the second, so only the second one moves the
        // clock.
        Clock::Shift(5 * Clock::kDay * (day > 1));
        Enter();
        Quiet();
        Tap(View::ShownNow().Centre());
        PopupQueue::GreetAgain();
        PopupQueue::AskFor({kScreen, Begun}, Clock::Now() + 3 * Clock::kDay);
        EXPECT_EQ(PlayOn(20), std::vector<int>{day == 1 ? Begun : Pack});
    }
}

// Neither story may open within 20 seconds of its event, and each must be open after 32.
TEST_F(PeaceTest, WhoComesWithALevelKnocksWhenThePlayerHasPlayedOn) {
    constexpr int kPostcard = 2310, kFirstPet = 120200;
    // Taken out of the stories that were told, so that it is still to come.
    std::erase(player().storyList, kFirstPet);
    Quiet();
    Tap(View::ShownNow().Centre());
    for (int story : {kPostcard, kFirstPet}) {
        EventManager::dispatchEvent(EventType::PLAYSTORY, story);
        Play(20);
        EXPECT_FALSE(Scene::Find("StroyDialogNew")) << story;
        Play(12);
        EXPECT_TRUE(Scene::Find("StroyDialogNew")) << story;
        Quiet();
    }
}

// The postcard is due after the first start. Once the story from the zoo has been told, the next
// start no longer has it.
TEST_F(PeaceTest, WhoHasFoundTheZooNeedsNoInvitation) {
    constexpr int kPostcard = 2310, kInTheZoo = 2320;
    Stories::Await(kPostcard);
    Enter();
    EXPECT_TRUE(Holds(Stories::Due(), kPostcard));
    player().storyList.push_back(kInTheZoo);
    // Saved before Enter, so that the new start finds the story among those told.
    GameData::Instance().playInfo.Save();
    Enter();
    EXPECT_FALSE(Holds(Stories::Due(), kPostcard));
}

// Four entries open four different dialogs, and a fifth is added while they play. Two come before
// the first tap and three after it, so 2 + 1 + 1 + 1 shows that none was lost.
TEST_F(PeaceTest, WhatIsTooMuchComesWhileTheyPlay) {
    // Static, because the opener below uses it without a capture and stays registered after the
    // test has ended.
    static constexpr const char* kNames[] = {"BalloonHelpDlg", "SettingDlg", "PreviewDlg", "HelpDlg"};
    auto queue = Scene::Find<PopupQueue>();
    auto shown = [&](int seconds) {
        std::vector<std::string> names;
        for (; seconds > 0; --seconds) {
            Play(1);
            for (const char* name : kNames)
                if (auto dialog = Scene::Find(name)) {
                    names.push_back(name);
                    dialog->Destroy();
                }
        }
        return names.size();
    };
    static const bool s_opener = PopupQueue::AddOpener(-77, [](const DlgInfo& info) { return DialogManager::Open(kNames[info.data]); });
    ASSERT_TRUE(s_opener);
    // What the start itself has brought of these is closed first and not counted.
    shown(5);
    queue->Welcome();
    for (int i = 0; i < 4; ++i)
        queue->AddDlgToList({-77, i});
    EXPECT_EQ(shown(15), 2u);
    Tap(View::ShownNow().Centre());
    EXPECT_EQ(shown(10), 0u) << "they have just begun to play";
    queue->AddDlgToList({-77, 1});
    EXPECT_EQ(shown(2), 1u) << "an answer to what they do now";
    // 32 seconds hold one pause of half a minute, and so exactly one screen.
    EXPECT_EQ(shown(32), 1u);
    EXPECT_EQ(shown(32), 1u) << "one after the other, and none is lost";
}

// Clicks through the open story until its dialog is gone and the Ref turns false. It does nothing
// when no story is open, so a test that needs one has to check for it first.
static void ReadStory() {
    for (Ref<StoryDialogNew> story = Scene::Find<StoryDialogNew>(); story;) {
        story->OnClickStep();
        Frames(60);
    }
}

TEST_F(PeaceTest, ManyTasksThatAreDoneAtOnceCanAllBeSeen) {
    auto dialog = DialogManager::Open<TaskCompleteDlg>("TaskCompDlg", "");
    dialog->UpdateDlg({2010, 2020, 2030, 2050, 2060, 2070, 2080, 2090});
    Play(1);
    TakePicture("tasks");
    for (const Object* icon : dialog->Owner().Find("view/icons")->Children())
        for (float side : {-0.5f, 0.5f})
            EXPECT_TRUE(View::ShownNow().Holds(icon->ToWorld({side * icon->Size().x, 0}).XY()));
}

// Two tasks share one screen, and a single click settles both, even though a listener throws on
// the way: the pay, the removal, the stories and the tasks that come next. The story from
// yesterday has to wait behind all this.
TEST_F(PeaceTest, TasksThatAreDoneAtOnceShareAScreenAndBringTheNextOnesAtOnce) {
    RecordProperty("throws", "meant");
    Quiet();
    Tap(View::ShownNow().Centre());
    Play(25);
    auto& tasks = TaskModel::Instance();
    const int gold = player().gold;
    constexpr int kAliceChats = 20;
    Stories::Await(kAliceChats);  // since yesterday
    PopupQueue::AskFor({MainUI::kStory, kAliceChats}, PopupQueue::kStays);
    // Both tasks exist before the first is finished, so that they are done together.
    for (int task : {2050, 2100})
        tasks.CreateTaskInfo(task);
    for (int task : {2050, 2100})
        tasks.Finish(task);
    Play(3);
    ASSERT_TRUE(Scene::Find<TaskCompleteDlg>());
    struct Clumsy : Living {
        void Hear(const EventData&) { throw std::runtime_error("a listener stumbles"); }
    };
    auto clumsy = std::make_unique<Clumsy>();
    EventManager::addEventListener(EventType::RECIVETASKCOMPLETE, {clumsy.get(), &Clumsy::Hear});
    Scene::Find<TaskCompleteDlg>()->ClickBtnEvent();
    // Gone before the stories go on, so that it can't throw again when a later task is done.
    clumsy.reset();
    // 80 and 150 gold, each paid once.
    EXPECT_EQ(player().gold, gold + 80 + 150);
    EXPECT_FALSE(tasks.taskStateDic.Has(2050) || tasks.taskStateDic.Has(2100));
    for (int story = 0; story < 2; ++story) {
        Play(5);
        ASSERT_TRUE(Scene::Find<StoryDialogNew>());
        ReadStory();
    }
    EXPECT_TRUE(tasks.taskStateDic.Has(2070) && tasks.taskStateDic.Has(2110));
    // These 25 seconds and the 10 below pass the half minute after the last story.
    Play(25);
    EXPECT_TRUE(Holds(Stories::Due(), kAliceChats)) << "they play on first";
    Play(10);
    ReadStory();
    EXPECT_TRUE(Holds(player().storyList, kAliceChats));
}

// With a roleLevel of 2 the friend whom the story asks for is awake already. So the task to wake
// her isn't created, but its 5 gems are paid, and the answering story is due at once and leads on
// to the next task.
TEST_F(PeaceTest, NobodyIsAskedToWakeWhoIsAwake) {
    constexpr int kAsksForAlice = 12130, kAliceAnswers = 12140, kWakeAlice = 2140, kNext = 2150;
    Quiet();
    Tap(View::ShownNow().Centre());
    player().roleLevel = 2;
    const int gems = player().zuanShi;
    PopupQueue::AskFor({MainUI::kStory, kAsksForAlice});
    Play(2);
    ReadStory();
    EXPECT_FALSE(TaskModel::Instance().taskStateDic.Has(kWakeAlice));
    EXPECT_EQ(player().zuanShi, gems + 5) << "what it pays all the same";
    EXPECT_TRUE(Holds(player().storyList, kAsksForAlice));
    EXPECT_TRUE(Holds(Stories::Due(), kAliceAnswers)) << "also for who closes the game now";
    Play(5);
    ReadStory();
    EXPECT_TRUE(TaskModel::Instance().taskStateDic.Has(kNext));
}

TEST_F(PeaceTest, AFriendIsIntroducedOnWakingEvenIfNobodyHasAskedYet) {
    constexpr int kPack = 36, kWakeFourth = 4160;
    Quiet();
    Tap(View::ShownNow().Centre());
    for (const auto& [number, whom] : {std::pair(3, "30"), {4, "40"}}) {
        player().roleLevel = number;
        EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, ItemRows::GetItemInfoById(whom));
        Play(3);
        ASSERT_TRUE(Scene::Find<OpenRoleDialog>()) << whom;
        TakePicture("friend" + std::string(whom));
        // The click that closes an introduction also queues this friend's pack. The second pack
        // takes the place of the first, so of 30 and 40 only 40 still waits at the end.
        Scene::Find<OpenRoleDialog>()->ClickBtnEvent();
        Play(1);
    }
    EXPECT_FALSE(Scene::Find<PopupQueue>()->IsInDlg(kPack, 30)) << "one friend's pack waits at a time";
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(kPack, 40));
    // roleLevel is 4 by now, so this task is done as soon as it is looked at. That has to bring
    // the screen for tasks and not a second introduction.
    TaskModel::Instance().CreateTaskInfo(kWakeFourth);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    Play(40);
    EXPECT_FALSE(Scene::Find<OpenRoleDialog>()) << "they are old friends by now";
    EXPECT_TRUE(Scene::Find<TaskCompleteDlg>());
}

// A panel is open on some item when an event brings a new thing. If the player sees the place,
// camera and panel stay as they are. If they look 12 units away, the panel closes and the camera
// moves. Either way the thing ends up in view with an arrow on it.
TEST_F(PeaceTest, WhatAnEventBringsLeavesTheHandAloneThatIsAtWork) {
    auto& board = *ItemCreateManager::Instance();
    auto& camera = *Scene::Find<GameCameraCtl>();
    const Vec3 here = Grid::Centre({0, 0}), away = here + Vec3(12, 0);
    // Gives a function that creates the thing later. The pointer to its name is copied, because
    // that function runs after `made` has returned.
    auto made = [&](const char* thing) { return [&board, here, thing] { board.CreateItemByPosition(thing, here); }; };
    // The mill isn't created here. With a kuangNum of 1 the event brings it by itself.
    auto mill = [] { CandySprintEvent::Instance().run->kuangNum = 1; };
    MissionEvent& fire = MissionEvent::Of(MissionEvent::kFire);
    FishEvent& lake = FishEvent::Instance();
    struct Case { TimedEvent& event; SaveSlot& run; std::string thing; std::function<void()> comes; Vec3 eyes; };
    const Case cases[]{{fire, fire.run, fire.GetKind().tool, made(fire.GetKind().tool), here},
                       {lake, lake.run, FishEvent::kRod, made(FishEvent::kRod), here},
                       {lake, lake.run, FishEvent::kRod, made(FishEvent::kRod), away},
                       {IsolaActEvent::Instance(), IsolaActEvent::Instance().run, IsolaActEvent::kTicket, made(IsolaActEvent::kTicket), here},
                       {BeastPrinceEvent::Instance(), BeastPrinceEvent::Instance().run, BeastPrinceEvent::kLamp, made(BeastPrinceEvent::kLamp), here},
                       {CandySprintEvent::Instance(), CandySprintEvent::Instance().run, CandySprintEvent::kMill, mill, here}};
    for (const Case& it : cases) {
        const bool isSeen = it.eyes == here;
        SCOPED_TRACE(it.thing + (isSeen ? "" : ", out of sight"));
        Announce(it.event.GetPlan().ids.front());
        Quiet();
        ASSERT_TRUE(it.event.IsOpen());
        Object* work = board.CreateItemByPosition("2110", here);
        camera.ShowPlace(here);
        Play(1);
        ItemPanel::Toggle("CollectUI", work);
        Play(1);
        if (!isSeen)
            camera.ShowPlace(it.eyes);
        // Read after the view was moved away, so that only a move caused by the new thing counts.
        const Vec3 before = camera.Owner().Position();
        it.comes();
        Play(1.6f);
        Object* thing = board.GetItemByItemId(it.thing);
        ASSERT_TRUE(thing);
        EXPECT_EQ(camera.Owner().Position() == before, isSeen);
        EXPECT_EQ(ItemPanel::IsOpen(work), isSeen);
        EXPECT_TRUE(View::ShownNow().Holds(thing->Position().XY()));
        EXPECT_TRUE(thing->Find("jianTou"));
        EXPECT_TRUE(LooksOn()) << "nothing else comes as long as one sees the arrow";
        for (Object* item : {thing, work})
            item->Send("DestroyItem");
        CommondInfo::activityDic.Clear();
        // Puts the run back, because the lake comes twice in the list and has to begin afresh.
        it.run.OnNeverMet();
    }
}

// The camera stays on the cell while the item in use lies 0, 0.6 or 1.2 below it, so the mill has
// to find room beside the panel in three cases. Its point 0.25 above its position must lie outside
// the covered area, even when that is grown by 0.29.
TEST_F(PeaceTest, WhoComesOutOfAnEventStandsBesideThePanelThatIsInUse) {
    auto& board = *ItemCreateManager::Instance();
    Announce(CandySprintEvent::kId);
    Quiet();
    for (float below : {0.f, 0.6f, 1.2f}) {
        SCOPED_TRACE(below);
        Object* work = board.CreateItemByPosition("2110", Grid::Centre({0, 0}) - Vec3(0, below));
        Scene::Find<GameCameraCtl>()->ShowPlace(Grid::Centre({0, 0}));
        Play(1);
        ItemPanel::Toggle("CollectUI", work);
        Play(1);
        CandySprintEvent::Instance().run->kuangNum = 1;
        Play(1.6f);
        Object* mill = board.GetItemByItemId(CandySprintEvent::kMill);
        ASSERT_TRUE(mill && ItemPanel::IsOpen(work));
        EXPECT_FALSE(ItemPanel::Covered().Grown(0.29f, 0.29f).Holds((mill->Position() + Vec3(0, 0.25f)).XY()));
        mill->Send("DestroyItem");
        Play(3);  // until one has seen it
    }
}

// The mill has to arrive all the same. Only the camera's move is left out, which the position
// before and after shows.
TEST_F(PeaceTest, TheMapStaysWhereItIsWhileTheMagnetIsInHand) {
    Announce(CandySprintEvent::kId);
    Quiet();
    const auto& camera = *Scene::Find<GameCameraCtl>();
    DialogManager::Open("MagentPanel");
    Play(1);
    const Vec3 before = camera.Owner().Position();
    CandySprintEvent::Instance().run->kuangNum = 1;
    Play(1.6f);
    EXPECT_TRUE(ItemCreateManager::Instance()->GetItemByItemId(CandySprintEvent::kMill));
    EXPECT_EQ(camera.Owner().Position(), before);
}
