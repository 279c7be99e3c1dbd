/*
 * Splits an item's run in the picture book into its chains, or takes the plain merge chain when
 * the book has no page for it.
 */
#include "game/board/ItemFamily.h"

#include "game/core/GameModelManager.h"

constexpr int kSecondChain = 11, kJointItem = 21;  // places in the picture book

ItemFamily ItemFamily::Of(const std::string& itemId) {
    GameModelManager& tables = GameModelManager::Instance();
    ItemFamily family;
    Rec<TuJianInfo> page = tables.GetTuJIanInfoByItemId(itemId);
    if (!page) {
        family.first = tables.GetComposeChain(itemId);
        family.isOpen = true;
        return family;
    }
    Lookups::List<TuJianInfo> chain;
    // Some run must match, since back() below needs an entry.
    for (const auto& run : tables.GetTuJianTypeList(tables.GetTuJianBuyBigType(page->bigType)))
        if (run.front()->type == page->type)
            chain = run;
    // With 21 as the last entry, 1 to 10 go to first, 11 to 20 to second and 21 to joint. Without
    // it all go to first, even 11 and above.
    bool joins = chain.back()->paixu == kJointItem;
    for (const auto& entry : chain)
        if (joins && entry->paixu == kJointItem)
            family.joint = entry->itemId;
        else
            (joins && entry->paixu >= kSecondChain ? family.second : family.first).push_back(entry->itemId);
    return family;
}
