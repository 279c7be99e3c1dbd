#pragma once

#include <vector>

#include "engine/core/Component.h"

// A row of guesses on the board: who was invited, and what the pot said of them.
class PotRow : public Component {
public:
    enum State { Empty, Invited, Right, Wrong };

    // With the colours that are known to be right; the last row is the one that is being filled.
    void Show(const std::vector<int>& row, const std::vector<int>& right, bool last);
    void Fill(int slot, int colour, State state);
    Sought<Object> SlotAt(int slot) const;
    int ColourAt(int slot) const { return m_colours[size_t(slot)]; }
    // A bubble over the pot shows who was in it.
    static void Reveal(Object& bubble, int colour);

private:
    std::vector<int> m_colours;
    bool m_last = false;
};
