#pragma once

#include <functional>
#include <string>
#include <tuple>
#include <vector>

#include "engine/core/Math.h"
#include "engine/world/Grid.h"
#include "game/core/rows/ItemInfo.h"

class BaseItem;
class GameMapInfoManager;
class Object;

// Which of three alike one takes, and where it goes, so that they merge. Whoever leads a player to a merge asks here, on any map; the
// player's land also answers while another one is shown. An answer holds for the frame in which it was given.
//
// Of all kinds those come first that lie within a view of each other, then the asker's order counts, and then whether they lie side by
// side. A kind to which players were led three times since their last merge comes after these, and what somebody waits for as it is comes
// last. Of that kind it takes one that merges wherever it is put down, then one that a finger gets, and then the one with the shortest
// way. Where no two lie side by side, the two that are nearest come together first.
//
// For the two from which the next friend comes, a wildcard is the third, unless the player has refused it for them.
class ThreeAlike {
public:
    // The asker's order of kinds: the lowest comes first, and below 0 it isn't asked for.
    using Rank = std::function<int(const ItemInfo& kind)>;
    static int Any(const ItemInfo&) { return 0; }
    enum class Wanted { Last, Never };

    explicit ThreeAlike(const GameMapInfoManager& map, const Rank& rank = Any, Wanted wanted = Wanted::Last);
    static ThreeAlike Like(const BaseItem& item);  // of its kind alone

    bool Exist() const { return !m_steps.empty(); }
    int Count() const { return int(m_things.size()); }  // of the kind, also where they are too few
    std::string First() const;                          // the cell of the one to take, or ""
    // For who leads there, on the map that is shown: those who ask again before their next merge are shown where it goes, and then the
    // next one or that one again.
    std::string Next() const;
    bool WasInVain() const;  // they were led there so often that something else may help more
    // They have merged something, or are led to something else, which is then what they were shown.
    static void BeginAnew(const Object* with = nullptr);
    static bool WasShown(const Object* thing);
    // Whether the one there merges when it is dropped onto two side by side
    bool Merges(const std::string& cell) const;
    bool LiesBesideAnother(const std::string& cell) const;
    // The cells of it and of the others of its kind that it takes for a merge, as many as are worth it.
    std::vector<std::string> With(const std::string& cell, int count) const;

private:
    struct Thing {
        Cell cell;
        Vec2 place;
        const Object* object;  // none while another map is shown
        bool isWild;
    };
    // One goes to another.
    struct Step {
        size_t thing = 0, goal = 0;
        bool isFar = false;        // out of its view
        bool comesBeside = false;  // where no two lie side by side yet
        bool inVain = false;       // where it is put down on another one
        float way = 0;

        auto Order() const { return std::tuple(isFar, comesBeside, inVain); }
    };
    struct Kind;

    static bool ArePair(const Thing& one, const Thing& other);
    static std::vector<Kind> KindsOn(const GameMapInfoManager& map, const Rank& rank);

    using Objects = std::vector<const Object*>;
    const Step* Best(const Objects& shown) const;  // of the others
    const Thing* AfterThese(const Objects& shown) const;
    const Step* StepFrom(Cell cell) const;

    std::vector<Thing> m_things;
    std::vector<Step> m_steps;  // the best first
    Objects m_shown;            // of these, since the last merge
};
