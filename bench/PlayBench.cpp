// What players feel late in the game, with every land open: the frames in which much happens at once, the way from map to
// map, and what goes to the disk. "most" is what each may cost. The time of a frame is that of the game's own thread, so
// that neither drawing in software nor other programs count; how often it waited for the disk stands beside it.
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "bench/Play.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/net/NetManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "server/ApiServer.h"

constexpr double kMost = 8;  // where much is new

static std::string s_folder;           // for what is kept during a run
static std::function<void()> s_first;  // is done within the next frame, where a finger would do it

namespace {
// Looks on while frames go by. On the way to another map the last picture stands still until all of the new one can be seen:
// such frames keep players waiting, and are told apart.
class Watch {
public:
    explicit Watch(double most = kMost) : m_most(most) {
        App::SetBlind(false);
        for (int i = 0; i < 30 || Drawing::LastFrame().calls == 0; ++i)
            App::Draw();
    }
    ~Watch() { App::SetBlind(true); }

    // Gives the longest of these.
    double Play(int frames, const std::function<void()>& first = [] {}) {
        double longest = 0;
        for (int i = 0; i < frames; ++i) {
            const long waits = Waits();
            if (i == 0)
                s_first = first;
            const double took = 1000 * Seconds([] { App::Frame(1 / 60.f); });
            m_waits += Waits() - waits;
            if (Drawing::LastFrame().calls == 0) {
                m_unseen += took;
                continue;
            }
            longest = std::max(longest, took);
            m_slow += took > m_most;
            m_switches = std::max(m_switches, Drawing::LastFrame().switches);
        }
        m_longest = std::max(m_longest, longest);
        return longest;
    }
    void Tell(benchmark::State& state) const {
        state.counters["longest"] = m_longest;
        state.counters["most"] = m_most;
        state.counters["frames over it"] = m_slow;
        state.counters["waits for the disk"] = double(m_waits);
        state.counters["switches"] = m_switches;
        if (m_unseen > 0)
            state.counters["ms unseen"] = m_unseen;
    }

private:
    static long Waits() {
        rusage usage{};
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_majflt;
    }
    double m_most, m_longest = 0, m_unseen = 0;
    int m_slow = 0, m_switches = 0;
    long m_waits = 0;
};
}

static void CloseAll() {
    for (Object* part : Scene::Find("Canvas")->Children())
        if (part->Get<BaseDialog>() || PopupQueue::covers(*part))
            part->Destroy();
    Frames(5);
}

// Five cells side by side
static std::vector<Cell> RoomForFive() {
    const auto& map = GlobalManager::mainMapCtl();
    for (const auto& tile : map.idleList) {
        std::vector<Cell> cells;
        for (Cell step : {Cell{0, 0}, {0, 1}, {0, 2}, {1, 1}, {1, 0}})
            if (Cell cell = Cell::Of(tile->localPos) + step; map.IsInIdleList(cell.Key()) >= 0)
                cells.push_back(cell);
        if (cells.size() == 5)
            return cells;
    }
    return {};
}

static double WrittenBytes() {
    std::ifstream counts("/proc/self/io");
    for (std::string name; counts >> name;)
        if (double bytes; counts >> bytes && name == "wchar:")
            return bytes;
    return 0;
}

// Five things come and are merged every four seconds, as somebody does who knows the game.
static void WriteAMinute(benchmark::State& state) {
    auto& board = *ItemCreateManager::Instance();
    CloseAll();
    const std::vector<Cell> cells = RoomForFive();
    if (cells.empty())
        return state.SkipWithError("there is no room");
    View::Main()->Owner().SetPosition(Grid::Centre(cells[0]));
    Frames(60);
    Store::Secure();
    const double before = WrittenBytes();
    for (auto _ : state)
        for (int merge = 0; merge < 15; ++merge) {
            for (Cell cell : cells) {
                if (Object* item = board.GetItemByLoacl(cell))
                    item->Send("DestroyItem");
                board.CreateItemByIdLocal("60", cell.Key());
                Frames(30);
            }
            CloseAll();
            Input::Press(0, View::ToScreen(Grid::Centre(cells[4])));
            Frames(2);
            Input::Move(0, View::ToScreen(Grid::Centre(cells[0])));
            Frames(2);
            Input::Release(0);
            Frames(81);
            if (GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cells[0].Key())->itemId != "70")
                return state.SkipWithError("nothing was merged");
        }
    state.counters["kB"] = (WrittenBytes() - before) / 1000;
    state.counters["most"] = 1000;
}
BENCHMARK(WriteAMinute)->Iterations(1)->Unit(benchmark::kMillisecond);

// What has ended may still wait for somebody to take its rewards.
static int RunningEvents() {
    return int(std::ranges::count_if(TimedEvent::All(), [](const TimedEvent* event) { return event->HasRun() && !event->IsOver(); }));
}

// The server names so many that start now.
static void Name(int events) {
    CloseAll();
    GameData::Instance().playInfo->playerLevel = 30;
    for (const TimedEvent* event : TimedEvent::All()) {
        if (event->HasRun() || event->GetPlan().ids.empty() || event->GetPlan().button.empty() || events-- <= 0)
            continue;
        auto entry = std::make_shared<ActivityServerInfo>();
        entry->activity_number = event->GetPlan().ids.front();
        entry->scope = 1;
        entry->activity_time = ToText(Clock::Now());
        entry->activity_param = "0,1,2";
        CommondInfo::activityDic[entry->activity_number] = entry;
    }
}

static void EventsBegin(benchmark::State& state) {
    Name(25);  // some exclude each other
    const int before = RunningEvents();
    Watch watch;
    for (auto _ : state)
        watch.Play(300);
    watch.Tell(state);
    state.counters["events"] = RunningEvents() - before;
}
BENCHMARK(EventsBegin)->Iterations(1)->Unit(benchmark::kMillisecond);

// Those of events are the largest: each has a world of its own.
static void OpenFiftyDialogs(benchmark::State& state) {
    Name(100);
    Frames(200);
    IslandRuns::InitFixLandInfo();
    std::vector<std::pair<std::string, std::function<void()>>> dialogs;
    for (TimedEvent* event : TimedEvent::All())
        if (event->IsOpen())
            dialogs.emplace_back(event->GetPlan().dialog, [=] { event->Open(); });
    for (const char* name : {"OpenFindFaultDlg", "OpenTuJian", "OpenSignInDlg", "SettingDlg", "DailyTaskDlg", "DialogShop", "OpenDiamondShop", "PetDlg",
                             "GetHeadPanel", "DressYiGuiDlg", "EmailDlg", "WeeklyTaskDesc", "RankingListDlg", "ZooJumpPanel", "OpenLandStarDlg", "OpenZuruvLandDlg",
                             "FairytownbuildComplete"})
        dialogs.emplace_back(name, [=] { DialogManager::HasOpener(name) ? DialogManager::Call(name, 1) : DialogManager::Open(name); });
    dialogs.emplace_back("a chest", [] { DialogManager::Call("OpenBoxDlg", std::string("1720")); });
    dialogs.emplace_back("a friend", [] { DialogManager::Call("OpenRoleDialog", std::pair(4160, std::string("10"))); });
    dialogs.emplace_back("rewards", [] {
        DialogManager::Call("OpenNewRewardDialog", std::vector<ItemReawrdInfo>{{2015, 500}, {1720, 2}, {60, 3}});
    });
    std::string slow;
    Watch watch;
    for (auto _ : state)
        for (const auto& [name, open] : dialogs) {
            CloseAll();
            if (double longest = watch.Play(40, open); longest > kMost)
                slow += name + " " + ToText(int(longest)) + " ";
        }
    watch.Tell(state);
    state.counters["dialogs"] = double(dialogs.size());
    state.SetLabel(slow);
}
BENCHMARK(OpenFiftyDialogs)->Iterations(1)->Unit(benchmark::kMillisecond);

static void ADayBegins(benchmark::State& state) {
    CloseAll();
    Clock::Shift(86400);
    Watch watch;
    for (auto _ : state)
        watch.Play(300);
    watch.Tell(state);
}
BENCHMARK(ADayBegins)->Iterations(1)->Unit(benchmark::kMillisecond);

// An end waits until whoever has just come has touched the map.
static void BeginToPlay() {
    CloseAll();
    Input::Press(0, Window::Size() / 2);
    Frames(2);
    Input::Release(0);
    Frames(30);
    CloseAll();
}

// A month later; the day itself has begun already.
static void EventsEnd(benchmark::State& state) {
    BeginToPlay();
    const int before = RunningEvents();
    Clock::Shift(30 * 86400);
    CommonUtils::ConverDateTimeToLong(Clock::Now());
    Watch watch;
    for (auto _ : state)
        watch.Play(300);
    watch.Tell(state);
    state.counters["events"] = before - RunningEvents();
}
BENCHMARK(EventsEnd)->Iterations(1)->Unit(benchmark::kMillisecond);

// Sixty gifts in one moment, each with its own
static void PlanesCome(benchmark::State& state) {
    constexpr int kPlanes = 60;
    CloseAll();
    Watch watch(4);
    for (auto _ : state)
        watch.Play(2 * kPlanes, [] {
            for (int i = 0; i < kPlanes; ++i)
                Rewards::Grant({{60, 1}});
            Rewards::Fly({}, {});
        });
    watch.Tell(state);
}
BENCHMARK(PlanesCome)->Iterations(1)->Unit(benchmark::kMillisecond);

static double Megabytes() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// As a player would feel it: a frame lasts as long as it takes, but no less than a sixtieth.
static double Travel(const std::string& map) {
    double seconds = 0;
    BaseDialog::ChangToScene(map);
    while (Scene::Name() != map && seconds < 60)
        seconds += std::max(1 / 60., Seconds([] { App::Frame(1 / 60.f); }));
    App::SetBlind(false);
    Frames(5);
    App::SetBlind(true);
    return seconds;
}

static void TenJourneys(benchmark::State& state) {
    CommondInfo::offline = true;
    double longest = 0, first = 0;
    for (auto _ : state)
        for (int journey = 0; journey < 10; ++journey) {
            const double there = Travel("ZoomScene"), back = Travel("MainScene");
            longest = std::max({longest, there, back});
            if (journey == 0)
                first = Megabytes();
        }
    state.counters["longest"] = longest;
    state.counters["most"] = 0.5;
    state.counters["MB after one"] = first;
    state.counters["MB after ten"] = Megabytes();
    state.counters["MB in use"] = double(mallinfo2().uordblks) / (1 << 20);
}
BENCHMARK(TenJourneys)->Iterations(1)->Unit(benchmark::kMillisecond);

// Somebody comes back to a map that they have seen, and goes home again.
static void ComeBackTo(const char* map, benchmark::State& state) {
    CommondInfo::offline = true;
    Travel(map);
    Travel("MainScene");
    Frames(60);
    Watch watch;
    for (auto _ : state)
        for (const char* next : {map, "MainScene"}) {
            BaseDialog::ChangToScene(next);
            watch.Play(150);
            if (Scene::Name() != next)
                state.SkipWithError("the map wasn't entered");
        }
    watch.Tell(state);
}

// Every family has its house.
static void ComeBackToTheZoo(benchmark::State& state) {
    for (const auto& area : GameModelManager::Instance().GetZooMapUnLockList()) {
        RoleData::Instance().AddUnlockType(area->maptype);
        RoleData::Instance().SetHandbookInfo(ToText(area->unLocalAnimal), 1);
    }
    ComeBackTo("ZoomScene", state);
}
BENCHMARK(ComeBackToTheZoo)->Iterations(1)->Unit(benchmark::kMillisecond);

// All houses stand again.
static void ComeBackToTheTown(benchmark::State& state) {
    constexpr int kInvitation = 10001;
    auto& town = FairytownDataCtl::Instance();
    GameData::Instance().playInfoCtl.AddStoryId(kInvitation);
    town.CheckFairytownIsopen();
    for (int street = 1; street <= FairytownDataCtl::kAreas; ++street) {
        town.fairytownData->AddFairytownAreaInfo(street)->mapisopen = true;
        for (const auto& house : SeasonRows::GetZuruvTownConfig(street)) {
            town.PickUpItemPart(house->needid);
            town.BuildPartCompete(street, house->partid);
        }
    }
    if (town.GetBuildCount() == 0)
        return state.SkipWithError("nothing was built");
    ComeBackTo(FairytownDataCtl::scene, state);
}
BENCHMARK(ComeBackToTheTown)->Iterations(1)->Unit(benchmark::kMillisecond);

static void ComeBackToTheValley(benchmark::State& state) {
    if (!ExplorOpenCtl::Instance().HasRun())
        ExplorOpenCtl::Instance().CreateOpenInfo();
    ComeBackTo(ExplorOpenCtl::scene, state);
}
BENCHMARK(ComeBackToTheValley)->Iterations(1)->Unit(benchmark::kMillisecond);

// What has changed within a minute goes to a server of its own. "usual" is the middle one of the longest frames, since memory
// is new to the first; "answer" is how long it takes until it is stored there.
static void UploadAMinute(benchmark::State& state) {
    ApiServer server;
    server.Start({.database = s_folder + "/server.db", .content = CONTENT "/server", .appkey = "k", .appSecret = "s",
                  .platformSecret = "p"});
    NetManager::SetServer(server.Address(), "k", "s");
    const VEKUserInfo guest{.id = "a", .isGuest = true, .token = Sign("p", {"account", "a"})};
    CommondInfo::vekUserInfo = std::make_shared<VEKUserInfo>(guest);
    NetManager::LoginRequestUserData({});
    NetManager::Finish(5);
    CommondInfo::offline = false;
    CommondInfo::isLoginFoundOpen = true;
    NetManager::UpGameDataToServer();
    NetManager::Finish(5);
    constexpr int kMinutes = 10;
    std::vector<double> longest(kMinutes);
    double answer = 0;
    for (auto _ : state)
        for (double& frame : longest) {
            ++GameData::Instance().playInfo->gold;
            bool ended = false, good = false;
            s_first = [&] { NetManager::UpGameDataToServer([&](bool stored) { ended = true, good = stored; }, true); };
            answer += Seconds([&] {
                while (!ended)
                    frame = std::max(frame, 1000 * Seconds([] { App::Frame(1 / 60.f); }));
            }, CLOCK_MONOTONIC);
            if (!good)
                state.SkipWithError("it wasn't stored");
        }
    std::ranges::sort(longest);
    state.counters["usual"] = longest[kMinutes / 2];
    state.counters["longest"] = longest.back();
    state.counters["most"] = 3;  // one of these frames writes down all that a rich player has: 0.9 MB of text
    state.counters["answer"] = 1000 * answer / kMinutes;
    Http::Close();
    CommondInfo::loginInfo = nullptr;
}
BENCHMARK(UploadAMinute)->Iterations(1)->Unit(benchmark::kMillisecond);

// The pictures lie on the disk, as on a phone that hasn't shown them today.
static void ForgetPictures() {
    for (const char* folder : {"/pictures", "/scenes"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(std::string(ASSETS) + folder))
            if (file.is_regular_file()) {
                const int opened = open(file.path().c_str(), O_RDONLY);
                posix_fadvise(opened, 0, 0, POSIX_FADV_DONTNEED);
                close(opened);
            }
}

int main(int count, char** arguments) {
    char folder[] = "/tmp/fablemere-bench-XXXXXX";
    s_folder = mkdtemp(folder);
    ForgetPictures();
    if (!App::Open({.content = CONTENT, .assets = ASSETS, .store = s_folder + "/progress", .headless = true, .blind = true}))
        return 1;
    EnterMap();
    Frames(60);
    OpenEveryLand();
    Frames(240);
    Drawing::patience = Drawing::usualPatience / 4;  // as on a phone four times slower, for which all limits leave room
    App::EachFrame([] {
        if (auto first = std::exchange(s_first, {}))
            first();
    });
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    App::Close();
    std::filesystem::remove_all(s_folder);
}
