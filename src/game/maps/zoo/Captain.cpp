#include "game/maps/zoo/Captain.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "game/ui/PopupQueue.h"

const Captain& Captain::Of(bool fromTheZoo) {
    static constexpr Captain pim{"figure/zoo_pim", {95564, 95565, 95566, 95567, 95569}},
        sefa{"figure/zoo_sefa", {95570, 95571, 95572, 95573, 95574}}, ivar{"figure/zoo_ivar", {95578, 95579, 0, 95580, 0}},
        vesper{"figure/zoo_vesper", {95575, 95576, 0, 95577, 0}};
    switch (GameData::Instance().isChristmas) {
        case 1: return ivar;
        case 2: return vesper;
        default: return fromTheZoo ? pim : sefa;
    }
}

// Over the airship, but never under the display's buttons
static Vec3 PlaceFor(Vec3 airship) {
    constexpr Vec2 kRoom = Vec2(300, 140) * View::unit;
    Rect seen = View::ShownNow();
    return {std::clamp(airship.x, seen.x + kRoom.x, seen.x + seen.w - kRoom.x),
            std::clamp(airship.y + 2.2f, seen.y + kRoom.y, seen.y + seen.h - kRoom.y), airship.z};
}

// Who arranges the land has buttons there.
void Captain::Speak(Vec3 place, Moment moment) const {
    constexpr float kSeconds = 3.5f;
    static Ref<Object> said;
    auto* board = ItemCreateFactory::Shown();
    if (!board || !texts[moment] || ZooSidePanel::IsShown())
        return;
    if (said)
        said->Destroy();
    said = Layouts::Create("zoocaptain", &board->Owner());
    said->SetPosition(PlaceFor(place));
    said->Find("view/face")->Get<Image>()->SetPicture(picture);
    said->Find("view/text")->Get<Label>()->SetText(CommonUtils::SetLanguageText(texts[moment]));
    Object* view = said->Find("view");
    view->SetLocalScale(0.5f);
    ScaleTo(view, 1, 0.2f).SetEase(Ease::OutBack);
    said->Destroy(kSeconds);
}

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
        if (plane->Info() && View::ShownNow().Holds(plane->Owner().Position().XY()) && ZooCargo::Instance().WaitsFor(*plane->Info()) > kHour)
            return Speaks(*plane, Captain::WaitsLong);
}

static const bool s_speak = [] {
    FeiJIItem::landed.Add([](const std::string&, FeiJIItem& plane) { Speaks(plane, Captain::FliesIn); });
    FeiJIItem::pushed.Add([](FeiJIItem& plane) { Speaks(plane, Captain::IsPushed); });
    Hooks::eachSecondAnywhere.Add(PassTheTime);
    return true;
}();
