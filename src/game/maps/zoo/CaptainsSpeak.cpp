// When the captains of the zoo's airships say something by themselves.

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/core/Hooks.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/zoo/Captain.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/ui/PopupQueue.h"

static bool InTheZoo() { return Scene::Name() == "ZoomScene"; }

static void Speaks(FeiJIItem& plane, Captain::Moment moment) {
    if (InTheZoo())
        ZooCargo::Instance().CaptainOf(*plane.Info()).Speak(plane.Owner().Position(), moment);
}

// Those who have been up there for an hour pass the time, when there is nothing else to listen to.
static void PassTheTime() {
    constexpr int kHour = 3600, kQuiet = 60;
    static int quiet = 0;
    if (!InTheZoo() || PopupQueue::MapCovered() || ++quiet < kQuiet)
        return;
    quiet = 0;
    for (FeiJIItem* plane : Scene::FindAll<FeiJIItem>())
        if (plane->Info() && View::Shows(plane->Owner().Position()) && ZooCargo::Instance().WaitsFor(*plane->Info()) > kHour)
            return Speaks(*plane, Captain::WaitsLong);
}

static const bool s_speak = [] {
    FeiJIItem::landed.Add([](const std::string&, FeiJIItem& plane) { Speaks(plane, Captain::FliesIn); });
    FeiJIItem::pushed.Add([](FeiJIItem& plane) { Speaks(plane, Captain::IsPushed); });
    Hooks::eachSecondAnywhere.Add(PassTheTime);
    return true;
}();
