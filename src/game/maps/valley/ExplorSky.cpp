// The evening over the mist, with the golden temple in it: so far away that it goes along with whoever looks.

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorModel.h"

namespace {
class ExplorSky : public Component {
public:
    void OnLateUpdate() override;

private:
    static float Horizon();

    Vec3 m_eye;
    float m_size = 0;
    size_t m_parts = 0;
};
}
COMPONENT(ExplorSky, Component);

// Where the land ends that can be seen by now
float ExplorSky::Horizon() {
    constexpr float kMist = 110 * View::unit;  // covers its edge
    float top = 0;
    for (int part : ExplorModel::Instance().explorData->openareaids)
        top = std::max(top, ExplorGround::Around(part).y + ExplorGround::Around(part).h);
    return top - kMist;
}

void ExplorSky::OnLateUpdate() {
    const View* view = View::Main();
    if (!view || !ExplorModel::Instance().IsOn())
        return;
    Vec3 eye = view->Owner().Position();
    size_t parts = ExplorModel::Instance().explorData->openareaids.size();
    if (eye == m_eye && view->Size() == m_size && parts == m_parts)
        return;
    m_eye = eye;
    m_size = view->Size();
    m_parts = parts;
    Owner().SetPosition({eye.x, Horizon()});
    Owner().SetLocalScale(std::max(1.f, m_size / View::normalSize));
}
