/*
 * Shows that an exception in one item or one side button doesn't spoil the rest of the map. Both
 * throwers are registered at start-up and obey one flag: the map is first built with it off, then
 * entered again with it on, and compared.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "game/board/BaseMoveCtl.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"

namespace {
using FaultsTest = MapTest;

bool s_fails = false;
void MayFail() {
    if (s_fails)
        throw std::runtime_error("as its author never saw it");
}

class FailingItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override {
        // Throws before the base class has done its part, so a failing item gets nothing from this
        // update.
        MayFail();
        ItemPrefaScript::updateItemSprite(tileInfo);
    }
};
}
COMPONENT(FailingItem, ItemPrefaScript);

constexpr const char* kFails = "60";
static const bool s_class = ItemCreateManager::items.OfIds({kFails}, Use<FailingItem>);
static const bool s_button = SideButtons::Add({"btns", 0, "none", [] {
    MayFail();
    return false;
}});

TEST_F(FaultsTest, WhatFailsTakesNothingElseWithIt) {
    RecordProperty("throws", "meant");
    player().playerLevel = 5;
    GameData::Instance().playInfo.Save();
    auto board = [] { return ItemCreateManager::Instance(); };
    ASSERT_TRUE(board()->CreateItemByPosition(kFails, {}));
    Frames(60);
    // Counted while all still works, as the measure for the map that is entered with failures.
    const int items = board()->Count();
    s_fails = true;
    Enter();
    EXPECT_EQ(board()->Count(), items) << "the map is whole";
    Object* item = board()->GetItemByItemId(kFails);
    ASSERT_TRUE(item);
    EXPECT_EQ(item->Get<BaseItem>()->Info()->itemId, kFails) << "it stands there as a plain one";
    EXPECT_TRUE(Scene::Find("btns")->Find("SetBtn")) << "the buttons after it are there, too";
    s_fails = false;
}
