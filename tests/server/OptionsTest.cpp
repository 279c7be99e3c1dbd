#include "server/Options.h"

#include <gtest/gtest.h>

using Words = std::vector<std::string>;

// With an empty variable in the database's place all players' progress would end with the server.
TEST(OptionsTest, AnOptionWithoutItsValueIsRefused) {
    for (const Words& words : {Words{"--database"}, {"--database", ""}, {"--database", "--all-events"}, {"--address", "", "questions"}})
        EXPECT_FALSE(ReadOptions(words)) << words.size() << " words";
    auto options = ReadOptions({"--database", "players.db", "backup", "copies"});
    ASSERT_TRUE(options);
    EXPECT_EQ(options->settings.database, "players.db");
    EXPECT_EQ(options->command, Words({"backup", "copies"}));
}
