// Whoever stands on the map while an event runs stands in nobody's way.
#include "EventTest.h"
#include "engine/draw/DrawOrder.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "game/calendar/EventFigure.h"
#include "game/land/ItemCreateManager.h"

namespace {
// Checks, event by event, that the figure which stands for it blocks no cell that a player needs.
// For each one the test announces the event, moves the view onto the figure, fills the free cells
// around it with things and asks which cells a finger would miss. If the figure has a wish, that
// must also be drawn above a friend who stands just below it. Then the clock is shifted past the
// event's end before the next one is announced.
class FigureTest : public EventTest {
protected:
    // Puts something on every free cell around it, and tells where a finger would have the figure in hand instead.
    static std::string TakenBy(const Object& figure) {
        // Gathers the keys of the lost cells, each after a space, so an empty text means that the
        // figure takes none.
        std::string taken;
        std::vector<Object*> things;
        constexpr float kAround = 4;
        auto& board = *ItemCreateManager::Instance();
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (tile->Empty() && !tile->limit && (Grid::Centre(Cell::Of(key)) - figure.Position()).XY().Length() < kAround)
                things.push_back(board.CreateItemByIdLocal("1900", key));
        Frames(2);
        auto covers = [](const Button* button, Vec3 place) { return button->Owner().Box().Holds(button->Owner().ToLocal(place)); };
        // Goes through all open cells, not just those that were filled. The figure's buttons are
        // compared by their boxes as well, since Topmost yields a collider alone.
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            const Vec3 stand = Grid::Stand(Cell::Of(key));
            const Collider* top = Collider::Topmost(stand);
            const auto buttons = figure.AllDown<Button>();
            if ((top && &top->Owner() == &figure) || std::ranges::any_of(buttons, [&](const Button* button) { return covers(button, stand); }))
                taken += " " + key;
        }
        for (Object* thing : things)
            thing->Send("DestroyItem");
        return taken;
    }
    // A friend on the free cell that is nearest below it
    static Object* PutBefore(const Object& wish) {
        // Distances count from 0.8 below the wish, not from the wish itself.
        const Vec3 feet = wish.Position() - Vec3(0, 0.8f);
        std::string nearest;
        float least = 1e9f;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (float away = (Grid::Centre(Cell::Of(key)) - feet).XY().Length(); tile->Empty() && !tile->limit && away < least) {
                least = away;
                nearest = key;
            }
        return ItemCreateManager::Instance()->CreateItemByIdLocal("10", nearest);
    }
};
}

TEST_F(FigureTest, LeavesEveryCellToItsItem) {
    int figures = 0;
    for (TimedEvent* event : TimedEvent::All()) {
        if (event->GetPlan().figure.empty() || event->GetPlan().ids.empty())
            continue;
        SCOPED_TRACE(event->GetPlan().figure);
        Announce(event->GetPlan().ids.front(), 0, "0,1,5");
        CommondInfo::activityDic.Clear();
        Quiet();
        const EventFigure* figure = EventFigure::Of(*event);
        if (!figure)  // the airship over the lake
            continue;
        ++figures;
        View::Main()->Owner().SetPosition({figure->Owner().Position().x, figure->Owner().Position().y, 0});
        EXPECT_EQ(TakenBy(figure->Owner()), "");
        if (auto wish = figure->Owner().Find("tips")) {
            Object* friendBefore = PutBefore(*wish);
            wish->SetActive(true);
            Frames(60);
            EXPECT_TRUE(DrawOrder::Above(*wish->Get<Visual>(), friendBefore->At<Visual>("role")));
            TakePicture(event->GetPlan().figure);
            friendBefore->Send("DestroyItem");
        }
        // One second more than is left, so the event is over.
        Clock::Shift(event->LeftTime() + 1);
        Quiet();
    }
    // Keeps the test from passing when the loop has skipped everything: at least 11 figures must
    // have been met.
    EXPECT_GT(figures, 10);
}
