// Who comes once a day wants to play, whatever has begun meanwhile.
#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/ui/HelpPages.h"

using PeaceTest = EventTest;

TEST_F(PeaceTest, EachDayGreetsItsPlayerWithTwoThingsAtMost) {
    player().playerLevel = 20;
    player().storyList.push_back(190);
    GameData::Instance().playInfo.Save();
    PlannedCalendar calendar{kNoon};
    int greeted = 0;
    for (int day = 1; day <= 60; ++day) {
        Clock::Shift(86400);
        calendar.Announce();
        Enter();
        std::vector<std::string> shown;
        for (int seconds = 0; seconds < 15; ++seconds) {
            Play(1);
            std::vector<Object*> parts = Scene::Find("Canvas")->Children();  // the list changes while they go
            for (Object* part : parts) {
                if (part->Name() == "PrefabmainPanel")
                    continue;
                if (part->Get<BaseDialog>() && !part->Get<HelpPages>())  // a story and pages belong to the dialog after them
                    shown.push_back(part->Name());
                part->Destroy();
            }
        }
        EXPECT_LE(shown.size(), 2u) << "day " << day << ": " << Join(shown, " ");
        greeted += !shown.empty();
    }
    EXPECT_GT(greeted, 40);
}
