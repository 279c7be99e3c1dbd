#include "game/ui/Costly.h"

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/SecondTap.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

COMPONENT(Costly, Component);

using Stakes = SecondTap::Stakes;

// Gems, the zoo's leaves and berries, an album's points
static constexpr const char *kGems = "itemIcon/2075", *kCoins = "itemIcon/2015";
static const std::string kRare[] = {kGems, "itemIcon/3001", "itemIcon/3002", "itemIcon/3003", "prop/star"};

static Stakes PriceOn(const Object& button) {
    constexpr int kManyCoins = 350;
    auto icon = button.Find("row/icon"), text = button.Find("row/text");
    if (!icon || !icon->Active() || !text || !text->Active())
        return Stakes::Acts;
    const std::string& currency = icon->Get<Image>()->PictureName();
    const std::string_view price = Trim(text->Get<Label>()->GetText());
    if (!IsInt(price) && currency != kGems)
        return Stakes::Acts;
    return Holds(kRare, currency) || (currency == kCoins && ToInt(price) >= kManyCoins) ? Stakes::Dear : Stakes::Costs;
}

// A shade around a dialog closes it. Where there is a cross, too, whoever taps there once too often has only just opened it.
static Stakes StakesOf(const Object& pressed) {
    if (pressed.Get<Costly>())
        return Stakes::Dear;
    auto button = pressed.Get<Button>();
    if (!button)
        return pressed.Get<Toggle>() ? Stakes::Leads : Stakes::None;
    if (pressed.Name() == "bg") {
        auto cross = pressed.Parent()->Find("view/close");
        return cross && cross->Active() ? Stakes::Dear : Stakes::Acts;
    }
    if (!button->gives)
        return Stakes::Leads;
    auto lock = pressed.Find("lock");  // what opens it is for sale
    return lock && lock->Active() ? Stakes::Dear : PriceOn(pressed);
}

static const bool s_weighed = [] {
    SecondTap::Weigh(StakesOf);
    return true;
}();
