/*
 * Spoils a good saved document at random, loads it back and plays on with it. Spoil copies the
 * document token by token and lets PutNonsense stand in for some values; the test then enters the
 * map, taps about and checks that land and gold have survived. A document that GameServerData
 * refuses is passed over.
 */
#include <climits>

#include "MapTest.h"
#include "engine/data/Json.h"
#include "game/core/GameServerData.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"

namespace {
// A player's progress as it comes back from the cloud after who knows what.
class NonsenseTest : public MapTest {
protected:
    static void PutNonsense(JsonWriter& to) {
        // The upper bound is left out, so 0 to 10 pick a case and 11 falls to the array.
        switch (Random::Range(0, 12)) {
            case 0: return to.Null();
            case 1: return to.Put(true);
            case 2: return to.Put(int64_t(-1));
            case 3: return to.Put(int64_t(INT_MAX));
            case 4: return to.Put(int64_t(INT_MIN));
            case 5: return to.Put(INT64_MAX);
            case 6: return to.Put(-1e300);
            case 7: return to.Put("");
            case 8: return to.Put("99999");
            case 9: return to.Put("9999,-9999,0");
            case 10: return to.Put("\xf0\x9f%s/../\xff");
            default: to.BeginArray(), to.Put(int64_t(7)), to.EndArray();
        }
    }
    // The same document with one value in so many turned into something else.
    static std::string Spoil(const std::string& document, int oneIn) {
        JsonReader from(document);
        JsonWriter to;
        for (bool inside = false; from.Peek() != JsonReader::End; inside = true) {
            // Keys and closing brackets are copied as they are, so the result stays well formed.
            // An opening bracket counts as a value: a whole object or array can give way to one
            // piece of nonsense, and Skip then passes over all of it. The outermost value is
            // spared by inside.
            bool value = from.Peek() != JsonReader::Key && from.Peek() != JsonReader::EndObject && from.Peek() != JsonReader::EndArray;
            if (value && inside && Random::Range(0, oneIn) == 0) {
                PutNonsense(to);
                from.Skip();
                continue;
            }
            switch (from.Peek()) {
                case JsonReader::Null: to.Null(); break;
                case JsonReader::Bool: to.Put(from.ToBool()); break;
                case JsonReader::Int: to.Put(from.ToInt()); break;
                case JsonReader::Real: to.Put(from.ToReal()); break;
                case JsonReader::Key: to.Key(from.ToString()); break;
                case JsonReader::BeginObject: to.BeginObject(); break;
                case JsonReader::EndObject: to.EndObject(); break;
                case JsonReader::BeginArray: to.BeginArray(); break;
                case JsonReader::EndArray: to.EndArray(); break;
                default: to.Put(from.ToString());
            }
            from.Next();
        }
        return to.Text();
    }
};
}

TEST_F(NonsenseTest, AnyDocumentIsRefusedOrCanBePlayed) {
    GameData& game = GameData::Instance();
    const auto& cells = GlobalManager::mainMapCtl().m_openDic;
    for (const auto& area : LandRows::mainUnLockList())
        Scene::Find<GridManager>()->OpenMapByType(area->mapType);
    Frames(30);
    const std::string good = game.SetGameServerData();
    const size_t land = cells.Count();
    int played = 0;
    for (unsigned round = 0; round < 9; ++round) {
        // Seeded with the round, so the number printed by a failure is enough to repeat it.
        Random::Seed(round);
        // The remainder is taken before the shift: rounds 0 to 3 spoil one value in 2000, 4000,
        // 8000 and 16000, and round 4 starts at 2000 again.
        auto document = GameServerData::FromText(Spoil(good, 2000 << round % 4));
        if (!document)
            continue;
        game.ParseServerData(*document);
        ++played;
        Enter();
        Clock::Shift(86400);
        for (int taps = 0; taps < 3; ++taps) {
            Vec3 place = Grid::Centre(Cell::Of((cells.begin() + Random::Range(0, int(cells.Count())))->first));
            View::Main()->Owner().SetPosition(place);
            Tap(place);
        }
        EXPECT_GT(cells.Count(), land * 9 / 10) << round;
        EXPECT_GE(player().gold, 0) << round;
    }
    // Without this the test would pass even if every document were refused; at least three of the
    // nine must be played.
    EXPECT_GT(played, 2);
}
