#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/Token.h"

namespace {
// The animal in its world, with all that helps it around it. What has been done for it shows at once.
class RescueDlg : public TrackDlg {
public:
    void PanelInit() override;
    void OnDestroy() override;
    void ClickCare(int care);
    void ClickChangeBtn();

protected:
    void Refresh() override;

private:
    void ShowCares();
    void ShowTrade();
    int Asked() const;
    Token& TokenOf(int care) const { return At<Token>("view/cares/" + ToText(care + 1)); }
    RescueEvent& Rescue() const { return RescueEvent::Of(event); }

    Ref<Host> m_friend = Child("view/friend/host");
    Ref<ActButton> m_trade = Child("view/act");
    int m_asked = -1;  // the one that the player has chosen
    bool m_finds = false;
};

// The animal on the map, with what it asks for. It grows, or gets livelier, from step to step, and is glad of each.
class RescueNpc : public EventFigure {
public:
    void Leave();

    std::string looks;  // as many as it has: "littledragon littledragon2"
    std::string grows;  // after so many steps each: "4"
    bool flies = false;  // and so leaves when it has been saved

protected:
    void Refresh() override;
    void Swapped() override { Refresh(); }

private:
    std::string Look() const;

    int m_helped = -1;
};
}
COMPONENT(RescueDlg, TrackDlg, ClickCare, ClickChangeBtn);
COMPONENT(RescueNpc, EventFigure, Leave);
SETTINGS(RescueNpc, event, wide, high, looks, grows, flies);

static std::string IconOf(const std::string& itemId) { return ItemRows::IconOf(itemId); }

// Whoever sees them for the first time is shown what can be claimed, or traded.
void RescueDlg::PanelInit() {
    Rescue().listSeen = true;
    if (!Rescue().IsOpen())
        return;
    for (int care = 0; care < int(Rescue().Tasks().size()); ++care)
        if (Rescue().Tasks()[size_t(care)]->state == SaveDragonRewardInfo::Done
            && (care + 1 == int(Rescue().Tasks().size()) || Rescue().IsNew(&SaveDragonInfo::isShowRewardJiantou)))
            return PointAtButton(&TokenOf(care).Owner());
    if (Rescue().Held() > 0 && Rescue().Swaps() && Rescue().IsNew(&SaveDragonInfo::changeBtnJt))
        PointAtButton(&m_trade->Owner());
}

// And then where it all comes from, but for who has asked for something.
void RescueDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    Object* source = board && Rescue().IsOpen() ? board->GetItemByItemId(Rescue().GetKind().source) : nullptr;
    if (source && !m_finds && Rescue().IsNew(&SaveDragonInfo::kuangJt))
        EventItems::LeadBackTo(source);
}

void RescueDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Rescue().HasRun())
        return;
    ShowCares();
    ShowTrade();
}

// Whose button leads to it. Before a choice that is the next one, and what can be claimed comes before what is to be found.
int RescueDlg::Asked() const {
    const auto& tasks = Rescue().Tasks();
    return m_asked >= 0 ? m_asked : int(std::ranges::min_element(tasks, {}, [](const auto& task) { return task->state; }) - tasks.begin());
}

void RescueDlg::ShowCares() {
    std::vector<float> healed;
    const auto& tasks = Rescue().Tasks();
    for (int care = 0; care < int(tasks.size()); ++care) {
        const SaveDragonRewardInfo& task = *tasks[size_t(care)];
        bool missing = task.state == SaveDragonRewardInfo::Pending, ready = task.state == SaveDragonRewardInfo::Done;
        healed.push_back(missing ? 0 : 1);
        TokenOf(care).Show(IconOf(task.icon), missing ? Token::Missing : ready ? Token::Ready : Token::Done, "+" + ToText(task.jifen),
                           ready ? Texts::claim : missing && care == Asked() && Rescue().IsOpen() ? Texts::find : 0);
    }
    for (auto* picture : m_baseView->AllDown<ProgressPicture>())
        picture->Show(healed);
    if (const std::string words = ToText(Rescue().GetKind().allHelped); Rescue().AllHelped())
        m_friend->says = "0 " + words + " " + words;  // near the next gift, and at each joy
}

void RescueDlg::ShowTrade() {
    const SaveDragonInfo& run = *Rescue().run;
    Object& trade = At<Object>("view/trade");
    trade.SetActive(Rescue().Swaps());
    trade.At<RewardCell>("need").Show({ToInt(run.curTaskItem), 1});
    trade.At<Label>("num").SetText(ToText(Rescue().Held()) + "/1");
    trade.At<RewardCell>("reward").Show({ToInt(run.curTaskReward), 1});
    m_trade->Owner().SetActive(Rescue().Swaps());
    m_trade->Show(Rescue().Held() ? Texts::trade : Texts::find, IconOf(run.curTaskItem), Rescue().Held());
}

// What is ready is claimed. What is missing is told about, and looked for where the button says so.
void RescueDlg::ClickCare(int care) {
    SaveDragonRewardInfo& task = *Rescue().Tasks().at(size_t(care));
    if (Closing())
        return;
    if (task.state == SaveDragonRewardInfo::Done) {
        FlyingReward::FlyGoldItem("rescueIcon", TokenOf(care).Owner().Position(), task.jifen);
        return Rescue().ClaimTask(task);
    }
    m_friend->Say(Texts::Of(task.desc));
    if (task.state != SaveDragonRewardInfo::Pending || !Rescue().IsOpen())
        return;
    m_finds = Asked() == care;
    if (!m_finds) {
        m_asked = care;
        return ShowCares();
    }
    Rescue().Find(task);
    CloseAction();
}

void RescueDlg::ClickChangeBtn() {
    if (Closing() || !Rescue().Swaps())
        return;
    m_finds = !Rescue().Swap();
    if (m_finds)
        Rescue().FindWished();
    else
        Sounds::Play("get_duihuanhuobi");
    CloseAction();
}

std::string RescueNpc::Look() const {
    auto all = Split(looks, ' '), steps = Split(grows, ' ');
    return all.at(size_t(std::ranges::count_if(steps, [this](const std::string& step) { return m_helped >= ToInt(step); })));
}

void RescueNpc::Refresh() {
    constexpr float kNotices = 1;
    RescueEvent& rescue = RescueEvent::Of(event);
    Owner().Find("tips")->SetActive(rescue.Swaps());
    ShowWish(rescue.run->curTaskItem, rescue.Held());
    int helped = rescue.TaskCompState(), before = std::exchange(m_helped, helped);
    if (helped == before)
        return;
    if (before < 0) {
        m_role->SetData(Look());
        m_role->Owner().SetActive(rescue.Swaps() || !flies);
        return StandAbout();
    }
    After(&Owner(), kNotices, [this] {
        if (std::string look = Look(); look != m_role->DataName())
            Become(look);
        else
            Rejoice();
    });
}

// It takes off, and flies out of sight.
void RescueNpc::Leave() {
    constexpr float kTakesOff = 2, kSeconds = 10;
    constexpr Vec3 kAway{-900, 700};
    Rejoice();
    if (!flies)
        return;
    Object& role = m_role->Owner();
    ScaleTo(&role, 0.5f, kTakesOff);
    MoveLocal(&role, kAway, kSeconds).SetEase(Ease::InSine).OnEnd([&role] { role.SetActive(false); });
}
