/*
 * Runs the start as a chain of questions: identity, platform sign-in, server sign-in, then the
 * cloud's progress, until LoadComplete hands over to the loading display. A step that asks opens
 * with Begin or BeginFor, which return a test that its callbacks must pass first; a new step or
 * End makes older tests fail. Patience and failed answers meet in Failed, where m_attempts repeats
 * the remembered step or offers to play offline. CommondInfo carries marks and a chosen progress
 * across a reload of the scene.
 */
#include "game/player/start/LoadingScene.h"

#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameServerData.h"
#include "game/core/LastSeen.h"
#include "game/core/MyEnum.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Received.h"
#include "game/net/ServiceRecords.h"
#include "game/player/start/DiskDlg.h"
#include "game/player/start/FoundDialog.h"
#include "game/player/start/LoadingUI.h"
#include "game/player/start/PlayerAccount.h"
#include "game/player/start/PrivacyDlg.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

COMPONENT(LoadingScene, Component);

constexpr const char* kFirstScene = "MainScene";
constexpr int kSlowText = 90013;
constexpr int kDamagedText = 90058;
constexpr int kHeldText = 90064;
constexpr int kFromElsewhereText = 150000;

void LoadingScene::OnFirstFrame() {
    loadUiItem = PartOf<LoadingUI>(Layouts::Create("prefab_loading", Owner().Parent()));
    // The display reads this in its own first frame: without it, it would load a map at once
    // instead of waiting for StarGameLoad.
    loadUiItem->isFirstIn = true;
    CommondInfo::offline = false;
    Start(AwaitProgress());
}

Task LoadingScene::AwaitProgress() {
    bool isHeld = false;
    while (!Store::Ready()) {
        isHeld = true;
        AdManager::SetDefaultLanguage([this] { loadUiItem->Say(kHeldText); });
        co_await Seconds(1);
    }
    if (isHeld)
        LastSeen::GoOn();
    StartGame();
}

void LoadingScene::OnHide() { AdManager::HideSplash(); }

// Which map the player was on, unless they have played elsewhere since
static std::string LastMap() { return CommondInfo::isLoginCover ? "" : Store::Text(MyEnum::PLAYINGGAMESCENE); }

void LoadingScene::StartGame() {
    SoundManager::ReadVolumes();
    CommondInfo::activityDic.Clear();  // whoever plays next has one of their own
    ShopRows::InitExcleRead();
    AdManager::GetIsEuropeanUnion();
    // kEnded is kept in the store and so outlasts a restart; isLoginOut is a mark in memory that
    // covers only a reload in the same run.
    bool ended = Store::Has(PlayerAccount::kEnded);
    if (CommondInfo::isLoginOut || ended)
        GameData::Instance().ClearData(ended);
    CommondInfo::NameScene = LastMap().empty() ? kFirstScene : LastMap();
    AdManager::SetDefaultLanguage([this] { SetLandguageBack(); });
}

// The store says so for as long as the game runs. This scene may come again meanwhile.
static bool IsNewLoss() {
    static bool s_isKnown = false;
    // True only the first time the store reports damage: answers of false, true, true give false,
    // true, false. The exchange has to come first, since the right side reads the value it has
    // just stored.
    return !std::exchange(s_isKnown, Store::Damaged()) && s_isKnown;
}

void LoadingScene::SetLandguageBack() {
    GameData::Instance().ReadLocalData();
    CommondInfo::loginInfo = FromJson<LoginInfo>(Store::Text("loginInfo"));
    m_isDamaged = IsNewLoss();
    // A device without any progress may have lost it. One that is behind is as it was at an earlier moment, with its notes.
    const bool hasLost = m_isDamaged || !Store::Has("playInfo") || NetManager::HasLostProgress();
    if (hasLost)
        CloudNotes::Forget();
    if (hasLost || Store::Behind())
        NetManager::AskCloudAgain();
    AdManager::HideSplash();
    PrivacyDlg::Ask([this] {
        DiskDlg::Tell([this] {
            // The clock starts after both dialogs, so the time spent reading them doesn't count
            // towards the ten seconds after which Attempts asks the player.
            m_attempts.Begin();
            AskIdentity();
        });
    });
}

// Who plays

void LoadingScene::AskIdentity() {
    auto waited = Begin(&LoadingScene::AskIdentity, 0.1f);
    AdManager::TouristsNativeLogin([this, waited] {
        if (!waited())
            return;
        LogInfo("登录流程----回调成功服务器登录%lld", static_cast<long long>(Clock::Now()));
        NetManager::GetAppVersion();
        VekIsLogin();
    });
}

void LoadingScene::VekIsLogin() {
    auto waited = Begin(&LoadingScene::VekIsLogin, 0.2f);
    AdManager::VekLoginGame(
        [this, waited](Rec<VEKUserInfo> user) {
            if (!waited())
                return;
            CommondInfo::vekUserInfo = std::move(user);
            LoginToServer();
        },
        [this, waited](const std::string&) {
            if (waited())
                Failed();
        });
}

void LoadingScene::LoginToServer() {
    auto waited = BeginFor(&LoadingScene::LoginToServer, 0.35f);
    NetManager::LoginRequestUserData([this, waited](NetResult result, const Rec<LoginInfo>&) {
        if (!waited())
            return;
        // This uses up the automatic tries, so Failed just below asks the player at once.
        if (result == NetResult::Refused)
            m_attempts.Refused();
        if (result != NetResult::Good)
            return Failed();
        m_attempts.Begin();
        LogInfo("loginstate:%sisGuest:%s", Store::Text("loginStatus").c_str(), CommondInfo::vekUserInfo->isGuest ? "True" : "False");
        if (NetManager::IsToEnd())
            return EndAccount();
        Store::Delete(NetManager::kEnds);  // somebody else's
        CommondInfo::isLoginCover ? EnterToScene() : CheckCloud();
    });
}

// The last game ended before it heard whether the account had. This one begins anew when it has.
void LoadingScene::EndAccount() {
    auto waited = BeginFor(&LoadingScene::EndAccount, 0.4f);
    NetManager::DeleteAccount([this, waited](NetResult result) {
        if (!waited())
            return;
        // Unreachable leaves kEnds in the store, so that the end is asked for again, by a retry or
        // a later start. A refusal lets the account go on; success marks kEnded, on which
        // StartGame in the reloaded scene clears the data.
        if (result == NetResult::Unreachable)
            return Failed();
        Store::Delete(NetManager::kEnds);
        if (result == NetResult::Refused)
            return CheckCloud();
        Store::SetInt(PlayerAccount::kEnded, 1);
        Scene::Load("LoadingScene");
    });
}

void LoadingScene::CheckCloud() {
    auto waited = BeginFor(&LoadingScene::CheckCloud, 0.45f);
    if (!CommondInfo::loginInfo)
        return VekIsLogin();
    LoadingCanvas::GetServerGameData(
        CommondInfo::loginInfo,
        [this, waited] {
            if (waited())
                EnterToScene();
        },
        [this, waited] {
            if (waited())
                NetManager::CloudIsKnown() ? EnterToScene() : Failed();  // a save looks again
        });
}

// The way in

void LoadingScene::EnterToScene() {
    OtherLandguageLogin();
    LoadComplete();
}

void LoadingScene::OtherLandguageLogin() {
    AdManager::LoginBackCallNative();
    NetManager::RequestFacts();
}

// The popup that tells how the game has begun.
constexpr int kNotice = 200;
static const bool s_notice = PopupQueue::AddOpener(kNotice, [](const DlgInfo& info) {
    if (info.data == LoadingCanvas::kUnreadable)
        return LoadingCanvas::TellUnreadable();
    // The offline notice may have waited in the queue until the connection came back; then nothing
    // is shown.
    bool past = info.data == Texts::offline && !CommondInfo::offline;
    return past ? nullptr : UITipsManager::ShowTextTips(Texts::Of(info.data), 5);
});

// A little later, when the map has taken the place of the loading display. Whose story waits for the update isn't taught to merge
// before they hear of that.
static void TellOnMap(int text) {
    After(nullptr, 2, [text] {
        auto popups = Scene::Find<PopupQueue>();
        if (!popups)
            return;
        // Only the unreadable notice can skip the queue: when the cloud wants an update it opens
        // directly, or not at all while the version panel is up.
        if (text != LoadingCanvas::kUnreadable || !NetManager::CloudWantsUpdate())
            popups->AddDlgToList({kNotice, text});
        else if (!Platfrom::Instance().versionPanelIsShow)
            LoadingCanvas::TellUnreadable();
    });
}

void LoadingScene::LoadComplete() {
    LogInfo("登录流程----进去主场景");
    End();
    loadUiItem->SetLoadingPercentage(0.5f);
    GameData& game = GameData::Instance();
    Rec<GameServerData> taken = std::exchange(CommondInfo::serverData, nullptr);
    if (CommondInfo::isLoginCover && taken) {
        // The offer and the stories have to be read before ParseServerData, which puts the taken
        // progress in place of the current one; the stories are joined to it afterwards.
        Rec<EmailRewardInfo> offer = game.reloadInfo;
        const std::string givenUp = Received::Stories();
        game.ParseServerData(*taken);
        Received::Join(givenUp);
        NetManager::GoOnFrom(*taken, true);
        if (offer && offer->scene == taken->Text())
            NetManager::SendReciveEmail(offer->receive_code);
    }
    // This must come before isLoginCover is reset below: while it is set, LastMap is empty even if
    // the store names a map, so a taken progress gets its map from begins.
    if (LastMap().empty()) {
        const std::string chosen = begins();
        CommondInfo::NameScene = chosen.empty() ? kFirstScene : chosen;
        Store::SetText(MyEnum::PLAYINGGAMESCENE, CommondInfo::NameScene);
    }
    game.initGameData();
    CommondInfo::isLoginCover = CommondInfo::isLoginOut = false;
    // The cloud may hold a progress that nobody has been asked about: it must not be replaced. An account that is to end gets no more.
    CommondInfo::isLoginFoundOpen = NetManager::CloudIsKnown() && !Store::Has(NetManager::kEnds);
    loadUiItem->StarGameLoad();
    After(nullptr, 2, [] { NetManager::UpGameDataToServer({}, true); });  // a first progress, or what the last game couldn't send
    // Only the first case that applies is told, and damage is left out when a progress was taken.
    if (m_isDamaged && !taken)
        TellOnMap(kDamagedText);
    else if (taken && !taken->digest.empty())
        TellOnMap(kFromElsewhereText);
    else if (CommondInfo::offline)
        TellOnMap(Texts::offline);
    else if (!NetManager::CloudIsKnown())
        TellOnMap(LoadingCanvas::kUnreadable);
}

static Rec<GameServerData> ReadUserData(const std::string& file) {
    std::string text;
    return ReadFile(file, text) ? GameServerData::FromText(std::move(text)) : nullptr;
}

bool LoadingScene::UserTestData(const std::string& file) {
    Rec<GameServerData> document = ReadUserData(file);
    if (document)
        FoundDialog::Take(document, {});
    return bool(document);
}

// Steps

std::function<bool()> LoadingScene::Begin(Step step, float progress) {
    End();
    m_step = step;
    loadUiItem->SetLoadingPercentage(progress);
    m_patience = Start(Patience());
    // The number is the step's ticket: if step 4 is tried again as 5, a late answer to 4 finds 5
    // and is dropped. The Ref covers answers that come after the scene is gone.
    return [self = Ref<LoadingScene>(this), number = m_number] { return self && self->m_number == number; };
}

std::function<bool()> LoadingScene::BeginFor(Step step, float progress) {
    return [this, waited = Begin(step, progress)] {
        // VekIsLogin begins a new step and so raises the number; the second waited() is then false
        // and the caller drops the answer. The first waited() also makes sure that the scene still
        // exists before its members are used.
        if (waited() && !CommondInfo::vekUserInfo)
            VekIsLogin();
        return waited();
    };
}

// Whatever the step is answered from now on comes too late.
void LoadingScene::End() {
    ++m_number;
    m_patience.Stop();
}

static int WhyItWaits() {
    return Store::Failing() ? Texts::storageIsFull : kSlowText;
}

// The slow notice comes after 4 seconds and the failure after 12, or when FoundDialog closes if
// that is later. An answer that leads to another step stops this task through End.
Task LoadingScene::Patience() {
    constexpr float kSlow = 4, kTooSlow = 8;
    // Whoever chooses between two progresses has all the time.
    auto waits = [] { return !Scene::Find<FoundDialog>(); };
    co_await Seconds(kSlow);
    if (waits())
        loadUiItem->Say(WhyItWaits());
    co_await Seconds(kTooSlow);
    co_await Until(waits);
    Failed();
}

void LoadingScene::Failed() {
    End();
    loadUiItem->Say(WhyItWaits());
    m_attempts.Failed(Owner(), [this, step = m_step] { (this->*step)(); }, [this] {
        // Set before LoadComplete, since StarGameLoad then skips the question for the server's
        // time, and the notice on the map depends on it too.
        CommondInfo::offline = true;
        LoadComplete();
        NetManager::SignInAgain();
    });
}
