/*
 * Shows a row of reward steps in a recycling list, with a bar that tells how far the player has
 * come. SetSteps stores the steps and the list then calls Fill for its cells, while the owner's
 * state callback says how each reward stands. Progress turns points into a number of steps, and
 * MiddleOf turns steps into a length that both the bar and the scrolling use. TakeAll hands over
 * all that is ready through the dialog and refreshes the track at the end.
 */
#include "game/ui/RewardTrack.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/BaseDialog.h"

COMPONENT(RewardTrack, Component, TakeAll, ClickMark, Refresh);
SETTINGS(RewardTrack, way);

// The bar and the scrolling share this time, and Celebrate waits as long, so sparks come when the
// bar has arrived.
constexpr float kGlide = 0.5f;

// What carries a step in a world; elsewhere its cell does.
static Object& StandOf(Object& cell) {
    auto stand = cell.Find("stand");
    return stand ? *stand : cell;
}

void RewardTrack::OnCreate() {
    // Must be there before SetSteps sets the count, since the list fills its cells through it.
    m_list->fill = [this](int step, Object& cell) { Fill(step, cell); };
    for (const std::string& height : Split(way, ' '))
        m_heights.push_back(float(ToInt(height)));
}

void RewardTrack::SetSteps(std::vector<TrackStep> steps) {
    m_steps = std::move(steps);
    // Rewards numbered 0 are dropped, so that a gift made only of them is empty and its cell is
    // hidden.
    for (TrackStep& step : m_steps)
        for (auto* gift : {&step.free, &step.paid})
            std::erase_if(*gift, [](const ItemReawrdInfo& reward) { return reward.itemId == 0; });
    m_list->SetCount(int(m_steps.size()));
    // The list has taken everything in its content for a model of its rows.
    m_bar->Owner().SetActive(true);
    // The same progress lies elsewhere on the bar when the number of steps has changed.
    ShowDone(m_done);
}

const std::vector<ItemReawrdInfo>& RewardTrack::GiftOf(int step, bool paid) const {
    const TrackStep& row = m_steps.at(size_t(step));
    return paid ? row.paid : row.free;
}

void RewardTrack::Fill(int step, Object& cell) {
    const std::string& mark = m_steps[size_t(step)].mark;
    Object& stand = StandOf(cell);
    // Without a mark of its own a step shows its number, counted from 1: step 0 shows "1".
    stand.Find("mark")->GetDown<Label>(true)->SetText(mark.empty() ? ToText(step + 1) : mark);
    if (auto tap = stand.Find("mark/tap")) {
        tap->SetActive(explain != nullptr);
        // The button hands this back to ClickMark. Cells are used again, so it is set at each
        // filling.
        tap->Get<Button>()->argument = ToText(step);
    }
    FillReward(step, false, stand.Find("free").Get());
    FillReward(step, true, stand.Find("paid").Get());
    if (&stand != &cell)
        ShowStand(step, stand);
    if (dress)
        dress(step, stand);
}

// The heights repeat: with three of them, step 4 takes the one at index 1.
float RewardTrack::HeightOf(int step) const { return m_heights.empty() ? 0 : m_heights[size_t(step) % m_heights.size()]; }

// It looks as its step does: done, the one that is next, or still to come.
void RewardTrack::ShowStand(int step, Object& stand) {
    auto waits = [this](int step) { return step >= 0 && state && state(step, false) == RewardCell::Waiting; };
    // Next means that this step and the one before it both wait. After a taken step 0, with 1 and
    // 2 waiting, step 1 shows "now" and step 2 "next". The first step is never next, and only the
    // free row counts.
    bool taken = state && state(step, false) == RewardCell::Taken, next = waits(step - 1) && waits(step);
    stand.SetLocalPosition({0, HeightOf(step)});
    stand.Find("done")->SetActive(taken);
    stand.Find("now")->SetActive(!taken && !next);
    stand.Find("next")->SetActive(next);
    stand.Find("mark")->SetActive(!taken || m_steps[size_t(step)].mark.starts_with("<sprite"));  // a number has done its work
}

void RewardTrack::FillReward(int step, bool paid, Object* cell) {
    // A layout may lack one of the two rows.
    if (!cell)
        return;
    const auto& gift = GiftOf(step, paid);
    cell->SetActive(!gift.empty());
    if (gift.empty())
        return;
    auto shown = cell->Get<RewardCell>();
    // A tap on one ready reward takes every ready one on the track.
    shown->take = [this] { TakeAll(); };
    shown->unlock = unlock;
    shown->ShowGift(gift, state ? state(step, paid) : RewardCell::Waiting);
}

// Steps have equal shares of the bar, which ends with the last mark's cell.
float RewardTrack::MiddleOf(float step) const {
    const Vec2 cell = m_list->Owner().Find("content/cell")->Size();
    const float length = m_list->upwards ? cell.y : cell.x, pitch = length + m_list->gap;
    // With margin 10, cells of 100 and gaps of 20, 1 gives 60 and 2 gives 180, the middles of the
    // first two cells; 0.5 gives 30 and 1.5 gives 120.
    return step < 1 ? step * (m_list->margin + length / 2) : m_list->margin + length / 2 + (step - 1) * pitch;
}

void RewardTrack::ShowDone(float done) {
    m_done = done;
    // Past the last step the bar is simply full, whatever length MiddleOf would give.
    bool all = done >= float(m_steps.size());
    m_bar->SetValue(all ? 1 : MiddleOf(done) / m_bar->Owner().Size().x);
    glides(done);
}

void RewardTrack::SetProgress(float done, float from) {
    // A negative start means to glide on from where the bar stands now.
    if (from >= 0)
        ShowDone(from);
    // An earlier glide would go on setting the bar against the new one. ShowDone keeps each value
    // in m_done, so the new glide starts where the old one stopped.
    Tweens::KillId("progress", &Owner());
    NumberTo(&Owner(), m_done, done, kGlide, [this](float now) { ShowDone(now); }).SetId("progress", &Owner());
    m_list->Owner().Get<ScrollView>()->GlideTo(m_list->OffsetOf(MiddleOf(done)), kGlide);
}

void RewardTrack::ShowReady() {
    // Ready goes through the steps in order, so its first entry is the earliest.
    if (auto ready = Ready(); !ready.empty())
        m_list->ScrollTo(ready.front().first, kGlide);
}

void RewardTrack::StandAt(float done) {
    auto scroll = m_list->Owner().Get<ScrollView>();
    ShowDone(done);
    // Goes there at once, and Within keeps the offset inside what the list can scroll.
    scroll->SetOffset(scroll->Within(m_list->OffsetOf(MiddleOf(done))));
}

float RewardTrack::Progress(int points, const std::vector<int>& needed) {
    int before = 0;
    // With 10, 30 and 60 needed, 20 points give 1 + 10/20 = 1.5, and 60 points give 3. The needed
    // points must rise; two equal ones are passed together.
    for (size_t step = 0; step < needed.size(); before = needed[step++])
        if (points < needed[step])
            return float(step) + float(points - before) / float(needed[step] - before);
    return float(needed.size());
}

std::vector<std::pair<int, bool>> RewardTrack::Ready() const {
    std::vector<std::pair<int, bool>> ready;
    // Without a state callback nothing is ready. Within a step the free gift comes before the paid
    // one.
    for (int step = 0; state && step < int(m_steps.size()); ++step)
        for (bool paid : {false, true})
            if (!GiftOf(step, paid).empty() && state(step, paid) == RewardCell::Ready)
                ready.emplace_back(step, paid);
    return ready;
}

// A cell that can't be seen gives from the edge behind which it is.
Vec3 RewardTrack::PlaceOf(int step, bool paid) const {
    const Object& window = m_list->Owner();
    Object* cell = m_list->CellOf(step);
    auto reward = cell ? StandOf(*cell).Find(paid ? "paid" : "free") : nullptr;
    const bool up = m_list->upwards;
    const float half = (up ? window.Size().y : window.Size().x) / 2;
    // How far the step's middle is from the present offset, for a step that has no cell now.
    // MiddleOf counts from 1, hence step + 1.
    const float away = m_list->OffsetOf(MiddleOf(float(step + 1))) - window.Get<ScrollView>()->Offset();
    const Vec2 place = reward ? window.ToLocal(reward->Position()) : up ? Vec2(0, -away) : Vec2(away, 0);
    // Only the direction of scrolling is limited: in a window 600 wide, a place 900 to the right
    // becomes 300, its edge.
    return window.ToWorld(up ? Vec2(place.x, std::clamp(place.y, -half, half)) : Vec2(std::clamp(place.x, -half, half), place.y));
}

Object* RewardTrack::ShownGift(int step, bool paid) const {
    const Object& window = m_list->Owner();
    Object* cell = m_list->CellOf(step);
    auto reward = cell ? StandOf(*cell).Find(paid ? "paid" : "free") : nullptr;
    if (!reward || !reward->Active())
        return nullptr;
    const Vec2 place = window.ToLocal(reward->Position());
    // The middle of the gift must lie inside the window; one exactly on the edge counts as out of
    // sight.
    return std::abs(place.x) < window.Size().x / 2 && std::abs(place.y) < window.Size().y / 2 ? reward.Get() : nullptr;
}

void RewardTrack::Sparkle(int step, bool paid) {
    if (Object* gift = ShownGift(step, paid))
        Layouts::Create("giftSparks", &Owner())->SetPosition(gift->Position());
}

void RewardTrack::Celebrate(float from, float done) {
    // From 1.5 to 3.2 the steps at index 1 and 2 sparkle: what was only begun at the end isn't
    // done. States are asked after the wait, and locked gifts are left out.
    After(&Owner(), kGlide, [this, first = int(from), last = int(done)] {
        for (int step = first; step < last; ++step)
            for (bool paid : {false, true})
                if (!state || state(step, paid) != RewardCell::Locked)
                    Sparkle(step, paid);
    });
}

void RewardTrack::CelebratePaid() {
    // Paid gifts that wait or are taken already don't sparkle.
    for (auto [step, paid] : Ready())
        if (paid)
            Sparkle(step, paid);
}

void RewardTrack::ClickMark(int step) {
    if (explain)
        explain(step);
}

void RewardTrack::TakeAll() {
    auto dialog = Owner().GetUp<BaseDialog>();
    auto ready = Ready();
    // The dialog hands out the gifts, so nothing is noted as taken without one, or while it
    // closes.
    if (ready.empty() || !dialog || dialog->Closing())
        return;
    // Goes through the list made before the first take, so what becomes ready meanwhile isn't
    // taken in this round.
    for (auto [step, paid] : ready) {
        const std::vector<ItemReawrdInfo> gift = GiftOf(step, paid);  // once it is noted, the next one may stand there
        take(step, paid);
        for (const ItemReawrdInfo& reward : gift)
            dialog->Give(reward, PlaceOf(step, paid));
    }
    Refresh();
}
