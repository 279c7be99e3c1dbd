// The town sees the league's balloons fly by, and its people come along.

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/rows/SeasonRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/events/league/LeagueGuests.h"
#include "game/maps/town/FairytownDataCtl.h"

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }

// Empty when the highest open area has no costume. Otherwise it pairs the figure wearing that
// costume with one picture path per house of the area, built from the house's needid.
static LeagueGuests::Street NewestStreet() {
    const int area = Town().GetMaxOpenAreaId(), costume = FairytownDataCtl::DressOf(area);
    if (!costume)
        return {};
    LeagueGuests::Street street{.folk = Wardrobe::FigureOf(costume)};
    for (const auto& house : SeasonRows::GetZuruvTownConfig(area))
        street.houses.push_back("fairytown/" + ToText(house->needid));
    return street;
}

static std::string Builder() {
    // A closed town counts as area 0, which gives an empty text instead of a spine.
    const int area = Town().FairytownIsOpen() ? Town().GetCurActivityAreaId() : 0;
    return area ? CommonUtils::LoadRoleSpineAni(ToText(FairytownDataCtl::RoleOf(area))) : "";
}

// Runs at start-up for its effect alone. The functions are handed over uncalled, so street and
// builder are looked up when asked for.
static const bool s_guests = [] {
    LeagueGuests::street = NewestStreet;
    LeagueGuests::builder = Builder;
    return true;
}();
