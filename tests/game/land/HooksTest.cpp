/*
 * Hangs small functions on the hooks of trees, buildings, things and the board, then plays on the
 * map with the same messages that its things get, and compares what was heard with an expected
 * line of words. The fixture's `event` is the owner under which they are all hung, so it decides
 * how long they are heard. Note collects words and Heard hands them over and forgets them, so each
 * comparison covers what has happened since the last one, in its order. Short waits go through
 * Frames, long ones through Clock.
 */
#include "engine/core/Clock.h"
#include "game/board/Goods.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/KanFaItem.h"
#include "tests/game/play/MapTest.h"

namespace {
// An event that takes part in everything that happens on the main map, and writes down what it hears.
class HooksTest : public MapTest {
protected:
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static Object* Put(const std::string& itemId) {
        Object* item = Board().CreateItemByPosition(itemId, {});
        Frames(60);
        return item;
    }
    // The space follows each word, so an expected text ends with one too.
    void Note(const std::string& what) { heard += what + " "; }
    // Reading empties it: a second call in a row gives "", and a call whose result is dropped
    // throws away what was heard before the part that matters.
    std::string Heard() { return std::exchange(heard, ""); }

    std::unique_ptr<Living> event = std::make_unique<Living>();  // as long as it runs, it hears
    std::string heard;
};
}

TEST_F(HooksTest, FellingTellsEachStepInItsOrder) {
    // The list comes by reference and is replaced here, so chance has no say in the drops and the
    // texts below can be exact.
    KanFaItem::rolled.Add(event.get(), [this](const KanFaItem& tree, std::vector<std::string>& drops) {
        Note("rolled:" + std::to_string(tree.Row()->step));
        drops = {"320", "2110"};
    });
    ItemCreateManager::arrived.Add(event.get(), Came::Dropped, [this](const ItemInfo& info, Object*) { Note(info.itemId); });
    KanFaItem::stepDone.Add(event.get(), [this](const KanFaItem&) { Note("done"); });
    // `next` is what will stand in the cell once the last step is over; the final check finds this
    // 330 on the map.
    KanFaItem::usedUp.Add(event.get(), [this](const KanFaItem&, std::string& next) {
        Note("used");
        next = "330";
    });
    BaseItem::tiLiUsed.Add(event.get(), MapKind::Main, [this](BaseItem&, int stamina) { Note("on it:" + std::to_string(stamina)); });
    Hooks::tiLiSpent.Add(event.get(), MapKind::Main, [this](int stamina) { Note("spent:" + std::to_string(stamina)); });
    // CreateItemByPosition counts as Dropped too, so the first word heard is the tree's own id.
    Object* tree = Put("1250");
    EXPECT_EQ(Heard(), "1250 ");
    // Kept as text, because after the last step something else stands in the cell and the tree
    // can't be asked any more.
    const std::string cell = tree->Get<BaseItem>()->Tile()->localPos;
    auto work = [&](float seconds) {
        tree->Send("ClickCaiJi");
        Frames(int(60 * seconds));
    };

    work(1);
    EXPECT_EQ(Heard(), "spent:4 on it:4 ") << "it takes its time";
    // The drops are rolled when the work ends, but they reach the map only with the tap that
    // follows, so 320 and 2110 aren't heard yet.
    Frames(60 * 10);
    EXPECT_EQ(Heard(), "rolled:1 ");
    tree->Send("ClickPrefaItem");
    EXPECT_EQ(Heard(), "320 2110 done ");

    // Takes the time from step 2 alone. Step 3 keeps its own, which is why it gets 25 seconds
    // below where step 2 gets 3.
    KanFaItem::stepTime.Add(event.get(), [](const KanFaItem& tree, int& seconds) { seconds = tree.Row()->step == 2 ? 0 : seconds; });
    work(3);
    EXPECT_EQ(Heard(), "spent:4 on it:4 rolled:2 ") << "an event has done it at once";
    tree->Send("ClickPrefaItem");
    EXPECT_EQ(Heard(), "320 2110 done ");
    work(25);
    tree->Send("ClickPrefaItem");
    EXPECT_EQ(Heard(), "spent:4 on it:4 rolled:3 320 2110 done used ");
    EXPECT_EQ(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell)->itemId, "330");
}

TEST_F(HooksTest, WhatAnEventHasHungIntoATreeGoesWithIt) {
    KanFaItem::rolled.Add(event.get(), [](const KanFaItem&, std::vector<std::string>& drops) { drops = {"11231", "320"}; });
    Object* tree = Put("1250");
    tree->Send("ClickCaiJi");
    Frames(60 * 11);
    // Hung in after the roll and before the tap: 11231 is already in the tree by now, so it has to
    // be sorted out when the drops are handed out.
    Goods::isOutdated.Add(event.get(), [](const std::string& id) { return id == "11231"; });
    ItemCreateManager::arrived.Add(event.get(), Came::Dropped, [this](const ItemInfo& info, Object*) { Note(info.itemId); });
    tree->Send("ClickPrefaItem");
    EXPECT_EQ(Heard(), "320 ");
}

TEST_F(HooksTest, WhatIsEarnedOutlastsTheEventThatTakesItsThingsAway) {
    KanFaItem::rolled.Add(event.get(), [](const KanFaItem&, std::vector<std::string>& drops) { drops = {"320", "2030"}; });
    ItemCreateManager::arrived.Add(event.get(), Came::Dropped, [this](const ItemInfo& info, Object*) { Note(info.itemId); });
    // The 600 seconds are meant to see the work finished, the 1 second to leave it running. Both
    // must give the same two drops when the trove is taken away.
    for (int seconds : {1, 600}) {  // somebody works on it, or is done
        Object* trove = Put("20004");
        trove->Send("ClickCaiJi");
        Frames(60);
        Clock::Step(float(seconds));
        Frames(60);
        // Forgets the arrival of the trove itself, so that the next text holds just what its
        // removal gives.
        Heard();
        Board().removeItemByType("249");
        EXPECT_EQ(Heard(), "320 2030 ") << seconds;
        EXPECT_FALSE(Board().GetItemByItemType("249"));
    }

    const std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    // What is left in a box is kept by its cell, apart from the thing that stands there. 11802
    // gets no such entry, and so it's the one that goes.
    BoxModel::Instance().AddToBoxList(std::make_shared<BoxStateInfo>(BoxStateInfo{cell, "11801", {"320"}}));
    Board().CreateItemByIdLocal("11801", cell);
    Board().CreateItemByIdLocal("11802", GlobalManager::mainMapCtl().idleList[0]->localPos);
    Board().ChangeItemByType("250");
    EXPECT_TRUE(Board().GetItemByItemId("11801")) << "something is left in it";
    EXPECT_FALSE(Board().GetItemByItemId("11802"));

    const std::string other = GlobalManager::mainMapCtl().idleList[0]->localPos;
    BoxModel::Instance().AddToBoxList(std::make_shared<BoxStateInfo>(BoxStateInfo{other, "1730", {"320"}}));
    EXPECT_FALSE(Board().CreateItemByIdLocal("1730", other)->Get<BaseItem>()->CanMerge()) << "it would be lost";
    EXPECT_TRUE(Put("1730")->Get<BaseItem>()->CanMerge());
}

TEST_F(HooksTest, WhatIsNewIsToldOnceInItsLife) {
    ItemCreateManager::arrived.Add(event.get(), kNew, [this](const ItemInfo& info, Object*) { Note(info.itemId); });
    Put("2091");
    EXPECT_EQ(Heard(), "2091 ");
    // Loads the map again with 2091 still on it, which must not count as a second arrival.
    Enter();
    EXPECT_EQ(Heard(), "") << "after a start all of it is old";
    auto& map = GlobalManager::mainMapCtl();
    auto tile = map.idleList[0];
    tile->limit = true;
    Board().CreateItemByIdLocal("2092", tile->localPos);
    EXPECT_EQ(Heard(), "") << "what is locked isn't the player's yet";
    tile->limit = false;
    // The news held back at creation is told by this event, and the cell is already free by then.
    EventManager::dispatchEvent(EventType::OPENLOCKTILE, tile);
    EXPECT_EQ(Heard(), "2092 ");
}

TEST_F(HooksTest, WhatIsUnfinishedStaysSoWhenItBecomesSomethingElse) {
    ItemCreateManager::arrived.Add(event.get(), kNew, [this](const ItemInfo& info, Object*) { Note(info.itemId); });
    const std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    // Looks the site up by its cell each time, since a change of the thing can rename the entry or
    // remove it.
    auto site = [&] { return Board().Sites().GetBuildinfoByLocalPos(cell); };
    Board().Sites().CreateBuildInfo(*ItemRows::GetItemInfoById("1027"), cell);
    Object* changed = Board().ChangeItem(Board().CreateItemByIdLocal("1027", cell), "1037");
    ASSERT_TRUE(site());
    EXPECT_EQ(site()->itemId, "1037");
    EXPECT_EQ(Heard(), "");
    // 2091 isn't something to be built, so the entry goes and the arrival, silent until now, is
    // told.
    Board().ChangeItem(changed, "2091");
    EXPECT_FALSE(site());
    EXPECT_EQ(Heard(), "2091 ");
}

TEST_F(HooksTest, AnEventMarksWhatItWantsWhenItHasNews) {
    Object* item = Put("2091");
    EXPECT_EQ(item->Find("ItemMark"), nullptr);
    BaseItem::marks.Add(event.get(), MapKind::Main, [](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemId == "2091")
            pictures = {"itemIcon/2015", "itemIcon/2075"};
    });
    auto marked = [&] {
        // Marks are asked for anew on this event. That is also why they vanish after event.reset()
        // only when marked() runs once more.
        EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
        Frames(60);
        const auto& parts = item->Children();
        return std::count_if(parts.begin(), parts.end(), [](Object* part) { return part->Name() == "ItemMark"; });
    };
    EXPECT_EQ(marked(), 2);
    TakePicture("marks");
    event.reset();
    EXPECT_EQ(marked(), 0);
}

TEST_F(HooksTest, AnEventShortensBuilding) {
    ItemPrefaScript::buildTime.Add(event.get(), [](const ItemPrefaScript&, int& seconds) { seconds /= 10; });
    ItemCreateManager::arrived.Add(event.get(), Came::Built, [this](const ItemInfo& info, Object*) { Note("built " + info.itemId); });
    player().tiLi = 500;
    const std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    auto site = BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("859"), cell);
    Board().CreateItemByIdLocal("859", cell)->Send("StartJianZao");
    // The row's time divided by 10 in whole numbers: 1800 seconds give 180.
    EXPECT_EQ(site->leftTime, 180);
    EXPECT_EQ(Heard(), "");
    // One second more than is left; the frames after it let the site notice.
    Clock::Shift(181);
    Frames(60);
    EXPECT_EQ(Heard(), "built 859 ");
}
