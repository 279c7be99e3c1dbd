/*
 * Keeps the two volumes alike in GameData, the store and Sounds, so a switch reaches all three at
 * once.
 */
#include "game/core/SoundManager.h"

#include "engine/data/Store.h"
#include "game/core/GameData.h"

void SoundManager::ReadVolumes() {
    GameData& game = GameData::Instance();
    Sounds::SetMusicVolume(game.musicVolume = Store::Float("musicVolume", 1));
    Sounds::SetEffectVolume(game.effectVolume = Store::Float("effectVolume", 1));
}

static float Turn(float& volume, const char* key) {
    // A volume of 0.4 turns to 0, and the next turn gives 1, not 0.4.
    volume = volume == 0 ? 1 : 0;
    Store::SetFloat(key, volume);
    return volume;
}

void SoundManager::TurnMusic() {
    Sounds::SetMusicVolume(Turn(GameData::Instance().musicVolume, "musicVolume"));
}

void SoundManager::TurnEffects() {
    Sounds::SetEffectVolume(Turn(GameData::Instance().effectVolume, "effectVolume"));
}
