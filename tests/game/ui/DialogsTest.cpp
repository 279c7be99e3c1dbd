#include <algorithm>

#include "PlayerTest.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"
#include "game/ui/DescDialog.h"
#include "game/ui/DescDialogTwo.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/GetHeadPanel.h"
#include "game/ui/HeadBtnUI.h"
#include "game/ui/HeadSculptureUI.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/PreviewDlg.h"
#include "game/ui/SmallgameDlgResize.h"
#include "game/ui/UITipsManager.h"
#include "tests/game/core/TableFolder.h"

namespace {
class DialogsTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        CommondInfo::NameScene = "MainScene";
    }
};
}

TEST_F(DialogsTest, WhatClosingAQuestionMeansDependsOnIt) {
    struct Case { int title; std::string answer; };
    for (const Case& wanted : {Case{1911, "cancel"}, {3995, "ok"}, {570, "ok"}}) {
        std::string answer;
        auto* dialog = DialogManager::Open<DescDialogTwo>("DialogDecTwo");
        dialog->UpdateDesc(wanted.title, 1298);
        dialog->okCallBack = [&] { answer += "ok"; };
        dialog->cancelCallBack = [&] { answer += "cancel"; };
        dialog->ClickClose();
        dialog->OnClickOkBtn();
        EXPECT_EQ(answer, wanted.answer) << wanted.title;
        Frames(30);
    }
}

TEST_F(DialogsTest, WhatIsToldShowsItemsInItsText) {
    auto* dialog = DialogManager::Open<DescDialog>("DialogDec");
    auto text = [&](const char* path) { return dialog->Owner().Find(path)->Get<Text>()->GetText(); };
    dialog->UpdateDesc("240", false, 3995);
    EXPECT_EQ(text("view/desc"), "Merge up to <sprite name=\"1960\">, then tap it for coins!");
    EXPECT_EQ(text("view/okBtn/row/text"), CommonUtils::SetLanguageText(1628));
    dialog->UpdateDesc("240", false, 1280);
    EXPECT_EQ(text("view/okBtn/row/text"), CommonUtils::SetLanguageText(1290));

    // A tip rises, fades and goes, and none replaces another.
    UITipsManager::ShowYuanliaoTips("320");
    UITipsManager::ShowUiTips("one more");
    Object* tip = canvas->Find("PrefabUITips");
    EXPECT_EQ(tip->Find("Text")->Get<Text>()->GetText(), "You need more <sprite name=\"320\">!");
    Frames(91);
    EXPECT_NEAR(tip->LocalPosition().y, 60, 0.1f);
    Frames(60);
    EXPECT_EQ(canvas->Find("PrefabUITips"), nullptr);
}

TEST_F(DialogsTest, APriceIsTakenOnce) {
    int paid = 0;
    auto* dialog = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg");
    dialog->InitConfigUI(30, 2, 570, 639, [&] { ++paid; });
    EXPECT_EQ(dialog->Owner().Find("view/price/icon")->Get<Image>()->PictureName(), "itemIcon/2075");
    dialog->InitConfigUI(1250, 1, 570, 639, [&] { ++paid; });
    EXPECT_EQ(dialog->Owner().Find("view/price/icon")->Get<Image>()->PictureName(), "itemIcon/2015");
    dialog->ClickFreshBtn();
    dialog->ClickFreshBtn();
    EXPECT_EQ(paid, 1);
}

TEST_F(DialogsTest, ItemsAreExplainedInTheirOwnWay) {
    struct Case { const char* itemId; const char* opens; };
    auto* dialog = DialogManager::Open<BaseDialog>("WuxianTili");
    Object* icon = dialog->Owner().Find("view/icon");
    for (const Case& wanted : {Case{"2015", ""}, {"2101", "PrefabUITips"}, {"2095", "PrefabUITips"},
                               {"1955", "DialogDec"},
                               {"1720", "DialogBoxDesc"},
                               {"2143", "OpenBoxDlgNew"}, {"12013", ""}}) {
        auto info = GameModelManager::Instance().GetItemInfoById(wanted.itemId);
        ASSERT_TRUE(info) << wanted.itemId;
        int before = canvas->ChildCount();
        dialog->ClickDescPage(info, icon);
        Object* opened = canvas->ChildCount() > before ? canvas->ChildAt(before) : nullptr;
        EXPECT_EQ(opened ? opened->Name() : "", wanted.opens) << wanted.itemId;
        if (opened)
            opened->Destroy();
    }
}

TEST_F(DialogsTest, AnAvatarIsPutOnWithOneTapAndALockedOneTellsHowToWinIt) {
    GameData::Instance().playInfo->roleLevel = 1;
    Object* face = Object::Create("headBtn", canvas);
    for (const char* part : {"Image", "kuang1", "redPoint"})
        Object::Create(part, face)->Add<Image>();
    auto* dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    face->Add<HeadBtnUI>();
    auto& state = *HeadModel::Instance().stateInfo;
    EXPECT_EQ(state.usedId, 10);
    EXPECT_TRUE(face->Find("redPoint")->Active()) << "Little Red is new";
    dialog->choseHeadImg(1);
    EXPECT_EQ(state.usedId, 20);
    EXPECT_EQ(face->Find("Image")->Get<Image>()->PictureName(), "UIIcon/touxiang6");
    EXPECT_FALSE(face->Find("redPoint")->Active());
    dialog->choseHeadImg(2);
    EXPECT_EQ(state.usedId, 20);
    Object* term = dialog->Owner().Find("view/term");
    EXPECT_TRUE(term->Active());
    EXPECT_EQ(term->Find("text")->Get<Text>()->GetText(), Replace(CommonUtils::SetLanguageText(680), "|Num|", "2"));
}

TEST_F(DialogsTest, WhoeverWonACostumeFindsItsAvatar) {
    constexpr const char* kDressed = "touxiang_10zhuangban1";
    Hooks::addAvatars.Add(0, canvas, [=] { HeadModel::Instance().AddInfoToList(kDressed); });
    auto* dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    Frames(2);
    const auto& heads = HeadModel::Instance().stateInfo->m_headInfoList;
    Object* cells = dialog->Owner().Find("view/panel1/content");
    ASSERT_EQ(cells->ChildCount(), int(heads.size()));
    auto at = std::ranges::find(heads, std::string(kDressed), [](const auto& head) { return head->icon; });
    ASSERT_NE(at, heads.end());
    EXPECT_EQ(cells->ChildAt(int(at - heads.begin()))->Find("tx")->Get<Image>()->PictureName(), std::string("UIIcon/") + kDressed);
}

TEST_F(DialogsTest, TheFirstFrameIsPointedOut) {
    HeadModel& model = HeadModel::Instance();
    model.AddHeadKuangToList(10);
    model.headGuid = 3;  // the map's display has led here
    auto* dialog = DialogManager::Open<HeadSculptureUI>("touxiang");
    Frames(60);
    auto* guide = Scene::Find<GuideBase>();
    ASSERT_TRUE(guide);
    EXPECT_FALSE(guide->TakesPoint(dialog->Owner().Find("view/tabs/btn2")->Position())) << "the tab lies in the hole";
    dialog->ChosePanel(1);
    Frames(10);
    EXPECT_EQ(model.headGuid, 4);
    EXPECT_FALSE(guide->TakesPoint(dialog->Owner().Find("view/panel2/content")->ChildAt(1)->Position()));
    dialog->ChoseHeadKuang(10);
    EXPECT_EQ(model.headGuid, 0);
    EXPECT_FALSE(Scene::Find<GuideBase>());
    EXPECT_EQ(model.stateInfo->usedHKId, 10);
}

TEST_F(DialogsTest, AFrameIsOwnedWhenItIsShownAndFliesToTheHead) {
    Object* face = Object::Create("headBox", canvas);
    int closed = 0;
    auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel");
    panel->closepanelback = [&] { ++closed; };
    panel->OpenPanel(2);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(2));
    Frames(30);
    int before = canvas->ChildCount();
    Tap(0, 0);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(canvas->ChildCount(), before) << "the picture has taken the panel's place";
    Frames(30);
    EXPECT_EQ(canvas->ChildCount(), before - 1);
    EXPECT_TRUE(face->Active());
}

TEST_F(DialogsTest, PopupsComeOneByOneAndNoneHoldsUpTheNext) {
    std::vector<int> opened;
    static const bool added = PopupQueue::AddOpener(901, [](const DlgInfo&) { return nullptr; });
    ASSERT_TRUE(added);
    ASSERT_TRUE(PopupQueue::AddOpener(902, [&](const DlgInfo& info) {
        opened.push_back(info.data);
        return DialogManager::Open("DialogDec");
    }));
    PopupQueue& queue = Object::Create("display", canvas)->Add<PopupQueue>();
    for (const DlgInfo& info : {DlgInfo{902, 1}, {901}, {902, 2}, {999}})
        queue.AddDlgToList(info);
    queue.AddDlgToList({902, 4}, PopupQueue::Last);
    Frames(100);
    EXPECT_EQ(opened, (std::vector{2})) << "the newest first";
    EXPECT_TRUE(queue.IsInDlg(902, 2));
    queue.AddDlgToList({902, 3});
    // However they go
    for (int i = 0; i < 3; ++i) {
        canvas->Find("DialogDec")->Destroy();
        Frames(200);
    }
    EXPECT_EQ(opened, (std::vector{2, 3, 1, 4}));
    EXPECT_FALSE(queue.IsInDlgList(901));
    canvas->Find("DialogDec")->Destroy();
    EXPECT_TRUE(queue.DliListIsNull());
}

TEST_F(DialogsTest, AVisitBringsTwoPopupsThatNobodyAskedFor) {
    std::vector<int> opened;
    ASSERT_TRUE(PopupQueue::AddOpener(903, [&](const DlgInfo& info) {
        opened.push_back(info.data);
        return DialogManager::Open("DialogDec");
    }));
    PopupQueue::GreetAgain();
    PopupQueue& queue = Object::Create("display", canvas)->Add<PopupQueue>();
    auto closeAll = [&] {
        for (int i = 0; i < 6; ++i) {
            Frames(60);
            if (Object* dialog = canvas->Find("DialogDec"))
                dialog->Destroy();
        }
    };
    queue.AddDlgToList({903, 1}, PopupQueue::Offer);
    queue.AddDlgToList({903, 2}, PopupQueue::Ended);
    for (int event : {3, 4, 5})
        queue.AddDlgToList({903, event}, PopupQueue::News);
    closeAll();
    EXPECT_EQ(opened, (std::vector{2, 5})) << "what ends, then the newest";
    EXPECT_TRUE(queue.DliListIsNull()) << "nobody waits for the others";
    queue.AddDlgToList({903, 6});
    closeAll();
    EXPECT_EQ(opened, (std::vector{2, 5, 6})) << "answers don't count";
    Clock::Shift(3600);
    closeAll();
    EXPECT_EQ(opened, (std::vector{2, 5, 6, 4, 3}));
}

namespace {
// A small game that counts its hints.
class HintingDlg : public Component {
public:
    void PlayFdjAni() { ++hints; }
    int hints = 0;
};
}
COMPONENT(HintingDlg, Component, PlayFdjAni);

TEST_F(DialogsTest, AHintComesOnceAfterAWhileWithoutAMove) {
    Object* game = Object::Create("game", canvas);
    for (const char* part : {"bg", "left", "right", "view", "nextBtn"})
        Object::Create(part, game);
    HintingDlg& dialog = game->Add<HintingDlg>();
    Window::Resize(2400, 1080);
    game->Add<SmallgameDlgResize>();
    Window::Resize(1334, 750);
    EXPECT_FLOAT_EQ(game->Find("bg")->LocalScale().x, 0.88f);
    EXPECT_FLOAT_EQ(game->Find("left")->LocalScale().x, 0.8f);
    for (int i = 0; i < 3; ++i) {
        Frames(600);
        game->Find("view")->SendUp("ResetCountTime");
    }
    EXPECT_EQ(dialog.hints, 0);
    Frames(3000);
    EXPECT_EQ(dialog.hints, 1);
    game->Send("ResetCountTime");
    Frames(1000);
    EXPECT_EQ(dialog.hints, 1) << "it rests until the next game";
    game->Send("StartCountTime");
    game->Send("StopCountTime");
    game->Send("StartCountTime");
    Frames(1000);
    EXPECT_EQ(dialog.hints, 2);
}

namespace {
struct LandOffers : Living {
    void Hear(const EventData& event) { lands.push_back(event.data.To<int>()); }
    std::vector<int> lands;
};
}

TEST_F(DialogsTest, AFullBoardOffersLandOnceWhenThereIsSome) {
    TableFolder tables;
    tables.List("mapUnLockList", "mapType,needLevel\n25,4\n26,6\n");
    LandOffers offers;
    EventManager::addEventListener(EventType::FUFEIDAOGUID, {&offers, &LandOffers::Hear});
    auto& game = GameData::Instance();
    game.playInfoCtl.AddBuyLandType(25);
    for (int level : {3, 5, 6, 7}) {
        game.playInfo->playerLevel = level;
        Hooks::showTip(200);
    }
    EXPECT_EQ(offers.lands, (std::vector{26}));
}
