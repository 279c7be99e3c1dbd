/*
 * Simulates thirty days of a player who looks in three times a day and closes whatever pops up.
 * Before each look the clock moves eight hours, the planned calendar is announced and some stamina
 * is spent; CloseAll then shuts the dialogs one after another and reports how many there were and
 * which had something to sell. The names of the side buttons are gathered as a row of marks per
 * button, which shows at the end whether an offer went away again. The rows and counts are also
 * printed for reading.
 */
#include <iostream>
#include <set>

#include "engine/core/Strings.h"
#include "engine/widgets/Button.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/PlannedCalendar.h"

namespace {
// What shows itself to a player who only wants to play: a month with three looks a day.
class MonthTest : public EventTest {
protected:
    static std::vector<Object*> Dialogs() {
        std::vector<Object*> open;
        for (Object* part : Scene::Find("Canvas")->Children())
            if (auto dialog = part->Get<BaseDialog>(); dialog && part->Shown() && !dialog->Closing())
                open.push_back(part);
        return open;
    }
    // One tap each; gives how many there were, and which of them wanted money.
    static std::pair<int, std::vector<std::string>> CloseAll(std::map<std::string, int>& shown) {
        int count = 0;
        std::vector<std::string> sold;
        // Ends after a run of turns without a dialog, as the next one may come with a delay. A
        // dialog sets the count back, and the loop then raises it to 1, so three more quiet turns
        // are needed.
        for (int quiet = 0; quiet < 4; ++quiet) {
            Play(1);
            std::vector<Object*> open = Dialogs();
            // The message names two dialogs, which is in order because it is built only when the
            // check fails and there are at least two.
            EXPECT_LE(open.size(), 1u) << open[0]->Name() << " and " << open[1]->Name() << " at once";
            if (open.empty()) {
                if (auto story = Scene::Find("StroyDialogNew"))
                    story->Destroy(), quiet = 0;
                continue;
            }
            Ref<Object> dialog = open[0];
            std::string name = dialog->Name();
            ++shown[name], ++count, quiet = 0;
            if (name != "Gameover" && !dialog->AllDown<PayButton>(false).empty())  // a star event's end has its pass in it
                sold.push_back(name);
            auto close = dialog->Find("view/close");
            (close ? close : dialog->Find("bg"))->Get<Button>()->Click();
            Play(0.7f);
            // The tap may already have destroyed the dialog, so the reference is tested before it
            // is used.
            if (dialog && !dialog->Dying() && dialog->Shown())
                dialog->Destroy();  // it insists, as an event's track does with its last gift
        }
        return {count, sold};
    }
    static std::set<std::string> Buttons() {
        std::set<std::string> names;
        for (Object* button : Scene::Find("PrefabmainPanel/activitynode")->Children())
            if (!button->Dying())
                names.insert(button->Name());
        return names;
    }
};
}

TEST_F(MonthTest, OffersComeOneByOneAndGoAgain) {
    PlannedCalendar calendar;
    player().firstImPage = {0, 0, 0};
    Store::Delete("weekendFunTime");
    std::map<std::string, int> shown;
    std::map<std::string, std::string> days;  // a letter for each look
    int most = 0;
    for (int look = 0; look < 90; ++look) {
        Clock::Shift(8 * 3600);
        PopupQueue::GreetAgain();
        calendar.Announce();
        player().tiLi = 3000;
        GameData::Instance().playInfoCtl.CostTiLi(35);
        auto [all, sold] = CloseAll(shown);
        most = std::max(most, all);
        EXPECT_LE(sold.size(), 1u) << Join(sold, ", ");
        for (const std::string& button : Buttons())
            days[button].resize(size_t(look), '.'), days[button] += '#';
    }
    for (auto& [button, looks] : days) {
        looks.resize(90, '.');
        bool stays = button == "growthFundBtn" || button == "monthlypassbtn" || button == "seasonbtn";  // the last two are over later
        // True on the left means that no dot follows the first mark, so the button has never gone
        // away.
        EXPECT_EQ(looks.find('.', looks.find('#')) == std::string::npos, stays) << button;
        std::cout << looks << ' ' << button << '\n';
    }
    for (const auto& [dialog, times] : shown)
        std::cout << dialog << " showed itself " << times << " times\n";
    std::cout << "at most " << most << " in a row" << std::endl;
    EXPECT_LE(most, 5);
}
