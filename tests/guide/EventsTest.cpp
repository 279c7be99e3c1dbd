// The dialog and the events that CONTRIBUTING.md shows to newcomers, with the layouts and the table that stand there.
#include "engine/data/Files.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/PassTrack.h"
#include "game/ui/DialogManager.h"
#include "tests/TempFolder.h"
#include "tests/game/calendar/EventTest.h"

namespace fs = std::filesystem;

namespace {
// The game's content, and what the guide adds to it
class GuideContent {
public:
    // First links everything at the top, then turns the folders that need additions into real ones
    // filled with links. A parent must come before its child: if "tables" were still a link,
    // removing "tables/acitivtyExcel" would reach through it into the game's content.
    GuideContent() {
        EXPECT_TRUE(ReadFile("CONTRIBUTING.md", m_guide));
        Link("");
        for (const char* folder : {"layouts", "tables", "tables/acitivtyExcel"}) {
            // Removes only the link, since fs::remove doesn't follow it to the folder behind.
            fs::remove(Own(folder));
            fs::create_directory(Own(folder));
            Link(folder);
        }
        for (const std::string layout : {"LemonadeDlg", "BakeryDlg", "bakeryBtn", "KiteDlg", "KitePass", "kiteBtn"})
            EXPECT_TRUE(WriteFile(Own("layouts/" + layout + ".xml"), Layout(layout)));
        // The table is what stands in the first code block behind its name, without the fences.
        EXPECT_TRUE(WriteFile(Own("tables/acitivtyExcel/kiteLevelList.csv"), Between("kiteLevelList.csv`", "```\n", "```")));
    }
    const std::string& Path() const { return m_own.path; }

private:
    std::string Own(const std::string& name) const { return m_own.path + "/" + name; }
    void Link(const std::string& folder) const {
        // Absolute targets, because relative ones would be looked up from the temporary folder.
        for (const auto& entry : fs::directory_iterator("content/" + folder))
            fs::create_symlink(fs::absolute(entry.path()), fs::path(Own(folder)) / entry.path().filename());
    }
    // After a word, from here to there
    std::string Between(const std::string& word, const std::string& from, const std::string& to) const {
        // Looks for the opening text only behind the word, so earlier blocks of the guide are
        // passed over. Neither delimiter is part of the result.
        size_t begin = m_guide.find(from, m_guide.find(word)) + from.size();
        return m_guide.substr(begin, m_guide.find(to, begin) - begin);
    }
    std::string Layout(const std::string& name) const {
        size_t named = m_guide.find("name=\"" + name + '"');
        EXPECT_NE(named, std::string::npos) << name;
        // Begins at the start of the text line with the name. If the character before the first
        // '>' is a slash, the tag closes itself and the layout ends there.
        size_t from = m_guide.rfind('\n', named) + 1, end = m_guide.find('>', named);
        if (m_guide[end - 1] != '/')
            end = m_guide.find("\n</use>", named) + 7;
        return m_guide.substr(from, end + 1 - from);
    }
    std::string m_guide;
    TempFolder m_own;
};

class GuideEventsTest : public EventTest {
protected:
    void SetUp() override {
        // Must come before EventTest::SetUp, so that the base starts with the guide's folder.
        content = m_content.Path();
        EventTest::SetUp();
    }

private:
    // Created with the fixture and destroyed after TearDown, so the links hold as long as the test
    // runs.
    GuideContent m_content;
};
}

TEST_F(GuideEventsTest, LemonadeIsSoldForAnHour) {
    ASSERT_TRUE(DialogManager::Open("LemonadeDlg"));
    Play(1);
    TakePicture("lemonade");
    // One second of the hour has been played. Another 3600 go beyond the rest, and the dialog must
    // close by itself.
    EXPECT_EQ(Scene::Find("LemonadeDlg/view/time")->GetDown<Label>()->GetText(), "59m 59s");
    EXPECT_NE(Scene::Find("LemonadeDlg/view/buyBtn/row/text")->Get<Label>()->GetText(), "");
    Clock::Shift(3600);
    Play(1);
    EXPECT_FALSE(Scene::Find("LemonadeDlg"));
}

TEST_F(GuideEventsTest, ABakeryBeginsCountsGivesAndEnds) {
    constexpr int kBakery = 70;
    Announce(kBakery);
    auto* event = TimedEvent::Of(kBakery);
    ASSERT_TRUE(event && event->IsOpen());
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/BakeryDlg"));
    Close("Canvas/BakeryDlg");
    // The 60 are enough for the first gift, and the dialog that was closed comes back for it.
    Hooks::tiLiSpent(MapKind::Main, 60);
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BakeryDlg")) << "for the gift that was reached";
    TakePicture("bakery");
    TapOn("BakeryDlg/view/claimBtn");
    Play(1);
    EXPECT_FALSE(event->HasReward());
    // This gift is earned but not claimed, so the 10 of 2075 below can only come from the end of
    // the event.
    Hooks::tiLiSpent(MapKind::Main, 200);
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Quiet();
    EXPECT_FALSE(event->HasRun());
    EXPECT_EQ(Owned()["2075"] - before["2075"], 10);
}

TEST_F(GuideEventsTest, AKiteRisesByLevelsAndItsPassOpensTheGoldenRow) {
    constexpr int kKite = 71;
    Announce(kKite);
    auto* event = TimedEvent::Of(kKite);
    ASSERT_TRUE(event && event->IsOpen());
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/KiteDlg"));
    Close("Canvas/KiteDlg");
    // The cast to a reference throws if the event is of another type, so the test can't go on with
    // a wrong one.
    auto& track = dynamic_cast<PassTrack&>(*event);
    track.AddPoints(5);
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/KiteDlg")) << "for the level that was reached";
    TakePicture("kite");
    Ledger before = Owned();
    TapOn("KiteDlg/view/btns/claimBtn");
    Play(1);
    // The claim gives the 50 of 2015 while the pass isn't bought yet.
    EXPECT_EQ(Owned()["2015"] - before["2015"], 50);
    TapOn("KiteDlg/view/btns/passBtn");
    Play(1);
    EXPECT_TRUE(Scene::Find("Canvas/KitePass"));
    TakePicture("kite-pass");
    // Bought after the claim and without claiming again. The 5 of 2075 must therefore arrive when
    // the event ends, three days later.
    track.BuyPass();
    Clock::Shift(3 * 86400);
    Quiet();
    EXPECT_FALSE(event->HasRun());
    EXPECT_EQ(Owned()["2075"] - before["2075"], 5) << "what was earned comes in the end";
}
