#include "engine/sound/Sounds.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <set>
#include <unordered_map>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Table.h"

constexpr int kChannels = 24;
constexpr double kBytesPerSecond = 44100 * 4;
constexpr double kTogether = 0.1, kNotes = 0.04;  // seconds; twice the same within them would only be louder
constexpr double kShort = 0.9;

namespace {
struct Effect {
    std::map<int, Mix_Chunk*> chunks;  // by pitch, in hundredths of a half-tone
    int plays = 0;
    double began = -1, until = 0;  // in Clock::Time()
};

struct SoundState {
    bool wanted = false, open = false, paused = false;
    double tried = 0, pause = 1;  // when a device was looked for, and seconds until it is again, twice as long each time
    std::unordered_map<std::string, Effect> effects;
    std::set<std::string> fanfares;  // the music steps back behind them
    std::array<std::string, kChannels> playing;
    double begun = -1;  // when the last one did
    double fanfareUntil = 0;
    float nearness = 1;  // of the music
    float rest = 1;      // of a tune that is fading
    float loudness = 1;  // what the music has come to on its way to its volume
    Mix_Music* music = nullptr;
    std::map<std::string, double> left;  // where tunes go on, in seconds
    bool fading = false;
    std::string tune;  // what is wanted; the old one may still be fading
    float effectVolume = 1;
    float musicVolume = 1;
};
}

static SoundState s_sounds;

static std::string FileOf(std::string_view name, const char* ending) { return AssetFolder() + "/sounds/" + std::string(name) + ending; }

// Names come from tables too: they are plain file names, never paths.
static bool IsName(std::string_view name) {
    return !name.empty() && name.find_first_of("/\\.") == std::string_view::npos;
}

static std::set<std::string> ReadFanfares() {
    std::set<std::string> names;
    std::string text;
    if (!ReadFile(ContentFolder() + "/sounds/fanfares.csv", text))
        LogWarn("no list of fanfares");
    CsvReader rows(std::move(text));
    for (std::vector<std::string> row; rows.Next(row);)
        names.insert(row[0]);
    return names;
}

static void Begin();

static void MixMusic() {
    if (s_sounds.open)
        Mix_VolumeMusic(int(s_sounds.loudness * s_sounds.nearness * s_sounds.rest * MIX_MAX_VOLUME));
}

// A sound server that starts again, or a machine without sound, is asked more and more seldom.
static void OpenDevice() {
    constexpr int kNoOtherForm = 0;  // the device may have one of its own; ours is converted then
    s_sounds.tried = Clock::Time();
    s_sounds.open = Mix_OpenAudioDevice(44100, AUDIO_S16SYS, 2, 1024, nullptr, kNoOtherForm) == 0;
    if (!s_sounds.open) {
        LogInfo("no sound: %s", Mix_GetError());
        s_sounds.pause *= 2;
        return;
    }
    s_sounds.pause = SoundState().pause;
    Mix_AllocateChannels(kChannels);
    Begin();
}

// A tune that is fading has been left already.
static void NotePlace() {
    if (s_sounds.music && !s_sounds.fading)
        s_sounds.left[s_sounds.tune] = Mix_GetMusicPosition(s_sounds.music);
}

static void EndMusic() {
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(s_sounds.music, nullptr));
    s_sounds.fading = false;
}

static void CloseDevice() {
    NotePlace();
    if (s_sounds.music)
        EndMusic();
    if (s_sounds.open)
        Mix_CloseAudio();
    s_sounds.open = false;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // the next one may belong to another sound server
}

static void Reopen() {
    CloseDevice();
    OpenDevice();
}

void Sounds::Open(bool silent) {
    if (silent || s_sounds.wanted)
        return;
    s_sounds.wanted = true;
    s_sounds.fanfares = ReadFanfares();
    OpenDevice();
}

void Sounds::Close() {
    if (s_sounds.wanted)
        CloseDevice();
    for (auto& [name, effect] : s_sounds.effects)
        for (auto& [pitch, chunk] : effect.chunks)
            Mix_FreeChunk(chunk);
    s_sounds = {};
}

void Sounds::DeviceChanged(bool gone) {
    constexpr double kKnown = 1;  // for so long those are told of that were there when one was looked for
    if (s_sounds.wanted && gone == s_sounds.open && (gone || Clock::Time() > s_sounds.tried + kKnown))
        Reopen();
}

// Played faster or slower, as from a tape.
static Mix_Chunk* Retuned(const Mix_Chunk& chunk, int hundredths) {
    double speed = std::exp2(hundredths / 1200.0);
    auto* from = reinterpret_cast<const Sint16*>(chunk.abuf);
    auto frames = size_t((chunk.alen / 4 - 1) / speed);
    auto* to = static_cast<Sint16*>(SDL_malloc(frames * 4));
    Sint16* next = to;
    for (size_t i = 0; i < frames; ++i) {
        double place = double(i) * speed;
        auto at = size_t(place);
        float part = float(place - double(at));
        for (const Sint16* side = from + 2 * at; side < from + 2 * at + 2; ++side)
            *next++ = Sint16(float(side[0]) + part * float(side[2] - side[0]));
    }
    Mix_Chunk* retuned = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(to), Uint32(frames * 4));
    retuned->allocated = 1;  // its samples are freed with it
    return retuned;
}

static Mix_Chunk* Load(const std::string& name, Effect& effect, std::optional<int> note) {
    Mix_Chunk*& made = effect.chunks[0];
    if (!made && !(made = Mix_LoadWAV(FileOf(name, ".wav").c_str())))
        LogWarn("no sound called %s", name.c_str());
    if (!made || made->alen < 8)
        return made;
    // What is heard all the time is never quite the same, but tunes stay in tune.
    static constexpr int kSway[] = {0, 30, -25, 15, -10};
    int pitch = note.value_or(0) * 100;
    if (!note && made->alen < kShort * kBytesPerSecond)
        pitch = kSway[size_t(effect.plays++) % std::size(kSway)];
    Mix_Chunk*& chunk = effect.chunks[pitch];
    return chunk ? chunk : chunk = Retuned(*made, pitch);
}

// What keeps to its note is now softer and now louder.
static float Strength(Effect& effect) {
    static constexpr float kSway[] = {1, 0.75f, 0.87f, 0.71f, 0.93f};
    return kSway[size_t(effect.plays++) % std::size(kSway)];
}

// Gives its seconds; none when it can't be heard.
static double Start(const std::string& name, Effect& effect, std::optional<int> note) {
    Mix_Chunk* chunk = Load(name, effect, note);
    int channel = chunk ? Mix_PlayChannel(-1, chunk, 0) : -1;
    if (channel < 0)
        return 0;
    // In a crowd each is a little softer, so that together they stay clear.
    float crowd = std::sqrt(0.75f + 0.25f * float(Mix_Playing(-1)));
    const float strength = note ? Strength(effect) : 1;
    Mix_Volume(channel, int(s_sounds.effectVolume * strength * MIX_MAX_VOLUME / crowd));
    s_sounds.playing[size_t(channel)] = name;
    double seconds = chunk->alen / kBytesPerSecond;
    if (s_sounds.effectVolume > 0 && s_sounds.fanfares.contains(name))
        s_sounds.fanfareUntil = Clock::Time() + seconds - 0.5;
    return seconds;
}

void Sounds::Play(std::string_view name, std::optional<int> note) {
    if (!IsName(name))
        return;
    std::string key(name);
    Effect& effect = s_sounds.effects[key];
    double now = s_sounds.begun = Clock::Time();
    if (effect.until > now && now - effect.began < (note ? kNotes : kTogether))
        return;
    LogInfo("播放音效%s%s", key.c_str(), Playing() ? "True" : "False");
    double seconds = s_sounds.open && !s_sounds.paused ? Start(key, effect, note) : 0.5;
    if (seconds > 0) {
        effect.began = now;
        effect.until = now + seconds;
    }
}

bool Sounds::Playing(std::string_view name) {
    auto effect = s_sounds.effects.find(std::string(name));
    return effect != s_sounds.effects.end() && effect->second.until > Clock::Time();
}

bool Sounds::Playing() {
    return std::any_of(s_sounds.effects.begin(), s_sounds.effects.end(),
                       [](const auto& effect) { return effect.second.until > Clock::Time(); });
}

bool Sounds::Begun(float within) {
    const double since = Clock::Time() - s_sounds.begun;
    return since >= 0 && since <= within;
}

void Sounds::Stop(std::string_view name) {
    constexpr int kFade = 80;  // milliseconds; cut off, it would click
    if (auto effect = s_sounds.effects.find(std::string(name)); effect != s_sounds.effects.end())
        effect->second.until = 0;
    if (s_sounds.fanfares.contains(std::string(name)))
        s_sounds.fanfareUntil = 0;
    for (int channel = 0; s_sounds.open && channel < kChannels; ++channel)
        if (s_sounds.playing[size_t(channel)] == name)
            Mix_FadeOutChannel(channel, kFade);
}

void Sounds::StopEffects() {
    if (Playing())
        LogInfo("停止播放");
    for (auto& [name, effect] : s_sounds.effects)
        effect.until = 0;
    s_sounds.fanfareUntil = 0;
    if (s_sounds.open)
        Mix_HaltChannel(-1);
}

static void Begin() {
    s_sounds.rest = 1;
    if (!s_sounds.open || s_sounds.tune.empty())
        return;
    s_sounds.music = Mix_LoadMUS(FileOf(s_sounds.tune, ".ogg").c_str());
    if (!s_sounds.music)
        return LogWarn("no tune called %s", s_sounds.tune.c_str());
    constexpr int kRises = 600;  // milliseconds
    if (Mix_FadeInMusicPos(s_sounds.music, -1, kRises, s_sounds.left[s_sounds.tune]) != 0)
        Mix_FadeInMusic(s_sounds.music, -1, kRises);  // it was left at its very end, where none begins
    s_sounds.loudness = s_sounds.musicVolume;
    MixMusic();
    if (s_sounds.paused)
        Mix_PauseMusic();
}

// Takes the old tune down step by step: the mixer's own fade would keep the game waiting for the next one.
static void FadeOld() {
    constexpr float kSeconds = 0.3f;
    s_sounds.rest -= Clock::Delta() / kSeconds;
    if (s_sounds.rest > 0)
        return MixMusic();
    EndMusic();
    Begin();
}

void Sounds::PlayMusic(std::string_view name) {
    if (s_sounds.tune == name || !IsName(name))
        return;
    NotePlace();
    s_sounds.tune = name;
    s_sounds.fading = s_sounds.music != nullptr;
    if (!s_sounds.fading)
        Begin();
}

void Sounds::StopMusic() {
    s_sounds.left.clear();
    s_sounds.tune.clear();
    s_sounds.fading = s_sounds.music != nullptr;
}

const std::string& Sounds::Music() { return s_sounds.tune; }

void Sounds::SetEffectVolume(float volume) {
    s_sounds.effectVolume = volume;
    if (s_sounds.open)
        Mix_Volume(-1, int(volume * MIX_MAX_VOLUME));
}

void Sounds::SetMusicVolume(float volume) { s_sounds.musicVolume = volume; }

// Goes towards what is wanted, by so much a second.
static bool Approach(float& value, float wanted, float down, float up) {
    const float before = value;
    value += std::clamp(wanted - value, -down * Clock::Delta(), up * Clock::Delta());
    return value != before;
}

void Sounds::Step() {
    constexpr float kBehind = 0.4f, kBack = 4, kForth = 0.8f;  // steps back at once, returns slowly
    constexpr float kFalls = 7, kRises = 2;                    // in larger steps it would click
    if (s_sounds.wanted && !s_sounds.open && Clock::Time() > s_sounds.tried + s_sounds.pause)
        Reopen();
    if (s_sounds.fading)
        FadeOld();
    const bool steps = Approach(s_sounds.nearness, Clock::Time() < s_sounds.fanfareUntil ? kBehind : 1, kBack, kForth);
    if (Approach(s_sounds.loudness, s_sounds.musicVolume, kFalls, kRises) || steps)
        MixMusic();
}

// The mixer's next piece falls to nothing, sample by sample, and those after it are silent.
static void FallSilent(void* falls, Uint8* piece, int bytes) {
    auto* samples = reinterpret_cast<Sint16*>(piece);
    const int count = bytes / 2, from = std::exchange(*static_cast<bool*>(falls), false) ? count : 0;
    for (int i = 0; i < count; ++i)
        samples[i] = Sint16(samples[i] * std::max(0, from - i) / count);
}

static bool IsHeard() {
    return (Mix_Playing(-1) > 0 && s_sounds.effectVolume > 0) || (s_sounds.music && Mix_VolumeMusic(-1) > 0);
}

// Nobody sees the game any more: it may wait for the last sound.
static void EndSoftly() {
    constexpr int kTwoPieces = 50;  // milliseconds
    bool falls = true;
    Mix_SetPostMix(FallSilent, &falls);
    if (IsHeard())
        SDL_Delay(kTwoPieces);
    Sounds::StopEffects();
    s_sounds.loudness = 0;  // the tune rises again after the return
    MixMusic();
    Mix_SetPostMix(nullptr, nullptr);
}

void Sounds::Pause(bool paused) {
    const bool leaves = !std::exchange(s_sounds.paused, paused) && paused;
    if (!s_sounds.open)
        return;
    if (leaves)
        EndSoftly();
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
}
