// What a tap doesn't use up but explains.

#include "engine/core/Object.h"
#include "game/board/ItemButton.h"
#include "game/board/ItemPrefaScript.h"
#include "game/board/ItemTaps.h"
#include "game/core/Hooks.h"
#include "game/ui/DialogManager.h"
#include "game/ui/UITipsManager.h"

constexpr int kFeedAStatue = 255;

// The function to call is a template argument, so each use becomes a plain handler of its own,
// with no captured state.
template <auto Tell>
static bool Explain(ItemPrefaScript&) {
    Tell();
    return false;
}

static bool ShowCrystal(ItemPrefaScript& item) {
    ItemButton::Toggle(&item.Owner(), [] { DialogManager::Call("OpenBaoshiTip"); });
    return false;
}

// Runs at start-up. The calls are joined by &&, so one that returned false would keep those after
// it from being registered.
[[maybe_unused]] static const bool s_taps = ItemTaps::OfIds({"1959"}, Explain<&UITipsManager::ShowGoldTips>) &&
                                            ItemTaps::OfIds({"2019"}, Explain<&UITipsManager::ShowDiamondTips>) &&
                                            ItemTaps::OfIds({"2014"}, Explain<[] { Hooks::showTip(kFeedAStatue); }>) &&
                                            ItemTaps::OfIds({"2110"}, ShowCrystal);
