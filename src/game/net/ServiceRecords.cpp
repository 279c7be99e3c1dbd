/*
 * Answers what the game asks of a mail: whether it holds anything to collect, which of its four
 * reward strings to drop, and which language's title and content to show. Each reward string
 * starts with an item id that ends at the first "|". Removal empties the strings in the record
 * itself, so HasRewrd() called afterwards judges only what is left.
 */
#include "game/net/ServiceRecords.h"

#include <map>

#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"

bool EmailRewardInfo::HasRewrd() const {
    return gold != 0 || diamond != 0 || magic_point != 0 || physical_power != 0
           || !(prop1 + prop2 + prop3 + prop4).empty();
}

// "1029|3" gives "1029". Without a "|" the whole string is the id, and an empty string gives an
// empty id.
static std::string ItemOf(const std::string& prop) { return prop.substr(0, prop.find('|')); }

bool EmailRewardInfo::IsIsolaReward(const std::string& prop) {
    return ItemOf(prop) == ToText(ItemIds::kIslandStamina);
}

void EmailRewardInfo::RemoveIsolaReward() { RemoveItems(IsIsolaReward); }

void EmailRewardInfo::RemoveItems(const std::function<bool(const std::string&)>& useless) {
    // Unused slots are passed on too, so the predicate must cope with an empty id.
    for (std::string* prop : {&prop1, &prop2, &prop3, &prop4})
        if (useless(ItemOf(*prop)))
            prop->clear();
}

namespace {
// Where a mail has its texts in one language.
struct InLanguage {
    std::string EmailRewardInfo::*title, EmailRewardInfo::*content;
};
}

static const std::map<std::string, InLanguage> kLanguages{
    {"cn", {&EmailRewardInfo::chinese_title, &EmailRewardInfo::chinese_content}},
    {"ft", {&EmailRewardInfo::zh_hant_title, &EmailRewardInfo::zh_hant_content}},
    {"xby", {&EmailRewardInfo::spanish_title, &EmailRewardInfo::spanish_content}},
    {"fy", {&EmailRewardInfo::french_title, &EmailRewardInfo::french_content}},
    {"dy", {&EmailRewardInfo::german_title, &EmailRewardInfo::german_content}},
    {"yy", {&EmailRewardInfo::italian_title, &EmailRewardInfo::italian_content}},
    {"ry", {&EmailRewardInfo::japanese_title, &EmailRewardInfo::japanese_content}},
    {"hy", {&EmailRewardInfo::korean_title, &EmailRewardInfo::korean_content}},
    {"pty", {&EmailRewardInfo::portuguese_title, &EmailRewardInfo::portuguese_content}}};

static std::string TextOf(const EmailRewardInfo& mail, std::string EmailRewardInfo::*InLanguage::*text,
                          const std::string& otherwise) {
    auto language = kLanguages.find(GameData::Instance().currentLanguage);
    // The inner member pointer picks title or content from the table's entry, the outer one reads
    // that field of the mail. A language without an entry and a translation left empty both fall
    // back to the first text.
    if (language == kLanguages.end() || (mail.*(language->second.*text)).empty())
        return otherwise;
    return mail.*(language->second.*text);
}

std::string EmailRewardInfo::GetTitleByLanguage() const { return TextOf(*this, &InLanguage::title, title); }
std::string EmailRewardInfo::GetContentLanguage() const { return TextOf(*this, &InLanguage::content, content); }
