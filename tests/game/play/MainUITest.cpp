/*
 * Plays through the main map's display the way a player would meet it: the tests put levels,
 * tasks, clocks and things on the board, let frames pass, and then look up scene objects by path
 * to see what is shown, where it stands and what it says. Changes reach the display by calls, by
 * events sent through EventManager, or by entering the map again. Where a field of player() was
 * set by hand and has to last beyond Enter(), playInfo.Save() comes first. Waiting is counted in
 * frames, while Clock::Shift moves the game's time at once. The later tests measure rectangles of
 * the display's parts on several screen widths.
 */
#include "game/player/display/MainUI.h"

#include <cmath>
#include <set>

#include "MapTest.h"
#include "Readable.h"
#include "device/Device.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/FellingItem.h"
#include "game/board/ItemPanel.h"
#include "game/core/Hooks.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Tables.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/ItemInfoBar.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/SetAside.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/DailyTaskBtn.h"
#include "game/life/tasks/Recipes.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/letters/Letterbox.h"
#include "game/player/start/LoadTipsInfo.h"
#include "game/player/start/LoadTipsModel.h"
#include "game/player/start/PlayerAccount.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

namespace {
// The main map's display before a player whose lessons are over.
class MainUITest : public MapTest {
protected:
    // Counts 60 frames for a second and cuts off the rest: Play(1.1f) runs 66 frames, a little
    // over one second, and Play(0.55f) runs 33. The game's clock is moved separately, by
    // Clock::Shift.
    static void Play(float seconds) { Frames(int(seconds * 60)); }
    static std::string TextOf(const std::string& path) {
        // Reads the text whether or not the label is shown. Where that matters, a test asks Shows
        // as well.
        return Scene::Find("PrefabmainPanel")->At<Label>(path).GetText();
    }
    // A path without an object counts as not shown. Whoever renames a part of the display has to
    // rename it here too, since an EXPECT_FALSE on the old path would still hold.
    static bool Shows(const std::string& path) {
        auto part = Scene::Find("PrefabmainPanel")->Find(path);
        return part && part->Shown();
    }

    // Bound when the fixture is built, before SetUp runs, and it can't be bound anew. The tests
    // therefore rely on Instance() giving the same object before and after Enter().
    GameData& game = GameData::Instance();
};
}

TEST_F(MainUITest, TheTipOnArrivalLeavesTheBoardFreeAndGoesWithTheFirstTouch) {
    // The first round only waits, the second taps a field of the board, so that the touch is the
    // one thing that differs between them.
    for (bool plays : {false, true}) {
        LoadTipsModel::Instance().begun = 90118;
        Enter();
        Play(1);
        // Held by a Ref and not by a plain pointer, because the tip may be destroyed by the tap
        // and is compared with null after that.
        auto tip = Ref(Scene::Find("Canvas/loadTip").Get());
        ASSERT_TRUE(tip && tip->Shown());
        EXPECT_GT(tip->LocalPosition().y, 200);
        EXPECT_LT(tip->Size().x, 640) << "between the buttons at the sides";
        if (plays)
            Tap(Grid::Centre({0, 0}));
        Play(0.5f);
        EXPECT_EQ(tip, plays ? nullptr : tip.Get());
    }
}

TEST_F(MainUITest, EachTipCanBeReadOnTheWayAndOnArrival) {
    Table<LoadTipsInfo> tips("loadTipsList");
    // Both places in which a tip can stand are built once and get each text in turn, so the same
    // row is measured in the label of the loading page and in that of the map.
    auto way = Layouts::Build("prefab_loading"), arrival = Layouts::Build("loadTip");
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        Speak(language);
        for (const auto& tip : tips.Rows())
            for (Label* label : {&way->At<Label>("loadingtxt"), &arrival->At<Label>("Text")}) {
                // The table keeps the number of the text as a string, hence ToInt before the text
                // is looked up in the current language.
                label->SetText(Texts::Of(ToInt(tip->value)));
                EXPECT_TRUE(IsReadable(*label)) << language << ": " << label->GetText();
            }
    }
    // Puts English back, since the loop ends with "xby" as the language in use.
    Speak("en");
}

TEST_F(MainUITest, RareWordsCanBeReadInTheirPlaces) {
    constexpr int kFlamingo = 94346;
    struct Words { const char *layout, *place; std::vector<int> texts; };
    // Each row names a layout, the label in it, and the texts that are tried in that label. A text
    // that is to stand in another place needs a row of its own, for the room differs from label to
    // label.
    const Words all[] = {{"SceneLearnDlg", "view/desc", {171031}}, {"CostDiamond", "view/name", {146005}}, {"DressYiGuiDlg", "view/limittf", {7026}},
                         {"dialogTuiJIan", "view/page/desc", {95019, 95020, 95021, 95022, 95023}}, {"ZooHabitatPanel", "view/text", {1602}},
                         {"StrengthShopDlg", "view/words", {90282, 96506}}, {"DialogDecTwo", "view/desc", {8364}}};
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        Speak(language);
        for (const Words& words : all) {
            // Built again for each language, so that no label keeps anything from the language
            // before.
            auto dialog = Layouts::Build(words.layout);
            Label& label = dialog->At<Label>(words.place);
            for (int text : words.texts) {
                // The placeholders are filled before measuring: what has to fit is the finished
                // sentence with its sprite and with the translated name in place of "typeName",
                // not the raw text of the table.
                label.SetText(Replace(Texts::WithSprites(text, "2078"), "typeName", Texts::Of(kFlamingo)));
                EXPECT_TRUE(IsReadable(label)) << language << ": " << label.GetText();
            }
        }
    }
    Speak("en");
}

TEST_F(MainUITest, ADayBeginsOnceAlsoWhileOnePlays) {
    std::string heard;
    // Declared after heard, so it is destroyed before the string that the two handlers write to.
    Living listener;
    Hooks::newDay.Add(&listener, [&] { heard += "day "; });
    Hooks::newWeek.Add(&listener, [&] { heard += "week "; });
    EXPECT_EQ(Store::Int("loginDay"), 1);
    // These two fields are set to something other than what a new day leaves in them, and saved,
    // so that the reset further down can be told from a value that was never set.
    player().alreadyOpenCummunity = true;
    player().fufeidaoGuid = 1;
    game.playInfo.Save();
    Enter();
    EXPECT_EQ(heard, "") << "it is still the same day";
    // 86400 seconds are one day. The counter goes from 1 to 2 and "day " is heard once. No "week "
    // comes with it, so this step doesn't cross into another week.
    Clock::Shift(86400);
    Play(1.1f);
    EXPECT_EQ(Store::Int("loginDay"), 2);
    EXPECT_FALSE(player().alreadyOpenCummunity);
    EXPECT_EQ(player().fufeidaoGuid, 0);
    // Seven days pass in one step, yet they count as a single new day: the expected text grows by
    // "week day " and not by seven times "day ". The week is announced before the day, and the
    // three seconds of play after it add nothing.
    Clock::Shift(7 * 86400);
    Play(3);
    EXPECT_EQ(heard, "day week day ");
}

TEST_F(MainUITest, StaminaComesBackUpToTheLimit) {
    int limit = player().GetLimitMaxTiLi();
    // The stamina is kept twice, as the player's own value and as the one the display shows. Both
    // are set, so that they start out equal and can be compared after the first point has come
    // back.
    player().tiLi = game.UIInfo.tiLi = limit;
    game.playInfoCtl.CostTiLi(2);
    Play(1.1f);
    EXPECT_TRUE(Shows("tilibox/fresh"));
    // One point takes 180 seconds: from limit - 2 the player comes to limit - 1.
    Clock::Shift(180);
    Play(1.1f);
    EXPECT_EQ(player().tiLi, limit - 1);
    EXPECT_EQ(game.UIInfo.tiLi, limit - 1);
    // Whoever puts the clock back doesn't wait for it.
    Clock::Shift(-86400);
    // The frames between the two shifts let the game see the earlier time. Without them the shifts
    // would add up to 86220 seconds backwards, and no step of 180 seconds forwards would ever be
    // noticed.
    Play(1.1f);
    Clock::Shift(180);
    Play(1.1f);
    EXPECT_EQ(player().tiLi, limit);
    Play(1.1f);
    EXPECT_FALSE(Shows("tilibox/fresh"));
    game.playInfoCtl.CostTiLi(10);
    // An hour is worth 3600 / 180 = 20 points, but only 10 are missing, so the limit has to cut
    // the rest. App::resumed() is called by hand and the result is read with no frame in between.
    Clock::Shift(3600);
    App::resumed();
    EXPECT_EQ(player().tiLi, limit) << "what comes back meanwhile ends at the limit too";
    player().SetInfiniteTiliTime(300);
    // If the end of the free time were kept as a plain moment, going back one day would leave
    // 86400 seconds more on it. Only the minutes are compared, so the seconds may differ.
    Clock::Shift(-86400);
    Play(1.1f);
    EXPECT_EQ(TextOf("tilibox/fresh/time").substr(0, 3), "05:") << "five minutes, and not a day more";
}

TEST_F(MainUITest, AKillGivesNoStaminaBack) {
    int limit = player().GetLimitMaxTiLi();
    player().tiLi = game.UIInfo.tiLi = limit;
    // The saved time is an hour older than the spending that follows. If the next start reckoned
    // from it, 3600 / 180 = 20 points would be due and the 5 spent ones would be back at once.
    player().curTime = Clock::Now();
    game.playInfo.Save();
    Clock::Shift(3600);
    Play(1.1f);
    game.playInfoCtl.CostTiLi(5);
    // Nothing is saved by hand between the spending and this start: CostTiLi itself has to leave
    // enough behind for the start to know the moment from which to count.
    Enter();
    EXPECT_EQ(player().tiLi, limit - 5);
    // One full step of waiting gives one point, which takes limit - 5 to limit - 4.
    Clock::Shift(GameData::kTiLiSeconds);
    Enter();
    EXPECT_EQ(player().tiLi, limit - 4) << "but what comes back by itself";
}

TEST_F(MainUITest, WhatIsGivenElsewhereComesOnTopOfTheStaminaThatCameBack) {
    constexpr int kGift = 50, kNight = 8 * 3600;
    const int limit = player().GetLimitMaxTiLi();
    // Leaves the player with no stamina and lets a night pass: 8 * 3600 / 180 = 160 steps, which
    // the test counts on to fill it to the limit.
    auto rest = [&] {
        player().tiLi = game.UIInfo.tiLi = limit;
        game.playInfoCtl.CostTiLi(limit);
        Clock::Shift(kNight);
    };
    Scene::Load("ZoomScene");
    Frames(70);
    rest();
    Frames(70);
    // The order matters. What came back must be booked before the gift: limit, then limit + 50.
    // With the gift first, the refill from 50 would stop at the limit and the gift would be lost
    // in it.
    Rewards::Give({{2078, kGift}});
    EXPECT_EQ(player().tiLi, limit + kGift) << "on another map";
    rest();
    Frames(1);
    // Reads the player again without entering the map, so the gift arrives while no map has run a
    // frame to book the night's stamina.
    ReadPlayer();
    game.initGameData();
    Rewards::Give({{2078, kGift}});
    EXPECT_EQ(player().tiLi, limit + kGift) << "before the map is there";
}

// Three stories wait, two of them with a task. The game is killed before the first is over, and again in the moment in which
// its task is taken.
TEST_F(MainUITest, StoriesAndTheirTasksOutliveTheGame) {
    // A reference taken before the game is entered again and read afterwards, so the dictionary
    // has to stay the same object and only have its content replaced.
    auto& tasks = TaskModel::Instance().taskStateDic;
    auto read = [](auto&& until) {
        // Taps through whatever story is open, at most 90 times, 33 frames apart. The condition is
        // asked before each tap, so the loop stops as soon as the task is there and doesn't tap
        // the story any further.
        for (int seconds = 0; seconds < 90 && !until(); ++seconds) {
            if (auto story = Scene::Find<StoryDialogNew>())
                story->OnClickStep();
            Play(0.55f);
        }
    };
    const size_t told = player().storyList.size();
    for (int story : {50, 60, 90})
        Stories::Play(story);
    Play(2);
    // Makes sure that the first story is really open when the game is entered again. Otherwise the
    // check on storyList would hold without having tested anything.
    ASSERT_TRUE(Scene::Find<StoryDialogNew>());
    Enter();
    EXPECT_EQ(player().storyList.size(), told) << "none has been told to its end";
    // Either of the two tasks may come first, so the test takes the one it finds and expects the
    // other later.
    read([&] { return tasks.Has(31510) || tasks.Has(31120); });
    int first = tasks.Has(31510) ? 31510 : 31120;
    // Follows directly on the task's arrival, with no frame between but those of the last wait.
    // This is the moment in which the task has been taken and its story may still count as untold.
    Enter();
    ASSERT_TRUE(tasks.Has(first));
    // With the task out of the dictionary, a story told a second time would bring it back, and the
    // check at the end would find it.
    TaskModel::Instance().RemoveTask(first);  // done at once
    read([&] { return Stories::Due().empty(); });
    EXPECT_TRUE(tasks.Has(first == 31510 ? 31120 : 31510));
    EXPECT_FALSE(tasks.Has(first)) << "it doesn't come twice";
    // Three stories were asked for and each is listed once. A story repeated after one of the two
    // starts would make it more than told + 3.
    EXPECT_EQ(player().storyList.size(), told + 3);
}

// The first story has a line before it asks for a name, the next only asks for a face, and another for somebody to wake.
TEST_F(MainUITest, NobodyIsAskedForWhatTheyHaveDone) {
    constexpr int kName = 18020, kFace = 18030, kCrystal = 2132, kSnowWhite = 3150, kAFriendsFace = 20;
    auto& tasks = TaskModel::Instance().taskStateDic;
    std::set<std::string> told;
    auto hears = [&](int text) { return told.contains(Texts::Of(text)); };
    // Plays one story from its start and collects the lines it shows until the condition holds or
    // 60 taps are used up. The set is emptied first, so hears() speaks about the latest reading
    // alone.
    auto read = [&](int story, auto&& until) {
        told.clear();
        PopupQueue::GreetAgain();  // who plays hears more than two at once
        // The same story is read more than once here, so it is taken off the list of those told
        // before it is asked for again.
        std::erase(player().storyList, story);
        Stories::Play(story);
        for (int taps = 0; taps < 60 && !until(); ++taps) {
            Play(0.55f);
            if (auto dialog = Scene::Find<StoryDialogNew>()) {
                // The line is read before the tap, because the tap may already bring the next one.
                // The same line seen twice counts once in the set.
                told.insert(dialog->At<Label>("desc/text").GetText());
                dialog->OnClickStep();
            } else if (auto level = Scene::Find<BaseDialog>()) {
                // Another dialog that comes up in between is closed, so that it doesn't keep the
                // story waiting until the taps run out.
                level->CloseAction();
            }
        }
        Play(2);
    };
    read(12120, [&] { return tasks.Has(kName); });
    EXPECT_TRUE(hears(91276) && hears(91557));

    TaskModel::Instance().RemoveTask(kName);
    // The name and the face are now there beforehand. The same story has to go past both tasks to
    // the next one, tell the line that doesn't depend on them, and still pay the 5 gems.
    player().playerName = "Mia";
    HeadModel::Instance().stateInfo->usedId = kAFriendsFace;
    const int gems = player().zuanShi;
    read(12120, [&] { return tasks.Has(kCrystal); });
    EXPECT_TRUE(hears(91276)) << "what else there is to tell";
    EXPECT_FALSE(hears(91557) || hears(91558));
    EXPECT_FALSE(tasks.Has(kName) || tasks.Has(kFace));
    EXPECT_EQ(player().zuanShi - gems, 5) << "both are paid as before";

    for (int friends : {2, 3}) {
        player().roleLevel = friends;
        // Covers both outcomes: with a roleLevel of 2 the story ends in the task, with 3 there is
        // no task to wait for and the story simply arrives in the list of those told.
        read(12160, [&] { return tasks.Has(kSnowWhite) || Holds(player().storyList, 12160); });
        EXPECT_TRUE(hears(91288));
        EXPECT_EQ(hears(91289), friends < 3) << "somebody had better be woken";
        EXPECT_EQ(tasks.Has(kSnowWhite), friends < 3);
        // Clears the way for the next round, in which the task must not be found.
        TaskModel::Instance().RemoveTask(kSnowWhite);
    }
}

// The cards that lead to Alice have left with her arrival.
TEST_F(MainUITest, WhoHasWokenAFriendEarlyIsntAskedForWhatLeadsThere) {
    constexpr int kHourglass = 12050, kNewTask = 2150;
    player().roleLevel = 2;
    const int coins = player().gold;
    PopupQueue::GreetAgain();  // who plays hears more than two at once
    Stories::Play(kHourglass);
    std::vector<std::string> told;
    // Stops when the task that comes after the skipped part is there, or after 40 taps, about 22
    // seconds of play.
    for (int taps = 0; taps < 40 && !TaskModel::Instance().taskStateDic.Has(kNewTask); ++taps) {
        Play(0.55f);
        if (auto story = Scene::Find<StoryDialogNew>()) {
            // A line may still stand there at the next tap, so it is kept once. It is read before
            // OnClickStep, which may replace it.
            AddOnce(told, story->At<Label>("desc/text").GetText());
            story->OnClickStep();
        }
    }
    EXPECT_TRUE(Holds(told, Texts::Of(91285))) << "what comes after Alice";
    for (int ask : {91263, 91267, 91505, 91271})
        EXPECT_FALSE(Holds(told, Texts::Of(ask))) << Texts::Of(ask);
    // The two skipped steps pay 150 coins each, so the player has 300 more, although neither was
    // asked for.
    EXPECT_EQ(player().gold - coins, 150 + 150) << "the rabbits and their hole are paid as before";
}

TEST_F(MainUITest, ATaskGoesByTheNumberUnderWhichItIsKept) {
    // The key 2010 and the taskId 5 inside the entry contradict each other on purpose of the test:
    // the card has to be named after the key. The text is stored before Enter(), which is when it
    // is read.
    Store::SetText("TaskStateDic", R"({"keys":[2010],"values":[{"taskId":5,"completeTime":0}]})");
    Enter();
    EXPECT_TRUE(Shows("tasks/2010"));
}

TEST_F(MainUITest, FriendsAreInvitedToTheGamesPageOnce) {
    constexpr const char* kInvitation = "tasks/18010";
    // Asked before roleLevel is raised to 2, so that the card seen afterwards is known to come
    // from that change.
    EXPECT_FALSE(Shows(kInvitation));
    player().roleLevel = 2;
    game.playInfo.Save();
    Enter();
    PopupQueue::GreetAgain();
    ASSERT_TRUE(Shows(kInvitation));
    Scene::Find(std::string("PrefabmainPanel/") + kInvitation)->Get<Button>()->Click();
    Play(1);
    Scene::Find("taskdialog/view/xunzhao")->Get<Button>()->Click();
    Play(1);
    ASSERT_TRUE(Scene::Find("FollowPanel"));
    // The panel is told of the click directly and then taken away, and the finished task gets its
    // own dialog within the next three seconds. Once that is confirmed, entering again must not
    // bring the card back.
    Scene::Find("FollowPanel")->Send("ClickFollow");
    Scene::Find("FollowPanel")->Destroy();
    Play(3);
    ASSERT_TRUE(Scene::Find("TaskCompDlg"));
    Scene::Find("TaskCompDlg")->Send("ClickBtnEvent");
    Enter();
    EXPECT_FALSE(Shows(kInvitation));
}

TEST_F(MainUITest, ButtonsComeWithLevelsAndFunctions) {
    EXPECT_FALSE(Shows("btns/SetBtn"));
    EXPECT_FALSE(Shows("workbox"));
    // Values set straight in the player's data don't redraw anything by themselves. AddOpenFun
    // does so here, and further down the event that a closing level dialog sends does, both
    // without a frame in between.
    player().playerLevel = 6;
    player().previewNum = 1;
    game.playInfoCtl.AddOpenFun(5);
    EXPECT_TRUE(Shows("btns/SetBtn"));
    EXPECT_TRUE(Shows("btns/previewBtn/redPoint"));
    EXPECT_TRUE(Shows("workbox"));
    EXPECT_EQ(TextOf("workbox/num"), "2/2");
    Scene::Find("previewBtn")->Send("ClickPreviewBtn");
    EXPECT_FALSE(Shows("btns/previewBtn/redPoint"));
    // One click moves previewNum from 1 to 2 and takes the red dot away, so the dot stands for a
    // preview that hasn't been looked at.
    EXPECT_EQ(player().previewNum, 2);
    player().playerLevel = 7;
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    EXPECT_FALSE(Shows("btns/previewBtn"));
    EXPECT_TRUE(Shows("btns/SetBtn"));
    player().playerLevel = 8;
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    // The expectation depends on the build: at level 8 the button appears if ZoomScene exists, and
    // stays away if it doesn't.
    EXPECT_EQ(Shows("btns/previewBtn"), Layouts::SceneExists("ZoomScene")) << "only what the game has is announced";
}

TEST_F(MainUITest, WhereSomebodyHasLeftAnAccountTheWayBackIsThereBeforeTheSettings) {
    constexpr const char* kWay = "btns/playedBeforeBtn";
    EXPECT_FALSE(Shows(kWay));
    // Written before ClearData(), which it has to outlive: the button that depends on it is looked
    // for after the data was cleared and the map entered again.
    Store::SetInt(PlayerAccount::kPlayedBefore, 1);
    game.ClearData();
    Store::SetInt("GuideId", 100);
    Enter();
    ASSERT_TRUE(Shows(kWay));
    Scene::Find(std::string("PrefabmainPanel/") + kWay)->Get<Button>()->Click();
    Play(1);
    EXPECT_TRUE(Scene::Find("SettingDlg/view/hand")->Shown());
    // From level 5 on the settings have a button of their own, and the special way to them makes
    // room for it.
    player().playerLevel = 5;
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    EXPECT_FALSE(Shows(kWay));
    EXPECT_TRUE(Shows("btns/SetBtn"));
}

TEST_F(MainUITest, OneWishShowsWithTheWayThereAndOneThatMovesComesUp) {
    for (int task : {2010, 2020, 2030, 2050, 2060})
        TaskModel::Instance().CreateTaskInfo(task);
    Enter();
    // Collects the cards that are folded away. Five wishes are on the list and one shows, so four
    // names are expected.
    auto hidden = [] {
        std::vector<std::string> names;
        for (Object* card : Scene::Find("PrefabmainPanel/tasks")->Children())
            if (!card->Active())
                names.push_back(card->Name());
        return names;
    };
    ASSERT_EQ(hidden().size(), 4u);
    std::string moving = hidden().back();
    // The event carries the task that moved, found through the card's name, which is the number of
    // the task.
    auto move = [&] { EventManager::dispatchEvent(EventType::UPDATETASKEVENT, TaskModel::Instance().taskStateDic.Get(ToInt(moving))); };
    move();
    EXPECT_TRUE(Shows("tasks/" + moving));
    EXPECT_EQ(hidden().size(), 4u);
    Play(0.5f);
    // A plain reference, used up to the loop with the taps, so the card and its note must stay the
    // same objects while pages open and close.
    Object& note = *Scene::Find("PrefabmainPanel/tasks/" + moving)->Find("progress");
    EXPECT_TRUE(note.Active());
    Ref<Object> page = DialogManager::Open("WuxianTili");
    Play(0.1f);
    EXPECT_FALSE(note.Active()) << "it would be read in the dark behind the page";
    page->Destroy();
    move();
    Play(0.5f);
    EXPECT_TRUE(note.Active());
    Ref<Object> panel = ItemPanel::Toggle("CollectUI", ItemCreateManager::Instance()->GetMergeable().front());
    Play(0.1f);
    EXPECT_FALSE(note.Active()) << "it would lie on the panel's button";
    panel->Destroy();
    Play(0.5f);
    std::set<std::string> unseen;
    for (int turns = 0; turns < 4; ++turns) {
        for (Object* card : Scene::Find("PrefabmainPanel/tasks")->Children())
            if (card->Active() && card->Find("more")->Active()) {
                // The arrow is taken from whichever card shows at the moment. The break has to
                // follow the tap at once, because the tap turns the very list that the loop is
                // walking through.
                Tap(card->Find("more")->Position());
                break;
            }
        auto now = hidden();
        // After the first tap, unseen holds what is hidden then. From there on, names are struck
        // out as soon as they are no longer hidden, so it ends empty only if every one of them has
        // been up at some time.
        unseen = turns == 0 ? std::set(now.begin(), now.end()) : unseen;
        std::erase_if(unseen, [&](const std::string& name) { return !Holds(now, name); });
    }
    EXPECT_TRUE(unseen.empty()) << "the arrow is never covered, and leads to all";
    EXPECT_EQ(hidden().size(), 4u) << "and back";
    EXPECT_TRUE(Shows("tasks/" + moving));
    Vec3 place = View::Main()->Owner().Position();
    Scene::Find("PrefabmainPanel/tasks/" + moving)->At<Button>("go").Click();
    Play(2);
    // The camera is compared before and after: "go" has to move it.
    EXPECT_NE(View::Main()->Owner().Position(), place);
}

TEST_F(MainUITest, AWishThatIsNewOrDoneIsSeenWhereverTheListWasTurned) {
    constexpr int kChangeName = 18020, kNew = 2060;
    for (int task : {2010, 2020, 2030, 2050, kChangeName})
        TaskModel::Instance().CreateTaskInfo(task);
    Enter();
    auto& bar = *Scene::Find("PrefabmainPanel/tasks");
    // Turns the list away from its start first, so that the new wish and the finished one can't be
    // in view by mere chance of the order.
    for (int turns = 0; turns < 2; ++turns)
        bar.Send("ToggleMore");
    TaskModel::Instance().CreateTaskInfo(kNew);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    EXPECT_TRUE(Shows("tasks/" + ToText(kNew)));
    TaskModel::Instance().Finish(kChangeName);
    EXPECT_TRUE(Shows("tasks/" + ToText(kChangeName)));
    // A finished wish still shows its card, but without the button that leads to a place.
    EXPECT_FALSE(bar.Find(ToText(kChangeName) + "/go")->Active()) << "there is nothing to find any more";
}

// "0/1" would be a riddle with the very thing beside it.
TEST_F(MainUITest, AWishForWhatLiesThereSaysOneMore) {
    constexpr int kFarther = 5140, kCoral = 5110, kTwoRabbits = 2090;
    for (int task : {kCoral, kTwoRabbits})
        ItemCreateManager::Instance()->CreateItemByPosition(TaskModel::RowOf(task)->taskIcon, {});
    for (int task : {kCoral, kFarther, kTwoRabbits})
        TaskModel::Instance().CreateTaskInfo(task);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    auto says = [](int task) { return Scene::Find("PrefabmainPanel/tasks")->At<Label>(ToText(task) + "/bar/text").GetText(); };
    // Three cases: one is wanted and one lies there, which gives the special text; one is wanted
    // and none lies there, "0/1"; two are wanted and one lies there, which puts "Make more:"
    // before the count.
    EXPECT_EQ(says(kCoral), Texts::Of(99800));
    EXPECT_EQ(says(kFarther), "0/1");
    EXPECT_EQ(says(kTwoRabbits), "Make more: 0/2");
    Enter();
    EXPECT_EQ(says(kTwoRabbits), "Make more: 0/2") << "the card is there before the rabbit";
    ItemCreateManager::Instance()->CreateItemByPosition("310", {});
    TaskModel::Instance().taskStateDic.Get(kFarther)->completeTime = 0;  // it lay there before the wish
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    EXPECT_EQ(says(kFarther), Texts::Of(99800));
    // Copied into a string of its own, because the field may leave the list of idle ones when the
    // new thing takes it.
    const std::string cell = GlobalManager::mainMapCtl().idleList.front()->localPos;
    ItemCreateManager::Instance()->CreateComposeEvent(ItemRows::GetItemInfoById("300"), ItemRows::GetItemInfoById("310"), {cell}, 1, 0);
    EXPECT_EQ(says(kFarther), "0/1") << "the new one only wants a worker";
}

TEST_F(MainUITest, TheGoalOfTheWishThatShowsGlows) {
    constexpr int kFarmhouse = 2050;  // of 420, which become 430, which become 440
    auto& board = *ItemCreateManager::Instance();
    auto lit = [&] {
        // A multiset, since it matters how many things of a kind are lit: three times "420" is not
        // the same as once.
        std::multiset<std::string> ids;
        for (Object* item : board.GetMergeable())
            if (item->Find("goalLight"))
                ids.insert(item->Get<BaseMoveCtl>()->Info()->itemId);
        return ids;
    };
    // Clears both families first, so that the counts below depend on nothing but the things made
    // here.
    for (const char* family : {"420", "430"})
        board.RemoveAllItemById(family);
    for (int i = 0; i < 3; ++i)
        board.CreateItemByPosition("420", {});
    TaskModel::Instance().CreateTaskInfo(kFarmhouse);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    Play(1.1f);
    EXPECT_EQ(lit(), (std::multiset<std::string>{"420", "420", "420"}));
    // Four of the nearer kind lie there, but three are enough for a merge, so three glow and the
    // fourth doesn't. The three of the farther kind go dark at the same time.
    for (int i = 0; i < 4; ++i)
        board.CreateItemByPosition("430", {});
    Play(1.1f);
    EXPECT_EQ(lit(), (std::multiset<std::string>{"430", "430", "430"})) << "three that are nearer to the goal";
    // With the fifth, all five of this kind glow, since a merge of five gives two.
    board.CreateItemByPosition("430", {});
    Play(1.1f);
    EXPECT_EQ(lit().size(), 5u) << "they make two";
    // Stands as the owner of the handler that follows and lives to the end of the test.
    Living somebody;
    BaseItem::marks.Add(&somebody, MapKind::Main, [](const BaseItem&, std::vector<std::string>& marks) { marks.push_back("fairytown/wanted"); });
    board.CreateItemByPosition("420", {});
    Play(1.1f);
    EXPECT_EQ(lit().size(), 1u) << "nobody merges what somebody waits for";
    TaskModel::Instance().RemoveTask(kFarmhouse);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    Play(1.1f);
    EXPECT_TRUE(lit().empty());
}

TEST_F(MainUITest, TheLessonsArrowStandsWhereTheWishIs) {
    constexpr int kMoreTrees = 9;  // the lesson
    auto& board = *ItemCreateManager::Instance();
    game.guidId = kMoreTrees;
    // Created after guidId was set, so the lesson's arrow is on the tree from the start. The rest
    // of the test asks whether it gives way and comes back.
    Object* tree = board.CreateItemByPosition("1270", {});
    ASSERT_TRUE(tree->Find("jianTou"));
    auto wish = [](int task, bool isThere) {
        isThere ? TaskModel::Instance().CreateTaskInfo(task) : TaskModel::Instance().RemoveTask(task);
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
        Play(1.1f);
    };
    for (auto [task, thing] : {std::pair(31510, "1510"), {2060, "1720"}}) {  // a mill, a chest
        SCOPED_TRACE(thing);
        // Removes others of its kind, so the arrow can't choose another one than the goal made
        // next.
        board.RemoveAllItemById(thing);
        Object* goal = board.CreateItemByPosition(thing, {});
        wish(task, true);
        EXPECT_TRUE(goal->Find("jianTou"));
        EXPECT_FALSE(tree->Find("jianTou"));
        wish(task, false);
        EXPECT_FALSE(goal->Find("jianTou"));
        EXPECT_TRUE(tree->Find("jianTou"));
    }
    wish(2060, true);
    EXPECT_FALSE(tree->Find("jianTou"));
    // The wish is still on the list here. It is enough that its thing has gone from the board for
    // the arrow to return to the tree.
    board.RemoveAllItemById("1720");
    Play(1.1f);
    EXPECT_TRUE(tree->Find("jianTou")) << "the chest has been opened";
}

TEST_F(MainUITest, NoBubbleLooksOutFromUnderAButton) {
    auto& board = *ItemCreateManager::Instance();
    auto item = board.GetMergeable().front()->Get<BaseItem>();
    item->ShowBubble("itemIcon/60");
    auto bubble = item->Owner().Find("ItemSceneTips/bubble");
    Object* camera = &View::Main()->Owner();
    auto alphaAt = [&](Vec3 place) {
        // Moves the camera so that the bubble comes to lie on the given place of the screen,
        // counting on the display to travel with the camera. With the bubble at (5, 2) and the
        // head box at (1, 4), the camera moves by (4, -2), which takes the head box to (5, 2),
        // where the bubble is. Given the camera's own position, it puts the bubble in the middle.
        camera->SetPosition(camera->Position() + bubble->Position() - place);
        Play(0.3f);
        return bubble->Alpha();
    };
    Play(1.1f);  // the display has slid in
    EXPECT_EQ(alphaAt(camera->Position()), 1);
    EXPECT_EQ(alphaAt(Scene::Find("PrefabmainPanel/headBox")->Position()), 0);
    // Between the counters: the upper edge is theirs.
    EXPECT_EQ(alphaAt(Scene::Find("PrefabmainPanel")->ToWorld({400, 320})), 0);
    item->ShowBubble("itemIcon/90");
    // Looked up again, because the second ShowBubble may have put another object in place of the
    // first.
    bubble = item->Owner().Find("ItemSceneTips/bubble");
    // The camera still stands where the counters cover the bubble. Checking after each single
    // frame catches a new bubble that starts out visible and fades only afterwards.
    for (int i = 0; i < 90; ++i) {
        Frames(1);
        ASSERT_EQ(bubble->Alpha(), 0) << "nor for a moment, in frame " << i;
    }
    EXPECT_EQ(alphaAt(camera->Position()), 1);
}

TEST_F(MainUITest, WhatAFieldHasReadyHidesNoWish) {
    const auto items = ItemCreateManager::Instance()->GetMergeable();
    const Object& wish = *Layouts::Create("ItemSceneTips", items[0])->Find("bubble");
    Object* ready = Layouts::Create("ItemReady", items[1]);
    View::Main()->Owner().SetPosition(wish.Position());
    for (float aside : {0.f, 1.2f}) {
        ready->SetPosition(wish.Position() + Vec3(aside, 0));
        Play(1.5f);
        // At a distance of 0 the sign of what is ready must be gone, at 1.2 it must be fully
        // there: the bool is compared as 0 or 1. The wish stays visible in both rounds, and a tap
        // at its place reaches its own item.
        EXPECT_EQ(ready->Find("bubble")->Alpha(), aside > 0);
        EXPECT_EQ(Collider::Topmost(wish.Position())->Owner().Parent(), items[0]);
        EXPECT_EQ(wish.Alpha(), 1);
    }
}

TEST_F(MainUITest, ClocksGiveWayToWhatIsSooner) {
    auto* item = ItemCreateManager::Instance()->GetMergeable().front();
    View::Main()->Owner().SetPosition(item->Position());
    auto clockAt = [&](float x, int left) {
        Object* clock = Layouts::Create("CountTime", item);
        clock->SetLocalPosition({x, 1.3f});
        clock->Get<MapClock>()->left = left;
        clock->Find("cost")->SetActive(true);
        return clock;
    };
    Object* clocks[]{clockAt(0, 300), clockAt(0.5f, 60), clockAt(1, 200), clockAt(3, 900)};
    // Writes one sign for each clock: '-' for hidden, 'x' for shown without its price, '$' for
    // shown with it.
    auto seen = [&] {
        std::string seen;
        for (Object* clock : clocks)
            seen += !clock->Find("view")->Shown() ? '-' : clock->Find("cost")->Alpha() > 0 ? '$' : 'x';
        return seen;
    };
    Play(1.1f);
    // The second clock has 60 seconds left and hides its neighbours with 300 and 200. The fourth
    // has the longest time of all, 900, but stands far enough to the right to be left alone.
    EXPECT_EQ(seen(), "-$-$");
    // The step from one field to its neighbour. Clocks of neighbouring fields have room for the
    // times but not for the prices.
    Vec3 side = Grid::Centre({1, 0}) - Grid::Centre({0, 0});
    for (float i : {0, 1, 2})
        clocks[int(i)]->SetLocalPosition(side * i + Vec3(0, 1.3f));
    Play(1.1f);
    EXPECT_EQ(seen(), "$xx$") << "those of fields side by side lose their prices first";
    clocks[1]->Find("view/free")->SetActive(true);
    Play(1.1f);
    EXPECT_EQ(seen(), "-xx$") << "the one below would cover what is free now";
    clocks[1]->Find("view/free")->SetActive(false);
    // i has to be a float: i / 2 gives 0, 0.5 and 1, while whole numbers would give 0, 0 and 1.
    for (float i : {0, 1, 2})
        clocks[int(i)]->SetLocalPosition({i / 2, 1.3f});
    View::Main()->SetSize(7.5f);
    // Two frames are enough here: prices go as soon as the view changes in size, without the wait
    // of a second that the other steps have.
    Frames(2);
    EXPECT_EQ(seen(), "-x-x");
    // 59 is now less than the neighbour's 60, but the clock that shows keeps its place. Otherwise
    // two clocks close in time could swap back and forth.
    clocks[0]->Get<MapClock>()->left = 59;
    Play(1.1f);
    EXPECT_EQ(seen(), "-x-x") << "they take no turns";
    clocks[1]->Destroy();
    // The destroyed clock must not be asked again, so its slot takes the fourth one. From here on
    // the second and the fourth sign of the string speak of the same clock.
    clocks[1] = clocks[3];
    Play(1.1f);
    // With its neighbour gone, the first clock, 59 seconds, wins over the third with 200.
    EXPECT_EQ(seen(), "xx-x");
    Layouts::Create("FellingProgress", item)->SetPosition(clocks[0]->Position());
    Play(1.1f);
    EXPECT_EQ(seen(), "xx-x") << "a bar may lie below them";
    // The bubble takes the place of the first clock, and the third, which that one had kept down,
    // comes up in its stead.
    Layouts::Create("ItemSceneTips", item);
    Play(1.1f);
    EXPECT_EQ(seen(), "-xxx") << "a bubble is there";
    View::Main()->SetSize(View::normalSize);
    Frames(2);
    EXPECT_EQ(seen(), "-$$$") << "also when one looks closely";
    EXPECT_EQ(clocks[3]->Alpha(), 1);
    // Puts the camera lower by 0.42 of the visible height, so the clock lies that far above the
    // middle. The edge is at 0.5, which makes this the strip of the counters.
    View::Main()->Owner().SetPosition(clocks[3]->Position() - Vec3(0, 0.42f * View::ShownNow().h));
    Play(0.3f);
    EXPECT_EQ(clocks[3]->Alpha(), 0) << "it would lie among the counters";
    // Takes the shovel up and puts it away again. Putting it away must not light up a clock that
    // was hidden for another reason before.
    for (int held : {1, 2})
        EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, held);
    Play(0.3f);
    EXPECT_EQ(clocks[3]->Alpha(), 0) << "the shovel has only hidden what was seen";
    View::Main()->Owner().SetPosition(clocks[3]->Position());
    Play(0.3f);
    EXPECT_EQ(clocks[3]->Alpha(), 1);
    Scene::Find("PrefabmainPanel")->SetLocalScale(0);
    Play(0.3f);
    EXPECT_EQ(clocks[3]->Alpha(), 0) << "something special is chosen, alone on the screen";
}

// Half a time is a wrong one, and one that hides its own thing tells nothing.
TEST_F(MainUITest, NoClockHangsHalfBehindAFaceNorBeforeItsOwnThing) {
    auto& board = *ItemCreateManager::Instance();
    Object* item = board.CreateItemByPosition("10721", {});
    Object* friendThere = Layouts::Create("friend", item->Parent());  // who came as a player's friend would begin to tell a story
    Play(2);
    const Object& clock = *item->Find("LimitTime/view");
    Object& badge = *Layouts::Create("ItemBadge", item);
    badge.SetLocalPosition({0, -1.5f});
    // The offset of the friend's feet from the item, and whether the clock still finds room: right
    // in front of it no, a step to the side or far below yes.
    for (const auto& [feet, hasRoom] : {std::pair(Vec2(0, -1.2f), false), {Vec2(0.3f, -1.6f), true}, {Vec2(0, -3), true}}) {
        item->At<MapClock>("LimitTime").leaves = false;
        friendThere->SetPosition(item->Position() + Vec3(feet));
        Play(2.4f);
        EXPECT_EQ(clock.Shown(), hasRoom) << feet.y;
        EXPECT_EQ(badge.Alpha() > 0, hasRoom) << feet.y << ": what hangs below it goes with it";
        if (!hasRoom)
            continue;
        // Named after the offset: -1.6 gives "face16", -3 gives "face30".
        TakePicture("face" + ToText(int(-10 * feet.y)));
        // half is half the clock's size in the world, scale included. The face is taken to be 0.9
        // above the position of the object that carries BeforeClocks.
        const Vec2 half = clock.Size() * clock.WorldScale() * 0.5f, face = friendThere->GetDown<BeforeClocks>()->Owner().Position().XY() + Vec2(0, 0.9f);
        const Vec2 away = clock.Position().XY() - face;
        // Two boxes are apart as soon as they are apart along one axis, hence the "or": either
        // half the clock's width plus 0.25 across, or half its height plus 0.29 up or down.
        EXPECT_TRUE(std::abs(away.x) >= half.x + 0.25f || std::abs(away.y) >= half.y + 0.29f) << feet.y;
    }
    // Checked after the last round, in which the friend stands 3 below and is out of the way: the
    // clock hangs 0.42 below the item's position.
    EXPECT_NEAR(clock.Position().y, item->Position().y - 0.42f, 0.01f) << "it hangs in its place when nobody stands there";
}

TEST_F(MainUITest, WhatLeavesAlwaysSaysWhen) {
    auto& board = *ItemCreateManager::Instance();
    Object* item = board.CreateItemByPosition("10721", {});
    Object* before = board.CreateItemByPosition("60", {});
    View::Main()->Owner().SetPosition(Vec3(item->Position().XY()));
    Play(2);
    const Object& clock = *item->Find("LimitTime/view");
    // Remembered before anything covers the clock, because the clock moves and the bubble has to
    // be put on its first place again later.
    const float foot = clock.Position().y;
    Object& wish = *Layouts::Create("ItemSceneTips", before);
    for (bool isHidden : {true, false}) {
        // First the bubble lies on the clock's usual place and the clock has to move above the
        // item. Then the bubble goes 3 to the side, and the clock has to come down again.
        wish.SetPosition(isHidden ? Vec3(item->Position().x, foot) : item->Position() + Vec3(3, 1));
        Play(2.2f);
        EXPECT_TRUE(clock.Shown());
        EXPECT_GT(wish.ChildAt(0)->Alpha(), 0) << "no bubble gives way";
        EXPECT_EQ(clock.Position().y > item->Position().y, isHidden);
        TakePicture(isHidden ? "clock-over-head" : "clock-at-foot");
    }
    wish.SetPosition(Vec3(item->Position().x, foot));
    Object& other = *Layouts::Create("ItemSceneTips", before);
    // With the foot and the place above the item both taken, the clock has to go higher still,
    // above this second bubble.
    other.SetPosition(item->Position() + Vec3(0, 0.3f));
    Play(2.2f);
    // The height of a sign's edge, -1 for the lower and 1 for the upper one, with the position as
    // its middle. A sign at y = 2 with height 1 and scale 0.5 has its edges at 1.75 and 2.25.
    auto edge = [](const Object& sign, float side) { return sign.Position().y + side * sign.Size().y * sign.WorldScale().y / 2; };
    EXPECT_TRUE(clock.Shown());
    EXPECT_GE(edge(clock, -1), edge(*other.ChildAt(0), 1) - 0.01f) << "no bubble covers its time";
    TakePicture("clock-over-wish");
    other.Destroy();
    wish.SetPosition(item->Position() + Vec3(3, 1));
    Play(2.2f);
    // The line is read with no frame after Show, so it and the clock have to name the same
    // remaining time.
    Scene::Find<ItemInfoBar>()->Show(*item->Get<BaseItem>());
    const std::string line = Scene::Find("PrefabmainPanel/itemInfo")->At<Label>("hint").GetText();
    EXPECT_NE(line.find("Time left: " + clock.At<Label>("text").GetText()), std::string::npos) << line;
    TakePicture("time-left");
}

// Over free ground, too: who sees "Free" below a thing taps there.
TEST_F(MainUITest, WhatHangsBelowAThingAnswersForIt) {
    Object* item = ItemCreateManager::Instance()->CreateItemByPosition("10721", {});
    View::Main()->Owner().SetPosition(Vec3(item->Position().XY()));
    Play(2);
    for (const char* sign : {"LimitTime/view", "ItemBadge/plate"}) {
        ASSERT_TRUE(item->Find(sign)->Shown()) << sign;
        const Object& face = *item->Find(sign);
        // Aims near a corner of the sign: 0.4 of the width and 0.3 of the height from its middle
        // are still inside, since the edges lie at 0.5, but are no longer over the thing itself.
        Tap(face.ToWorld({0.4f * face.Size().x, -0.3f * face.Size().y}));
        EXPECT_TRUE(ItemPanel::IsOpen(item)) << sign;
        // Closes the panel before the next sign is tried, so that the second tap has to open it by
        // itself.
        ItemPanel::CloseAny();
        Play(1);
    }
}

TEST_F(MainUITest, WhatTakesDaysHidesNoWishOfTheHour) {
    constexpr int kFountain = 30390, kClock = 30490, kBakery = 30590, kPalace = 5160, kCloud = 7040;
    player().playerLevel = 8;
    game.playInfo.Save();
    for (int task : {kPalace, kFountain, kClock, kBakery})
        TaskModel::Instance().CreateTaskInfo(task);
    Enter();
    TaskModel::Instance().CreateTaskInfo(kCloud);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    const auto& cards = Scene::Find("PrefabmainPanel/tasks")->Children();
    // The wish handed out last stands first. Behind it comes the palace, and the three others have
    // to queue after that.
    EXPECT_EQ(cards.at(0)->Name(), ToText(kCloud));
    EXPECT_EQ(cards.at(1)->Name(), ToText(kPalace));
}

TEST_F(MainUITest, TheCounterOfIdleWorkersLeadsToWhatWaitsForThem) {
    auto& board = *ItemCreateManager::Instance();
    auto click = [] {
        Scene::Find("PrefabmainPanel")->Send("ClickWorkers");
        Play(0.5f);
    };
    // Takes away the trees that the map came with, so the arrow can go only to those made below.
    for (Object* tree : board.GetItemListByKindType(ItemInfo::Felling))
        tree->Send("DestroyItem");
    Object* full = board.CreateItemByPosition("1250", {});
    // Sends a worker to this tree and lets a minute pass, after which it offers no work for the
    // time being. Only the second tree is left to point at.
    full->Get<FellingItem>()->ClickCaiJi();
    Clock::Shift(60);
    Play(4);
    Object* tree = board.CreateItemByPosition("1260", {});
    click();
    EXPECT_TRUE(tree->Find("jianTou"));
    EXPECT_FALSE(full->Find("jianTou")) << "nobody can work there yet";
    Object* statue = board.CreateItemByPosition("390", {});
    // A statue that waits to be built comes before the tree, which could still be felled and still
    // stands there.
    StatueModel::Instance().GetStateInfoByType("390")->state = StatueStateInfo::WAITCREATE;
    click();
    EXPECT_TRUE(statue->Find("jianTou"));
}

TEST_F(MainUITest, AWishThatWaitsForALevelStandsLastUntilThen) {
    constexpr int kFarmhouse = 2050, kFountain = 30390, kPinwheel = 2134, kCoral = 5110;  // the last two from level 9 and 8 on
    auto top = [] { return ToInt(Scene::Find("PrefabmainPanel/tasks")->Children().front()->Name()); };
    auto isLast = [](int task) { return Scene::Find("PrefabmainPanel/tasks")->Children().back()->Name() == ToText(task); };
    // Hands out a wish as the game does and gives the cards two frames to find their order.
    auto hand = [](int task) {
        TaskModel::Instance().CreateTaskInfo(task);
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
        Frames(2);
    };
    auto rise = [](int level) {
        player().playerLevel = level;
        EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    };
    for (int task : {kFarmhouse, kFountain, kCoral})
        hand(task);
    // The coral needs level 8, but a wish that is new stands on top once, whatever level it waits
    // for. When the pinwheel follows, the coral is no longer the new one and goes to the end.
    EXPECT_EQ(top(), kCoral) << "it is new";
    hand(kPinwheel);
    EXPECT_EQ(top(), kPinwheel);
    EXPECT_TRUE(isLast(kCoral));
    game.playInfo.Save();
    Enter();
    // After another start neither is new, so both wait at the bottom and the farmhouse leads.
    EXPECT_EQ(top(), kFarmhouse) << "both have been seen";
    EventManager::dispatchEvent(EventType::UPDATETASKEVENT, TaskModel::Instance().taskStateDic.Get(kFountain));
    // Level 7 opens neither wish. The fountain, which has just moved, keeps the top place.
    rise(7);
    EXPECT_EQ(top(), kFountain) << "one follows it, and nothing has waited for this level";
    // Level 8 opens the coral, which comes up, while the pinwheel with its level 9 goes on waiting
    // at the end.
    rise(8);
    EXPECT_EQ(top(), kCoral);
    EXPECT_TRUE(isLast(kPinwheel));
}

// Another map, as its room adds it.
static bool s_mapIsNear = false;
// Added once, before main runs, and so present in the whole test program. The lambda reads
// s_mapIsNear each time it is asked, which lets a test switch the map on, and with false it counts
// as not there.
static const bool s_map = ZooJumpPanel::Add({"zooEnter", 21, ZooJumpPanel::Zoo, [] { return s_mapIsNear; }});

TEST_F(MainUITest, ANewMapIsOnAButtonAwayAndShown) {
    EXPECT_FALSE(Shows("gongnengList/fudao")) << "there is nowhere to go";
    s_mapIsNear = true;
    player().playerLevel = 8;
    SideButtons::Update();
    Play(2);
    Scene::Find("PrefabmainPanel")->At<Button>("gongnengList/fudao").Click();
    Play(1);
    TakePicture("travel-locked");
    auto zoo = Scene::Find("ZooJumpPanel")->Find("view/maps/content/zoo");
    ASSERT_TRUE(zoo);
    EXPECT_FALSE(zoo->Find("go")->Shown());
    zoo->At<Button>("learn").Click();
    Play(1);
    TakePicture("travel-learn");
    // The player has level 8 and the map opens with 9, so the card has no "go" but leads to the
    // page that names the level.
    EXPECT_EQ(Scene::Find("SceneLearnDlg/view/level/num")->Get<Label>()->GetText(), "9");
    for (const char* dialog : {"SceneLearnDlg", "ZooJumpPanel"})
        Scene::Find(dialog)->Destroy();
    Play(0.1f);
    player().playerLevel = 9;
    Scene::Load("MainScene");
    Play(1);
    Stories::Ended(2310);
    Play(3);
    // A few seconds after the arrival, and without a touch, the hint has to stay away, although
    // the level is reached and the story has ended.
    EXPECT_FALSE(Scene::Find("zooMask")) << "nobody who has just come is led away";
    Tap(View::ShownNow().Centre());
    // Counted from the tap: the hint waits for a long quiet time after the last touch.
    Play(28);
    EXPECT_TRUE(Scene::Find("zooMask"));
    TakePicture("travel-guide");
    Tap(Scene::Find("PrefabmainPanel/gongnengList/fudao")->Position());
    Play(1.5f);
    TakePicture("travel-open");
    EXPECT_TRUE(Scene::Find("ZooJumpPanel")->Find("view/maps/content/zoo/go")->Shown());
    EXPECT_TRUE(Scene::Find("ZooJumpPanel/zooMask")) << "and on to the new card";
    Tap(Scene::Find("ZooJumpPanel/view/close")->Position());
    Play(1);
    EXPECT_FALSE(Scene::Find("ZooJumpPanel")) << "nobody has to go there now";
    EXPECT_FALSE(Scene::Find("zooMask"));
    // The flag is shared by the whole test program, so it has to be false again for the tests that
    // expect no other map.
    s_mapIsNear = false;
}

TEST_F(MainUITest, WhoWantsToPlayOnEndsTheHintThatLeadsToAnotherMap) {
    s_mapIsNear = true;
    player().playerLevel = 9;
    SideButtons::Update();
    // Here the tap and the quiet time come before the story ends, so the hint appears within the
    // five seconds after it.
    Tap(View::ShownNow().Centre());
    Play(26);
    Stories::Ended(2310);
    Play(5);
    ASSERT_TRUE(Scene::Find("zooMask"));
    // A tap in the middle of the view and not on the button that the hint points at. It must end
    // the hint, and 15 seconds later neither the mask nor the other map's page may be there.
    Tap(View::ShownNow().Centre());
    Play(15);
    EXPECT_FALSE(Scene::Find("ZooJumpPanel"));
    EXPECT_FALSE(Scene::Find("zooMask")) << "and it stays away";
    s_mapIsNear = false;
}

TEST_F(MainUITest, WhoWantsToPlayOnEndsTheHintToTheFirstFrame) {
    Tap(View::ShownNow().Centre());
    HeadModel::Instance().AddHeadKuangToList(10);
    Play(60);
    ASSERT_TRUE(Scene::Find("headMask"));
    Tap(View::ShownNow().Centre());
    Play(15);
    // Asks more than whether the mask object is gone: nothing may count as covering the map, or
    // the dialogs that wait would stay in the queue.
    EXPECT_FALSE(PopupQueue::MapCovered());
}

TEST_F(MainUITest, AnExtraWorkerStaysForItsTimeAndNobodyWorksOnNothing) {
    game.playInfoCtl.AddOpenFun(PlayInfo::WorkerBox);
    // 604800 seconds are seven days.
    game.playInfoCtl.AddExtraWorker(604800);
    player().workers[0]->state = 1;
    // A worker is saved as busy at a place where there is nothing. After the start the counter
    // must show 3/3, so he has been set free and the extra one is counted.
    player().workers[0]->position = "99,99,0";
    game.playInfo.Save();
    Enter();
    Play(2.5f);
    EXPECT_EQ(TextOf("workbox/num"), "3/3");
    EXPECT_TRUE(Shows("workbox/time"));
    TakePicture("extraworker");
    // One second more than the worker was hired for. The counter falls back to 2/2 and the time
    // beside it goes.
    Clock::Shift(604801);
    Play(2.1f);
    EXPECT_EQ(TextOf("workbox/num"), "2/2");
    EXPECT_FALSE(Shows("workbox/time"));
}

TEST_F(MainUITest, ArrowsPointAtWhatIsNew) {
    // Looked up afresh at each call, since the arrow is destroyed and another one made in the
    // course of the test.
    auto arrow = [] { return Scene::Find("Canvas/buttonArrow"); };
    player().playerLevel = 5;
    game.playInfoCtl.AddOpenFun(3);
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    Play(1);
    ASSERT_TRUE(arrow());
    EXPECT_NEAR(arrow()->Position().x, Scene::Find("PrefabmainPanel/gongnengList/tujian")->Position().x, 0.01f);
    Play(5);
    EXPECT_FALSE(arrow());
    player().playerLevel = 8;
    game.playInfoCtl.AddOpenFun(5);
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    Play(1);
    ASSERT_TRUE(arrow()) << "another worker can be hired";
    EXPECT_NEAR(arrow()->Position().x, Scene::Find("PrefabmainPanel/workbox")->Position().x, 0.01f);
    TakePicture("workers");
    // Lets the arrow go before the tips are tried.
    Play(10);
    // Twice, because the hint must be able to come again after it has gone. It lasts more than 1
    // second and is gone after 3.5.
    for (int time : {1, 2}) {
        EventManager::dispatchEvent(EventType::SHOWTILITIPS);
        EXPECT_TRUE(Shows("tiliTips")) << time;
        Play(1);
        TakePicture("tilitips");
        Play(2.5f);
        EXPECT_FALSE(Shows("tiliTips")) << time;
    }
}

TEST_F(MainUITest, TheFaceLeadsToTheAvatars) {
    Scene::Find("headBox")->Get<Button>()->Click();
    EXPECT_EQ(Scene::Find("touxiang/view/arrowui"), nullptr);
    Scene::Find("touxiang")->Destroy();
    Play(0.1f);
    // The same page, opened by an event and not by the face, has an arrow on it. This is what
    // tells the way from a task apart from the player's own click.
    EventManager::dispatchEvent(EventType::CLICKOPENHEADEVENT, 26);
    EXPECT_NE(Scene::Find("touxiang/view/arrowui"), nullptr) << "a task sends the player there";
}

TEST_F(MainUITest, AFirstFrameIsWornAfterThreeTaps) {
    // The new frame has to be there before the quiet time begins with the tap, after which the
    // hint comes by itself.
    HeadModel::Instance().AddHeadKuangToList(10);
    Tap(View::ShownNow().Centre());
    Play(35);
    ASSERT_TRUE(Scene::Find("headMask"));
    TakePicture("head-guide");
    Tap(Scene::Find("headBox")->Position());
    Play(1.5f);
    auto avatars = Scene::Find("touxiang");
    ASSERT_TRUE(avatars);
    EXPECT_FALSE(Scene::Find("headMask"));
    Tap(avatars->Find("view/tabs/btn2")->Position());
    Play(1);
    // The second entry of the page is the frame that was just given, as usedHKId shows after the
    // tap.
    Tap(avatars->Find("view/panel2/content")->ChildAt(1)->Position());
    EXPECT_EQ(HeadModel::Instance().stateInfo->usedHKId, 10);
    avatars->Destroy();
    Play(3);
    EXPECT_FALSE(Scene::Find("headMask")) << "nobody is led there twice";
}

// A slip in the table is mended by the next update. What was learnt until then is kept as it is.
TEST_F(MainUITest, ALevelWhoseNeedNobodyKnewKeepsItsExperience) {
    constexpr int kLearnt = 205;
    auto level = GameModelManager::Instance().GetLevelUpInfo(8);
    // Changes the row of the table itself and keeps the old value. It has to be put back, for this
    // test and for those that read the table later.
    const int need = std::exchange(level->needExp, 0);
    player().playerLevel = 7;
    player().curExp = GameModelManager::Instance().GetLevelUpInfo(7)->needExp;
    Object* dialog = DialogManager::Open("LevelDialog", "");
    Play(1);
    // The level rises when the dialog is confirmed. At that moment the need for level 8 is 0, as
    // in a table with the slip.
    dialog->Send("ClickBtnEvent");
    ASSERT_EQ(player().playerLevel, 8);
    player().curExp = kLearnt;
    // Saved while the need is still 0 and read after it has been put back, which is the order of a
    // game that gets a newer table.
    game.playInfo.Save();
    level->needExp = need;
    // Read twice: what is put right at the first reading must not be changed again by the second.
    for (int start = 0; start < 2; ++start) {
        game.playInfo.Read();
        EXPECT_EQ(player().curExp, kLearnt);
    }
}

// Enough for two levels at once: each is celebrated by itself.
TEST_F(MainUITest, LevelsAreTakenOneAfterAnother) {
    auto& levels = GameModelManager::Instance();
    // The experience for level 1 and level 2 together, so that two rises are due and nothing is
    // left over at the end.
    int need = levels.GetLevelUpInfo(1)->needExp + levels.GetLevelUpInfo(2)->needExp;
    player().curExp += need;
    game.playInfoCtl.AddExp(need);
    for (int level : {2, 3}) {
        Play(2);
        auto dialog = Scene::Find("LevelDialog");
        ASSERT_NE(dialog, nullptr) << level;
        dialog->Send("ClickBtnEvent");
        // The second click on the same dialog must not count: the level is compared with exactly 2
        // and then exactly 3.
        dialog->Send("ClickBtnEvent");
        EXPECT_EQ(player().playerLevel, level);
    }
    Play(3);
    EXPECT_EQ(Scene::Find("LevelDialog"), nullptr);
    EXPECT_EQ(player().curExp, 0);
}

TEST_F(MainUITest, EveryCounterTellsHowToGetMore) {
    game.playInfoCtl.AddOpenFun(5);
    for (auto [path, shop] : {std::pair{"goldBox", "DialogShop"}, {"zuanshi", "DiamondShopDialog"}}) {
        Scene::Find("PrefabmainPanel")->At<Button>(path).Click();
        ASSERT_TRUE(DialogManager::IsOpen(shop));
        // Closed the way a player closes it, and a second is left for it to go before the next
        // counter is clicked.
        PartOf<BaseDialog>(Scene::Find(shop))->CloseAction();
        Play(1);
    }
    for (const char* path : {"tilibox", "powBox", "workbox"}) {
        Scene::Find("PrefabmainPanel")->At<Button>(path).Click();
        EXPECT_NE(Scene::Find("PrefabUITips"), nullptr) << path;
        // The tip must be gone before the next counter is tried, or the next round would find the
        // old one.
        Play(3);
        EXPECT_EQ(Scene::Find("PrefabUITips"), nullptr);
    }
}

TEST_F(MainUITest, WhatHappenedWhileTheGameWasLoadingIsToldWhenNothingCoversTheMap) {
    constexpr int kHasCome = 95902;
    auto tip = [] { return Scene::Find("PrefabUITips") != nullptr; };
    BaseDialog* shop = DialogManager::Open<BaseDialog>("DialogShop");
    PopupQueue::GreetAgain();  // to somebody who has played before
    // Asked for while the shop covers the map, so the text has to be kept. It comes once the shop
    // is closed and must not come a second time.
    Hooks::showTipInPlay(kHasCome);
    Play(3);
    EXPECT_FALSE(tip());
    shop->CloseAction();
    Play(2);
    EXPECT_TRUE(tip());
    Play(5);
    EXPECT_FALSE(tip()) << "once";
}

TEST_F(MainUITest, TheDisplayComesBackHoweverQuicklyItWasCoveredAgain) {
    auto display = Scene::Find("PrefabmainPanel");
    auto shop = [] { return DialogManager::Open<BaseDialog>("DialogShop"); };
    // Counted in frames, to catch the display early, halfway and late on its way out or back in.
    for (int pause : {3, 12, 25}) {
        shop()->CloseAction();
        Frames(pause);
        auto again = shop();
        Frames(pause);
        SetAside::Begin(*display);  // as stories do
        again->CloseAction();
        Play(1);
        // No dialog is open any more at this point, but the story still holds the display aside.
        // Closing a dialog must not bring it back on its own.
        EXPECT_EQ(display->Alpha(), 0);
        SetAside::End(*display);
        Frames(pause);
        shop()->CloseAction();
        Play(1);
        EXPECT_EQ(display->Alpha(), 1) << pause;
    }
}

TEST_F(MainUITest, WhatHidesTheCountersWaitsForTheLastCoin) {
    constexpr int kWithRecipes = 5;  // the level
    player().playerLevel = kWithRecipes + 1;
    player().openFunList.push_back(PlayInfo::Orders);
    struct Case {
        const char* dialog;
        DlgInfo asked;
    };
    for (const Case& c : {Case{"StroyDialogNew", {MainUI::kStory, 190}}, {"recipes", {Recipes::popup, kWithRecipes}}}) {
        SCOPED_TRACE(c.dialog);
        Play(2);
        // Sends coins flying before the dialog is asked for. After one second they are still on
        // their way and the dialog waits; two seconds later it has to be there.
        FlyingReward::FlyGoldItem(ItemIds::coins, {}, 50);
        // The request names level 5 while the player is already at 6. The page has to follow the
        // request, as the count of one recipe shows.
        Scene::Find<PopupQueue>()->AddDlgToList(c.asked);
        Play(1);
        ASSERT_TRUE(Scene::Find("Canvas/reward"));
        EXPECT_FALSE(Scene::Find(c.dialog));
        Play(2);
        ASSERT_TRUE(Scene::Find(c.dialog));
        if (auto recipes = Scene::Find("recipes/view/show")) {
            EXPECT_EQ(recipes->ChildCount(), 1) << "the next level, which has come meanwhile, has two";
        }
        Scene::Find(c.dialog)->Destroy();
    }
    // Asks for the recipes of both levels and returns how many the page shows, or 0 if no page
    // comes. It takes the page away again, so that the next call starts without one.
    auto shown = [] {
        PopupQueue::GreetAgain();
        for (int level : {kWithRecipes, kWithRecipes + 1})
            PopupQueue::AskFor({Recipes::popup, level});
        Play(2);
        auto page = Scene::Find("recipes");
        if (!page)
            return 0;
        TakePicture("recipes");
        const int count = page->Find("view/show")->ChildCount();
        page->Destroy();
        Play(2);
        EXPECT_FALSE(Scene::Find("recipes"));
        return count;
    };
    // One recipe of level 5 and two of level 6 on the same page.
    EXPECT_EQ(shown(), 3) << "levels that wait together share a screen";
    // The list is a copy, so meals below level 5 can be dropped from it. Its entries are pointers,
    // so a state set through them is seen by whoever shares the row.
    auto meals = TaskRows::GetOrderListByLevel(kWithRecipes + 1);
    std::erase_if(meals, [](const auto& meal) { return meal->level < kWithRecipes; });
    meals[0]->state = OrderInfo::inproduction;
    game.orderInfoList = {meals[0]};
    EXPECT_EQ(shown(), 2) << "one is cooked already";
    // Enters the three meals in the collection. With nothing new left to show, the page must not
    // open at all.
    for (const auto& meal : meals)
        game.updateTuJianReward(meal->iconId, 1, {});
    EXPECT_EQ(shown(), 0);
}

TEST_F(MainUITest, NobodySaysTheirFirstWordsAfterATaskOfTheirOwn) {
    constexpr int kFirstWords = 20, kThanks = 12140, kFirstTaskIsDone = 12150;
    auto isTold = [] {
        // Asks for the story and reports whether it opened. The story is taken away again without
        // being told to its end.
        Scene::Find<PopupQueue>()->AddDlgToList({MainUI::kStory, kFirstWords});
        Play(2);
        auto story = Scene::Find("StroyDialogNew");
        if (story)
            story->Destroy();
        return bool(story);
    };
    player().storyList.push_back(kThanks);
    EXPECT_TRUE(isTold());
    // One more story in the list makes the difference: after 12140 the first words may still come,
    // after 12150 they are dropped.
    player().storyList.push_back(kFirstTaskIsDone);
    EXPECT_FALSE(isTold());
}

TEST_F(MainUITest, SignsOnTheMapStepAsideWithTheDisplay) {
    auto display = Scene::Find("PrefabmainPanel");
    Object* lock = Layouts::Create("lock", Scene::Find("Grid"));
    Play(0.5f);
    EXPECT_EQ(lock->Alpha(), 1);
    SetAside::Begin(*display);
    Play(1);
    EXPECT_EQ(lock->Alpha(), 0) << "its button, too";
    SetAside::End(*display);
    Play(1);
    EXPECT_EQ(lock->Alpha(), 1);
}

// The map may lie in the dark meanwhile.
TEST_F(MainUITest, WhatIsWrittenBelowAThingStaysAwayAsLongAsAnythingHidesIt) {
    const Object& minutes = *ItemCreateManager::Instance()->CreateItemByPosition("2081", {})->Find("ItemBadge");
    auto display = Scene::Find("PrefabmainPanel");
    // 1 stands for the shovel being taken up, 2 for its being put away.
    auto hold = [](int held) { EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, held); };
    Play(1.5f);
    ASSERT_EQ(minutes.Alpha(), 1);
    hold(1);
    Play(2.2f);
    EXPECT_EQ(minutes.Alpha(), 0) << "the shovel is carried";
    display->SetLocalScale(0);
    Play(0.3f);
    // One reason to hide ends while the other still holds: the shovel is put away, but the display
    // has a scale of 0. The text may come back only when both have ended.
    hold(2);
    Play(2.2f);
    EXPECT_EQ(minutes.Alpha(), 0) << "the display is away";
    display->SetLocalScale(1);
    Play(0.3f);
    EXPECT_EQ(minutes.Alpha(), 1);
}

TEST_F(MainUITest, WhatIsTouchedWhileADialogLeavesHasItsLine) {
    auto dialog = DialogManager::Open<BaseDialog>("DialogDec");
    Play(1);
    Object* item = Scene::Find("itemParent")->ChildAt(0);
    Scene::Find<ItemInfoBar>()->Show(*item->Get<BaseItem>());
    // Two frames are enough for the line to start fading, and the check asks for less than full
    // visibility, not for 0.
    Frames(2);
    EXPECT_LT(Scene::Find("PrefabmainPanel")->Find("itemInfo")->Alpha(), 1) << "nobody reads it below a dialog";
    dialog->CloseAction();
    // The dialog is still leaving and the display still coming back when the item is touched
    // again. The line must end fully visible and not be drawn into the fading.
    Frames(2);
    Scene::Find<ItemInfoBar>()->Show(*item->Get<BaseItem>());
    Play(1);
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->Find("itemInfo")->Alpha(), 1);
    LookOn(9);
    Play(1);
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->Find("itemInfo")->Alpha(), 1) << "it was touched because Find has shown it";
}

TEST_F(MainUITest, GiftsAndNewsComeByThemselves) {
    auto news = std::make_shared<CummunityInfo>();
    // The end lies 1000 seconds after the noon from which the tests count, so the news is still
    // valid.
    news->end = kNoon + 1000;
    CommondInfo::cummunityInfos = {news};
    auto& queue = *Scene::Find<PopupQueue>();
    EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, true);
    Play(4);
    // The news is in the queue and stays there as long as the cover is up. AddDlgToList isn't
    // called for it, so the map has asked for it by itself.
    EXPECT_TRUE(queue.IsInDlg(Letterbox::kNews, 0)) << "not while the screen is covered";
    EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, false);
    CommondInfo::cummunityInfos.clear();
    int coins = player().gold;
    // These coins are booked with the player and shown at once: both values are 50 higher.
    EventManager::dispatchEvent(EventType::ADDSCENEGOLDEVENT, std::pair(2015, 50));
    EXPECT_EQ(player().gold, coins + 50);
    queue.AddDlgToList({.dlgId = MainUI::kRewards, .itemReawrds = {{2015, 20}}});
    Play(3);
    EXPECT_NE(Scene::Find("NewGetRewardDlg"), nullptr);
    EXPECT_EQ(player().gold, coins + 70);
    // The 20 coins of the parcel belong to the player when the dialog opens, 50 + 20 = 70, while
    // the counter stays at 50 until they have flown there.
    EXPECT_EQ(game.UIInfo.gold, coins + 50) << "the parcel's coins fly when it closes";
}

TEST_F(MainUITest, NewsWaitUntilTheRestHasBeenSeen) {
    auto news = std::make_shared<CummunityInfo>();
    news->end = kNoon + 1000;
    CommondInfo::cummunityInfos = {news};
    auto& queue = *Scene::Find<PopupQueue>();
    queue.AddDlgToList({.dlgId = MainUI::kRewards, .itemReawrds = {{2015, 20}}});
    Play(4);
    ASSERT_NE(Scene::Find("NewGetRewardDlg"), nullptr);
    Scene::Find("NewGetRewardDlg")->Get<BaseDialog>()->CloseAction();
    // The parcel is closed, but the news hasn't been shown yet. That happens within the five
    // seconds after the event.
    EXPECT_FALSE(player().alreadyOpenCummunity);
    EventManager::dispatchEvent(EventType::UPDATEACTIVITYEVENT);
    Play(5);
    EXPECT_TRUE(player().alreadyOpenCummunity);
    CommondInfo::cummunityInfos.clear();
}

TEST_F(MainUITest, AShortVisitIsEnoughForAnInvitation) {
    player().playerLevel = 10;
    game.playInfo.Save();
    Enter();
    auto& queue = *Scene::Find<PopupQueue>();
    queue.AddDlgToList({.dlgId = MainUI::kRewards, .itemReawrds = {{2015, 20}}}, PopupQueue::kOver);
    Play(4);
    ASSERT_TRUE(Scene::Find("NewGetRewardDlg"));
    // The invitation has to wait while the parcel is open.
    EXPECT_FALSE(Scene::Find("FollowPanel"));
    Scene::Find("NewGetRewardDlg")->Get<BaseDialog>()->CloseAction();
    Play(1);
    Tap(View::ShownNow().Centre());
    // After the parcel has been closed and the map touched, a quiet time has to pass before the
    // invitation comes.
    Play(40);
    ASSERT_TRUE(Scene::Find("FollowPanel"));
    Scene::Find("FollowPanel")->Destroy();
    game.followData->AddFollowed(FollowType::FB);
    // Asked for outright this time. A single page that is followed is enough for the request to be
    // dropped.
    queue.AddDlgToList({Letterbox::kFollow, 2});
    Play(2);
    EXPECT_FALSE(Scene::Find("FollowPanel")) << "they follow it already";
}

TEST_F(MainUITest, ANewerBuildIsOfferedOnce) {
    struct Case {
        const char *first, *second;
        int newer;
    };
    // The parts are compared as numbers and a part that isn't there counts as 0: "1.4.10" is newer
    // than "1.4.9", where a comparison of letters would say the opposite, and "1.4" equals
    // "1.4.0".
    for (const Case& c : {Case{"2.0", "1.9.9", 1}, Case{"1.4.10", "1.4.9", 1}, Case{"1.4", "1.4.0", 0}, Case{"1.4", "1.4.1", -1}})
        EXPECT_EQ(BaseMainUI::compareVersion(c.first, c.second), c.newer) << c.first << " " << c.second;

    struct Phone : Device {
        std::string Call(const std::string& method, const Texts&) override {
            // Counts how often the game asks for its version. The answer is empty, for the real
            // one comes later through Answer.
            asked += method == "getVerName";
            return "";
        }
        void Report(const std::string&, const Pairs&) override {}
        void Step() override {}
        using Device::Answer;
        int asked = 0;
    };
    auto own = std::make_unique<Phone>();
    // The reference is taken before the ownership moves to Device::Use. It must not be used after
    // Device::Use(nullptr).
    Phone& phone = *own;
    Device::Use(std::move(own));
    AdManager::Listen();
    Platfrom& platform = Platfrom::Instance();
    platform.needupdate = 1;
    platform.serverVersion = "1.5";
    EventManager::dispatchEvent(EventType::SHOWVERSIONPANEL);
    // The device has the same version as the server, so nothing is offered. With 1.4.4 against 1.5
    // the dialog comes.
    phone.Answer("VersionLocal", "1.5");
    EXPECT_EQ(Scene::Find("VersionDialog"), nullptr);
    EventManager::dispatchEvent(EventType::SHOWVERSIONPANEL);
    phone.Answer("VersionLocal", "1.4.4");
    EXPECT_NE(Scene::Find("VersionDialog"), nullptr);
    EventManager::dispatchEvent(EventType::SHOWVERSIONPANEL);
    // The event was sent three times, but the device was asked twice: after the offer the third
    // event leads to no further question.
    EXPECT_EQ(phone.asked, 2);
    Device::Use(nullptr);
    // Puts a fresh object in place of the shared one, so that needupdate and serverVersion don't
    // reach later tests.
    platform = Platfrom();
}

TEST_F(MainUITest, TheScreenIsCoveredWhileTheGameWaits) {
    EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, true);
    EXPECT_NE(Scene::Find("Canvas/topMask/ani"), nullptr);
    EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, false);
    EXPECT_EQ(Scene::Find("Canvas/topMask"), nullptr);
    EventManager::dispatchEvent(EventType::SHOWTOPMASKEVENT, true);
    // A way out appears after a long wait. The button is looked for after 21 seconds and has to
    // take the cover away by itself, with no event to end it.
    Play(21);
    Scene::Find("Canvas/topMask/leave")->Get<Button>()->Click();
    EXPECT_EQ(Scene::Find("Canvas/topMask"), nullptr) << "nothing has answered";
}

// Gives the rectangle of each visual in the part, in the world's measure. Two opposite corners are
// enough, as the parts stand upright: corners (1, 2) and (4, 3) give x 1, y 2, width 3, height 1.
// A part without visuals gives no boxes.
static std::vector<Rect> BoxesOf(const Object& part) {
    std::vector<Rect> boxes;
    for (const Visual* visual : part.AllDown<Visual>()) {
        Vec3 corners[4];
        visual->Owner().Corners(corners);
        boxes.push_back({corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y});
    }
    return boxes;
}

// Compares the visuals one by one and not the outlines of the whole parts, so empty space between
// the pieces of a part may overlap another. If one of them has no visuals, they don't touch.
static bool Touch(const Object& a, const Object& b) {
    std::vector<Rect> others = BoxesOf(b);
    return std::ranges::any_of(BoxesOf(a), [&](const Rect& own) {
        return std::ranges::any_of(others, [&](const Rect& other) { return own.Touches(other); });
    });
}

// The rows of buttons and the task bar count for what stands in them. What is folded away lies at its handle.
static void AddParts(const Object& of, std::vector<Object*>& parts) {
    for (Object* part : of.Children()) {
        // Hidden parts and those folded away to a scale of 0 take no room and would be reported as
        // covering their handle.
        if (!part->Shown() || part->LocalScale().x == 0)
            continue;
        // A row or an object without a size is no part by itself: its children are taken instead,
        // down to the first that has a size and no Arrange.
        if (part->Get<Arrange>() || part->Size() == Vec2())
            AddParts(*part, parts);
        else
            parts.push_back(part);
    }
}

static std::vector<Object*> PartsOf(const Object& display) {
    std::vector<Object*> parts;
    AddParts(display, parts);
    return parts;
}

// As late in the game as can be: events, offers and boosts at once.
static void AddManyButtons() {
    constexpr const char* kLooks[] = {"skin/round_gold", "skin/round_blue", "skin/round_violet", "skin/round_green"};
    struct Row {
        const char* path;
        int count;
    };
    // 14 + 20 + 20 = 54 buttons, added to those that the display already has.
    for (auto [path, count] : {Row{"serverbtn", 14}, Row{"activitynode", 20}, Row{"rightnode/Viewport/Content", 20}})
        for (int i = 0; i < count; ++i) {
            Object* button = Layouts::Create("SetBtn", Scene::Find("PrefabmainPanel")->Find(path));
            // The first letter of the row and a number: s0 to s13, a0 to a19 and r0 to r19. The
            // test below looks for s9, s10, a9 and a10 by these names.
            button->SetName(path[0] + ToText(i));
            button->Get<Image>()->SetPicture(kLooks[i % 4]);
            button->At<Image>("icon").SetPicture("itemIcon/" + ToText(60 + 10 * (i % 12)));
            button->At<Label>("text").SetText("1d 04:12");
            // Buttons 3, 10 and 17 have a red dot. So number 10 has one and its neighbour 9 has
            // none, which the test below makes use of.
            button->Find("redPoint")->SetActive(i % 7 == 3);
        }
    SideButtons::Update();
}

TEST_F(MainUITest, SixtyButtonsStayCalm) {
    for (int screen : {1000, 1334, 1624}) {
        SCOPED_TRACE(screen);
        // The width has to be known before the scene is built, so the fixture is taken down and
        // set up again by hand for each screen.
        TearDown();
        width = screen;
        SetUp();
        player().playerLevel = 6;
        for (int function = 1; function < 18; ++function)
            game.playInfoCtl.AddOpenFun(function);
        for (int task : {2010, 2020, 2030})
            TaskModel::Instance().CreateTaskInfo(task);
        PopupQueue::DropFromList(DailyTaskBtn::guide);
        Enter();
        AddManyButtons();
        Play(3);
        TakePicture(ToText(screen) + "many");
        for (const char* side : {"leftColumn", "rightColumn"}) {
            auto column = Scene::Find("PrefabmainPanel")->Find(side);
            // The tenth button of each row, which is expected to be folded away at the handle.
            auto hidden = Scene::Find("PrefabmainPanel")->Find(side[0] == 'l' ? "serverbtn/s9" : "activitynode/a9");
            Vec3 away = hidden->Position() - column->Find("handle")->Position();
            EXPECT_LT(std::hypot(away.x, away.y), 0.01f) << "who looks for it is led there";
            // The handle has to show a dot for a button that lies hidden behind it with one.
            EXPECT_TRUE(column->Find("handle/redPoint")->Shown());
            Tap(column->Find("handle")->Position());
            Play(1);
            TakePicture(ToText(screen) + side);
            Vec3 waits = hidden->Parent()->Find(side[0] == 'l' ? "s10" : "a10")->Position(), idle = hidden->Position();
            // With the drawer open, number 10 must come after number 9, lower down or further
            // right. A dot must not move a button forward.
            EXPECT_TRUE(waits.y < idle.y - 0.1f || waits.x > idle.x) << "one finds a thing where it was, with a dot or without";
            Rect view = View::ShownNow();
            // Two opposite corners inside the view are enough for an upright rectangle.
            for (const Rect& own : BoxesOf(*column->Find("drawer")))
                EXPECT_TRUE(view.Holds({own.x, own.y}) && view.Holds({own.x + own.w, own.y + own.h})) << side;
            Tap(hidden->Position());
            // The buttons were made from the layout of the settings button, so a tap on one of
            // them opens the settings. That shows the tap has reached it.
            EXPECT_NE(Scene::Find("SettingDlg"), nullptr) << "each is in reach";
            Scene::Find("SettingDlg")->Destroy();
            Play(1);
            EXPECT_EQ(hidden->LocalScale().x, 0) << "the drawer closes by itself";
        }
    }
}

// With everything that a player has by and by. With LOOK=FOLDER it leaves pictures, also in languages with long words and
// with other letters.
TEST_F(MainUITest, AllPartsOfTheDisplayHaveRoomOnEveryScreen) {
    for (int screen : {1000, 1334, 1624})
        for (const char* language : {"en", "dy", "ry"}) {
            // Without a folder for pictures one language is enough, so three rounds are run
            // instead of nine.
            if (!LookFolder() && language != std::string("dy"))
                continue;
            SCOPED_TRACE(ToText(screen) + language);
            TearDown();
            width = screen;
            SetUp();
            Store::SetText("language", language);
            Glyphs::SetLanguage(language);
            player().playerLevel = 6;
            // Amounts with many digits, set for the player and for the display alike, so that the
            // counters are as wide as they get here.
            player().curExp = game.UIInfo.curExp = 130;
            player().gold = game.UIInfo.gold = 1234567;
            player().zuanShi = game.UIInfo.zuanShi = 12345;
            for (int function = 1; function < 18; ++function)
                game.playInfoCtl.AddOpenFun(function);
            for (int task : {2010, 2020, 2030, 2050, 2060})
                TaskModel::Instance().CreateTaskInfo(task);
            Enter();
            Play(1);
            // The line about an item is one of the parts that need room, so it is shown before
            // measuring.
            Scene::Find<ItemInfoBar>()->Show(*Scene::Find("itemParent")->ChildAt(0)->Get<BaseItem>());
            Play(0.5f);
            TakePicture(ToText(screen) + language);
            Rect view = View::ShownNow();
            auto parts = PartsOf(*Scene::Find("PrefabmainPanel"));
            // Makes sure that there is something to measure: with an empty list the loops below
            // would pass without a check.
            EXPECT_GE(parts.size(), 12u);
            for (size_t i = 0; i < parts.size(); ++i) {
                for (const Rect& own : BoxesOf(*parts[i]))
                    EXPECT_TRUE(view.Holds({own.x, own.y}) && view.Holds({own.x + own.w, own.y + own.h})) << parts[i]->Path();
                // Looks at each pair once, as j stays below i. Twelve parts make 66 pairs.
                for (size_t j = 0; j < i; ++j)
                    EXPECT_FALSE(Touch(*parts[i], *parts[j])) << parts[i]->Path() << " covers " << parts[j]->Path();
            }
        }
}

TEST_F(MainUITest, WhoFindsNothingToDoIsToldWhatLeadsOn) {
    constexpr int kWish = 2010;
    TaskModel::Instance().CreateTaskInfo(kWish);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    View::Main()->Owner().SetPosition({60, 60, 0});  // out at sea
    Play(1);
    // Lets up to 600 frames pass, ten seconds, and asks after each one. The hop is short, so a
    // look at the end of the wait could miss it.
    auto comes = [](auto&& happens) {
        for (int i = 0; i < 600; ++i)
            if (Frames(1); happens())
                return true;
        return false;
    };
    auto wish = Scene::Find("PrefabmainPanel/tasks/" + ToText(kWish));
    EXPECT_TRUE(comes([&] { return wish->LocalScale().x > 1.02f; })) << "it hops";
    // Too little stamina is the second thing that leads on. The shop for it is opened first, and
    // then the hint at the counter has to come by itself.
    player().tiLi = 3;
    game.playInfoCtl.AddOpenFun(PlayInfo::TiLiShop);
    EXPECT_TRUE(comes([] { return Shows("tiliTips"); }));
}
