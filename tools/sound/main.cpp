#include "Sound.h"
#include <algorithm>
#include <atomic>
#include <iostream>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

namespace {
struct Job {
    fs::path recipe;
    fs::path wav;
};
}

// Sounds whose recipe, shared instruments or maker changed since they were written; long recipes first.
static std::vector<Job> FindJobs(const fs::path& recipes, const fs::path& out, const fs::path& program)
{
    const fs::path shared = recipes / "instruments.txt";
    fs::file_time_type newest = fs::last_write_time(shared);
    if (fs::exists(program))
        newest = std::max(newest, fs::last_write_time(program));

    std::vector<Job> jobs;
    for (const fs::directory_entry& entry : fs::directory_iterator(recipes)) {
        const fs::path wav = out / entry.path().stem().concat(".wav");
        if (entry.path().extension() != ".txt" || entry.path() == shared)
            continue;
        if (!fs::exists(wav) || fs::last_write_time(wav) < std::max(newest, entry.last_write_time()))
            jobs.push_back({entry.path(), wav});
    }
    std::ranges::sort(jobs, std::greater(), [](const Job& job) { return fs::file_size(job.recipe); });
    return jobs;
}

// Makes the sounds on all cores; gives the number of recipes that failed.
static int MakeSounds(const std::vector<Job>& jobs, const std::vector<Instrument>& shared)
{
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    std::mutex printing;
    const auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                WriteWav(PlayRecipe(ReadRecipe(jobs[i].recipe, shared)), jobs[i].wav);
            } catch (const std::exception& error) {
                ++failed;
                const std::lock_guard lock(printing);
                std::cerr << error.what() << '\n';
            }
        }
    };
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back(work);
    workers.clear();
    return failed;
}

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "usage: makesounds RECIPES OUT\n"
                     "Makes OUT/NAME.wav from every RECIPES/NAME.txt that changed.\n";
        return 2;
    }
    try {
        const fs::path recipes = arguments[1], out = arguments[2];
        fs::create_directories(out);
        const std::vector<Instrument> shared = ReadInstruments(recipes / "instruments.txt");
        const std::vector<Job> jobs = FindJobs(recipes, out, arguments[0]);
        const int failed = MakeSounds(jobs, shared);
        std::cout << jobs.size() - failed << " sounds made\n";
        return failed > 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
