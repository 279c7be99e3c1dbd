#include "game/land/PointAt.h"

#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/ui/MapSigns.h"

// At the lower shore the view goes on past the land, as long as the line is there: it would lie over what it tells of.
static void KeepClearOfLine(const Object& thing) {
    constexpr Rect kBody{-0.3f, -0.4f, 0.6f, 0.9f};
    const auto camera = PartOf<GameCameraCtl>(&View::Main()->Owner());
    const auto display = Scene::Find<MapSigns>();
    if (!camera || !display)
        return;
    const Rect seen = camera->WillShow(), line = display->CoveredByLine(seen);
    const Rect body{thing.Position().x + kBody.x, thing.Position().y + kBody.y, kBody.w, kBody.h};
    if (line.w > 0 && line.Touches(body))
        camera->LeanTo(seen.Centre() - Vec2(0, line.y + line.h - body.y), &display->At<Image>("itemInfo"));
}

void PointAt(Object& thing) {
    ItemPanel::CloseAny();  // it would call the map back to itself
    thing.Send("ShowJianTou", 3.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, thing.Position());
    const auto item = PartOf<BaseItem>(&thing);
    ItemInfoBar::Tell(item);
    if (item)
        KeepClearOfLine(thing);
}
