#include "game/events/foodstall/Plates.h"

#include <algorithm>
#include <map>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/calendar/Wish.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

static Table<FoodActTaskInfo> s_tables("foodActTaskList", "acitivtyExcel");

// As they are saved, in the order of the states
static const std::vector<std::string> kNames{"kong", "food1", "food2", "food3", "good"};

// By the number of plates: how likely the supper is under the next lid, when two, three and more are left
static const std::map<int, std::vector<int>> kChances{
    {3, {30, 10}}, {4, {30, 20, 10}}, {5, {25, 20, 15, 10}}, {7, {20, 20, 25, 10, 5, 0}}, {9, {10, 20, 20, 20, 10, 10, 0, 0}}};

// Beyond the last level come others like it. No two tables in a row have the same lids.
void Plates::LayNext() {
    m_run.row = *DrawStep(s_tables.Rows(), &FoodActTaskInfo::level, ++m_run.level);
    m_run.pool = {kNames[Supper]};
    for (const auto& [kind, dishes] : Rewards::Read(m_run.row.itemList))
        m_run.pool.insert(m_run.pool.end(), size_t(dishes), kNames.at(size_t(std::clamp(kind, int(Pancakes), int(Cheese)))));
    m_run.plates.assign(size_t(m_run.row.panziNum), Covered);
    m_run.pool.resize(m_run.plates.size(), kNames[Empty]);
    int other = Random::Range(2, 4);
    m_run.lids = other == m_run.lids ? 1 : other;
}

// The first table is the same for everybody.
std::string Plates::Draw() const {
    constexpr size_t kFirstTable = 3;
    size_t left = m_run.pool.size();
    if (m_run.level == 1)
        return kNames[left == kFirstTable ? Pancakes : Supper];
    if (left < 2 || Random::Range(0, 100) < kChances.at(m_run.row.panziNum).at(left - 2))
        return m_run.pool.front();
    return m_run.pool[size_t(Random::Range(1, int(left)))];
}

Plates::State Plates::Lift(int plate) {
    if (plate < 0 || plate >= int(m_run.plates.size()) || m_run.plates[size_t(plate)] != Covered || IsSupperFound())
        return Covered;
    std::string found = Draw();
    m_run.pool.erase(std::ranges::find(m_run.pool, found));
    auto state = State(std::ranges::find(kNames, found) - kNames.begin());
    m_run.plates[size_t(plate)] = state;
    return state;
}

bool Plates::IsSupperFound() const { return Holds(m_run.plates, int(Supper)); }

bool Plates::IsLaid() const {
    return m_run.level > 0 && kChances.contains(m_run.row.panziNum) && int(m_run.plates.size()) == m_run.row.panziNum &&
           std::ranges::all_of(m_run.plates, [](int plate) { return plate >= Covered && plate <= Supper; }) &&
           (IsSupperFound() || (!m_run.pool.empty() && m_run.pool.front() == kNames[Supper])) &&
           m_run.pool.size() == size_t(std::ranges::count(m_run.plates, int(Covered))) &&
           std::ranges::all_of(m_run.pool, [](const std::string& name) { return Holds(kNames, name); });
}

std::vector<ItemReawrdInfo> Plates::Box() const {
    Rec<FoodActTaskInfo> known = First(s_tables.Rows(), [this](const auto& row) { return row->id == m_run.row.id; });
    return known ? Rewards::Read(known->levelReward) : std::vector<ItemReawrdInfo>();
}

// Of a level's tables either all have one or none.
bool Plates::HasBox(int level) {
    int known = std::min(level, s_tables.Rows().back()->level);
    return std::ranges::any_of(s_tables.Rows(), [=](const auto& row) { return row->level == known && !row->levelReward.empty(); });
}

int Plates::NextBox(int level) {
    int last = s_tables.Rows().back()->level;
    do
        ++level;
    while (level < last && !HasBox(level));
    return level;
}
