/*
 * Sets up a guide that leads from the lamp on the board over the event's button, the counter and
 * the next lamp to the reward button and the last gift. Its finders look their object up anew when
 * asked and answer null while there is nothing to point at.
 */
#include "engine/core/Scene.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/TrailRoad.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/land/ItemCreateManager.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }

static Object* Light() {
    // The board can be missing, and then there is no lamp either.
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemByItemId(BeastPrinceEvent::kLamp) : nullptr;
}
static Object* LightOnTheMap() { return Light() ? EventItems::Spot(*Light()) : nullptr; }

static Sought<Object> ButtonOfHis() { return Castle().CanStep() ? Scene::Find("PrefabmainPanel/activitynode/beastpricebtn") : nullptr; }
static Sought<Object> Part(const char* path) { return Scene::Find(std::string("BeastPrinceDlg/view/") + path); }
static Sought<Object> Counter() { return Castle().CanStep() ? Part("act") : nullptr; }
static Object* NextLamp() {
    // The trail is looked up only while a step can be made, and a missing trail ends in null
    // before its road is touched.
    auto trail = Castle().CanStep() ? Part("road/trail") : nullptr;
    return trail ? trail->Get<TrailRoad>()->Next() : nullptr;
}
static Sought<Object> LastGift() { return Part("gate/goal"); }

Guide& BeastPrinceEvent::FirstLight() {
    // Built at the first call; later calls get the same guide.
    static Guide guide(Guide::Kept("beastGuide"), [] { return Castle().IsOpen(); }, {
        {.mark = 1, .find = LightOnTheMap, .text = 97900, .ends = Guide::Told, .away = 56},
        {.mark = 2, .find = ButtonOfHis, .text = 99900},
        {.find = Counter, .text = 23551, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
        {.find = NextLamp, .text = 99901, .arrow = GuideBase::kAbove},
        {.target = "TrailReward/view/btns/linqubtn"},
        {.mark = 3, .find = LastGift, .text = 23552, .ends = Guide::AnyTouch}});
    return guide;
}
