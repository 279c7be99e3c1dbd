/*
 * Keeps the main map's numbers current and brings stamina back as time passes. RefreshLeftTime
 * settles the time away in one go; after that UpdateCounters starts a coroutine that ticks once a
 * second until nothing is left to count. Two sets of numbers are at work: playInfo holds what the
 * player has, while UIInfo holds what the display shows. Popups go through one queue, which OnShow
 * fills with a broken-off story and, through UpdateAddTask, with finished tasks.
 */
#include "game/screen/MainUI.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/board/GuideDlg.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/ui/BaseDialog.h"

COMPONENT(MainUI, BaseMainUI, OpenTaskDialog, ClickSettingBtn, ClickPreviewBtn);

void MainUI::OnCreate() {
    BaseMainUI::OnCreate();
    m_popups = &Owner().Add<PopupQueue>();
    // No tick runs while the app is suspended, so the time away is settled on each return as well
    // as here at the start.
    App::resumed.Listen(this, &MainUI::RefreshLeftTime);
    RefreshLeftTime();
    Sounds::PlayMusic("bgm");
    After(&Owner(), 0.5f, &GuideDlg::Open);
}

void MainUI::OnShow() {
    for (EventType type : {EventType::OPENTILISHOP, EventType::OPENDIAMONDSHOP})
        EventManager::addEventListener(type, {this, &MainUI::TellShortage});
    EventManager::addEventListener(EventType::PLAYSTORY, {this, &MainUI::PlayStoryEvent});
    BaseMainUI::OnShow();
    EventManager::addEventListener(EventType::UPDATETASKEVENT, {this, &MainUI::UpdateTaskEvent});
    EventManager::addEventListener(EventType::RECIVETASKCOMPLETE, {this, &MainUI::ReciveTask});
    // A story that was broken off, and rewards that wait
    if (int story = Store::Int("storyId"))
        m_popups->AddDlgToList({kStoryPopup, story});
    // Besides filling the bar, this queues the popup of each task that is already complete.
    UpdateAddTask();
}

// Each removal names the same event and method pair that OnShow added, so a listener added there
// needs its counterpart here.
void MainUI::OnHide() {
    EventManager::removeEventListener(EventType::PLAYSTORY, {this, &MainUI::PlayStoryEvent});
    EventManager::removeEventListener(EventType::UPDATETASKEVENT, {this, &MainUI::UpdateTaskEvent});
    EventManager::removeEventListener(EventType::RECIVETASKCOMPLETE, {this, &MainUI::ReciveTask});
    for (EventType type : {EventType::OPENTILISHOP, EventType::OPENDIAMONDSHOP})
        EventManager::removeEventListener(type, {this, &MainUI::TellShortage});
    BaseMainUI::OnHide();
}

void MainUI::ClickSettingBtn() { DialogManager::Open("SettingDlg"); }

// What the next level opens can be looked at on the levels before; the first look takes the red point away.
void MainUI::UpdatePreviewBtn() {
    // The button shows on levels 6, 8 and 9 alone. An odd previewNum means that the preview has
    // not been looked at yet.
    const PlayInfo& player = *GameData::Instance().playInfo;
    m_preview->SetActive(player.playerLevel == 6 || player.playerLevel == 8 || player.playerLevel == 9);
    m_preview->Find("redPoint")->SetActive(player.previewNum % 2 == 1);
}

void MainUI::ClickPreviewBtn() {
    DialogManager::Call("OpenPreviewDlg");
    auto& player = GameData::Instance().playInfo;
    // Rounds an odd number up to the next even one: 3 becomes 4, and 4 stays 4. Further looks
    // therefore change nothing.
    player->previewNum += player->previewNum % 2;
    player.Save();
    UpdatePreviewBtn();
}

// One handler serves both events; the event's type picks the tip.
void MainUI::TellShortage(const EventData& event) { Hooks::showTip(event.type == EventType::OPENTILISHOP ? 90205 : 90206); }

// Gives the points earned while away and keeps the remainder running. With 120 seconds to a point
// and 300 seconds away, two points are added and curTime is set 60 seconds back, so UpdateTiLi
// finds 60 seconds left for the next. At or above the limit nothing changes, so stamina beyond the
// limit is kept.
void MainUI::RefreshLeftTime() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    int limit = player.GetLimitMaxTiLi(), seconds = game.GetTiliLeftTime();
    if (player.tiLi >= limit)
        return;
    // A curTime of zero means no start was noted and counts as no time away; so does a clock that
    // stands before curTime.
    int64_t now = Clock::Now(), away = player.curTime > 0 ? std::max<int64_t>(0, now - player.curTime) : 0;
    player.tiLi = int(std::min<int64_t>(limit, player.tiLi + away / seconds));
    player.leftTime = player.tiLi < limit ? seconds : 0;
    player.curTime = now - away % seconds;
    game.UIInfo.tiLi = player.tiLi;
    game.playInfo.Save();
}

// The seconds to the next point; none is on its way at the limit.
int64_t MainUI::UpdateTiLi() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    if (player.tiLi >= player.GetLimitMaxTiLi())
        return player.leftTime = 0;
    // A leftTime below one means that no countdown is running, as after a time at the limit.
    // Spending stamina then starts a full period from now.
    if (player.leftTime < 1) {
        player.leftTime = game.GetTiliLeftTime();
        player.curTime = Clock::Now();
    }
    int64_t left = player.leftTime + player.curTime - Clock::Now();
    // A call gives one point at most and starts the next period from the present moment. Longer
    // absences are the business of RefreshLeftTime.
    if (left < 1) {
        ++player.tiLi;
        player.curTime = Clock::Now();
        player.leftTime = game.GetTiliLeftTime();
        game.playInfo.Save();
        game.playInfoCtl.AddTiLiNum(1);
    }
    // Even when the point has just been given this is at least 1, because a zero would end
    // StartCountTime. The next call tells whether another period runs or the limit is reached.
    return std::max<int64_t>(1, left);
}

// The seconds for which stamina is still endless.
int64_t MainUI::UpdateInfiniteTiliTime() {
    auto& player = GameData::Instance().playInfo;
    if (player->infiniteTiliTime == 0)
        return 0;
    // The end is start plus duration: begun at 1000 for 1800 seconds, there are 300 left at 2500.
    int64_t left = player->infTiliStartTime + player->infiniteTiliTime - Clock::Now();
    if (left >= 1)
        return left;
    // Zero marks the end, so this is saved once, and ShowTiLi then goes back from the endless sign
    // to the numbers.
    player->infiniteTiliTime = 0;
    player.Save();
    ShowTiLi();
    return 0;
}

void MainUI::ShowTiLi() {
    GameData& game = GameData::Instance();
    bool endless = game.playInfo->infiniteTiliTime > 0;
    m_stamina->SetText(endless ? "∞" : ToText(game.UIInfo.tiLi) + "/" + ToText(game.playInfo->GetLimitMaxTiLi()));
}

// Both clocks are advanced on each tick, so ordinary stamina keeps coming back during the endless
// time. The text prefers the endless time while there is any. When both are zero the box is hidden
// and the coroutine ends; UpdateCounters starts it anew.
Task MainUI::StartCountTime() {
    Object* box = m_freshTiLi->Owner().Parent();
    for (;;) {
        int64_t endless = UpdateInfiniteTiliTime(), next = UpdateTiLi();
        box->SetActive(endless + next > 0);
        if (endless + next == 0)
            co_return;
        m_freshTiLi->SetText(TimeUtil::FormatTime(int(endless > 0 ? endless : next)));
        co_await Seconds(1);
    }
}

void MainUI::UpdateCounters() {
    GameData& game = GameData::Instance();
    const PlayInfo& shown = game.UIInfo;
    int level = game.playInfo->playerLevel;
    Rec<LevelInfo> row = GameModelManager::Instance().GetLevelUpInfo(level);
    // Without a row for this level the need is zero: the bar is then drawn full and no level
    // dialog opens.
    int need = row ? row->needExp : 0;
    m_level->SetText(ToText(level));
    m_exp->SetText(ToText(shown.curExp) + "/" + ToText(need));
    if (auto* bar = PartOf<Slider>(Owner().Find("head/bar")))
        bar->SetValue(need > 0 ? float(shown.curExp) / float(need) : 1);
    ShowTiLi();
    const PlayInfo& player = *game.playInfo;
    // The check for a running counter keeps a second one from starting, as this method may be
    // called many times while one ticks.
    if (!m_Ienumer.Running() && (player.infiniteTiliTime > 0 || player.tiLi < player.GetLimitMaxTiLi()))
        m_Ienumer = Start(StartCountTime());
    UpdatePreviewBtn();
    m_energy->SetText(ToText(shown.nengLiang));
    m_coins->SetText(ToText(shown.gold));
    m_gems->SetText(ToText(shown.zuanShi));
    // One level at a time, when its last icon has arrived.
    if (need > 0 && shown.curExp >= need && game.playInfo->curExp >= need && !DialogManager::IsOpen("LevelDialog"))
        DialogManager::Open("LevelDialog", "");
}

// Gives the object that stands for an item on this display, or null for an item that has no place
// here.
Object* MainUI::CounterOf(const std::string& itemId) const {
    static const std::map<std::string, const char*> kPlaces{
        {"2015", "gold/icon"}, {"1955", "nengliang/icon"}, {"2075", "zuanshi/icon"}, {"2077", "head/star"}, {"2078", "tili/icon"}};
    auto place = kPlaces.find(itemId);
    return place == kPlaces.end() ? nullptr : Owner().Find(place->second);
}
