#include <set>

#include "../GameTest.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Pictures.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameData.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"
#include "game/island/IsolaMapData.h"

// Every island that the calendar or the rotation may choose.
namespace {
class LandsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GameData::Instance().ReadLocalData();
        for (int island = 291; island < 800; ++island)
            if (!IsolaMapData::Of(island).empty())
                islands.push_back(island);
    }
    void TearDown() override {
        IsolaDataCtl::Instance().isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        GameTest::TearDown();
    }
    std::vector<int> islands;
};
}

TEST_F(LandsTest, EachHasItsLandItsItemsAndItsStars) {
    EXPECT_EQ(islands.size(), 78u);
    auto& tables = GameModelManager::Instance();
    for (int island : islands) {
        std::set<std::string> lying;
        for (const auto& [part, cells] : IsolaMapData::Of(island))
            for (const auto& cell : cells) {
                EXPECT_TRUE(Pictures::Find("world/" + cell->openIcon + "0")) << island << ": " << cell->openIcon;
                if (!cell->itemId.empty())
                    lying.insert(cell->itemId);
            }
        EXPECT_GT(lying.size(), 15u) << island;
        for (const auto& row : IsolaDataCtl::Instance().GetTuJianList(island))
            lying.insert(row->itemId);
        for (const std::string& id : lying) {
            ASSERT_TRUE(tables.GetItemInfoById(id)) << island << " has no item " << id;
            EXPECT_TRUE(Pictures::Find(tables.IconOf(id))) << island << ": " << tables.IconOf(id);
            EXPECT_FALSE(CommonUtils::SetLanguageText(ToInt(tables.GetItemInfoById(id)->itemName)).empty()) << id;
        }
        for (const auto& sight : IsolaMapData::SightsOf(island))
            EXPECT_TRUE(Pictures::Find("land/" + sight.picture)) << island << ": " << sight.picture;
        EXPECT_TRUE(Pictures::Find(IsolaMapData::LookOf(island).sea)) << island;
        EXPECT_EQ(IsolaDataCtl::GetLandStarLevelList(island).size(), 12u) << island;
        EXPECT_TRUE(IsolaDataCtl::GetLandActivityConfig(island)) << island;
    }
}

TEST_F(LandsTest, OneOfEachKindCanBeVisited) {
    IsolaDataCtl& data = IsolaDataCtl::Instance();
    for (auto [island, kind] : {std::pair{402, 0}, {501, 3}, {608, 4}, {703, 5}}) {
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        GlobalManager::isolaMapCtl().m_openDic.Dict::Clear();
        auto run = std::make_shared<LandActivityInfo>();
        run->activityId = island;
        run->typindex = kind;
        run->openTime = Clock::Now();
        run->gameTime = 3 * 86400;
        data.isolaStateInfo->landActivityInfo = run;
        data.isolaStateInfo->firstEnter = 1;
        Scene::Load(IsolaDataCtl::SceneOf(*run));
        Frames(30);
        auto& board = *Scene::Find<IsolaItemCreateCtl>();
        std::string egg = ToText(island * 1000 + 1);
        int eggs = board.GetItemNumById(egg);
        EXPECT_GE(eggs, 3) << island;
        for (int i = 0; i < 3; ++i)
            board.CreateItemByPosition(ToText(island * 1000 + 2), {});
        board.CreateItemByPosition(ToText(island * 1000 + 3), {});
        EXPECT_TRUE(data.ItemIsInOpenMap(island * 1000 + 3));
        TakePicture("island" + ToText(island));
    }
}
