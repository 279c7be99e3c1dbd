/*
 * Fills a dialog with a title and three steps, each a picture with a line of text, for the item it
 * is asked about. PageOf looks for the item in a fixed table and otherwise puts a page together
 * from the statue of its family; UpdateView then draws it. Code that has the item calls Explain,
 * and the named opener does the same from an item id.
 */
#include "game/life/producers/StatueDlg.h"

#include <array>
#include <map>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/StatueModel.h"

COMPONENT(StatueDlg, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenStatueDlg", {
    .layout = "StatueDialog", .pass = [](Object& dialog, const Value& itemId) {
        // An id without an item leaves the dialog as its layout has it.
        if (Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId.To<std::string>()))
            dialog.Get<StatueDlg>()->UpdateView(*item);
    }});

namespace {
struct Step {
    std::string itemId;
    int text;
};
struct Page {
    int title = 0;  // or the item's own name
    std::array<Step, 3> steps = {};
};
}

static const std::map<std::string, Page>& Known() {
    // Items of one chain share a page, but the table is searched by item id and not by family, so
    // each of them needs an entry of its own. "1030" and "1040" both lead to kCows.
    static const Page kCows{1291, {{{ItemIds::cow, 1292}, {ItemIds::cowShed, 1240}, {"1060", 1250}}}};
    static const Page kHens{1293, {{{ItemIds::hen, 1294}, {ItemIds::coop, 1260}, {"1160", 1270}}}};
    static const Page kBarnParts{3280, {{{"1090", 374}, {"1110", 375}, {ItemIds::cowShed, 1220}}}};
    static const Page kCoopParts{3290, {{{"1190", 374}, {"1220", 375}, {ItemIds::coop, 1220}}}};
    static const Page kTreats{2002014, {{{"2011", 254}, {ItemIds::starTreat, 255}, {"390", 256}}}};
    static const std::map<std::string, Page> pages{
        {ItemIds::cowShed, {0, {{{"1110", 1220}, {ItemIds::cow, 1240}, {"1060", 1250}}}}},
        {ItemIds::coop, {0, {{{"1220", 1220}, {ItemIds::hen, 1260}, {"1160", 1270}}}}},
        {"1030", kCows}, {"1040", kCows}, {ItemIds::cow, kCows}, {"1130", kHens}, {"1140", kHens}, {ItemIds::hen, kHens},
        {"1090", kBarnParts}, {"1100", kBarnParts}, {"1110", kBarnParts},
        {"1190", kCoopParts}, {"1200", kCoopParts}, {"1210", kCoopParts}, {"1220", kCoopParts},
        {"2011", kTreats}, {"2012", kTreats}, {"2013", kTreats}, {ItemIds::starTreat, kTreats},
        {"3410", {0, {{{"3410", 254}, {"3440", 257}, {"4413", 258}}}}},
        {"3450", {0, {{{"3450", 254}, {"3480", 257}, {"4813", 258}}}}}};
    return pages;
}

// All others belong to a statue.
static Page PageOf(const ItemInfo& item) {
    if (auto known = Known().find(item.itemId); known != Known().end())
        return known->second;
    auto statue = StatueModel::Instance().OfFamily(item.itemType);
    // A family without a statue gets an empty page: the item's name as title and three steps
    // without an item.
    if (!statue)
        return {};
    // The row shows the first item of the family, then what comes before the statue, then the
    // statue itself.
    std::string first = ItemRows::GetItemInfoListByType(item.itemType).front()->itemId;
    return {0, {{{first, 1210}, {statue->preItemId, 1220}, {statue->itemId, 1230}}}};
}

void StatueDlg::Explain(const ItemInfo& item) {
    DialogManager::Open<StatueDlg>("StatueDialog")->UpdateView(item);
}

void StatueDlg::UpdateView(const ItemInfo& item) {
    const Page page = PageOf(item);
    // A title of 0 falls back to the item's name, which is stored as the number of a text.
    At<Label>("view/caitiao/title").SetText(Texts::Of(page.title ? page.title : ToInt(item.itemName)));
    FillRow(At<Object>("view/steps"), page.steps, [](Object& card, const Step& step) {
        card.At<Image>("icon").SetPicture(ItemRows::IconOf(step.itemId));
        card.At<Label>("text").SetText(Texts::Of(step.text));
    });
}
