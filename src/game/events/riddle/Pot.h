#pragma once

#include <vector>

#include "game/core/SharedRecords.h"

// A pot that hides a row of colours, without a screen. Colours are invited into its slots, one after another. When a row is
// full the pot tells who is right: they stay for the rows to come, and the others have to try another slot.
class Pot {
public:
    static constexpr int kColours = 7;
    // Where the run keeps it
    struct Fields {
        int& others;                   // colours that may be invited and aren't hidden
        std::vector<int>& hidden;      // the row, in the order of its slots
        std::vector<int>& choices;     // those that can still be invited
        std::vector<Rec<ListInfo>>& rows;  // the last one is being filled; 0 is an empty slot
    };
    explicit Pot(Fields run) : m_run(run) {}

    void Hide(int row, int others, int colours = kColours);
    // False for a record that is damaged: it couldn't be won.
    bool IsWhole() const;
    const std::vector<int>& Row() const { return m_run.rows.back()->list; }
    // The slot that the next colour goes to, or -1
    int FreeSlot() const;
    bool IsFull() const { return FreeSlot() < 0; }
    // It has stood there before, and was wrong.
    bool WasTried(int colour, int slot) const;
    // Gives the slot; -1 when the colour can't come, or was there before.
    int Invite(int colour);
    // Only who hasn't been judged yet can go again.
    int SendBack(int slot);
    // Of a full row: who is right. The next row begins with them, unless all are.
    std::vector<bool> Judge();
    // A colour that isn't hidden goes for good, wherever it is; 0 when there is none.
    int Sweep();
    // Whether a slot was found in an earlier row
    bool IsFound(int slot) const;
    // The row as far as it is known; 0 for the others
    std::vector<int> Found() const;

private:
    Fields m_run;
};
