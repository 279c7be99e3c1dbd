/*
 * Registers the login dialog, with ClickLoginBtn as its one listed action.
 */
#include "game/screen/LoginPanel.h"

COMPONENT(LoginPanel, BaseDialog, ClickLoginBtn);
