// Gifts: mails, an older progress that support offers, and gift codes. Each is received once.

#include <algorithm>
#include <cctype>

#include "engine/core/Strings.h"
#include "server/Api.h"
#include "server/ServiceRecords.h"

// "2100|3", or "2100" for one
static bool IsGift(const std::string& prop) {
    const auto parts = Split(prop, '|');
    // "2100|3|1" has too many parts, and "2100|0" fails because each part must be above 0. IsInt
    // comes first, so that ToInt sees only numbers.
    return parts.size() <= 2 && std::ranges::all_of(parts, [](const std::string& part) { return IsInt(part) && ToInt(part) > 0; });
}

// Gives the first fault as a sentence, or an empty text when there is none. An empty prop is an
// unused place and passes.
static std::string SlipIn(const std::vector<int>& amounts, const std::vector<std::string>& props) {
    if (std::ranges::any_of(amounts, [](int amount) { return amount < 0; }))
        return "a negative amount is no gift";
    for (const std::string& prop : props)
        if (!prop.empty() && !IsGift(prop))
            return "\"" + prop + "\" is no gift such as \"2100|3\"";
    return "";
}

// The code carries its kind in front, "mail " here and "code " in Exchange, so a mail and a gift
// code may share the same word.
static bool Has(ApiCall& call, const std::string& code) {
    return call.Sql("SELECT 1 FROM received WHERE user = ? AND code = ?", call.player.id, code).Next();
}

// Mails

std::string MailInfo::Slip() const {
    const std::string all = title + content + prop1 + prop2 + prop3 + prop4;
    const std::vector<int> amounts{gold, diamond, magic_point, physical_power};
    if (receive_code.empty())
        return "a mail without a receive_code";
    // Empty means no text, no prop and four zeros. A negative amount isn't zero, so such a mail
    // gets past this and is refused by SlipIn.
    if (all.empty() && std::ranges::count(amounts, 0) == std::ssize(amounts))
        return "an empty mail";
    return SlipIn(amounts, {prop1, prop2, prop3, prop4});
}

static std::vector<MailInfo> Waiting(ApiCall& call) {
    constexpr double kDay = 86400;
    std::vector<MailInfo> mails = call.api.List<MailInfo>("mails.json");
    // Drops what isn't due yet and what the player already has. A mail with day 2 shows up 172800
    // seconds after the player's born time.
    std::erase_if(mails, [&](const MailInfo& mail) {
        return call.player.born + mail.day * kDay > double(call.api.Now()) || Has(call, "mail " + mail.receive_code);
    });
    return mails;
}

static MailInfo OfferedProgress(ApiCall& call) {
    MailInfo offer;
    // Of several offers only the newest is shown. Without one the mail goes back with
    // is_unreceived as it was.
    Query found = call.Sql("SELECT code, document FROM offers WHERE user = ? ORDER BY rowid DESC", call.player.id);
    if (found.Next()) {
        offer.is_unreceived = 1;
        offer.receive_code = found.Text(0);
        offer.scene = found.Text(1);
    }
    return offer;
}

namespace {
struct MailAsked {
    int userid = 0, is_reload_data = 0;
    std::string receive_code;  // of a mail that is of no use now: asks for the one behind it
    RECORD(MailAsked, userid, is_reload_data, receive_code);
};
}
static MailInfo NextMail(ApiCall& call, const MailAsked& asked) {
    MailInfo mail;
    if (asked.is_reload_data == 1) {
        mail = OfferedProgress(call);
    } else {
        std::vector<MailInfo> waiting = Waiting(call);
        auto next = std::ranges::find(waiting, asked.receive_code, &MailInfo::receive_code);
        // With A, B and C waiting, asking with B gives C, and asking with C gives none. A code
        // that isn't waiting, because it is empty or was received meanwhile, starts again at A.
        next = next == waiting.end() ? waiting.begin() : next + 1;
        if (next != waiting.end()) {
            mail = *next;
            mail.is_unreceived = 1;
        }
    }
    mail.userid = call.player.id;
    return mail;
}

namespace {
struct MailClaimed {
    int userid = 0;
    std::string receive_code;
    RECORD(MailClaimed, userid, receive_code);
};
}
static JsonText ClaimMail(ApiCall& call, const MailClaimed& claimed) {
    // Removing the offer is what claims it, so a second try finds no row here and goes on to the
    // mails.
    if (call.Sql("DELETE FROM offers WHERE user = ? AND code = ?", call.player.id, claimed.receive_code).Run())
        return {};
    // Goes through the same selection as NextMail, so that knowing the code of a mail that isn't
    // due yet doesn't help. Receive still has the last word.
    for (const MailInfo& mail : Waiting(call))
        if (mail.receive_code == claimed.receive_code &&
            call.api.accounts.Receive(call.player.id, "mail " + mail.receive_code, "", call.api.Now()))
            return {};
    throw Refusal{"no such mail"};
}

// Gift codes

namespace {
struct CodeTyped {
    int userid = 0;
    std::string words;
    std::string asker;   // the device's secret: it hears its answer again, since the first may have been lost
    RECORD(CodeTyped, userid, words, asker);
};
}

// " spring 26 " is "SPRING26".
static std::string Plain(std::string words) {
    // The functions of cctype are undefined for negative values, which a plain char can have in
    // UTF-8 text. Hence the unsigned char, here and below.
    std::erase_if(words, [](unsigned char c) { return std::isspace(c); });
    std::transform(words.begin(), words.end(), words.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return words;
}

std::string ExchangLiHeBackInfo::Name() const { return Plain(words); }
std::string ExchangLiHeBackInfo::Slip() const { return Name().empty() ? "a code without words" : SlipIn({gold, diamond, quintessence, physical_power}, {prop1, prop2}); }

// The game shows the language text whose number a refusal names.
static ExchangLiHeBackInfo Exchange(ApiCall& call, const CodeTyped& typed) {
    std::string words = Plain(typed.words);
    for (ExchangLiHeBackInfo& code : call.api.List<ExchangLiHeBackInfo>("codes.json")) {
        // Name runs the code in the list through Plain too, so spaces and small letters there make
        // no difference either.
        if (code.Name() != words)
            continue;
        // 0 means that it never expires. A code is over in the very second of its expire_time, and
        // this is checked before Receive, so that an expired one isn't noted as received.
        if (code.expire_time != 0 && code.expire_time <= call.api.Now())
            throw Refusal{"90063"};
        if (!call.api.accounts.Receive(call.player.id, "code " + words, typed.asker, call.api.Now()))
            throw Refusal{"90062"};
        code.words = words;
        return code;
    }
    // Reached only when no code in the list has these words; one that is expired or already
    // received is refused above with its own number.
    throw Refusal{"90061"};
}

// The game is too old for what it gives.
static JsonText TakeBack(ApiCall& call, const CodeTyped& typed) {
    // The key must be built exactly as in Exchange, or what was received there isn't found again.
    call.api.accounts.TakeBack(call.player.id, "code " + Plain(typed.words), typed.asker);
    return {};
}

static const ApiPaths s_paths{
    Post("v1/user/getUnreceivedAward", kGame | kPlayer | kLooks, NextMail),
    Post("v1/user/receivedAward", kGame | kPlayer, ClaimMail),
    Post("v1/user/receivedWords", kGame | kPlayer, Exchange),
    Post("v1/user/returnedWords", kGame | kPlayer, TakeBack),
};
