// Where "Find" and "Show me" lead on an island.

#include <set>

#include "IslandVisit.h"
#include "engine/core/Lists.h"
#include "engine/widgets/Button.h"
#include "game/board/FellingItem.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/ThreeAlike.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaExcelData.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/LandTaskDialog.h"
#include "game/maps/island/OwnItems.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

namespace {

// Stages a board, asks IslandSources for a thing and checks which object it names. Of tells where
// the thing is to be had, Next what to do about it now, and the two differ when that place is of
// no use at the moment. Show hangs the arrow.
class IslandLeadTest : public IslandVisit {
protected:
    // The main tasks are dropped after arriving, so that no wish of the island's own turns a lead.
    // A test that needs one puts it in with Ask.
    void SetUp() override {
        IslandVisit::SetUp();
        Arrive(LandActivityInfo::Wide);
        data.Island()->mainTaskIds.clear();
    }
    static void Remove(std::initializer_list<const char*> kinds) {
        for (const char* id : kinds)
            Board().RemoveAllItemById(id);
        Frames(2);
    }
    static bool HasArrow(const Ref<Object>& thing) { return thing && thing->Find("jianTou"); }
    // The item id for what lies on the board, the name for other objects such as the signs of
    // clouds, and an empty text for null, so a lead to nowhere fails a comparison instead of
    // crashing.
    static std::string KindOf(Object* thing) { return !thing ? "" : PartOf<BaseItem>(thing) ? thing->Get<BaseItem>()->Info()->itemId : thing->Name(); }
    void Ask(int taskId, int type, int thing) {
        data.Island()->mainTaskIds = {std::make_shared<LandMainTaskState>(LandMainTaskState{taskId, 1, 0, type, thing})};
    }
};

}

TEST_F(IslandLeadTest, WhatSomebodyWaitsForIsMergedLastAndForStarsNever) {
    Remove({"5621", "5622", "5623"});
    Object* rock = Make("5653");
    Make("5622", 3);
    EXPECT_EQ(KindOf(IslandSources::Of("5623")), "5622");
    EXPECT_EQ(KindOf(IslandSources::Next("5623")), "5622");
    Make("5679");  // wants two of them
    Frames(30);
    EXPECT_EQ(KindOf(IslandSources::Of("5623")), "5622");
    // The visitor has a claim on two of the three, and the one left over makes no merge. Next
    // therefore turns to the rock, while Of still names where they lie.
    EXPECT_EQ(KindOf(IslandSources::Next("5623")), "5653");
    EXPECT_NE(KindOf(IslandSources::OfStars()), "5622");
    // The members of Work are pointers into the item's state, so the felling can be ended by hand
    // through a const reference, without waiting for it.
    const auto& work = rock->Get<FellingItem>()->Work();
    *work.state = FellingItem::Progress::Done;
    *work.drops = {"5621"};
    EXPECT_EQ(IslandSources::Of("5623"), rock) << "it is there already";
    // Six lie there now, and 6 - 2 = 4 are free. That would do for a merge of three, yet the rock
    // stays first.
    Make("5622", 3);
    EXPECT_EQ(IslandSources::Of("5623"), rock);
    // The seventh leaves 7 - 2 = 5 free, and with that the merge leads again.
    Make("5622");
    EXPECT_EQ(KindOf(IslandSources::Of("5623")), "5622") << "there is plenty";
}

// It went round the same three for ever.
TEST_F(IslandLeadTest, WhoWasLedToTheOnlyMergeInVainIsLedToMoreOfThem) {
    Remove({"5621", "5622", "5623", "5651", "5652", "5653", "5654"});
    Make("5622", 3);
    const auto lead = [] {
        Object* thing = IslandSources::Next("5623");
        IslandSources::Show(thing);
        Frames(60);
        return KindOf(thing);
    };
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(lead(), "5622") << "nothing gives any";
    // Counted from a fresh start: three rounds lead to the merge, the fourth to what can give
    // more, and the fifth is the first of the next three.
    ThreeAlike::BeginAnew();
    const auto& work = Make("5653")->Get<FellingItem>()->Work();
    for (const char* kind : {"5622", "5622", "5622", "5653", "5622"})
        EXPECT_EQ(lead(), kind);
    // Together with the last round of the loop these make three, so the turn of 5653 would come
    // next if it were idle.
    lead();
    lead();
    *work.state = FellingItem::Progress::Working;
    EXPECT_EQ(lead(), "5622") << "somebody is at work there";
    lead();
    lead();
    Make("5653");
    const auto& done = Make("5654")->Get<FellingItem>()->Work();
    *done.state = FellingItem::Progress::Done;
    *done.drops = {"5621"};
    EXPECT_EQ(lead(), "5654") << "some is ready there";
}

// There it gives what trees take stamina for.
TEST_F(IslandLeadTest, WhereNobodyAsksForFruitABushLeadsToWhatItGives) {
    Arrive(LandActivityInfo::Stars);
    Remove({"5601", "5602", "5670"});
    Object* bush = Make("5670");
    EXPECT_EQ(IslandSources::Next("5603"), bush);
    bush->Send("ClickPrefaItem");
    Frames(60);
    EXPECT_EQ(KindOf(IslandSources::Next("5603")), "5601");
}

// Who is led to a tree pays for it.
TEST_F(IslandLeadTest, EachThingNamesTheTreesThatGiveIt) {
    int named = 0;
    for (const auto& page : IslandFinds::GetTuJianList(OwnItems::home)) {
        const auto chain = ItemRows::GetComposeChain(page->itemId);
        // The search needs the chain in ascending order. In a chain of 5621, 5622 and 5623, the
        // pieces of 5622 are the first two, so a tree that gives just 5623 doesn't count for it.
        const std::set<std::string> pieces(chain.begin(), std::ranges::upper_bound(chain, page->itemId));  // and itself
        const auto givers = Split(ItemRows::GetItemInfoById(page->itemId)->dorpparent, ';');
        for (const char* tree : {"5651", "5652", "5653", "5654"}) {
            const auto steps = IsolaExcelData::isolaFelledList.All([=](const auto& step) { return step.itemId == ToInt(tree); });
            const bool gives = std::ranges::any_of(steps, [&](const auto& step) {
                return std::ranges::any_of(DropRows::DropAllItemType(step->dropId), [&](const auto& id) { return pieces.contains(id); });
            });
            // An equality, so a tree that is named without giving fails as much as one that gives
            // without being named.
            EXPECT_EQ(Holds(givers, tree), gives) << page->itemId << " from " << tree;
            named += gives;
        }
    }
    // If the tables came up empty, all the comparisons above would agree on false. The count keeps
    // that from passing.
    EXPECT_GT(named, 50);
}

TEST_F(IslandLeadTest, WhatIsBuiltIsNotMadeOnceMore) {
    const auto cell = Map().idleList.front()->localPos;
    // Puts up the site of a 5606 directly, so that the three 5605 made next are still there and
    // could be merged into a second one.
    Board().CreateComposeEvent(ItemRows::GetItemInfoById("5605"), ItemRows::GetItemInfoById("5606"), {cell}, 1, 0);
    Make("5605", 3);
    Object* site = Board().GetItemByLocal(cell);
    ASSERT_TRUE(site->Get<OrdinaryItem>()->Site());
    EXPECT_EQ(IslandSources::Of("5606"), site);
    EXPECT_EQ(IslandSources::Next("5606"), site);
    site->Get<OrdinaryItem>()->StartJianZao();
    EXPECT_EQ(IslandSources::Of("5606"), site);
    EXPECT_FALSE(IslandSources::Next("5606")) << "one can do something else meanwhile";
}

TEST_F(IslandLeadTest, WhatWaitsUnderCloudsLeadsToTheirSignAndToWhatOpensThem) {
    Remove({"5621", "5622", "5641", "5653", "5654"});
    Make("5621");  // with which nothing can be done
    // A lone 5621 can't be merged and the trees are gone, so what lies under the clouds is the way
    // left to a 5622.
    Object* sign = IslandSources::Of("5622");
    ASSERT_TRUE(KindOf(sign).starts_with("yun")) << KindOf(sign);
    IslandSources::Show(sign);
    EXPECT_TRUE(sign->Find("lockItem/jianTou"));
    EXPECT_TRUE(LooksOn()) << "no offer covers what was just shown";
    Frames(60);
    TakePicture("clouds");
    sign->At<Button>("lockItem").Click();
    Frames(270);
    TakePicture("asked");
    EXPECT_TRUE(HasArrow(IslandSources::Of("5613"))) << "for which they wait";
    Remove({"5670"});
    Make("5602", 3);
    EXPECT_EQ(KindOf(IslandSources::Next("5631")), "5602") << "which make what the clouds before the next bush ask for";
    // With a 5603 at hand the pieces for it are no longer needed, and the lead moves on to the
    // clouds that ask for it.
    Make("5603");
    EXPECT_EQ(KindOf(IslandSources::Next("5631")), "yun2") << "which can be cleared now";
    data.isolaStateInfo->openMapTypeList = {1, 2, 3, 4, 5, 6, 7, 8};
    Make("5666");  // opens no land when it is mended
    EXPECT_FALSE(IslandSources::Of("5631"));
}

TEST_F(IslandLeadTest, ShowMeLeadsToNothingWithoutStars) {
    for (Object* item : Board().GetMergeable())
        item->Send("DestroyItem");
    Remove({"5653", "5654"});  // which are used up as soon
    constexpr const char *kCoins = "1960", *kBombs = "5677";
    Make(kCoins, 3);
    Make(kBombs);  // the first that would be used up
    EXPECT_TRUE(LandTaskDialog::LeadOn());
    for (const char* id : {kCoins, kBombs})
        EXPECT_FALSE(std::ranges::any_of(Board().GetItemListById(id), HasArrow)) << id;
}

TEST_F(IslandLeadTest, ShowMeLeadsToWhoGetsAllThatTheyWishFor) {
    Remove({"5622"});
    Object* fisher = Make("5679");  // wants two of them
    Make("5622");
    Make("5601", 3);
    Frames(30);
    // One of the two wished for isn't enough, so the merge of three 5601 comes first. The second
    // 5622 fills the wish, and the visitor becomes the lead.
    EXPECT_EQ(KindOf(IslandSources::OfStars()), "5601");
    Make("5622");
    EXPECT_EQ(IslandSources::OfStars(), fisher);
}

TEST_F(IslandLeadTest, ABoulderWaitsForItsBomb) {
    Remove({"5651", "5652", "5653", "5654", "5670", "5677", "5678"});
    Object* tree = Make("5651");
    Object* boulder = Make("5678");
    // Compares the same two each time, while the tests below change nothing but the supply of
    // bombs.
    const auto soonest = [&] { return FellingItem::Soonest({tree, boulder}); };
    EXPECT_EQ(soonest(), tree) << "there are no bombs anywhere";
    const auto& work = Make("5677")->Get<FellingItem>()->Work();
    EXPECT_EQ(soonest(), boulder) << "which says where they are";
    *work.state = FellingItem::Progress::Working;
    *work.began = Clock::Now();
    *work.seconds = 60;
    EXPECT_EQ(soonest(), tree);
    Make("5676");
    EXPECT_EQ(soonest(), boulder);
}

TEST_F(IslandLeadTest, OnAFullIslandNobodyIsLedToAFullTree) {
    Object* tree = Make("5651");
    const auto& work = tree->Get<FellingItem>()->Work();
    *work.state = FellingItem::Progress::Done;
    *work.drops = {"5621"};
    // Fills the board to the last free cell, so that the drop waiting in the tree has nowhere to
    // go.
    while (Map().hasIdleTile())
        Board().CreateItemByPosition("5622", {});
    Frames(2);
    IslandSources::Show(tree);
    Frames(2);
    EXPECT_FALSE(HasArrow(tree));
    EXPECT_TRUE(std::ranges::any_of(Board().GetMergeable(), HasArrow)) << "a merge makes room";
}

TEST_F(IslandLeadTest, TheLineAtTheBottomHidesNothingThatItTellsOf) {
    const auto things = Board().Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; });
    Object* lowest = *std::ranges::min_element(things, {}, [](const Object* thing) { return thing->Position().y; });
    IslandSources::Show(lowest);
    Frames(60);
    TakePicture("lowest");
    const auto line = [] { return Scene::Find<MapSigns>()->CoveredByLine(View::ShownNow()); };
    // Without a visible line there would be nothing to be covered by, and the next check would
    // pass for no reason.
    ASSERT_GT(line().w, 0);
    EXPECT_FALSE(line().Holds(lowest->Position().XY()));
    const float there = View::ShownNow().y;
    Frames(10 * 60);
    EXPECT_GT(View::ShownNow().y, there) << "the view comes back to the land";
}

// "Mend it!" leads to what is missing, and so does a tap on what is broken.
TEST_F(IslandLeadTest, WhatIsBrokenLeadsToWhatItLacks) {
    constexpr int kMendTheBridge = 58;
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(3);
    Frames(100);
    Object* bridge = Board().GetItemByItemId("5665");
    bridge->Get<BaseItem>()->Tile()->limit = false;
    Ask(kMendTheBridge, LandMainTaskState::Repair, 5665);
    const auto asks = [=](const Ref<Object>& leads) {
        for (bool byCard : {true, false}) {
            // Both ways start without an arrow, since one left from the round before would pass
            // for a new one.
            if (auto arrow = leads->Find("jianTou"))
                arrow->Destroy();
            Frames(2);
            if (byCard) {
                LandTaskDialog::OpenFor(kMendTheBridge);
                Frames(30);
                Scene::Find("LandTaskDialog")->Send("ClickSearchBtn");
            } else
                bridge->Send("ClickPrefaItem");
            Frames(2);
            EXPECT_TRUE(HasArrow(leads)) << byCard;
            EXPECT_FALSE(HasArrow(bridge)) << byCard;
        }
    };
    // What mends the bridge isn't on the board yet, so the lead goes to the clouds. The 5673 made
    // further down takes their place.
    asks(Scene::Find("Grid/yun6/lockItem"));
    Frames(60);
    TakePicture("bridge");
    asks(Make("5673"));
}

// The wish itself says "Find": who taps there would be led away again.
TEST_F(IslandLeadTest, AWishMakesWayForWhatItHides) {
    Object* fisher = Make("5679");
    Frames(30);
    auto wish = fisher->Find("LandDNpcTaskTips");
    ASSERT_TRUE(wish);
    Object* hidden = Make("5601");
    Frames(90);
    const auto point = [=](Vec3 aside = {}) {
        hidden->SetPosition(wish->Find("view")->Position() + aside);
        hidden->Send("ShowJianTou", 3.f);
        Frames(2);
    };
    point();
    EXPECT_FALSE(wish->Active());
    Frames(60);
    TakePicture("wish");
    // Added up, the wish is still away after 2 + 60 + 240 = 302 frames and is back after 422.
    Frames(4 * 60);
    EXPECT_FALSE(wish->Active()) << "the finger is on its way";
    Frames(2 * 60);
    EXPECT_TRUE(wish->Active());
    point();
    // A tap on the visitor brings the wish back at once, without waiting as long as above.
    fisher->Send("ClickPrefaItem");
    EXPECT_TRUE(wish->Active());
    point({3, 0});
    EXPECT_TRUE(wish->Active()) << "it hides nothing there";
}
