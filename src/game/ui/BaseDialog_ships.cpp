// The planes that carry rewards from a dialog to the map.

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

namespace {
struct ShipPlace {
    const char* mark;  // in the dialog
    Vec2 offset;
};
}
static const std::map<std::string, ShipPlace> kPlaces{
    {"uipanelship", {"view/feiji", {}}},
    {"activityship", {"view/feiji", {106, -42}}},  // of an event's track
    {"uikuangship", {"view/feiji1", {}}},          // of what an event puts on the map
    {"bombship", {"view/feiji2", {}}},
};

BaseDialog::Ship& BaseDialog::CreateUiShip(const std::string& shipName) {
    Ship& ship = m_ships[shipName];
    if (ship.plane)
        return ship;
    const ShipPlace& place = kPlaces.at(shipName);
    Object* mark = Owner().Find(place.mark);
    if (!mark)
        mark = m_baseView;
    ship.plane = Layouts::Create("prefab_feiJi", &Owner());
    ship.plane->SetName(shipName);
    ship.plane->SetPosition(mark->ToWorld(place.offset));
    ship.plane->SetLocalScale(0);
    ScaleTo(ship.plane, mark->LocalScale(), 0.3f).SetEase(Ease::OutBack);
    ship.cargo = std::make_shared<FeiJiInfo>();
    ship.plane->Send("UpdateFeiJiInfo", ship.cargo);
    return ship;
}

void BaseDialog::FlyItemToUIShip(Object* icon, const std::string& itemId, int itemNum, const std::string& shipName) {
    std::vector<ItemReawrdInfo> reward{{ToInt(itemId), itemNum}};
    if (Rewards::IsCounted(reward[0].itemId)) {
        Rewards::Grant(reward);
        return FlyingReward::FlyGoldItem(itemId, icon->Position(), itemNum);
    }
    Ship& ship = CreateUiShip(shipName);
    Rewards::Grant(reward, ship.cargo);
    // It belongs to the plane, and goes with it when the dialog closes meanwhile.
    Object* piece = icon->CopyLook(ship.plane);
    piece->SetPosition(icon->Position());
    Vec3 hop = piece->LocalPosition() + Vec3(113, -113);
    Sequence flight = Sequence::On(piece);
    flight.Append(PathTo(piece, {piece->LocalPosition() + Vec3(80, -20), hop}, 0.3f, true, true));
    flight.Append(MoveLocal(piece, {0, -50}, 0.56f).SetEase(Ease::Linear)).Join(ScaleTo(piece, 0.5f, 0.56f));
    flight.OnEnd([piece = Ref<Object>(piece), ship] {
        piece->Destroy();
        ship.plane->Send("UpdateFeiJiInfo", ship.cargo);
        ship.plane->Send("PlayFeiruEffect");
    });
}

void BaseDialog::MoveUiShips() {
    for (auto& [name, ship] : std::exchange(m_ships, {}))
        if (ship.plane)
            ship.plane->Send("Land", ship.cargo);
}
