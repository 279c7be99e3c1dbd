/*
 * Sorts out what may be seen where signs, clocks, names and the display's cards would overlap on
 * the map. The shown pieces enter themselves in shared lists, and MapSigns::OnUpdate goes through
 * these when the view moves, when a sign is new or when a second has passed. The slower passes
 * settle who yields to whom and leave the result in the pieces; the last loops then fade them by
 * it. Clocks have to be settled before names, which read what has become of them.
 */
#include "game/ui/MapSigns.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "engine/world/Grid.h"

COMPONENT(MapSign, Component);
SETTINGS(MapSign, isLow);
COMPONENT(MapClock, Component);
SETTINGS(MapClock, leaves);
COMPONENT(MapName, Component);
COMPONENT(MapTag, Component);
COMPONENT(BeforeClocks, Component);
COMPONENT(MapSigns, Component);

// These hold bare pointers: OnShow enters a piece and OnHide takes it out, so the lists never name
// one that is hidden. ThinOutClocks also reorders s_clocks.
static std::vector<MapSign*> s_signs;
static std::vector<MapClock*> s_clocks;
static std::vector<MapName*> s_names;
static std::vector<MapTag*> s_tags;
static std::vector<BeforeClocks*> s_figures;

void Hanging::Show(Object& canvas, bool shown) {
    auto hanging = canvas.Get<Hanging>();
    if (hanging)
        hanging->m_hidden = !shown;
    Tweens::KillId("away", &canvas);
    canvas.SetAlpha(hanging ? hanging->Alpha() : shown ? 1.f : 0.f);
}

// Called again and again with the same value, so an unchanged one returns early; otherwise the
// fade would start over each time and hardly get on.
void Hanging::SetAway(bool away) {
    if (std::exchange(m_away, away) == away)
        return;
    Tweens::KillId("away", &Owner());
    FadeTo(&Owner(), Alpha(), 0.15f).SetId("away", &Owner());
}

void MapSign::OnShow() {
    s_signs.push_back(this);
    m_cameAt = Clock::Time();
    m_isPlaced = false;
}
void MapSign::OnHide() { std::erase(s_signs, this); }

// A new picture counts as a new arrival: the next Show may place it without a fade. The same
// picture again changes nothing, so its time isn't prolonged.
void MapSign::TurnInto(Object* picture) {
    if (&Picture() == picture)
        return;
    m_picture = picture;
    m_cameAt = Clock::Time();
    m_isPlaced = false;
    m_shown = true;
}

Object& MapSign::Picture() const { return m_picture ? *m_picture : *Owner().ChildAt(0); }

bool MapSign::IsNew() const { return Clock::Time() - m_cameAt < 0.5; }

// One that comes where none may be seen isn't seen first.
void MapSign::Show(bool shown) {
    const bool comesHidden = !std::exchange(m_isPlaced, true) && !shown;
    if (std::exchange(m_shown, shown) == shown && !comesHidden)
        return;
    Object* picture = &Picture();
    // Either fade, if still running, would go on writing the alpha and undo what is set below.
    for (const char* fade : {"giveWay", "comes"})
        Tweens::KillId(fade, picture);
    if (comesHidden)
        return picture->SetAlpha(0);
    FadeTo(picture, shown ? 1 : 0, 0.15f).SetId("giveWay", picture);
}

// Gives three points for each button that is shown: its left end, its middle and its right end. A
// button 2 wide yields -1, 0 and 1 along its own x axis.
std::vector<Vec3> MapSign::Buttons() {
    std::vector<Vec3> places;
    for (const MapSign* sign : s_signs)
        for (const Button* button : sign->Owner().AllDown<Button>())
            if (const Object& thing = button->Owner(); thing.Shown())
                for (float end : {-0.5f, 0.f, 0.5f})
                    places.push_back(thing.ToWorld({end * thing.Size().x, 0}));
    return places;
}

// Takes the picture's position as its middle and returns the lower left corner with the size, in
// the map's units.
static Rect PlaceOf(const Object& picture, Vec2 units) {
    const Vec2 size = units * picture.WorldScale(), middle = picture.Position().XY();
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

// What all signs cover but those of this thing
static std::vector<Rect> PlacesBeside(const Object* thing) {
    std::vector<Rect> places;
    for (const MapSign* other : s_signs) {
        const Object& picture = other->Picture();
        if (Rect place = PlaceOf(picture, picture.Size());
            other->Owner().Parent() != thing && picture.Active() && place.w > 0 && !other->isMark)
            places.push_back(place);
    }
    return places;
}

std::vector<Rect> MapSign::Beside(const Object& sign) { return PlacesBeside(sign.Parent()); }

constexpr Vec3 kHeart{0, 0.25f};  // of a thing, above its feet

// True if the sign or clock of another thing lies over this one's heart; its own don't count.
bool MapSign::Covers(const Object& thing) {
    std::vector<Rect> places = PlacesBeside(&thing);
    for (const MapClock* clock : s_clocks)
        if (const Object& picture = *clock->Owner().ChildAt(0); clock->Owner().Parent() != &thing && picture.Shown())
            places.push_back(PlaceOf(picture, picture.Size()));
    return std::ranges::any_of(places, [heart = (thing.Position() + kHeart).XY()](const Rect& sign) { return sign.Holds(heart); });
}

float MapSign::RiseOver(const Object& sign, Rect covers) {
    const float before = covers.y;
    for (const Rect& other : Beside(sign))
        if (covers.Touches(other))
            covers.y = other.y + other.h;
    return covers.y - before;
}

void MapName::OnShow() { s_names.push_back(this); }
void MapName::OnHide() { std::erase(s_names, this); }

constexpr float kMayTouch = 0.15f;  // of a sign, on each side
// Neighbours may overlap a little at their rims: of a place 2 wide, the middle 1.4 counts.
static Rect HeartOf(Rect place) { return place.Grown(-kMayTouch * place.w, -kMayTouch * place.h); }

Rect MapName::Place() const {
    if (auto name = Owner().Get<Label>())
        return PlaceOf(Owner(), name->TextSize());
    const Object& plate = *Owner().ChildAt(0);
    return HeartOf(PlaceOf(plate, plate.Size()));
}

void MapTag::OnShow() { s_tags.push_back(this); }
void MapTag::OnHide() { std::erase(s_tags, this); }

void BeforeClocks::OnShow() { s_figures.push_back(this); }
void BeforeClocks::OnHide() { std::erase(s_figures, this); }

void MapClock::OnShow() { s_clocks.push_back(this); }
void MapClock::OnHide() { std::erase(s_clocks, this); }

// The first child carries the time and the others the price. The price is hidden by its alpha
// alone, so it stays active while ThinOutClocks measures whether it would fit.
void MapClock::Show(bool time, bool price) {
    Owner().ChildAt(0)->SetActive(time);
    for (int i = 1; i < Owner().ChildCount(); ++i)
        Owner().ChildAt(i)->SetAlpha(price ? 1 : 0);
}

bool MapClock::IsSeen() const { return Owner().ChildAt(0)->Active(); }

// Adds the present lift, so that hanging the clock elsewhere doesn't drop it back onto what it was
// raised above.
void MapClock::Hang(Vec3 place) { Owner().SetLocalPosition(place + Vec3(0, m_lift)); }

// For feet at (3, 2) this is the field from 2.75 to 3.25 across and from 2.6 to 3.2 upwards.
static Rect FaceOf(const BeforeClocks* figure) {
    constexpr Rect kFace{-0.25f, 0.6f, 0.5f, 0.6f};  // from the feet
    const Vec2 feet = figure->Owner().Position().XY();
    return {feet.x + kFace.x, feet.y + kFace.y, kFace.w, kFace.h};
}

// Where the clock would be without its lift. Both ways of placing start here, so a new pass
// doesn't build on the lift of the last one.
Rect MapClock::Home() const {
    const Object& picture = *Owner().ChildAt(0);
    Rect place = PlaceOf(picture, picture.Size());
    place.y -= m_lift;
    return place;
}

// Moves by the difference only: from 0.3 to 0.5 it goes up 0.2, and the same lift again moves
// nothing.
void MapClock::Lift(float lift) {
    const float before = std::exchange(m_lift, lift);
    if (lift != before)
        Owner().SetPosition(Owner().Position() + Vec3(0, lift - before));
}

void MapClock::HangOverHead(const std::vector<Rect>& bubbles) {
    constexpr float kHighest = 1.1f;
    std::vector<Rect> taken = bubbles;
    for (const BeforeClocks* figure : s_figures)
        taken.push_back(FaceOf(figure));
    // Sorted from the lowest up, one pass is enough: what the clock climbs over can't push it into
    // something it has already passed.
    std::ranges::sort(taken, {}, &Rect::y);
    const Object& thing = *Owner().Parent();
    const float home = Home().y, head = thing.ToWorld({0, thing.Box().y + thing.Box().h}).y;
    Rect place = Home();
    place.y = head;
    for (const Rect& other : taken)
        if (other.Touches(place))
            place.y = other.y + other.h;
    // With the head at 2 and a sign from 1.9 to 2.5, the clock stands at 2.5 and has room. If it
    // then also touches a face from 2.6 to 3.2, it would stand at 3.2, above the limit of 3.1, and
    // goes back home without room.
    m_hasRoom = place.y <= head + kHighest;
    Lift(m_hasRoom ? place.y - home : 0);
}

void MapClock::KeepClear() {
    constexpr Rect kBody{-0.3f, -0.05f, 0.6f, 0.6f};  // of its thing, from where that stands
    Rect place = Home();
    const float home = place.y;
    for (const BeforeClocks* figure : s_figures)
        if (const Rect face = FaceOf(figure); face.Touches(place))
            place.y = face.y + face.h;
    const Vec2 thing = Owner().Parent()->Position().XY();
    // A clock that didn't have to move has room in any case. One that was raised must not lie over
    // the body of its own thing, or it goes back home and counts as having no room.
    m_hasRoom = place.y == home || !HeartOf(place).Touches({thing.x + kBody.x, thing.y + kBody.y, kBody.w, kBody.h});
    Lift(m_hasRoom ? place.y - home : 0);
}

// Places are told from the view's middle, as parts of its height.
static Rect Around(Vec2 middle, Vec2 size, float height) {
    return {(middle.x - size.x / 2) / height, (middle.y - size.y / 2) / height, size.x / height, size.y / height};
}

// The display follows the view later in a frame, so it is asked itself.
static Rect PlaceOn(const Object& display, const Object& card) {
    const Vec2 size = card.Size() * (card.WorldScale().x / display.WorldScale().x);
    return Around(display.ToLocal(card.Position()), size, display.Size().y);
}

// Behind an open drawer
static bool IsShade(const Rect& place) {
    constexpr float kWidestCard = 0.5f;
    return place.w >= kWidestCard;
}

// At the edge of a card a finger may mean what is seen beside it, unless that lies under another one.
bool MapSigns::Hides(const Touch& finger) {
    constexpr float kEdge = 0.25f;  // on each side
    const auto display = finger.over ? finger.over->GetUp<MapSigns>() : nullptr;
    if (!display || display->Owner().WorldAlpha() == 0)
        return false;
    const Object& plate = *finger.over;  // may stand out from its button
    const auto button = plate.GetUp<Button>();
    const Object& card = button ? button->Owner() : plate;
    auto holds = [](const Object& part, Vec3 place, float edge) {
        const Rect box = part.Box();
        return part.WorldAlpha() > 0 && box.Grown(-edge * box.w, -edge * box.h).Holds(part.ToLocal(place));
    };
    // The heart of whatever stands on the cell under the finger. If the plate or another card
    // covers it, the player can't have meant that thing, even when the finger is at a card's edge.
    const Vec3 thing = Grid::Stand(Grid::At(finger.world)) + kHeart;
    // With an edge of 0.25 on each side, a card 4 wide holds the finger in its middle 2.
    return !IsShade(PlaceOn(display->Owner(), card)) &&
           (holds(card, finger.world, kEdge) || holds(plate, finger.world, kEdge) || holds(plate, thing, 0) ||
            std::ranges::any_of(display->Covered(View::ShownNow()), [=](const Rect& other) { return other.Holds(thing.XY()); }));
}

void MapSigns::FindCards() {
    m_cards.clear();
    // A card scaled down to nothing has no width and is left out.
    auto add = [&](const Object& card) {
        if (Rect place = PlaceOn(Owner(), card); place.w > 0 && !IsShade(place))
            m_cards.push_back(place);
    };
    for (Button* button : Owner().AllDown<Button>())
        add(button->Owner());
    // An island's name, and what tells its numbers beside a button
    for (const char* part : {"place", "goals/dailyTask/tfbox", "workbox/time"})
        if (auto plate = Owner().Find(part); plate && plate->Shown())
            add(*plate);
}

static Rect OnMap(const Rect& card, const Rect& seen) {
    return {seen.Centre().x + card.x * seen.h, seen.Centre().y + card.y * seen.h, card.w * seen.h, card.h * seen.h};
}

// Looks for the cards anew, since those kept by OnUpdate may be up to a second old.
std::vector<Rect> MapSigns::Covered(Rect seen) {
    FindCards();
    std::vector<Rect> covered;
    for (const Rect& card : m_cards)
        covered.push_back(OnMap(card, seen));
    return covered;
}

Rect MapSigns::CoveredByLine(Rect seen) const {
    auto line = Owner().Find("itemInfo");
    return line ? OnMap(PlaceOn(Owner(), *line), seen) : Rect();
}

// What a field has ready isn't what the friend behind it wishes for, nor does it take the tap that is meant for them.
void MapSigns::ThinOutLow() const {
    std::vector<Rect> taken;
    auto placeOf = [](const MapSign* sign) { return HeartOf(PlaceOf(sign->Picture(), sign->Picture().Size())); };
    for (const MapSign* sign : s_signs)
        if (!sign->isLow && !sign->isMark && sign->Picture().Active() && !sign->Picture().Get<Slider>())
            taken.push_back(placeOf(sign));
    // Low signs yield to the others but not to one another. The collider goes off with the
    // picture, so the tap reaches what lies there; the flag is read by OnUpdate when it shows the
    // signs.
    for (MapSign* sign : s_signs) {
        if (!sign->isLow)
            continue;
        sign->m_hidesOther = std::ranges::any_of(taken, [place = placeOf(sign)](const Rect& other) { return other.Touches(place); });
        if (auto collider = sign->Owner().Get<Collider>())
            collider->SetEnabled(!sign->m_hidesOther);
    }
}

// What finds no room loses its price first, and only then its time.
void MapSigns::ThinOutClocks() const {
    constexpr int kStays = 3;  // seconds: two that are over together don't take turns
    auto placeOf = [](const Object& picture) { return HeartOf(PlaceOf(picture, picture.Size())); };
    // What ends for free says so below its time: whoever wants to tap there must see it.
    auto timeOf = [&](const MapClock& clock) {
        Rect place = placeOf(*clock.Owner().ChildAt(0));
        if (auto free = clock.Owner().Find("view/free"); free && free->Active()) {
            const float foot = placeOf(*free).y;
            // The height grows before y is overwritten. With y 2, h 0.5 and a foot at 1.6 the
            // place gets 0.9 high and still ends at 2.5.
            place.h += place.y - foot;
            place.y = foot;
        }
        return place;
    };
    std::vector<Rect> taken, bubbles, whole;
    auto lies = [](const Rect& place, const std::vector<Rect>& under) {
        return std::ranges::any_of(under, [&](const Rect& other) { return other.Touches(place); });
    };
    // Not a mere question: a place that is free is taken at once, so whoever is asked first wins.
    auto findsRoom = [&](const Rect& place) {
        bool isFree = !lies(place, taken);
        if (isFree)
            taken.push_back(place);
        return isFree;
    };
    // Bars that tell how far something is worked off lie below clocks.
    for (const MapSign* sign : s_signs)
        if (const Object& picture = sign->Picture(); picture.Active() && !sign->isMark && !picture.Get<Slider>()) {
            whole.push_back(PlaceOf(picture, picture.Size()));
            bubbles.push_back(HeartOf(whole.back()));
        }
    // The least time left comes first and so gets its room first. A clock already seen with 12 s
    // left counts as 9: it goes before a hidden one with 10, but after one with 8.
    std::ranges::stable_sort(s_clocks, {}, [](const MapClock* clock) { return clock->left - (clock->IsSeen() ? kStays : 0); });
    std::vector<MapClock*> seen;
    for (MapClock* clock : s_clocks) {
        auto isSeen = [&] {
            const Rect place = timeOf(*clock);
            // findsRoom stands last, or a clock turned down for another reason would still keep
            // its place from the others.
            return place.w > 0 && clock->HasRoom() && !lies(place, bubbles) && findsRoom(place);
        };
        clock->KeepClear();
        bool shown = isSeen();
        // Only clocks with this flag get a second try above the head of their thing. They climb
        // over the whole signs there, while the test itself goes by the smaller hearts.
        if (!shown && clock->leaves) {
            clock->HangOverHead(whole);
            shown = isSeen();
        }
        if (shown)
            seen.push_back(clock);
        else
            clock->Show(false, false);
    }
    // Prices wait until all times have their places, so no price can push out a time. From afar
    // none is shown.
    for (MapClock* clock : seen)
        clock->Show(true, !m_isFar && clock->Owner().ChildCount() > 1 && findsRoom(placeOf(*clock->Owner().ChildAt(1))));
}

void MapSigns::ThinOutNames() const {
    std::vector<Rect> taken;
    for (const MapSign* sign : s_signs)
        for (const Object* part : sign->Owner().Children())
            if (part->Shown() && part->Alpha() > 0 && !sign->isMark)
                taken.push_back(PlaceOf(*part, part->Size()));
    for (const MapClock* clock : s_clocks)
        if (const Object& picture = *clock->Owner().ChildAt(0); picture.Shown())
            taken.push_back(HeartOf(PlaceOf(picture, picture.Size())));
    for (const BeforeClocks* figure : s_figures)
        taken.push_back(FaceOf(figure));
    // A name gives way to all that was gathered above, and also goes when the clock of its own
    // thing found no room. Names aren't tested against one another.
    for (MapName* name : s_names) {
        const Rect place = name->Place();
        auto hasLostItsClock = [thing = name->Owner().Parent()](const MapClock* clock) {
            return !clock->HasRoom() && clock->Owner().Parent() == thing;
        };
        name->SetAway(m_isAway || std::ranges::any_of(taken, [&](const Rect& sign) { return sign.Touches(place); }) ||
                      std::ranges::any_of(s_clocks, hasLostItsClock));
    }
}

void MapSigns::OnUpdate() {
    constexpr double kCardsStay = 1;
    constexpr float kFar = 7;  // of the view's size
    constexpr float kMayHide = 0.2f;  // of a sign, on each side
    Rect seen = View::ShownNow();
    // The absolute value also catches a clock that was set back, which would otherwise hold up the
    // passes until it had caught up.
    bool isOld = std::abs(Clock::Time() - m_foundAt) > kCardsStay;
    const bool isAway = Owner().Alpha() == 0 || Owner().LocalScale().x == 0;
    const bool isNew = std::ranges::any_of(s_signs, &MapSign::IsNew);
    const bool isBare = s_signs.empty() && s_clocks.empty() && s_names.empty() && s_tags.empty();
    // While nothing moves, the passes run about once a second. A sign in its first half second
    // keeps them going, so it is fitted in at once.
    if (isBare || (seen == m_seen && isAway == m_isAway && !isOld && !isNew))
        return;
    const bool turns = std::exchange(m_isAway, isAway) != isAway;
    m_seen = seen;
    // m_isFar is renewed before ThinOutClocks reads it. The view counts as far when it is more
    // than 14 high.
    if (bool wasFar = std::exchange(m_isFar, seen.h / 2 > kFar); isOld || wasFar != m_isFar)
        ThinOutClocks();
    if (isOld) {
        m_foundAt = Clock::Time();
        // At scale 0 the display can't be measured, as PlaceOn divides by that scale, so the cards
        // found last are kept until it is back.
        if (!isAway)
            FindCards();
    }
    if (isOld || turns)
        ThinOutNames();
    // Must come before the signs are shown below, which read m_hidesOther.
    if (isOld || isNew)
        ThinOutLow();
    auto heartOf = [&](const Object& picture) {
        Rect place = Around(picture.Position().XY() - seen.Centre(), picture.Size() * picture.WorldScale(), seen.h);
        return place.Grown(-kMayHide * place.w, -kMayHide * place.h);
    };
    // The upper edge of the view lies at 0.5, half a height above the middle. If counters were
    // 0.1, a heart reaching 0.4 or higher would count as covered.
    auto isAmongCounters = [](const Rect& heart) { return heart.y + heart.h >= 0.5f - counters; };
    auto isCovered = [&](const Object& picture) {
        const Rect heart = heartOf(picture);
        return isAmongCounters(heart) || std::ranges::any_of(m_cards, [&](const Rect& card) { return card.Touches(heart); });
    };
    // Tags go only with the display, clocks also when covered. For signs the two are kept apart:
    // SetAway fades the whole sign, Show just its picture.
    for (MapClock* clock : s_clocks)
        clock->SetAway(isAway || isCovered(*clock->Owner().ChildAt(0)));
    for (MapTag* tag : s_tags)
        tag->SetAway(isAway);
    for (MapSign* sign : s_signs) {
        sign->SetAway(isAway);
        sign->Show(!sign->m_hidesOther && !isCovered(sign->Picture()));
    }
}
