/*
 * Stores what was set aside under the record's own key: an empty list deletes the entry, and a
 * text that can't be read is handed to SaveSlot::SetAside.
 */
#include "game/core/Unseen.h"

#include "engine/data/Store.h"

void Unseen::Read(const Kind& kind, void* list) const {
    if (std::string text = Store::Text(m_key); !text.empty() && !SaveHelp::FromText(text, kind, list, true))
        SaveSlot::SetAside(m_key);
}

void Unseen::Write(const Kind& kind, const void* list, bool isEmpty) const {
    isEmpty ? Store::Delete(m_key) : Store::SetText(m_key, SaveHelp::ToText(kind, list, true));
}

void Unseen::Level(int& level, int last) const {
    constexpr int kMostNew = 50;  // nobody adds more than that: it is damage
    const std::vector<int> before = Kept<int>();
    // With last 20, a reached 25 shows as 20 and 25 is kept; once last is 30, 25 comes back and
    // the entry goes. 71 is more than 50 beyond 20 and isn't kept.
    const int reached = std::max(level, before.empty() ? 0 : before.front());
    const bool isNew = reached > last && reached <= last + kMostNew;
    level = std::clamp(reached, 0, last);
    Keep(isNew ? std::vector{reached} : std::vector<int>());
}

void Unseen::Choice(int& chosen, int usual, bool (*isKnown)(int)) const {
    const std::vector<int> before = Kept<int>();
    // A kept choice returns only while the usual is chosen, so a newer pick by the player wins
    // over it.
    if (chosen == usual && !before.empty())
        chosen = before.front();
    const bool isHere = chosen == usual || isKnown(chosen);
    Keep(isHere ? std::vector<int>() : std::vector{chosen});
    if (!isHere)
        chosen = usual;
}
