/*
 * Works out which prize an island gives, how much of its book is filled, and hands the prize over.
 * The constructor reads the island's row and the player's state afresh; Offer and Give both build
 * such a snapshot and go on only when IsWon holds. A royal box comes before a look, and a look
 * before an avatar or frame, in the constructor as in Give.
 */
#include "game/maps/island/IslandPrize.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/AoxianDecorate.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

// The first column wins when both are filled. For "12;305,2" the head is "12"; what follows the
// semicolon is left to BoxesOf.
std::string IslandPrize::HeadOf(const LandActivityConfig& row) {
    return Split(row.rewardTypeB.empty() ? row.rewardTypeC : row.rewardTypeB, ';')[0];
}

std::string IslandPrize::PictureOfHead(const std::string& head) {
    return IsInt(head) ? HeadModel::PrizePicture(ToInt(head)) : "UIIcon/" + head;
}

// The visit on which a box is to be won
static Rec<LandActivityInfo> BoxVisit(int island) {
    auto visit = Data().Island();
    return visit && visit->activityId == island && visit->hadPrize ? visit : nullptr;
}

IslandPrize::IslandPrize(int island) {
    // Without a row the defaults stay: owned, nothing to find, so never won.
    auto row = IslandRows::GetLandActivityConfig(island);
    if (!row)
        return;
    const auto book = IslandFinds::GetTuJianList(island);
    all = int(book.size());
    found = IslandFinds::GetTuJianComplete(book);
    if (auto visit = BoxVisit(island)) {
        const auto& met = Data().isolaStateInfo->tempActivityItemList;
        // Counts anew from this visit's finds, since the number above includes what was found
        // before. With 7 of 9, Percent gives 77, rounded down.
        found = int(std::ranges::count_if(book, [&](const auto& entry) { return Holds(met, ToInt(entry->itemId)); }));
        picture = ItemRows::IconOf(ItemIds::royalBox);
        isOwned = visit->boxIsTaken;
        dialog = "LandBoxPanel";
    } else if (!row->rewardTypeA.empty()) {
        picture = "UIIcon/" + row->rewardTypeA;
        isOwned = Player().GetAoxianIsGet(row->rewardTypeA) == 1;
        dialog = "IsolaDecorate";
    } else if (!HeadOf(*row).empty()) {
        picture = PictureOfHead(HeadOf(*row));
        isOwned = HeadModel::Instance().ActivityHeadIsGet(row->rewardTypeB, row->rewardTypeC);
        // The first column leads to the frame dialog with boxes; otherwise a dress decides between
        // the other two.
        dialog = row->rewardTypeB.empty() ? row->GetDressId() ? "LandDressPanel" : "LandHeadPanel" : "IsolaHeadUnlock";
    }
}

// Boxes for the zoo that come with it
ItemReawrdInfo IslandPrize::BoxesOf(const LandActivityConfig& row) {
    auto parts = Split(row.rewardTypeB, ';');
    // "12;305,2" gives two of item 305 and "12;305" gives one. A bare "12" falls back to item 0,
    // which Give skips.
    auto box = Split(parts.size() > 1 ? parts[1] : "0,0", ',');
    return {ToInt(box[0]), box.size() > 1 ? ToInt(box[1]) : 1};
}

int IslandPrize::SightOf(const std::string& look) {
    auto row = AoxianDecorate::GetAoxianInfoByImg(look);
    return row ? ToInt(row->type) : 0;
}

static void GiveLook(const std::string& path) {
    auto look = std::make_shared<AoxianDecorateInfo>();
    look->path = path;
    look->type = ToText(IslandPrize::SightOf(path));
    look->isGet = 1;
    Player().AddAoxianItem(look);
}

void IslandPrize::Give(int island) {
    auto row = IslandRows::GetLandActivityConfig(island);
    // IsWon is false once the prize is owned, so a second call gives nothing.
    if (!row || !IslandPrize(island).IsWon())
        return;
    if (auto visit = BoxVisit(island)) {
        // Marked and saved before the grant, so that the box counts as taken from here on.
        visit->boxIsTaken = true;
        Data().SaveIsolaStateInfo();
        Rewards::Grant({{ItemIds::kRoyalBox, 1}});
        return;
    }
    if (!row->rewardTypeA.empty())
        return GiveLook(row->rewardTypeA);
    // No return here: a dress comes together with the head below.
    if (int dress = row->GetDressId())
        Wardrobe::Add(dress);
    if (ItemReawrdInfo boxes = BoxesOf(*row); boxes.itemId)
        Rewards::Grant({boxes});
    std::string head = HeadOf(*row);
    IsInt(head) ? HeadModel::Instance().AddHeadKuangToList(ToInt(head)) : HeadModel::Instance().AddInfoToList(head);
}

void IslandPrize::Offer() {
    auto island = Data().Island();
    if (!island || !IslandPrize(island->activityId).IsWon())
        return;
    PopupQueue::OpenDiaogByName("IslandPrize", IslandPopups::Complete, [island]() -> Object* {
        // Built again when its turn in the queue comes, because the prize may have been taken
        // meanwhile; then no dialog opens.
        IslandPrize prize(island->activityId);
        return prize.isOwned ? nullptr : DialogManager::Open(prize.dialog);
    });
}

static const bool s_look = AoxianDecorate::islandsLook.Add([] {
    // Off the islands, or without a row, there is no look to add.
    auto row = IslandRows::GetLandActivityConfig(Data().IslandId());
    return row ? row->rewardTypeA : "";
});
