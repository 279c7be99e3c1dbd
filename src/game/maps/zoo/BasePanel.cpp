#include "game/maps/zoo/BasePanel.h"

COMPONENT(BasePanel, BaseDialog);

void BasePanel::OnDestroy() {
    if (Owner().Dying() && hideCall)
        hideCall();
}
