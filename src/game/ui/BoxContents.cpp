#include "game/ui/BoxContents.h"

#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/BoxInfo.h"

std::vector<std::string> ForThisPlayer(const BoxInfo& box) {
    constexpr const char* kMonuments = "33";
    auto& tables = GameModelManager::Instance();
    Rec<ItemInfo> chest = tables.GetItemInfoById(box.baoxiangId);
    if (chest && chest->itemType == kMonuments) {
        Rec<DropInfo> drop = tables.GetDropInfo(chest->dropId);
        return drop ? Split(EntryAt(drop->diaoXiangCaiLiaos, PlayerView::Now().statueOpenLevel()), ';') : std::vector<std::string>();
    }
    int friends = GameData::Instance().playInfo->roleLevel;
    bool some = friends >= 1 && friends <= int(box.listTeShu.size());
    return some ? Split(box.listTeShu[size_t(friends) - 1], ';') : std::vector<std::string>();
}
