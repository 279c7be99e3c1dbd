/*
 * Moves a new player through the steps of the first order and puts arrows on the map for them. The
 * step lives in guidId, which other lessons use too, while kServed counts separately how far the
 * player is with meals. PointAtGoods hears of items arriving on the board and ends both.
 */
#include "game/life/people/OrderLesson.h"

#include "engine/core/Object.h"
#include "engine/data/Store.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapOpen.h"
#include "game/life/people/Orders.h"
#include "game/ui/PopupQueue.h"

constexpr const char* kFirstCrop = "860";

bool OrderLesson::At(Step step) { return GameData::Instance().guidId == step; }

// Writes the step to the running game and to the store together, so that both agree after a
// restart.
void OrderLesson::GoTo(Step step) {
    GameData::Instance().guidId = step;
    Store::SetInt("GuideId", step);
}

// A lesson on the board that runs just then goes first. The view stays with land that waits to be cleared.
void OrderLesson::Begin() {
    if (GuideDlg::IsLesson(GameData::Instance().guidId))
        return;
    GoTo(Friend);
    if (Object* guest = ItemCreateManager::Instance()->GetItemByItemId(ItemIds::littleRed)) {
        guest->Send("ShowJianTouGuid");
        if (!PopupQueue::MapCovered() && Touches::Count() == 0 && !MapOpen::AnyToClear())
            EventManager::dispatchEvent(EventType::MOVECAMERA, guest->Position());
    }
}

void OrderLesson::FoundWindow() {
    Advance(Friend, Window);
    const auto* board = ItemCreateManager::Instance();
    if (Object* guest = board ? board->GetItemByItemId(ItemIds::littleRed) : nullptr)
        guest->Send("HideJianTou");
}

bool OrderLesson::PointsAtCards() { return At(Window) || Store::Int(Orders::kServed) == Orders::NeverServed; }

// What comes off the field, and the energy that the first meal gives.
static void PointAtGoods(const ItemInfo& info, Object* item) {
    // At Friend the crop gets its arrow too, but the Advance below starts only from Field, so the
    // step stays.
    bool crop = info.itemId == kFirstCrop && (OrderLesson::At(OrderLesson::Field) || OrderLesson::At(OrderLesson::Friend));
    bool energy = info.itemId == ItemIds::smallestOrb && Store::Int(Orders::kServed) == Orders::ServedOnce;
    if (crop || energy)
        item->Send("ShowJianTou", crop ? 15.f : 5.f);
    if (crop)
        OrderLesson::Advance(OrderLesson::Field, OrderLesson::Over);
    // This keeps the energy arrow from showing again, and from now on OnClickLingQu may bring the
    // order window back.
    if (energy)
        Store::SetInt(Orders::kServed, Orders::KnowsMeals);
}

static const bool s_points = ItemCreateManager::arrived.Add({Came::Dropped, Came::Put}, PointAtGoods);
