/*
 * Checks that records survive the way into JSON text and back, that tables are read from CSV, and
 * that a store of named values keeps them through full disks, kills and damaged files. The record
 * tests work in memory; the folder tests each get a directory of their own. The store is one
 * global object, so a test opens a file, sets values, brings them out with Flush or with Write and
 * Finish, and opens the file again to see what was really kept. Trouble is made from outside: by
 * limits on file size, changed rights, SQL on the closed file, or child processes that are killed
 * while they play.
 */
#include <gtest/gtest.h>
#include <malloc.h>
#include <sched.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <future>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Ref.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/data/Table.h"
#include "tests/SlowDisk.h"
#include "tests/TempFolder.h"

// Defined in the test program, this stands before the C library's function of the same name, so a
// call that is linked to it ends in fsync.
extern "C" int fdatasync(int file) { return fsync(file); }  // the database's own way

namespace {
struct Pet {
    int id = 0;
    std::string name;
    RECORD(Pet, id, name);
};

// Most defaults differ from zero or empty, so a test can tell a field that kept its default from
// one that was cleared.
struct Player {
    int level = 1;
    float share = 0.1f;
    int64_t since = 0;
    bool guest = true;
    std::string nick = "nobody";
    std::vector<int> open = {1, 2};
    Rec<Pet> pet;
    std::vector<Rec<Pet>> pets;
    Dict<std::string, int> bag;
    int saves = 0;
    // ToJson calls this before it writes the fields: a fresh player has saves 0, yet its first
    // text says 1. Writing therefore changes the record, and two texts of one record differ by a
    // save.
    void BeforeSave() { ++saves; }
    RECORD(Player, level, share, since, guest, nick, open, pet, pets, bag, saves);
};

// By this count RECORD finds a member that it forgets.
struct Counted {
    int id = 0;
    std::string name;
    std::vector<Rec<Pet>> pets;
    std::function<void()> then;
};
}

// Counted has four members, so the check must accept four and refuse five. The vector and the
// std::function among them show that it counts members that are no plain numbers too.
static_assert(TakesMembers<Counted>(std::make_index_sequence<4>()) && !TakesMembers<Counted>(std::make_index_sequence<5>()));

TEST(RecordTest, WritesItsFieldsInOrderAndReadsThemBack) {
    Player player;
    // More than 32 bits can hold, so a field cut to an int on the way would show.
    player.since = 5000000000;
    player.nick = "Ro\"sa\n\x1e\\";
    player.pets = {std::make_shared<Pet>(Pet{3, "Bo"})};
    // Sorted as strings, "10" would come before "9"; the expected text has the keys in the order
    // in which they were added.
    player.bag["9"] = 1;
    player.bag["10"] = 2;
    std::string text = ToJson(player);
    EXPECT_EQ(text, R"({"level":1,"share":0.1,"since":5000000000,"guest":true,"nick":"Ro\"sa\n\u001E\\","open":[1,2],"pet":null,)"
                    R"("pets":[{"id":3,"name":"Bo"}],"bag":{"keys":["9","10"],"values":[1,2]},"saves":1})");
    Rec<Player> read = FromJson<Player>(text);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->pet->id, 0) << "a missing nested record comes back as a default one";
    EXPECT_EQ(read->pets[0]->name, "Bo");
    EXPECT_EQ(read->bag.begin()->first, "9");
    // Reading turned the null into a default Pet. Only with null put back can the second text
    // equal the first, apart from saves, which was read as 1 and is written as 2.
    read->pet = nullptr;
    EXPECT_EQ(ToJson(*read), Replace(text, "\"saves\":1", "\"saves\":2"));
}

TEST(RecordTest, ReadsForeignAndBrokenTexts) {
    // Each field strays in its own way: an unknown nested value is skipped, a number in quotes
    // becomes 12, a number becomes the text "7", and of two keys with one value only one pair
    // remains.
    Rec<Player> read = FromJson<Player>(
        R"({"unknown":{"a":[1,{"b":2}]},"nick":7,"level":"12","open":[5],"pet":3,"bag":{"keys":["a","b"],"values":[1]}})");
    ASSERT_TRUE(read);
    EXPECT_EQ(read->level, 12);
    EXPECT_EQ(read->nick, "7");
    EXPECT_EQ(read->open, std::vector<int>{5}) << "reading replaces what the constructor filled in";
    EXPECT_EQ(read->share, 0.1f) << "an absent field keeps its default";
    EXPECT_EQ(read->bag.Count(), 1u);
    // Here the text as a whole is no object: empty, another kind of value, cut off, with a brace
    // too many, or with a bare key. The result is then null instead of a half-filled record.
    for (const char* broken : {"", "[]", "{\"level\":", "{\"level\":1", "{\"level\":1}}", "{level:1}", "7"})
        EXPECT_FALSE(FromJson<Player>(broken)) << broken;
    // A number out of range must not wrap. 4294967303 is 2^32 + 7, so cutting it to 32 bits would
    // give 7 and fail the limit of 1. The text itself still counts as readable, since the result
    // is used without a check for null.
    for (const char* large : {"4294967303", "-9e300", "\"99999999999\"", "9223372036854775808"})
        EXPECT_LE(FromJson<Player>("{\"level\":" + std::string(large) + ",\"share\":9e300}")->level, 1) << large;
}

// Whatever stands in a text: once it has been read, it is written and read again as the same.
TEST(RecordTest, ReadsSpoiledTexts) {
    // With a fixed seed every run spoils the texts in the same way, so a failure can be repeated.
    Random::Seed(3);
    Player player;
    player.nick = "Ro\"sa\n\xc3\xa9";
    player.pets = {std::make_shared<Pet>(Pet{3, "Bo"})};
    player.bag["9"] = 1;
    const std::string good = ToJson(player);
    int read = 0;
    for (int round = 0; round < 20000; ++round) {
        std::string text = good;
        for (int spoils = Random::Range(1, 4); spoils > 0; --spoils) {
            size_t at = size_t(Random::Range(0, int(text.size())));
            switch (Random::Range(0, 3)) {
                case 0: text[at] = char(Random::Range(0, 256)); break;
                // The string has 13 characters, mostly those with a meaning in JSON, so the damage
                // often hits the structure and not just a value. Range's upper bound has to be
                // excluded for the index to stay within them.
                case 1: text.insert(at, 1, "{}[],:\"\\-e0.n"[Random::Range(0, 13)]); break;
                default: text.erase(at, size_t(Random::Range(1, 9)));
            }
            // Each spoiled text thus ends in a blank, which the reader has to accept after the
            // closing brace.
            text += ' ';
        }
        Rec<Player> first = FromJson<Player>(text);
        if (!first)
            continue;
        ++read;
        std::string written = ToJson(*first);
        Rec<Player> second = FromJson<Player>(written);
        ASSERT_TRUE(second) << text;
        // Makes up for the save that the next ToJson counts. If first was read with saves 1,
        // written says 2 and second holds 2; lowered to 1, it is written as 2 again.
        --second->saves;
        ASSERT_EQ(ToJson(*second), written) << text;
    }
    // Without this the test would also pass if nearly all texts were refused and the comparison
    // hardly ever ran.
    EXPECT_GT(read, 1000);
}

TEST(RecordTest, WhoUsesOneThatIsntThereHearsWhichClassItWouldHave) {
    const Rec<Player> none;
    try {
        // Using an empty Rec throws a GoneError instead of following a null pointer; FAIL is
        // reached only if nothing was thrown.
        none->pets.clear();
        FAIL();
    } catch (const GoneError& error) {
        EXPECT_TRUE(std::string(error.what()).ends_with("Player")) << error.what();
    }
}

TEST(RecordTest, CopiesShareNothing) {
    Rec<Player> player = std::make_shared<Player>();
    player->pets = {std::make_shared<Pet>(Pet{3, "Bo"})};
    Rec<Player> copy = Clone(player);
    // The change goes into a nested record, because a copy of the outer record alone would still
    // share its pets.
    copy->pets[0]->id = 4;
    EXPECT_EQ(player->pets[0]->id, 3);
}

namespace {
// The store is global, so what one test leaves open would reach into the next. TearDown runs
// before the members are destroyed, which closes the store while own still exists. own must stay
// declared before folder, which is initialised from it.
class FolderTest : public testing::Test {
protected:
    void TearDown() override { Store::Close(); }
    TempFolder own;
    std::string folder = own.path;
};
}

TEST_F(FolderTest, TablesReadQuotedCellsAndTellMistakesWithTheirLine) {
    std::string file = folder + "/pets.csv";
    // Holds a byte order mark, Windows line ends, a quoted cell with comma, doubled quotes and
    // line break, an empty line, an empty cell, two ids that are no whole numbers, and a row of
    // nothing but a comma.
    ASSERT_TRUE(WriteFile(file, "\xEF\xBB\xBFid,name\r\n1,\"Bo, the \"\"big\"\"\none\"\r\n\r\n2,\nx,Al\n3.5,Cy\n,\n"));
    int warnings = WarningCount();
    auto pets = ReadTable<Pet>(file);
    ASSERT_EQ(pets.size(), 4u) << "a row of commas is none";
    EXPECT_EQ(pets[0]->name, "Bo, the \"big\"\none");
    EXPECT_EQ(pets[1]->id, 2);
    EXPECT_EQ(pets[3]->id, 0) << "half a number isn't taken";
    // One warning each for x and 3.5. Their rows are kept all the same, so the fourth pet is Cy
    // with the default id.
    EXPECT_EQ(WarningCount(), warnings + 2);
    ASSERT_TRUE(WriteFile(file, "id;name\n1;Bo, big\n2;Al\n"));
    ReadTable<Pet>(file);
    EXPECT_EQ(WarningCount(), warnings + 3) << "a spreadsheet's other way to write a table is told once";

    CsvReader csv("a\n\"x\ny\",2\n\"never closed");
    std::vector<std::string> cells;
    csv.Next(cells);
    csv.Next(cells);
    csv.Next(cells);
    EXPECT_EQ(csv.Line(), 4);
    EXPECT_EQ(cells, std::vector<std::string>{"never closed"});
    EXPECT_FALSE(csv.Next(cells));
}

TEST_F(FolderTest, StoreKeepsKindsApartAndSurvivesAReopening) {
    std::string file = folder + "/progress";
    Store::Open(file);
    Store::SetInt("zero", 0);
    Store::SetFloat("half", 0.5f);
    // The length is given because the text has a zero byte in its middle; building it from the
    // bare literal would stop after the a.
    Store::SetText("text", std::string("a\0b", 3));
    Store::SetInt("gone", 1);
    Store::Flush();
    // No Flush follows: opening the file again has to write the pending deletion first, or the key
    // would be back.
    Store::Delete("gone");
    Store::Open(file);
    EXPECT_TRUE(Store::Has("zero"));
    EXPECT_FALSE(Store::Has("gone"));
    EXPECT_EQ(Store::Int("absent", -1), -1);
    EXPECT_EQ(Store::Float("half"), 0.5f);
    EXPECT_EQ(Store::Text("text").size(), 3u);
    Store::DeleteAll();
    Store::Open(file);
    EXPECT_TRUE(Store::Keys().empty());
}

TEST_F(FolderTest, WhatTheStoreSecuresIsInItsFile) {
    std::string file = folder + "/progress", copy = folder + "/copy";
    Store::Open(file);
    Store::SetInt("gems", 700);
    Store::Flush();
    // Flush may leave the value in the journal alone. Secure has to bring it into the main file,
    // the only one that is copied.
    EXPECT_TRUE(Store::Secure());
    std::filesystem::copy_file(file, copy);  // without its journal, which a loss of power may take
    Store::Open(copy);
    EXPECT_EQ(Store::Int("gems"), 700);
}

TEST_F(FolderTest, PlayGoesOnWhileTheDiskSettlesWhatWasWritten) {
    Store::Open(folder + "/progress");
    // The calls a game makes once per frame: set, hand over with Write, then learn from Finish
    // whether the writing succeeded.
    auto frame = [](int coins) {
        Store::SetInt("coins", coins);
        Store::Write();
        return Store::Finish();
    };
    frame(0);
    {
        SlowDisk slow;
        Store::Settle();
        for (int i = 0; i < 60; ++i)
            EXPECT_TRUE(frame(i));
        // If a frame had waited for the slow disk, the settling would be over after sixty of them.
        EXPECT_FALSE(Store::Settled());
    }
    while (!Store::Settled())
        Store::Flush();
    Store::SetText("shell", "found at low tide");
    std::string file;
    // Gives the store up to five seconds, 100 times 50 ms. Write is called again without new
    // values, so that the store gets its turns to move the journal into the file.
    for (int i = 0; i < 100 && file.find("low tide") == std::string::npos; ++i) {
        Store::Write();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        ReadFile(folder + "/progress", file);
    }
    EXPECT_NE(file.find("low tide"), std::string::npos) << "when all is calm, the journal goes into the file";
    Store::Open("");
    Store::Settle();
    EXPECT_TRUE(Store::Settled()) << "there is no disk";
}

TEST_F(FolderTest, AFileTakesItsPlaceWhenTheDiskHasAllOfIt) {
    const std::string file = folder + "/accounts";
    std::string text;
    ASSERT_TRUE(WriteFile(file, "old"));
    // Declared outside the block because the future of std::async waits in its destructor. Inside,
    // it would wait for the writing while the disk is still slow.
    std::future<bool> writing;
    {
        SlowDisk slow;
        writing = std::async(std::launch::async, [&] { return WriteFile(file, "new"); });
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        EXPECT_TRUE(ReadFile(file, text) && text == "old");
    }
    EXPECT_TRUE(writing.get());
    EXPECT_TRUE(ReadFile(file, text) && text == "new");
}

TEST_F(FolderTest, StoreKeepsNoMemoryOfWhatItHasWritten) {
    Store::Open(folder + "/progress");
    auto write = [](int count) {
        for (int i = 0; i < count; ++i) {
            Store::SetText("map", std::string(1 << 20, char('a' + i % 26)));
            Store::Flush();
        }
        // Adds the bytes in use in the heap to those in blocks mapped on their own, since glibc
        // maps large allocations separately and a megabyte text may be in either.
        return mallinfo2().uordblks + mallinfo2().hblkhd;
    };
    // Five writes first, so that buffers and caches that grow just once are in the starting value.
    // The fifty that follow would add about 50 MiB if each were kept; 10 are allowed.
    size_t before = write(5);
    EXPECT_LT(write(50), before + (10 << 20));
}

// What the database answers, row by row
static std::vector<std::string> Ask(const std::string& file, const std::string& sql) {
    std::vector<std::string> rows;
    auto add = [](void* into, int, char** values, char**) {
        static_cast<std::vector<std::string>*>(into)->push_back(values[0]);
        return 0;
    };
    sqlite3* database = nullptr;
    sqlite3_open(file.c_str(), &database);
    EXPECT_EQ(sqlite3_exec(database, sql.c_str(), add, &rows, nullptr), SQLITE_OK) << sql;
    sqlite3_close(database);
    return rows;
}

// Whatever becomes of a long text, what is read again is what was written last; and a small change writes little.
TEST_F(FolderTest, StoreWritesOfALongTextWhatHasChanged) {
    const std::string file = folder + "/progress";
    std::string text;
    for (int i = 0; i < 4000; ++i)
        text += "{\"cell\":\"" + ToText(i) + "\",\"item\":\"320\"},";
    // One session of a game: open, compare with the last text, change one spot, close. The result
    // is the list of stored pieces, to be compared with that of another session.
    auto change = [&](const std::string& what, const std::string& by) {
        Store::Open(file);
        EXPECT_EQ(Store::Text("map"), text);
        text.replace(text.find(what), what.size(), by);
        Store::SetText("map", text);
        Store::Close();
        return Ask(file, "SELECT text FROM pieces ORDER BY number");
    };
    Store::Open(file);
    Store::SetText("map", "");
    Store::Close();
    // The empty text set before made the row that this fills. The text has double quotes only, so
    // it can stand between single quotes in the SQL as it is.
    Ask(file, "UPDATE entries SET value = '" + text + "'");  // once it stood there whole
    // The first change turns the whole text into pieces, the second is the one measured.
    // "somewhere else" is ten characters longer than "2000", so everything behind it moves. Pieces
    // cut at fixed distances would all differ from there on; just one may, so the cuts have to
    // follow the content.
    const auto before = change("\"0\"", "\"-1\""), after = change("\"2000\"", "\"somewhere else\"");
    ASSERT_EQ(before.size(), after.size());
    EXPECT_GT(before.size(), 30u);
    int changed = 0;
    for (size_t i = 0; i < before.size(); ++i)
        changed += before[i] != after[i];
    EXPECT_EQ(changed, 1);
    Store::Open(file);

    Random::Seed(5);
    for (int i = 0; i < 60; ++i) {
        size_t at = size_t(Random::Range(0, int(text.size()))), count = size_t(Random::Range(0, i % 10 ? 40 : 30'000));
        // Every seventh round puts a copy of the text's own beginning into it, so that equal
        // stretches occur more than once. The other rounds insert up to some sixty equal letters,
        // or nothing.
        text.replace(at, count, i % 7 ? std::string(size_t(Random::Range(0, 60)), char('a' + i % 26)) : text.substr(0, 20'000));
        // Every twentieth round the assignment inside the call also makes the expected text
        // "short", so a text in many pieces shrinks to a few letters.
        Store::SetText("map", i % 20 == 19 ? text = "short" : text);
        // Twice the same content, which is also that of "map": pieces of one entry must not be
        // mistaken for those of the other, even when one of them is deleted.
        Store::SetText("other", text + text);
        if (i % 5 == 0)
            Store::Delete("other");
        if (i % 3 == 0)
            Store::Open(file);
        else
            Store::Flush();
        ASSERT_EQ(Store::Text("map"), text) << i;
        ASSERT_EQ(Store::Text("other"), i % 5 ? text + text : "") << i;
        // Grows the text again for the rounds to come; the store hears of it with the next
        // SetText.
        if (text == "short")
            for (int n = 0; n < 3000; ++n)
                text += ToText(n * n);
    }
}

TEST_F(FolderTest, StoreLosesOnlyTheLongTextOfWhichAPieceIsMissing) {
    const std::string file = folder + "/progress";
    Store::Open(file);
    Store::SetText("map", std::string(20'000, 'x'));
    Store::SetText("other map", std::string(20'000, 'y'));
    Store::SetInt("coins", 3);
    Store::Close();
    // Takes one piece out of "map", which was stored first. The entry must then be gone as a
    // whole, not come back shorter, and its neighbours must stay.
    Ask(file, "DELETE FROM pieces WHERE number = 2");
    Store::Open(file);
    EXPECT_TRUE(Store::Damaged());
    EXPECT_FALSE(Store::Has("map"));
    EXPECT_EQ(Store::Text("other map").size(), 20'000u);
    EXPECT_EQ(Store::Int("coins"), 3);
    Store::Close();
    Ask(file, "DROP TABLE pieces");
    EXPECT_TRUE(Store::Open(file)) << "no reason to wait for another game";
    EXPECT_FALSE(Store::Has("other map"));
    EXPECT_EQ(Store::Int("coins"), 3);
}

TEST_F(FolderTest, StoreGoesOnWithTheFileOfANewerGame) {
    const std::string file = folder + "/progress", map(20'000, 'x');
    Store::Open(file);
    Store::SetText("map", map);
    Store::Close();
    // With one more column, SQLite refuses an INSERT that gives values without naming their
    // columns, so the store has to name those it fills.
    for (const char* table : {"entries", "pieces"})
        Ask(file, "ALTER TABLE " + std::string(table) + " ADD COLUMN later INTEGER NOT NULL DEFAULT 0");
    Store::Open(file);
    Store::SetText("map", map + map);
    Store::SetInt("gems", 320);
    EXPECT_TRUE(Store::Flush());
    Store::Open(file);
    EXPECT_EQ(Store::Text("map"), map + map);
    EXPECT_EQ(Store::Int("gems"), 320);
}

TEST_F(FolderTest, StoreSetsADamagedFileAside) {
    std::string file = folder + "/progress";
    ASSERT_TRUE(WriteFile(file, std::string(5000, 'x')));
    Store::Open(file);
    Store::SetInt("a", 1);
    EXPECT_TRUE(Store::Flush());
    int kept = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        kept += entry.path().string().find(".damaged-") != std::string::npos;
    EXPECT_EQ(kept, 1);
}

TEST_F(FolderTest, StoreSavesWhatABrokenFileStillHolds) {
    std::string file = folder + "/progress", text;
    auto record = [](int i) { return ToText(i) + std::string(300, 'x'); };
    Store::Open(file);
    for (int i = 100; i < 200; ++i)
        Store::SetText(ToText(i), record(i));
    Store::Close();
    ASSERT_TRUE(ReadFile(file, text));
    // Rounds the record's position down to the start of its page of 4096 bytes: 10,000 would give
    // 8192. Overwriting exactly one page with as many bytes leaves the others in their places.
    size_t page = text.find(record(150)) / 4096 * 4096;
    ASSERT_TRUE(WriteFile(file, text.replace(page, 4096, 4096, '!')));
    // The first opening saves what can be read and reports the damage, the second must find a
    // sound file. A page has room for some 13 records of 303 characters, so more than 80 of the
    // 100 must be left.
    for (int start = 0; start < 2; ++start) {
        Store::Open(file);
        EXPECT_EQ(Store::Damaged(), start == 0);
        EXPECT_FALSE(Store::Has("150"));
        EXPECT_GT(Store::Keys().size(), 80u);
        for (const std::string& key : Store::Keys())
            EXPECT_EQ(Store::Text(key), record(ToInt(key)));
        Store::Close();
    }
}

namespace {
// Lets no file grow beyond a size, as if the disk were full.
struct FullDisk {
    explicit FullDisk(rlim_t size) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit full{size, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before{};
};
}

TEST_F(FolderTest, AFirstWriteThatStopsAnywhereLeavesASoundStore) {
    // Each round has a new file and 2000 bytes more room, so that the making of the store breaks
    // off at different points, from the very first byte on.
    for (rlim_t room = 0; room < 30'000; room += 2000) {
        const std::string file = folder + "/progress" + ToText(int(room));
        {
            FullDisk full(room);
            Store::Open(file);
            Store::SetInt("coins", 1);
            Store::Close();
        }
        Store::Open(file);
        EXPECT_FALSE(Store::Damaged()) << room;
        Store::SetInt("coins", 2);
        EXPECT_TRUE(Store::Flush()) << room;
    }
}

TEST_F(FolderTest, StoreWaitsForRoomOnTheDisk) {
    std::string file = folder + "/progress";
    {
        FullDisk full(0);
        EXPECT_TRUE(Store::Open(file));
        Store::SetInt("coins", 1);
        EXPECT_FALSE(Store::Flush());
    }
    // Nothing is set again: the value whose writing failed is still held and goes out once there
    // is room.
    EXPECT_TRUE(Store::Flush());
    Store::Close();
    {
        FullDisk full(0);
        EXPECT_TRUE(Store::Open(file));
        EXPECT_EQ(Store::Int("coins"), 1) << "no reason to begin anew";
        EXPECT_FALSE(Store::Damaged());
        Store::SetInt("coins", 2);
        Store::SetText("record", std::string(9000, 'x'));
        EXPECT_FALSE(Store::Flush());
        EXPECT_TRUE(Store::Failing());
        // This game still holds all its values, so nothing is lost yet. Only the opening that
        // follows drops them and finds the file older than what was played.
        EXPECT_FALSE(Store::Behind());
        Store::Open(file);
        EXPECT_TRUE(Store::Behind()) << "the last game's coins are missing";
        Store::SetInt("coins", 2);
        Store::SetText("record", std::string(9000, 'x'));
        EXPECT_FALSE(Store::Flush());
    }
    EXPECT_TRUE(Store::Flush());
    EXPECT_FALSE(Store::Failing());
    Store::Open(file);
    EXPECT_FALSE(Store::Behind());
    EXPECT_EQ(Store::Int("coins"), 2);
    EXPECT_EQ(Store::Text("record").size(), 9000u);
}

// Neither the file nor its journal grows any more; games come and go, and each is killed or ends by itself.
TEST_F(FolderTest, PlayGoesOnInTheRoomThatTheStoreHas) {
    const std::string file = folder + "/progress";
    std::string map(60'000, 'a');
    auto play = [&](int day) {
        for (int step = 0; step < 60; ++step) {
            map.replace(size_t(step * 900), 700, 700, char('a' + step % 26));
            Store::SetText("map", map + std::string(size_t(day * 1000 + step * 10), 'x'));
            Store::SetInt("step", day * 100 + step);
            if (!Store::Flush())
                return false;
        }
        return true;
    };
    Store::Open(file);
    EXPECT_TRUE(play(0));
    Store::Close();
    // The limit works per file, so the larger of the two counts. The journal has to remain after
    // Close, since file_size throws where there is no file.
    const rlim_t taken = std::max(std::filesystem::file_size(file), std::filesystem::file_size(file + "-wal"));
    for (int day = 1; day < 7; ++day) {
        const bool ends = day < 4;
        // The store is closed at this point, as an SQLite connection must not be carried over a
        // fork. The child leaves with _exit, so that neither destructors nor the test framework's
        // own ending run twice.
        pid_t game = fork();
        if (game == 0) {
            FullDisk full(taken);
            Store::Open(file);
            if (!play(day) || Store::Behind())
                _exit(1);
            if (!ends)
                kill(getpid(), SIGKILL);
            Store::Close();
            _exit(0);
        }
        int end = 0;
        waitpid(game, &end, 0);
        // This is the raw wait status: 0 after _exit(0), and the signal's number after a kill.
        EXPECT_EQ(end, ends ? 0 : SIGKILL) << day;
        FullDisk full(taken);
        Store::Open(file);
        EXPECT_EQ(Store::Int("step"), day * 100 + 59);
        // The last step is 59, which adds 590 to the 60,000 of the map and the day's thousands.
        EXPECT_EQ(Store::Text("map").size(), size_t(60'590 + day * 1000));
        Store::Close();
    }
}

TEST_F(FolderTest, WhatChangesWithATextThatIsTooLargeWaitsForItsRoom) {
    const std::string file = folder + "/progress";
    Store::Open(file);
    Store::SetInt("coins", 1);
    Store::Close();
    {
        FullDisk full(std::max(std::filesystem::file_size(file), std::filesystem::file_size(file + "-wal")));
        Store::Open(file);
        Store::SetInt("coins", 2);
        EXPECT_TRUE(Store::Flush());
        Store::SetInt("coins", 3);
        Store::SetText("bought with it", std::string(2 << 20, 'x'));
        EXPECT_FALSE(Store::Flush());
        Store::SetInt("coins", 4);
        // Small as it is, the new number has to wait with the text. Written alone, it would put
        // coins on the disk without the thing they paid for.
        EXPECT_FALSE(Store::Flush());
        // The two copies are what a kill at this moment would leave. They must show the last
        // complete state, coins 2 and no text, while the living store later brings out coins 4 and
        // the text together.
        std::filesystem::copy_file(file, folder + "/killed");
        std::filesystem::copy_file(file + "-wal", folder + "/killed-wal");
    }
    EXPECT_TRUE(Store::Flush());
    Store::Open(folder + "/killed");
    EXPECT_EQ(Store::Int("coins"), 2);
    EXPECT_FALSE(Store::Has("bought with it"));
    Store::Open(file);
    EXPECT_EQ(Store::Int("coins"), 4);
    EXPECT_EQ(Store::Text("bought with it").size(), size_t(2 << 20));
}

// A backup that is put in the place of the store's file counts, whatever was played since.
TEST_F(FolderTest, TheJournalOfAGameThatHasEndedCountsForNoOtherFile) {
    const std::string file = folder + "/progress";
    auto play = [&](int coins) {
        Store::Open(file);
        Store::SetInt("coins", coins);
        Store::SetText("map", std::string(size_t(coins * 20'000), 'x'));
        Store::Close();
    };
    play(1);
    std::filesystem::copy_file(file, folder + "/backup");
    play(40);
    EXPECT_LE(std::filesystem::file_size(file + "-wal"), 300'000u) << "a long journal becomes short again";
    // Only the main file is exchanged; the journal of the longer game still lies beside it. Its
    // pages must not be applied to the backup, or the 40 coins would return or the file be mixed
    // from both.
    std::filesystem::rename(folder + "/backup", file);
    Store::Open(file);
    EXPECT_FALSE(Store::Damaged());
    EXPECT_EQ(Store::Int("coins"), 1);
    EXPECT_EQ(Store::Text("map").size(), 20'000u);
}

TEST_F(FolderTest, AStoreWithoutRoomForItsJournalIsReadAndWaits) {
    // In an SQLite URI the characters %, # and ? have meanings of their own, so a path passed on
    // in that form would have to be escaped.
    const std::string file = folder + "/100% #1?", journal = file + "-wal";
    std::filesystem::create_symlink("nowhere", journal);  // it can't be opened
    EXPECT_TRUE(Store::Open(file));
    EXPECT_FALSE(Store::Damaged());
    EXPECT_FALSE(Store::Locked());
    Store::SetInt("coins", 1);
    EXPECT_FALSE(Store::Flush());
    std::filesystem::remove(journal);
    EXPECT_TRUE(Store::Flush());
    Store::Open(file);
    EXPECT_EQ(Store::Int("coins"), 1);
    Store::Close();
    // Now the main file already has a value, and it must be readable from there alone while the
    // journal can't be opened.
    std::filesystem::remove(journal);
    std::filesystem::create_symlink("nowhere", journal);
    EXPECT_TRUE(Store::Open(file));
    EXPECT_EQ(Store::Int("coins"), 1);
    Store::SetInt("coins", 2);
    EXPECT_FALSE(Store::Flush());
    std::filesystem::remove(journal);
    EXPECT_TRUE(Store::Flush());
    Store::Open(file);
    EXPECT_EQ(Store::Int("coins"), 2);
}

TEST_F(FolderTest, AStoreWaitsForRoomForItsVeryFile) {
    constexpr int kNoDisk = 77;
    const pid_t game = fork();  // with a disk of its own
    if (game == 0) {
        auto hold = [this](int files, unsigned long how) {
            // A tmpfs with a limit on its inodes. The first goes to the folder itself, so with 1
            // no file can be made in it; the later remount with 9 gives room while the store stays
            // open.
            return mount("none", folder.c_str(), "tmpfs", how, ("nr_inodes=" + std::to_string(files)).c_str()) == 0;
        };
        auto tell = [](const char* file, const std::string& text) { return bool(std::ofstream(file) << text << std::flush); };
        // Read before unshare, because in a new user namespace without a map the ids are shown as
        // the overflow id.
        const std::string user = "0 " + std::to_string(geteuid()) + " 1", group = "0 " + std::to_string(getegid()) + " 1";
        // The order matters: the maps can be written only in the new namespace, an unprivileged
        // process must deny setgroups before it writes gid_map, and the mounts are made private so
        // that nothing done here shows outside. If a step is refused, the test is skipped, not
        // failed.
        if (unshare(CLONE_NEWNS | CLONE_NEWUSER) || !tell("/proc/self/uid_map", user) || !tell("/proc/self/setgroups", "deny")
            || !tell("/proc/self/gid_map", group) || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) || !hold(1, 0))
            _exit(kNoDisk);
        const std::string file = folder + "/progress";
        bool good = Store::Open(file) && !Store::Locked() && Store::Failing();
        Store::SetInt("coins", 7);
        good = good && !Store::Flush() && hold(9, MS_REMOUNT) && Store::Flush() && !Store::Failing();
        Store::Open(file);
        _exit(good && Store::Int("coins") == 7 ? 0 : 1);
    }
    int end = 0;
    waitpid(game, &end, 0);
    if (WEXITSTATUS(end) == kNoDisk)
        GTEST_SKIP() << "no disk can be made here";
    EXPECT_EQ(end, 0);
}

TEST_F(FolderTest, StoreIsReadByOneGameAtATime) {
    std::string file = folder + "/progress";
    Store::Open(file);
    Store::SetInt("coins", 1);
    Store::Close();
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    pid_t other = fork();
    if (other == 0) {
        Store::Open(file);
        // Tells the parent that the file is taken, then holds it until the kill. Without this
        // message the parent might open the file first.
        _exit(write(ready[1], "x", 1) == 1 ? pause() : 1);
    }
    char told;
    ASSERT_EQ(read(ready[0], &told, 1), 1);
    EXPECT_FALSE(Store::Open(file));
    Store::SetInt("coins", 0);
    // Succeeds although the other game has the file; the 0 set here must never get there, as the
    // last check shows.
    EXPECT_TRUE(Store::Flush());
    EXPECT_FALSE(Store::Ready());
    kill(other, SIGKILL);
    // Waits for the end of the process, with which its locks are gone; then Ready can open the
    // file.
    waitpid(other, nullptr, 0);
    EXPECT_TRUE(Store::Ready());
    EXPECT_EQ(Store::Int("coins"), 1) << "what was played without it is nobody's progress";
}

// Also with what a killed game has left in the journal, and where only the folder is protected.
TEST_F(FolderTest, StoreIsReadWhereNothingCanBeWritten) {
    namespace fs = std::filesystem;
    constexpr uid_t kNobody = 65534;
    const bool isRoot = geteuid() == 0;
    std::string file = folder + "/progress";
    for (bool killed : {true, false})
        for (int rights : {0444, 0666}) {
            SCOPED_TRACE(rights);
            pid_t game = fork();
            if (game == 0) {
                Store::Open(file);
                Store::SetInt("coins", 7);
                Store::Flush();
                if (killed)
                    kill(getpid(), SIGKILL);
                Store::Close();
                _exit(0);
            }
            waitpid(game, nullptr, 0);
            // The rights change only after the child has ended, and for the journal as well as the
            // file. They are given back at the end of each round, or the next child couldn't
            // write.
            for (const auto& part : fs::directory_iterator(folder))
                fs::permissions(part.path(), fs::perms(rights));
            fs::permissions(folder, fs::perms(0555));
            // Root passes over file rights, so the test acts as another user for as long as it
            // reads. It has to become root again before it can change the rights back.
            ASSERT_TRUE(!isRoot || seteuid(kNobody) == 0);
            EXPECT_TRUE(Store::Open(file));
            EXPECT_EQ(Store::Int("coins"), 7);
            bool writes = rights == 0666;  // into the journal that is there already
            Store::SetInt("coins", 8);
            EXPECT_EQ(Store::Flush(), writes) << "the player hears of it";
            EXPECT_EQ(Store::Locked(), !writes);
            Store::Close();
            ASSERT_TRUE(!isRoot || seteuid(0) == 0);
            fs::permissions(folder, fs::perms(0755));
            for (const auto& part : fs::directory_iterator(folder))
                fs::permissions(part.path(), fs::perms(0644));
        }

    Ask(file, "INSERT INTO entries VALUES ('map', x'31')");  // of which there is no piece
    fs::permissions(folder, fs::perms(0555));
    ASSERT_TRUE(!isRoot || seteuid(kNobody) == 0);
    EXPECT_TRUE(Store::Open(file)) << "one can play with what is left";
    // The 8 comes from the last round, the one with rights 0666 after a regular end, whose write
    // succeeded.
    EXPECT_EQ(Store::Int("coins"), 8);
    EXPECT_TRUE(Store::Damaged() && Store::Locked());
    Store::Close();
    ASSERT_TRUE(!isRoot || seteuid(0) == 0);
    fs::permissions(folder, fs::perms(0755));
}

// A child changes two entries that belong together in every frame, and tells each frame that is on the disk.
TEST_F(FolderTest, StoreLosesAtMostTheCurrentFrameWhenKilled) {
    std::string file = folder + "/progress";
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        pid_t child = fork();
        if (child == 0) {
            Store::Open(file);
            for (int frame = last;; ++frame) {
                // Waits for the frame handed over before, so a number told means that coins with
                // this value are on the disk.
                Store::Finish();
                if (write(told[1], &frame, sizeof frame) < 0)
                    _exit(1);
                Store::SetInt("coins", frame + 1);
                Store::SetText("record", std::string(20'000, char('a' + frame % 26)) + ToText(frame + 1));
                Store::Write();
            }
        }
        // As long as the parent held this end too, the reading below would never see the end of
        // the pipe after the child's death.
        close(told[1]);
        int frame;
        // Two messages mean that at least one new frame is on the disk. Each of the twelve rounds
        // thus adds at least one coin, which the last check relies on.
        for (int i = 0; i < 2; ++i)
            ASSERT_EQ(read(told[0], &frame, sizeof frame), ssize_t(sizeof frame));
        usleep(useconds_t(round * 1700));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // Empties the pipe to find the last number told. The frame after it may have reached the
        // disk without being told, hence the range from last to last + 1.
        do
            last = frame;
        while (read(told[0], &frame, sizeof frame) == sizeof frame);
        close(told[0]);
        Store::Open(file);
        EXPECT_GE(Store::Int("coins"), last);
        EXPECT_LE(Store::Int("coins"), last + 1);
        // The record ends in the number of its frame, so this fails if coins and record come from
        // different frames.
        EXPECT_EQ(Store::Text("record").substr(Store::Int("coins") ? 20'000 : 0), Store::Int("coins") ? ToText(Store::Int("coins")) : "");
        last = Store::Int("coins");
        Store::Close();
    }
    EXPECT_GE(last, 12);
}
