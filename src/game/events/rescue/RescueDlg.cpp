#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/SideButtons.h"
#include "game/ui/Token.h"

namespace {
// The animal in its world, with all that helps it around it. What has been done for it shows at once.
class RescueDlg : public TrackDlg {
public:
    void PanelInit() override;
    void OnDestroy() override;
    void ClickCare(int care);
    void ClickChangeBtn();
    void ClickHelpBtn() { DialogManager::Open(Rescue().GetKind().help); }

protected:
    void Refresh() override;

private:
    void ShowCares();
    void ShowTrade();
    void Find();
    Token& TokenOf(int care) const { return At<Token>("view/cares/" + ToText(care + 1)); }
    RescueEvent& Rescue() const { return RescueEvent::Of(event); }

    Ref<Host> m_friend = Child("view/friend/host");
    Ref<ActButton> m_trade = Child("view/act");
    int m_asked = -1;  // about this one, which is still to be done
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
COMPONENT(RescueDlg, TrackDlg, ClickCare, ClickChangeBtn, ClickHelpBtn);
COMPONENT(RescueNpc, Component, ClickTips);
SETTINGS(RescueNpc, event);

constexpr int kTrade = 675, kFind = 290;

static std::string IconOf(const std::string& itemId) { return GameModelManager::Instance().IconOf(itemId); }

// Whoever sees them for the first time is shown what can be claimed, or traded.
void RescueDlg::PanelInit() {
    if (!Rescue().IsOpen())
        return;
    for (int care = 0; care < int(Rescue().Tasks().size()); ++care)
        if (Rescue().Tasks()[size_t(care)]->state == SaveDragonRewardInfo::Done && Rescue().IsNew(&SaveDragonInfo::isShowRewardJiantou))
            return SideButtons::PointAt(&TokenOf(care).Owner());
    if (Rescue().Held() > 0 && Rescue().Swaps() && Rescue().IsNew(&SaveDragonInfo::changeBtnJt))
        SideButtons::PointAt(&m_trade->Owner());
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
    ShowCares();
    ShowTrade();
}

void RescueDlg::ShowCares() {
    constexpr int kClaim = 440;
    std::vector<float> healed;
    const auto& tasks = Rescue().Tasks();
    auto next = std::ranges::find_if(tasks, [](const auto& task) { return task->state == SaveDragonRewardInfo::Pending; });
    int asked = m_asked >= 0 ? m_asked : int(next - tasks.begin());
    for (int care = 0; care < int(tasks.size()); ++care) {
        const SaveDragonRewardInfo& task = *tasks[size_t(care)];
        bool missing = task.state == SaveDragonRewardInfo::Pending, ready = task.state == SaveDragonRewardInfo::Done;
        healed.push_back(missing ? 0 : 1);
        TokenOf(care).Show(IconOf(task.icon), missing ? Token::Missing : ready ? Token::Ready : Token::Done, "+" + ToText(task.jifen),
                           ready ? kClaim : missing && care == asked && Rescue().IsOpen() ? kFind : 0);
    }
    for (auto* picture : m_baseView->AllDown<ProgressPicture>())
        picture->Show(healed);
}

void RescueDlg::ShowTrade() {
    const SaveDragonInfo& run = *Rescue().run;
    Object& trade = At<Object>("view/trade");
    trade.SetActive(Rescue().Swaps());
    trade.Find("need")->Get<RewardCell>()->Show({ToInt(run.curTaskItem), 1});
    trade.Find("num")->Get<Text>()->SetText(ToText(Rescue().Held()) + "/1");
    trade.Find("reward")->Get<RewardCell>()->Show({ToInt(run.curTaskReward), 1});
    m_trade->Owner().SetActive(Rescue().Swaps());
    m_trade->Show(Rescue().Held() ? kTrade : kFind, IconOf(run.curTaskItem), Rescue().Held());
}

// What is ready is claimed. What is missing is told about at the first tap, and looked for at the next.
void RescueDlg::ClickCare(int care) {
    SaveDragonRewardInfo& task = *Rescue().Tasks().at(size_t(care));
    if (Closing())
        return;
    if (task.state == SaveDragonRewardInfo::Done) {
        Sounds::Play("button");
        return Rescue().ClaimTask(task);
    }
    m_friend->Say(CommonUtils::SetLanguageText(task.desc));
    if (task.state != SaveDragonRewardInfo::Pending || !Rescue().IsOpen())
        return;
    if (std::exchange(m_asked, care) == care)
        return Find();
    ShowCares();
}

void RescueDlg::Find() {
    Rescue().FindSource();
    CloseAction();
}

void RescueDlg::ClickChangeBtn() {
    if (Closing() || !Rescue().Swaps())
        return;
    if (!Rescue().Swap())
        return Find();
    Sounds::Play("get_duihuanhuobi");
    m_friend->React(Host::Joy);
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
