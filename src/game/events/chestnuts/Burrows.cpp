/*
 * Plays levels of burrows on fields that the run owns. HideChestnuts picks the levels with a
 * chestnut and must come before NextLevel reaches them; NextLevel fills a pool of inhabitants and
 * closes the doors. Who is behind a door is decided only at the knock, when Draw takes somebody
 * from the pool.
 */
#include "game/events/chestnuts/Burrows.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

static Table<WhackMoleTaskInfo> s_levels("whackMoleTaskList", "acitivtyExcel");

constexpr const char *kMole = "good", *kChestnut = "lizi", *kNobody = "kong";

// Rows without a number don't part a group; the last row of the table ends the last one.
void Burrows::HideChestnuts() {
    std::vector<int> group;
    int number = 0;
    auto choose = [&] {
        if (!group.empty())
            m_run.chestnutLevels.push_back(group[size_t(Random::Range(0, int(group.size())))]);
        group.clear();
    };
    for (const Rec<WhackMoleTaskInfo>& row : s_levels.Rows()) {
        if (row->liziLevel == 0)
            continue;
        // A row with a new number closes the group before it: numbers 1, 1, 0, 1, 2 make one group
        // of three levels, drawn from when the 2 appears.
        if (row->liziLevel != number)
            choose();
        number = row->liziLevel;
        group.push_back(row->level);
    }
    if (!s_levels.Rows().empty() && s_levels.Rows().back()->liziLevel == 0)
        choose();
}

// Beyond the last level come others like it.
void Burrows::NextLevel() {
    // The counter itself goes on while the lookup stops at the last row: with 40 levels, the 41st
    // counts as 41 and uses a row of level 40.
    int level = std::min(++m_run.level, s_levels.Rows().back()->level);
    auto rows = s_levels.All([=](const WhackMoleTaskInfo& row) { return row.level == level; });
    m_run.row = *rows.at(size_t(Random::Range(0, int(rows.size()))));
    // The mole must be first: Draw takes him from the front and the others from index 1 on.
    m_run.pool = {kMole};
    if (Holds(m_run.chestnutLevels, m_run.level))
        m_run.pool.emplace_back(kChestnut);
    if (!m_run.row.itemList.empty())
        std::ranges::copy(Split(m_run.row.itemList, ';'), std::back_inserter(m_run.pool));
    m_run.doors.assign(size_t(m_run.row.sahkenNum), Closed);
    // Doors left over get nobody: four doors with the mole and two things need one.
    m_run.pool.resize(std::max(m_run.pool.size(), m_run.doors.size()), kNobody);
}

// The more burrows are open, the likelier it is the mole's.
std::string Burrows::Draw() const {
    // Of three, four and five burrows, by how many still hide, from one on
    static constexpr int kChances[][5] = {{100, 30, 10, 100, 100}, {100, 30, 20, 10, 100}, {100, 25, 20, 15, 10}};
    int burrows = std::clamp(m_run.row.sahkenNum, 3, 5), hidden = int(m_run.pool.size());
    bool chestnut = Holds(m_run.pool, std::string(kChestnut));
    // With four burrows and two still hiding, the mole comes at 30 in 100.
    int chance = hidden < 1 || hidden > 5 ? 100 : kChances[burrows - 3][hidden - 1];
    // While the chestnut hides, the mole is passed over. The last one left is taken without a
    // draw.
    if (hidden < 2 || (!chestnut && Random::Range(0, 100) < chance))
        return m_run.pool.front();
    return m_run.pool[size_t(Random::Range(1, hidden))];
}

Burrows::Found Burrows::Knock(int door) {
    if (door < 0 || door >= int(m_run.doors.size()) || m_run.doors[size_t(door)] != Closed || IsMoleFound() || m_run.pool.empty())
        return {};
    std::string who = Draw();
    // Erasing keeps the order, so the mole stays in front.
    m_run.pool.erase(std::ranges::find(m_run.pool, who));
    Found found{who == kMole ? Mole : who == kChestnut ? Chestnut : who == kNobody ? Nobody : Thing};
    if (found.who == Thing) {
        std::vector<std::string> things = Split(m_run.row.itemList, ';'), counts = Split(m_run.row.itemNum, ';');
        // Both lists run in parallel: "2015;12421" with "20;1" gives one of 12421. A missing count
        // means 1.
        size_t at = size_t(std::ranges::find(things, who) - things.begin());
        found.thing = {ToInt(who), at < counts.size() ? ToInt(counts[at]) : 1};
    }
    m_run.doors[size_t(door)] = found.who;
    return found;
}

bool Burrows::IsMoleFound() const { return Holds(m_run.doors, int(Mole)); }

bool Burrows::IsWhole() const {
    // Everybody still hiding needs a closed door, otherwise the mole might never be reached.
    return IsMoleFound() || (Holds(m_run.pool, std::string(kMole)) && std::ranges::count(m_run.doors, int(Closed)) >= std::ssize(m_run.pool));
}

std::vector<ItemReawrdInfo> Burrows::Prize() const { return Rewards::Read(m_run.row.levelReward); }
