#include "game/land/MineraItem.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/core/CommonUtils.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LimitTime.h"

COMPONENT(MineraItem, KanFaItem);

static const bool s_class = ItemCreateManager::items.OfFamily("50", Use<MineraItem>);

// One that lies far ahead was begun while the device's clock was wrong: it is over.
int64_t MineActiviTyInfo::GetLeftTime() const {
    if (starTime > Clock::Now())
        return CommonUtils::IsPutBack(starTime) ? totalTime : 0;
    return starTime + totalTime - Clock::Now();
}

Object* MineraItem::Place(const Run& run) {
    auto& board = *ItemCreateManager::Instance();
    const Rec<MapTileInfo> free = InSight::Nearest({});
    if (!free)
        return nullptr;
    // Its record is there first: the mine looks for its run as soon as it stands.
    const std::string cell = free->localPos;
    auto record = std::make_shared<KanFaStateInfo>();
    record->localplace = cell;
    record->mineId = run->mineId;
    record->mineStartTime = run->starTime;
    KanFaModel::Instance().AddKanFaState(record);
    return board.CreateItemByIdLocal(std::to_string(run->itemId), cell);
}

void MineraItem::OnCreate() {
    EventManager::addEventListener(EventType::REMOVESUPERMINEEVENT, {this, &MineraItem::OnRemoveMineEvent});
}

void MineraItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    bool first = !m_tileInfo;
    KanFaItem::updateItemSprite(tileInfo);
    if (!first || !tileInfo->IsOpen() || Record()->mineId == 0)  // no event's: it stays
        return;
    runOf(Record()->mineId, Record()->mineStartTime, m_mineInfo);
    LimitTime::Show(&Owner(), {
        .left = [this] { return m_mineInfo ? m_mineInfo->GetLeftTime() : 0; },
        .busy = [this] { return Record() && Record()->state != KanFaStateInfo::Idle; },
        .over = [this] { RemoveSelfItem(); },
    });
}

std::string MineraItem::UsedUp(const Step& last) {
    if (Run run = std::exchange(m_mineInfo, nullptr)) {
        run->isComplete = true;
        workedOut(run);
    }
    return KanFaItem::UsedUp(last);
}

// Its event begins a new run.
void MineraItem::OnRemoveMineEvent(const EventData& event) {
    if (auto* run = event.data.If<Run>(); run && m_mineInfo && *run == m_mineInfo)
        RemoveSelfItem();
}
