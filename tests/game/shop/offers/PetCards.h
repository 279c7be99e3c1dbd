#pragma once

#include "engine/core/Clock.h"
#include "game/events/petcards/PetAlbum.h"
#include "game/life/pets/PetSystemCtl.h"

// An album of pet cards is on, for so many seconds more.
inline PetAlbum& OpenPetCards(int64_t left = 10 * 86400, int album = 1201) {
    PetSystemCtl::Instance().OpenPetSystem();
    PetAlbum& cards = PetAlbum::Instance();
    cards.run = std::make_shared<PetGetActivityData>(
        PetGetActivityData{.pactid = PetAlbum::kId, .actid = album, .opentime = Clock::Now() + left - cards.GetPlan().length});
    cards.run.onRead();
    cards.run.Save();
    return cards;
}
