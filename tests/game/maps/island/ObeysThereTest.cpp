// Who only does what an island says: its first card, "Show me", arrows, the line at the bottom, and what hops.
//     ISLAND=608 SEED=3 TRACE=1 build/game_tests --gtest_filter='ObeysThereTest.*'
#include "IslandPlayer.h"
#include "game/board/ItemPanel.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/Advice.h"

namespace {
// Obey takes the uppermost advice that can be seen and follows it until something changes; Stay
// repeats this until nothing helps any more. The static helpers each try one kind of advice and
// return what they pressed, or an empty text if there was nothing.
class ObeysThereTest : public IslandPlayer {
protected:
    // Taps only what a player could see and then waits a second's worth of frames, so that the
    // next look finds the result.
    static bool Press(const Ref<Object>& button) {
        if (!Advice::Seen(button))
            return false;
        MapTest::Tap(button->Position());
        Frames(60);
        return true;
    }
    // Part by part
    static std::vector<Ref<Object>> CloudSigns() {
        std::vector<Ref<Object>> signs;
        for (Object* part : Scene::Find("Grid")->Children())
            if (part->Name().starts_with("yun"))
                signs.emplace_back(part);
        return signs;
    }
    // Whose clouds can part, or whose wish can be met
    static std::string PressWhatIsOpen() {
        // Open clouds come before wishes, and the first press ends the search, as the signs and
        // items may have changed after it.
        for (const Ref<Object>& sign : CloudSigns())
            if (Press(sign->Find("ClearFog")))
                return "open clouds";
        for (BaseItem* item : Scene::FindAll<BaseItem>())
            if (auto arrow = Advice::Seen(item->Owner().Find("LandDNpcTaskTips/view/arrowUI"))) {
                View::Main()->Owner().SetPosition(item->Owner().Position().XY());  // or buttons lie over it
                if (Press(arrow->Parent()))
                    return "wish";
            }
        return "";
    }
    static std::string AnswerPage() {
        // The order of the names decides if several buttons can be seen. The panel of an item
        // comes last, and its help button is left out, as it leads nowhere.
        for (const char* button : {"LandTaskDialog/view/searchbtn", "LandNpcExchangPanel/view/exchangbtn",
                                   "LandNpcExchangPanel/view/searchbtn", "LandActivityDlg/view/showBtn", "CollectTips/view/okBtn"})
            if (Press(Scene::Find(button)))
                return button;
        if (auto panel = Scene::Find<ItemPanel>())
            for (Button* button : panel->Owner().AllDown<Button>())
                if (button->Owner().Name() != "help" && Press(&button->Owner()))
                    return "panel";
        return "";
    }
    static std::string FollowSign() {
        // A lock is pressed only while it has a new arrow, so the same clouds are not tapped again
        // and again.
        for (const Ref<Object>& sign : CloudSigns())
            if (auto lock = sign->Find("lockItem"); lock && Advice::HasNewArrow(*lock) && Press(lock))
                return "arrow at clouds";
        return "";
    }
    static std::string TakeCard() {
        auto cards = Scene::Find("landtasknode/tasks/content");
        const bool has = cards && cards->ChildCount() > 0 && Press(cards->ChildAt(0));
        return has ? "card " + AnswerPage() : "";
    }
    static std::string AskTheStars() { return Press(SideButtons::Of("LandEnterBtn")) ? "stars " + AnswerPage() : ""; }

    // The first way that returns a text wins and the others are not called, so the order of the
    // list is their priority.
    std::string Follow(std::initializer_list<std::string (*)()> ways) {
        for (auto way : ways)
            if (std::string told = way(); !told.empty())
                return told;
        return "";
    }
    // One piece of advice, and all to which it leads. False where it has changed nothing.
    bool Obey() {
        // Cards and the stars' button are each tried three times at most until something changes.
        // After that the hint at the bottom gets its turn, which they would otherwise keep away.
        constexpr int kSteps = 5, kPatience = 3;
        for (int pages = 0; pages < 10 && Answer(); ++pages)
            continue;
        // Taken after open pages have been answered, so that only what the advice brings counts as
        // a change. Stamina is compared on its own beside it.
        const Ledger before = Everything();
        const int stamina = Info().tiLiNum;
        std::string told = Follow({PressWhatIsOpen, FollowSign, Advice::FollowArrow});
        if (told.empty() && m_cards++ < kPatience)
            told = TakeCard();
        if (told.empty() && m_questions++ < kPatience)
            told = AskTheStars();
        if (told.empty())
            told = Advice::FollowHint();
        const auto isSame = [&] { return Everything() == before && Info().tiLiNum == stamina; };
        // A tap may only open a page or move an arrow, so up to five more steps are followed. It
        // stops as soon as anything has changed or no step is left.
        for (int step = 0; !told.empty() && step < kSteps && isSame(); ++step) {
            Frames(60);
            const std::string next = Follow({AnswerPage, FollowSign, Advice::FollowArrow, PressWhatIsOpen});
            if (next.empty())
                break;
            told += Advice::Tips() + " > " + next;
        }
        while (Answer())
            continue;
        if (std::getenv("TRACE"))
            std::cout << Info().starLevel << "* " << Info().tiLiNum << " " << told << (isSame() ? " IN VAIN" : "") << std::endl;
        if (!isSame())
            m_cards = m_questions = 0;
        return !isSame();
    }
    void Stay() {
        constexpr int kEnough = 200, kIdle = 8;
        m_cards = m_questions = 0;
        // Any success sets idle back to 0, so only eight vain attempts in a row end the stay, or
        // 200 attempts in all, or the last star.
        for (int acts = 0, idle = 0; acts < kEnough && idle < kIdle && Info().starLevel < IsolaStateInfo::kLastLevel; ++acts)
            idle = Obey() ? 0 : idle + 1;
    }
    int m_cards = 0, m_questions = 0;  // since something has changed, or they have come back
};
}

TEST_F(ObeysThereTest, ReachesTheLastStar) {
    const int asked = std::getenv("ISLAND") ? std::atoi(std::getenv("ISLAND")) : 703;
    // Matches by the hundreds: 608 / 100 is 6, so it takes the kind of the run whose island is
    // also in the 600s.
    const auto kind = std::ranges::find(kOfEachKind, asked / 100, [](const Run& run) { return run.island / 100; });
    ASSERT_NE(kind, std::end(kOfEachKind)) << "an island of another kind";
    Visit({asked, kind->kind});
    // At most 60 hours, each a stay followed by an hour's pause in which stamina and waiting
    // things can catch up.
    for (int hour = 0; hour < 60 && Info().starLevel < IsolaStateInfo::kLastLevel; ++hour) {
        Stay();
        if (std::getenv("TRACE"))
            std::cout << "hour " << hour << " stars " << Info().starLevel << std::endl;
        Clock::Shift(3600);
        Frames(65);
    }
    EXPECT_EQ(Info().starLevel, IsolaStateInfo::kLastLevel);
}

// All pieces lie there openly, and a whole statue goes home with its visitor.
TEST_F(ObeysThereTest, FindsTheStatueInOneStayADay) {
    Visit({402, LandActivityInfo::Stars});
    // Three stays, each followed by a whole day, have to be enough for all pieces.
    for (int day = 0; day < 3; ++day) {
        Stay();
        Clock::Shift(Clock::kDay);
        Frames(65);
    }
    EXPECT_EQ(data.Island()->headPieceNum, LandActivityInfo::kStatueParts);
}
