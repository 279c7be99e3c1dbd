// The event that CONTRIBUTING.md shows to newcomers, with the two layouts that stand there.
#include "engine/data/Files.h"
#include "game/calendar/GiftTrack.h"
#include "tests/TempFolder.h"
#include "tests/game/calendar/EventTest.h"

namespace {
// The game's content, and the layouts of the guide beside its own
class GuideContent {
public:
    // Builds a content folder of its own out of links. The layouts folder is a real one, with a
    // link for each file in it, so that the guide's layouts are written there and not into the
    // game's content.
    GuideContent() {
        namespace fs = std::filesystem;
        // The links need absolute targets, because a relative one would be looked up from the
        // temporary folder.
        for (const auto& entry : fs::directory_iterator("content"))
            if (entry.path().filename() != "layouts")
                fs::create_symlink(fs::absolute(entry.path()), fs::path(m_own.path) / entry.path().filename());
        fs::create_directory(fs::path(m_own.path) / "layouts");
        for (const auto& entry : fs::directory_iterator("content/layouts"))
            fs::create_symlink(fs::absolute(entry.path()), fs::path(m_own.path) / "layouts" / entry.path().filename());
        std::string guide;
        EXPECT_TRUE(ReadFile("CONTRIBUTING.md", guide));
        for (const char* layout : {"BakeryDlg", "bakeryBtn"}) {
            // Takes the whole text line that holds the name, from behind the line break before it
            // to the next one. A layout in the guide must therefore stand on one line.
            size_t name = guide.find(std::string("name=\"") + layout + '"');
            EXPECT_NE(name, std::string::npos) << layout;
            size_t from = guide.rfind('\n', name) + 1;
            EXPECT_TRUE(WriteFile(m_own.path + "/layouts/" + layout + ".xml", guide.substr(from, guide.find('\n', name) - from)));
        }
    }
    const std::string& Path() const { return m_own.path; }

private:
    TempFolder m_own;
};

class BakeryTest : public EventTest {
protected:
    void SetUp() override {
        // The path must be set before EventTest::SetUp runs.
        content = m_content.Path();
        EventTest::SetUp();
    }

private:
    // As a member it lives until after TearDown, so the folder is there for the whole test.
    GuideContent m_content;
};
}

TEST_F(BakeryTest, TheEventOfTheGuideBeginsCountsGivesAndEnds) {
    constexpr int kBakery = 70;
    Announce(kBakery);
    auto* event = TimedEvent::Of(kBakery);
    ASSERT_TRUE(event && event->IsOpen());
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BakeryDlg"));
    Close("Canvas/BakeryDlg");
    // Spending 60 reaches the first gift, which opens the dialog again by itself.
    Hooks::tiLiSpent(60, "MainScene");
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BakeryDlg")) << "for the gift that was reached";
    TakePicture("bakery");
    TapOn("BakeryDlg/view/claimBtn");
    Play(1);
    EXPECT_FALSE(event->HasReward());
    // The 200 spent now earn a gift that isn't claimed by hand. Two days later the event is over,
    // and its 10 of 2075 must have been handed out.
    Hooks::tiLiSpent(200, "MainScene");
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Quiet();
    EXPECT_FALSE(event->HasRun());
    EXPECT_EQ(Owned()["2075"] - before["2075"], 10);
}
