/*
 * A great moment lives as a named object on the canvas that destroys itself when its seconds are
 * over; without a canvas there is none.
 */
#include "game/ui/Moment.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/ui/PopupQueue.h"

constexpr const char* kMoment = "greatMoment";

bool IsMoment(const Object& part) { return part.Name() == kMoment; }
static const bool s_covers = (PopupQueue::covers.Add(IsMoment), true);

void LookOn(float seconds) {
    if (auto canvas = Scene::Find("Canvas"))
        Object::Create(kMoment, canvas)->Destroy(seconds);
}

bool LooksOn() {
    auto canvas = Scene::Find("Canvas");
    return canvas && canvas->Find(kMoment);
}
