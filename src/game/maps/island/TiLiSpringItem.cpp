/*
 * Runs an island item that gives its drops three times and then has itself destroyed. Remember
 * ties a saved record to the tile, Ripe reads from it what can be taken, Taken writes back what is
 * left, and ShowRest hangs a countdown on it. Ripe, Taken and ShowRest use the record without a
 * check, so Remember has to come first.
 */
#include "game/maps/island/TiLiSpringItem.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/ui/MapSigns.h"

COMPONENT(TiLiSpringItem, IsolaItem);

static const bool s_class = IsolaItemCreateCtl::items.OfIds({"9200"}, Use<TiLiSpringItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kTimes = 3;

void TiLiSpringItem::Remember() {
    if (!m_tiliiteminfo) {
        IslandCells::CreateTiLiItemInfo(m_tileInfo->localPos);
        m_tiliiteminfo = IslandCells::GetTiliItemInfoByLocal(m_tileInfo->localPos);
    } else if (m_tiliiteminfo->localpos != m_tileInfo->localPos) {
        // The item stands on another cell now; the record is found by its local position, so it
        // has to follow.
        m_tiliiteminfo->localpos = m_tileInfo->localPos;
        Data().SaveIsolaStateInfo();
    }
}

// The field is emptied before the record is removed, so Remembers() is already false during that
// call.
void TiLiSpringItem::Forget() { IslandCells::RemoveTiliItemInfo(std::exchange(m_tiliiteminfo, nullptr)); }

std::vector<std::string> TiLiSpringItem::Ripe() const {
    if (!m_tiliiteminfo->GetIsCanCollect())
        return {};
    return m_tiliiteminfo->dropList.empty() ? std::vector<std::string>(2, ItemIds::islandSpark) : m_tiliiteminfo->dropList;
}

void TiLiSpringItem::Taken(std::vector<std::string> left) {
    TiLiItemInfo& info = *m_tiliiteminfo;
    info.dropList = std::move(left);
    if (info.dropList.empty()) {
        // A round counts when nothing is left: of two sparks, taking one changes neither count nor
        // time, taking the second changes both.
        ++info.collecttime;
        info.lastcollecttime = Clock::Now();
    }
    Data().SaveIsolaStateInfo();
    if (info.dropList.empty() && info.collecttime >= kTimes) {
        PlayEffect("ItemBursts");
        Owner().Send("DestroyItem");
    }
}

void TiLiSpringItem::TappedAtRest() {
    if (m_rest)
        m_rest->ClickForFree();
}

// The clock runs on into the second in which the spring gives again.
void TiLiSpringItem::ShowRest() {
    constexpr int kNextStamina = 8303;
    constexpr Vec3 kFoot{0, -0.58f};  // below the water
    if (m_rest)
        return;
    // The lambdas share the record itself, so they still hold it after Forget has emptied the
    // field.
    m_rest = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [info = m_tiliiteminfo] { return info->GetLeftTime() + 1; },
        .hurry = [info = m_tiliiteminfo](int seconds) {
            info->lastcollecttime -= seconds;
            Data().SaveIsolaStateInfo();
        },
        .videos = std::make_shared<int>(0),
        .stop = {},
        .over = [this] { ShowCrop(); },
        .waitsFor = kNextStamina,
    });
    m_rest->ShowTimes(m_tiliiteminfo->collecttime, kTimes);
    m_rest->Owner().Get<MapClock>()->Hang(kFoot);
}
