#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/world/Grid.h"

// A street: its houses as they stand by now, the marks on those that don't, and what lights up when all are home. Under it
// its layout has "partN", and "statue" in the first two streets, each with its looks "open" and "unopen"; "done" is for a
// whole street only.
class FairytownPartItem : public Component {
public:
    void OnCreate() override;
    void InitArea();
    void UpdatePart();
    // Somebody taps a mark on what can be built.
    void ShowBuildAction(int partId);
    // Leads to what can be built here, or else tells how the next one comes home.
    void GoOn() const;

    Cell Middle() const { return Cell::Of(cell); }
    Vec3 PlaceOf(int partId) const { return Thing(partId)->Position(); }
    // What stands nearer is drawn over what stands behind it.
    static void Sort(Object& thing);

    int areaId = 0;
    std::string cell, ground;
    std::string tone;  // the colour of its feasts

private:
    Sought<Object> Thing(int partId) const;
    void InitPart(int partId);
    void ShowDone(bool lightsUp);
    Task Build(int partId);
};
