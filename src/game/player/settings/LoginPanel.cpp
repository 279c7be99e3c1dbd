/*
 * Registers the panel with its one button handler, defined in the header.
 */
#include "game/player/settings/LoginPanel.h"

COMPONENT(LoginPanel, BaseDialog, ClickLoginBtn);
