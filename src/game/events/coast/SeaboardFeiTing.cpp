/*
 * Drives the airship on the map, while the event keeps the stamina, the rules for a drop and the
 * saved place. Each second, and at a tap, it asks the event whether a heap may fall, then plays
 * the drop and lets the event put the heap down. A piece sent up flies to the basket, and its
 * arrival hands over to SeaboardItem, which lowers the new part on the shore.
 */
#include "game/events/coast/SeaboardFeiTing.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "engine/world/Grid.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemSceneTips.h"
#include "game/calendar/EventItems.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/Hooks.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardItem.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Guide.h"

COMPONENT(SeaboardFeiTing, Floating, TakeAboard, ShowSeaboardPreviewEvent);

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

void SeaboardFeiTing::OnFirstFrame() {
    const auto& run = Coast().Run();
    if (!run.feitingpos.empty())
        Owner().SetPosition(Grid::Read(run.feitingpos));
    Owner().SetSize({168, 168});
    // Uncover asks this collider as well, so the size has to be set before the box is read.
    Owner().Add<Collider>().SetBox(Owner().Box());
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(SeaboardEvent::GetSeaboardConfig(run.seaboardid)->entericon));
    GiftTrack::changed.Add(this, [this] { ShowLoad(); });
    Hooks::eachSecond.Add(this, [this] { Look(); });
    ItemSceneTips::pointedAt.Add(this, MapKind::Main, [this](const Object& thing) { Uncover(thing); });
    ShowLoad();
}

void SeaboardFeiTing::ShowLoad() const {
    if (!Coast().IsOpen())
        return;
    auto [load, needed] = Coast().Goal();
    // The cast keeps this from being a whole-number division, which would leave the bar at 0 until
    // it is full. Both bar and text stop at the goal: 130 of 100 shows as full and 100/100.
    At<Slider>("load/bar").SetValue(std::min(1.f, float(load) / float(needed)));
    At<Label>("load/bar/text").SetText(ToText(std::min(load, needed)) + "/" + ToText(needed));
}

// The first one waits for the player, who is just being shown how, but not for ever: they may be busy elsewhere.
bool SeaboardFeiTing::WaitsForTap() {
    constexpr int kPatience = 30;
    // The count goes up only while the first heap is still to fall. Calls 1 to 30 can hold it
    // back, the 31st lets it go.
    if (!Coast().Run().firstopenpass || Coast().Run().minelevel > 0 || ++m_waited > kPatience)
        return false;
    Coast().FirstLoad().Begin();
    return Coast().FirstLoad().IsAt(0);
}

void SeaboardFeiTing::Look() {
    // WaitsForTap counts a second and begins the guide, so it comes last, when a heap could really
    // drop.
    if (!m_held && Coast().MayDrop() && !WaitsForTap())
        BeginDrop();
}

void SeaboardFeiTing::BeginDrop() {
    // The clock and a tap both lead here; a second drop can't begin while one is running.
    if (!m_drops.Running())
        m_drops = Start(Drop());
}

Task SeaboardFeiTing::Drop() {
    constexpr float kOpens = 0.9f;
    auto sparks = Owner().Find("effect");
    sparks->SetActive(false);
    sparks->SetActive(true);
    PunchScale(Owner().Find("view"), 0.1f, kOpens);
    co_await Seconds(kOpens);
    // Things may have changed during the 0.9 seconds, so the sound depends on whether a heap was
    // really put down.
    if (Coast().DropMine())
        Sounds::Play("drop_object");
}

// Whoever is told here to spend stamina is led on to where.
void SeaboardFeiTing::Clicked() {
    // A tap doesn't ask WaitsForTap, so it ends the wait for the first heap at once.
    if (Coast().MayDrop())
        return BeginDrop();
    Coast().FindMine();
    if (Coast().NeedsStamina())
        EventItems::LeadToWork();
}

void SeaboardFeiTing::PutDown() {
    Coast().Run().feitingpos = Grid::Write(Owner().Position());
    Coast().state.Save();
}

void SeaboardFeiTing::Uncover(const Object& thing) {
    constexpr float kGoes = 0.4f;
    constexpr Vec3 kParts[]{{}, {Grid::width / 2, 0}, {-Grid::width / 2, 0}, {0, Grid::height}, {0, -Grid::height / 2}};
    const auto item = thing.Get<BaseMoveCtl>();  // it may still be on its way there
    const Vec3 hidden = item ? item->Home() : thing.Position();
    // One covered point of the five is enough: the place itself, half a cell to either side, a
    // cell above or half a cell below.
    if (m_held || std::ranges::none_of(kParts, [&](Vec3 part) { return Owner().Get<Collider>()->Holds(hidden + part); }))
        return;
    // Taking away both offsets puts the airship 2.7 above the thing: for one at (3, 1) it goes to
    // (3, 3.7). The goal is saved before the flight, not where the airship happens to be on its
    // way.
    const Vec3 place = hidden - SeaboardEvent::kBelow - SeaboardEvent::kBasket;
    Coast().Run().feitingpos = Grid::Write(place);
    Coast().state.Save();
    MoveTo(&Owner(), place, kGoes);
}

void SeaboardFeiTing::TakeAboard(const std::pair<std::string, Vec3>& sent) {
    constexpr float kFlight = 0.5f;
    constexpr int kSteps = 12;
    const auto& [itemId, from] = sent;
    const Vec3 basket = Owner().Position() + SeaboardEvent::kBasket, bend = CommonUtils::CalcControlPosUp(from, basket, 1.6f, {0, 1});
    Object* piece = FlyingReward::Create(itemId, 0, &Owner(), from);
    PathTo(piece, BezierUtils::GetBeizerPointList(from, bend, basket, kSteps), kFlight, false).OnEnd([piece] {
        piece->Destroy();
        SeaboardItem::ShowNew();
    });
}
