// Who is always where something is about to happen: the snail sits on what opens next, the cat lies where it is warmest.

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorModel.h"

namespace {
class ExplorWanderer : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnClick(const Touch& touch) override;
    void WanderOn();

private:
    Rec<ExplorRest> Next() const;
    void Settle();

    Rec<ExplorRest> m_rest;
};
}
COMPONENT(ExplorWanderer, Component, WanderOn);

static ExplorModel& Model() { return ExplorModel::Instance(); }

void ExplorWanderer::OnFirstFrame() {
    Vec2 size = Owner().Size();
    // The box is centred across and starts at the owner's foot: 60 by 80 gives x from -30 to 30
    // and y from 0 to 80.
    Owner().Add<Collider>().SetBox({-size.x / 2, 0, size.x, size.y});
    m_rest = Next();
    Settle();
}

// The first place where nothing has changed yet
Rec<ExplorRest> ExplorWanderer::Next() const {
    // Table order decides between several rests for the same name. A rest is passed over once the
    // thing in its `until` exists and is done; while that thing is absent, the rest still holds.
    for (const auto& rest : ExplorConfigManager::Rests()) {
        auto until = Model().FirstOf(rest->until);
        if (rest->who == Owner().Name() && (!until || !ExplorModel::IsDone(*until)))
            return rest;
    }
    return nullptr;
}

void ExplorWanderer::Settle() {
    auto thing = m_rest ? Model().FirstOf(m_rest->objid) : nullptr;
    bool isSeen = thing && thing->isopen;
    Owner().SetLocalScale(isSeen ? 1 : 0);  // so it still hears when it can come out
    if (!isSeen)
        return;
    auto place = ExplorModel::PlaceOf(thing->itemindex);
    Vec3 foot = ExplorGround::ToWorld(place->arenaid, place->x, place->y);
    Owner().SetPosition(foot + Vec3(float(m_rest->x), float(m_rest->y)) * View::unit);
    // The order falls as the foot rises: a foot at y = 1 gives -9, one at y = 2.5 gives -24.
    Owner().Get<Sprite>()->SetOrder(int(std::lrint(-10 * foot.y)) + 1);
}

void ExplorWanderer::WanderOn() {
    if (!Model().IsOn())
        return;
    auto next = Next();
    // Staying at the same rest needs no fade, but the thing there may have opened meanwhile, so
    // the place is worked out again.
    if (next == m_rest)
        return Settle();
    m_rest = next;
    // The move waits until the owner has faded out, so the jump is not seen. Settle hides by scale
    // and not by fading, so fading in again does no harm where the new thing is still closed.
    FadeTo(&Owner(), 0, 0.6f).OnEnd([this] {
        Settle();
        FadeTo(&Owner(), 1, 0.6f);
    });
}

void ExplorWanderer::OnClick(const Touch&) {
    Sounds::Play("object_tap", 7);
    PunchScale(&Owner(), 0.2f, 0.4f);
}
