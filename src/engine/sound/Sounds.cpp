#include "engine/sound/Sounds.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <set>
#include <unordered_map>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

constexpr int kChannels = 24;

struct SoundState {
    bool open = false;
    std::unordered_map<std::string, Mix_Chunk*> effects;
    std::array<std::string, kChannels> playing;
    std::unordered_map<std::string, double> until;  // in Clock::Time()
    Mix_Music* music = nullptr;
    std::string tune;
    float effectVolume = 1;
    float musicVolume = 1;
};

static SoundState s_sounds;

static std::string FileOf(std::string_view name) { return AssetFolder() + "/sounds/" + std::string(name) + ".wav"; }

// Names come from tables too: they are plain file names, never paths.
static bool IsName(std::string_view name) {
    return !name.empty() && name.find_first_of("/\\.") == std::string_view::npos;
}

void Sounds::Open(bool silent) {
    if (silent || s_sounds.open)
        return;
    if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
        LogInfo("no sound: %s", Mix_GetError());
        return;
    }
    Mix_AllocateChannels(kChannels);
    s_sounds.open = true;
}

void Sounds::Close() {
    StopMusic();
    for (auto& [name, chunk] : s_sounds.effects)
        Mix_FreeChunk(chunk);
    if (s_sounds.open)
        Mix_CloseAudio();
    s_sounds = {};
}

static Mix_Chunk* Load(const std::string& name) {
    auto found = s_sounds.effects.find(name);
    if (found != s_sounds.effects.end())
        return found->second;
    Mix_Chunk* chunk = Mix_LoadWAV(FileOf(name).c_str());
    if (!chunk) {
        LogWarn("no sound called %s", name.c_str());
        return nullptr;
    }
    return s_sounds.effects[name] = chunk;
}

void Sounds::Play(std::string_view name) {
    if (!IsName(name))
        return;
    std::string key(name);
    if (!s_sounds.open) {
        s_sounds.until[key] = Clock::Time() + 0.5;
        return;
    }
    Mix_Chunk* chunk = Load(key);
    int channel = chunk ? Mix_PlayChannel(-1, chunk, 0) : -1;
    if (channel < 0)
        return;
    Mix_Volume(channel, int(s_sounds.effectVolume * MIX_MAX_VOLUME));
    s_sounds.playing[size_t(channel)] = key;
    s_sounds.until[key] = Clock::Time() + chunk->alen / (44100.0 * 4);
}

bool Sounds::Playing(std::string_view name) {
    auto until = s_sounds.until.find(std::string(name));
    return until != s_sounds.until.end() && until->second > Clock::Time();
}

bool Sounds::Playing() {
    return std::any_of(s_sounds.until.begin(), s_sounds.until.end(),
                       [](const auto& effect) { return effect.second > Clock::Time(); });
}

void Sounds::Stop(std::string_view name) {
    s_sounds.until.erase(std::string(name));
    for (int channel = 0; s_sounds.open && channel < kChannels; ++channel)
        if (s_sounds.playing[size_t(channel)] == name)
            Mix_HaltChannel(channel);
}

void Sounds::StopEffects() {
    s_sounds.until.clear();
    if (s_sounds.open)
        Mix_HaltChannel(-1);
}

void Sounds::PlayMusic(std::string_view name) {
    if (s_sounds.tune == name || !IsName(name))
        return;
    StopMusic();
    s_sounds.tune = name;
    if (!s_sounds.open)
        return;
    s_sounds.music = Mix_LoadMUS(FileOf(name).c_str());
    if (!s_sounds.music)
        return LogWarn("no tune called %s", s_sounds.tune.c_str());
    Mix_FadeInMusic(s_sounds.music, -1, 600);
    SetMusicVolume(s_sounds.musicVolume);
}

void Sounds::StopMusic() {
    s_sounds.tune.clear();
    if (!s_sounds.music)
        return;
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(s_sounds.music, nullptr));
}

const std::string& Sounds::Music() { return s_sounds.tune; }

void Sounds::SetEffectVolume(float volume) {
    s_sounds.effectVolume = volume;
    if (s_sounds.open)
        Mix_Volume(-1, int(volume * MIX_MAX_VOLUME));
}

void Sounds::SetMusicVolume(float volume) {
    s_sounds.musicVolume = volume;
    if (s_sounds.open)
        Mix_VolumeMusic(int(volume * MIX_MAX_VOLUME));
}

void Sounds::Pause(bool paused) {
    if (!s_sounds.open)
        return;
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
}
