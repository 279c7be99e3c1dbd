/*
 * Checks that JsonChanges tells what differs between two texts and that JsonChanged puts it back,
 * giving the same text again.
 */
#include "engine/data/JsonChanges.h"

#include <gtest/gtest.h>

TEST(JsonChangesTest, OnlyWhatDiffersIsToldAndFindsItsPlace) {
    const std::string before = R"({"name":"a \"},b","cells":[{"id":1},{"id":[2,3],"\"]}":"\\"},"x,]"],"keys":[],"none":null,"gold":5})";
    struct Case { std::string now, changes; };
    // A list of the same length is told by place, one of another length whole.
    for (const Case& c : {
             Case{before, "{}"},
             {R"({"name":"c","cells":[{"id":1},{"id":[2,3],"\"]}":"\\"},"x,]"],"keys":[],"none":{"a":1},"gold":5})", R"({"name":"c","none":{"a":1}})"},
             {R"({"name":"a \"},b","cells":[{"id":1},{"id":[2,4],"\"]}":"\\"},"y"],"keys":[],"none":null,"gold":-6.5})",
              R"({"cells":{"1":{"id":[2,4],"\"]}":"\\"},"2":"y"},"gold":-6.5})"},
             {R"({"name":"a \"},b","cells":[{"id":1}],"keys":[7],"none":null,"gold":5})", R"({"cells":[{"id":1}],"keys":[7]})"},
         }) {
        EXPECT_EQ(JsonChanges(before, c.now), c.changes);
        EXPECT_EQ(JsonChanged(before, c.changes), c.now);
    }
    // Keys that are gone can't be told as changes, so the answer is empty rather than "{}", which
    // means no change.
    EXPECT_EQ(JsonChanges(before, R"({"name":"c"})"), "");
    EXPECT_EQ(JsonChanges("", before), "");
    // The places 7 and -1 and the key b don't exist and are dropped; x counts as place 0.
    EXPECT_EQ(JsonChanged(R"({"a":[1]})", R"({"a":{"7":2,"-1":3,"x":4},"b":5})"), R"({"a":[4]})") << "nonsense stays within";
}
