#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/Record.h"
#include "game/core/SharedRecords.h"
#include "game/life/pets/PetConfig.h"

// A pet. With no star it's known, but hasn't moved in yet.
struct PetData {
    int maxlevel = 4;        // levels count from 0
    int petid = 0;
    int petname = 0;         // reserved
    int level = 0;
    int skillid = 0;         // reserved
    bool limitflag = false;  // only lent to be looked at, while the cards for it are on
    bool isshow = false;     // it walks on the main map
    int chipnum = 0;         // its tokens, which pay for stars
    int star = 0;
    RECORD(PetData, maxlevel, petid, petname, level, skillid, limitflag, isshow, chipnum, star);

    static constexpr int kFullStar = PetConfig::kFullStar;
    int StarShown() const { return star < 1 ? 1 : star; }
    // Tokens that the next star takes; 0 when it has all.
    int ChipsForStar() const;
    bool CanHaveStar() const { return star < kFullStar && chipnum >= ChipsForStar(); }
    // Strawberries that the next level takes
    int FruitForLevel() const;
};

// A lantern: while it burns, the pet in it helps.
struct PetBuffGridData {
    int64_t activatime = 0;
    int lasttime = 0;  // seconds, from then on
    int petid = 0;
    bool isopen = false;
    int index = 0;
    RECORD(PetBuffGridData, activatime, lasttime, petid, isopen, index);

    static int Hours(int star) { return 3 + (star < 1 ? 1 : star); }
    int GetLeftTime();
    int64_t End() const { return activatime + lasttime; }
    void AddBuffTime(int pet, int star);
    int Price() const { return index * 50; }
};

// The player's pets and all that belongs to them. Goods may come before the first pet does.
struct PetSystemData {
    // Pets that the fair can bring
    static constexpr int kFairPets[] = {12030, 12031, 12032, 12033};

    std::vector<Rec<PetData>> petDatas;
    std::vector<Rec<OpenTimesInfo>> openTimes;  // how often each album of cards has been on
    std::vector<Rec<PetBuffGridData>> petBuffGridDatas;
    bool isOpen = false;
    int uplevelnum = 0;       // strawberries
    int buffactivitynum = 0;  // pears
    bool passguide = false;
    int wannnengka = 0;       // wild cards
    int cardnum = 0;          // reserved
    int cardscore = 0;        // reserved
    int raffleTickets = 0;
    int64_t playAdTime = 0;   // of the last ticket that a video brought
    int oneBuyTime = 0;       // tickets bought today, and how many may be
    int oneMaxBuy = 10;
    int fifBuyTime = 0;       // the same in bundles of five
    int fifMaxBuy = 3;
    int raffleTimes = 0;
    std::vector<int> fixRafflePets;  // those that the fair owed the player, and gave
    std::vector<int> packs;   // packs of cards that nobody has opened yet: 12011 to 12015
    RECORD(PetSystemData, petDatas, openTimes, petBuffGridDatas, isOpen, uplevelnum, buffactivitynum, passguide, wannnengka,
           cardnum, cardscore, raffleTickets, playAdTime, oneBuyTime, oneMaxBuy, fifBuyTime, fifMaxBuy, raffleTimes,
           fixRafflePets, packs);

    void AfterLoad();
    // All lanterns are there, and the first one is the player's.
    void HangLanterns();
    // Those that may be won at the fair stand in the list; all others in it have moved in.
    void UpdatePets();

    Rec<PetData> GetPetDataById(int petid) const;
    bool Owns(int petid) const;
    // Who can get tokens
    std::vector<int> GetCanEggPets() const;
    int GetOpenSkillNum() const;
    // Seconds until a video brings a ticket again
    int64_t GetCdLeftTime();
};
