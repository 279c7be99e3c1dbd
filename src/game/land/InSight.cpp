/*
 * Judges whether a thing or a cell on the map can be seen, and whether a cell can be tapped. The
 * constructor takes a picture of the moment: the outlines of all things shown, the bubbles, the
 * item panel and the hidden cells. Shows and Holds are answered from it through IsFree, so an
 * InSight is out of date once things move. OnScreen needs none of this and asks the present view
 * instead.
 */
#include "game/land/InSight.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SeeThrough.h"
#include "game/ui/MapSigns.h"

constexpr float kHeart = 0.25f, kHalf = 0.3f;  // of a thing, above its feet and around that

InSight::InSight() : InSight(ItemCreateManager::Instance()->Owner()) {}

InSight::InSight(const Object& board) : m_hidden(SeeThrough::AllHidden()) {
    m_bubbles = MapSign::Beside(board);
    if (const Rect panel = ItemPanel::Covered(); panel.w > 0)
        m_bubbles.push_back(panel);
    for (const Object* thing : board.Children())
        AddPictures(*thing, thing->Position().y);
}

void InSight::AddPictures(const Object& part, float foot) {
    constexpr float kRim = 0.15f;  // of a picture, on each side
    // A hidden part is left out together with its children.
    if (!part.Shown())
        return;
    if (std::ranges::any_of(part.Components(), [](const auto& component) { return component->IsLook(); })) {
        Vec3 corners[4];
        part.Corners(corners);
        const Vec2 low = corners[0].XY(), size = corners[2].XY() - low;
        // The outline is shrunk by 15% on each side, so a picture 1 wide covers only 0.7. All
        // parts keep the foot of the whole thing, however high they sit on it.
        m_pictures.push_back({Rect{low.x, low.y, size.x, size.y}.Grown(-kRim * size.x, -kRim * size.y), foot});
    }
    for (const Object* child : part.Children())
        AddPictures(*child, foot);
}

bool InSight::IsFree(Vec3 stand) const {
    const Vec3 heart = stand + Vec3(0, kHeart);
    // Only what stands lower on the map can cover. For a stand at y 2, a thing at 1.5 may hide the
    // heart at 2.25, but one at 2 can't, so a thing never hides itself.
    auto isBefore = [&](const Picture& picture) { return picture.foot < stand.y && picture.place.Holds(heart.XY()); };
    const Rect body{heart.x - kHalf, heart.y - kHalf, 2 * kHalf, 2 * kHalf};
    return std::ranges::none_of(m_pictures, isBefore) &&
           std::ranges::none_of(m_bubbles, [&](const Rect& bubble) { return bubble.Touches(body); });
}

bool InSight::Shows(const Object& thing) const { return IsFree(thing.Position()); }

// What floats there takes the finger.
bool InSight::Holds(const MapTileInfo& cell) const {
    return !m_hidden.contains(cell.localPos) && IsFree(cell.Stand()) && Collider::AllAt(cell.Stand() + Vec3(0, kHeart)).empty();
}

// Its heart at least
bool InSight::OnScreen(Vec3 stand) {
    constexpr float kNarrow = 0.2f;
    const Vec2 heart = (stand + Vec3(0, kHeart)).XY();
    const Rect body{heart.x - kNarrow, heart.y - kNarrow, 2 * kNarrow, 2 * kNarrow};
    Rect seen = View::ShownNow();
    auto display = Scene::Find<MapSigns>();
    const auto cards = display ? display->Covered(seen) : std::vector<Rect>();
    // Cut only after the cards were asked for with the whole view.
    seen.h *= 1 - MapSigns::counters;
    // Shrinking the view by half the body's width and testing the heart is the same as asking
    // whether the whole body fits in.
    return seen.Grown(-kNarrow, -kNarrow).Holds(heart) && std::ranges::none_of(cards, [&](const Rect& card) { return card.Touches(body); });
}

Rec<MapTileInfo> InSight::Nearest(Cell from) {
    const auto& map = GlobalManager::mainMapCtl();
    const auto cells = map.GetNearTile(from, map.ManyCellsLeft());
    // Made once for all cells, as it walks through everything on the board.
    const InSight sight;
    const auto suits = std::ranges::find_if(cells, [&](const auto& cell) { return sight.Holds(*cell); });
    // If no cell suits, the first in the list is taken though it may be covered; only an empty
    // list gives null.
    return suits != cells.end() ? *suits : cells.empty() ? nullptr : cells.front();
}
