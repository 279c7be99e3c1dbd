// The progress remembers that one of the first great events has been on.

#include "engine/data/Store.h"
#include "game/core/EventManager.h"

namespace {
class OpenedMark : public Living {
public:
    OpenedMark() {
        for (EventType begins : {EventType::OPENFIREWORKS, EventType::OPENOUTFIREEVENT, EventType::OPENBALLOONEVENT,
                                 EventType::OPENSAVEDRAGONEVENT})
            EventManager::addEventListener(begins, {this, &OpenedMark::Set});
    }

private:
    void Set(const EventData&) { Store::SetInt("isOpenActivity", 1); }
};
}
static OpenedMark s_mark;
