// Days as people live them: they come in the morning, at noon and in the evening, or less often, and play for as long as
// there is something to do.
//     DAYS=30 SEED=3 WHO=eager MORE=1 build/game_tests --gtest_filter='DaysTest*'
// FIELDS=999 buys all fields that the shop sells, day by day. MORE=1 tells what the story asks for, what lies about and where
// it came from. LOOK=FOLDER leaves pictures: the land from above on four of the days, and the screen of whoever found nothing
// to do. KEEP=FOLDER leaves the progress after the last day, for fablemere --data.
#include <cmath>
#include <filesystem>
#include <limits>

#include "HonestPlayer.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/land/Scenery.h"
#include "game/ui/Moment.h"
#include "tests/game/calendar/PlannedCalendar.h"

namespace {
struct Habits {
    const char* name;
    int firstEvening;                                // minutes
    std::vector<std::pair<int, int>> visits;         // at which hour, and how many minutes at most
    int pause;                                       // seconds for each action
    int waitForLand;                                 // days at most, or 0 for those who seldom come
};
class DaysTest : public HonestPlayer {
protected:
    static constexpr int64_t kHour = 3600, kDay = 24 * kHour;

    void TearDown() override {
        CommondInfo::activityDic.Clear();  // nobody else has these events
        HonestPlayer::TearDown();
    }

    // What covers the map before a finger gets to it: dialogs, stories, lessons, and arrows that let nothing else be touched.
    static std::vector<std::string> Greetings() {
        std::vector<std::string> shown;
        std::vector<Ref<Object>> seen;
        auto look = [&](Object* part) {
            if (!part || !part->Shown() || Holds(seen, Ref<Object>(part)))
                return false;
            shown.push_back(part->Name());
            seen.push_back(part);
            return true;
        };
        for (int quiet = 0; quiet < 8; ++quiet) {
            Frames(30);
            for (Object* part : Scene::Find("Canvas")->Children())
                if (PopupQueue::Covers(part) && !IsMoment(*part) && look(part))
                    quiet = 0;
            for (const char* mask : {"dailyMask", "zooMask", "guidebase"})
                if (auto lesson = Scene::Find(mask); lesson && look(lesson))
                    quiet = 0;
            if (Object* button = WayOn())
                Touch(button->Position());
        }
        return shown;
    }
    static std::string OnScreen() {
        std::string names;
        for (Object* part : Scene::Find("Canvas")->Children())
            if (part->Shown())
                names += " " + part->Name();
        return names;
    }
    // What they meet for the first time, apart from things: functions, lands, friends, events.
    std::string News() {
        std::string news;
        auto meet = [&](const std::string& what) {
            if (m_met.insert(what).second)
                news += " " + what;
        };
        for (int function : player().openFunList)
            meet("f" + ToText(function));
        for (TimedEvent* event : TimedEvent::All())
            if (event->IsOpen() && !event->GetPlan().ids.empty())
                meet("e" + ToText(event->GetPlan().ids.front()));
        return news;
    }
    // What the story has asked for all the while, once it is done: "t2132:9" stood for nine days. On the last day also the rest
    std::string LongTasks(int day, bool isLast) {
        constexpr int kLong = 4;
        std::string tasks;
        const auto& now = TaskModel::Instance().taskStateDic;
        for (const auto& [task, state] : now)
            m_asked.try_emplace(task, day);
        std::erase_if(m_asked, [&](const auto& asked) {
            const bool isOver = isLast || !now.Has(asked.first);
            if (isOver && day - asked.second >= kLong)
                tasks += " t" + ToText(asked.first) + ":" + ToText(day - asked.second);
            return isOver;
        });
        return tasks;
    }
    // As long as there is land under clouds that play opens, and not money
    static bool LandIsLeft() {
        return std::ranges::any_of(LandRows::mainUnLockList(), [](const auto& area) {
            return area->needRole >= 0 && !Holds(player().openMapTypeList, area->mapType);
        });
    }
    // How much of the open land has something on it, as one sees it from above: items, what trees have left behind, scenery
    static int SeenOnLand() {
        std::set<std::string> cells, filled;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            cells.insert(key);
            if (!tile->Empty())
                filled.insert(key);
        }
        for (const auto& row : LandRows::MainMapTypeTileDic().at(0))
            if (Holds(player().openMapTypeList, row->tileSubType))
                cells.insert(row->localPos);
        for (Object* trace : Scene::Find("traces")->Children())
            filled.insert(Grid::At(trace->Position() + Vec3(0, 0.1f)).Key());
        for (Scenery* sight : Scene::FindAll<Scenery>())
            filled.insert(sight->cell);
        return int(std::ranges::count_if(filled, [&](const std::string& cell) { return cells.contains(cell); }) * 100 / int(cells.size()));
    }
    // What the story asks for, how far that is, and where "Go" leads
    void TellTasks(int day) {
        for (const auto& [task, state] : TaskModel::Instance().taskStateDic) {
            Rec<TaskInfo> row = TaskModel::RowOf(task);
            std::string cell = TaskDialog::GoalOf(*row);
            auto tile = GlobalManager::mainMapCtl().m_openDic.Get(cell);
            std::cout << "task " << task << " since day " << m_asked[task] << " of " << day << ": " << state->completeTime << "/" << row->jindu
                      << ", leads to " << (tile ? tile->itemId + " at " + cell : "no cell") << std::endl;
        }
    }
    // What lies about, and where everything comes from
    static void TellMore() {
        std::map<std::string, int> counts;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            ++counts[tile->itemId];
        Sums("on the land", counts, 1);
        std::map<std::string, int> came, states;
        for (const auto& [way, count] : m_came)
            if (int lying = counts[way.substr(0, way.find(' '))]; lying >= 10)
                came[way] = count;
        Sums("those that lie about most came", came);
        for (const auto& field : FarmModel::Instance().farmStateList)
            ++states["fields in state " + ToText(field->state)];
        for (const auto& tree : KanFaModel::Instance().kanFaList)
            ++states["trees and rocks in state " + ToText(tree->state) + (m_later[tree->localplace] > Clock::Now() ? " that don't answer" : "")];
        states["sites"] = int(BuildModel::Instance().m_buildList.size());
        Sums("of them", states);
        Sums("actions", m_done);
        Sums("in vain", m_vain);
        Sums("before trees stood", m_hidden);
        Sums("experience came from", m_learnt);
        Sums("stamina came from", m_rested);
        Sums("stamina went into", m_tired);
        Sums("energy came from", m_lit);
        Sums("minutes for which each wish was the one that they saw", m_cards, 60 / m_pace);
    }
    // Numbers stay numbers.
    static std::function<void()> Copy(const std::string& key) {
        constexpr int64_t kNone = std::numeric_limits<int64_t>::min();
        if (int64_t number = Store::Int64(key, kNone); number != kNone)
            return [=] { Store::SetInt(key, number); };
        if (float fraction = Store::Float(key, NAN); !std::isnan(fraction))
            return [=] { Store::SetFloat(key, fraction); };
        return [key, text = Store::Text(key)] { Store::SetText(key, text); };
    }
    static void Keep(const std::string& folder) {
        std::vector<std::function<void()>> entries;
        Store::Flush();
        for (const std::string& key : Store::Keys())
            entries.push_back(Copy(key));
        std::cout << "kept at " << Clock::Now() << "; a script takes the clock there, but first the server's, which would count: "
                  << "server v1/index/getCurrentTime down" << std::endl;
        std::filesystem::create_directories(folder);
        Store::Open(folder + "/progress");
        for (const auto& write : entries)
            write();
        Store::Finish();
    }
    void Live(const Habits& who, int days) {
        constexpr int kPictures[]{1, 3, 10, 30};
        std::cout << who.name << "\nday level lands friends things min idle popups coins gems energy stamina full  seen fields new" << std::endl;
        int64_t midnight = Clock::Now() / kDay * kDay;
        PlannedCalendar calendar(midnight + 20 * kHour);
        m_pace = who.pause;
        m_stride = 20;
        size_t lands = 0;
        int newestLand = 0;  // the day on which it came
        for (int day = 1; day <= days; ++day, midnight += kDay) {
            size_t things = m_seen.size();
            int minutes = 0, idle = IdleMinutes();
            std::vector<std::string> most;
            std::string news;
            for (auto [hour, atMost] : day == 1 ? std::vector{std::pair{20, who.firstEvening}} : who.visits) {
                Clock::Shift(midnight + hour * kHour - Clock::Now());
                calendar.Announce();
                Enter();
                if (auto shown = Greetings(); shown.size() > most.size())
                    most = shown;
                minutes += Play(atMost * 60, 90) / 60;
                news += News();
            }
            news += LongTasks(day, day == days);
            const PlayInfo& owned = player();
            int cells = int(GlobalManager::mainMapCtl().m_openDic.Count());
            std::cout << std::setw(3) << day << std::setw(6) << owned.playerLevel << std::setw(6) << owned.openMapTypeList.size()
                      << std::setw(8) << owned.roleLevel << std::setw(7) << m_seen.size() - things << std::setw(4) << minutes
                      << std::setw(5) << IdleMinutes() - idle << std::setw(7) << most.size() << std::setw(6) << owned.gold
                      << std::setw(5) << owned.zuanShi << std::setw(7) << owned.nengLiang << std::setw(8) << owned.tiLi
                      << std::setw(4) << 100 - GlobalManager::mainMapCtl().ManyCellsLeft() * 100 / std::max(1, cells) << "%"
                      << std::setw(5) << SeenOnLand() << "%" << std::setw(7) << FarmModel::Instance().farmStateList.size() << "  " << news
                      << (most.size() > 2 ? " | " + Join(most, " ") : "") << std::endl;
            if (Holds(kPictures, day))
                TakeLandPicture("day" + ToText(100 + day).substr(1));
            if (minutes < 10)
                TakePlayersPicture(1000 + day);
            if (std::getenv("MORE")) {
                TellTasks(day);
                TellMore();
            }
            if (owned.openMapTypeList.size() != lands)
                newestLand = day;
            lands = owned.openMapTypeList.size();
            if (who.waitForLand > 0 && LandIsLeft()) {
                EXPECT_LE(day - newestLand, who.waitForLand) << "the newest land came on day " << newestLand;
            }
            EXPECT_GE(minutes, 10) << "nothing to do on day " << day << ", with these on the screen:" << OnScreen();
        }
    }
    std::set<std::string> m_met;
    std::map<int, int> m_asked;  // since which day
};
}

TEST_F(DaysTest, AreNeverWithoutNews) {
    static const Habits kPeople[]{{"eager", 120, {{8, 20}, {13, 15}, {20, 60}}, 3, 4},
                                  {"hourly", 75, {{8, 15}, {13, 10}, {20, 35}}, 3, 4},
                                  {"casual", 45, {{8, 10}, {20, 25}}, 3, 4},
                                  {"slow", 25, {{20, 20}}, 6, 0}};
    Random::Seed(uint64_t(Setting("SEED", 5)));
    m_fields = size_t(Setting("FIELDS", 6));
    std::string who = std::getenv("WHO") ? std::getenv("WHO") : "casual";
    const int days = Setting("DAYS", 10);
    for (const Habits& habits : kPeople)
        if (habits.name == who)
            Live(habits, days);
    if (const char* folder = std::getenv("KEEP"))
        Keep(folder);
    EXPECT_GE(player().openMapTypeList.size(), 10u);
    constexpr int kLandLasts = 32;
    if (days <= kLandLasts) {
        EXPECT_TRUE(LandIsLeft()) << "the land shall last for most of five weeks, also for whoever plays most";
    }
    if (days <= 10) {
        EXPECT_LE(player().openMapTypeList.size(), 23u) << "from the second week on land comes every second or third day";
    }
}
