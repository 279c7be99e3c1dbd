/*
 * Draws a trail as stops in the event's world, with the player's face on the next one. Show
 * remembers where the layout has put each stop, and these places stay fixed while the steps shown
 * at them shift. Refresh fills the stops first and then compares the next step with the remembered
 * one, to slide the stops and walk the face only when it has changed. A tap on an open stop
 * chooses its step and opens TrailReward.
 */
#include "game/calendar/TrailRoad.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/calendar/Trail.h"
#include "game/calendar/TrailReward.h"
#include "game/core/PlayerView.h"
#include "game/ui/RewardCell.h"

COMPONENT(TrailRoad, Component);
SETTINGS(TrailRoad, looks, faceHigh);

constexpr float kWalk = 0.7f;

void TrailRoad::Show(Trail& trail) {
    m_trail = &trail;
    m_next = trail.NextStep();
    // Kept as the resting places, since the stops themselves are moved about later.
    for (Object* stop : Owner().Find("stops")->Children())
        m_places.push_back({stop, stop->LocalPosition(), stop->LocalScale()});
    At<Image>("me/face/head").SetPicture("UIIcon/" + PlayerView::Now().avatar());
    MoveFace(false);
    Refresh();
}

// With 20 steps, 6 stops and step 7 next, this is 6: the first stop has the step just taken and
// the second the next. At the very start it is -1, which leaves the first stop hidden.
int TrailRoad::First() const { return m_trail->Steps().size() > m_places.size() ? int(m_trail->NextStep()) - 1 : 0; }

const TrailRoad::Place* TrailRoad::NextPlace() const {
    // Relative to the first stop: always the second one when the road slides, otherwise the step's
    // own index.
    return m_trail && !m_trail->IsTrailDone() ? &m_places.at(size_t(int(m_trail->NextStep()) - First())) : nullptr;
}

Object* TrailRoad::Next() const { return NextPlace() ? NextPlace()->stop.Get() : nullptr; }

void TrailRoad::Refresh() {
    for (size_t place = 0; place < m_places.size(); ++place)
        ShowStop(*m_places[place].stop, First() + int(place));
    // Holds the new step before any movement starts, so a further Refresh does not repeat the
    // walk.
    size_t next = m_trail->NextStep(), before = std::exchange(m_next, next);
    if (next == before)
        return;
    // Only a single step forward looks right as a slide; after a larger jump the stops just show
    // their new steps.
    if (next == before + 1 && m_trail->Steps().size() > m_places.size())
        ComeNearer();
    MoveFace(true);
}

// Each step comes from where the one behind it lies.
void TrailRoad::ComeNearer() {
    // The last stop has none behind it and stays where it is.
    for (size_t place = 0; place + 1 < m_places.size(); ++place) {
        auto& [stop, position, scale] = m_places[place];
        // The stop already shows its new step, so it jumps to where that step was seen before and
        // glides home from there.
        stop->SetLocalPosition(m_places[place + 1].position);
        stop->SetLocalScale(m_places[place + 1].scale);
        MoveLocal(stop, position, kWalk).SetEase(Ease::InOutSine);
        ScaleTo(stop, scale.x, kWalk).SetEase(Ease::InOutSine);
    }
}

void TrailRoad::MoveFace(bool walks) {
    auto me = Owner().Find("me");
    const Place* next = NextPlace();
    me->SetActive(next != nullptr);
    if (!next)
        return;
    // The height shrinks with the stop: 70 at scale 0.5 puts the face 35 above it.
    Vec3 there = next->position + Vec3(0, faceHigh * next->scale.x);
    if (walks)
        MoveLocal(me, there, kWalk).SetEase(Ease::InOutSine);
    else
        me->SetLocalPosition(there);
}

// So far away that nobody could read how many it gives, a stop keeps that for later.
bool TrailRoad::IsNear(const Object& stop) const {
    constexpr float kLeast = 16;
    // Takes the resting scale, as the stop's own may be in the middle of a slide.
    float scale = std::ranges::find(m_places, &stop, [](const Place& known) { return known.stop.Get(); })->scale.x;
    // Multiplies the scales from here up to the canvas: a font of 30 at 0.5 comes out as 15, too
    // small to read.
    for (const Object* at = &Owner(); at && !at->Get<Canvas>(); at = at->Parent())
        scale *= at->LocalScale().x;
    return stop.At<Label>("gift/num").FontSize() * scale >= kLeast;
}

void TrailRoad::ShowStop(Object& stop, int index) const {
    auto steps = m_trail->Steps();
    stop.SetActive(index >= 0 && index < int(steps.size()));
    if (!stop.Active())
        return;
    const TrailStep& step = *steps[size_t(index)];
    bool taken = m_trail->IsTaken(step), hides = step.type != TrailStep::Fixed;
    // Where ways part there are several to choose from.
    bool open = !taken && (index == int(m_trail->NextStep()) || (!step.needPreIds.empty() && m_trail->IsReachable(step)));
    bool paid = open && m_trail->IsWalkable() && m_trail->Tickets() >= Trail::PriceOf(step);

    auto gifts = Trail::RewardsOf(step);
    if (hides)
        gifts.resize(1);  // the best of them
    RewardCell& cell = stop.At<RewardCell>("gift");
    // Holds the trail and the step by value, because it is called long after this method has
    // returned.
    cell.take = [trail = m_trail, chosen = steps[size_t(index)]] {
        // Without the choice NextStep would open the first reachable way instead of the one
        // tapped.
        trail->Choose(*chosen);
        TrailReward::Open(*trail);
    };
    // An open stop reacts even while tickets are short, so that the dialog can show what is
    // needed; the others do nothing.
    cell.wait = open ? cell.take : std::function<void()>();
    cell.ShowGift(gifts, taken ? RewardCell::Taken : paid ? RewardCell::Ready : RewardCell::Waiting);

    // Layouts may leave out parts of a stop.
    auto show = [&stop](const char* part, bool shown) {
        if (auto found = stop.Find(part))
            found->SetActive(shown);
    };
    show("gift/icon", !hides);
    show("gift/num", !hides && !taken && IsNear(stop));
    show("hides", hides);
    show("found", hides && taken);
    if (taken)
        show("gift/more", false);
    show("taken", taken);
    show("ahead", !taken);
    show("price", open && Trail::PriceOf(step) > 1);
    if (auto price = stop.Find("price/num"))
        price->Get<Label>()->SetText("x" + ToText(Trail::PriceOf(step)));
    constexpr int kLooks = 5;
    // The looks repeat after five: index 7 gives 7 % 5 + 1 = 3.
    if (!looks.empty())
        stop.At<Image>("look").SetPicture(looks + ToText(index % kLooks + 1));
}
