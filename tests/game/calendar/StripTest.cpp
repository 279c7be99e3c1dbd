// The buttons beside the map when everything is on at once
#include <cstdio>
#include <cstdlib>

#include "EventTest.h"
#include "PlannedCalendar.h"
#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/widgets/Button.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideColumn.h"

namespace {
// Fills the columns of buttons with the planned events and tries their drawers. Share tells which
// buttons a column has placed in view and which it has folded into the drawer, Toggle opens or
// closes it, and Settle arranges the buttons anew after some have come or gone.
class StripTest : public EventTest {
protected:
    void SetUp() override {
        width = 1000;  // the narrowest
        // SIZE=1200x800, for example, replaces both measures. They are set before the base class
        // sets up, so that the whole test runs at that size.
        if (const char* size = std::getenv("SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        EventTest::SetUp();
        player().playerLevel = 30;
        player().openMapTypeList.push_back(8);
        player().storyList.push_back(190);
        GameData::Instance().playInfo.Save();
        Enter();
    }
    static void AnnounceAll() {
        for (const auto& plan : PlannedCalendar().events)
            if (plan->activity_number != 30)
                Announce(plan->activity_number, 0, plan->activity_param);
        Announce(30);  // it would keep others away
        // Quiet is repeated until the queue has nothing left to show, so that no popup comes up in
        // the middle of a test.
        while (!Scene::Find<PopupQueue>()->DliListIsNull())
            Quiet();
    }
};
}

TEST_F(StripTest, HasRoomForEverythingAtOnce) {
    AnnounceAll();
    auto display = Scene::Find("Canvas/PrefabmainPanel");
    for (SideColumn* column : Scene::FindAll<SideColumn>()) {
        const std::string& name = column->Owner().Name();
        if (!column->Owner().Find("drawer")->Active())  // a lesson may have opened it
            column->Toggle();
        Play(0.05f);
        column->Settle(true);  // an event begins or ends while it opens
        Play(1);
        TakePicture(name);
        std::vector<Object*> buttons;
        // A column names its rows of buttons in one text with commas between them, and the rows
        // are looked up in the main panel.
        for (const std::string& row : Split(column->rows, ','))
            for (Object* button : display->Find(row)->Children())
                buttons.push_back(button);
        // Guards the checks below, which would pass without a word if too few buttons had come.
        EXPECT_GT(buttons.size(), name == "rightColumn" ? 20u : 5u);
        for (Object* button : buttons) {
            Vec2 at = View::ToScreen(button->Position());
            // The middle of each button keeps more than 40 from the edges of the screen, and more
            // than 70 from the middle of any other button in this column.
            EXPECT_TRUE(at.x > 40 && at.x < float(width) - 40 && at.y > 40 && at.y < float(height) - 40)
                << button->Name() << " at " << at.x << ", " << at.y;
            for (Object* other : buttons)
                EXPECT_TRUE(other == button || (View::ToScreen(other->Position()) - at).Length() > 70)
                    << other->Name() << " covers " << button->Name();
        }
        // Closed again before the next column is tried, since an open drawer is part of what is
        // measured.
        column->Toggle();
        Play(1);
    }
}

TEST_F(StripTest, AButtonThatLeavesTheOpenDrawerNoLongerClosesIt) {
    AnnounceAll();
    auto* column = Scene::FindAll<SideColumn>().front();
    ASSERT_TRUE(column && column->Owner().Find("handle")->Active());
    column->Toggle();
    std::vector<Object*> buttons;
    for (const std::string& row : Split(column->rows, ','))
        std::ranges::copy_if(column->Owner().Parent()->Find(row)->Children(), std::back_inserter(buttons), &Object::Active);
    // Leaves three active buttons, so few that nothing needs to be folded. The others are switched
    // off while the drawer is open, which is why Settle has to empty it.
    for (size_t i = 3; i < buttons.size(); ++i)
        buttons[i]->SetActive(false);
    column->Settle(true);
    // A button that was in the drawer may still have the click that closes it. Clicking the three
    // that stay must not bring the drawer back.
    for (size_t i = 0; i < 3; ++i)
        if (auto button = buttons[i]->Get<Button>())
            button->clicked();
    Play(1);
    EXPECT_FALSE(column->Owner().Find("drawer")->Active());
    column->Toggle();
    EXPECT_FALSE(column->Owner().Find("drawer")->Active()) << "nothing lies in it";
}

TEST_F(StripTest, AButtonThatHopsGoesIntoTheDrawerAllTheSame) {
    AnnounceAll();
    auto* column = Scene::FindAll<SideColumn>().front();
    Object* button = column->Share().folded.front();
    column->Toggle();
    Play(1);
    // The punch is still running when the drawer closes a tenth of a second later. Both change the
    // button's scale, and if the punch had the last word the button would stay visible instead of
    // ending at 0.
    PunchScale(button, 0.25f, 0.4f);
    Play(0.1f);
    column->Toggle();
    Play(1);
    EXPECT_EQ(button->LocalScale().x, 0);
}

// Something flies into it while another button comes, which takes its place.
TEST_F(StripTest, AButtonThatIsFlownIntoGoesIntoTheDrawerAllTheSame) {
    AnnounceAll();
    auto* column = Scene::FindAll<SideColumn>().front();
    // A copy from before the change. Once the first button is switched off, another moves up into
    // view, and it is the one in the new list that this list doesn't hold.
    const auto placed = column->Share().placed;
    placed.front()->SetActive(false);
    column->Settle(false);
    const auto now = column->Share().placed;
    Object* button = *std::ranges::find_if(now, [&](Object* other) { return !Holds(placed, other); });
    ButtonFlights::FlyInto(button, "1720", button->Position());
    // Waits up to 120 steps of 0.02 seconds, 2.4 in all, for the arrival to change the button's
    // scale. The drawer has to take the button back while that is still going on, so the wait ends
    // at the first change.
    for (int frame = 0; frame < 120 && button->LocalScale().x == 1; ++frame)
        Play(0.02f);
    ASSERT_NE(button->LocalScale().x, 1);
    // The first button returns and needs its place, so the one that stood in for it has to be
    // folded, whatever its scale was just doing.
    placed.front()->SetActive(true);
    column->Settle(true);
    Play(1);
    EXPECT_EQ(button->LocalScale().x, 0);
}

TEST_F(StripTest, OnlyOneDrawerIsOpen) {
    AnnounceAll();
    const auto columns = Scene::FindAll<SideColumn>();
    for (SideColumn* column : columns) {
        column->Toggle();
        EXPECT_TRUE(column->IsOpen());
        // Toggle opens this column while the one before it is still open, so the count of one
        // shows that the earlier drawer has closed.
        EXPECT_EQ(std::ranges::count_if(columns, &SideColumn::IsOpen), 1);
        EXPECT_TRUE(PopupQueue::isBusy()) << "nothing comes by itself over whoever looks for a button";
    }
    DialogManager::Open("HelpDlg");
    EventManager::dispatchEvent(EventType::MOVECAMERA, Vec3());
    EXPECT_TRUE(std::ranges::none_of(columns, &SideColumn::IsOpen)) << "it covers what the player is led to";
    columns.front()->Toggle();
    // The click is on a button in view in the last column, while the open drawer belongs to the
    // first.
    columns.back()->Share().placed.front()->Get<Button>()->clicked();
    EXPECT_TRUE(std::ranges::none_of(columns, &SideColumn::IsOpen)) << "also where that button's page leads to";
}

TEST_F(StripTest, ADrawerIsAsPressingAsWhatIsInside) {
    AnnounceAll();
    auto* column = Scene::FindAll<SideColumn>().front();
    auto handle = column->Owner().Find("handle/redPoint");
    std::vector<RedPoint*> dots;
    // All dots inside the drawer are put out first, so that the handle's dot depends only on the
    // two that are lit below.
    for (Object* button : column->Share().folded)
        for (RedPoint* dot : button->AllDown<RedPoint>(true)) {
            dot->Owner().SetActive(false);
            dots.push_back(dot);
        }
    ASSERT_GT(dots.size(), 1u);
    Play(0.1f);
    EXPECT_FALSE(handle->Active());
    // The first dot stays lit when the second joins it. The handle therefore has to show EndsToday
    // both times: the most pressing dot counts, not the latest.
    for (auto [dot, pressing] : {std::pair(dots.front(), RedPoint::EndsToday), {dots.back(), RedPoint::CanWait}}) {
        dot->pressing = pressing;
        dot->Owner().SetActive(true);
        Play(0.1f);
        EXPECT_TRUE(handle->Active());
        EXPECT_EQ(handle->Get<RedPoint>()->Now(), RedPoint::EndsToday);
    }
}

TEST_F(StripTest, AFreeScratchCardIsSeenAmongAllThatCalls) {
    AnnounceAll();
    auto display = Scene::Find("PrefabmainPanel");
    auto card = display->Find("tilibox/redPoint");
    for (RedPoint* dot : display->AllDown<RedPoint>(true)) {
        // Every other dot gets the same pressing and only the card keeps its own, so the card's
        // dot competes with as many as can be lit.
        dot->pressing = &dot->Owner() == card.Get() ? dot->pressing : RedPoint::Waits;
        // Dots whose button has a countdown are left as they are.
        if (!dot->Owner().Parent()->GetDown<Countdown>())
            dot->Owner().SetActive(true);
    }
    Play(0.1f);
    EXPECT_EQ(card->Alpha(), 1);
}

TEST_F(StripTest, ButtonsOfEventsOpenThem) {
    const std::map<std::string, int> events{
        {"fishbtn", 36}, {"dressbtn", 151}, {"makeDrinkBtn", 41}, {"forgebtn", 44}, {"beastpricebtn", 35}};
    for (const auto& [name, event] : events) {
        SCOPED_TRACE(name);
        Announce(event);
        Quiet();
        Object* button = nullptr;
        // The button may lie in either column and in any of its rows, so all of them are searched.
        for (SideColumn* column : Scene::FindAll<SideColumn>())
            for (const std::string& row : Split(column->rows, ','))
                if (auto found = Scene::Find("Canvas/PrefabmainPanel")->Find(row)->Find(name))
                    button = found;
        ASSERT_TRUE(button);
        button->Send("ClickEvent");
        Play(1);
        // Something has to cover the map after the click. Quiet then clears it away, or the next
        // button would pass because of this one's page.
        EXPECT_TRUE(PopupQueue::MapCovered());
        Quiet();
    }
}
