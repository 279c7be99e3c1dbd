#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <iomanip>
#include <iostream>
#include <map>
#include <utility>
#include <vector>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/calendar/PassTrack.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/ProducerRows.h"

// Somebody's land without a map. What an event brings there is worked off with stamina, and merged whenever enough is alike.
class Lawn {
public:
    std::map<int, int> things;

    void Keep(const std::vector<ItemReawrdInfo>& won) {
        for (const ItemReawrdInfo& reward : won)
            things[reward.itemId] += reward.itemNum;
    }
    // Gives the points that the event pays for it.
    int Merge(int first, int last) {
        int points = 0;
        for (auto [many, gives] : {std::pair(5, 2), std::pair(3, 1)})
            for (int thing = first; thing < last; ++thing)
                for (; things[thing] >= many; things[thing] -= many, things[thing + 1] += gives)
                    points += gives * ItemRows::GetItemInfoById(ToText(thing + 1))->eatExp;
        return points;
    }
    // One step at the first of these that lies there. Gives the stamina that it takes, or 0 when there is none.
    int WorkOff(int first, int last) {
        for (int thing = first; thing <= last; ++thing)
            if (things[thing] > 0) {
                auto steps = ProducerRows::GetKanFaInfoByItemId(ToText(thing));
                const KanFaInfo& step = *steps[size_t(m_steps[thing])];
                if (++m_steps[thing] == int(steps.size())) {
                    m_steps[thing] = 0;
                    things[thing] -= step.lastDropId.empty();
                }
                for (const auto& [item, count] : DropRows::GetDropItemList(step.dropId))
                    things[ToInt(item)] += count;
                return step.needTiLi;
            }
        return 0;
    }

private:
    std::map<int, int> m_steps;
};

// So many gifts of a track are reached with these points.
inline int GiftsFor(const std::vector<Rec<PassLevel>>& levels, int points) {
    int gifts = 0;
    while (gifts < int(levels.size()) && points >= levels[size_t(gifts)]->needJf)
        points -= levels[size_t(gifts++)]->needJf;
    return gifts;
}

// How many of those who spend so much stamina a day reach each gift of a run, and what they have spent by then. Nobody has the
// same time each week: some runs see half as much of them, and some twice as much.
class Crowd {
public:
    Crowd(const char* who, int stamina, int days) : m_who(who), m_budget(stamina * days), m_days(days) {}
    // `play` spends some of it, gives how much that was, and tells how many gifts are reached.
    void Play(const std::function<void()>& begin, const std::function<int(int& gifts)>& play) {
        for (int player = 0; player < kPlayers; ++player) {
            begin();
            size_t seen = 0;
            const int budget = int(float(m_budget) * std::exp2(Random::Range(-1.f, 1.f)));
            for (int spent = 0, gifts = 0, day = -1; spent < budget;) {
                m_morning = std::exchange(day, spent * m_days / budget) != spent * m_days / budget;
                spent += play(gifts);
                for (m_reached.resize(std::max(m_reached.size(), size_t(gifts))), m_spent.resize(m_reached.size()); seen < size_t(gifts); ++seen) {
                    ++m_reached[seen];
                    m_spent[seen] += spent;
                }
            }
        }
        std::cout << m_who << ", " << m_budget << " stamina in a usual run:";
        for (size_t gift = 0; gift < m_reached.size(); ++gift)
            std::cout << "  " << gift + 1 << ": " << m_reached[gift] * 100 / kPlayers << " % after " << m_spent[gift] / std::max(1, m_reached[gift]);
        std::cout << "\n";
    }
    // What comes once a day comes with the next step.
    bool IsMorning() const { return m_morning; }
    // Those that every second one reaches
    int Gifts() const { return int(std::ranges::count_if(m_reached, [](int players) { return players * 2 >= kPlayers; })); }
    // Which part of a usual run is over when one is reached
    float When(int gift) const { return float(m_spent[size_t(gift) - 1]) / float(m_reached[size_t(gift) - 1]) / float(m_budget); }

private:
    static constexpr int kPlayers = 100;
    const char* m_who;
    int m_budget, m_days;
    bool m_morning = false;
    std::vector<int> m_reached, m_spent;
};

// Each event's track lasts as long as the event, also for those who visit islands and the zoo meanwhile: whoever plays for more
// than an hour a day sees the last gift in the second half of its days, with 40 minutes one sees half of the gifts and more, and
// with 17 at least two.
inline void ExpectGiftsForAll(int gifts, int days, const std::function<void(Crowd& crowd, int stamina)>& play) {
    constexpr int kSlow = 165, kCasual = 375, kEager = 800;  // stamina a day
    Crowd slow{"slow", kSlow, days}, casual{"casual", kCasual, days}, eager{"eager", kEager, days};
    play(slow, kSlow);
    play(casual, kCasual);
    play(eager, kEager);
    EXPECT_GE(slow.Gifts(), 2);
    EXPECT_LT(slow.Gifts(), casual.Gifts());
    EXPECT_GE(casual.Gifts(), gifts / 2);
    EXPECT_LE(casual.Gifts(), gifts * 5 / 6 + 1);
    ASSERT_EQ(eager.Gifts(), gifts);
    EXPECT_GT(eager.When(gifts), 0.5f);
}
