#include "game/ui/MapSigns.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"

COMPONENT(MapSign, Component);
COMPONENT(MapSigns, Component);

static std::vector<MapSign*> s_signs;

void MapSign::OnShow() { s_signs.push_back(this); }
void MapSign::OnHide() { std::erase(s_signs, this); }

void MapSign::Show(bool shown) {
    if (std::exchange(m_shown, shown) == shown)
        return;
    Object* picture = Owner().ChildAt(0);
    Tweens::KillId("giveWay", picture);
    FadeTo(picture, shown ? 1 : 0, 0.15f).SetId("giveWay", picture);
}

// As parts of the height that is seen: the display goes with the view.
static Rect PlaceOf(const Object& widget, Rect seen) {
    Vec2 size = widget.Size() * widget.WorldScale() * (1 / seen.h);
    Vec2 middle = (widget.Position().XY() - Vec2(seen.x, seen.y)) * (1 / seen.h);
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

// Without the shade behind an open drawer
void MapSigns::FindCards(Rect seen) {
    constexpr float kWidest = 0.5f;
    m_cards.clear();
    for (Button* button : Owner().AllDown<Button>())
        if (Rect card = PlaceOf(button->Owner(), seen); card.w > 0 && card.w < kWidest)
            m_cards.push_back(card);
}

void MapSigns::OnUpdate() {
    constexpr double kCardsStay = 1;
    constexpr float kMayHide = 0.2f;  // of a sign, on each side
    Rect seen = View::ShownNow();
    bool isOld = std::abs(Clock::Time() - m_foundAt) > kCardsStay;
    if (s_signs.empty() || (seen == m_seen && !isOld))
        return;
    m_seen = seen;
    if (isOld) {
        m_foundAt = Clock::Time();
        FindCards(seen);
    }
    for (MapSign* sign : s_signs) {
        Rect place = PlaceOf(*sign->Owner().ChildAt(0), seen);
        Rect heart = place.Grown(-kMayHide * place.w, -kMayHide * place.h);
        sign->Show(std::ranges::none_of(m_cards, [&](const Rect& card) { return card.Touches(heart); }));
    }
}
