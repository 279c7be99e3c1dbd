#pragma once

#include <functional>
#include <iomanip>
#include <iostream>
#include <map>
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
    static constexpr int kCasual = 180, kEager = 720;

    Crowd(const char* who, int stamina, int days, int players = 100) : m_who(who), m_budget(stamina * days), m_players(players) {}
    // `play` spends some of it, gives how much that was, and tells how many gifts are reached.
    void Play(const std::function<void()>& begin, const std::function<int(int& gifts)>& play) {
        for (int player = 0; player < m_players; ++player) {
            begin();
            size_t seen = 0;
            const int budget = int(float(m_budget) * Random::Range(0.5f, 2.f));
            for (int spent = 0, gifts = 0; spent < budget;) {
                spent += play(gifts);
                for (m_reached.resize(std::max(m_reached.size(), size_t(gifts))), m_spent.resize(m_reached.size()); seen < size_t(gifts); ++seen) {
                    ++m_reached[seen];
                    m_spent[seen] += spent;
                }
            }
        }
        std::cout << m_who << ", " << m_budget << " stamina in a usual run:";
        for (size_t gift = 0; gift < m_reached.size(); ++gift)
            std::cout << "  " << gift + 1 << ": " << Share(int(gift) + 1) << " % after " << m_spent[gift] / std::max(1, m_reached[gift]);
        std::cout << "\n";
    }
    // In a hundred
    int Share(int gift) const { return gift <= int(m_reached.size()) ? m_reached[size_t(gift) - 1] * 100 / m_players : 0; }

private:
    const char* m_who;
    int m_budget, m_players;
    std::vector<int> m_reached, m_spent;
};
