#include <gtest/gtest.h>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

class TweenTest : public testing::Test {
protected:
    void TearDown() override {
        Tweens::Clear();
        Scene::Clear();
    }
    float X() { return object->LocalPosition().x; }
    static void Run(float seconds, float step = 0.1f) {
        for (int i = 0; i < int(seconds / step + 0.5f); ++i)
            Tweens::Step(step);
    }
    Object* object = Object::Create("box");
    std::string calls;
    std::function<void()> Note(const char* text) {
        return [this, text] { calls += text; };
    }
};

TEST_F(TweenTest, ReadsItsStartWhenItStartsAndEndsExactly) {
    MoveLocalX(object, 10, 1).SetEase(Ease::Linear).SetDelay(1).OnStart(Note("s")).OnEnd(Note("e"));
    object->SetLocalPosition({5, 2});
    Run(1.5f);
    EXPECT_NEAR(X(), 7.5f, 1e-4);
    Run(0.6f);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(calls, "se");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, LoopsCountEachWay) {
    struct Case { int loops; Loop kind; float after; float expected; };
    for (const Case& c : {Case{3, Loop::BackAndForth, 1.5f, 5}, {3, Loop::BackAndForth, 3.1f, 10}, {2, Loop::BackAndForth, 2.1f, 0},
                          {2, Loop::Again, 1.5f, 5}, {2, Loop::Again, 2.1f, 10}, {3, Loop::AddUp, 3.1f, 30}, {-1, Loop::Again, 7.5f, 5}}) {
        object->SetLocalPosition({});
        Tween tween = MoveLocalX(object, 10, 1).SetEase(Ease::Linear).SetLoops(c.loops, c.kind);
        Run(c.after);
        EXPECT_NEAR(X(), c.expected, 1e-3) << c.loops << " rounds after " << c.after;
        tween.Kill();
    }
}

TEST_F(TweenTest, SequencesRunStepsInTurnAndReplayReversed) {
    Sequence sequence = Sequence::On(object);
    sequence.Append(MoveLocalX(object, 10, 1).SetEase(Ease::Linear)).Join(ScaleTo(object, 2, 0.5f)).Call(Note("a")).Wait(1);
    sequence.Append(MoveLocalX(object, 20, 1).SetEase(Ease::Linear)).SetLoops(2, Loop::BackAndForth).OnEnd(Note("e"));
    Run(2.5f);
    EXPECT_NEAR(X(), 15, 1e-3) << "the second move starts where the first has ended";
    EXPECT_EQ(object->LocalScale().x, 2);
    EXPECT_EQ(calls, "a");
    Run(3);
    EXPECT_NEAR(X(), 5, 1e-2);
    EXPECT_EQ(calls, "aa");
    Run(0.6f);
    EXPECT_NEAR(X(), 0, 1e-3);
    EXPECT_EQ(calls, "aae");

    Sequence::On(object).OnEnd(Note("!"));
    Run(0.1f);
    EXPECT_EQ(calls, "aae!") << "an empty sequence completes";
}

TEST_F(TweenTest, AnEndlessSequenceMayHoldAPause) {
    Sequence sequence = Sequence::On(object);
    sequence.Append(MoveLocalX(object, 10, 1).SetEase(Ease::Linear)).Wait(1).SetLoops(-1);
    Run(21.5f);
    EXPECT_NEAR(X(), 10, 1e-2);
    Run(1);
    EXPECT_NEAR(X(), 5, 2e-2);
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetAndGoesOnWhileHidden) {
    MoveLocalX(object, 10, 1).OnEnd(Note("e"));
    object->SetActive(false);
    Run(0.5f);
    EXPECT_GT(X(), 0);
    object->Destroy();
    Scene::RunRemovals();
    Run(1);
    EXPECT_EQ(calls, "");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, KillingIsSilentCompletingIsNotAndBothWorkFromInside) {
    MoveLocalX(object, 10, 1).SetId("slide", object).OnEnd(Note("e"));
    Tweens::KillId("slide");
    EXPECT_TRUE(Tweens::Running(object)) << "ids belong to their scope";
    Tweens::KillId("slide", object);
    EXPECT_FALSE(Tweens::Running(object));
    EXPECT_EQ(calls, "");

    Tween tween = MoveLocalX(object, 10, 1).OnEnd(Note("e"));
    tween.OnStep([&] { tween.Complete(); });
    Run(0.1f);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(calls, "e");

    int warnings = WarningCount();
    MoveLocalX(object, 0, 0.1f).OnEnd([] { throw std::runtime_error("on purpose"); });
    MoveLocalY(object, 3, 0.1f);
    Run(0.2f);
    EXPECT_EQ(object->LocalPosition().y, 3) << "the frame goes on";
    EXPECT_EQ(WarningCount(), warnings + 1);
}

TEST_F(TweenTest, PathsBeginWhereTheTargetStands) {
    object->SetLocalPosition({1, 1});
    PathTo(object, {{1, 5}, {4, 5}}, 1, false).BySpeed().SetEase(Ease::Linear);
    Run(3.5f);
    EXPECT_NEAR(object->LocalPosition().y, 5, 1e-3);
    EXPECT_TRUE(Tweens::Running(object));
    Run(3.6f);
    EXPECT_EQ(object->LocalPosition(), Vec3(4, 5));
}
