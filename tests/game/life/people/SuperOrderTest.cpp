/*
 * Takes one offer from refusal through acceptance to expiry. The first three announcements of 108
 * each break a single condition, so a refusal has one cause; the fourth meets all of them and
 * opens the offer. The later steps need that open run.
 */
#include "game/life/people/SuperOrder.h"

#include "game/events/stars/StarEvent.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class SuperOrderTest : public EventTest {
protected:
    static void OrdersGiveStars() {
        for (int entry : {101, 102, 103})
            Announce(entry, 10 * 86400);
        Announce(106);
        ASSERT_TRUE(Stars().IsOpen());
    }
    static StarEvent& Stars() { return StarEvent::Of(StarEvent::Order); }
    static SuperOrder& King() { return SuperOrder::Instance(); }
};
}

TEST_F(SuperOrderTest, TheKingInvitesWhoHasMuchWhileOrdersGiveStars) {
    auto& bag = GameData::Instance().bagDic;
    bag["860"] = 1000;
    Announce(108);
    EXPECT_FALSE(King().IsOpen()) << "orders give no stars";
    OrdersGiveStars();
    bag["860"] = 999;
    Announce(108);
    EXPECT_FALSE(King().IsOpen()) << "too little";
    bag["860"] = 1000;
    Announce(108, 84600);
    EXPECT_FALSE(King().IsOpen()) << "too late";
    Announce(108, 84500);
    ASSERT_TRUE(King().IsOpen());
    Quiet();
    // 1200 beats both the 300 of "1000" and the 1000 still held of "860", so the tap takes 200
    // from "930".
    bag["930"] = 1200;  // he is offered that of which there is most
    bag["1000"] = 300;
    TapOn("PrefabmainPanel/activitynode/superOrderBtn");
    Play(1);
    int energy = player().nengLiang, stars = Stars().run->starNum, level = Stars().run->nowLevel;
    TapOn("SuperOrder/view/btn");
    EXPECT_EQ(bag.Get("930"), 1000);
    EXPECT_EQ(player().nengLiang, energy + 500);
    // Either sign will do, since a level gained may leave starNum as it was.
    EXPECT_TRUE(Stars().run->starNum != stars || Stars().run->nowLevel > level);
    Close("SuperOrder");
    Clock::Shift(1901);
    TimedEvent::EachSecond();
    EXPECT_FALSE(King().HasRun());
}
