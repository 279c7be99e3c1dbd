/*
 * Keeps the list of living slots and moves their records between memory and the store. Save()
 * writes at once, while SaveSoon() only marks the slot and lets one hook before the store's flush
 * write the marked ones. How a record becomes text and back is left to the derived class.
 */
#include "game/core/SaveSlot.h"


#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"

static std::vector<SaveSlot*>& Slots() {
    static std::vector<SaveSlot*> slots;
    return slots;
}

SaveSlot::SaveSlot(std::string key, WhenMissing whenMissing, Place place, CodePlace code)
    : DocumentMember(std::move(place)), m_key(std::move(key)), m_whenMissing(whenMissing), m_code(code) {
    for (const SaveSlot* other : Slots())
        if (other->m_key == m_key)
            Clash("the store's key \"" + m_key + '"', PlaceOf(other->m_code), PlaceOf(m_code));
    Slots().push_back(this);
}

SaveSlot::~SaveSlot() { std::erase(Slots(), this); }

std::vector<SaveSlot*> SaveSlot::All() { return Slots(); }

void SaveSlot::Save() {
    // Cleared first, because Read() calls Save() while it is set, and for a ReadAgain slot the two
    // would call each other without end.
    m_soon = false;
    if (Missing()) {
        if (m_whenMissing == WhenMissing::CreateEmpty)
            Clear();
        else if (m_whenMissing == WhenMissing::ReadAgain)
            Read();
        if (Missing())
            return;
    }
    Store::SetText(m_key, ToStored());
}

void SaveSlot::SaveSoon() {
    [[maybe_unused]] static const bool s_told = [] {
        Store::BeforeFlush([] {
            for (SaveSlot* slot : SaveSlot::All())
                if (slot->m_soon)
                    slot->Save();
        });
        return true;
    }();
    m_soon = true;
}

void SaveSlot::Read() {
    // Changes still waiting are written first, or the older stored text would replace them.
    if (m_soon)
        Save();
    LogInfo("Tag==读取数据%s", m_key.c_str());
    std::string text = Store::Text(m_key);
    if (text.empty())
        return Clear();
    if (FromStored(text))
        return onRead();
    SetAside(m_key);
    Clear();
}

void SaveSlot::SetAside(const std::string& key) {
    LogWarn("the saved \"%s\" can't be read; it is kept aside", key.c_str());
    Store::SetAside(key);
    Store::Delete(key);
}

void SaveSlot::Clear() { StartEmpty(m_whenMissing == WhenMissing::CreateEmpty); }

void SaveSlot::Replaced() {
    onReplaced();
    Save();
}

void SaveSlot::OnAbsent() {
    if (InDocument().whenAbsent == WhenAbsent::Clear)
        OnNeverMet();
}

// The stored text goes too, or the next start would mix it with the new progress.
void SaveSlot::OnNeverMet() {
    Clear();
    // Must come before Replaced(), whose Save() would otherwise read the old text back into an
    // empty ReadAgain slot.
    Store::Delete(m_key);
    Replaced();
}
