/*
 * Turns game events into messages for the object's children: OnShow and OnHide add and remove a
 * listener for each entry of kModes, and Tell looks up the message by the event's type.
 */
#include "game/board/ItemModes.h"

#include <map>

#include "engine/core/Object.h"

COMPONENT(ItemModes, Component);

// What each means to an item is told in BaseItem.
static const std::map<EventType, const char*> kModes{
    {EventType::REMOVEITEMEVENT, "RemoveItemEvent"},
    {EventType::SEABOARDPREVIEWEVENT, "ShowSeaboardPreviewEvent"},
    {EventType::SELECTREDWORKER, "SelectRedWorkEvent"},
    {EventType::CLICKITEMLONGTIME, "OnClickLongItem"},
};

void ItemModes::OnShow() {
    for (const auto& [event, method] : kModes)
        EventManager::addEventListener(event, {this, &ItemModes::Tell});
}

void ItemModes::OnHide() {
    for (const auto& [event, method] : kModes)
        EventManager::removeEventListener(event, {this, &ItemModes::Tell});
}

void ItemModes::Tell(const EventData& event) {
    // at() throws for a type outside kModes, so Tell may only listen to what the table holds.
    for (Object* item : Owner().Children())
        item->Send(kModes.at(event.type), event.data);
}
