// What a tap doesn't use up but explains.

#include "game/board/BaseItem.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/UITipsManager.h"

// Registers taps for a few items that answer with a tip, or with a button on the item. The
// registrations run while s_taps is initialised, and each goes ahead only if the one before it
// returned true. The handlers here return false, whereas those that open a chest return true.
constexpr int kFeedAStatue = 255;
constexpr int kStandsIn = 90280;
constexpr int kWhatWorkersDo = 90279;

static const bool s_taps =
    ItemCreateManager::taps.OfIds({ItemIds::coinChip}, [](BaseItem&) {
        UITipsManager::ShowGoldTips();
        return false;
    }) &&
    ItemCreateManager::taps.OfIds({ItemIds::gemChip}, [](BaseItem&) {
        UITipsManager::ShowDiamondTips();
        return false;
    }) &&
    ItemCreateManager::taps.OfIds({"2120", "2121"}, [](BaseItem&) {
        Hooks::showTip(kWhatWorkersDo);
        return false;
    }, kWhatWorkersDo) &&
    ItemCreateManager::taps.OfIds({ItemIds::starTreat}, [](BaseItem&) {
        Hooks::showTip(kFeedAStatue);
        return false;
    }, kFeedAStatue) &&
    ItemCreateManager::taps.OfIds({ItemIds::wildcard}, [](BaseItem& item) {
        // The tap only toggles the button; the call that opens the dialog is handed to it.
        ItemButton::Toggle(&item.Owner(), [] { DialogManager::Call("OpenBaoshiTip"); });
        return false;
    }, kStandsIn);
