/*
 * Keeps whatever is sent to the zoo as lists of item ids in _airList, each under a key made of
 * place, time and a flag, and shows each entry as a plane. Keep writes a new entry and saves it.
 * List brings the planes in line with the entries, while Save goes the other way and writes back
 * what the planes hold and where they stand. m_keys ties a plane to its entry, so a plane's
 * captain, waiting time and right to land are known once List or Save has given it a key.
 */
#include "game/maps/zoo/ZooCargo.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/world/Grid.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooDecorateInfo.h"
#include "game/maps/zoo/Captain.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooDropButton.h"
#include "game/maps/zoo/ZooMessages.h"
#include "game/ui/ButtonFlights.h"

static RoleData& Zoo() { return RoleData::Instance(); }

// What is won in the zoo itself comes at once.
static const bool s_comes = [] {
    Hooks::planesCome.Add(Heard::First, [](Vec3) {  // before the map looks for planes that it doesn't show yet
        if (Scene::Name() == "ZoomScene")
            ZooCargo::SendWhatWaits();
    });
    // The same key may stand for another cargo in another progress.
    Hooks::playerChanged.Add([] { ZooCargo::Instance() = {}; });
    // The value itself means nothing: a static needs one, and setting it is what connects both
    // hooks.
    return true;
}();

ZooCargo& ZooCargo::Instance() {
    static ZooCargo cargo;
    return cargo;
}

// Place 8,0,-2 at second 500 without luck gives "8,0,-2$500%false". The readers below cut at the
// first "$" and "%", and others test just the ending, so the order of the parts must stay.
std::string ZooCargo::KeyOf(Vec3 place, int64_t time, bool isLuck) {
    return Grid::Write(place) + "$" + ToText(time) + (isLuck ? "%true" : "%false");
}

Vec3 ZooCargo::PlaceOf(const std::string& key) { return Grid::Read(key.substr(0, key.find('$'))); }

// Needs a whole key. In "8,0,-2$500%false" the time begins at 7 and "%" stands at 10, so three
// characters are read.
int64_t ZooCargo::TimeOf(const std::string& key) {
    size_t from = key.find('$') + 1;
    return ToInt64(std::string_view(key).substr(from, key.find('%') - from));
}

std::string ZooCargo::Send(std::vector<int> items, Vec3 place, bool isLuck) {
    return Keep(std::move(items), place, Clock::Now(), isLuck);
}

// A key that is taken moves the time on by a second until one is free; otherwise a second cargo
// from the same place and second would replace the first. The key given back may therefore hold a
// later time than was asked for.
std::string ZooCargo::Keep(std::vector<int> items, Vec3 place, int64_t time, bool isLuck) {
    while (Zoo()._airList.Has(KeyOf(place, time, isLuck)))
        ++time;
    std::string key = KeyOf(place, time, isLuck);
    Zoo()._airList[key] = std::move(items);
    RoleData::SaveRoleData();
    return key;
}

constexpr int kStray = 3;  // from that place beside the land

void ZooCargo::SendWhatWaits() {
    // The list is emptied before Send saves, so that the same items can't set out again on the
    // next visit.
    auto waiting = std::exchange(Zoo().mainSceneItems, {});
    std::vector<int> items;
    for (const std::string& itemId : waiting)
        items.push_back(ToInt(itemId));
    // All of it goes as one cargo. The place is at most kStray away from kAside in x and in y,
    // which is the square that StandsAside tests.
    if (!items.empty())
        Send(std::move(items), kAside + Vec3(float(Random::Range(-kStray, kStray)), float(Random::Range(-kStray, kStray))));
}

bool ZooCargo::StandsAside(const FeiJiInfo& plane) const {
    const std::string key = KeyOf(plane);
    if (!key.ends_with("false"))
        return false;
    // The key's place counts, not the plane's pos, so a move shows here after Save. With kAside at
    // 8,0 a plane at 10,-3 still stands aside, and one at 12,0 doesn't.
    const Vec3 away = PlaceOf(key) - kAside;
    return std::max(std::abs(away.x), std::abs(away.y)) <= kStray;
}

// Captains

std::string ZooCargo::KeyOf(const FeiJiInfo& plane) const {
    // A plane that isn't known gives an empty key. That doesn't end in "false", so CaptainOf and
    // MayLand treat it like one of the zoo's own.
    auto known = m_keys.find(&plane);
    return known == m_keys.end() ? "" : known->second;
}

const Captain& ZooCargo::CaptainOf(const FeiJiInfo& plane) const { return Captain::Of(!KeyOf(plane).ends_with("false")); }
std::string ZooCargo::PilotOf(const FeiJiInfo& plane) const { return CaptainOf(plane).picture; }

int64_t ZooCargo::WaitsFor(const FeiJiInfo& plane) const {
    std::string key = KeyOf(plane);
    return key.empty() ? 0 : Clock::Since(TimeOf(key));
}

// Planes

std::vector<Rec<FeiJiInfo>>& ZooCargo::List() {
    // A plane whose cargo is gone leaves the list, and so does one without a key. Whoever adds a
    // plane to this list must call Save before List is asked again.
    std::erase_if(m_planes, [this](const auto& plane) { return !Zoo()._airList.Has(m_keys[plane.get()]); });
    // The keys go after their planes: the map holds bare addresses, and an entry must not outlive
    // the plane it points to.
    std::erase_if(m_keys, [this](const auto& entry) {
        return std::ranges::none_of(m_planes, [&](const auto& plane) { return plane.get() == entry.first; });
    });
    for (const auto& [key, items] : Zoo()._airList) {
        // Cargo that already has a plane keeps that same object, so pointers to it stay good from
        // call to call.
        if (std::ranges::any_of(m_keys, [&](const auto& entry) { return entry.second == key; }))
            continue;
        auto plane = m_planes.emplace_back(std::make_shared<FeiJiInfo>());
        plane->pos = Grid::Write(PlaceOf(key));
        for (int itemId : items)
            plane->itemList.push_back(ToText(itemId));
        m_keys[plane.get()] = key;
    }
    return m_planes;
}

// What is on board, and where each stands now. A key tells its place.
void ZooCargo::Save() {
    // A plane that was taken off the list takes its cargo with it: the comma runs Remove for those
    // that are gone, and then tells erase_if to drop the key. Cargo that List hasn't yet made into
    // a plane has no key here and is left alone.
    std::erase_if(m_keys, [this](const auto& entry) {
        bool gone = std::ranges::none_of(m_planes, [&](const auto& plane) { return plane.get() == entry.first; });
        return gone && (Zoo()._airList.Remove(entry.second), true);
    });
    for (const auto& plane : m_planes) {
        std::vector<int> items;
        for (const std::string& itemId : plane->itemList)
            items.push_back(ToInt(itemId));
        std::string& key = m_keys[plane.get()];
        // A plane that was added from outside has no key yet. It counts as luck and sets out now.
        bool isLuck = key.empty() || key.ends_with("true");
        // The "$" belongs to the test: without it, place "8,0,-2" would also match a key that
        // begins with "8,0,-21".
        if (key.starts_with(plane->pos + "$")) {
            Zoo()._airList[key] = std::move(items);
            continue;
        }
        // It has been moved, and the place is part of the key, so the entry goes over to a new
        // one. Time and flag are carried along, so captain and waiting time stay the same.
        int64_t time = key.empty() ? Clock::Now() : TimeOf(key);
        Zoo()._airList.Remove(key);
        key = Keep(std::move(items), Grid::Read(plane->pos), time, isLuck);
        // Taken from the key, so that the test above finds it unmoved at the next Save.
        plane->pos = key.substr(0, key.find('$'));
    }
    RoleData::SaveRoleData();
}

static bool IsLargeDecoration(const std::string& itemId) {
    constexpr int kLarge = 1;
    auto row = GameModelManager::Instance().ZooDecorateList().Get(ToInt(itemId));
    return row && row->type == kLarge;
}

bool ZooCargo::LandingPlaceIsSwept() { return Zoo().ShownLevel() >= kLandsFrom; }

bool ZooCargo::MayLand(const FeiJiInfo& plane) const { return !KeyOf(plane).ends_with("false") || LandingPlaceIsSwept(); }

bool ZooCargo::TakeOut(FeiJiInfo& plane, Vec3 from) {
    constexpr int kAirship = 1181, kStillSweeping = 95568;
    if (!MayLand(plane)) {
        ZooInformationPanel::Open(kAirship, Texts::Of(kStillSweeping));
        return false;
    }
    // The test does the sending itself, once for each item, and its answer takes the item off the
    // plane.
    size_t gone = std::erase_if(plane.itemList, [=, this](const std::string& id) {
        if (Brings(id))
            return false;
        SendElsewhere(id);
        ButtonFlights::FlyAway(id, from);
        return true;
    });
    gone += std::erase_if(plane.itemList, [=](const std::string& id) {
        if (!IsLargeDecoration(id))
            return false;
        // The store's count rises here, whether or not its button is in the scene. Receives just
        // shows it.
        Zoo().SetDecorateList(ToInt(id), Zoo()._decorateList.Get(ToInt(id)) + 1);
        if (auto store = Scene::Find<ZooDecorateButton>())
            store->Receives(id, from);
        return true;
    });
    if (gone > 0)
        Save();
    // What is left on board needs a free tile, and an empty plane needs none. The answer is true
    // even without room, as the cargo was allowed to be unloaded.
    bool hasRoom = plane.itemList.empty() || GlobalManager::zoomMapCtl().hasIdleTile();
    CaptainOf(plane).Speak(from, hasRoom ? Captain::Unloads : Captain::FindsNoRoom);
    return true;
}

bool ZooCargo::Brings(const std::string& itemId) const {
    auto item = GameModelManager::Instance().GetItemInfoById(itemId);
    return item && item->isZoo;
}
