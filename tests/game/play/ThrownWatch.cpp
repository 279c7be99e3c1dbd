#include <gtest/gtest.h>

#include <string>

#include "engine/core/Thrown.h"

namespace {
// What a callback throws costs players a tap or a gift, though the frame goes on: whichever test meets it fails, unless it
// means to: RecordProperty("throws", "meant").
class ThrownWatch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { m_before = ThrownCount(); }
    void OnTestEnd(const testing::TestInfo& test) override {
        for (int i = 0; i < test.result()->test_property_count(); ++i)
            if (test.result()->GetTestProperty(i).key() == std::string("throws"))
                return;
        EXPECT_EQ(ThrownCount(), m_before) << "something was thrown: see the warnings";
    }
    int m_before = 0;
};
}

static const bool s_watch = (testing::UnitTest::GetInstance()->listeners().Append(new ThrownWatch), true);
