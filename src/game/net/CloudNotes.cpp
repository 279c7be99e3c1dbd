/*
 * Keeps, for each account, a saved list of the digests of documents that may be in the cloud,
 * oldest first, each with a flag for play that came after it. Leaves adds a digest at the back,
 * Arrived drops what stands before the one that came through, Refused takes one out, and GoOnFrom
 * starts the list anew. Played sets the flags, and HasPlayedSince reads them. All of this works on
 * one shared record, in which Find only looks for the signed-in account's entry, while Own makes
 * it when it is lacking.
 */
#include "game/net/CloudNotes.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/input/Touch.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Saved.h"
#include "game/net/PlayMarks.h"

namespace {
struct SentDocument {
    std::string digest;
    bool played = false;  // after it was made
    int64_t mark = 0;     // of this device's play in it
    RECORD(SentDocument, digest, played, mark);
};
// The first one is known to have been there, "" if there was none. Those behind it have left and weren't heard of again.
struct AccountNotes {
    int userid = 0;
    int64_t time = 0;
    bool left = false;  // the player has gone on without this account
    std::string look;   // of the progress when they left
    std::vector<SentDocument> documents;
    RECORD(AccountNotes, userid, time, left, look, documents);
};
struct CloudRecord {
    int64_t played = 0;
    int damaged = 0;  // the account whose progress may lack something here, until one is met again
    std::vector<AccountNotes> accounts;
    RECORD(CloudRecord, played, damaged, accounts);
};

struct CloudModel {
    static CloudModel& Instance() {
        static CloudModel model;
        return model;
    }
    static int User() { return CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0; }

    // Null without a record, without an entry for this account, or while its list is empty, so
    // callers may use front() and back() unasked. The pointer leads into the vector and holds only
    // until accounts are added or erased.
    AccountNotes* Find() {
        auto at = info ? std::ranges::find(info->accounts, User(), &AccountNotes::userid) : std::vector<AccountNotes>::iterator();
        // info is tested first: without a record `at` belongs to no vector and can't be compared
        // with end().
        return info && at != info->accounts.end() && !at->documents.empty() ? &*at : nullptr;
    }
    AccountNotes& Own() {
        if (!info)
            info = std::make_shared<CloudRecord>();
        info->damaged = 0;
        // This comes before Find, since erasing shifts the entries and would leave its pointer
        // astray.
        std::erase_if(info->accounts, [](const AccountNotes& notes) { return notes.documents.empty(); });
        if (AccountNotes* notes = Find())
            return *notes;
        // The new entry has no documents yet: the caller fills it, or the next call sweeps it
        // away.
        return info->accounts.emplace_back(AccountNotes{User()});
    }

    // Can be null: readers test it, and Played, Own and Forget make the record.
    Saved<Rec<CloudRecord>> info{"cloudNotes", WhenMissing::Skip, {}};
    int plays = 0;  // frames of this run in which somebody played
};
}
static const bool s_model = Models::Add<CloudModel>();

void CloudNotes::Played() {
    constexpr int64_t kOften = 60;
    CloudModel& model = CloudModel::Instance();
    ++model.plays;
    if (!model.info)
        model.info = std::make_shared<CloudRecord>();
    CloudRecord& info = *model.info;
    // This runs in every frame of touch, so it saves only when the stored time is 60 seconds old,
    // the clock has gone back, or a flag below turns. Rested can lag behind by as much.
    bool isNews = Clock::Now() - info.played >= kOften || Clock::Now() < info.played;
    for (AccountNotes& notes : info.accounts) {
        // exchange gives the old value, so a flag is news once, when it turns. While nobody is
        // signed in, no account is marked as left.
        if (CloudModel::User() && notes.userid != CloudModel::User())
            isNews |= !std::exchange(notes.left, true);
        if (!notes.documents.empty())
            isNews |= !std::exchange(notes.documents.back().played, true);
    }
    if (!isNews)
        return;
    info.played = Clock::Now();
    model.info.Save();
}

int64_t CloudNotes::Rested() {
    const auto& info = CloudModel::Instance().info;
    return info && info->played ? Clock::Since(int64_t(info->played)) : -1;
}

bool CloudNotes::HasPlayed() { return HasPlayedSince(""); }

bool CloudNotes::HasPlayedSince(const std::string& held) {
    const AccountNotes* notes = CloudModel::Instance().Find();
    if (!notes)
        return true;
    // The search begins with `held` itself, whose flag tells of play after it was made; an unknown
    // digest begins at the front. If A is played and B behind it isn't, A gives true and B false.
    auto since = std::ranges::find(notes->documents, held, &SentDocument::digest);
    return std::any_of(since == notes->documents.end() ? notes->documents.begin() : since, notes->documents.end(),
                       [](const SentDocument& document) { return document.played; });
}

// What a finger does in this frame may still be to come.
int CloudNotes::Moment() { return CloudModel::Instance().plays - (Touches::Count() > 0); }

void CloudNotes::Leaves(const std::string& digest, int moment) {
    CloudModel& model = CloudModel::Instance();
    auto& documents = model.Own().documents;
    // "" stands for the empty cloud before a first document. Its true keeps HasPlayed true until
    // that document arrives.
    if (documents.empty())
        documents.push_back({"", true});
    if (documents.back().digest == digest)
        return;
    // With a finger down Moment gives one less than plays, say 9 for 10, so the document counts as
    // played on at once. Without one, 10 meets 10 and the flag waits for Played.
    documents.push_back({digest, model.plays != moment, PlayMarks::Own()});
    model.info.Save();
}

void CloudNotes::Arrived(const std::string& digest, int64_t time) {
    CloudModel& model = CloudModel::Instance();
    AccountNotes& notes = model.Own();
    auto at = std::ranges::find(notes.documents, digest, &SentDocument::digest);
    if (at == notes.documents.end())
        return;
    // When B arrives of A, B and C, then B and C stay: B is now the known one, and C may still
    // come.
    notes.documents.erase(notes.documents.begin(), at);
    notes.time = time;
    model.info.Save();
}

void CloudNotes::Refused(const std::string& digest) {
    CloudModel& model = CloudModel::Instance();
    auto& documents = model.Own().documents;
    auto at = std::ranges::find(documents, digest, &SentDocument::digest);
    if (at == documents.end() || at == documents.begin())
        return;
    // Play after the refused document now counts after the one before it, or it would be lost: A
    // false, B true becomes A true.
    std::prev(at)->played |= at->played;
    documents.erase(at);
    model.info.Save();
}

bool CloudNotes::AreFull() {
    constexpr size_t kMost = 8;
    const AccountNotes* notes = CloudModel::Instance().Find();
    // The front counts too, so eight means one known document and seven unheard ones.
    return notes && notes->documents.size() >= kMost;
}

// Needs two documents at least, as there are when AreFull holds: at(1) throws otherwise.
void CloudNotes::ForgetOldest() { Refused(std::string(Known().at(1))); }

void CloudNotes::GoOnFrom(const std::string& digest, int64_t time, bool played) {
    CloudModel& model = CloudModel::Instance();
    AccountNotes& notes = model.Own();
    notes.documents = {{digest, played, played ? 0 : PlayMarks::Own()}};
    notes.time = time;
    notes.left = false;
    notes.look.clear();
    model.info.Save();
}

void CloudNotes::ForgetOthers() {
    CloudModel& model = CloudModel::Instance();
    if (model.info && std::erase_if(model.info->accounts, [](const AccountNotes& notes) { return notes.userid != CloudModel::User(); }) > 0)
        model.info.Save();
}

std::vector<std::string> CloudNotes::Known() {
    const AccountNotes* notes = CloudModel::Instance().Find();
    if (!notes)
        return {""};
    std::vector<std::string> known;
    for (const SentDocument& document : notes->documents)
        known.push_back(document.digest);
    return known;
}

bool CloudNotes::GoesOnFrom(const std::string& digest) { return !digest.empty() && Holds(Known(), digest); }

bool CloudNotes::HasLeft() {
    const AccountNotes* notes = CloudModel::Instance().Find();
    return notes && notes->left;
}

bool CloudNotes::HasMet() { return CloudModel::Instance().Find(); }

bool CloudNotes::HasBegunHere() { return HasMet() && Known().front().empty(); }

std::string CloudNotes::LookOf(const PlayInfo& player) {
    std::string look;
    // The spaces keep 1 and 23 from looking like 12 and 3. Leave stores this text, so with another
    // order the stored looks would no longer match.
    for (int number : {player.playerLevel, player.curExp, player.zuanShi, player.gold, int(player.openMapTypeList.size())})
        look += ToText(number) + " ";
    return look;
}

void CloudNotes::Leave() {
    CloudModel& model = CloudModel::Instance();
    if (AccountNotes* notes = model.Find()) {
        notes->look = LookOf(*GameData::Instance().playInfo);
        model.info.Save();
    }
}

bool CloudNotes::LooksAsLeft() {
    const auto& info = CloudModel::Instance().info;
    // Any account may match, not just the signed-in one. An entry without a logout has an empty
    // look, which LookOf never gives.
    return info && std::ranges::count(info->accounts, LookOf(*GameData::Instance().playInfo), &AccountNotes::look) > 0;
}

int64_t CloudNotes::MarkOf(const std::string& held) {
    const AccountNotes* notes = CloudModel::Instance().Find();
    if (!notes)
        return 0;
    auto at = std::ranges::find(notes->documents, held, &SentDocument::digest);
    return (at == notes->documents.end() ? notes->documents.front() : *at).mark;
}

int64_t CloudNotes::Time() {
    const AccountNotes* notes = CloudModel::Instance().Find();
    return notes ? notes->time : 0;
}

void CloudNotes::Forget() {
    CloudModel& model = CloudModel::Instance();
    if (!model.info)
        model.info = std::make_shared<CloudRecord>();
    // The first damaged account stays noted, even if this is called again under another one.
    if (!model.info->damaged)
        model.info->damaged = CloudModel::User();
    model.info->accounts.clear();
    model.info.Save();
}

bool CloudNotes::IsForgotten() {
    const auto& info = CloudModel::Instance().info;
    // 0 means no damage, but also nobody signed in: without the middle test the two would match.
    return info && info->damaged && info->damaged == CloudModel::User();
}
