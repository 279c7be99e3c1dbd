#include "game/ui/SideButtons.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/ui/Moment.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideColumn.h"
#include "game/ui/Token.h"

namespace {
// Goes with what it points at, and hides while anything covers that.
class ButtonArrow : public Component {
public:
    void OnUpdate() override {
        if (!target || !target->Shown())
            return Owner().Destroy();
        Owner().SetPosition(target->Position());  // the column may still be coming in
        Owner().Find("arrow")->SetActive(!IsOutOfSight(*target));
    }
    Ref<Object> target;
};
}
COMPONENT(SideButtons, Component, DotChanged);
COMPONENT(ButtonArrow, Component);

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

// Each event that begins or ends asks for them, and the scene is large.
static std::vector<Ref<SideButtons>> s_displays;

void SideButtons::Update() {
    for (const Ref<SideButtons>& display : std::vector(s_displays))
        if (display)
            display->Changed();
}

void SideButtons::Settle() {
    for (const Ref<SideButtons>& display : std::vector(s_displays))
        if (display && std::exchange(display->m_changed, false))
            display->Refresh(true);
}

void SideButtons::Reveal(const Object* button) {
    Settle();
    for (SideColumn* column : Scene::FindAll<SideColumn>())
        column->Reveal(button);
}

// Whether an arrow that stands there would lie on another button, or leave the screen
static bool IsFree(const Object& button, Vec2 place, const Object& canvas) {
    constexpr float kTokenRoom = 75, kHalf = 35, kTouching = 6;
    const Vec2 shown = canvas.ToLocal(button.Parent()->ToWorld(place));
    return std::abs(shown.x) < canvas.Size().x / 2 - kHalf && std::abs(shown.y) < canvas.Size().y / 2 - kHalf &&
           std::ranges::none_of(button.Parent()->Children(), [&](const Object* other) {
               if (other == &button || !other->Active())
                   return false;
               const Vec2 away = other->LocalPosition().XY() - place;
               if (other->Get<Token>())
                   return away.Length() < kTokenRoom;
               const Vec2 room = other->Size() / 2 + Vec2{kHalf - kTouching, kHalf - kTouching};
               return other->Get<Button>() && std::abs(away.x) < room.x && std::abs(away.y) < room.y;
           });
}

// The side from which an arrow points at a button, in degrees from above to the left: into the screen where that is free.
// What a tap on a token does is written below it.
static float FreeSide(const Object& button, const Object& canvas) {
    constexpr float kAway = 90, kWord = 50, kFromItsWords = 90;
    if (button.Find("buttonSays"))
        return kFromItsWords;
    const Vec2 shown = canvas.ToLocal(button.Position());
    auto word = button.Get<Token>() ? button.Find("act") : nullptr;
    std::pair<float, Vec2> sides[] = {
        {0.f, {0, kAway}}, {180.f, {0, -kAway - (word && word->Active() ? kWord : 0)}}, {90.f, {-kAway, 0}}, {270.f, {kAway, 0}}};
    if (!button.Get<Token>()) {
        if (shown.y > 0)
            std::swap(sides[0], sides[1]);
        if (shown.x < 0)
            std::swap(sides[2], sides[3]);
    }
    const Vec2 at = button.LocalPosition().XY();
    auto free = std::ranges::find_if(sides, [&](const auto& side) { return IsFree(button, at + side.second, canvas); });
    return free == std::end(sides) ? sides[0].first : free->first;
}

void SideButtons::PointAt(Object* button, float seconds) {
    if (!button)
        return;
    Reveal(button);
    auto canvas = Scene::Find("Canvas");
    Object* arrow = Layouts::Create("buttonArrow", canvas);
    const float side = FreeSide(*button, *canvas);
    // From below it leaves the word under a token free.
    if (auto word = side == 180 && button->Get<Token>() ? button->Find("act") : nullptr; word && word->Active())
        button = word;
    arrow->Add<ButtonArrow>().target = button;
    arrow->SetPosition(button->Position());
    arrow->SetLocalRotation(side);
    arrow->Destroy(seconds);
}

static const std::string& NameOf(const SideButtons::Button& known) { return known.name.empty() ? known.layout : known.name; }

Object* SideButtons::Of(const std::string& name) {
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
    m_gathers = m_changed = false;
    Refresh(false);
}

void SideButtons::OnUpdate() { m_gathers = true; }

void SideButtons::OnLateUpdate() {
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
    if (!row || !known.shown()) {
        if (button)
            button->Destroy();
        return;
    }
    if (!button) {
        fresh.push_back(button = Layouts::Create(known.layout, row));
        button->SetName(name);
    }
    button->SetLast();
    button->Send("UpdateView");
}

void SideButtons::Refresh(bool whilePlaying) {
    std::vector<Object*> fresh;
    for (const Button& known : Known())
        Guard(known.layout, [&] { ::Refresh(Owner(), known, fresh); });
    for (SideColumn* column : Owner().AllDown<SideColumn>())
        column->Settle(whilePlaying, fresh);
    if (whilePlaying && !fresh.empty())
        Sounds::Play("popup_new_recipe");
}

// Red dots come and go one by one, and many at once: they are looked at together.
void SideButtons::DotChanged() {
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
    for (RedPoint* dot : Owner().AllDown<RedPoint>())
        if (!Holds(dots, dot) && !Holds(folded, dot))
            dots.push_back(dot);
    std::ranges::stable_sort(dots, std::ranges::greater(), &RedPoint::Now);
    for (size_t i = 0; i < dots.size(); ++i)
        dots[i]->Owner().SetAlpha(i < kLit ? 1 : 0);
    for (RedPoint* dot : folded)
        dot->Owner().SetAlpha(1);
}
