/*
 * Plays an island with random taps and drags and checks after each round that what is remembered
 * of the cells agrees with what stands on the board. A round makes some touches and other acts,
 * runs the check, sometimes leaves and comes back for a second check, and then shifts the clock.
 * Each round begins with whatever the last one left on the board and in the saved state, so an
 * error can build up over several.
 */
#include "IslandPlayer.h"

namespace {

// Somebody who taps and drags at random, and whose game may end at any moment. SEED=3 tries other luck.
class FingersTest : public IslandPlayer {
protected:
    static Vec2 On(Cell cell) { return View::ToScreen(Grid::Centre(cell)); }
    // One of those that fit; mostly what the player can reach.
    static Cell Any(const std::function<bool(const MapTileInfo& cell)>& fits) {
        // A cell that does not fit still gets in about once in fifty, so drags that the game has
        // to refuse are tried as well.
        std::vector<Cell> cells;
        for (const auto& [key, cell] : Cells())
            if (fits(*cell) || Random::Range(0, 50) == 0)
                cells.push_back(Cell::Of(key));
        return cells.empty() ? Cell() : cells[size_t(Random::Range(0, int(cells.size())))];
    }
    static void Touch() {
        Cell from = Any([](const MapTileInfo& cell) { return !cell.limit && !cell.itemId.empty(); });
        std::string carried = Cells()[from.Key()]->itemId;
        // Half of the time the target has to hold the same item as the start, since two random
        // cells would seldom match.
        bool joins = Random::Range(0, 2);
        Cell to = Any([&](const MapTileInfo& cell) { return !cell.limit && (!joins || cell.itemId == carried); });
        View::Main()->Owner().SetPosition(Vec3(Grid::Centre(from).XY()));
        Frames(31);
        Input::Press(0, On(from));
        Frames(2);
        if (Random::Range(0, 2)) {
            // The finger goes a quarter, half, three quarters and all of the way, with a frame for
            // each, so the game sees a drag and not a jump.
            for (int step = 1; step <= 4; ++step) {
                Input::Move(0, On(from) + (On(to) - On(from)) * (float(step) / 4));
                Frames(1);
            }
            Frames(2);
        }
        if (Random::Range(0, 20))
            Input::Release(0);
        else
            Input::Cancel(0);  // a call comes in
        Frames(Random::Range(1, 60));
    }
    void GoHomeAndBack() {
        Ledger before = Everything();
        Scene::Load("MainScene");
        Frames(Random::Range(1, 90));
        Land();
        Ledger after = Everything();
        for (const auto& [item, count] : before)
            if (item != "stars") {
                // With 3 before, 1 after and 2 more chests, 1 + 2 still covers the 3.
                auto change = ItemRows::GetChangeInfo(item);  // what somebody asked for who has left since becomes a chest
                int changed = change ? after[change->nItemId] - before[change->nItemId] : 0;
                EXPECT_GE(after[item] + changed, count) << item << " is gone";
            }
    }
    // What is remembered of a cell belongs to what stands there, and what is free is known to be so.
    void Check() {
        GameMapInfoManager& map = GlobalManager::isolaMapCtl();
        // Every free cell must be on the idle list and the sizes must agree, so a stale or doubled
        // entry shows too.
        size_t free = 0;
        for (const auto& [key, cell] : Cells()) {
            EXPECT_EQ(cell->localPos, key);
            Object* item = Board().GetItemByLocal(key);
            EXPECT_EQ(bool(item), !cell->itemId.empty()) << key << " " << cell->itemId;
            if (item) {
                EXPECT_EQ(item->Get<BaseItem>()->Tile(), cell) << key;
            }
            if (cell->Empty() && !cell->limit && cell->IsOpen()) {
                ++free;
                EXPECT_GE(map.IsInIdleList(key), 0) << key;
            }
        }
        EXPECT_EQ(map.idleList.size(), free);
        auto has = [&](const std::string& cell, const char* what) {
            auto tile = map.GetMapTileInfoByLocal(cell);
            EXPECT_TRUE(tile && !tile->itemId.empty()) << what << " on " << cell;
            return tile ? tile->itemId : "";
        };
        std::set<std::string> felled;
        for (const auto& info : Info().felledStateList) {
            EXPECT_EQ(has(info->localplace, "felling"), ToText(info->itemId));
            EXPECT_TRUE(felled.insert(info->localplace).second);
        }
        for (const auto& info : Info().boxList)
            has(info->localPos, "chest");
        for (const auto& info : Info().buildList)
            has(info->localPos, "site");
        for (const auto& info : Info().dropInfoList)
            has(info->localPos, "drops");
        for (const auto& info : Info().tiLiItemInfos)
            has(info->localpos, "spring");
    }
};

}

TEST_F(FingersTest, WhateverTheyTouchTheIslandStaysWhole) {
    for (Run run : kOfEachKind) {
        SCOPED_TRACE(run.island);
        Visit(run);
        Info().tiLiNum = 5000;
        for (int round = 0; round < 20 && !HasFailure(); ++round) {
            for (int touch = Random::Range(1, 15); touch > 0; --touch)
                Touch();
            for (int acts = Random::Range(0, 10); acts > 0; --acts)
                Act();
            Check();
            // Of six outcomes 0 goes home, 1 returns and the other four stay.
            if (int luck = Random::Range(0, 6); luck < 2) {
                Input::Reset();
                if (luck)
                    Return();
                else
                    GoHomeAndBack();
                Check();
            }
            // The clock may also go back, by more than an hour, and the next round has to bear it.
            Clock::Shift(Random::Range(-4000, 9000));
        }
    }
}
