/*
 * Draws beds as text, lays them out as land, carries one thing onto its like and compares the bed
 * after a new start with a second drawing. With only two alike nothing merges; the tests fix which
 * neighbour gives up its cell so that the two lie side by side, and what happens when none can.
 */
#include <map>

#include "game/board/CountTimeScript.h"
#include "tests/game/board/Garden.h"

namespace {
using Bed = std::vector<std::string>;

// Beds drawn cell by cell: '.' is free, ' ' no land, '^' a tree, 'L' locked, 'T' takes its time; other letters are things that merge,
// but for x, which is finished. A capital A or W is carried onto the small one, which is the same.
class PairTest : public GardenTest {
protected:
    static inline const std::map<char, std::string> kThings{{'a', "320"}, {'b', "60"},  {'c', "100"},  {'d', "140"},  {'e', "200"},
                                                            {'f', "260"}, {'g', "420"}, {'x', "1050"}, {'w', "2110"}, {'^', "1250"},
                                                            {'L', "80"},  {'T', "70"},  {'A', "320"},  {'W', "2110"}};
    static Cell Find(const Bed& bed, const char* things) {
        for (int y = 0; y < int(bed.size()); ++y)
            if (size_t x = bed[size_t(y)].find_first_of(things); x != std::string::npos)
                return {int(x), y};
        return {};
    }
    static void Lay(const Bed& bed) {
        GardenLand::land.clear();
        for (int y = 0; y < int(bed.size()); ++y)
            for (int x = 0; x < int(bed[size_t(y)].size()); ++x) {
                const char drawn = bed[size_t(y)][size_t(x)];
                auto row = std::make_shared<MapTileInfo>();
                row->localPos = Cell{x, y}.Key();
                row->tileType = 1;
                row->openIcon = row->limitIcon = "grass";
                row->isMove = drawn == 'L';
                if (auto thing = kThings.find(drawn); thing != kThings.end())
                    row->itemId = thing->second;
                if (drawn != ' ')
                    GardenLand::land[1].push_back(row);
            }
        // The cells saved for the bed before have to go, from memory and from the record, before
        // Enter reads the land anew; otherwise their things would lie on this bed too.
        Map().m_openDic.Dict::Clear();
        Map().SaveOpenMapDic();
        TheGarden()->areas.clear();
        TheGarden().Save();
        Enter();
        // The clock can only be added after Enter has made the thing. Its time left is 100
        // whenever it is asked, so it doesn't run out during a case.
        if (Object* busy = Board().GetItemByItemId(kThings.at('T')))
            CountTimeScript::Create(busy, {.itemId = "70", .left = [] { return 100; }, .videos = std::make_shared<int>(0)});
    }
    // As it is after a kill
    static Bed Seen(Bed bed) {
        Enter();
        for (int y = 0; y < int(bed.size()); ++y)
            for (int x = 0; x < int(bed[size_t(y)].size()); ++x) {
                auto thing = std::ranges::find(kThings, At({x, y}), &std::pair<const char, std::string>::second);
                // Capitals come first in the map, so a 320 is found as 'A' and drawn as 'a';
                // expected beds are therefore in small letters, with 'l' and 't' too. An empty
                // cell, or a thing without a letter, becomes '.'.
                if (char& drawn = bed[size_t(y)][size_t(x)]; drawn != ' ')
                    drawn = thing == kThings.end() ? '.' : char(std::tolower(thing->first));
            }
        return bed;
    }
};
}

TEST_F(PairTest, TwoAlikeComeTogetherHoweverFullTheBedIs) {
    struct Case {
        const char* name;
        Bed before, after;
    };
    // In the first case A leaves (0, 0) for the a at (2, 2); the b at (1, 2) makes way and goes to
    // (0, 0). In the last the two W are the same, so having changed places looks like the bed
    // before.
    for (const Case& c : {
             Case{"something beside it makes way", {"Abc", "def", "gba"}, {"bbc", "def", "gaa"}},
             Case{"rather than what is finished, or a pair", {"Abcd", "exag", "fbgg"}, {"cbad", "exag", "fbgg"}},
             Case{"the pair last", {"Abxd", "exag", "fbgg"}, {"xbxd", "eaag", "fbgg"}},
             Case{"what has found its place isn't sent far away", {"A^^^^^^bcxax"}, {"b^^^^^^aaxcx"}},
             Case{"between trees and shore they leave", {"Ab^de", "c^a^f", "deT.."}, {".b^de", "c^.^f", "detaa"}},
             Case{"on a full bed it comes", {"Abc", "d^f", "^a^"}, {"abc", "a^f", "^d^"}},
             Case{"nothing else can be moved", {"AL^", "La^", "^L "}, {"al^", "la^", "^l "}},
             Case{"where it has room it steps aside", {"Abc", "def", "ga."}, {".bc", "def", "gaa"}},
             Case{"what doesn't merge changes places", {"Wbc", "def", "gbw"}, {"wbc", "def", "gbw"}},
         }) {
        SCOPED_TRACE(c.name);
        Lay(c.before);
        Drag(Find(c.before, "AW"), Find(c.before, "aw"));
        EXPECT_EQ(Seen(c.before), c.after);
    }
}
