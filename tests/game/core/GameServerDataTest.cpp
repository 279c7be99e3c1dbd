/*
 * Checks that a player's progress survives as one JSON document: SetGameServerData returns it,
 * FromText reads and checks it, and ParseServerData puts it into memory and Store. A document is
 * refused as a whole when the player's level or the board is unusable, while other damaged members
 * cost only themselves. GameData, Store and the list of slots are shared by the whole process, so
 * the fixture builds the same progress before each test and clears it afterwards. Slots
 * constructed inside a test take part only while they exist.
 */
#include "game/core/GameServerData.h"

#include <gtest/gtest.h>

#include "engine/core/Strings.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/ServerRecords.h"
#include "game/core/TaskModel.h"

namespace {
struct Tile {
    int type = 0;
    RECORD(Tile, type);
};
}

// Lists only the top-level names: Skip passes over a whole value, so the members of nested objects
// don't show.
static std::vector<std::string> MemberNames(const std::string& document) {
    std::vector<std::string> names;
    JsonReader json(document);
    for (json.Next(); json.Peek() == JsonReader::Key; json.Skip()) {
        names.push_back(json.ToString());
        json.Next();
    }
    return names;
}

// A key doesn't tell the type of its value, so each is read as text, whole number and float; a
// change in any of them shows in the comparison.
static std::vector<std::string> Stored() {
    std::vector<std::string> entries;
    for (const std::string& key : Store::Keys())
        entries.push_back(key + "=" + Store::Text(key) + ToText(Store::Int64(key)) + ToText(Store::Float(key)));
    return entries;
}

namespace {
// A player of level 4 with a small board, a bag and a few settings.
class GameServerDataTest : public testing::Test {
protected:
    void SetUp() override {
        Store::Open("");
        // GameData is a single shared instance, so reading from the emptied Store is what resets
        // it. The values set afterwards go to the Store slot by slot, and the last read puts
        // memory into the state after a start.
        Store::DeleteAll();
        data.ReadLocalData();
        SignIn(5);
        data.playInfo->playerLevel = 4;
        data.playInfo->curTime = 5000000000;
        data.orderInfoList.push_back(std::make_shared<OrderInfo>(OrderInfo{3}));
        data.bagDic["2012"] = 4;
        data.bagDic["1030"] = 2;
        data.magnetInfo = std::make_shared<MagnetInfo>();
        board["1,-2,0"] = Tile{4};
        // A float has steps of 128 at this size and would turn this into 1700000000, so the
        // restored value shows whether it went through one.
        Store::SetInt("lastDay", 1700000001);
        Store::SetText("language", "fr");
        for (SaveSlot* slot : SaveSlot::All())
            slot->Save();
        data.ReadLocalData();  // what a start adds is there
    }
    void TearDown() override { Store::DeleteAll(); data.ReadLocalData(); }

    static void SignIn(int userid) { Store::SetText("loginInfo", ToJson(LoginInfo{userid})); }
    bool Restore(const std::string& text) {
        auto document = GameServerData::FromText(text);
        if (document)
            data.ParseServerData(*document);
        return bool(document);
    }

    GameData& data = GameData::Instance();
    Saved<Dict<std::string, Tile>> board{
        "OpenMapDic", WhenMissing::Skip, {18, "openMapKeyList", "openMapValueList", WhenAbsent::Clear}};
    Saved<Dict<std::string, Tile>> zooBoard{
        "ZooSceneOpenMapDic", WhenMissing::Skip, {20, "openZooMapKeyList", "openZooMapValueList"}};
};
}

TEST_F(GameServerDataTest, MembersHaveTheirNamesAndOrder) {
    EXPECT_EQ(Join(MemberNames(data.SetGameServerData()), " "),
              "boxStateList buildInfoList orderInfoList playInfo tuJianList bagDicKeyList bagDicValueList "
              "openMapKeyList openMapValueList openZooMapKeyList openZooMapValueList taskDicKeyList taskDicValueList playerPrefsInfo magnetInfo followData");
}

TEST_F(GameServerDataTest, ADocumentBringsBackTheWholeProgress) {
    std::string document = data.SetGameServerData();
    std::vector<size_t> cells;
    board.onReplaced.Add([&] { cells.push_back(board.Count()); });
    data.ClearData();
    zooBoard["0,0,0"] = Tile{1};
    ASSERT_TRUE(Restore(document));
    EXPECT_EQ(Store::Int64("lastDay"), 1700000001) << "exact to the second";
    EXPECT_EQ(cells, (std::vector<size_t>{0, 1})) << "the board's owner hears of both";
    EXPECT_TRUE(zooBoard.Empty()) << "its player has never been there";
    EXPECT_EQ(data.SetGameServerData(), document);
    data.ReadLocalData();
    EXPECT_EQ(data.SetGameServerData(), document) << "the next start reads the same";
}

// A lesson's mark, what of an offer has been given
TEST_F(GameServerDataTest, AValueWithAKeyOfItsOwnTravelsOnFromPhoneToPhone) {
    const std::string anothers = data.SetGameServerData();
    Store::SetInt("someLesson", 2);
    Store::SetText("someOffer", "0,1");
    std::string document = data.SetGameServerData();
    for (int phone = 0; phone < 2; ++phone) {
        data.ClearData();
        Store::DeleteAll();
        ASSERT_TRUE(Restore(document));
        EXPECT_EQ(Store::Int("someLesson"), 2);
        EXPECT_EQ(Store::Text("someOffer"), "0,1");
        EXPECT_EQ(data.SetGameServerData(), document);
    }
    ASSERT_TRUE(Restore(anothers));
    EXPECT_FALSE(Store::Has("someLesson"));

    // What is the device's stays there, whatever a document says.
    Store::SetText("pendingPurchase", "{}");
    SignIn(5);
    const std::string before = Store::Text("loginInfo");
    EXPECT_EQ(data.SetGameServerData().find("pendingPurchase"), std::string::npos);
    // Slips three keys into the settings. The first two belong to the device, and playInfo has a
    // document member of its own, so none of them may be overwritten from here.
    ASSERT_TRUE(Restore(Replace(anothers, "\"playerPrefsInfo\":{", R"("playerPrefsInfo":{"loginInfo":"x","pendingPurchase":"x","playInfo":"x",)")));
    EXPECT_EQ(Store::Text("loginInfo"), before);
    EXPECT_EQ(Store::Text("pendingPurchase"), "{}");
    EXPECT_NE(Store::Text("playInfo"), "x");
}

TEST_F(GameServerDataTest, ANewPhoneIsAsLoudAsTheLastOneAndOthersStayAsTheyAre) {
    Store::SetFloat("musicVolume", 0);
    const std::string silent = data.SetGameServerData();
    // The document's volume counts only where the Store has none. Reading with the default 1 tells
    // a stored 0 from a missing value.
    for (bool isNew : {true, false}) {
        SCOPED_TRACE(isNew);
        Store::DeleteAll();
        if (!isNew)
            Store::SetFloat("musicVolume", 0.25f);
        ASSERT_TRUE(Restore(silent));
        EXPECT_EQ(Store::Float("musicVolume", 1), isNew ? 0 : 0.25f);
        EXPECT_FALSE(Store::Has("effectVolume")) << "nobody has ever changed it";
    }
}

TEST_F(GameServerDataTest, WhatEveryDocumentHoldsStartsEmptyWithoutIt) {
    // The bag has a key but no value list, the orders are missing and an unknown member comes
    // along; none of this makes the document unusable. The task says 7 but is filed under 2010,
    // and the key wins.
    ASSERT_TRUE(Restore(R"({"playInfo":{"playerLevel":2},"bagDicKeyList":["10"],"magnetInfo":null,)"
                        R"("openMapKeyList":["0,0,0"],"openMapValueList":[{"type":1}],"laterMember":{"a":[1]},)"
                        R"("taskDicKeyList":[2010],"taskDicValueList":[{"taskId":7,"completeTime":1}]})"));
    EXPECT_EQ(data.playInfo->playerLevel, 2);
    EXPECT_TRUE(data.orderInfoList.empty());
    EXPECT_TRUE(data.bagDic.Empty()) << "keys without values are no pairs";
    EXPECT_EQ(TaskModel::Instance().taskStateDic[2010]->taskId, 2010) << "its key counts";
    EXPECT_FALSE(data.magnetInfo);
    EXPECT_FALSE(Store::Has("magentinfokey")) << "or the next start would bring the old one back";
}

TEST_F(GameServerDataTest, ABrokenOrForeignDocumentChangesNothing) {
    std::string good = data.SetGameServerData();
    auto before = Stored();
    // Among these are a document cut in half, a closing brace too many, levels of 0 and 99999999,
    // and boards whose key has dots and a slash or whose two lists differ in length. Each has to
    // fail before anything is written.
    std::vector<std::string> documents = {
        "", "null", "[]", "{}", R"({"playInfo":{"playerLevel":3}})", good.substr(0, good.size() / 2), good + "}",
        Replace(good, "\"playInfo\"", "\"playInfos\""), Replace(good, "\"playerLevel\":4", "\"playerLevel\":0"),
        Replace(good, "\"playerLevel\":4", "\"playerLevel\":99999999"), Replace(good, "[\"1,-2,0\"]", "[]"),
        Replace(good, "1,-2,0", "1,../,0"), Replace(good, "[{\"type\":4}]", "[]"),
    };
    for (const std::string& document : documents) {
        ASSERT_NE(document, good);
        EXPECT_FALSE(Restore(document)) << document;
        EXPECT_EQ(Stored(), before) << document;
        EXPECT_EQ(data.SetGameServerData(), good) << document;
    }
}

TEST_F(GameServerDataTest, AMemberThatCantBeReadCostsOnlyItself) {
    std::string good = data.SetGameServerData();
    // In turn: a bag key that reads a/b, the key 2012 twice, values that are no list, and orders
    // and magnet given as 5. In the last two the old value moves to x, so the JSON around it stays
    // valid.
    std::pair<std::string, std::function<bool()>> cases[] = {
        {Replace(good, "\"1030\"", "\"a\\/b\""), [&] { return data.bagDic.Empty(); }},
        {Replace(good, "\"1030\"", "\"2012\""), [&] { return data.bagDic.Empty(); }},
        {Replace(good, "\"bagDicValueList\":[4,2]", "\"bagDicValueList\":7"), [&] { return data.bagDic.Empty(); }},
        {Replace(good, "\"orderInfoList\":[", "\"orderInfoList\":5,\"x\":["), [&] { return data.orderInfoList.empty(); }},
        {Replace(good, "\"magnetInfo\":{", "\"magnetInfo\":5,\"x\":{"), [&] { return !data.magnetInfo; }},
    };
    for (const auto& [document, startsEmpty] : cases) {
        ASSERT_NE(document, good);
        // Refills the members first, so that an empty one can only come from the damaged document.
        ASSERT_TRUE(Restore(good));
        EXPECT_FALSE(startsEmpty());
        ASSERT_TRUE(Restore(document)) << document;
        EXPECT_TRUE(startsEmpty()) << document;
        EXPECT_EQ(data.playInfo->playerLevel, 4);
        EXPECT_EQ(board.Count(), 1u);
    }
    EXPECT_EQ(std::ranges::count_if(Store::Keys(), [](const std::string& key) { return key.find(".damaged-") != key.npos; }), 3)
        << "what couldn't be read is kept";
}

TEST_F(GameServerDataTest, AProgressNeverMixesWithTheOneBefore) {
    // Written before the bakery slot exists, so this document says nothing of it. The next one is
    // written with the slot present but empty, which counts as a statement that the player has
    // none.
    std::string newcomer = data.SetGameServerData();
    Saved<Rec<Tile>> bakery{"BakeryInfo", WhenMissing::Skip, {120, "bakeryInfo"}};
    std::string without = data.SetGameServerData();
    auto meet = [&] {
        bakery = std::make_shared<Tile>(Tile{5});
        bakery.Save();
        zooBoard["0,0,0"] = Tile{1};
        zooBoard.Save();
    };
    meet();
    ASSERT_TRUE(Restore(without));
    EXPECT_FALSE(bakery || Store::Has("BakeryInfo")) << "the player has never met it";
    EXPECT_TRUE(zooBoard.Empty());
    EXPECT_EQ(data.SetGameServerData(), without);
    meet();
    ASSERT_TRUE(Restore(newcomer));
    EXPECT_TRUE(bakery) << "an older game's document can't tell";
}

TEST_F(GameServerDataTest, WhatOnlyNewerGamesKnowIsKeptForThem) {
    std::string mine = data.SetGameServerData();
    // Drops the closing brace and appends members that no slot knows. The name holds a comma, an
    // escaped quote and a brace, so finding its end takes a reader that respects strings.
    std::string newer = mine.substr(0, mine.size() - 1) + R"(,"bakeryInfo":{"type":5,"name":"a, \"b}"},"bunKeys":["1"],"buns":[{"type":3}]})";
    ASSERT_TRUE(Restore(newer));
    EXPECT_EQ(data.SetGameServerData(), newer);
    {
        Saved<Rec<Tile>> bakery{"BakeryInfo", WhenMissing::Skip, {120, "bakeryInfo"}};
        Saved<Dict<std::string, Tile>> buns{"Buns", WhenMissing::Skip, {121, "bunKeys", "buns"}};
        // Here the new slots take over the members that were kept for them. The second read below
        // must find the saved 6 and not bring back the kept 5.
        data.ReadLocalData();  // the first start after the update
        EXPECT_EQ(bakery->type, 5);
        EXPECT_EQ(buns["1"].type, 3);
        bakery->type = 6;
        bakery.Save();
        data.ReadLocalData();
        EXPECT_EQ(bakery->type, 6);
    }
    ASSERT_TRUE(Restore(newer));
    data.ClearData();
    EXPECT_EQ(data.SetGameServerData().find("bakery"), std::string::npos) << "it leaves with its player";
}

namespace {
struct Answer {
    int error = 0;
    Rec<GameServerData> scene;
    RECORD(Answer, error, scene);
};
}

TEST_F(GameServerDataTest, AServersAnswerCarriesItAsObjectOrText) {
    std::string text = data.SetGameServerData();
    // The error follows the scene here, so reading the scene has to stop exactly at its end.
    // ToJson writes in RECORD's order, which is why the expected text has the error first.
    auto answer = FromJson<Answer>("{\"scene\":" + text + ",\"error\":3}");
    ASSERT_TRUE(answer->scene);
    EXPECT_EQ(answer->scene->Text(), text);
    EXPECT_EQ(answer->error, 3);
    EXPECT_EQ(ToJson(*answer), "{\"error\":3,\"scene\":" + text + "}");
    JsonWriter quoted;
    quoted.Put(text);
    EXPECT_EQ(FromJson<Answer>("{\"scene\":" + quoted.Text() + "}")->scene->Text(), text);
    for (const char* other : {"{}", "{\"scene\":null}", "{\"scene\":{\"a\":1},\"error\":1}", "{\"scene\":[]}"})
        EXPECT_FALSE(FromJson<Answer>(other)->scene) << other;
}

TEST_F(GameServerDataTest, ReplacedProgressIsKeptForItsPlayer) {
    std::string mine = data.SetGameServerData();
    // Level 2 replaces level 4, and the replaced progress is kept for player 5, who is signed in.
    // The sign-ins below change only loginInfo, so that alone decides whether the copy is offered.
    ASSERT_TRUE(Restore(Replace(mine, "\"playerLevel\":4", "\"playerLevel\":2")));
    SignIn(6);
    EXPECT_FALSE(data.KeptProgress()) << "another player's";
    SignIn(5);
    auto kept = data.KeptProgress();
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->playInfo->playerLevel, 4);
    data.ParseServerData(*kept);
    EXPECT_EQ(data.SetGameServerData(), mine);
}

TEST_F(GameServerDataTest, LogOutLeavesLanguageAndConsentsOnly) {
    Store::SetInt("Privacy_show", 1);
    Store::SetInt("IsChinese", 0);
    Store::SetInt("GuideId", 12);
    Store::SetText("pendingPurchase", "{}");
    data.isIsolaLandGuid = true;
    data.ClearData();
    EXPECT_FALSE(data.isIsolaLandGuid);
    EXPECT_EQ(Store::Text("language"), "fr");
    EXPECT_EQ(Store::Int("Privacy_show"), 1);
    EXPECT_TRUE(Store::Has("IsChinese"));
    EXPECT_TRUE(Store::Has("pendingPurchase")) << "paid for, perhaps";
    for (const char* gone : {"loginInfo", "GuideId", "lastDay", "magentinfokey"})
        EXPECT_FALSE(Store::Has(gone)) << gone;
    // Store and memory both have to be fresh, or the next start or save would bring the old level
    // back.
    EXPECT_EQ(FromJson<PlayInfo>(Store::Text("playInfo"))->playerLevel, 1);
    EXPECT_EQ(data.playInfo->playerLevel, 1);
    EXPECT_FALSE(data.magnetInfo);
    // The first log-out kept the level 4 progress for player 5; this one finds only fresh data and
    // must not replace that copy.
    data.ClearData();
    SignIn(5);
    EXPECT_TRUE(data.KeptProgress()) << "a second, empty log-out doesn't push out the copy";
}
