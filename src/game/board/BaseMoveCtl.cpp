#include "game/board/BaseMoveCtl.h"

#include <array>
#include <map>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemShowTips.h"
#include "game/board/MergeRule.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"

COMPONENT(BaseMoveCtl, Component, updateComposeState, DestroyItem);

constexpr float kClickDistance = 6.2f;  // canvas units
constexpr float kStand = 0.53f;         // above the cell's lower corner
constexpr int kFelling = 22, kZooObstacle = 1001;

static GameMapInfoManager& MapOf(const std::string& scene) {
    if (scene == "ZoomScene")
        return GlobalManager::zoomMapCtl();
    if (scene == "MainScene")
        return GlobalManager::mainMapCtl();
    return scene.find("ExploreLand") != std::string::npos ? GlobalManager::explormapctl() : GlobalManager::isolaMapCtl();
}

void BaseMoveCtl::OnCreate() {
    Object* parent = Owner().Parent();
    m_itemFactory = parent ? parent->GetUp<ItemCreateFactory>() : nullptr;
    m_MapCtl = &MapOf(Scene::Name());
}

// A press that ends in any other way than by a release frees the camera too.
void BaseMoveCtl::OnHide() {
    if (std::exchange(m_down, false))
        GameCameraCtl::Release();
    StopLongClick();
}

// Cell and place

void BaseMoveCtl::SetItem(const Rec<MapTileInfo>& tileInfo) {
    m_tileInfo = tileInfo;
    m_itemInfo = GameModelManager::Instance().GetItemInfoById(tileInfo->itemId);
    if (auto* item = Owner().Get<BaseItem>())
        item->updateItemSprite(tileInfo);
    UpdateSortOrder(0);
}

void BaseMoveCtl::UpdateSortOrder(int index) {
    if (auto* item = Owner().Get<BaseItem>())
        item->UpdateSortOrder(index);
}

void BaseMoveCtl::MoveToEndPos(bool isAction) {
    Vec3 place = m_tileInfo->GetWorldVec3() + Vec3(0, kStand);
    Tweens::KillId("board", &Owner());
    if (!isAction) {
        Owner().SetPosition(place);
        return UpdateSortOrder(0);
    }
    Ref<BaseMoveCtl> self = this;
    ::MoveTo(&Owner(), place, 0.5f).SetId("board", &Owner()).OnEnd([self] { self->UpdateSortOrder(0); });
}

// Both cells keep their records; the items change places between them.
void BaseMoveCtl::moveToEmpty(const Rec<MapTileInfo>& tileInfo) {
    std::swap(m_tileInfo->localPos, tileInfo->localPos);
    std::swap(m_tileInfo->wordpPos, tileInfo->wordpPos);
    Map().UpdateOpenMapDic(m_tileInfo);
    Map().UpdateOpenMapDic(tileInfo);
    SetItem(m_tileInfo);
    MoveToEndPos(true);
    Owner().SendDown("DestroyPanel");
}

void BaseMoveCtl::SwitchItem(BaseMoveCtl& move1, BaseMoveCtl& move2) {
    std::swap(move1.m_tileInfo->localPos, move2.m_tileInfo->localPos);
    std::swap(move1.m_tileInfo->wordpPos, move2.m_tileInfo->wordpPos);
    for (BaseMoveCtl* move : {&move1, &move2}) {
        Map().UpdateOpenMapDic(move->m_tileInfo);
        move->SetItem(move->m_tileInfo);
        move->MoveToEndPos(true);
        move->Owner().SendDown("DestroyPanel");
    }
}

void BaseMoveCtl::DestroyItem() {
    Owner().Send("GoBackWork");
    if (m_itemFactory)
        m_itemFactory->RemoveInList(&Owner());
    Tweens::Kill(&Owner());
    m_tileInfo->ResetToEmpty();
    Map().UpdateOpenMapDic(m_tileInfo);
    Owner().Destroy();
}

// Touch

void BaseMoveCtl::OnPress(const Touch& touch) {
    if (Touches::OverWidget(touch) || Clock::Time() - m_clicktime < 0.5 || isInCompose || CommondInfo::forbidclick || !MayPress())
        return;
    m_clicktime = Clock::Time();
    m_down = true;
    isMove = islongclick = false;
    isCheck.clear();
    targetItem = nullptr;
    m_lastPos = touch.screen;
    lastVec3Int = Grid::At(touch.world);
    m_longPress = Start([](BaseMoveCtl* self) -> Task {
        co_await Seconds(0.6f);
        self->LongClick();
    }(this));
    static const std::set<std::string> kFixed{"2006", "2010", "2011", "2012"};
    if (!m_itemInfo || m_itemInfo->kindType == kFelling || kFixed.contains(m_itemInfo->itemType))
        return;
    GameCameraCtl::Hold(this);
    // It answers within the frame: it grows a little towards the finger.
    ScaleTo(&Owner(), 1.12f, 0.08f).SetId("lift", &Owner());
    Sounds::Play("object_tap");
    EventManager::dispatchEvent(EventType::SELECSCENEITEM);
}

void BaseMoveCtl::LongClick() {
    if (!m_down || isMove || !m_itemInfo || m_tileInfo->limit)
        return;
    islongclick = true;
    ItemTipsObjt = ItemShowTips::Open(m_itemInfo->itemId, Owner().Position(), m_itemFactory);
    EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(m_itemInfo->itemId, 1));
}

void BaseMoveCtl::StopLongClick() {
    m_longPress.Stop();
    if (ItemTipsObjt)
        ItemTipsObjt->Destroy();
    if (std::exchange(islongclick, false))
        EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(m_tileInfo->itemId, 2));
}

void BaseMoveCtl::OnHold(const Touch& touch) {
    if (m_down && !GameCameraCtl::canmove())
        DragStep(touch);
}

void BaseMoveCtl::DragStep(const Touch& touch) {
    if (((touch.screen - m_lastPos) / Window::Scale()).Length() < kClickDistance)
        return;
    StopLongClick();
    isMove = true;
    m_lastPos = touch.screen;
    Tweens::KillId("board", &Owner());
    Owner().SetPosition({touch.world.x, touch.world.y, 0});
    Cell cell = Grid::At(touch.world);
    if (IscanCompos || m_itemInfo->itemId == MergeRule::wildcard)
        checkCompose(cell);
    lastVec3Int = cell;
    UpdateSortOrder(200);
}

void BaseMoveCtl::OnRelease(const Touch& touch) {
    if (!std::exchange(m_down, false))
        return;
    GameCameraCtl::Release();
    bool rested = islongclick;
    StopLongClick();
    Tweens::KillId("lift", &Owner());
    ScaleTo(&Owner(), 1, 0.15f).SetEase(Ease::OutBack).SetId("lift", &Owner());
    if (rested)
        return;
    if (!std::exchange(isMove, false)) {
        if (touch.phase == Phase::Ended && ((touch.screen - m_lastPos) / Window::Scale()).Length() < kClickDistance)
            Owner().Send("ClickPrefaItem");
        return;
    }
    dragOneType();
    Sounds::Play("object_release");
}

// Where an item goes that doesn't merge

void BaseMoveCtl::dragOneType() {
    if (isCheck.size() >= 2)
        return ConfigCompose();
    removeCheckList();
    std::string key = lastVec3Int.Key();
    Rec<MapTileInfo> cell = Map().GetMapTileInfoByLocal(key);
    if (!cell || key == m_tileInfo->localPos)
        return MoveToEndPos(true);
    if (Map().IsInIdleList(key) >= 0)
        return moveToEmpty(cell);
    if (takesIn(*this, cell))
        return;

    Object* object = m_itemFactory ? m_itemFactory->GetItemByLoacl(lastVec3Int) : nullptr;
    BaseMoveCtl* occupant = PartOf<BaseMoveCtl>(object);
    if (!occupant || occupant->isInCompose)
        return MoveToEndPos(true);
    Rec<ItemInfo> info = occupant->m_itemInfo;
    bool fixed = !info || info->kindType == kFelling || info->kindType == kZooObstacle || info->itemType == "2012"
              || info->itemType == "2010" || info->itemType == "2011";
    if (fixed || cell->limit || (cell->openType != 0 && cell->openType != 4))
        return MoveToEndPos(true);
    if (info->itemId == m_itemInfo->itemId && m_itemInfo->composeId.empty() && m_itemInfo->itemType == "2002")
        Hooks::showTip(65);
    if (!cell->flagItemId.empty() && !MoveToForItem())
        return MoveToEndPos(true);

    // The occupant makes way: to the nearest free cell, or into the place that the dragged item leaves.
    auto way = Map().GetNearTile(lastVec3Int, 1, m_tileInfo->localPos);
    if (way.empty() || way.front() == m_tileInfo)
        return SwitchItem(*this, *occupant);
    occupant->moveToEmpty(way.front());
    moveToEmpty(way.front());
}
