/*
 * Tells two JSON objects apart by their members and puts the difference back, working on the texts
 * that JsonMembers cuts out. A changed list of the same length becomes an object with places for
 * names, and JsonChanged takes an object that stands for a list as such changes.
 */
#include "engine/data/JsonChanges.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Strings.h"
#include "engine/data/Json.h"

// A size of 1 means that only the opening brace is there, so no comma goes first. Member names
// come from JsonMembers still escaped and are put back as they are.
static void Put(std::string& object, std::string_view name, std::string_view text) {
    object.append(object.size() == 1 ? "\"" : ",\"").append(name).append("\":").append(text);
}

// Empty when the list must travel whole.
static std::string ElementChanges(std::string_view before, std::string_view now) {
    if (!before.starts_with('[') || !now.starts_with('['))
        return "";
    auto old = JsonMembers(before), elements = JsonMembers(now);
    if (old.size() != elements.size())
        return "";
    // `[1,2,3]` and then `[1,5,3]` give `{"1":5}`.
    std::string changes = "{";
    for (size_t i = 0; i < elements.size(); ++i)
        if (elements[i] != old[i])
            Put(changes, ToText(int(i)), elements[i].second);
    return changes + "}";
}

std::string JsonChanges(std::string_view before, std::string_view now) {
    auto old = JsonMembers(before), members = JsonMembers(now);
    auto sameName = [](const auto& one, const auto& other) { return one.first == other.first; };
    // Their order counts too. Equal objects get past here and give `{}`, which is not the empty
    // answer.
    if (!std::equal(old.begin(), old.end(), members.begin(), members.end(), sameName))
        return "";
    std::string changes = "{";
    for (size_t i = 0; i < members.size(); ++i) {
        if (members[i] == old[i])
            continue;
        std::string elements = ElementChanges(old[i].second, members[i].second);
        Put(changes, members[i].first, elements.empty() ? members[i].second : elements);
    }
    return changes + "}";
}

static void PutChangedList(std::string& object, std::string_view name, std::string_view list, std::string_view changes) {
    auto elements = JsonMembers(list);
    // A negative place turns into a huge size_t, so the same test drops it too.
    for (const auto& [place, text] : JsonMembers(changes))
        if (size_t i = size_t(ToInt(place)); i < elements.size())
            elements[i].second = text;
    Put(object, name, "");
    char before = '[';
    for (const auto& element : elements) {
        object.append(1, before).append(element.second);
        before = ',';
    }
    object.append(elements.empty() ? "[]" : "]");
}

// Members that `before` lacks are dropped. Empty `changes` give the members of `before` again, so
// the caller must notice an empty answer of JsonChanges itself.
std::string JsonChanged(std::string_view before, std::string_view changes) {
    auto members = JsonMembers(changes);
    std::unordered_map<std::string_view, std::string_view> changed(members.begin(), members.end());
    std::string now = "{";
    now.reserve(before.size() + changes.size() + 1);
    for (const auto& [name, text] : JsonMembers(before)) {
        auto change = changed.extract(name);  // each finds one place: what comes out is no longer than both together
        if (!change)
            Put(now, name, text);
        else if (text.starts_with('[') && change.mapped().starts_with('{'))
            PutChangedList(now, name, text, change.mapped());
        else
            Put(now, name, change.mapped());
    }
    now += '}';
    return now;
}
