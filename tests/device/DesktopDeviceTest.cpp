/*
 * Drives a DesktopDevice by its calls and compares what it sends back, now and after a restart.
 * The receiver appends each callback to heard; After moves the clock, lets the device step and
 * hands over what was heard, emptying it, so that no callback counts twice. Ask is a call followed
 * by ten such seconds, and Account picks out of such an answer who is signed in. Restart puts a
 * new device on the same folder, which shows what outlives the old one.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "device/DesktopDevice.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "tests/TempFolder.h"

namespace {
class DesktopDeviceTest : public testing::Test {
protected:
    // The clock is shared, so what earlier tests stepped is taken back. The settings must be
    // complete before Restart builds the device from them.
    void SetUp() override {
        Clock::Reset();
        settings.folder = folder;
        settings.platformSecret = "platform";
        Restart();
    }
    void Restart() {
        device = std::make_unique<DesktopDevice>(settings);
        device->SetReceiver([this](const std::string& method, const std::string& argument) {
            heard += method + "(" + argument + ") ";
        });
    }
    std::string After(float seconds) {
        Clock::Step(seconds);
        device->Step();
        return std::exchange(heard, "");
    }
    std::string Ask(const std::string& method, const Device::Texts& arguments = {}) {
        device->Call(method, arguments);
        return After(10);
    }
    // Who is signed in, with the platform of a bound account.
    std::string Account() {
        std::string answer = Ask("VekLoginGame");
        // 6 and 12 are the lengths of the searched texts, so each index is where a value begins.
        // An id of guest-7 gives "guest-7 " without a platform, space included, and "guest-7
        // GOOGLE" once bound.
        size_t id = answer.find("\"id\":\"") + 6, platform = answer.find("\"platform\":\"") + 12;
        return answer.substr(id, answer.find('"', id) - id) + " "
               + answer.substr(platform, answer.find('"', platform) - platform);
    }

    // own comes first, as folder copies its path, and device last: members are destroyed in
    // reverse, so the device is gone before its folder is removed.
    TempFolder own;
    std::string folder = own.path, heard;
    DesktopSettings settings;
    std::unique_ptr<DesktopDevice> device;
};
}

TEST_F(DesktopDeviceTest, AnswersLaterAsItsSettingsSay) {
    int warnings = WarningCount();
    struct Case { const char *settings, *method, *answer; };
    for (const Case& c : {Case{"purchases=cancel", "shopBuyRequest", "androidPurchaseSuccessful(0) "},
                          {"purchases=fail", "payBywx", "androidPurchaseSuccessful(0) "},
                          {"videos=finish", "PlayAdVideo", "playAdsOver() "},
                          {"videos=fail", "PlayAdVideo", "PlayAdFaile() "},
                          {"signin=fail", "VekLoginGame", "VekLoginFail(1) "},
                          {"signin=fail", "wxLogin", "LoginCall({}) "},
                          {"binding=fail", "VekBindLogin", "VekBindLoginFail(1) "},
                          {"version=2.0", "getVerName", "VersionLocal(2.0) "},
                          {"picture=/a.png", "OpenGallery", "GetImagePath(/a.png) "}}) {
        device->settings.Read(std::string("answerSeconds=0,") + c.settings);
        device->Call(c.method, {"{}", "{}"});
        device->Step();
        // heard is read directly, since After would move the clock.
        EXPECT_EQ(heard, "") << "never in the frame of the call";
        EXPECT_EQ(After(10), c.answer);
    }
    device->settings.Read("videos=finish,videoSeconds=3");
    device->Call("PlayAdVideo", {});
    EXPECT_EQ(After(2.9f), "");
    // 2.9 and 0.2 make 3.1 seconds, just past the 3 set for the video.
    EXPECT_EQ(After(0.2f), "playAdsOver() ");
    EXPECT_EQ(WarningCount(), warnings);
    EXPECT_EQ(device->Call("noSuchMethod", {}), "");
    device->settings.Read("nothing=1");
    EXPECT_EQ(WarningCount(), warnings + 2);
}

TEST_F(DesktopDeviceTest, SellsWithAReceipt) {
    std::string account = Account();
    // A guest has no platform, so Account ends with a space that isn't part of the signed name.
    account.pop_back();
    std::string answers = Ask("shopBuyRequest", {"{}", R"({"productId":"4.99","amount":4.99})"});
    ASSERT_EQ(device->Orders().size(), 1u);
    const auto& [number, order] = *device->Orders().begin();
    EXPECT_EQ(order.product + " " + order.state, "4.99 succeed");
    // The receipt is signed anew here with the secret from SetUp, over the account and the
    // device's own order number, and must be told before the success.
    EXPECT_EQ(answers, R"(BuyGoodsSuccess({"receipt_data":")" + Sign("platform", {"purchase", account, number, "4.99"})
                           + R"(","transaction_id":")" + number
                           + R"(","product_id":"4.99","account":")" + account + R"("}) androidPurchaseSuccessful(1) )");
}

TEST_F(DesktopDeviceTest, RemembersAccountsAndTheirBindings) {
    std::string guest = Account();
    EXPECT_TRUE(guest.starts_with("guest-") && guest.ends_with(" ")) << guest;
    std::string identity = Ask("TouristsNativeLogin");
    Ask("VekBindLogin", {"GOOGLE"});
    EXPECT_EQ(Account(), guest + "GOOGLE") << "a bound account keeps its progress";
    Restart();
    EXPECT_EQ(Account(), guest + "GOOGLE");
    EXPECT_EQ(Ask("TouristsNativeLogin"), identity);

    EXPECT_EQ(Ask("VekLoginOut"), "LogoutCallBack() ");
    std::string other = Account();
    EXPECT_NE(other, guest);
    // GOOGLE belongs to the first guest already, so the second can't have it and stays signed in.
    EXPECT_EQ(Ask("VekBindLogin", {"GOOGLE"}), "VekBindLoginFail(4009) ");
    EXPECT_EQ(Account(), other);
    // Leaving the bound account made a new guest; leaving this unbound one leads back.
    Ask("VekLoginOut");
    EXPECT_EQ(Account(), guest + "GOOGLE") << "back to the account that holds the binding";

    std::string id = guest.substr(0, guest.size() - 1);
    EXPECT_NE(Ask("GoogleLogin").find(R"("google_id":")" + id + "." + Sign("platform", {"account", id})), std::string::npos);
    EXPECT_NE(device->Call("FaceBookLogin", {}).find(R"("facebook_id":"FACEBOOK-)"), std::string::npos);

    // Answers at once with what it was given, so LoginCall shows the account and the proof that
    // were handed over.
    device->signInAtServer = [](const std::string& account, const std::string& proof, const auto& answered) { answered(account + " " + proof); };
    EXPECT_EQ(Ask("wxLogin"), "LoginCall(" + id + " " + Sign("platform", {"account", id}) + ") ");
}

TEST_F(DesktopDeviceTest, RemembersWhetherNoticesAreWanted) {
    EXPECT_EQ(device->Call("getNotificationStatus", {}), "1");
    EXPECT_EQ(Ask("OpenSetting"), "SettingSuccess(0) ");
    Restart();
    EXPECT_EQ(device->Call("getNotificationStatus", {}), "0");
}

TEST_F(DesktopDeviceTest, KeepsReportsWithinBounds) {
    device->Report("logout", {{"logout_reason", "1"}, {"online_time", "60"}});
    EXPECT_EQ(device->Reports().back(), "logout logout_reason=1 online_time=60");
    EXPECT_FALSE(std::filesystem::exists(folder + "/reports.txt")) << "only when asked for";
    device->settings.reports = true;
    // 30 times 100,000 letters are 3,000,000 bytes, more than both files may hold together, so old
    // ones have to go.
    for (int i = 0; i < 30; ++i)
        device->Report("long", {{"text", std::string(100'000, 'a')}});
    device->Call("BuryingPoint", {"960"});
    std::string text;
    ASSERT_TRUE(ReadFile(folder + "/reports.txt", text));
    EXPECT_TRUE(text.ends_with(" point 960\n"));
    // file_size throws when there is no such file, so this needs the .old one to exist as well.
    EXPECT_LT(text.size() + std::filesystem::file_size(folder + "/reports.txt.old"), 2'500'000u);
    EXPECT_LE(device->Reports().size(), 200u);
}

TEST_F(DesktopDeviceTest, SpeaksThePlayersLanguage) {
    struct Case { const char *locale, *code; };
    for (const Case& c : {Case{"de_DE.UTF-8", "de"},
                          {"zh_CN.UTF-8", "zh"},
                          {"zh_TW", "ft"},
                          {"ko_KR", "hy"},
                          {"C.UTF-8", "en"},
                          {"POSIX", "en"}}) {
        // LC_ALL outranks LANG and the other LC_ variables, so the machine's own language doesn't
        // matter; the same device has to look again at each call.
        setenv("LC_ALL", c.locale, 1);
        EXPECT_EQ(device->Call("getLanguage", {}), c.code) << c.locale;
    }
    // The environment belongs to the whole process and would reach later tests.
    unsetenv("LC_ALL");
    device->settings.language = "ja";
    EXPECT_EQ(device->Call("getLanguage", {}), "ja");
}
