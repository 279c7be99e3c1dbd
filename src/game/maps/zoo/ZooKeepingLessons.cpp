/*
 * Runs two guides in the zoo, one for the bag and one for decorations, each starting with a thing
 * handed to the player. The bag guide moves on partly through signals from elsewhere: Takes ends
 * Hold, IsOut plays a story whose sequel ends Out, and the bag's filled hook ends In. The hooks
 * and the sequel are registered once, by a static initialiser.
 */
#include "game/maps/zoo/ZooKeepingLessons.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooDropButton.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/story/Stories.h"
#include "game/ui/Guide.h"

static RoleData& Zoo() { return RoleData::Instance(); }
static bool InTheZoo() { return Scene::Name() == "ZoomScene"; }

constexpr const char *kBag = "zooBagGuide", *kDecorations = "zooDecorateGuide";
constexpr int kYoungOne = 4411, kMindTheBag = 2350;

static Sought<Object> BagWithSomebody() { return Zoo()._bagList.empty() ? nullptr : Scene::Find("ui/bagBtn"); }

static Object* FirstInTheBag() {
    auto list = PartOf<ScrollView>(Scene::Find("ZooWarehousePanel/view/list"));
    return list ? list->Content()->ChildAt(0).Get() : nullptr;
}

// A family's entry is told from a single animal's by its child "name". Null when the list is empty
// or its first entry is of the other kind.
static Object* FirstOf(bool families) {
    Object* first = FirstInTheBag();
    bool isFamily = first && first->Find("name");
    return isFamily == families ? first : nullptr;
}

// In the middle of what the bag leaves to be seen, or as near to it as there is one
static Vec3 FreeCell() {
    // Starts right of the centre: a view from -5 that is 10 wide gives x = 1.5. Without an idle
    // tile that point itself comes back.
    auto nearest = [] {
        const Rect seen = View::ShownNow();
        const Vec2 middle{seen.x + seen.w * 0.65f, seen.y + seen.h / 2};
        float least = INFINITY;
        Vec3 place = middle;
        for (const auto& tile : GlobalManager::zoomMapCtl().idleList)
            if (const Vec3 cell = Grid::Centre(Cell::Of(tile->localPos)); (cell.XY() - middle).Length() < least) {
                least = (cell.XY() - middle).Length();
                place = cell;
            }
        return place;
    };
    if (auto camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera")); camera && !View::Shows(nearest()))
        camera->ShowPlace(nearest());
    // Searched afresh, because ShowPlace may have changed what is seen.
    return nearest();
}

// The one that has just hopped out is the newest. Others like it may lie anywhere.
static Object* OnTheBoard() {
    const auto young = ZoomItemCreateCtl::OnOpenLand(kYoungOne);
    auto seen = std::find_if(young.rbegin(), young.rend(), [](const Object* one) { return View::Shows(one->Position()); });
    return seen == young.rend() ? nullptr : *seen;
}

namespace {
// Positions of the steps in s_bag. A step added there needs its name here at the same place.
enum BagStep { Button, All, Hold, Out, In };
}
static Guide s_bag(Guide::Kept(kBag), InTheZoo, {
    {.mark = 1, .find = BagWithSomebody, .text = 1268, .arrow = GuideBase::kAbove},
    {.find = [] { return FirstOf(true); }},
    {.find = [] { return FirstOf(false); }, .text = 1258, .ends = Guide::Told, .dragOnto = FreeCell},
    {.find = [] { return static_cast<Object*>(nullptr); }, .ends = Guide::Told},
    {.mark = 2, .find = OnTheBoard, .text = 95594, .ends = Guide::Told, .dragTo = "ui/bagBtn"}});

static Guide s_decorations(Guide::Kept(kDecorations), InTheZoo, {
    {.mark = 1, .target = "ui/decorateBtn", .arrow = GuideBase::kAbove},
    {.target = "ZooDecoratePanel/view/message/buttons/deployBtn", .arrow = GuideBase::kAbove}});

static void BagComes() {
    // The animal is given only while the stored value is 0, so a guide that has stored its mark
    // goes on without a second gift.
    if (Store::Int(kBag) == 0) {
        Zoo().SetBagList(kYoungOne);
        s_bag.Begin();
    }
    s_bag.GoOn();
}

static const bool s_hears = [] {
    ZooBagButton::comes.Add([] { BasePanel::Teach("bag", BagComes); });
    ZooBagButton::filled.Add([] {
        // Putting something into the bag counts for the lesson only at its last step.
        if (s_bag.IsAt(In))
            s_bag.Done(In);
    });
    return Stories::AddSequel(kMindTheBag, [] { s_bag.Done(Out); });
}();

void ZooKeepingLessons::Takes() { s_bag.Done(Hold); }

void ZooKeepingLessons::IsOut() {
    // An animal that comes out at another time must not start the story.
    if (!s_bag.IsAt(Out))
        return;
    if (auto panel = Scene::Find<ZooSidePanel>())
        panel->ClickClose();
    EventManager::dispatchEvent(EventType::PLAYSTORY, kMindTheBag);
}

void ZooKeepingLessons::DecorationsCome() {
    constexpr int kFirst = 5290;
    if (Store::Int(kDecorations) == 0) {
        // Adds one to those already owned: 2 become 3.
        Zoo().SetDecorateList(kFirst, Zoo()._decorateList.Get(kFirst) + 1);
        s_decorations.Begin();
    }
    s_decorations.GoOn();
}
