#pragma once

#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

// As a start finds the player: with all that has been saved, and nothing else that was there before.
inline void ReadPlayer() {
    static_cast<RunningGame&>(GameData::Instance()) = {};
    GameData::Instance().ReadLocalData();
    Hooks::playerChanged();
}

// Somebody who has never played, and has heard of no event.
inline void ReadNewPlayer() {
    for (SaveSlot* slot : SaveSlot::All())
        slot->OnNeverMet();
    Store::DeleteAll();
    CommondInfo::activityDic.Clear();
    ReadPlayer();
}
