// While the pet cards are on, other events' tracks give goods for pets on some of their levels.

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Tables.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/Rewards.h"

namespace {
// Levels, items and counts stand in the same order, joined by ";". Several items on one level are joined by ",", and so are
// their counts.
struct PetRewardConfig {
    int sortid = 0;
    int activityid = 0;
    std::string replacelevel, replacereward, replacerewardnum;
    std::string replacepaylevel, replacepayreward, replacepayrewardnum;
    RECORD(PetRewardConfig, sortid, activityid, replacelevel, replacereward, replacerewardnum, replacepaylevel,
           replacepayreward, replacepayrewardnum);
};

// Events, golden tracks and levels that give something else, and what
using Instead = std::map<std::tuple<int, bool, int>, std::vector<ItemReawrdInfo>>;
}
static KeyedTable s_rows("petRewardConfigs", &PetRewardConfig::activityid, "petexcelconfig");

static void Read(Instead& instead, int event, bool golden, const std::string& ofLevels, const std::string& ofItems,
                 const std::string& ofCounts) {
    const auto levels = Split(ofLevels, ';'), items = Split(ofItems, ';'), counts = Split(ofCounts, ';');
    for (size_t i = 0; i < std::min({levels.size(), items.size(), counts.size()}); ++i)
        instead.try_emplace({event, golden, ToInt(levels[i])}, Rewards::Of(Split(items[i], ','), Split(counts[i], ',')));
}

static FromTables<Instead> s_instead([] {
    Instead instead;
    for (const auto& [event, row] : s_rows.ByKey()) {
        Read(instead, event, false, row->replacelevel, row->replacereward, row->replacerewardnum);
        Read(instead, event, true, row->replacepaylevel, row->replacepayreward, row->replacepayrewardnum);
    }
    return instead;
});

static const bool s_gifts = Replaced::gift.Add([](int event, int level, bool golden, std::vector<ItemReawrdInfo>& gift) {
    if (PetSystemCtl::petOfAlbum() == 0)
        return;
    if (auto found = s_instead().find({event, golden, level}); found != s_instead().end() && !found->second.empty())
        gift = found->second;
});
