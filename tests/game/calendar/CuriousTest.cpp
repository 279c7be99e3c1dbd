// A curious player opens every event and presses whatever lies on top, also while the event ends.
#include "EventTest.h"
#include "engine/core/Random.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseItem.h"
#include "game/land/ItemCreateManager.h"

namespace {
class CuriousTest : public EventTest {
protected:
    // False for one that the calendar doesn't open, or not now.
    bool Begin(const TimedEvent& event) {
        // Without an id there is nothing to announce, and front() needs at least one.
        if (event.GetPlan().ids.empty())
            return false;
        // Announce has already let the event begin by the time the list is cleared. With the list
        // empty, nothing in it can start another run once this one has ended.
        Announce(event.GetPlan().ids.front(), 0, "0,1,5");
        CommondInfo::activityDic.Clear();
        return event.IsOpen();
    }
    static void Press() {
        std::vector<Button*> buttons;
        // The list is emptied for each active part, so what remains belongs to the last one, which
        // lies on top. If that one has no buttons, nothing is pressed, even if there are some
        // below it.
        for (Object* part : Scene::Find("Canvas")->Children())
            if (part->Name() != "PrefabmainPanel" && part->Active()) {
                buttons.clear();
                Gather(*part, buttons);
            }
        if (!buttons.empty())
            buttons[size_t(Random::Range(0, int(buttons.size())))]->Click();
        Frames(20);
    }
    // Looks at the part itself and then down through its active children. A hidden child hides all
    // that is below it, so only buttons that a player could see are gathered.
    static void Gather(Object& part, std::vector<Button*>& buttons) {
        if (auto button = part.Get<Button>())
            buttons.push_back(button);
        for (Object* child : part.Children())
            if (child->Active())
                Gather(*child, buttons);
    }
};
}

TEST_F(CuriousTest, EveryEventEndsWhateverIsPressed) {
    int ended = 0;
    for (TimedEvent* event : TimedEvent::All()) {
        if (!Begin(*event))
            continue;
        // The dialog is opened at presses 0, 8 and 16, and time runs out just before press 12. So
        // half of the presses hit a running event and half an ended one, and the last opening is
        // tried after the end.
        for (int press = 0; press < 24; ++press) {
            if (press % 8 == 0 && event->Open())
                Frames(30);
            if (press == 12)
                Clock::Shift(event->LeftTime() + 1);
            Press();
        }
        Quiet();
        Quiet();
        EXPECT_FALSE(event->HasRun()) << event->GetPlan().dialog;
        ++ended;
    }
    EXPECT_GT(ended, 20);
}

// The run ends while its player is on another map, or while the game isn't there at all; its dialog was open when they left.
TEST_F(CuriousTest, EveryEventEndsWhereverItsPlayerIs) {
    // Counted before anything is started again, to notice if a new start registers the events
    // twice.
    const size_t events = TimedEvent::All().size();
    for (bool killed : {false, true})
        for (TimedEvent* event : TimedEvent::All()) {
            SCOPED_TRACE(event->GetPlan().dialog);
            if (!Begin(*event))
                continue;
            for (int press = 0; press < 6; ++press) {
                if (press % 3 == 0 && event->Open())
                    Frames(30);
                Press();
            }
            event->Open();
            Frames(10);
            if (!killed) {
                Scene::Load("ZoomScene");
                Frames(70);
            }
            // Time passes the end only after the map was left, so the run has to be cleared up on
            // the way back: by a new start if the game was killed, by loading the map otherwise.
            Clock::Shift(event->LeftTime() + 1);
            if (killed)
                Enter();
            else
                Scene::Load("MainScene");
            ASSERT_EQ(TimedEvent::All().size(), events) << "a new start makes no second one";
            Quiet();
            PopupQueue::GreetAgain();
            Quiet();
            Quiet();
            EXPECT_FALSE(event->HasRun());
            const auto& plan = event->GetPlan();
            EXPECT_TRUE(plan.figure.empty() || !Scene::Find("itemParent/" + plan.figure));
            for (const auto& families : {plan.removed, plan.changed})
                for (const char* family : families)
                    for (Object* item : ItemCreateManager::Instance()->GetItemListByItemType(family))
                        ADD_FAILURE() << item->Get<BaseItem>()->Info()->itemId << " was left behind";
        }
}
