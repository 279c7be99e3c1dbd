/*
 * Makes LoginPanel known as a component based on BaseDialog, with its click method.
 */
#include "game/accounts/LoginPanel.h"

COMPONENT(LoginPanel, BaseDialog, ClickLoginBtn);
