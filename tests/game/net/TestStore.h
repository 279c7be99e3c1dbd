/*
 * Joins a fake device to a local ApiServer, so that a test decides when a payment is answered and
 * with which receipt. Receipts and account tokens are signed with the server's platform secret,
 * and another secret makes a forged one. SignIn and Pay return when no request is running.
 */
#pragma once

#include <thread>

#include "FakeDevice.h"
#include "engine/data/Digest.h"
#include "engine/net/Http.h"
#include "game/core/CommondInfo.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "server/ApiServer.h"

// A store that answers when the test says so, and the server that checks its receipts. Anna is signed in.
class TestStore {
public:
    TestStore() {
        server.Start({.content = "content/server", .appkey = "k", .appSecret = "s", .platformSecret = "p"});
        NetManager::SetServer(server.Address(), "k", "s");
        // Device takes over ownership, and the plain pointer serves the tests until the destructor
        // replaces the device.
        auto own = std::make_unique<FakeDevice>();
        device = own.get();
        Device::Use(std::move(own));
        AdManager::Listen();
        CommondInfo::isLoginFoundOpen = false;  // nothing is uploaded here
        SignIn("anna");
    }
    ~TestStore() {
        // Requests end first, while the device, the player and the server that they may use are
        // still there.
        Http::Close();
        Device::Use(nullptr);
        CommondInfo::loginInfo = nullptr;
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::isLoginFoundOpen = true;
    }
    static void SignIn(const std::string& name) {
        VEKUserInfo player{.id = name, .name = name, .isGuest = true, .token = Sign("p", {"account", name})};
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(player);
        NetManager::LoginRequestUserData([](NetResult, const Rec<LoginInfo>&) {});
        Settle();
    }
    // The player has paid, and the server has seen the receipt.
    void Pay(const std::string& order, const std::string& secret = "p", const std::string& product = "4.99",
             const std::string& account = "anna") {
        std::string proof = Sign(secret, {"purchase", account, order, product});
        // The receipt goes ahead of the result, as the device reports a payment in two answers.
        device->Answer("BuyGoodsSuccess", ToJson(BuyGoodsInfo{0, proof, order, product, 0, account}));
        device->Answer("androidPurchaseSuccessful", "1");
        Settle();
    }
    void Cancel() { device->Answer("androidPurchaseSuccessful", "0"); }
    static void Settle() {
        while (Http::Running() > 0) {
            Http::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    ApiServer server;
    FakeDevice* device = nullptr;
};
