#include "game/ui/UITipsManager.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Component.h"
#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"

static int s_waits = 0;

// What became of a save, a letter or a payment: two sentences that nobody may miss.
static void ShowTip(int textId) {
    constexpr int kToRead[] = {Texts::offline, Texts::storageIsFull, Texts::serverIsAway, 92807, 92808, 92811, 95901};
    constexpr float kSeconds = 6, kHigh = 60;  // above what the player has just typed
    if (!std::ranges::count(kToRead, textId))
        UITipsManager::ShowUiTips(Texts::Of(textId));
    else if (Object* tip = UITipsManager::ShowTextTips(Texts::Of(textId), kSeconds))
        tip->SetLocalPosition({tip->LocalPosition().x, kHigh});
}

static const bool s_tips = [] {
    Hooks::showTip.Add(ShowTip);
    Hooks::showTipInPlay.Add([](int textId) { s_waits = textId; });
    Hooks::eachSecondAnywhere.Add([] {
        if (s_waits && PlayedFor() > 0 && !PopupQueue::MapCovered())
            Hooks::showTip(std::exchange(s_waits, 0));
    });
    Hooks::playerChanged.Add([] { s_waits = 0; });
    return true;
}();

// Some words mean no wherever they are said.
static void Sound(const std::string& desc, Tone tone) {
    constexpr int kNo[] = {Texts::workersAreBusy, Texts::boardIsFull, Texts::finished};
    if (std::ranges::any_of(kNo, [&](int text) { return desc == Texts::Of(text); }))
        tone = Tone::No;
    if (tone != Tone::Plain)
        Sounds::Play(tone == Tone::No ? "gold_shortage" : "xiaoyouxi_weijiesuo");
}

static Object* Create(const std::string& desc) {
    auto canvas = Scene::Find("Canvas");
    Object* tips = canvas ? Layouts::Create("PrefabUITips", canvas) : nullptr;
    if (tips)
        tips->At<Label>("Text").SetText(desc);
    return tips;
}

static void FadeAway(Object* tips, float seconds) {
    Tweens::Kill(tips);
    FadeTo(tips, 0, seconds).OnEnd([tips] { tips->Destroy(); });
}

constexpr float kReads = 1.5f;  // seconds, on the way or not

static void RiseTo(float height, Object* tips, float seconds = kReads) {
    Tweens::Kill(tips);
    Sequence rise = Sequence::On(tips);
    rise.Append(MoveLocalY(tips, height, seconds).SetEase(Ease::OutSine)).Wait(kReads - seconds).OnEnd([tips] { FadeAway(tips, 1); });
}

namespace {
// The map brings what the newest tip speaks of into the middle, with an arrow over it: the tip makes room for both. One that has done
// so before speaks of what isn't seen any more, and leaves it the place.
class RisingTip : public Component {
public:
    void OnShow() override {
        s_newest = this;
        EventManager::addEventListener(EventType::MOVECAMERA, {this, &RisingTip::OnMapMoves});
    }
    void OnHide() override { EventManager::removeEventListener(EventType::MOVECAMERA, {this, &RisingTip::OnMapMoves}); }
    static inline Ref<RisingTip> s_newest;

private:
    void OnMapMoves(const EventData&);

    bool m_isAbove = false;
};
}
COMPONENT(RisingTip, Component);

void RisingTip::OnMapMoves(const EventData&) {
    constexpr float kLeaves = 0.2f, kAsFastAsTheMap = 0.5f;
    if (s_newest == this) {
        m_isAbove = true;
        RiseTo(UITipsManager::aside, &Owner(), kAsFastAsTheMap);
    } else if (m_isAbove) {
        FadeAway(&Owner(), kLeaves);
    }
}

bool UITipsManager::AnyRises() { return bool(RisingTip::s_newest); }

static void Rise(Object* tips) {
    constexpr float kHeight = 60;
    if (!tips)
        return;
    tips->Add<RisingTip>();
    RiseTo(kHeight, tips);
}

void UITipsManager::ShowUiTips(const std::string& desc, Tone tone) {
    Rise(Create(desc));
    bool busy = desc == Texts::Of(Texts::workersAreBusy);
    bool full = desc == Texts::Of(Texts::boardIsFull);
    Sound(desc, tone);
    if (busy)
        ShowBusyWorker();
    if (full)
        OfferLand();
}

// Where the first of them will be done.
void UITipsManager::ShowBusyWorker() {
    std::string site = GameData::Instance().playInfoCtl.GetWorkPostByLeftTime();
    auto board = Scene::Find("itemParent");
    if (board && !site.empty())
        board->Send("ShowJianTou", site);
}

// The first time on a day that the board is full and there is land to buy, the player is shown it.
void UITipsManager::OfferLand() {
    auto& game = GameData::Instance();
    if (CommondInfo::NameScene != "MainScene")
        return;
    for (int mapType : {25, 26, 27}) {
        Rec<MapUnLockInfo> land = LandRows::GetMainUnLock(mapType);
        if (game.playInfo->fufeidaoGuid != 0 || !land || land->needLevel > game.playInfo->playerLevel || game.playInfoCtl.LandIsOpen(mapType))
            continue;
        game.playInfo->fufeidaoGuid = 1;
        game.playInfo.Save();
        return EventManager::dispatchEvent(EventType::FUFEIDAOGUID, mapType);
    }
    needsRoom();
}

static int TextOf(int type) {
    static const int kTexts[] = {240, 250, 1643, 6010, 220};
    return type >= 0 && type < 5 ? kTexts[type] : 6010;
}

void UITipsManager::ShowUiTips(const std::string& imgPath, int type) {
    Rise(Create(Texts::WithSprites(TextOf(type), imgPath)));
}

void UITipsManager::ShowZooMaigcTips() {
    ShowUiTips("bangbang", 2);
    Sound("", Tone::No);
}

Object* UITipsManager::ShowTextTips(const std::string& desc, float waitseconds, Tone tone) {
    Object* tips = Create(desc);
    Sound(desc, tone);
    if (tips)
        tips->Destroy(waitseconds);
    return tips;
}
