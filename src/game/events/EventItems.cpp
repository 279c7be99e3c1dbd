/*
 * Puts the items of events on the board, points the player to them, and takes them away again.
 * Place finds or creates an item and passes it to LeadTo; Wither removes one that is at rest. The
 * board may be absent, so both ask for it first.
 */
#include "game/events/EventItems.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/Countdown.h"

void EventItems::Place(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    Object* item = board->GetItemByItemId(itemId);
    // An item that is already there is used again, so a second call leads to it instead of making
    // another.
    if (!item)
        item = board->CreateItemByPosition(itemId, place);
    // Creating may yield nothing, and then the camera stays where it is.
    if (item)
        LeadTo(item);
}

void EventItems::LeadTo(Object* item) {
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
    item->Send("ShowJianTou", 3.f);
}

// Tells whether the item is gone. Without a board that can't be known, so the answer is false;
// with a board and no such item it is true.
bool EventItems::Wither(const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    Object* item = board ? board->GetItemByItemId(itemId) : nullptr;
    if (!item)
        return board != nullptr;
    const auto& work = item->Get<KanFaItem>()->Work();
    // An item that is being worked on, or still holds drops, stays; the caller gets false and can
    // try again later.
    if (*work.state != FellingItem::Progress::Idle || !work.drops->empty())
        return false;
    item->Send("DestroyItem");
    return true;
}

void EventItems::ShowEnd(Object* item, int64_t end) {
    // The label is looked for first, so repeated calls only set a new end.
    Object* shown = item->Find("itemEnd");
    if (!shown)
        shown = Layouts::Create("itemEnd", item);
    auto* time = shown->Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(end);
}

GiftTrack::Gift GiftRow::AsGift() const {
    // The season's choice is made on the text, before it becomes a number. The gift holds a single
    // pair of item and amount.
    return {needJf, {{ToInt(GiftTrack::ForSeason(rewardList)), ToInt(GiftTrack::ForSeason(rewardNumList))}}};
}
