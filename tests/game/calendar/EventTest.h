#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/Hooks.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"

// A player who is old enough for every event, and a calendar that is still empty.
class EventTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 12;
        player().tiLi = 3000;  // so much that none comes back by itself
        GameData::Instance().playInfo.Save();
        CommondInfo::activityDic.Clear();
    }
    void TearDown() override {
        CommondInfo::activityDic.Clear();
        Hooks::playerChanged();
        MapTest::TearDown();
    }
    // An event's run begins as if the server had announced it so many seconds ago, and whatever it shows has its turn.
    static void Announce(int entry, int64_t ago = 0, const std::string& param = "") {
        auto listed = std::make_shared<ActivityServerInfo>();
        listed->activity_number = entry;
        listed->scope = 1;
        listed->activity_time = ToText(Clock::Now() - ago);
        listed->activity_param = param;
        CommondInfo::activityDic[entry] = listed;
        PopupQueue::GreetAgain();
        TimedEvent::EachSecond();
    }
    static void Play(float seconds) { Frames(int(seconds * 60)); }
    static void TapOn(const std::string& path) {
        Object* widget = Scene::Find(path);
        ASSERT_NE(widget, nullptr) << path;
        Tap(widget->Position());
    }
    // Closes whatever shows itself, until nothing more comes.
    static void Quiet() {
        for (int seconds = 0; seconds < 5; ++seconds) {
            Play(1);
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Name() != "PrefabmainPanel")
                    part->Destroy();
        }
    }
    static void Close(const std::string& dialog) {
        if (Object* open = Scene::Find(dialog))
            open->Destroy();
        Frames(2);
    }
};
