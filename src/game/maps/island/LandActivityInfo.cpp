/*
 * Looks things up in the record of one island's run and changes its lists in place. Bag entries
 * are shared records, so a change made through a found entry is a change to the bag itself.
 */
#include "game/maps/island/LandActivityInfo.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"

// Opened at 1000 with a gameTime of 600, it gives 100 at 1500 and -100 at 1700. With a gameTime of
// 0 the result means nothing, so check that first, as EndsSoon does.
int64_t LandActivityInfo::GetLeftTime() const { return openTime + gameTime - Clock::Now(); }

bool LandActivityInfo::FixItemIsFixed(const std::string& itemId) const { return Holds(fixedfixlist, itemId); }
void LandActivityInfo::AddItemToFixedList(const std::string& itemId) { AddOnce(fixedfixlist, itemId); }
bool LandActivityInfo::BaoZangIsOpen(const std::string& cell) const { return Holds(openbaozanglist, cell); }
void LandActivityInfo::AddToOpenBaoZang(const std::string& cell) { AddOnce(openbaozanglist, cell); }

static Rec<LandBagInfo> InBag(const LandActivityInfo& info, int itemId) {
    return First(info.landBagInfos, [=](const auto& entry) { return entry->itemId == itemId; });
}

int LandActivityInfo::GetBagItemNum(int itemId) const {
    auto entry = InBag(*this, itemId);
    return entry ? entry->itemnum : 0;
}

int LandActivityInfo::GetTotalBagNum() const {
    int total = 0;
    for (const auto& entry : landBagInfos)
        total += entry->itemnum;
    return total;
}

void LandActivityInfo::AddItemToBagInfo(int itemId, int itemNum) {
    auto entry = InBag(*this, itemId);
    if (!entry) {
        entry = std::make_shared<LandBagInfo>();
        entry->itemId = itemId;
        landBagInfos.push_back(entry);
    }
    entry->itemnum += itemNum;
}

void LandActivityInfo::RemoveItemInBagInfo(int itemId, int itemNum) {
    auto entry = InBag(*this, itemId);
    // The amount is taken off within the condition. From 5, taking 3 leaves 2; taking 7 gives -2
    // and the entry goes, so no count below 1 stays.
    if (entry && (entry->itemnum -= itemNum) < 1)
        std::erase(landBagInfos, entry);
}

Rec<LandNpcInfo> LandActivityInfo::GetLandNpcInfo(int npc, const std::string& cell) const {
    return First(landnpcinfos, [&](const auto& info) {
        // The first match wins, so a record without a place hides a later one for this very cell.
        return info->npcid == npc && (info->localpos.empty() || info->localpos == cell);
    });
}

void LandActivityInfo::AddLandNpcInfo(const Rec<LandNpcInfo>& info) { AddOnce(landnpcinfos, info); }
void LandActivityInfo::RemoveLandNpcInfo(const Rec<LandNpcInfo>& info) { std::erase(landnpcinfos, info); }
