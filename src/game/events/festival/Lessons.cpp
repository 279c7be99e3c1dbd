/*
 * Defines the two guides of the street festival, one pointing at a stall and one at a box of
 * chalks. Both apply only while the festival is open, and their finders give null when there is no
 * board or no such item.
 */
#include "game/calendar/EventItems.h"
#include "game/events/festival/StreetEvent.h"
#include "game/land/ItemCreateManager.h"

static Object* SpotOf(Object* item) { return item ? EventItems::Spot(*item) : nullptr; }

static Object* Stall() {
    auto* board = ItemCreateManager::Instance();
    return SpotOf(board ? board->GetItemByItemType(StreetEvent::kStalls) : nullptr);
}

static Object* FirstBox() {
    auto* board = ItemCreateManager::Instance();
    return SpotOf(board ? board->GetItemByItemId(StreetEvent::kChalks) : nullptr);
}

static bool FestivalIsOn() { return StreetEvent::Instance().IsOpen(); }

Guide& StreetEvent::FirstStall() {
    static Guide guide(Guide::Kept("streetguid"), FestivalIsOn, {{.mark = 1, .find = Stall, .text = 8149, .ends = Guide::AnyTouch, .away = 56}});
    return guide;
}

Guide& StreetEvent::FirstChalks() {
    // Progress is kept in the run itself. Reading gives 0 without a run; writing has no such
    // fallback, so Done needs a run.
    static Guide guide(Guide::Memory{[] { return Instance().run ? Instance().run->isFirstGet : 0; },
                        [](int mark) {
                            Instance().run->isFirstGet = mark;
                            Instance().run.Save();
                        }},
                       FestivalIsOn, {{.mark = 1, .find = FirstBox, .text = 8146, .ends = Guide::Told, .away = 56}});
    return guide;
}
