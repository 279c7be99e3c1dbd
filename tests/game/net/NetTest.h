/*
 * Gives each test a fresh player, a server of its own and a way to wait without real pauses. SetUp
 * starts the server, points NetManager at it and begins as Anna; a test then signs in and calls
 * Settle after what it starts. The game's state is static, so TearDown ends requests and tweens
 * before it clears the logins they might still use.
 */
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <memory>
#include <thread>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/data/Digest.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "engine/net/Http.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"
#include "server/ApiServer.h"
#include "tests/game/Player.h"

// A player with a little land, and a server of their own.
class NetTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(server.Start({.content = "content/server", .appkey = "k", .appSecret = "s", .platformSecret = "p"}));
        NetManager::SetServer(server.Address(), "k", "s");
        BeginAs("anna");
    }
    void TearDown() override {
        Http::Close();
        Tweens::Clear();
        CommondInfo::loginInfo = nullptr;
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::activityDic.Clear();
        PhoneInfo::Instance() = {};
    }
    // On a device that is new
    void BeginAs(const std::string& account) {
        Store::Open("");
        Store::DeleteAll();
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        ReadPlayer();
        land["0,0,0"] = 1;
        // Signed with the platformSecret given to the server in SetUp; the two must match or the
        // sign-in is refused.
        VEKUserInfo user{.id = account, .isGuest = true, .token = Sign("p", {"account", account})};
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(user);
    }
    // Until nothing is under way; pauses between tries pass at once.
    static void Settle() {
        // Game time stands still while a request runs and otherwise jumps a second per pass, so a
        // pause of ten seconds takes ten passes. A request repeated without end would keep this
        // loop going forever.
        while (Http::Running() > 0 || Tweens::Count() > 0) {
            Http::Step();
            float seconds = Http::Running() > 0 ? 0 : 1;
            Clock::Step(seconds);
            Tweens::Step(seconds);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    static NetResult SignIn() {
        // Stays Unreachable if no answer ever comes.
        NetResult result = NetResult::Unreachable;
        NetManager::LoginRequestUserData([&](NetResult answer, const Rec<LoginInfo>&) { result = answer; });
        Settle();
        return result;
    }
    // What another device saves that goes on from this document
    static std::string SaveAfter(const std::string& document, const std::string& playInfo) {
        // Stays empty if the document has no such member, and the result is still valid JSON.
        std::string handedOn;
        for (const auto& [member, text] : JsonMembers(document))
            if (member == "playerPrefsInfo")
                handedOn = ",\"playerPrefsInfo\":" + std::string(text);
        return R"({"playInfo":)" + playInfo + R"(,"openMapKeyList":["0,0,0"],"openMapValueList":[{}])" + handedOn + "}";
    }
    ApiServer server;
    Saved<Dict<std::string, int>> land{"land", WhenMissing::Skip, {18, "openMapKeyList", "openMapValueList"}};
};
