/*
 * Draws the track of a star event as a house that grows with its stars. The track calls Dress for
 * a row and reports progress to Grow, which keeps it in m_done: the whole part counts finished
 * storeys, the fraction is how much of the next one is walled. Grow dresses the rows that changed
 * and moves the crane; Dress furnishes a storey and brings the one scaffold to where the work is.
 * Two endless loops run beside this, one for tenants who lean out and one for the feast at the
 * end.
 */
#include "game/events/stars/Tower.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/calendar/Host.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"

COMPONENT(Tower, Component, ClickHome);
SETTINGS(Tower, walls, folk);

constexpr int kTones = 4;                   // of its walls, one after another
constexpr float kStorey = 116;              // how high one is
constexpr float kLeft = -135, kWide = 270;  // where its wall begins, and how wide it is
constexpr float kSheet = 300;               // on which its pictures are drawn

constexpr const char* kDragon = "dragon";   // he has the event's colour, and blinks

void Tower::OnCreate() {
    m_folk = Split(folk, ' ');
    m_track->dress = [this](int level, Object& row) { Dress(level, row); };
    m_track->glides.Listen(this, [this](float done) { Grow(done); });
}

void Tower::OnResize() {
    if (m_done >= 0)
        m_track->StandAt(m_done);
}

// The tones start at 2: levels 0 to 3 give 2, 3, 4 and 1, then it begins again.
std::string Tower::ToneOf(int level) const { return walls + ToText((level + 1) % kTones + 1); }

void Tower::Dress(int level, Object& row) {
    constexpr float kBesideWall = 187, kBesideScaffold = 212;
    // With m_done at 3.4, level 2 is cut to 1 and done, level 3 gets 0.4 and is the one in work,
    // level 4 gets 0.
    const float part = std::clamp(m_done - float(level), 0.f, 1.f);
    const bool done = part >= 1, now = int(m_done) == level;
    const float x = now ? kBesideScaffold : kBesideWall;
    row.Find("free")->SetLocalPosition({-x, row.Find("free")->LocalPosition().y});
    row.Find("paid")->SetLocalPosition({x, row.Find("paid")->LocalPosition().y});
    row.At<Image>("free/stand").SetPicture(done ? "tower/balcony_green" : "tower/balcony_grey");
    row.At<Image>("mark/disc").SetPicture(done ? "tower/disc_done" : now ? "tower/disc_now" : "tower/disc_next");
    row.At<Button>("home").argument = ToText(level);
    Object& storey = *row.Find("storey");
    Furnish(level, storey, part);
    // A row that held the scaffold may now show another level, so it is hidden there until Settle
    // moves it.
    if (now)
        Settle(storey, level, part);
    else if (m_site->Parent() == &storey)
        m_site->SetActive(false);
}

static void Wall(Object* layer, const std::string& picture, float part) {
    layer->SetActive(part > 0);
    auto image = layer->Get<Image>();
    image->SetPicture(picture);
    // The sheet is centred on 0 and the wall starts 15 in from its left edge. Half a wall gives
    // (150 - 135 + 135) / 300 = 0.5, a whole one 0.95.
    image->SetFillAmount((kSheet / 2 + kLeft + kWide * part) / kSheet);
}

// A wall grows from the left; a window gets its tenant when all of it is there.
void Tower::Furnish(int level, Object& storey, float part) const {
    // How much wall each window needs: at 0.7 the first two are ready.
    constexpr float kWindowDone[] = {0.28f, 0.62f, 0.94f};
    const std::vector<std::string> tenants = Split(EntryAt(m_folk, level), ',');
    const bool great = tenants.size() == 1;
    storey.Find("plan")->SetActive(part < 1);
    Wall(storey.Find("wall"), ToneOf(level), part);
    Wall(storey.Find("windows"), great ? "tower/bay" : "tower/windows", part);
    Wall(storey.Find("sill"), great ? "tower/rail" : "tower/blooms_" + ToText(level % kTones + 1), part);
    storey.Find("roof")->SetActive(part >= 1 && level + 1 == int(m_folk.size()));
    auto guest = storey.Find("guest");
    guest->SetActive(great && part >= 1);
    const bool dragon = great && tenants[0] == kDragon;
    if (great)
        guest->Get<Image>()->SetPicture(dragon ? walls + kDragon : "tower/" + tenants[0]);
    guest->Find("lids")->SetActive(dragon);
    for (int window = 0; window < 3; ++window) {
        auto shown = storey.Find("who" + ToText(window + 1));
        const std::string who = EntryAt(tenants, window);
        shown->SetActive(!great && part >= kWindowDone[window]);
        shown->Get<Image>()->SetPicture(who.empty() ? "tower/shut" : "tower/" + who);
    }
}

// The work goes on at another place.
void Tower::Settle(Object& storey, int level, float part) {
    if (m_site->Parent() != &storey) {
        m_site->SetParent(&storey, false);
        m_site->SetLocalPosition({});
        m_site->SetLast();
    }
    m_site->SetActive(true);
    auto edge = m_site->Find("edge");
    edge->SetActive(part > 0);
    edge->Get<Image>()->SetPicture(ToneOf(level) + "_edge");
    // The same measure as in Wall, so the edge sits where the filling ends: 0.4 gives -135 + 108 =
    // -27.
    edge->SetLocalPosition({kLeft + kWide * part, edge->LocalPosition().y});
}

static constexpr const char* kWindows[] = {"storey/who1", "storey/who2", "storey/who3", "storey/guest"};

// They sway anyway.
static void LeanOut(Object* tenant) {
    constexpr const char* kLeans = "leans";
    // A lean that still runs is ended and the scale put back to 1, or the next one would start
    // from a swollen size.
    Tweens::KillId(kLeans, tenant);
    tenant->SetLocalScale(1);
    if (tenant->Active())
        PunchScale(tenant, 0.25f, 0.6f).SetId(kLeans, tenant);
}

// Whoever is at home leans out of the window.
static void LookOut(const Object& row) {
    for (const char* window : kWindows)
        LeanOut(row.Find(window));
}

// Now and then somebody in sight wants to know how the work goes.
Task Tower::Watch() {
    constexpr int kInSight = 4;
    for (int look = 0;; ++look) {
        co_await Seconds(1.7f);
        // Counts down from the highest finished storey by 0, 3, 2, 1: with six finished, that is
        // levels 5, 2, 3, 4.
        const int level = int(m_done) - 1 - look * 3 % kInSight;
        if (Object* row = m_track->Owner().GetDown<RecyclingList>()->CellOf(level))
            LeanOut(row->Find(kWindows[size_t(look) % std::size(kWindows)]));
    }
}

void Tower::Grow(float done) {
    // The first report finds m_done below 0 and only sets the scene: nobody looks out, no star
    // drops, and the crane goes to its place at once.
    const float before = std::exchange(m_done, done);
    if (done == before)
        return;
    if (before < 0)
        Start(Watch());
    auto rows = m_track->Owner().GetDown<RecyclingList>(true);
    // From 2.6 to 4.2 this dresses 2, 3 and 4 again; 2 and 3 are now finished and look out.
    for (int level = std::max(0, int(before)); level <= int(done); ++level)
        if (Object* row = rows->CellOf(level)) {
            Dress(level, *row);
            if (before >= 0 && level < int(done))
                LookOut(*row);
        }
    if (done >= float(m_folk.size()) && !m_feast->Active()) {
        m_feast->SetActive(true);
        Start(Cheer());
    }
    constexpr float kArm = 324;  // the crane's arm above the storey in work
    if (int(done) != int(before) || before < 0)
        MoveLocalY(m_crane, std::floor(done) * kStorey + kArm, before < 0 ? 0 : 0.6f);
    // DropStar takes the star's present height as its resting place, so it must not begin while
    // the star is on its way.
    if (before >= 0 && !Tweens::Running(m_star))
        DropStar();
}

// What was earned since the last visit comes down from the crane and becomes wall.
void Tower::DropStar() {
    constexpr float kWay = 96;
    const float rest = m_star->LocalPosition().y;
    Sequence::On(m_star)
        .Append(MoveLocalY(m_star, rest - kWay, 0.35f).SetEase(Ease::InQuad))
        .Call([this] {
            m_site->Find("dust")->SetActive(false);
            m_site->Find("dust")->SetActive(true);
        })
        .Append(ScaleTo(m_star, 0, 0.12f))
        .Append(MoveLocalY(m_star, rest, 0.1f))
        .Append(ScaleTo(m_star, 1, 0.4f).SetEase(Ease::OutBack));
}

// The whole house celebrates, one window after another, and fireworks go up on both sides of it.
Task Tower::Cheer() {
    constexpr int kNext = 5;
    constexpr int kPause = 4;  // windows between two fireworks
    constexpr const char* kFireworks[] = {"yanhuaRing", "yanhuaWillow", "yanhuaHearts"};
    constexpr Vec2 kPlaces[] = {{-350, 130}, {360, 190}, {-310, 240}, {330, 70}};
    for (int look = 0;; ++look) {
        // One firework for every 4 windows, or 1.4 seconds. Three kinds and four places make 12
        // rounds before a pair comes back.
        if (const auto round = size_t(look / kPause); look % kPause == 0)
            Layouts::Create(kFireworks[round % std::size(kFireworks)], m_feast)->SetLocalPosition(kPlaces[round % std::size(kPlaces)]);
        co_await Seconds(0.35f);
        // Goes round the house in steps of 5: with 12 storeys 0, 5, 10, 3, 8.
        if (Object* row = m_track->Owner().GetDown<RecyclingList>()->CellOf(look * kNext % int(m_folk.size())))
            LookOut(*row);
    }
}

void Tower::ClickHome(int level) {
    constexpr int kDragonNextDoor = 150403;
    Object* row = m_track->Owner().GetDown<RecyclingList>()->CellOf(level);
    // Nobody is at home in an unfinished storey, and a level without a row has no windows to lean
    // from.
    if (!row || level >= int(m_done))
        return;
    Sounds::Play("object_tap");
    LookOut(*row);
    if (EntryAt(m_folk, level) != kDragon)
        return;
    // Quick taps don't pile up: there is no new puff while the guest still has one.
    if (auto guest = row->Find("storey/guest"); !guest->Find("dragon_puff"))
        Layouts::Create("dragon_puff", guest);
    if (auto host = Owner().Parent()->GetDown<Host>())
        host->Say(Texts::Of(kDragonNextDoor));
}
