#include "game/net/Received.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Saved.h"

namespace {
struct ReceivedInfo {
    std::vector<std::string> orders, mails, codes, offers;
    std::string givenUp;  // the account whose orders are still to be noted without their goods
    RECORD(ReceivedInfo, orders, mails, codes, offers, givenUp);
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
static const bool s_model = Models::Add<ReceivedModel>(1);

bool Received::Has(Kind kind, const std::string& name) { return Holds(ReceivedModel::Instance().List(kind), name); }

bool Received::Note(Kind kind, const std::string& name) {
    if (!AddOnce(ReceivedModel::Instance().List(kind), name))
        return false;
    ReceivedModel::Instance().info.Save();
    Store::Settle();
    return true;
}

void Received::GiveUpOrders(const std::string& account) {
    ReceivedModel::Instance().info->givenUp = account;
    ReceivedModel::Instance().info.Save();
}

bool Received::HasGivenUp(const std::string& account) { return ReceivedModel::Instance().info->givenUp == account; }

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

// Older games noted mails in lines, and codes behind the number of the account.
static void TakeOldNotes() {
    for (const std::string& mail : Split(Store::Text("receivedMails"), '\n'))
        if (!mail.empty())
            Received::Note(Received::Mails, mail);
    for (const std::string& gift : Split(Store::Text("receivedGifts"), '\n'))
        if (!gift.empty())
            Received::Note(Received::Codes, gift.substr(gift.find(' ') + 1));
    Store::Delete("receivedMails");
    Store::Delete("receivedGifts");
}

static const bool s_ready = [] {
    Hooks::gameReady.Add(-1, TakeOldNotes);
    return true;
}();
