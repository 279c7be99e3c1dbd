/*
 * Knows where the valley's parts lie and where one can walk in them. Tables are in units from the
 * valley's origin, and View::unit turns them into world places. Open frees the steps of a part;
 * Spare and Flood take steps away for good by noting them in m_spared, which Block respects when
 * it closes or frees the ground under a thing. Find and IsFree read the resulting m_paths, and
 * IsFree adds the limit of the far view.
 */
#include "game/maps/valley/ExplorGround.h"

#include <cmath>

constexpr float kHalfWidth = 690, kHalfHeight = 330;  // of a part

Vec2 ExplorGround::MiddleOf(int part) {
    static constexpr Vec2 kMiddles[parts] = {{0, 0}, {-300, 400}, {-1450, 360}, {850, 400}, {2000, 380}, {900, 980}, {-1450, -230}};
    return kMiddles[part];
}

// The things of a part stand a little below its middle.
static Vec2 CentreOf(int part) { return ExplorGround::MiddleOf(part) - Vec2(0, 100); }

// Parts have round corners. Where two of them meet, a place belongs to the one that lies more around it.
int ExplorGround::PartAt(Vec2 units) {
    int nearest = -1;
    // Starting at 1 leaves out all that lies outside every part, and the result is then -1. At
    // (400, 100) part 0 gives 0.25 and part 3 gives 0.32, so part 0 has it. Fourth powers make the
    // round corners: 0.9 of both half sizes gives 1.31 and is outside.
    float least = 1;
    for (int part = 0; part < parts; ++part) {
        Vec2 away = units - CentreOf(part);
        float x = away.x / kHalfWidth, y = away.y / kHalfHeight;
        if (float far = x * x * x * x + y * y * y * y; far < least) {
            least = far;
            nearest = part;
        }
    }
    return nearest;
}

Vec3 ExplorGround::ToWorld(int part, int x, int y) {
    return Vec3((MiddleOf(part) + Vec2(float(x), float(y))) * View::unit);
}

Rect ExplorGround::Around(int part) {
    Vec2 corner = (CentreOf(part) - Vec2(kHalfWidth, kHalfHeight)) * View::unit;
    return {corner.x, corner.y, 2 * kHalfWidth * View::unit, 2 * kHalfHeight * View::unit};
}

// Samples at a quarter of the grid's size, so the same step can come up repeatedly and call must
// bear that.
template <class Call>
static void EachStep(Rect around, Call call) {
    const float width = Grid::width / 4, height = Grid::height / 4;
    for (float x = around.x; x < around.x + around.w; x += width)
        for (float y = around.y; y < around.y + around.h; y += height)
            call(Vec3(x, y));
}

void ExplorGround::Open(int part) {
    EachStep(Around(part), [&](Vec3 place) {
        Cell step = StepAt(place);
        // Judged by the step's own place, not the sample's, so where parts overlap a step opens
        // only with the part that owns it.
        if (PartAt(PlaceOf(step).XY() / View::unit) == part)
            m_paths.Set(step, true);
    });
}

void ExplorGround::Spare(Cell corner, int wide, int high) {
    // Steps are half a cell, with one more on each side: a single cell at (3, 5) takes x 5 to 8
    // and y 9 to 12.
    for (int x = 2 * corner.x - 1; x <= 2 * (corner.x + wide); ++x)
        for (int y = 2 * corner.y - 1; y <= 2 * (corner.y + high); ++y)
            Remove({x, y});
}

template <class Call>
void ExplorGround::EachStepAround(Vec3 middle, Vec2 around, Call call) {
    EachStep({middle.x - around.x, middle.y - around.y, 2 * around.x, 2 * around.y}, [&](Vec3 near) {
        Vec3 away = PlaceOf(StepAt(near)) - middle;
        if (std::hypot(away.x / around.x, away.y / around.y) < 1)
            call(StepAt(near));
    });
}

void ExplorGround::Flood(Vec3 middle, Vec2 around) {
    EachStepAround(middle, around, [this](Cell step) { Remove(step); });
}

void ExplorGround::Remove(Cell step) {
    m_paths.Remove(step);
    m_spared.insert(step);
}

// Whoever stood right behind it wouldn't be seen.
void ExplorGround::Block(Vec3 place, bool stands) {
    constexpr Vec2 kFoot{34 * View::unit, 18 * View::unit};
    constexpr Vec3 kBehind{0, 24 * View::unit};
    auto set = [=, this](Cell step) {
        if (!m_spared.contains(step))
            m_paths.Set(step, !stands);
    };
    set(StepAt(place));
    for (Vec3 middle : {place, place + kBehind})
        EachStepAround(middle, kFoot, set);
}

bool ExplorGround::IsFree(Vec3 place) const {
    constexpr float kFarView = 146;
    Vec2 units = place.XY() / View::unit;
    int part = PartAt(units);
    // The test for -1 must come first, as MiddleOf indexes its table with part. Part 0 has no far
    // view; part 1 ends at 400 + 146 = 546.
    return part >= 0 && (part == 0 || units.y < MiddleOf(part).y + kFarView) && m_paths.IsFree(StepAt(place));
}

// Treats the step at taken as blocked for this one search and then restores it, unless it was
// blocked already. An unreachable goal gives whatever path m_paths has, and trimming leaves at
// least the first step.
std::vector<Vec3> ExplorGround::Find(Vec3 from, Vec3 to, Vec3 taken) const {
    Cell other = StepAt(taken);
    bool wasFree = m_paths.IsFree(other);
    if (wasFree)
        m_paths.Set(other, false);
    auto path = m_paths.Find(StepAt(from), StepAt(to));
    if (wasFree)
        m_paths.Set(other, true);
    std::vector<Vec3> way;
    for (Cell step : path.cells)
        way.push_back(PlaceOf(step));
    while (way.size() > 1 && !IsFree(way.back()))  // behind a far view
        way.pop_back();
    return way;
}
