#pragma once

#include <functional>
#include <string>

#include "server/ServiceRecords.h"

// A mail as the game shows it.
struct EmailRewardInfo : MailInfo {
    bool HasRewrd() const;
    static bool IsIsolaReward(const std::string& prop);
    // The island's stamina is no reason to open a mail for who isn't there.
    void RemoveIsolaReward();
    // Nor is what belongs to a part of the game that hasn't come yet.
    void RemoveItems(const std::function<bool(const std::string& itemId)>& isForLater);
    // In the player's language, or else as it was written first.
    std::string GetTitleByLanguage() const;
    std::string GetContentLanguage() const;
};
