/*
 * Checks the download list, the network probe and the bundle digests, with an ApiServer started
 * for each test as the far end. A request moves on while Settle steps Http, so a test can look at
 * the list between the start of a request and its answer.
 */
#include "game/net/Probe.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Log.h"
#include "engine/data/Store.h"
#include "game/net/Downloads.h"
#include "server/ApiServer.h"

namespace {
class ProbeTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(server.Start({.content = "content/server", .appkey = "k", .appSecret = "s", .platformSecret = "p"}));
        Store::Open("");
        Store::DeleteAll();
    }
    void TearDown() override { Http::Close(); }
    // Steps on this thread until no request is running. Callbacks that write to the fixture have
    // then come before the next check.
    static void Settle() {
        while (Http::Running() > 0) {
            Http::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    std::string Page(const std::string& name) const { return server.Address() + "v1/index/" + name; }
    bool Fetch(const std::string& name) {
        return Downloads::AddToLoadList({.method = "GET", .url = Page(name)}, [this](const HttpAnswer&) { ++answers; });
    }
    // The message comes with the answer, so the log and the capture stay on until Settle returns.
    static std::string Ping(const std::string& url) {
        Probe::pingUrl = url;
        SetLogInfo(true);
        testing::internal::CaptureStderr();
        Probe::PingNetAddress();
        Settle();
        SetLogInfo(false);
        Probe::pingUrl.clear();
        return testing::internal::GetCapturedStderr();
    }
    ApiServer server;
    int answers = 0;
};
}

TEST_F(ProbeTest, DownloadsAreListedOnceAndTellHowFarTheyAre) {
    EXPECT_EQ(Downloads::ReturnLoadProgress(), 0);
    EXPECT_TRUE(Fetch("privacyPolicy"));
    EXPECT_FALSE(Fetch("privacyPolicy"));
    Settle();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(Downloads::ReturnLoadProgress(), 1);

    EXPECT_TRUE(Fetch("userAgreement"));
    // One of the two listed downloads is done: 1 / 2.
    EXPECT_EQ(Downloads::ReturnLoadProgress(), 0.5f);
    EXPECT_FALSE(Downloads::IsLoadFairl());
    Downloads::CancelAllRequest();
    Settle();
    EXPECT_EQ(answers, 1) << "what was cancelled never answers";
    // A cancelled download counts as failed for as long as it is listed. Removing it clears the
    // failure.
    EXPECT_TRUE(Downloads::IsLoadFairl());
    Downloads::RemoveHttpList(Page("userAgreement"));
    EXPECT_FALSE(Downloads::IsLoadFairl());

    EXPECT_TRUE(Fetch("nothing"));
    Settle();
    EXPECT_TRUE(Downloads::IsLoadFairl());
    // Finished and failed downloads stay listed until they are removed, and an empty list has
    // progress 0.
    for (const char* page : {"nothing", "privacyPolicy"})
        Downloads::RemoveHttpList(Page(page));
    EXPECT_EQ(Downloads::ReturnLoadProgress(), 0);
}

TEST_F(ProbeTest, TheLogTellsWhetherTheNetworkIsThere) {
    EXPECT_NE(Ping(Page("privacyPolicy")).find("网络连接信号正常"), std::string::npos);
    EXPECT_NE(Ping("http://127.0.0.1:1/").find("网络连接无信号"), std::string::npos);
    EXPECT_NE(Ping("http://example.com/").find("网络信号异常"), std::string::npos);
}

TEST_F(ProbeTest, BundlesHaveTheirDigests) {
    EXPECT_EQ(Probe::GetVesrionMd5Str("zoo"), "");
    EXPECT_FALSE(Probe::Bundles().GetMd5ByName("zoo"));
    // Lines end in CR LF and hold name|digest. A line without the bar gives an empty digest, as
    // does an unknown name.
    Store::SetText("localversionstr", "land|1a\r\nzoo|2b\r\nbroken");
    EXPECT_EQ(Probe::GetVesrionMd5Str("zoo"), "2b");
    EXPECT_EQ(Probe::GetVesrionMd5Str("broken"), "");
    Store::SetText("versioninfo", R"({"bundlerList":[{"assetbundlename":"zoo","md5num":"3c"}]})");
    EXPECT_EQ(Probe::Bundles().GetMd5ByName("zoo")->md5num, "3c");
}
