// A year as the server plans it, with a player who looks in twice a day.
#include <functional>
#include <map>

#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/board/BaseItem.h"
#include "game/events/balloons/BalloonEvent.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/events/fishing/FishEvent.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/events/recycle/RecycleDataCtl.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/events/signin/SignInEvent.h"
#include "game/events/spending/TiLiActivity.h"
#include "game/events/stars/StarEvent.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/Rewards.h"

namespace {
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
        Collect();
        earned.clear();
    }

    // The player's purse is counted and emptied. So much stamina stays that none comes back by itself.
    static constexpr int kStamina = 3000;
    void Collect() {
        for (const auto& [id, count] : Owned())
            earned[id] += count;
        earned["2078"] -= kStamina;
        player().gold = player().zuanShi = 0;
        player().tiLi = kStamina;
        GameData::Instance().playInfo.Save();
        ShopModel::Instance().shopStateInfo->feiJiList.clear();
        ShopModel::Instance().shopStateInfo.Save();
        for (FeiJIItem* plane : Scene::FindAll<FeiJIItem>())
            plane->Owner().Destroy();
    }
    static void Count(Ledger& ledger, const std::vector<ItemReawrdInfo>& rewards) {
        for (const auto& [id, count] : rewards)
            if (count && (id == 2015 || id == 2075 || id == 2078 || !Rewards::IsCounted(id)))
                ledger[ToText(id)] += count;
    }

    // What an event's run owes the player by now.
    static Ledger OwedBy(TimedEvent& event) {
        Ledger owed;
        if (!event.HasRun())
            return owed;
        if (auto* track = dynamic_cast<GiftTrack*>(&event)) {
            for (const auto& gift : track->Gifts())
                if (gift.needed <= track->Points())
                    Count(owed, gift.rewards);
        } else if (auto* pass = dynamic_cast<PassTrack*>(&event)) {
            for (int level = 0; level < int(pass->Levels().size()); ++level)
                if (pass->StateOf(level, false) != RewardCell::Waiting)
                    Count(owed, {pass->RewardOf(level, false)});
        } else if (auto* stars = dynamic_cast<StarEvent*>(&event)) {
            for (int level = 0; level < stars->run->nowLevel; ++level)
                Count(owed, {stars->RewardOf(level, false), {2078, level < 11 ? stars->GiftOf(level) : 0}});
            if (stars->IsComplete())
                Count(owed, {{2078, stars->GiftOf(9)}, {2015, 50}, {2075, 20}});
        } else if (&event == &RecycleDataCtl::Instance()) {
            for (const auto& row : RecycleDataCtl::GetRecycleRewards())
                if (row->needScore <= RecycleDataCtl::Instance().run->cureScore)
                    Count(owed, {RecycleDataCtl::GiftOf(*row)});
        }
        return owed;
    }

    // How one takes part: a tenth of a long run's points at a time.
    const std::map<int, std::function<void()>> ways{
        {27, [] { TiLiActivity::Instance().AddPoints(300); }},
        {29, [] { FireworksEvent::Instance().AddPoints(300); }},
        {30, [] { MissionEvent::Of(30).AddPoints(20); }},
        {32, [] { BalloonEvent::Instance().AddPoints(300); }},
        {34, [] { RescueEvent::Of(34).AddPoints(250); }},
        {35, [] { BeastPrinceEvent::Instance().AddPoints(300); }},
        {36, [] { FishEvent::Instance().AddPoints(200); }},
        {37, [] { IsolaActEvent::Instance().AddPoints(200); }},
        {38, [] { MissionEvent::Of(38).AddPoints(20); }},
        {39, [] { RescueEvent::Of(39).AddPoints(250); }},
        {41, [] { MakeDrinkEvent::Instance().AddPoints(200); }},
        {44, [] { ForgeEvent::Instance().AddPoints(100); }},
        {45, [] { IsolaGradeEvent::Instance().AddPoints(500); }},
        {47, [] { DressPumpkinEvent::Instance().AddPoints(500); }},
        {101, [] { StarEvent::Of(101).Add(4000, {}); }},
        {102, [] { StarEvent::Of(102).Add(4000, {}); }},
        {103, [] { StarEvent::Of(103).Add(4000, {}); }},
        {151, [] { DressEvent::Instance().AddPoints(150); }},
        {106, [] { StarEvent::Of(105).Add(4000, {}); }},
        {107, [] { StarEvent::Of(107).Add(4000, {}); }},
    };

    struct Run {
        Ledger owed;
        int runs = 0, joined = 0;
        bool running = false;
    };
    void LookIn() {
        calendar.Announce();
        TimedEvent::EachSecond();
        CloseAll();
        for (TimedEvent* event : TimedEvent::All()) {
            Run& run = seen[event];
            // The run that was on before has been settled by now, or it is still the same.
            if (Ledger now = OwedBy(*event); !event->HasRun() || now.size() < run.owed.size()) {
                for (const auto& [id, count] : run.owed)
                    owed[id] += count;
                run.owed.clear();
                run.running = false;
            }
            if (!event->IsOpen())
                continue;
            if (!std::exchange(run.running, true))
                ++run.runs;
            if (run.runs % 3 == 0)
                continue;  // not this time
            ++run.joined;
            if (const auto& ids = event->GetPlan().ids; !ids.empty() && ways.contains(ids.front()))
                ways.at(ids.front())();
            run.owed = OwedBy(*event);
        }
        auto& week = RecycleDataCtl::Instance();
        if (week.IsOpen())
            week.run->cureScore += 30;
        week.run.Save();
        seen[&week].owed = OwedBy(week);
        auto& days = SignInEvent::Instance();
        if (int day = days.run ? days.run->getRewardTimes : SignInEvent::kDays; days.WaitsToday() && days.Claim(day) && day < SignInEvent::kLast)
            Count(owed, {SignInEvent::RewardOf(day)});
        Collect();
    }
    // Closes whatever shows itself, until nothing more comes.
    static void CloseAll() {
        auto* queue = Scene::Find<PopupQueue>();
        for (bool quiet = false; !quiet;) {
            Frames(33);
            quiet = queue->DliListIsNull();
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Name() != "PrefabmainPanel") {
                    part->Destroy();
                    quiet = false;
                }
        }
    }

    PlannedCalendar calendar{kNoon};
    std::map<TimedEvent*, Run> seen;
    Ledger earned, owed;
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
            bool ready = std::ranges::any_of(calendar.events, [=](const auto& plan) { return plan->activity_number == id; });
            if (!ready || ways.contains(id)) {  // some of the others have conditions of their own
                EXPECT_EQ(seen[event].runs > 1, ready) << "event " << id << " ran " << seen[event].runs << " times";
            }
        }
    calendar.events.clear();
    for (int look = 0; look < 20; ++look) {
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
    EXPECT_EQ(earned, owed);
}
