/*
 * Hangs the opener's callback on the panel it opened, to be run when that panel is destroyed, and
 * lets panels and lessons wait for their turn in PopupQueue.
 */
#include "game/maps/zoo/BasePanel.h"

#include "game/ui/PopupQueue.h"

COMPONENT(BasePanel, BaseDialog);

Object* BasePanel::Open(const std::string& panel, const Value& data, std::function<void()> closed) {
    Object* object = DialogManager::Call(panel, data);
    if (auto opened = PartOf<BasePanel>(object))
        opened->hideCall = std::move(closed);
    else if (closed)
        closed();
    return object;
}

void BasePanel::Tell(Turn turn, const std::string& panel, const Value& data, std::function<void()> closed, const std::string& of) {
    PopupQueue::OpenDiaogByName(panel + of, turn, [=] { return Open(panel, data, closed); });
}

void BasePanel::Teach(const std::string& lesson, std::function<void()> begins) {
    PopupQueue::OpenDiaogByName(lesson, Lesson, [=]() -> Object* {
        begins();
        return nullptr;
    });
}

void BasePanel::OnDestroy() {
    // An owner that ends without dying itself drops the callback unheard.
    if (Owner().Dying() && hideCall)
        hideCall();
}
