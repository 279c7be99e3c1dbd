// What a season's finest things bring along when they are built: a keepsake for the zoo.
#include <map>

#include "game/board/BaseItem.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemInfo.h"
#include "game/land/ItemCreateManager.h"

static void Bring(const ItemInfo& info, Object* item) {
    static const std::map<std::string, std::string> kKeepsakes{{"2310", "5301"}, {"2321", "5302"}, {"2331", "5303"}, {"2342", "5304"},
                                                               {"2375", "5305"}, {"2377", "5306"}, {"2379", "5307"}};
    auto keepsake = kKeepsakes.find(info.itemId);
    if (keepsake == kKeepsakes.end())
        return;
    Hooks::toZoo(keepsake->second, 1);
    if (item)
        item->Get<BaseItem>()->ShowAddItem(keepsake->second, 1);
}

static const bool s_keepsakes = (ItemCreateManager::arrived.Add(Came::Built, Bring), true);
