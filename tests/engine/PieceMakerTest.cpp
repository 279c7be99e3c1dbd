/*
 * Asks a maker for numbered pieces and checks that they are put in the order of asking, however
 * long each takes to make. Ask keeps the number of the latest request in m_last, and PutAll runs
 * until Settled has reached it.
 */
#include "engine/draw/PieceMaker.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {
class PieceMakerTest : public testing::Test {
protected:
    // Some pieces are larger and take longer than others, and some are put in two steps.
    void Ask(int count) {
        for (int i = 0; i < count; ++i)
            m_last = m_maker.Ask([i] { return AtlasPiece{i, 1, 0, std::vector<uint8_t>(size_t(i % 7) << 17)}; },
                                 [this](AtlasPiece& piece) {
                                     // Width 5 gives 5 % 3 = 2, so the first call returns false
                                     // and the second puts it.
                                     if (++piece.filled < piece.width % 3)
                                         return false;
                                     m_put.push_back(piece.width);
                                     return true;
                                 });
    }
    void PutAll() {
        while (m_maker.Settled() < m_last) {
            m_maker.Await(0.01f);
            m_maker.PutReady(0.001f);
        }
    }

    std::vector<int> m_put;
    PieceMaker m_maker;
    uint32_t m_last = 0;
};
}

TEST_F(PieceMakerTest, PutsAllInTheOrderInWhichTheyWereAskedFor) {
    Ask(200);
    PutAll();
    std::vector<int> all(200);
    std::iota(all.begin(), all.end(), 0);
    EXPECT_EQ(m_put, all);
}

TEST_F(PieceMakerTest, WhatIsGivenUpIsSettledAndNeverPut) {
    Ask(50);
    m_maker.GiveUp();
    EXPECT_EQ(m_maker.Settled(), m_last);
    Ask(1);
    PutAll();
    // Any of the 50 put late would stand here too.
    EXPECT_EQ(m_put, std::vector{0});
}
