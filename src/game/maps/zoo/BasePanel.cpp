#include "game/maps/zoo/BasePanel.h"

COMPONENT(BasePanel, BaseDialog);

void BasePanel::OnDestroy() {
    if (auto call = std::exchange(hideCall, nullptr))
        call();
}
