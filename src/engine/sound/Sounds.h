#pragma once

#include <optional>
#include <string>
#include <string_view>

// Effects that may overlap and one tune, by name, from the prepared sound folder. Without a sound device all calls are
// harmless, and effects still last as long as they would; when one comes, the tune begins.
class Sounds {
public:
    static void Open(bool silent);
    static void Close();

    // A note is so many half-tones above or below the sound's own. Without one, short sounds are never quite the same. The
    // same sound twice at once is heard once.
    static void Play(std::string_view name, std::optional<int> note = {});
    static bool Playing(std::string_view name);
    // Whether any effect is still to be heard.
    static bool Playing();
    // Whether one has begun within so many seconds; in this frame with 0.
    static bool Begun(float within);
    static void Stop(std::string_view name);
    static void StopEffects();

    // Each tune goes on where it was left, until all are stopped.
    static void PlayMusic(std::string_view name);
    static void StopMusic();
    static const std::string& Music();

    // 0 to 1. The music goes there within half a second, and falls faster than it rises.
    static void SetEffectVolume(float volume);
    static void SetMusicVolume(float volume);
    // Effects end with it.
    static void Pause(bool paused);
    // A device has come, or the one that plays has gone.
    static void DeviceChanged(bool gone);
    // Once a frame: the music steps back while a long effect plays.
    static void Step();
};
