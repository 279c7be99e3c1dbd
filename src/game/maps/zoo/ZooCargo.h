#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/core/Deliveries.h"

struct Captain;

// Whatever comes to the zoo from elsewhere is a cargo with a key of its own, and is kept until the last of it stands on the
// board: what was earned on other maps, bought, swapped or won. An airship brings each.
//     ZooCargo::Send({3240}, place);      // two in the same second are two
class ZooCargo : public Deliveries {
public:
    static ZooCargo& Instance();

    // Saved when the call ends. Gives its key.
    static std::string Send(std::vector<int> items, Vec3 place, bool isLuck = false);
    // What waits for the next visit sets out, from beside the land.
    static constexpr Vec3 kAside{8, 0, -2};
    static void SendWhatWaits();
    // It still waits there: no finger has taken it elsewhere.
    bool StandsAside(const FeiJiInfo& plane) const;
    // What comes from elsewhere may be unloaded, from this of the zoo's levels on.
    static constexpr int kLandsFrom = 4;
    static bool LandingPlaceIsSwept();

    // "x,y,z$seconds%flag"
    static std::string KeyOf(Vec3 place, int64_t time, bool isLuck);
    static Vec3 PlaceOf(const std::string& key);
    static int64_t TimeOf(const std::string& key);
    // Who flies it, and for how many seconds it has been under way. Planes in a panel are still the zoo's own.
    const Captain& CaptainOf(const FeiJiInfo& plane) const;
    int64_t WaitsFor(const FeiJiInfo& plane) const;

    // As planes see it
    std::vector<Rec<FeiJiInfo>>& List() override;
    void Save() override;
    bool Brings(const std::string& itemId) const override;
    bool IsTheZoos() const override { return true; }
    // Those from elsewhere wait until their landing place has been swept.
    bool MayLand(const FeiJiInfo& plane) const override;
    std::string PilotOf(const FeiJiInfo& plane) const override;
    // Large decorations go into the store, and what is of no use in the zoo to the map where it is.
    bool TakeOut(FeiJiInfo& plane, Vec3 from) override;

private:
    static std::string Keep(std::vector<int> items, Vec3 place, int64_t time, bool isLuck);
    std::string KeyOf(const FeiJiInfo& plane) const;

    std::vector<Rec<FeiJiInfo>> m_planes;
    std::map<const FeiJiInfo*, std::string> m_keys;  // of the cargo that each brings
};
