/*
 * Opens the settings dialog without a window and checks its switches, name field, account buttons,
 * hints and red dots. Most tests change game data, Store or a static flag, open the dialog, call
 * its handlers directly and then read either the view or the stored value. Questions that come up
 * on the way are answered through Say. Several static flags aren't reset by TearDown, so the tests
 * that raise them lower them again themselves.
 */
#include "game/player/settings/SettingDlg.h"

#include <set>

#include "device/DesktopDevice.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/widgets/InputField.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/player/start/PrivacyDlg.h"
#include "game/ui/QuestionDlg.h"
#include "tests/engine/Screen.h"
#include "tests/game/Player.h"

namespace {
class SettingDlgTest : public ScreenTest {
protected:
    // Runs once before the first test here, so all of them share one opened App; what differs from
    // test to test is renewed in SetUp.
    static void SetUpTestSuite() {
        ASSERT_TRUE(App::Open({.assets = ASSETS, .headless = true, .plain = true, .blind = true}));
    }
    void SetUp() override {
        ScreenTest::SetUp();
        Device::Use(std::make_unique<DesktopDevice>(DesktopSettings()));
        AdManager::Listen();
        // Each test starts with a new player, so names and levels set by one don't reach the next.
        ReadNewPlayer();
        GameData::Instance().initGameData();
    }
    void TearDown() override {
        ScreenTest::TearDown();
        Device::Use(nullptr);
        CommondInfo::vekUserInfo = nullptr;
        CommondInfo::loginInfo = nullptr;
    }
    // The number passed on picks which hint the dialog gives, and 0 is used where none matters.
    // The 30 frames let it finish opening before it is used.
    SettingDlg& Open(int tasktype = 0) {
        Object* settings = DialogManager::Call("OpenSettingDlg", tasktype);
        Frames(30);
        return *settings->Get<SettingDlg>();
    }
    // The child xian is active while a switch is off, so the answer is the reverse of its state.
    static bool IsOn(SettingDlg& settings, const std::string& name) {
        return !settings.Owner().Find("view/" + name + "/xian")->Active();
    }
    // Answers the open question, with frames before it so that it has appeared and after it so
    // that it has closed. It fails if nothing was asked.
    void Say(bool yes) {
        Frames(30);
        auto question = Scene::Find<QuestionDlg>();
        ASSERT_TRUE(question);
        if (yes)
            question->ClickOk();
        else
            question->CickBtnCloseEvent();
        Frames(30);
    }
};
}

TEST_F(SettingDlgTest, AHabitDoesntSayYesToAWarning) {
    // Compares the places of the two buttons and then destroys the question, so that the next one
    // is found alone.
    auto isYesRight = [] {
        auto view = Scene::Find("QuestionDlg/view");
        const bool right = view->Find("okBtn")->LocalPosition().x > view->Find("cancelBtn")->LocalPosition().x;
        Scene::Find("QuestionDlg")->Destroy();
        Frames(2);
        return right;
    };
    QuestionDlg::Ask(1924, "?", 1414, 1413, {});
    EXPECT_TRUE(isYesRight());
    QuestionDlg::Warn(1924, "?", 1414, 1413, {});
    EXPECT_FALSE(isYesRight());
    // While a finger is down, a warning takes its place into account: at 500 the yes is on the
    // right, at 900 on the left. With no finger down it was on the left.
    for (const auto& [x, right] : {std::pair(500.f, true), {900.f, false}}) {
        Input::Press(0, {x, 200});
        Frames(1);
        QuestionDlg::Warn(1924, "?", 1414, 1413, {});
        EXPECT_EQ(isYesRight(), right) << "the finger is at " << x;
        Input::Release(0);
        Frames(2);
    }
}

// There are settings on maps that show no tasks.
TEST_F(SettingDlgTest, ANameCountsOnEveryMap) {
    constexpr int kTellName = 18020;
    auto& tasks = TaskModel::Instance();
    // The task is made by hand, because no map that would show it is loaded. Entering a name must
    // complete it all the same.
    tasks.CreateTaskInfo(kTellName);
    Open().At<InputField>("view/name").entered("Anna");
    EXPECT_TRUE(tasks.IsComplete(*tasks.taskStateDic.Get(kTellName)));
}

TEST_F(SettingDlgTest, SwitchesStayAsThePlayerPutsThem) {
    SettingDlg& settings = Open();
    // One press turns the music off; two presses bring the effects back to where they were, so the
    // stored volumes end at 0 and 1.
    settings.SetMusic();
    settings.SetEffect();
    settings.SetEffect();
    EXPECT_FALSE(IsOn(settings, "musicBtn"));
    EXPECT_TRUE(IsOn(settings, "effectBtn"));
    EXPECT_EQ(Store::Float("musicVolume"), 0);
    EXPECT_EQ(Store::Float("effectVolume"), 1);

    EXPECT_FALSE(settings.Owner().Find("view/tongzhiBtn")->Active()) << "nobody would remind the player";
    Platfrom::Instance().reminds = true;
    settings.SetMusic();
    EXPECT_TRUE(IsOn(settings, "tongzhiBtn"));
    settings.ClickNotification();
    Say(true);
    // This fixture doesn't step the device with each frame, so the test does it by hand before it
    // looks at the switch.
    Device::Current()->Step();
    EXPECT_FALSE(IsOn(settings, "tongzhiBtn"));
    Platfrom::Instance().reminds = false;
}

TEST_F(SettingDlgTest, BeingAskedLessOftenTakesAYes) {
    Open().ClickCollectBtn();
    EXPECT_EQ(Scene::Find("PrefabUITips/Text")->Get<Label>()->GetText(), Texts::Of(410)) << "not before level 6";
    GameData::Instance().playInfo->playerLevel = 7;
    SettingDlg& settings = Open();
    // The two switches start out opposite: a no leaves the first on and the second off, a yes
    // turns the first off and the second on.
    for (bool yes : {false, true}) {
        settings.ClickCollectBtn();
        Say(yes);
        EXPECT_EQ(IsOn(settings, "collects/collectbtn"), !yes);
        settings.ClickCollectTili();
        Say(yes);
        EXPECT_EQ(IsOn(settings, "collects/collectTilibtn"), yes);
    }
    // The way back needs no yes. Both switches return to their starting values, 1 and 0, without a
    // question.
    settings.ClickCollectBtn();
    settings.ClickCollectTili();
    EXPECT_FALSE(Scene::Find<QuestionDlg>());
    EXPECT_EQ(GameData::Instance().playInfo->isOpenCollectTips, 1);
    EXPECT_EQ(GameData::Instance().playInfo->isOpenCollectTili, 0);
}

TEST_F(SettingDlgTest, WhoMayBeCountedCanChangeTheirMind) {
    CommondInfo::isEuropeanUnion = true;
    AdManager::AgreeAgreement();
    SettingDlg& settings = Open();
    // The first round finds the consent that was given above. Closing the choice without agreeing
    // withdraws it, so the second round finds it gone.
    for (bool counts : {true, false}) {
        settings.ClickEurOpeanEvent();
        Frames(30);
        auto choice = Scene::Find<PrivacyDlg>();
        ASSERT_TRUE(choice);
        EXPECT_EQ(choice->Owner().Find("view/choose/AgreeIcon")->Active(), counts);
        choice->OnClickedCloseBtn();
        Frames(30);
        EXPECT_FALSE(AdManager::MayCount());
    }
    CommondInfo::isEuropeanUnion = false;
}

TEST_F(SettingDlgTest, OnlyTestersCloseTheSwapMarketAfterAQuestion) {
    SettingDlg& players = Open();
    EXPECT_FALSE(players.Owner().Find("view/collects/freeExchange")->Active());
    players.Owner().Destroy();
    Frames(1);
    // The flag is up only while the dialog opens, so the switch depends on its value at that time
    // and no later test inherits it.
    CommondInfo::isintest = true;
    SettingDlg& settings = Open();
    CommondInfo::isintest = false;
    EXPECT_TRUE(IsOn(settings, "collects/freeExchange"));
    settings.SetFreeExchange();
    Frames(30);
    // A no must leave the key out of Store altogether, not write the value the switch already had.
    Say(false);
    EXPECT_FALSE(Store::Has("isOpenFreeExchange"));
    settings.SetFreeExchange();
    Frames(30);
    Say(true);
    EXPECT_EQ(Store::Int("isOpenFreeExchange"), 0);
    settings.SetFreeExchange();
    EXPECT_EQ(Store::Int("isOpenFreeExchange"), 1) << "without a question";
}

TEST_F(SettingDlgTest, ADotMarksWhatWaitsBehindADoor) {
    auto marked = [](SettingDlg& settings, const char* door) {
        return settings.Owner().Find(std::string("view/doors/") + door + "/redPoint")->Active();
    };
    SettingDlg& settings = Open();
    for (const char* door : {"feedback", "helpDropBtn", "facebook", "dc", "cummunityBtn"})
        EXPECT_FALSE(marked(settings, door)) << door;
    CommondInfo::feedBackInfos = {std::make_shared<FeedBackInfo>(FeedBackInfo{.is_reply = 1})};
    Store::SetInt("helpdropguide", 1);
    GameData::Instance().followData->AddFollowed(FollowType::Discord);
    // The dialog is already open, so this event is what makes it look at its dots again. It works
    // at once: the list is emptied right afterwards, and the dot for feedback must still be there.
    EventManager::dispatchEvent(EventType::DOWNLOADEFEEDBACKLIST);
    CommondInfo::feedBackInfos.clear();
    for (const char* door : {"feedback", "helpDropBtn", "dc"})
        EXPECT_TRUE(marked(settings, door)) << door;
    EXPECT_FALSE(marked(settings, "facebook"));
}

TEST_F(SettingDlgTest, PlayersHaveANameFromTheStart) {
    SettingDlg& settings = Open();
    std::string made = GameData::Instance().playInfo->playerName;
    ASSERT_EQ(made.size(), 13u);
    // The made name has 7 characters in front and 6 behind. A set drops repeats, so a size of 6
    // means that those last ones all differ.
    EXPECT_EQ(std::set<char>(made.begin() + 7, made.end()).size(), 6u) << made;
    auto field = settings.Owner().Find("view/name")->Get<InputField>();
    // Blanks alone keep the made name, " Anna " is trimmed to "Anna", and an empty entry leaves
    // "Anna" in place. The field must show the name that was kept.
    for (auto [entered, name] : {std::pair("  ", made.c_str()), {" Anna ", "Anna"}, {"", "Anna"}}) {
        field->entered(entered);
        EXPECT_EQ(GameData::Instance().playInfo->playerName, name);
        EXPECT_EQ(field->GetText(), name);
    }
}

TEST_F(SettingDlgTest, ANewNameTakesThePlaceOfTheOneThatWasMade) {
    SettingDlg& settings = Open();
    const std::string& name = GameData::Instance().playInfo->playerName;
    // Goes through focus, typing and loss of focus like a real entry, since the difference lies in
    // what the field holds when typing starts. "Zoe" replaces the made name, while "lla" is added
    // to "Zoe" and gives "Zoella".
    auto write = [&](const std::string& text) {
        settings.At<InputField>("view/name").OnClick({});
        Input::Type(text);
        Frames(1);
        Input::Unfocus(settings.Owner().At<InputField>("view/name"));  // by a touch on the cross
    };
    write("Zoe");
    EXPECT_EQ(name, "Zoe");
    write("lla");
    EXPECT_EQ(name, "Zoella");
}

TEST_F(SettingDlgTest, ItOffersWhatThePlayerCanDo) {
    for (bool guest : {true, false}) {
        CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(VEKUserInfo{.id = "7", .isGuest = guest});
        // With 25 the hand points at the name, with 26 at the head button. Only the horizontal
        // place is compared.
        SettingDlg& settings = Open(guest ? 25 : 26);
        Object& view = *settings.Owner().Find("view");
        EXPECT_EQ(view.Find("account/connectBtn")->Active(), guest);
        EXPECT_EQ(view.Find("account/loginout")->Active(), !guest);
        float shown = view.Find(guest ? "name" : "headBtn")->LocalPosition().x;
        EXPECT_NEAR(view.Find("hand")->LocalPosition().x, shown, 0.1f);
        EXPECT_TRUE(view.Find("doors/helpbtn")->Active());
        settings.Owner().Destroy();
        Frames(1);
    }
}

TEST_F(SettingDlgTest, WhoHasPlayedBeforeIsShownWhereToSaySo) {
    Object& view = *Open(2).Owner().Find("view");
    const Object &hand = *view.Find("hand"), &link = *view.Find("account/connectBtn");
    EXPECT_TRUE(hand.Shown());
    // In the button's own coordinates, the hand has to be less than half its width from the
    // middle.
    EXPECT_LT(std::abs(link.ToLocal(hand.Position()).x), link.Size().x / 2);
    view.Parent()->Destroy();
    Frames(1);
    CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(VEKUserInfo{.id = "7", .isGuest = false});
    EXPECT_FALSE(Open(2).Owner().Find("view/hand")->Active()) << "they are signed in already";
}

TEST_F(SettingDlgTest, TheLocalMarketSignsInAfterAYesToItsTerms) {
    Platfrom::Instance().IsChinese = true;
    SettingDlg& settings = Open();
    Object& view = *settings.Owner().Find("view");
    EXPECT_TRUE(view.Find("account/wxLogin")->Shown());
    EXPECT_FALSE(view.Find("account/connectBtn")->Shown());
    // Without a yes to the terms, the press only brings up a reminder, which is gone after 240
    // frames, and no sign-in begins.
    settings.OnClickedWXLoginBtn();
    EXPECT_TRUE(view.Find("bottom/chinese/mask")->Shown());
    Frames(4 * 60);
    EXPECT_FALSE(view.Find("bottom/chinese/mask")->Shown());
    EXPECT_TRUE(CommondInfo::isLoginFoundOpen);
    settings.OnClickedAgreeBtn();
    settings.OnClickedWXLoginBtn();
    Frames(60);
    EXPECT_FALSE(CommondInfo::isLoginFoundOpen) << "uploads wait for the sign-in";
    // Put back by hand, as is IsChinese below, because both are shared with the tests that follow.
    CommondInfo::isLoginFoundOpen = true;
    EXPECT_TRUE(Open().Owner().Find("view/bottom/chinese/icon")->Shown()) << "it is remembered";
    Platfrom::Instance().IsChinese = false;
}
