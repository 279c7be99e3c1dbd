/*
 * Drives the avatar dialog, the head button and the panel that hands out a frame, and checks that
 * HeadModel, the pictures on screen and the guide agree afterwards. Dialogs are opened through
 * DialogManager and their handlers mostly called directly, with Frames() in between where
 * something has to appear or move first. What is owned and chosen lives in HeadModel's shared
 * stateInfo, while headGuid holds the step of the guide that leads to a first frame.
 */
#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/core/Tables.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadBtnUI.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/avatars/HeadSculptureUI.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/ui/PlayerTest.h"

namespace {
class AvatarsTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        CommondInfo::NameScene = "MainScene";
    }
};
}

TEST_F(AvatarsTest, AnAvatarIsPutOnWithOneTapAndALockedOneTellsHowToWinIt) {
    GameData::Instance().playInfo->roleLevel = 1;
    // The button is built by hand. The checks below read its Image and redPoint by these names, so
    // the children are there before HeadBtnUI is added.
    Object* face = Object::Create("headBtn", canvas);
    for (const char* part : {"Image", "kuang1", "redPoint"})
        Object::Create(part, face)->Add<Image>();
    auto dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    face->Add<HeadBtnUI>();
    auto& state = *HeadModel::Instance().stateInfo;
    EXPECT_EQ(state.usedId, 10);
    EXPECT_TRUE(face->Find("redPoint")->Active()) << "Little Red is new";
    TaskModel& tasks = TaskModel::Instance();
    tasks.CreateTaskInfo(18030);
    // The argument is a position in the list, not an id: 1 makes avatar 20 the used one. The task
    // has to be created before, as the check looks it up and dereferences it.
    dialog->choseHeadImg(1);
    EXPECT_TRUE(tasks.IsComplete(*tasks.taskStateDic.Get(18030))) << "also on a map that shows no tasks";
    EXPECT_EQ(state.usedId, 20);
    EXPECT_EQ(face->At<Image>("Image").PictureName(), "UIIcon/touxiang6");
    EXPECT_FALSE(face->Find("redPoint")->Active());
    dialog->choseHeadImg(2);
    EXPECT_EQ(state.usedId, 20);
    auto term = dialog->Owner().Find("view/term");
    EXPECT_TRUE(term->Active());
    EXPECT_EQ(term->At<Label>("text").GetText(), Replace(Texts::Of(680), "|Num|", "2"));
}

TEST_F(AvatarsTest, WhoeverWonACostumeFindsItsAvatar) {
    constexpr const char* kDressed = "touxiang_10zhuangban1";
    // Registered before the dialog opens, so that the costume can be in m_headInfoList by the time
    // the cells are made.
    Hooks::addAvatars.Add(canvas, [=] { HeadModel::Instance().AddInfoToList(kDressed); });
    auto dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    Frames(2);
    const auto& heads = HeadModel::Instance().stateInfo->m_headInfoList;
    auto cells = dialog->Owner().Find("view/panel1/content");
    // Fatal if it fails, since below the avatar's position in the list serves as the index of its
    // cell.
    ASSERT_EQ(cells->ChildCount(), int(heads.size()));
    auto at = std::ranges::find(heads, std::string(kDressed), [](const auto& head) { return head->icon; });
    ASSERT_NE(at, heads.end());
    EXPECT_EQ(cells->ChildAt(int(at - heads.begin()))->At<Image>("tx").PictureName(), std::string("UIIcon/") + kDressed);
}

TEST_F(AvatarsTest, EveryFrameHasAPictureAsAPrize) {
    Table<HeadKuangInfo> frames("headKuangInfoList");
    for (const auto& frame : frames.Rows())
        EXPECT_TRUE(Pictures::Find(HeadModel::PrizePicture(frame->id))) << frame->id;
}

TEST_F(AvatarsTest, TheFirstFrameIsPointedOutAlsoAfterAKillUntilOneIsChosen) {
    HeadModel& model = HeadModel::Instance();
    // Acts out a new start: the player is read again, then the model rebuilds its lists, and
    // headGuid shows whether the guide would begin.
    auto start = [&] {
        ReadPlayer();
        model.initInfoList();
        return model.headGuid;
    };
    EXPECT_EQ(start(), 0);
    model.AddHeadKuangToList(10);
    EXPECT_EQ(start(), HeadModel::kFrameIsNew);
    model.headGuid = 3;  // the map's display has led here
    auto dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    Frames(60);
    auto guide = Scene::Find<GuideBase>();
    ASSERT_TRUE(guide);
    // TakesPoint is false where the guide lets a tap through.
    EXPECT_FALSE(guide->TakesPoint(dialog->Owner().Find("view/tabs/btn2")->Position())) << "the tab lies in the hole";
    // The guide goes from 3 to 4 when the page of the frames opens, and to 0 when a frame is
    // chosen.
    dialog->ChosePanel(1);
    Frames(10);
    EXPECT_EQ(model.headGuid, 4);
    EXPECT_FALSE(guide->TakesPoint(dialog->Owner().Find("view/panel2/content")->ChildAt(1)->Position()));
    dialog->ChoseHeadKuang(10);
    EXPECT_EQ(model.headGuid, 0);
    EXPECT_FALSE(Scene::Find<GuideBase>());
    EXPECT_EQ(model.stateInfo->usedHKId, 10);
    // The frame is still owned, but since it was chosen the next start gives no guide.
    EXPECT_EQ(start(), 0);
}

TEST_F(AvatarsTest, WhoeverHasFoundTheirFirstFrameIsntLedToIt) {
    HeadModel::Instance().AddHeadKuangToList(10);
    DialogManager::Open<HeadSculptureUI>("touxiang")->ChoseHeadKuang(10);
    EXPECT_EQ(HeadModel::Instance().headGuid, 0);
}

TEST_F(AvatarsTest, AFrameIsOwnedWhenItIsShownAndFliesToTheHead) {
    Object* face = Object::Create("headBox", canvas);
    int closed = 0;
    auto panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel");
    panel->closepanelback = [&] { ++closed; };
    panel->OpenPanel(2);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(2));
    EXPECT_TRUE(PopupQueue::MapCovered()) << "nothing else comes meanwhile";
    Frames(30);
    // The panel is still among these children. If there are 5, the flying picture makes 6, and
    // once both are gone 4 are left.
    int before = canvas->ChildCount();
    Tap(0, 0);
    EXPECT_EQ(canvas->ChildCount(), before + 1) << "the picture flies while the panel fades";
    Frames(40);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(canvas->ChildCount(), before - 1);
    EXPECT_TRUE(face->Active());
}
