/*
 * Talks to a running server as a game does, with JSON posts, and checks what it stores, refuses
 * and hands out. Players sign in and ask with their own number and token, and the tests move the
 * clock `now` to let tokens, runs and gifts come and go. Settings take effect at Restart, which
 * also shows what survives in the database; event lists in the content folder are read again
 * without it. Some tests open the database beside the server to plant or damage rows, and set
 * `server` to null first where it must not hold the file.
 */
#include <sqlite3.h>
#include <sys/resource.h>
#include <zstd.h>

#include <csignal>
#include <filesystem>
#include <set>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "server/Accounts.h"
#include "server/Api.h"
#include "server/Calendar.h"
#include "server/Database.h"
#include "ServerTest.h"
#include "server/Support.h"

using ApiServerTest = ServerTest;

namespace {
// The price stays text, so that it can be compared character by character with what the server
// sends.
struct Product {
    std::string product_id, money;
    RECORD(Product, product_id, money);
};
struct Products {
    std::vector<Product> products;
    RECORD(Products, products);
};
}

TEST_F(ApiServerTest, KeepsEachPlayersProgressForThemAlone) {
    Player anna = SignIn("anna"), ben = SignIn("ben");
    ASSERT_NE(anna.id, ben.id);
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    // The thief has Anna's number with a token that is valid for Ben, the guesser has one that was
    // never given out. Both must fail, for saving as well as for reading.
    Player thief{*this, anna.id, ben.token}, guesser{*this, anna.id, "guessed"};
    for (const Player& player : {thief, guesser}) {
        EXPECT_EQ(Field(player.Save("Ben", 1), "error"), "1");
        EXPECT_EQ(Field(player.Ask("v1/UserGameProgress/index"), "error"), "1");
    }
    // Ben's own list is still empty, so the save attempted with his token didn't land with him
    // either.
    EXPECT_EQ(Post("v1/UserGameProgress/index", R"({"userid":)" + ben.id + "}", ben.token),
              R"({"error":0,"msg":"","data":{"list":[]}})");

    // After a restart the progress can only come from the file.
    Restart();
    EXPECT_NE(
        anna.Ask("v1/UserGameProgress/index").find(R"("scene":{"playInfo":{"playerName":"Anna","playerLevel":7}})"),
        std::string::npos);
    // Only the tokens run out after 30 days. Signing in again leads to the same account.
    now += 30 * kDay;
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "error"), "1") << "tokens expire";
    Player again = SignIn("anna");
    EXPECT_EQ(again.id, anna.id);
    EXPECT_EQ(Field(again.Ask("v1/user/cancelAccount"), "error"), "0");
    Player anew = SignIn("anna");
    EXPECT_EQ(Field(anew.Ask("v1/UserGameProgress/index"), "list"), "[]");
    // Ben signed in after Anna. A number above his shows that her old one isn't used again for the
    // new account.
    EXPECT_GT(std::stoi(anew.id), std::stoi(ben.id)) << "nobody gets the number of an ended account";
}

TEST_F(ApiServerTest, TwoDevicesOfOnePlayerGoOnSaving) {
    Player phone = SignIn("anna"), tablet = SignIn("anna");
    EXPECT_EQ(Field(tablet.Save("Tablet", 8), "error"), "0");
    EXPECT_EQ(Field(phone.Save("Phone", 7), "error"), "0");
    EXPECT_NE(tablet.Ask("v1/UserGameProgress/index").find("Phone"), std::string::npos);
    // With these there are eight sign-ins. The first token, the phone's, has dropped out, while
    // the second, the tablet's, still works.
    for (int i = 0; i < 6; ++i)
        SignIn("anna");
    EXPECT_EQ(Field(phone.Save("Phone", 7), "msg"), "sign in first") << "only the latest few are good";
    EXPECT_EQ(Field(tablet.Save("Tablet", 9), "error"), "0");
}

TEST_F(ApiServerTest, ChangesBelongToTheProgressThatTheyWereMadeTo) {
    auto scene = [](int level) {
        return R"({"playInfo":{"playerName":"Anna","playerLevel":)" + std::to_string(level) + "}}";
    };
    Player devices[] = {SignIn("anna"), SignIn("anna")};
    devices[0].Save("Anna", 1);
    for (int level = 1; level < 30; ++level) {
        // The scene travels as a string inside JSON, so its quotes are escaped, but both digests
        // are taken from the plain text. "base" is the digest of the scene that the change was
        // made to, "sum" that of the result.
        std::string sent = R"("scene":")" + Replace(scene(level + 1), "\"", "\\\"") + R"(","base":")" + Md5(scene(level))
                           + R"(","sum":")" + Md5(scene(level + 1)) + "\"";
        std::string answers[2];
        // Both devices send the same step at the same time. Whichever comes first changes what is
        // stored, so the other's base no longer fits.
        std::thread other([&] { answers[1] = devices[1].Ask("v1/UserGameProgress/add", sent); });
        answers[0] = devices[0].Ask("v1/UserGameProgress/add", sent);
        other.join();
        // The two conditions must differ, so exactly one device succeeds. Two successes would mean
        // that comparing and storing aren't one step.
        EXPECT_NE(Field(answers[0], "error") == "0", Field(answers[1], "error") == "0") << answers[0] << answers[1];
        EXPECT_NE(devices[0].Ask("v1/UserGameProgress/index").find(scene(level + 1)), std::string::npos);
    }
}

// Two phones of one player, each sure of what lies here
TEST_F(ApiServerTest, AProgressReplacesOnlyWhatItsDeviceKnows) {
    auto scene = [](int level) { return R"({"playInfo":{"playerLevel":)" + std::to_string(level) + "}}"; };
    // Lists the digests of every progress that a device knows of. A save may replace only what is
    // in that list, and an empty entry stands for an account that has nothing stored.
    auto known = [](const std::vector<std::string>& digests) { return R"("known":[")" + Join(digests, "\",\"") + "\"]"; };
    auto save = [&](const Player& device, int level, const std::vector<std::string>& digests) {
        return Field(device.Ask("v1/UserGameProgress/add", R"("scene":")" + Replace(scene(level), "\"", "\\\"")
                                                               + R"(","rested":60,)" + known(digests)),
                     "error");
    };
    Player phone = SignIn("anna"), tablet = SignIn("anna");
    // Error 4 means that the device doesn't know what lies here. It also comes when nothing is
    // stored and the list doesn't allow for that.
    EXPECT_EQ(save(phone, 1, {"other"}), "4") << "nothing is there";
    EXPECT_EQ(save(phone, 1, {""}), "0");
    EXPECT_EQ(save(tablet, 2, {""}), "4");
    for (int level = 1; level < 20; ++level) {
        std::string answers[2];
        // Both know the current level, but only one save can find it still there. The second meets
        // the first one's result, which its list lacks. Sorted, the answers are always "0" and
        // "4".
        std::thread other([&] { answers[1] = save(tablet, level + 1, {"other", Md5(scene(level))}); });
        answers[0] = save(phone, level + 1, {Md5(scene(level))});
        other.join();
        std::ranges::sort(answers);
        EXPECT_EQ(answers[0] + answers[1], "04");
    }
    now += 3600;
    // The last round stored level 20, and the phone names its digest, so the answer can leave the
    // scene out. The 60 rested at the save have grown by the 3600 that passed: 3660.
    const std::string look = phone.Ask("v1/UserGameProgress/index", known({Md5(scene(20))}));
    EXPECT_EQ(Field(look, "digest"), Md5(scene(20)));
    EXPECT_EQ(Field(look, "rested"), "3660");
    EXPECT_EQ(look.find("scene"), look.npos) << "what is known needn't travel";

    // The last one of each sign-in is remembered for long: its device may not have heard that it arrived.
    for (int start = 0; start < 30; ++start)
        EXPECT_EQ(save(SignIn("anna"), 50 + start, {Md5(scene(start ? 49 + start : 20))}), "0");
    // The rounds above went from level 20 to 50 and then step by step to 79, each under a new
    // sign-in. Of the three digests named here only that of level 20 was ever stored, and "held"
    // must find it among the strangers. The current scene is sent along, because its digest isn't
    // in the list.
    const std::string later = SignIn("anna").Ask("v1/UserGameProgress/index", known({"unheard", Md5(scene(20)), "lost"}));
    EXPECT_EQ(Field(later, "held"), Md5(scene(20)));
    EXPECT_NE(later.find(R"("scene":)" + scene(79)), later.npos);
}

TEST_F(ApiServerTest, AnAccountForTestersIsThereWhereTheSettingsNameIt) {
    auto signIn = [this](const std::string& key) { return Field(Post("v1/token/innerLogin", R"({"captcha":")" + key + R"(","userid":1234567})"), "error"); };
    EXPECT_EQ(signIn(""), "1");
    // The number alone opens nothing; number and key must both be set. Each change needs a restart
    // to count, and a key that differs in its last digit is refused.
    settings.testAccount = 1234567;
    Restart();
    EXPECT_EQ(signIn(""), "1") << "without a key nobody comes in";
    settings.testKey = "7654321";
    Restart();
    EXPECT_EQ(signIn("7654320"), "1");
    EXPECT_EQ(signIn("7654321"), "0");
}

TEST_F(ApiServerTest, AnOlderGameReplacesNothingOfANewerOne) {
    Player anna = SignIn("anna");
    // Each save tells the release of the game that made it. One below the release of the stored
    // progress is refused with error 3.
    auto save = [&](int level, int release) {
        return Field(anna.Ask("v1/UserGameProgress/add", R"("release":)" + std::to_string(release) + R"(,"scene":"{\"playInfo\":{\"playerLevel\":)"
                                                             + std::to_string(level) + R"(}}")"),
                     "error");
    };
    EXPECT_EQ(save(3, 0), "0");
    EXPECT_EQ(save(4, 2), "0");
    // Release 1 comes after release 2, so level 9 must not be stored. The end shows level 5, from
    // the save after it.
    EXPECT_EQ(save(9, 1), "3");
    EXPECT_EQ(save(5, 2), "0");
    std::string stored = anna.Ask("v1/UserGameProgress/index");
    EXPECT_EQ(Field(stored, "release"), "2");
    EXPECT_EQ(Field(stored, "playerLevel"), "5");
}

// A server that first started 400 days ahead has written its own birth and that of its first
// player in the future. Once the clock is right, neither may lie behind the present.
TEST_F(ApiServerTest, AFirstStartWithAClockThatIsAheadIsForgotten) {
    now += 400 * kDay;
    // The server lets go of its file before the file is removed, so the next start begins with a
    // new one.
    server = nullptr;
    std::filesystem::remove(settings.database);
    Restart();
    SignIn("anna");
    now -= 400 * kDay;
    Restart();
    SignIn("anna");
    sqlite3* file;
    sqlite3_open(settings.database.c_str(), &file);
    // The comma operator stores the value and then returns 0; anything else would make SQLite stop
    // with an error.
    auto latest = [](void* born, int, char** values, char**) { return *static_cast<int64_t*>(born) = ToInt64(values[0]), 0; };
    int64_t born = 0;
    // The outer max has two arguments and so works on one row: it takes the later of the server's
    // birth and the latest player's.
    sqlite3_exec(file, "SELECT max((SELECT born FROM server), (SELECT max(born) FROM users))", latest, &born, nullptr);
    sqlite3_close(file);
    // Rules out that the query failed and left the 0, which would pass the next check.
    EXPECT_GT(born, 0);
    EXPECT_LE(born, now);
}

TEST_F(ApiServerTest, AStartWithAClockThatIsBehindMovesNoEvent) {
    auto calendar = [&] { return SignIn("anna").Ask("v2/Activity/index"); };
    calendar();
    now += 5 * kDay;
    Restart();
    const std::string announced = calendar();
    // Two days back is still after the first start five days ago, the others lie before it. A
    // player signs in and asks while the clock is wrong, and with the right clock the calendar
    // must be word for word as announced.
    for (int64_t days : {2, 30, 20000}) {
        now -= days * kDay;
        Restart();
        calendar();
        now += days * kDay;
        Restart();
        EXPECT_EQ(calendar(), announced) << days;
    }
}

TEST_F(ApiServerTest, RefusesStrangersAndNonsense) {
    struct Case { const char* path; std::string body; };
    // The name with a signature made for it. One case below cuts off the four letters "anna" and
    // puts "ben" before the rest, so Anna's signature is shown for somebody else.
    std::string signedId = "anna." + Sign("platform", {"account", "anna"});
    for (const Case& c : {Case{"v2/token/oauth", R"({"sdk_id":"anna","sdk_token":"no"})"},
                          {"v2/token/oauth", Platform("")},
                          {"v1/token/googleLoginValid", R"({"google_id":"anna"})"},
                          {"v1/token/appleLoginValid", R"({"apple_client_user":"ben)" + signedId.substr(4) + R"("})"},
                          {"v1/token/facebookLoginValid", "{"}})
        EXPECT_EQ(Field(Post(c.path, c.body), "error"), "1") << c.path;
    EXPECT_EQ(Field(Post("v2/token/oauth", Platform("anna"), "", "wrong"), "error"), "1") << "not the game";
    // One person has one account, however they come.
    std::string id = SignIn("anna").id;
    EXPECT_EQ(Field(Post("v1/token/googleLoginValid", R"({"google_id":")" + signedId + R"("})"), "userid"), id);
    EXPECT_NE(Field(Post("v1/token/visitor", ""), "userid"), id);

    Player anna = SignIn("anna");
    // A hundred thousand open brackets: a reader that goes one call deeper for each could run out
    // of stack. It must come back as an ordinary error.
    std::string deep(100000, '[');
    // A scene has to be a whole JSON object: broken text, an array and plain words are all
    // refused.
    for (const std::string& scene : {std::string("{"), std::string("[]"), std::string("text"), deep})
        EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", R"("scene":")" + scene + "\""), "error"), "1");
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", deep, anna.token), "error"), "1");
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", R"({"userid":"1' OR 1=1","scene":"{}"})", anna.token), "error"),
              "1");
    // Nine megabytes are above what a request may hold. Here the status itself is compared, since
    // Post returns it in place of a body when a request is refused this way.
    EXPECT_EQ(Post("v1/UserGameProgress/add", std::string(9 << 20, ' '), anna.token), "413");
    EXPECT_EQ(Post("v1/nothing", "{}"), "404");
}

TEST_F(ApiServerTest, BreaksAsToldAndMends) {
    const std::string path = "v1/index/getCurrentTime";
    // With a count of one only the next request is hit. Without a count a break stays until
    // another replaces it or Mend ends it.
    server->Break(path, {.status = 500, .times = 1});
    EXPECT_EQ(Post(path, ""), "500");
    EXPECT_EQ(Field(Post(path, ""), "current_time"), std::to_string(now));
    server->Break(path, {.drop = true});
    EXPECT_EQ(Post(path, ""), "none");
    server->Break(path, {.body = "nonsense"});
    EXPECT_EQ(Post(path, ""), "nonsense");
    server->Mend();
    EXPECT_EQ(Field(Post(path, ""), "error"), "0");

    server->Break(path, {.delay = 60});
    auto begun = std::chrono::steady_clock::now();
    std::string last;
    // The request waits in its own thread while this one stops the server. The 50 milliseconds
    // give it time to arrive first.
    std::thread waits([&] { last = Post(path, ""); });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    // Stop must cut the wait short and still let the answer out.
    server->Stop();
    waits.join();
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(10))
        << "a slow path holds nobody up at the end";
    EXPECT_EQ(Field(last, "error"), "0") << "and whoever waits still gets an answer";
}

TEST_F(ApiServerTest, BringsAnOlderProgressBack) {
    SignIn("anna").Save("Yesterday", 30);
    Player anna = SignIn("anna");
    // Nine saves under one sign-in, while the one called Yesterday belongs to an earlier sign-in.
    for (int i = 1; i <= 9; ++i)
        anna.Save("Today", i);
    Support support(settings.database);
    int player = std::stoi(anna.id);
    // Counts back from the newest, which is 0: level 9 is 0, level 8 is 1, so 5 is level 4.
    EXPECT_TRUE(support.OfferProgress(player, 5));
    std::string offer = anna.Ask("v1/user/getUnreceivedAward", R"("is_reload_data":1)");
    EXPECT_EQ(Field(offer, "is_unreceived"), "1");
    EXPECT_NE(offer.find(R"(\"playerLevel\":4)"), std::string::npos) << offer;
    std::string claim = R"("receive_code":")" + Field(offer, "receive_code") + "\"";
    // The code works only for the player it was offered to. Once Anna has used it, nothing is
    // offered any more.
    EXPECT_EQ(Field(SignIn("ben").Ask("v1/user/receivedAward", claim), "error"), "1");
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedAward", claim), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/user/getUnreceivedAward", R"("is_reload_data":1)"), "is_unreceived"), "0");

    // Six saves of the later sign-in are kept, levels 9 to 4. Behind them, at 6, comes the last
    // save of the earlier sign-in and not level 3, and at 7 there is nothing.
    EXPECT_TRUE(support.OfferProgress(player, 6));
    EXPECT_NE(anna.Ask("v1/user/getUnreceivedAward", R"("is_reload_data":1)").find("Yesterday"), std::string::npos)
        << "the last one of an earlier sign-in stays";
    EXPECT_FALSE(support.OfferProgress(player, 7));
}

TEST_F(ApiServerTest, ADamagedProgressIsNotHandedOut) {
    const Player anna = SignIn("anna");
    // Kept to show further down that a progress brought back carries the time of its own save.
    const int64_t yesterday = now;
    anna.Save("Yesterday", 30);
    now += 86400;
    const std::string scene = R"({"playInfo":{"playerName":"Anna","playerLevel":31}})";  // short ones lie there unpacked
    const std::string save = R"("scene":")" + Replace(scene, "\"", "\\\"") + "\"";
    ASSERT_EQ(Field(anna.Ask("v1/UserGameProgress/add", save), "error"), "0");
    Database file;
    file.Open(settings.database);
    // Overwrites the newest stored progress directly in the file and asks the server for it, so
    // its own saving can't renew any checks.
    auto readBack = [&](const std::string& stored) {
        file.Transaction([&] {
            Query(file, "UPDATE progress SET document = ? WHERE number = (SELECT max(number) FROM progress)", Bytes{stored}).Run();
        });
        return anna.Ask("v1/UserGameProgress/index");
    };
    // The same bytes that the server would store for this scene. A window of 16 is overwritten at
    // every position in turn, and wherever the damage lies it must be noticed.
    const std::string packed = Accounts::Document(scene, 0).packed;
    for (size_t at = 0; at + 16 <= packed.size(); ++at)
        EXPECT_EQ(Field(readBack(std::string(packed).replace(at, 16, 16, 'x')), "msg"), "damaged") << at;
    // The base is the right digest, but a change can't be built on a progress that can't be read.
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", save + R"(,"base":")" + Md5(scene) + "\""), "msg"), "damaged");

    // ZSTD_compress in its simple form adds no checksum to the frame. Such a progress must still
    // be readable.
    std::string older(ZSTD_compressBound(scene.size()), '\0');  // without a checksum
    older.resize(ZSTD_compress(older.data(), older.size(), scene.data(), scene.size(), 1));
    EXPECT_NE(readBack(older).find(scene), std::string::npos);
    readBack("x");
    const std::string elsewhere = save + R"(,"known":["older"])";
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", elsewhere), "error"), "4") << "what came before it would be forgotten";
    Support support(settings.database);
    // The newest one, 0, is the damaged one and can't be offered; the one before it can.
    EXPECT_ANY_THROW(support.OfferProgress(std::stoi(anna.id), 0));
    EXPECT_TRUE(support.OfferProgress(std::stoi(anna.id), 1));
    // The offer has also put the older progress in the place of the damaged one, since the plain
    // question now returns level 30.
    const std::string mended = anna.Ask("v1/UserGameProgress/index");
    EXPECT_EQ(Field(mended, "playerLevel"), "30");
    EXPECT_EQ(Field(mended, "time"), std::to_string(yesterday)) << "whoever still has the newer one is asked";
    // With the digest of what lies there now, a device that still has the newer scene may store it
    // again.
    const std::string known = R"(,"known":[")" + Field(mended, "digest") + "\"]";
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", save + known), "error"), "0");
}

TEST_F(ApiServerTest, GivesEachGiftOnce) {
    Player anna = SignIn("anna");
    // The server remembers who asked first. That asker hears "1" however often it repeats the
    // question, also after others have asked; everybody else hears "2".
    for (const auto& [asker, answer] : {std::pair("a", "1"), {"a", "1"}, {"b", "2"}, {"", "2"}, {"a", "1"}})
        EXPECT_EQ(Field(anna.Ask("v1/user/isFirstLogin", R"("asker":")" + std::string(asker) + "\""), "is_first_login"), answer)
            << "the first answer may have been lost";
    EXPECT_EQ(Field(anna.Ask("v1/user/getUnreceivedAward"), "is_unreceived"), "0") << "mails come later";
    now += 2 * kDay;
    std::string mail = anna.Ask("v1/user/getUnreceivedAward");
    EXPECT_EQ(Field(mail, "is_unreceived"), "1");
    std::string claim = R"("receive_code":")" + Field(mail, "receive_code") + "\"";
    // A code in the question means that this mail is known already and asks for the next one. It
    // doesn't claim anything, so the claim afterwards still works.
    EXPECT_EQ(Field(anna.Ask("v1/user/getUnreceivedAward", claim), "is_unreceived"), "0") << "none behind it";
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedAward", claim), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedAward", claim), "error"), "1");
    EXPECT_EQ(Field(anna.Ask("v1/user/getUnreceivedAward"), "is_unreceived"), "0");

    // Blanks around the words and the case of letters don't matter, so the second try in capitals
    // counts as the same words and is refused.
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedWords", R"("words":" onceUponAtime ")"), "gold"), "300");
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedWords", R"("words":"ONCEUPONATIME")"), "msg"), "90062");
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedWords", R"("words":"")"), "msg"), "90061");
    EXPECT_EQ(Field(SignIn("anna").Ask("v1/user/isFirstLogin"), "is_first_login"), "2");

    // The code runs out exactly now, and that moment is already too late.
    ASSERT_TRUE(WriteFile(folder + "/codes.json", R"([{"words":"LATE","gold":5,"expire_time":)" + std::to_string(now) + "}]"));
    settings.content = folder;
    Restart();
    EXPECT_EQ(Field(SignIn("anna").Ask("v1/user/receivedWords", R"("words":"late")"), "msg"), "90063") << "its time is over";
}

TEST_F(ApiServerTest, GrantsEachPurchaseOnceToWhoeverPaid) {
    Player anna = SignIn("anna"), ben = SignIn("ben");
    // The product is told twice: openly in the request, where it can be changed, and inside the
    // signed receipt, which is always for 4.99. The two must agree, and the buyer in the receipt
    // must be the one who asks.
    auto report = [](const Player& player, const std::string& buyer, const std::string& product = "4.99") {
        return player.Ask("v1/account/add", R"("transaction_id":"7","product_id":")" + product + R"(","receipt_data":")"
                                                + Sign("platform", {"purchase", buyer, "7", "4.99"}) + "\"");
    };
    EXPECT_EQ(Field(ben.Ask("v1/AdAdjust/index"), "is_vip"), "0");
    EXPECT_EQ(Field(report(ben, "ben", "99.99"), "msg"), "unknown order") << "the receipt of something cheaper";
    EXPECT_EQ(Field(report(anna, "ben"), "msg"), "unknown order") << "somebody else's";
    EXPECT_EQ(Field(report(ben, "ben"), "is_new"), "1");
    // Reporting an order again is no error, it is only not new. A game that lost the first answer
    // can repeat it.
    EXPECT_EQ(Field(report(ben, "ben"), "is_new"), "0");
    EXPECT_EQ(Field(ben.Ask("v1/AdAdjust/index"), "is_vip"), "1");
    // The order is remembered beyond the account, so ending the account and signing in again
    // doesn't make it count once more.
    ben.Ask("v1/user/cancelAccount");
    EXPECT_EQ(Field(report(SignIn("ben"), "ben"), "msg"), "unknown order") << "it was granted before";
}

TEST_F(ApiServerTest, AnOrderCountsForWhoHasPaidWhoeverShowsIt) {
    Player guest = SignIn("guest"), anna = SignIn("anna"), ben = SignIn("ben");
    // The part in `tells` is put into the JSON as it is, so it must end with a comma or be empty.
    auto report = [](const Player& player, const std::string& order, const std::string& buyer, const std::string& tells) {
        return player.Ask("v1/account/add", R"("transaction_id":")" + order + R"(","product_id":"4.99","account":")" + buyer + "\"," + tells
                                                + R"("receipt_data":")" + Sign("platform", {"purchase", buyer, order, "4.99"}) + "\"");
    };
    // Looks for the whole row, so goods and story are checked together with the order and its
    // product.
    auto has = [](const Player& player, const std::string& order, const std::string& goods, const std::string& story) {
        const std::string row = R"({"transaction_id":")" + order + R"(","product_id":"4.99","goods":")" + goods + R"(","data":"","story":")" + story + "\"}";
        return player.Ask("v1/account/orders").find(row) != std::string::npos;
    };
    const std::string word = R"("word":")" + std::string(32, 'w') + "\"", gems = R"("goods":"gems","story":"hers",)";
    EXPECT_EQ(Field(report(guest, "first", "guest", gems), "userid"), guest.id);
    // The receipt names the guest, so the order is booked there although Anna's game reports it.
    // The answer tells whose it is.
    EXPECT_EQ(Field(report(anna, "second", "guest", gems), "userid"), guest.id) << "the store has told another phone";
    EXPECT_EQ(Field(report(anna, "third", "anna", ""), "is_new"), "1");
    // A buyer without an account here is refused, so the order isn't booked for the one who
    // reports it.
    EXPECT_EQ(Field(report(anna, "nobody's", "carl", gems), "error"), "1") << "he may still come";
    for (const char* order : {"first", "second"})
        EXPECT_TRUE(has(guest, order, "gems", "hers")) << order;
    EXPECT_TRUE(has(anna, "third", "unknown", "")) << "it is for whoever plays there";
    // Without goods in the report they are booked as "unknown", and the story is dropped, because
    // it belongs to the one who shows the order and not to its buyer.
    EXPECT_EQ(Field(report(anna, "shown", "guest", R"("story":"Anna's",)"), "userid"), guest.id);
    EXPECT_TRUE(has(guest, "shown", "unknown", "")) << "her phone has only its receipt: the guest doesn't play her story";

    EXPECT_EQ(Field(guest.Ask("v1/account/moveOut", R"("word":"w")"), "msg"), "too short");
    // The guest leaves everything under a secret word, and whoever brings the word takes it over.
    // That uses the word up, so Ben comes too late.
    EXPECT_EQ(Field(guest.Ask("v1/account/moveOut", word), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/account/moveIn", word), "error"), "0");
    EXPECT_EQ(Field(ben.Ask("v1/account/moveIn", word), "msg"), "nothing there") << "one follows, and nobody else";
    // The move also holds for what comes afterwards: an order bought by the guest now goes to
    // Anna.
    EXPECT_EQ(Field(report(ben, "fourth", "guest", gems), "userid"), anna.id) << "it came late";
    for (const char* order : {"first", "second", "fourth"})
        EXPECT_TRUE(has(anna, order, "gems", "hers")) << order;
    // Ben has no orders, so an answer equal to his shows that the guest's list is empty.
    EXPECT_EQ(guest.Ask("v1/account/orders"), ben.Ask("v1/account/orders")) << "nothing is left";
}

TEST_F(ApiServerTest, AnswersQuestionsWithTheirPictures) {
    Player anna = SignIn("anna"), ben = SignIn("ben");
    std::string storage = anna.Ask("v1/oss/signature");
    // The upload path begins with the player's own part. A name under another player's number is
    // refused with 403, even with a valid token.
    std::string name = Field(storage, "UploadUrl") + "2026/1/2/a.png";
    auto put = [&](const std::string& to, const std::string& bytes) {
        return Client()
            .Put("/pictures/" + to, {{"x-oss-security-token", Field(storage, "SecurityToken")}}, bytes, "image/png")
            ->status;
    };
    EXPECT_EQ(put(name, kPicture), 200);
    EXPECT_EQ(put(name, "<script>"), 415);
    // The first 50 bytes still begin like a picture, so the check must look further than the
    // beginning.
    EXPECT_EQ(put(name, kPicture.substr(0, 50)), 415) << "it broke off on its way";
    EXPECT_EQ(put(ben.id + "/a.png", kPicture), 403);
    // A question may name only pictures that lie in this storage and belong to the one who asks.
    std::string question =
        R"("question":"Where is \"Mira\"?","images":[")" + Field(storage, "ReturnUrl") + name + "\"]";
    EXPECT_EQ(Field(anna.Ask("v1/index/question", question), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/index/question", R"("question":"?","images":["file:///etc/passwd"])"), "error"), "1");
    EXPECT_EQ(Field(ben.Ask("v1/index/question", question), "msg"), "no such picture") << "it is Anna's";

    now += kDay;
    EXPECT_EQ(put(name, kPicture), 403) << "the storage closes again";
    // The address in the list is compared with that of the restarted server, so the stored
    // question must not hold on to the old one.
    Restart();  // at another address
    Support support(settings.database);
    auto waiting = support.Unanswered();
    ASSERT_EQ(waiting.size(), 1u);
    EXPECT_EQ(waiting[0].text, "Where is \"Mira\"?");
    EXPECT_TRUE(support.Reply(waiting[0].id, "At the mill."));
    std::string list = anna.Ask("v1/QuestionReply/index"), id = R"("id":)" + std::to_string(waiting[0].id);
    EXPECT_EQ(Field(list, "content"), "At the mill.");
    // Answered but not read yet: 1 and 0. Asking for the detail marks it as read.
    EXPECT_EQ(Field(list, "is_reply") + Field(list, "is_read"), "10");
    std::string address = server->Address() + "pictures/" + name;
    EXPECT_NE(list.find(address), std::string::npos);
    // Reading a picture takes no token, unlike storing one.
    EXPECT_EQ(Client().Get("/pictures/" + name)->body, kPicture);
    EXPECT_EQ(Field(ben.Ask("v1/user/deleteQuestion", id), "error"), "1");
    EXPECT_EQ(Field(anna.Ask("v1/QuestionReply/detail", id), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/QuestionReply/index"), "is_read"), "1");
    EXPECT_EQ(Field(anna.Ask("v1/user/deleteQuestion", id), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/QuestionReply/index"), "list"), "[]");
    EXPECT_EQ(Client().Get("/pictures/" + name)->status, 404) << "it goes with its question";
}

TEST_F(ApiServerTest, KeepsThePhotographsOfAllQuestionsAndNoMore) {
    Player anna = SignIn("anna");
    // Plants a number of pictures of the given size with time 0, uploads one more through the
    // server and counts what is left. The upload is what makes the server clear up.
    auto kept = [&](int photographs, int bytes) {
        Database file;
        file.Open(settings.database);
        file.Transaction([&] {
            Query(file, "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?2)"
                        " REPLACE INTO pictures SELECT i, ?1, 0, zeroblob(?3) FROM n", std::stoi(anna.id), photographs, bytes)
                .Run();
        });
        std::string storage = anna.Ask("v1/oss/signature");
        httplib::Headers headers{{"x-oss-security-token", Field(storage, "SecurityToken")}};
        EXPECT_EQ(Client().Put("/pictures/" + anna.id + "/a.png", headers, kPicture, "image/png")->status, 200);
        int64_t count = 0;
        file.Transaction([&] {
            Query rows(file, "SELECT count(*) FROM pictures");
            count = rows.Next() ? rows.Number(0) : 0;
        });
        return count;
    };
    // 29 pictures of 4 MiB are 116 MiB and stay, with the new one on top.
    EXPECT_EQ(kept(29, 4 << 20), 30);
    // Now the first three are replaced by larger ones: 3 * 8 + 26 * 4 = 128 MiB. That is too much,
    // and three of the 30 go.
    EXPECT_EQ(kept(3, 8 << 20), 27) << "the oldest ones have made room";
}

TEST_F(ApiServerTest, RanksPlayers) {
    Player anna = SignIn("anna"), ben = SignIn("ben"), cheat = SignIn("cheat");
    Post("v1/token/visitor", "");
    // From here on sign-ins come from another device, until it is changed again below.
    device = std::string(32, 'o');
    // The accounts must be some time old before high levels are believed.
    now += 20 * kDay;
    anna.Save("Anna", 99);
    ben.Save("Ben", 98);
    // Levels that can't be reached must not appear, whether too high or negative.
    for (int wrong : {2000000000, -5})
        cheat.Save("Cheat", wrong);
    // A new account on a new device: level 97 on its first day isn't ranked. Carla's account is
    // just as new, but her device was here 20 days ago.
    SignIn("advert").Save("Cheat", 97);
    device = std::string(32, 'u');
    // The first three bytes would be half of a surrogate pair and the fourth is never valid in
    // UTF-8. Each of the two becomes one replacement character, and the line break becomes a
    // blank.
    SignIn("carla").Save("Carla \xed\xa0\x80\xff\\\\nDora", 97);
    std::string ranking = ben.Ask("v1/ActivityTeam/getTotalRankingList", R"("type":0)");
    EXPECT_EQ(Field(ranking, "current_user_total_ranking"), "2");
    EXPECT_LT(ranking.find("Anna"), ranking.find("Ben"));
    EXPECT_LT(ranking.find("Ben"), ranking.find("Carla")) << "they were a guest on this device before";
    EXPECT_NE(ranking.find("\"Carla \xef\xbf\xbd\xef\xbf\xbd Dora\""), std::string::npos) << "others get whole letters only, and one line";
    EXPECT_EQ(ranking.find("Cheat"), std::string::npos) << "nobody comes so far in a day";
    EXPECT_EQ(Field(ben.Ask("v1/ActivityTeam/getTotalRankingList", R"("type":11)"), "error"), "1");
}

TEST_F(ApiServerTest, KnowsEverybodysPlaceAmongThousands) {
    Player anna = SignIn("anna"), ben = SignIn("ben");
    now += 20 * kDay;
    anna.Save("Anna", 50);
    ben.Save("Ben", 25);
    Database file;
    file.Open(settings.database);
    file.Transaction([&] {
        // Levels 1 to 100, fifty of each
        Query(file, "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 5000)"
                    " INSERT INTO users (id, platform, nickname, ranks)"
                    " SELECT 200000 + i, 'p' || i, 'P' || i, '{\"player_level\":' || (1 + i % 100) || '}' FROM n")
            .Run();
        // The rows above bypass the server, so the table of places is filled by hand as well, with
        // the same formula for the level. If the two differed, the places below would be wrong.
        Query(file, "INSERT INTO places SELECT id, 0, 1 + (id - 200000) % 100 FROM users WHERE id > 200000").Run();
    });
    auto rank = [](const Player& player) {
        return player.Ask("v1/ActivityTeam/getTotalRankingList", R"("type":0)");
    };
    // Levels 51 to 100 lie above Anna with 50 players each: 50 * 50 = 2500, so she is 2501st.
    // Others at level 50 don't push her down.
    EXPECT_EQ(Field(rank(anna), "current_user_total_ranking"), "2501");
    // Above Ben are 75 levels with 50 players each, then Anna, and he comes next: 3752.
    EXPECT_EQ(Field(rank(ben), "current_user_total_ranking"), std::to_string(75 * 50 + 1 + 1));
    anna.Save("Anna", 100);
    // Fifty others are at level 100 too, but only a higher level counts as better, so she is
    // first.
    EXPECT_EQ(Field(rank(anna), "current_user_total_ranking"), "1");
    EXPECT_EQ(Field(rank(ben), "nickname"), "Anna");
    EXPECT_EQ(Field(rank(SignIn("carla")), "current_user_total_ranking"), "0") << "nothing to compare yet";
}

TEST_F(ApiServerTest, TeamsRankTheirMembers) {
    Player anna = SignIn("anna"), ben = SignIn("ben"), master = SignIn("master");
    now += 7 * kDay;  // the league's first run
    auto report = [](int points, int league = 1) {
        return R"("activity_id":111,"dan_grading":)" + std::to_string(league) + R"(,"user_current_integral":)" + std::to_string(points);
    };
    // With a single point she stands at place 20, the last in her team.
    std::string team = Field(anna.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(1)), "team_id");
    std::string ask = R"("activity_id":111,"team_id":)" + team;
    EXPECT_EQ(Field(anna.Ask("v1/ActivityTeam/getRankingListData", ask), "current_user_act_ranking"), "20");
    EXPECT_EQ(Field(ben.Ask("v1/ActivityTeam/getRankingListData", ask), "error"), "1") << "not in the team";
    // Ben joins with 999 and Anna rises to 998, so she must be second. The other league gets a
    // team of its own, although its points are the same.
    EXPECT_EQ(Field(ben.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(999)), "team_id"), team);
    EXPECT_EQ(Field(anna.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(998)), "team_id"), team);
    EXPECT_NE(Field(master.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(998, 9)), "team_id"), team) << "another league";
    // If this were counted, Anna would pass Ben and be first below.
    anna.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(2000000000));  // and nobody believes it
    Restart();  // what has just been told isn't forgotten
    EXPECT_EQ(Field(anna.Ask("v1/ActivityTeam/getRankingListData", ask), "current_user_act_ranking"), "2");
    EXPECT_NE(Field(SignIn("guest").Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(999)), "team_id"), team)
        << "new accounts cost nothing: they compare themselves with each other";
    // The run has ended. A late report still gets the old team as its answer, but its points must
    // not change the places.
    now += 7 * kDay;
    EXPECT_EQ(Field(anna.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(999999)), "team_id"), team);
    EXPECT_EQ(Field(anna.Ask("v1/ActivityTeam/getRankingListData", ask), "current_user_act_ranking"), "2") << "it is over";
    // By now another run of the same event is on, and the same player gets a new team.
    now += 17 * kDay;
    EXPECT_NE(Field(anna.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral", report(1)), "team_id"), team)
        << "each run has its own";
}

TEST_F(ApiServerTest, ARunGoesOnWhenTheCalendarChanges) {
    settings.content = folder;
    // Writes a calendar with one event of three days whose first run begins on the given day.
    // Moving it from 0 to 10 takes the run that is under way out of the calendar.
    auto plan = [&](int first) {
        WriteFile(folder + "/events.json", R"([{"activity_number":111,"ready":1,"every":24,"days":3,"together":1,"first":)"
                                               + std::to_string(first) + "}]");
    };
    plan(0);
    Restart();
    Player anna = SignIn("anna"), ben = SignIn("ben"), carla = SignIn("carla");
    // The start that was announced to the players. A game that sends it proves that it knew the
    // run before the plan changed.
    const std::string begun = R"(,"start":)" + std::to_string(std::stoll(Field(anna.Ask("v2/Activity/index"), "activity_time")));
    auto report = [](const Player& player, int points, const std::string& more = "") {
        std::string answer = player.Ask("v1/ActivityTeam/joinTeamToRefreshIntegral",
                                        R"("activity_id":111,"user_current_integral":)" + std::to_string(points) + more);
        // A refusal has a message and a success a team, so one text serves to compare both.
        return Field(answer, "team_id") + Field(answer, "msg");
    };
    const std::string team = report(anna, 5);
    plan(10);
    now += kDay;
    // Anna is known by her team and needs no start. Ben has none yet and gets in by the start,
    // while Carla, who names neither, is turned away.
    EXPECT_EQ(report(anna, 7), team);
    EXPECT_EQ(report(ben, 6, begun), team) << "they had points, but no team yet";
    EXPECT_EQ(report(carla, 6), "no such event");
    auto place = [&](const Player& player) {
        return Field(player.Ask("v1/ActivityTeam/getRankingListData", R"("activity_id":111,"team_id":)" + team), "current_user_act_ranking");
    };
    // Anna has 7 points and Ben 6: places 1 and 2, read together as "12".
    EXPECT_EQ(place(anna) + place(ben), "12");
    // One day and two more make the three that a run lasts. Ben's 9 points would put him first,
    // but they come too late.
    now += 2 * kDay;
    EXPECT_EQ(report(ben, 9, begun), team);
    EXPECT_EQ(place(anna) + place(ben), "12") << "it is over";
}

TEST_F(ApiServerTest, AnnouncesEventsThatAreReady) {
    settings.content = folder;
    // The second event isn't marked as ready, so it is listed with an empty time.
    WriteFile(
        folder + "/events.json",
        R"([{"activity_number":101,"ready":1,"first":0,"every":17},{"activity_number":102,"first":3,"every":17}])");
    Restart();
    Player anna = SignIn("anna");
    std::string events = anna.Ask("v2/Activity/index");
    // Field takes the first time in the answer, which is that of event 101.
    int64_t start = std::stoll(Field(events, "activity_time"));
    EXPECT_LE(start, now);
    EXPECT_GT(start, now - 3600) << "the first run begins with the server";
    EXPECT_NE(events.find(R"("activity_number":102,"id":102,"description":"","is_always_valid":0,"activity_time":"")"),
              std::string::npos);
    now += 20 * kDay;
    Restart();
    // After 20 days the second run is on, begun on day 17; the third would come on day 34.
    EXPECT_EQ(std::stoll(Field(anna.Ask("v2/Activity/index"), "activity_time")), start + 17 * kDay);
    EXPECT_GT(std::stoll(Field(SignIn("ben").Ask("v2/Activity/index"), "activity_time")), now - 3600)
        << "who comes later has a first day, too";
    // The list is changed without a restart, and the next question already follows it.
    WriteFile(folder + "/events.json", R"([{"activity_number":111,"ready":1,"first":0,"every":17,"together":1}])");
    EXPECT_EQ(std::stoll(Field(SignIn("carla").Ask("v2/Activity/index"), "activity_time")), start + 17 * kDay)
        << "but they meet the others where all play together";
    settings.allEvents = true;
    Restart();
    EXPECT_EQ(anna.Ask("v2/Activity/index").find(R"("activity_time":"")"), std::string::npos);

}

TEST_F(ApiServerTest, AMistakeInAListIsToldWithItsLineAndTakesNothingAway) {
    settings.content = folder;
    const std::string file = folder + "/events.json", good = "[\n{\"activity_number\":101,\"ready\":1,\"every\":17}\n]\n";
    Restart();
    const Player anna = SignIn("anna");
    // Stores a list, asks twice and returns what was written to stderr, without the words that
    // begin each warning. Two questions show whether a warning is repeated, and the event must
    // stay in the answer even while the list can't be read.
    auto told = [&](const std::string& text) {
        WriteFile(file, text);
        testing::internal::CaptureStderr();
        for (int i = 0; i < 2; ++i)
            EXPECT_EQ(Field(anna.Ask("v2/Activity/index"), "activity_number"), "101") << text;
        return Replace(testing::internal::GetCapturedStderr(), "warning: " + file, "");
    };
    EXPECT_EQ(told(good), "");
    // The mistake is told where reading stops, which can be later than where it was made: without
    // the closing brace the next line is the first that doesn't fit. Without the opening bracket
    // it is the closing one.
    for (const auto& [from, to, line] : {std::tuple("}\n]", "},\n]", ":3: "), {"101,", "101,,", ":2: "}, {"17}", "17", ":3: "}, {"[", "", ":3: "}}) {
        const std::string warning = told(Replace(good, from, to));
        EXPECT_TRUE(warning.starts_with(line)) << warning;
        EXPECT_EQ(std::ranges::count(warning, '\n'), 1) << "once is enough: " << warning;
    }
    // The real line break moves the wrong name to the third line. The escaped one inside the text
    // must not be counted, or the warning would say the fourth.
    EXPECT_EQ(told(Replace(good, "\"ready", "\"description\":\"\\n\",\n\"Ready")), ":3: nothing is called \"Ready\" here\n");
    // The list stays valid JSON here, but the value isn't a number.
    EXPECT_EQ(told(Replace(good, "17", "\"16,5\"")), ":2: \"16,5\" is no number\n");
    WriteFile(folder + "/codes.json", "[\n{},\n]");
    testing::internal::CaptureStderr();
    // The check at the start looks through the folder without being asked by a player, and tells
    // of each mistake once as well.
    DesignedLists::Check(folder);
    const std::string atStart = testing::internal::GetCapturedStderr();
    EXPECT_TRUE(atStart.starts_with("warning: " + folder + "/codes.json:3: ")) << atStart;
    EXPECT_EQ(std::ranges::count(atStart, '\n'), 1) << atStart;
    // Without the file the last list that could be read goes on being used.
    std::filesystem::remove(file);
    EXPECT_EQ(Field(anna.Ask("v2/Activity/index"), "activity_number"), "101");
}

TEST_F(ApiServerTest, AKeepersSlipHoldsUpOnlyItsOwnGift) {
    settings.content = folder;
    // The good ones are the first "a", "c" and "h". The others have no code, repeat one, write a
    // prop with a comma, use a fifth prop, a word for a day or a negative amount, or hold neither
    // gift nor text. A prop without an amount, as in "c", is allowed.
    WriteFile(folder + "/mails.json", R"([
{"receive_code":"a","gold":1},
{"gold":2},
{"receive_code":"a","gold":3},
{"receive_code":"b","prop1":"3220,2"},
{"receive_code":"c","prop1":"3220|2","prop2":"3220"},
{"receive_code":"d","gold":4,"prop5":"3220|2"},
{"receive_code":"e","gold":5,"day":"soon"},
{"receive_code":"f","gold":6,"diamond":-6},
{"receive_code":"g"},
{"receive_code":"h","title":"Hello"}])");
    // The first two are the same words once blanks and case are dropped, so the second is refused
    // and the first keeps its gold of 1. An amount of 0 and an unknown name spoil the other two.
    WriteFile(folder + "/codes.json", R"([
{"words":"spring 26","gold":1},
{"words":"Spring26","gold":2}, {"words":"MAY","prop2":"3220|0"},
{"words":"JUNE","gold":3,"gems":3}])");
    Restart();
    const Player anna = SignIn("anna");
    testing::internal::CaptureStderr();
    std::string last, letters;
    // Walks through the mails by naming the last code each time. The limit on letters ends the
    // loop should the server go round in circles.
    for (std::string mail; (mail = anna.Ask("v1/user/getUnreceivedAward", "\"receive_code\":\"" + last + "\""), Field(mail, "is_unreceived") == "1") && letters.size() < 9;)
        letters += last = Field(mail, "receive_code");
    EXPECT_EQ(letters, "ach");
    EXPECT_EQ(Field(anna.Ask("v1/user/receivedWords", R"("words":"SPRING26")"), "gold"), "1");
    for (const char* words : {R"("words":"may")", R"("words":"june")"})
        EXPECT_EQ(Field(anna.Ask("v1/user/receivedWords", words), "msg"), "90061");
    const std::string told = testing::internal::GetCapturedStderr();
    for (const char* line : {"mails.json:3: ", "mails.json:4: ", "mails.json:5: ", "mails.json:7: ", "mails.json:8: ", "mails.json:9: ",
                             "mails.json:10: ", "codes.json:3: \"SPRING26\"", "codes.json:3: \"3220|0\"", "codes.json:4: "})
        EXPECT_NE(told.find(line), std::string::npos) << line << "\n" << told;
    // Seven mails and three codes are wrong, and each is told once, although the mails were asked
    // for several times.
    EXPECT_EQ(std::ranges::count(told, '\n'), 10) << told;
}

TEST(CalendarTest, RunsAreFoundAroundAnyMoment) {
    constexpr int64_t kBorn = 1'767'225'600;  // 1 January 2026
    struct Case { double first, every; const char* yearly; double now; std::vector<double> days; };
    // A repeating event gives four starts, beginning with the run that is on: at day 21.9 that is
    // still day 12, since the next comes at 22. Before the first run the list begins with that
    // one. Without a repetition there is a single start, however long ago. A yearly one gives the
    // last, this and the next year: 11 January is day 10.
    for (const Case& c : {Case{2, 10, "", 0, {2, 12, 22, 32}},
                          {2, 10, "", 12, {12, 22, 32, 42}},
                          {2, 10, "", 21.9, {12, 22, 32, 42}},
                          {0.5, 0, "", 900, {0.5}},
                          {0, 0, "01-11", 5, {10 - 365, 10, 10 + 365}}}) {
        PlannedEvent event;
        event.first = c.first;
        event.every = c.every;
        event.yearly = c.yearly;
        std::vector<int64_t> starts;
        for (double day : c.days)
            starts.push_back(kBorn + int64_t(day * kDay));
        EXPECT_EQ(event.Starts(kBorn, kBorn + int64_t(c.now * kDay)), starts)
            << c.first << " " << c.every << " " << c.now;
    }
}

// What designers wrote is understood, and the store asks for the prices that the server names.
TEST_F(ApiServerTest, ItsContentIsWhole) {
    // Counted before the first request and compared at the end, so a warning about the content
    // during the test makes it fail.
    int warnings = WarningCount();
    Player anna = SignIn("anna");
    std::string events = anna.Ask("v2/Activity/index");
    for (int together : {101, 102, 103, 106, 107}) {
        size_t entry = events.find("{\"activity_number\":" + std::to_string(together) + ",");
        ASSERT_NE(entry, std::string::npos) << together;
        // The leading 0 turns an empty time into the number 0. The check then fails with the
        // event's number, where std::stoll would throw.
        EXPECT_GT(std::stoll("0" + Field(events.substr(entry), "activity_time")), now - 17 * kDay) << together;
    }
    std::string news = Post("/v2/message/index", "");
    EXPECT_EQ(Post("v2/message/index", ""), news) << "a proxy has joined the slashes";
    EXPECT_NE(news.find(R"("data":[{"img":)"), std::string::npos) << news;
    const size_t newest = news.find("\"start\":"), next = news.find("\"start\":", newest + 1);
    EXPECT_GT(std::stoll(news.substr(newest + 8)), std::stoll(news.substr(next + 8))) << "the newest is read first";
    for (const char* language : {"CN", "GB", "DE", "JP", "TW", "FR", "KR", "IT", "PT", "ES"})
        EXPECT_NE(news.find("{\"language\":\"" + std::string(language)), std::string::npos);
    for (std::string path : {"/v1/index/userAgreement", "/v1/index/privacyPolicy"}) {
        std::set<std::string> pages;
        for (const char* language : {"CN", "GB", "DE", "JP", "TW", "FR", "KR", "IT", "PT", "ES"})
            pages.insert(Client().Get(path + "?language=" + language)->body);
        // As a set drops equal pages, ten are left only if every language has its own text.
        EXPECT_EQ(pages.size(), 10u);
        EXPECT_NE(pages.begin()->find("</html>"), std::string::npos);
        std::string english = Client().Get(path + "?language=GB")->body;
        // A language that is absent, empty or unknown gives the English page, and so does one that
        // is written like a path.
        for (const char* other : {"", "?language=", "?language=../../keys", "?x"})
            EXPECT_EQ(Client().Get(path + other)->body, english) << other;
    }

    std::string table, prices = Post("v1/account/vipnew", "");
    ASSERT_TRUE(ReadFile("content/tables/qx_recharge_product.json", table));
    // The table is a bare list, so it is wrapped into an object that a record can be read from.
    Rec<Products> store = FromJson<Products>("{\"products\":" + table + "}");
    for (const Product& product : store->products)
        EXPECT_NE(prices.find("{\"money\":" + product.money + ",\"product_id\":\"" + product.product_id + "\""),
                  std::string::npos)
            << product.product_id;
    EXPECT_EQ(WarningCount(), warnings);
}

TEST_F(ApiServerTest, ThePrivacyPolicyTellsWhoRunsTheServer) {
    auto page = [&](const char* name) { return Client().Get("/v1/index/" + std::string(name) + "?language=DE")->body; };
    EXPECT_EQ(page("privacyPolicy").find("betreibt"), std::string::npos);
    settings.keeper = "Ann & Ben <ann@example.org>";
    Restart();
    // The keeper's name goes into a page, so "&" and "<" are written as entities and can't be
    // taken for markup. It appears in the policy only, not in the agreement.
    EXPECT_NE(page("privacyPolicy").find("<p>Diesen Server betreibt: Ann &amp; Ben &lt;ann@example.org></p>\n</html>"), std::string::npos);
    EXPECT_EQ(page("userAgreement").find("Ann"), std::string::npos);
}

TEST_F(ApiServerTest, OnlyAFileThatNobodyCanReadIsSetAside) {
    for (const char* spoil : {"it is damaged", "it is too old"}) {
        SCOPED_TRACE(spoil);
        const Player anna = SignIn("anna");
        anna.Save("Anna", 7);
        server = nullptr;
        // A file that can be read must stay where it is, so setting it aside does nothing here.
        EXPECT_FALSE(Database::SetAside(settings.database));
        if (std::string(spoil) == "it is damaged") {
            ASSERT_TRUE(WriteFile(settings.database, std::string(9000, 'x')));
        } else {
            Database file;
            file.Open(settings.database);
            // Gives the file a version that the server refuses to open, while its contents stay
            // whole.
            file.Transaction([&] { Query(file, "PRAGMA user_version = 7").Run(); });
        }
        server = std::make_unique<ApiServer>();
        // The start fails and leaves the file alone; putting it away is a step of its own. Only
        // then does the next start make a new, empty one.
        EXPECT_FALSE(server->Start(settings));
        EXPECT_TRUE(Database::SetAside(settings.database));
        Restart();
        EXPECT_EQ(Field(SignIn("anna").Ask("v1/UserGameProgress/index"), "list"), "[]");
    }
}

// Its keeper has gone back to this program, and the file has grown since.
TEST_F(ApiServerTest, AFileWithColumnsThatItDoesNotKnowServesAllTheSame) {
    server = nullptr;
    {
        Database file;
        file.Open(settings.database);
        file.Transaction([&] {
            // The names are gathered before the first change, so the schema isn't altered while a
            // query still reads it. SQLite's own tables are left out, because they can't be
            // altered.
            std::vector<std::string> tables;
            for (Query table(file, "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'"); table.Next();)
                tables.push_back(table.Text(0));
            for (const std::string& table : tables)
                Query(file, ("ALTER TABLE " + table + " ADD COLUMN later INTEGER NOT NULL DEFAULT 0").c_str()).Run();
        });
    }
    Restart();
    const Player anna = SignIn("anna");
    // Saving a progress and booking an order both write new rows into the widened tables.
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    EXPECT_EQ(Field(anna.Ask("v1/account/add", R"("transaction_id":"7","product_id":"4.99","receipt_data":")"
                                                   + Sign("platform", {"purchase", "anna", "7", "4.99"}) + "\""),
                    "is_new"),
              "1");
}

// On a full disk there may be no room for pages that are mapped into memory, and touching them ends the game.
TEST_F(ApiServerTest, InsideAGameNoFileIsMappedIntoMemory) {
    for (bool isInGame : {false, true}) {
        server = nullptr;
        settings.database = folder + (isInGame ? "/game.db" : "/crowd.db");
        settings.isInGame = isInGame;
        Restart();
        EXPECT_EQ(Field(SignIn("anna").Save("Anna", 7), "error"), "0");
        // SQLite keeps the index of its write-ahead log in the file ending in "-shm" and maps it
        // into memory. It must exist for a crowd and not inside a game.
        EXPECT_EQ(std::filesystem::exists(settings.database + "-shm"), !isInGame) << "a crowd writes quicker so";
    }
    Database().Open("", true);  // a game that keeps nothing has no file
}

TEST_F(ApiServerTest, OnAFullDiskItTellsWhatItKnowsAndTakesNoProgressThatItCantKeep) {
    const Player anna = SignIn("anna");
    anna.Save("Anna", 7);
    // In the second round the stored level must still be 7, which shows that the 8 refused in the
    // first round wasn't kept. Signing in and reading work in both.
    for (bool isFull : {true, false}) {
        settings.diskIsFull = isFull;
        Restart();
        EXPECT_NE(anna.Ask("v1/UserGameProgress/index").find(R"("playerLevel":7)"), std::string::npos);
        EXPECT_EQ(SignIn("anna").id, anna.id);
        EXPECT_EQ(Field(anna.Save("Anna", 8), "msg"), isFull ? "no room" : "");
    }
    server = nullptr;
    Database().Open(settings.database, true);
    // Writing beyond the limit sends this signal, which ends the process unless it is ignored.
    // Ignored, the write simply fails, much as on a full disk.
    signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit becomes 0. The hard one stays, as it couldn't be raised again without
    // privileges.
    const rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_ANY_THROW(Database().Open(settings.database, true)) << "a game hears of it before its player signs in";
    // The limit holds for the whole process, so it must be lifted before anything else writes a
    // file.
    setrlimit(RLIMIT_FSIZE, &before);
}

TEST_F(ApiServerTest, TheLastOfTheDiskIsForThoseWhoPlayAlready) {
    SignIn("anna");
    Post("v1/token/visitor", "");
    // More bytes than a disk has free, so the server counts as having reached its reserve from the
    // start.
    settings.reserve = 1ull << 60;
    Restart();
    now += 2 * kDay;
    EXPECT_EQ(Field(Post("v1/token/visitor", ""), "error"), "0");
    // The name is new, but this device had a guest before, so it counts as somebody who plays
    // already.
    EXPECT_EQ(Field(SignIn("once a guest here").Save("Ben", 8), "error"), "0");
    // On an unknown device an old account still gets in and may save. A new guest and a new name
    // are refused.
    device += "2";
    EXPECT_EQ(Field(SignIn("anna").Save("Anna", 8), "error"), "0");
    EXPECT_EQ(Field(Post("v1/token/visitor", ""), "msg"), "no room");
    EXPECT_EQ(Field(Post("v2/token/oauth", Platform("carl")), "msg"), "no room");
}

TEST_F(ApiServerTest, WhatWasDeletedIsRoomForNewPlayers) {
    constexpr uintmax_t kMegabyte = 1 << 20;
    server = nullptr;
    {
        Database file;
        file.Open(settings.database);
        // Dropping the table leaves its pages free inside the file, which doesn't shrink by
        // itself. About 64 MiB can then be filled without taking more of the disk.
        for (const char* sql : {"CREATE TABLE large AS SELECT zeroblob(64 << 20)", "DROP TABLE large"})
            file.Transaction([&] { Query(file, sql).Run(); });
    }
    // The reserve is set above the free space by 32 and by 96 MiB. The 64 MiB inside the file make
    // up for the first but not for the second.
    for (const auto& [more, refusal] : {std::pair(32 * kMegabyte, ""), {96 * kMegabyte, "no room"}}) {
        server = nullptr;
        settings.reserve = std::filesystem::space(folder).available + more;
        Restart();
        // A new device each time, since a guest who was here before would be let in anyway.
        device += "2";
        EXPECT_EQ(Field(Post("v1/token/visitor", ""), "msg"), refusal);
    }
}
