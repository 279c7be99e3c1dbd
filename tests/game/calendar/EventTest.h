#pragma once

#include <algorithm>
#include <functional>

#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/TimedEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"

// Nobody has played anything yet: the next run may begin at the same moment.
inline void ForgetRuns() {
    for (SaveSlot* slot : SaveSlot::All())
        if (slot->Key() == "eventMemory")
            slot->OnNeverMet();
}

// A player old enough for every event, whom nobody invites to follow the game, and a calendar that is still empty.
class EventTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 12;
        player().isopenFollow = true;
        player().tiLi = 3000;  // so much that none comes back by itself
        GameData::Instance().playInfo.Save();
    }
    // An event's run begins as if the server had announced it so many seconds ago, and whatever it shows has its turn.
    static void Announce(int entry, int64_t ago = 0, const std::string& param = "") {
        auto listed = std::make_shared<ActivityServerInfo>();
        listed->activity_number = entry;
        listed->scope = 1;
        listed->activity_time = ToText(Clock::Now() - ago);
        listed->activity_param = param;
        CommondInfo::activityDic[entry] = listed;
        ForgetRuns();
        PopupQueue::GreetAgain();
        TimedEvent::EachSecond();
    }
    // What is announced begins once more.
    static void BeginAgain(SaveSlot& run) {
        run.OnNeverMet();
        ForgetRuns();
        TimedEvent::EachSecond();
    }
    static void Play(float seconds) { Frames(int(seconds * 60)); }
    static void TapOn(const std::string& path) {
        auto widget = Scene::Find(path);
        ASSERT_NE(widget, nullptr) << path;
        Tap(widget->Position());
    }
    // A quick hand does so four times a second.
    static void TapQuicklyOn(const std::string& path) {
        auto widget = Scene::Find(path);
        ASSERT_NE(widget, nullptr) << path;
        TapAgain(widget->Position());
        Play(0.19f);
    }
    static void Drag(Vec3 from, Vec3 to) {
        Input::Press(0, View::ToScreen(from));
        Frames(2);
        for (float part : {0.4f, 0.8f, 1.f}) {
            Input::Move(0, View::ToScreen(from + (to - from) * part));
            Frames(2);
        }
        Input::Release(0);
        Frames(2);
    }
    // Its time runs out while its dialog is open, and a gift that was earned comes once.
    static void EndUnderOpenDialog(TimedEvent& event, const ItemReawrdInfo& gift) {
        Quiet();
        Ledger before = Owned();
        event.Open();
        Play(1);
        Clock::Shift(event.LeftTime() + 1);
        Play(3);
        Quiet();
        EXPECT_FALSE(event.HasRun());
        EXPECT_EQ(Owned()[ToText(gift.itemId)] - before[ToText(gift.itemId)], gift.itemNum);
    }
    // Closes whatever shows itself, until nothing more comes. Who plays on and on sees all that waits.
    static void Quiet(bool playsOn = false) {
        for (int seconds = 0; seconds < 8; ++seconds) {
            if (playsOn)
                PopupQueue::GreetAgain();
            Play(1);
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Name() != "PrefabmainPanel")
                    part->Destroy();
        }
    }
    // Where an arrow points, once it has gone from where it was before; "" for nowhere.
    static std::string LeadsTo(const std::function<void()>& lead) {
        constexpr float kArrowStays = 5;
        auto* board = ItemCreateManager::Instance();
        Play(kArrowStays);
        lead();
        Play(2);
        const auto shown = board->Where([](const MapTileInfo&, const ItemInfo&) { return true; });
        const auto below = std::ranges::find_if(shown, [](const Object* thing) { return bool(thing->Find("jianTou")); });
        return below == shown.end() ? "" : (*below)->Get<BaseItem>()->Info()->itemId;
    }
    static void Close(const std::string& dialog) {
        if (auto open = Scene::Find(dialog))
            open->Destroy();
        Frames(2);
    }
};
