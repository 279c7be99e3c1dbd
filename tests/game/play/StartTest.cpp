/*
 * Starts the whole game again and again, on devices that are folders, against an ApiServer of the
 * test's own, and checks that the right progress comes to the map and to the cloud. Begin ends
 * whatever runs and starts anew, so two in a row are a game that was killed. The server's faults
 * are set with Break and lifted with Mend. The amount of gold marks a progress: Play sets it here,
 * Upload gives it time to reach the cloud, and CloudGold asks what is there. Pass drives the
 * frames and decides when the game's time moves.
 */
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <array>
#include <atomic>
#include <filesystem>
#include <map>
#include <random>
#include <thread>

#include "device/DesktopDevice.h"
#include "engine/app/App.h"
#include "engine/core/Beside.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/LastSeen.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/land/GridManager.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Purchases.h"
#include "game/net/Received.h"
#include "game/net/ServiceRecords.h"
#include "game/player/start/FoundDialog.h"
#include "game/player/start/PlayerAccount.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "server/ApiServer.h"
#include "tests/Setting.h"
#include "tests/SlowDisk.h"
#include "tests/TempFolder.h"

static const char* kTrouble = "NetConnectFaile";
static const char* kRetry = "NetConnectFaile/view/retryBtn";
static const char* kOffline = "NetConnectFaile/view/offlineBtn";
static const char* kFound = "FoundDialog";
static const char* kKeep = "FoundDialog/view/btnPre";
static const char* kTake = "FoundDialog/view/btnAfter";
static const char* kQuestion = "QuestionDlg";
static const char* kYes = "QuestionDlg/view/okBtn";
static const char* kBack = "QuestionDlg/view/cancelBtn";
static const char* kWelcome = "LoginSucess/view/okBtn";
static const char* kPlayedBefore = "PrefabmainPanel/btns/playedBeforeBtn";

namespace {
// Starts the game on devices of its own against a server of its own.
class StartTest : public testing::Test {
protected:
    void SetUp() override {
        server = std::make_unique<ApiServer>();
        Serve("1");
    }
    // May be called again within a test: the same server then starts once more with another newest
    // release, on the same database.
    void Serve(const std::string& newestVersion) {
        ASSERT_TRUE(server->Start({.database = folder + "/server.db",
                                   .content = "content/server",
                                   .appkey = "k",
                                   .appSecret = "s",
                                   .platformSecret = "p",
                                   .version = newestVersion,
                                   .offerUpdate = true}));
    }
    void TearDown() override {
        End();
        server = nullptr;
    }
    // The process ends, and with it all that isn't saved.
    void End() {
        // A real process would take its static state with it; here each piece is put back by hand,
        // or the next start would know what it can't know. Whoever adds such state that must not
        // outlive a start has to reset it here as well.
        App::Close();
        Device::Use(nullptr);
        GameModelManager::Reset();
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        CommondInfo::loginInfo = nullptr;
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::serverData = nullptr;
        CommondInfo::servertime = 0;
        CommondInfo::offline = false;
        CommondInfo::isLoginCover = CommondInfo::isLoginOut = false;
        CommondInfo::isLoginFoundOpen = true;
        Platfrom::Instance() = Platfrom();
    }
    void Begin(const std::string& device, const std::string& signIn = "guest") {
        End();
        Clock::Reset();
        // The folder bears the device's name. A later Begin with the same name finds the progress
        // that was saved there, and a new name is a device on which nobody has played.
        std::string own = folder + "/" + device;
        std::filesystem::create_directories(own);
        ASSERT_TRUE(App::Open(
            {.assets = ASSETS, .store = own + "/progress", .headless = true, .plain = true, .blind = true}));
        DesktopSettings settings;
        settings.folder = signIn == "guest" ? own : folder;  // a bound account is the same on every device
        settings.signIn = signIn;
        settings.platformSecret = "p";
        Device::Use(std::make_unique<DesktopDevice>(settings));
        // The device works in steps of its own, so its answers, such as those to a sign-in or a
        // purchase, come while frames pass and not within the call that asked.
        App::EachFrame([] { Device::Current()->Step(); });
        NetManager::SetServer(server->Address(), "k", "s");
        // Both listen before the loading scene begins, since that one already asks for the
        // sign-in.
        AdManager::Listen();
        NetManager::Listen();
        Scene::Load("LoadingScene");
    }
    // A frame, and whether nothing is awaited after it. Unless the server is meant to be slow, the game's time stands still meanwhile.
    bool Pass() {
        // While something is awaited the step is 0, so no time limit of the game runs out just
        // because the machine is busy. With slow set, time goes on, and delays can be felt.
        App::Frame(App::Awaits() && !slow ? 0 : 1 / 60.f);
        if (!App::Awaits())
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return false;
    }
    bool Until(const char* path, int frames = 3000) {
        // A frame counts when nothing is awaited after it, or when slow is set. An answer on its
        // way therefore doesn't use up the limit, but one that can't come would keep this loop
        // running for ever unless slow is set.
        for (int i = 0; i < frames; i += Pass() || slow)
            if (Scene::Find(path))
                return true;
        return false;
    }
    void Tap(const char* path) {
        ASSERT_TRUE(Until(path));
        Frames(50);  // dialogs slide in first, and are seen
        auto target = Scene::Find(path);
        if (!target)  // what it was about has passed
            return;
        // Presses a place on the screen and not the button itself. Whatever lies above the button
        // gets the tap, so a dialog that is covered makes a test fail.
        Input::Press(0, View::ToScreen(target->Position()));
        Frames(1);
        Input::Release(0);
        Frames(1);
    }
    // No object has this name, so the search runs through the full count.
    void Frames(int count) { Until("nothing", count); }
    // What waits for the disk is asked a frame later.
    void Settle() {
        // One calm frame isn't enough, because something that has waited for the disk may send its
        // request in the next. Two in a row are needed, and a busy one starts the count again.
        for (int calm = 0; calm < 2;)
            calm = Pass() ? calm + 1 : 0;
    }
    // A second in which the disk settles nothing, and all else gets its time.
    static void FramesWithoutDisk() {
        // Pass and Settle can't serve here: what waits for the disk would stay awaited. At least
        // 60 frames pass with their time running, and more while requests or side work are still
        // going on.
        for (int i = 0; i < 60 || Http::Running() > 0 || BesideFrames::Count() > 0; ++i) {
            App::Frame(1 / 60.f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    bool OnMap() { return Until("itemParent/item60"); }
    static int Gold() { return GameData::Instance().playInfo->gold; }
    static void Play(int gold) {
        // The order matters: the gold is saved, then noted as played, and the flush brings both to
        // the disk. An End right after this loses nothing of it.
        GameData::Instance().playInfo->gold = gold;
        GameData::Instance().playInfo.Save();
        CloudNotes::Played();
        Store::Flush();
    }
    // Plays on for so long that the cloud has the progress.
    void Upload() {
        // These are 62 seconds of the game's time, a little more than a minute; Settle then waits
        // for the answer. Where a fault is set the upload fails, and several tests call this for
        // just that.
        Frames(62 * 60);
        Settle();
    }
    // Giving up what was played takes a second yes.
    void Keep() {
        Tap(kKeep);
        // The second question doesn't come in every case, so it is answered where it shows up.
        // Tests that insist on it tap the buttons themselves.
        Frames(30);
        if (Scene::Find("QuestionDlg"))
            Tap("QuestionDlg/view/okBtn");
    }
    void Take() {
        Tap(kTake);
        Frames(30);
        if (Scene::Find("QuestionDlg"))
            Tap("QuestionDlg/view/okBtn");
        // Taking the cloud's progress starts the game again. Without this wait, OnMap might still
        // find the map that is about to go.
        Until("prefab_loading");
    }
    int CloudGold() {
        // Stays -1 when the cloud has no progress, which keeps that apart from a progress with 0
        // gold. The answer writes into this local variable, so Settle must come before the return.
        int gold = -1;
        NetManager::GetServerDate([&](NetResult, const Rec<GameServerData>& document) {
            if (document)
                gold = document->playInfo->gold;
        });
        Settle();
        return gold;
    }
    // Another device of theirs with this release of the game
    void SaveElsewhere(const std::string& progress, int release) {
        std::string body = ToJson(GetUseInfo{CommondInfo::loginInfo->userid, 1, progress});
        // The text begins with a brace, and position 1 is right behind it: {"userid"... becomes
        // {"release":7,"userid"... for release 7.
        body.insert(1, "\"release\":" + ToText(release) + ",");
        NetManager::Send("v1/UserGameProgress/add", body, NetHeaders::Token, {});
        Settle();
    }
    // A guest's account is tied to Google.
    void Link() {
        PlayerAccount::Bind("GOOGLE");
        Tap(kWelcome);
        ASSERT_EQ(CommondInfo::GetLoginState(), 2);
    }
    // The player has come further on another device than on this one, where the platform knows them, too.
    void PlayElsewhere(const std::string& here = "tablet") {
        Begin("phone", "GOOGLE");
        ASSERT_TRUE(OnMap());
        // A new progress has less experience, so this one counts as further. Tests set 2 or 8 on
        // the other side to come out below or above this 5.
        GameData::Instance().playInfo->curExp = 5;
        GameData::Instance().playInfo->playerName = "Anna";
        Play(500);
        Upload();
        std::string known;
        ASSERT_TRUE(ReadFile(folder + "/accounts", known));
        std::filesystem::create_directories(folder + "/" + here);
        // The other device gets a copy of the accounts in which GOOGLE is replaced by its own
        // name. Both texts stop before the closing quote, so whatever follows the name stays as it
        // is.
        ASSERT_TRUE(WriteFile(folder + "/" + here + "/accounts", Replace(known, R"("account":"GOOGLE)", R"("account":")" + here)));
    }
    // Whether the two progresses are shown as two people's, or as versions of one
    static bool AreTwoPeoples() { return Scene::Find(kFound)->At<Label>("view/nametf").GetText() == Texts::Of(92823); }
    // What the player is told next.
    int Tip() {
        // Stays 0 when nothing is said within 3000 frames. It hears what is said from now on, so
        // it has to be called right after the step that should bring the message.
        int told = 0;
        Living listener;
        Hooks::showTip.Add(&listener, [&](int text) { told = text; });
        for (int i = 0; i < 3000 && told == 0; ++i)
            Frames(1);
        return told;
    }
    TempFolder own;
    std::string folder = own.path;
    std::unique_ptr<ApiServer> server;
    bool slow = false;
};
}

TEST_F(StartTest, TheFirstStartAndEveryOtherLeadToTheMap) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
    EXPECT_EQ(Store::Text("loginInfo").find(CommondInfo::loginInfo->accesstoken), std::string::npos);
    Play(77);
    Begin("phone");
    App::paused();  // left again before anything was read
    App::quitting();
    Begin("phone");
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 77);
}

TEST_F(StartTest, TheLogTellsTestersOfTheStartButNoSecret) {
    SetLogInfo(true);
    testing::internal::CaptureStderr();
    Begin("phone");
    const bool hasBegun = OnMap();
    SetLogInfo(false);
    const std::string log = testing::internal::GetCapturedStderr();
    ASSERT_TRUE(hasBegun);
    // The search goes on from the last hit, so the lines must come in this order. Once one isn't
    // found, the ones after it fail as well.
    size_t at = 0;
    for (const char* line : {"Loading... True", "登录流程----回调成功服务器登录", "loginstate:", "登录流程----进去主场景",
                             "开始加载场景 MainScene: preload", "无需下载，资源已就绪", "GameData.Instance.isChristmas=="})
        EXPECT_NE(at = log.find(line, at), std::string::npos) << line << " in " << log;
    // An empty text is found in every other text, hence the first condition.
    for (const std::string& secret : {CommondInfo::loginInfo->accesstoken, CommondInfo::vekUserInfo->token})
        EXPECT_TRUE(secret.empty() || log.find(secret) == std::string::npos);
}

TEST_F(StartTest, TheOfferOfAnUpdateLiesAboveTheFirstLesson) {
    // SetUp has started the server with "1"; now it offers something newer. The tap on the offer's
    // close button works only if the lesson doesn't lie above it.
    Serve("9.0");
    Begin("phone");
    ASSERT_TRUE(Until("Canvas/guideDlg"));
    Tap("VersionDialog/view/close");
    Frames(30);
    EXPECT_EQ(Scene::Find("VersionDialog"), nullptr);
}

TEST_F(StartTest, AMapThatIsGoneLeadsToTheMainMap) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    // The name of the map to begin with is a plain row in Store. An island that has ended leads
    // home without a word, while a name that no scene has brings up a dialog first.
    Store::SetText("playIngGAmeScene", "LandActivity501Scene");
    Begin("phone");
    ASSERT_TRUE(OnMap()) << "that island has ended";
    Store::SetText("playIngGAmeScene", "SomewhereScene");
    Begin("phone");
    Tap("LoadAssetFaile/view/okBtn");
    ASSERT_TRUE(OnMap());
    Begin("phone");
    ASSERT_TRUE(OnMap()) << "and stays the one to begin with";
}

TEST_F(StartTest, TroublesThatPassAreNotMentioned) {
    // Both requests fail three times and then succeed. Nobody taps here, so the map can be reached
    // only if the game tries again by itself.
    for (const char* path : {"v2/token/oauth", "v1/index/getCurrentTime"})
        server->Break(path, {.status = 500, .times = 3});
    Begin("phone");
    ASSERT_TRUE(OnMap());
}

TEST_F(StartTest, WithoutAServerTheProgressIsThereAllTheSame) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(77);
    using Fault = ApiServer::Fault;
    // Four ways to get no account: an error status, a lost connection, something that isn't JSON,
    // and proper JSON with the user number 0. All of them must lead to the same page.
    for (const Fault& fault : {Fault{.status = 500}, Fault{.drop = true}, Fault{.body = "<html>"},
                               Fault{.body = R"({"error":0,"data":{"userid":0}})"}}) {
        server->Break("v2/token/oauth", fault);
        Store::SetFloat("effectVolume", 0);
        Begin("phone");
        ASSERT_TRUE(Until(kTrouble));
        // Reads the volume and sets it to 1 in one step. Otherwise the 0 of this turn could make
        // the next one pass although it had read nothing.
        EXPECT_EQ(std::exchange(GameData::Instance().effectVolume, 1), 0) << "also before anybody answers";
        EXPECT_EQ(Scene::Find("itemParent"), nullptr);
        Tap(kOffline);
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), 77);
    }
    server->Mend();
    Play(78);
    Upload();
    EXPECT_EQ(CloudGold(), 78) << "signed in as soon as the server is back";
    EXPECT_NE(CommondInfo::servertime, 0);

    server->Break("v2/token/oauth", {.status = 500});
    Begin("phone");
    Tap(kRetry);
    Frames(30);
    ASSERT_TRUE(Until(kTrouble)) << "it asks again";
    server->Mend();
    Tap(kRetry);
    ASSERT_TRUE(OnMap());
    EXPECT_NE(CommondInfo::loginInfo->accesstoken, "");
}

TEST_F(StartTest, WhoBeganWithoutAnyNetworkIsSignedInLater) {
    Begin("phone");
    // A reference into the device of this start; the next Begin replaces that device. The change
    // comes before the first frame, so the very first sign-in fails.
    auto& device = static_cast<DesktopDevice*>(Device::Current())->settings;
    device.signIn = "fail";
    Tap(kOffline);
    ASSERT_TRUE(OnMap());
    Play(77);
    device.signIn = "guest";
    Upload();
    EXPECT_EQ(CloudGold(), 77);
}

// Nobody waits for the game's own next try when the settings offer to connect.
TEST_F(StartTest, WhoConnectsAfterAnOfflineStartFindsTheEventsToo) {
    // End leaves the events alone. If some were left from an earlier start, the check at the end
    // would prove nothing.
    CommondInfo::activityDic.Clear();
    Begin("phone");
    auto& device = static_cast<DesktopDevice*>(Device::Current())->settings;
    device.signIn = "fail";
    Tap(kOffline);
    ASSERT_TRUE(OnMap());
    device.signIn = "GOOGLE";
    PlayerAccount::SignIn();
    Tap(kWelcome);
    Settle();
    EXPECT_TRUE(CommondInfo::activityDic.Has(101));
    EXPECT_TRUE(Clock::KnowsTrueTime());
}

// Whatever had failed: the sign-in, or the look into the cloud after it
TEST_F(StartTest, AfterAnOfflineStartTheServerTellsEverythingAsSoonAsItAnswers) {
    for (const char* path : {"v2/token/oauth", "v1/UserGameProgress/index"}) {
        SCOPED_TRACE(path);
        CommondInfo::activityDic.Clear();
        Platfrom::Instance().PriceList.clear();
        server->Break(path, {.status = 500});
        // The second character tells the paths apart: v2 runs on the phone and v1 on the tablet,
        // so the second turn has a device without a progress of its own.
        Begin(path[1] == '2' ? "phone" : "tablet", "GOOGLE");
        Tap(kOffline);
        ASSERT_TRUE(OnMap());
        // Twenty seconds offline come first. After the server is back there are forty more in
        // which nobody taps, so the game's own next try has to bring the events and the prices.
        Frames(20 * 60);
        server->Mend();
        Frames(40 * 60);
        Settle();
        EXPECT_TRUE(CommondInfo::activityDic.Has(101));
        EXPECT_FALSE(Platfrom::Instance().PriceList.empty());
        EXPECT_FALSE(CommondInfo::offline);
    }
}

// The platform may show a window of its own to sign the player in.
TEST_F(StartTest, AGameThatIsLeftWhileItBeginsGoesOnBeginning) {
    Begin("phone");
    static_cast<DesktopDevice*>(Device::Current())->settings.answerSeconds = 1;
    Frames(90);
    App::paused();
    App::resumed();
    ASSERT_TRUE(OnMap());
}

TEST_F(StartTest, WhoChangesTheirAccountWhileTheGameBeginsSignsInAgain) {
    for (const char* path : {"v2/token/oauth", "v1/UserGameProgress/index"}) {
        SCOPED_TRACE(path);
        std::atomic<bool> isAsked = false, hasLeft = false;
        // The answer is held back until the account has been left. This function waits on the
        // server's side while the test runs frames, hence the atomics. It applies to one request,
        // so the second sign-in isn't held.
        server->Break(path, {.times = 1, .waits = [&](bool) {
            isAsked = true;
            while (!hasLeft)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }});
        Begin("phone");
        // Until can't be used, as it would wait for the very answer that waits for hasLeft. Time
        // stands still while a request runs, so the game doesn't give up in between.
        while (!isAsked)
            App::Frame(Http::Running() ? 0 : 1 / 60.f);
        AdManager::VekLoginOut({});
        for (int i = 0; i < 60 && CommondInfo::vekUserInfo; ++i)
            App::Frame(1 / 60.f);
        EXPECT_FALSE(CommondInfo::vekUserInfo);
        hasLeft = true;
        ASSERT_TRUE(OnMap());
        EXPECT_TRUE(CommondInfo::vekUserInfo);
        EXPECT_TRUE(NetManager::IsSignedIn());
    }
}

TEST_F(StartTest, StrangeAnswersDoNoHarm) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    // Proper JSON of the wrong shape, from a bare null to a playInfo that is null deep in a list.
    // All the requests named below give the same answer at once, and the game must still reach the
    // map and get through an upload.
    for (const char* data : {"null", "[]", "[null]", "7", R"({"list":null})", R"({"list":[null]})", R"({"list":[{}]})",
                             R"({"list":[{"scene":[]}]})", R"({"list":[{"scene":{"playInfo":null}}]})"}) {
        SCOPED_TRACE(data);
        for (const char* path :
             {"v1/index/version", "v1/UserGameProgress/index", "v1/UserGameProgress/add", "v1/user/onlineOrOffline",
              "v1/AdAdjust/index", "v2/Activity/index", "v1/account/vipnew", "v1/user/index", "/v2/message/index"})
            server->Break(path, {.body = R"({"error":0,"data":)" + std::string(data) + "}"});
        Store::Delete("loginStatus");
        Begin("phone", "GOOGLE");
        ASSERT_TRUE(OnMap());
        Upload();
    }
}

TEST_F(StartTest, ARefusalIsNoLostConnection) {
    constexpr int kRefused = 90006;
    auto title = [] { return Scene::Find("NetConnectFaile/view/caitiao/title")->Get<Label>()->GetText(); };
    // The server answers here, but with an error of its own, and the page must say so. The status
    // 500 after it is a failure of the connection and needs another title.
    server->Break("v2/token/oauth", {.body = R"({"error":1,"msg":"unknown account","data":null})"});
    Begin("phone");
    ASSERT_TRUE(Until(kTrouble));
    EXPECT_EQ(title(), Texts::Of(kRefused));
    server->Break("v2/token/oauth", {.status = 500});
    Tap(kRetry);
    Frames(30);
    ASSERT_TRUE(Until(kTrouble));
    EXPECT_NE(title(), Texts::Of(kRefused));
}

TEST_F(StartTest, TheLoadingPageIsSilentWhileTheGameAsks) {
    auto words = [] { return Scene::Find("prefab_loading/loadingtxt")->Alpha(); };
    server->Break("v2/token/oauth", {.status = 500});
    Begin("phone");
    ASSERT_TRUE(Until(kTrouble));
    Frames(30);
    EXPECT_EQ(words(), 0);
    // The answer takes two seconds, and slow makes the 40 frames pass while it is still awaited.
    // Without slow they would be counted only after it had come, and the words would be gone.
    server->Break("v2/token/oauth", {.delay = 2, .times = 1});
    slow = true;
    Tap(kRetry);
    Frames(40);
    EXPECT_EQ(words(), 1);
}

TEST_F(StartTest, AnswersThatComeTooLateChangeNothing) {
    // With slow a frame moves the game by a sixtieth of a second although it is held for about a
    // millisecond. So the game's patience ends before the four real seconds do, and Settle then
    // lets the late answer arrive while the page is open.
    server->Break("v2/token/oauth", {.delay = 4, .times = 1});
    slow = true;
    Begin("phone");
    ASSERT_TRUE(Until(kTrouble));
    Settle();
    slow = false;
    EXPECT_EQ(Scene::Find("itemParent"), nullptr);
    Tap(kRetry);
    ASSERT_TRUE(OnMap());
}

TEST_F(StartTest, AnotherDeviceMayTakeTheCloudsProgressOrKeepItsOwn) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    Play(500);
    Upload();

    server->Break("v1/UserGameProgress/index", {.delay = 0.5f, .times = 1});
    slow = true;
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(Until(kFound));
    slow = false;
    // Half a minute passes with the question open. It must not be taken for a server that is
    // silent, and it must not be asked twice.
    Frames(30 * 60);
    EXPECT_FALSE(Scene::Find(kTrouble)) << "there is all the time to choose";
    EXPECT_EQ(Scene::FindAll<FoundDialog>().size(), 1u);
    EXPECT_EQ(Scene::Find("itemParent"), nullptr);
    // Closed without a choice, or before the chosen progress stood: it is asked again.
    Begin("tablet", "GOOGLE");
    Tap(kTake);
    Begin("tablet", "GOOGLE");
    Tap(kTake);
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 500);
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(OnMap()) << "and not asked once more";
    EXPECT_EQ(Gold(), 500);

    Begin("computer", "GOOGLE");
    Keep();
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
}

// At home the first island would say farewell unasked.
TEST_F(StartTest, WhatWouldBeLostAtHomeIsWhereAnotherDeviceBegins) {
    auto& island = IsolaDataCtl::Instance().isolaStateInfo;
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    IslandRuns::InitFixLandInfo();
    island->starLevel = IsolaStateInfo::kLastLevel;
    IsolaDataCtl::Instance().SaveIsolaStateInfo();
    Play(500);
    Upload();
    Begin("phone", "GOOGLE");
    EXPECT_TRUE(OnMap()) << "this device knows where the player was";
    Begin("tablet", "GOOGLE");
    Tap(kTake);
    // OnMap looks for item 60 on the main map and wouldn't do here, since the taken progress
    // continues on the island.
    ASSERT_TRUE(Until("itemParent"));
    EXPECT_EQ(Scene::Name(), "LandActivity701Scene");
    EXPECT_EQ(Gold(), 500);
}

TEST_F(StartTest, GivingUpTheFurtherProgressTakesASecondYes) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    GameData::Instance().playInfo->curExp = 5;
    Play(500);
    Upload();
    Begin("tablet", "GOOGLE");
    // The first answer is taken back, after which the choice is there again and Keep can be tapped
    // anew. The experience of 5 makes the cloud's progress the further one, which is why the
    // question comes.
    Tap(kKeep);
    Tap("QuestionDlg/view/cancelBtn");
    Tap(kKeep);
    Tap("QuestionDlg/view/okBtn");
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
}

TEST_F(StartTest, AProgressThatIsLostComesBackFromTheCloud) {
    const std::string file = folder + "/phone/progress";
    auto change = [&](const char* sql) {
        sqlite3* store = nullptr;
        EXPECT_EQ(sqlite3_open(file.c_str(), &store), SQLITE_OK);
        EXPECT_EQ(sqlite3_exec(store, sql, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(store);
    };
    // The losses follow one another on the same file. Each turn ends with the progress taken back
    // from the cloud, so the next begins with a sound file again.
    std::pair<const char*, std::function<void()>> losses[] = {
        {"nonsense", [&] { WriteFile(file, std::string(9000, 'x')); }},
        {"empty", [&] { WriteFile(file, ""); }},
        {"missing", [&] { std::filesystem::remove(file), std::filesystem::remove(file + ".complete"); }},
        {"another table", [&] { change("ALTER TABLE entries RENAME TO others"); }},
        {"a profile without its contents", [&] { change("UPDATE entries SET value = '{}' WHERE key = 'playInfo'"); }},
        {"an unknown form", [&] {
             std::string bytes;
             ReadFile(file, bytes);
             bytes[47] = 9;
             WriteFile(file, bytes);
         }},
    };
    Begin("phone");
    ASSERT_TRUE(OnMap());
    GameData::Instance().playInfo->curExp = 5;
    Play(500);
    Upload();
    for (const auto& [loss, lose] : losses) {
        SCOPED_TRACE(loss);
        // The game is ended first, as it holds the file open and could write over the damage.
        End();
        lose();
        Begin("phone");
        ASSERT_TRUE(Until(kFound));
        // The question was left open, so this start must ask again instead of settling for the
        // empty progress.
        Begin("phone");
        Tap(kTake);
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), 500);
        Begin("phone");
        ASSERT_TRUE(OnMap()) << "all is well again";
        EXPECT_EQ(Gold(), 500);
    }
}

// Its time would be over: what begins in the future is moved to now.
TEST_F(StartTest, AClockThatIsBehindIsKnownAlsoWhenAnotherGameHoldsTheProgressAtFirst) {
    const int64_t built = Clock::Now() - 30 * Clock::kDay;
    Begin("phone");
    LastSeen::Begin(built);
    ASSERT_TRUE(OnMap());
    const int64_t hired = Clock::Now();
    End();
    sqlite3* other = nullptr;
    EXPECT_EQ(sqlite3_open((folder + "/phone/progress").c_str(), &other), SQLITE_OK);
    // A second connection holds the file for itself, so the game can't read its progress. Closing
    // the connection below ends the transaction and lets the game go on.
    EXPECT_EQ(sqlite3_exec(other, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
    Begin("phone");
    // The clock is set a year before the time given as built. While the file can't be read nothing
    // corrects it; once the progress is there, the time must be near that of the last start,
    // within a minute.
    Clock::SetNow(built - 365 * Clock::kDay);
    LastSeen::Begin(built);
    Frames(90);
    EXPECT_LT(Clock::Now(), built);
    sqlite3_close(other);
    for (int i = 0; i < 90 && !Store::Has("playInfo"); ++i)
        App::Frame(1 / 60.f);
    EXPECT_FALSE(Clock::KnowsTrueTime());
    EXPECT_NEAR(double(Clock::Now()), double(hired), 60);
}

TEST_F(StartTest, WhatAFullDiskHasCostIsOnlyAskedAboutWhereTheCloudHasIt) {
    const std::string file = folder + "/phone/progress";
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(500);
    Upload();
    Play(600);
    End();
    // The copy holds 600 while the cloud has 500, and it is made after End, when nothing writes to
    // the file any more.
    std::filesystem::copy_file(file, folder + "/earlier");
    auto loseTheRest = [&] {
        End();
        std::filesystem::copy_file(folder + "/earlier", file, std::filesystem::copy_options::overwrite_existing);
        // Without this second file the game can't be sure that its progress is whole. At first it
        // has 600 against the cloud's 500, so nothing was lost and nothing is asked. After 700
        // went up, the same 600 lies behind the cloud, and the question must come.
        std::filesystem::remove(file + ".complete");
        Begin("phone");
    };
    loseTheRest();
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 600);
    Play(700);
    Upload();
    loseTheRest();
    EXPECT_TRUE(Until(kFound));
}

TEST_F(StartTest, AnUpdateThatMakesLevelsShorterLeavesNothingToChoose) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    PlayInfo& player = *GameData::Instance().playInfo;
    // Level 8 with 500 of 1800 is what the cloud gets. The next start fits the experience to the
    // level's present need, which lowers it below 500, and that must not look like a progress that
    // fell behind its own copy.
    player.playerLevel = 8;
    player.curExp = 500;
    player.levelNeed = 1800;
    Play(500);
    Upload();
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    EXPECT_LT(GameData::Instance().playInfo->curExp, 500);
    Upload();
    EXPECT_FALSE(Scene::Find(kFound));
}

TEST_F(StartTest, ALostLandIsMentionedBeforeItReplacesTheClouds) {
    const auto& cells = GlobalManager::mainMapCtl().m_openDic;
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Scene::Find<GridManager>()->OpenMapByType(2);
    size_t land = cells.Count();
    Store::SetInt("GuideId", 100);
    Upload();
    // A lone brace can't be read as a land, while the other rows stay whole. When the player keeps
    // this device's progress, the cells are opened again from the areas it still names.
    Store::SetText("OpenMapDic", "{");
    Begin("phone");
    ASSERT_TRUE(Until(kFound));
    EXPECT_FALSE(AreTwoPeoples()) << "both are theirs";
    Tap(kKeep);
    Tap("QuestionDlg/view/okBtn");
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(cells.Count(), land) << "all areas are open again";
}

TEST_F(StartTest, AProgressInTheCloudThatCantBeReadStaysThereAndIsTold) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    Play(500);
    Upload();
    NetManager::playedElsewhere(NetManager::Cloud::Unreadable, nullptr);
    Frames(9 * 60);
    EXPECT_TRUE(Scene::Find("PrefabUITips")) << "it is long";
    // A number stands where the player's data should be. It is answered once, so the later looks
    // into the cloud find the true progress there.
    server->Break("v1/UserGameProgress/index", {.body = R"({"error":0,"data":{"list":[{"scene":{"playInfo":7}}]}})", .times = 1});
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(OnMap());
    Frames(3 * 60);
    constexpr int kNotice = 200;
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(kNotice, LoadingCanvas::kUnreadable));
    // The tablet has something of its own to save now, but it must not replace what it couldn't
    // read: the cloud stays at 500, and the next start offers it.
    Play(3);
    Upload();
    EXPECT_EQ(CloudGold(), 500);
    Begin("tablet", "GOOGLE");
    Take();
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 500);
}

TEST_F(StartTest, AProgressOfANewerGameAsksForTheUpdate) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    SaveElsewhere(GameData::Instance().SetGameServerData(), GameServerData::kRelease + 1);
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(OnMap());
    EXPECT_TRUE(Until("VersionDialog"));
}

TEST_F(StartTest, WhoLeavesBeforeTheyHaveSeenTheirLandSavesItLater) {
    Begin("phone", "GOOGLE");
    for (int i = 0; i < 3000 && Store::Text("loginStatus") != "loginin"; ++i)
        Frames(1);
    App::paused();  // on a busy machine the answer comes late, and the land is there already
    Settle();
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    Play(500);
    Upload();
    EXPECT_EQ(CloudGold(), 500);
}

TEST_F(StartTest, WhoPlaysOfflineBeforeTheChoiceReplacesNothing) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    Play(500);
    Upload();
    // The fault lasts until Mend, so the tablet plays without knowing that there is a progress in
    // the cloud. Its 3 must not go up once the server is back, since the choice is still to come.
    server->Break("v1/UserGameProgress/index", {.status = 500});
    Begin("tablet", "GOOGLE");
    Tap(kOffline);
    ASSERT_TRUE(OnMap());
    Play(3);
    server->Mend();
    Upload();
    EXPECT_EQ(CloudGold(), 500);
    Begin("tablet", "GOOGLE");
    Take();
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 500);
}

TEST_F(StartTest, WhoLeavesTheMapBeforeTheChoiceIsAskedOnTheNextOne) {
    Begin("phone", "GOOGLE");
    Store::SetInt("GuideId", 100);
    ASSERT_TRUE(OnMap());
    Upload();
    DialogManager::Open("SettingDlg");
    // The hook is called by hand with the true document from the cloud while a dialog is open. The
    // question must not push itself before that dialog, and must not be forgotten with the map
    // either.
    NetManager::GetServerDate(
        [](NetResult, const Rec<GameServerData>& document) { NetManager::playedElsewhere(NetManager::Cloud::Other, document); });
    Settle();
    Frames(120);
    ASSERT_EQ(Scene::Find(kFound), nullptr);
    Scene::Load("MainScene");
    Frames(2);
    EXPECT_TRUE(Until(kFound));
}

TEST_F(StartTest, LinkingAnAccountKeepsTheProgressAndIsRewardedOnce) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(500);
    int user = CommondInfo::loginInfo->userid;
    Link();
    Settle();
    EXPECT_EQ(CommondInfo::loginInfo->userid, user);
    EXPECT_EQ(Gold(), 500);
    // Linking brings 100 gems. The same number after the next start shows that they aren't given a
    // second time.
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, 100);
    EXPECT_FALSE(Scene::Find(kFound)) << "the cloud's copy came from here";
    Begin("phone");
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(CommondInfo::GetLoginState(), 2);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, 100);
}

TEST_F(StartTest, WhoLogsOutGoesOnAsAGuestAndFindsTheAccountAgain) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Link();
    int user = CommondInfo::loginInfo->userid;
    Play(500);
    PlayerAccount::LogOut();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(CommondInfo::GetLoginState(), 1);
    EXPECT_NE(CommondInfo::loginInfo->userid, user);
    EXPECT_EQ(Gold(), 500);
    // The guest goes on from 500 to 3 under a new account. Taking the old account's progress must
    // bring back the 500 that was saved at the log-out.
    Play(3);
    PlayerAccount::Bind("GOOGLE");
    Take();
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(CommondInfo::loginInfo->userid, user);
    EXPECT_EQ(Gold(), 500) << "it went to the cloud before the player left";
}

// Two sisters share a phone, and its platform account is the elder's.
TEST_F(StartTest, AGuestsStoryAndTheAccountsAreNeverGivenUpWithoutTwoQuestions) {
    for (bool keeps : {false, true}) {
        SCOPED_TRACE(keeps ? "this device" : "the cloud");
        const std::string device = keeps ? "computer" : "tablet";
        PlayElsewhere(device);
        Begin(device);
        ASSERT_TRUE(OnMap());
        Store::SetInt("GuideId", 100);
        // The account has 5, so 8 is ahead of it and 2 behind. What is given up is thus the lesser
        // progress in both turns, and the second question must come because two people's stories
        // are at stake.
        GameData::Instance().playInfo->curExp = keeps ? 8 : 2;  // the one that stays has come further
        GameData::Instance().playInfo->playerName = "Bea";
        Play(77);
        const int guest = CommondInfo::loginInfo->userid;
        PlayerAccount::Bind("GOOGLE");
        Tap(kBack);
        Frames(60);
        EXPECT_EQ(CommondInfo::GetLoginState(), 1);
        Upload();
        EXPECT_EQ(CommondInfo::loginInfo->userid, guest);
        EXPECT_EQ(CloudGold(), 77) << "the guest plays on, and is saved";

        PlayerAccount::Bind("GOOGLE");
        ASSERT_TRUE(Until(kQuestion));
        // The guest's account fails to let go once. The player must be told and stay a guest,
        // since moving on would leave the story between two accounts.
        server->Break("v1/account/moveOut", {.status = 500, .times = 1});
        Tap(kYes);
        EXPECT_EQ(Tip(), 1930);
        EXPECT_EQ(CommondInfo::GetLoginState(), 1);

        PlayerAccount::Bind("GOOGLE");
        Tap(kYes);
        ASSERT_TRUE(Until(kFound));
        Begin(device);  // killed before the choice
        ASSERT_TRUE(Until(kFound));
        Tap(keeps ? kKeep : kTake);
        ASSERT_TRUE(Until(kQuestion));
        EXPECT_EQ(Scene::Find("QuestionDlg")->At<Label>("view/desc").GetText().ends_with(Texts::Of(92826)), keeps) << "what was bought there";
        Tap(kBack);
        Frames(60);
        // The question was answered with no, so neither side has been given up, and the cloud
        // still has the account's 500.
        EXPECT_EQ(CloudGold(), 500);
        Tap(keeps ? kKeep : kTake);
        Tap(kYes);
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), keeps ? 77 : 500);
        EXPECT_EQ(GameData::Instance().playInfo->playerName, keeps ? "Bea" : "Anna");
        Upload();
        EXPECT_EQ(CloudGold(), keeps ? 77 : 500);
        if (!keeps)
            continue;
        // The cloud now has the 77 that replaced the account's story, while this phone still has
        // 500. It must ask before it takes anything, and when its own story is kept, the other
        // device has to be asked in turn.
        Begin("phone", "GOOGLE");  // the elder's, who hasn't given up anything
        Store::SetInt("GuideId", 100);
        ASSERT_TRUE(Until(kFound));
        EXPECT_TRUE(AreTwoPeoples());
        Tap(kKeep);
        Tap(kYes);
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), 500);
        Upload();
        Begin(device, "guest");
        ASSERT_TRUE(Until(kFound)) << "nor has the younger one";
        EXPECT_TRUE(AreTwoPeoples());
    }
}

// Part of what this device knows may be lost, but nobody forgets for that reason whose account is whose.
TEST_F(StartTest, AfterALossSomebodyElsesAccountIsStillSomebodyElses) {
    for (bool isMet : {true, false}) {
        SCOPED_TRACE(isMet ? "after the guest's own progress was met again" : "before the cloud has answered");
        const std::string device = isMet ? "computer" : "tablet";
        PlayElsewhere(device);
        Begin(device);
        Store::SetInt("GuideId", 100);
        ASSERT_TRUE(OnMap());
        Play(77);
        Upload();
        // A bag that can't be read makes this device's progress a damaged one. In the one turn the
        // cloud answers at the start and the guest's own copy is chosen; in the other the game
        // begins offline and meets the account first.
        Store::SetText("BagDic", "{");
        if (!isMet)
            server->Break("v1/UserGameProgress/index", {.status = 500});
        Begin(device);
        if (isMet) {
            ASSERT_TRUE(Until(kFound));
            EXPECT_FALSE(AreTwoPeoples());
            Keep();
        } else {
            Tap(kOffline);
        }
        ASSERT_TRUE(OnMap());
        PlayerAccount::Bind("GOOGLE");
        Tap(kYes);
        server->Mend();
        // The next look into the cloud may be a while off, so this waits for up to 130 seconds of
        // the game's time.
        ASSERT_TRUE(Until(kFound, 130 * 60));
        EXPECT_TRUE(AreTwoPeoples());
        Tap(kTake);
        EXPECT_TRUE(Until(kQuestion, 60));
    }
}

TEST_F(StartTest, WhoComesBackToTheirAccountIsntAskedWhoseStoryItIs) {
    Begin("phone");
    Store::SetInt("GuideId", 100);
    ASSERT_TRUE(OnMap());
    Link();
    EXPECT_FALSE(Scene::Find(kPlayedBefore));
    // With 500 nothing has changed since the log-out, and the account is simply taken up again.
    // With 3 there is a choice, but between two states of one story. There the first answer is
    // taken back, then this device's side is kept, so the cloud ends with 3.
    for (int gold : {500, 3}) {  // as it was at the log-out, and played on
        Play(500);
        PlayerAccount::LogOut();
        ASSERT_TRUE(Until("prefab_loading"));
        ASSERT_TRUE(OnMap());
        EXPECT_TRUE(Until(kPlayedBefore, 60));
        Play(gold);
        PlayerAccount::Bind("GOOGLE");
        if (gold != 500) {
            Tap(kYes);
            ASSERT_TRUE(Until(kFound));
            EXPECT_FALSE(AreTwoPeoples());
            Tap(kTake);
            Tap(kBack);
            Tap(kKeep);
        }
        Tap(kWelcome);
        EXPECT_FALSE(Scene::Find(kQuestion));
        EXPECT_EQ(CommondInfo::GetLoginState(), 2);
        EXPECT_FALSE(Scene::Find(kPlayedBefore)) << "it would lead to \"Log out\"";
        Upload();
        EXPECT_EQ(CloudGold(), gold);
    }
}

TEST_F(StartTest, WhoLosesTheServerBetweenTwoAccountsPlaysOnAndIsAskedLater) {
    PlayElsewhere();
    Begin("tablet");
    Store::SetInt("GuideId", 100);
    ASSERT_TRUE(OnMap());
    Play(77);
    // The guest's account lets go, but the sign-in to the other one fails. The game goes on with
    // what it has, and 78 must not reach the account before the choice, which comes when the
    // server answers.
    server->Break("v2/token/oauth", {.status = 500});
    PlayerAccount::Bind("GOOGLE");
    Tap(kYes);
    EXPECT_EQ(Tip(), 1930);
    Play(78);
    server->Mend();
    EXPECT_TRUE(Until(kFound, 130 * 60));
    EXPECT_EQ(Gold(), 78);
    EXPECT_EQ(CloudGold(), 500);
}

TEST_F(StartTest, WhoLinksAnAccountWithoutAStoryIsAskedOnce) {
    PlayElsewhere();
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(OnMap());
    // The phone ends the account and with it the story in the cloud. When the tablet is tied to it
    // later there is nothing to choose, so one yes must be enough.
    PlayerAccount::Delete();
    ASSERT_TRUE(Until("prefab_loading"));
    Settle();
    Begin("tablet");
    Store::SetInt("GuideId", 100);
    ASSERT_TRUE(OnMap());
    Play(77);
    server->Break("v1/UserGameProgress/index", {.status = 500});
    PlayerAccount::Bind("GOOGLE");
    Tap(kYes);
    EXPECT_FALSE(Until(kWelcome, 300)) << "the story isn't safe before the cloud answers";
    server->Mend();
    ASSERT_TRUE(Until(kWelcome, 130 * 60));
    EXPECT_EQ(CommondInfo::GetLoginState(), 2);
    Upload();
    EXPECT_EQ(CloudGold(), 77);
}

TEST_F(StartTest, AnotherPlayerBeginsAnewWhenTheProgressIsSafe) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Link();
    Play(500);
    Store::SetText("language", "fy");
    Store::SetFloat("musicVolume", 0);
    // The last upload fails, so the player must not be changed yet: the 500 would exist nowhere
    // else once this device begins anew.
    server->Break("v1/UserGameProgress/add", {.status = 500});
    PlayerAccount::SwitchPlayer();
    EXPECT_EQ(Tip(), 92801);
    EXPECT_EQ(Gold(), 500);
    server->Mend();
    // Something personal is put here to see whether it goes with the player. Language and volume
    // belong to the phone and have to stay.
    CommondInfo::feedBackInfos = {std::make_shared<FeedBackInfo>()};
    ASSERT_TRUE(CommondInfo::activityDic.Has(101));
    // The events can't be fetched for now. An emptied list therefore stays empty long enough to be
    // seen, instead of being filled again by the next answer.
    server->Break("v2/Activity/index", {.status = 500});
    PlayerAccount::SwitchPlayer();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
    EXPECT_TRUE(CommondInfo::activityDic.Empty()) << "their own events wait for the server";
    server->Mend();
    Frames(40 * 60);
    Settle();
    EXPECT_TRUE(CommondInfo::activityDic.Has(101));
    EXPECT_TRUE(CommondInfo::feedBackInfos.empty()) << "nobody reads the letters of others";
    EXPECT_TRUE(Store::Has(PlayerAccount::kPlayedBefore));
    EXPECT_FALSE(Scene::Find(kPlayedBefore)) << "the first lesson has such a button";
    EXPECT_EQ(GameData::Instance().currentLanguage, "fy");
    EXPECT_EQ(GameData::Instance().musicVolume, 0) << "it is the phone that is silent";
    PlayerAccount::Bind("GOOGLE");
    Tap(kTake);
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 500);
}

TEST_F(StartTest, WhoGivesUpWaitingPlaysOnWhateverIsAnsweredLater) {
    constexpr int kLoggedOut = 98900;
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Link();
    Play(500);
    // Both ways of leaving are given up in the same frame they began. Their answers arrive later
    // and must not lead to the loading page.
    for (auto leave : {PlayerAccount::SwitchPlayer, PlayerAccount::Delete}) {
        leave();
        PlayerAccount::GiveUp();
        EXPECT_FALSE(Until("prefab_loading", 300));
        EXPECT_EQ(Gold(), 500);
    }
    Play(500);
    // Two uploads are needed: the first is refused because the account is gone, and after that the
    // second saves under a new one.
    Upload();  // learns that the account has ended
    Upload();
    EXPECT_EQ(CloudGold(), 500) << "also where the account has ended: a new one takes its place";
    EXPECT_EQ(CommondInfo::GetLoginState(), 2);

    // The platform takes five seconds to log out, and the player gives up after one. That can't be
    // undone, so the log-out still ends in a message and in a guest's account.
    static_cast<DesktopDevice*>(Device::Current())->settings.answerSeconds = 5;
    PlayerAccount::LogOut();
    Frames(60);
    PlayerAccount::GiveUp();
    DialogManager::Open("SettingDlg");
    EXPECT_EQ(Tip(), kLoggedOut) << "the platform takes nothing back";
    EXPECT_FALSE(DialogManager::IsOpen("SettingDlg")) << "it offers what a guest would lose everything with";
    EXPECT_FALSE(Until("prefab_loading", 300));
    Play(501);
    Upload();
    EXPECT_EQ(CommondInfo::GetLoginState(), 1);
    EXPECT_EQ(CloudGold(), 501);
}

TEST_F(StartTest, WhoLeavesJustAsAnotherMapOpensHasLeft) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    auto travel = [] {
        BaseDialog::ChangToScene("MainScene");
        return Ref<Object>(Scene::Find("itemParent"));
    };
    // Counts the frames from the call until the old map is gone. The second journey then runs one
    // frame less, so the loading scene is asked for just before the change. App::Frame is used
    // since each single frame matters here.
    int way = 0;
    for (const Ref<Object> map = travel(); map; ++way)
        App::Frame(1 / 60.f);
    ASSERT_TRUE(OnMap());
    travel();
    for (int frame = 1; frame < way; ++frame)
        App::Frame(1 / 60.f);
    ASSERT_EQ(Scene::Name(), "MainScene");
    Scene::Load("LoadingScene");
    App::Frame(1 / 60.f);
    EXPECT_EQ(Scene::Name(), "LoadingScene");
}

TEST_F(StartTest, WhoKeepsThisDevicesProgressInTheFirstLessonMayStillLeaveIt) {
    PlayElsewhere();
    Begin("tablet");
    ASSERT_TRUE(Until("Canvas/guideDlg"));
    PlayerAccount::Bind("GOOGLE");
    Tap(kKeep);
    Tap("QuestionDlg/view/okBtn");
    ASSERT_TRUE(Until(kWelcome));
    Settle();
    // The start after the choice must remember that it was made, or the wish to leave would end in
    // the same question again.
    Begin("tablet");
    ASSERT_TRUE(Until("Canvas/guideDlg"));
    PlayerAccount::SwitchPlayer();
    EXPECT_TRUE(Until("prefab_loading"));
}

TEST_F(StartTest, WhoLeavesWhenAnotherDeviceWasPlayedIsAskedFirst) {
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(OnMap());
    PlayElsewhere();
    // One failed look lets the tablet begin without knowing of the phone's progress. Leaving has
    // to look again, and it finds a story that the tablet has no part in.
    server->Break("v1/UserGameProgress/index", {.status = 500, .times = 1});
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(Until("Canvas/guideDlg"));
    PlayerAccount::SwitchPlayer();
    EXPECT_TRUE(Until(kFound));
}

TEST_F(StartTest, WhoSignsInWhileTheCloudIsSilentGoesOnSavingWhenItAnswers) {
    auto signIn = [this](const char* device) {
        Begin(device);
        Store::SetInt("GuideId", 100);
        ASSERT_TRUE(OnMap());
        server->Break("v1/UserGameProgress/index", {.status = 500});
        PlayerAccount::Bind("GOOGLE");
        // A question comes only where the account belongs to another story: not for the computer,
        // whose account is new, but for the tablet. Hence the short wait without an assertion.
        if (Until(kQuestion, 120))
            Tap(kYes);  // the account is another one's
        Frames(120);
        EXPECT_EQ(CommondInfo::GetLoginState(), 2);
        server->Mend();
        Play(7);
        Upload();
    };
    // With nothing in the cloud, the 7 goes up once it answers. On the tablet the account already
    // has 500, which must stay until the player has chosen.
    signIn("computer");
    EXPECT_EQ(CloudGold(), 7);
    PlayElsewhere();
    signIn("tablet");
    EXPECT_EQ(CloudGold(), 500);
    EXPECT_TRUE(Scene::Find(kFound)) << "there is something to choose";
}

TEST_F(StartTest, ADeletedAccountIsGoneEverywhere) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Link();
    Play(500);
    Upload();
    // With drop the request doesn't get through; with lose it arrives and the answer is lost. The
    // game can't tell the two apart, so in both cases it must keep the progress and say that it
    // failed.
    for (const ApiServer::Fault& fault : {ApiServer::Fault{.drop = true}, {.lose = true}}) {
        server->Break("v1/user/cancelAccount", fault);
        PlayerAccount::Delete();
        EXPECT_EQ(Tip(), 92801);
        EXPECT_EQ(Gold(), 500);
    }
    server->Mend();
    PlayerAccount::Delete();
    Settle();
    Begin("phone");  // killed before it began anew
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
    EXPECT_EQ(CloudGold(), -1);
    EXPECT_FALSE(GameData::Instance().KeptProgress());
}

TEST_F(StartTest, AnAccountThatWasToEndDoesSoThoughThePhoneDiesBeforeTheAnswer) {
    for (const bool arrives : {false, true}) {
        Begin("phone");
        ASSERT_TRUE(OnMap());
        Play(500);
        Upload();
        // The fault hits one request, as it is or after it has done its work. The start that
        // follows has to finish what was begun, whether or not the server has ended the account
        // already.
        server->Break("v1/user/cancelAccount", {.drop = !arrives, .lose = arrives, .times = 1});
        PlayerAccount::Delete();
        Begin("phone");
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), 0);
        EXPECT_EQ(CloudGold(), -1);
    }
    // The next start can fail at two points: at the sign-in, or when it asks again for the end of
    // the account. In both, the player may go on offline with the old story.
    for (const char* away : {"v2/token/oauth", "v1/user/cancelAccount"}) {
        SCOPED_TRACE(away);
        Begin("phone");
        ASSERT_TRUE(OnMap());
        Play(500);
        Upload();
        const int account = CommondInfo::loginInfo->userid;
        server->Break("v1/user/cancelAccount", {.drop = true});
        PlayerAccount::Delete();
        server->Break(away, {.status = 500});
        Begin("phone");
        Tap(kOffline);
        ASSERT_TRUE(OnMap());
        Play(600);
        Upload();
        EXPECT_EQ(Gold(), 600) << "nobody can be told yet";
        EXPECT_NE(CloudGold(), 600) << "and nothing is saved meanwhile";
        server->Mend();
        ASSERT_TRUE(Until("prefab_loading"));
        ASSERT_TRUE(OnMap());
        EXPECT_EQ(Gold(), 0) << "as soon as the server answers";
        EXPECT_NE(CommondInfo::loginInfo->userid, account);
        // Below 0 means that the cloud has nothing yet, and 0 that the new story has been saved
        // already. Both are right, but 500 or 600 would be the old one.
        EXPECT_LE(CloudGold(), 0);
    }
}

TEST_F(StartTest, TwoDevicesShareAnAccountUntilItEnds) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(500);
    Link();
    Upload();
    int user = CommondInfo::loginInfo->userid;
    // The platform knows the player on the tablet too.
    std::filesystem::create_directories(folder + "/tablet");
    std::filesystem::copy(folder + "/phone/accounts", folder + "/tablet/accounts");
    Begin("tablet");
    Tap(kTake);
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 500);
    Play(600);
    Upload();
    EXPECT_EQ(CommondInfo::loginInfo->userid, user);
    EXPECT_EQ(CloudGold(), 600);
    // Leaving the account on the tablet must not end it for the phone, which goes on from 600
    // under the same user below.
    PlayerAccount::LogOut();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(CommondInfo::GetLoginState(), 1);

    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(700);
    Upload();
    EXPECT_EQ(CloudGold(), 700) << "it goes on saving";
    PlayerAccount::Delete();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
    EXPECT_NE(CommondInfo::loginInfo->userid, user);
    EXPECT_EQ(CloudGold(), -1);
}

TEST_F(StartTest, EachDeviceGoesOnFromTheOtherAndAsksOnlyWhereBothWerePlayed) {
    auto begin = [this](const char* device) {
        Begin(device, "GOOGLE");
        Store::SetInt("GuideId", 100);
    };
    // Expects the map without a question. If the choice came up, the map wouldn't be reached and
    // the assertion would fail.
    auto goesOnWith = [&](const char* device, int gold) {
        begin(device);
        ASSERT_TRUE(OnMap()) << device;
        EXPECT_EQ(Gold(), gold) << device;
    };
    begin("phone");
    ASSERT_TRUE(OnMap());
    SoundManager::TurnMusic();
    Play(100);
    Upload();
    const std::string older = GameData::Instance().SetGameServerData();
    begin("tablet");
    Tap(kTake);
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(GameData::Instance().musicVolume, 0);
    SoundManager::TurnMusic();  // from now on each has its own volume
    // An evening in the zoo: level and experience stay as they are.
    Play(500);
    Upload();
    goesOnWith("phone", 500);
    EXPECT_EQ(GameData::Instance().musicVolume, 0);
    EXPECT_EQ(Tip(), 0);
    Play(400);
    // The 400 arrives, but the phone isn't told. When it meets the 300 that the tablet made out of
    // it, it must recognise its own progress in there and not ask.
    server->Break("v1/UserGameProgress/add", {.lose = true, .times = 1});
    Upload();  // and the game ends before it hears that it has arrived
    goesOnWith("tablet", 400);
    Play(300);
    Upload();
    goesOnWith("phone", 300);

    // Both are played, one without the server. What the player keeps then counts on both.
    server->Break("v1/UserGameProgress/add", {.status = 500});
    // From here the two part: the phone has 200 that can't go up, and the tablet goes from 300 to
    // 800. Neither contains the other, so the phone has to ask.
    Play(200);
    Upload();
    server->Mend();
    goesOnWith("tablet", 300);
    Play(800);
    Upload();
    begin("phone");
    ASSERT_TRUE(Until(kFound));
    EXPECT_EQ(CloudGold(), 800) << "nothing is saved before the choice";
    Keep();
    ASSERT_TRUE(OnMap());
    Upload();
    EXPECT_EQ(CloudGold(), 200);
    goesOnWith("tablet", 200);
    Upload();
    EXPECT_EQ(CloudGold(), 200);

    // An older progress that support has offered is a choice, too. The offer stands until that is here.
    auto offer = [&](const char* code) {
        // Builds the offer by hand from the text saved at 100 gold, under a code by which Received
        // can later tell whether it was used up.
        GameData::Instance().reloadInfo = std::make_shared<EmailRewardInfo>();
        GameData::Instance().reloadInfo->receive_code = code;
        GameData::Instance().reloadInfo->scene = older;
        DialogManager::Call("OpenReloadDlg");
    };
    offer("declined");
    Tap("ReloadDlg/view/noReload");
    EXPECT_TRUE(GameData::Instance().reloadInfo) << "it would be gone for good";
    EXPECT_EQ(Scene::Find("QuestionDlg/view/okBtn")->Get<Image>()->PictureName(), "skin/btn_red");
    Tap("QuestionDlg/view/okBtn");
    Frames(30);
    EXPECT_TRUE(Received::Has(Received::Mails, "declined"));
    EXPECT_FALSE(GameData::Instance().reloadInfo);
    EXPECT_EQ(Gold(), 200) << "nothing is taken back";
    Frames(60);
    offer("older");
    Tap("ReloadDlg/view/reload");
    Tap("QuestionDlg/view/okBtn");
    ASSERT_TRUE(Until("prefab_loading"));
    // The offer isn't marked as received until the older progress stands on the map. Marked
    // earlier, it would be gone if the game ended while loading.
    EXPECT_FALSE(Received::Has(Received::Mails, "older"));
    ASSERT_TRUE(OnMap());
    EXPECT_TRUE(Received::Has(Received::Mails, "older"));
    Upload();
    EXPECT_FALSE(Scene::Find(kFound));
    EXPECT_EQ(CloudGold(), 100);
    goesOnWith("phone", 100);
}

// A device that wakes up finds out, too.
TEST_F(StartTest, WhoComesBackToADeviceThatHasRestedGoesOnWithWhatTheyPlayedElsewhere) {
    Begin("tablet", "GOOGLE");
    Store::SetInt("GuideId", 100);
    ASSERT_TRUE(OnMap());
    Play(100);
    Upload();
    // The text is searched for exactly as it is written, with the comma, which works because Play
    // has just set the gold to 100. The result is the same story, further on.
    std::string scene = Replace(GameData::Instance().SetGameServerData(), "\"gold\":100,", "\"gold\":700,");
    SaveElsewhere(scene, GameServerData::kRelease);
    ASSERT_EQ(CloudGold(), 700);
    // The tablet has nothing that the cloud lacks, so on its return it may take the 700 at once,
    // without a question.
    App::paused();
    App::resumed();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 700);
}

// What each device has seen of the story is a row of numbers. A row is only ever replaced by a longer one that begins with it, here
// and in the cloud, unless the player has given it up in a question.
TEST_F(StartTest, WhateverHappensNothingPlayedIsReplacedUnasked) {
    // The same seed gives the same course again. Failures name seed, round and device, so one of
    // them can be played once more.
    const int rounds = Setting("ROUNDS", 25);
    const int seed = Setting("SEED", 1);
    std::mt19937 dice(static_cast<unsigned>(seed));
    auto throws = [&](int sides) { return int(dice() % unsigned(sides)); };
    auto story = [] { return Store::Text("someStory"); };
    auto cloud = [this] {
        std::string found;
        NetManager::GetServerDate([&](NetResult, const Rec<GameServerData>& document) {
            const std::string& text = document ? document->Text() : "";
            // The key with its quotes and the colon has 13 characters, so the row begins at at +
            // 13 and ends at the next quote. The rows are made of digits and points, so no quote
            // can occur within them.
            if (size_t at = text.find("\"someStory\":\""); at != text.npos)
                found = text.substr(at + 13, text.find('"', at + 13) - at - 13);
        });
        Settle();
        return found;
    };
    std::map<std::string, std::string> stories;
    std::vector<std::string> givenUp;
    // Take "1.2." as the row before. "1.2.5." continues it, so nothing is lost. "1.4." doesn't,
    // and is a loss unless the player has given up a row that begins with "1.2.", such as
    // "1.2.3.".
    auto isLost = [&](const std::string& before, const std::string& now) {
        return !now.starts_with(before) && std::ranges::none_of(givenUp, [&](const auto& one) { return one.starts_with(before); });
    };
    std::string saved;
    int questions = 0;
    for (int round = 0, moves = 0; round < rounds; ++round) {
        const std::string device = std::array{"phone", "tablet", "computer"}[size_t(throws(3))];
        SCOPED_TRACE("seed " + ToText(seed) + ", round " + ToText(round) + ", " + device);
        const std::string path = throws(2) ? "v1/UserGameProgress/add" : "v1/UserGameProgress/index";
        using Fault = ApiServer::Fault;
        const Fault faults[] = {{.status = 500}, {.drop = true}, {.lose = true}};
        if (throws(3) == 0)
            server->Break(path, faults[throws(3)]);
        Begin(device, "GOOGLE");
        // Moves the clock by -6, -3, 0, 3 or 6 days, so a device's idea of the time can't decide
        // which progress is the later one.
        Clock::Shift((throws(5) - 2) * 3 * Clock::kDay);
        Store::SetInt("GuideId", 100);
        for (int i = 0; i < 3000 && !Scene::Find("itemParent/item60"); ++i) {
            if (Scene::Find(kTrouble))
                Tap(kOffline);
            if (Scene::Find(kFound)) {
                ++questions;
                const bool keeps = throws(2);
                // Keeping gives up the cloud's row and taking gives up this device's. It has to be
                // noted before the tap, as afterwards it can't be read any more.
                givenUp.push_back(keeps ? cloud() : story());
                keeps ? Keep() : Take();
            }
            Frames(1);
        }
        ASSERT_TRUE(OnMap());
        EXPECT_FALSE(isLost(stories[device], story())) << stories[device] << " became " << story();
        for (int evening = throws(4); evening > 0; --evening) {
            // moves counts through all the rounds, so no number is used twice. Two rows that have
            // parted can't become alike by chance.
            Store::SetText("someStory", story() + ToText(++moves) + ".");
            Play(moves);
            const std::string played = story();
            if (throws(2))
                Upload();
            // An upload may find something newer in the cloud while the map is open. Even then
            // what was just played must still be there.
            EXPECT_FALSE(isLost(played, story())) << played << " became " << story() << " on the map";
            if (throws(4) == 0)
                server->Mend();
        }
        if (throws(2)) {
            App::quitting();
            Settle();
        }
        // The faults end before the cloud is asked, or its silence would look like an empty row
        // and thus like a loss.
        server->Mend();
        stories[device] = story();
        const std::string now = cloud();
        EXPECT_FALSE(isLost(saved, now)) << "in the cloud " << saved << " became " << now;
        saved = now;
    }
    // Without a single question the choice itself would have gone untested, and the run would
    // prove little.
    EXPECT_GT(questions, 0);
    std::printf("%d questions in %d starts\n", questions, rounds);
}

TEST_F(StartTest, AFailedSignInLeavesTheGameAsItWas) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Play(500);
    static_cast<DesktopDevice*>(Device::Current())->settings.binding = "fail";
    PlayerAccount::Bind("GOOGLE");
    EXPECT_EQ(Tip(), 1930);
    EXPECT_EQ(CommondInfo::GetLoginState(), 1);
    Upload();
    EXPECT_EQ(CloudGold(), 500);
}

TEST_F(StartTest, WhoTiesTheirAccountIsWelcomedThoughTheServerMissesIt) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Settle();
    int gems = GameData::Instance().playInfo->zuanShi;
    server->Break("v2/token/oauth", {.status = 500, .times = 1});
    Link();
    Settle();
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + 100);

    Begin("tablet");
    ASSERT_TRUE(OnMap());
    Settle();
    // This time the server stays away for the whole start. The welcome must come regardless, while
    // the gems wait until the sign-in succeeds.
    server->Break("v2/token/oauth", {.status = 500});
    Begin("tablet");
    Tap(kOffline);
    ASSERT_TRUE(OnMap());
    Link();
    server->Mend();
    Frames(40 * 60);
    Settle();
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + 100) << "as soon as the server answers";
}

// A loss of power takes back what the disk hasn't settled, and the server says each of these only once.
TEST_F(StartTest, TheServerHearsOfNothingThatTheDiskMayForget) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Upload();
    // A path of the server together with the call that leads to it. An answer that is given once
    // must not be fetched before the disk can keep it.
    const std::pair<const char*, std::function<void()>> kAsks[] = {
        {"v1/user/isFirstLogin", [] {
            NetManager::LoginJudgeFirst();
            NetManager::RequestFacts();
        }},
        {"v1/user/receivedAward", [] {
            NetManager::SendReciveEmail("sorry");
            NetManager::SendGetRewardEmail([](const auto&) {}, false);
        }},
        {"v1/user/receivedWords", [] { NetManager::ClickExchangEvent("ONCEUPONATIME", [](const auto&, int) {}); }},
        {"v1/UserGameProgress/add", [] {
            Play(77);
            NetManager::UpGameDataToServer({}, true);
        }},
    };
    for (const auto& [path, ask] : kAsks) {
        SCOPED_TRACE(path);
        std::atomic<bool> isAsked = false;
        // The award has to be on offer in every turn, as the request that fetches it isn't sent
        // otherwise.
        server->Break("v1/user/getUnreceivedAward", {.body = R"({"error":0,"data":{"is_unreceived":1,"receive_code":"sorry"}})", .times = 1});
        server->Break(path, {.waits = [&](bool) { isAsked = true; }});
        {
            // While this object lives the disk settles nothing. The request must wait for its
            // whole scope and go out soon after it.
            SlowDisk slow;
            ask();
            FramesWithoutDisk();
            EXPECT_FALSE(Store::Settled()) << "no frame has waited for it";
            EXPECT_FALSE(isAsked);
        }
        Settle();
        EXPECT_TRUE(isAsked);
        // The fault holds a reference to isAsked, which ends with this turn, so it has to be taken
        // back here.
        server->Mend();
    }
}

TEST_F(StartTest, ASaveThatWaitsForTheDiskLeavesWithThePlayerAndNeverWithAnotherStory) {
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Upload();
    std::atomic<int> saves = 0;
    // Adds 1 only when it is called with isDone set, so it counts the saves that are through and
    // not those that have just begun.
    server->Break("v1/UserGameProgress/add", {.waits = [&](bool isDone) { saves += isDone; }});
    auto save = [](int gold) {
        Play(gold);
        NetManager::UpGameDataToServer({}, true);
    };
    {
        SlowDisk slow;
        save(77);
        FramesWithoutDisk();
        EXPECT_EQ(saves, 0);
        App::paused();  // no frame comes any more
        // Without frames nobody would notice that the disk is done. Whoever leaves has no time for
        // that, so the save goes out now, within five seconds at most.
        NetManager::Finish(5);
        EXPECT_EQ(saves, 1);
    }
    Settle();
    EXPECT_EQ(CloudGold(), 77);
    {
        SlowDisk slow;
        save(78);
        FramesWithoutDisk();
        // Another story takes the place of the one whose save still waits. Sent now, the 78 would
        // be written over that other story, so it has to be dropped, and the count stays at 1.
        CloudNotes::GoOnFrom("theirs", 0, false);
    }
    Settle();
    EXPECT_EQ(saves, 1);
    save(79);
    CloudNotes::GoOnFrom("hers", 0, false);  // while the save is still being prepared
    Settle();
    EXPECT_EQ(saves, 1);
}

TEST_F(StartTest, WhatWasBoughtWhenTheGameEndedIsGrantedAtTheNextStart) {
    // The function stays registered beyond this test, so the counter is static and not local. It
    // is set to 0 for the case that the test runs again in the same process.
    static int s_lamps;
    s_lamps = 0;
    Purchases::AddGoods("lamps", [](const std::string& count) { s_lamps += ToInt(count); });
    Begin("phone");
    ASSERT_TRUE(OnMap());
    static_cast<DesktopDevice*>(Device::Current())->settings.purchases = "silent";
    Purchases::Buy("4.99", "lamps", "3");
    Frames(60);
    EXPECT_EQ(s_lamps, 0);
    // The first start hears of the purchase and grants 3. The second must stay at 3, which shows
    // that it isn't granted again.
    for (int start = 0; start < 2; ++start) {
        Begin("phone");
        ASSERT_TRUE(OnMap());
        Frames(60);
        Settle();
        EXPECT_EQ(s_lamps, 3);
    }
}

TEST_F(StartTest, WhatIsOnItsWayWhenAnAccountEndsComesToTheNextStory) {
    static int s_kites;
    s_kites = 0;
    Purchases::AddGoods("kites", [](const std::string& count) { s_kites += ToInt(count); });
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Link();
    Play(5);
    PlayerAccount::LogOut();  // the story goes on with another account
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    // The store takes the order but doesn't tell the game, as if it had ended in between. Begin
    // makes a new device without this setting, so the news comes at the next start.
    static_cast<DesktopDevice*>(Device::Current())->settings.purchases = "silent";
    Purchases::Buy("4.99", "kites", "3");
    Frames(60);
    PlayerAccount::Delete();
    ASSERT_TRUE(Until("prefab_loading"));
    ASSERT_TRUE(OnMap());
    EXPECT_EQ(Gold(), 0);
    EXPECT_EQ(s_kites, 0);
    Begin("phone");
    ASSERT_TRUE(OnMap());
    Frames(120);
    Settle();
    EXPECT_EQ(s_kites, 3);
}

// The store, or the server, may answer when the progress is there and the map isn't.
TEST_F(StartTest, WhatIsHeardOfAPurchaseWhileTheMapLoadsIsntForgotten) {
    static int s_lanterns;
    s_lanterns = 0;
    Purchases::AddGoods("lanterns", [](const std::string& count) { s_lanterns += ToInt(count); });
    auto store = [] { return &static_cast<DesktopDevice*>(Device::Current())->settings; };
    Begin("phone");
    {
        Living buyer;
        store()->purchaseSeconds = 0;
        // The purchase is made at the moment the game's data is ready and is answered at once,
        // before the map stands. The hook belongs to buyer and ends with the block, so the later
        // start doesn't buy again.
        Hooks::gameReady.Add(1, &buyer, [] { Purchases::Buy("4.99", "lanterns", "1"); });
        ASSERT_TRUE(OnMap());
    }
    Frames(120);
    Settle();
    EXPECT_EQ(s_lanterns, 1);
    store()->purchases = "silent";
    Purchases::Buy("4.99", "lanterns", "2");
    // The start gets stuck at the sign-in, so the news of the second purchase comes while there is
    // no map. Its 2 lanterns and the 1 from before make the 3 expected below.
    server->Break("v2/token/oauth", {.status = 500});
    Begin("phone");
    ASSERT_TRUE(Until(kTrouble));
    server->Mend();
    Tap(kOffline);
    ASSERT_TRUE(OnMap());
    Frames(120);
    Settle();
    EXPECT_EQ(s_lanterns, 3);
}

TEST_F(StartTest, WhatAGuestHasBoughtFollowsIntoTheirAccountWhicheverProgressGoesOn) {
    auto energy = [] { return GameData::Instance().playInfo->nengLiang; };
    Purchases::AddGoods("energy", [](const std::string& count) {
        GameData::Instance().playInfo->nengLiang += ToInt(count);
        GameData::Instance().playInfo.Save();
    });
    for (const auto& [device, choice] : {std::pair("tablet", kKeep), {"computer", kTake}}) {
        SCOPED_TRACE(device);
        if (choice == kTake) {
            // The phone takes over what the tablet has saved, with its 110 energy, so that
            // PlayElsewhere then plays on from there.
            Begin("phone", "GOOGLE");
            Take();  // the tablet's progress
            ASSERT_TRUE(OnMap());
        }
        PlayElsewhere(device);
        Begin(device);
        ASSERT_TRUE(OnMap());
        Purchases::Buy("1.99", "energy", "10");
        Frames(120);
        Settle();
        // On the tablet the guest's progress is kept: 10 at first, then 110 with the 100 the store
        // had been silent about. On the computer the account's progress with 110 is taken, and the
        // guest's purchases follow: 120 at first, then 220.
        int before = choice == kKeep ? 0 : 110;  // the tablet's purchases are the player's, too
        ASSERT_EQ(energy(), 10);
        static_cast<DesktopDevice*>(Device::Current())->settings.purchases = "silent";
        Purchases::Buy("4.99", "energy", "100");
        Frames(60);
        PlayerAccount::Bind("GOOGLE");
        Tap(choice);
        if (choice == kKeep)
            Tap("QuestionDlg/view/okBtn");
        // Start 0 is the one that the choice itself has led to. The next one hears of the silent
        // purchase, and the last shows that it isn't granted twice.
        for (int start = 0; start < 3; ++start) {
            ASSERT_TRUE(OnMap());
            Frames(180);
            Settle();
            EXPECT_EQ(energy(), before + (start == 0 ? 10 : 110)) << "start " << start;
            Begin(device);
        }
    }
}
