/*
 * Notes once, when constructed, which part of the map is in view and which rectangles of it are
 * covered, then answers whether things would be seen from some camera place or looks for such a
 * place. All rectangles are in map units. The notes don't follow a camera or display that changes
 * later, so that needs a new ClearView.
 */
#include "game/land/ClearView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/board/GameCameraCtl.h"
#include "game/ui/MapSigns.h"
#include "game/ui/UITipsManager.h"

ClearView::ClearView() {
    const auto main = View::Main();
    const auto camera = main ? PartOf<GameCameraCtl>(&main->Owner()) : nullptr;
    // With a camera controller this is the view it is heading for, so a question asked during a
    // movement is about its end.
    m_seen = camera ? camera->WillShow() : View::ShownNow();
    const auto display = Scene::Find<MapSigns>();
    // Without the display nothing counts as covered, not even by a tip.
    if (!display)
        return;
    m_covered = display->Covered(m_seen);
    m_covered.push_back(display->CoveredByLine(m_seen));
    // The counters take a share of the height: at 0.1, a view 10 high would lose a strip of 1
    // along its whole width.
    const float counters = MapSigns::counters * m_seen.h;
    m_covered.push_back({m_seen.x, m_seen.y + m_seen.h - counters, m_seen.w, counters});
    // Map units for one unit of the design, which turns the tip's measures into a band across the
    // view.
    const float unit = m_seen.h / Canvas::designSize.y;
    if (UITipsManager::AnyRises())
        m_covered.push_back({m_seen.x, m_seen.Centre().y + (UITipsManager::aside - UITipsManager::height / 2) * unit, m_seen.w,
                             UITipsManager::height * unit});
}

bool ClearView::ShowsFrom(Vec2 camera, const std::vector<Vec3>& stands) const {
    // From 0.4 below the stand to 1.4 above it, which leaves room for the arrow.
    constexpr Rect kBody{-0.4f, -0.4f, 0.8f, 1.8f};
    // The things are shifted, not the cards: with the camera 2 further right, each stand is tested
    // 2 further left. No stands at all count as shown.
    const Vec2 way = m_seen.Centre() - camera;
    return std::ranges::all_of(stands, [&](Vec3 stand) {
        const Rect body{stand.x + way.x + kBody.x, stand.y + way.y + kBody.y, kBody.w, kBody.h};
        return m_seen.Holds({body.x, body.y}) && m_seen.Holds({body.x + body.w, body.y + body.h}) &&
               std::ranges::none_of(m_covered, [&](const Rect& card) { return card.Touches(body); });
    });
}

bool ClearView::ShowsWellFrom(Vec2 camera, const std::vector<Vec3>& stands) const {
    const float edge = GameCameraCtl::edge / Canvas::designSize.y * m_seen.h;
    const Vec2 way = m_seen.Centre() - camera;
    const Rect middle = m_seen.Grown(-edge, -edge);
    // Only the stand's own point has to keep away from the edge, not its whole body.
    return ShowsFrom(camera, stands) && std::ranges::all_of(stands, [&](Vec3 stand) { return middle.Holds(stand.XY() + way); });
}

// In rings around the wish
std::optional<Vec2> ClearView::PlaceFor(const std::vector<Vec3>& stands, Vec2 wish) const {
    constexpr float kStep = 0.4f;
    constexpr int kTurns = 16;
    // The wish itself is tried once, then 16 directions on each ring. A view 9 wide has rings from
    // 0.4 to 4.4, so 177 places at most, and the first that fits is within a step of the nearest
    // ring.
    for (float way = 0; way < m_seen.w / 2; way += kStep)
        for (int turn = 0; turn < (way == 0 ? 1 : kTurns); ++turn) {
            const float angle = 2 * std::numbers::pi_v<float> * float(turn) / kTurns;
            const Vec2 camera = wish + Vec2(std::cos(angle), std::sin(angle)) * way;
            if (ShowsFrom(camera, stands))
                return camera;
        }
    return std::nullopt;
}
