#pragma once

#include "engine/data/Record.h"

// One item: its chain, what it becomes, what making it gives and what tapping it does.
struct ItemInfo {
    // Kinds for which boards have rules of their own
    enum Kind {
        Crop = 1, FarmGood = 2, Workshop = 3, Chest = 4, Pickup = 5, Crystal = 6, Statue = 8, Field = 11, RichTree = 21,
        Felling = 22, Seasonal = 100, ZooObstacle = 1001
    };
    // The family of the storybook's characters
    static constexpr const char* friends = "99";

    std::string itemId;
    std::string itemName;
    std::string itemDes;
    std::string itemType;
    std::string itemDesc;
    int itemSize = 0;
    std::string composeId;
    int needTime = 0;
    int addExp = 0;
    int addCoin = 0;
    int dropId = 0;
    int level = 0;
    int eatExp = 0;
    std::string icon;
    int sortIndex = 0;
    int kindType = 0;
    int isRemove = 0;
    int isZoo = 0;
    std::string pic;
    int weight = 0;
    int needTiLi = 0;
    std::string dorpparent;

    bool IsFriend() const { return itemType == friends; }
    // It stays where it is until somebody clears it away.
    bool IsObstacle() const { return kindType == Felling || kindType == ZooObstacle; }
    // A drop of these is added to the one that stands on the board already.
    bool IsOverLayKuang() const;
    // What has to be felled within half an hour.
    bool IsLimitKuang() const;

    RECORD(ItemInfo, itemId, itemName, itemDes, itemType, itemDesc, itemSize, composeId, needTime, addExp, addCoin,
           dropId, level, eatExp, icon, sortIndex, kindType, isRemove, isZoo, pic, weight, needTiLi, dorpparent);
};
