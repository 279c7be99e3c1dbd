/*
 * Hands the player to AdManager's GoToLoad, then closes the dialog.
 */
#include "game/player/start/VersionDialog.h"

#include "game/net/AdManager.h"

COMPONENT(VersionDialog, BaseDialog, ClickGoToLoad);

void VersionDialog::ClickGoToLoad() {
    AdManager::GoToLoad();
    CloseAction();
}
