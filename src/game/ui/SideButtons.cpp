/*
 * Keeps one sorted list of button descriptions, from which each shown display creates, orders and
 * destroys its buttons. News reaches a display through Changed, which refreshes at once or,
 * between OnUpdate and OnLateUpdate, only makes a note, so that many changes cost one refresh.
 * Settle carries out such a note early for those who look for a button. A refresh brings the rows
 * up to date first and then lets the SideColumns place what is in them. Red dots take their own
 * way, through DotChanged.
 */
#include "game/ui/SideButtons.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideColumn.h"

COMPONENT(SideButtons, Component, DotChanged);

constexpr EventType kNews[] = {EventType::OPENFUNEVENT, EventType::CLOSELEVELDIALOG, EventType::OPENSTATUELEVELGIFTEVENT};

static std::vector<SideButtons::Button>& Known() {
    static std::vector<SideButtons::Button> buttons;
    return buttons;
}

bool SideButtons::Add(Button button) {
    // Buttons of equal order stay in the order in which they were added, since upper_bound finds
    // the place behind them.
    auto at = std::upper_bound(Known().begin(), Known().end(), button,
                               [](const Button& a, const Button& b) { return a.order < b.order; });
    Known().insert(at, std::move(button));
    return true;
}

// Each event that begins or ends asks for them, and the scene is large.
static std::vector<Ref<SideButtons>> s_displays;

void SideButtons::Update() {
    // Goes over a copy, because a refresh runs callbacks that may show or hide a display and so
    // change the list.
    for (const Ref<SideButtons>& display : std::vector(s_displays))
        if (display)
            display->Changed();
}

void SideButtons::Settle() {
    // The note is cleared before the refresh, so OnLateUpdate doesn't do the same work again.
    for (const Ref<SideButtons>& display : std::vector(s_displays))
        if (display && std::exchange(display->m_changed, false))
            display->Refresh(true);
}

void SideButtons::Reveal(const Object* button) {
    Settle();
    for (SideColumn* column : Scene::FindAll<SideColumn>())
        column->Reveal(button);
}

static const std::string& NameOf(const SideButtons::Button& known) { return known.name.empty() ? known.layout : known.name; }

Object* SideButtons::Of(const std::string& name) {
    // Without this a button whose change is only noted would not be found yet, or one that is due
    // to go would be.
    Settle();
    for (SideButtons* display : Scene::FindAll<SideButtons>())
        for (const Button& known : Known())
            if (auto row = NameOf(known) == name ? display->Owner().Find(known.row) : nullptr)
                if (auto button = row->Find(name))
                    return button;
    return nullptr;
}

void SideButtons::OnShow() {
    for (EventType type : kNews)
        EventManager::addEventListener(type, {this, &SideButtons::OnNews});
    s_displays.emplace_back(this);
    // The full refresh below covers whatever was noted before; false keeps it without slides,
    // greeting and sound.
    m_gathers = m_changed = false;
    Refresh(false);
}

void SideButtons::OnUpdate() { m_gathers = true; }

void SideButtons::OnLateUpdate() {
    // Must come before Changed, which would otherwise only make another note.
    m_gathers = false;
    if (m_changed)
        Changed();
}

// A second or a day that begins changes many at once.
void SideButtons::Changed() {
    m_changed = m_gathers;
    if (!m_gathers)
        Refresh(true);
}

void SideButtons::OnHide() {
    for (EventType type : kNews)
        EventManager::removeEventListener(type, {this, &SideButtons::OnNews});
    std::erase(s_displays, this);
}

static void Refresh(const Object& display, const SideButtons::Button& known, std::vector<Object*>& fresh) {
    auto row = display.Find(known.row);
    const std::string& name = NameOf(known);
    auto button = row ? row->Find(name) : nullptr;
    // A button whose condition no longer holds is destroyed, not hidden, and is created anew when
    // it holds again.
    if (!row || !known.shown()) {
        if (button)
            button->Destroy();
        return;
    }
    if (!button) {
        // Collected so that the columns can greet it and Refresh knows whether to play the sound.
        fresh.push_back(button = Layouts::Create(known.layout, row));
        button->SetName(name);
    }
    // Known() is gone through in order and each button moves to the end, so the row ends up
    // sorted, whenever its buttons were created.
    button->SetLast();
    button->Send("UpdateView");
}

void SideButtons::Refresh(bool whilePlaying) {
    std::vector<Object*> fresh;
    for (const Button& known : Known())
        Guard(known.layout, [&] { ::Refresh(Owner(), known, fresh); });
    // After the loop, as a column shares out its places among all buttons of its rows and needs
    // them complete.
    for (SideColumn* column : Owner().AllDown<SideColumn>())
        column->Settle(whilePlaying, fresh);
    if (whilePlaying && !fresh.empty())
        Sounds::Play("popup_new_recipe");
}

// Red dots come and go one by one, and many at once: they are looked at together.
void SideButtons::DotChanged() {
    // Only the first call plans a look; the others find the flag set and leave, until the task
    // clears it.
    if (std::exchange(m_looksSoon, true))
        return;
    After(&Owner(), 0, [this] {
        m_looksSoon = false;
        for (SideColumn* column : Owner().AllDown<SideColumn>())
            column->ShowWaiting();
        LightDots();
    });
}

// Whoever is called from everywhere hears nobody: only the most pressing dots beside the map are lit, those of buttons first.
// In a drawer all are.
void SideButtons::LightDots() {
    constexpr size_t kLit = 3;
    std::vector<RedPoint*> dots, folded;
    auto add = [](std::vector<RedPoint*>& list, const Object& part) {
        for (RedPoint* dot : part.AllDown<RedPoint>())
            list.push_back(dot);
    };
    for (SideColumn* column : Owner().AllDown<SideColumn>()) {
        for (Object* button : column->Share().placed)
            add(dots, *button);
        for (Object* button : column->Share().folded)
            add(folded, *button);
    }
    // What is left lies on no button of a column. It joins at the end, and the stable sort keeps
    // it behind buttons' dots that are equally pressing: of five equal dots, the first three
    // collected are lit.
    for (RedPoint* dot : Owner().AllDown<RedPoint>())
        if (!Holds(dots, dot) && !Holds(folded, dot))
            dots.push_back(dot);
    std::ranges::stable_sort(dots, std::ranges::greater(), &RedPoint::Now);
    // Only the alpha changes, so a dark dot stays active and is ranked again next time.
    for (size_t i = 0; i < dots.size(); ++i)
        dots[i]->Owner().SetAlpha(i < kLit ? 1 : 0);
    for (RedPoint* dot : folded)
        dot->Owner().SetAlpha(1);
}
