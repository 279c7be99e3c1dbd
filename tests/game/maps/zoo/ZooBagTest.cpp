#include "ZooVisit.h"

#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/world/Grid.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "tests/game/play/Readable.h"

namespace {
// With a finger, the bag's and the decorations' panels, and a player who may be killed
class ZooBagTest : public ZooVisit {
protected:
    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
        Zoo()._level = 9;
        Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4015"));
        EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);  // the buttons come
        Scene::Find<GameCameraCtl>()->ShowPlace(Grid::Centre(place));
        Frames(30);
    }
    static Object& Panel(const char* name) { return *Scene::Find(name); }
    static Object* Open(const char* name) {
        Object* panel = ZooMainUI::Open(name);
        Frames(60);
        return panel;
    }
    static auto List(const char* panel) { return Panel(panel).Find("view/list")->Get<ScrollView>()->Content()->Children(); }
    static std::vector<std::string> Shown(const char* panel, const char* part) {
        std::vector<std::string> texts;
        for (Object* cell : List(panel))
            texts.push_back(cell->Find(part)->Get<Label>()->GetText());
        return texts;
    }
    static void Tap(Object* button) {
        button->Get<Button>()->Click();
        Frames(2);
    }
    static Vec2 On(Cell cell) { return View::ToScreen(Grid::Centre(cell)); }
    static Vec2 On(const Object& widget) { return View::ToScreen(widget.Position()); }
    static void Drag(Vec2 from, Vec2 to) {
        Input::Press(0, from);
        Frames(3);
        for (int step = 1; step <= 4; ++step) {
            Input::Move(0, from + (to - from) * (float(step) / 4));
            Frames(2);
        }
        Input::Release(0);
        Frames(60);
    }
    const Cell place{-3, -5}, other{-5, -5};
};
}

TEST_F(ZooBagTest, AnimalsAreDroppedOntoTheButton) {
    Put("4013", place);
    Put("5281", other);
    const Object& bag = *Scene::Find("bagBtn");
    Drag(On(other), On(bag));
    EXPECT_EQ(At(other), "5281") << "only animals";
    Zoo()._bagList.assign(size_t(Zoo().CountBagCapacity()), 4011);
    Drag(On(place), On(bag));
    EXPECT_EQ(At(place), "4013") << "the bag is full";
    Zoo()._bagList.clear();
    Drag(On(place), On(bag));
    Drag(On(other), On(*Scene::Find("decorateBtn")));
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(Zoo()._bagList, std::vector{4013});
        EXPECT_EQ(Zoo()._decorateList.Get(5281), 1);
        EXPECT_EQ(At(place) + At(other), "");
        Enter();
    }
}

TEST_F(ZooBagTest, ThePanelShowsFamiliesAndLetsAnimalsOutAndIn) {
    Zoo()._bagList = {4011, 4813, 4013, 4021, 4011, 4022};
    Open("ZooWarehousePanel");
    using Texts = std::vector<std::string>;
    EXPECT_EQ(Shown("ZooWarehousePanel", "num"), (Texts{"×6", "×3", "×2", "×1"})) << "as the levels bring them";
    Panel("ZooWarehousePanel").Send("ChooseOrder", 1);
    EXPECT_EQ(Shown("ZooWarehousePanel", "num"), (Texts{"×6", "×1", "×3", "×2"})) << "the rarest first";
    EXPECT_EQ(Zoo()._bagOrderType, 1);
    TakePicture("zoobag-families");

    Tap(List("ZooWarehousePanel")[2]);
    ASSERT_EQ(List("ZooWarehousePanel").size(), 3u);
    TakePicture("zoobag-rabbits");
    Put("4012", other);
    auto oldest = [] { return On(*List("ZooWarehousePanel")[0]->Find("icon")); };
    Drag(oldest(), On(other));
    EXPECT_EQ(Zoo()._bagList.size(), 6u) << "that cell is taken";
    Drag(oldest(), On(place));
    EXPECT_EQ(At(place), "4013");
    EXPECT_EQ(Zoo()._bagList, (std::vector{4011, 4813, 4021, 4011, 4022}));
    Drag(On(other), On(*Panel("ZooWarehousePanel").Find("view")));
    EXPECT_EQ(At(other), "");
    EXPECT_EQ(List("ZooWarehousePanel").size(), 3u);
    Enter();
    EXPECT_EQ(Zoo()._bagList, (std::vector{4011, 4813, 4021, 4011, 4022, 4012}));
    EXPECT_EQ(At(place), "4013");
}

TEST_F(ZooBagTest, MoreRoomCostsALittleMoreEachFourthTime) {
    auto& profile = *GameData::Instance().playInfo;
    profile.zuanShi = 1100;
    int before = Zoo().CountBagCapacity();
    for (int left : {900, 700, 500, 300, 50}) {
        Object* panel = Open("ZooBagPlacePanel");
        Tap(panel->Find("view/buyBtn"));
        Frames(60);
        EXPECT_EQ(profile.zuanShi, left);
    }
    EXPECT_EQ(Zoo().CountBagCapacity(), before + 20);
    Zoo()._buyBagCapacity = 300;
    EXPECT_FALSE(ZooMainUI::Open("ZooBagPlacePanel")) << "it can't grow any further";
}

TEST_F(ZooBagTest, SmallDecorationsFlyAndLargeOnesTakeTheirPlace) {
    Zoo()._decorateList[5281] = 2;
    Zoo()._decorateList[5301] = 1;
    Open("ZooDecoratePanel");
    TakePicture("zoodecorations");
    Object* panel = &Panel("ZooDecoratePanel");
    auto choose = [&](const char* id) { Tap(panel->Find("view/list")->Get<ScrollView>()->Content()->Find(id)); };
    choose("5281");
    for (int left : {1, 0, 0}) {
        Tap(panel->Find("view/message/buttons/deployBtn"));
        EXPECT_EQ(Zoo()._decorateList.Get(5281), left);
    }
    size_t onTheWay = 0;
    for (const auto& [key, cargo] : Zoo()._airList)
        onTheWay += cargo.size();
    EXPECT_EQ(onTheWay, 2u);

    const Cell bed{-4, -1};
    ASSERT_EQ(At(bed), "5280");
    for (const char* answer : {"no", "yes"}) {
        if (!panel || !Scene::Find("ZooDecoratePanel"))
            panel = Open("ZooDecoratePanel");
        panel->Send("ChooseType", 1);
        Frames(2);
        choose("5301");
        Tap(panel->Find("view/message/buttons/deployBtn"));
        Frames(60);
        ASSERT_TRUE(ZooSidePanel::IsShown());
        TakePicture(std::string("zoostoreroom-") + answer);
        EXPECT_EQ(At(bed), "5280") << "one only sees how it would look";
        Tap(Panel("ZooStoragePanel").Find(std::string("swap/") + answer));
        Frames(60);
        EXPECT_FALSE(ZooSidePanel::IsShown());
    }
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(At(bed), "5301");
        EXPECT_EQ(Map().GetMapTileInfoByLocal(Cell{-5, -2}.Key())->flagItemId, "5301");
        EXPECT_EQ(Zoo()._decorateList.Get(5301), 0);
        EXPECT_EQ(Zoo()._decorateList.Get(5280), 1);
        Enter();
    }
}

TEST_F(ZooBagTest, EveryLanguageHasRoomOnEveryScreen) {
    Zoo()._bagList = {4011, 4813, 4013, 4021, 4011, 4022, 4433, 4063, 4073};
    Zoo()._decorateList[5281] = 2;
    Zoo()._decorateList[5301] = 1;
    Zoo()._shopGoods = {{}, {}};
    Zoo()._shopGoods[0][5281] = 0;
    auto bed = Ref(Board().GetItemByItemId("5280")->Get<ZooPrefabItem>());
    for (int width : {1000, 1334, 1624}) {
        Window::Resize(width, 750);
        Frames(2);
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            Speak(language);
            struct { const char* name; Value data; } panels[] = {{"ZooWarehousePanel", {}}, {"ZooBagPlacePanel", {}}, {"ZooDecoratePanel", {}},
                                                                 {"ZooStoragePanel", std::pair(bed, std::string("5301"))}};
            for (const auto& panel : panels) {
                SCOPED_TRACE(std::string(language) + " " + panel.name + " " + ToText(width));
                Object* shown = ZooMainUI::Open(panel.name, panel.data);
                Frames(60);
                LooksRight(*shown);
                TakePicture(std::string(panel.name) + language + ToText(width));
                shown->Destroy();
                Frames(2);
            }
        }
    }
    Speak("en");
    Window::Resize(1334, 750);
}
