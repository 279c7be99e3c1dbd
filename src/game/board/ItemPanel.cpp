#include "game/board/ItemPanel.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "game/core/CommonUtils.h"
#include "game/core/TimeUtil.h"

COMPONENT(ItemPanel, Component);

Object* ItemPanel::Toggle(const std::string& layout, Object* item) {
    bool wasOpen = s_open && s_open->Parent() == item;
    if (s_open)
        s_open->Destroy();
    if (wasOpen)
        return nullptr;
    CommonUtils::IsBytheScreen(item->Position());
    s_open = Layouts::Create(layout, item);
    Object* view = s_open->Find("view");
    view->SetLocalScale(0.5f);
    ScaleTo(view, 1, 0.2f).SetEase(Ease::OutBack);
    return s_open;
}

void ItemPanel::Close(const Object* item) {
    if (s_open && s_open->Parent() == item)
        s_open->Destroy();
}

void ItemPanel::CloseAny() {
    if (s_open)
        s_open->Destroy();
}

// Times are rounded to five seconds.
void ItemPanel::ShowTime(const Object& panel, int seconds, int before) {
    panel.Find("view/times/time")->Get<Label>()->SetText(TimeUtil::FormatTime(seconds));
    panel.Find("view/times/before")->Get<Label>()->SetText(TimeUtil::FormatTime(before));
    panel.Find("view/times/before")->SetActive(before - seconds >= 5);
}

void ItemPanel::OnUpdate() {
    for (int i = 0; i < Touches::Count(); ++i) {
        const Touch& touch = Touches::At(i);
        if (touch.phase != Phase::Began || Touches::OverWidget(touch))
            continue;
        Collider* hit = Collider::Topmost(touch.world);
        if (!hit || &hit->Owner() != Owner().Parent())
            Owner().Destroy();
    }
}
