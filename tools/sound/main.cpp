/*
 * Brings a folder of sounds up to date with its recipes. The shared instruments are read first,
 * then the outdated recipes are gathered as jobs, and threads render them side by side. A mistake
 * in a recipe costs only that sound, while an error in the shared file or the folders ends the
 * run. The exit code is 0 if all went well, 1 after a failure and 2 for wrong usage.
 */
#include "Sound.h"
#include <algorithm>
#include <atomic>
#include <fstream>
#include <iostream>
#include <mutex>
#include <thread>

namespace fs = std::filesystem;

namespace {
struct Job {
    fs::path recipe;
    fs::path made;
};
}

// Only tunes have a song.
static bool IsTune(const fs::path& recipe) {
    // The answer picks the file's extension, by which Make later picks the writer. The word must
    // stand at the very start of a line.
    std::ifstream stream(recipe);
    for (std::string line; std::getline(stream, line);)
        if (line.starts_with("song "))
            return true;
    return false;
}

static void Make(const Job& job, const std::vector<Instrument>& shared) {
    const Sound sound = PlayRecipe(ReadRecipe(job.recipe, shared));
    job.made.extension() == ".ogg" ? WriteOgg(sound, job.made) : WriteWav(sound, job.made);
}

// Sounds whose recipe, shared instruments or maker changed since they were written; long recipes first.
static std::vector<Job> FindJobs(const fs::path& recipes, const fs::path& out, const fs::path& program) {
    const fs::path shared = recipes / "instruments.txt";
    fs::file_time_type newest = fs::last_write_time(shared);
    // Started by bare name through the search path, the program may not be found here; its age is
    // then left out.
    if (fs::exists(program))
        newest = std::max(newest, fs::last_write_time(program));

    std::vector<Job> jobs;
    for (const fs::directory_entry& entry : fs::directory_iterator(recipes)) {
        if (entry.path().extension() != ".txt" || entry.path() == shared)
            continue;
        const fs::path made = out / entry.path().stem().concat(IsTune(entry.path()) ? ".ogg" : ".wav");
        // The check for existence comes first, since asking a missing file for its time throws.
        if (!fs::exists(made) || fs::last_write_time(made) < std::max(newest, entry.last_write_time()))
            jobs.push_back({entry.path(), made});
    }
    // A long recipe begun last would keep one core busy while the others idle.
    std::ranges::sort(jobs, std::greater(), [](const Job& job) { return fs::file_size(job.recipe); });
    return jobs;
}

// Makes the sounds on all cores; gives the number of recipes that failed.
static int MakeSounds(const std::vector<Job>& jobs, const std::vector<Instrument>& shared) {
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    std::mutex printing;
    const auto work = [&] {
        // The atomic step gives each index to one thread only; a thread stops when its index is
        // past the end.
        for (size_t i; (i = next++) < jobs.size();) {
            // An exception that left the thread would end the whole program.
            try {
                Make(jobs[i], shared);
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
    // Destroying a jthread joins it, so `failed` is final when it is read below.
    workers.clear();
    return failed;
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: makesounds RECIPES OUT\n"
                     "Makes OUT/NAME.wav, or NAME.ogg of a tune, from every RECIPES/NAME.txt that changed.\n";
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
