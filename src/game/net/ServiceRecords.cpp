#include "game/net/ServiceRecords.h"

#include <map>

#include "game/core/GameData.h"

bool EmailRewardInfo::HasRewrd() const {
    return gold != 0 || diamond != 0 || magic_point != 0 || physical_power != 0
           || !(prop1 + prop2 + prop3 + prop4).empty();
}

bool EmailRewardInfo::IsIsolaReward(const std::string& prop) {
    constexpr const char* kIslandStamina = "2079";
    return prop.substr(0, prop.find('|')) == kIslandStamina;
}

void EmailRewardInfo::RemoveIsolaReward() {
    for (std::string* prop : {&prop1, &prop2, &prop3, &prop4})
        if (IsIsolaReward(*prop))
            prop->clear();
}

using Texts = std::map<std::string, std::string EmailRewardInfo::*>;

static std::string InLanguage(const EmailRewardInfo& mail, const Texts& texts, const std::string& otherwise) {
    auto at = texts.find(GameData::Instance().currentLanguage);
    return at == texts.end() || (mail.*at->second).empty() ? otherwise : mail.*at->second;
}

std::string EmailRewardInfo::GetTitleByLanguage() const {
    static const Texts kTitles{
        {"cn", &EmailRewardInfo::chinese_title},  {"ft", &EmailRewardInfo::zh_hant_title},
        {"xby", &EmailRewardInfo::spanish_title}, {"fy", &EmailRewardInfo::french_title},
        {"dy", &EmailRewardInfo::german_title},   {"yy", &EmailRewardInfo::italian_title},
        {"ry", &EmailRewardInfo::japanese_title}, {"hy", &EmailRewardInfo::korean_title},
        {"pty", &EmailRewardInfo::portuguese_title}};
    return InLanguage(*this, kTitles, title);
}

std::string EmailRewardInfo::GetContentLanguage() const {
    static const Texts kContents{
        {"cn", &EmailRewardInfo::chinese_content},  {"ft", &EmailRewardInfo::zh_hant_content},
        {"xby", &EmailRewardInfo::spanish_content}, {"fy", &EmailRewardInfo::french_content},
        {"dy", &EmailRewardInfo::german_content},   {"yy", &EmailRewardInfo::italian_content},
        {"ry", &EmailRewardInfo::japanese_content}, {"hy", &EmailRewardInfo::korean_content},
        {"pty", &EmailRewardInfo::portuguese_content}};
    return InLanguage(*this, kContents, content);
}
