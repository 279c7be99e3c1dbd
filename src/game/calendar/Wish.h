#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "engine/data/Record.h"

// A row of what somebody asks for, one thing after another: alternatives side by side, "1910,1960", and what they give for each.
struct WishRow {
    int id = 0;
    std::string needItem, reward;
    RECORD(WishRow, id, needItem, reward);
};

// What they ask for, and give
struct Wish {
    std::string item, gift;
    // The last row comes again and again.
    static Wish Draw(const std::vector<Rec<WishRow>>& rows, int step);
};

// Of the rows that share a step one is drawn, as a copy that a record may keep. The last step comes again and again.
//     run->curTask = DrawStep(s_wishes.Rows(), &ForgeTaskInfo::taskId, step);
template <class Row>
Rec<Row> DrawStep(const std::vector<Rec<Row>>& rows, int Row::*number, int step) {
    std::vector<Rec<Row>> drawn;
    std::ranges::copy_if(rows, std::back_inserter(drawn), [=, now = std::clamp(step, (*rows.front()).*number, (*rows.back()).*number)](const Rec<Row>& row) {
        return (*row).*number == now;
    });
    return std::make_shared<Row>(*drawn.at(size_t(Random::Range(0, int(drawn.size())))));
}
