/*
 * Keeps the signs over the zoo's waiting areas, answers taps on closed land, and parts the clouds
 * over areas that have become due. Each sign is brought up to date from RoleData by
 * UpdateMapTrans, so a refresh can be repeated at any time. One event opens what is due and the
 * other only refreshes the signs. A tap is offered to the signs first, then to cells under a
 * spell, and last to the area that the cell belongs to.
 */
#include "game/maps/zoo/ZoomMapOpen.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/GroundTap.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/maps/zoo/ZoomMapCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"
#include "game/ui/UITipsManager.h"

COMPONENT(ZoomMapOpen, Component);

static RoleData& Zoo() { return RoleData::Instance(); }
static const auto& Areas() { return GameModelManager::Instance().GetZooMapUnLockList(); }
static bool IsIsland(const ZooMapUnLockInfo& area) { return area.maptype >= ZoomMapCtl::firstIsland; }

void ZoomMapOpen::OnShow() { Hear(true); }
void ZoomMapOpen::OnHide() { Hear(false); }

void ZoomMapOpen::Hear(bool on) {
    // The same list serves for listening and for stopping, so an event added here is let go of on
    // hiding too.
    EventManager::Hear(on, this, {
        {EventType::CHECKZOOUNLOCKEVENT, &ZoomMapOpen::OnCheckOpenEvent},
        {EventType::ZOOUNLOCKANIMAL, &ZoomMapOpen::OnUnLockEvent},
    });
}

// Signs

void ZoomMapOpen::InitMapOpen() {
    // Islands get no sign. A tap on one is answered through its clouds, by way of WaitingAt.
    for (const auto& area : Areas())
        if (!IsIsland(*area))
            UpdateMapTrans(*area);
}

// Whom open land waits for stands where their house will be: nothing else lies there yet.
static Vec3 PlaceOfSign(const ZooMapUnLockInfo& area) {
    if (!Zoo().MapTypeIsOpen(area.maptype))
        return ZoomMapCtl::MiddleOf(area.maptype);
    const Cell house = Cell::Of(area.position);
    // The sign stands halfway between the house's cell and the one diagonally before it: for a
    // house at 4, 4 that is the middle between the centres of 4, 4 and 3, 3.
    return (Grid::Centre(house) + Grid::Centre(house + Cell{-1, -1})) * 0.5f;
}

void ZoomMapOpen::UpdateMapTrans(const ZooMapUnLockInfo& area) {
    // Asking for the sign makes an empty entry where there was none, which is why SignAt and
    // ClickMouseEvent both test the reference as well as the entry.
    Ref<Object>& sign = m_signs[area.maptype];
    // Both are needed before the sign goes. An area that is open while its family is still unmet
    // keeps it, now with the animal's picture in place of the level.
    if (Zoo().MapTypeIsOpen(area.maptype) && Zoo().GetHandbookInfo(ToText(area.unLocalAnimal)) > 0) {
        if (sign)
            sign->Destroy();
        return;
    }
    if (!sign) {
        sign = Layouts::Create("zoosign", &Owner());
        sign->SetName("yun" + ToText(area.maptype));
    }
    sign->SetPosition(PlaceOfSign(area));
    bool waits = !Zoo().MapTypeIsOpen(area.maptype);
    // Just one of the two plates is shown at a time, and SignAt relies on that to tell which of
    // them can be tapped.
    sign->Find("levelLock")->SetActive(waits);
    sign->Find("yunDI")->SetActive(!waits);
    sign->Get<MapSign>()->TurnInto(sign->Find(waits ? "levelLock" : "yunDI"));
    sign->At<Label>("levelLock/Text").SetText(ToText(area.zooLevel));
    sign->At<Image>("yunDI/animalLock").SetPicture(GameModelManager::Instance().IconOf(ToText(area.unLocalAnimal)));
}

// Taps on what lies under the clouds

void ZoomMapOpen::OnUpdate() {
    const Touch* tap = GroundTap();
    if (!tap)
        return;
    Cell cell = Grid::At(tap->world);
    // Signs come first, since one may stand over open cells, where WaitingAt finds nothing. The
    // spell is asked about before the area, because WaitingAt searches all of an area's cells and
    // could answer for an enchanted one too.
    if (auto area = SignAt(tap->world))
        ClickMouseEvent(*area);
    else if (ZoomMapCtl::IsUnderSpell(cell))
        UITipsManager::ShowZooMaigcTips();
    else if (auto area = ZoomMapCtl::WaitingAt(cell))
        ClickMouseEvent(*area);
}

// One that waits for an animal stands over land that is open.
Rec<ZooMapUnLockInfo> ZoomMapOpen::SignAt(Vec3 world) const {
    for (const auto& [type, sign] : m_signs)
        for (const char* part : {"levelLock", "yunDI"})
            if (auto plate = sign ? sign->Find(part) : nullptr; plate && plate->Shown()) {
                // In the plate's own coordinates its middle is 0, so half the size bounds it on
                // each side: a plate 200 wide takes taps between -100 and 100.
                const Vec3 at = plate->ToLocal(world);
                if (std::abs(at.x) < plate->Size().x / 2 && std::abs(at.y) < plate->Size().y / 2)
                    return GameModelManager::Instance().GetZooMapUnLockInfo(type);
            }
    return nullptr;
}

// Once the level is reached, an area with an animal opens that animal's panel, and an island
// without one is offered for sale. Below the level the player is told which one is needed, and the
// sign, if there is one, gives a jolt.
void ZoomMapOpen::ClickMouseEvent(const ZooMapUnLockInfo& area) {
    constexpr int kNeedsLevel = 180;
    auto animal = GameModelManager::Instance().ZooZooInfo().Get(area.unLocalAnimal);
    if (Zoo().ShownLevel() >= area.zooLevel) {
        if (animal)
            BasePanel::Open("ZooHabitatPanel", animal->type);
        else if (IsIsland(area))
            DialogManager::Call("OpenZooBuyLand", int{area.maptype});
        return;
    }
    UITipsManager::ShowUiTips(Replace(Texts::Of(kNeedsLevel), "|level|", ToText(area.zooLevel)), Tone::Locked);
    // Looked up with find, so that tapping an island leaves no empty entry among the signs.
    if (auto sign = m_signs.find(area.maptype); sign != m_signs.end() && sign->second)
        PunchScale(sign->second, 0.15f, 0.4f);
}

// A family has been met: its areas are open, and saved, before the clouds part.

void ZoomMapOpen::OnCheckOpenEvent(const EventData&) {
    constexpr float kFirstLook = 2;
    // Several areas may be due at once, and all of them open within this one call. OpenYun
    // remembers an area as open, so the same event coming again passes it by.
    for (const auto& area : Areas())
        if (ZoomMapCtl::IsDue(*area) && !Zoo().MapTypeIsOpen(area->maptype)) {
            LookOn(LandAreas::cloudsPart + kFirstLook);
            // The camera is sent there before the clouds part. ZOOMAPOPENEVENT goes out last, when
            // the area is open and its sign has changed.
            EventManager::dispatchEvent(EventType::MOVECAMERA, ZoomMapCtl::MiddleOf(area->maptype));
            OpenYun(*area);
            ZooLessons::TellOfBush();
            EventManager::dispatchEvent(EventType::ZOOMAPOPENEVENT, area);
        }
}

void ZoomMapOpen::OpenYun(const ZooMapUnLockInfo& area) {
    Sounds::Play("fog_open");
    // The area must be open before UpdateMapTrans runs below, as the sign's plate and place depend
    // on it. Both the map and the item board have to be in the scene by now.
    Scene::Find<ZoomMapCtl>()->OpenMapByUnLockInfo(area);
    // The grant may come back empty, and then no magic item is made.
    if (auto info = Zoo().GrantMagic(area.zooLevel))
        ZooMagicItem::Create(info, *Scene::Find<ZoomItemCreateCtl>());
    UpdateMapTrans(area);
}
