/*
 * Follows a player who asks for a video and is offered a pass that skips it. Watch asks for one
 * video and lets frames go by; the tests then look at whether the pass dialog came up, how many
 * videos the device has played and how many rewards were given. A pass leads to the reward without
 * a video until its time is over.
 */
#include "OfferTest.h"
#include "game/shop/offers/JumpCdPay.h"

namespace {
// Somebody who asks for videos.
class JumpCdPayTest : public OfferTest {
protected:
    void TearDown() override {
        // The passes live in a singleton that outlasts the test, so its run is dropped here before
        // the next test starts.
        Passes().run = nullptr;
        OfferTest::TearDown();
    }
    static JumpCdPayDataCtl& Passes() { return JumpCdPayDataCtl::Instance(); }
    void Watch() {
        AdManager::playRewardAds([this] { ++rewards; }, {});
        Frames(40);
    }
    TestStore store;
    int rewards = 0;
    int Videos() const { return store.device->Count("PlayAdVideo"); }
};
}

TEST_F(JumpCdPayTest, APassIsOfferedOnceAndGivesWhatTheVideoWouldHave) {
    Watch();
    ASSERT_TRUE(DialogManager::IsOpen("JumpCdPay"));
    EXPECT_EQ(Videos(), 0);
    Scene::Find("JumpCdPay")->Send("ClickClose");
    Frames(40);
    EXPECT_EQ(Videos(), 1) << "who doesn't want it sees the video";
    Watch();
    EXPECT_EQ(Videos(), 2) << "nobody is asked twice";
    ASSERT_TRUE(ButtonOf("jumpCdPay"));
    ButtonOf("jumpCdPay")->Get<Button>()->Click();
    Play(1);
    Buy(store, "JumpCdPay/view/buyBtn", "pass", "no_ads_day_pass");
    Play(1);
    EXPECT_FALSE(ButtonOf("jumpCdPay"));
    Watch();
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(Videos(), 2);
    Clock::Shift(86400);
    Watch();
    EXPECT_TRUE(DialogManager::IsOpen("JumpCdPay"));
    EXPECT_EQ(Passes().run->level, 2) << "the next one is longer";
    Buy(store, "JumpCdPay/view/buyBtn", "week", "event_surprise_pack_5.99");
    Play(1);
    EXPECT_EQ(rewards, 2) << "the video that it came for";
    EXPECT_EQ(Videos(), 2);
}

TEST_F(JumpCdPayTest, PassesAddUp) {
    Passes().Bought(2);
    Clock::Shift(86400);
    Passes().Bought(1);
    // The second level gives seven days and the first gives one. A day has gone by in between, so
    // 7 - 1 + 1 = 7 are left.
    EXPECT_EQ(Passes().End(true), Clock::Now() + 7 * 86400);
}

TEST_F(JumpCdPayTest, AnOfferComesBackAfterAPause) {
    CommondInfo::NameScene = "LandActivityScene";
    Watch();
    EXPECT_EQ(Videos(), 1) << "elsewhere the button waits on the main map";
    CommondInfo::NameScene = "MainScene";
    Clock::Shift(5 * 86400 - 60);
    Watch();
    EXPECT_FALSE(DialogManager::IsOpen("JumpCdPay"));
    Clock::Shift(60);
    Watch();
    EXPECT_TRUE(DialogManager::IsOpen("JumpCdPay"));
    EXPECT_EQ(Passes().run->level, 1);
}
