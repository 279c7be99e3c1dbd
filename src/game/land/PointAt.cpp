#include "game/land/PointAt.h"

#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

// It may still be on its way there.
static Vec3 PlaceOf(Object& thing) {
    const auto item = PartOf<BaseMoveCtl>(&thing);
    return item ? item->Home() : thing.Position();
}

// At the lower shore the view goes on past the land, as long as the line is there: it would lie over what it tells of.
static void KeepClearOfLine(Vec3 place) {
    constexpr Rect kBody{-0.3f, -0.4f, 0.6f, 0.9f};
    const auto camera = PartOf<GameCameraCtl>(&View::Main()->Owner());
    const auto display = Scene::Find<MapSigns>();
    if (!camera || !display)
        return;
    const Rect seen = camera->WillShow(), line = display->CoveredByLine(seen);
    const Rect body{place.x + kBody.x, place.y + kBody.y, kBody.w, kBody.h};
    if (line.w > 0 && line.Touches(body))
        camera->LeanTo(seen.Centre() - Vec2(0, line.y + line.h - body.y), &display->At<Image>("itemInfo"));
}

void PointAt(Object& thing) {
    constexpr float kPointed = 3;
    LookOn(kPointed);
    ItemPanel::CloseAny();  // it would call the map back to itself
    thing.Send("ShowJianTou", kPointed);
    const Vec3 place = PlaceOf(thing);
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    const auto item = PartOf<BaseItem>(&thing);
    ItemInfoBar::Tell(item);
    if (item)
        KeepClearOfLine(place);
}
