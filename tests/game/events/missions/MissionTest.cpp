/*
 * Plays the fire and the ship, two missions in which tools from a source on the land mend one
 * place after another. Begin announces a mission and lets its first dialogs pass; then tools are
 * created and tapped, or points are written into the run, and the dialog, the site on the land and
 * the gifts are checked. Both share one class and differ in what GetKind tells: layouts, items,
 * texts and number of places. The ship doesn't open while the fire runs, so runs and calendar
 * entries are cleared between the two.
 */
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/board/ItemPanel.h"
#include "game/core/Texts.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/missions/MissionSite.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class MissionTest : public EventTest {
protected:
    void TearDown() override {
        // Each mission has a run of its own that outlives the test, so both are cleared, whichever
        // was used.
        for (int id : {MissionEvent::kFire, MissionEvent::kShip})
            MissionEvent::Of(id).run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static MissionEvent& Begin(int id) {
        Announce(id);
        Quiet();
        return MissionEvent::Of(id);
    }
};
}

TEST_F(MissionTest, ToolsMendOnePlaceEachUntilAllAreSaved) {
    for (int id : {MissionEvent::kFire, MissionEvent::kShip}) {
        SCOPED_TRACE(id);
        MissionEvent& event = Begin(id);
        const auto& kind = event.GetKind();
        ASSERT_TRUE(event.IsOpen());
        EXPECT_FALSE(Board().GetItemByItemId(kind.source));
        EXPECT_TRUE(event.NeedsSource());
        // Two taps ask for the source twice, yet one may arrive, and not before the dialog is
        // closed.
        for (int taps = 0; taps < 2; ++taps)
            Scene::Find<MissionSource>()->ClickTips();
        Close(kind.layout);
        EXPECT_EQ(Board().GetItemListByItemId(kind.source).size(), 1u) << "it is fetched, and then there is one";
        Object* source = Board().GetItemByItemId(kind.source);
        source->Send("ClickPrefaItem");
        event.FindSource();
        EXPECT_TRUE(ItemPanel::IsOpen(source)) << "who is there already isn't led away from it";
        ItemPanel::CloseAny();
        // The end of the story is told by hand; it is what sends the camera to the site. Only the
        // distance on the plane counts, as the camera stands at another depth.
        Stories::Ended(kind.story);
        Play(1);
        EXPECT_LT((Scene::Find<MissionSite>()->Owner().Position() - View::Main()->Owner().Position()).XY().Length(), 3.f)
            << "the player sees where help is needed";
        TakePicture("mission" + ToText(id));
        Play(5);
        EXPECT_FALSE(Scene::Find("StroyDialogNew")) << "nobody is sent for what is here";
        Object* tool = nullptr;
        for (int i = 0; i < 2; ++i)
            tool = Board().CreateItemByPosition(kind.tool, {});
        event.FindSource();
        EXPECT_FALSE(source->Find("jianTou")) << "whoever has a tool only has to use it";
        EXPECT_TRUE(Board().GetItemByItemId(kind.tool)->Find("jianTou"));
        // One tap uses all tools that lie there. Two tools bring 20 points, which are two mended
        // places.
        tool->Send("ClickPrefaItem");
        EXPECT_EQ(event.Points(), 20) << "both at once";
        Play(1);
        TakePicture(kind.layout);
        // What was mended has to survive a restart.
        Enter();
        Quiet();
        PopupQueue::GreetAgain();
        EXPECT_EQ(event.Mended(), 2);
        // Two places are mended already, and the loop includes its upper end, so it makes one tool
        // too many: with six places, five tools for the four that are left. The spare one must
        // stay on the land.
        for (int i = 2; i <= kind.places; ++i)
            tool = Board().CreateItemByPosition(kind.tool, {});
        Ledger before = Owned();
        tool->Send("ClickPrefaItem");
        EXPECT_TRUE(event.AllMended());
        // A tick directly after the last repair must not clear the site away before the repair has
        // been shown.
        TimedEvent::EachSecond();
        EXPECT_TRUE(Scene::Find<MissionSite>()) << "everybody sees how the last place is saved, whenever the second begins";
        EXPECT_EQ(Board().GetItemListByItemId(kind.tool).size(), 1u) << "one more than was needed";
        Play(6);
        // The two missions end in opposite order. The ship shows its thanks first and its gifts
        // afterwards, and stays until the next day. The fire gives its gifts first, and its run
        // ends when the thanks are closed.
        if (id == MissionEvent::kShip) {
            ASSERT_NE(Scene::Find(kind.end), nullptr) << "everybody is thankful,";
            Close(kind.end);
            Play(1);
            ASSERT_NE(Scene::Find(kind.layout), nullptr) << "and then there are gifts";
            Close(kind.layout);
            Play(1);
            EXPECT_TRUE(event.IsOpen()) << "the whole ship stays";
            EXPECT_FALSE(event.NeedsSource());
            Clock::Shift(86400);
            Quiet();
        } else {
            ASSERT_NE(Scene::Find(kind.layout), nullptr);
            TapOn(std::string(kind.layout) + "/view/close");
            Play(2);
            EXPECT_NE(Scene::Find(kind.end), nullptr) << "everybody is thankful";
            EXPECT_TRUE(event.HasRun());
            Close(kind.end);
        }
        Play(1);
        EXPECT_EQ(Owned()["2078"] - before["2078"], id == MissionEvent::kFire ? 40 : 30);
        EXPECT_FALSE(event.HasRun());
        TimedEvent::EachSecond();
        EXPECT_FALSE(event.HasRun()) << "the same day doesn't begin again";
        // Without this the fire would still be in the calendar when the ship is announced, and the
        // ship would have to wait for it.
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(MissionTest, ATapOnTheArrowMeansWhatItPointsAt) {
    const auto& kind = Begin(MissionEvent::kFire).GetKind();
    Close(kind.layout);
    auto site = Scene::Find<MissionSite>();
    site->LeadTo();
    Play(1.5f);
    // The arrow hangs above the site, and its picture is a child that moves by itself. The tap
    // goes slightly below the picture's middle and has to work like one on the site.
    Tap(site->Owner().Find("jianTou")->ChildAt(0)->Position() - Vec3(0, 0.2f));
    EXPECT_TRUE(DialogManager::IsOpen(kind.layout));
}

TEST_F(MissionTest, OnAFullLandTheWayToTheFirstPartsLeadsToAMerge) {
    constexpr const char *kPail = "330", *kRubble = "2110";
    const MissionEvent& event = Begin(MissionEvent::kShip);
    player().fufeidaoGuid = 1;  // an island was offered today
    // Three pails are put down while there is room, so that a merge is possible; the rubble then
    // fills the land until no cell is left and nullptr comes back.
    for (int i = 0; i < 3; ++i)
        Board().CreateItemByPosition(kPail, {});
    while (Board().CreateItemByPosition(kRubble, {}))
        ;
    // Two lambdas have different types, so std::function gives the list a common one. The way
    // through the event and the way through the source's bubble must lead to the same kind of
    // place.
    for (const auto& asks : {std::function([&] { event.FindSource(); }), std::function([] { Scene::Find<MissionSource>()->ClickTips(); })}) {
        // Arrows from before would be found first and answer for the wrong question.
        while (auto arrow = Scene::Find("jianTou"))
            arrow->Destroy();
        asks();
        Play(0.1f);
        const auto arrow = Scene::Find("jianTou");
        ASSERT_TRUE(arrow);
        EXPECT_TRUE(PartOf<BaseItem>(arrow->Parent())) << "to no bubble that would only say that there is no room";
    }
}

TEST_F(MissionTest, EachPlaceTellsWhatIsToBeDoneAndWhatIsDone) {
    constexpr int kFinished = 5103;
    for (auto [id, list] : {std::pair{MissionEvent::kFire, "village/tasks"}, {MissionEvent::kShip, "list/planks"}}) {
        MissionEvent& event = Begin(id);
        const auto& kind = event.GetKind();
        // Nothing mended, some mended and everything mended: with 2, places 0 and 1 are done and
        // place 2 is the one that calls for help. With all mended no place has that index, so no
        // task is shown as open.
        for (int mended : {0, 2, kind.places}) {
            SCOPED_TRACE(kind.layout + (" " + ToText(mended)));
            event.run->jifenSum = mended * MissionEvent::kPoints;
            event.Open();
            Play(3);
            TakePicture(kind.layout + ToText(mended));
            auto view = Scene::Find(kind.layout + std::string("/view"));
            auto places = view->Find(list);
            ASSERT_EQ(places->ChildCount(), kind.places);
            for (int i = 0; i < kind.places; ++i) {
                Object* place = places->ChildAt(i);
                EXPECT_EQ(place->At<Label>("task/text").GetText(), Texts::Of(kind.firstText + i));
                EXPECT_EQ(place->Find(id == MissionEvent::kFire ? "task" : "task/find")->Active(), i == mended) << i;
                EXPECT_EQ(place->Find("over")->Active(), i < mended) << i;
            }
            int arrows = 0;
            if (id == MissionEvent::kFire)
                for (const Object* cell : view->Find("gifts/list/content")->Children())
                    if (auto arrow = cell->Find("stand/ready/jiantou"); arrow && arrow->Shown())
                        ++arrows;
            // The right side is a bool, so exactly one arrow is wanted or none. Several gifts may
            // wait, but more than one arrow would fail.
            EXPECT_EQ(arrows, id == MissionEvent::kFire && mended > 0) << "at the first gift that waits";
            // Just one of the layouts needs to have this part, so its absence isn't an error.
            if (auto word = view->Find("word")) {
                EXPECT_EQ(word->Find("thanks")->Active(), mended == kind.places) << "nobody calls for help any more";
            }
            EXPECT_EQ(view->Find("act")->Active(), mended < kind.places);
            // The label shows the finished text exactly when the event is over, in both
            // directions.
            EXPECT_EQ(view->Find("state/time")->GetDown<Label>(true)->GetText() == Texts::Of(kFinished), event.IsOver());
            Close(kind.layout);
        }
        event.run.Clear();
        CommondInfo::activityDic.Clear();
        Enter();
    }
}

// What was mended since the last look is mended before the player's eyes, and nothing else is.
TEST_F(MissionTest, TheDialogShowsHowPlacesAreSaved) {
    MissionEvent& fire = Begin(MissionEvent::kFire);
    fire.seen.reset();  // the game has just begun
    fire.run->jifenSum = MissionEvent::kPoints;
    auto saved = [] {
        int saved = 0;
        for (Object* house : Scene::Find("OutfireDlg/view/village/places")->Children())
            saved += house->Find("over")->Active();
        return saved;
    };
    fire.Open();
    Play(0.1f);
    // Nothing has been seen yet, so there is nothing to compare with, and the first place appears
    // mended at once instead of being saved before the player's eyes.
    EXPECT_EQ(saved(), 1);
    Close("OutfireDlg");
    // Two more places make three, but the dialog opens with the one seen last time and adds one
    // each second.
    fire.AddPoints(2 * MissionEvent::kPoints);
    fire.Open();
    Play(0.1f);
    EXPECT_EQ(saved(), 1);
    Play(1);
    EXPECT_EQ(saved(), 2) << "one after the other";
    Play(1);
    EXPECT_EQ(saved(), 3);
    Close("OutfireDlg");
}

TEST_F(MissionTest, TheShipWaitsForTheFire) {
    Begin(MissionEvent::kFire);
    Announce(MissionEvent::kShip);
    // The ship has been announced, yet it may not open as long as the fire's run is there.
    EXPECT_FALSE(MissionEvent::Of(MissionEvent::kShip).IsOpen());
}

TEST_F(MissionTest, TheProgressRemembersTheFireAndNotTheShip) {
    // The key is removed first, so that finding it later can only be the work of the mission that
    // has begun since.
    Store::Delete("isOpenActivity");
    Begin(MissionEvent::kShip);
    EXPECT_FALSE(Store::Has("isOpenActivity"));
    MissionEvent::Of(MissionEvent::kShip).run.Clear();
    Begin(MissionEvent::kFire);
    EXPECT_EQ(Store::Int("isOpenActivity"), 1);
}
