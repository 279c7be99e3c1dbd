/*
 * Builds a scrolling map from a trail's steps: a cell per step, a line per link to a step it
 * needs, and a goal behind the last. Show copies the cells and lines from two templates and then
 * calls Refresh, which repaints their states. Refresh pairs steps and cells by index, so Show has
 * to run first and the order of the steps must not change in between. A click carries the step's
 * id to ClickRoom, which chooses the step or leads the player to the next one.
 */
#include "game/events/beast/CastleMap.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/calendar/TrailReward.h"
#include "game/events/beast/BeastPrinceEvent.h"

COMPONENT(CastleMap, Component);

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }

void CastleMap::Show() {
    constexpr float kGoal = 120;
    Object* content = Owner().Find("list/content");
    Object *paths = content->Find("paths"), *rooms = content->Find("rooms");
    Object *path = paths->ChildAt(0), *room = rooms->ChildAt(0);
    auto steps = Castle().Steps();
    // Steps count x from the left edge of the content, positions count from its middle: in a
    // content 1000 wide, x = 120 becomes -380.
    auto placeOf = [left = -content->Size().x / 2](const TrailStep& step) { return Vec2(left + float(step.x), float(step.y)); };
    for (const auto& step : steps) {
        // A step can need several others, with their ids joined by commas. An id that matches no
        // step draws no line.
        for (const std::string& before : Split(step->needPreIds, ','))
            if (auto from = std::ranges::find(steps, before, [](const auto& other) { return other->id; }); from != steps.end()) {
                Line* line = path->Copy(paths)->Get<Line>();
                line->SetPoints({placeOf(**from), placeOf(*step)});
                m_paths.push_back({before, step->id, line});
            }
        RewardCell* cell = room->Copy(rooms)->Get<RewardCell>();
        cell->Owner().SetLocalPosition(placeOf(*step));
        // One handler serves all three clicks, as ClickRoom asks for the state itself. The id is
        // captured by value because the loop variable is gone when the click comes.
        cell->take = cell->wait = cell->unlock = [this, id = step->id] { ClickRoom(id); };
        m_rooms.push_back(cell);
    }
    // The templates can go now that the last copy is made.
    path->Destroy();
    room->Destroy();
    content->Find("goal")->SetLocalPosition(placeOf(*steps.back()) + Vec2(kGoal, 0));
    Refresh();
    if (Object* next = NextRoom())
        m_list->SetOffset(m_list->Within(m_list->OffsetOf(*next)));
}

void CastleMap::Refresh() {
    constexpr Color kDark(0xE2, 0xBF, 0x8C), kLit(0xFF, 0xA8, 0x1E);
    auto steps = Castle().Steps();
    for (size_t i = 0; i < steps.size(); ++i)
        ShowRoom(*steps[i], *m_rooms[i]);
    auto isTaken = [&](const std::string& id) {
        return std::ranges::any_of(steps, [&](const auto& step) { return step->id == id && Castle().IsTaken(*step); });
    };
    for (const Path& path : m_paths)
        path.line->SetTint(isTaken(path.from) ? kLit : kDark);
    auto lit = std::ranges::count_if(steps, [](const auto& step) { return Castle().IsTaken(*step); });
    Owner().Find("count")->Get<Label>()->SetText(ToText(int(lit)) + "/" + ToText(int(steps.size())));
    Owner().Find("list/content/goal/icon")->Get<Image>()->SetPicture(Castle().GoalPicture());
    Owner().Find("list/content/goal/check")->SetActive(Castle().IsTrailDone());
}

void CastleMap::ShowRoom(const TrailStep& step, RewardCell& cell) {
    bool reachable = Castle().IsReachable(step);
    // The order of the cases matters: a taken step stays Taken whatever else holds, and CanStep
    // decides between Ready and Waiting for reachable ones alone.
    cell.Show(Trail::RewardsOf(step).at(0), Castle().IsTaken(step)                 ? RewardCell::Taken
                                            : !reachable                           ? RewardCell::Locked
                                            : Castle().CanStep()                   ? RewardCell::Ready
                                                                                   : RewardCell::Waiting);
}

// One that can't be reached yet leads to one that can.
void CastleMap::ClickRoom(const std::string& id) {
    if (!Castle().HasRun())
        return;
    auto steps = Castle().Steps();
    auto step = std::ranges::find(steps, id, [](const auto& other) { return other->id; });
    if (!Castle().IsReachable(**step))
        return LeadToNext();
    Castle().Choose(**step);
    TrailReward::Open(Castle());
}

Object* CastleMap::NextRoom() const {
    // Without a run the index is set past the end, so the check below answers null for that case
    // and for a trail with no step left.
    size_t next = Castle().HasRun() ? Castle().NextStep() : m_rooms.size();
    return next < m_rooms.size() ? &m_rooms[next]->Owner() : nullptr;
}

Object* CastleMap::ShowGoal() {
    Object* goal = Owner().Find("list/content/goal");
    // The exchange returns the old flag, so the list glides at the first call and later calls just
    // return the goal.
    if (!std::exchange(m_showsGoal, true))
        m_list->GlideTo(m_list->Within(m_list->OffsetOf(*goal)), 0.6f);
    return goal;
}

void CastleMap::LeadToNext() {
    Object* next = NextRoom();
    if (!next)
        return;
    m_list->GlideTo(m_list->Within(m_list->OffsetOf(*next)), 0.5f);
    PunchScale(next, 0.15f, 0.6f);
}
