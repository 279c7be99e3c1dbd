// Christmas and Halloween dress the main map for as long as the calendar says. One sees it from the next visit on.

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/Calendar.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

namespace {
struct Festival {
    int id, look;
    const char* end;  // under which the store knows when it is over
};
}
static constexpr Festival kFestivals[] = {{61, 1, "christmasClosetime"}, {60, 2, "halloweenClosetime"}};

// None lasts as long as a month. One that seems to was seen by a clock that has been put back.
static void Look(const Festival& festival) {
    constexpr int64_t kMonth = 30 * Clock::kDay;
    int& look = GameData::Instance().isChristmas;
    if (int64_t end = Store::Int64(festival.end)) {
        if (int64_t left = end - Clock::Now(); left > 0 && left < kMonth)
            return;
        Store::SetInt(festival.end, 0);
        if (look == festival.look)
            look = 0;
    } else if (Rec<ActivityServerInfo> entry = Calendar::Find(festival.id)) {
        int64_t length = ToInt(entry->activity_param) * Clock::kDay;
        if (int64_t start = Calendar::Begun(festival.id, length)) {
            Store::SetInt(festival.end, start + length);
            look = festival.look;
        }
    }
}

static const bool s_clock = Hooks::eachSecond.Add([] {
    for (const Festival& festival : kFestivals)
        Look(festival);
});
