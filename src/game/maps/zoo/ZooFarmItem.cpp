/*
 * Runs a crop whose growth is kept in a record of the saved role data, found by the cell it stands
 * on. Remember ties the item to that record or makes one and Forget drops it, so Ripe, Taken and
 * the taps need Remember to have run first. Once the record's time is up, Ripe draws the crop and
 * saves it, and Taken stores what is left. An emptied crop grows again until the row's number of
 * harvests is reached; then another item takes the cell.
 */
#include "game/maps/zoo/ZooFarmItem.h"

#include "engine/core/Object.h"
#include "game/board/ItemSprite.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooFarmInfo.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"

COMPONENT(ZooFarmItem, ZooPrefabItem);

constexpr int kBush = 13;  // a kind of items
// The constant is there only for its initialiser, which ties items of this kind to the component
// before the game runs.
static const bool s_class = ZoomItemCreateCtl::items.OfKind(kBush, Use<ZooFarmItem>);

static RoleData& Zoo() { return RoleData::Instance(); }

Rec<ZooFarmInfo> ZooFarmItem::Row() const { return GameModelManager::Instance().GetZooFarmInfo(m_itemInfo->itemId); }

// A new one is ripe at once.
void ZooFarmItem::Remember() {
    const std::string& cell = m_tileInfo->localPos;
    if (!m_farmStateInfo) {
        m_farmStateInfo = Zoo().GetZooFarmStateInfo(cell);
        if (!m_farmStateInfo && Row()) {
            m_farmStateInfo = std::make_shared<ZooFarmStateInfo>(ZooFarmStateInfo::New(*Row(), cell));
            Zoo().AddZooFarmStateList(m_farmStateInfo);
        }
    } else if (m_farmStateInfo->localplace != cell) {
        // The record is looked up by cell on the next visit, so after a move the new cell has to
        // be written and saved.
        m_farmStateInfo->localplace = cell;
        RoleData::SaveRoleData();
    }
}

// The exchange empties the member before the record is removed, so Remembers() is already false
// during the removal.
void ZooFarmItem::Forget() { Zoo().RemoveFarmStateList(std::exchange(m_farmStateInfo, nullptr)); }

// Drawn when it has ripened, and kept until the last of it is taken.
std::vector<std::string> ZooFarmItem::Ripe() const {
    ZooFarmStateInfo& farm = *m_farmStateInfo;
    if (farm.GetLeftTime() > 0)
        return {};
    // A new draw happens only while growing or with an empty list. It is saved at once, so a later
    // call hands out the same crop.
    if (farm.state == ZooFarmStateInfo::Growing || farm.dropItemList.empty()) {
        farm.state = ZooFarmStateInfo::Ripe;
        farm.dropItemList = CommonUtils::AddCreateItemToList(GameModelManager::Instance().GetZooDropListById(Row()->dropId));
        RoleData::SaveRoleData();
    }
    return farm.dropItemList;
}

void ZooFarmItem::Taken(std::vector<std::string> left) {
    m_farmStateInfo->dropItemList = std::move(left);
    if (!m_farmStateInfo->dropItemList.empty())
        return RoleData::SaveRoleData();
    auto row = Row();
    // With dropTimes 3 the count goes to 1 and 2 and the bush grows again; at 3 the test fails and
    // it is replaced.
    if (++m_farmStateInfo->clickTimes < row->dropTimes) {
        m_farmStateInfo->Grow(row->growTime);
        return RoleData::SaveRoleData();
    }
    ItemCreateFactory& board = Board();
    // Board and cell are fetched beforehand, the cell as a copy, because nothing may be read
    // through the item after DestroyItem.
    const std::string cell = m_tileInfo->localPos;
    Owner().Send("DestroyItem");
    board.CreateItemByIdLocal(row->yuandiId, cell);
}

// The first tap shows how long it takes, the next offers to shorten that.
void ZooFarmItem::TappedAtRest() {
    if (m_clock)
        return m_clock->ClickForFree();
    m_clock = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [farm = m_farmStateInfo] { return farm->GetLeftTime(); },
        .hurry = [farm = m_farmStateInfo](int seconds) {
            // Left time and hurry hold the same shared record as the item, so shortening needTime
            // counts for both.
            farm->needTime -= seconds;
            RoleData::SaveRoleData();
        },
        .videos = std::make_shared<int>(0),
        .stop = {},
        .over = [this] { ShowCrop(); },
    });
    m_clock->ShowTimes(m_farmStateInfo->clickTimes, Row()->dropTimes);
}

void ZooFarmItem::ShowRipe() {
    ShowLook();
    PlayComoseEffect();
    ZooLessons::BushIsRipe();
}

void ZooFarmItem::ShowRest() { Owner().Get<ItemSprite>()->SetPicture("itemIcon/" + Row()->growIcon); }
