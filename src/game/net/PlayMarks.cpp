#include "game/net/PlayMarks.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/GameServerData.h"
#include "game/net/CloudNotes.h"

constexpr const char* kPrefix = "saved-";
constexpr const char* kOwn = "sentMark";
constexpr const char* kOwnName = "sentMarkName";

PlayMarks PlayMarks::Here() {
    PlayMarks marks;
    marks.m_lesson = Store::Int64("GuideId");
    for (const std::string& key : Store::Keys())
        if (key.starts_with(kPrefix))
            marks.m_times[key] = Store::Int64(key);
    return marks;
}

PlayMarks PlayMarks::In(const GameServerData& document) {
    PlayMarks marks;
    for (const auto& [member, text] : JsonMembers(document.Text())) {
        if (member != "playerPrefsInfo")
            continue;
        for (const auto& [name, value] : JsonMembers(text)) {
            if (name.starts_with(kPrefix))
                marks.m_times[std::string(name)] = ToInt64(value);
            else if (name == "guideId")
                marks.m_lesson = ToInt64(value);
        }
    }
    return marks;
}

bool PlayMarks::ShareWith(const PlayMarks& other) const {
    return std::ranges::any_of(m_times, [&](const auto& mark) { return other.m_times.contains(mark.first); });
}

bool PlayMarks::HoldOwn(int64_t until) const {
    auto own = m_times.find(Store::Text(kOwnName));
    return until <= (own == m_times.end() ? 0 : own->second);
}

bool PlayMarks::AreOfOwnStory(const GameServerData& document) {
    if (CloudNotes::GoesOnFrom(document.digest))
        return true;
    if (!CloudNotes::IsForgotten() && (!CloudNotes::HasMet() || CloudNotes::HasLeft()))
        return false;
    const PlayMarks here = Here(), there = In(document);
    // Where one of them has none, nothing speaks against it; but neither has a story that began here and has never been saved.
    return here.ShareWith(there) || ((here.m_times.empty() || there.m_times.empty()) && !CloudNotes::HasBegunHere());
}

void PlayMarks::Leave() {
    std::string name = Store::Text(kOwnName);
    if (name.empty() || !Store::Has(name)) {
        name = kPrefix + RandomHex(16);
        Store::SetText(kOwnName, name);
    }
    Store::SetInt(name, std::max(Clock::Now(), Store::Int64(name) + 1));
    Store::SetInt(kOwn, Store::Int64(name));
}

int64_t PlayMarks::Own() { return Store::Int64(kOwn); }

void PlayMarks::RecallOwn() const {
    auto own = m_times.find(Store::Text(kOwnName));
    own == m_times.end() ? Store::Delete(kOwn) : Store::SetInt(kOwn, own->second);
}

void PlayMarks::GiveUp(bool isOwnStory) const {
    const PlayMarks here = Here();
    if (isOwnStory)
        for (const auto& [name, time] : m_times)
            Store::SetInt(name, std::max(time, Store::Int64(name)));
    else if (here.ShareWith(*this))
        for (const auto& [name, time] : here.m_times)
            Store::Delete(name);
}
