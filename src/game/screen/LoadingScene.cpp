/*
 * Takes the player from the start of the app into a map, one answer at a time: device identity,
 * sign-in, server login, a look at the cloud where needed, and the server's time. Each step starts
 * the next from its callback, after checking that the scene still exists. Failures and overdue
 * device answers meet in Trouble, which keeps the step to repeat. Cloud progress chosen on the way
 * is only flagged; EnterToNextScene puts it in place, so until then the device's own progress
 * stays playable.
 */
#include "game/screen/LoadingScene.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/widgets/Button.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"

COMPONENT(LoadingScene, Component, ClickRetry, ClickOffline, ClickKeep, ClickTake);

constexpr const char* kSceneKey = "playIngGAmeScene";
constexpr float kPatience = 12;  // seconds that the device may take to answer

static std::string SceneToEnter() {
    std::string scene = Store::Text(kSceneKey);
    return scene.empty() ? "MainScene" : scene;
}

void LoadingScene::Show(float progress, int text) {
    NumberTo(&Owner(), m_bar->Value(), progress, 0.25f, [bar = m_bar](float value) { bar->SetValue(value); });
    m_text->SetText(CommonUtils::SetLanguageText(text));
}

void LoadingScene::OnHide() { AdManager::HideSplash(); }

void LoadingScene::StartGame() {
    AdManager::Listen();
    AdManager::GetIsEuropeanUnion();
    // After a log-out the data is cleared here, and the callback below must not read it back. The
    // flag therefore stays set until EnterToNextScene.
    if (CommondInfo::isLoginOut)
        GameData::Instance().ClearData();
    // The stored scene belongs to the progress that is about to be replaced.
    if (CommondInfo::isLoginCover)
        Store::SetText(kSceneKey, "MainScene");
    CommondInfo::NameScene = SceneToEnter();
    AdManager::SetDefaultLanguage([this] {
        if (!CommondInfo::isLoginOut)
            GameData::Instance().ReadLocalData();
        AskIdentity();
    });
}

void LoadingScene::AskIdentity() {
    Show(0.2f, 90007);
    // The device might not answer at all, so the step is offered again after kPatience. SignIn's
    // own Expect ends this wait.
    Expect([this] { AskIdentity(); }, kPatience);
    AdManager::TouristsNativeLogin([self = Ref<LoadingScene>(this)] {
        if (self)
            self->SignIn();
    });
}

void LoadingScene::SignIn() {
    Show(0.35f, 90006);
    if (std::string stored = Store::Text("loginInfo"); !stored.empty())
        CommondInfo::loginInfo = FromJson<LoginInfo>(stored);
    AdManager::HideSplash();
    Expect([this] { SignIn(); }, kPatience);
    Ref<LoadingScene> self = this;
    AdManager::VekLoginGame(
        [self](Rec<VEKUserInfo> user) {
            CommondInfo::vekUserInfo = std::move(user);
            if (self)
                self->SignInToServer();
        },
        [self](const std::string&) {
            if (self)
                self->Trouble([self] { self->SignIn(); });
        });
}

void LoadingScene::SignInToServer() {
    // The device has answered, so its time limit ends. From here on, requests report failure
    // through their result.
    m_waiting.Stop();
    Show(0.5f, 90006);
    NetManager::LoginRequestUserData([self = Ref<LoadingScene>(this)](NetResult result, Rec<LoginInfo> info) {
        if (!self)
            return;
        // A good result without a user id is no login either, and is treated like a failure.
        if (result != NetResult::Good || !info || info->userid == 0)
            return self->Trouble([self] { self->SignInToServer(); });
        CommondInfo::loginInfo = info;
        // Every start gets a token of its own, so none lies on the disk.
        LoginInfo kept = *info;
        // Only the copy loses its token; the login in CommondInfo keeps it for this run.
        kept.accesstoken.clear();
        Store::SetText("loginInfo", ToJson(kept));
        // Guests, and devices where a choice was already stored, go straight on. Anyone else has
        // the cloud looked at first.
        bool known = CommondInfo::vekUserInfo->isGuest || !Store::Text("loginStatus").empty();
        known ? self->AskTime() : self->CheckCloud();
    });
}

void LoadingScene::CheckCloud() {
    Show(0.65f, 90010);
    NetManager::GetServerDate([self = Ref<LoadingScene>(this)](NetResult result, Rec<GameServerData> document) {
        if (!self)
            return;
        // Going on without an answer could pass over progress in the cloud, so this step is
        // repeated instead.
        if (result == NetResult::Unreachable)
            return self->Trouble([self] { self->CheckCloud(); });
        document ? self->OfferCloud(document) : self->AskTime();
    });
}

// Nothing is decided until the player has chosen: closed half way, the next start asks again.
void LoadingScene::OfferCloud(const Rec<GameServerData>& document) {
    CommondInfo::serverData = document;
    CommondInfo::isLoginFoundOpen = false;
    auto fill = [&](const char* side, const PlayInfo& profile) {
        Object* card = m_found->Find(std::string("view/") + side);
        card->Find("level")->Get<Label>()->SetText("Level " + ToText(profile.playerLevel));
        card->Find("gold")->Get<Label>()->SetText("<sprite name=\"2015\"> " + ToText(profile.gold));
        card->Find("gems")->Get<Label>()->SetText("<sprite name=\"2075\"> " + ToText(profile.zuanShi));
    };
    fill("local", *GameData::Instance().playInfo);
    fill("cloud", *document->playInfo);
    m_found->SetActive(true);
}

void LoadingScene::ClickKeep() {
    m_found->SetActive(false);
    Store::SetText("loginStatus", "loginin");
    AskTime();
}

// Nothing is replaced yet: the flag makes EnterToNextScene parse the document that OfferCloud put
// in CommondInfo.
void LoadingScene::ClickTake() {
    m_found->SetActive(false);
    Store::SetText("loginStatus", "loginin");
    CommondInfo::isLoginCover = true;
    AskTime();
}

void LoadingScene::AskTime() {
    Show(0.8f, 90007);
    AdManager::LoginBackCallNative();
    // A time already fetched in this run is used again, without another request.
    if (CommondInfo::servertime != 0)
        return EnterToNextScene();
    NetManager::GetServerCurrentTime([self = Ref<LoadingScene>(this)](NetResult result, int64_t time) {
        if (!self)
            return;
        if (result != NetResult::Good)
            return self->Trouble([self] { self->AskTime(); });
        CommondInfo::servertime = int(time);
        self->EnterToNextScene();
    });
}

void LoadingScene::EnterToNextScene() {
    m_waiting.Stop();
    // The flag is cleared as it is read, so the cloud's progress is put in place once. This has to
    // come before initGameData, which sets up the game from whatever progress is then in place.
    if (std::exchange(CommondInfo::isLoginCover, false) && CommondInfo::serverData)
        GameData::Instance().ParseServerData(*CommondInfo::serverData);
    GameData::Instance().initGameData();
    CommondInfo::isLoginOut = false;
    CommondInfo::isLoginFoundOpen = true;
    CommondInfo::NameScene = SceneToEnter();
    Show(1, 90007);
    // The bar needs 0.25 seconds to fill, so 0.3 lets it be seen full before the scene changes.
    After(&Owner(), 0.3f, [] { Scene::Load(CommondInfo::NameScene); });
}

// Troubles

void LoadingScene::Expect(std::function<void()> step, float seconds) {
    // Only one wait runs at a time; each new step replaces the last one's.
    m_waiting.Stop();
    // Everything is passed as parameters because a coroutine keeps those in its own frame.
    // Captures would die with this temporary lambda, before the wait is over.
    m_waiting = Start([](LoadingScene* self, std::function<void()> again, float patience) -> Task {
        co_await Seconds(patience);
        self->Trouble(again);
    }(this, std::move(step), seconds));
}

void LoadingScene::Trouble(std::function<void()> again) {
    m_again = std::move(again);
    // Counted over all steps together, so only the first trouble of this scene is retried by
    // itself, whichever step it hits.
    ++m_troubles;
    m_text->SetText(CommonUtils::SetLanguageText(90013));
    // The first time it tries once more by itself, after a moment.
    if (m_troubles == 1) {
        After(&Owner(), 1, [this] { std::exchange(m_again, nullptr)(); });
        return;
    }
    m_trouble->SetActive(true);
    // A button that is struck again and again waits a little longer each time.
    Button* retry = m_trouble->Find("view/retryBtn")->Get<Button>();
    retry->SetInteractive(false);
    // The second trouble locks the button for 1 second, the third for 1.5, and from the sixteenth
    // on it stays at 8.
    After(&Owner(), std::min(8.f, 0.5f * float(m_troubles)), [retry = Ref<Button>(retry)] { retry->SetInteractive(true); });
}

void LoadingScene::ClickRetry() {
    m_trouble->SetActive(false);
    // Emptied before it runs, as the step may fail again and store a new one. A further click
    // finds nothing and does nothing.
    if (auto again = std::exchange(m_again, nullptr))
        again();
}

// The progress on this device is always playable. Taking the cloud's waits for a next start.
void LoadingScene::ClickOffline() {
    m_trouble->SetActive(false);
    // With the flag down, EnterToNextScene leaves a fetched cloud document unused.
    CommondInfo::isLoginCover = false;
    EnterToNextScene();
}
