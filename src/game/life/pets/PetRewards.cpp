// While the pet cards are on, other events' tracks give goods for pets on some of their levels.

#include "engine/core/Lists.h"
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

    // What a level gives instead; nothing for all others.
    std::vector<ItemReawrdInfo> GetReplaceData(int level, bool ispay) const;
};
}
static KeyedTable s_rows("petRewardConfigs", &PetRewardConfig::activityid, "petexcelconfig");

std::vector<ItemReawrdInfo> PetRewardConfig::GetReplaceData(int level, bool ispay) const {
    auto levels = Split(ispay ? replacepaylevel : replacelevel, ';');
    auto place = size_t(std::ranges::find(levels, ToText(level)) - levels.begin());
    auto items = Split(ispay ? replacepayreward : replacereward, ';');
    auto counts = Split(ispay ? replacepayrewardnum : replacerewardnum, ';');
    if (place >= levels.size() || place >= items.size() || place >= counts.size())
        return {};
    return Rewards::Of(Split(items[place], ','), Split(counts[place], ','));
}

static const bool s_gifts = [] {
    Replaced::gift.Add([](int event, int level, bool golden, std::vector<ItemReawrdInfo>& gift) {
        if (PetSystemCtl::petOfAlbum() == 0)
            return;
        if (Rec<PetRewardConfig> row = s_rows.Find(event))
            if (auto instead = row->GetReplaceData(level, golden); !instead.empty())
                gift = std::move(instead);
    });
    return true;
}();
