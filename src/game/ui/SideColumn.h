#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/EventManager.h"

// The buttons on one side of a map's display, calm however many there are. They hang in rows, by what they are about. The
// first one of each row gets a place, then the second ones, until all places are taken. The others lie in a drawer: a tap
// on its handle shows them, the next tap puts them away, also one on the other side's handle. Whoever looks for one of those
// finds it at the handle. What players tap every day has a place of its own, called "dingdan place" after its button: nothing
// else lies there once that has come.
class SideColumn : public Component {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    // Gives every button its place. While one plays they slide there, and those that are new come in with a hop.
    void Settle(bool whilePlaying, const std::vector<Object*>& fresh = {});
    // The handle has a red dot when a button inside has one, and is as pressing as the most pressing of them.
    void ShowWaiting();
    void Toggle();
    bool IsOpen() const { return m_open; }
    // Lays out the drawer at once if it holds the button, which somebody is about to point at.
    void Reveal(const Object* button);
    // The most important first
    struct Shares {
        std::vector<Object*> placed, folded;
        std::vector<Object*> places;  // of those that have one
    };
    Shares Share() const;

    std::string rows;  // their paths in the display, the most important first
    int lines = 5;     // of the drawer; it grows sideways, and has more only where its buttons would become small

private:
    Vec2 DrawerRoom() const;
    void LayFolded(const std::vector<Object*>& folded, bool slides);
    void TapPutsAway(Object* button);
    void PutAway();
    void PutOthersAway();
    void OnMapMoves(const EventData&);

    bool m_open = false;
    Ref<Object> m_places = Child("places"), m_handle = Child("handle"), m_drawer = Child("drawer"), m_shade = Child("shade");
};
