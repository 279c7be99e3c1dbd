/*
 * Fills the panel of weekly tasks and the track of gifts above them. A gift's state isn't stored
 * here: StateOf works it out from the model whenever the track asks, and ShowProgress rebuilds the
 * steps and the bar from the same points. Taking gifts is held back until WaitForPanel has set
 * m_arrived; from then on, each ShowProgress takes what is ready.
 */
#include "game/life/tasks/TaskWeeklyDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/TimeUtil.h"
#include "game/life/tasks/WeeklyTaskModel.h"

COMPONENT(TaskWeeklyDialog, GoalsPanel);

static WeeklyTaskModel& Model() { return WeeklyTaskModel::Instance(); }

static RewardCell::State StateOf(int gift) {
    // Asked before the points, since a taken gift's points are still reached and it would
    // otherwise count as Ready again.
    if (Model().weeklyStateInfo->rewards.at(size_t(gift)))
        return RewardCell::Taken;
    return Model().Points() >= WeeklyStateInfo::pointsOf(gift) ? RewardCell::Ready : RewardCell::Waiting;
}

void TaskWeeklyDialog::OnCreate() {
    m_gifts->state = [](int gift, bool) { return StateOf(gift); };
    m_gifts->dress = [](int gift, Object& cell) {
        // The last argument marks the next gift to reach: if two of five are reached, that is gift
        // 2. Gift 0 has none before it, so it is tested first and StateOf(-1) never runs.
        Dress(cell, StateOf(gift), StateOf(gift) == RewardCell::Waiting && (gift == 0 || StateOf(gift - 1) != RewardCell::Waiting));
    };
    m_gifts->take = [](int gift, bool) { Model().TakeGift(gift); };
}

void TaskWeeklyDialog::OnShow() {
    GoalsPanel::OnShow();
    Start(WaitForPanel());
}

// What waited since the last visit comes when it can be seen.
Task TaskWeeklyDialog::WaitForPanel() {
    co_await Seconds(0.6f);
    // Has to be set before ShowProgress, which would otherwise leave the gifts untaken.
    m_arrived = true;
    ShowProgress();
}

const Goals& TaskWeeklyDialog::All() const { return Model(); }

Goals::List TaskWeeklyDialog::Shown() const { return Model().InOrder(); }

void TaskWeeklyDialog::Fill(TaskItem& row, const Rec<Goal>& goal) {
    row.UpdateItemInfo(Model(), goal, 0, WeeklyTaskModel::PointsOf(*goal));
}

int64_t TaskWeeklyDialog::End() const { return Clock::Now() + TimeUtil::GetFreshTime(); }

void TaskWeeklyDialog::ShowProgress() {
    std::vector<TrackStep> gifts;
    std::vector<int> needed;
    for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift) {
        needed.push_back(WeeklyStateInfo::pointsOf(gift));
        gifts.push_back({{Model().GiftOf(gift)}, {}, ToText(needed.back())});
    }
    At<Label>("points/num").SetText(ToText(Model().Points()));
    m_gifts->SetSteps(std::move(gifts));
    HopTo(*m_gifts, RewardTrack::Progress(Model().Points(), needed));
    if (m_arrived)
        m_gifts->TakeAll();
}

// Its points fly to the others.
void TaskWeeklyDialog::Claimed(const TaskItem& row) {
    constexpr float kSeconds = 0.5f, kHigh = 60;
    GoalsPanel::Claimed(row);
    auto all = Owner().Find("points");
    Object* star = row.Owner().Find("open/pay/points/star")->CopyLook(&Owner());
    star->SetPosition(row.Owner().Find("open/pay/points/star")->Position());
    const Vec3 from = star->LocalPosition(), to = all->LocalPosition();
    // The path bends through a point 60 above the middle: from (0, 0) to (100, 200) it passes (50,
    // 160).
    PathTo(star, {(from + to) * 0.5f + Vec3{0, kHigh}, to}, kSeconds, true, true).SetEase(Ease::InQuad).OnEnd([=] {
        PunchScale(all, 0.3f, 0.3f);
        star->Destroy();
    });
}
