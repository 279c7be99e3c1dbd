#include "game/events/EventItems.h"

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"

void EventItems::Place(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    Object* item = board->GetItemByItemId(itemId);
    if (!item)
        item = board->CreateItemByPosition(itemId, place);
    if (item)
        LeadTo(item);
}

void EventItems::LeadTo(Object* item) {
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
    item->Send("ShowJianTou", 3.f);
}

GiftTrack::Gift GiftRow::AsGift() const {
    return {needJf, {{ToInt(GiftTrack::ForSeason(rewardList)), ToInt(GiftTrack::ForSeason(rewardNumList))}}};
}
