#include "game/ui/Costly.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/SecondTap.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Texts.h"

COMPONENT(Costly, Component);

using Stakes = SecondTap::Stakes;

static constexpr const char *kGems = "itemIcon/2075", *kCoins = "itemIcon/2015";
// What comes back by itself is no money.
static const std::string kStamina[] = {"itemIcon/2078", "itemIcon/1955", "itemIcon/2101", "UIIcon/activityTiLi"};

// A price is a number beside a picture. One in gems may have a word before it.
static Stakes PriceOn(const Object& button) {
    constexpr int kManyCoins = 350;
    auto icon = button.Find("row/icon"), text = button.Find("row/text");
    if (!icon || !icon->Active() || !text || !text->Active())
        return Stakes::Acts;
    const std::string& currency = icon->Get<Image>()->PictureName();
    const std::string_view price = Trim(text->Get<Label>()->GetText());
    if (Holds(kStamina, currency) || !(IsInt(price) || currency == kGems))
        return Stakes::Acts;
    return currency == kCoins && ToInt(price) < kManyCoins ? Stakes::Costs : Stakes::Dear;
}

// It closes what one is at, and leads away.
static bool SaysFind(const Object& button) {
    return std::ranges::any_of(button.AllDown<Label>(), [](const Label* label) { return label->GetText() == Texts::Of(Texts::find); });
}

static Stakes StakesOf(const Object& pressed) {
    auto button = pressed.Get<Button>();
    if (pressed.Get<Costly>())  // a sheet only unfolds, and folds again
        return button && !button->gives ? Stakes::Once : Stakes::Dear;
    if (pressed.Get<Toggle>())  // a tab leads somewhere, and a switch of its own back again
        return pressed.GetUp<ToggleGroup>() ? Stakes::Leads : Stakes::Once;
    if (!button)
        return Stakes::None;
    if (!button->gives)
        return Stakes::Leads;
    auto lock = pressed.Find("lock");  // what opens it is for sale
    const bool isOnce = !button->Interactive() || (lock && lock->Active()) || SaysFind(pressed);
    return isOnce ? Stakes::Once : PriceOn(pressed);
}

static const bool s_weighed = [] {
    SecondTap::Weigh(StakesOf);
    return true;
}();
