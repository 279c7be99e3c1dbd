/*
 * Keeps the record of which cards a player holds, page by page, and answers questions about it.
 * Each page has two lists of card numbers for each star, one of all held cards and one of those
 * not yet looked at, and the second should stay within the first. The album's methods ask its
 * pages in their order, which also decides where new cards may fall.
 */
#include "game/events/petcards/PetGetActivityData.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Lists.h"

// Lets the lists be reached by number: star 1 is entry 0. Stars must be 1 to 5, as nothing checks
// them.
static constexpr std::vector<int> PetCardLevelData::*kHeld[] = {&PetCardLevelData::star1list, &PetCardLevelData::star2list,
                                                                &PetCardLevelData::star3list, &PetCardLevelData::star4list,
                                                                &PetCardLevelData::star5list};
static constexpr std::vector<int> PetCardLevelData::*kNew[] = {&PetCardLevelData::newstar1list, &PetCardLevelData::newstar2list,
                                                               &PetCardLevelData::newstar3list, &PetCardLevelData::newstar4list,
                                                               &PetCardLevelData::newstar5list};

// A page

void PetCardLevelData::InitPetCardLevelData(const PetCardDecksConfig& row) {
    levelid = row.carddecksid;
    starnums = row.StarNums();
    total = row.totalnum;
}

// Drops numbers outside 0 to count - 1 and repeats, keeping the order: {0, 5, 0, 2} with a count
// of 3 becomes {0, 2}.
static std::vector<int> Kept(const std::vector<int>& list, int count) {
    std::vector<int> kept;
    for (int index : list)
        if (index >= 0 && index < count && !Holds(kept, index))
            kept.push_back(index);
    return kept;
}

void PetCardLevelData::Mend(const PetCardDecksConfig& row) {
    // The row's counts must be in place first, as the lists are cut to them below.
    InitPetCardLevelData(row);
    for (int star = 1; star <= kStars; ++star) {
        std::vector<int>&held = GetSaveStarList(star), &fresh = GetNewStarList(star);
        held = Kept(held, starnums[size_t(star - 1)]);
        std::erase_if(fresh, [&](int index) { return !Holds(held, index); });
    }
    // The state follows from the mended lists: a page that is not full loses even Claimed, while a
    // full one keeps it.
    if (!IsAllComplete())
        isreard = notComplete;
    else if (isreard != Claimed)
        isreard = unClaimed;
}

std::vector<int>& PetCardLevelData::GetSaveStarList(int star) { return this->*kHeld[star - 1]; }

std::vector<int>& PetCardLevelData::GetNewStarList(int star) { return this->*kNew[star - 1]; }

int PetCardLevelData::GetHasCardNum() const {
    return std::accumulate(std::begin(kHeld), std::end(kHeld), 0,
                           [this](int sum, auto list) { return sum + int((this->*list).size()); });
}

bool PetCardLevelData::GetCardIsComplete(int index, int star) const { return Holds(this->*kHeld[star - 1], index); }

bool PetCardLevelData::IsNewStarIndex(int star, int index) const { return Holds(this->*kNew[star - 1], index); }

bool PetCardLevelData::HasNew() const {
    return std::ranges::any_of(kNew, [this](auto list) { return !(this->*list).empty(); });
}

void PetCardLevelData::RemoveNewStarIndex() {
    for (auto list : kNew)
        (this->*list).clear();
}

// A star of which the page has no cards counts as complete, since 0 >= 0; GetRandomList therefore
// asks StarIsEmpty first.
bool PetCardLevelData::IsComplete(int star) const { return int((this->*kHeld[star - 1]).size()) >= starnums[size_t(star - 1)]; }

// Only for a card not held yet: a repeat would be counted twice towards the total, and could turn
// a Claimed page back to unClaimed.
void PetCardLevelData::AddCardToSaveList(int index, int star) {
    GetNewStarList(star).push_back(index);
    GetSaveStarList(star).push_back(index);
    if (IsAllComplete())
        isreard = unClaimed;
}

// Takes off the count of each star until the place fits. With counts 3, 3, 1, 1, 0, place 7
// becomes 4, then 1, then 0, which is four stars, index 0.
PetCard PetCardLevelData::CardAt(int place) const {
    int star = 1;
    for (; star < kStars && place >= starnums[size_t(star - 1)]; ++star)
        place -= starnums[size_t(star - 1)];
    return {levelid, star, place};
}

// The reverse of CardAt: the cards of all lower stars plus the index, so four stars, index 0 gives
// 3 + 3 + 1 + 0 = 7.
int PetCardLevelData::PlaceOf(const PetCard& card) const {
    return std::accumulate(starnums.begin(), starnums.begin() + card.star - 1, card.index);
}

// An album

int PetGetActivityData::GetCurNum() const {
    return std::accumulate(leveldatas.begin(), leveldatas.end(), 0,
                           [](int sum, const auto& page) { return sum + page->GetHasCardNum(); });
}

bool PetGetActivityData::HasGetLevelRewards() const {
    return std::ranges::any_of(leveldatas, [](const auto& page) { return page->isreard == PetCardLevelData::unClaimed; });
}

// An album without pages also counts as complete.
bool PetGetActivityData::AllComplete() const {
    return std::ranges::all_of(leveldatas, [](const auto& page) { return page->IsAllComplete(); });
}

Rec<PetCardLevelData> PetGetActivityData::GetPetCardLevelData(int page) const {
    return First(leveldatas, [=](const auto& one) { return one->levelid == page; });
}

bool PetGetActivityData::CardHasGet(const PetCard& card) const {
    Rec<PetCardLevelData> page = GetPetCardLevelData(card.page);
    // A page the album doesn't have means the card isn't held.
    return page && page->GetCardIsComplete(card.index, card.star);
}

Rec<PetCardLevelData> PetGetActivityData::GetNoCompelte() const {
    return First(leveldatas, [](const auto& page) { return !page->IsAllComplete(); });
}

std::vector<Rec<PetCardLevelData>> PetGetActivityData::GetRandomList(int star) const {
    constexpr int kOpenPages = 2;
    std::vector<Rec<PetCardLevelData>> pages;
    int open = 0;
    for (const auto& page : leveldatas)
        if (!page->StarIsEmpty(star) && (page->IsComplete(star) || open++ < kOpenPages))
            pages.push_back(page);
    return pages;
}
