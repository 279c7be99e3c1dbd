// Who comes once a day wants to play, whatever has begun meanwhile.
#include "EventTest.h"
#include "PlannedCalendar.h"
#include "engine/core/Lists.h"
#include "engine/draw/Drawing.h"
#include "game/board/ItemPanel.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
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
class PeaceTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        came.clear();
    }
    static void Leave(int64_t seconds) {
        App::paused();
        Clock::Shift(seconds);
        App::resumed();
    }
    // Somebody who plays has just been given something, and its screen is still open.
    static void SeeAReward() {
        Quiet();
        Tap(View::ShownNow().Centre());
        Play(25);
        PopupQueue::GreetAgain();
        PopupQueue::AskFor({MainUI::kRewards});
        Play(2);
        ASSERT_TRUE(Scene::Find("NewGetRewardDlg"));
    }
    // A screen of the queue, and what each that came was about
    static constexpr int kScreen = -78;
    static inline std::vector<int> came;
    static inline const bool s_opener = PopupQueue::AddOpener(kScreen, [](const DlgInfo& info) {
        came.push_back(info.data);
        return DialogManager::Open("SettingDlg");
    });
    // Closes each at once, and tells which they were.
    static std::vector<int> PlayOn(int seconds) {
        for (; seconds > 0; --seconds) {
            Play(1);
            if (auto dialog = Scene::Find("SettingDlg"))
                dialog->Destroy();
        }
        return std::exchange(came, {});
    }
};
}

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
                part->Destroy();
            }
        }
        EXPECT_LE(shown.size(), 2u) << "day " << day << ": " << Join(shown, " ");
        greeted += !shown.empty();
    }
    EXPECT_GT(greeted, 40);
}

TEST_F(PeaceTest, WhoComesToAMapSeesItBeforeAnythingCoversIt) {
    App::SetBlind(false);
    Drawing::patience = Drawing::usualPatience;
    Scene::Load("MainScene");
    App::Frame(0);
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 1});
    for (int frames = 0; frames < 600 && came.empty(); ++frames)
        App::Frame(1 / 60.f);
    const double seen = Drawing::SceneSeenFor();
    Drawing::patience = 0;
    EXPECT_EQ(came.size(), 1u);
    EXPECT_GE(seen, 0.6);
    EXPECT_LT(seen, 2);
}

TEST_F(PeaceTest, WhatHadTimeComesAtTheNextStartAndOnce) {
    Quiet();
    Tap(View::ShownNow().Centre());
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 7}, PopupQueue::Last);
    Play(12);
    EXPECT_EQ(came.size(), 0u);
    for (int start : {2, 3}) {
        const auto before = came;
        Enter();
        Quiet();
        EXPECT_EQ(came, before) << "before the player plays";
        Tap(View::ShownNow().Centre());
        Play(30);
        EXPECT_EQ(came, std::vector{7}) << start;
    }
}

// A deed brings what belongs to it. The rest follows one by one, also for who leaves in between.
TEST_F(PeaceTest, WhatTheNextTapDoesntNeedComesAfterHalfAMinuteOfPlay) {
    enum { Level, Recipe, Talk };
    Quiet();
    Tap(View::ShownNow().Centre());
    PlayOn(25);
    auto queue = Scene::Find<PopupQueue>();
    for (int later : {Recipe, Talk})
        queue->AddDlgToList({kScreen, later}, PopupQueue::Later);
    queue->AddDlgToList({kScreen, Level});
    EXPECT_EQ(PlayOn(28), std::vector<int>{Level});
    EXPECT_EQ(PlayOn(6), std::vector<int>{Recipe});
    Enter();
    EXPECT_EQ(PlayOn(40), std::vector<int>()) << "nobody plays yet";
    Tap(View::ShownNow().Centre());
    DialogManager::Open("PreviewDlg");
    EXPECT_EQ(PlayOn(40), std::vector<int>()) << "nor while they look at something else";
    Close("PreviewDlg");
    EXPECT_EQ(PlayOn(28), std::vector<int>());
    EXPECT_EQ(PlayOn(6), std::vector<int>{Talk});
    Enter();
    Tap(View::ShownNow().Centre());
    EXPECT_EQ(PlayOn(70), std::vector<int>()) << "once";
}

TEST_F(PeaceTest, WhatNobodyAskedForWaitsUntilAllIsQuiet) {
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::Offer);
    for (int taps = 0; taps < 6; ++taps)
        Tap(View::ShownNow().Centre());
    EXPECT_EQ(came.size(), 0u) << "the finger never rests";
    for (int coins = 0; coins < 3; ++coins) {
        FlyingReward::FlySceneGoldItem("2015", View::ShownNow().Centre(), 5);
        Play(0.7f);
    }
    EXPECT_EQ(came.size(), 0u) << "something flies all the while";
    Object* tapped = ItemCreateManager::Instance()->GetItemByKindType(ItemInfo::Felling);
    tapped->Send("ClickPrefaItem");
    Play(3);
    EXPECT_EQ(came.size(), 0u) << "the finger is on its way to a button of the panel";
    ItemPanel::CloseAny();
    Play(3);
    EXPECT_EQ(came.size(), 1u);
    Close("SettingDlg");
    Play(1);
    tapped->Send("ClickPrefaItem");
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::Ended);
    Play(25);
    EXPECT_EQ(came.size(), 1u) << "nor does a letter lie down on it";
    ItemPanel::CloseAny();
    Play(3);
    EXPECT_EQ(came.size(), 2u);
}

TEST_F(PeaceTest, GiftsThatWaitComeBeforeWhatHasTime) {
    Quiet();
    PopupQueue::GreetAgain();
    auto queue = Scene::Find<PopupQueue>();
    queue->Welcome();
    auto play = [](int seconds) {
        for (; seconds > 0; --seconds) {
            Play(1);
            if (auto dialog = Scene::Find("SettingDlg"))
                dialog->Destroy();
        }
    };
    enum { Story, Gift, Invitation };
    queue->AddDlgToList({kScreen, Story});
    queue->AddDlgToList({kScreen, Invitation}, PopupQueue::Last);
    queue->AddDlgToList({kScreen, Gift}, PopupQueue::Ended);
    play(10);
    EXPECT_EQ(came, (std::vector<int>{Story}));
    Tap(View::ShownNow().Centre());
    play(75);
    EXPECT_EQ(came, (std::vector<int>{Story, Gift})) << "an invitation doesn't follow a gift";
    play(15);
    EXPECT_EQ(came, (std::vector<int>{Story, Gift, Invitation}));
}

TEST_F(PeaceTest, WhatIsGoneFirstIsToldFirst) {
    enum { Farewell, Weeks, Gift, Today, Tonight, Mine };
    constexpr int kHour = 3600;
    Quiet();
    Tap(View::ShownNow().Centre());
    PlayOn(25);
    PopupQueue::GreetAgain();
    PopupQueue::AskFor({kScreen, Gift}, PopupQueue::Ended);
    PopupQueue::AskFor({kScreen, Farewell}, PopupQueue::News);
    const int64_t now = Clock::Now();
    for (auto [news, hours] : {std::pair(Weeks, 200), {Tonight, 5}, {Today, 20}})
        PopupQueue::AskFor({kScreen, news}, PopupQueue::News, now + hours * kHour);
    PopupQueue::AskFor({kScreen, Mine}, PopupQueue::News, now + kHour / 2);
    EXPECT_EQ(PlayOn(15), (std::vector<int>{Mine, Tonight, Today})) << "a mine takes nobody's place";
    Clock::Shift(kHour + 1);
    EXPECT_EQ(PlayOn(60), std::vector<int>{Gift}) << "one at a time";
    Clock::Shift(200);
    EXPECT_EQ(PlayOn(30), std::vector<int>{Weeks});
    Clock::Shift(kHour + 1);
    EXPECT_EQ(PlayOn(30), std::vector<int>{Farewell}) << "it waits for everybody";
}

TEST_F(PeaceTest, OnlyAnAnswerComesUnderATappingFinger) {
    enum { Gift, Waited, Answer };
    auto tap = [](int seconds) {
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
    queue->AddDlgToList({kScreen, Gift}, PopupQueue::Ended);
    tap(30);
    EXPECT_EQ(came, std::vector<int>());
    queue->AddDlgToList({kScreen, Answer});
    tap(1);
    EXPECT_EQ(came, std::vector<int>{Answer});
    Close("SettingDlg");
    Play(25);
    EXPECT_EQ(came, (std::vector<int>{Answer, Gift})) << "the finger rests";
}

TEST_F(PeaceTest, NobodyIsOfferedAnythingRightAfterALevel) {
    SeeAReward();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::Offer);
    Scene::Find("NewGetRewardDlg")->Destroy();
    Play(50);
    EXPECT_EQ(came.size(), 0u) << "they play on first";
    Play(15);
    EXPECT_EQ(came.size(), 1u);
}

TEST_F(PeaceTest, WhoReadsAMessageGoesOnWhereTheyWere) {
    SeeAReward();
    Scene::Find("NewGetRewardDlg")->Destroy();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::Offer);
    for (int64_t seconds : {25, 240, -86400}) {
        const double played = PlayedFor();
        Leave(seconds);
        Play(15);
        EXPECT_EQ(came.size(), 0u) << "the pause after another screen isn't over: " << seconds;
        EXPECT_GT(PlayedFor(), played + 14);
    }
    Leave(600);
    EXPECT_EQ(PlayedFor(), 0) << "they have come anew";
    Play(5);
    EXPECT_EQ(came.size(), 1u);
}

TEST_F(PeaceTest, WhatTheMainMapHasPromisedWaitsForItWhileSomebodyComesBackToTheZoo) {
    Quiet();
    Tap(View::ShownNow().Centre());
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, 7}, PopupQueue::Last);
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

// It has no button: whoever closes the game before it came would never see it.
TEST_F(PeaceTest, ABundleComesLikeAnOfferAndAlsoAfterTheNextStart) {
    Quiet();
    Tap(View::ShownNow().Centre());
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen}, PopupQueue::Bundle);
    Enter();
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    PopupQueue::AskFor({MainUI::kRewards});
    Play(2);
    ASSERT_TRUE(Scene::Find("NewGetRewardDlg"));
    Scene::Find("NewGetRewardDlg")->Destroy();
    Play(50);
    EXPECT_EQ(came.size(), 0u) << "right after another screen";
    Play(15);
    EXPECT_EQ(came.size(), 1u);
    Enter();
    Quiet();
    Tap(View::ShownNow().Centre());
    Play(90);
    EXPECT_EQ(came.size(), 1u) << "once";
}

TEST_F(PeaceTest, ABundleThatHasWaitedForLongGoesBeforeNews) {
    enum { Pack, Begun };
    constexpr int kYear = 365 * 86400;
    auto play = [](int minutes) {
        Clock::Shift(60 * minutes);
        for (int seconds = 0; seconds < 65; ++seconds) {
            Play(1);
            if (auto dialog = Scene::Find("SettingDlg"))
                dialog->Destroy();
        }
        return std::exchange(came, {});
    };
    auto begin = [] {
        Quiet();
        Tap(View::ShownNow().Centre());
        PopupQueue::GreetAgain();
        for (int event = 0; event < 3; ++event)
            Scene::Find<PopupQueue>()->AddDlgToList({kScreen, Begun}, PopupQueue::News);
    };
    begin();
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, Pack}, PopupQueue::Bundle);
    EXPECT_EQ(play(1), std::vector<int>{Begun});
    EXPECT_EQ(play(4), std::vector<int>{Begun});
    EXPECT_EQ(play(25), std::vector<int>()) << "two in an hour";
    Enter();
    begin();
    EXPECT_EQ(play(1), std::vector<int>{Pack});
    EXPECT_EQ(play(4), std::vector<int>{Begun});
    Clock::Shift(kYear);
    Scene::Find<PopupQueue>()->AddDlgToList({kScreen, Pack}, PopupQueue::Bundle);
    Clock::Shift(-kYear);
    Enter();
    begin();
    EXPECT_EQ(play(31), std::vector<int>{Pack}) << "the clock was ahead";
}

TEST_F(PeaceTest, WhoComesWithALevelKnocksWhenThePlayerHasPlayedOn) {
    constexpr int kPostcard = 2310, kFirstPet = 120200;
    std::erase(player().storyList, kFirstPet);
    Quiet();
    Tap(View::ShownNow().Centre());
    for (int story : {kPostcard, kFirstPet}) {
        EventManager::dispatchEvent(EventType::PLAYSTORY, story);
        Play(28);
        EXPECT_FALSE(Scene::Find("StroyDialogNew")) << story;
        Play(5);
        EXPECT_TRUE(Scene::Find("StroyDialogNew")) << story;
        Quiet();
    }
}

TEST_F(PeaceTest, WhoHasFoundTheZooNeedsNoInvitation) {
    constexpr int kPostcard = 2310, kInTheZoo = 2320;
    Stories::Await(kPostcard);
    Enter();
    EXPECT_TRUE(Holds(Stories::Due(), kPostcard));
    player().storyList.push_back(kInTheZoo);
    GameData::Instance().playInfo.Save();
    Enter();
    EXPECT_FALSE(Holds(Stories::Due(), kPostcard));
}

TEST_F(PeaceTest, WhatIsTooMuchComesWhileTheyPlay) {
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
    shown(5);
    queue->Welcome();
    for (int i = 0; i < 4; ++i)
        queue->AddDlgToList({-77, i});
    EXPECT_EQ(shown(60), 2u);
    Tap(View::ShownNow().Centre());
    EXPECT_EQ(shown(15), 0u) << "they have just begun to play";
    queue->AddDlgToList({-77, 1});
    EXPECT_EQ(shown(2), 1u) << "an answer to what they do now";
    EXPECT_EQ(shown(25), 1u);
    EXPECT_EQ(shown(25), 1u) << "one after the other, and none is lost";
    queue->AddDlgToList({-77, 2});
    queue->AddDlgToList({-77, 3}, PopupQueue::Last);
    EXPECT_EQ(shown(55), 1u) << "what has time doesn't follow on the heels of something else";
    EXPECT_EQ(shown(10), 1u);
}

TEST_F(PeaceTest, TheGiftsOfAThirdEventWaitForMinutesAndNotForAnHour) {
    Quiet();
    Tap(View::ShownNow().Centre());
    PopupQueue::GreetAgain();
    for (int event : {1, 2, 3})
        Scene::Find<PopupQueue>()->AddDlgToList({kScreen, event}, PopupQueue::Ended);
    for (int seconds = 0; seconds < 240; ++seconds) {
        Play(1);
        if (auto dialog = Scene::Find("SettingDlg"))
            dialog->Destroy();
        EXPECT_LE(came.size(), seconds < 120 ? 2u : 3u);
    }
    EXPECT_EQ(came.size(), 3u);
}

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

TEST_F(PeaceTest, TasksThatAreDoneAtOnceShareAScreenAndBringTheNextOnesAtOnce) {
    RecordProperty("throws", "meant");
    Quiet();
    Tap(View::ShownNow().Centre());
    Play(25);
    auto& tasks = TaskModel::Instance();
    const int gold = player().gold;
    constexpr int kAliceChats = 20;
    EventManager::dispatchEvent(EventType::PLAYSTORY, int{kAliceChats});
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
    clumsy.reset();
    EXPECT_EQ(player().gold, gold + 80 + 150);
    EXPECT_FALSE(tasks.taskStateDic.Has(2050) || tasks.taskStateDic.Has(2100));
    for (int story = 0; story < 2; ++story) {
        Play(5);
        ASSERT_TRUE(Scene::Find<StoryDialogNew>());
        ReadStory();
    }
    EXPECT_TRUE(tasks.taskStateDic.Has(2070) && tasks.taskStateDic.Has(2110));
    Play(25);
    EXPECT_TRUE(Holds(Stories::Due(), kAliceChats)) << "they play on first";
    Play(10);
    ReadStory();
    EXPECT_TRUE(Holds(player().storyList, kAliceChats));
}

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
        Scene::Find<OpenRoleDialog>()->ClickBtnEvent();
        Play(1);
    }
    EXPECT_FALSE(Scene::Find<PopupQueue>()->IsInDlg(kPack, 30)) << "one friend's pack waits at a time";
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(kPack, 40));
    TaskModel::Instance().CreateTaskInfo(kWakeFourth);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    Play(25);
    EXPECT_FALSE(Scene::Find<OpenRoleDialog>()) << "they are old friends by now";
    EXPECT_TRUE(Scene::Find<TaskCompleteDlg>());
}
