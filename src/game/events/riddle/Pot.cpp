/*
 * Keeps the rules of the riddle on lists that belong to the caller. Hide deals the colours and one
 * empty row, Invite fills that row from the left, and Judge compares it with the hidden one and
 * opens the next row with what was right. IsFound reads the row before the last, so the rows must
 * stay in the order in which they were judged.
 */
#include "game/events/riddle/Pot.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"

// The list is a copy that shrinks with each draw, so no entry is drawn twice; a count beyond its
// size gives just what there is.
static std::vector<int> Draw(std::vector<int> from, int count) {
    std::vector<int> drawn;
    for (int i = 0; i < count && !from.empty(); ++i) {
        auto at = from.begin() + Random::Range(0, int(from.size()));
        drawn.push_back(*at);
        from.erase(at);
    }
    return drawn;
}

void Pot::Hide(int row, int others, int colours) {
    std::vector<int> all(size_t(colours), 0);
    std::iota(all.begin(), all.end(), 1);
    // The hidden colours are drawn from the choices, so each can be invited. Hide(3, 2) picks five
    // of the seven and hides three of those; Hide(4, 5) gets only seven choices, and others
    // becomes 3.
    m_run.choices = Draw(all, row + others);
    m_run.hidden = Draw(m_run.choices, row);
    m_run.others = int(m_run.choices.size() - m_run.hidden.size());
    m_run.rows = {std::make_shared<ListInfo>(ListInfo{std::vector<int>(m_run.hidden.size(), 0)})};
}

bool Pot::IsWhole() const {
    auto fits = [this](const Rec<ListInfo>& row) {
        return row && row->list.size() == m_run.hidden.size() && std::ranges::all_of(row->list, [](int colour) { return colour >= 0 && colour <= kColours; });
    };
    // The rows are checked first because IsFull and IsFound index into them. A full row counts as
    // damaged, as nothing could be invited into it.
    if (m_run.hidden.empty() || m_run.rows.empty() || !std::ranges::all_of(m_run.rows, fits) || IsFull())
        return false;
    auto known = [](int colour) { return colour > 0 && colour <= kColours; };
    // Each hidden colour must occur once in the row, and once among the choices until it is found;
    // Judge then takes it out of them.
    for (size_t slot = 0; slot < m_run.hidden.size(); ++slot)
        if (int colour = m_run.hidden[slot]; std::ranges::count(m_run.hidden, colour) != 1
            || std::ranges::count(m_run.choices, colour) != (IsFound(int(slot)) ? 0 : 1))
            return false;
    return std::ranges::all_of(m_run.choices, known);
}

int Pot::FreeSlot() const {
    auto slot = std::ranges::find(Row(), 0);
    return slot == Row().end() ? -1 : int(slot - Row().begin());
}

bool Pot::WasTried(int colour, int slot) const {
    return std::ranges::any_of(m_run.rows, [=](const auto& row) { return row->list[size_t(slot)] == colour; });
}

int Pot::Invite(int colour) {
    int slot = FreeSlot();
    if (slot < 0 || !Holds(m_run.choices, colour) || Holds(Row(), colour) || WasTried(colour, slot))
        return -1;
    m_run.rows.back()->list[size_t(slot)] = colour;
    return slot;
}

// One row back is enough, since found colours are carried on: with 4, 6, 2 hidden, a guess of 4,
// 2, 6 is followed by 4, 0, 0, and slot 0 is found.
bool Pot::IsFound(int slot) const {
    return m_run.rows.size() > 1 && m_run.rows[m_run.rows.size() - 2]->list[size_t(slot)] == m_run.hidden[size_t(slot)];
}

std::vector<int> Pot::Found() const {
    std::vector<int> found = m_run.hidden;
    for (int slot = 0; slot < int(found.size()); ++slot)
        if (!IsFound(slot))
            found[size_t(slot)] = 0;
    return found;
}

int Pot::SendBack(int slot) {
    if (slot < 0 || slot >= int(Row().size()) || IsFull() || IsFound(slot))
        return 0;
    return std::exchange(m_run.rows.back()->list[size_t(slot)], 0);
}

// Needs a full row. Right colours leave the choices, so they can't be invited twice, and wrong
// ones become 0 in the next row. No row is added when everything is right.
std::vector<bool> Pot::Judge() {
    std::vector<int> next = Row();
    std::vector<bool> right;
    for (size_t slot = 0; slot < next.size(); ++slot) {
        right.push_back(next[slot] == m_run.hidden[slot]);
        if (right.back())
            std::erase(m_run.choices, next[slot]);
        else
            next[slot] = 0;
    }
    if (Holds(right, false))
        m_run.rows.push_back(std::make_shared<ListInfo>(ListInfo{next}));
    return right;
}

int Pot::Sweep() {
    // Searches from the back, so the last choice that isn't hidden goes first. Earlier rows keep
    // it; only the current one is cleared of it.
    auto wrong = std::find_if(m_run.choices.rbegin(), m_run.choices.rend(), [this](int colour) { return !Holds(m_run.hidden, colour); });
    if (wrong == m_run.choices.rend())
        return 0;
    // Copied before the erase, which makes the iterator invalid.
    int colour = *wrong;
    std::erase(m_run.choices, colour);
    std::ranges::replace(m_run.rows.back()->list, colour, 0);
    --m_run.others;
    return colour;
}
