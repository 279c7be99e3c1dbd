/*
 * Hands a tap to AdManager together with one fixed identifier.
 */
#include "game/player/settings/MoreGame.h"

#include "game/net/AdManager.h"

COMPONENT(MoreGame, BaseDialog, ClickToPlay);

void MoreGame::ClickToPlay() { AdManager::MoreGame("com.qx.Pellowind"); }
