#include "game/ui/SideButtons.h"

#include <algorithm>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"

COMPONENT(SideButtons, Component);

constexpr EventType kNews[] = {EventType::OPENFUNEVENT, EventType::CLOSELEVELDIALOG, EventType::OPENSTATUELEVELGIFTEVENT};

static std::vector<SideButtons::Button>& Known() {
    static std::vector<SideButtons::Button> buttons;
    return buttons;
}

bool SideButtons::Add(Button button) {
    auto at = std::upper_bound(Known().begin(), Known().end(), button,
                               [](const Button& a, const Button& b) { return a.order < b.order; });
    Known().insert(at, std::move(button));
    return true;
}

void SideButtons::Update() {
    for (SideButtons* display : Scene::FindAll<SideButtons>())
        display->Refresh(true);
}

void SideButtons::OnShow() {
    for (EventType type : kNews)
        EventManager::addEventListener(type, {this, &SideButtons::OnNews});
    Refresh(false);
}

void SideButtons::OnHide() {
    for (EventType type : kNews)
        EventManager::removeEventListener(type, {this, &SideButtons::OnNews});
}

// What is new while one plays is meant to be seen.
static void Celebrate(Object* button) {
    Layouts::Create("newButton", button);
    button->SetLocalScale(0);
    Sequence::On(button).Append(ScaleTo(button, 1.3f, 0.35f).SetEase(Ease::OutBack)).Append(ScaleTo(button, 1, 0.25f));
    Sounds::Play("popup_new_recipe");
}

void SideButtons::Refresh(bool whilePlaying) {
    for (const Button& known : Known()) {
        Object* row = Owner().Find(known.row);
        Object* button = row ? row->Find(known.layout) : nullptr;
        if (!row || !known.shown()) {
            if (button)
                button->Destroy();
            continue;
        }
        if (!button) {
            button = Layouts::Create(known.layout, row);
            if (whilePlaying)
                Celebrate(button);
        }
        button->SetLast();
        button->Send("UpdateView");
    }
}
