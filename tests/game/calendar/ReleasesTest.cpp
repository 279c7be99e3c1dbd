// Whatever a release has saved opens in this one, and all that the player owned is there. Each leaves the progress of a player
// who has everything in tests/stores: MAKE=2 build/game_tests --gtest_filter='Releases*' makes that of the second one. In
// 1-midway.zst half of the hotel is awake.
#include <zstd.h>

#include <cstdlib>
#include <filesystem>

#include "RichPlayer.h"
#include "engine/core/Lists.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"
#include "game/core/Unseen.h"
#include "game/events/bingo/BinguoEvent.h"
#include "game/ui/Rewards.h"

static const std::string kStores = "tests/stores/";
static const char* const kMoment = "testMoment";  // when it was saved

namespace {
class ReleasesTest : public RichPlayer {
protected:
    void SetUp() override {
        m_file = std::filesystem::temp_directory_path() / ("release-" + std::to_string(getpid()));
        if (std::getenv("MAKE"))
            RichPlayer::SetUp();
        else
            GameTest::SetUp();
    }
    void TearDown() override {
        Unseen::keepsFields = true;
        RichPlayer::TearDown();
        RemoveFile();
    }
    void RemoveFile() const {
        for (const char* part : {"", "-wal", ".complete"})
            std::filesystem::remove(m_file + part);
    }
    // All that is in memory goes to the file.
    void MoveStore() {
        std::vector<std::function<void()>> entries;
        for (const std::string& key : Store::Keys()) {
            if (std::string text = Store::Text(key, "?"); text != "?")
                entries.push_back([key, text] { Store::SetText(key, text); });
            else if (float real = Store::Float(key, -99); real != -99)
                entries.push_back([key, real] { Store::SetFloat(key, real); });
            else
                entries.push_back([key, number = Store::Int64(key)] { Store::SetInt(key, number); });
        }
        Store::Open(m_file);
        for (const auto& set : entries)
            set();
        Store::Close();
    }
    void Pack(const std::string& to) const {
        std::string store;
        ASSERT_TRUE(ReadFile(m_file, store));
        std::string packed(ZSTD_compressBound(store.size()), '\0');
        packed.resize(ZSTD_compress(packed.data(), packed.size(), store.data(), store.size(), ZSTD_maxCLevel()));
        ASSERT_TRUE(WriteFile(to, packed));
    }
    void Unpack(const std::string& from) const {
        std::string packed;
        ASSERT_TRUE(ReadFile(from, packed));
        std::string store(ZSTD_getFrameContentSize(packed.data(), packed.size()), '\0');
        ASSERT_EQ(ZSTD_decompress(store.data(), store.size(), packed.data(), packed.size()), store.size());
        ASSERT_TRUE(WriteFile(m_file, store));
    }
    // This game begins with that progress, at the moment when it was saved. Gives what was in its records.
    std::map<std::string, std::string> Update(const std::string& from) const {
        Store::Close();
        RemoveFile();
        Unpack(from);
        Store::Open(m_file);
        Clock::SetNow(std::stoll(Store::Text(kMoment, "0")));
        std::map<std::string, std::string> saved;
        for (const std::string& key : Store::Keys())
            saved[key] = Store::Text(key);
        PlannedCalendar().Announce();
        Enter();
        return saved;
    }
    // A newer record may hold more, never less. What was none may be an empty one. What gifts and levels need follows the tables,
    // and suns have rested.
    static void ExpectKept(std::string_view old, std::string_view now, const std::string& path) {
        if (old == now || old.empty() || old == "null" || path.ends_with(".needs") || path.ends_with(".levelNeed") ||
            path.ends_with("sunNengliangTime"))
            return;
        bool isList = old.starts_with('['), isObject = old.starts_with('{');
        if (!isList && !isObject) {
            ADD_FAILURE() << path << " was " << old << " and is " << now;
            return;
        }
        auto members = JsonMembers(now);
        size_t index = 0;
        for (const auto& [name, value] : JsonMembers(old)) {
            auto kept = isList ? members.begin() + long(std::min(index++, members.size()))
                               : std::ranges::find(members, name, &decltype(members)::value_type::first);
            std::string member = path + "." + (isList ? std::to_string(index - 1) : std::string(name));
            if (kept == members.end())
                ADD_FAILURE() << member << " is gone: " << value.substr(0, 80);
            else
                ExpectKept(value, kept->second, member);
        }
    }
    std::string m_file;
};
}

TEST_F(ReleasesTest, AllThatWasOwnedIsThere) {
    if (std::getenv("MAKE")) {
        Rewards::Grant({{2075, 4321}, {2015, 87654}, {2811080, 1}, {2811710, 1}, {1720, 3}, {2110, 2}});
        Enter();
        Quiet();
        BinguoEvent::Instance().run->qiuNum = 15;
        for (int egg = 0; egg < 12; ++egg)
            ASSERT_GT(BinguoEvent::Instance().Wake(), 0);
        for (SaveSlot* slot : SaveSlot::All())
            slot->Save();
        Store::SetText(kMoment, std::to_string(Clock::Now()));
        MoveStore();
        std::filesystem::create_directories(kStores);
        Pack(kStores + std::getenv("MAKE") + ".zst");
        return;
    }
    Unseen::keepsFields = false;  // what nothing reads would be there, too
    for (const auto& file : std::filesystem::directory_iterator(kStores)) {
        SCOPED_TRACE(file.path());
        auto saved = Update(file.path());
        size_t known = 0;
        for (SaveSlot* slot : SaveSlot::All()) {
            slot->Save();
            known += saved.contains(slot->Key());
            ExpectKept(saved[slot->Key()], Store::Text(slot->Key()), slot->Key());
        }
        EXPECT_GT(known, 50u);
    }
}

TEST_F(ReleasesTest, NobodyFallsAsleep) {
    Update(kStores + "1-midway.zst");
    auto& hotel = BinguoEvent::Instance();
    ASSERT_TRUE(hotel.IsOpen());
    for (int line : hotel.run->getRewardList)
        for (int room : BinguoEvent::RoomsOf(line))
            EXPECT_TRUE(hotel.IsAwake(room)) << "its breakfast was paid";
    const auto awake = hotel.run->chosedNum;
    EXPECT_FALSE(Holds(awake, ToText(hotel.Wake())));
}
