/*
 * Passes the name of an opener on to DialogManager.
 */
#include "game/player/letters/Door.h"

#include "game/ui/DialogManager.h"

COMPONENT(Door, Component, OpenDoor);

void Door::OpenDoor(const std::string& opener) { DialogManager::Call(opener); }
