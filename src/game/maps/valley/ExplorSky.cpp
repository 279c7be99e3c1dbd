// The evening over the mist, with the golden temple in it: so far away that it goes along with whoever looks.

#include <algorithm>
#include <cmath>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/world/TileMap.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorSceneView.h"

namespace {
class ExplorSky : public Component {
public:
    void OnLateUpdate() override;

private:
    void Rise(float horizon);

    Vec3 m_eye;
    float m_size = 0, m_horizon = 0;  // in canvas units
    int m_order = 0;
};
}
COMPONENT(ExplorSky, Component);

// It begins where the land ends that is in sight: behind all that stands there, and in front of parts that are still hidden
// beyond. The camp ends sooner than others, since two of them begin there.
static float Horizon(float eye) {
    constexpr float kCamp = 120, kOther = 230;              // from a part's middle
    constexpr float kComesInSight = 1110, kInSight = 910;  // of whoever looks so far to its side
    float top = kCamp;
    for (int part : ExplorModel::Instance().explorData->openareaids) {
        Vec2 middle = ExplorGround::MiddleOf(part);
        float seen = std::clamp((kComesInSight - std::abs(middle.x - eye)) / (kComesInSight - kInSight), 0.f, 1.f);
        top = std::max(top, std::lerp(kCamp, middle.y + (part ? kOther : kCamp), seen));
    }
    return top;
}

void ExplorSky::Rise(float horizon) {
    constexpr float kNearest = -250;
    m_horizon = horizon;
    const int order = int(std::lrint(-10 * horizon * View::unit));
    if (std::exchange(m_order, order) == order)
        return;
    Owner().Get<Sprite>()->SetOrder(order);
    for (int part = 0; part < ExplorGround::parts; ++part)
        if (auto cloud = Scene::Find("cloud" + ToText(part))) {
            bool isBeyond = ExplorGround::MiddleOf(part).y + kNearest > horizon;
            cloud->Get<TileMap>()->SetLayer(Layer::Default, isBeyond ? order - 2 : ExplorSceneView::cloudOrder);
        }
}

void ExplorSky::OnLateUpdate() {
    const View* view = View::Main();
    if (!view || !ExplorModel::Instance().IsOn())
        return;
    Vec3 eye = view->Owner().Position();
    float horizon = Horizon(eye.x / View::unit);
    if (eye == m_eye && view->Size() == m_size && horizon == m_horizon)
        return;
    Rise(horizon);
    m_eye = eye;
    m_size = view->Size();
    Owner().SetPosition({eye.x, horizon * View::unit});
    Owner().SetLocalScale(std::max(1.f, m_size / View::normalSize));
}
