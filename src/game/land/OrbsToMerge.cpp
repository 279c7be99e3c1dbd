#include "game/land/OrbsToMerge.h"

#include <map>

#include "engine/core/Strings.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"

using Orbs = std::vector<BaseMoveCtl*>;

static Orbs Smallest() {
    std::map<int, Orbs> sizes;
    for (Object* thing : ItemCreateManager::Instance()->GetMergeable())
        if (auto orb = thing->Get<BaseMoveCtl>(); orb->Info()->itemType == FamilyIds::orbs)
            sizes[ToInt(orb->Info()->itemId)].push_back(orb.Get());
    auto enough = std::ranges::find_if(sizes, [](const auto& size) { return size.second.size() >= 3; });
    return enough == sizes.end() ? Orbs() : enough->second;
}

bool OrbsToMerge::Exist() { return !Smallest().empty(); }

// One that merges when it is dropped onto the others, where they lie so
void OrbsToMerge::Show() {
    const Orbs orbs = Smallest();
    if (orbs.empty())
        return;
    auto merges = std::ranges::find_if(orbs, [&](const BaseMoveCtl* orb) {
        return std::ranges::any_of(orbs, [&](const BaseMoveCtl* other) {
            return other != orb && !orb->MergesWith(Cell::Of(other->Tile()->localPos)).empty();
        });
    });
    const BaseMoveCtl& shown = merges == orbs.end() ? *orbs.front() : **merges;
    ItemCreateManager::Instance()->ShowJianTou(shown.Tile()->localPos);
    ItemInfoBar::AskToMerge();
}
