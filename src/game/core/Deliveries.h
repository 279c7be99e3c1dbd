#pragma once

#include <vector>

#include "game/core/FeiJiInfo.h"

// What planes still have on board for a map, and where that is kept. Each map on which they land has its own.
class Deliveries {
public:
    // Those of the map that is shown; the main map's where no plane can land.
    static Deliveries& Here();
    static Deliveries& Main();
    static void KeepMain(Deliveries* main) { s_main = main; }
    static void Show(Deliveries* ofTheMap) { s_here = ofTheMap; }

    virtual ~Deliveries() = default;
    virtual std::vector<Rec<FeiJiInfo>>& List() = 0;
    virtual void Save() = 0;
    // Keeps a delivery, once, with all that is on board now. What belongs elsewhere leaves it.
    virtual void Add(const Rec<FeiJiInfo>& info);
    void Remove(const Rec<FeiJiInfo>& info);
    // Animals live in the zoo: from planes elsewhere they go there.
    virtual bool IsTheZoos() const { return false; }

private:
    static inline Deliveries *s_here = nullptr, *s_main = nullptr;
};
