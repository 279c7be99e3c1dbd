/*
 * Checks the small dialogs, tips and popups a player meets in the main scene, and two helpers that
 * work in the background: the hint timer of small games and the offer of new land. Most tests open
 * a dialog through DialogManager, call its click handlers directly and look at what appeared on
 * the canvas. Callbacks add to local counters or lists, so that a second call shows as well as a
 * missing one.
 */
#include "PlayerTest.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/DescDialog.h"
#include "game/ui/DescDialogTwo.h"
#include "game/ui/FreshConfigDlg.h"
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
        auto dialog = DialogManager::Open<DescDialogTwo>("DialogDecTwo");
        dialog->UpdateDesc(wanted.title, 1298);
        // Answers are joined, not overwritten: were the click on ok still heard after closing, the
        // first case would read "cancelok".
        dialog->okCallBack = [&] { answer += "ok"; };
        dialog->cancelCallBack = [&] { answer += "cancel"; };
        dialog->ClickClose();
        dialog->OnClickOkBtn();
        EXPECT_EQ(answer, wanted.answer) << wanted.title;
        Frames(30);
    }
}

TEST_F(DialogsTest, WhatIsToldShowsItemsInItsText) {
    auto dialog = DialogManager::Open<DescDialog>("DialogDec");
    auto text = [&](const char* path) { return dialog->At<Label>(path).GetText(); };
    // The last argument also decides what the button says: 3995 gives text 1628, and 1280 gives
    // 1290 on the same dialog.
    dialog->UpdateDesc("240", false, 3995);
    EXPECT_EQ(text("view/desc"), "Merge up to <sprite name=\"1960\">, then tap it for coins!");
    EXPECT_EQ(text("view/okBtn/row/text"), Texts::Of(1628));
    dialog->UpdateDesc("240", false, 1280);
    EXPECT_EQ(text("view/okBtn/row/text"), Texts::Of(1290));

    // A tip rises, fades and goes, and none replaces another.
    UITipsManager::ShowYuanliaoTips("320");
    UITipsManager::ShowUiTips("one more");
    auto tip = canvas->Find("PrefabUITips");
    // The older tip keeps its own text although a newer one has come since.
    EXPECT_EQ(tip->At<Label>("Text").GetText(), "Tap <sprite name=\"320\"> to collect it!");
    Frames(91);
    EXPECT_NEAR(tip->LocalPosition().y, 60, 0.1f);
    Frames(60);
    // Both tips bear this name, so after 151 frames the second has to be gone as well.
    EXPECT_EQ(canvas->Find("PrefabUITips"), nullptr);
}

TEST_F(DialogsTest, OneTipMakesRoomAndNoneCoversAnother) {
    for (bool firstLeads : {false, true}) {
        SCOPED_TRACE(firstLeads);
        const Vec3 somewhere;
        UITipsManager::ShowUiTips("first");
        // The tip may be destroyed while the test still asks for it; a Ref then turns empty, where
        // a plain pointer would dangle.
        const Ref<Object> first = canvas->Find("PrefabUITips");
        if (firstLeads)
            EventManager::dispatchEvent(EventType::MOVECAMERA, somewhere);
        Frames(30);
        UITipsManager::ShowUiTips("second");
        // Taken as the last child, since a search by name could find the first tip again.
        const Object* second = canvas->Children().back();
        EventManager::dispatchEvent(EventType::MOVECAMERA, somewhere);
        Frames(75);
        ASSERT_NE(first.Get(), second);
        EXPECT_GT(second->LocalPosition().y, 150) << "above the arrow";
        // Either the first tip has gone by now or the two stand more than a tip's height apart,
        // whichever of them is the higher.
        EXPECT_TRUE(!first || std::abs(first->LocalPosition().y - second->LocalPosition().y) > second->Size().y);
        // Lets both tips end, so that the next round finds its own.
        Frames(120);
    }
}

TEST_F(DialogsTest, APriceIsTakenOnce) {
    int paid = 0;
    auto dialog = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg");
    dialog->InitConfigUI(30, 2, 570, 639, [&] { ++paid; });
    EXPECT_EQ(dialog->At<Image>("view/price/icon").PictureName(), "itemIcon/2075");
    // The second argument picks the currency, 2 for item 2075 and 1 for 2015. Setting the dialog
    // up again must also replace the earlier callback: were both kept, one click would count
    // twice.
    dialog->InitConfigUI(1250, 1, 570, 639, [&] { ++paid; });
    EXPECT_EQ(dialog->At<Image>("view/price/icon").PictureName(), "itemIcon/2015");
    dialog->ClickFreshBtn();
    dialog->ClickFreshBtn();
    EXPECT_EQ(paid, 1);
}

TEST_F(DialogsTest, ItemsAreExplainedInTheirOwnWay) {
    struct Case { const char* itemId; const char* opens; };
    auto dialog = DialogManager::Open<BaseDialog>("FreshConfigDlg");
    auto icon = dialog->Owner().Find("view/price/icon");
    for (const Case& wanted : {Case{"2015", ""}, {"2101", "PrefabUITips"}, {"2095", "PrefabUITips"},
                               {"1955", "DialogDec"}, {"2084", "DialogDec"},
                               {"1720", "DialogBoxDesc"},
                               {"2143", "OpenBoxDlgNew"}, {"12013", ""}}) {
        auto info = ItemRows::GetItemInfoById(wanted.itemId);
        ASSERT_TRUE(info) << wanted.itemId;
        int before = canvas->ChildCount();
        dialog->ClickDescPage(info, icon);
        // What opens is added behind the children that were there, so it has the old count as its
        // index; nothing is found there if the item opens nothing.
        auto opened = canvas->ChildAt(before);
        EXPECT_EQ(opened ? opened->Name() : "", wanted.opens) << wanted.itemId;
        if (opened)
            opened->Destroy();
    }
}

TEST_F(DialogsTest, PopupsComeOneByOneAndNoneHoldsUpTheNext) {
    std::vector<int> opened;
    // This opener never shows anything, and 999 gets none in this test; neither may keep the queue
    // waiting.
    static const bool added = PopupQueue::AddOpener(901, [](const DlgInfo&) { return nullptr; });
    ASSERT_TRUE(added);
    ASSERT_TRUE(PopupQueue::AddOpener(902, [&](const DlgInfo& info) {
        opened.push_back(info.data);
        return DialogManager::Open("DialogDec");
    }));
    PopupQueue& queue = Object::Create("display", canvas)->Add<PopupQueue>();
    for (const DlgInfo& info : {DlgInfo{902, 1}, {901}, {902, 2}, {999}})
        queue.AddDlgToList(info);
    // It is added last, yet comes after the others, as an entry that stays waits for a later time.
    queue.AddDlgToList({902, 4}, PopupQueue::kStays);
    Frames(100);
    EXPECT_EQ(opened, (std::vector{2})) << "the newest first";
    EXPECT_TRUE(queue.IsInDlg(902, 2));
    queue.AddDlgToList({902, 3});
    // However they go
    for (int i = 0; i < 3; ++i) {
        canvas->Find("DialogDec")->Destroy();
        Frames(200);
    }
    EXPECT_EQ(opened, (std::vector{2, 3, 1}));
    // Moves the clock without running frames; the frames after it let the queue notice.
    Clock::Shift(30);
    Frames(60);
    EXPECT_EQ(opened, (std::vector{2, 3, 1, 4})) << "what has time, when the player has played on";
    EXPECT_FALSE(queue.IsInDlgList(901));
    canvas->Find("DialogDec")->Destroy();
    EXPECT_TRUE(queue.DliListIsNull());
}

namespace {
// A small game that counts its hints.
class HintingDlg : public Component {
public:
    void PlayFdjAni() { ++hints; }
    int hints = 0;
};
}
// The timer can't know a class of this test, so it reaches the hint by the name registered here.
COMPONENT(HintingDlg, Component, PlayFdjAni);

TEST_F(DialogsTest, AHintComesOnceAfterAWhileWithoutAMove) {
    Object* game = Object::Create("game", canvas);
    game->SetSize({1000, 750});
    Object::Create("view", game)->SetSize({1184, 600});
    HintingDlg& dialog = game->Add<HintingDlg>();
    game->Add<SmallgameDlgResize>();
    EXPECT_FLOAT_EQ(game->Find("view")->LocalScale().x, (1000 - 150.f) / 1184) << "what stands beside it keeps its room";
    // 1800 frames pass without a hint, because each stretch of 600 ends with a move that starts
    // the wait anew.
    for (int i = 0; i < 3; ++i) {
        Frames(600);
        game->Find("view")->SendUp("ResetCountTime");
    }
    EXPECT_EQ(dialog.hints, 0);
    // Far longer than one wait, to show that the hint isn't repeated.
    Frames(3000);
    EXPECT_EQ(dialog.hints, 1);
    game->Send("ResetCountTime");
    Frames(1000);
    EXPECT_EQ(dialog.hints, 1) << "it rests until the next game";
    // Unlike a reset, a start wakes the timer after its hint, and it does so again after a stop.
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
    // Type 25 needs level 4 and is owned already; 26 needs level 6. So levels 3 and 5 offer
    // nothing, 6 offers 26, and 7 doesn't offer it again.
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
