#pragma once

#include <string>

#include "engine/sound/Sounds.h"

// The game's sounds by name: effects that may overlap, and one tune.
class SoundManager {
public:
    // One that would go on and on holds back while any other is to be heard.
    static void PlaySoundEffect(const std::string& url, bool loop = false) {
        if (!loop || !Sounds::Playing())
            Sounds::Play(url);
    }
    static void StopSoundEffect() { Sounds::StopEffects(); }
    // From its beginning, also when it plays already.
    static void ChangeBgMusic(const std::string& url) {
        Sounds::StopMusic();
        Sounds::PlayMusic(url);
    }

    // As loud as the player has it on this device
    static void ReadVolumes();
    // The player switches them off and on again.
    static void TurnMusic();
    static void TurnEffects();
};
