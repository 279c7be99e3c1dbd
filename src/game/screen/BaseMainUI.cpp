#include "game/screen/BaseMainUI.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/board/GuideDlg.h"
#include "game/board/TaskDialog.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/StoryDialogNew.h"
#include "game/ui/TaskCompleteDlg.h"

COMPONENT(BaseMainUI, Component);
COMPONENT(MainUI, BaseMainUI, OpenTaskDialog, ClickSettingBtn);

[[maybe_unused]] static const bool s_flies = [] {
    Hooks::rewardFlies.Add(0, BaseMainUI::FlyGoldItem);
    return true;
}();

void BaseMainUI::OnCreate() { s_current = this; }

void BaseMainUI::OnShow() {
    EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &BaseMainUI::Told});
    UpdateCounters();
}

void BaseMainUI::OnHide() { EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &BaseMainUI::Told}); }

void BaseMainUI::UpdateCounters() {}

Object* BaseMainUI::CounterOf(const std::string&) const { return nullptr; }

void BaseMainUI::Arrive(const std::string& itemId, int amount) {
    auto& profile = GameData::Instance().playInfoCtl;
    if (itemId == "2015")
        profile.AddCoin(amount);
    else if (itemId == "2075")
        profile.AddDiamond(amount);
    else if (itemId == "2077")
        profile.AddExp(amount);
    else if (itemId == "2078")
        profile.AddTiLiNum(amount);
    else if (itemId == "1955")
        profile.AddMagic(amount);
}

// One icon with its share. Its end is certain: it arrives, or its scene ends before.
class FlyingReward : public Component {
public:
    void OnDestroy() override { Settle(); }
    void Settle() {
        if (int share = std::exchange(amount, 0))
            BaseMainUI::Arrive(itemId, share);
    }
    std::string itemId;
    int amount = 0;
};
COMPONENT(FlyingReward, Component);

void BaseMainUI::FlyGoldItem(const std::string& itemId, Vec3 from, int amount) {
    Object* counter = s_current ? s_current->CounterOf(itemId) : nullptr;
    Object* canvas = counter ? Scene::Find("Canvas") : nullptr;
    if (!canvas)
        return Arrive(itemId, amount);
    int icons = std::min(5, amount);
    for (int i = 0; i < icons; ++i) {
        Object* icon = Object::Create("reward", canvas);
        icon->SetSize({54, 54});
        Image& image = icon->Add<Image>();
        image.touch = false;
        image.SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(itemId));
        FlyingReward& reward = icon->Add<FlyingReward>();
        reward.itemId = itemId;
        reward.amount = amount / icons + (i < amount % icons);
        icon->SetPosition(from);
        icon->SetLocalScale(0.2f);
        Vec3 start = icon->LocalPosition(), end = canvas->ToLocal(counter->Position());
        Vec3 burst = start + Vec3(Random::Range(-70.f, 70.f), Random::Range(20.f, 90.f));
        Vec3 middle = (burst + end) * 0.5f + Vec3(Random::Range(-80.f, 80.f), 60);
        Sequence flight = Sequence::On(icon);
        flight.Append(MoveLocal(icon, burst, 0.22f)).Join(ScaleTo(icon, 1, 0.22f).SetEase(Ease::OutBack)).Wait(0.05f * float(i));
        flight.Append(PathTo(icon, {middle, end}, 0.5f, true, true).SetEase(Ease::InQuad)).Join(ScaleTo(icon, 0.7f, 0.5f));
        flight.OnEnd([icon = Ref<Object>(icon), counter = Ref<Object>(counter)] {
            icon->Get<FlyingReward>()->Settle();
            icon->Destroy();
            Sounds::Play("get_currency");
            if (counter && !Tweens::Running(counter))
                PunchScale(counter, 0.25f, 0.16f);
        });
    }
}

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

void MainUI::PlayStoryEvent(const EventData& event) {
    constexpr int kToldAgain = 2310;
    const int* id = event.data.If<int>();
    const auto& told = GameData::Instance().playInfo->storyList;
    if (id && (*id == kToldAgain || std::find(told.begin(), told.end(), *id) == told.end()))
        Queue({Popup::Story, *id});
}

void MainUI::Queue(Popup popup) {
    if (std::find(m_popups.begin(), m_popups.end(), popup) != m_popups.end())
        return;
    m_popups.push_back(popup);
    if (!m_opening.Running())
        m_opening = Start(OpenPopups());
}

Task MainUI::OpenPopups() {
    auto covered = [] {
        Object* canvas = Scene::Find("Canvas");
        return canvas->Find("guideDlg") || canvas->Find("StroyDialogNew") || canvas->Find("TaskCompDlg") || DialogManager::IsOpen("LevelDialog");
    };
    while (!m_popups.empty()) {
        co_await Seconds(1);
        if (covered())
            continue;
        Popup next = m_popups.front();
        m_popups.pop_front();
        Open(next);
    }
}

void MainUI::Open(Popup popup) {
    if (popup.kind == Popup::Story) {
        DialogManager::Open<StoryDialogNew>("StroyDialogNew", "")->UpdateBySotryId(popup.id);
        GameData& game = GameData::Instance();
        game.playInfoCtl.AddStoryId(popup.id);
        game.playInfo.Save();
        return;
    }
    auto* dialog = DialogManager::Open<TaskCompleteDlg>("TaskCompDlg", "quest_completed");
    dialog->UpdateDlg(popup.id);
    dialog->closeCallBack = [self = Ref<MainUI>(this)](int taskId) {
        TaskModel::Instance().MainTaskComplete(taskId);
        if (self)
            self->UpdateAddTask();
    };
}

// Task bar

void MainUI::UpdateTaskEvent(const EventData& event) {
    if (const auto* task = event.data.If<Rec<TaskStateInfo>>())
        if (Object* item = m_taskBar->Find(ToText((*task)->taskId))) {
            UpdateTaskItem(item, **task);
            PunchScale(item, 0.12f, 0.2f);
        }
}

void MainUI::UpdateAddTask() {
    m_taskBar->DestroyChildren();
    for (const auto& [taskId, task] : TaskModel::Instance().taskStateDic) {
        if (!TaskModel::RowOf(taskId))
            continue;
        Object* item = Layouts::Create("taskItem", m_taskBar);
        item->SetName(ToText(taskId));
        item->Get<Button>()->argument = ToText(taskId);
        UpdateTaskItem(item, *task);
    }
}

void MainUI::UpdateTaskItem(Object* item, const TaskStateInfo& task) {
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    int done = std::min(task.completeTime, row->jindu);
    item->Find("icon")->Get<Image>()->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(row->taskIcon));
    item->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(row->namestr)));
    item->Find("bar")->Get<Slider>()->SetValue(float(done) / float(row->jindu));
    item->Find("bar/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(row->jindu));
    if (TaskModel::Instance().IsComplete(task))
        Queue({Popup::TaskDone, task.taskId});
}

void MainUI::ClickSettingBtn() { DialogManager::Open("SettingDlg"); }

void MainUI::OpenTaskDialog(int taskId) {
    if (auto* dialog = DialogManager::Open<TaskDialog>("taskdialog"))
        dialog->UpdateTaskInfo(taskId);
}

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
