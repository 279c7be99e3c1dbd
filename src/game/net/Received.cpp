#include "game/net/Received.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameServerData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Saved.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"

namespace {
struct ReceivedInfo {
    std::vector<std::string> orders, mails, codes, offers;
    RECORD(ReceivedInfo, orders, mails, codes, offers);
};

struct ReceivedModel {
    static ReceivedModel& Instance() {
        static ReceivedModel model;
        return model;
    }
    std::vector<std::string>& List(Received::Kind kind) {
        return kind == Received::Orders ? info->orders : kind == Received::Mails ? info->mails : info->codes;
    }
    Saved<Rec<ReceivedInfo>> info{"received", WhenMissing::CreateEmpty, {140, "received", "", WhenAbsent::Clear}};
};
}
static const bool s_model = Models::Add<ReceivedModel>();

bool Received::Has(Kind kind, const std::string& name) { return Holds(ReceivedModel::Instance().List(kind), name); }

bool Received::Note(Kind kind, const std::string& name) {
    if (!AddOnce(ReceivedModel::Instance().List(kind), name))
        return false;
    ReceivedModel::Instance().info.Save();
    Store::Settle();
    return true;
}

// Whose story it is

constexpr const char* kStories = "storyNames";  // a line each: its own, then those of what was given up for it

static std::vector<std::string> NamesHere() { return Split(Store::Text(kStories), '\n'); }

std::string Received::Story() {
    const std::string name = NamesHere().front();
    return name.empty() && CommondInfo::vekUserInfo ? CommondInfo::vekUserInfo->id : name;
}

bool Received::IsFor(const std::string& story) { return story == Story() || (!story.empty() && Holds(NamesHere(), story)); }

std::string Received::Stories() { return Store::Text(kStories); }

std::string Received::StoriesIn(const GameServerData& document) {
    for (const auto& [member, text] : JsonMembers(document.Text()))
        if (member == "playerPrefsInfo")
            for (const auto& [name, value] : JsonMembers(text))
                if (name == kStories)
                    return JsonReader(std::string(value)).ToString();
    return "";
}

void Received::Join(const std::string& names) {
    std::vector<std::string> here = NamesHere();
    here.front() = Story();
    for (const std::string& name : Split(names, '\n'))
        if (!name.empty())
            AddOnce(here, name);
    if (const std::string all = ::Join(here, "\n"); all != Store::Text(kStories)) {
        Store::SetText(kStories, all);
        joined();
    }
}

bool Received::ComesAlong() { return CloudNotes::HasMet() || CloudNotes::IsForgotten(); }

void Received::NoteOffer(const std::string& name) {
    constexpr size_t kRemembered = 60;
    auto& info = ReceivedModel::Instance().info;
    info->offers.push_back(name);
    if (info->offers.size() > kRemembered)
        info->offers.erase(info->offers.begin());
    info.Save();
}

int Received::CountOffer(const std::string& name) {
    return int(std::ranges::count(ReceivedModel::Instance().info->offers, name));
}

// A story without a name takes this account's first.
static const bool s_names = NetManager::signedIn.Add(Heard::First, [] { Received::Join(""); });
