#include <condition_variable>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <numeric>
#include <random>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/net/CloudNotes.h"
#include "tests/TempFolder.h"
#include "tests/game/net/NetTest.h"

using Story = std::vector<int>;  // what somebody has played: each evening has a number of its own
using Cloud = NetManager::Cloud;

static bool GoesOn(const Story& from, const Story& to) {
    return from.size() <= to.size() && std::equal(from.begin(), from.end(), to.begin());
}

namespace {
// Each request waits here before the server works on it, and again before its answer leaves, until it is let go.
class Gate {
public:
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
    void LetGo(int which) {
        std::lock_guard lock(m_mutex);
        m_waiting.erase(m_waiting.begin() + which);
        m_changed.notify_all();
    }
    // For whoever comes from now on
    void Open(bool isOpen) {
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
    int questions = 0, answers = 0;
};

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
class CloudTest : public NetTest {
protected:
    void TearDown() override {
        LetAllGo();
        server.Stop();
        NetManager::playedElsewhere.Clear();
        NetTest::TearDown();
    }
    int Throw(int sides) { return int(dice() % unsigned(sides)); }
    static Story& Here() { return GameData::Instance().playInfo->storyList; }

    // Until all that is under way waits at the gate
    void Rest() {
        do {
            Http::Step();
            std::this_thread::sleep_for(std::chrono::microseconds(20));
        } while (gate.Count() != Http::Running());
    }
    void LetAllGo() {
        gate.Open(true);
        while (gate.Count() > 0)
            gate.LetGo(0);
    }
    // The phone's line stays as it is for a while, so that many in a row are lost. The tablet often rests meanwhile.
    void ChangeLine() {
        constexpr Line kLines[] = {{0, 0}, {6, 6}, {100, 0}, {0, 100}, {50, 50}};
        constexpr int kLongest = 300;
        if (lineLasts-- > 0)
            return;
        line = kLines[Throw(std::size(kLines))];
        lineLasts = Throw(kLongest);
        tabletRests = Throw(3) > 0;
    }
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
        return std::ranges::any_of(from, [&](int evening) { return !Holds(to, evening) && !givenUp.contains(evening); });
    }
    void GiveUp(const Story& lost, const Story& kept) {
        for (int evening : lost)
            if (!Holds(kept, evening))
                givenUp.insert(evening);
        for (int evening : kept)
            givenUp.erase(evening);
    }

    // The phone

    void Begin(int life) {
        dice.seed(unsigned(life));
        BeginAs("player" + ToText(life));
        evenings = lineLasts = 0;
        givenUp.clear();
        question = taken = nullptr;
        isAsked = false;
        tabletStory.clear();
        tabletSaved = 0;
        tabletHolds.clear();
        gate.Open(true);
        StartTablet();
        ASSERT_EQ(SignIn(), NetResult::Good);
        gate.Open(false);
        CommondInfo::isLoginFoundOpen = true;
        NetManager::playedElsewhere.Clear();
        NetManager::playedElsewhere.Add([this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
        Play();  // whoever hasn't is asked, too, when they sign in on a new device
        NetManager::BeginUploads();
    }
    void Found(Cloud found, const Rec<GameServerData>& document) {
        const Story there = document ? document->playInfo->storyList : Story();
        const bool isLost = Loses(Here(), there);
        EXPECT_NE(found, Cloud::Unreadable);
        if (isAsked || taken)
            return;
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
        if (!std::exchange(isAsked, true)) {
            CommondInfo::isLoginFoundOpen = false;
            return;
        }
        const Story there = question->playInfo->storyList;
        if (Throw(2)) {
            GiveUp(Here(), there);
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
        if (taken)
            return gate.Count() < 3 ? Take() : gate.LetGo(Throw(gate.Count()));
        const int what = Throw(10);
        if (what < 4 && gate.Count() > 0)
            return gate.LetGo(Throw(gate.Count()));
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
            NetManager::UserLoginInfoData = tablet;
            NetManager::Send(path, body, NetHeaders::Token, [&](NetResult, const std::string& text) { answer = text; });
            NetManager::UserLoginInfoData = nullptr;
            Rest();
        }
        return answer;
    }
    Story LookFromTablet() {
        const auto answer = FromJson<NetAnswer<UpLoadListInfo>>(AskFromTablet("v1/UserGameProgress/index", ToJson(GetUseInfo{tablet->userid})));
        EXPECT_TRUE(answer) << "the tablet isn't answered";
        if (!answer || answer->data->list.empty())
            return {};
        tabletHolds = answer->data->list[0]->digest;
        return answer->data->list[0]->scene->playInfo->storyList;
    }
    static std::string Document(const Story& story) {
        std::string evenings;
        for (int evening : story)
            evenings += (evenings.empty() ? "" : ",") + ToText(evening);
        return R"({"playInfo":{"playerLevel":5,"storyList":[)" + evenings + R"(]},"openMapKeyList":["0,0,0"],"openMapValueList":[{}]})";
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
        if (tabletHolds != before && (tabletStory.size() == tabletSaved || GoesOn(tabletStory, cloud) || Throw(2))) {
            GiveUp(tabletStory, cloud);
            tabletStory = cloud;
            tabletSaved = cloud.size();
        } else if (tabletHolds != before) {
            GiveUp(cloud, tabletStory);
            tabletSaved = 0;
        }
        if (Throw(2))
            tabletStory.push_back(++evenings);
        if (Throw(3) && tabletStory != cloud) {
            const std::string scene = Document(tabletStory);
            AskFromTablet("v1/UserGameProgress/add", ToJson(TabletSave{.userid = tablet->userid, .scene = scene, .known = {tabletHolds}}));
            tabletHolds = Md5(scene);
            tabletSaved = tabletStory.size();
        }
        gate.Open(false);
    }

    Gate gate;
    std::mt19937 dice;
    Line line;
    int lineLasts = 0;  // so many steps
    bool tabletRests = false;
    int evenings = 0;
    std::set<int> givenUp;  // by a choice
    Rec<GameServerData> question, taken;
    bool isAsked = false;
    Rec<LoginInfo> tablet;
    Story tabletStory;
    size_t tabletSaved = 0;  // so much of it is in the cloud
    std::string tabletHolds;  // the document from which it goes on
};
}

TEST_F(CloudTest, WhateverOvertakesWhatThePlayerIsAskedExactlyWhenBothWerePlayed) {
    const int rounds = std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 30;
    const int first = std::getenv("SEED") ? std::atoi(std::getenv("SEED")) : 1;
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
        GiveUp({tabletStory.begin() + long(tabletSaved), tabletStory.end()}, Here());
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
        kept = std::make_unique<ApiServer>();
        ASSERT_TRUE(kept->Start({.database = folder.path + "/server.db", .content = "content/server", .appkey = "k",
                                 .appSecret = "s", .platformSecret = "p", .now = [this] { return int64_t(now); }}));
        NetManager::SetServer(kept->Address(), "k", "s");
    }
    void Copy(const char* from, const char* to) {
        kept = nullptr;
        std::filesystem::copy_file(folder.path + from, folder.path + to, std::filesystem::copy_options::overwrite_existing);
        Serve();
    }
    void BackUp() { Copy("/server.db", "/backup.db"); }
    void BringBack() { Copy("/backup.db", "/server.db"); }

    // The game starts there. Whoever is asked keeps what the device has, unless it is new.
    Cloud Begin(const std::string& device) {
        Store::Open(folder.path + "/" + device);
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        GameData::Instance().ReadLocalData();
        EXPECT_EQ(SignIn(), NetResult::Good);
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
        Clock::Shift(60);
        now += 60;
        bool arrived = false;
        NetManager::UpGameDataToServer([&](bool stored) { arrived = stored; });
        Settle();
        EXPECT_TRUE(arrived);
        Store::Flush();
    }
    static Story Here() { return GameData::Instance().playInfo->storyList; }

    TempFolder folder;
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
    EXPECT_EQ(Begin("tablet"), Cloud::Other);
    Play();
    EXPECT_EQ(Begin("phone"), Cloud::Newer);
    EXPECT_EQ(Here(), Story({1, 2, 4, 5, 6, 7}));
}

namespace {
struct Phone {
    std::string name, account, owner;
};

// Two sisters, each with an account of her own and one or two phones, on which either account may be linked.
class CloudSistersTest : public CloudBackupTest {
protected:
    void TearDown() override {
        NetManager::playedElsewhere.Clear();
        CloudBackupTest::TearDown();
    }
    int Throw(int sides) { return int(dice() % unsigned(sides)); }
    // Whether one of the two has something that this player would miss in the other
    bool Loses(const Story& from, const Story& to) {
        return std::ranges::any_of(from, [&](int evening) {
            return !Holds(to, evening) && !givenUp[phone->account].contains(evening) && !givenUp[phone->owner].contains(evening);
        });
    }
    // Who plays an account's story chooses between its versions for all who play it. Nobody gives up somebody else's.
    void GiveUp(const Story& lost, const Story& kept) {
        const bool isOneStory = !lost.empty() && !kept.empty() && lost[0] == kept[0] && CloudNotes::HasMet() && !CloudNotes::HasLeft();
        for (int evening : lost)
            if (!Holds(kept, evening))
                givenUp[isOneStory ? phone->account : phone->owner].insert(evening);
        for (int evening : kept)
            for (const std::string& whose : {phone->account, phone->owner})
                givenUp[whose].erase(evening);
    }

    void SignInAs(const std::string& account) {
        VEKUserInfo user{.id = account, .isGuest = account.starts_with("guest"), .token = Sign("p", {"account", account})};
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(user);
        EXPECT_EQ(SignIn(), NetResult::Good);
        phone->account = account;
    }
    void Take(const Rec<GameServerData>& document) {
        GameData::Instance().ParseServerData(*document);
        NetManager::GoOnFrom(*document, true);
        CommondInfo::isLoginFoundOpen = true;
    }
    void Found(Cloud found, const Rec<GameServerData>& document) {
        const Story there = document ? document->playInfo->storyList : Story();
        log += phone->name + "/" + phone->account + " has " + Tell(Here()) + ", found " + ToText(int(found)) + " " + Tell(there) + "\n";
        if (found == Cloud::Newer) {
            EXPECT_FALSE(Loses(Here(), there)) << "what was played here is replaced unasked";
            if (Loses(Here(), there))
                log += "  LOST\n";
            return Take(document);
        }
        if (found == Cloud::Other) {
            ++questions;
            const bool needed = Here().empty() || (Loses(Here(), there) && Loses(there, Here()));
            needless += !needed;
            if (Here().empty() || Throw(2)) {
                log += needed ? "  takes\n" : "  takes, asked without need\n";
                GiveUp(Here(), there);
                return Take(document);
            }
            log += needed ? "  keeps\n" : "  keeps, asked without need\n";
            GiveUp(there, Here());
            NetManager::GoOnFrom(*document, false);
            NetManager::UpGameDataToServer();
        }
        if (found == Cloud::Own)
            NetManager::SettleCloud();
        CommondInfo::isLoginFoundOpen = NetManager::CloudIsKnown();
    }
    void Look() {
        CommondInfo::isLoginFoundOpen = false;
        NetManager::LookIntoCloud([this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
        Settle();
    }
    void Start() {
        Store::Open(folder.path + "/" + phone->name);
        for (SaveSlot* slot : SaveSlot::All())
            slot->Clear();
        GameData::Instance().ReadLocalData();
        land["0,0,0"] = 1;
        land.Save();
        CommondInfo::loginInfo = FromJson<LoginInfo>(Store::Text("loginInfo"));
        SignInAs(phone->account);
        Look();
    }
    // What the platform and the game do when somebody signs out
    void Leave() {
        NetManager::UpGameDataToServer([](bool) {});
        Settle();
        CommondInfo::isLoginFoundOpen = false;
        CommondInfo::loginInfo = nullptr;
        Store::Delete("loginStatus");
    }
    void Spoil() {
        kept->Mend();
        const int luck = Throw(6);
        if (luck < 3)
            kept->Break(luck < 2 ? "v1/UserGameProgress/add" : "v1/UserGameProgress/index", {.drop = luck != 0, .lose = luck == 0, .times = 1 + Throw(3)});
    }
    void PlayOn() {
        GameData::Instance().playInfo->storyList.push_back(++evenings);
        GameData::Instance().playInfo->gold += evenings;
        GameData::Instance().playInfo.Save();
        CloudNotes::Played();
        log += phone->name + " plays " + ToText(evenings) + "\n";
        Clock::Shift(60);
        now += 60;
        if (Throw(3) == 0)
            return;
        NetManager::UpGameDataToServer();
        Settle();
    }
    static std::string Tell(const Story& story) {
        std::string text;
        for (int evening : story)
            text += (text.empty() ? "" : ",") + ToText(evening);
        return "[" + text + "]";
    }

    std::vector<Phone> phones;
    Phone* phone = nullptr;
    std::mt19937 dice;
    std::map<std::string, std::set<int>> givenUp;  // by all who play an account's story, or by one of the sisters
    int questions = 0, needless = 0, guests = 0;
    std::string log;
};
}

TEST_F(CloudSistersTest, NobodysStoryIsReplacedUnasked) {
    const int rounds = std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 20;
    const int first = std::getenv("SEED") ? std::atoi(std::getenv("SEED")) : 1;
    const int kind = std::getenv("KIND") ? std::atoi(std::getenv("KIND")) : -1;
    NetManager::playedElsewhere.Add([this](Cloud found, const Rec<GameServerData>& document) { Found(found, document); });
    int lost = 0, all = 0, evil = 0, lives = 0;
    for (int life = first; lives < rounds; ++life) {
        if (kind >= 0 && life % 5 != kind)
            continue;
        ++lives;
        SCOPED_TRACE("SEED=" + ToText(life));
        dice.seed(unsigned(life));
        const std::string own = ToText(life);
        const bool hasSister = life % 5 != 0, leaves = life % 5 > 2;
        phones = {{"a" + own, "anna" + own, "Anna"}, {"b" + own, "anna" + own, "Anna"}, {"c" + own, "guest-c" + own, hasSister ? "Bea" : "Anna"}};
        if (hasSister && life % 2)
            phones.push_back({"d" + own, "guest-c" + own, "Bea"});
        if (!hasSister)
            phones[2].account = "anna" + own;
        givenUp.clear();
        log.clear();
        questions = needless = evenings = 0;
        const bool before = HasFailure();
        for (int evening = 0; evening < 40; ++evening) {
            phone = &phones[size_t(Throw(int(phones.size())))];
            kept->Mend();
            if (std::filesystem::exists(folder.path + "/" + phone->name))
                Spoil();
            Start();
            Spoil();
            for (int play = Throw(3); play > 0; --play)
                PlayOn();
            if (hasSister && Throw(8) == 0) {
                Leave();
                log += phone->name + " links\n";
                SignInAs(phone->account.starts_with("anna") ? "bea" + own : "anna" + own);
                Look();
                PlayOn();
            } else if (leaves && Throw(8) == 0) {
                Leave();
                log += phone->name + " logs out\n";
                SignInAs("guest-" + own + "-" + ToText(++guests));
                Look();
                PlayOn();
            }
            Store::Flush();
            if (life % 3 == 0 && Throw(12) == 0)
                BackUp();
            else if (life % 3 == 0 && Throw(12) == 0 && std::filesystem::exists(folder.path + "/backup.db"))
                BringBack();
        }
        std::filesystem::remove(folder.path + "/backup.db");
        all += questions;
        evil += needless;
        if ((HasFailure() && !before) || std::getenv("TELL"))
            std::printf("%s\n", log.c_str());
    }
    (void)lost;
    std::printf("%d questions in %d lives, %d of them without need\n", all, lives, evil);
}
