#include "engine/app/App.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/app/Closing.h"
#include "engine/app/Script.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Beside.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/input/Rest.h"
#include "engine/net/Http.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"

Signal<> App::paused, App::resumed, App::focused, App::quitting;
Color App::background{0x4F, 0xB4, 0xE6};

static AppOptions s_options;
static bool s_quit = false;
static bool s_drawn = false;  // by the last frame
static float s_worked = 0;    // seconds that this frame took until it was drawn
static bool s_paused = false;
static int64_t s_lastSeen = 0;
static std::vector<std::function<void()>> s_eachFrame;

// A save's text and its copies come and go with every merge. Their memory is kept for the next one: fresh memory costs
// more than the writing itself.
static void KeepMemory() {
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 4 << 20);
    mallopt(M_ARENA_MAX, 2);  // those who work beside the game share one
#endif
}

// The next scenes fill most of the holes that one leaves. Taking back their memory each time, only to hand it out again, would take
// as long as all else on the way there.
static void GiveBackMemory() {
#ifdef __GLIBC__
    constexpr size_t kMuch = 64 << 20;
    if (mallinfo2().fordblks > kMuch)
        malloc_trim(0);
#endif
}

bool App::Open(const AppOptions& options) {
    KeepMemory();
    s_options = options;
    s_quit = false;
    SetFolders(options.content, options.assets);
    Store::Open(options.store);
    if (!Window::Open({options.title, options.width, options.height, options.headless, options.plain}))
        return false;
    Pictures::Open(options.assets + "/pictures");
    Pictures::Open(options.assets + "/scenes");
    Glyphs::Open(options.assets + "/fonts");
    Sounds::Open(options.silent || options.headless);
    Scene::SetBuilder([](const std::string& name) {
        Pictures::TurnTo(name);
        GiveBackMemory();
        Layouts::BuildScene(name);
    });
    return true;
}

void App::Close() {
    Scene::Clear();
    Tweens::Clear();
    Http::Close();
    Input::Reset();
    s_eachFrame.clear();
    Sounds::Close();
    Glyphs::Close();
    Pictures::Close();
    Window::Close();
    Layouts::Forget();
    Store::Close();
}

void App::EachFrame(std::function<void()> work) { s_eachFrame.push_back(std::move(work)); }

void App::Quit() { s_quit = true; }

bool App::Quitting() { return s_quit; }

int64_t App::LastSeen() { return s_lastSeen ? s_lastSeen : Clock::Now(); }

void App::Frame(float seconds) {
    constexpr double kForgotten = 180;  // seconds that a phone lies there before it may go dark
    const double began = Drawing::now();
    s_lastSeen = Clock::Now();
    Store::Finish();
    Clock::Step(seconds);
    Input::Step();
    Window::KeepAwake(FingersRestFor() < kForgotten);
    Http::Step();
    Sounds::Step();
    for (size_t i = 0; i < s_eachFrame.size(); ++i)
        Guard("each frame", s_eachFrame[i]);
    Scene::RunFirstFrames();
    Scene::RunUpdates();
    Tasks::Step();
    Tweens::Step(seconds);
    Scene::RunLateUpdates();
    Scene::RunFirstFrames();  // what has come since then is filled before it is drawn
    Canvas::FollowAll();
    Arrange::SettleAll();
    Scene::RunRemovals();
    Store::Write();
    s_worked = float(Drawing::now() - began);
    if (!s_options.blind)
        Draw();
}

bool App::Awaits() { return Http::Running() > 0 || !Store::Settled() || BesideFrames::Count() > 0; }

void App::Draw() {
    // Unseen frames are handed on too, or the graphics library would gather them; the newest stays for screenshots.
    if (s_options.headless)
        Window::Present();
    s_drawn = Drawing::Draw(background, std::exchange(s_worked, 0));
}

void App::SetBlind(bool blind) { s_options.blind = blind; }

static Vec2 FromTop(float x, float y) { return {x, Window::Size().y - y}; }

static void Touch(const SDL_Event& event) {
    Vec2 size = Window::Size();
    // Fingers count from 1: the mouse is touch 0.
    int id = int(event.tfinger.fingerId % 1000) + 1;
    Vec2 place = FromTop(event.tfinger.x * size.x, event.tfinger.y * size.y);
    if (event.type == SDL_FINGERDOWN)
        Input::Press(id, place);
    else if (event.type == SDL_FINGERMOTION)
        Input::Move(id, place);
    else
        Input::Release(id);
}

static Vec2 InWindow(SDL_Window* window, int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    float scale = Window::Size().y / float(height);
    return FromTop(float(x) * scale, float(y) * scale);
}

// A button that is let go outside stays down for the graphics library, which says nothing of the next press then.
static bool s_missesPress = false, s_isUp = false;

static void Mouse(const SDL_Event& event) {
    SDL_Window* window = SDL_GetWindowFromID(event.button.windowID);
    if (event.type == SDL_MOUSEMOTION)
        return Input::Move(0, InWindow(window, event.motion.x, event.motion.y));
    if (event.button.button != SDL_BUTTON_LEFT)
        return;
    s_missesPress = false;
    if (event.type == SDL_MOUSEBUTTONDOWN)
        Input::Press(0, InWindow(window, event.button.x, event.button.y));
    else
        Input::Release(0);
}

// What a finger holds goes back to its place.
static void LetGo() {
    Input::CancelAll();
    s_missesPress = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    s_isUp = false;
}

static void FindMissedPress() {
    if (!s_missesPress)
        return;
    const bool wasUp = std::exchange(s_isUp, !(SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK));
    SDL_Window* window = SDL_GetMouseFocus();
    if (s_isUp || !wasUp || !window)
        return;
    s_missesPress = false;
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    Input::Press(0, InWindow(window, x, y));
}

// What others write comes in lines; a field has one.
static void Paste() {
    std::unique_ptr<char, void (*)(void*)> copied(SDL_GetClipboardText(), SDL_free);
    std::string text = copied ? copied.get() : "";
    std::erase(text, '\r');
    std::ranges::replace_if(text, [](unsigned char c) { return c < ' '; }, ' ');
    Input::Type(std::string(Trim(text)));
}

// One that is held erases on and on, and does nothing else again.
static void Key(const SDL_Keysym& key, bool isHeld) {
    if (key.sym == SDLK_BACKSPACE)
        Input::Strike(Input::Key::Erase);
    else if (isHeld)
        return;
    else if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK)
        Input::Strike(Input::Key::Back);
    else if (key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER)
        Input::Strike(Input::Key::Enter);
    else if (key.sym == SDLK_v && key.mod & (KMOD_CTRL | KMOD_GUI))
        Paste();
}

// The progress is safe, and all is silent.
static void Pause(bool pause) {
    if (std::exchange(s_paused, pause) == pause)
        return;
    if (pause) {
        LetGo();
        Window::KeepAwake(false);
        App::paused();
        Store::Flush();
        Sounds::Pause(true);
    } else {
        Sounds::Pause(false);
        App::resumed();
    }
}

static void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: Pause(true); break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED: Pause(false); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            Pause(false);
            App::focused();
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST: LetGo(); break;
        default: break;
    }
}

static std::function<bool()>& AsksFirst() {
    static std::function<bool()> asks = [] { return false; };
    return asks;
}

void Closing::AskFirst(std::function<bool()> asks) { AsksFirst() = std::move(asks); }

static void Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            if (!AsksFirst()())
                App::Quit();
            else if (s_paused)
                Window::ComeUp();
            break;
        case SDL_APP_TERMINATING: App::Quit(); break;
        case SDL_APP_WILLENTERBACKGROUND: Pause(true); break;
        case SDL_APP_DIDENTERFOREGROUND: Pause(false); break;
        case SDL_WINDOWEVENT: HandleWindow(event.window); break;
        case SDL_AUDIODEVICEADDED: Sounds::DeviceChanged(false); break;
        case SDL_AUDIODEVICEREMOVED:
            if (event.adevice.which)  // others weren't in use
                Sounds::DeviceChanged(true);
            break;
        case SDL_RENDER_TARGETS_RESET:
        case SDL_RENDER_DEVICE_RESET: Pictures::Reset(); break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: Touch(event); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONUP: Mouse(event); break;
        case SDL_MOUSEWHEEL: Input::Wheel(event.wheel.preciseY); break;
        case SDL_TEXTINPUT: Input::Type(event.text.text); break;
        case SDL_KEYDOWN: Key(event.key.keysym, event.key.repeat); break;
        default: break;
    }
}

// Four times a second the game looks after what still comes in, and what that changes.
static void Rest() {
    Store::Finish();
    Http::Step();
    for (size_t i = 0; i < s_eachFrame.size(); ++i)
        Guard("each frame", s_eachFrame[i]);
    Store::Write();
    Window::WaitForEvent(0.25f);
}

// Until somebody quits
static void Play() {
    constexpr float kLongest = 0.1f;  // after a pause the game goes on where it was
    constexpr double kSleep = 30;     // no frame takes that long
    Drawing::patience = Drawing::usualPatience;
    double before = Clock::Running();
    while (!s_quit) {
        Window::HandleEvents(Handle);
        FindMissedPress();
        if (s_paused) {
            Rest();
            before = Clock::Running();
            continue;
        }
        const double now = Clock::Running();
        const double seconds = now - std::exchange(before, now);
        if (seconds > kSleep) {
            Pause(true);
            Pause(false);
        }
        App::Frame(float(std::min<double>(seconds, kLongest)));
        if (s_drawn)
            Window::Present();
    }
}

int App::Run() {
    int failed = 0;
    if (!s_options.script.empty()) {
        SetBlind(s_options.headless);  // only screenshots are seen
        Clock::SetNow(Clock::Now());   // what waits for the time of day is played as fast as the rest
        failed = Script::Play(s_options.script) ? 0 : 1;
    } else {
        Play();
    }
    quitting();
    Store::Flush();
    return failed;
}

void App::CopyToClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

bool App::OpenLink(const std::string& url) { return Http::IsAllowed(url) && SDL_OpenURL(url.c_str()) == 0; }
