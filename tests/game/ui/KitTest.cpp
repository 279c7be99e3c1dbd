/*
 * Tries the parts that dialogs are built from, as they stand in the gallery scene: countdown,
 * reward cell and track, pay button, help pages and guide, and also the ways in which
 * DialogManager opens a dialog. SetUp fixes the clock and swaps the scene, then the tests find a
 * part by its type or name, give it callbacks and run frames. Purchases go through a TestStore,
 * whose answers the test gives itself, so it decides whether they come in time, late or after the
 * dialog is gone.
 */
#include <filesystem>

#include "PlayerTest.h"
#include "engine/assets/Layouts.h"
#include "engine/data/Files.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"
#include "game/ui/HelpPages.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardTrack.h"
#include "tests/TempFolder.h"
#include "tests/game/net/TestStore.h"

namespace {
// What dialogs are made of, as the gallery has it.
class KitTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        Clock::SetNow(kNow);
        Scene::Clear();
        ASSERT_TRUE(Layouts::BuildScene("gallery"));
        // The old canvas went with the cleared scene, so the fixture's pointer has to be set to
        // the new one before a test uses it.
        canvas = Scene::Find("Canvas");
        Frames(1);
    }
    // In seconds: a countdown until kNow + 3 starts at 00:03.
    static constexpr int64_t kNow = 1700000000;
};
}

TEST_F(KitTest, ACountdownShowsEachSecondAndEndsOnce) {
    auto time = Scene::Find<Countdown>();
    auto text = time->Owner().GetDown<Label>();
    int ended = 0;
    time->lead = 0;
    time->format = TimeUtil::FormatTime;
    time->Until(kNow + 3, [&] { ++ended; });
    std::string seen;
    for (int i = 0; i < 240; ++i) {
        // Notes a text when it differs from the last one noted, so a second that is skipped or
        // comes back would change the result.
        if (!seen.ends_with(text->GetText()))
            seen += " " + text->GetText();
        Frames(1);
    }
    EXPECT_EQ(seen, " 00:03 00:02 00:01 " + Texts::Of(5103));
    EXPECT_EQ(ended, 1);
    // Hidden meanwhile, and the end long past when it is shown again
    time->Until(kNow + 10, [&] { ++ended; });
    time->Owner().SetActive(false);
    Frames(600);
    EXPECT_EQ(ended, 1);
    time->Owner().SetActive(true);
    // Showing it again doesn't call the end by itself; that happens in the frames that follow.
    EXPECT_EQ(ended, 1);
    Frames(2);
    EXPECT_EQ(ended, 2);
    // The end may begin the next one.
    time->Until(Clock::Now(), [&] { time->Until(Clock::Now() + 60); });
    Frames(3);
    EXPECT_EQ(text->GetText(), "01:00");
}

TEST_F(KitTest, ARewardIsTakenWhenItIsReadyAndExplainedOtherwise) {
    auto dialog = DialogManager::Open<BaseDialog>("DialogBoxDesc");
    auto cell = dialog->Owner().GetDown<RewardCell>();
    int taken = 0, unlocked = 0;
    cell->take = [&] { ++taken; };
    cell->unlock = [&] { ++unlocked; };
    struct Case { RewardCell::State state; int taken, unlocked; bool explained; const char* shows; };
    // The counts are totals over the whole loop, so a case that should do nothing repeats those of
    // the case before it. A click takes what is ready, asks to unlock what is locked and otherwise
    // explains the item.
    for (const Case& wanted : {Case{RewardCell::Waiting, 0, 0, true, ""}, {RewardCell::Ready, 1, 0, false, "light"},
                               {RewardCell::Locked, 1, 1, false, "lock"}, {RewardCell::Taken, 1, 1, true, "check"}}) {
        SCOPED_TRACE(wanted.state);
        // An item that is explained in a DialogDec, which the check below looks for.
        cell->Show({1955, 30}, wanted.state);
        for (const char* sign : {"light", "check", "lock"})
            EXPECT_EQ(cell->Owner().Find(sign)->Active(), std::string(sign) == wanted.shows) << sign;
        cell->Owner().Get<Button>()->Click();
        EXPECT_EQ(taken, wanted.taken);
        EXPECT_EQ(unlocked, wanted.unlocked);
        auto page = canvas->Find("DialogDec");
        EXPECT_EQ(page != nullptr, wanted.explained);
        // Left open, it would be found in the next case, too.
        if (page)
            page->Destroy();
    }
    EXPECT_EQ(cell->At<Label>("num").GetText(), "x30");
    // A row that was moving lies still where it was when it shows something else.
    auto icon = cell->Owner().Find("icon");
    Vec3 place = icon->LocalPosition();
    cell->SetState(RewardCell::Ready);
    Frames(50);
    EXPECT_NE(icon->LocalPosition(), place);
    // The icon has to be back at once, without a frame in between; otherwise the next movement
    // would start from a shifted place.
    cell->Show({60, 1});
    EXPECT_EQ(icon->LocalPosition(), place);
}

TEST_F(KitTest, APayButtonTellsWhatCameOfIt) {
    TestStore store;
    // Static, so the handler needs no capture and stays valid for as long as the goods are
    // registered.
    static int granted = 0;
    Purchases::AddGoods("kite", [](const std::string&) { ++granted; });

    auto pay = Scene::Find<PayButton>();
    int bought = 0;
    auto tips = [&] { return canvas->Find("PrefabUITips") != nullptr; };
    pay->Sell("4.99", "kite", [&] { ++bought; });
    EXPECT_EQ(pay->At<Label>("row/text").GetText(), "US$ 4.99");
    // Until the store knows a price the button shows the given one in dollars. The price is asked
    // for in Sell, so it has to be called again.
    store.device->answers["getPrice"] = "5,99 €";
    pay->Sell("4.99", "kite", [&] { ++bought; });
    EXPECT_EQ(pay->At<Label>("row/text").GetText(), "5,99 €") << "as the store says";
    pay->ClickPay();
    store.Pay("1");
    Frames(3);
    EXPECT_EQ(granted, 1);
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(tips());
    pay->ClickPay();
    store.Cancel();
    Frames(3);
    EXPECT_EQ(bought, 1);
    EXPECT_TRUE(tips());
    // What was asked for before this page opened comes late, and isn't sold here once more, though the rest of its text has changed.
    pay->Sell("4.99", "kite", [&] { ++bought; }, "red,560");
    // Both are granted, which makes 3, but the button sells "red,560" and compares the part before
    // the comma: "red,520" counts as its own and "blue,520" doesn't, so bought goes from 1 to 2.
    for (const char* kite : {"blue,520", "red,520"}) {
        Purchases::Buy("4.99", "kite", kite);
        store.Pay(kite);
    }
    EXPECT_EQ(granted, 3);
    EXPECT_EQ(bought, 2);
    // The dialog is gone when the answer comes: what was paid for is there all the same.
    pay->ClickPay();
    // The goods are granted by Purchases and not by the button, so granted still rises to 4, while
    // the callback of the lost page isn't called.
    pay->Owner().Destroy();
    Frames(1);
    store.Pay("2");
    EXPECT_EQ(granted, 4);
    EXPECT_EQ(bought, 2);
}

TEST_F(KitTest, GemsAndCoinsPayOnceAndOnlyWhenThereAreEnough) {
    auto price = Scene::Find("price")->Get<PayButton>();
    struct Case { int id, had, costs, left, bought; };
    for (const Case& c : {Case{2075, 30, 20, 10, 1}, {2075, 10, 20, 10, 0}, {2015, 30, 20, 10, 1}, {2015, 10, 20, 10, 0}}) {
        // A reference into the player's data, so it shows what the button took: 30 less 20 leaves
        // 10, and a purse of 10 is left as it was.
        int& purse = c.id == 2075 ? game.playInfo->zuanShi : game.playInfo->gold;
        purse = c.had;
        int bought = 0;
        price->SellFor({c.id, c.costs}, [&] { ++bought; });
        // The sound of the round before would otherwise still count as playing.
        Sounds::StopEffects();
        price->ClickPay();
        EXPECT_EQ(Sounds::Playing("get_soft_cur"), c.bought > 0) << c.id;
        EXPECT_EQ(purse, c.left) << c.id;
        EXPECT_EQ(bought, c.bought) << c.id;
    }
}

TEST_F(KitTest, OpenersChooseOrDecline) {
    // With a chooser the layout stays empty: the chooser names it from the argument, and an empty
    // name opens nothing.
    DialogManager::Add("OpenByItem", {.layout = "", .choose = [](const Value& item) {
        return item.To<int>() == 0 ? "" : item.To<int>() == 1 ? "DialogDec" : "FreshConfigDlg";
    }});
    EXPECT_EQ(DialogManager::Call("OpenByItem", 0), nullptr);
    EXPECT_EQ(DialogManager::Call("OpenByItem", 1)->Name(), "DialogDec");
    EXPECT_EQ(DialogManager::Call("OpenByItem", 2)->Name(), "FreshConfigDlg");
}

TEST_F(KitTest, AKeptDialogComesBackWithItsNewArgument) {
    int passed = 0;
    DialogManager::Add("OpenKept", {.layout = "DialogDec", .name = "kept", .again = DialogManager::Again::Same,
                                    .pass = [&](Object&, const Value& data) { passed = data.To<int>(); }});
    Object* kept = DialogManager::Call("OpenKept", 1);
    // The number serves twice, as the frames waited after hiding and as the new argument, so
    // passed tells which call arrived last.
    for (int slides : {5, 60}) {  // still on its way out, and hidden
        Frames(60);
        kept->Get<BaseDialog>()->HidePanel();
        Frames(slides);
        EXPECT_EQ(DialogManager::Call("OpenKept", slides), kept);
        EXPECT_EQ(passed, slides);
        Frames(60);
        EXPECT_TRUE(kept->Shown());
        // Shown alone isn't enough: the view also has to have slid back to the middle.
        EXPECT_NEAR(kept->Find("view")->LocalPosition().y, 0, 60);
    }
}

// A run of a hundred steps, of which the first ten are reached and the pass isn't bought.
TEST_F(KitTest, ATrackHandsOverAllThatIsReadyAlsoOutOfSight) {
    auto dialog = DialogManager::Open<BaseDialog>("DialogBoxDesc");
    Scene::Find("track")->SetParent(dialog->Owner().Find("view"));
    auto track = dialog->Owner().GetDown<RewardTrack>();
    std::map<int, int> taken;
    // The track asks for a step's state instead of storing it, so whatever take notes down here
    // turns that step from Ready to Taken.
    track->state = [&](int step, bool paid) {
        return paid ? RewardCell::Locked : taken.contains(step) ? RewardCell::Taken : step < 10 ? RewardCell::Ready : RewardCell::Waiting;
    };
    track->take = [&](int step, bool) { ++taken[step]; };
    int unlocked = 0;
    track->unlock = [&] { ++unlocked; };
    track->SetSteps(std::vector<TrackStep>(100, {{{2015, 5}}, {{2075, 1}}}));
    track->SetProgress(50);
    Frames(60);
    auto list = dialog->Owner().GetDown<RecyclingList>();
    EXPECT_EQ(list->CellOf(0), nullptr) << "far to the left";
    ASSERT_NE(list->CellOf(50), nullptr) << "the current step";
    // Cells are made for the steps near the view and used again, so a hundred steps need fewer
    // than thirty.
    EXPECT_LT(list->Owner().AllDown<RewardCell>().size(), 30u);
    list->CellOf(50)->At<Button>("paid").Click();
    EXPECT_EQ(unlocked, 1);
    int gold = game.playInfo->gold;
    track->TakeAll();
    // A second round finds nothing ready: ten steps of 5 coins make 50, not 100. The callback just
    // counts, so the coins come from the track itself.
    track->TakeAll();
    EXPECT_EQ(game.playInfo->gold, gold + 50);
    EXPECT_EQ(taken.size(), 10u);
    EXPECT_FALSE(track->AnyReady());

    // Whole steps plus the part of the next one: 70 points are past 40 and halfway through the 60
    // up to 100, which makes 1.5. Beyond the last step it stays at 2.
    for (auto [points, done] : std::map<int, float>{{0, 0.f}, {20, 0.5f}, {40, 1.f}, {70, 1.5f}, {100, 2.f}, {900, 2.f}})
        EXPECT_EQ(RewardTrack::Progress(points, {40, 100}), done) << points;
}

TEST_F(KitTest, HelpTurnsItsPagesBeforeItCloses) {
    // No dialog of the game has such pages yet: one of this test's own, with the game's templates.
    TempFolder own;
    // Kept as a copy, since the folder is changed below and has to be set back at the end.
    std::string content = ContentFolder();
    std::filesystem::create_directories(own.path + "/layouts");
    // The target is made absolute, because a relative one would be looked up from the folder that
    // holds the link.
    std::filesystem::create_directory_symlink(std::filesystem::absolute(content + "/layouts/templates"), own.path + "/layouts/templates");
    WriteFile(own.path + "/layouts/FairShow.xml",
              R"(<use template="help" titles="995 100"><use template="helppage" text="996"/><use template="helppage" text="999"/></use>)");
    SetFolders(own.path, AssetFolder());
    for (int only : {-1, 1}) {
        auto help = DialogManager::Open<HelpPages>("FairShow");
        // Set before the first frame runs. With -1 both pages come, titled 995 and 100; with 1
        // just the second does, so the first GoOn already closes the help.
        help->only = only;
        Frames(40);
        auto title = [&] { return help->At<Label>("view/caitiao/title").GetText(); };
        EXPECT_EQ(title(), Texts::Of(only == 1 ? 100 : 995));
        help->GoOn();
        EXPECT_EQ(help->Closing(), only == 1);
        Frames(40);
        if (only < 0) {
            EXPECT_EQ(title(), Texts::Of(100));
            help->GoOn();
        }
        Frames(30);
        EXPECT_FALSE(DialogManager::IsOpen("FairShow"));
    }
    // The folders hold beyond this test, and the next ones need the game's own content.
    SetFolders(content, AssetFolder());
}

TEST_F(KitTest, QuickTapsTurnOnePageEach) {
    auto help = DialogManager::Open<HelpPages>("MergeCakeShow");
    Frames(40);
    int taps = 0;
    // The limit ends the loop if the help never closes. A tap lost while a page turns would make
    // the count more than three, and one that turned two pages would make it less.
    for (; !help->Closing() && taps < 40; ++taps) {
        help->GoOn();
        Frames(12);
    }
    EXPECT_EQ(taps, 3);
}

TEST_F(KitTest, TheCrossOfAHelpPageClosesIt) {
    auto help = DialogManager::Open<HelpPages>("MergeCakeShow");
    Frames(40);
    help->At<Button>("view/close").Click();
    EXPECT_TRUE(help->Closing());
}

TEST_F(KitTest, AGuideGoesWithWhatItPointsAt) {
    auto guide = Layouts::Create("guidebase", canvas)->Get<GuideBase>();
    Object* target = Object::Create("target", canvas);
    target->SetSize({50, 50});
    guide->Guid(target);
    Frames(2);
    EXPECT_TRUE(guide->Owner().Shown());
    target->Destroy();
    // The guide notices the loss of its target in its own update, so it needs frames to hide.
    Frames(2);
    EXPECT_FALSE(guide->Owner().Shown()) << "it would take every touch";
}

TEST_F(KitTest, AGuidesDarkComesSoftlyAndTakesTouchesFromTheFirstFrameOn) {
    Object* aside = Object::Create("aside", canvas);
    aside->SetSize({80, 80});
    aside->SetLocalPosition({-300, 0});
    aside->Add<Image>();
    int taps = 0;
    aside->Add<Button>().clicked.Listen(canvas, [&] { ++taps; });
    Object* target = Object::Create("target", canvas);
    target->SetSize({50, 50});
    Frames(20);
    // Shows that the button can be hit at all; without this the tap after the guide has come would
    // prove nothing.
    Tap(-300, 0);
    ASSERT_EQ(taps, 1);
    Object* guide = Layouts::Create("guidebase", canvas);
    guide->Get<GuideBase>()->Guid(target);
    EXPECT_EQ(guide->Alpha(), 0);
    // No frame has run since the guide came and it is still fully transparent, yet it already has
    // to catch the tap.
    Tap(-300, 0);
    EXPECT_EQ(taps, 1);
    Frames(15);
    EXPECT_EQ(guide->Alpha(), 1);
    // Pointing a visible guide at something else mustn't start the fade again, or the dark would
    // flicker between two steps.
    guide->Get<GuideBase>()->Guid(aside);
    EXPECT_EQ(guide->Alpha(), 1) << "it only looks elsewhere";
}
