/*
 * Checks how AdManager turns calls from the game into calls to the device, and the device's
 * answers into actions, settings and saved data. A fake device takes the place of the real one: it
 * notes what it is asked, and a test sends the answers by name when it wants them. Actions passed
 * to AdManager append to one shared text, so comparing that text shows which ran, how often and in
 * what order. Much of the state is static, so it is set before each test and put back afterwards.
 */
#include "game/net/AdManager.h"

#include <gtest/gtest.h>

#include "FakeDevice.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ShopRows.h"
#include "tests/game/Player.h"

namespace {
class AdManagerTest : public testing::Test, public Living {
protected:
    void SetUp() override {
        SetFolders("content", ASSETS);
        GameModelManager::Reset();
        ShopRows::InitExcleRead();
        Store::Open("");
        ReadNewPlayer();
        auto own = std::make_unique<FakeDevice>();
        // Taken before the move, which leaves own empty. Device owns the fake from then on, and
        // this pointer is good only until TearDown replaces it.
        device = own.get();
        Device::Use(std::move(own));
        AdManager::Listen();
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(VEKUserInfo{"7", "Anna"});
        CommondInfo::isLoginFoundOpen = false;  // nothing is uploaded here
    }
    void TearDown() override {
        Device::Use(nullptr);
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::isLoginFoundOpen = true;
        CommondInfo::NameScene = "";
        GameModelManager::Reset();
    }
    // The action keeps a pointer to the fixture, so it must not run after the test has ended.
    AdManager::Action Note(const std::string& what) {
        return [this, what] { notes += what; };
    }
    FakeDevice* device = nullptr;
    std::string notes;
};
}

TEST_F(AdManagerTest, VideosRewardAndThePassSparesThem) {
    int pass = 0;
    Living listener;
    AdManager::noAdsPass.Add(1, &listener, [&] { return pass; });
    AdManager::offerNoAdsPass.Add(1, &listener, [&](AdManager::Action bought, AdManager::Action closed) {
        // Only pass 1 on MainScene gets the offer. The listener then calls closed, and the video
        // still plays, which gives "offer good ".
        notes += "offer ";
        (pass == 2 ? bought : closed)();
    });
    Hooks::showTip.Add(&listener, [&](int text) { notes += ToText(text) + " "; });
    struct Case {
        int pass;
        const char *scene, *answer, *notes;
        int videos;
    };
    // Pass 2 earns the reward without a video, and pass 1 on ZoomScene plays one without an offer.
    // A failed video shows tip 748 before the second action runs.
    for (const Case& row : {Case{0, "MainScene", "playAdsOver", "good ", 1},
                            Case{0, "MainScene", "PlayAdFaile", "748 bad ", 1},
                            Case{2, "MainScene", "", "good ", 0},
                            Case{1, "ZoomScene", "playAdsOver", "good ", 1},
                            Case{1, "MainScene", "playAdsOver", "offer good ", 1}}) {
        notes.clear();
        device->calls.clear();
        pass = row.pass;
        CommondInfo::NameScene = row.scene;
        AdManager::playRewardAds(Note("good "), Note("bad "));
        EXPECT_EQ(device->Count("PlayAdVideo"), row.videos);
        device->Answer(row.answer, "");
        EXPECT_EQ(notes, row.notes) << row.pass << row.scene;
        // Reported once for each video, even for the one that fails.
        EXPECT_EQ(device->Count("BuryingPoint 85"), row.videos);
    }
    device->Answer("playAdsOver", "");
    EXPECT_EQ(notes, "offer good ") << "the device may say it twice";
}

TEST_F(AdManagerTest, TheDevicesLanguageCountsUntilThePlayerChooses) {
    // A reference, so it shows each later change without being read again.
    const std::string& current = GameData::Instance().currentLanguage;
    // Pairs the device's code with the game's own name for the language. A code without such a
    // name stays as it is, as "nl" does.
    for (auto [code, language] : {std::pair("ja", "ry"), {"zh", "cn"}, {"de", "dy"}, {"fr", "fy"}, {"ko", "hy"}, {"it", "yy"},
                                  {"pt", "pty"}, {"es", "xby"}, {"en", "en"}, {"nl", "nl"}}) {
        Store::Delete("language");
        device->answers["getLanguage"] = code;
        AdManager::SetDefaultLanguage({});
        EXPECT_EQ(current, language);
        Store::SetText("language", code);  // as the settings do
        // The device now says "ja", but the stored choice wins: with "de" stored the language
        // stays "dy" and does not become "ry".
        device->answers["getLanguage"] = "ja";
        AdManager::SetDefaultLanguage({});
        EXPECT_EQ(current, language);
        GameData::Instance().initGameData();
        EXPECT_EQ(current, language) << "on the map, too";
    }
    Store::Delete("language");
    device->answers["getLanguage"] = "";
    AdManager::SetDefaultLanguage(Note("."));
    device->Answer("LanguageInit", "ja");
    EXPECT_EQ(GameData::Instance().currentLanguage, "ry") << "it may take a moment to know";
    // The store may hold the game's own name as well as a device code: "fy" here and "fr" above
    // both give "fy". The late answer must not replace it.
    Store::SetText("language", "fy");
    AdManager::SetDefaultLanguage(Note("."));
    device->Answer("LanguageInit", "ja");
    EXPECT_EQ(GameData::Instance().currentLanguage, "fy");
    // Each of the two calls ran its action exactly once.
    EXPECT_EQ(notes, "..");
}

TEST_F(AdManagerTest, WhoeverHasntAgreedIsntCounted) {
    enum Answer { None, Yes, No };
    struct Case {
        const char* european;
        Answer answer;
        bool asks, countedBefore, countedAfter;
    };
    // The columns are the device's answer, the player's answer, whether consent is asked for, and
    // whether events are counted before and after the player's answer. Compared with a count, true
    // means exactly one.
    for (const Case& c : {Case{"0", None, false, true, true}, Case{"1", None, true, false, false}, Case{"1", Yes, true, false, true},
                          Case{"1", No, true, false, false}}) {
        SCOPED_TRACE(c.european + std::to_string(c.answer));
        // Each row begins without an answer remembered from the row before.
        Store::DeleteAll();
        // Acts as a new start of the game: the calls are forgotten, but the store is kept.
        // Although the question is put again at the end, event 960 may be reported only once per
        // start.
        auto start = [&](const char* european) {
            device->calls.clear();
            device->answers["getIsEu"] = european;
            AdManager::Listen();
            AdManager::GetIsEuropeanUnion();  // once more, when the progress is there
        };
        start(c.european);
        EXPECT_EQ(AdManager::AsksConsent(), c.asks);
        EXPECT_EQ(device->Count("BuryingPoint 960"), c.countedBefore);
        if (c.answer != None)
            c.answer == Yes ? AdManager::AgreeAgreement() : AdManager::CancelAgreement();
        AdManager::GameBuryingPoint("12");
        AdManager::Report("logout", {{"logout_reason", "1"}});
        // After a yes, 960 is there as well, though it was held back at the start: agreeing sends
        // it late.
        for (const char* told : {"BuryingPoint 960", "BuryingPoint 12", "logout 1"})
            EXPECT_EQ(device->Count(told), c.countedAfter) << told;
        EXPECT_EQ(device->Count("agreeAgreement"), c.answer == Yes);
        EXPECT_EQ(device->Count("cancelAgreement"), c.answer == No);
        start(c.european);
        EXPECT_EQ(AdManager::AsksConsent(), c.asks && c.answer == None) << "the next start knows";
        EXPECT_EQ(device->Count("BuryingPoint 960"), c.countedAfter);
        // Now the device answers "0". Who never answered is counted from here on, but an earlier
        // no still holds.
        start("0");
        EXPECT_EQ(device->Count("BuryingPoint 960"), c.answer != No) << "a no holds elsewhere, too";
    }
    CommondInfo::isEuropeanUnion = false;
}

TEST_F(AdManagerTest, AnswersReachWhoWaits) {
    AdManager::TouristsNativeLogin(Note("identity "));
    // Neither of these two answers runs the action or uses it up, so it still waits for "u1". That
    // one comes twice and runs it once.
    device->Answer("TouristsNativeLoginSuccessCall", R"({"uuid":""})");
    device->Answer("TouristsNativeLoginSuccessCall", "nonsense");
    EXPECT_EQ(notes, "");
    for (int i = 0; i < 2; ++i)
        device->Answer("TouristsNativeLoginSuccessCall", R"({"uuid":"u1"})");
    EXPECT_EQ(notes, "identity ");

    AdManager::VekLoginGame([&](const Rec<VEKUserInfo>& user) { notes += user->id; },
                            [&](const std::string& code) { notes += "!" + code; });
    // The text grows by "!12" for the failure, by "!" for the broken answer, which counts as a
    // failure with an empty code, and by "9" for the user. So a failure does not stop a later
    // success from being heard.
    device->Answer("VekLoginFail", "12");
    device->Answer("LoginCallBack", "{");
    device->Answer("LoginCallBack", R"({"id":"9"})");
    EXPECT_EQ(notes, "identity !12!9");

    GameData::Instance().isOpenNotice = 1;
    // Neither "2" nor a word changes the setting, while "0" does.
    device->Answer("SettingSuccess", "2");
    device->Answer("PostNotificationStatus", "what");
    EXPECT_EQ(GameData::Instance().isOpenNotice, 1);
    device->Answer("SettingSuccess", "0");
    EXPECT_EQ(GameData::Instance().isOpenNotice, 0);

    Store::SetText("loginStatus", "loginin");
    AdManager::VekLoginOut(Note(" out"));
    device->Answer("LogoutCallBack", "");
    EXPECT_FALSE(CommondInfo::vekUserInfo);
    EXPECT_FALSE(Store::Has("loginStatus"));
    EXPECT_TRUE(notes.ends_with("out"));
}

TEST_F(AdManagerTest, TheLocalMarketSignsPlayersInItself) {
    int answers = 0;
    Rec<LoginInfo> player;
    auto answered = [&](const Rec<LoginInfo>& info) { ++answers, player = info; };
    AdManager::UserWxLogin(answered);
    EXPECT_EQ(device->Count("wxLogin"), 1);
    EXPECT_FALSE(CommondInfo::isLoginFoundOpen);
    // A userid of 0 is answered with no player, which makes the first of the two answers. The
    // second login gets its reply twice but passes it on once, so the count ends at 2.
    device->Answer("LoginCall", R"({"userid":0})");
    EXPECT_FALSE(player);
    AdManager::UserWxLogin(answered);
    for (int i = 0; i < 2; ++i)
        device->Answer("LoginCall", R"({"userid":77,"accesstoken":"t"})");
    EXPECT_EQ(answers, 2);
    ASSERT_TRUE(player);
    EXPECT_EQ(CommondInfo::loginInfo->userid, 77);
    // The login is also written to the store, not just kept in memory.
    EXPECT_NE(Store::Text("loginInfo").find("77"), std::string::npos);

    AdManager::BackFaceBookIosNativeLogin([&](const Rec<FaceBookUserInfo>& user) { notes += user->facebook_id; }, Note("!"));
    device->Answer("FaceBookNativeLoginSuccess", R"({"facebook_id":"f7"})");
    // No action is given for success here. Two answers follow, yet the failure action adds just
    // one "!".
    AdManager::BackFaceBookIosNativeLogin({}, Note("!"));
    device->Answer("FaceBookNativeLoginSuccess", R"({"facebook_id":""})");
    device->Answer("FaceBookNativeLoginFail", "");
    EXPECT_EQ(notes, "f7!");
    // Static, so it would otherwise reach the tests that come after.
    CommondInfo::loginInfo = nullptr;
}
