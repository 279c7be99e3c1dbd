#include "game/maps/island/IsolaExcelData.h"

#include "engine/core/Strings.h"
#include "game/ui/Rewards.h"

static std::vector<std::string> Pieces(const std::string& text, char at) {
    auto pieces = Split(text, at);
    std::erase(pieces, "");
    return pieces;
}

int LandActivityConfig::GetDressId() const {
    auto parts = Split(rewardTypeC, ';');
    return parts.size() > 1 ? ToInt(parts[1]) : 0;
}

std::vector<ItemReawrdInfo> LandExChangeTaskInfo::GetNeedItems() const { return Rewards::Read(needitems); }
std::vector<ItemReawrdInfo> LandExChangeTaskInfo::GetRewardItems() const { return Rewards::Read(rewarditems); }
std::vector<std::string> ExchangNpcInfo::GetNeedItems() const { return Pieces(needItemId, ','); }
std::vector<std::string> ExchangNpcInfo::GetNeeNums() const { return Pieces(needNum, ','); }
std::vector<std::string> LandFixInfo::GetNeedLocals() const { return Pieces(openneed, ';'); }
