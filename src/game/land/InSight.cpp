#include "game/land/InSight.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/draw/Visual.h"
#include "engine/input/Collider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/Scenery.h"

InSight::InSight() {
    constexpr float kRim = 0.15f;  // of a picture, on each side
    for (const Object* thing : ItemCreateManager::Instance()->Owner().Children())
        for (const Visual* look : thing->AllDown<Visual>()) {
            Vec3 corners[4];
            look->Owner().Corners(corners);
            const Vec2 low = corners[0].XY(), size = corners[2].XY() - low;
            m_pictures.push_back({Rect{low.x, low.y, size.x, size.y}.Grown(-kRim * size.x, -kRim * size.y), thing->Position().y});
        }
}

// Bubbles and what floats there take the finger.
bool InSight::Holds(const MapTileInfo& cell) const {
    constexpr float kHeart = 0.25f;  // above the feet
    const Vec3 stand = cell.Stand(), heart = stand + Vec3(0, kHeart);
    auto isBefore = [&](const Picture& picture) { return picture.foot < stand.y && picture.place.Holds(heart.XY()); };
    return !Scenery::Hides(cell.localPos) && Collider::AllAt(stand).empty() && Collider::AllAt(heart).empty() &&
           std::ranges::none_of(m_pictures, isBefore);
}

Rec<MapTileInfo> InSight::Nearest(Cell from) {
    const auto& map = GlobalManager::mainMapCtl();
    const auto cells = map.GetNearTile(from, map.ManyCellsLeft());
    const InSight sight;
    const auto suits = std::ranges::find_if(cells, [&](const auto& cell) { return sight.Holds(*cell); });
    return suits != cells.end() ? *suits : cells.empty() ? nullptr : cells.front();
}
