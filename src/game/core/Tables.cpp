/*
 * Keeps a list of all living tables, which constructors join and destructors leave, so that
 * ForgetAll reaches each.
 */
#include "game/core/Tables.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"

// Made on first use, so that tables built during static initialisation find it ready.
static std::vector<AnyTable*>& Known() {
    static std::vector<AnyTable*> tables;
    return tables;
}

AnyTable::AnyTable(std::string name) : m_name(std::move(name)) { Known().push_back(this); }

AnyTable::~AnyTable() { std::erase(Known(), this); }

std::string AnyTable::File() const { return ContentFolder() + "/tables/" + m_name + ".csv"; }

const std::vector<AnyTable*>& AnyTable::All() { return Known(); }

static int s_times = 0;
int AnyTable::Times() { return s_times; }

void AnyTable::ForgetAll() {
    // FromTables compares this count with its own and works its value out again when they differ.
    ++s_times;
    for (AnyTable* table : Known())
        table->Forget();
}

void WarnTwice(const std::string& row, const std::string& first) {
    LogWarn("%s stands in %s already", row.c_str(), first.c_str());
}

std::vector<std::string> Listed(const std::string& ids) { return Split(Replace(Replace(ids, "[", ""), "]", ""), ','); }

std::string EntryAt(const std::vector<std::string>& list, int place) {
    // Of three entries, place 7 gives the third and -1 the first. std::clamp needs a list that
    // isn't empty.
    return list.empty() ? "" : list[size_t(std::clamp(place, 0, int(list.size()) - 1))];
}
