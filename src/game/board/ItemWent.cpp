/*
 * Hangs a small sign near the rim of the view when a thing lands beyond it. Tell finds where the
 * line from the middle to the landing point leaves the view, shifts that place inward past cards
 * and signs, and creates the sign with its timed tweens. OnUpdate then takes it away once the
 * landing point is seen, and ClickDisc sends the camera there. Both work from m_end, the landing
 * point itself, so the camera may move meanwhile.
 */
#include "game/board/ItemWent.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseItem.h"
#include "game/board/SignTap.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/MapSigns.h"

COMPONENT(ItemWent, Component, ClickDisc);

constexpr float kInside = 0.12f, kSize = 0.18f;  // of the view's height; the second one with its arrow
constexpr float kGoes = 0.2f;

// In the view without its counters, where a line from the middle towards the end leaves it; or none when one sees it land.
static std::optional<Vec2> EdgeTowards(Vec2 end, const Rect& view) {
    const Rect seen{view.x, view.y, view.w, view.h * (1 - MapSigns::counters)};
    if (seen.Holds(end))
        return {};
    const Rect inner = seen.Grown(-kInside * view.h, -kInside * view.h);
    const Vec2 middle = view.Centre(), way = end - middle;
    // The middle is that of the whole view, but the strip of counters is cut off where y is large,
    // so the room above and below differs and the direction picks one.
    const float high = way.y > 0 ? inner.y + inner.h - middle.y : middle.y - inner.y;
    // The smaller ratio belongs to the side that the line meets first. With 8 to the side, 4
    // upwards and a way of (20, 5) the ratios are 0.4 and 0.8, which gives (8, 2) from the middle.
    // The 0.01 keeps a level or upright line from dividing by zero.
    return middle + way * std::min(inner.w / 2 / std::max(std::abs(way.x), 0.01f), high / std::max(std::abs(way.y), 0.01f));
}

// What players tap over the things of a board
static std::vector<Rect> SignsOver(const Object& board) {
    std::vector<Rect> signs = MapSign::Beside(board);
    for (const Button* button : Scene::FindAll<Button>())
        if (button->Owner().IsUnder(board)) {
            Vec3 corners[4];
            button->Owner().Corners(corners);
            const Vec2 low = corners[0].XY(), size = corners[2].XY() - low;
            signs.push_back({low.x, low.y, size.x, size.y});
        }
    return signs;
}

// As far out as it hides none of the display's cards and no sign; where signs hang all the way, only none of the cards.
static Vec2 FreePlace(const Object& board, Vec2 edge, const Rect& view) {
    constexpr int kSteps = 20;
    const Ref<MapSigns> display = Scene::Find<MapSigns>();
    auto cards = display ? display->Covered(view) : std::vector<Rect>();
    if (display)
        cards.push_back(display->CoveredByLine(view));
    const auto signs = SignsOver(board);
    const float size = kSize * view.h;
    const Vec2 middle = view.Centre();
    std::optional<Vec2> besideCards;
    // Starts on the edge itself at step 20; step 15 is three quarters of the way out. The first
    // place clear of cards is kept in case signs cover the rest, and the middle serves if there is
    // none.
    for (int step = kSteps; step > 0; --step) {
        const Vec2 place = middle + (edge - middle) * (float(step) / kSteps);
        auto isHidden = [disc = Rect{place.x - size / 2, place.y - size / 2, size, size}](const Rect& other) { return other.Touches(disc); };
        if (std::ranges::any_of(cards, isHidden))
            continue;
        if (std::ranges::none_of(signs, isHidden))
            return place;
        besideCards = besideCards.value_or(place);
    }
    return besideCards.value_or(middle);
}

void ItemWent::Tell(const BaseItem& item, Vec3 end) {
    constexpr float kStays = 4, kComes = 0.25f, kSways = 0.35f;
    const Rect view = View::ShownNow();
    const auto edge = EdgeTowards(end.XY(), view);
    if (!edge || !item.Info() || !view.Holds(item.Owner().Position().XY()))
        return;
    // Compares the unshifted edges, since FreePlace may have moved the other sign away from where
    // its direction points.
    for (const ItemWent* other : Scene::FindAll<ItemWent>())
        if ((other->m_edge - *edge).Length() < kInside * view.h)
            return;
    Object& board = *item.Owner().Parent();
    const Vec2 place = FreePlace(board, *edge, view), way = end.XY() - view.Centre();
    Object* sign = Layouts::Create("ItemWent", &board);
    ItemWent& went = *sign->Get<ItemWent>();
    went.m_thing = &item.Owner();
    went.m_end = end;
    went.m_edge = *edge;
    sign->SetPosition({place.x, place.y, -1});
    sign->At<Image>("plate/icon").SetPicture(ItemRows::IconOf(item.Info()->itemId));
    sign->Find("way")->SetLocalRotation(std::atan2(way.y, way.x) * 57.29578f + 90);
    sign->SetLocalScale(0);
    Sequence shown = Sequence::On(sign);
    shown.Append(ScaleTo(sign, view.h / Canvas::designSize.y, kComes).SetEase(Ease::OutBack));
    // The loops fill the time between coming and going: (4 - 0.25 - 0.2) / 0.35 is cut to 10
    // swings, 3.5 seconds. The whole sequence takes 3.95 seconds and so ends just before Destroy
    // at 4.
    shown.Append(MoveTo(sign, Vec3(way * (0.02f * view.h / way.Length())), kSways)
                     .Relative()
                     .SetLoops(int((kStays - kComes - kGoes) / kSways), Loop::BackAndForth));
    shown.Append(ScaleTo(sign, 0, kGoes).SetEase(Ease::InBack));
    sign->Destroy(kStays);
}

// The view has been led there meanwhile, or has come nearer.
void ItemWent::OnUpdate() {
    if (m_goes || EdgeTowards(m_end.XY(), View::ShownNow()))
        return;
    m_goes = true;
    // Without this the sequence from Tell would go on moving and scaling the sign while it
    // shrinks.
    Tweens::Kill(&Owner());
    ScaleTo(&Owner(), 0, kGoes).SetEase(Ease::InBack);
    Owner().Destroy(kGoes);
}

void ItemWent::ClickDisc() {
    EventManager::dispatchEvent(EventType::MOVECAMERA, m_end);
    if (m_thing) {
        m_thing->Send("ShowJianTou", 3.f);
        SignTap::taken(*m_thing);
    }
    Owner().Destroy();
}
