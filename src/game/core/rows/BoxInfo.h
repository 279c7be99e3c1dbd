#pragma once

#include "engine/data/Record.h"

// A chest: groups of items of which each gives one, and a group for each role level.
struct BoxInfo {
    // The look of each kind: with its whole family behind it or alone, to open or to choose from
    enum Type { ChainToOpen = 1, AloneToOpen, ChainToChoose, AloneToChoose };
    static bool Offers(int type) { return type == ChainToChoose || type == AloneToChoose; }

    std::string baoxiangId;
    std::string maoshu;
    std::string bujian1;
    std::vector<std::string> list1;
    std::string bujian2;
    std::vector<std::string> list2;
    std::string bujian3;
    std::vector<std::string> list3;
    std::string bujian4;
    std::vector<std::string> list4;
    std::string bujianteshu;
    std::vector<std::string> listTeShu;
    int boxType = 0;

    // Draws one item from each group.
    std::vector<std::string> GetDropList() const;

    RECORD(BoxInfo, baoxiangId, maoshu, bujian1, list1, bujian2, list2, bujian3, list3, bujian4, list4, bujianteshu,
           listTeShu, boxType);
};
