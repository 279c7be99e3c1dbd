// The planes that carry rewards from a dialog to the map.

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

namespace {
struct ShipPlace {
    const char* mark;  // in the dialog
    Vec2 offset;
};

// Sits on a dialog, whose plane keeps its place when a phone is folded.
class Berth : public Component {
public:
    // The mark finds its own new place within this frame.
    void OnResize() override {
        After(&Owner(), 0, [this] {
            if (plane && plane->Parent() == &Owner())
                plane->SetPosition(place());
        });
    }

    Ref<Object> plane;
    std::function<Vec3()> place;
};
}
COMPONENT(Berth, Component);

static const std::map<std::string, ShipPlace> kPlaces{
    {"uipanelship", {"view/feiji", {}}},
    {"activityship", {"view/feiji", {106, -42}}},  // of an event's track
    {"uikuangship", {"view/feiji1", {}}},          // of what an event puts on the map
    {"bombship", {"view/feiji2", {}}},
};

// A plane is seen whole, whatever the screen's size.
static Vec3 OnScreen(Vec3 place, Vec2 scale) {
    Rect shown = View::ShownNow();
    Vec2 half = Vec2(90, 120) * scale;
    return {std::clamp(place.x, shown.x + half.x, shown.x + shown.w - half.x),
            std::clamp(place.y, shown.y + half.y, shown.y + shown.h - half.y)};
}

BaseDialog::Ship& BaseDialog::CreateUiShip(const std::string& shipName) {
    Ship& ship = m_ships[shipName];
    if (ship.plane)
        return ship;
    const ShipPlace& place = kPlaces.at(shipName);
    const Ref<Object> mark = Owner().Find(place.mark);
    ship.plane = Layouts::Create("prefab_feiJi", &Owner());
    ship.plane->SetName(shipName);
    Berth& berth = Owner().Add<Berth>();
    berth.plane = ship.plane;
    const Vec3 size = mark ? mark->LocalScale() : Vec3(1, 1, 1);
    berth.place = [=, this] {
        Vec2 corner = m_baseView->Size() * Vec2(0.5f, -0.5f) + Vec2(30, 130);
        Vec3 world = mark ? mark->ToWorld(place.offset) : m_baseView->ToWorld(corner + place.offset);
        return OnScreen(world, Owner().WorldScale() * size.XY());
    };
    ship.plane->SetPosition(berth.place());
    ship.plane->SetLocalScale(0);
    ScaleTo(ship.plane, size, 0.3f).SetEase(Ease::OutBack);
    ship.cargo = std::make_shared<FeiJiInfo>();
    ship.plane->Send("UpdateFeiJiInfo", ship.cargo);
    return ship;
}

BaseDialog::Ship* BaseDialog::Take(const ItemReawrdInfo& reward, Vec3 from, const std::string& shipName) {
    // The planes of a dialog that is closing have left: another one comes to the map.
    if (Rewards::IsCounted(reward.itemId) || m_closing) {
        Rewards::Give({reward}, from);
        return nullptr;
    }
    Ship& ship = CreateUiShip(shipName);
    ship.plane->Send("Carry", reward);
    Rewards::Grant({reward}, ship.cargo);
    return &ship;
}

void BaseDialog::FlyAboard(Object* piece, const Ship& ship) {
    Vec3 start = piece->LocalPosition(), basket = Vec3(Owner().ToLocal(ship.plane->Position())) + Vec3(0, -50);
    Sequence flight = Sequence::On(piece);
    flight.Append(PathTo(piece, {start + Vec3(26, 14), start + Vec3(40, -30)}, 0.3f, true, true));
    flight.Append(MoveLocal(piece, basket, 0.56f).SetEase(Ease::InSine)).Join(ScaleTo(piece, 0.5f, 0.56f));
    flight.OnEnd([piece = Ref<Object>(piece), ship] {
        piece->Destroy();
        ship.plane->Send("UpdateFeiJiInfo", ship.cargo);
        ship.plane->Send("PlayFeiruEffect");
    });
}

void BaseDialog::FlyItemToUIShip(Object* icon, const std::string& itemId, int itemNum, const std::string& shipName) {
    Ship* ship = Take({ToInt(itemId), itemNum}, icon->Position(), shipName);
    if (!ship)
        return;
    Object* piece = icon->CopyLook(&Owner());
    piece->SetPosition(icon->Position());
    FlyAboard(piece, *ship);
}

void BaseDialog::Give(const ItemReawrdInfo& reward, Vec3 from) {
    if (Ship* ship = Take(reward, from, "uipanelship"))
        FlyAboard(FlyingReward::Create(ToText(reward.itemId), 0, &Owner(), from), *ship);
}

// What still flies doesn't cross their way. It counts all the same.
void BaseDialog::MoveUiShips() {
    constexpr float kFades = 0.15f;
    if (!m_ships.empty())
        for (FlyingReward* icon : Scene::FindAll<FlyingReward>())
            FadeTo(&icon->Owner(), 0, kFades);
    for (auto& [name, ship] : std::exchange(m_ships, {}))
        if (ship.plane)
            ship.plane->Send("Land", ship.cargo);
}
