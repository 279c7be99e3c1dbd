#include "game/net/AdManager.h"

#include <gtest/gtest.h>

#include "device/Device.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/net/Platfrom.h"

namespace {
// A phone that writes down what it is asked, and answers when the test says so.
class FakeDevice : public Device {
public:
    std::string Call(const std::string& method, const Texts& arguments) override {
        calls.push_back(Join({method, Join(arguments, " ")}, arguments.empty() ? "" : " "));
        return method == "getLanguage" ? language : "";
    }
    void Report(const std::string& event, const Pairs& pairs) override {
        calls.push_back(event + " " + pairs.at(0).second);
    }
    void Step() override {}
    using Device::Answer;
    int Count(const std::string& begin) const {
        return int(std::ranges::count_if(calls, [&](const auto& call) { return call.starts_with(begin); }));
    }
    std::vector<std::string> calls;
    std::string language = "en";
};

class AdManagerTest : public testing::Test, public Living {
protected:
    void SetUp() override {
        SetFolders("content", ASSETS);
        GameModelManager::Reset();
        GameModelManager::Instance().InitExcleRead();
        Store::Open("");
        Store::DeleteAll();
        GameData::Instance().ReadLocalData();
        auto own = std::make_unique<FakeDevice>();
        device = own.get();
        Device::Use(std::move(own));
        AdManager::Listen();
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(VEKUserInfo{"7", "Anna"});
        CommondInfo::isLoginFoundOpen = false;  // nothing is uploaded here
        EventManager::addEventListener(EventType::SHOWTOPMASKEVENT, {this, &AdManagerTest::Cover});
        AdManager::AddGoods("lamp", [](const std::string& data) { granted += data; });
        granted.clear();
    }
    void TearDown() override {
        EventManager::removeEventListener(EventType::SHOWTOPMASKEVENT, {this, &AdManagerTest::Cover});
        Device::Use(nullptr);
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::isLoginFoundOpen = true;
        CommondInfo::NameScene = "";
        GameModelManager::Reset();
    }
    AdManager::Action Note(const std::string& what) {
        return [this, what] { notes += what; };
    }
    void Cover(const EventData& event) { covered = event.data.To<bool>(); }
    FakeDevice* device = nullptr;
    bool covered = false;
    static inline std::string granted;  // the lamps, by what their buyers passed along
    std::string notes;
};
}

TEST_F(AdManagerTest, APurchaseIsGrantedOnce) {
    AdManager::BuyAndroidDiamond("no such thing", "lamp", "x");
    AdManager::BuyAndroidDiamond("4.99", "no such goods", "x");
    EXPECT_EQ(device->Count("shopBuyRequest"), 0);
    EXPECT_FALSE(covered);

    AdManager::BuyAndroidDiamond("4.99", "lamp", "a", Note("a"));
    EXPECT_TRUE(covered);
    EXPECT_NE(device->calls.back().find(R"("productId":"4.99")"), std::string::npos);
    EXPECT_NE(device->calls.back().find(R"("amount":4.99)"), std::string::npos) << device->calls.back();
    device->Answer("androidPurchaseSuccessful", "0");
    EXPECT_FALSE(covered);
    EXPECT_EQ(granted + notes, "");

    AdManager::BuyAndroidDiamond("4.99", "lamp", "b", Note("b"));
    for (int i = 0; i < 2; ++i)
        device->Answer("androidPurchaseSuccessful", "1");
    EXPECT_EQ(granted + notes, "bb");
    EXPECT_EQ(device->Count("BuryingPoint 930"), 2);
    EXPECT_EQ(device->Count("first_purchase 4.99"), 1);
}

TEST_F(AdManagerTest, APurchaseOutlivesTheGame) {
    AdManager::BuyAndroidDiamond("4.99", "lamp", "a", Note("a"));
    AdManager::Listen();  // as the next start does
    Scene::Load("LoadingScene");
    Scene::RunRemovals();
    device->Answer("purchaseSuccessful", "");
    EXPECT_EQ(granted, "") << "its player isn't there yet";
    for (int i = 0; i < 2; ++i)
        GameData::Instance().initGameData();
    Scene::Clear();
    EXPECT_EQ(granted + notes, "a");
    EXPECT_EQ(device->Count("first_purchase 4.99"), 1);
}

TEST_F(AdManagerTest, VideosRewardAndThePassSparesThem) {
    int pass = 0;
    Living listener;
    AdManager::noAdsPass.Add(1, &listener, [&] { return pass; });
    AdManager::offerNoAdsPass.Add(1, &listener, [&](AdManager::Action bought, AdManager::Action closed) {
        notes += "offer ";
        (pass == 2 ? bought : closed)();
    });
    Hooks::showTip.Add(1, &listener, [&](int text) { notes += ToText(text) + " "; });
    struct Case {
        int pass;
        const char *scene, *answer, *notes;
        int videos;
    };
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
        EXPECT_EQ(device->Count("BuryingPoint 85"), row.videos);
    }
}

TEST_F(AdManagerTest, TheDevicesLanguageCountsUntilThePlayerChooses) {
    for (auto [code, language] : {std::pair("ja", "ry"), {"zh", "cn"}, {"de", "dy"}, {"pt", "pt"}}) {
        Store::Delete("language");
        device->language = code;
        AdManager::SetDefaultLanguage(Note("."));
        EXPECT_EQ(GameData::Instance().currentLanguage, language);
    }
    device->Answer("LanguageInit", "ja");
    EXPECT_EQ(GameData::Instance().currentLanguage, "ry") << "it may take a moment to know";
    Store::SetText("language", "fy");
    AdManager::SetDefaultLanguage(Note("."));
    device->Answer("LanguageInit", "ja");
    EXPECT_EQ(GameData::Instance().currentLanguage, "fy");
    EXPECT_EQ(notes, ".....");
}

TEST_F(AdManagerTest, AnswersReachWhoWaits) {
    AdManager::TouristsNativeLogin(Note("identity "));
    device->Answer("TouristsNativeLoginSuccessCall", R"({"uuid":""})");
    device->Answer("TouristsNativeLoginSuccessCall", "nonsense");
    EXPECT_EQ(notes, "");
    for (int i = 0; i < 2; ++i)
        device->Answer("TouristsNativeLoginSuccessCall", R"({"uuid":"u1"})");
    EXPECT_EQ(notes, "identity ");

    AdManager::VekLoginGame([&](const Rec<VEKUserInfo>& user) { notes += user->id; },
                            [&](const std::string& code) { notes += "!" + code; });
    device->Answer("VekLoginFail", "12");
    device->Answer("LoginCallBack", "{");
    device->Answer("LoginCallBack", R"({"id":"9"})");
    EXPECT_EQ(notes, "identity !12!9");

    GameData::Instance().isOpenNotice = 1;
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
