/*
 * Checks how saved values travel between memory and the key-value store: the text each shape turns
 * into, what happens when that text is absent, broken or holds unknown fields, and which numbers
 * are accepted. The last two tests cover a building's remaining time under a shifted clock and the
 * tip shown when progress can't be written. Each test starts from an emptied store. Clock, store
 * and file size limit belong to the whole process, so whoever changes them puts them back at the
 * end.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Store.h"
#include "game/core/BuildModel.h"
#include "game/core/Hooks.h"
#include "game/core/Saved.h"
#include "tests/TempFolder.h"

namespace {
struct Fairy {
    int dust = 3;
    RECORD(Fairy, dust);
};

class SaveSlotTest : public testing::Test {
protected:
    void SetUp() override { Store::Open(""); Store::DeleteAll(); }
};
}

TEST_F(SaveSlotTest, EveryShapeIsStoredInItsFormAndReadBack) {
    Saved<Rec<Fairy>> record{"fairy", WhenMissing::CreateEmpty, {}};
    Saved<std::vector<Rec<Fairy>>> list{"fairies", WhenMissing::Skip, {}};
    Saved<Dict<std::string, int>> map{"bag", WhenMissing::Skip, {}};
    list.push_back(std::make_shared<Fairy>(Fairy{7}));
    map["10"] = 2;
    for (SaveSlot* slot : SaveSlot::All())
        slot->Save();
    EXPECT_EQ(Store::Text("fairy"), R"({"dust":3})");
    // The spelling "traget" is part of the stored form: lists are written under it here and read
    // under it further down.
    EXPECT_EQ(Store::Text("fairies"), R"({"traget":[{"dust":7}]})");
    EXPECT_EQ(Store::Text("bag"), R"({"keys":["10"],"values":[2]})");
    // With memory emptied, the list and map entries checked below can only have come from the
    // store.
    for (SaveSlot* slot : SaveSlot::All())
        slot->Clear();
    EXPECT_TRUE(list.empty() && map.Empty());
    for (SaveSlot* slot : SaveSlot::All())
        slot->Read();
    EXPECT_EQ(record->dust, 3);
    EXPECT_EQ(list[0]->dust, 7);
    EXPECT_EQ(map["10"], 2);
}

TEST_F(SaveSlotTest, MissingRecordsAreTreatedAsTheirOwnerChose) {
    Store::SetText("skip", R"({"dust":5})");
    Store::SetText("again", R"({"dust":5})");
    Saved<Rec<Fairy>> skip{"skip", WhenMissing::Skip, {}};
    Saved<Rec<Fairy>> again{"again", WhenMissing::ReadAgain, {}};
    // Neither record has been read yet. Skip must leave the stored text alone and stay missing,
    // while ReadAgain ends up with the stored 5 instead of the default 3.
    skip.Save();
    again.Save();
    EXPECT_TRUE(skip.Missing());
    EXPECT_EQ(again->dust, 5);
    EXPECT_EQ(Store::Text("skip"), R"({"dust":5})");
}

TEST_F(SaveSlotTest, ATextThatCannotBeReadIsKeptAside) {
    // The text breaks off after the colon, so reading falls back to the default 3. The next save
    // takes over the key, which is why the broken text must survive under another one.
    Store::SetText("fairy", "{\"dust\":");
    Saved<Rec<Fairy>> record{"fairy", WhenMissing::CreateEmpty, {}};
    record.Read();
    EXPECT_EQ(record->dust, 3);
    record.Save();
    EXPECT_EQ(Store::Text("fairy"), R"({"dust":3})");
    bool kept = false;
    for (const std::string& key : Store::Keys())
        kept |= key.starts_with("fairy.damaged-") && Store::Text(key) == "{\"dust\":";
    EXPECT_TRUE(kept);
}

TEST_F(SaveSlotTest, WhatIsReadHasRoomToBeCountedOn) {
    Saved<Rec<Fairy>> record{"fairy", WhenMissing::CreateEmpty, {}};
    // Two thousand million is accepted in both directions, but int's own limits are refused and
    // give the default 3. An accepted 2000000000 can still grow by 147483647 before it overflows.
    for (auto [written, read] : {std::pair("2000000000", 2000000000), {"-2000000000", -2000000000}, {"2147483647", 3}, {"-2147483648", 3}}) {
        Store::SetText("fairy", std::string("{\"dust\":") + written + "}");
        record.Read();
        EXPECT_EQ(record->dust, read) << written;
    }
}

// Another phone is updated already, and both play one progress.
TEST_F(SaveSlotTest, WhatOnlyANewerGameKnowsIsWrittenAgain) {
    const std::string wand = R"("wand":{"stars":[1,0.5,"\"lit\""]},"flies":true})";
    Store::SetText("fairies", R"({"traget":[{"wings":null,"dust":7,)" + wand + R"(,{"dust":2}]})");
    Saved<std::vector<Rec<Fairy>>> fairies{"fairies", WhenMissing::Skip, {}};
    fairies.Read();
    ASSERT_EQ(fairies.size(), 2u);
    // The copy is made before dust becomes 8, so it keeps 7, and it must carry the unknown fields
    // along. On writing, known fields come first and unknown ones follow in their old order, even
    // a null.
    fairies.push_back(Clone(fairies[0]));
    fairies[0]->dust = 8;
    fairies.Save();
    EXPECT_EQ(Store::Text("fairies"), R"({"traget":[{"dust":8,"wings":null,)" + wand + R"(,{"dust":2},{"dust":7,"wings":null,)" + wand + "]}");
}

TEST_F(SaveSlotTest, WorkEndsInItsTimeAlsoWhenTheClockIsPutBack) {
    Clock::SetNow(1000000);
    BuildInfo site;
    site.currentTime = Clock::Now();
    site.leftTime = 600;
    Clock::Shift(100);
    EXPECT_EQ(site.Left(), 500);
    Clock::Shift(-365 * 86400);
    EXPECT_EQ(site.Left(), 600);
    // This is still almost a year before the first start, so 0 is only reached if the 600 seconds
    // count from the clock that was put back.
    Clock::Shift(600);
    EXPECT_EQ(site.Left(), 0);
    Clock::Reset();
}

TEST_F(SaveSlotTest, ThePlayerHearsThatTheDiskIsFull) {
    TempFolder folder;
    Store::Open(folder.path + "/progress");
    std::vector<int> told;
    Living listener;
    Hooks::showTip.Add(&listener, [&](int text) { told.push_back(text); });
    auto play = [](int seconds) {
        for (Store::SetInt("coins", seconds); seconds > 0; --seconds) {
            Store::Flush();
            Hooks::eachSecond();
        }
    };
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // By default this signal ends the process when a file outgrows its limit. Ignored, it lets the
    // write fail with an error that the store can notice.
    signal(SIGXFSZ, SIG_IGN);
    play(5);
    EXPECT_TRUE(told.empty());
    // Only the soft limit drops to 0. The hard one stays, since an ordinary process could not
    // raise it again afterwards.
    rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    play(59);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(told, std::vector{90059});
    play(70);
    EXPECT_EQ(told.size(), 1u);
    Store::Open("");
}
