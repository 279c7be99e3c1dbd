/*
 * Lets an event's side button speak, and leads a returning player to where the event goes on.
 * CallFromButton queues its call and, when its turn comes, has SayFromButton show the words before
 * it adds the arrow. LeadBackTo wraps its search in LeadBack, so the family is looked for after
 * the pause.
 */
#include "game/calendar/FromButton.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "game/calendar/EventItems.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "game/ui/SideColumn.h"

// A drawer that opens by itself would be in the way, and in an open one words cover the buttons beside it. Its handle has greeted
// the new button already.
static bool IsFolded(Object* button) {
    return std::ranges::any_of(Scene::FindAll<SideColumn>(), [=](const SideColumn* column) { return Holds(column->Share().folded, button); });
}

Object* SayFromButton(Object& button, const std::string& text) {
    constexpr float kReads = 5;
    if (IsFolded(&button))
        return nullptr;
    if (auto before = button.Find("buttonSays"))
        before->Destroy();
    Object* said = Layouts::Create("buttonSays", &button);
    said->At<Label>("text").SetText(text);
    ScaleTo(said, 0, 0.3f).From().SetEase(Ease::OutBack);
    said->Destroy(kReads);
    return said;
}

void CallFromButton(const TimedEvent& event, int text, float seconds) {
    const std::string& layout = event.GetPlan().button;
    // This runs later, so it asks again whether the event is open. Event and layout are held by
    // reference and must outlive the queue's entry.
    PopupQueue::OpenDiaogByName("call" + layout, 0, [&event, &layout, text, seconds]() -> Object* {
        Object* button = event.IsOpen() ? SideButtons::Of(layout) : nullptr;
        Object* said = button ? SayFromButton(*button, Texts::Of(text)) : nullptr;
        if (!said)
            return nullptr;
        constexpr float kArrow = 52;
        said->SetLocalPosition(said->LocalPosition() - Vec3(kArrow, 0, 0));
        PointAtButton(button, seconds);
        return said;
    });
}

void LeadBack(std::function<void()> lead) {
    constexpr float kLooksRound = 0.3f;
    // The map is checked once, when the wait ends. If something covers it then, the lead is
    // dropped and not tried again.
    if (auto* board = ItemCreateManager::Instance())
        After(&board->Owner(), kLooksRound, [lead = std::move(lead)] {
            if (!PopupQueue::MapCovered())
                lead();
        });
}

void LeadBackTo(const char* family, std::function<void()> otherwise) {
    LeadBack([family, otherwise = std::move(otherwise)] {
        // An empty family goes straight to the other way. The pointer is kept through the wait, so
        // it must stay valid, as a literal does.
        if (Object* item = *family ? ItemCreateManager::Instance()->GetItemByItemType(family) : nullptr)
            EventItems::LeadBackTo(item);
        else if (otherwise)
            otherwise();
    });
}
