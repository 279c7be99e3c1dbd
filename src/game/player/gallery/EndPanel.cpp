/*
 * Turns the state of the level after the finished one into words, buttons and a destination.
 * InitUI asks FindFaultDataCtl for the state of level + 1 and keeps it; UpdatePanel picks the
 * buttons from it, and ClickGo goes by the same value. Open hands over type, chapter, level and
 * coins, which have to be set before InitUI reads them. For newcomers the panel also moves the
 * saved lesson step on.
 */
#include "game/player/gallery/EndPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/GuideDlg.h"
#include "game/land/UnderClouds.h"
#include "game/net/AdManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/GalleryScreen.h"

COMPONENT(EndPanel, BaseDialog, ClickGo, ClickWatchCd, ClickHome, ClickClose, LeaveForEvent);

void EndPanel::Open(int type, int chapter, int level, int coinNum) {
    auto panel = DialogManager::Open<EndPanel>("EndPanel", "xiaoyouxi_win1");
    panel->type = type;
    panel->chapter = chapter;
    panel->level = level;
    panel->coinNum = coinNum;
}

void EndPanel::InitUI() {
    bool jigsaw = type == Jigsaws;
    At<Object>("view/ani").SetActive(!jigsaw);
    At<Object>("view/ptani").SetActive(jigsaw);
    if (type == HiddenThings)
        At<Figure>("view/ani").SetData("pip_seeks");
    if (!jigsaw)
        At<Figure>("view/ani").Play(0, type == HiddenThings ? "stand1" : "stand2", true);
    state = FindFaultDataCtl::Instance().GetLevelState(type, chapter, level + 1);
    At<Label>("view/coin/num").SetText("+" + ToText(coinNum));
    UpdatePanel();
    ShowStars();
}

static int WordsFor(LevelState next) {
    switch (next) {
        case Open: return 9041 + Random::Range(0, 3);
        case NeedsLand: return 9020;
        case NeedsVideo: return 9019;
        case NeedsLevel: return 9017;
        case NeedsFriend: return 9002;
        // NoSuchLevel and NeedsStar both end here.
        default: return 9044;
    }
}

void EndPanel::UpdatePanel() {
    constexpr int kNext = 9018;
    bool last = state == NoSuchLevel;
    At<Label>("view/desc").SetText(Texts::Of(WordsFor(state)));
    // A level that needs a video gets cdBtn in place of goBtn.
    At<Object>("view/goBtn").SetActive(!last && state != NeedsVideo);
    At<Label>("view/goBtn/row/text").SetText(Texts::Of(state == ::Open ? kNext : Texts::go));
    At<Object>("view/cdBtn").SetActive(state == NeedsVideo);
    // With goBtn and cdBtn both hidden, home moves to x 0 and keeps its height.
    if (last)
        At<Object>("view/home").SetLocalPosition({0, At<Object>("view/home").LocalPosition().y});

    // Those who learn it before they know anybody have one way to go, and one to the land.
    auto& model = FindFaultDataCtl::Instance();
    constexpr int kLesson = 4;
    int& step = model.findFaultData->differentguidindex;
    bool newcomer = GameData::Instance().playInfo->roleLevel < 1;
    // At step 4 the lesson moves to 5 here, so led comes out false and the ordinary buttons
    // return. At step 3 led is true, and home and close give way to leave.
    if (newcomer && step == kLesson) {
        ++step;
        model.SaveFindFaultData();
    }
    bool led = newcomer && step <= kLesson;
    At<Object>("view/home").SetActive(!led);
    At<Object>("view/close").SetActive(!led);
    At<Object>("view/leave").SetActive(led);
    At<Object>("view/goBtn/hand").SetActive(led);
}

void EndPanel::ShowStars() {
    for (int i = 0; i < 3; ++i) {
        Object& star = At<Object>("view/stars/" + ToText(i + 1));
        star.SetLocalScale(0);
        // The stars start after 0.4, 0.5 and 0.6 seconds and take 0.4 each, so the last one comes
        // to rest at 1.0.
        Sequence::On(&star).Wait(0.4f + 0.1f * float(i)).Append(ScaleTo(&star, 1.2f, 0.3f).SetEase(Ease::OutBack))
            .Append(ScaleTo(&star, 1, 0.1f));
    }
}

void EndPanel::ClickGo() {
    // The member function Open hides the level state of that name, hence the ::Open.
    if (state == ::Open)
        ToNextLevel();
    else if (state == NeedsLand)
        ToShowYunJt();
    else
        ToHome();
}

void EndPanel::ToNextLevel() {
    CloseAction();
    GalleryScreen::ShowLevel(type, chapter, level + 1);
}

void EndPanel::ToShowYunJt() {
    // The row exists, since the state NeedsLand was read from it; its unlockedCs is the land that
    // has to be opened.
    auto next = FindFaultDataCtl::Instance().GetLevelInfo(type, chapter, level + 1);
    ToHome();
    UnderClouds::LeadTo(next->unlockedCs);
}

void EndPanel::ToHome() {
    CloseAction();
    GalleryScreen::CloseAll();
}

void EndPanel::ClickWatchCd() {
    std::string next = FindFaultDataCtl::Key(type, chapter, level + 1);
    // The panel may be gone when the video ends, so the key and the type are copied. The level is
    // unlocked and saved in any case; only going on to it needs the panel.
    AdManager::playRewardAds([=, kind = type, self = Ref<EndPanel>(this)] {
        auto& model = FindFaultDataCtl::Instance();
        AddOnce(model.findFaultData->unlockedCdLevel, next);
        model.SaveFindFaultData();
        AdManager::GameBuryingPoint(kind == Differences ? "30001" : "30002");
        if (self && !self->Closing())
            self->ToNextLevel();
    }, {});
}

void EndPanel::ClickHome() {
    CloseAction();
    GalleryScreen::ShowChapter(type, chapter);
}

void EndPanel::ClickClose() {
    CloseAction();
    for (const char* screen : {"FindDifferent", "FindGoods", "Puzzle"})
        if (auto open = Scene::Find(screen))
            open->Send("ShowNextDesc");
}

void EndPanel::LeaveForEvent() {
    auto& model = FindFaultDataCtl::Instance();
    ++model.findFaultData->differentguidindex;
    model.SaveFindFaultData();
    ToHome();
    if (!GuideDlg::Shown())
        GuideDlg::Open();
}
