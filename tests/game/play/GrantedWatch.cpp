#include <gtest/gtest.h>

#include "game/ui/Granted.h"

namespace {
// What flies to players without having been granted is gone when it lands: whichever test meets it fails.
class GrantedWatch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Granted().clear(); }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const auto& [id, count] : Granted())
            EXPECT_GE(count, 0) << "of " << id << " more has flown than was granted";
    }
};
}

static const bool s_watch = (testing::UnitTest::GetInstance()->listeners().Append(new GrantedWatch), true);
