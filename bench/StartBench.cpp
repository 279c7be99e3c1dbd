// How long the game takes from the start of its process to the playable map, and how much memory it needs there. "most"
// is what it may take.
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

static std::string s_folder;

namespace {
struct Run {
    double seconds = 0;    // until it said something
    double megabytes = 0;  // at most, resident
};
}

static Run Play(const std::string& script, const char* display = "--headless") {
    std::ofstream(s_folder + "/script") << script;
    int told[2];
    if (pipe(told) != 0)
        std::abort();
    auto start = std::chrono::steady_clock::now();
    pid_t game = fork();
    if (game == 0) {
        dup2(told[1], STDOUT_FILENO);
        execl(GAME, GAME, display, "--data", (s_folder + "/data").c_str(), "--script",
              (s_folder + "/script").c_str(), nullptr);
        _exit(127);
    }
    close(told[1]);
    Run run;
    char text[256];
    for (bool first = true; read(told[0], text, sizeof text) > 0; first = false)
        if (first)
            run.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    close(told[0]);
    int status;
    rusage usage{};
    if (wait4(game, &status, 0, &usage) != game || status != 0)
        std::abort();
    run.megabytes = double(usage.ru_maxrss) / 1024;
    return run;
}

static void StartToMap(benchmark::State& state) {
    const std::string race = "race PrefabmainPanel\n";
    Play("store GuideId 100\nuntil PrefabmainPanel 30\nwait 2\n");
    // Some virtual machines need longer to hand out pages of memory (SecondsAPage in Play.h) than the game to fill them. There are
    // few large ones.
    setenv("GLIBC_TUNABLES", "glibc.malloc.hugetlb=1", 1);
    for (auto _ : state)
        state.SetIterationTime(Play(race).seconds);
    unsetenv("GLIBC_TUNABLES");
    state.counters["most"] = 500;
    state.counters["MB"] = Play(race).megabytes;
    state.counters["most MB"] = 200;
    // A software that stands in for a graphics card takes half of it.
    state.counters["MB of its own"] = Play(race, "--plain").megabytes;
}
BENCHMARK(StartToMap)->UseManualTime()->Iterations(9)->Unit(benchmark::kMillisecond);

static void EveryLandOpen(benchmark::State& state) {
    std::string script = "race PrefabmainPanel\n";
    for (int land = 2; land <= 33; ++land)
        script += "land " + std::to_string(land) + "\n";
    // A player looks at all of it, near and far.
    for (const char* view : {"0,0,0 5.3", "9,0,0 5.3", "-9,0,0 5.3", "0,9,0 5.3", "0,-9,0 5.3", "0,0,0 11", "0,0,0 3"})
        script += "look " + std::string(view) + "\nwait 0.2\nshot " + s_folder + "/view.png\n";
    double most = 0;
    for (auto _ : state)
        most = std::max(most, Play(script, "--plain").megabytes);  // a phone has a graphics card
    state.counters["MB"] = most;
    state.counters["most MB"] = 150;
}
BENCHMARK(EveryLandOpen)->Iterations(1)->Unit(benchmark::kMillisecond);

int main(int count, char** arguments) {
    char folder[] = "/tmp/fablemere-bench-XXXXXX";
    s_folder = mkdtemp(folder);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    std::filesystem::remove_all(s_folder);
}
