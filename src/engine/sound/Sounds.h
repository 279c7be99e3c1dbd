#pragma once

#include <string>
#include <string_view>

// Effects that may overlap and one tune, by name, from the prepared sound folder. Without a sound device all calls are
// harmless, and effects still last as long as they would.
class Sounds {
public:
    static void Open(bool silent);
    static void Close();

    // Half-tones make it higher, negative ones lower. The same sound twice at once is heard once.
    static void Play(std::string_view name, int halfTones = 0);
    static bool Playing(std::string_view name);
    // Whether any effect is still to be heard.
    static bool Playing();
    static void Stop(std::string_view name);
    static void StopEffects();

    // Goes on when the same tune is asked for again.
    static void PlayMusic(std::string_view name);
    static void StopMusic();
    static const std::string& Music();

    // 0 to 1, at once.
    static void SetEffectVolume(float volume);
    static void SetMusicVolume(float volume);
    static void Pause(bool paused);
    // Once a frame: the music steps back while a long effect plays.
    static void Step();
};
