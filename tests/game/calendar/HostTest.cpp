// What those who keep an event's world say to whoever comes in.
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Host.h"
#include "game/calendar/Trail.h"
#include "game/core/Texts.h"
#include "tests/game/calendar/EventTest.h"

using HostTest = EventTest;

// A gift goes before all complaints, and nobody complains when it is over.
TEST_F(HostTest, GreetsByWhatWaits) {
    // Who has caught all fish leaves with the gifts.
    struct { int event, gift, end; } const kHosts[] = {{29, 150151, 150152}, {36, 150161, 0}};
    for (const auto& c : kHosts) {
        SCOPED_TRACE(c.event);
        Announce(c.event);
        Quiet();
        auto& event = *TimedEvent::Of(c.event);
        auto& track = dynamic_cast<GiftTrack&>(event);
        std::string hello;
        auto greeting = [&] {
            event.Open();
            Play(1.5f);
            hello = Texts::Of(ToInt(Split(Scene::Find<Host>()->says, ' ').front()));
            std::string said = Scene::Find<Host>()->At<Label>("said/text").GetText();
            TakePicture("host" + ToText(c.event));
            Quiet();
            return said;
        };
        EXPECT_EQ(greeting(), hello);
        track.AddPoints(track.Gifts().back().needed);
        EXPECT_EQ(greeting(), Texts::Of(c.gift));
        for (const auto& gift : event.HasRun() ? track.Gifts() : std::vector<GiftTrack::Gift>())
            track.Take(gift);
        if (!c.end)
            continue;
        EXPECT_EQ(greeting(), hello);
        Clock::Shift(event.LeftTime());
        EXPECT_EQ(greeting(), Texts::Of(c.end));
    }
}

// Nobody is asked to play on when the time runs out before their eyes.
TEST_F(HostTest, SaysWhenItIsOver) {
    for (int event : {29, 44}) {
        SCOPED_TRACE(event);
        Announce(event);
        Quiet();
        auto& track = dynamic_cast<GiftTrack&>(*TimedEvent::Of(event));
        track.AddPoints(track.Gifts().front().needed);
        TimedEvent::Of(event)->Open();
        Play(6);
        auto said = [] { return Scene::Find<Host>()->At<Label>("said/text").GetText(); };
        EXPECT_EQ(said(), Texts::Of(Scene::Find<Host>()->rests)) << "as long as there is something to do";
        Clock::Shift(TimedEvent::Of(event)->LeftTime());
        Play(8);
        EXPECT_EQ(said(), Texts::Of(event == 29 ? 150151 : 150173)) << "a gift waits";
        Quiet();
    }
}

// Roses bring gifts, but what he thanks for is the light on the way to his castle.
TEST_F(HostTest, ThePrinceThanksForTheLampsThatWereLit) {
    constexpr int kPrince = 35, kDark = 99177, kLight = 150160;
    Announce(kPrince);
    Quiet();
    auto& event = *TimedEvent::Of(kPrince);
    auto& track = dynamic_cast<GiftTrack&>(event);
    track.AddPoints(track.Gifts().front().needed);
    track.Take(track.Gifts().front());
    Clock::Shift(event.LeftTime());
    event.Open();
    Play(1.5f);
    Host* host = &*Scene::Find<Host>();
    auto said = [&] { return host->At<Label>("said/text").GetText(); };
    EXPECT_EQ(said(), Texts::Of(kDark));
    auto& way = dynamic_cast<Trail&>(event);
    way.AddTickets(Trail::PriceOf(*way.Steps().front()));
    way.Step();
    host->ClickHost();
    EXPECT_EQ(said(), Texts::Of(kLight));
}
