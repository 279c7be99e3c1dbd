#include "engine/draw/Window.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <string_view>
#include <utility>

#include "engine/core/Log.h"
#include "engine/draw/Sdl.h"

static SDL_Window* s_window = nullptr;
static SDL_Renderer* s_renderer = nullptr;
static bool s_headless = false;

SDL_Renderer* WindowRenderer() { return s_renderer; }

// Where a window of that size goes, smaller when the desktop has less room for it and its title bar.
static SDL_Rect PlaceOnDesktop(int width, int height) {
    constexpr int kTitleBar = 36;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0)
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
    // Some desktops put the bar above the place that is asked for, others below it.
    const float fits = std::min({1.f, float(room.w) / float(width), float(room.h - 2 * kTitleBar) / float(height)});
    width = int(float(width) * fits);
    height = int(float(height) * fits);
    return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

static bool Make(const Window::Options& options, const char* video, const char* renderer) {
    if (video)  // also where the player has chosen another one for what is seen
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, video, SDL_HINT_OVERRIDE);
    if (renderer)
        SDL_SetHintWithPriority(SDL_HINT_RENDER_DRIVER, renderer, SDL_HINT_OVERRIDE);
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        return false;
    // Left to itself the library takes an unseen screen where there is no other.
    std::string_view taken = SDL_GetCurrentVideoDriver();
    if (!options.headless && (taken == "offscreen" || taken == "dummy")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    // An unseen screen keeps the room that it begins with: it gets enough for the longest phone.
    constexpr int kWidest = 1624, kHighest = 750;
    const SDL_Rect place = options.headless ? SDL_Rect{0, 0, std::max(kWidest, options.width), std::max(kHighest, options.height)}
                                            : PlaceOnDesktop(options.width, options.height);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // all lies in the order in which it is drawn
    Uint32 flags = options.headless ? 0 : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    s_window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h, flags);
    if (s_window)
        s_renderer = SDL_CreateRenderer(s_window, -1, options.headless ? 0 : SDL_RENDERER_PRESENTVSYNC);
    if (s_renderer) {
        if (options.headless)
            Window::Resize(options.width, options.height);
        return true;
    }
    Window::Close();
    return false;
}

bool Window::Open(const Options& options) {
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());  // as a desktop names who plays sound, or keeps its screen on
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    // Without a window there is nobody to take up a quit: signals end the process as they always do.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, options.headless ? "1" : "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // whoever comes back from another window has clicked on something
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // or the phone would end the game with it
    bool open = options.headless
              ? (!options.plain && Make(options, "offscreen", "opengl")) || Make(options, "dummy", "software")
              : Make(options, nullptr, nullptr);
    s_headless = options.headless;
    if (!open)
        LogInfo("no window: %s", SDL_GetError());
    return open;
}

void Window::Close() {
    SDL_DestroyRenderer(std::exchange(s_renderer, nullptr));
    SDL_DestroyWindow(std::exchange(s_window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Window::Size() {
    int width = 1334, height = 750;
    if (s_renderer)
        SDL_GetRendererOutputSize(s_renderer, &width, &height);
    return {float(width), float(height)};
}

void Window::Resize(int width, int height) { SDL_SetWindowSize(s_window, width, height); }

void Window::ComeUp() {
    SDL_ShowWindow(s_window);
    SDL_RestoreWindow(s_window);
    SDL_RaiseWindow(s_window);
}

void Window::HandleEvents(const std::function<void(const SDL_Event&)>& handler) {
    SDL_Event event;
    while (SDL_PollEvent(&event))
        handler(event);
}

void Window::WaitForEvent(float seconds) { SDL_WaitEventTimeout(nullptr, int(seconds * 1000)); }

void Window::KeepAwake(bool awake) {
    if (awake == (SDL_IsScreenSaverEnabled() == SDL_TRUE))
        awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

// The library counts from the top, and where pixels are small, several of them as one.
static SDL_Rect InWindow(const Rect& place) {
    int width = 0, height = 0;
    SDL_GetWindowSize(s_window, &width, &height);
    const Vec2 size = Window::Size();
    const float unit = float(height) / size.y;
    return {int(place.x * unit), int((size.y - place.y - place.h) * unit), int(place.w * unit), int(place.h * unit)};
}

void Window::TakeText(std::optional<Rect> place) {
    if (!place)
        return SDL_StopTextInput();
    const SDL_Rect field = InWindow(*place);
    SDL_SetTextInputRect(&field);
    SDL_StartTextInput();
}

// A faster screen shows each frame for two of its own or more. The screen itself waits for the last bit.
static void Pace() {
    static uint64_t s_last = 0;
    SDL_DisplayMode screen{};
    SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(s_window)), &screen);
    const double rate = screen.refresh_rate > 0 ? screen.refresh_rate : 60;
    const double least = 0.9 * std::max(1.0, std::floor(rate / 60 + 0.45)) / rate;
    const double since = double(SDL_GetPerformanceCounter() - s_last) / double(SDL_GetPerformanceFrequency());
    if (since < least)
        SDL_Delay(Uint32((least - since) * 1000));
    s_last = SDL_GetPerformanceCounter();
}

// Nothing holds an unseen window back: what it is to draw would pile up in memory faster than it is drawn, most of all
// the changes from one texture to another. Reading a pixel waits for all of it.
static void WaitUntilDrawn() {
    SDL_Rect corner{0, 0, 1, 1};
    uint32_t pixel;
    SDL_RenderReadPixels(s_renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}

void Window::Present() {
    if (!s_headless)
        Pace();
    SDL_RenderPresent(s_renderer);
    if (s_headless)
        WaitUntilDrawn();
}

void Window::HandOn() {
    constexpr int kMost = 50;
    static int s_calls = 0;
    if (s_headless && ++s_calls % kMost == 0)
        WaitUntilDrawn();
}

bool Window::Screenshot(const std::string& file) {
    Vec2 size = Size();
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> picture(
        SDL_CreateRGBSurfaceWithFormat(0, int(size.x), int(size.y), 24, SDL_PIXELFORMAT_RGB24), SDL_FreeSurface);
    if (!picture)
        return false;
    constexpr int kQuality = 88;
    if (SDL_RenderReadPixels(s_renderer, nullptr, picture->format->format, picture->pixels, picture->pitch) != 0)
        return false;
    return (file.ends_with(".jpg") ? IMG_SaveJPG(picture.get(), file.c_str(), kQuality) : IMG_SavePNG(picture.get(), file.c_str())) == 0;
}
