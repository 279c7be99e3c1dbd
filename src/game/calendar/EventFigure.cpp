/*
 * A figure that stands on the map for a timed event, shows on a card what it wishes for, and
 * trades items for a gift. On its first frame it takes up taps, finds a free spot and begins to
 * idle; later GiftTrack::changed refreshes it while the event is open. Swap changes the board at
 * once, and the Catch task only plays the exchange afterwards. Static hooks raise the figure
 * during lessons and pass the places of event figures to PlanePlace.
 */
#include "game/calendar/EventFigure.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/SignTap.h"
#include "game/calendar/EventItems.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/PlanePlace.h"
#include "game/land/Scenery.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/GuideBase.h"
#include "game/ui/Moment.h"

COMPONENT(EventFigure, Component, ClickTips, Tapped);
SETTINGS(EventFigure, event, wide, high);

void EventFigure::OnCreate() {
    if (auto role = Owner().Find("role"))
        m_role = role->Get<Figure>();
    GiftTrack::changed.Add(this, [this] {
        if (Event().IsOpen())
            Refresh();
    });
}

void EventFigure::OnFirstFrame() {
    TakeTaps();
    FindSpot();
    StandAbout();
    if (Event().IsOpen())
        Refresh();
}

void EventFigure::TakeTaps() {
    constexpr int kAboveItems = -700;  // on their layer: below the map's veil and all bubbles
    // The box is centred on the figure sideways and starts at its feet: with `wide` 2 it reaches
    // from -1 to 1.
    Owner().Add<Collider>().SetBox({-wide / 2, 0, wide, high});
    if (auto tips = Owner().Find("tips")) {
        auto& card = tips->Add<Collider>();
        card.SetBox(tips->Box());
        // The card lies over the map, so it leaves the tap to whatever is there, except scenery.
        card.GiveWayTo([](const Object& thing) { return !thing.Get<Scenery>(); });
        auto& sheet = tips->Add<Canvas>();
        sheet.SetLayer(Layer::feiji);
        sheet.SetOrder(kAboveItems);
        for (Visual* part : tips->AllDown<Visual>(true))
            if (&part->Owner() != tips.Get())
                part->Owner().Add<SignTap>().click = "Tapped";
    }
}

// While a lesson means it, nothing on the map stands before it.
static const bool s_standsOut = GuideBase::thingStandsOut.Add([](Object& thing, bool stands) {
    static Ref<Canvas> s_raised;
    static std::pair<Layer, int> s_home;
    // The last raised canvas goes home first. Without this, raising the same figure twice would
    // store the raised layer as its home, and it would never come down again.
    if (s_raised) {
        s_raised->SetLayer(s_home.first);
        s_raised->SetOrder(s_home.second);
    }
    auto figure = stands ? thing.GetUp<EventFigure>() : nullptr;
    s_raised = figure ? figure->Owner().Get<Canvas>().Get() : nullptr;
    if (s_raised) {
        s_home = {s_raised->GetLayer(), s_raised->Order()};
        s_raised->SetLayer(Layer::feiji);
        s_raised->SetOrder(GuideBase::beforeThings);
    }
});

// Around the castle there is room for some.
static constexpr Vec3 kSpots[] = {{-1.3f, 0.95f}, {1.3f, 0.95f}, {-2.6f, 2.5f}, {2.5f, 2.5f}};

bool EventFigure::Needs(Vec3 place) {
    // Asks about all the spots, whether or not a figure stands there now, so that they stay free.
    return std::ranges::any_of(kSpots, [=](Vec3 spot) { return (place - spot).XY().Length() <= room; });
}

void EventFigure::FindSpot() {
    constexpr float kNear = 1;
    static std::vector<Ref<EventFigure>> s_others;
    // Figures that have been destroyed leave empty references, which are dropped before the places
    // are compared.
    std::erase(s_others, nullptr);
    auto taken = [&](Vec3 spot) {
        return std::ranges::any_of(s_others, [&](const Ref<EventFigure>& other) {
            return other->Owner().Shown() && (other->Owner().Position() - spot).XY().Length() < kNear;
        });
    };
    // The figure moves only if another visible one is nearer than 1. With one already at (-1.3,
    // 0.95), a second that starts there goes to (1.3, 0.95), the next free spot in the list. If
    // all four are taken it stays where it is. Its depth is kept.
    if (taken(Owner().Position()))
        if (auto spot = std::ranges::find_if_not(kSpots, taken); spot != std::end(kSpots))
            Owner().SetPosition({spot->x, spot->y, Owner().Position().z});
    // Joins the list last, or it would find its own place taken by itself.
    s_others.emplace_back(this);
}

// An airship may stand for an event, too.
static const bool s_tells = PlanePlace::tellers.Add([](std::vector<Vec3>& places) {
    const auto* board = ItemCreateManager::Instance();
    for (const TimedEvent* event : TimedEvent::All())
        if (const std::string& name = event->GetPlan().figure; board && !name.empty() && event->IsOpen())
            if (auto figure = board->Owner().Find(name))
                PlanePlace::TellOf(*figure, {"tips", "load"}, places);
});

void EventFigure::OnClick(const Touch& touch) {
    // A tap counts only if no widget is under it, neither of the two flags blocks it, and no sign
    // takes it. SignTap::Take is asked last, so it doesn't see a tap that is ruled out already.
    if (!Touches::OverWidget(touch) && !CommondInfo::forbidclick && !CommondInfo::usemagent && !SignTap::Take(touch, Owner()))
        Tapped();
}

void EventFigure::Tapped() {
    Sounds::Play("object_tap");
    Owner().Send("ClickTips");
}

EventFigure* EventFigure::Of(const TimedEvent& event) {
    auto* board = ItemCreateManager::Instance();
    // Null without a board, when the plan names no figure, or when that isn't on the board;
    // callers have to check.
    auto figure = board && !event.GetPlan().figure.empty() ? board->Owner().Find(event.GetPlan().figure) : nullptr;
    return figure ? figure->Get<EventFigure>().Get() : nullptr;
}

// What it wishes for

void EventFigure::ShowWish(const std::string& itemId, int held, int needed) {
    auto tips = Owner().Find("tips");
    tips->At<Image>("icon").SetPicture(ItemRows::IconOf(itemId));
    if (auto name = tips->Find("name"))
        name->Get<Label>()->SetText(Texts::Of(ToInt(ItemRows::GetItemInfoById(itemId)->itemName)));
    if (auto num = tips->Find("num"))
        num->Get<Label>()->SetText(ToText(held) + "/" + ToText(needed));
    // The tick appears as soon as enough are held, at 3/3 as well as at 5/3. A card may do without
    // "name" and "num", but "icon" and "gou" are expected.
    tips->Find("gou")->SetActive(held >= needed);
}

Object* EventFigure::Nearest(const TimedEvent& event, const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    const EventFigure* figure = Of(event);
    // Distance is measured from the figure's cell, or from that of the map's origin if the event
    // has no figure.
    return board ? board->GetItemByIdAndDistance(itemId, Grid::At(figure ? figure->Owner().Position() : Vec3()).Key()) : nullptr;
}

void EventFigure::Swap(const TimedEvent& event, const std::vector<Object*>& given, const std::string& gift) {
    // `given` must hold at least one item, as at(0) throws on an empty list. The cell and the
    // board are fetched now because the first item is destroyed below, and the gift is to lie in
    // its place.
    auto& first = *given.at(0)->Get<BaseItem>();
    const std::string cell = first.Tile()->localPos;
    ItemCreateFactory& board = first.Board();
    std::vector<Given> pieces;
    for (Object* item : given) {
        // Id and position are noted before the item goes; the flight is played from these copies.
        pieces.push_back({item->Get<BaseItem>()->Info()->itemId, item->Position()});
        item->Send("DestroyItem");
    }
    Object* thrown = board.CreateItemByIdLocal(gift, cell);
    // The trade is complete by now. Without a figure on the map only the show is left out, and
    // with it the call of Swapped.
    if (EventFigure* figure = Of(event))
        figure->m_catch = figure->Start(figure->Catch(std::move(pieces), thrown));
}

void EventFigure::FlyHere(const Given& given, float seconds) {
    constexpr float kHeight = 1.6f;
    LogInfo("time  %g", seconds);
    // The piece flies in a curve of 12 points that bends upwards, to a point 0.6 above the
    // figure's origin, and is destroyed on arrival.
    Vec3 hands = Owner().Position() + Vec3(0, 0.6f), bend = CommonUtils::CalcControlPosUp(given.from, hands, kHeight, {0, 1});
    Object* piece = FlyingReward::Create(given.item, 0, &Owner(), given.from);
    PathTo(piece, BezierUtils::GetBeizerPointList(given.from, bend, hands, 12), seconds, false)
        .SetEase(Ease::InOutSine)
        .OnEnd([piece] { piece->Destroy(); });
}

// The gift lies on the map already. It comes to light when it is thrown, or at the latest after a while.
Task EventFigure::Catch(std::vector<Given> given, Ref<Object> gift) {
    constexpr float kDialogLeaves = 0.4f, kFlight = 0.9f, kThrow = 0.5f, kLooks = 1;
    // The sum is 2.8 seconds: 0.4 for the dialog, 0.9 for the flight, 0.5 for the throw and 1 to
    // look at it.
    LookOn(kDialogLeaves + kFlight + kThrow + kLooks);  // the next wish may be met already
    auto show = [gift] {
        if (gift)
            gift->SetAlpha(1);
    };
    if (gift) {
        gift->SetAlpha(0);
        // A fallback after 2.6 seconds, twice the usual 1.3. It hangs on the gift and not on this
        // task, so the gift doesn't stay invisible if the figure goes away halfway.
        After(gift, 2 * (kDialogLeaves + kFlight), show);
    }
    auto tips = Owner().Find("tips");
    tips->SetActive(false);
    co_await Seconds(kDialogLeaves);
    EventItems::ShowPlace(Owner().Position());
    for (const Given& piece : given)
        FlyHere(piece, kFlight);
    co_await Seconds(kFlight);
    Rejoice();
    Sounds::Play("gift_open");
    show();
    // Checked again, because the gift may have gone during the waits. Its place on the map is read
    // before it is put into the figure's hands, for that is where it flies back to.
    if (gift) {
        Vec3 place = gift->Position();
        gift->SetPosition(Owner().Position() + Vec3(0, 0.6f));
        gift->Get<BaseItem>()->FlyToEndPos(place);
    }
    co_await Seconds(kThrow);
    // The card comes back in any case, but the next step is taken only if the event is still open
    // after the waits.
    tips->SetActive(true);
    if (Event().IsOpen())
        Swapped();
}

// How it moves

void EventFigure::StandAbout() {
    constexpr int kSeldom = 30;
    if (!m_role)
        return;
    // Each clip plays once and its end calls this method again, so the idling never stops; about
    // three times in ten it is "stand1". A cheer ends here too, which brings the figure back to
    // standing.
    m_role->OnClipEnd(this, [this](const std::string&) { StandAbout(); });
    m_role->Play(0, Random::Range(0, 100) < kSeldom ? "stand1" : "stand2", false);
}

void EventFigure::Rejoice() {
    if (!m_role)
        return;
    m_role->Play(0, "cheer", false);
    PunchScale(&m_role->Owner(), 0.2f, 0.3f);
}

void EventFigure::Become(const std::string& figure) {
    EventItems::ShowEffect("ItemBursts", Owner().Position() + Vec3(0, 0.6f));
    // Needs a figure with a role. The new data comes first, so that both calls below play on the
    // new shape; Rejoice is last because its cheer replaces the standing clip on the same track.
    m_role->SetData(figure);
    StandAbout();
    Rejoice();
}
