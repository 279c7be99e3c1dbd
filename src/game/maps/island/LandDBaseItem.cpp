/*
 * Takes in an island's cargo and hands out what was in it. A tap on a cargo item finds the harbour
 * in the scene, which adds the contents to the island's basedrops. From there DropItem puts things
 * on the map, after the cargo's flight or on a tap on the harbour. basedrops is part of the
 * island's record, so what found no room can wait there.
 */
#include "game/maps/island/LandDBaseItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItem.h"
#include "game/maps/island/IsolaItemCreateCtl.h"

COMPONENT(LandDBaseItem, Component);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Returns false when the scene has no harbour, and the cargo is then left untouched.
static const bool s_tap = IsolaItemCreateCtl::taps.OfFamily("2014", [](BaseItem& cargo) {
    auto harbour = Scene::Find<LandDBaseItem>();
    if (harbour)
        harbour->OnLandDBaseExchangeEvent(cargo);
    return harbour != nullptr;
}, Texts::tapToCollect);

void LandDBaseItem::OnFirstFrame() {
    // The touch area narrows upwards, from 1 wide at the foot to 0.8 at a height of 1.8.
    Owner().Add<Collider>().SetPolygons({{{-0.5f, 0}, {-0.4f, 1.8f}, {0.4f, 1.8f}, {0.5f, 0}}});
    ShowItemTip();
}

void LandDBaseItem::OnClick(const Touch&) {
    Sounds::Play("object_tap");
    PunchScale(&Owner(), 0.1f, 0.2f);
    DropItem();
}

// The cargo is unpacked and saved before it flies.
void LandDBaseItem::OnLandDBaseExchangeEvent(BaseItem& cargo) {
    constexpr float kFlight = 0.5f;
    auto island = Data().Island();
    if (!island)
        return;
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    // The copy and the contents must be taken before DestroyItem is sent, as both are read from
    // the cargo. Only the copy flies.
    Object* flying = cargo.Owner().CopyLook(Owner().Parent());
    auto things = IsolaItem::Unpack(*cargo.Info(), Owner().Position());
    // New things go to the end, behind those that already wait.
    island->basedrops.insert(island->basedrops.end(), things.begin(), things.end());
    cargo.Owner().Send("DestroyItem");
    Data().SaveIsolaStateInfo();
    JumpTo(flying, Owner().Position(), 1, 1, kFlight);
    flying->Destroy(kFlight);
    After(&Owner(), kFlight, [this] {
        PunchScale(&Owner(), 0.1f, 0.2f);
        DropItem();
    });
}

void LandDBaseItem::DropItem() {
    auto island = Data().Island();
    if (!island || island->basedrops.empty())
        return;
    Vec3 place = Owner().Position();
    if (ItemCreateFactory::Shown()->CreateItemByList(island->basedrops, Grid::At(place).Key(), place))
        Sounds::Play("drop_object");
    Data().SaveIsolaStateInfo();
    ShowItemTip();
}

// What comes out next
void LandDBaseItem::ShowItemTip() {
    auto island = Data().Island();
    // The old tip goes first, so there is never more than one, and none is left once basedrops is
    // empty.
    if (itemTips)
        itemTips->Destroy();
    if (!island || island->basedrops.empty())
        return;
    itemTips = Layouts::Create("ItemSceneTips", &Owner());
    itemTips->Get<ItemSceneTips>()->UpdateIcon(island->basedrops.front(), ItemSceneTips::Gift);
}
