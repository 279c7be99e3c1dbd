/*
 * Answers a yes by closing the dialog and then signalling callBackOpen; presses during the closing
 * are ignored.
 */
#include "game/land/OpenWuxianTili.h"

COMPONENT(OpenWuxianTili, BaseDialog, ClickYesEvent);

void OpenWuxianTili::ClickYesEvent() {
    if (Closing())
        return;
    CloseAction();
    callBackOpen();
}
