#include "engine/app/Script.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <thread>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/world/Grid.h"

using Words = std::vector<std::string>;

static bool Fail(const std::string& why) {
    std::printf("failed: %s\n", why.c_str());
    return false;
}

static std::string s_film;  // the folder that takes a picture of each frame
static int s_filmed = 0;

static void Wait(float seconds) {
    constexpr float kFrame = 1 / 60.f;
    for (int frames = std::max(1, int(seconds / kFrame + 0.5f)); frames > 0; --frames) {
        App::Frame(kFrame);
        if (!s_film.empty())
            Window::Screenshot(s_film + "/" + ToText(++s_filmed) + ".jpg");
        if (App::Awaits())
            std::this_thread::sleep_for(std::chrono::duration<float>(kFrame));
    }
}

// The middle of what a word names, in pixels.
static std::optional<Vec2> PointOf(const std::string& word) {
    auto parts = Split(word, ',');
    if (parts.size() == 2 && word.find_first_not_of("0123456789.,-") == std::string::npos)
        return Vec2(float(ToDouble(parts[0])), float(ToDouble(parts[1]))) * Window::Scale();
    if (word.starts_with("cell:"))
        return View::ToScreen(Grid::Centre(Cell::Of(word.substr(5) + ",0")));
    auto object = Scene::Find(word);
    if (!object)
        return {};
    return View::ToScreen(object->ToWorld(object->Box().Centre()));
}

static int s_finger = 0;

static bool Tap(const Words& words) {
    auto point = PointOf(words.at(0));
    if (!point)
        return Fail("nothing called " + words[0] + " is shown");
    Input::Press(s_finger, *point);
    Wait(0.05f);
    Input::Release(s_finger);
    Wait(0.05f);
    return true;
}

static bool Drag(const Words& words) {
    auto from = PointOf(words.at(0)), to = PointOf(words.at(1));
    if (!from || !to)
        return Fail("nothing called " + words[from ? 1 : 0] + " is shown");
    int steps = std::max(2, int((words.size() > 2 ? ToDouble(words[2]) : 0.3) * 60));
    Input::Press(s_finger, *from);
    Wait(0);
    for (int i = 1; i <= steps; ++i) {
        Input::Move(s_finger, *from + (*to - *from) * (float(i) / float(steps)));
        Wait(0);
    }
    Input::Release(s_finger);
    Wait(0.05f);
    return true;
}

static bool UntilShown(const Words& words) {
    bool gone = words.at(0) == "gone";
    const std::string& path = words.at(gone ? 1 : 0);
    size_t limit = gone ? 2 : 1;
    double end = Clock::Time() + (words.size() > limit ? ToDouble(words[limit]) : 10);
    while (bool(Scene::Find(path)) == gone) {
        if (Clock::Time() > end)
            return Fail(path + (gone ? " stays" : " doesn't come"));
        Wait(0);
    }
    return true;
}

static std::string TextOf(const Object& object) {
    auto label = object.GetDown<Label>();
    return label ? label->GetText() : "";
}

static bool Expect(const Words& words) {
    auto object = Scene::Find(words.at(0));
    if (!object)
        return Fail(words[0] + " isn't shown");
    std::string wanted = Join({words.begin() + 1, words.end()}, " ");
    if (!wanted.empty() && TextOf(*object) != wanted)
        return Fail(words[0] + " shows \"" + TextOf(*object) + "\"");
    return true;
}

static void Print(const Object& object, int depth) {
    Vec2 screen = View::ToScreen(object.Position()) / Window::Scale();
    auto label = object.Get<Label>();
    std::printf("%*s%s%s  %.0f,%.0f  %.0fx%.0f%s%s%s\n", depth * 2, "", object.Name().c_str(), object.Shown() ? "" : " (hidden)",
                screen.x, screen.y, object.Size().x, object.Size().y, label ? "  \"" : "", label ? label->GetText().c_str() : "",
                label ? "\"" : "");
    for (Object* child : object.Children())
        Print(*child, depth + 1);
}

// What has just changed its place or size finds its best look over some frames.
static bool Shoot(const std::string& file) {
    constexpr int kLeast = 3, kMost = 20;
    Wait(0);
    for (int i = 0; i < kLeast || (i < kMost && Drawing::LastFrame().resized > 0); ++i)
        App::Draw();
    return Window::Screenshot(file) || Fail("can't write " + file);
}

static bool Film(const Words& words) {
    s_film = words.empty() ? "" : words[0];
    s_filmed = 0;
    App::SetBlind(words.empty());
    Drawing::patience = words.empty() ? 0 : Drawing::usualPatience;
    return true;
}

static std::map<std::string, std::function<bool(const Words&)>>& Known() {
    static std::map<std::string, std::function<bool(const Words&)>> words{
        {"wait", [](const Words& w) { Wait(float(ToDouble(w.at(0)))); return true; }},
        {"finger", [](const Words& w) { s_finger = ToInt(w.at(0)); return true; }},
        {"tap", Tap},
        {"drag", Drag},
        {"press", [](const Words& w) {
             auto point = PointOf(w.at(0));
             if (point)
                 Input::Press(s_finger, *point);
             Wait(0);
             return point || Fail("nothing called " + w[0] + " is shown");
         }},
        {"move", [](const Words& w) {
             auto point = PointOf(w.at(0));
             if (point)
                 Input::Move(s_finger, *point);
             Wait(0);
             return point || Fail("nothing called " + w[0] + " is shown");
         }},
        {"release", [](const Words&) { Input::Release(s_finger); Wait(0); return true; }},
        {"wheel", [](const Words& w) { Input::Wheel(float(ToDouble(w.at(0)))); Wait(0); return true; }},
        {"type", [](const Words& w) { Input::Type(Join(w, " ")); Wait(0); return true; }},
        {"key", [](const Words& w) {
             Input::Strike(w.at(0) == "back" ? Input::Key::Back : w[0] == "enter" ? Input::Key::Enter : Input::Key::Erase);
             Wait(0);
             return true;
         }},
        {"until", UntilShown},
        {"expect", Expect},
        {"print", [](const Words& w) {
             Object* object = w.empty() ? &Scene::Root() : Scene::Find(w[0]).Get();
             if (object)
                 Print(*object, 0);
             return object || Fail(w[0] + " isn't shown");
         }},
        {"shot", [](const Words& w) { return Shoot(w.at(0)); }},
        {"film", Film},
        {"clock", [](const Words& w) { Clock::Shift(ToInt64(w.at(0))); Wait(0); return true; }},
        {"leave", [](const Words& w) {
             App::paused();
             Clock::Shift(ToInt64(w.at(0)));
             App::resumed();
             return true;
         }},
        {"size", [](const Words& w) {
             auto parts = Split(w.at(0), 'x');
             Window::Resize(ToInt(parts.at(0)), ToInt(parts.at(1)));
             Wait(0.1f);
             return true;
         }},
    };
    return words;
}

void Script::AddWord(const std::string& word, std::function<bool(const Words&)> play) { Known()[word] = std::move(play); }

bool Script::PlayLine(const std::string& line) {
    Words words;
    for (const std::string& word : Split(line.substr(0, line.starts_with('#') ? 0 : line.find(" #")), ' '))
        if (!Trim(word).empty())
            words.emplace_back(Trim(word));
    if (words.empty())
        return true;
    auto known = Known().find(words[0]);
    if (known == Known().end())
        return Fail("no word \"" + words[0] + "\"");
    words.erase(words.begin());
    try {
        return known->second(words);
    } catch (const std::out_of_range&) {
        return Fail("something is missing on this line");
    } catch (const std::exception& error) {
        return Fail(error.what());
    }
}

bool Script::Play(const std::string& file) {
    Input::slips = Input::kPerson;
    std::error_code unknown;
    const bool pipe = std::filesystem::is_fifo(file, unknown);
    // One with a name stays open for whoever writes next.
    const bool stays = std::filesystem::is_fifo(std::filesystem::symlink_status(file, unknown));
    std::fstream lines(file, stays ? std::ios::in | std::ios::out : std::ios::in);
    bool played = true;
    std::string line;
    for (int number = 1; (played || pipe) && !App::Quitting() && std::getline(lines, line); ++number) {
        if (!PlayLine(line)) {
            std::printf("%s:%d: %s\n", file.c_str(), number, line.c_str());
            played = false;
        }
        std::fflush(stdout);
    }
    return (lines.is_open() && !lines.bad()) ? played : Fail("can't read " + file);
}
