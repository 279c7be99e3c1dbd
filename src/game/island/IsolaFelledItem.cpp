#include "game/island/IsolaFelledItem.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"

COMPONENT(IsolaFelledItem, FellingItem);

static const bool s_class = IsolaItemCreateCtl::items.OfKind(ItemInfo::Felling, Use<IsolaFelledItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static std::vector<Rec<IsolaFelledInfo>> RowsOf(const std::string& itemId) {
    auto rows = IsolaExcelData::isolaFelledList.All([id = ToInt(itemId)](const auto& row) { return row.itemId == id; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->step; });
    return rows;
}

std::vector<FellingItem::Step> IsolaFelledItem::Steps() const {
    std::vector<Step> steps;
    for (const auto& row : RowsOf(m_itemInfo->itemId))
        steps.push_back({row->needTiLi, row->needTime, row->dropId, 0, row->yuanDiItemId ? ToText(row->yuanDiItemId) : ""});
    return steps;
}

FellingItem::Progress IsolaFelledItem::RecordAt(const std::string& cell) {
    m_felledStateInfo = Data().GetFelledStateInfo(cell);
    if (!m_felledStateInfo) {
        m_felledStateInfo = std::make_shared<IsolaFelledStateInfo>();
        m_felledStateInfo->itemId = ToInt(m_itemInfo->itemId);
        m_felledStateInfo->localplace = cell;
        Data().AddFelledStateInfo(m_felledStateInfo);
    }
    const Rec<IsolaFelledStateInfo>& info = m_felledStateInfo;
    return {.cell = {info, &info->localplace},
            .step = {info, &info->curStep},
            .state = {info, &info->state},
            .seconds = {info, &info->cdTime},
            .began = {info, &info->preTime},
            .videos = {info, &info->watchTvTime},
            .drops = {info, &info->dropList},
            .save = [] { Data().SaveIsolaStateInfo(); }};
}

void IsolaFelledItem::RemoveRecord() { Data().RemoveFelledStateInfo(std::exchange(m_felledStateInfo, nullptr)); }

std::string IsolaFelledItem::UsedUp(const Step& last) {
    auto rows = RowsOf(m_itemInfo->itemId);
    bool growsBack = !rows.empty() && rows.back()->kid == 1 && Board().GetItemListByItemId(m_itemInfo->itemId).size() < 2;
    EventManager::dispatchEvent(EventType::KANFAWANBIEVENT, m_tileInfo->localPos);
    return growsBack ? m_itemInfo->itemId : last.leaves;
}
