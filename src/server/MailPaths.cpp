// Gifts: mails, an older progress that support offers, and gift codes. Each is received once.

#include <algorithm>
#include <cctype>

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "server/Api.h"

namespace {
struct Mail {
    int is_unreceived = 0, userid = 0;
    std::string receive_code;
    std::string title, chinese_title, zh_hant_title, spanish_title, french_title, german_title, italian_title;
    std::string japanese_title, korean_title, portuguese_title;
    std::string content, chinese_content, zh_hant_content, spanish_content, french_content, german_content;
    std::string italian_content, japanese_content, korean_content, portuguese_content;
    std::string btn_text;
    int gold = 0, diamond = 0, magic_point = 0, physical_power = 0;
    std::string scene;  // the offered progress
    std::string prop1, prop2, prop3, prop4;
    double timecount = 0;
    double day = 0;     // designers' own: so many days after the player's first sign-in
    RECORD(Mail, is_unreceived, userid, receive_code, title, chinese_title, zh_hant_title, spanish_title, french_title,
           german_title, italian_title, japanese_title, korean_title, portuguese_title, content, chinese_content,
           zh_hant_content, spanish_content, french_content, german_content, italian_content, japanese_content,
           korean_content, portuguese_content, btn_text, gold, diamond, magic_point, physical_power, scene, prop1,
           prop2, prop3, prop4, timecount, day);
};
}

static bool Has(ApiCall& call, const std::string& code) {
    return call.Sql("SELECT 1 FROM received WHERE user = ? AND code = ?", call.player.id, code).Next();
}

// Mails

static std::vector<Mail> Waiting(ApiCall& call) {
    constexpr double kDay = 86400;
    std::vector<Mail> mails = call.api.List<Mail>("mails.json");
    std::erase_if(mails, [&](const Mail& mail) {
        return call.player.born + mail.day * kDay > double(call.api.Now()) || Has(call, "mail " + mail.receive_code);
    });
    return mails;
}

static Mail OfferedProgress(ApiCall& call) {
    Mail offer;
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
static Mail NextMail(ApiCall& call, const MailAsked& asked) {
    Mail mail;
    if (asked.is_reload_data == 1) {
        mail = OfferedProgress(call);
    } else {
        std::vector<Mail> waiting = Waiting(call);
        auto next = std::ranges::find(waiting, asked.receive_code, &Mail::receive_code);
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
    if (call.Sql("DELETE FROM offers WHERE user = ? AND code = ?", call.player.id, claimed.receive_code).Run())
        return {};
    for (const Mail& mail : Waiting(call))
        if (mail.receive_code == claimed.receive_code &&
            call.api.accounts.Receive(call.player.id, "mail " + mail.receive_code, "", call.api.Now()))
            return {};
    throw Refusal{"no such mail"};
}

// Gift codes

namespace {
struct GiftCode {
    std::string words;
    int gold = 0, diamond = 0, quintessence = 0, physical_power = 0;
    std::string prop1, prop2;
    int64_t expire_time = 0;  // Unix seconds; 0 for never
    RECORD(GiftCode, words, gold, diamond, quintessence, physical_power, prop1, prop2, expire_time);
};
struct Gift {
    int gold = 0, diamond = 0, quintessence = 0, physical_power = 0;
    std::string prop1, prop2;
    std::string words;   // the code as everybody writes it
    RECORD(Gift, gold, diamond, quintessence, physical_power, prop1, prop2, words);
};
struct CodeTyped {
    int userid = 0;
    std::string words;
    std::string asker;   // the device's secret: it hears its answer again, since the first may have been lost
    RECORD(CodeTyped, userid, words, asker);
};
}

// "  spring26 " is "SPRING26".
static std::string Plain(std::string_view typed) {
    std::string words(Trim(typed));
    std::transform(words.begin(), words.end(), words.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return words;
}

// The game shows the language text whose number a refusal names.
static Gift Exchange(ApiCall& call, const CodeTyped& typed) {
    std::string words = Plain(typed.words);
    for (const GiftCode& code : call.api.List<GiftCode>("codes.json")) {
        if (words.empty() || Plain(code.words) != words)
            continue;
        if (code.expire_time != 0 && code.expire_time <= call.api.Now())
            throw Refusal{"90063"};
        if (!call.api.accounts.Receive(call.player.id, "code " + words, typed.asker, call.api.Now()))
            throw Refusal{"90062"};
        return {code.gold, code.diamond, code.quintessence, code.physical_power, code.prop1, code.prop2, words};
    }
    throw Refusal{"90061"};
}

static const ApiPaths s_paths{
    Post("v1/user/getUnreceivedAward", kGame | kPlayer | kLooks, NextMail),
    Post("v1/user/receivedAward", kGame | kPlayer, ClaimMail),
    Post("v1/user/receivedWords", kGame | kPlayer, Exchange),
};
