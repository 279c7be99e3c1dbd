// A year as the server plans it, with a player who looks in twice a day.
#include <map>

#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/board/BaseItem.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/calendar/Trail.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/events/recycle/RecycleDataCtl.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/events/signin/SignInEvent.h"
#include "game/events/stars/StarEvent.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/shop/passes/Season.h"
#include "game/ui/Rewards.h"

namespace {
// Keeps two ledgers of one year and wants them equal at its end. One grows from what is found in
// the player's purse at each look, the other from what the events' own state says they must have
// paid. A gift that is lost, paid twice or changed on its way shows up as a difference.
class YearTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        player().playerLevel = 20;
        player().roleLevel = 9;
        player().storyList.push_back(190);
        player().openMapTypeList.push_back(8);
        GameData::Instance().playInfo.Save();
        auto& statues = StatueModel::Instance().statueList;
        for (size_t i = 0; i < 2; ++i)
            statues.at(i)->state = StatueStateInfo::WAITCREATE;
        statues.Save();
        Store::SetInt("isolaActMet", 2);  // the mermaid calls until she is visited
        // What the player owns from the start belongs to no event. The first count empties the
        // purse, and only then can the ledger forget the amounts; the other way round they would
        // stay in it.
        Collect();
        earned.clear();
    }

    // The player's purse is counted and emptied. So much stamina stays that none comes back by itself.
    static constexpr int kStamina = 3000;
    void Collect() {
        for (const auto& [id, count] : Owned())
            earned[id] += count;
        // The stamina that stays in the purse was there after the last count as well, so it is
        // taken off again. If a gift of 20 makes it 3020, the ledger grows by 20.
        earned["2078"] -= kStamina;
        player().gold = player().zuanShi = 0;
        player().tiLi = kStamina;
        GameData::Instance().playInfo.Save();
        ShopModel::Instance().shopStateInfo->feiJiList.clear();
        ShopModel::Instance().shopStateInfo.Save();
        for (FeiJIItem* plane : Scene::FindAll<FeiJIItem>())
            plane->Owner().Destroy();
    }
    // Leaves out what Rewards::IsCounted accepts, except for 2015, 2075 and 2078. A zero makes no
    // entry, which matters because LookIn compares ledgers by their number of entries.
    static void Count(Ledger& ledger, const std::vector<ItemReawrdInfo>& rewards) {
        for (const auto& [id, count] : rewards)
            if (count && (id == 2015 || id == 2075 || id == 2078 || !Rewards::IsCounted(id)))
                ledger[ToText(id)] += count;
    }

    // A season may end between two looks: its chests become those of the next one.
    static Ledger OfAnySeason(const Ledger& ledger) {
        // The 35 ids form seven groups of five, and an id keeps only its place in the group. For
        // 2407 the distance is 6 and the remainder 1, so it is booked as 2402.
        constexpr int kFirst = 2401, kLast = 2435, kChests = 5;
        Ledger any;
        for (const auto& [id, count] : ledger)
            if (int item = ToInt(id); item >= kFirst && item <= kLast)
                any[ToText(kFirst + (item - kFirst) % kChests)] += count;
            else
                any[id] += count;
        return any;
    }

    // What an event's run owes the player by now.
    static Ledger OwedBy(TimedEvent& event) {
        // Worked out anew from the present state of the run and not added up over time. LookIn may
        // therefore replace an older result by a newer one without counting a gift twice.
        Ledger owed;
        if (!event.HasRun())
            return owed;
        // One branch of this chain applies at most. The checks after it stand alone, so an event
        // may match one of them on top of its branch.
        if (auto* track = dynamic_cast<GiftTrack*>(&event)) {
            for (const auto& gift : track->Gifts())
                if (gift.needed <= track->Points())
                    Count(owed, gift.rewards);
        } else if (auto* pass = dynamic_cast<PassTrack*>(&event)) {
            for (int level = 0; level < int(pass->Levels().size()); ++level)
                if (pass->StateOf(level, false) != RewardCell::Waiting)
                    Count(owed, pass->GiftOf(level, false));
        } else if (&event == &Season::Instance()) {
            auto columns = Season::Instance().Columns();
            for (size_t i = 0; i < columns.size(); ++i)
                if (Season::Instance().StateOf(int(i), false) != RewardCell::Waiting)
                    Count(owed, columns[i].free);
        } else if (auto* stars = dynamic_cast<StarEvent*>(&event)) {
            // Levels count from 0, and the one numbered 11 adds no stamina: its 0 is dropped by
            // Count. A finished track owes the gift of level 9 once more, with 50 coins and 20
            // gems.
            for (int level = 0; level < stars->run->nowLevel; ++level)
                Count(owed, {stars->RewardOf(level, false), {2078, level < 11 ? stars->GiftOf(level) : 0}});
            if (stars->IsComplete())
                Count(owed, {{2078, stars->GiftOf(9)}, {2015, 50}, {2075, 20}});
        } else if (&event == &RecycleDataCtl::Instance()) {
            for (const auto& row : RecycleDataCtl::GetRecycleRewards())
                if (row->needScore <= RecycleDataCtl::Instance().run->cureScore)
                    Count(owed, {RecycleDataCtl::GiftOf(*row)});
        }
        // What is left of an event's own currency is owed as coins, five for one: 12 tickets make
        // 60. It is noted while the run lasts, because its counters can't be read once the run is
        // gone.
        constexpr int kCoinsForEach = 5;
        if (auto* pieces = StaminaPieces::Of(event))
            Count(owed, {{2015, pieces->Held() * kCoinsForEach}});
        if (auto* trail = dynamic_cast<Trail*>(&event))
            Count(owed, {{2015, trail->Tickets() * kCoinsForEach}});
        if (auto* lanterns = dynamic_cast<LotteryDrawEvent*>(&event))
            Count(owed, {{2015, lanterns->run->quanNum * kCoinsForEach}});
        if (auto* riddle = dynamic_cast<MagicEvent*>(&event))
            Count(owed, {{2015, (riddle->run->guoshiNum + riddle->run->removeItemNum) * kCoinsForEach}});
        return owed;
    }

    // How one takes part: a tenth of a long run's points at a time.
    static void TakePart(TimedEvent& event) {
        if (auto* track = dynamic_cast<GiftTrack*>(&event)) {
            // The division drops the rest, so a track that needs 8 points would get none without
            // the lower bound of 1.
            track->AddPoints(std::max(1, track->Gifts().back().needed / 10));
        } else if (auto* pass = dynamic_cast<PassTrack*>(&event)) {
            int points = 0;
            for (const auto& level : pass->Levels())
                points += level->needJf;
            if (!pass->AllPassed())  // nobody knows what comes after the last level
                pass->AddPoints(points / 10);
            // A tenth of the points can be enough for several levels, while one call passes a
            // single level. The loop goes on until the points fall short of the next need, or that
            // need is 0.
            while (pass->NextLevel().second && pass->NextLevel().first >= pass->NextLevel().second)
                pass->AddPoints(1);  // each passes one level
        } else if (auto* stars = dynamic_cast<StarEvent*>(&event)) {
            stars->Add(4000, {});
        }
    }
    static bool HasPoints(const TimedEvent& event) {
        return dynamic_cast<const GiftTrack*>(&event) || dynamic_cast<const PassTrack*>(&event) || dynamic_cast<const StarEvent*>(&event);
    }

    struct Run {
        Ledger owed;
        int runs = 0, joined = 0;
        bool running = false;
    };
    // Popups come first, since closing them settles runs that have ended. Then the events are
    // compared with their last snapshots and take part. The purse is counted last, so that it
    // holds what this look has earned.
    void LookIn() {
        PopupQueue::GreetAgain();  // half a day has passed
        calendar.Announce();
        TimedEvent::EachSecond();
        CloseAll();
        for (TimedEvent* event : TimedEvent::All()) {
            Run& run = seen[event];
            // The run that was on before has been settled by now, or it is still the same.
            const int before = stage;
            if (event == &Season::Instance())
                stage = Season::Instance().seasonInfo->stage;
            // One season can follow another without a look that finds no run, so a change of stage
            // counts as an end, too. For other events this is false.
            const bool newSeason = stage != before;
            // Fewer kinds of gifts than at the last look are taken for a new run that began in
            // between. The old snapshot is final then and moves into the ledger.
            if (Ledger now = OwedBy(*event); !event->HasRun() || newSeason || now.size() < run.owed.size()) {
                for (const auto& [id, count] : run.owed)
                    owed[id] += count;
                run.owed.clear();
                run.running = false;
            }
            if (!event->IsOpen())
                continue;
            if (!std::exchange(run.running, true))
                ++run.runs;
            // Runs 1, 2, 4 and 5 are played, runs 3 and 6 are not, so an event must also end well
            // when nobody takes part.
            if (run.runs % 3 != 0) {  // not every time
                ++run.joined;
                TakePart(*event);
            }
            run.owed = OwedBy(*event);
        }
        auto& week = RecycleDataCtl::Instance();
        if (week.IsOpen())
            week.run->cureScore += 30;
        week.run.Save();
        // The loop above took this snapshot before the 30 points were added, so it is taken again.
        seen[&week].owed = OwedBy(week);
        auto& days = SignInEvent::Instance();
        // The day is read before Claim, and Claim is called only if something waits. The gift is
        // paid at once, hence it goes straight into the ledger and not into a snapshot.
        if (int day = days.run ? days.run->getRewardTimes : SignInEvent::kDays; days.WaitsToday() && days.Claim(day) && day < SignInEvent::kLast)
            Count(owed, {SignInEvent::RewardOf(day)});
        Collect();
    }
    // They pay by themselves, too, also for the coins that an event brings at its end.
    static void ForgetTasks() {
        DailyTaskModel::Instance().dailyStateInfo->m_dailyTaskList.clear();
        WeeklyTaskModel::Instance().weeklyStateInfo->m_weeklyTaskList.clear();
    }
    // Closes whatever shows itself, until nothing more comes.
    static void CloseAll() {
        auto queue = Scene::Find<PopupQueue>();
        // Ends only after a round in which the queue was empty and nothing but the main panel
        // stood on the canvas. Each removal asks for another round, as it may bring up the next
        // part.
        for (bool quiet = false; !quiet;) {
            Frames(33);
            ForgetTasks();
            PopupQueue::GreetAgain();  // one end after another waits until they have played on
            quiet = queue->DliListIsNull();
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Name() != "PrefabmainPanel") {
                    part->Destroy();
                    quiet = false;
                }
        }
    }

    // What the pet cards put in the place of other gifts would change with their coming and going.
    struct OwnGifts : Living {
        // The first listener keeps the gift as it arrives and the second puts it back, which
        // undoes what listeners between -1 and 100 have made of it.
        OwnGifts() {
            Replaced::gift.Add(-1, this, [this](int, int, bool, std::vector<ItemReawrdInfo>& gift) { own = gift; });
            Replaced::gift.Add(100, this, [this](int, int, bool, std::vector<ItemReawrdInfo>& gift) { gift = own; });
        }
        std::vector<ItemReawrdInfo> own;
    } ownGifts;
    PlannedCalendar calendar{kNoon};
    std::map<TimedEvent*, Run> seen;
    Ledger earned, owed;
    int stage = 0;  // of the season
};
}

TEST_F(YearTest, EveryEventComesGivesWhatItOwesAndLeavesTheMapTidy) {
    constexpr int kDays = 365, kHalfADay = 43200;
    for (int look = 0; look < 2 * kDays; ++look) {
        Clock::Shift(kHalfADay);
        if (look % 90 == 45) {  // away for a while; the game starts anew
            Clock::Shift(5 * 86400);
            Enter();
        }
        if (look == 333)
            Clock::Shift(-3 * 86400);
        LookIn();
        ASSERT_GT(GlobalManager::mainMapCtl().ManyCellsLeft(), 5) << "on day " << look / 2;
    }
    for (TimedEvent* event : TimedEvent::All())
        if (!event->GetPlan().ids.empty()) {
            int id = event->GetPlan().ids.front();
            auto plan = std::ranges::find_if(calendar.events, [=](const auto& plan) { return plan->activity_number == id; });
            bool ready = plan != calendar.events.end();
            // An event with yearly dates has to run at least once, any other planned one at least
            // twice. One without a plan must not exceed a single run.
            int once = ready && !(*plan)->yearly.empty() ? 0 : 1;
            if (!ready || HasPoints(*event)) {  // some of the others have conditions of their own
                EXPECT_EQ(seen[event].runs > once, ready) << "event " << id << " ran " << seen[event].runs << " times";
            }
        }
    // With no plans left no new run begins. 65 looks cover 32 and a half days, in which the last
    // runs end and their snapshots reach the ledger that is compared below.
    calendar.events.clear();
    for (int look = 0; look < 65; ++look) {  // the longest takes a month
        Clock::Shift(kHalfADay);
        LookIn();
    }
    for (TimedEvent* event : TimedEvent::All()) {
        EXPECT_FALSE(event->HasRun() && !event->GetPlan().ids.empty()) << event->GetPlan().ids.front();
        for (const auto& families : {event->GetPlan().removed, event->GetPlan().changed})
            for (const char* family : families)
                for (Object* item : ItemCreateManager::Instance()->GetItemListByItemType(family))
                    ADD_FAILURE() << item->Get<BaseItem>()->Info()->itemId << " was left behind";
    }
    EXPECT_EQ(OfAnySeason(earned), OfAnySeason(owed));
}
