/*
 * Opens three islands part by part and checks from above that nothing lying on open land is
 * hidden.
 */
#include "IslandPlayer.h"
#include "game/maps/island/IsolaMapData.h"
#include "tests/game/play/FromAbove.h"

namespace {
class IslandSeenTest : public IslandPlayer {
protected:
    void SetUp() override {
        // The size is set before the base class's SetUp, so that whatever it creates already finds
        // it.
        width = FromAbove::width, height = FromAbove::height;
        IslandPlayer::SetUp();
    }
};
}

// They have something tall whose feet stand in clouds, right beside land that opens early.
TEST_F(IslandSeenTest, WhatLiesOnOpenLandIsSeen) {
    for (Run run : {Run{303, LandActivityInfo::Stars}, {503, LandActivityInfo::Costumes}, {709, LandActivityInfo::Wide}}) {
        SCOPED_TRACE(run.island);
        Visit(run);
        const FromAbove above;
        EXPECT_EQ(above.Hidden(), "") << "on arrival";
        int opened = 0;
        for (const auto& [part, cells] : IsolaMapData::Of(run.island))
            if (part > 0 && !IslandCells::MaptypeIsOpen(part)) {
                Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
                // The look from above is taken after the third opened part, the sixth and so on.
                if (++opened % 3 == 0) {
                    EXPECT_EQ(above.Hidden(), "") << "with part " << part;
                }
            }
    }
}
