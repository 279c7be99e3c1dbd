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
    void Rise();

    Vec3 m_eye;
    float m_size = 0, m_horizon = 0;
    size_t m_parts = 0;
};
}
COMPONENT(ExplorSky, Component);

// The sky begins where the land ends that can be seen by now: behind all that stands there, and in front of parts that are
// still hidden beyond. The camp ends sooner than others, since two of them begin there.
void ExplorSky::Rise() {
    constexpr float kCamp = 120, kOther = 230, kNearest = -250;  // from a part's middle
    float top = kCamp;
    for (int part : ExplorModel::Instance().explorData->openareaids)
        top = std::max(top, ExplorGround::MiddleOf(part).y + (part ? kOther : kCamp));
    m_horizon = top * View::unit;
    int order = int(std::lrint(-10 * m_horizon));
    Owner().Get<Sprite>()->SetOrder(order);
    for (int part = 0; part < ExplorGround::parts; ++part)
        if (Object* cloud = Scene::Find("cloud" + ToText(part))) {
            bool isBeyond = ExplorGround::MiddleOf(part).y + kNearest > top;
            cloud->Get<TileMap>()->SetLayer(Layer::Default, isBeyond ? order - 2 : ExplorSceneView::cloudOrder);
        }
}

void ExplorSky::OnLateUpdate() {
    const View* view = View::Main();
    if (!view || !ExplorModel::Instance().IsOn())
        return;
    Vec3 eye = view->Owner().Position();
    size_t parts = ExplorModel::Instance().explorData->openareaids.size();
    if (eye == m_eye && view->Size() == m_size && parts == m_parts)
        return;
    if (std::exchange(m_parts, parts) != parts)
        Rise();
    m_eye = eye;
    m_size = view->Size();
    Owner().SetPosition({eye.x, m_horizon});
    Owner().SetLocalScale(std::max(1.f, m_size / View::normalSize));
}
