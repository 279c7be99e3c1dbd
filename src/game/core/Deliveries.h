#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/Hook.h"

// What planes still have on board for a map, and where that is kept. Each map on which they land has its own.
class Deliveries {
public:
    // Those of the map that is shown; the main map's where no plane can land.
    static Deliveries& Here();
    static Deliveries& Main();
    static void KeepMain(Deliveries* main) { s_main = main; }
    static void Show(Deliveries* ofTheMap) { s_here = ofTheMap; }
    // Whether planes bring such a thing to the map that is shown. Everything else goes where it belongs.
    static bool LandsHere(const std::string& itemId) { return s_here && s_here->Brings(itemId); }
    // What is of use on a map without planes of its own at home: whether there is one for it, and its way there.
    static inline Hook<bool(const std::string& itemId)> belongsElsewhere;
    static inline Hook<void(const std::string& itemId)> sentElsewhere;

    virtual ~Deliveries() = default;
    virtual std::vector<Rec<FeiJiInfo>>& List() = 0;
    virtual void Save() = 0;
    virtual bool Brings(const std::string& itemId) const;
    // Keeps a delivery, once, with all that is on board now. What belongs elsewhere leaves it.
    void Add(const Rec<FeiJiInfo>& info);
    // For who comes later: all of it waits in one plane that hasn't landed yet.
    void Await(const std::string& itemId);
    void Remove(const Rec<FeiJiInfo>& info);
    // The player unloads a plane. What needs no free cell of this map leaves it first: animals live in the zoo. False while
    // nothing may land.
    virtual bool TakeOut(FeiJiInfo& plane, Vec3 from);
    // Whether one may be unloaded by now
    virtual bool MayLand(const FeiJiInfo&) const { return true; }
    // The picture of who flies one of them here, in place of the fox
    virtual std::string PilotOf(const FeiJiInfo&) const { return {}; }
    // What lives in the zoo lands there.
    virtual bool IsTheZoos() const { return false; }

protected:
    // To the map on which it is of use
    void SendElsewhere(const std::string& itemId);

private:
    static inline Deliveries *s_here = nullptr, *s_main = nullptr;
};
