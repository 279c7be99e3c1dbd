/*
 * Keeps one shared queue of picture names: Start() fills it and replaces whatever still waited,
 * Step() empties it from the back, and Progress() compares what is left with the size at the
 * start.
 */
#include "engine/assets/Preload.h"

#include <chrono>

#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Pictures.h"

static std::vector<std::string> s_waiting;
static size_t s_all = 0;

static std::vector<std::string> NamesOf(const std::string& label) {
    std::string text;
    ReadFile(ContentFolder() + "/labels.txt", text);
    for (const std::string& line : Split(text, '\n'))
        if (line.starts_with(label + ":"))
            return Pictures::NamesWith(Split(std::string(Trim(line.substr(label.size() + 1))), ' '));
    return {};
}

void Preload::Start(const std::string& label) { Start(NamesOf(label)); }

void Preload::Start(std::vector<std::string> pictures) {
    s_waiting = std::move(pictures);
    s_all = s_waiting.size();
}

void Preload::Step(float seconds) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
    while (!s_waiting.empty()) {
        Pictures::Load(s_waiting.back());
        s_waiting.pop_back();
        // Asked only after a load, so even a call with 0 seconds gets one picture done.
        if (std::chrono::steady_clock::now() >= end)
            return;
    }
}

// With 8 started and 2 waiting: 1 - 2/8 = 0.75. An empty group would divide 0 by 0.
float Preload::Progress() { return s_all == 0 ? 1 : 1 - float(s_waiting.size()) / float(s_all); }
