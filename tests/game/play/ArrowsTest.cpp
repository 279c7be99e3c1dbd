/*
 * Checks on five maps and at three screen widths that a tap on the arrow for a side button presses
 * no other button. Each map is entered with its stories and dialogs cleared away and extra buttons
 * added, so the arrows are tried where it is crowded.
 */
#include "game/ui/SideButtons.h"
#include "MapTest.h"
#include "SeenArrow.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "game/core/TaskModel.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/BaseDialog.h"

namespace {
// A player of all maps who has all buttons
class ArrowsTest : public MapTest {
protected:
    void SetUp() override {
        // The base goes first, as what follows changes the player that it leaves.
        MapTest::SetUp();
        player().playerLevel = 8;
        for (int function = 1; function < 18; ++function)
            GameData::Instance().playInfoCtl.AddOpenFun(function);
        for (int task : {2010, 2020, 2030})
            TaskModel::Instance().CreateTaskInfo(task);
        Store::SetInt("zooHouseGuide", 9);
        RoleData::Instance().zooGuide = 9;
        RoleData::Instance()._level = 5;
        ExplorOpenCtl::Instance().CreateOpenInfo();
        auto& islands = IsolaDataCtl::Instance();
        islands.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        IslandRuns::InitFixLandInfo();
        islands.isolaStateInfo->firstEnter = 2;
    }
    static void Travel(const std::string& scene) {
        CommondInfo::NameScene = scene;
        Scene::Load(scene);
        // Closing one story or dialog may bring up the next, so this goes on for twelve rounds of
        // 30 frames.
        for (int i = 0; i < 12; ++i) {
            Frames(30);
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            for (auto* dialog : Scene::FindAll<BaseDialog>())
                dialog->CloseAction();
        }
        Frames(60);
    }
    // As letters, boosts and gifts do
    static void FillTheLeftDrawer() {
        auto row = Scene::Find("PrefabmainPanel/serverbtn");
        // A map without this row gets no extra buttons.
        for (int i = 0; row && i < 5; ++i)
            Layouts::Create("SetBtn", row)->SetName("boost" + ToText(i));
        SideButtons::Update();
        Frames(60);
    }
    // Collects the buttons at the sides except the shade, which is no target for an arrow.
    static std::vector<Ref<Object>> Buttons() {
        std::vector<Ref<Object>> buttons;
        for (Button* button : Scene::Find<SideButtons>()->Owner().AllDown<Button>())
            if (button->Owner().Name() != "shade")
                buttons.emplace_back(&button->Owner());
        return buttons;
    }
};
}

TEST_F(ArrowsTest, WhoTapsAnArrowPressesNoOtherButton) {
    for (int screen : {1000, 1334, 1624}) {
        // The test framework has already set up once. Taking that down and setting up again
        // applies the new width, and leaves one set-up for the final TearDown.
        TearDown();
        width = screen;
        SetUp();
        for (const std::string& map : {std::string("MainScene"), std::string("LandActivity701Scene"), std::string("ZoomScene"),
                                       std::string(ExplorOpenCtl::scene), std::string(FairytownDataCtl::scene)}) {
            Travel(map);
            FillTheLeftDrawer();
            const auto buttons = Buttons();
            // With no buttons the loop below would check nothing and still pass.
            EXPECT_GE(buttons.size(), 5u) << map;
            for (const Ref<Object>& button : buttons) {
                // Size, map and path tell the cases apart, and the slashes of the path are
                // replaced.
                const std::string name = ToText(screen) + map + Replace(button->Path(), "/", "_");
                EXPECT_EQ(PressedInsteadOf(*button, name), "") << name;
            }
        }
    }
}
