/*
 * Tests the game's cloud saves by letting one process act as several devices against a server that
 * it runs itself. Stories are lists of numbered evenings from one counter per fixture, so
 * comparing two lists shows what either side would lose. CloudTest holds requests at a gate and
 * mixes their order with broken lines. CloudBackupTest swaps local stores and database files to
 * act out other devices and a restored backup, and CloudSistersTest adds accounts, purchases and
 * choices to it. The verdict on the cloud reaches a callback, which takes the document or keeps
 * the local story, while GiveUp records what a choice may lose.
 */
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <numeric>
#include <optional>
#include <random>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/PlayMarks.h"
#include "game/net/Purchases.h"
#include "game/net/Received.h"
#include "tests/Setting.h"
#include "tests/TempFolder.h"
#include "tests/game/net/NetTest.h"

using Story = std::vector<int>;  // what somebody has played: each evening has a number of its own
using Cloud = NetManager::Cloud;

// True if to begins with all of from: [1,2] goes on to [1,2,5] but not to [1,5], and an empty
// story goes on to anything. The sizes are compared first because this form of std::equal would
// read past the end of a shorter to.
static bool GoesOn(const Story& from, const Story& to) {
    return from.size() <= to.size() && std::equal(from.begin(), from.end(), to.begin());
}

// The result, such as [1,2,5] or [] for nothing, is also valid JSON. UseTablet puts it into a
// document as it is, so the format isn't only for messages.
static std::string Tell(const Story& story) {
    std::string evenings;
    for (int evening : story)
        evenings += (evenings.empty() ? "" : ",") + ToText(evening);
    return "[" + evenings + "]";
}

namespace {
// Each request waits here before the server works on it, and again before its answer leaves, until it is let go.
class Gate {
public:
    // Each waiter goes by a number of its own instead of its place in the list, since places shift
    // when somebody leaves. With {4,5,6} waiting, LetGo(1) leaves {4,6}, and only the thread that
    // drew 5 finds its condition met.
    void Wait() {
        std::unique_lock lock(m_mutex);
        if (m_isOpen)
            return;
        const int me = ++m_last;
        m_waiting.push_back(me);
        m_changed.wait(lock, [&] { return !Holds(m_waiting, me); });
    }
    int Count() {
        std::lock_guard lock(m_mutex);
        return int(m_waiting.size());
    }
    // Takes a place in the list, which must be below Count. Count and LetGo lock separately, but
    // the place stays valid in between: other threads only add at the end, and only the test's own
    // thread removes. Whoever is let go stops counting at once, even before its thread has woken
    // up.
    void LetGo(int which) {
        std::lock_guard lock(m_mutex);
        m_waiting.erase(m_waiting.begin() + which);
        // All are woken because each thread waits for its own number. Waking just one could reach
        // a thread that has to stay, and the right one would sleep on.
        m_changed.notify_all();
    }
    // For whoever comes from now on
    void Open(bool isOpen) {
        // Those who wait already stay where they are, which UseTablet relies on: the tablet's
        // requests pass while the phone's remain held. To empty the gate as well, LetAllGo has to
        // follow up with LetGo.
        std::lock_guard lock(m_mutex);
        m_isOpen = isOpen;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::vector<int> m_waiting;
    int m_last = 0;
    bool m_isOpen = false;
};

// So many in a hundred questions and answers are lost on it.
struct Line {
    // Together they may come to 100 at most, as SetLine lays them side by side on one throw from 0
    // to 99.
    int questions = 0, answers = 0;
};

// The body of the tablet's upload. RECORD names the fields that are turned into JSON, so a field
// that is added above has to be named there too.
struct TabletSave {
    int userid = 0, module_id = 1;
    std::string scene;
    std::vector<std::string> known;
    int64_t rested = 0;
    int release = GameServerData::kRelease;
    RECORD(TabletSave, userid, module_id, scene, known, rested, release);
};

// A player with a phone, which is the game, and a tablet, which asks the server what the game would. What the phone asks and is
// told may overtake each other, and lines break.
class CloudTest : public NetTest, public Living {
protected:
    void SetUp() override {
        NetTest::SetUp();
        NetManager::playedElsewhere.Add(this, [this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
    }
    // The gate is emptied before the server stops, because a server thread that is still held in
    // Wait could not finish its request.
    void TearDown() override {
        LetAllGo();
        server.Stop();
        NetTest::TearDown();
    }
    // Gives 0 to sides - 1, and sides must be above zero. The numbers of mt19937 are laid down by
    // the C++ standard, so a seed leads to the same sequence of throws everywhere.
    int Throw(int sides) { return int(dice() % unsigned(sides)); }
    static Story& Here() { return GameData::Instance().playInfo->storyList; }

    // Until all that is under way waits at the gate, or as much as the server takes up for one player
    void Rest() {
        // As many requests as the server takes up at once for a player. With five running, three
        // at the gate are enough to end the loop, since the other two can't get there. With the
        // gate open nobody is counted, so the loop runs until no request is left.
        constexpr int kAtATime = 3;
        do {
            Http::Step();
            std::this_thread::sleep_for(std::chrono::microseconds(20));
        } while (gate.Count() < std::min(Http::Running(), kAtATime));
    }
    void LetAllGo() {
        // Opening comes first, or a request that is let go before the server's work would be
        // caught again before its answer leaves.
        gate.Open(true);
        while (gate.Count() > 0)
            gate.LetGo(0);
    }
    // The phone's line stays as it is for a while, so that many in a row are lost. The tablet often rests meanwhile.
    void ChangeLine() {
        // In order: a good line, one that loses a few of both, one that loses all questions, one
        // that loses all answers, and one on which nothing gets through whole, with half lost on
        // the way there and half on the way back.
        constexpr Line kLines[] = {{0, 0}, {6, 6}, {100, 0}, {0, 100}, {50, 50}};
        constexpr int kLongest = 300;
        // A throw of n keeps the line for n more steps. The counter also falls at the step that
        // draws anew, which doesn't matter, as it is set again right below.
        if (lineLasts-- > 0)
            return;
        line = kLines[Throw(std::size(kLines))];
        lineLasts = Throw(kLongest);
        tabletRests = Throw(3) > 0;
    }
    // One throw decides for each path. With {6, 6}, 0 to 5 drops the question, 6 to 11 loses the
    // answer after the server has done its work, and 12 to 99 lets both through. The gate is set
    // even for a good line, so requests can still overtake each other there.
    void SetLine(Line now) {
        for (const char* path : {"v1/UserGameProgress/add", "v1/UserGameProgress/index"}) {
            const int luck = Throw(100);
            server.Break(path, {.drop = luck < now.questions,
                                .lose = luck >= now.questions && luck < now.questions + now.answers,
                                .waits = [this](bool) { gate.Wait(); }});
        }
    }

    // Whether one of the two has something that is missed in the other
    bool Loses(const Story& from, const Story& to) const {
        // Works in one direction only. For [1,2] and [1,3], both directions are true, which is
        // when a question is due. For [1,2] and [1,2,3], only the longer one has something to
        // lose, unless 3 has been given up.
        return std::ranges::any_of(from, [&](int evening) { return !Holds(to, evening) && !givenUp.contains(evening); });
    }
    void GiveUp(const Story& lost, const Story& kept) {
        for (int evening : lost)
            if (!Holds(kept, evening))
                givenUp.insert(evening);
        // What is kept counts as precious again, even if an earlier choice had given it up.
        // Otherwise, a later loss of it would go unnoticed.
        for (int evening : kept)
            givenUp.erase(evening);
    }

    // The phone

    void Begin(int life) {
        // All state of the life before is reset here, since one fixture lives through many of
        // them. A member that is added below has to be reset here as well, or a seed would run
        // differently on its own than after others.
        dice.seed(unsigned(life));
        BeginAs("player" + ToText(life));
        evenings = lineLasts = 0;
        givenUp.clear();
        question = taken = nullptr;
        isAsked = false;
        tabletStory.clear();
        tabletSaved = 0;
        tabletHolds.clear();
        tabletGoesOnFrom.clear();
        // Signing in needs its answers at once. With the gate closed, Rest would return as soon as
        // the requests were waiting there, and tablet would still be empty.
        gate.Open(true);
        StartTablet();
        ASSERT_EQ(SignIn(), NetResult::Good);
        gate.Open(false);
        CommondInfo::isLoginFoundOpen = true;
        Play();  // whoever hasn't is asked, too, when they sign in on a new device
        NetManager::BeginUploads();
    }
    void Found(Cloud found, const Rec<GameServerData>& document) {
        const Story there = document ? document->playInfo->storyList : Story();
        const bool isLost = Loses(Here(), there);
        EXPECT_NE(found, Cloud::Unreadable);
        // While the player is being asked or a document waits to be taken, further news changes
        // nothing. The checks below would compare with a story that is about to be replaced or
        // kept by choice.
        if (isAsked || taken)
            return;
        // Newer may replace the story silently, so the document must hold all that is here and
        // isn't given up. Other stands for a question, which is fair only if each side has
        // something that the other lacks: [1,2] against [1,3], but not against [1,2,3].
        EXPECT_FALSE(found == Cloud::Newer && isLost) << "what was played here is replaced unasked";
        EXPECT_FALSE(found == Cloud::Other && !(isLost && Loses(there, Here()))) << "asked without reason";
        if (document)
            (found == Cloud::Newer ? taken : question) = document;
    }
    void Play() {
        Here().push_back(++evenings);
        CloudNotes::Played();
    }
    // The game begins anew with it.
    void Take() {
        // Plays a restart: the sign-in is read back from the store, the request for the player's
        // data goes out, and only then is the document put in place. GoOnFrom gets true because
        // the local story has given way to it, where Choose passes false for keeping it.
        CommondInfo::isLoginFoundOpen = false;
        CommondInfo::loginInfo = FromJson<LoginInfo>(Store::Text("loginInfo"));
        NetManager::LoginRequestUserData({});
        Rest();
        GameData::Instance().ParseServerData(*taken);
        NetManager::GoOnFrom(*taken, true);
        taken = question = nullptr;
        isAsked = false;
    }
    void Choose() {
        // The first call only shows the question and the second one answers it. Between the two,
        // other requests may come and go, while DoSomething neither plays nor saves. Callers
        // therefore have to call it twice to get a decision.
        if (!std::exchange(isAsked, true)) {
            CommondInfo::isLoginFoundOpen = false;
            return;
        }
        const Story there = question->playInfo->storyList;
        if (Throw(2)) {
            GiveUp(Here(), there);
            // The document is only marked here and Take puts it in place later, so isAsked stays
            // set until then and Found ignores what arrives in between.
            taken = question;
            return;
        }
        GiveUp(there, Here());
        NetManager::GoOnFrom(*std::exchange(question, nullptr), false);
        isAsked = false;
        NetManager::UpGameDataToServer();
    }
    // The server works for a player on three requests at once.
    void DoSomething() {
        // With three requests at the gate, Rest would return at once without the new one having
        // got anywhere. So one is let go instead, and Take has its turn in a later step.
        if (taken)
            return gate.Count() < 3 ? Take() : gate.LetGo(Throw(gate.Count()));
        // Of ten throws, 0 to 3 let a request go, 4 is for the tablet and 5 for the question.
        // Where that isn't possible, the throw falls through to the phone: up to 7 it plays, from
        // 7 on it saves. So 7 does both, and 0 plays if nobody waits.
        const int what = Throw(10);
        if (what < 4 && gate.Count() > 0)
            return gate.LetGo(Throw(gate.Count()));
        // The same limit matters for the tablet. With two held, Rest waits until the tablet's own
        // request is done, but with three it would return before the answer, which is written to a
        // local variable of AskFromTablet.
        if (what == 4 && !tabletRests && gate.Count() < 3)
            return UseTablet();
        if (question && what == 5)
            return Choose();
        if (isAsked || gate.Count() > 1)
            return;
        if (what < 8)
            Play();
        if (what > 6)
            NetManager::UpGameDataToServer();
        if (what == 9 && CommondInfo::isLoginFoundOpen)
            NetManager::BeginUploads();  // as whoever comes back to the game does
    }

    // The tablet

    std::string AskFromTablet(const char* path, const std::string& body) {
        std::string answer;
        for (int tries = 0; answer.empty() && tries < 3; ++tries) {  // a busy machine may tear a line, too
            // The tablet borrows the game's network code: the sign-in is swapped in just for the
            // call to Send and taken out before Rest lets anything else run, so that the phone's
            // requests don't go out as the tablet's.
            NetManager::UserLoginInfoData = tablet;
            NetManager::Send(path, body, NetHeaders::Token, [&](NetResult, const std::string& text) { answer = text; });
            NetManager::UserLoginInfoData = nullptr;
            Rest();
        }
        return answer;
    }
    // Besides returning the cloud's story, this notes the digest and the text of the newest
    // document, from which UseTablet tells whether something has changed and builds its next save.
    // If there is no answer or no document, the notes stay as they were and the story is empty.
    Story LookFromTablet() {
        const auto answer = FromJson<NetAnswer<UpLoadListInfo>>(AskFromTablet("v1/UserGameProgress/index", ToJson(GetUseInfo{tablet->userid})));
        EXPECT_TRUE(answer) << "the tablet isn't answered";
        if (!answer || answer->data->list.empty())
            return {};
        tabletHolds = answer->data->list[0]->digest;
        tabletGoesOnFrom = answer->data->list[0]->scene->Text();
        return answer->data->list[0]->scene->playInfo->storyList;
    }
    // The server forgets the oldest sign-ins.
    void StartTablet() {
        const LoginUserInfo player{.sdk_id = CommondInfo::vekUserInfo->id, .sdk_token = CommondInfo::vekUserInfo->token};
        NetManager::Ask<LoginInfo>("v2/token/oauth", ToJson(player), NetHeaders::Common,
                                   [this](NetResult, const Rec<LoginInfo>& info) { tablet = info; });
        Rest();
    }
    // An evening there. Nobody waits for anything, and who hasn't played there since the last one has nothing to choose.
    void UseTablet() {
        gate.Open(true);
        SetLine({});
        StartTablet();
        const std::string before = tabletHolds;
        const Story cloud = LookFromTablet();
        // A changed digest means that somebody else has saved. The tablet takes that over if all
        // of its own is in the cloud, or if the cloud goes on from its story, or else by chance.
        // With [1,2] here, 1 of them saved, and [1,3] there, it is up to chance.
        if (tabletHolds != before && (tabletStory.size() == tabletSaved || GoesOn(tabletStory, cloud) || Throw(2))) {
            GiveUp(tabletStory, cloud);
            tabletStory = cloud;
            tabletSaved = cloud.size();
        } else if (tabletHolds != before) {
            GiveUp(cloud, tabletStory);
            // The cloud's version was turned down, so none of the tablet's story counts as stored
            // until it saves below. If it never does, the end of the test treats the whole story
            // as unsaved.
            tabletSaved = 0;
        }
        if (Throw(2))
            tabletStory.push_back(++evenings);
        // It saves two times out of three, and only if there is something to tell. An evening that
        // stays unsaved remains beyond tabletSaved.
        if (Throw(3) && tabletStory != cloud) {
            const std::string scene = SaveAfter(tabletGoesOnFrom, R"({"playerLevel":5,"storyList":)" + Tell(tabletStory) + "}");
            AskFromTablet("v1/UserGameProgress/add", ToJson(TabletSave{.userid = tablet->userid, .scene = scene, .known = {tabletHolds}}));
            // The server's digest is the MD5 of the scene text, so the tablet can work out its
            // own. At the next look an equal digest then means that nobody has saved since.
            tabletHolds = Md5(scene);
            tabletSaved = tabletStory.size();
        }
        gate.Open(false);
    }

    // The server's threads use the gate through the hook in SetLine, so it has to outlive their
    // requests. TearDown sees to that by emptying it and stopping the server before the members
    // go.
    Gate gate;
    std::mt19937 dice;
    Line line;
    int lineLasts = 0;  // so many steps
    bool tabletRests = false;
    // Shared by both devices, so no number is given twice: if the phone plays 1 and the tablet 2,
    // a story with 2 in it has come from the tablet.
    int evenings = 0;
    std::set<int> givenUp;  // by a choice
    Rec<GameServerData> question, taken;
    bool isAsked = false;
    Rec<LoginInfo> tablet;
    Story tabletStory;
    size_t tabletSaved = 0;  // so much of it is in the cloud
    std::string tabletHolds, tabletGoesOnFrom;  // the newest document that it knows
};
}

// Each life takes 400 random steps, then gets a good line and up to five evenings to settle, after
// which cloud and phone must agree. To repeat the choices of one life, set SEED to its number and
// ROUNDS to 1.
TEST_F(CloudTest, WhateverOvertakesWhatThePlayerIsAskedExactlyWhenBothWerePlayed) {
    const int rounds = Setting("ROUNDS", 30);
    const int first = Setting("SEED", 1);
    for (int life = first; life < first + rounds && !HasFailure(); ++life) {
        SCOPED_TRACE("SEED=" + ToText(life));
        Begin(life);
        for (int step = 0; step < 400 && !HasFailure(); ++step) {
            ChangeLine();
            SetLine(line);
            DoSomething();
            Rest();
        }
        LetAllGo();
        SetLine({});
        bool arrived = false;
        for (int evening = 0; evening < 5 && !arrived; ++evening) {
            Settle();
            // Choose leaves question set when the cloud's story is taken and clears it when the
            // phone's is kept. Both conditions are needed for the loop to end either way.
            while (question && !taken)
                Choose();
            if (taken)
                Take();
            Play();
            NetManager::UpGameDataToServer([&](bool stored) { arrived = stored; });
            Settle();
        }
        EXPECT_TRUE(arrived) << "it goes on saving";
        EXPECT_EQ(LookFromTablet(), Here());
        // Evenings that the tablet never saved can't be known to the phone, so they don't count as
        // lost. With [1,4,6] and tabletSaved at 2, only 6 is excused.
        GiveUp({tabletStory.begin() + long(tabletSaved), tabletStory.end()}, Here());
        // All evenings that were ever played, from 1 to the counter. Each must be in the final
        // story or have been given up by a choice.
        Story all(size_t(evenings), 0);
        std::iota(all.begin(), all.end(), 1);
        EXPECT_FALSE(Loses(all, Here())) << "something was lost unasked";
    }
}

namespace {
// A player with two devices, both of which are the game, and a server whose keeper brings back a backup.
class CloudBackupTest : public NetTest {
protected:
    void SetUp() override {
        NetTest::SetUp();
        Serve();
    }
    void TearDown() override {
        NetTest::TearDown();
        Store::Close();
        Clock::Reset();
    }
    void Serve() {
        // Starting anew on the same database file is how the server lives through a copy. The game
        // has to be told its address each time, as it talks to a new server object.
        kept = std::make_unique<ApiServer>();
        ASSERT_TRUE(kept->Start({.database = folder.path + "/server.db", .content = "content/server", .appkey = "k",
                                 .appSecret = "s", .platformSecret = "p", .now = [this] { return int64_t(now); }}));
        NetManager::SetServer(kept->Address(), "k", "s");
    }
    void Copy(const char* from, const char* to) {
        // The server goes first, so that it no longer has the database open while the file is
        // copied or overwritten.
        kept = nullptr;
        std::filesystem::copy_file(folder.path + from, folder.path + to, std::filesystem::copy_options::overwrite_existing);
        Serve();
    }
    void BackUp() { Copy("/server.db", "/backup.db"); }
    void BringBack() { Copy("/backup.db", "/server.db"); }

    // The game starts there. Whoever is asked keeps what the device has, unless it is new.
    Cloud Begin(const std::string& device) {
        // Changing devices means opening another store. The slots in memory still hold the last
        // device's progress and have to be cleared before ReadPlayer, or it could leak into this
        // one.
        Store::Open(folder.path + "/" + device);
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        ReadPlayer();
        EXPECT_EQ(SignIn(), NetResult::Good);
        // Asked before looking into the cloud, because GoOnFrom in the callback ties the device to
        // a document. The callback also writes to locals, so Settle has to run before this
        // returns.
        const bool isNew = !NetManager::CloudIsKnown();
        Cloud found = Cloud::Silent;
        NetManager::LookIntoCloud([&](Cloud what, const Rec<GameServerData>& document) {
            found = what;
            const bool takes = document && (isNew || found == Cloud::Newer);
            if (takes)
                GameData::Instance().ParseServerData(*document);
            if (takes || found == Cloud::Other)
                NetManager::GoOnFrom(*document, takes);
        });
        Settle();
        NetManager::SettleCloud();
        return found;
    }
    void Play() {
        land["0,0,0"] = 1;
        land.Save();
        GameData::Instance().playInfo->storyList.push_back(++evenings);
        GameData::Instance().playInfo.Save();
        CloudNotes::Played();
        Save();
    }
    void Save() {
        // The game's clock and the server's move on together by a minute, so neither sees the
        // other's time drift. Flush then writes the store out before another device's is opened.
        Clock::Shift(60);
        now += 60;
        bool arrived = false;
        NetManager::UpGameDataToServer([&](bool stored) { arrived = stored; });
        Settle();
        EXPECT_TRUE(arrived);
        Store::Flush();
    }
    static Story Here() { return GameData::Instance().playInfo->storyList; }

    // The order of these members matters: they are destroyed from the last to the first, so the
    // server is gone before the clock that it reads and the folder that holds its database.
    TempFolder folder;
    // Atomic because the server reads it through its now hook, while the test moves it on.
    std::atomic<int64_t> now = 1'800'000'000;
    std::unique_ptr<ApiServer> kept;
    int evenings = 0;
};
}

TEST_F(CloudBackupTest, OfWhatItHasLostThePlayerIsAskedWhereNobodyElseHasIt) {
    Begin("phone");
    Play();
    Begin("tablet");
    ASSERT_EQ(Here(), Story({1}));
    BackUp();
    Begin("phone");
    Play();
    BringBack();
    // The backup has [1], which is just what the tablet holds. It plays 3 and saves [1,3], while
    // the phone still has [1,2], so the phone is asked, keeps its own and saves. The tablet then
    // follows to [1,2], and 3 is gone by choice.
    EXPECT_EQ(Begin("tablet"), Cloud::Own);
    Play();
    EXPECT_EQ(Begin("phone"), Cloud::Other) << "the second evening is only here";
    Save();
    EXPECT_EQ(Begin("tablet"), Cloud::Newer) << "the player has chosen";
    ASSERT_EQ(Here(), Story({1, 2}));

    // The device that saves first has all that the other one had saved.
    BackUp();
    EXPECT_EQ(Begin("phone"), Cloud::Own);
    Play();
    EXPECT_EQ(Begin("tablet"), Cloud::Newer);
    Play();
    BringBack();
    // The phone had played 4 and the tablet 5 on top of it, but the cloud is back at [1,2]. The
    // tablet keeps [1,2,4,5], which contains all of the phone's [1,2,4], so the phone can follow
    // unasked.
    EXPECT_EQ(Begin("tablet"), Cloud::Other);
    Save();
    EXPECT_EQ(Begin("phone"), Cloud::Newer);
    ASSERT_EQ(Here(), Story({1, 2, 4, 5}));

    // What the other one had taken over is still where it was played.
    BackUp();
    EXPECT_EQ(Begin("tablet"), Cloud::Own);
    Play();
    EXPECT_EQ(Begin("phone"), Cloud::Newer);
    BringBack();
    // Evening 6 was played on the tablet and only taken over by the phone. With the cloud back at
    // [1,2,4,5], it is the tablet that is asked, and after evening 7 the phone follows it.
    EXPECT_EQ(Begin("tablet"), Cloud::Other);
    Play();
    EXPECT_EQ(Begin("phone"), Cloud::Newer);
    EXPECT_EQ(Here(), Story({1, 2, 4, 5, 6, 7}));
}

namespace {
// The name is that of the store's file, the account changes with each sign-in, and the owner stays
// the same. Giving up is booked by account or by owner, so the two must not be mixed up.
struct Phone {
    std::string name, account, owner;
};
struct Paid {
    BuyGoodsInfo receipt;
    int story = 0;  // its first evening
    std::string name, phone;  // the story's, and that of where it was asked for
};

// Two sisters, each with an account and phones of her own, on which either account may be linked
class CloudSistersTest : public CloudBackupTest, public Living {
protected:
    void SetUp() override {
        CloudBackupTest::SetUp();
        NetManager::playedElsewhere.Add(this, [this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
        Purchases::AddGoods("kite", [](const std::string&) {});
    }
    int Throw(int sides) { return int(dice() % unsigned(sides)); }

    // Whether one of the two has something that this player would miss in the other
    bool Loses(const Story& from, const Story& to) {
        // An evening is excused if it was given up for the account that is signed in or by the
        // owner of the phone. This needs phone to be set, so Start has to come first.
        return std::ranges::any_of(from, [&](int evening) {
            return !Holds(to, evening) && !givenUp[phone->account].contains(evening) && !givenUp[phone->owner].contains(evening);
        });
    }
    // A phone that took it over may forget what a backup has lost, as long as that is still where it was played.
    bool LosesLast(const Story& from, const Story& to) {
        // Evenings that another phone of the same owner held at the end of its last visit are
        // taken out before the comparison. With [1,2,3] here, [1] in the cloud and [1,2] on the
        // other phone, only 3 is still to be answered for. The map is filled by Live alone, so
        // elsewhere this equals Loses.
        Story last = from;
        for (const auto& [other, story] : stories)
            if (other != phone && other->owner == phone->owner)
                std::erase_if(last, [&](int evening) { return Holds(story, evening); });
        return Loses(last, to);
    }
    // Who plays an account's story chooses between its versions for all who play it. Nobody gives up somebody else's.
    void GiveUp(const Story& lost, const Story& kept) {
        // Two versions are one story if they share their first evening and the notes say that the
        // phone has met the cloud and not left it. Then giving up [1,2] for [1,3] books 2 on the
        // account, for all who play it. Otherwise it is booked on the owner alone.
        const bool isOneStory = !lost.empty() && !kept.empty() && lost[0] == kept[0] && CloudNotes::HasMet() && !CloudNotes::HasLeft();
        for (int evening : lost)
            if (!Holds(kept, evening))
                givenUp[isOneStory ? phone->account : phone->owner].insert(evening);
        for (int evening : kept)
            for (const std::string& whose : {phone->account, phone->owner})
                givenUp[whose].erase(evening);
    }

    void Found(Cloud found, const Rec<GameServerData>& document) {
        const Story there = document ? document->playInfo->storyList : Story();
        newest = found;
        life += phone->name + " in " + phone->account + " " + Tell(Here()) + " finds " + ToText(int(found)) + " " + Tell(there) + "\n";
        if (found == Cloud::Newer) {
            EXPECT_FALSE(LosesLast(Here(), there)) << "it is replaced unasked:\n" << life;
            return Take(document);
        }
        if (found == Cloud::Other) {
            ++questions;
            // Counted instead of failed at once, since Live allows a few such questions. A phone
            // with an empty story isn't counted, as it has nothing to choose and takes the
            // document below without a throw.
            needless += !Here().empty() && !(Loses(Here(), there) && Loses(there, Here()));
            isOwnStory = PlayMarks::AreOfOwnStory(*document);
            if (Here().empty() || (keeps ? !*keeps : Throw(2))) {
                GiveUp(Here(), there);
                return Take(document);
            }
            GiveUp(there, Here());
            NetManager::GoOnFrom(*document, false);
            NetManager::UpGameDataToServer();
        }
        if (found == Cloud::Own)
            NetManager::SettleCloud();
        CommondInfo::isLoginFoundOpen = NetManager::CloudIsKnown();
    }
    void Take(const Rec<GameServerData>& document) {
        // Read before the document replaces the game's data and joined in again afterwards, so
        // that what was received here survives the change of story. The local text hides the
        // member givenUp and has nothing to do with it.
        const std::string givenUp = Received::Stories();
        GameData::Instance().ParseServerData(*document);
        Received::Join(givenUp);
        NetManager::GoOnFrom(*document, true);
        Hooks::gameReady();
    }
    // The store tells of it later, and perhaps on another phone.
    Paid Buy() {
        const std::string order = "order" + ToText(++orders);
        life += phone->name + " pays for " + order + " in " + phone->account + " " + Tell(Here()) + "\n";
        Purchases::Buy(order, "kite");  // at a price of its own: the store tells apart nothing else
        // Signed with the same secret that Serve gives the server for the platform. The receipt is
        // tied to the account, story and phone of the moment of buying, however much later
        // ShowReceipt uses it. There must be a story already, because its first evening is read
        // here.
        return {{0, Sign("p", {"purchase", phone->account, order, order}), order, order, 0, phone->account}, Here().front(), Received::Story(), phone->name};
    }
    void ShowReceipt(const Paid& paid) {
        life += phone->name + " hears of " + paid.receipt.transaction_id + "\n";
        AdManager::receiptCame(paid.receipt);
        Settle();
    }
    // When a second has passed
    bool Has(const Paid& paid) {
        // Asking isn't passive: it runs the hook of a passing second and lets the requests finish,
        // so the phone may receive something just by being asked.
        Hooks::eachSecondAnywhere();
        Settle();
        return Received::Has(Received::Orders, paid.receipt.transaction_id);
    }
    void SignInAs(const std::string& account) {
        // An account whose name starts with "guest" signs in as a guest, which later makes
        // GoOverTo move it out. The names in the tests have to keep to that.
        VEKUserInfo user{.id = account, .isGuest = account.starts_with("guest"), .token = Sign("p", {"account", account})};
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(user);
        EXPECT_EQ(SignIn(), NetResult::Good);
        // Set before the cloud is looked into, because Found books and logs under phone->account.
        phone->account = account;
        CommondInfo::isLoginFoundOpen = false;
        NetManager::LookIntoCloud([this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
        Settle();
    }
    // The phone is kept by its address, so it has to live on for as long as it is in use, and
    // SignInAs writes the account back into it.
    void Start(Phone& which) {
        phone = &which;
        Store::Open(folder.path + "/" + phone->name);
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        ReadPlayer();
        land["0,0,0"] = 1;
        land.Save();
        CommondInfo::loginInfo = FromJson<LoginInfo>(Store::Text("loginInfo"));
        SignInAs(phone->account);
    }
    // The progress stays on the phone.
    void GoOverTo(const std::string& account) {
        // The old account's save and a guest's moving out have to be finished before the sign-in
        // is dropped, since they still go out under it. Neither store nor slots are cleared, so
        // Found compares the old story with the new account's cloud.
        NetManager::UpGameDataToServer([](bool) {});
        if (CommondInfo::vekUserInfo->isGuest)
            NetManager::MoveOut([](bool) {});
        Settle();
        CommondInfo::loginInfo = nullptr;
        Store::Delete("loginStatus");
        SignInAs(account);
    }
    void PlayOn(bool saves = true) {
        GameData::Instance().playInfo->storyList.push_back(++evenings);
        GameData::Instance().playInfo->gold += evenings;
        GameData::Instance().playInfo.Save();
        CloudNotes::Played();
        Clock::Shift(60);
        now += 60;
        // Unlike Save, this doesn't insist that the upload arrives, because in Live the line may
        // be broken. The evening is kept in the store either way.
        if (saves)
            NetManager::UpGameDataToServer();
        Settle();
        Store::Flush();
    }

    // Random lives
    void SpoilLine() {
        // Of six throws, 0 loses the answer to a save, 1 drops the save itself, 2 drops the look
        // into the cloud, and 3 to 5 leave the line whole. A break lasts for one to three
        // requests.
        const int luck = Throw(6);
        const char* path = luck < 2 ? "v1/UserGameProgress/add" : "v1/UserGameProgress/index";
        kept->Mend();
        if (luck < 3)
            kept->Break(path, {.drop = luck > 0, .lose = luck == 0, .times = 1 + Throw(3)});
    }
    void Live(int seed) {
        const std::string number = ToText(seed), anna = "anna" + number, bea = "bea" + number;
        // The seed also picks the kind of life. Seed 9 has a sister who may leave (9 % 5 = 4) and
        // a keeper with backups (9 % 3 = 0), while seed 5 is one player alone without backups.
        const bool hasSister = seed % 5 != 0, leaves = seed % 5 > 2, bringsBack = seed % 3 == 0;
        dice.seed(unsigned(seed));
        // The list must not grow once Start has been called, as phone and the keys of stories
        // point into it. For the same reason, stories is cleared for each life.
        std::vector<Phone> phones{{"a" + number, anna, "Anna"}, {"b" + number, anna, "Anna"}};
        phones.push_back(hasSister ? Phone{"c" + number, "guest" + number, "Bea"} : Phone{"c" + number, anna, "Anna"});
        givenUp.clear();
        stories.clear();
        life.clear();
        evenings = 0;
        const int needlessBefore = needless;
        bool hasBackup = false;
        std::vector<Paid> paid, untold;
        Start(phones[0]);
        PlayOn();
        for (int evening = 0; evening < 40; ++evening) {
            // A phone's very first start gets a whole line, since only those whose store exists
            // already have it spoiled beforehand.
            Phone& next = phones[size_t(Throw(int(phones.size())))];
            if (std::filesystem::exists(folder.path + "/" + next.name))
                SpoilLine();
            Start(next);
            SpoilLine();
            for (int plays = Throw(3); plays > 0; --plays)
                PlayOn(Throw(3) > 0);
            if (Throw(4) == 0 && !Here().empty())
                untold.push_back(Buy());
            if (!untold.empty() && Throw(2)) {
                const Paid& late = untold.back();
                ShowReceipt(late);
                // Another phone doesn't know for which story it is. The account's own gets it then, though somebody else's may lie there.
                if (late.phone == phone->name || late.name == late.receipt.account)
                    paid.push_back(late);
                untold.pop_back();
            }
            if (hasSister && Throw(8) == 0) {
                GoOverTo(next.account == anna ? bea : anna);
                PlayOn();
            } else if (leaves && Throw(8) == 0) {
                GoOverTo("guest" + number + "-" + ToText(evening));
                PlayOn();
            }
            if (bringsBack && Throw(12) == 0)
                BackUp(), hasBackup = true;
            else if (hasBackup && Throw(12) == 0)
                BringBack(), untold.clear();  // who has paid may be forgotten there: their receipts are refused until they sign in again
            kept->Mend();
            // Noted at the end of each visit, so LosesLast knows what the other phones still hold
            // while this one isn't switched on.
            stories[&next] = Here();
        }
        for (int round = 0; round < 3 && !hasBackup; ++round)  // what one phone gets reaches the others
            for (Phone& one : phones) {
                Start(one);
                for (const Paid& each : paid) {
                    const bool isFor = each.receipt.account == one.account && !Here().empty() && each.story == Here().front();
                    // Has comes first so that it runs in each round, whatever the rest says: it is
                    // what lets the phone receive and pass on. Only the last of the three rounds
                    // is strict, and only for phones on the same account whose story begins with
                    // the same evening.
                    EXPECT_TRUE(Has(each) || !isFor || round < 2) << one.name << " lacks " << each.receipt.transaction_id << ":\n" << life;
                }
                Save();
            }
        // Where both were played, what one lacks may have been given up long ago.
        EXPECT_TRUE(hasSister || hasBackup || needless - needlessBefore < 2) << "who plays alone is asked without need:\n" << life;
    }

    Phone* phone = nullptr;
    std::mt19937 dice;
    std::map<std::string, std::set<int>> givenUp;  // by all who play an account's story, or by one of the sisters
    std::map<const Phone*, Story> stories;
    std::string life;
    int questions = 0, needless = 0, orders = 0;
    std::optional<bool> keeps;  // or chance decides
    Cloud newest = Cloud::Silent;
    bool isOwnStory = false;
};
}

// Each sister's phone visits the other's account and goes home again, once with the owner's first
// phone answering and once with her second. All keep their own story when asked.
TEST_F(CloudSistersTest, WhoLinksHerSistersAccountGivesUpNothingOfHers) {
    keeps = true;
    for (const bool isFirstPhone : {true, false}) {
        const std::string number = ToText(isFirstPhone);
        Phone anna{"anna" + number, "anna" + number, "Anna"}, annas{"annas" + number, "anna" + number, "Anna"};
        Phone bea{"bea" + number, "bea" + number, "Bea"}, beas{"beas" + number, "bea" + number, "Bea"};
        // The first phone comes round again to take over what the second one played. In the first
        // pass, anna ends with [1,2,3], annas with [1,2], and bea with [4,5,6].
        for (Phone* one : {&anna, &annas, &anna, &bea, &beas, &bea}) {
            Start(*one);
            PlayOn();
        }
        for (auto [guest, second, owner, other] : {std::tuple(&bea, &beas, &anna, &annas), std::tuple(&anna, &annas, &bea, &beas)}) {
            SCOPED_TRACE(guest->name);
            // The bindings are copies of the pointers, so the swap only changes who plays which
            // part in this turn.
            if (!isFirstPhone)
                std::swap(owner, other);
            // Copied because GoOverTo overwrites the account in the phone, and the way back needs
            // the old one.
            const std::string own = guest->account;
            Start(*owner);
            const Story story = Here();
            Start(*guest);
            const Story hers = Here();
            GoOverTo(owner->account);
            EXPECT_EQ(newest, Cloud::Other);
            EXPECT_FALSE(isOwnStory);
            PlayOn();

            Start(*owner);
            EXPECT_EQ(newest, Cloud::Other) << "she hasn't given up anything";
            EXPECT_FALSE(isOwnStory);
            EXPECT_EQ(Here(), story);
            PlayOn();
            Start(*other);
            EXPECT_EQ(newest, Cloud::Newer) << "it is her own story again";

            Start(*guest);
            EXPECT_EQ(newest, Cloud::Other);
            EXPECT_FALSE(isOwnStory);
            EXPECT_TRUE(GoesOn(hers, Here()));
            GoOverTo(own);
            EXPECT_TRUE(isOwnStory || newest == Cloud::Own);
            PlayOn();
            Start(*second);
            EXPECT_EQ(newest, Cloud::Newer);
            EXPECT_TRUE(GoesOn(hers, Here()));
        }
    }
}

TEST_F(CloudSistersTest, WhatWasPaidForComesToItsStoryWhoeverLinksTheAccount) {
    Phone anna{"anna", "anna", "Anna"}, tablet{"tablet", "anna", "Anna"}, bea{"bea", "guest", "Bea"}, beas{"beas", "bea", "Bea"};
    Start(anna);
    PlayOn();
    Start(tablet);
    const Paid first = Buy();
    ShowReceipt(first);
    Start(bea);
    PlayOn();
    const Paid guests = Buy();
    ShowReceipt(guests);
    EXPECT_TRUE(Has(guests));
    keeps = true;
    // Under Anna's account she keeps her own [2], so first, which belongs to the story that began
    // with 1, must not show up here. It has to reach the phone anna later, though its receipt was
    // only shown on the tablet.
    GoOverTo("anna");
    EXPECT_FALSE(Has(first)) << "it isn't for her story";
    PlayOn();
    const Paid slow = Buy(), unknown = Buy();

    Start(anna);
    EXPECT_EQ(newest, Cloud::Other);
    EXPECT_TRUE(Has(first)) << "her sister's story has taken the place of hers";
    PlayOn();
    // From here on, whoever is asked takes the cloud's story. For beas, who has none of her own,
    // that makes no difference.
    keeps = false;
    Start(beas);
    ShowReceipt(slow);
    EXPECT_FALSE(Has(slow)) << "somebody else has shown the receipt";
    GoOverTo("anna");
    PlayOn();
    EXPECT_TRUE(Has(first)) << "she plays Anna's story now";
    Start(bea);
    EXPECT_TRUE(Has(slow));
    EXPECT_TRUE(Has(guests));
    EXPECT_FALSE(Has(unknown)) << "the store hasn't told";
}

TEST_F(CloudSistersTest, WhatWasPaidForComesAlongWithWhoTakesTheCloudsStory) {
    Phone anna{"anna", "anna", "Anna"}, tablet{"tablet", "guest", "Anna"};
    keeps = false;
    Start(anna);
    PlayOn();
    Start(tablet);
    PlayOn();
    // One receipt is shown before the change to the cloud's story and one after it. Both have to
    // end up with the story that she plays then, and with her other phone.
    const Paid early = Buy(), late = Buy();
    ShowReceipt(early);
    GoOverTo("anna");
    EXPECT_EQ(newest, Cloud::Other);
    EXPECT_TRUE(Has(early));
    ShowReceipt(late);
    EXPECT_TRUE(Has(late));
    Save();
    Start(anna);
    EXPECT_TRUE(Has(early) && Has(late)) << "it reaches her phone with the story";
}

// Her phone is logged out when a new one is linked, on which she keeps what she has played there meanwhile.
TEST_F(CloudSistersTest, WhoComesBackToTheirAccountFindsAllThatTheyHaveBought) {
    for (const bool takes : {true, false}) {
        SCOPED_TRACE(takes ? "the cloud" : "this device");
        const std::string number = ToText(takes), account = "anna" + number;
        Phone old{"old" + number, account, "Anna"}, fresh{"fresh" + number, "guest" + number, "Anna"};
        Start(old);
        PlayOn();
        const Paid first = Buy();
        ShowReceipt(first);
        CloudNotes::Leave();
        // The old phone leaves with [1] and later plays 3 on top of it, while the new one keeps
        // [2] under the account. Neither contains the other, so a question follows on its return,
        // and both purchases have to be there whichever way it is answered.
        GoOverTo("left" + number);
        Start(fresh);
        PlayOn();
        keeps = true;
        GoOverTo(account);
        EXPECT_FALSE(Has(first)) << "this might be somebody else's account, and the question has said so";
        const Paid second = Buy();
        ShowReceipt(second);
        Save();
        // When takes is true, the old phone gives way to the cloud, otherwise it keeps its own
        // story.
        keeps = !takes;
        Start(old);
        PlayOn();
        GoOverTo(account);
        EXPECT_EQ(newest, Cloud::Other);
        EXPECT_TRUE(Has(first));
        EXPECT_TRUE(Has(second));
    }
}

// Whoever has asked for it may never be switched on again.
TEST_F(CloudSistersTest, AReceiptCountsForTheStoryThatIsPlayedWhereItIsShown) {
    Phone tablet{"tablet", "guest", "Anna"}, phone{"phone", "anna", "Anna"};
    Start(tablet);
    PlayOn();
    GoOverTo("anna");
    PlayOn();
    const Paid slow = Buy();
    // This phone is new and takes over [1,2], the story in which the order was placed, so the
    // receipt fits although another device had asked for it.
    Start(phone);
    ShowReceipt(slow);
    EXPECT_TRUE(Has(slow)) << life;
}

TEST_F(CloudSistersTest, WhatAGuestHasPaidForReachesTheStoryThatTheyHadTakenAlong) {
    for (const bool isToldEarly : {false, true}) {
        const std::string number = ToText(int(isToldEarly)), account = "anna" + number;
        Phone anna{"anna" + number, account, "Anna"}, tablet{"tablet" + number, account, "Anna"};
        Start(anna);
        PlayOn();
        Start(tablet);
        Save();
        Start(anna);
        GoOverTo("guest" + number);
        // Bought as a guest with the account's own story still on the phone. The receipt names the
        // guest, but the story is the one that the tablet plays too, and it must get there whether
        // it is shown before or after the return to the account.
        const Paid slow = Buy();
        if (isToldEarly) {
            Start(tablet);
            ShowReceipt(slow);
            Start(anna);
        }
        GoOverTo(account);
        Save();
        Start(tablet);
        if (!isToldEarly)
            ShowReceipt(slow);
        EXPECT_TRUE(Has(slow)) << life;
        Start(anna);
        EXPECT_TRUE(Has(slow)) << life;
    }
}

// The sisters' stories have begun as one, and the younger one's phone has taken over what it had played itself.
TEST_F(CloudSistersTest, WhatAPhoneHasTakenOverFromItsOwnPlayIsStillItsOwn) {
    Phone anna{"anna", "anna", "Anna"}, annas{"annas", "anna", "Anna"}, bea{"bea", "guest", "Bea"}, beas{"beas", "bea", "Bea"};
    // While this is false, every start and change below follows the cloud. The phone bea gets to
    // [1,2,3,4] under Anna's account, plays 5 under its own, and takes over 6 from beas, which is
    // why Newer is certain to be needed before going on.
    keeps = false;
    Start(anna);
    PlayOn();
    Start(bea);
    GoOverTo("anna");
    PlayOn();
    for (Phone* one : {&anna, &annas}) {
        Start(*one);
        PlayOn();
    }
    Start(bea);
    GoOverTo("bea");
    PlayOn();
    Start(beas);
    PlayOn();
    Start(bea);
    ASSERT_EQ(newest, Cloud::Newer);
    keeps = true;
    for (Phone* one : {&anna, &annas}) {
        Start(*one);
        GoOverTo("bea");
        PlayOn();
    }
    Start(bea);
    EXPECT_EQ(newest, Cloud::Other);
}

// Neither phone knew of the other one when it began.
TEST_F(CloudSistersTest, WhereAnotherPhoneHasOnlyLookedAtTheGameNobodyIsAsked) {
    keeps = true;
    for (const bool hasPlayed : {false, true}) {
        SCOPED_TRACE(hasPlayed ? "both have a story" : "the second one has hardly begun");
        const std::string number = ToText(hasPlayed);
        Phone first{"first" + number, "anna" + number, "Anna"}, second{"second" + number, "anna" + number, "Anna"};
        // The first phone's save is refused, so the second one finds an empty cloud and starts a
        // story beside it: two beginnings that don't know of each other.
        kept->Break("v1/UserGameProgress/add", {.status = 500});
        Start(first);
        Store::SetInt("GuideId", 100);
        PlayOn();
        kept->Mend();
        Start(second);
        Store::SetInt("GuideId", hasPlayed ? 100 : 0);
        PlayOn();
        // The first phone will go on without a question and save over this evening, so Found has
        // to be told beforehand that its loss is no fault. In the first pass, 2 is given up, and
        // the second phone follows to [1,3].
        if (!hasPlayed)
            givenUp["Anna"].insert(evenings);  // nobody misses that
        Start(first);
        EXPECT_EQ(newest, hasPlayed ? Cloud::Other : Cloud::Own);
        PlayOn();
        Start(second);
        EXPECT_EQ(newest, hasPlayed ? Cloud::Other : Cloud::Newer);
    }
}

TEST_F(CloudSistersTest, WhateverTheyLinkNobodysStoryIsReplacedUnasked) {
    const int lives = Setting("ROUNDS", 15);
    const int first = Setting("SEED", 1);
    // Stops at the first life that fails, whose seed is in the trace. With SEED set to it and
    // ROUNDS to 1, that life is played alone.
    for (int seed = first; seed < first + lives && !HasFailure(); ++seed) {
        SCOPED_TRACE("SEED=" + ToText(seed));
        Live(seed);
    }
    std::printf("%d questions in %d lives, %d of them without need\n", questions, lives, needless);
}
