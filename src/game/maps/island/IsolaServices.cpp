// What the rest of the game asks of the islands: whether gifts for them are of use, and what to remind an absent player of.

#include <algorithm>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/NetRecords.h"
#include "game/player/letters/Gifts.h"
#include "game/ui/Rewards.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Bought, or a gift: it comes on top of what has grown meanwhile. When no island is there, or its time is up, it waits for the next
// one.
static void AddStamina(int count) {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    if (Data().GoesOn()) {
        Data().UpdateRecoverTiLi();
        info.AddBoughtTili(count);
    } else
        info.extendTili += count;
    Data().SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// As long as there is time to spend it. The island that stays has all the time in the world, and reminds nobody.
static void RemindOfStamina(NoticeDataInfo& notice) {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    int64_t wait = info.UntilTiliIsFull();
    if (!Data().IsolaIsOpen() || info.tiLiNum >= info.GetIsolaMaxTili() || wait >= Data().Island()->GetLeftTime())
        return;
    notice.seventh_status = 1;
    notice.seventh_time = Clock::Now() + std::max<int64_t>(0, wait);
}

// The suns there rest while the player is away.
static void SaveSunTime() {
    if (!IsolaDataCtl::IsThere() || !Data().IsolaIsOpen())
        return;
    Data().Island()->sunNengliangTime = App::LastSeen();
    Data().SaveIsolaStateInfo();
}

static const bool s_serves = [] {
    static Living self;
    Gifts::islandRuns.Add([] { return Data().IsolaIsOpen(); });
    NoticeDataInfo::fill.Add(RemindOfStamina);
    Hooks::newDay.Add([] { Data().FreshVideoTiLiTimes(); });
    App::paused.Listen(&self, SaveSunTime);
    App::quitting.Listen(&self, SaveSunTime);
    return Rewards::AddCurrency(ItemIds::kIslandStamina, AddStamina);
}();
