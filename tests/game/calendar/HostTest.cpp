// What those who keep an event's world say to whoever comes in.
#include "engine/core/Lists.h"
#include "engine/draw/Label.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Host.h"
#include "game/core/Texts.h"
#include "tests/game/calendar/EventTest.h"

using HostTest = EventTest;

// A gift goes before all complaints, and nobody complains when it is over.
TEST_F(HostTest, GreetsByWhatWaits) {
    struct { int event, hello, gift, end; } const kHosts[] = {{29, 98118, 150151, 150152}, {36, 98103, 150161, 0}};  // who has caught all fish leaves with the gifts
    for (const auto& c : kHosts) {
        SCOPED_TRACE(c.event);
        Announce(c.event);
        Quiet();
        auto& event = *TimedEvent::Of(c.event);
        auto& track = dynamic_cast<GiftTrack&>(event);
        auto greeting = [&] {
            event.Open();
            Play(1.5f);
            std::string said = Scene::Find<Host>()->Owner().Find("said/text")->Get<Label>()->GetText();
            TakePicture("host" + ToText(c.event));
            Quiet();
            return said;
        };
        EXPECT_EQ(greeting(), Texts::Of(c.hello));
        track.AddPoints(track.Gifts().back().needed);
        EXPECT_EQ(greeting(), Texts::Of(c.gift));
        for (const auto& gift : event.HasRun() ? track.Gifts() : std::vector<GiftTrack::Gift>())
            track.Take(gift);
        if (!c.end)
            continue;
        EXPECT_EQ(greeting(), Texts::Of(c.hello));
        Clock::Shift(event.LeftTime());
        EXPECT_EQ(greeting(), Texts::Of(c.end));
    }
}
