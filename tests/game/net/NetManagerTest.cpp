/*
 * Runs NetManager against an ApiServer started inside the test, and checks what reaches the
 * player, the cloud and the next session when answers are late, broken or refused. A typical test
 * signs in, tells the server how to fail on one path with Break, starts a request and calls Settle
 * until no request or pause is left, then looks at the callbacks or asks the cloud again. Much of
 * the state is static (the login, isLoginFoundOpen, UserLoginInfoData, the test account, the ad
 * data), so tests that change what TearDown doesn't reset put it back themselves at their end.
 */
#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <thread>

#include "engine/core/Clock.h"
#include "engine/data/Digest.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/net/CloudNotes.h"
#include "game/net/Platfrom.h"
#include "tests/game/net/NetTest.h"

namespace {
// Adds a look into the cloud to the fixture. It goes through the same Send as the game, so it
// needs a loginInfo and sees the progress of the account that is signed in.
class NetManagerTest : public NetTest {
protected:
    // Whether the cloud has the progress with so many coins.
    static bool InCloud(int gold) {
        std::string found;
        GetUseInfo body{CommondInfo::loginInfo->userid};
        NetManager::Send("v1/UserGameProgress/index", ToJson(body), NetHeaders::Token,
                         [&](NetResult, const std::string& text) { found = text; });
        Settle();
        // The comma after the number ends the match: 3 isn't found in "gold":30. A refusal or an
        // empty text has no such member and counts as not there.
        return found.find("\"gold\":" + std::to_string(gold) + ",") != std::string::npos;
    }
};
}

TEST_F(NetManagerTest, SignsInAndKeepsNoToken) {
    PhoneInfo::Instance().uuid = "u1\r\naccesstoken: stolen";
    ASSERT_EQ(SignIn(), NetResult::Good);
    EXPECT_EQ(CommondInfo::loginInfo->uuid, "u1accesstoken: stolen") << "one header, whatever it says";
    // An empty token would be found at position 0, so this also fails if the sign-in brought no
    // token at all.
    EXPECT_EQ(Store::Text("loginInfo").find(CommondInfo::loginInfo->accesstoken), std::string::npos);
    EXPECT_FALSE(InCloud(0));

    // A wrong proof has to come back as Refused. The faults below have to come back as
    // Unreachable, so that a broken answer is never mistaken for the server's verdict on the
    // account.
    CommondInfo::vekUserInfo->token = "guessed";
    EXPECT_EQ(SignIn(), NetResult::Refused);
    using Fault = ApiServer::Fault;
    std::vector<Fault> faults{{.status = 500}, {.status = 302}, {.drop = true}};
    // Cut off JSON, a page of HTML, the wrong kind of value, a missing error and errors that
    // aren't plain numbers: none of these is an answer of the game's server, even though the
    // request itself went through.
    for (const char* body : {"[1", "<html>", "[]", "null", "{}", R"({"msg":"Your room number, please"})", R"({"error":"no ticket"})", R"({"error":null})",
                             R"({"error":false})", R"({"error":{"code":0}})"})
        faults.push_back({.body = body});
    for (const Fault& fault : faults) {
        SCOPED_TRACE(fault.body);
        server.Break("v2/token/oauth", fault);
        EXPECT_EQ(SignIn(), NetResult::Unreachable);
    }
}

// Signing in with a second account must not switch the player over by itself. Login() then gives
// the new account while CommondInfo::loginInfo keeps the old one, until KeepLogin settles which of
// them goes on.
TEST_F(NetManagerTest, AnAccountOfAnotherPlatformWaitsForThePlayersChoice) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    int own = CommondInfo::loginInfo->userid, answers = 0;
    auto answered = [&] { ++answers; };
    // The id carries its own proof after the dot, signed with the platformSecret that SetUp gave
    // the server.
    std::string proven = "bea." + Sign("p", {"account", "bea"});
    for (const auto& signIn : std::vector<std::function<void(const std::string&)>>{
             [&](const std::string& id) { NetManager::IosLogin({id}, answered); },
             [&](const std::string& id) { NetManager::AndroidLogin({id}, answered); },
             [&](const std::string& id) { NetManager::FaceBookLogin({id}, answered); }}) {
        // With a wrong signature nothing may move: the login stays and uploads stay open. The
        // callback runs all the same.
        signIn("bea.guessed");
        Settle();
        EXPECT_EQ(NetManager::Login()->userid, own);
        EXPECT_TRUE(CommondInfo::isLoginFoundOpen);
        signIn(proven);
        Settle();
        EXPECT_NE(NetManager::Login()->userid, own);
        EXPECT_EQ(CommondInfo::loginInfo->userid, own);
        EXPECT_FALSE(CommondInfo::isLoginFoundOpen) << "nothing is uploaded meanwhile";
        // Choosing the old account ends the pending choice, so the next way of signing in starts
        // from the same state. The flag is opened again by hand.
        NetManager::KeepLogin(CommondInfo::loginInfo);
        CommondInfo::isLoginFoundOpen = true;
    }
    // Three ways to sign in, each tried with a wrong and a right proof: every try answers exactly
    // once, refused or not.
    EXPECT_EQ(answers, 6);
}

TEST_F(NetManagerTest, TestersBeginWithTheirAccountsProgressAndLeaveItAsItIs) {
    ApiServer testers;
    ASSERT_TRUE(testers.Start({.content = "content/server", .appkey = "k", .appSecret = "s", .platformSecret = "p",
                               .testAccount = 7, .testKey = "seven"}));
    NetManager::SetServer(testers.Address(), "k", "s");
    ASSERT_EQ(SignIn(), NetResult::Good);
    // Plays and asks for an upload. begin() calls it on every pass while the test progress is
    // still loading, when an upload could most easily overwrite the account.
    auto play = [](int gold) {
        GameData::Instance().playInfo->gold = gold;
        CloudNotes::Played();
        NetManager::UpGameDataToServer();
    };
    // Gives the gold of the loaded progress, or 0 if there is none. The -1 means no answer yet and
    // keeps the loop going, which is why a missing document has to become 0.
    auto begin = [&] {
        int found = -1;
        NetManager::GetTestData([&](const Rec<GameServerData>& document) { found = document ? document->playInfo->gold : 0; });
        int gold = 1;
        while (found < 0) {
            play(gold++);
            Http::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Settle();
        return found;
    };
    NetManager::SetTestAccount(7, "guessed");
    EXPECT_EQ(begin(), 0);
    NetManager::SetTestAccount(7, "seven");
    EXPECT_EQ(begin(), 0) << "it has none yet";

    // Signs in as the test account directly and puts it in UserLoginInfoData, so that the Send
    // below goes out in its name and can give it a progress to begin with.
    NetManager::Ask<LoginInfo>("v1/token/innerLogin", R"({"captcha":"seven","userid":7})", NetHeaders::Tester,
                               [](NetResult, const Rec<LoginInfo>& info) { NetManager::UserLoginInfoData = info; });
    Settle();
    GameData::Instance().playInfo->gold = 7000;
    GetUseInfo theirs{.userid = NetManager::Login()->userid, .module_id = 1, .scene = GameData::Instance().SetGameServerData()};
    NetManager::Send("v1/UserGameProgress/add", ToJson(theirs), NetHeaders::Token, {});
    Settle();
    // The borrowed login has to go before begin(), which should find the account through
    // SetTestAccount alone.
    NetManager::UserLoginInfoData = nullptr;
    EXPECT_EQ(begin(), 7000);
    // The second start proves that nothing played during the first one, with gold from 1 upwards,
    // was stored over the 7000.
    EXPECT_EQ(begin(), 7000);
    EXPECT_TRUE(CommondInfo::isLoginFoundOpen);
    // The test account is static and would otherwise be used by the tests that follow.
    NetManager::SetTestAccount(0, "");
}

TEST_F(NetManagerTest, AVisitorIsSignedInByTheDeviceHoweverLongItTakes) {
    PhoneInfo::Instance().uuid = std::string(32, 'u');
    // Ten refusals in a row, so the sign-in needs at least an eleventh request. Settle lets the
    // pauses in between pass without real waiting.
    server.Break("v1/token/visitor", {.status = 503, .times = 10});
    bool called = false;
    NetManager::VisitorLogin([&] { called = true; });
    Settle();
    EXPECT_TRUE(called);
    EXPECT_TRUE(NetManager::IsSignedIn());
}

TEST_F(NetManagerTest, TheNewestProgressIsTheLastToArrive) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    // Only the first upload is slow. The progress with 2 and 3 coins is therefore handed over
    // while the one with 1 is still on its way, and must neither overtake it nor be lost.
    server.Break("v1/UserGameProgress/add", {.delay = 0.1f, .times = 1});
    for (int gold : {1, 2, 3}) {
        GameData::Instance().playInfo->gold = gold;
        CloudNotes::Played();
        NetManager::UpGameDataToServer();
    }
    Settle();
    EXPECT_TRUE(InCloud(3));
    CommondInfo::isLoginFoundOpen = false;
    GameData::Instance().playInfo->gold = 4;
    NetManager::UpGameDataToServer();
    Settle();
    EXPECT_TRUE(InCloud(3)) << "a choice is pending";
    // TearDown leaves this flag alone, and while it is false nothing is uploaded.
    CommondInfo::isLoginFoundOpen = true;
}

TEST_F(NetManagerTest, TheCloudHoldsTheWholeProgressThoughOnlyChangesTravel) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    GameData& game = GameData::Instance();
    const std::string path = "v1/UserGameProgress/add";
    auto cloud = [] {
        std::string found;
        NetManager::Send("v1/UserGameProgress/index", ToJson(GetUseInfo{CommondInfo::loginInfo->userid}), NetHeaders::Token,
                         [&](NetResult, const std::string& text) { found = text; });
        Settle();
        return found;
    };
    // Passing a callback makes NetManager answer even if there is nothing to send. Without one it
    // may skip the request, which the checks on Http::Running below rely on.
    auto upload = [] {
        bool arrived = false;
        NetManager::UpGameDataToServer([&](bool stored) { arrived = stored; });
        Settle();
        return arrived;
    };
    // Compares text, not values: the scene in the cloud must be exactly what the game would write
    // now, up to the closing brace. A change merged wrongly or a member left out shows up here.
    auto holdsAll = [&] { return cloud().find("\"scene\":" + game.SetGameServerData() + "}") != std::string::npos; };
    for (int round = 0; round < 3; ++round) {
        game.playInfo->gold += 5;
        game.bagDic["2012"] = round;
        EXPECT_TRUE(upload());
        EXPECT_TRUE(holdsAll());
    }
    EXPECT_TRUE(upload()) << "unchanged";
    NetManager::UpGameDataToServer();
    EXPECT_EQ(Http::Running(), 0) << "nobody asks, and nothing is new";
    // The gold differs, but CloudNotes::Played wasn't called, and that call is what marks a
    // progress as played.
    game.playInfo->gold += 5;
    NetManager::UpGameDataToServer();
    EXPECT_EQ(Http::Running(), 0) << "time goes on, but nobody has played";

    // The line breaks when the server has it already.
    game.playInfo->gold += 5;
    server.Break(path, {.drop = true, .times = 1});
    EXPECT_FALSE(upload());
    // The server may already be one step ahead of what this device believes. The next upload has
    // to cope with that and still leave the whole document behind.
    EXPECT_TRUE(upload());
    EXPECT_TRUE(holdsAll());
}

TEST_F(NetManagerTest, WhatAnotherDeviceHasSavedIsReplacedOnlyByAChoice) {
    using enum NetManager::Cloud;
    ASSERT_EQ(SignIn(), NetResult::Good);
    PlayInfo& player = *GameData::Instance().playInfo;
    player.playerLevel = 5;
    // The same account signed in a second time stands for the tablet. Both sessions write to one
    // progress, each with its own token.
    const std::string anna = R"({"sdk_id":"anna","sdk_token":")" + CommondInfo::vekUserInfo->token + "\"}";
    Rec<LoginInfo> tablet;
    NetManager::Ask<LoginInfo>("v2/token/oauth", anna, NetHeaders::Common, [&](NetResult, const Rec<LoginInfo>& info) { tablet = info; });
    Settle();
    // Stores a progress as the tablet would: UserLoginInfoData is swapped for the length of one
    // Send and then cleared, so that later calls are this device's again.
    auto tabletSaves = [&tablet](int level, int release = GameServerData::kRelease) {
        const std::string scene = SaveAfter(GameData::Instance().SetGameServerData(), R"({"playerLevel":)" + std::to_string(level) + "}");
        std::string body = ToJson(GetUseInfo{CommondInfo::loginInfo->userid, 1, scene});
        // Goes in right after the opening brace, giving {"release":N,... so that the test can
        // pretend to be another release of the game.
        body.insert(1, "\"release\":" + std::to_string(release) + ",");
        NetManager::UserLoginInfoData = tablet;
        NetManager::Send("v1/UserGameProgress/add", body, NetHeaders::Token, {});
        Settle();
        NetManager::UserLoginInfoData = nullptr;
    };
    // Gold rises on every call, so there is always something new to send. Whether it counts as
    // played depends on the argument, and that decides between Other and Newer below.
    auto arrives = [&player](bool plays = true) {
        bool arrived = false;
        ++player.gold;
        if (plays)
            CloudNotes::Played();
        NetManager::UpGameDataToServer([&](bool stored) { arrived = stored; });
        Settle();
        return arrived;
    };
    NetManager::Cloud found = Own;
    Rec<GameServerData> document;
    // Declared after found and document and so destroyed before them; the handler writes to both
    // by reference.
    Living listener;
    NetManager::playedElsewhere.Add(9, &listener, [&](NetManager::Cloud what, const Rec<GameServerData>& cloud) { found = what, document = cloud; });
    // This device stays at level 5, so the tablet is behind, level and ahead in turn. None of
    // these may decide the matter without the player.
    for (int level : {4, 5, 6}) {  // whoever is further
        tabletSaves(level);
        EXPECT_FALSE(arrives());
        EXPECT_EQ(found, Other);
        EXPECT_EQ(document->playInfo->playerLevel, level);
        EXPECT_FALSE(arrives()) << "the player hasn't chosen yet";
        NetManager::GoOnFrom(*document, false);
        // The player has chosen, but the upload fails and the tablet saves once more. The choice
        // covered level 4, say, and not the 5 that is there now, so the question has to come up
        // again.
        server.Break("v1/UserGameProgress/add", {.drop = true, .times = 1});
        EXPECT_FALSE(arrives());
        tabletSaves(level + 1);
        EXPECT_FALSE(arrives()) << "the choice was about an earlier progress";
        EXPECT_EQ(document->playInfo->playerLevel, level + 1);
        NetManager::GoOnFrom(*document, false);
        EXPECT_TRUE(arrives());
        // The connection fails in two different ways. After either one the next upload must
        // succeed without taking this device's own progress for somebody else's.
        for (bool isLost : {true, false}) {
            server.Break("v1/UserGameProgress/add", {.drop = !isLost, .lose = isLost, .times = 1});
            EXPECT_FALSE(arrives());
            EXPECT_TRUE(arrives()) << "what went unheard is known, whether it has arrived or not";
        }
    }
    tabletSaves(2);
    EXPECT_FALSE(arrives(false));
    EXPECT_EQ(found, Newer) << "nobody has played here since the last save";
    NetManager::GoOnFrom(*document, true);
    server.Break("v1/UserGameProgress/add", {.lose = true, .times = 1});
    EXPECT_FALSE(arrives());
    tabletSaves(3);
    EXPECT_FALSE(arrives(false));
    EXPECT_EQ(found, Newer) << "what was played here had arrived, unheard";
    NetManager::GoOnFrom(*document, true);

    // So many starts elsewhere end this device's sign-in.
    for (int start = 0; start < 8; ++start)
        NetManager::Send("v2/token/oauth", anna, NetHeaders::Common, {});
    Settle();
    found = Own;
    // With the sign-in broken too, the upload fails before anything is known about the cloud. The
    // listener must stay silent, so found keeps the Own set just above.
    server.Break("v2/token/oauth", {.status = 500});
    EXPECT_FALSE(arrives());
    EXPECT_EQ(found, Own) << "nobody knows what the cloud holds before the next sign-in";
    server.Mend();
    EXPECT_TRUE(arrives());
    // The tablet needs a new session as well before it can save again.
    NetManager::Ask<LoginInfo>("v2/token/oauth", anna, NetHeaders::Common, [&](NetResult, const Rec<LoginInfo>& info) { tablet = info; });
    Settle();
    tabletSaves(2, GameServerData::kRelease + 1);
    EXPECT_FALSE(arrives()) << "a newer game has saved";
    EXPECT_EQ(found, Unreadable) << "it can't be read here before the update";
}

TEST_F(NetManagerTest, HoweverOftenThePlayerComesBackWithoutAServerOneRowOfTriesGoesOn) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    std::atomic<int> tries = 0;
    server.Break("v1/UserGameProgress/index", {.status = 500, .waits = [&](bool isDone) { tries += isDone; }});
    // Twenty calls while the server keeps failing. They have to share one row of tries instead of
    // starting twenty.
    for (int i = 0; i < 20; ++i)
        NetManager::BeginUploads();
    // Counts game seconds, not real ones: a second passes only when no request is running, so slow
    // answers don't eat into the 300.
    for (int second = 0; second < 300; second += Http::Running() == 0) {
        Http::Step();
        const float passes = Http::Running() > 0 ? 0 : 1;
        Clock::Step(passes);
        Tweens::Step(passes);
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    // 26 to 34 tries in 300 seconds is about one every ten seconds. Twenty rows at that pace would
    // make about 600.
    EXPECT_GT(tries, 25);
    EXPECT_LT(tries, 35);
    server.Mend();
    Settle();
    EXPECT_TRUE(NetManager::CloudIsKnown());
}

TEST_F(NetManagerTest, ANewAccountIsWelcomedOnceHoweverLateTheAnswer) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    const PlayInfo& player = *GameData::Instance().playInfo;
    int gems = player.zuanShi;
    server.Break("v1/user/isFirstLogin", {.drop = true, .times = 1});
    NetManager::LoginJudgeFirst();
    // Steps the requests but not the tweens, so the first answer is lost while the pause before
    // the next try hasn't passed yet. Settle would run straight through to that try.
    while (Http::Running() > 0)
        Http::Step();
    CommondInfo::loginInfo->accesstoken.clear();  // the game is loading again when it asks once more
    Settle();
    EXPECT_EQ(player.zuanShi, gems);
    GameData::Instance().playInfo->isGetLoginReward = 1;  // the settings have seen a bound account
    // The first start brings the 100 gems, the second nothing more: both rounds expect the same
    // sum.
    for (int start = 0; start < 2; ++start) {
        ASSERT_EQ(SignIn(), NetResult::Good);
        NetManager::RequestFacts();
        NetManager::LoginJudgeFirst();
        Settle();
        EXPECT_EQ(player.zuanShi, gems + 100);
    }
}

// An upload of Anna's is refused after she has left, after Bea has signed in, or while Bea's
// account waits for a choice. Either refusal invites another request, and that must not carry
// Anna's progress into the account that is now in use.
TEST_F(NetManagerTest, AProgressUnderWayNeverReachesWhoeverPlaysNext) {
    const std::string path = "v1/UserGameProgress/add", proof = Sign("p", {"account", "bea"});
    Rec<VEKUserInfo> anna = CommondInfo::vekUserInfo;
    auto leave = [] { CommondInfo::loginInfo = nullptr; };
    auto beaComes = [&] {
        leave();
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(VEKUserInfo{.id = "bea", .isGuest = true, .token = proof});
        ASSERT_EQ(SignIn(), NetResult::Good);
    };
    auto beaMayCome = [&] { NetManager::IosLogin({"bea." + proof}, {}); };
    for (const char* refusal : {R"({"error":1,"msg":"send all of it"})", R"({"error":1,"msg":"sign in first"})"})
        for (const std::function<void()>& happens : std::vector<std::function<void()>>{leave, beaComes, beaMayCome}) {
            SCOPED_TRACE(refusal);
            CommondInfo::vekUserInfo = anna;
            ASSERT_EQ(SignIn(), NetResult::Good);
            CommondInfo::isLoginFoundOpen = true;
            // Gets a first progress of Anna's stored, so that the upload under test follows one
            // that the server knows.
            NetManager::UpGameDataToServer([](bool) {});
            Settle();
            int gold = GameData::Instance().playInfo->gold += 5;
            // The refusal takes 0.3 seconds, which leaves time for happens() to run while the
            // upload is still open.
            server.Break(path, {.delay = 0.3f, .body = refusal, .times = 1});
            bool refused = false;
            NetManager::UpGameDataToServer([&](bool stored) { refused = !stored; });
            happens();
            Settle();
            EXPECT_TRUE(refused);
            // After leave there is no login to ask with, so InCloud is skipped. Gold grows by 5
            // each round, so an earlier round can't be mistaken for this one.
            EXPECT_FALSE(CommondInfo::loginInfo && InCloud(gold));
        }
    CommondInfo::isLoginFoundOpen = true;
    NetManager::UserLoginInfoData = nullptr;
}

TEST_F(NetManagerTest, TheCalendarComesInTheEndAndStays) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    server.Break("v2/Activity/index", {.status = 503, .times = 3});
    NetManager::GetActivityInfo();
    Settle();
    EXPECT_TRUE(CommondInfo::activityDic.Has(101));
    // An empty list is a good answer without content. It must not wipe the calendar already there.
    server.Break("v2/Activity/index", {.body = R"({"error":0,"data":{"list":[]}})", .times = 1});
    NetManager::GetActivityInfo();
    Settle();
    EXPECT_TRUE(CommondInfo::activityDic.Has(101));
    std::string ratings = R"({"error":0,"data":{"list":[{"activity_number":62,"activity_param":"1"}]}})";
    server.Break("v2/Activity/index", {.body = ratings, .times = 1});
    NetManager::GetActivityInfo();
    Settle();
    // A list with content replaces the old one as a whole: 101 is gone and just 62 is left, whose
    // parameter "1" opens the ratings.
    EXPECT_EQ(CommondInfo::activityDic.Count(), 1u);
    EXPECT_EQ(GameData::Instance().scoringisopen, 1);
    // The calendar isn't asked for here. Being told to sign in again is what has to fetch it anew
    // and bring 101 back.
    server.Break("v1/UserGameProgress/index", {.body = R"({"error":1,"msg":"sign in first"})", .times = 1});
    NetManager::GetServerDate([](NetResult, const Rec<GameServerData>&) {});
    Settle();
    EXPECT_TRUE(CommondInfo::activityDic.Has(101)) << "whoever is signed in anew after weeks has old dates";
}

TEST_F(NetManagerTest, TheCalendarOfWhoWasHereBeforeIsDropped) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    std::string annas = R"({"error":0,"data":{"list":[{"activity_number":7}]}})";
    // The slow answer is used up by Anna's request, so Berta's gets the server's own calendar.
    // Anna's arrives during Berta's sign-in and has to be thrown away.
    server.Break("v2/Activity/index", {.delay = 0.3f, .body = annas, .times = 1});
    NetManager::GetActivityInfo();
    BeginAs("berta");
    ASSERT_EQ(SignIn(), NetResult::Good);
    EXPECT_FALSE(CommondInfo::activityDic.Has(7));
    EXPECT_TRUE(CommondInfo::activityDic.Has(101)) << "her own was asked for";
}

TEST_F(NetManagerTest, RemindsOfWhatIsUnderWay) {
    GameData& game = GameData::Instance();
    // With full strength and no orders there is nothing to wait for, so no reminder is set.
    game.playInfo->tiLi = game.playInfo->GetLimitMaxTiLi();
    NoticeDataInfo notice = NetManager::GetNoticeData();
    EXPECT_EQ(notice.first_status + notice.third_status + notice.sixth_status, 0);
    game.playInfo->tiLi -= 2;
    game.playInfo->leftTime = 50;
    for (int seconds : {100, 900, 300})
        game.orderInfoList.push_back(
            std::make_shared<OrderInfo>(OrderInfo{.state = OrderInfo::inproduction, .leftTime = seconds}));
    Clock::SetNow(1000);
    notice = NetManager::GetNoticeData();
    // Two points are missing: the first comes in 50 seconds, the second 180 after it, so the
    // reminder is due at 1000 + 50 + 180 = 1230.
    EXPECT_EQ(notice.first_time, 1000 + 180 + 50);
    // The longest order counts, wherever it stands in the list: 1000 + 900.
    EXPECT_EQ(notice.sixth_time, 1900);
    Clock::Reset();
}

TEST_F(NetManagerTest, VideosDependOnTheClassOfPlayer) {
    Platfrom& platform = Platfrom::Instance();
    // Without any rows the built-in rates apply, and these are what the next checks expect.
    platform.SetAdData({});
    int least = 0, most = 0;
    platform.GetZooSunVideoRate(least, most);
    EXPECT_EQ(std::pair(least, most), std::pair(600, 720));
    EXPECT_EQ(platform.GetMainSunVideoRate(), 33);

    auto row = std::make_shared<VideoInfo>(VideoInfo{.adv_type = 1,
                                                     .android_param = "10",
                                                     .android_unpay_param = "20",
                                                     .unpay_level = 5,
                                                     .android_frequency = "30",
                                                     .protection_days = 8,
                                                     .frequency_param = 2});
    struct Case {
        int level, vip;
        float frequency;
        int rate;
    };
    // Without vip, level 5 reaches unpay_level and moves from 10 to 20. With vip, level 8 is still
    // covered by protection_days and gets 10; level 9 gets 30 while its frequency of 1 is below
    // frequency_param, and 10 again at 2.
    for (const Case& player :
         {Case{4, 0, 1, 10}, Case{5, 0, 1, 20}, Case{8, 1, 1, 10}, Case{9, 1, 1, 30}, Case{9, 1, 2, 10}}) {
        // The class is remembered in the Store, so without this the first case would decide the
        // others.
        Store::Delete("is_vip_user");
        GameData::Instance().playInfo->playerLevel = player.level;
        platform.SetAdData({{row}, player.vip, player.frequency});
        EXPECT_EQ(platform.GetMainSunVideoRate(), player.rate) << player.level << " " << player.vip;
    }
    Store::SetInt("is_vip_user", 1);
    // By these numbers alone, vip 1 at level 9 with frequency 0 would get 30. The stored class
    // wins and gives 20.
    platform.SetAdData({{row}, 1, 0});
    EXPECT_EQ(platform.GetMainSunVideoRate(), 20) << "a class stays";
    platform.SetAdData({});
}

TEST_F(NetManagerTest, TheLocalMarketHearsThatItsGameAsks) {
    ASSERT_EQ(SignIn(), NetResult::Good);
    httplib::Server market;
    std::string heard;
    for (const char* path : {"/v1/account/add", "/v1/user/cancelAccount"})
        market.Post(path, [&](const httplib::Request& request, httplib::Response& answer) {
            for (const char* header : {"accesstoken", "country", "apptoken"})
                heard += request.get_header_value(header) + ";";
            answer.set_content(R"({"error":0})", "application/json");
        });
    // Binding first makes the port known before the thread starts; listen_after_bind then blocks
    // that thread until stop().
    const int port = market.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { market.listen_after_bind(); });
    NetManager::SetServer("http://127.0.0.1:" + std::to_string(port) + "/", "k", "s");
    Platfrom::Instance().IsChinese = true;
    EXPECT_EQ(CommonUtils::GetPriceText("4.99"), " ￥ 30.00");
    NetManager::UpdateBuyGoodsInfo({}, [](NetResult, bool) {});
    Settle();
    NetManager::DeleteAccount([](NetResult) {});
    Settle();
    Platfrom::Instance().IsChinese = false;
    market.stop();
    // The handlers write to heard on the market's threads, so it is compared only after the join.
    serving.join();
    const std::string token = CommondInfo::loginInfo->accesstoken;
    // Each request adds three headers, a missing one as empty text. The purchase gives token;CN;;
    // and the deletion token;;; since it sends no country.
    EXPECT_EQ(heard, token + ";CN;;" + token + ";;;");
}
