/*
 * Plays story dialogs and the guide overlay on a test canvas and checks them by taps and passing
 * frames. Tell builds a dialog from its layout and feeds it rows made by Line, and TapOn moves it
 * forward. Both let frames pass before the next check, as the dialogs change over time. The last
 * test reads the story table instead.
 */
#include "tests/game/ui/PlayerTest.h"
#include "engine/assets/Layouts.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/StoryRows.h"
#include "game/story/StoryDialog.h"
#include "game/story/StoryDialogNew.h"
#include "game/story/StroyDialogNoRole.h"
#include "game/ui/GuideBase.h"

namespace {
class StoriesTest : public PlayerTest {
protected:
    // The returned pointer doesn't keep the dialog alive. A test that taps a story to its end
    // holds a Ref, which turns false once the dialog is destroyed.
    template <class D>
    D* Tell(const char* layout, const BaseStoryDialog::Lines& lines) {
        D* story = Layouts::Create(layout, canvas)->Get<D>();
        story->UpdateBySotryId(7, lines);
        Frames(40);
        return story;
    }
    // The sizes 0.8 and 1 are the scales that the roles are measured against later.
    static Rec<StoryInfo> Line(int sortId, int speakId, int position, const std::string& tasks = "") {
        StoryInfo line{7, sortId, speakId, position, "320"};
        line.taskIds = tasks;
        line.normalSize = 0.8f;
        line.bigSize = 1;
        return std::make_shared<StoryInfo>(line);
    }
    void TapOn() {
        Tap(0, 0);
        Frames(40);
    }
};
}

TEST_F(StoriesTest, ItHandsOutItsTasksOnceAndRemembersThatItIsBeingTold) {
    for (const char* layout : {"StroyDialogNew", "StroyDialogNoRole", "StoryDialog"}) {
        SCOPED_TRACE(layout);
        // The model is shared by the three rounds. Without clearing it, the tasks of one layout
        // would still be there when the next round checks that 2020 is absent.
        TaskModel::Instance().taskStateDic.Clear();
        int closed = 0;
        // The first line comes last in the table, and carries the end.
        auto* story = Tell<BaseStoryDialog>(layout, {Line(2, 2, 2), Line(1, 1, 1, "2020,2030")});
        // Counts a close only if the id fits and the store has already dropped storyId, so calling
        // back too early leaves the count at 0.
        story->closeCallBack = [&](int id) { closed += id == 7 && !Store::Has("storyId"); };
        EXPECT_EQ(Store::Int("storyId"), 7);
        TapOn();
        EXPECT_FALSE(story->Owner().Find("taskbox")->Active());
        TapOn();
        EXPECT_TRUE(story->Owner().Find("taskbox")->Active());
        EXPECT_FALSE(TaskModel::Instance().taskStateDic.Has(2020));
        Ref<BaseStoryDialog> open = story;
        Tap(0, 0);
        Tap(0, 0);
        EXPECT_TRUE(TaskModel::Instance().taskStateDic.Has(2020) && TaskModel::Instance().taskStateDic.Has(2030));
        Frames(60);
        EXPECT_EQ(closed, 1);
        EXPECT_FALSE(open);
    }
}

TEST_F(StoriesTest, OneWithoutLinesGoesAtTheFirstTap) {
    Ref<BaseStoryDialog> story = Tell<BaseStoryDialog>("StroyDialogNew", {});
    TapOn();
    EXPECT_FALSE(story);
    EXPECT_FALSE(Store::Has("storyId"));
}

TEST_F(StoriesTest, WhoeverSpeaksStepsForward) {
    auto* many = Tell<StoryDialogNew>("StroyDialogNew", {Line(1, 1, 1), Line(2, 2, 2), Line(3, 3, 4)});
    EXPECT_FALSE(many->Owner().Find("roles/role3")->Active());
    // The role at position 1 is mirrored, hence the negative x. It speaks at bigSize 1 and falls
    // back to normalSize 0.8 when the second line comes.
    EXPECT_EQ(many->Owner().Find("roles/role1")->LocalScale(), Vec3(-1, 1, 1));
    TapOn();
    EXPECT_EQ(many->Owner().Find("roles/role1")->LocalScale(), Vec3(-0.8f, 0.8f, 1));
    EXPECT_EQ(many->Owner().Find("roles")->ChildAt(3)->Name(), "role2");
    many->Owner().Destroy();

    auto* two = Tell<StoryDialog>("StoryDialog", {Line(1, 1, 1), Line(2, 2, 2), Line(3, 3, 3)});
    // Looks the path up anew at each call, so it shows where a role hangs now: role1 goes from
    // front to back to roles, as position 3 takes over the left side.
    auto layer = [&](const char* name) { return two->Owner().Find(name); };
    EXPECT_TRUE(layer("leftDlg")->Active() && layer("front/role1"));
    TapOn();
    EXPECT_TRUE(layer("rightDlg")->Active() && !layer("leftDlg")->Active());
    EXPECT_TRUE(layer("front/role2") && layer("back/role1"));
    TapOn();
    EXPECT_TRUE(layer("front/role3") && layer("roles/role1")) << "the left side has another speaker";
}

TEST_F(StoriesTest, AGuideLetsNothingThroughButItsTarget) {
    Object* button = Object::Create("button", canvas);
    button->SetSize({200, 100});
    button->SetLocalPosition({150, 80});
    auto guide = Layouts::Create("guidebase", canvas)->Get<GuideBase>();
    auto takes = [&](float x, float y) { return guide->TakesPoint(canvas->ToWorld({x, y})); };
    EXPECT_TRUE(takes(150, 80));
    for (int mask : {GuideBase::Circle, GuideBase::Rectangle, GuideBase::Rounded}) {
        guide->Guid(button, mask);
        // The button spans x 50 to 250 and y 30 to 130. The point (55, 35) lies in its corner and
        // passes with each mask, so touches go by the rectangle even for a circle.
        EXPECT_TRUE(!takes(150, 80) && !takes(55, 35) && takes(45, 80) && takes(150, 135)) << mask;
        // This shuts the hole. The next round expects it open, so Guid has to reset the flag.
        guide->israycast = true;
        EXPECT_TRUE(takes(150, 80));
    }
    auto lit = [&](float x) { return guide->InHole(canvas->ToWorld({x, 80})); };
    button->SetLocalScale(0);
    // The target has no size at this moment. The hole must be measured again on a later frame, or
    // 60 and 240 would stay dark.
    guide->Guid(button, GuideBase::Rounded);
    button->SetLocalScale(1);
    Frames(1);
    EXPECT_TRUE(lit(60) && lit(240) && !lit(20)) << "also one that has only just come";
    guide->ShowArrowUI(button, GuideBase::kBelow);
    auto arrow = guide->Owner().Find("arrowui");
    EXPECT_EQ(arrow->LocalScale().y, -1);
    EXPECT_NEAR(arrow->LocalPosition().y, 80 - 50 - 20, 0.01f);
    Frames(48);
    // The arrow swings: from its rest at 10 it has gone down by 23, to about -13.
    EXPECT_NEAR(arrow->LocalPosition().y, 80 - 50 - 20 - 23, 1);
    button->SetLocalPosition({-90, 180});
    Frames(1);
    EXPECT_EQ(arrow->LocalPosition().x, -90) << "it goes where its target goes";
    EXPECT_NEAR(arrow->LocalPosition().y, 180 - 50 - 20, 1);
}

TEST_F(StoriesTest, EverySpeakerHasAPlaceOfTheirOwn) {
    // Holds the first speaker found for a story and position. A later row with another speaker for
    // the same pair fails.
    std::map<std::pair<int, int>, int> speakers;
    for (const auto& line : StoryRows::listStory())
        EXPECT_EQ(speakers.try_emplace({line->id, line->position}, line->speakId).first->second, line->speakId) << "in story " << line->id;
}
