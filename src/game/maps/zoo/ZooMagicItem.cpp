/*
 * Puts a firefly on the map for each entry in zooMagicList and lets it hover. A tap sends it to
 * the first cell of its openList; there Land has the listed cells opened, takes the entry off the
 * list and removes the object. A firefly that is carried elsewhere saves its new place in its
 * entry.
 */
#include "game/maps/zoo/ZooMagicItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZoomMapCtl.h"

COMPONENT(ZooMagicItem, Floating);

static RoleData& Zoo() { return RoleData::Instance(); }

void ZooMagicItem::CreateAll(ItemCreateFactory& board) {
    // Goes over a copy, so a change to the list meanwhile can't upset the loop.
    for (const auto& info : std::vector(Zoo().zooMagicList))
        Create(info, board);
}

ZooMagicItem* ZooMagicItem::Create(const Rec<ZooItemOpenInfo>& info, ItemCreateFactory& board) {
    constexpr int kFirst = 3;
    Object* object = Layouts::Create("zoofirefly", &board.Owner());
    object->SetPosition(Grid::Read(info->positon));
    object->Add<Collider>().SetBox({-0.5f, -0.5f, 1, 1});
    auto item = object->Get<ZooMagicItem>();
    item->m_magicInfo = info;
    item->Hover();
    if (info->level == kFirst)
        item->ShowArrowUI();
    return item;
}

void ZooMagicItem::ShowArrowUI() { Owner().Find("arrowUI")->SetActive(true); }

void ZooMagicItem::Hover() {
    // PutDown calls this again, and a second hover on top of the first would pull at the same
    // height.
    Tweens::Kill(&Owner());
    MoveLocalY(&Owner(), Owner().LocalPosition().y + 0.2f, 1.5f).SetEase(Ease::InQuad).SetLoops(-1, Loop::BackAndForth);
}

void ZooMagicItem::PutDown() {
    Vec3 place = Owner().Position();
    // Keeps x and y but always writes -2 as the depth. Create reads this place on the next visit.
    m_magicInfo->positon = Grid::Write({place.x, place.y, -2});
    RoleData::SaveRoleData();
    Hover();
}

// Who leaves before it has landed finds it again.
void ZooMagicItem::Clicked() {
    // Further taps during the flight are ignored.
    if (std::exchange(m_used, true))
        return;
    Owner().Find("arrowUI")->SetActive(false);
    Sounds::Play("firefly_tap");
    Vec3 land = Grid::Centre(Cell::Of(m_magicInfo->openList.front()));
    EventManager::dispatchEvent(EventType::MOVECAMERA, land);
    // The hover repeats without end and would fight with the flight over y.
    Tweens::Kill(&Owner());
    After(&Owner(), 0, [this] { Owner().Get<Collider>()->SetEnabled(false); });  // this touch was its own
    MoveTo(&Owner(), land, 1.2f).SetEase(Ease::InOutSine).OnEnd([this] { Land(); });
}

void ZooMagicItem::Land() {
    Sounds::Play("firefly_fall");
    if (auto land = Scene::Find<ZoomMapCtl>())
        land->OpenMapByOpenList(m_magicInfo->openList);
    Zoo().RemoveMagicInfo(m_magicInfo);
    Owner().Find("light")->SetActive(true);
    ScaleTo(Owner().Find("fly"), 0, 0.4f).SetEase(Ease::InBack);
    // Leaves time for the light and for the 0.4 seconds in which the fly shrinks.
    Owner().Destroy(2);
}
