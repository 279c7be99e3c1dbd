/*
 * Runs tweens and sequences frame by frame and checks where their targets stand and which
 * callbacks came in which order. Frames drives it: it moves the clock by 0.1 s, steps the tweens,
 * then removes destroyed objects, so ten frames make one second. Callbacks made by Note each add a
 * letter to notes, which makes their order readable as a word.
 */
#include "engine/anim/Tween.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace {
class TweenTest : public testing::Test {
protected:
    void SetUp() override { Clock::Reset(); }
    void TearDown() override {
        Tweens::Clear();
        Scene::Clear();
    }

    // Frames of a tenth of a second.
    static void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Clock::Step(0.1f);
            Tweens::Step(Clock::Delta());
            Scene::RunRemovals();
        }
    }
    float X() const { return object->LocalPosition().x; }
    std::function<void()> Note(char letter) {
        return [this, letter] { notes += letter; };
    }

    Ref<Object> object = Object::Create("thing");
    std::string notes;
};
}

TEST_F(TweenTest, StartsFromWhereTheTargetStandsAfterItsDelay) {
    MoveLocalX(object, 10, 1).SetEase(Ease::Linear).SetDelay(0.5f).OnStart(Note('s')).OnEnd(Note('e'));
    Frames(3);
    // Moved at 0.3 s, while the delay still runs. At 1.0 s half of the way from 20 to 10 is done,
    // so x is 15; a start read at creation would miss the move.
    object->SetLocalPosition({20, 3});
    Frames(7);
    EXPECT_NEAR(X(), 15, 1e-3);
    EXPECT_EQ(notes, "s");
    Frames(5);
    EXPECT_EQ(object->LocalPosition(), Vec3(10, 3));
    EXPECT_EQ(notes, "se");
    EXPECT_FALSE(Tweens::Running(object));
}

TEST_F(TweenTest, EveryChangeEndsExactlyAtItsAim) {
    // The parent's half scale makes local and world positions differ, so MoveTo must meet its aim
    // in world space.
    Object* parent = Object::Create("canvas");
    parent->SetLocalScale(0.5f);
    object->SetParent(parent);
    Object* o = object;
    MoveTo(o, {4, 6}, 0.3f).SetEase(Ease::InBack);
    ScaleTo(o, 2.5f, 0.3f).SetEase(Ease::OutElastic);
    RotateTo(o, 720, 0.3f).SetEase(Ease::OutBounce);
    FadeTo(o, 0.25f, 0.3f);
    SizeTo(o, {7, 9}, 0.3f, true);
    float number = 0;
    NumberTo(o, 5, 8, 0.3f, [&](float value) { number = value; });
    Frames(1);
    EXPECT_EQ(o->Size().x, std::round(o->Size().x));
    Frames(2);
    EXPECT_EQ(o->Position(), Vec3(4, 6));
    EXPECT_EQ(o->LocalScale(), Vec3(2.5f, 2.5f, 2.5f));
    EXPECT_EQ(o->LocalRotation(), 720);
    EXPECT_EQ(o->Alpha(), 0.25f);
    EXPECT_EQ(o->Size(), Vec2(7, 9));
    EXPECT_EQ(number, 8);
    EXPECT_EQ(Tweens::Count(), 0);
}

namespace {
struct LoopCase {
    Loop kind;
    int count;
    float middleOfSecondRound, end;
};
}

TEST_F(TweenTest, LoopsCountEachWay) {
    // At 1.3 s the second round is 0.3 in: Again stands at 3, BackAndForth at 10 - 3 = 7, AddUp at
    // 10 + 3 = 13.
    for (auto [kind, count, middle, end] : {LoopCase{Loop::Again, 2, 3, 10}, LoopCase{Loop::BackAndForth, 2, 7, 0},
                                            LoopCase{Loop::BackAndForth, 3, 7, 10}, LoopCase{Loop::AddUp, 3, 13, 30}}) {
        object->SetLocalPosition({});
        MoveLocalX(object, 10, 1).SetEase(Ease::Linear).SetLoops(count, kind).OnEnd(Note('e'));
        Frames(1);
        Frames(12);
        EXPECT_NEAR(X(), middle, 1e-3);
        Frames(10 * count - 14);
        EXPECT_EQ(notes, "");
        Frames(1);
        EXPECT_NEAR(X(), end, 1e-3);
        EXPECT_EQ(std::exchange(notes, ""), "e");
    }
}

TEST_F(TweenTest, SettingsChangeHowTheEndIsMeant) {
    object->SetLocalPosition({5, 0});
    MoveLocalX(object, 10, 1).SetEase(Ease::Linear).Relative();
    Frames(10);
    EXPECT_EQ(X(), 15);
    MoveLocalX(object, 100, 1).From();
    // No time passes, yet From must already show its starting value, or the target would be seen
    // for a frame at its old place.
    Tweens::Step(0);
    EXPECT_EQ(X(), 100) << "it jumps in the frame of its creation";
    Frames(10);
    EXPECT_EQ(X(), 15);
}

TEST_F(TweenTest, PathsAreEvenAndJumpsAndShakesLandWhereTheyShould) {
    for (bool smooth : {false, true}) {
        object->SetLocalPosition({});
        PathTo(object, {{0, 0}, {4, 0}, {10, 0}}, 1, smooth).SetEase(Ease::Linear);
        Frames(5);
        // Half the time is half the length, x = 5, though the middle point lies at 4.
        EXPECT_NEAR(X(), 5, 0.02);
        Frames(5);
        EXPECT_EQ(object->Position(), Vec3(10, 0));
    }
    JumpTo(object, {0, 2}, 4, 2, 1);
    Frames(5);
    EXPECT_NEAR(object->Position().y, 1, 1e-3) << "it touches the ground between two jumps";
    Frames(5);
    EXPECT_EQ(object->Position(), Vec3(0, 2));
    Shake(object, {3, 3}, 4, 1);
    PunchScale(object, 0.3f, 1);
    Frames(1);
    EXPECT_NE(object->Position(), Vec3(0, 2));
    // Begins while the first punch still has the scale changed, and must not take that for the
    // scale to return to. It is over at 0.9 s, the first at 1 s.
    PunchScale(object, 0.3f, 0.8f);
    Frames(9);
    EXPECT_EQ(object->Position(), Vec3(0, 2));
    EXPECT_EQ(object->LocalScale(), Vec3(1, 1, 1));
}

TEST_F(TweenTest, SequencesRunStepByStepAndReadStartsWhenReached) {
    // Both moves begin together, the call comes at 0.5 s, the wait ends at 0.7, and the last step
    // ends after its delay at 0.7 + 0.1 + 0.5 = 1.3 s.
    Sequence::On(object)
        .Append(MoveLocalX(object, 10, 0.5f))
        .Join(MoveLocalY(object, 4, 0.3f))
        .Call(Note('a'))
        .Wait(0.2f)
        .Append(MoveLocalX(object, 5, 0.5f).Relative().SetDelay(0.1f).OnEnd(Note('b')))
        .OnEnd(Note('e'));
    Frames(4);
    EXPECT_EQ(object->LocalPosition().y, 4);
    EXPECT_EQ(notes, "");
    Frames(3);
    EXPECT_EQ(notes, "a");
    EXPECT_EQ(X(), 10);
    // Set before the last step begins, so it adds its 5 to 20.
    object->SetLocalPosition({20, 4});
    Frames(6);
    EXPECT_EQ(X(), 25);
    EXPECT_EQ(notes, "abe");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, SequencesLoop) {
    auto play = [&](int loops, Loop kind) {
        object->SetLocalPosition({});
        Sequence::On(object)
            .Append(MoveLocalX(object, 10, 0.5f).SetEase(Ease::Linear))
            .Append(MoveLocalX(object, 12, 0.5f).SetEase(Ease::Linear))
            .Call(Note('c'))
            .SetLoops(loops, kind);
    };
    play(3, Loop::BackAndForth);
    // 0.3 s into the way back equals 0.7 s of the way there: 10 + 2 * 0.2 / 0.5 = 10.8. Five
    // frames on it is 0.2 s, so x = 4.
    Frames(13);
    EXPECT_NEAR(X(), 10.8, 1e-3) << "the way back is replayed reversed";
    Frames(5);
    EXPECT_NEAR(X(), 4, 1e-3);
    Frames(12);
    EXPECT_EQ(X(), 12);
    EXPECT_EQ(std::exchange(notes, ""), "ccc") << "a call runs whenever it is passed";

    play(2, Loop::Again);
    Frames(13);
    EXPECT_NEAR(X(), 6, 1e-3);
    Frames(7);
    EXPECT_EQ(std::exchange(notes, ""), "cc");

    play(2, Loop::AddUp);
    Frames(20);
    EXPECT_NEAR(X(), 24, 1e-3);
    notes.clear();

    Sequence::On(object).Call(Note('w')).Wait(0.3f).SetLoops(-1);
    Frames(10);
    // Called at 0, 0.3, 0.6 and 0.9 s.
    EXPECT_EQ(notes, "wwww") << "an endless one may contain a pause";
}

TEST_F(TweenTest, EmptySequencesComplete) {
    Sequence::On(object).OnEnd(Note('e'));
    // It has no length, so going round endlessly would never let the frame finish; it ends like
    // the one above.
    Sequence::On(nullptr).SetLoops(-1).OnEnd(Note('f'));
    Tweens::Step(0);
    EXPECT_EQ(notes, "") << "never in the frame of its creation";
    Frames(1);
    EXPECT_EQ(notes, "ef");
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, TweensEndSilentlyWithTheirTargetAndGoOnWhileItIsHidden) {
    Object* other = Object::Create("other");
    MoveLocalX(object, 10, 1).OnEnd(Note('e'));
    After(nullptr, 1, Note('n'));
    MoveTo(nullptr, {1, 1}, 1).OnEnd(Note('x'));
    // Its first target is destroyed early, but that step still takes its second, so the end comes
    // at 2 s.
    Sequence::On(nullptr).Append(MoveLocalX(other, 1, 1)).Append(MoveLocalX(object, 20, 1)).OnEnd(Note('s'));
    object->SetActive(false);
    other->Destroy();
    Frames(10);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(notes, "en");
    object->Destroy();
    Frames(10);
    EXPECT_EQ(notes, "ens") << "a sequence outlives the targets of its steps";
}

TEST_F(TweenTest, StoppingNeverCompletesUnlessAsked) {
    Object* dialog = Object::Create("dialog");
    auto start = [&] {
        MoveLocalX(object, 10, 1).OnEnd(Note('a')).SetId("hand", dialog);
        Sequence::On(object).Append(MoveLocalY(object, 5, 1)).Call(Note('c')).SetId(2002).OnEnd(Note('b'));
        Frames(1);
    };
    start();
    Tweens::KillId("hand");
    EXPECT_EQ(Tweens::Count(), 2) << "the id belongs to the dialog";
    Tweens::KillId("hand", dialog);
    Tweens::KillId(2002);
    EXPECT_EQ(Tweens::Count(), 0);
    start();
    Tweens::Kill(object);
    EXPECT_FALSE(Tweens::Running(object));
    Frames(12);
    EXPECT_EQ(notes, "");
    start();
    MoveLocalX(object, 50, 1).SetLoops(-1);
    // Completing jumps to the ends and makes the calls in between; the endless one has no end, so
    // x is 10, not 50.
    Tweens::Kill(object, true);
    EXPECT_EQ(notes, "acb");
    EXPECT_EQ(object->LocalPosition(), Vec3(10, 5));
    EXPECT_EQ(Tweens::Count(), 0) << "endless ones just stop";
}

TEST_F(TweenTest, CallbacksMayDoAnything) {
    Tween own = MoveLocalX(object, 10, 1);
    own.OnEnd([&] {
        notes += 'o';
        // Both calls come back to the tween that is just ending and must find nothing left to end.
        Tweens::Kill(object, true);
        own.Complete();
    });
    own.Complete();
    EXPECT_EQ(notes, "o") << "it ends once";

    Sequence sequence = Sequence::On(object);
    // Completed from within its own call: the wait of 5 s is skipped, but the call and the end
    // behind it still run.
    sequence.Wait(0.1f).Call([&] { sequence.Complete(); }).Wait(5).Call(Note('l')).OnEnd(Note('e'));
    Frames(2);
    EXPECT_EQ(notes, "ole");

    float shown = 0;
    Tween count = NumberTo(object, 0, 30, 1, [&](float number) {
        shown = number;
        count.Complete();
    });
    count.OnEnd(Note('.'));
    Frames(1);
    EXPECT_EQ(shown, 30);
    EXPECT_EQ(notes, "ole.");

    int warnings = WarningCount();
    After(object, 0.1f, [] { throw std::runtime_error("thrown on purpose"); });
    // Runs while the tweens are being stepped: it adds 100, which must wait for a later frame, and
    // kills the next, so 'x' is never noted.
    After(object, 0.1f, [&] {
        for (int i = 0; i < 100; ++i)
            After(nullptr, 0.1f, Note('.'));
        Tweens::Kill(object);
        object->Destroy();
    });
    After(object, 0.1f, Note('x'));
    Frames(1);
    EXPECT_EQ(WarningCount(), warnings + 1);
    EXPECT_FALSE(object);
    EXPECT_EQ(Tweens::Count(), 100);
    // kept is read after Clear, so the callback must outlive its own tween's removal while it
    // runs.
    After(nullptr, 0.1f, [&, kept = notes] {
        Tweens::Clear();
        notes = kept + "c";
    }).Complete();
    EXPECT_EQ(notes.back(), 'c');
    EXPECT_EQ(Tweens::Count(), 0);
}

TEST_F(TweenTest, PausedOnesStandStillAndCopiesHaveNone) {
    Tween tween = MoveLocalX(object, 10, 1).SetEase(Ease::Linear);
    Frames(5);
    tween.Pause();
    Frames(5);
    EXPECT_NEAR(X(), 5, 1e-3);
    EXPECT_TRUE(tween.Running());
    tween.Resume();
    Frames(5);
    EXPECT_EQ(X(), 10);
    {
        // While it lives, copying a handle gives an empty one; the one copied from keeps its
        // tween.
        CopyingTree copying;
        tween = MoveLocalX(object, 0, 1);
        Tween copy = tween;
        EXPECT_FALSE(copy.Running());
    }
    EXPECT_TRUE(tween.Running());
}
