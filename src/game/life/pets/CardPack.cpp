/*
 * Reads the packs from a table by their id, and derives grade and number of chance cards from it.
 */
#include "game/life/pets/CardPack.h"

#include "game/core/Tables.h"
#include "game/life/pets/PetSystemCtl.h"

static KeyedTable s_packs("petGetCardsConfigs", &CardPack::packid, "petexcelconfig");

const CardPack& CardPack::Of(int pack) { return *s_packs.Find(pack); }

// Ids run on without a gap from FirstPack, which is grade 1.
int CardPack::Grade() const { return packid - PetSystemCtl::FirstPack + 1; }

int CardPack::ByChance() const {
    // One entry for each grade from 1 to 5: grade 4 gives 3.
    static constexpr int kMore[] = {1, 1, 2, 3, 4};
    return kMore[Grade() - 1];
}
