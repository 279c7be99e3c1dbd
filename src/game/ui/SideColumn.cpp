/*
 * Divides the active buttons of its rows between fixed places beside the map and a drawer behind a
 * handle. Share works the division out afresh at each call, and laying out, revealing and the
 * handle's dot all start from it. Buttons remain children of their rows; Lay only moves and scales
 * them to a point in the world. Whoever changes m_open must call LayFolded afterwards, since that
 * shows or hides the drawer and brings its buttons there or back to the handle. Opening one column
 * puts away the others under the same parent.
 */
#include "game/ui/SideColumn.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/ui/Countdown.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RedPoint.h"

COMPONENT(SideColumn, Component, Toggle);
SETTINGS(SideColumn, rows, lines);

constexpr const char* kSlide = "side";  // the tweens that bring a button to its place
constexpr const char* kName = "called";

// Somebody looks for a button there.
void SideColumn::OnCreate() { PopupQueue::isBusy.Add(this, [this] { return m_open; }); }

void SideColumn::OnShow() { EventManager::addEventListener(EventType::MOVECAMERA, {this, &SideColumn::OnMapMoves}); }
void SideColumn::OnHide() { EventManager::removeEventListener(EventType::MOVECAMERA, {this, &SideColumn::OnMapMoves}); }

SideColumn::Shares SideColumn::Share() const {
    std::vector<std::vector<Object*>> all;
    size_t most = 0;
    for (const std::string& path : Split(rows, ',')) {
        all.emplace_back();
        if (auto row = Owner().Parent()->Find(path))
            std::ranges::copy_if(row->Children(), std::back_inserter(all.back()), &Object::Active);
        // The longest row sets how many turns the sharing below takes.
        most = std::max(most, all.back().size());
    }
    std::map<Object*, Object*> owned;  // places by their buttons
    std::vector<Object*> free;
    for (Object* place : m_places->Children()) {
        Object* owner = nullptr;
        // A place called "tujian place" is kept for the button "tujian", but only while that is
        // among the active ones; otherwise it is free for others.
        for (const auto& row : all)
            if (auto found = std::ranges::find(row, place->Name(), [](Object* button) { return button->Name() + " place"; }); found != row.end())
                owner = *found;
        if (owner)
            owned[owner] = place;
        else
            free.push_back(place);
    }
    std::set<Object*> guests;  // they take what is free
    // Rows take turns, so a long one can't crowd out a short one. With rows A, B, C and D, and
    // three free places, the guests are A, D and B, and C is folded.
    for (size_t turn = 0; turn < most; ++turn)
        for (const auto& row : all)
            if (turn < row.size() && guests.size() < free.size() && !owned.contains(row[turn]))
                guests.insert(row[turn]);
    Shares shares;
    // Free places are handed out in their own order, row by row: in that example A and B get the
    // first two and D the third. There are no more guests than free places, so each finds one.
    auto next = free.begin();
    for (const auto& row : all)
        for (Object* button : row) {
            const bool isGuest = guests.contains(button);
            if (!isGuest && !owned.contains(button)) {
                shares.folded.push_back(button);
                continue;
            }
            shares.placed.push_back(button);
            shares.places.push_back(isGuest ? *next++ : owned[button]);
        }
    return shares;
}

// In the drawer all names stand below their buttons, dark on the paper, also those that lie on them elsewhere.
static void ShowName(const Object* button, bool shown) {
    // A button has either a separate name, which appears only in the drawer, or its own "text",
    // which is always there and just moves and changes colour.
    constexpr float kOnButton = -30, kBelow = -62, kRim = 2;
    constexpr Color kInk{0x6B, 0x3F, 0x1D};
    if (auto name = button->Find(kName)) {
        name->SetActive(shown);
    } else if (auto own = button->Find("text")) {
        // Place, colour and outline are set for both cases, so a button can go in and out of the
        // drawer any number of times.
        own->SetLocalPosition({0, shown ? kBelow : kOnButton});
        own->Get<Label>()->SetColor(shown ? kInk : Color());
        own->Get<Label>()->SetOutline(kInk, shown ? 0 : kRim);
    }
}

// There they lie side by side.
static void ShowTime(const Object* button, bool isInDrawer) {
    for (Countdown* time : button->AllDown<Countdown>(true))
        time->SetBrief(isInDrawer);
}

static void Lay(Object* button, Vec3 world, float scale, bool slides) {
    constexpr float kSeconds = 0.28f;
    // The target comes in world coordinates because the button's parent is its row, not the place
    // or the drawer.
    Vec3 place = Vec3(button->Parent()->ToLocal(world), 0);
    // A slide or greeting still under way would go on pulling towards its old goal.
    Tweens::KillId(kSlide, button);
    Tweens::KillId("punch", button, true);  // a hop would give it its former size back
    if (!slides) {
        button->SetLocalPosition(place);
        button->SetLocalScale(scale);
        return;
    }
    // OutBack overshoots its goal, and on the way to 0 that would turn the scale negative.
    Ease ease = scale > 0 ? Ease::OutBack : Ease::OutQuad;
    if (button->LocalPosition() != place)
        MoveLocal(button, place, kSeconds).SetEase(ease).SetId(kSlide, button);
    if (button->LocalScale().x != scale)
        ScaleTo(button, scale, kSeconds).SetEase(ease).SetId(kSlide, button);
}

// What is new is meant to be seen, also when it goes on into the drawer.
static void Greet(Object* button, bool stays) {
    Layouts::Create("newButton", button);
    button->SetLocalScale(0);
    Sequence hop = Sequence::On(button);
    // Under this id the next Lay ends the hop, so a new layout wins over a greeting that is still
    // running.
    hop.SetId(kSlide, button);
    hop.Append(ScaleTo(button, 1.3f, 0.35f).SetEase(Ease::OutBack)).Append(ScaleTo(button, 1, 0.25f));
    if (!stays)
        hop.Wait(0.8f).Append(ScaleTo(button, 0, 0.3f).SetEase(Ease::InBack));
}

void SideColumn::Settle(bool whilePlaying, const std::vector<Object*>& fresh) {
    auto [placed, folded, places] = Share();
    // A fresh button has no former place to slide from, so it is set down at once.
    auto slides = [&](Object* button) { return whilePlaying && !Holds(fresh, button); };
    for (size_t i = 0; i < placed.size(); ++i) {
        Lay(placed[i], places[i]->Position(), 1, slides(placed[i]));
        TapPutsAway(placed[i]);
        ShowName(placed[i], false);
        ShowTime(placed[i], false);
    }
    // Before LayFolded, which reads m_open: an open drawer closes when its last button has left
    // it.
    m_open = m_open && !folded.empty();
    m_handle->SetActive(!folded.empty());
    m_handle->At<Label>("num").SetText("+" + ToText(int(folded.size())));
    LayFolded(folded, whilePlaying);
    ShowWaiting();
    // Only after everything is laid, as Lay would kill the hop. With the drawer closed, a folded
    // button hops at the handle and shrinks into it; with the drawer open it gets no greeting,
    // which would end at scale 0. Fresh buttons of other columns are in neither list and are
    // passed over.
    if (whilePlaying)
        for (Object* button : fresh)
            if (bool stays = Holds(placed, button); stays || (!m_open && Holds(folded, button)))
                Greet(button, stays);
}

// The drawer leaves the other side's buttons free, and a little above and below.
Vec2 SideColumn::DrawerRoom() const {
    constexpr float kOtherSide = 216, kMargin = 12;
    Vec2 screen = Owner().Parent()->Size();
    Vec3 at = m_drawer->LocalPosition();
    // The drawer grows from its pivot, so each side limits the whole height by its own share. On a
    // screen 1000 high, with the pivot in the middle and the drawer at 0, it is (500 - 12) / 0.5 =
    // 976. A side without a share sets no limit but the screen's height.
    float below = m_drawer->Pivot().y, above = 1 - below;
    auto high = [&](float free, float share) { return share > 0 ? (free - kMargin) / share : screen.y; };
    return {screen.x - 2 * std::abs(at.x) - kOtherSide,
            std::min(high(screen.y / 2 - at.y, above), high(screen.y / 2 + at.y, below))};
}

namespace {
struct Fit {
    int columns = 1;
    float scale = 0;
};
}
// As large as the room allows, and no larger than they are.
static Fit FitInto(Vec2 room, Vec2 cell, int count, int lines) {
    constexpr int kFewest = 4;  // in a line
    // Tries ever more rows until the buttons fit at full size. Ten cells of 100 in a room of 400
    // by 400, from two lines on: two rows need 5 columns and scale 0.8, three rows need 4 columns
    // and scale 1, which ends the search. An equal scale doesn't replace an earlier one, so fewer
    // rows win.
    Fit best;
    for (int rows = lines; rows <= std::max(lines, count) && best.scale < 1; ++rows) {
        int columns = std::max({1, (count + rows - 1) / rows, std::min(count, kFewest)});
        int used = std::max(1, (count + columns - 1) / columns);
        float scale = std::min({1.f, room.x / (float(columns) * cell.x), room.y / (float(used) * cell.y)});
        if (scale > best.scale)
            best = {columns, scale};
    }
    return best;
}

// In an order that stays: one finds a thing where it was yesterday. Names need room below the buttons.
void SideColumn::LayFolded(const std::vector<Object*>& folded, bool slides) {
    constexpr float kPitch = 98, kNameBelow = 42, kRim = 22, kReadable = 0.85f;
    m_drawer->SetActive(m_open);
    m_shade->SetActive(m_open);
    m_handle->Find("arrow")->SetLocalScale({1, m_open ? -1.f : 1.f, 1});
    const int count = int(folded.size());
    const Vec2 room = DrawerRoom() - Vec2(2 * kRim, 2 * kRim);
    // The extra height is needed only if at least one folded button has a separate name.
    float below = std::ranges::any_of(folded, [](const Object* button) { return button->Find(kName); }) ? kNameBelow : 0;
    Fit fit = FitInto(room, {kPitch, kPitch + below}, count, lines);
    // If names would press the buttons below 0.85 of their size, all names are given up and the
    // cells become square again.
    if (below > 0 && fit.scale < kReadable) {
        below = 0;
        fit = FitInto(room, {kPitch, kPitch}, count, lines);
    }
    const auto [columns, scale] = fit;
    const Vec2 pitch = Vec2(kPitch, kPitch + below) * scale;
    // Closed, the size doesn't matter, since every button then goes to the handle at scale 0.
    if (m_open)
        m_drawer->SetSize({float(columns) * pitch.x + 2 * kRim, float((count + columns - 1) / columns) * pitch.y + 2 * kRim});
    for (int i = 0; i < count; ++i) {
        // Read after SetSize, as the cells are measured from the new box.
        Rect box = m_drawer->Box();
        // Cells fill from the top left. At scale 1 without names and with 4 columns, button 5 is
        // second in the second line, its centre 22 + 1.5 * 98 = 169 from the left edge and from
        // the top. With names it moves up by half their height, so that button and name together
        // are centred.
        Vec2 cell{box.x + kRim + (float(i % columns) + 0.5f) * pitch.x,
                  box.y + box.h - kRim - (float(i / columns) + 0.5f) * pitch.y + below * scale / 2};
        Object* button = folded[size_t(i)];
        const Vec3 place = Owner().ToWorld(m_drawer->LocalPosition().XY() + cell);  // it may still be growing
        Lay(button, m_open ? place : m_handle->Position(), m_open ? scale : 0, slides);
        TapPutsAway(button);
        ShowName(button, m_open && below > 0);
        ShowTime(button, m_open);
    }
}

// Whoever taps a button, also one outside the drawer, has found what they were looking for.
void SideColumn::TapPutsAway(Object* button) {
    auto touch = button->Get<Button>();
    if (!touch)
        return;
    // Each layout comes through here again, and without this the listeners would pile up.
    touch->clicked.Forget(this);
    touch->clicked.Listen(this, [this] {
        PutAway();
        PutOthersAway();
    });
}

void SideColumn::ShowWaiting() {
    std::vector<RedPoint::Pressing> calls;
    for (const Object* button : Share().folded)
        for (const RedPoint* dot : button->AllDown<RedPoint>())
            calls.push_back(dot->Now());
    auto dot = m_handle->Find("redPoint");
    // The handle's dot calls as loudly as the most pressing one in the drawer. An empty list has
    // no maximum, hence the test.
    if (!calls.empty())
        dot->Get<RedPoint>()->pressing = std::ranges::max(calls);
    dot->SetActive(!calls.empty());
}

void SideColumn::PutAway() {
    // Does nothing when already closed, so it can be called from anywhere; m_open is false before
    // LayFolded reads it.
    if (std::exchange(m_open, false))
        LayFolded(Share().folded, true);
}

// What a dialog leads to would lie under the drawer. Where the map moves by itself, the player goes on looking for a button.
void SideColumn::OnMapMoves(const EventData&) {
    if (PopupQueue::MapCovered())
        PutAway();
}

// Its shade would lie on them.
void SideColumn::PutOthersAway() {
    // Calls PutAway, which doesn't come back here, so columns can't put each other away in
    // circles.
    for (SideColumn* other : Owner().Parent()->AllDown<SideColumn>())
        if (other != this)
            other->PutAway();
}

void SideColumn::Reveal(const Object* button) {
    std::vector<Object*> folded = Share().folded;
    // A column that doesn't hold the button in its drawer ignores the call, which is why
    // SideButtons can simply ask each one.
    if (m_open || !Holds(folded, button))
        return;
    m_open = true;
    // Without slides, so that whoever points at the button next finds it in its final place.
    LayFolded(folded, false);
    PutOthersAway();
}

void SideColumn::Toggle() {
    std::vector<Object*> folded = Share().folded;
    // With nothing folded the drawer stays closed, though the tap is still heard.
    m_open = !m_open && !folded.empty();
    Sounds::Play("popup_tabs");
    LayFolded(folded, true);
    if (!m_open)
        return;
    PutOthersAway();
    // Grows after the buttons have been given their places, which are reckoned without the
    // drawer's scale.
    m_drawer->SetLocalScale(0.4f);
    ScaleTo(m_drawer.Get(), 1, 0.25f).SetEase(Ease::OutBack);
}
