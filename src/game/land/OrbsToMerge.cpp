#include "game/land/OrbsToMerge.h"

#include <map>

#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/Likes.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"

using Orbs = std::vector<Object*>;

static Orbs Smallest() {
    std::map<int, Orbs> sizes;
    for (Object* thing : ItemCreateManager::Instance()->GetMergeable())
        if (const ItemInfo& orb = *thing->Get<BaseItem>()->Info(); orb.itemType == FamilyIds::orbs)
            sizes[ToInt(orb.itemId)].push_back(thing);
    auto enough = std::ranges::find_if(sizes, [](const auto& size) { return size.second.size() >= 3; });
    return enough == sizes.end() ? Orbs() : enough->second;
}

bool OrbsToMerge::Exist() { return !Smallest().empty(); }

void OrbsToMerge::Show() {
    const Orbs orbs = Smallest();
    if (orbs.empty())
        return;
    ItemCreateManager::Instance()->ShowJianTou(Likes::FirstToMerge(orbs)->Get<BaseItem>()->Tile()->localPos);
    ItemInfoBar::AskToMerge();
}
