#include "game/player/start/LoadingUI.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/assets/Preload.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/core/MyEnum.h"
#include "game/core/Texts.h"
#include "game/net/NetManager.h"
#include "game/player/start/LoadTipsModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LoadingUI, Component);

constexpr float kBarWidth = 10.93f;  // a percent
constexpr float kBarHeight = 20;
constexpr int kSlowText = 90013;
constexpr float kFade = 0.15f;  // from the map to this page, and on to the next map

void LoadingUI::OnCreate() {
    Drawing::GoOver(kFade);
    loadingtxt->Owner().SetActive(false);
    SetLoadingPercentage(0);
    OnResize();
    Animate();
}

// The bar keeps within a narrow window.
void LoadingUI::OnResize() {
    constexpr float kRoom = 1180;
    Owner().Find("bar")->SetLocalScale(std::min(1.f, Owner().Size().x / kRoom));
}

// The land rises from the book, under drifting clouds.
void LoadingUI::Animate() {
    Spin(Owner().Find("rays"), 90);
    float way = 60;
    for (Object* cloud : Owner().Find("clouds")->Children()) {
        MoveLocalX(cloud, cloud->LocalPosition().x + way, 9).Sway();
        way *= -0.8f;
    }
    for (const char* land : {"mainloading", "zooAni"})
        ScaleTo(Owner().Find(land), Vec3(1, 0.3f, 1), 0.5f).SetEase(Ease::OutBack).From();
}

void LoadingUI::OnFirstFrame() {
    Owner().Find(CommondInfo::NameScene == "ZoomScene" ? "zooAni" : "mainloading")->SetActive(true);
    Start(BringPictures());
    LogInfo("Loading... %s", isFirstIn ? "True" : "False");
    if (isFirstIn) {
        m_dots = Start(Dots());  // while the player is signed in
        return;
    }
    NetManager::UpGameDataToServer({}, true);
    StarGameLoad();
}

// The time

void LoadingUI::StarGameLoad() {
    m_attempts.Begin();
    if (CommondInfo::servertime != 0 || CommondInfo::offline)
        EnterToScene();
    else
        AskServerTime();
}

void LoadingUI::AskServerTime() {
    NetManager::GetServerCurrentTime([self = Ref<LoadingUI>(this)](NetResult result, int64_t time) {
        if (result == NetResult::Good)
            CommondInfo::servertime = time;
        if (!self)
            return;
        if (result == NetResult::Good)
            return self->EnterToScene();
        if (result == NetResult::Refused)
            self->m_attempts.Refused();
        self->Say(kSlowText);
        self->m_attempts.Failed(self->Owner(), [self] { self->AskServerTime(); }, [self] {
            CommondInfo::offline = true;
            self->EnterToScene();
            NetManager::SignInAgain();
        });
    });
}

// The way to the map

std::string LoadingUI::GetSceneName() {
    static const std::map<std::string, std::string> kAlike{
        {"LandActivity508Scene", "LandActivity505Scene"}, {"LandActivity509Scene", "LandActivity503Scene"},
        {"LandActivity510Scene", "LandActivity506Scene"}, {"LandActivity511Scene", "LandActivity502Scene"},
        {"LandActivity512Scene", "LandActivity507Scene"}, {"LandActivity513Scene", "LandActivity501Scene"},
        {"LandActivity514Scene", "LandActivity504Scene"}};
    auto alike = kAlike.find(CommondInfo::NameScene);
    return alike == kAlike.end() ? CommondInfo::NameScene : alike->second;
}

std::string LoadingUI::LabelOf(const std::string& scene) {
    if (scene == "MainScene")
        return "preload";
    if (scene == "FairytownScene")
        return "";
    if (scene == "ZoomScene")
        return "zoopreview";
    return scene.find("ExploreLand") != std::string::npos ? "explorepreview" : "landpreview";
}

void LoadingUI::EnterToScene() {
    if (Hooks::mapIsGone(CommondInfo::NameScene))
        CommondInfo::NameScene = "MainScene";
    ShowTips();
    std::string scene = GetSceneName();
    LogInfo("开始加载场景 %s: %s", scene.c_str(), LabelOf(scene).c_str());
    if (Layouts::SceneExists(scene))
        Start(Load(scene));
    else {
        LogWarn("there is no map %s", CommondInfo::NameScene.c_str());
        DialogManager::Open("LoadAssetFaile");
    }
}

// They come while the player is still being signed in.
Task LoadingUI::BringPictures() {
    constexpr float kSecondsAFrame = 0.012f;
    for (Preload::Start(LabelOf(GetSceneName())); !Preload::Done(); co_await NextFrame())
        Preload::Step(kSecondsAFrame);
}

// The pictures fill the bar up to 90 percent, then it glides. A map whose pictures are there opens within half a second.
Task LoadingUI::Load(std::string scene) {
    constexpr float kGlides = 0.9f;
    for (float from = m_shown; !Preload::Done(); co_await NextFrame())
        SetLoadingPercentage(from + (kGlides - from) * Preload::Progress());
    LogInfo("无需下载，资源已就绪");
    for (float shown = isFirstIn ? std::max(m_shown, kGlides) : m_shown; shown < 1; co_await NextFrame())
        SetLoadingPercentage(shown += 0.04f);
    if (Scene::Loading())  // somebody has just left their account: the game begins anew
        co_return;
    // The next start opens this map again; the fairy town leads back to the one before it.
    if (scene != "FairytownScene")
        Store::SetText(MyEnum::PLAYINGGAMESCENE, CommondInfo::NameScene);
    LogInfo("开始加载场景");
    Drawing::GoOver(kFade);
    Scene::Load(scene);
    After(nullptr, 0, [] { LogInfo("场景加载完毕：%lld", static_cast<long long>(Clock::Now())); });
}

// What it shows

// While somebody is asked something, nothing else speaks.
void LoadingUI::OnUpdate() {
    constexpr float kFades = 0.25f;  // as a dialog's shade
    const bool asks = PopupQueue::IsCovered(Owner());
    if (std::exchange(m_asks, asks) == asks)
        return;
    for (const char* words : {"title", "bar", "pro", "loadingtxt"}) {
        auto part = Owner().Find(words);
        Tweens::Kill(part);
        FadeTo(part, asks ? 0 : 1, kFades);
    }
}

void LoadingUI::SetLoadingPercentage(float value) {
    m_shown = std::clamp(value, m_shown, 1.f);
    int percent = int(m_shown * 100 + 0.001f);
    barImg->Owner().SetSize({float(percent) * kBarWidth, kBarHeight});
    m_percent->SetText(ToText(percent) + "%");
}

// A way is short: the map shows the tip a little longer.
void LoadingUI::ShowTips() {
    m_dots.Stop();
    if (std::exchange(CommondInfo::firstenter, false)) {
        m_dots = Start(Dots());
        return;
    }
    auto& tips = LoadTipsModel::Instance();
    Rec<LoadTipsInfo> tip = tips.GetInfo();
    tips.begun = tip && tip->type == 1 ? ToInt(tip->value) : 0;
    if (tips.begun)
        Say(tips.begun);
    else
        loadingtxt->Owner().SetActive(false);
}

void LoadingUI::Say(int text) {
    m_dots.Stop();
    loadingtxt->Owner().SetActive(true);
    loadingtxt->SetText(Texts::Of(text));
}

Task LoadingUI::Dots() {
    constexpr int kOpeningText = 67;
    loadingtxt->Owner().SetActive(true);
    for (size_t dots = 0;; dots = (dots + 1) % 3) {
        loadingtxt->SetText(Texts::Of(kOpeningText) + std::string(dots, '.'));
        co_await Seconds(1);
    }
}
