#include <gtest/gtest.h>

#include "device/DesktopDevice.h"
#include "engine/core/Clock.h"

class DesktopDeviceTest : public testing::Test {
protected:
    void SetUp() override {
        Clock::Reset();
        device.SetReceiver([this](const std::string& method, const std::string& argument) {
            heard += method + "(" + argument + ") ";
        });
    }
    std::string After(float seconds) {
        Clock::Step(seconds);
        device.Step();
        return std::exchange(heard, "");
    }
    DesktopDevice device{{}};
    std::string heard;
};

TEST_F(DesktopDeviceTest, AnswersLaterAsItsSettingsSay) {
    struct Case { std::string purchases, videos, method, answer; };
    for (const Case& c : {Case{"succeed", "finish", "shopBuyRequest", "androidPurchaseSuccessful(1) "},
                          {"cancel", "finish", "shopBuyRequest", "androidPurchaseSuccessful(0) "},
                          {"fail", "finish", "PlayAdVideo", "playAdsOver() "},
                          {"fail", "fail", "PlayAdVideo", "PlayAdFaile() "}}) {
        device.settings.purchases = c.purchases;
        device.settings.videos = c.videos;
        device.settings.answerSeconds = 0;
        device.Call(c.method, {"{}", "{}"});
        device.Step();
        EXPECT_EQ(heard, "") << "never in the frame of the call";
        EXPECT_EQ(After(5), c.answer);
    }
    EXPECT_EQ(device.Call("noSuchMethod", {}), "");
}

TEST_F(DesktopDeviceTest, SignsTheSameAccountInEachTime) {
    device.Call("VekLoginGame", {});
    std::string first = After(1);
    device.Call("VekLoginGame", {});
    EXPECT_EQ(After(1), first);
    EXPECT_NE(first.find(R"("isGuest":true)"), std::string::npos);
    device.Call("VekBindLogin", {"GOOGLE"});
    After(5);
    device.Call("VekLoginGame", {});
    EXPECT_NE(After(1).find(R"("isGuest":false)"), std::string::npos);
}
