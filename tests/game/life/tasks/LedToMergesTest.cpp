// Some kinds lie about on a made-up land, three of one at least, and somebody asks "Find" again and again. At first they may only look,
// and then they do what its arrow and the line below say.
//     LANDS=4000 SEED=3 build/game_tests --gtest_filter='LedToMergesTest.*'
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ThreeAlike.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/tasks/Ways.h"
#include "game/ui/Rewards.h"
#include "tests/Setting.h"
#include "tests/game/play/MapTest.h"

namespace {
// Plays somebody who follows Find: a land is cleared, strewn with things and then asked for help
// until a merge comes about. OpenLands has to come first, because Clear and Scatter work on the
// land as it stands after Enter.
class LedToMergesTest : public MapTest {
protected:
    static ItemCreateManager& Land() { return *ItemCreateManager::Instance(); }
    static Cell CellOf(const Object* thing) { return Cell::Of(thing->Get<BaseItem>()->Tile()->localPos); }

    // Nobody has anything to tell there.
    static void OpenLands(int count) {
        player().openMapTypeList.clear();
        for (int land = 1; land <= count; ++land)
            player().openMapTypeList.push_back(land);
        for (const auto& line : StoryRows::listStory())
            player().storyList.push_back(line->id);
        GameData::Instance().playInfo.Save();
        Enter();
        Frames(60);
    }
    static void Clear() {
        // Things on tiles with a limit stay where they are. The two frames after it let the others
        // go before anybody counts the idle tiles.
        for (Object* item : Land().Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
            item->Send("DestroyItem");
        Frames(2);
    }
    static void Scatter(const std::string& itemId, int count) {
        // A reference, so that each turn draws from the tiles that are idle by then. Whoever asks
        // for more than there is room for just fills the land. The upper end of Random::Range is
        // left out: with 3 idle tiles the index is 0, 1 or 2.
        const auto& free = Land().Map().idleList;
        for (int i = 0; i < count && !free.empty(); ++i)
            Land().CreateItemByIdLocal(itemId, free[size_t(Random::Range(0, int(free.size())))]->localPos);
    }

    // With which it goes: those that they see, or to which an arrow has led; the nearest first
    std::vector<Object*> LikesKnown(Object* thing) const {
        const std::string& kind = thing->Get<BaseItem>()->Info()->itemId;
        // A wildcard isn't matched with its own kind but with m_home, so a wildcard under the
        // arrow can still complete a pair of these.
        auto likes = Land().GetObjsWithOutSelf(kind == ItemIds::wildcard ? m_home : kind, thing);
        std::erase_if(likes, [&](Object* like) { return !InSight::OnScreen(like->Position()) && !Holds(m_found, Ref<Object>(like)); });
        std::ranges::sort(likes, {}, [&](const Object* like) { return (like->Position() - thing->Position()).Length(); });
        return likes;
    }
    // Puts it onto two side by side, or onto the nearest one. Whether it merges
    static bool PutOnto(const std::vector<Object*>& likes, BaseMoveCtl& thing) {
        // Side by side means one step along one axis: (3,4) and (3,5) give 0 + 1 = 1, while (4,5)
        // is 2 away from (3,4). A thing compared with itself gives 0, so it is never its own
        // neighbour.
        const auto isOfTwo = [&](const Object* like) {
            return std::ranges::any_of(likes, [a = CellOf(like)](const Object* other) {
                const Cell b = CellOf(other);
                return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1;
            });
        };
        // The likes come sorted, so this is the nearest one that has a neighbour. They must not be
        // empty, as front() is taken when no two lie together; CountFinds looks at that first.
        const auto pair = std::ranges::find_if(likes, isOfTwo);
        const Cell to = CellOf(pair == likes.end() ? likes.front() : *pair);
        // Where MergesWith already names something for that cell, the thing isn't carried at all.
        return !thing.MergesWith(to).empty() || thing.CarryTo(to);
    }
    // How often they ask until something merges
    int CountFinds(const Ways& find, int looks, int most) {
        m_found.clear();
        ThreeAlike::BeginAnew();
        for (int finds = 1; finds <= most; ++finds) {
            // Arrows of earlier turns have to go, or the search after Lead could find one of them
            // and take it for the new answer.
            while (auto before = Scene::Find("jianTou"))
                before->Destroy();
            find.Lead();
            Frames(45);
            const auto arrow = Scene::Find("jianTou");
            const auto thing = arrow ? PartOf<BaseMoveCtl>(arrow->Parent()) : nullptr;
            // No arrow, or one on something that can't be moved, still uses up a turn.
            if (!thing)
                continue;
            // Remembered in turns of mere looking, too: a thing seen once may be used later, even
            // when it is off the screen again.
            m_found.emplace_back(&thing->Owner());
            const auto likes = LikesKnown(&thing->Owner());
            // With 4 looks the first four turns only gather what is found, and the fifth is the
            // first that may merge.
            if (finds > looks && !likes.empty() && PutOnto(likes, *thing))
                return finds;
            Frames(20);
        }
        // One more than allowed tells that nothing has merged: with 14 turns it is 15, which the
        // test's limit refuses.
        return most + 1;
    }

    std::string m_home;  // out of which the next friend comes
    std::vector<Ref<Object>> m_found;
};
}

TEST_F(LedToMergesTest, WhoDoesAsFindSaysMergesSomethingBeforeLong) {
    constexpr const char *kOak = "1250", *kPail = "330", *kInTheWay = "380";
    constexpr int kLong = 14;
    const auto family = ItemRows::GetComposeChain(CommonUtils::GetRoleItemIdByRoleLv(player().roleLevel + 1));
    // The last of the chain is left out. In a chain of 5 there are 4 pieces, m_home is at index 3,
    // and some() draws from 0 to 3.
    const auto pieces = int(family.size()) - 1;
    m_home = family[size_t(pieces) - 1];
    const auto some = [&] { return family[size_t(Random::Range(0, pieces))]; };
    // The same SEED and LANDS strew the same lands again, so a failure can be repeated.
    Random::Seed(uint64_t(Setting("SEED", 3)));
    for (int size : {2, 4, 8, 14}) {
        OpenLands(size);
        for (int i = 0; i < Setting("LANDS", 200) / 4; ++i) {
            Clear();
            const int cells = int(Land().Map().idleList.size()), looks = Random::Range(0, 5);
            // About one land in four has only two of m_home, so that a third has to come from 1 to
            // 5 wildcards. The others have 3 to 5 of one piece, and up to 5 of a second, which may
            // be the same.
            if (Random::Range(0, 4) == 0) {
                Scatter(m_home, 2);
                Scatter(ItemIds::wildcard, Random::Range(1, 6));
            } else {
                Scatter(some(), Random::Range(3, 6));
                Scatter(some(), Random::Range(0, 6));
            }
            Scatter(kOak, Random::Range(0, 3));
            Scatter(kPail, Random::Range(0, 5));
            // The cells were counted before anything lay there, so in about one land of four this
            // asks for more than is left and fills every idle tile. Otherwise it takes less than
            // half of them.
            Scatter(kInTheWay, Random::Range(0, 4) == 0 ? cells : Random::Range(0, cells / 2));
            EXPECT_LE(CountFinds(Way::ToMore(family), looks, kLong), kLong) << "land " << i << " of size " << size << ", " << looks << " looks";
        }
    }
}

TEST_F(LedToMergesTest, APlaneThatBringsTheNextFriendsPiecesComesBeforeTrees) {
    constexpr const char *kOak = "1250", *kInTheWay = "380";
    const auto family = ItemRows::GetComposeChain(CommonUtils::GetRoleItemIdByRoleLv(player().roleLevel + 1));
    const std::string& home = family[family.size() - 2];
    OpenLands(2);
    Clear();
    Scatter(kOak, 1);
    Rewards::Give({{ToInt(home), 3}}, {});
    Frames(1200);
    ASSERT_FALSE(Scene::Find("jianTou")) << "its own arrow goes in time";
    const Ways find(Way::ToMore(family));
    EXPECT_EQ(find.Goal(), "") << "no thing of the land";
    find.Lead();
    const auto arrow = Scene::Find("jianTou");
    ASSERT_TRUE(arrow);
    EXPECT_TRUE(PartOf<FeiJIItem>(arrow->Parent()));
    // The same Ways is asked again after the land is full, so its goal has to follow the land and
    // not stay as it was at first.
    Scatter(kInTheWay, int(Land().Map().idleList.size()));
    EXPECT_NE(find.Goal(), "") << "nothing can be unloaded";
}
