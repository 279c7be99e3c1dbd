/*
 * Runs the way from LoadingScene to the map against a server with a database in a temporary
 * folder. Begin serves as first start and as restart: it calls End, which drops what the game
 * holds in memory, and opens the app on the store of the named device. Progress can therefore pass
 * from one start to the next only through that store or the server. Play leaves an amount of gold
 * by which the next start shows whose progress was loaded.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "device/DesktopDevice.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/net/NetManager.h"
#include "server/ApiServer.h"

// Starts the game on devices of its own against a server of its own.
class StartTest : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp writes the real name over the X's, so this has to be an array that can be
        // changed.
        char name[] = "/tmp/fablemere-XXXXXX";
        folder = mkdtemp(name);
        server = std::make_unique<ApiServer>();
        ASSERT_TRUE(server->Start({.database = folder + "/server.db", .content = "content/server", .appkey = "k", .appSecret = "s", .platformSecret = "p"}));
    }
    void TearDown() override {
        // The game ends while its server is still there, and the server before its database is
        // deleted.
        End();
        server = nullptr;
        std::filesystem::remove_all(folder);
    }
    // The process ends, and with it all that isn't saved.
    void End() {
        App::Close();
        // The callback that Begin sets for each frame uses the current device, so the app closes
        // before the device is taken away.
        Device::Use(nullptr);
        GameModelManager::Reset();
        // These are static and would carry the last login into the next start within the same
        // process.
        CommondInfo::loginInfo = nullptr;
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::serverData = nullptr;
        CommondInfo::servertime = 0;
        CommondInfo::isLoginCover = CommondInfo::isLoginOut = false;
        CommondInfo::isLoginFoundOpen = true;
    }
    void Begin(const std::string& device, const std::string& signIn = "guest") {
        End();
        Clock::Reset();
        std::string own = folder + "/" + device;
        std::filesystem::create_directories(own);
        ASSERT_TRUE(App::Open({.content = "content", .assets = ASSETS, .store = own + "/progress", .headless = true, .plain = true, .blind = true}));
        DesktopSettings settings;
        settings.folder = signIn == "guest" ? own : folder;  // a bound account is the same on every device
        settings.signIn = signIn;
        settings.platformSecret = "p";
        Device::Use(std::make_unique<DesktopDevice>(settings));
        App::EachFrame([] { Device::Current()->Step(); });
        NetManager::SetServer(server->Address(), "k", "s");
        // Comes last, since the scene starts the login: store, device and server address have to
        // be in place by then.
        Scene::Load("LoadingScene");
    }
    // Returns as soon as the object is there. 3000 frames are 50 seconds of the game's time, after
    // which it gives up with false.
    static bool Until(const char* path, int frames = 3000) {
        for (int i = 0; i < frames; ++i) {
            if (Scene::Find(path))
                return true;
            App::Frame(1 / 60.f);
            // Answers of the server take real time, the game's own doesn't.
            if (Http::Running())
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    static void Tap(const char* path) {
        // Somewhat more than three seconds, so that a dialog that slides in has come to rest
        // before its button's place is read.
        for (int i = 0; i < 200; ++i)
            App::Frame(1 / 60.f);
        Object* button = Scene::Find(path);
        ASSERT_NE(button, nullptr) << path;
        Input::Press(0, View::ToScreen(button->Position()));
        App::Frame(1 / 60.f);
        Input::Release(0);
        App::Frame(1 / 60.f);
    }
    static void Play(int gold) {
        // Saved and flushed at once, because a Begin may follow directly and finds only what was
        // stored.
        GameData::Instance().playInfo->gold = gold;
        GameData::Instance().playInfo.Save();
        Store::Flush();
    }
    std::string folder;
    std::unique_ptr<ApiServer> server;
};

TEST_F(StartTest, TheFirstStartAndEveryOtherLeadToTheMap) {
    Begin("phone");
    ASSERT_TRUE(Until("itemParent/item60"));
    EXPECT_EQ(GameData::Instance().playInfo->gold, 0);
    // The token must not be readable in the stored login, so finding no match is what passes.
    EXPECT_EQ(Store::Text("loginInfo").find(CommondInfo::loginInfo->accesstoken), std::string::npos);
    Play(77);
    Begin("phone");
    ASSERT_TRUE(Until("itemParent/item60"));
    EXPECT_EQ(GameData::Instance().playInfo->gold, 77);
}

TEST_F(StartTest, WithoutAServerTheProgressIsThereAllTheSame) {
    Begin("phone");
    ASSERT_TRUE(Until("itemParent/item60"));
    Play(77);
    // An error status, a lost connection and an answer that isn't JSON must all end at the same
    // dialog, with the map not loaded behind it.
    for (const ApiServer::Fault& fault : {ApiServer::Fault{.status = 500}, ApiServer::Fault{.drop = true}, ApiServer::Fault{.body = "<html>"}}) {
        server->Break("v2/token/oauth", fault);
        Begin("phone");
        ASSERT_TRUE(Until("trouble"));
        EXPECT_EQ(Scene::Find("itemParent"), nullptr);
        Tap("trouble/view/offlineBtn");
        ASSERT_TRUE(Until("itemParent/item60"));
        EXPECT_EQ(GameData::Instance().playInfo->gold, 77);
    }
    // The last fault stays in force until Mend, so this start fails as well. Retry then has to
    // work from the dialog, without another start.
    Begin("phone");
    ASSERT_TRUE(Until("trouble"));
    server->Mend();
    Tap("trouble/view/retryBtn");
    ASSERT_TRUE(Until("itemParent/item60"));
    EXPECT_NE(CommondInfo::loginInfo->accesstoken, "");
}

TEST_F(StartTest, AnotherDeviceMayTakeTheCloudsProgressOrKeepItsOwn) {
    Begin("phone", "GOOGLE");
    ASSERT_TRUE(Until("itemParent/item60"));
    Play(500);
    NetManager::UpGameDataToServer();
    // Looks for a name that doesn't exist, one frame at a time, just to keep frames and requests
    // going until the upload is through.
    while (Http::Running())
        Until("nothing", 1);

    // The tablet has an empty store of its own but shares the account's folder with the phone, so
    // the server knows of progress that this device hasn't got.
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(Until("found"));
    EXPECT_EQ(Scene::Find("itemParent"), nullptr);
    // Closed without a choice: it is asked again.
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(Until("found"));
    Tap("found/view/takeBtn");
    ASSERT_TRUE(Until("itemParent/item60"));
    EXPECT_EQ(GameData::Instance().playInfo->gold, 500);
    Begin("tablet", "GOOGLE");
    ASSERT_TRUE(Until("itemParent/item60")) << "and not asked a third time";
    EXPECT_EQ(GameData::Instance().playInfo->gold, 500);

    // A third device with nothing stored: keeping its own progress means starting with no gold,
    // though the cloud has 500.
    Begin("computer", "GOOGLE");
    ASSERT_TRUE(Until("found"));
    Tap("found/view/keepBtn");
    ASSERT_TRUE(Until("itemParent/item60"));
    EXPECT_EQ(GameData::Instance().playInfo->gold, 0);
}
