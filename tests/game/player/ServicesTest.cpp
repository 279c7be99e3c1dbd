/*
 * Runs the game's client against a real ApiServer in the same process and checks what reaches the
 * player, the server and the cloud when requests fail, arrive late or come from another account.
 * The fixture starts the server in a temporary folder, installs a desktop device and signs in; the
 * tests then click through dialogs and let Settle play frames until the traffic has died down.
 * Server.Break makes a chosen route fail, and moving later shifts the server's clock. Much of the
 * client's state is static, so each test relies on TearDown to clear it.
 */
#include <atomic>
#include <thread>

#include "device/DesktopDevice.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/ServiceRecords.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/letters/Gifts.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/ui/BackKey.h"
#include "game/ui/DialogManager.h"
#include "server/ApiServer.h"
#include "server/Support.h"
#include "tests/TempFolder.h"
#include "tests/game/play/MapTest.h"

// The tip shown when a request gets no answer at all, as when the server drops it or its reply is
// lost.
constexpr int kUnreachable = 92801;

namespace {
// A signed-in player on the main map, two days after their first sign-in, and the server with all that it offers.
class ServicesTest : public MapTest, public Living {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // The clock reads later through this on each call, so a test moves the server's time just
        // by adding seconds to it.
        ASSERT_TRUE(server.Start({.database = folder.path + "/server.db", .content = "content/server", .appkey = "k",
                                  .appSecret = "s", .platformSecret = "p", .now = [this] { return kNoon + later; }}));
        Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{.platformSecret = "p"}));
        // The device is stepped with every frame, so its answers arrive while Settle or Frames
        // plays on.
        App::EachFrame([] { Device::Current()->Step(); });
        NetManager::SetServer(server.Address(), "k", "s");
        AdManager::Listen();
        NetManager::Listen();
        // Keeps only the number of the latest tip, which is how the tests learn what the player
        // was told.
        Hooks::showTip.Add(this, [this](int text) { tip = text; });
        SignIn();
        ASSERT_TRUE(NetManager::IsSignedIn());
        // Set after the sign-in, so the account is made at noon on the first day and everything
        // after that happens two days on.
        later = 2 * 86400;
    }
    // Signs in twice over: the platform's user is stored first, then the game's own login is
    // requested. It returns once both have settled, so callers can check the result at once.
    // Changing device().signIn beforehand brings in another account.
    static void SignIn() {
        AdManager::VekLoginGame([](Rec<VEKUserInfo> user) {
            CommondInfo::vekUserInfo = std::move(user);
            NetManager::LoginRequestUserData({});
        }, {});
        Settle();
    }
    void TearDown() override {
        // Connections are closed before the map and the device go. The static records below are
        // emptied because the next test in this process would otherwise find them.
        Http::Close();
        MapTest::TearDown();
        Device::Use(nullptr);
        CommondInfo::loginInfo = nullptr;
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::feedBackInfos.clear();
        GameData::Instance().emailRewardInfo = GameData::Instance().reloadInfo = nullptr;
    }
    // Plays on until nothing has been under way for a while.
    static void Settle() {
        // Needs 80 frames in a row with nothing awaited; one pending request sets the count back
        // to 0. The short sleep gives the network real time to answer, since frames alone pass
        // much faster than a reply.
        for (int calm = 0; calm < 80; calm = App::Awaits() ? 0 : calm + 1) {
            if (App::Awaits())
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames(1);
        }
    }
    // Fails the test with the path if the part is missing or hidden, but still returns what it
    // found, which may be null.
    static Object* Part(const std::string& path) {
        auto part = Scene::Find("Canvas/" + path);
        EXPECT_TRUE(part && part->Shown()) << path;
        return part.Get();
    }
    // Presses the button directly instead of tapping its place on the screen, then waits for
    // whatever the press has set off. A missing part is reported by Part and skipped.
    static void Click(const std::string& path) {
        if (Object* part = Part(path))
            part->Get<Button>()->Click();
        Settle();
    }
    static void Write(const std::string& path, const std::string& text) { Part(path)->Get<InputField>()->SetText(text); }
    // Tells whether the cover over the whole screen is still up, which would keep the player from
    // going on after a failure.
    static bool Covered() {
        auto cover = Scene::Find("Canvas/topMask");
        return cover && cover->Shown();
    }
    // The settings of the device in use, by reference, so a test can switch account, picture or
    // secret midway.
    static DesktopSettings& device() { return static_cast<DesktopDevice*>(Device::Current())->settings; }
    TempFolder folder;
    ApiServer server;
    int64_t later = 0;
    int tip = 0;
};
}

TEST_F(ServicesTest, AMailIsPaidOnceWhateverTheServerHasHeard) {
    Enter();
    Settle();
    Part("PrefabmainPanel/serverbtn/emailBtn");
    Part("EmailDlg");
    TakePicture("Mail");
    int coins = player().gold, stamina = player().tiLi;
    // The server refuses the first receipt, yet the 200 coins and 30 stamina are expected at once,
    // and neither of the two later starts may offer the mail again.
    server.Break("v1/user/receivedAward", {.status = 500, .times = 1});
    Click("EmailDlg/view/btn");
    EXPECT_EQ(player().gold, coins + 200);
    EXPECT_EQ(player().tiLi, stamina + 30);
    for (int start = 0; start < 2; ++start) {
        Enter();
        Settle();
        EXPECT_FALSE(DialogManager::IsOpen("EmailDlg"));
        EXPECT_EQ(Scene::Find("emailBtn"), nullptr);
    }
    later += 7 * 86400;
    Enter();
    Settle();
    Part("EmailDlg");
    // A week on, another mail opens by itself. Closing it pays nothing, so the total stays at 200
    // above the start until the mail is reopened by its button and accepted, which adds 500 and
    // makes 700.
    Click("EmailDlg/view/close");
    EXPECT_EQ(player().gold, coins + 200);
    Click("PrefabmainPanel/serverbtn/emailBtn");
    Click("EmailDlg/view/btn");
    EXPECT_EQ(player().gold, coins + 700) << "the next one";
}

TEST_F(ServicesTest, AMailIsForWhoeverHasAskedForIt) {
    Rec<EmailRewardInfo> mail;
    auto ask = [&] { NetManager::SendGetRewardEmail([&](Rec<EmailRewardInfo> found) { mail = std::move(found); }, false); };
    ask();
    Settle();
    ASSERT_TRUE(mail);
    // Holds the second answer back for half a second, so that the account changes while the
    // request is under way.
    server.Break("v1/user/getUnreceivedAward", {.delay = 0.5f, .times = 1});
    ask();
    device().signIn = "GOOGLE";
    SignIn();
    // The first answer is still in mail at this point unless the callback runs again, so an empty
    // record proves that the late answer was turned into none and not merely ignored.
    EXPECT_FALSE(mail) << "the server holds it for its owner";
}

TEST_F(ServicesTest, AMailWaitsForOtherDevicesUntilTheCloudHasItsGifts) {
    Enter();
    NetManager::BeginUploads();
    Settle();
    // Atomic because the server may run this callback on a thread of its own while the test reads
    // the flag.
    std::atomic<bool> isReceived = false;
    server.Break("v1/user/receivedAward", {.waits = [&](bool) { isReceived = true; }});
    // No count is given here; the same route is released further down with a count of 0. Until
    // then no progress can reach the cloud, so the receipt must not be sent either.
    server.Break("v1/UserGameProgress/add", {.status = 500});
    Click("EmailDlg/view/btn");
    later += 7 * 86400;
    Enter();
    Settle();
    EXPECT_FALSE(isReceived) << "also when it has been asked for again";
    Part("EmailDlg");
    // The unacknowledged mail doesn't block the queue: the dialog shows the next one while the
    // first still waits for its receipt.
    EXPECT_EQ(GameData::Instance().emailRewardInfo->receive_code, "first week") << "the one behind it";
    server.Break("v1/UserGameProgress/add", {.times = 0});
    Enter();
    Settle();
    EXPECT_TRUE(isReceived);
}

TEST_F(ServicesTest, WhatIsGivenOnlyOnceIsInTheCloudAtOnce) {
    Enter();
    NetManager::BeginUploads();
    Settle();
    auto cloudHasGems = [] {
        // Starts at -1 and falls back to it when no document comes, so a failed download can't
        // pass for a player with 0 gems. The callback writes to this local, which is why the
        // function settles before it returns.
        int gems = -1;
        NetManager::GetServerDate([&](NetResult, const Rec<GameServerData>& document) { gems = document ? document->playInfo->zuanShi : -1; });
        Settle();
        return gems == player().zuanShi;
    };
    DialogManager::Open("ExchangLiheDlg");
    Frames(20);  // until it hears taps
    Write("ExchangLiheDlg/view/InputField", "onceuponatime");
    // The answer takes half a second, which leaves room for a second tap and for an upload that
    // departs without the gems. A further upload has to bring them to the cloud afterwards.
    server.Break("v1/user/receivedWords", {.delay = 0.5f});
    TapAgain(Part("ExchangLiheDlg/view/send")->Position());
    NetManager::UpGameDataToServer([](bool) {}, true);  // one that leaves before the answer takes along that the player has played
    Settle();
    EXPECT_GT(player().zuanShi, 0);
    EXPECT_TRUE(cloudHasGems());
    const int gems = player().zuanShi;
    // Another gift that raises the gems. The test asks for no upload here, so the game has to send
    // one by itself.
    NetManager::LoginJudgeFirst();
    Settle();
    EXPECT_GT(player().zuanShi, gems);
    EXPECT_TRUE(cloudHasGems());
}

TEST_F(ServicesTest, AMailForAnotherPlaceHoldsUpNoOther) {
    TempFolder content;
    // Of these five, "c" is offered first, then "d", then nothing: "a", "b" and "newer" are passed
    // over but not lost. Once the expedition has been opened, "b" comes up.
    ASSERT_TRUE(WriteFile(content.path + "/mails.json", R"([{"receive_code":"a","prop1":"2079|5"}, {"receive_code":"b","prop1":"2101"},
        {"receive_code":"newer","gold":5,"prop1":"987654"}, {"receive_code":"c","prop1":"12016|3","prop2":"2101|20","prop3":"2079|4"},
        {"receive_code":"d","gold":8}])"));
    server.Stop();
    ASSERT_TRUE(server.Start({.content = content.path, .appkey = "k", .appSecret = "s", .platformSecret = "p"}));
    NetManager::SetServer(server.Address(), "k", "s");
    // Enters the map again and returns the code of the mail then on offer, or an empty text if
    // there is none.
    auto comes = [] {
        Enter();
        Settle();
        return GameData::Instance().emailRewardInfo ? GameData::Instance().emailRewardInfo->receive_code : "";
    };
    EXPECT_EQ(comes(), "c");
    Part("EmailDlg");
    const int stamina = player().tiLi, forIslands = IsolaDataCtl::Instance().isolaStateInfo->extendTili;
    Click("EmailDlg/view/btn");
    PetSystemCtl::Instance().OpenPetSystem();
    // The three gifts of "c" land in three places: 12016|3 gives 3 in the pet data, 2101|20 gives
    // 20 stamina, and 2079|4 adds 4 to extendTili.
    EXPECT_EQ(PetSystemCtl::Instance().data->wannnengka, 3);
    EXPECT_EQ(player().tiLi, stamina + 20) << "nobody explores";
    EXPECT_EQ(IsolaDataCtl::Instance().isolaStateInfo->extendTili, forIslands + 4) << "for the next one";
    EXPECT_EQ(comes(), "d");
    Click("EmailDlg/view/btn");
    EXPECT_EQ(comes(), "") << "those for later are still there";
    OpenTimesInfo::Opened(ExplorOpenCtl::Instance().openTimesInfos, ExplorOpenCtl::id);
    ExplorOpenCtl::Instance().openTimesInfos.Save();
    EXPECT_EQ(comes(), "b") << "no expedition is to come any more";
}

TEST_F(ServicesTest, AMailWithoutGiftsSendsNoPlane) {
    GameData::Instance().emailRewardInfo = std::make_shared<EmailRewardInfo>();
    DialogManager::Open("EmailDlg");
    Frames(40);
    // Clicks without settling, unlike Click, so the check comes right after the press and a plane
    // couldn't have come and gone unseen.
    Part("EmailDlg/view/btn")->Get<Button>()->Click();
    EXPECT_FALSE(Scene::Find("uipanelship"));
}

TEST_F(ServicesTest, AGiftCodeGivesOnceAndEveryFailureHasAWord) {
    // Returns the tip that the attempt brought, or 0 if there was none, which is how success
    // shows. The dialog is opened only when it isn't open yet, because a failed attempt leaves it
    // up with its text.
    auto redeem = [&](const std::string& code) {
        tip = 0;
        if (!DialogManager::IsOpen("ExchangLiheDlg"))
            DialogManager::Open("ExchangLiheDlg");
        Frames(30);
        Write("ExchangLiheDlg/view/InputField", code);
        Click("ExchangLiheDlg/view/send");
        EXPECT_FALSE(Covered());
        return tip;
    };
    int gems = player().zuanShi;
    EXPECT_EQ(Gifts::Items({"2101|20"}).at(0).itemId, ItemIds::kStamina) << "while nobody explores";
    server.Break("v1/user/receivedWords", {.drop = true, .times = 1});
    EXPECT_EQ(redeem("onceuponatime"), kUnreachable);
    // Here the server has noted the code although the player got nothing. The same player must
    // still receive the 10 gems on the next try, and 90062 only after that.
    server.Break("v1/user/receivedWords", {.lose = true, .times = 1});
    EXPECT_EQ(redeem("OnceUponATime"), kUnreachable) << "noted by the server, and not heard of";
    EXPECT_EQ(redeem("no such code"), 90061);
    EXPECT_EQ(Scene::Find("ExchangLiheDlg/view/InputField")->Get<InputField>()->GetText(), "no such code") << "it needn't be typed again";
    EXPECT_EQ(player().zuanShi, gems);
    // Capitals, inner spaces and a trailing space make no difference: this counts as the same code
    // as "onceuponatime".
    EXPECT_EQ(redeem("Once upon a time "), 0);
    EXPECT_EQ(player().zuanShi, gems + 10);
    EXPECT_EQ(redeem("onceuponatime"), 90062);
    device().signIn = "GOOGLE";
    SignIn();
    EXPECT_EQ(redeem("onceuponatime"), 90062) << "the same progress under another account";
    EXPECT_EQ(player().zuanShi, gems + 10);

    constexpr int kUpdateFirst = 1341;
    TempFolder content;
    // Writes a list with one code. The raw text ends just before the gift, which is added together
    // with the closing quote and brackets, as in "prop1":"987654|2".
    auto tell = [&](const char* gift) {
        ASSERT_TRUE(WriteFile(content.path + "/codes.json", R"([{"words":"new","diamond":7,"prop1":")" + std::string(gift) + "\"}]"));
    };
    tell("987654|2");
    server.Stop();
    // Starts again on the same database file with another content folder, so only the offered
    // codes are exchanged.
    ASSERT_TRUE(server.Start({.database = folder.path + "/server.db", .content = content.path, .appkey = "k", .appSecret = "s", .platformSecret = "p"}));
    NetManager::SetServer(server.Address(), "k", "s");
    EXPECT_EQ(redeem("new"), kUpdateFirst);
    EXPECT_EQ(player().zuanShi, gems + 10) << "not half of it, either";
    Store::Delete("giftAsker");  // another device
    // The list changes while the server runs, so it has to notice the new file without a restart.
    // The 7 diamonds come on top of the earlier 10, which makes 17.
    tell("1720");
    EXPECT_EQ(redeem("new"), 0) << "after the update";
    EXPECT_EQ(player().zuanShi, gems + 17);
}

// A letter keeps its text until it has arrived whole.
TEST_F(ServicesTest, ALetterTakesItsPicturesAlongAndBringsAReply) {
    constexpr int kNoPicture = 92806, kPictureNotSent = 92808, kSent = 1477;
    std::string panel = "FeedbackDlg/view/feedPanel/", fake = folder.path + "/fake.png";
    // Begins like a PNG but holds no picture, so a look at the first bytes alone would let it
    // through.
    ASSERT_TRUE(WriteFile(fake, "\x89PNG, or so it says"));
    ASSERT_TRUE(DialogManager::Call("OpenFeedbackDlg"));
    Frames(30);
    Write(panel + "content", "Where is my cake?");
    device().picture = fake;
    Click(panel + "photo/add");
    EXPECT_EQ(tip, kNoPicture);
    device().picture = "tests/game/player/picture.png";
    Click(panel + "photo/add");
    Part(panel + "photo/img1");
    TakePicture("Letter");

    // Fails one picture upload. The letter has to survive that with its text in place, so that the
    // second press of the same button can send it.
    server.Break("pictures/(.+)", {.status = 500, .times = 1});
    Click(panel + "btn1");
    EXPECT_EQ(tip, kPictureNotSent);
    EXPECT_FALSE(Covered());
    EXPECT_EQ(Part(panel + "content")->Get<InputField>()->GetText(), "Where is my cake?");
    Click(panel + "btn1");
    EXPECT_EQ(tip, kSent);
    EXPECT_EQ(Part(panel + "content")->Get<InputField>()->GetText(), "");
    EXPECT_EQ(Store::Text("feedbackletter"), "");
    ASSERT_EQ(CommondInfo::feedBackInfos.size(), 1u);
    EXPECT_EQ(CommondInfo::feedBackInfos[0]->images.size(), 1u);

    // Answers through the server's database file, as support would, and the client then has to
    // fetch the reply by itself.
    Support(folder.path + "/server.db").Reply(CommondInfo::feedBackInfos[0]->id, "The wolf has it.");
    NetManager::SendDownLoadQuestionList();
    Settle();
    EXPECT_TRUE(CommondInfo::hasNoReadInfo());
    Click("FeedbackDlg/view/close");
    DialogManager::Call("OpenFeedbackDlg");
    Settle();
    std::string letter = "FeedbackDlg/view/backPanel/letter/";
    EXPECT_EQ(Part(letter + "reply/list/content/text")->Get<Label>()->GetText(), "The wolf has it.");
    Click(letter + "img1");
    Part("FeedbackDlg/view/showpanel");
    // The back key closes only the enlarged picture; the letter behind it stays open and is used
    // below.
    BackKey::Press();
    EXPECT_FALSE(Scene::Find("FeedbackDlg/view/showpanel"));
    Frames(60);
    TakePicture("Reply");
    EXPECT_FALSE(CommondInfo::hasNoReadInfo());
    Click(letter + "delete");
    Click("QuestionDlg/view/okBtn");
    EXPECT_TRUE(CommondInfo::feedBackInfos.empty());
    EXPECT_FALSE(Scene::Find("Canvas/FeedbackDlg/view/backPanel/none/retry")) << "nothing has failed";
}

TEST_F(ServicesTest, ALetterStaysUntilItIsSentOrSomebodyElsePlays) {
    constexpr int kSent = 1477;
    const std::string panel = "FeedbackDlg/view/feedPanel/";
    // Opens the dialog and returns the text found in it, which is the draft kept from the last
    // time.
    auto opened = [&] {
        DialogManager::Call("OpenFeedbackDlg");
        Frames(40);
        return Part(panel + "content")->Get<InputField>()->GetText();
    };
    opened();
    Write(panel + "content", "Who has eaten my cake?");
    Click("FeedbackDlg/view/close");
    EXPECT_EQ(opened(), "Who has eaten my cake?");
    auto send = [&] { Part(panel + "btn1")->Get<Button>()->Click(); };
    send();
    // Waits for the tip frame by frame instead of settling, so the second press follows right
    // after the letter has gone. The limit of 5000 rounds keeps a lost answer from hanging the
    // test.
    for (int i = 0; i < 5000 && tip != kSent; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frames(1);
    }
    send();
    EXPECT_EQ(tip, kSent) << "a double tap";
    Write(panel + "content", "And the jam?");
    Click("FeedbackDlg/view/close");
    GameData::Instance().ClearData(false);
    EXPECT_EQ(opened(), "");
    Write(panel + "content", "And the tea?");
    Click("FeedbackDlg/view/close");
    // With no login on record, the sign-in counts as the player's first and the draft stays. The
    // change to another account further down has to drop it.
    CommondInfo::loginInfo = nullptr;
    SignIn();
    EXPECT_EQ(opened(), "And the tea?") << "nobody had signed in before";
    Click("FeedbackDlg/view/close");
    device().signIn = "GOOGLE";
    SignIn();
    EXPECT_EQ(opened(), "");
}

TEST_F(ServicesTest, TheLastOfSeveralLettersSaysSo) {
    // The letters are put in without the server. Their time, 2,200,050,000 seconds, lies beyond
    // 2,147,483,647, so a signed 32-bit value couldn't hold it; it falls on 19 September 2039, the
    // date expected below.
    for (int id : {1, 2})
        CommondInfo::feedBackInfos.push_back(std::make_shared<FeedBackInfo>(FeedBackInfo{.id = id, .question = "Where?", .is_reply = 1, .create_time = 2'200'050'000, .is_read = id - 1}));
    DialogManager::Call("OpenFeedbackDlg");
    Frames(40);
    Object* letter = Part("FeedbackDlg/view/backPanel/letter");
    EXPECT_FALSE(letter->Find("last")->Active());
    Click("FeedbackDlg/view/backPanel/letter/right");
    EXPECT_TRUE(letter->Find("last")->Active());
    EXPECT_TRUE(letter->At<Label>("time").GetText().ends_with("2039-09-19")) << letter->At<Label>("time").GetText();
    TakePicture("lastletter");
}

TEST_F(ServicesTest, RankingsShowThePlayersOwnPlace) {
    constexpr const char* kWonFace = "touxiang_qiandao";
    player().playerName = "Goldilocks";
    HeadModel& heads = HeadModel::Instance();
    heads.AddInfoToList(kWonFace);
    // Wears the face at the end of the list, which is taken to be the one just added.
    heads.stateInfo->usedId = heads.stateInfo->m_headInfoList.back()->id;
    // Two levels are reported one after the other; the player's own row must show the later one,
    // 8.
    for (int level : {7, 8}) {
        player().playerLevel = level;
        Hooks::rankingChanged(RankingListDataCtl::Level);
    }
    NetManager::UpGameDataToServer();
    Settle();
    // The failures have to be used up by the time retry is pressed, since that press must fill the
    // list.
    server.Break("v1/ActivityTeam/getTotalRankingList", {.status = 500, .times = 3});
    DialogManager::Call("OpenRankingListDlg");
    Settle();
    Click("RankingListDlg/view/note/retry");
    EXPECT_GT(Part("RankingListDlg/view/list")->Get<RecyclingList>()->Count(), 10);
    Object* own = Part("RankingListDlg/view/userItem");
    EXPECT_EQ(own->At<Label>("name").GetText(), "Goldilocks");
    EXPECT_EQ(own->At<Label>("value").GetText(), "8");
    EXPECT_NE(own->At<Label>("num").GetText(), "–");
    auto rows = RankingListDataCtl::Instance().GetRankingListInfo(RankingListDataCtl::Level)->total_rank_list;
    // The rows are pointers; the projection follows them to compare user ids.
    auto mine = std::ranges::find(rows, CommondInfo::loginInfo->userid, &RankingListServerRankInfo::userid);
    ASSERT_NE(mine, rows.end());
    EXPECT_EQ(HeadModel::FaceOf((*mine)->avatar, "0"), kWonFace) << "others see it, too";
    // A face this game doesn't know gives way to the number beside it, so "30" becomes touxiang3.
    // If the number leads nowhere either, as with 999, the default face is used.
    EXPECT_EQ(HeadModel::FaceOf("touxiang_of_a_newer_game", "30"), "touxiang3");
    EXPECT_EQ(HeadModel::FaceOf("", "999"), "touxiang_default");
    TakePicture("Ranking");
    Part("RankingListDlg/view/tabs/column/5")->Get<Toggle>()->SetOn(true);
    Settle();
    EXPECT_FALSE(Scene::Find("Canvas/RankingListDlg/view/tabs/column/4"));
}

// Two devices of one account each have a token of their own, and a server may forget either.
TEST_F(ServicesTest, WhoIsForgottenSignsInAgainAndGoesOnSaving) {
    int user = CommondInfo::loginInfo->userid;
    CommondInfo::loginInfo->accesstoken = "forgotten";
    bool stored = false;
    // Two requests leave with the same dead token before either is answered. Both have to succeed
    // after signing in again, and the user id must stay the same.
    NetManager::GetActivityInfo();
    NetManager::UpGameDataToServer([&](bool arrived) { stored = arrived; });
    Settle();
    EXPECT_TRUE(stored);
    EXPECT_EQ(CommondInfo::loginInfo->userid, user);
    EXPECT_TRUE(CommondInfo::activityDic.Has(101));
    // With the wrong secret and token, signing in again is refused too. Since stored is still true
    // from before, the false below shows that the upload's callback ran and reported the failure.
    device().platformSecret = CommondInfo::vekUserInfo->token = "not the platform's";
    CommondInfo::loginInfo->accesstoken = "forgotten";
    NetManager::UpGameDataToServer([&](bool arrived) { stored = arrived; });
    Settle();
    EXPECT_FALSE(stored) << "nobody else's progress is written";
}
