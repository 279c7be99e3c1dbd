// What a tap doesn't use up but explains.

#include "game/core/Hooks.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/ItemTaps.h"
#include "game/ui/DialogManager.h"
#include "game/ui/UITipsManager.h"

constexpr int kFeedAStatue = 255;
constexpr int kStandsIn = 90280;

static const bool s_taps =
    ItemTaps::OfIds({"1959"}, [](ItemPrefaScript&) {
        UITipsManager::ShowGoldTips();
        return false;
    }) &&
    ItemTaps::OfIds({"2019"}, [](ItemPrefaScript&) {
        UITipsManager::ShowDiamondTips();
        return false;
    }) &&
    ItemTaps::OfIds({"2014"}, [](ItemPrefaScript&) {
        Hooks::showTip(kFeedAStatue);
        return false;
    }, kFeedAStatue) &&
    ItemTaps::OfIds({"2110"}, [](ItemPrefaScript& item) {
        ItemButton::Toggle(&item.Owner(), [] { DialogManager::Call("OpenBaoshiTip"); });
        return false;
    }, kStandsIn);
