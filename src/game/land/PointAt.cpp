#include "game/land/PointAt.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemPanel.h"
#include "game/board/ThreeAlike.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/land/ClearView.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/MoreRoom.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

bool MustWait(Object* thing) { return Workers::AreMissedAt(thing) || MoreRoom::IsMissedAt(thing); }

// It may still be on its way there.
static Vec3 PlaceOf(Object& thing) {
    const auto item = PartOf<BaseMoveCtl>(&thing);
    return item ? item->Home() : thing.Position();
}

static Vec3 Middle(const std::vector<Vec3>& places) {
    const auto [left, right] = std::ranges::minmax(places, {}, &Vec3::x);
    const auto [low, high] = std::ranges::minmax(places, {}, &Vec3::y);
    return {(left.x + right.x) / 2, (low.y + high.y) / 2};
}

// At them all, or at as many of the first as one view can hold. Where several are seen well already, it stays. At the shore it goes
// on past the land, as long as the line is there: that or the display would lie over what it tells of.
static void LookAt(std::vector<Vec3> places) {
    const auto camera = PartOf<GameCameraCtl>(&View::Main()->Owner());
    const auto display = Scene::Find<MapSigns>();
    const Vec2 before = camera ? camera->WillShow().Centre() : Vec2();
    EventManager::dispatchEvent(EventType::MOVECAMERA, places.front());
    if (!camera || !display)
        return;
    const ClearView view;
    std::optional<Vec2> from;
    for (; !from && !places.empty(); places.pop_back())
        from = places.size() > 1 && view.ShowsWellFrom(before, places) ? std::optional(before)
                                                                       : view.PlaceFor(places, camera->BestFor(Middle(places)).XY());
    if (from)
        camera->LeanTo(*from, &display->At<Image>("itemInfo"));
}

static void Lead(Object& thing, const std::vector<Vec3>& places, ItemInfoBar::Wants wants = ItemInfoBar::Wants::Any) {
    constexpr float kPointed = 3;
    LookOn(kPointed);
    ItemPanel::CloseAny();  // it would call the map back to itself
    thing.Send("ShowJianTou", kPointed);
    const auto item = PartOf<BaseItem>(&thing);
    if (item)
        LookAt(places);
    else
        EventManager::dispatchEvent(EventType::MOVECAMERA, places.front());
    ItemInfoBar::Tell(item, wants);
}

void PointAt(Object& thing) {
    ThreeAlike::BeginAnew(&thing);
    Lead(thing, {PlaceOf(thing)});
}

void PointAt(const ThreeAlike& likes) {
    constexpr int kThree = 3;
    const auto board = ItemCreateFactory::Shown();
    const std::string cell = likes.Next();
    Object* thing = board ? board->GetItemByLocal(cell) : nullptr;
    if (!thing)
        return;
    std::vector<Vec3> places{PlaceOf(*thing)};
    for (const std::string& like : likes.With(cell, kThree))
        if (like != cell)
            places.push_back(PlaceOf(*board->GetItemByLocal(like)));
    Lead(*thing, places, ItemInfoBar::Wants::Merge);
}
