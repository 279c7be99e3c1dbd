/*
 * Finds a pet's row in the table and turns its numbers into words for the player. Gain and Help
 * both take their figure from Amount, so they agree.
 */
#include "game/life/pets/PetConfig.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"

static KeyedTable s_pets("petConfigs", &PetConfig::petId, "petexcelconfig");

Rec<PetConfig> PetConfig::Of(int petid) { return s_pets.Find(petid); }

int PetConfig::GetBuffAddRate(int level) const {
    auto rates = Split(addrate, ',');
    // With the rates 10,15,20, level 0 gives 10, level 1 gives 15, and level 7 the last one, 20.
    return ToInt(rates[std::min(size_t(std::max(0, level)), rates.size() - 1)]);
}

static std::string Amount(const PetConfig& pet, int level) {
    return ToText(pet.GetBuffAddRate(level)) + (pet.type == PetConfig::kInPercent ? "%" : "");
}

std::string PetConfig::Gain(int level) const {
    // The minus stands in the text itself, so Gain has to look for it there.
    const bool less = Texts::Of(buffid).find("-|param1|") != std::string::npos;
    return (less ? "-" : "+") + Amount(*this, level);
}

std::string PetConfig::Help(int level) const {
    return Replace(Texts::Of(buffid), "|param1|", Amount(*this, level));
}

std::string PetConfig::Name() const { return Texts::Of(nameid); }

std::string PetConfig::Figure(int star) const {
    return "petspine/pet_" + spurl + "_star_" + ToText(std::clamp(star, 1, kFullStar)) + "_SkeletonData.asset";
}
