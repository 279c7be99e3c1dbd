/*
 * Draws prizes for tickets and hands them out. For each draw, DrawOne first sees whether an owed
 * pet comes and otherwise picks from kChances by weight; Give then books the prize. Chances works
 * out the odds shown to the player from the same table and the same DrawsForOwed, so a change to
 * either reaches both. How many pets fixRafflePets holds decides which row of kOwed counts.
 */
#include "game/life/pets/PetFair.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Weighted.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

namespace {
struct Chance {
    int weight;
    PetPrize prize;  // without the pet, which is drawn as well
};
// After so many draws a pet may come, and at the latest after so many it does.
struct Owed {
    int from, until;
};
}
// The weights add up to 1000, so the 5 of the pet means 0.5% while none is owed.
static const Chance kChances[] = {
    {200, {PetPrize::Tokens, 0, 1}},       {100, {PetPrize::Tokens, 0, 2}},       {50, {PetPrize::Tokens, 0, 3}},
    {20, {PetPrize::Tokens, 0, 5}},        {200, {PetPrize::Goods, 12001, 1}},    {150, {PetPrize::Goods, 12001, 2}},
    {100, {PetPrize::Goods, 12001, 3}},    {10, {PetPrize::Goods, 12002, 1}},     {5, {PetPrize::Pet, 0, 1}},
    {50, {PetPrize::Goods, ItemIds::kStamina, 40}},  {40, {PetPrize::Goods, ItemIds::kStamina, 60}},
    {30, {PetPrize::Goods, ItemIds::kStamina, 80}},  {20, {PetPrize::Goods, ItemIds::kStamina, 100}},
    {15, {PetPrize::Goods, ItemIds::kStamina, 150}}, {10, {PetPrize::Goods, ItemIds::kStamina, 200}}};
static constexpr Owed kOwed[] = {{50, 60}, {120, 140}, {200, 220}, {300, 330}};

static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }

// The owed pet comes with one of so many draws, or with none (0). The nearer the last moment, the surer. Whoever is past it
// gets the pet with the next draw but one.
int PetFair::DrawsForOwed(int times) {
    const size_t given = Pets().data->fixRafflePets.size();
    if (given >= std::size(kOwed))
        return 0;
    auto [from, until] = kOwed[given];
    // In the first row, 49 times give 0 and no owed pet; 50 give 10, one chance in ten; 59 give 1,
    // and the pet is certain.
    return times < from || times == until + 1 ? 0 : std::max(1, until - times);
}

int PetFair::GetFixdPet(int times) {
    const int draws = DrawsForOwed(times);
    if (draws == 0 || Random::Range(0, draws) != 0)
        return 0;
    auto& given = Pets().data->fixRafflePets;
    std::vector<int> left;
    for (int pet : PetSystemData::kFairPets)
        if (!Holds(given, pet))
            left.push_back(pet);
    // Noting the pet here keeps it from being owed twice and moves on to the next row of kOwed.
    return given.emplace_back(left[size_t(Random::Range(0, int(left.size())))]);
}

std::vector<PetChance> PetFair::Chances() {
    const int draws = DrawsForOwed(Pets().data->raffleTimes);
    const float owed = draws ? 1 / float(draws) : 0;
    int all = 0;
    for (const Chance& chance : kChances)
        all += chance.weight;
    std::vector<PetChance> kinds;
    for (const auto& [weight, prize] : kChances) {
        auto kind = std::ranges::find_if(kinds, [&](const PetChance& known) {
            return known.prize.what == prize.what && known.prize.id == prize.id;
        });
        if (kind == kinds.end())
            kind = kinds.insert(kind, {prize, prize.what == PetPrize::Pet ? owed : 0});
        // The table only counts when the owed pet doesn't come. With one chance in ten, the pet
        // has 0.1 + 0.9 * 0.005 = 0.1045 and the tokens 0.9 * 0.37 = 0.333; all parts together
        // make 1.
        kind->part += (1 - owed) * float(weight) / float(all);
    }
    return kinds;
}

PetPrize PetFair::DrawOne(int times) {
    if (int pet = GetFixdPet(times))
        return {PetPrize::Pet, pet};
    std::vector<int> weights;
    for (const Chance& chance : kChances)
        weights.push_back(chance.weight);
    PetPrize prize = kChances[Weighted::PickPlace(weights)].prize;
    // Tokens belong to a certain pet too, so one is drawn for them as well.
    if (prize.what != PetPrize::Goods) {
        auto pets = Pets().data->GetCanEggPets();
        prize.id = pets[size_t(Random::Range(0, int(pets.size())))];
    }
    return prize;
}

void PetFair::Give(PetPrize& prize) {
    if (prize.what == PetPrize::Goods) {
        Rewards::Grant({{prize.id, prize.count}});
        if (prize.id == ItemIds::kStamina)
            GameData::Instance().playInfoCtl.AddTiLiNum(prize.count);
        return;
    }
    Rec<PetData> pet = Pets().data->GetPetDataById(prize.id);
    bool isNew = !pet || pet->star == 0;
    if (prize.what == PetPrize::Tokens) {
        pet->chipnum += prize.count;
        // The first tokens may bring a pet its first star; it moves in only if AddStar agrees.
        prize.movesIn = isNew && Pets().AddStar(*pet);
    } else if (isNew) {
        Pets().AddPet(prize.id);
        prize.movesIn = true;
    } else {
        // A pet that already lives here comes as tokens instead.
        pet->chipnum += kTokensOfPet;
    }
}

std::vector<PetPrize> PetFair::Draw(int draws) {
    auto& data = Pets().data;
    if (!data || data->raffleTickets < Cost(draws) || data->petDatas.empty())
        return {};
    int before = data->raffleTimes;
    data->raffleTickets -= Cost(draws);
    data->raffleTimes += Cost(draws);
    std::vector<PetPrize> prizes;
    for (int i = 0; i < draws; ++i) {
        // All draws of one go use the count from before it, though raffleTimes has already grown
        // by what was paid.
        prizes.push_back(DrawOne(before));
        Give(prizes.back());
    }
    // Payment and prizes are saved together, before the listeners redraw.
    data.Save();
    EventManager::dispatchEvent(EventType::UPDATEPETPANEL);
    EventManager::dispatchEvent(EventType::UPDATEPETRED);
    SideButtons::Update();
    return prizes;
}
