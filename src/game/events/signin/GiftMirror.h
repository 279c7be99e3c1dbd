#pragma once

#include "engine/core/Object.h"

// The mirror of the daily gifts. It means well: each day it dresses Little Red in other nonsense, and between two looks she
// sees what the last day brings. A stone of its frame shines for each gift.
class GiftMirror : public Component {
public:
    // How many have been taken, the day that the player has now, and whether its gift still waits
    void Show(int taken, int day, bool waits);
    void ClickMirror();
    void ClickRed();
    // She has a gift; the last one she puts on.
    void Rejoice(bool dresses);

private:
    Task Mean();
    bool Promises() const;
    void Dress(int look, bool sudden);
    void Laugh();
    void React(const char* clip);

    int m_day = -1;
    int m_look = -1;  // what is seen now
    bool m_glad = false;
    TaskRef m_meaning;
};
