/*
 * Holds the one shared instance, built on first use.
 */
#include "game/core/GameModelManager.h"

GameModelManager& GameModelManager::Instance() {
    static GameModelManager all;
    return all;
}
