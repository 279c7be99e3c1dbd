/*
 * Frees nine lanterns one at a time by chance, working through references straight into the
 * caller's record. HangNew picks a row for the next set, a lantern's index is also its place in
 * that row's two lists, and Free takes indexes out until the caller hangs the next set.
 */
#include "game/events/lanterns/Lanterns.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/Tables.h"

static Table<LotteryDrawQuanInfo> s_sets("lotteryDrawQuanList", "acitivtyExcel");

void Lanterns::HangNew() {
    // The number goes on counting past the last set, and min then repeats that set.
    int set = std::min(++m_run.set, s_sets.Rows().back()->id);
    auto rows = s_sets.All([=](const LotteryDrawQuanInfo& row) { return row.id == set; });
    m_run.row = *rows.at(size_t(Random::Range(0, int(rows.size()))));
    if (m_run.route == 1)
        for (int wish = 12502; wish <= 12504; ++wish)
            m_run.row.rewardList = Replace(m_run.row.rewardList, ToText(wish), ToText(wish + 3));
    m_run.left.clear();
    for (int lantern = 0; lantern < kCount; ++lantern)
        m_run.left.push_back(lantern);
}

int Lanterns::Free() {
    static constexpr int kChances[] = {100, 25, 20, 15, 10};  // of the big one, by how many still hang
    std::vector<int>& left = m_run.left;
    int hanging = int(left.size());
    bool big = Holds(left, kBig);
    // With the big one and two others left, the chance is kChances[2], 20 in 100. Alone it has
    // 100, so the empty list of small ones is never drawn from.
    int chance = big && hanging <= 5 ? kChances[hanging - 1] : 0;
    int lantern = kBig;
    if (Random::Range(0, 100) >= chance) {
        std::vector<int> small = left;
        std::erase(small, kBig);
        lantern = small.at(size_t(Random::Range(0, int(small.size()))));
    }
    std::erase(left, lantern);
    return lantern;
}

ItemReawrdInfo Lanterns::PrizeOf(int lantern) const {
    return {ToInt(EntryAt(Split(m_run.row.rewardList, ';'), lantern)), ToInt(EntryAt(Split(m_run.row.numList, ';'), lantern))};
}

bool Lanterns::IsWhole() const {
    return !m_run.left.empty() && std::ranges::all_of(m_run.left, [this](int lantern) {
        return lantern >= 0 && lantern < kCount && std::ranges::count(m_run.left, lantern) == 1 && PrizeOf(lantern).itemId != 0;
    });
}
