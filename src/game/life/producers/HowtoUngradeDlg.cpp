/*
 * Fills a dialog about one statue with its name, a line of text, the figure that speaks it, and
 * the items that give the statue experience. Explain is the way in: it opens the dialog and passes
 * the statue on to SetItem.
 */
#include "game/life/producers/HowtoUngradeDlg.h"

#include <map>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/StatueModel.h"

COMPONENT(HowtoUngradeDlg, BaseDialog);

// Whose statue it is
static const char* FriendOf(const std::string& statueId) {
    static const std::map<std::string, const char*> kFriends{
        {"390", "xiaohongmao2"}, {"490", "lh1"}, {"590", "lh_bxgz"}, {"690", "npc_juju"}, {"800", "meirenyu"},
        {"810", "lh_xfx"}, {"861", "lh_hui"}, {"862", "Lh_smr"}, {"863", "huamulan2"}, {"864", "tiane"},
        {"865", "bingxuenvwang"}, {"866", "qingwawangzi"}, {"867", "lh_pinuocao"}, {"868", "lh_hyj"}};
    auto found = kFriends.find(statueId);
    // A statue that isn't in the table gets the fairy, so a new one works without an entry.
    return found == kFriends.end() ? "fairy" : found->second;
}

void HowtoUngradeDlg::Explain(const std::string& statueId, Place place) {
    DialogManager::Open<HowtoUngradeDlg>("HowtoUpgrade")->SetItem(statueId, place);
}

static bool HasAllStars(const std::string& statueId) {
    return StatueModel::Instance().GetStateInfoByType(statueId)->curStar >= StatueStateInfo::kMostStars;
}

void HowtoUngradeDlg::SetItem(const std::string& statueId, Place place) {
    Rec<ItemInfo> statue = ItemRows::GetItemInfoById(statueId);
    At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(statue->itemName)));
    // The place is itself the id of a text, so asking on the map shows text 1012. A statue with
    // all its stars shows 1295 wherever the player asks, so any new Place must have the number of
    // an existing text.
    At<Label>("view/des").SetText(Texts::Of(HasAllStars(statueId) ? kAllStarsShine : place));
    At<Figure>("view/teller").SetData(FriendOf(statueId));
    At<Figure>("view/teller").Play(0, "stand2", true);
    auto food = ItemRows::GetItemInfoListByType(statue->itemType);
    // Items of the statue's type that give no experience, or are marked isZoo, are no food. They
    // must go before the row is filled, because the last entry and the line breaks below are
    // worked out from what remains.
    std::erase_if(food, [](const auto& item) { return item->eatExp == 0 || item->isZoo == 1; });
    FillRow(At<Object>("view/content"), food, [&](Object& entry, const auto& item, int i) {
        constexpr int kInLine = 4;
        entry.At<Image>("Image").SetPicture(ItemRows::IconOf(item->itemId));
        entry.At<Label>("exp").SetText("+" + ToText(item->eatExp));
        // Shown only where another entry follows in the same line of four: with six items, entries
        // 0, 1, 2 and 4 have it, while 3 and 5 don't.
        entry.Find("jt")->SetActive(item != food.back() && i % kInLine != kInLine - 1);
    });
}
