/*
 * Lays the cells of a straight scrolling list along a curve and draws beads beside it. OnCreate
 * parses the bends, and from then on scrolling and the glides signal both end in Follow, which
 * places the cells, moves the mover and repaints the beads. They all ask SpotOf for their place,
 * so they agree on the curve, the scroll offset and the gap kept around the mover. SpotOf reads
 * m_bends and m_reached, so the bends must be parsed, at least two of them, before anything is
 * placed.
 */
#include "game/calendar/WindingTrack.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"

namespace {
// Beads on a line that runs beside a winding track, and glide with its steps.
class Beads : public Visual {
public:
    float side = 0;      // how far from the middle, as the layout shows it
    bool ahead = false;  // only before whoever travels there
    std::string color = "#FFFFFF";

protected:
    void Paint(Painter& painter) override;
};
}
COMPONENT(WindingTrack, RewardTrack);
SETTINGS(WindingTrack, bends, room);
COMPONENT(Beads, Visual);
SETTINGS(Beads, side, ahead, color);

// Through b to c, on a curve that comes from a and goes on to d.
static float Bend(float a, float b, float c, float d, float t) {
    // A cubic that gives b at t = 0 and c at t = 1; a and d only set the slope there, so
    // neighbouring pieces join without a kink.
    return (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t) / 2;
}

void WindingTrack::OnCreate() {
    RewardTrack::OnCreate();
    // Entries without exactly three parts are skipped, and the later bends then move up one place.
    for (const std::string& bend : Split(bends, ' '))
        if (auto parts = Split(bend, ','); parts.size() == 3)
            m_bends.push_back({.place = {float(ToDouble(parts[0])), float(ToDouble(parts[1]))}, .size = float(ToDouble(parts[2]))});
    // Positions count from 1: step 0 stands at 1, which leaves position 0 for whoever hasn't
    // reached a step yet.
    dress = [this](int step, Object& stand) {
        ShowReached(step, stand);
        Place(stand, float(step + 1));
    };
    m_window->moved.Listen(this, [this] { Follow(); });
    glides.Listen(this, [this](float done) { Travel(done); });
}

// Also before its gifts are taken. Numbers tell how far one has come.
void WindingTrack::ShowReached(int step, const Object& stand) const {
    stand.Find("mark")->SetActive(true);
    // The state callback may be unset, so it is tested before the call.
    if (state && state(step, false) == RewardCell::Ready) {
        stand.Find("done")->SetActive(true);
        stand.Find("now")->SetActive(false);
    }
}

float WindingTrack::Pitch() const { return m_window->Content()->Find("cell")->Size().x + m_steps->gap; }
// With a pitch of 120 and an offset of 300 the way comes into sight at 2.5 steps.
float WindingTrack::From() const { return m_window->Offset() / Pitch(); }

WindingTrack::Spot WindingTrack::SpotOf(float step) const {
    constexpr float kAcross = 0.1f;
    const float far = float(m_bends.size() - 1);
    // Opens a gap around the mover. With room 1 and the mover at 2, step 1 isn't shifted, the
    // mover's own place shifts by 0.5, and step 3 by a whole step. The clamp makes the shift grow
    // smoothly while the mover passes.
    float at = step - From() + room * std::clamp(step - m_reached + 0.5f, 0.f, 1.f);
    auto along = [&](float at) {
        float inside = std::clamp(at, 0.f, far);
        // The piece starts at the last bend but one at the latest, because it needs a bend after
        // it. At the ends the missing outer neighbour is replaced by the end bend itself.
        size_t from = std::min(size_t(inside), m_bends.size() - 2);
        auto part = [&](auto value) {
            auto of = [&](size_t bend) { return value(m_bends[std::min(bend, m_bends.size() - 1)]); };
            return Bend(of(from ? from - 1 : 0), of(from), of(from + 1), of(from + 2), inside - float(from));
        };
        Vec2 place{part([](const Spot& bend) { return bend.place.x; }), part([](const Spot& bend) { return bend.place.y; })};
        // Outside the bends the way runs on straight, along the first or last pair, while the size
        // stays that of the end. Within them at - inside is 0 and this adds nothing.
        Vec2 beyond = at < 0 ? m_bends[1].place - m_bends[0].place : m_bends.back().place - m_bends[m_bends.size() - 2].place;
        return Spot{.place = place + beyond * (at - inside), .size = part([](const Spot& bend) { return bend.size; })};
    };
    Spot spot = along(at);
    Vec2 way = along(at + kAcross).place - along(at - kAcross).place;
    // The direction of the way, turned by a quarter: (3, 4) becomes (-0.8, 0.6). The lower bound
    // of 1 keeps the division defined where the two samples coincide.
    spot.across = Vec2(-way.y, way.x) / std::max(1.f, way.Length());
    spot.begun = at;
    spot.left = far - at;
    return spot;
}

void WindingTrack::Place(Object& stand, float step) const {
    constexpr float kCrowded = 1;  // of the way's end
    // Offsets and scales are read from the template cell, not from the stand being moved, so
    // repeated placing doesn't add up. Children are matched by index, so both must have them in
    // the same order.
    const Object& drawn = *m_window->Content()->Find("cell/stand");
    const Spot spot = SpotOf(step);
    // Where the stand itself lies as seen from the window. Taking it away cancels the row's own
    // layout and scrolling, so that only the curve decides where a child appears.
    const Vec2 middle = stand.Parent()->LocalPosition().XY() + m_window->Content()->LocalPosition().XY() + stand.LocalPosition().XY();
    for (int i = 0; i < stand.ChildCount(); ++i) {
        stand.ChildAt(i)->SetLocalPosition(spot.Beside(drawn.ChildAt(i)->LocalPosition().XY()) - middle);
        stand.ChildAt(i)->SetLocalScale(drawn.ChildAt(i)->LocalScale() * spot.size);
    }
    // Gone with one step of the way left, half visible at 1.25, full from 1.5.
    stand.SetAlpha(spot.Alpha(kCrowded));
    stand.SetActive(stand.Alpha() > 0);
}

// Whoever travels there keeps away from the steps, and hurries past them.
void WindingTrack::Travel(float done) {
    constexpr float kLands = 0.9f;  // behind the last step
    // The cube slows the mover midway between steps and speeds it up at them. For done = 2.25 the
    // part is -0.25 and the mover is at 2.4375; at whole numbers it is exactly on the step.
    const float part = done - std::floor(done) - 0.5f;
    m_reached = done < float(m_steps->Count()) ? std::floor(done) + 0.5f + 4 * part * part * part : done + kLands;
    Follow();
}

// Each step stands before the light of the one before it.
void WindingTrack::Follow() {
    const Object* before = nullptr;
    for (int step = 0; step < m_steps->Count(); ++step)
        if (Object* cell = m_steps->CellOf(step)) {
            Place(*cell->Find("stand"), float(step + 1));
            // Cells are reused, so their sibling order can differ from the step order. Moving a
            // cell to the end whenever it lies below its forerunner leaves them ascending: 2, 3, 1
            // becomes 1, 2, 3.
            if (before && cell->SiblingIndex() < before->SiblingIndex())
                cell->SetLast();
            before = cell;
        }
    if (m_mover) {
        const Spot spot = SpotOf(m_reached);
        // The mover is a sibling of the list, so the window's own position has to be added.
        m_mover->SetLocalPosition(m_window->Owner().LocalPosition() + Vec3(spot.place));
        m_mover->SetLocalScale(spot.size);
        m_mover->SetAlpha(spot.Alpha());
    }
    for (auto* beads : Owner().AllDown<Beads>())
        beads->Repaint();
}

void Beads::Paint(Painter& painter) {
    constexpr int kToAStep = 8;
    constexpr float kSize = 8, kClear = 0.3f;
    const Picture* bead = Pictures::Find("skin/mask_disc", painter.shade);
    const auto track = Owner().GetUp<WindingTrack>();
    if (!bead || !track)
        return;
    const Color tone = Color::Hex(color);
    const float from = ahead ? std::max(track->From(), track->Reached() + kClear) : track->From();
    // Beads sit at whole eighths of a step, not at distances from the window's edge, and so move
    // with the steps. From 2.3 the first index is 19, at 2.375.
    for (int i = int(std::ceil(from * kToAStep)); float(i) < track->To() * kToAStep; ++i) {
        const WindingTrack::Spot spot = track->SpotOf(float(i) / kToAStep);
        const Vec2 place = spot.Beside({0, side});
        const float size = kSize * spot.size;
        painter.Draw(*bead, {place.x - size / 2, place.y - size / 2, size, size}, tone.WithAlpha(spot.Alpha()));
    }
}
