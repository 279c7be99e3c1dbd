#include "game/land/MoreRoom.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemTaps.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/ThreeAlike.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/PointAt.h"

using Items = ItemCreateFactory::Items;

// A tap takes it up, and nobody misses it. What holds something, or has a class of its own, would need room for what it gives.
static bool IsTakenUp(const Object* thing) {
    const auto& item = *thing->Get<BaseItem>();
    const ItemInfo& info = *item.Info();
    const auto& board = item.Board();
    const bool gives = info.dropId != 0 || board.Classes().Ask(info, [](const ItemClass&) { return true; });
    return (info.kindType == ItemInfo::Pickup || (!gives && board.Taps().HintOf(info) == Texts::tapToCollect)) && item.IsToSpare();
}

static bool AwaitsBuilder(Object* thing) {
    const auto site = PartOf<OrdinaryItem>(thing);
    return site && site->Site() && site->Site()->state == BuildInfo::Waiting && !site->LacksWorker();
}

// Of the kind of which most are ready
static Object* FindSite(const ItemCreateFactory& board, const Items& things) {
    Items sites;
    std::ranges::copy_if(things, std::back_inserter(sites), AwaitsBuilder);
    if (sites.empty())  // what is ready takes long to find out
        return nullptr;
    std::unordered_map<const ItemInfo*, int> ready;
    for (const Object* item : board.GetMergeable())
        if (const auto& thing = *item->Get<BaseItem>(); !thing.IsWanted())
            ++ready[thing.Info().get()];
    Object* best = nullptr;
    int most = 1;  // with which it wouldn't be three
    for (Object* site : sites)
        if (const int others = ready[site->Get<BaseItem>()->Info().get()]; others > most) {
            best = site;
            most = others;
        }
    return best;
}

Object* MoreRoom::Among(const ItemCreateFactory& board, const Items& things) {
    const auto taken = std::ranges::find_if(things, IsTakenUp);
    return taken == things.end() ? FindSite(board, things) : *taken;
}

bool MoreRoom::Lead() {
    const auto& board = *ItemCreateFactory::Shown();
    ThreeAlike likes(board.Map(), ThreeAlike::Any, ThreeAlike::Wanted::Never);
    if (!likes.Exist() || likes.WasInVain())
        if (Object* thing = Among(board, board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))) {
            PointAt(*thing);
            return true;
        }
    if (!likes.Exist())
        likes = ThreeAlike(board.Map());
    PointAt(likes);
    return likes.Exist();
}

// The first time on a day the refusal itself shows an island that is for sale. It may also point at the magnet, and the newest arrow is
// the one that is seen.
void MoreRoom::Ask() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    const int offered = player.fufeidaoGuid;
    Hooks::showTip(Texts::boardIsFull);
    if (player.fufeidaoGuid == offered)
        After(&ItemCreateFactory::Shown()->Owner(), 0, Lead);
}

bool MoreRoom::IsMissedAt(Object* thing) {
    const auto item = PartOf<BaseItem>(thing);
    const bool isMissed = item && item->LacksRoom();
    if (isMissed)
        Ask();
    return isMissed;
}
