#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// An album of cards: its pet, and what a full one gives. `reward2` is for players who had the pet before it began.
struct PetActivityConfig {
    int actid = 0;
    int petid = 0;
    std::string reward1, reward2;
    int titlelan = 0;
    RECORD(PetActivityConfig, actid, petid, reward1, reward2, titlelan);
};

// A page of an album
struct PetCardDecksConfig {
    int carddecksid = 0;  // 1, 2, 3 … in each album
    int totalnum = 0;
    int namelanid = 0;    // the page's own words follow upon its name
    int iconid = 0;
    int starnum1 = 0, starnum2 = 0, starnum3 = 0, starnum4 = 0, starnum5 = 0;
    std::string rewardicon, rewardlist;
    int activityid = 0;   // its album
    int quality = 0;
    RECORD(PetCardDecksConfig, carddecksid, totalnum, namelanid, iconid, starnum1, starnum2, starnum3, starnum4, starnum5, rewardicon,
           rewardlist, activityid, quality);

    std::vector<int> StarNums() const { return {starnum1, starnum2, starnum3, starnum4, starnum5}; }
};

// One card of the running album: its page, its stars, and its number among the page's cards of as many stars, from 0 on.
struct PetCard {
    int page = 0, star = 0, index = 0;
    bool operator==(const PetCard&) const = default;
};

// How far a page has come.
struct PetCardLevelData {
    enum RewardState { unClaimed, notComplete, Claimed };
    int isreard = notComplete;
    int levelid = 0;
    std::vector<int> starnums;
    std::vector<int> star1list, star2list, star3list, star4list, star5list;
    std::vector<int> newstar1list, newstar2list, newstar3list, newstar4list, newstar5list;  // not looked at yet
    int total = 0;
    RECORD(PetCardLevelData, isreard, levelid, starnums, star1list, star2list, star3list, star4list, star5list, newstar1list,
           newstar2list, newstar3list, newstar4list, newstar5list, total);

    static constexpr int kStars = 5;
    void InitPetCardLevelData(const PetCardDecksConfig& row);
    // A page as its row says, with what this one has of it.
    void Mend(const PetCardDecksConfig& row);

    std::vector<int>& GetSaveStarList(int star);
    std::vector<int>& GetNewStarList(int star);
    int GetHasCardNum() const;
    bool GetCardIsComplete(int index, int star) const;
    bool IsNewStarIndex(int star, int index) const;
    bool HasNew() const;
    void RemoveNewStarIndex();
    bool StarIsEmpty(int star) const { return starnums[size_t(star - 1)] == 0; }
    bool IsComplete(int star) const;
    bool IsAllComplete() const { return GetHasCardNum() >= total; }
    void AddCardToSaveList(int index, int star);
    // The card on this place of the page, which has them by their stars; and the place of a card.
    PetCard CardAt(int place) const;
    int PlaceOf(const PetCard& card) const;
};

// A month with one album.
struct PetGetActivityData {
    int pactid = 0;
    int actid = 0;         // the album
    int64_t opentime = 0;
    int lasttime = 0;
    int score = 0;         // what double cards have brought, and hasn't been spent
    std::vector<Rec<PetCardLevelData>> leveldatas;
    bool getallrewards = false;
    bool pethasget = false;  // before it began
    RECORD(PetGetActivityData, pactid, actid, opentime, lasttime, score, leveldatas, getallrewards, pethasget);

    int GetCurNum() const;
    bool HasGetLevelRewards() const;
    bool AllComplete() const;
    bool HasGetTotalReward() const { return AllComplete() && !getallrewards; }
    bool CardHasGet(const PetCard& card) const;
    Rec<PetCardLevelData> GetPetCardLevelData(int page) const;
    // The first page with a hole, or none
    Rec<PetCardLevelData> GetNoCompelte() const;
    // On which pages a new card of so many stars may lie: all that have those, and the first two that still lack some.
    std::vector<Rec<PetCardLevelData>> GetRandomList(int star) const;
};
