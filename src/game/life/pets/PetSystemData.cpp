/*
 * Works out what pets cost and how long their lanterns burn, and mends the saved record after
 * loading. AfterLoad runs UpdatePets before HangLanterns, because a lantern is emptied when its
 * pet has no star, and UpdatePets may still give a pet its first one. Burning time isn't counted
 * down anywhere here: it is worked out from a start and a length whenever it is asked for.
 */
#include "game/life/pets/PetSystemData.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"

constexpr int kHour = 3600;

int PetData::ChipsForStar() const {
    static constexpr int kNeeds[] = {30, 20, 30, 50, 100, 0};
    return kNeeds[std::clamp(star, 0, kFullStar)];
}

int PetData::FruitForLevel() const {
    static constexpr int kNeeds[] = {1, 3, 5, 7, 0};
    return kNeeds[std::clamp(level, 0, 4)];
}

int PetBuffGridData::GetLeftTime() { return int(std::max<int64_t>(0, lasttime - Clock::Since(activatime))); }

void PetBuffGridData::AddBuffTime(int pet, int star) {
    // The same pet keeps what is left: with 1000 seconds to go and two stars it gets 1000 + 5 *
    // 3600 = 19000. Another pet starts afresh. This has to come before petid and activatime
    // change, as both are read here.
    lasttime = (pet == petid ? GetLeftTime() : 0) + Hours(star) * kHour;
    petid = pet;
    activatime = Clock::Now();
}

void PetSystemData::AfterLoad() {
    UpdatePets();
    if (isOpen)
        HangLanterns();
}

void PetSystemData::HangLanterns() {
    constexpr int kLanterns = 3;
    petBuffGridDatas.resize(kLanterns);
    for (int i = 0; i < kLanterns; ++i) {
        auto& grid = petBuffGridDatas[size_t(i)];
        if (!grid)
            grid = std::make_shared<PetBuffGridData>();
        grid->index = i;
        grid->isopen |= i == 0;
        if (!Owns(grid->petid))
            grid->petid = 0;
    }
}

void PetSystemData::UpdatePets() {
    if (petDatas.empty())
        return;
    for (const auto& pet : petDatas)
        if (pet->star == 0 && !Holds(kFairPets, pet->petid))
            pet->star = 1;
    for (int id : kFairPets)
        if (!GetPetDataById(id))
            petDatas.push_back(std::make_shared<PetData>(PetData{.petid = id}));
}

Rec<PetData> PetSystemData::GetPetDataById(int petid) const {
    return First(petDatas, [&](const auto& pet) { return pet->petid == petid; });
}

bool PetSystemData::Owns(int petid) const {
    Rec<PetData> pet = GetPetDataById(petid);
    return pet && pet->star > 0;
}

std::vector<int> PetSystemData::GetCanEggPets() const {
    std::vector<int> pets;
    for (const auto& pet : petDatas)
        if (!pet->limitflag && PetConfig::Of(pet->petid))  // a newer game may know more
            pets.push_back(pet->petid);
    return pets;
}

int PetSystemData::GetOpenSkillNum() const {
    return int(std::ranges::count_if(petBuffGridDatas, [](const auto& grid) { return grid->isopen; }));
}

// Not held at 0 as GetLeftTime is: it goes negative once more than a day has passed.
int64_t PetSystemData::GetCdLeftTime() { return Clock::kDay - Clock::Since(playAdTime); }
