#include <gtest/gtest.h>
#include <httplib.h>

#include <filesystem>

#include "engine/data/Digest.h"
#include "server/ApiServer.h"

class ApiServerTest : public testing::Test {
protected:
    void SetUp() override {
        char name[] = "/tmp/fablemere-XXXXXX";
        folder = mkdtemp(name);
        settings.database = folder + "/server.db";
        settings.content = "content/server";
        settings.appkey = "key";
        settings.appSecret = "secret";
        settings.platformSecret = "platform";
        ASSERT_TRUE(server->Start(settings));
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    std::string Post(const std::string& path, const std::string& body, const std::string& token = "") {
        httplib::Client client(server->Address().substr(0, server->Address().size() - 1));
        httplib::Headers headers{{"appkey", "key"}, {"timestamp", "5"}, {"apptoken", Md5("5" + Md5("keysecret"))}, {"accesstoken", token}};
        auto answer = client.Post("/" + path, headers, body, "application/json");
        return answer ? answer->status == 200 ? answer->body : std::to_string(answer->status) : "none";
    }
    static std::string Field(const std::string& json, const std::string& name) {
        size_t at = json.find("\"" + name + "\":");
        if (at == std::string::npos)
            return "";
        at += name.size() + 3;
        bool text = json[at] == '"';
        return json.substr(at + text, json.find_first_of(text ? "\"" : ",}", at + text) - at - text);
    }
    std::string SignIn(const std::string& id) {
        return Post("v2/token/oauth", R"({"sdk_id":")" + id + R"(","sdk_token":")" + Hmac("platform", id) + R"("})");
    }

    std::string folder;
    ServerSettings settings;
    std::unique_ptr<ApiServer> server = std::make_unique<ApiServer>();
};

TEST_F(ApiServerTest, KeepsEachPlayersProgressForThemAlone) {
    std::string anna = SignIn("anna"), ben = SignIn("ben");
    std::string token = Field(anna, "accesstoken"), id = Field(anna, "userid");
    ASSERT_EQ(Field(anna, "error"), "0") << anna;
    ASSERT_NE(id, Field(ben, "userid"));
    std::string save = R"({"userid":)" + id + R"(,"module_id":1,"scene":"{\"playInfo\":{\"gold\":7}}"})";
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", save, token), "error"), "0");
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", save, Field(ben, "accesstoken")), "error"), "1");
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", save, "guessed"), "error"), "1");
    std::string ask = R"({"userid":)" + id + "}";
    EXPECT_EQ(Field(Post("v1/UserGameProgress/index", ask, Field(ben, "accesstoken")), "error"), "1");

    server = std::make_unique<ApiServer>();
    ASSERT_TRUE(server->Start(settings));
    EXPECT_NE(Post("v1/UserGameProgress/index", ask, token).find(R"("scene":{"playInfo":{"gold":7}})"), std::string::npos);
    EXPECT_EQ(Field(SignIn("anna"), "userid"), id);
    EXPECT_EQ(Field(Post("v1/UserGameProgress/index", ask, token), "error"), "1") << "a new sign-in ends the old token";
}

TEST_F(ApiServerTest, RefusesStrangersAndNonsense) {
    EXPECT_EQ(Field(Post("v2/token/oauth", R"({"sdk_id":"anna","sdk_token":"no"})"), "error"), "1");
    std::string token = Field(SignIn("anna"), "accesstoken");
    for (const char* body : {"{", "[]", R"({"userid":0,"scene":"{}"})", R"({"userid":"1' OR 1=1","scene":"{"})"})
        EXPECT_EQ(Field(Post("v1/UserGameProgress/add", body, token), "error"), "1") << body;
    EXPECT_EQ(Post("v1/nothing", "{}"), "404");
}

TEST_F(ApiServerTest, BreaksAsToldAndMends) {
    server->Break("v1/index/getCurrentTime", {.status = 500, .times = 1});
    EXPECT_EQ(Post("v1/index/getCurrentTime", ""), "500");
    EXPECT_GT(Field(Post("v1/index/getCurrentTime", ""), "current_time").size(), 9u);
    server->Break("v1/index/getCurrentTime", {.drop = true});
    EXPECT_EQ(Post("v1/index/getCurrentTime", ""), "none");
    server->Break("v1/index/getCurrentTime", {.body = "nonsense"});
    EXPECT_EQ(Post("v1/index/getCurrentTime", ""), "nonsense");
    server->Mend();
    EXPECT_EQ(Field(Post("v1/index/getCurrentTime", ""), "error"), "0");
}
