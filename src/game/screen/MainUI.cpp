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

COMPONENT(MainUI, BaseMainUI, OpenTaskDialog, ClickSettingBtn);

void MainUI::OnCreate() {
    BaseMainUI::OnCreate();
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
        Queue({Popup::Story, story});
    UpdateAddTask();
}

void MainUI::OnHide() {
    EventManager::removeEventListener(EventType::PLAYSTORY, {this, &MainUI::PlayStoryEvent});
    EventManager::removeEventListener(EventType::UPDATETASKEVENT, {this, &MainUI::UpdateTaskEvent});
    EventManager::removeEventListener(EventType::RECIVETASKCOMPLETE, {this, &MainUI::ReciveTask});
    for (EventType type : {EventType::OPENTILISHOP, EventType::OPENDIAMONDSHOP})
        EventManager::removeEventListener(type, {this, &MainUI::TellShortage});
    BaseMainUI::OnHide();
}

void MainUI::ClickSettingBtn() { DialogManager::Open("SettingDlg"); }

void MainUI::TellShortage(const EventData& event) { Hooks::showTip(event.type == EventType::OPENTILISHOP ? 90205 : 90206); }

void MainUI::RefreshLeftTime() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    int limit = player.GetLimitMaxTiLi(), seconds = game.GetTiliLeftTime();
    if (player.tiLi >= limit)
        return;
    int64_t now = Clock::Now(), away = player.curTime > 0 ? std::max<int64_t>(0, now - player.curTime) : 0;
    player.tiLi = int(std::min<int64_t>(limit, player.tiLi + away / seconds));
    player.leftTime = player.tiLi < limit ? seconds : 0;
    player.curTime = now - away % seconds;
    game.UIInfo.tiLi = player.tiLi;
    game.playInfo.Save();
}

Task MainUI::StartCountTime() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    Object* box = m_freshTiLi->Owner().Parent();
    while (player.tiLi < player.GetLimitMaxTiLi()) {
        if (player.leftTime < 1) {
            player.leftTime = game.GetTiliLeftTime();
            player.curTime = Clock::Now();
        }
        int64_t left = player.leftTime + player.curTime - Clock::Now();
        if (left < 1) {
            ++player.tiLi;
            player.curTime = Clock::Now();
            player.leftTime = game.GetTiliLeftTime();
            game.playInfo.Save();
            game.playInfoCtl.AddTiLiNum(1);
        }
        m_freshTiLi->SetText(TimeUtil::FormatTime(int(std::max<int64_t>(0, left))));
        box->SetActive(true);
        co_await Seconds(1);
    }
    player.leftTime = 0;
    box->SetActive(false);
}

void MainUI::UpdateCounters() {
    GameData& game = GameData::Instance();
    const PlayInfo& shown = game.UIInfo;
    int level = game.playInfo->playerLevel;
    Rec<LevelInfo> row = GameModelManager::Instance().GetLevelUpInfo(level);
    int need = row ? row->needExp : 0;
    m_level->SetText(ToText(level));
    m_exp->SetText(ToText(shown.curExp) + "/" + ToText(need));
    if (auto* bar = PartOf<Slider>(Owner().Find("head/bar")))
        bar->SetValue(need > 0 ? float(shown.curExp) / float(need) : 1);
    m_stamina->SetText(ToText(shown.tiLi) + "/" + ToText(game.playInfo->GetLimitMaxTiLi()));
    if (!m_Ienumer.Running() && game.playInfo->tiLi < game.playInfo->GetLimitMaxTiLi())
        m_Ienumer = Start(StartCountTime());
    m_energy->SetText(ToText(shown.nengLiang));
    m_coins->SetText(ToText(shown.gold));
    m_gems->SetText(ToText(shown.zuanShi));
    // One level at a time, when its last icon has arrived.
    if (need > 0 && shown.curExp >= need && game.playInfo->curExp >= need && !DialogManager::IsOpen("LevelDialog"))
        DialogManager::Open("LevelDialog", "");
}

Object* MainUI::CounterOf(const std::string& itemId) const {
    static const std::map<std::string, const char*> kPlaces{
        {"2015", "gold/icon"}, {"1955", "nengliang/icon"}, {"2075", "zuanshi/icon"}, {"2077", "head/star"}, {"2078", "tili/icon"}};
    auto place = kPlaces.find(itemId);
    return place == kPlaces.end() ? nullptr : Owner().Find(place->second);
}
