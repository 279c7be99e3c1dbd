#include "game/life/tasks/GoalsPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/ScrollView.h"

namespace {
// A bar with a paw, which stays whole at its ends.
class PawTrack : public RewardTrack {
public:
    void OnCreate() override {
        RewardTrack::OnCreate();
        glides.Listen(this, [this](float) { KeepPawIn(); });
    }

private:
    void KeepPawIn() {
        auto paw = Owner().Find("list/content/bar/knob");
        const float most = (paw->Parent()->Size().x - paw->Size().x) / 2;
        paw->SetLocalPosition({std::clamp(paw->LocalPosition().x, -most, most), paw->LocalPosition().y});
    }
};
}
COMPONENT(PawTrack, RewardTrack);
COMPONENT(GoalsPanel, Component);
SETTINGS(GoalsPanel, high, low, gap, time, tale);

void GoalsPanel::OnShow() {
    EventManager::addEventListener(News(), {this, &GoalsPanel::OnNews});
    Refill();
    ShowAll();
    ShowTime();
}

void GoalsPanel::ShowTime() {
    constexpr float kAboveTime = 13, kAlone = 4;  // where the title stands on its plate
    const int64_t end = End();
    time->Owner().SetActive(end != 0);
    auto title = time->Owner().Parent()->Find("caitiao/title");
    title->SetLocalPosition({title->LocalPosition().x, end ? kAboveTime : kAlone});
    if (end)
        time->Until(end);
}

void GoalsPanel::ShowAll() {
    ShowProgress();
    const int all = All().GetTotalTaskNum();
    tale->Tell(Tale(), all ? float(All().GetCompleteNum()) / float(all) : 0);
}

void GoalsPanel::OnHide() { EventManager::removeEventListener(News(), {this, &GoalsPanel::OnNews}); }

void GoalsPanel::Refill() {
    m_rows->DestroyChildren();
    At<ScrollView>("list").SetOffset(0);
    Stretch();
    m_filling.Stop();
    m_filling = Start(FillRows(Shown()));
}

constexpr float kBelow = 2;  // the last row

// A row a frame, while the dialog is on its way in. Each stays at its place until the page is opened again: whoever claims one
// after the other finds none of them under their finger that they didn't mean.
Task GoalsPanel::FillRows(Goals::List tasks) {
    float top = gap;
    for (const auto& goal : tasks) {
        TaskItem& row = *Layouts::Create("TaskItem", m_rows)->Get<TaskItem>();
        Fill(row, goal);
        row.claimed.Listen(this, [this](const TaskItem& row) { Claimed(row); });
        const float height = HeightOf(*goal);
        row.Owner().SetLocalPosition({0, -top});
        row.Owner().SetSize({row.Owner().Size().x, height});
        top += height + gap;
        m_rows->SetSize({m_rows->Size().x, top - gap + kBelow});
        co_await NextFrame();
    }
}

float GoalsPanel::HeightOf(const Goal& goal) const { return goal.isReward == Goal::Claimed ? low : high; }

// The plate is as long as the list needs, on higher screens too. Below a short one his camp comes into sight.
void GoalsPanel::Stretch() {
    constexpr float kFoot = 16;
    float length = kBelow + kFoot;
    for (const auto& goal : Shown())
        length += gap + HeightOf(*goal);
    Object& plate = *Owner().Parent();
    const float around = plate.Size().y - m_list->Size().y, room = plate.Parent()->Size().y - Canvas::designSize.y;
    plate.SetSize({plate.Size().x, around + std::min(length, m_drawn + std::max(room, 0.f))});
}

// Rows stay while their tasks do; a new day or week brings others.
void GoalsPanel::OnNews(const EventData&) {
    Goals::List tasks = Shown();
    bool same = std::ranges::all_of(m_rows->Children(), [&](Object* row) {
        return std::ranges::count(tasks, row->Get<TaskItem>()->Info());
    });
    if (!same || (!m_filling.Running() && int(tasks.size()) != m_rows->ChildCount())) {
        Refill();
        ShowTime();
    }
    for (Object* row : m_rows->Children())
        row->Get<TaskItem>()->UpdateItem();
    ShowAll();
}

void GoalsPanel::Dress(Object& gift, RewardCell::State state, bool next) {
    const bool taken = state == RewardCell::Taken, now = next || state == RewardCell::Ready;
    gift.At<Image>("free").SetPicture(taken ? "tasks/slot_taken" : now ? "tasks/slot_now" : "skin/slot");
    gift.Find("free")->SetLocalScale(now ? 1.12f : 1);
    gift.Find("glow")->SetActive(now);
    gift.At<Image>("mark").SetPicture(taken || state == RewardCell::Ready ? "skin/disc_done" : "skin/disc");
}

void GoalsPanel::HopTo(RewardTrack& gifts, float steps) {
    constexpr float kFirst = 0.34f, kWay = 0.36f, kHigh = 20, kHop = 0.125f;
    constexpr int kHops = 2;
    const float place = std::floor(steps) + kFirst + kWay * (steps - std::floor(steps));
    gifts.SetProgress(place);
    if (place == m_paw)
        return;
    m_paw = place;
    auto paw = gifts.Owner().Find("list/content/bar/knob");
    Tweens::Kill(paw, true);
    MoveLocalY(paw, kHigh, kHop).SetLoops(2 * kHops, Loop::BackAndForth);
}

void GoalsPanel::Claimed(const TaskItem&) { tale->Lunge(); }
