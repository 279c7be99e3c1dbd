#include "game/ui/Costly.h"

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/input/SecondTap.h"
#include "engine/widgets/Button.h"

COMPONENT(Costly, Component);

static const bool s_spared = [] {
    SecondTap::Spare([](const Object& pressed) { return pressed.Get<Costly>() || Costly::HasGemPrice(pressed); });
    return true;
}();

bool Costly::HasGemPrice(const Object& button) {
    auto icon = button.Get<Button>() ? button.Find("row/icon") : nullptr;
    return icon && icon->Active() && icon->Get<Image>()->PictureName() == "itemIcon/2075";
}
