#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/SideButtons.h"

namespace {
// What helps, with its points; and beside it the swap
class RescueDlg : public TrackDlg {
public:
    void InitUI() override;
    void PanelInit() override;
    void OnDestroy() override;
    void ClickFind();
    void ClickChangeBtn();
    void ClickHelpBtn() { DialogManager::Open(Rescue().GetKind().help); }

protected:
    void Refresh() override;

private:
    void UpdateTaskItem(int index, Object& row);
    RescueEvent& Rescue() const { return RescueEvent::Of(event); }

    Ref<RecyclingList> m_tasks = Child("view/tasks");
};

// The animal on the map, with what it asks for. It gets livelier from step to step.
class RescueNpc : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    }
    void OnFirstFrame() override { UpdateItem(); }
    void UpdateItem();
    void ClickTips() { RescueEvent::Of(event).Open(); }

    int event = 0;

private:
    int m_helped = -1;
};
}
COMPONENT(RescueDlg, TrackDlg, ClickFind, ClickChangeBtn, ClickHelpBtn);
COMPONENT(RescueNpc, Component, ClickTips);
SETTINGS(RescueNpc, event);

static std::string IconOf(const std::string& itemId) { return GameModelManager::Instance().IconOf(itemId); }

void RescueDlg::InitUI() {
    m_tasks->fill = [this](int index, Object& row) { UpdateTaskItem(index, row); };
    TrackDlg::InitUI();
}

// Whoever sees them for the first time is shown what can be claimed, or swapped.
void RescueDlg::PanelInit() {
    if (!Rescue().IsOpen())
        return;
    for (Object* row : m_tasks->Owner().Find("content")->Children())
        if (Object* get = row->Find("getBtn"); get->Shown() && Rescue().IsNew(&SaveDragonInfo::isShowRewardJiantou))
            return SideButtons::PointAt(get);
    if (Rescue().Held() > 0 && Rescue().Swaps() && Rescue().IsNew(&SaveDragonInfo::changeBtnJt))
        SideButtons::PointAt(&At<Object>("view/swap/changeBtn"));
}

// And then where it all comes from.
void RescueDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    Object* source = board && Rescue().IsOpen() ? board->GetItemByItemId(Rescue().GetKind().source) : nullptr;
    if (source && Rescue().IsNew(&SaveDragonInfo::kuangJt))
        source->Send("ShowJianTou", 10.f);
}

void RescueDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Rescue().HasRun())
        return;
    if (m_tasks->Count() == 0) {
        m_tasks->SetCount(int(Rescue().Tasks().size()));
        m_tasks->ScrollTo(std::max(0, Rescue().TaskCompState() - 1));
    }
    m_tasks->Refresh();
    const SaveDragonInfo& run = *Rescue().run;
    At<RewardCell>("view/swap/row/taskItem").Show({ToInt(run.curTaskItem), 1});
    TextAt("view/swap/row/taskItem/num")->SetText(ToText(Rescue().Held()) + "/1");
    At<RewardCell>("view/swap/row/taskReward").Show({ToInt(run.curTaskReward), 1});
    At<Button>("view/swap/changeBtn").SetInteractive(Rescue().Swaps() && Rescue().Held() > 0);
}

void RescueDlg::UpdateTaskItem(int index, Object& row) {
    const auto& task = Rescue().Tasks()[size_t(index)];
    row.Find("icon")->Get<Image>()->SetPicture(IconOf(task->icon));
    row.Find("desc")->Get<Text>()->SetText(CommonUtils::SetLanguageText(task->desc));
    row.Find("jfNum")->Get<Text>()->SetText("+" + ToText(task->jifen));
    row.Find("over")->SetActive(task->state == SaveDragonRewardInfo::Claimed);
    row.Find("findBtn")->SetActive(task->state == SaveDragonRewardInfo::Pending);
    Object* get = row.Find("getBtn");
    get->SetActive(task->state == SaveDragonRewardInfo::Done);
    get->Get<Button>()->clicked.Clear();
    get->Get<Button>()->clicked.Listen(this, [this, task] {
        if (Closing())
            return;
        Sounds::Play("button");
        Rescue().ClaimTask(*task);
    });
}

void RescueDlg::ClickFind() {
    if (Rescue().IsOpen())
        Rescue().FindSource();
    CloseAction();
}

void RescueDlg::ClickChangeBtn() {
    if (!Closing() && Rescue().Swap())
        Sounds::Play("get_duihuanhuobi");
}

void RescueNpc::UpdateItem() {
    RescueEvent& rescue = RescueEvent::Of(event);
    if (!rescue.IsOpen())
        return;
    Owner().Find("tips")->SetActive(rescue.Swaps());
    Owner().Find("tips/icon")->Get<Image>()->SetPicture(IconOf(rescue.run->curTaskItem));
    Owner().Find("tips/gou")->SetActive(rescue.Held() > 0);
    int helped = rescue.TaskCompState();
    if (std::exchange(m_helped, helped) != helped)
        Owner().Find("role")->Get<Figure>()->Play(0, helped * 2 < int(rescue.Tasks().size()) ? "stand" : "stand2", true);
}
