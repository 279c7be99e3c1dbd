/*
 * Keeps the player's pet record and changes it for the dialogs, the rewards and the game's hooks.
 * The constructor joins those hooks; each second it tries to open the pets and lets help that has
 * run out end. Methods that spend something check first, then change the record, save it and tell
 * the rest of the game, so that listeners read the new state. The record may exist before the pets
 * are open, since goods won early are kept in it.
 */
#include "game/life/pets/PetSystemCtl.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Stamina.h"
#include "game/life/pets/PetConfig.h"
#include "game/story/Stories.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/TestCtl.h"

constexpr int kFunction = 17, kRanking = 10;

static const bool s_model = Models::Add<PetSystemCtl>();

// The pets

PetSystemCtl& PetSystemCtl::Instance() {
    static PetSystemCtl controller;
    return controller;
}

PetSystemCtl::PetSystemCtl() {
    Hooks::petBuff.Add([this](int petid) { return GetAddBuffNum(petid); });
    Stamina::helpEnded.Add([this](std::vector<Stamina::Help>& ended) {
        if (PetSystemIsOpen())
            for (const auto& lantern : data->petBuffGridDatas)
                if (lantern->petid != 0 && lantern->GetLeftTime() < 1)
                    ended.push_back({lantern->End(), [this, lantern] { PutOut(*lantern); }});
    });
    Hooks::eachSecondAnywhere.Add([this] {
        OpenWhenReady();
        UpdatePetBuffLeftTime();
    });
    Hooks::newDay.Add([this] {
        if (!data)
            return;
        data->oneBuyTime = data->fifBuyTime = 0;
        data.Save();
    });
    EventManager::Hear(true, this, {{EventType::UPDATELEVELUP, &PetSystemCtl::OnLevelUp},
                                    {EventType::INITMAINITEMCOMPLETE, &PetSystemCtl::OnBoard}});
}

void PetSystemCtl::OpenWhenReady() {
    if (PetSystemIsOpen() || !GameData::Instance().playInfo->FunIsOpen(kFunction))
        return;
    OpenPetSystem();
    TellOfFirst();
}

// A small board is filled before its land is laid.
void PetSystemCtl::OnBoard(const EventData&) {
    After(Scene::Find("itemParent"), 0, [this] {
        mapStands();
        TellOfFirst();
    });
}

// Until the player has fed it; one that is told already isn't told again. It knocks at home, not on an island.
void PetSystemCtl::TellOfFirst() const {
    if (Scene::Name() == "MainScene" && PetSystemIsOpen() && !data->passguide)
        Stories::Play(kFirstStory);
}

void PetSystemCtl::OnLevelUp(const EventData&) {
    constexpr int kFairOpens = 10;
    if (!PetSystemIsOpen() || GameData::Instance().playInfo->playerLevel < kFairOpens)
        return;
    data->UpdatePets();
    data.Save();
}

PetSystemData& PetSystemCtl::Record() {
    // Made on first need, also for goods that come before the pets do; isOpen is left to
    // OpenPetSystem.
    if (!data)
        data = std::make_shared<PetSystemData>();
    return *data;
}

void PetSystemCtl::OpenPetSystem() {
    PetSystemData& record = Record();
    // The exchange sets the flag and tells its old value, so the starting goods are given once.
    // They are added, not set, because some may have been won before.
    if (std::exchange(record.isOpen, true))
        return;
    record.uplevelnum += 1;
    record.buffactivitynum += 4;
    record.HangLanterns();
    AddPet(kFirstPet);
}

Rec<PetData> PetSystemCtl::AddPet(int petid) {
    PetSystemData& record = Record();
    Rec<PetData> pet = record.GetPetDataById(petid);
    if (!pet)
        record.petDatas.push_back(pet = std::make_shared<PetData>(PetData{.petid = petid}));
    // A pet known without a star gets its first one; a pet with 3 keeps 3.
    pet->star = std::max(1, pet->star);
    data.Save();
    Hooks::rankingChanged(kRanking);
    return pet;
}

int PetSystemCtl::CountPets() const {
    return data ? int(std::ranges::count_if(data->petDatas, [](const auto& pet) { return pet->star > 0; })) : 0;
}

Rec<PetData> PetSystemCtl::GetActvityOpenPetId() const {
    int petid = petOfAlbum();
    if (petid == 0 || !data || data->Owns(petid))
        return nullptr;
    // A sample made on the spot, not an entry of petDatas: changing it changes nothing in the
    // record.
    return std::make_shared<PetData>(PetData{.petid = petid, .level = 4, .limitflag = true, .star = 1});
}

// What they help with

float PetSystemCtl::GetAddBuffNum(int petid) const {
    Rec<PetBuffGridData> grid = GetPetGridById(petid);
    // While Stamina::looksBack is set, a lantern with no time left still counts; otherwise it
    // gives nothing.
    if (!grid || (grid->GetLeftTime() == 0 && !Stamina::looksBack))
        return 0;
    Rec<PetConfig> row = PetConfig::Of(petid);
    Rec<PetData> pet = data->GetPetDataById(petid);
    if (!row || !pet)
        return 0;
    auto value = float(row->GetBuffAddRate(pet->level));
    // A kInPercent row comes back as a part of one, 15 as 0.15; the others come back as they are.
    return row->type == PetConfig::kInPercent ? value * 0.01f : value;
}

Rec<PetBuffGridData> PetSystemCtl::GetPetGridById(int petid) const {
    return data ? First(data->petBuffGridDatas, [&](const auto& grid) { return grid->petid == petid; }) : nullptr;
}

Rec<PetBuffGridData> PetSystemCtl::GetEmptyGrid() const {
    return data ? First(data->petBuffGridDatas, [](const auto& grid) { return grid->isopen && grid->petid == 0; }) : nullptr;
}

Rec<PetBuffGridData> PetSystemCtl::ActivityPetBuff(const PetData& pet) {
    // Help that has run out ends first, so that its lantern may be free for this pet. A pet that
    // has a lantern already gets the same one again, not a second.
    UpdatePetBuffLeftTime();
    Rec<PetBuffGridData> grid = GetPetGridById(pet.petid);
    if (!grid)
        grid = GetEmptyGrid();
    // Nothing has been spent up to here. Without a record there is no grid either, so the test
    // ends before it reads data.
    if (!grid || pet.star < 1 || data->buffactivitynum < 1)
        return nullptr;
    Stamina::comesBack(Clock::Now());  // so far without it
    --data->buffactivitynum;
    grid->AddBuffTime(pet.petid, pet.star);
    data.Save();
    HelpChanged();
    EventManager::dispatchEvent(EventType::OPENFASTFRAMINGACT);  // also what is growing already
    return grid;
}

// Any of them may have helped with stamina.
void PetSystemCtl::UpdatePetBuffLeftTime() { Stamina::EndHelp(); }

void PetSystemCtl::PutOut(PetBuffGridData& lantern) {
    // Emptied before the events go out, so that whoever asks GetAddBuffNum in answer finds no
    // lantern for the pet. Its number is kept for the event.
    const int petid = std::exchange(lantern.petid, 0);
    data.Save();
    EventManager::dispatchEvent(EventType::REMOVEPETBUFFEVENT, petid);
    HelpChanged();
}

// There may be room for more stamina now, or for less.
void PetSystemCtl::HelpChanged() {
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    SideButtons::Update();
}

// What the player does with them

bool PetSystemCtl::LevelUp(PetData& pet) {
    int need = pet.FruitForLevel();
    if (pet.level >= pet.maxlevel || data->uplevelnum < need)
        return false;
    data->uplevelnum -= need;
    ++pet.level;
    // Feeding a pet ends the first story: TellOfFirst plays it only while this flag is unset.
    data->passguide = true;
    data.Save();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    return true;
}

bool PetSystemCtl::AddStar(PetData& pet) {
    if (!pet.CanHaveStar())
        return false;
    pet.chipnum -= pet.ChipsForStar();
    // The old count decides: from 0 to 1 the pet is new and CountPets has grown, so the ranking is
    // told; from 2 to 3 it isn't.
    bool isNew = pet.star++ == 0;
    data.Save();
    SideButtons::Update();
    if (isNew)
        Hooks::rankingChanged(kRanking);
    return true;
}

bool PetSystemCtl::SellChip(PetData& pet) {
    // Tokens can be sold only once the pet has its full stars, and one at a time.
    if (pet.star < PetData::kFullStar || pet.chipnum < 1)
        return false;
    --pet.chipnum;
    data.Save();
    Rewards::Grant({{ItemIds::kCoins, kChipWorth}});
    return true;
}

void PetSystemCtl::Show(PetData& pet, bool walks) {
    pet.isshow = walks;
    data.Save();
}

// Their goods are rewards like any other. What comes before they do waits for them.

template <int PetSystemData::*kCount>
static void Add(int count) {
    PetSystemCtl& pets = PetSystemCtl::Instance();
    pets.Record().*kCount += count;
    pets.data.Save();
    EventManager::dispatchEvent(EventType::UPDATEPETPANEL);
}

// Runs while the program loads. The handlers ask for the controller when a reward comes, not now.
static const bool s_goods = [] {
    Rewards::AddCurrency(PetSystemCtl::Pear, Add<&PetSystemData::buffactivitynum>);
    Rewards::AddCurrency(PetSystemCtl::Strawberry, Add<&PetSystemData::uplevelnum>);
    Rewards::AddCurrency(PetSystemCtl::Ticket, Add<&PetSystemData::raffleTickets>);
    Rewards::AddCurrency(PetSystemCtl::WildCard, Add<&PetSystemData::wannnengka>);
    for (int pack = PetSystemCtl::FirstPack; pack <= PetSystemCtl::LastPack; ++pack)
        Rewards::AddCurrency(pack, [pack](int count) {
            PetSystemCtl& pets = PetSystemCtl::Instance();
            // A pack is stored once for each piece: a count of 3 adds three entries. A count below
            // 0 becomes 0, since as a size_t it would be huge.
            pets.Record().packs.insert(pets.Record().packs.end(), size_t(std::max(0, count)), pack);
            pets.data.Save();
            PetSystemCtl::packsCame();
        });
    return true;
}();

static bool GiveTester(const std::vector<int>& goods, const std::string& typed) {
    // At least 100 of each: an amount of 40 still gives 100, one of 250 gives 250.
    for (int id : goods)
        Rewards::Give({{id, std::max(100, TestCtl::Amount(typed, 0))}});
    return true;
}
static const bool s_rows =
    TestCtl::Add(8, {"itemIcon/12016", "+100", [](const std::string& typed) { return GiveTester({PetSystemCtl::WildCard}, typed); }}) &&
    TestCtl::Add(10, {"itemIcon/12002", "+100", [](const std::string& typed) {
        return GiveTester({PetSystemCtl::Strawberry, PetSystemCtl::Pear}, typed);
    }}) &&
    TestCtl::Add(12, {"itemIcon/12003", "+100", [](const std::string&) { return GiveTester({PetSystemCtl::Ticket}, ""); }});
