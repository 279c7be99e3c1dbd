// The dialogs of the expedition: its track and sprint, the gifts for tasks, and the picture book.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"

static ExplorModel& Model() { return ExplorModel::Instance(); }
static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

static void TellCounters() { EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP); }

// The track

namespace {
class ExplorActivityDlg : public PassTrackDlg {
public:
    void ClickGoBtnEvent();
    void ClickShowBtnEvent() { DialogManager::Open("ExplorDesc"); }
    void ClickFdjEvent() { ClickDescPage(ItemRows::GetItemInfoById(GrandPrize()), &At<Object>("view/prize/item")); }
    void ClickTaiziRedPoint();

protected:
    void Refresh() override;

private:
    // What the last level gives
    std::string GrandPrize() const { return ToText(Ctl().GiftOf(int(Ctl().Levels().size()) - 1, false).front().itemId); }
    void ShowValley() const;
};
}
COMPONENT(ExplorActivityDlg, PassTrackDlg, ClickGoBtnEvent, ClickShowBtnEvent, ClickFdjEvent, ClickTaiziRedPoint);

static const bool s_opener =
    DialogManager::Add("OpenExplorActivityDlg", {.layout = "ExplorActivityDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void ExplorActivityDlg::Refresh() {
    PassTrackDlg::Refresh();
    if (!Ctl().HasRun())
        return;
    ShowValley();
    At<Image>("view/prize/item").SetPicture(ItemRows::IconOf(GrandPrize()));
    At<Object>("view/goBtn").SetActive(Ctl().IsOpen() && Scene::Name() != ExplorOpenCtl::scene);
    TellCounters();
}

// Tells how one gets it; another tap, and the note is gone.
void ExplorActivityDlg::ClickTaiziRedPoint() {
    Object& pedestal = At<Object>("view/prize/taizi");
    if (Object* tip = pedestal.Find("tipsnode"))
        tip->Destroy();
    else
        Layouts::Create("ExplorPrizeTip", &pedestal);
}

// Its pictures have the names of looks: each is seen when something over there looks like that by now.
void ExplorActivityDlg::ShowValley() const {
    std::vector<std::string> looks;
    for (const auto& place : ExplorConfigManager::Things()) {
        auto thing = Model().explorData ? Model().GetSceneItemData(place->itemindex) : nullptr;
        looks.push_back(thing ? ExplorModel::LookOf(*thing) : "valley/" + ToText(place->objid));
    }
    const Object& valley = At<Object>("view/valley");
    for (int i = 0; i < valley.ChildCount(); ++i)
        valley.ChildAt(i)->SetActive(Holds(looks, "valley/" + valley.ChildAt(i)->Name()));
}

void ExplorActivityDlg::ClickGoBtnEvent() {
    if (!Closing() && Ctl().IsOpen())
        ChangToScene(ExplorOpenCtl::scene);
}

// The sprint

namespace {
class ExplorSprintDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetRewardEvent() { m_track->TakeAll(); }

private:
    void Refresh();
    Ref<RewardTrack> m_track = Child("view/gifts");
};
}
COMPONENT(ExplorSprintDlg, BaseDialog, ClickGetRewardEvent);

void ExplorSprintDlg::InitUI() {
    if (!Ctl().HasRun())
        return CloseAction();
    std::vector<TrackStep> steps;
    int stamina = 0;
    for (int level = 0; level < ExplorOpenCtl::levels; ++level) {
        stamina += ExplorConfigManager::GetExplorSprintConfigs().at(size_t(level))->needtili;
        steps.push_back({{Ctl().SprintGift(level)}, {}, ToText(stamina)});
    }
    m_track->state = [](int level, bool) { return Ctl().SprintState(level); };
    m_track->take = [](int level, bool) { Ctl().TakeSprint(level); };
    m_track->SetSteps(steps);
    At<Countdown>("view/time").Until(Ctl().SprintEnd());
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void ExplorSprintDlg::Refresh() {
    if (!Ctl().HasRun())
        return;
    m_track->Refresh();
    m_track->SetProgress(Ctl().SprintProgress());
    auto [spent, needed] = Ctl().SprintLevel();
    At<Object>("view/spent").SetActive(needed > 0);
    TextAt("view/spent/num")->SetText(ToText(spent) + "/" + ToText(needed));
    At<Object>("view/claimBtn").SetActive(m_track->AnyReady());
    TellCounters();
}

// Gifts for so many tasks

namespace {
class ExplorTaskDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetRewardEvent() { m_gifts->TakeAll(); }

private:
    void Refresh();
    std::vector<ExplorTaskProgress::Gift> m_steps = ExplorConfigManager::GetExplorTaskProgress();
    Ref<RewardTrack> m_gifts = Child("view/gifts");
};
}
COMPONENT(ExplorTaskDlg, BaseDialog, ClickGetRewardEvent);

static std::vector<int> TasksOf(const std::vector<ExplorTaskProgress::Gift>& gifts) {
    std::vector<int> tasks;
    for (const auto& gift : gifts)
        tasks.push_back(gift.tasks);
    return tasks;
}

void ExplorTaskDlg::InitUI() {
    if (!Model().explorData)
        return CloseAction();
    std::vector<TrackStep> steps;
    for (const auto& gift : m_steps)
        steps.push_back({gift.rewards, {}, ToText(gift.tasks)});
    m_gifts->state = [this](int step, bool) {
        const auto& gift = m_steps[size_t(step)];
        return Model().GiftIsTaken(gift) ? RewardCell::Taken : gift.tasks <= Model().CountDone() ? RewardCell::Ready : RewardCell::Waiting;
    };
    m_gifts->take = [this](int step, bool) {
        Model().TakeGift(m_steps[size_t(step)]);
        After(&Owner(), 0, [this] { Refresh(); });
    };
    m_gifts->SetSteps(steps);
    Refresh();
}

void ExplorTaskDlg::Refresh() {
    int done = Model().CountDone();
    m_gifts->Refresh();
    m_gifts->SetProgress(RewardTrack::Progress(done, TasksOf(m_steps)));
    TextAt("view/progress")->SetText(Texts::Of(800851) + ToText(done) + "/" + ToText(ExplorConfigManager::CountTasks()));
    At<Object>("view/claimBtn").SetActive(m_gifts->AnyReady());
    TellCounters();
}

// All is found. What is left of the gifts for tasks is paid, and those who were quick go home early.

namespace {
class ExplorTaskAllComplete : public BaseDialog {
public:
    void InitUI() override;
};
}
COMPONENT(ExplorTaskAllComplete, BaseDialog);

// Once, also for who was quick to take the last gift.
static bool AllIsNews() {
    return Ctl().IsOpen() && Model().explorData && !Model().explorData->saidFarewell
        && Model().CountDone() == ExplorConfigManager::CountTasks();
}

static const bool s_end = DialogManager::Add("ExplorAllTaskComplete", {
    .again = DialogManager::Again::Nothing, .sound = "popup_new_level",
    .choose = [](const Value&) { return AllIsNews() ? "ExplorAllTaskComplete" : ""; }});

void ExplorTaskAllComplete::InitUI() {
    if (!Model().explorData)
        return CloseAction();
    std::vector<ItemReawrdInfo> rewards = Model().TakeGifts();
    Model().explorData->saidFarewell = true;
    Model().explorData.Save();
    Rewards::Grant(rewards);
    At<Image>("view/prize/icon").SetPicture("valley/80002_after");
    At<Object>("view/rewards").SetActive(!rewards.empty());
    if (!rewards.empty())
        Rewards::Show(&At<Object>("view/rewards"), rewards, 0.3f);
    At<Object>("view/said").SetActive(Ctl().EndEarly());
    TellCounters();
}

// Before that, everybody hides once more, rather badly. The clouds close around a pair of feet.

namespace {
class ExplorFarewell : public BaseDialog {
public:
    void InitUI() override { Start(Leave()); }

private:
    Task Leave();
};
}
COMPONENT(ExplorFarewell, BaseDialog);

static const bool s_farewell = DialogManager::Add("ExplorFarewell", {
    .again = DialogManager::Again::Nothing, .sound = "",
    .choose = [](const Value&) { return AllIsNews() ? "ExplorFarewell" : ""; }});

Task ExplorFarewell::Leave() {
    constexpr float kLook = 3.5f, kClose = 3, kFeet = 1.2f;
    co_await Seconds(kLook);
    Object& clouds = At<Object>("view/clouds");
    Vec3 feet = At<Object>("view/feet").Position();
    for (int i = 0; i < clouds.ChildCount(); ++i) {
        constexpr float kLeftOpen = 0.27f;
        Object* cloud = clouds.ChildAt(i);
        MoveTo(cloud, feet + (cloud->Position() - feet) * kLeftOpen, kClose).SetEase(Ease::InOutQuad);
    }
    co_await Seconds(kClose + kFeet);
    CloseAction();
}

// The picture book: a page for each family. A find is grey until it was on the blanket; then it brings coins, once.

namespace {
class ExplorAtlasDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickItem(int itemId);
    void ClickSearchEvent(int itemId);

private:
    void ShowItem(Object& cell, const ExplorAtlasConfig& row, bool isLast) const;
};
}
COMPONENT(ExplorAtlasDlg, BaseDialog, ClickItem, ClickSearchEvent);

void ExplorAtlasDlg::InitUI() {
    if (!Ctl().HasRun())
        return CloseAction();
    Object& pages = At<Object>("view/pages/content");
    auto book = ExplorConfigManager::GetAtlasTypeList();
    while (pages.ChildCount() < int(book.size()))
        pages.ChildAt(0)->Copy(&pages);
    for (size_t i = 0; i < book.size(); ++i) {
        Object* page = pages.ChildAt(int(i));
        page->Find("title")->Get<Label>()->SetText(Texts::Of(book[i].front()->languageid));
        page->Find("find")->Get<Button>()->argument = ToText(book[i].front()->itemid);
        Object* row = page->Find("items");
        while (row->ChildCount() < int(book[i].size()))
            row->ChildAt(0)->Copy(row);
        for (int at = 0; at < row->ChildCount(); ++at) {
            row->ChildAt(at)->SetActive(at < int(book[i].size()));
            if (row->ChildAt(at)->Active())
                ShowItem(*row->ChildAt(at), *book[i][size_t(at)], at + 1 == int(book[i].size()));
        }
    }
}

void ExplorAtlasDlg::ShowItem(Object& cell, const ExplorAtlasConfig& row, bool isLast) const {
    bool met = Holds(Ctl().openData->hasGetItems, row.itemid), taken = Holds(Ctl().openData->hasRewardItems, row.itemid);
    cell.Get<Button>()->argument = ToText(row.itemid);
    auto icon = cell.Find("icon")->Get<Image>();
    icon->SetPicture(ItemRows::IconOf(ToText(row.itemid)));
    icon->SetLook(met ? Look::Normal : Look::Grey);
    cell.Find("libao")->SetActive(met && !taken);
    cell.Find("libao/num")->Get<Label>()->SetText(ToText(row.rewardcoin));
    cell.Find("jiantou")->SetActive(!isLast);
}

void ExplorAtlasDlg::ClickItem(int itemId) {
    int coins = Closing() ? 0 : Ctl().TakeBookCoins(itemId);
    if (!coins)
        return;
    Give({ItemIds::kCoins, coins}, Owner().Position());
    InitUI();
    TellCounters();
}

void ExplorAtlasDlg::ClickSearchEvent(int itemId) {
    CloseAction([itemId] { EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, ToText(itemId)); });
}
