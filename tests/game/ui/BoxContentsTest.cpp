/*
 * Compares the items a chest's page names with those its drop row can give, and checks that parts
 * of a finished farm are shown as its animals. Both sides of the comparison are cut down to sets
 * of item ids, so order, amounts and repeats don't count. The tests put their own callbacks into
 * the shared PlayerView, which the fixture copies when it is built and puts back in TearDown.
 */
#include "game/ui/BoxContents.h"

#include <algorithm>
#include <map>
#include <set>

#include "PlayerTest.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BoxDescDialog.h"

namespace {
class BoxContentsTest : public PlayerTest {
protected:
    void TearDown() override {
        // A callback set by a test may refer to locals of that test, which are gone by now, so it
        // mustn't stay in the shared view.
        PlayerView::Now() = view;
        PlayerTest::TearDown();
    }
    static GameModelManager& tables() { return GameModelManager::Instance(); }
    static void Add(std::string entries, std::set<std::string>& ids) {
        std::ranges::replace(entries, '~', ';');
        // The id is what stands before the first comma: "60,2;70,1~80" gives 60, 70 and 80, as an
        // entry without a comma is taken whole.
        for (const std::string& entry : Split(entries, ';'))
            if (!entry.empty())
                ids.insert(entry.substr(0, entry.find(',')));
    }
    static std::set<std::string> Promised(const BoxInfo& box) {
        std::set<std::string> ids;
        for (const auto& group : {box.list1, box.list2, box.list3, box.list4, ForThisPlayer(box)})
            for (const std::string& entry : group)
                Add(entry, ids);
        return ids;
    }
    static std::set<std::string> Held(const BoxInfo& box, int friends, int monuments) {
        Rec<DropInfo> drop = tables().GetDropInfo(tables().GetItemInfoById(box.baoxiangId)->dropId);
        std::set<std::string> ids;
        Add(drop->fixedDrop, ids);
        Add(drop->randomDrop, ids);
        // Both lists are indexed by the count itself, not by one less, so 14 friends need a
        // fifteenth entry.
        if (!drop->roleNum.empty())
            Add(drop->roleCaiLiaos.at(size_t(friends)), ids);
        if (!drop->diaoXiangNum.empty())
            Add(drop->diaoXiangCaiLiaos.at(size_t(monuments)), ids);
        return ids;
    }
    PlayerView view = PlayerView::Now();
};
}

TEST_F(BoxContentsTest, ChestsHoldWhatTheyPromise) {
    constexpr int kOpens = 2, kFriends = 14, kMonuments = 13;  // the player opens it, and doesn't choose
    int friends = 0;
    // Holds friends by reference and so follows the loop below; with 14 friends it still says 13.
    PlayerView::Now().statueOpenLevel = [&] { return std::min(friends, kMonuments); };
    for (friends = 1; friends <= kFriends; ++friends) {
        game.playInfo->roleLevel = friends;
        for (const auto& [id, box] : tables().boxDic()) {
            if (box->boxType > kOpens || id.starts_with("2000"))  // the fairy town's follow its part
                continue;
            EXPECT_EQ(Promised(*box), Held(*box, friends, std::min(friends, kMonuments))) << id << " with " << friends << " friends";
        }
    }
}

TEST_F(BoxContentsTest, PartsOfAFarmThatIsWholeComeAsItsAnimals) {
    constexpr int kCowShed = 9, kBuilt = 4;
    PlayerView::Now().farmState = [](int farm) { return farm == kCowShed ? kBuilt : 0; };
    for (auto [part, comes] : {std::pair("1090", "1030"), {"1100", "1040"}, {"1110", "1050"}, {"1190", "1190"}, {"850", "850"}})
        EXPECT_EQ(AsItComes(part), comes);
    auto page = DialogManager::Open<BoxDescDialog>("DialogBoxDesc");
    page->UpdateDescItem("1690");
    std::map<std::string, std::string> chances;
    // Keyed by picture, so of two cells with the same icon the later one would win: the 38.5% has
    // to stand in one cell, not be spread over several.
    for (const Object* thing : page->Owner().Find("view/things")->Children())
        if (thing->Shown())
            chances[thing->At<Image>("icon").PictureName()] = thing->At<Label>("num").GetText();
    EXPECT_FALSE(chances.contains(ItemRows::IconOf("1090")));
    EXPECT_EQ(chances[ItemRows::IconOf("1030")], "38.5%") << "a calf has the chance of its bricks, too";
}
