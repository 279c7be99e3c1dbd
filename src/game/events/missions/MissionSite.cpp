/*
 * Plays out on the map how paid tools mend a mission's places, and runs the bubble where more
 * parts are fetched. Expect counts the tools that will come in m_coming, Mend turns one of them
 * into a flight counted in m_flying, and MendPlace turns that into a mended place in m_shown, so
 * Expect has to run before Mend. The gift is shown once no site has a tool due or in the air. The
 * source keeps no state of its own and asks MissionEvent again each second and after a fetch.
 */
#include "game/events/missions/MissionSite.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/SignTap.h"
#include "game/calendar/EventItems.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemInfo.h"
#include "game/events/missions/MissionEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MoreRoom.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Moment.h"

COMPONENT(MissionSite, EventFigure);
SETTINGS(MissionSite, event, wide, high, knocks);
COMPONENT(MissionSource, EventFigure);
SETTINGS(MissionSource, event, wide, high);

constexpr float kPointed = 3;

// A tap on the arrow means the figure.
static void PointAt(Vec3 place, const EventFigure& figure) {
    Object* arrow = Layouts::Create("jianTou", &figure.Owner());
    arrow->SetLocalScale(1);  // the figure's canvas has the map's units already
    arrow->SetPosition(place + Vec3(0, 0.6f));
    arrow->GetDown<SignTap>()->click = "Tapped";
    arrow->Destroy(kPointed);
}

void MissionSite::OnFirstFrame() {
    EventFigure::OnFirstFrame();
    // Places are mended from the first child on: with 2 mended, places 0 and 1 are shown as saved,
    // and place 2 is the next.
    m_shown = MissionEvent::Of(event).Mended();
    for (int place = 0; place < Owner().Find("places")->ChildCount(); ++place)
        Show(place, place < m_shown);
}

void MissionSite::Show(int place, bool saved) const {
    Object* spot = Owner().Find("places")->ChildAt(place);
    spot->Find("trouble")->SetActive(!saved);
    spot->Find("saved")->SetActive(saved);
}

void MissionSite::LeadTo() const {
    const auto& places = Owner().Find("places")->Children();
    // m_shown is also the index of the first place still in trouble, so once it reaches the count
    // there is nothing to point at.
    if (m_shown >= int(places.size()))
        return;
    const Vec3 place = places[size_t(m_shown)]->Position();
    EventItems::ShowPlace(place);
    PointAt(place, *this);
}

void MissionSite::Mend(const ItemInfo& tool, Vec3 from) {
    constexpr float kFlight = 0.9f;
    // Counted down before the check for a free place, or a tool that finds none would keep Busy()
    // true.
    --m_coming;
    // Tools in the air have their places already: with 2 shown and 1 flying, this one goes to
    // index 3.
    int place = m_shown + m_flying;
    if (place >= Owner().Find("places")->ChildCount())
        return;
    ++m_flying;
    Object* spot = Owner().Find("places")->ChildAt(place);
    EventItems::ShowPlace(spot->Position());
    Object* piece = FlyingReward::Create(tool.itemId, 0, &Owner(), from);
    MoveTo(piece, spot->Position() + Vec3(0.2f, 0.5f), kFlight).SetEase(Ease::InOutSine).OnEnd([=, this] {
        Start(MendPlace(place, piece));
    });
}

// It pours until the flame is small, or knocks three times.
Task MissionSite::MendPlace(int place, Ref<Object> piece) {
    constexpr float kStroke = 0.16f, kPours = 1;
    Object* spot = Owner().Find("places")->ChildAt(place);
    Sounds::Play(knocks ? "gnome_build" : "jiaoshui");
    // Three knocks of 0.16 s each way take 0.96 s, about as long as the pouring below.
    for (int stroke = 0; knocks && stroke < 3; ++stroke) {
        RotateTo(piece, 45, kStroke);
        co_await Seconds(kStroke);
        RotateTo(piece, -10, kStroke);
        co_await Seconds(kStroke);
    }
    if (!knocks) {
        RotateTo(piece, 45, kStroke);
        ScaleTo(spot->Find("trouble"), 0.3f, kPours);
        co_await Seconds(kPours);
    }
    // Frames pass while it knocks or pours, so the piece is tested before it is destroyed.
    if (piece)
        piece->Destroy();
    EventItems::ShowEffect("ItemBursts", spot->Position());
    // There is no wait between these two counters, so their sum, from which Mend picks the next
    // place, stays the same.
    ++m_shown;
    --m_flying;
    Show(place, true);
    if (!knocks)
        Layouts::Create("sight_smoke", spot)->Destroy(3);
    PunchScale(spot, 0.3f, 0.5f);
    if (m_shown == Owner().Find("places")->ChildCount())
        MissionEvent::Of(event).Thank();
    // With several tools under way, the landing that brings the counters of all sites to zero
    // shows the gift.
    if (!Busy())
        MissionEvent::Of(event).ShowGift();
}

bool MissionSite::Busy() {
    auto sites = Scene::FindAll<MissionSite>();
    return std::any_of(sites.begin(), sites.end(), [](const MissionSite* site) { return site->m_coming + site->m_flying > 0; });
}

// Where parts come from

void MissionSource::OnFirstFrame() {
    TakeTaps();
    Hooks::eachSecond.Add(this, [this] { Look(); });
    Look();
}

// When all is mended, nobody spends stamina on parts any more.
void MissionSource::Look() {
    const MissionEvent& mission = MissionEvent::Of(event);
    Owner().Find("tips")->SetActive(mission.NeedsSource());
    if (mission.IsOpen() && mission.AllMended())
        EventItems::Wither(mission.GetKind().source);
}

void MissionSource::ClickTips() {
    MissionEvent& mission = MissionEvent::Of(event);
    if (!mission.NeedsSource())
        return mission.Visit();
    Object* fetched = ItemCreateManager::Instance()->CreateItemByPosition(mission.GetKind().source, Owner().Position());
    // No object means there was no room for it on the board.
    if (!fetched)
        return MoreRoom::Ask();
    Sounds::Play("drop_object");
    EventItems::LeadTo(fetched);
    Look();
}

// The arrow stands over the bubble, or it would hide what that is about.
void MissionSource::LeadTo(bool isAsked) const {
    // Checked before the map moves, so that a player who couldn't fetch anything is asked to make
    // room first.
    if (isAsked && !GlobalManager::mainMapCtl().hasIdleTile())
        return MoreRoom::Ask();
    const Vec3 bubble = Owner().Find("tips")->Position();
    LookOn(kPointed);
    isAsked ? EventItems::ShowPlace(bubble) : EventItems::PointOut(bubble);
    PointAt(bubble, *this);
}
