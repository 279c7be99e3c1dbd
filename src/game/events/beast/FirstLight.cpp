#include "engine/core/Scene.h"
#include "game/calendar/EventItems.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/beast/CastleMap.h"
#include "game/land/ItemCreateManager.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }

static Object* Light() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemByItemId(BeastPrinceEvent::kLamp) : nullptr;
}
static Object* LightOnTheMap() { return Light() ? EventItems::Spot(*Light()) : nullptr; }

static Object* ButtonOfHis() { return Castle().CanStep() ? Scene::Find("PrefabmainPanel/activitynode/beastpricebtn") : nullptr; }
static Object* Counter() { return Castle().CanStep() ? Scene::Find("BeastPrinceDlg/view/state/tickets") : nullptr; }

static CastleMap* Map() {
    Object* map = Scene::Find("BeastPrinceDlg/view/castle");
    return map ? map->Get<CastleMap>() : nullptr;
}
static Object* NextRoom() { return Castle().CanStep() && Map() ? Map()->NextRoom() : nullptr; }
static Object* LastGift() { return Map() ? Map()->ShowGoal() : nullptr; }

Guide& BeastPrinceEvent::FirstLight() {
    static Guide guide(Guide::Kept("beastGuide"), [] { return Castle().IsOpen(); }, {
        {.mark = 1, .find = LightOnTheMap, .text = 97900, .ends = Guide::Told, .away = 56, .patience = 8},
        {.mark = 2, .find = ButtonOfHis, .text = 99900},
        {.find = Counter, .text = 23551, .ends = Guide::AnyTouch},
        {.find = NextRoom, .text = 99901},
        {.target = "TrailReward/view/btns/linqubtn"},
        {.mark = 3, .find = LastGift, .text = 23552, .ends = Guide::AnyTouch}});
    return guide;
}
