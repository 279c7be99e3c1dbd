/*
 * Checks the game's sounds and music by asking SDL_mixer what is playing, where and how loud.
 * SetUp opens SDL's dummy driver, so no hardware is needed. Two times run side by side: Pass moves
 * the game's clock by hand, which drives the fades, while the position in a tune moves on with the
 * mixer's own real time.
 */
#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/sound/Sounds.h"

namespace {
class SoundTest : public testing::Test {
protected:
    void SetUp() override {
        // SDL reads this when audio is opened, so it must be set before Open.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        SetFolders("content", ASSETS);
        Clock::Reset();
        Sounds::Open(false);
        ASSERT_NE(Mix_QuerySpec(nullptr, nullptr, nullptr), 0);
    }
    void TearDown() override { Sounds::Close(); }

    static void Pass(float seconds) {
        // Steps are 0.05 s each: Pass(0.1f) takes two, and a shorter time still takes a whole one.
        for (; seconds > 0; seconds -= 0.05f) {
            Clock::Step(0.05f);
            Sounds::Step();
        }
    }
};
}

TEST_F(SoundTest, AHigherPitchIsOverSoonerAndTheSameSoundAtOnceIsHeardOnce) {
    Sounds::Play("merge_main");
    Sounds::Play("merge_main", 12);
    // At the same moment even another pitch is dropped; 0.066 s later only the same pitch is, so
    // merge_gold at 4 is heard beside the one at 2.
    EXPECT_EQ(Mix_Playing(-1), 1);
    Sounds::Play("merge_gold", 2);
    EXPECT_EQ(Mix_Playing(-1), 2);
    Clock::Step(0.066f);
    Sounds::Play("merge_main");
    EXPECT_EQ(Mix_Playing(-1), 2) << "two who tell of the same";
    Sounds::Play("merge_gold", 4);
    EXPECT_EQ(Mix_Playing(-1), 3) << "the next note of a tune";
    Pass(0.6f);
    EXPECT_TRUE(Sounds::Playing("merge_main"));
    Sounds::Play("merge_main", 12);
    Pass(0.6f);
    EXPECT_FALSE(Sounds::Playing("merge_main"));
}

TEST_F(SoundTest, TunesPlay) {
    Sounds::PlayMusic("bgm");
    EXPECT_TRUE(Mix_PlayingMusic());
    EXPECT_EQ(Mix_GetMusicType(nullptr), MUS_OGG);
}

TEST_F(SoundTest, ATuneFadesBeforeTheNextOneBegins) {
    Sounds::SetMusicVolume(1);
    Sounds::PlayMusic("bgm");
    Pass(1);
    // First another tune is asked for, then the same one after a stop; both must fade out before
    // beginning.
    for (bool again : {false, true}) {
        if (again)
            Sounds::StopMusic();
        Sounds::PlayMusic("bgm_frost");
        EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
        for (int last = MIX_MAX_VOLUME, i = 0; i < 5; ++i, last = Mix_VolumeMusic(-1)) {
            Pass(0.05f);
            EXPECT_LT(Mix_VolumeMusic(-1), last) << "step by step";
            // MIX_MAX_VOLUME / 5 is 128 / 5 = 25, so a step may take 24 at most, and after five at
            // least 8 is left.
            EXPECT_GT(Mix_VolumeMusic(-1), last - MIX_MAX_VOLUME / 5);
        }
        Pass(0.1f);
        EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
        EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_IN) << "the new one, or the same from its beginning";
    }
    Sounds::StopMusic();
    Pass(0.5f);
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(SoundTest, EachTuneGoesOnWhereItWasLeftUntilAllAreStopped) {
    auto turnTo = [](const char* tune) {
        Sounds::PlayMusic(tune);
        Pass(0.5f);
        return Mix_GetMusicPosition(nullptr);
    };
    turnTo("bgm");
    Mix_SetMusicPosition(20);
    EXPECT_LT(turnTo("bgm_island"), 5);
    EXPECT_GE(turnTo("bgm"), 20);
    Sounds::StopMusic();
    EXPECT_LT(turnTo("bgm"), 5);

    const double end = Mix_MusicDuration(nullptr);
    // The position moves in real time, hence SDL_Delay. The loop sets the tune close to its end
    // again and again until a reading falls at or past the end, before it has begun anew.
    for (double at = 0; at < end; at = Mix_GetMusicPosition(nullptr)) {
        if (at < end - 0.1)
            Mix_SetMusicPosition(end - 0.01);
        SDL_Delay(1);
    }
    turnTo("bgm_island");
    turnTo("bgm");
    EXPECT_TRUE(Mix_PlayingMusic()) << "it was left in the moment in which it began anew";
}

TEST_F(SoundTest, TheTuneNeitherEndsNorBeginsWithAClick) {
    Sounds::SetMusicVolume(1);
    Sounds::PlayMusic("bgm");
    Sounds::Play("popup_new_level");
    Sounds::Pause(true);
    Sounds::Pause(false);
    EXPECT_FALSE(Sounds::Playing()) << "what was to be heard before the call";
    // After the pause the music starts from silence and rises: under 64 after 0.1 s, full at 128
    // after one second.
    EXPECT_EQ(Mix_VolumeMusic(-1), 0);
    Pass(0.1f);
    EXPECT_LT(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    Pass(0.9f);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);

    Sounds::SetMusicVolume(0);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
    // Stepped by hand, since Pass would go 0.05 s at once.
    Clock::Step(0.02f);
    Sounds::Step();
    EXPECT_GT(Mix_VolumeMusic(-1), 0);
    Pass(0.15f);
    EXPECT_EQ(Mix_VolumeMusic(-1), 0);
}

TEST_F(SoundTest, WhatIsAskedForInAPauseWaitsOrIsSilent) {
    Sounds::Pause(true);
    Sounds::PlayMusic("bgm");
    Sounds::Play("merge_main");
    EXPECT_TRUE(Mix_PausedMusic());
    EXPECT_EQ(Mix_Playing(-1), 0);
    Sounds::Pause(false);
    EXPECT_FALSE(Mix_PausedMusic());
}

TEST_F(SoundTest, MusicStepsBackWhileAFanfarePlays) {
    Sounds::SetMusicVolume(1);
    Sounds::Play("button");
    Sounds::Play("crystal_drag");
    Pass(0.5f);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME) << "a long sound is no fanfare yet";
    Sounds::Play("popup_new_level");
    // Stopping another sound must not bring the music back up while the fanfare plays.
    Sounds::Stop("crystal_drag");
    Pass(0.5f);
    EXPECT_LT(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    Pass(3);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME);
    Sounds::SetEffectVolume(0);
    Sounds::Play("popup_new_level");
    Pass(0.5f);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME) << "nobody hears the fanfare";
    Sounds::SetEffectVolume(1);
}

TEST_F(SoundTest, WhatIsGivenANoteKeepsToItAndAllElseSways) {
    std::set<int> strengths;
    auto lengths = [&](std::optional<int> note) {
        std::set<Uint32> lengths;
        strengths.clear();
        for (int i = 0; i < 5; ++i) {
            // Frees all channels, so that the next sound takes channel 0, which is read below.
            Mix_HaltChannel(-1);
            Pass(1);
            Sounds::Play("object_tap", note);
            lengths.insert(Mix_GetChunk(0)->alen);
            strengths.insert(Mix_Volume(0, -1));
        }
        return lengths.size();
    };
    EXPECT_EQ(lengths(0), 1u);
    EXPECT_EQ(lengths(4), 1u);
    // These are of the run with note 4, as each run clears the set.
    EXPECT_EQ(strengths.size(), 5u) << "now softer, now louder";
    EXPECT_EQ(lengths({}), 5u);
}

TEST_F(SoundTest, AnotherDeviceGoesOnWithTheTune) {
    Sounds::SetMusicVolume(0.5f);
    Sounds::SetEffectVolume(0.5f);
    Sounds::PlayMusic("bgm");
    Mix_SetMusicPosition(20);
    Sounds::DeviceChanged(true);
    EXPECT_TRUE(Mix_PlayingMusic());
    EXPECT_GE(Mix_GetMusicPosition(nullptr), 20);
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    Sounds::Play("merge_main");
    EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 2);
}

TEST_F(SoundTest, ADeviceThatComesLaterIsFound) {
    Sounds::Close();
    // No driver of that name exists, so Open finds no device. The tune asked for is kept and
    // starts once Step finds one, without being asked for again.
    setenv("SDL_AUDIODRIVER", "none", 1);
    Sounds::Open(false);
    Sounds::PlayMusic("bgm");
    EXPECT_FALSE(Mix_PlayingMusic());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Pass(3);
    EXPECT_TRUE(Mix_PlayingMusic());
}
