/*
 * Turns fingers on a picture into taps, drags and pinches, and sends them up to the screen as
 * events. A tap is matched against the outlines from SetAreas, and either reports the place that
 * was hit or shows a miss. OnHold measures two fingers for the whole pair of pictures through the
 * shared s_two, which OnClick reads afterwards so that the end of a pinch isn't taken for a tap.
 * Places for the picture go through Within, which keeps it covering its frame.
 */
#include "game/player/gallery/RootItem.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "game/core/SoundManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"

COMPONENT(RootItem, Component);

// Two fingers, on one picture or on each of a pair
static struct {
    double since = 0;     // when the second of them came,
    Vec2 one, other;      // where they lay then,
    bool spread = false;  // and whether they do more than tap in turn
    long seen = 0;        // in which frame
} s_two;

void RootItem::SetAreas(const std::vector<PicturePoint>& places, const std::vector<PicturePoint>& sizes,
                        const std::vector<HotAreaPointInfo>& outlines) {
    s_two = {};
    m_found.resize(places.size());
    for (size_t i = 0; i < places.size(); ++i) {
        Object* area = Object::Create(std::to_string(i), m_areas);
        area->SetSize(sizes.at(i).At());
        area->SetLocalPosition(places[i].At());
        auto& outline = m_outlines.emplace_back();
        // The points are given relative to their place. Adding it brings them into the picture's
        // own space, in which AreaAt compares them.
        for (const PicturePoint& point : outlines.at(i).points)
            outline.push_back(places[i].At() + point.At());
    }
}

// Where outlines overlap, one not yet found wins. If 2 is found and 5 isn't, a tap on both gives
// 5. A place already found is still returned when nothing else lies there, so tapping it again is
// no miss; -1 means that no outline was hit.
int RootItem::AreaAt(Vec3 world) const {
    Vec2 at = Owner().ToLocal(world);
    int found = -1;
    for (int i = 0; i < int(m_outlines.size()); ++i) {
        if (!Collider::Inside(m_outlines[size_t(i)], at))
            continue;
        if (!m_found[size_t(i)])
            return i;
        found = i;
    }
    return found;
}

// Fingers

// A thumb that lay still beside the pictures when another finger came only holds the phone.
static std::vector<Touch> AllThatMeanThem() {
    std::vector<Touch> all;
    for (int i = 0; i < Touches::Count(); ++i) {
        const Object* hit = HitBy(Touches::At(i));
        if (!Fingers::HasLetGo(Touches::At(i)) || (hit && hit->GetUp<RootItem>()))
            all.push_back(Touches::At(i));
    }
    return all;
}

// Divided by the window's scale, so that the same limit holds on screens of other sizes.
static bool HasMoved(const Touch& finger, Vec2 from) { return (finger.screen - from).Length() / Window::Scale() > Fingers::kRolls; }

// Two thumbs that tap in turn overlap, and slip a little.
void RootItem::OnHold(const Touch&) {
    const std::vector<Touch> fingers = AllThatMeanThem();
    // The first call in a frame does the work for both fingers, and later ones stop here.
    // Otherwise one movement would zoom twice.
    if (fingers.size() < 2 || std::exchange(s_two.seen, Clock::Frame()) == Clock::Frame())
        return;
    const Touch &one = fingers[0], &other = fingers[1];
    const Vec2 way = one.screen - other.screen;
    auto grown = [now = way.Length()](Vec2 before) { return (now - before.Length()) / Window::Scale(); };
    // The later of the two starts tells one pair of fingers from the next. A new pair begins from
    // where it lies now, but keeps seen, or a second call in this frame would count again.
    if (const double since = std::max(one.since, other.since); s_two.since != since)
        s_two = {since, one.screen, other.screen, false, s_two.seen};
    // Read before the update, so the first pinch of a pair reports false and those after it true.
    const bool goesOn = s_two.spread;
    s_two.spread |= HasMoved(one, s_two.one) || HasMoved(other, s_two.other);
    // Taking back both movements gives the distance before them. Fingers 300 apart now and 280
    // before, at a window scale of 2, give 10.
    if (const float apart = grown(way - one.moved + other.moved); s_two.spread && apart != 0)
        Owner().SendUp("AdjustZoom", Pinched{apart, (one.world + other.world) * 0.5f, goesOn});
}

void RootItem::OnWheel(const Touch& touch, float steps) {
    constexpr float kStep = 20;
    Owner().SendUp("AdjustZoom", Pinched{steps * kStep, touch.world});
}

void RootItem::OnClick(const Touch& touch) {
    // A finger that was down when the second one came belongs to the spread, so lifting it is no
    // tap. One that came later may tap again.
    const bool hasSpread = s_two.spread && touch.since <= s_two.since;
    if (!IsTap(touch) || hasSpread || Clock::Time() < m_restsUntil)
        return;
    Owner().SendUp("ResetCountTime");
    int index = AreaAt(touch.world);
    if (index < 0)
        return isDone ? void() : ShowErrorItem(touch.world);
    auto& model = FindFaultDataCtl::Instance();
    model.findFaultData->clickErrorTimes = 0;
    model.SaveFindFaultData();
    ClickAreaEvent(index, touch.world);
}

void RootItem::ClickAreaEvent(int index, Vec3 at) { Owner().SendUp("ClickHotAreaItem", AreaTapped{index, at}); }

void RootItem::ShowErrorItem(Vec3 at) {
    constexpr int kPatience = 3;
    constexpr float kRest = 1.4f;
    SoundManager::PlaySoundEffect("xiaoyouxi_diancuo");
    Owner().SendUp("Missed");
    Object* mark = Layouts::Create("pictureMiss", Owner().Parent());
    mark->SetPosition(at);
    mark->SetLocalScale(0.4f);
    ScaleTo(mark, 1, 0.25f).SetEase(Ease::OutBack);
    FadeTo(mark, 0, 0.3f).SetDelay(kRest - 0.3f);
    mark->Destroy(kRest);
    m_restsUntil = Clock::Time() + kRest;

    auto& model = FindFaultDataCtl::Instance();
    // The third miss in a row sends the hint and starts again from 0. A hit in OnClick also clears
    // the count, which is saved with the other data.
    if (++model.findFaultData->clickErrorTimes >= kPatience) {
        model.findFaultData->clickErrorTimes = 0;
        Owner().SendUp("PlayFdjScaleAni");
    }
    model.SaveFindFaultData();
}

// Its place

void RootItem::OnDrag(const Touch& touch) {
    if (AllThatMeanThem().size() > 1)
        return OnHold(touch);  // which isn't told of one that has let go
    Object& frame = *Owner().Parent();
    // Both points are converted into the frame's space, in which the picture's position is given,
    // so the picture keeps up with the finger at any scale.
    Vec2 way = frame.ToLocal(touch.world) - frame.ToLocal(View::ToWorld(touch.screen - touch.moved));
    OnDragEvent(Within(Owner().LocalPosition().XY() + way));
}

void RootItem::OnDragEvent(Vec2 place) { Owner().SendUp("DragItemEvent", place); }

Vec2 RootItem::Within(Vec2 place, float scale) const {
    // Half of what sticks out of the frame is the room to each side. A picture 1000 wide at scale
    // 1.5 in a frame of 900 may move by 300 either way. A side that is smaller than the frame
    // stays in the middle, at 0.
    Vec2 room = (Owner().Size() * scale - Owner().Parent()->Size()) * 0.5f;
    auto clamp = [](float at, float most) { return most > 0 ? std::clamp(at, -most, most) : 0; };
    return {clamp(place.x, room.x), clamp(place.y, room.y)};
}

Vec2 RootItem::PlaceFor(Vec3 world) const {
    return Within(Owner().LocalPosition().XY() - Owner().Parent()->ToLocal(world));
}

void RootItem::MoveToTraget(Vec2 place, std::function<void()> then) {
    MoveLocal(&Owner(), Within(place), 0.2f).OnEnd(std::move(then));
}
