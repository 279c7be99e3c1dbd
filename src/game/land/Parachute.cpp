/*
 * Sends out parcels when items arrive or are built, and moves them until they leave the map or are
 * destroyed. AddParachute draws the luck and checks the pause, Launch creates the object, and init
 * lets it come down before OnUpdate drifts it and a tap opens the offer. The pauses and the
 * remembered sites are shared by all parcels. Begin has to fill both before items arrive; it reads
 * the cells that NoteSites stored when the player left.
 */
#include "game/land/Parachute.h"

#include <map>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/core/BuildModel.h"
#include "game/core/Demand.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ParachutePanel.h"

COMPONENT(Parachute, Floating);

constexpr int kPause = 61;      // seconds between two parcels with the same item
constexpr int kFirstPause = 6;  // the same after the start
constexpr float kMapsEnd = 24;

constexpr const char* kSites = "ParachuteInfo";  // their cells, each with its "&"

static std::map<int, int64_t> s_last;  // when the last one came, by item
static std::set<std::string> s_sites;  // on which work went on while the player was away

static const bool s_come = [] {
    // These arrivals count as not built, so rows with isCd 1 never answer them. Buildings come in
    // through Built.
    constexpr Some<Came> kNotBuilt{Came::Back, Came::Opened, Came::Freed, Came::Dropped,
                                   Came::Put,  Came::Made,   Came::Begun, Came::Left};
    ItemCreateManager::arrived.Add(kNotBuilt, [](const ItemInfo& info, Object* item) {
        Parachute::AddParachute(info.itemId, item->Position());
    });
    return true;
}();

void Parachute::Begin() {
    auto cells = Split(Store::Text(kSites), '&');
    s_sites = {cells.begin(), cells.end()};
    s_last.clear();
    // The last parcel is dated 61 - 6 = 55 seconds back, so the first one may come after 6 seconds
    // instead of 61.
    for (const auto& row : ProducerRows::jumpSackList())
        if (row->landtype == 1)
            s_last[row->itemID] = Clock::Now() - kPause + kFirstPause;
}

void Parachute::NoteSites() {
    std::string cells;
    // Only running sites count whose item already has an entry in s_last, from Begin or from a
    // parcel since.
    for (const auto& site : BuildModel::Instance().m_buildList)
        if (site->state == BuildInfo::Running && s_last.contains(ToInt(site->itemId)))
            cells += site->localPos + "&";
    Store::SetText(kSites, cells);
}

static bool MayCome(int itemId, bool atOnce) {
    // A parcel let through by atOnce leaves the old time as it is, so it doesn't lengthen the
    // pause. An item without an entry may come right away.
    if (auto last = s_last.find(itemId); last != s_last.end() && Clock::Since(last->second) < kPause)
        return atOnce;
    s_last[itemId] = Clock::Now();
    return true;
}

void Parachute::Built(const std::string& itemId, const std::string& cell, Vec3 place) {
    // The cell is erased as it is looked up, so it lifts the pause only for the first building
    // finished there.
    AddParachute(itemId, place, true, s_sites.erase(cell) > 0);
}

void Parachute::AddParachute(const std::string& itemId, Vec3 place, bool built, bool atOnce) {
    int id = ToInt(itemId);
    for (const auto& row : ProducerRows::jumpSackList()) {
        // MayCome has to stay last, because it starts the pause: a row that loses the draw or
        // wants a building must not use it up. The first row that passes ends the search.
        if (row->itemID != id || Random::Range(0.f, 1.01f) > row->appearProbability || (row->isCd == 1 && !built) ||
            !MayCome(id, atOnce))
            continue;
        return Launch(itemId, row->needDiamond, place);
    }
}

void Parachute::Launch(const std::string& itemId, int price, Vec3 place) {
    auto info = ItemRows::GetItemInfoById(itemId);
    // No parcel is made for an item whose demand is met, though AddParachute has started its pause
    // by then.
    if (Object* parcel = Demand::isMet(*info) ? nullptr : Layouts::Create("parachute", Scene::Find("ParachuteParent")))
        parcel->Get<Parachute>()->init(info, price, place);
}

void Parachute::init(const Rec<ItemInfo>& info, int price, Vec3 position) {
    m_itemInfo = info;
    m_price = price;
    m_tremble = 2.2f;
    speedx = Random::Range(0.175f, 0.228f);
    speedy = Random::Range(0.1f, 0.14f);
    Discount = Random::Range(0.f, 1.f) <= 0.33f;
    Owner().SetPosition(position);
    auto parcel = Owner().Find("bg");
    parcel->At<Image>("icon").SetPicture(ItemRows::IconOf(info->itemId));
    parcel->SetLocalPosition({0, 2.2f / View::unit});
    parcel->SetLocalScale(0);
    ScaleTo(parcel, 1, 1);
    // Drift, tap area and sway begin only when the descent has ended, so the parcel can't be
    // tapped before.
    MoveLocalY(parcel, 0, 2.2f).OnEnd([this] {
        isUpdate = true;
        targetTime = Clock::Time();
        Owner().Add<Collider>().SetBox({-60, -75, 120, 175});
        RotateTo(Owner().Find("bg"), 5, 1.6f).Sway();
    });
}

void Parachute::OnShow() { EventManager::addEventListener(EventType::COMPOSEROLEISOK, {this, &Parachute::EventListenerCall}); }

void Parachute::OnHide() {
    EventManager::removeEventListener(EventType::COMPOSEROLEISOK, {this, &Parachute::EventListenerCall});
    Floating::OnHide();
}

// Nobody needs more parts of a friend who has just come.
void Parachute::EventListenerCall(const EventData& event) {
    // Up to 49 the tens digit is the number, above that role - 45: role 30 gives 3, 50 gives 5,
    // and 56 gives 11, which stands for family 111.
    int role = ToInt(event.data.To<Rec<ItemInfo>>()->itemId), number = role <= 49 ? role / 10 : role - 45;
    if (ToInt(m_itemInfo->itemType) == (number <= 10 ? number : number + 100))  // the families between are statues'
        Owner().Destroy();
}

void Parachute::OnUpdate() {
    if (!isUpdate || m_held)
        return;
    Vec3 place = Owner().Position();
    // While the offer is there the parcel stays where it is from left to right but goes on
    // bobbing.
    if (!m_offer)
        place.x += speedx * Clock::Delta();
    place.y += speedy * Clock::Delta();
    Owner().SetPosition(place);
    // The turn comes every 4 seconds, so at 0.1 to 0.14 units a second it rises and sinks by about
    // 0.4 to 0.56.
    if (Clock::Time() - targetTime >= 4) {
        speedy = -speedy;
        targetTime = Clock::Time();
    }
    if (place.x > kMapsEnd)
        Owner().Destroy();
}

void Parachute::Clicked() {
    // The demand may have been met since the launch, so it is asked again before anything is
    // offered.
    if (Demand::isMet(*m_itemInfo))
        return Owner().Destroy();
    m_offer = DialogManager::Open<ParachutePanel>("ParachutePanel");
    if (m_offer)
        m_offer->init(m_itemInfo->itemId, m_price, Discount, this);
}
