// What a dialog tells about the items that it shows.

#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxDescDialog.h"
#include "game/ui/DescDialog.h"
#include "game/ui/UITipsManager.h"

namespace {
// Items that a line explains
struct ShortText {
    // Both ends belong to the range, so a single item is written with the same number twice.
    int first, last;
    int text;
    float seconds;
};
}
static const ShortText kShortTexts[] = {
    {50000, 50000, 800847, 2}, {2076, 2076, 8107, 2},     {2101, 2101, 8401, 2},       {2102, 2102, 98400, 2},
    {2091, 2096, 1944, 2},     {12502, 12504, 8284, 2},   {12731, 12732, 8007, 2},     {12003, 12003, 8445, 2.5f},
    {12016, 12016, 8241, 2.5f}, {2728, 2728, 8181, 3},     {9985, 9985, 8176, 2},
};
// Items that everybody knows from the counters, or that explain themselves
static const int kKnown[] = {1959, 2019, ItemIds::kStamina, ItemIds::kCoins, ItemIds::kGems};

static bool In(int id, int first, int last) { return id >= first && id <= last; }

// A zoo item counts only if IsInTujian knows it; its compose chain is not asked for. For any other
// item, either of the two is enough.
static bool HasFamily(const ItemInfo& info) {
    auto& tables = GameModelManager::Instance();
    return tables.IsInTujian(info.itemId) || (!info.isZoo && !tables.GetComposeChain(info.itemId).empty());
}

// Picks one way to explain an item, and the first case that fits ends the search: nothing for
// known items, then a short text, then pages chosen by id or kind, and last the tip with its
// family. A null row or a closing dialog shows nothing.
void BaseDialog::ClickDescPage(const Rec<ItemInfo>& info, Object* item) {
    if (!info || m_closing)
        return;
    const std::string& itemId = info->itemId;
    int id = ToInt(itemId);
    if (Holds(kKnown, id))
        return;
    for (const ShortText& line : kShortTexts)
        if (In(id, line.first, line.last))
            return void(UITipsManager::ShowTextTips(Texts::Of(line.text), line.seconds));
    // A box has a page of its own only in the two scenes named below. Elsewhere, unless an earlier
    // case takes it, it passes over the zoo branch and ends at ShowItemTips.
    bool isBox = In(id, 2141, 2149) || id == ItemIds::kRoyalBox;
    auto describe = [](const char* text) {
        DialogManager::Open<DescDialog>("DialogDec")->UpdateDesc(text, false, Texts::about);
    };
    // Stands before the table lookup, so this item gets the zoo's page even if the table lists it
    // too.
    if (id == 3244) {
        DialogManager::Call("OpenZooHourReward", itemId);
    } else if (ProducerRows::GetHourLimiInfo(id)) {
        DialogManager::Call("OpenLandHourRewardPanel", id);
    } else if (info->kindType == ItemInfo::Chest && !info->isZoo) {
        DialogManager::Open<BoxDescDialog>("DialogBoxDesc")->UpdateDescItem(itemId);
    } else if (id == 2081) {
        describe("241");
    } else if (In(id, 2082, 2084)) {
        describe("261");
    } else if (id == 3410 || id == 3450) {
        DialogManager::Call("OpenStatueDlg", itemId);
    } else if (id == ItemIds::kEnergy) {
        describe("2842");
    } else if (In(id, 12001, 12002)) {
        DialogManager::Call("OpenPetSystemDlg", id == 12001 ? "PetTalentFruitDesc" : "PetExpFruitDesc");
    } else if (In(id, 12011, 12015)) {
        // Turns the item into the number of its panel: 12011 gives 8221, 12015 gives 8225. It is
        // sent only if the call returned an object.
        if (Object* score = DialogManager::Call("OpenPetSystemDlg", "PetScoreShowDesc"))
            score->Send("ShowPanel", id - 12011 + 8221);
    } else if (isBox && (CommondInfo::NameScene == "MainScene" || CommondInfo::NameScene == "ExploreLand_800")) {
        DialogManager::Call("OpenBoxDlg", itemId);
    } else if (!isBox && !HasFamily(*info)) {
        // Only the zoo can tell.
        bool colourBox = info->itemType == "1002" || In(id, 3241, 3243);
        DialogManager::Call(colourBox ? "OpenZooColorBoxDesc" : "OpenZooBoxListPanel", itemId);
    } else {
        ShowItemTips(itemId, item);
    }
}

void BaseDialog::ShowItemTips(const std::string& itemId, Object* item) {
    // The family is checked again here, because boxes come from ClickDescPage without that test
    // and others may call this directly.
    if (Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId); !info || !HasFamily(*info))
        return;
    // A dialog shows one tip at a time, so the previous one goes before the next is made.
    if (ItemTipsObj)
        ItemTipsObj->Destroy();
    ItemTipsObj = Layouts::Create("ItemTips", &At<Object>("view"));
    ItemTipsObj->Send("ShowInDialog", std::pair(itemId, Ref<Object>(item)));
}
