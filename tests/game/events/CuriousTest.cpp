// A curious player opens every event and presses whatever lies on top, also while the event ends.
#include "EventTest.h"
#include "engine/core/Random.h"
#include "engine/widgets/Button.h"

namespace {
class CuriousTest : public EventTest {
protected:
    static void Press() {
        std::vector<Button*> buttons;
        for (Object* part : Scene::Find("Canvas")->Children())
            if (part->Name() != "PrefabmainPanel" && part->Active()) {
                // Each later active child of the canvas throws out what an earlier one offered, so
                // the buttons of the last one remain. If it has none, nothing is pressed and just
                // the frames pass.
                buttons.clear();
                Gather(*part, buttons);
            }
        if (!buttons.empty())
            buttons[size_t(Random::Range(0, int(buttons.size())))]->Click();
        Frames(20);
    }
    static void Gather(Object& part, std::vector<Button*>& buttons) {
        if (auto* button = part.Get<Button>())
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
        if (event->GetPlan().ids.empty())
            continue;
        int id = event->GetPlan().ids.front();
        Announce(id, 0, "0,1,5");
        CommondInfo::activityDic.Clear();
        if (!event->IsOpen())
            continue;
        for (int press = 0; press < 24; ++press) {
            // Presses 0, 8 and 16 ask for the page again, the last of them after the time has run
            // out at press 12.
            if (press % 8 == 0 && event->Open())
                Frames(30);
            if (press == 12)
                Clock::Shift(event->LeftTime() + 1);
            Press();
        }
        Quiet();
        Quiet();
        EXPECT_FALSE(event->HasRun()) << id;
        ++ended;
    }
    // Events that stay shut are skipped above, so without this count the test could pass with none
    // played.
    EXPECT_GT(ended, 20);
}
