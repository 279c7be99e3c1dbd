/*
 * Looks up and extends the list of coasts that the player owns, and picks the ground tile for a
 * coast.
 */
#include "game/events/coast/SeaboardState.h"

#include "engine/core/Lists.h"

Rec<SeaboardAcquired> SeaboardState::GetAcquiredSeaboard(int seaboardid) const {
    return First(seaboardAcquireds, [=](const auto& owned) { return owned->seaboardid == seaboardid; });
}

std::vector<Rec<SeaboardAcquired>> SeaboardState::GetAcquireSeaboards(int type) const {
    // Only the list is copied; its records are shared, so a change to one reaches the saved state.
    auto owned = seaboardAcquireds;
    std::erase_if(owned, [=](const auto& coast) { return coast->type != type; });
    return owned;
}

void SeaboardState::AcquiredsSeaboard(int seaboardid, int type, int decorations) {
    Rec<SeaboardAcquired> coast = GetAcquiredSeaboard(seaboardid);
    if (!coast)
        coast = seaboardAcquireds.emplace_back(std::make_shared<SeaboardAcquired>(SeaboardAcquired{seaboardid, type}));
    // Adds to what is there: a first call with 0 enters the coast, a later one with 1 gives it one
    // sight.
    coast->decorationnum += decorations;
}

const std::string& SeaboardTileInfo::Of(int seaboardid) const {
    switch (seaboardid) {
        case 1001: case 1102: return tile1001;
        case 1002: return tile1002;
        case 1003: return tile1003;
        case 1004: return tile1004;
        // Some coasts share a column; an id without one, such as 0, gets the normal tile.
        case 1101: case 2001: return tile2001;
        default: return normaltille;
    }
}
