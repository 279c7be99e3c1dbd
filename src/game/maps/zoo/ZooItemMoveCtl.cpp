#include "game/maps/zoo/ZooItemMoveCtl.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"

COMPONENT(ZooItemMoveCtl, BaseMoveCtl);

// While the other hand carries something nobody looks for another thing in a panel.
void ZooItemMoveCtl::OnPress(const Touch& touch) {
    const bool isFree = GameCameraCtl::canmove();
    BaseMoveCtl::OnPress(touch);
    if (isFree && m_itemInfo && !touch.over)
        pressed(*m_itemInfo);
}

bool ZooItemMoveCtl::MayDrag() const {
    return BaseMoveCtl::MayDrag() && !CommondInfo::zoousemagent && m_tileInfo->flagItemId.empty()
        && m_itemInfo->kindType != ItemInfo::ZooObstacle;
}

bool ZooItemMoveCtl::MayDrop() const {
    constexpr int kMerging = 1;  // the last step of the lesson that is about it
    bool learns = GameCameraCtl::lessonRuns() && RoleData::Instance().zooGuide <= kMerging && !Merges();
    if (learns)
        EventManager::dispatchEvent(EventType::ZOOCOMPLETEGUIDE, false);
    return !learns;
}

// The first of a family that is fully grown: somebody would like to have one like it.
void ZooItemMoveCtl::ComposeNewInfo(const Merge& merge) {
    constexpr int kFirstRabbit = 4015;
    int id = ToInt(merge.newInfo->itemId);
    auto grown = GameModelManager::Instance().GetMaxLevelZooInfo(id);
    if (grown && grown->itemId == id && id != kFirstRabbit && RoleData::Instance().GetHandbookInfo(merge.newInfo->itemId) == 0)
        BasePanel::Tell(BasePanel::Offer, "ZooSellAnimalPanel", std::pair(id, Owner().Position()), {}, ToText(id));
}
