/*
 * Follows the sign-in gifts from the story that unlocks them to the costume at the end, first
 * through Claim and the clock, then through taps in the dialog. The fixture starts a minute before
 * midnight, so a small shift of the clock is enough to reach the next day. Begin has to run before
 * a gift can be claimed, as it adds the story and lets the event notice it. The run belongs to a
 * shared event and is cleared before and after each test.
 */
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/events/signin/SignInEvent.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"

namespace {

class SignInTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        event.run.Clear();
        player().playerLevel = 2;
        Clock::Shift(CommonUtils::GetDayFreshLeft() - 60);  // 23:59
    }
    void TearDown() override {
        event.run.Clear();
        MapTest::TearDown();
    }
    void Begin() {
        player().storyList.push_back(190);
        GameData::Instance().playInfo.Save();
        TimedEvent::EachSecond();
    }
    // The dialog as a player finds it who has taken so many, the last one yesterday
    Object* OpenAfter(int taken) {
        // Writes the count directly instead of claiming day by day. The last claim is set a full
        // day back so that today's gift is waiting, and 0 stands for no claim yet.
        event.run->getRewardTimes = taken;
        event.run->lastGetTime = taken ? Clock::Now() - Clock::kDay : 0;
        event.Open();
        Frames(2);
        return Scene::Find("Canvas/SignInDlg").Get();
    }
    static Object* Button() { return Scene::Find("PrefabmainPanel/activitynode/signInBtn").Get(); }

    SignInEvent& event = SignInEvent::Instance();
};

}

TEST_F(SignInTest, ADamagedCountLocksNoGift) {
    Begin();
    Store::SetText("signindata", R"({"openTime":)" + ToText(Clock::Now()) + R"(,"getRewardTimes":-1})");
    event.run.Read();
    EXPECT_TRUE(event.Claim(0));
}

TEST_F(SignInTest, ComesAfterItsStoryAndCountsFromThatMidnight) {
    TimedEvent::EachSecond();
    EXPECT_FALSE(event.IsOpen());
    Begin();
    // 60 seconds are left of the first day and nine whole days follow, which makes ten days from
    // the midnight before.
    EXPECT_EQ(event.LeftTime(), 9 * Clock::kDay + 60);
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(50, 50));
    ASSERT_NE(Button(), nullptr);
    EXPECT_TRUE(Button()->Find("redPoint")->Active());
    Clock::Shift(9 * Clock::kDay + 60);
    TimedEvent::EachSecond();
    Frames(2);
    EXPECT_EQ(Button(), nullptr);
    EXPECT_FALSE(event.Claim(0)) << "what nobody took is gone";
    TimedEvent::EachSecond();
    EXPECT_FALSE(event.IsOpen()) << "it comes once";
}

TEST_F(SignInTest, GivesOneRewardADayInTheirOrderAndThenTheCostume) {
    player().tiLi = 1000;  // so much that none comes back by itself
    Begin();
    Ledger before = Owned();
    EXPECT_FALSE(event.Claim(1));
    ASSERT_TRUE(event.Claim(0));
    EXPECT_FALSE(event.Claim(0));
    EXPECT_FALSE(event.Claim(1)) << "tomorrow";
    Clock::Shift(3 * Clock::kDay);  // days without a claim cost none of the gifts
    for (int day = 1; day < SignInEvent::kDays; ++day) {
        EXPECT_TRUE(event.WaitsToday());
        Enter();  // nothing is lost or doubled by a kill
        ASSERT_TRUE(event.Claim(day)) << day;
        EXPECT_FALSE(event.WaitsToday());
        // No time passes after the last gift, so that the event seen closed below was closed by
        // that claim and not by its time running out.
        Clock::Shift(day == SignInEvent::kLast ? 0 : Clock::kDay);
    }
    Ledger after = Owned();
    EXPECT_EQ(after["1730"] - before["1730"], 1);
    EXPECT_EQ(after["2140"] - before["2140"], 1);
    EXPECT_EQ(after["2075"] - before["2075"], 100);
    EXPECT_EQ(after["2078"] - before["2078"], 330);
    EXPECT_TRUE(player().HasDressId(1500));
    EXPECT_FALSE(event.IsOpen());
    TimedEvent::EachSecond();
    Frames(2);
    EXPECT_EQ(Button(), nullptr);
}

TEST_F(SignInTest, ItsEndIsToldOnceNotAtEachStart) {
    struct Listener : Living {
        // The same news type can carry other values; 0 is the one counted as an end.
        void Hears(const EventData& news) { ends += news.data.To<int>() == 0; }
        int ends = 0;
    } listener;
    EventManager::addEventListener(EventType::CLOSEACTIVITYIDEVET, {&listener, &Listener::Hears});
    Begin();
    Clock::Shift(10 * Clock::kDay);
    // Ten days are more than the nine and a minute that were left, so the run is over at both
    // starts and only the first may tell it.
    for (int start = 0; start < 2; ++start) {
        Enter();
        Hooks::playerChanged();
        TimedEvent::EachSecond();
    }
    EXPECT_EQ(listener.ends, 1);
}

TEST_F(SignInTest, TheFirstTouchOnAnOpenDrawerTakesItsGift) {
    player().tiLi = 1000;
    Begin();
    for (int day = 0; day < SignInEvent::kDays; ++day) {
        SCOPED_TRACE(day);
        Object* dialog = OpenAfter(day);
        ASSERT_NE(dialog, nullptr);
        EXPECT_TRUE(dialog->Find("view/content")->ChildAt(day)->Find("open")->Active());
        TakePicture("day" + std::to_string(day + 1));
        Tap(dialog->Find("view/today/cell")->Position());
        EXPECT_EQ(event.run->getRewardTimes, day + 1);
        EXPECT_FALSE(dialog->Find("view/today")->Active());
        EXPECT_TRUE(dialog->Find("view/content")->ChildAt(day)->Find("closed/cell/check")->Shown());
        Frames(120);  // it goes by itself
        EXPECT_EQ(Scene::Find("Canvas/SignInDlg"), nullptr);
    }
    EXPECT_NE(Scene::Find("Canvas/GetHeadPanel"), nullptr) << "with the costume comes its portrait";
}

TEST_F(SignInTest, TheCostumeIsShownHoweverTheDialogIsLeft) {
    Begin();
    Object* dialog = OpenAfter(SignInEvent::kLast);
    Tap(dialog->Find("view/today/cell")->Position());
    // Closes right after the gift is taken, without the wait that lets the dialog go by itself in
    // the test above. The portrait must come either way.
    Tap(dialog->Find("view/close")->Position());
    Frames(30);
    EXPECT_NE(Scene::Find("Canvas/GetHeadPanel"), nullptr);
}

TEST_F(SignInTest, WhoHasTodaysGiftSeesWhenThereIsAnotherAndGetsItAtMidnight) {
    Begin();
    ASSERT_TRUE(event.Claim(0));
    event.Open();
    Frames(2);
    auto dialog = Scene::Find("Canvas/SignInDlg");
    EXPECT_TRUE(dialog->Find("view/next")->Active());
    EXPECT_FALSE(dialog->Find("view/today")->Active());
    // From 23:59 this is one second past midnight, and the frames after it give the open dialog
    // time to notice the new day.
    Clock::Shift(61);
    Frames(120);
    EXPECT_FALSE(dialog->Find("view/next")->Active());
    Tap(dialog->Find("view/today/cell")->Position());
    EXPECT_EQ(event.run->getRewardTimes, 2);
}

TEST_F(SignInTest, ClosedDrawersTellWhenTheyOpenAndPromiseNothingInVain) {
    constexpr int kTomorrow = 1388, kAnotherDay = 94025;
    Begin();
    ASSERT_TRUE(event.Claim(0));
    auto said = [](int day) {
        auto canvas = Scene::Find("Canvas");
        // Older tips have to go first, or Find could return one of them and the text of an earlier
        // tap would be read.
        while (auto old = canvas->Find("PrefabUITips"))
            old->Destroy();
        Tap(canvas->Find("SignInDlg/view/content")->ChildAt(day)->Find("closed/cell")->Position());
        return canvas->Find("PrefabUITips")->At<Label>("Text").GetText();
    };
    event.Open();
    Frames(60);
    EXPECT_EQ(said(1), Texts::Of(kTomorrow));
    EXPECT_EQ(said(2), Texts::Of(kAnotherDay));
    Scene::Find("SignInDlg")->Destroy();

    // Of nine days and 60 seconds this leaves about twelve hours and 30 seconds. The next midnight
    // ends the event before it could bring another gift, so a closed drawer has to tell the time
    // left instead of promising a day.
    Clock::Shift(8 * Clock::kDay + Clock::kDay / 2 + 30);  // noon of the last day
    ASSERT_TRUE(event.Claim(1));
    event.Open();
    Frames(60);
    TakePicture("last_day");
    EXPECT_FALSE(Scene::Find("SignInDlg")->Find("view/next")->Active()) << "there is no other gift";
    EXPECT_EQ(said(2), Texts::Of(4002) + TimeUtil::FormaTimeToEntrance(int(event.LeftTime())));
}

TEST_F(SignInTest, TheMirrorShowsTheCostumeBetweenTwoPranksAndOnItsDayForGood) {
    Begin();
    auto looks = [](Object& dialog) {  // those that are seen within a while
        std::set<int> seen;
        // Looks once in every 60 frames, fourteen times over, so that a look which shows for part
        // of the time is found as well as the usual one.
        for (int second = 0; second < 14; ++second, Frames(60))
            for (int look = 0; look < SignInEvent::kDays; ++look)
                if (dialog.Find("view/mirror/glass")->ChildAt(look)->Shown())
                    seen.insert(look);
        return seen;
    };
    Object* dialog = OpenAfter(2);
    EXPECT_EQ(looks(*dialog), (std::set{2, SignInEvent::kLast}));
    dialog->Destroy();
    Frames(2);
    EXPECT_EQ(looks(*OpenAfter(SignInEvent::kLast)), (std::set{SignInEvent::kLast}));
}

TEST_F(SignInTest, TheMirrorFlashesNoFasterThanIsGoodForTheEyes) {
    constexpr int kSeconds = 5, kTap = 5;  // frames, which is as fast as a child taps
    Begin();
    auto mirror = OpenAfter(2)->Find("view/mirror"), flash = mirror->Find("flash");
    Frames(60);
    int flashes = 0;
    for (int frame = 0; frame < kSeconds * 60; ++frame) {
        const float before = flash->Alpha();
        if (frame % kTap == 0)
            mirror->Send("ClickMirror");
        // Compares the brightness just before and just after the tap, before a frame runs. A rise
        // can therefore come only from the tap and not from an animation.
        flashes += flash->Alpha() > before;
        Frames(1);
    }
    EXPECT_GT(flashes, kSeconds) << "it answers all the same";
    // A tap every 5 frames makes 12 a second and 60 in all. More than 5 of them must flash, but no
    // more than 15, which is three a second.
    EXPECT_LE(flashes, 3 * kSeconds);
}
