#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/life/pets/PetSystemData.h"

struct EventData;

// The player's pets, what they own and what they help with. All that a pet changes in the game is asked here, over
// Hooks::petBuff.
class PetSystemCtl : public Living {
public:
    static PetSystemCtl& Instance();

    // None before the first pet or its first goods came
    Saved<Rec<PetSystemData>> data{"petsystemdata", WhenMissing::Skip, {93, "petsystemdata"}};

    // Ids of their goods, which are given like any other reward
    enum Goods { Pear = 12001, Strawberry = 12002, Ticket = 12003, FirstPack = 12011, LastPack = 12015, WildCard = 12016 };
    static constexpr int kFirstPet = 12021;
    // Somebody knocks.
    static constexpr int kFirstStory = 120200;

    void OpenPetSystem();
    bool PetSystemIsOpen() const { return data && data->isOpen; }
    // The record, made when there is none yet
    PetSystemData& Record();
    // A pet moves in, with its first star. One that is there already stays as it is.
    Rec<PetData> AddPet(int petid);
    int CountPets() const;

    // How much a pet helps now: a fraction, or an amount; 0 when its lantern is out.
    float GetAddBuffNum(int petid) const;
    Rec<PetBuffGridData> GetPetGridById(int petid) const;
    Rec<PetBuffGridData> GetEmptyGrid() const;
    // A pear lights a lantern for it, or lets its lantern burn longer. None when there is no pear or no lantern free.
    Rec<PetBuffGridData> ActivityPetBuff(const PetData& pet);
    // Lanterns that have burnt down are free again.
    void UpdatePetBuffLeftTime();

    // Each pays, and is saved; false when there isn't enough.
    bool LevelUp(PetData& pet);
    bool AddStar(PetData& pet);
    static constexpr int kChipWorth = 50;  // coins
    bool SellChip(PetData& pet);
    void Show(PetData& pet, bool walks);

    // The pet that the running album of cards brings, or 0 while none is on. The album answers.
    static inline Hook<int()> petOfAlbum;
    // It is lent to be looked at, as long as the player hasn't got it.
    Rec<PetData> GetActvityOpenPetId() const;
    // The main map stands: those who walk come to it.
    static inline Hook<void()> mapStands;
    // Packs have come into the record: the album opens them, or leaves them there until it can.
    static inline Hook<void()> packsCame;

private:
    PetSystemCtl();
    void OpenWhenReady();
    void TellOfFirst() const;
    void OnLevelUp(const EventData&);
    void OnBoard(const EventData&);
    void PutOut(PetBuffGridData& lantern);
    static void HelpChanged();
};
