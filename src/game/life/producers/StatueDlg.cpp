#include "game/life/producers/StatueDlg.h"

#include <array>
#include <map>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/StatueModel.h"

COMPONENT(StatueDlg, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenStatueDlg", {
    .layout = "StatueDialog", .pass = [](Object& dialog, const Value& itemId) {
        if (Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId.To<std::string>()))
            dialog.Get<StatueDlg>()->UpdateView(*item);
    }});

namespace {
struct Step {
    std::string itemId;
    int text;
};
}
using Steps = std::array<Step, 3>;

static Steps CowParts{{{"1090", 1210}, {"1110", 1220}, {"1120", 1240}}};
static Steps HenParts{{{"1190", 1210}, {"1220", 1220}, {"1230", 1260}}};
static Steps Cows{{{"1050", 1292}, {"1120", 1240}, {"1060", 1250}}};
static Steps Hens{{{"1150", 1294}, {"1230", 1260}, {"1160", 1270}}};
static Steps Stars{{{"2011", 254}, {"2014", 255}, {"390", 256}}};
static Steps Hedge{{{"3410", 254}, {"3440", 257}, {"4413", 258}}};
static Steps Clay{{{"3450", 254}, {"3480", 257}, {"4813", 258}}};

static const std::map<std::string, Steps>& Known() {
    static const std::map<std::string, Steps> steps{
        {"1120", {{{"1110", 1220}, {"1050", 1240}, {"1060", 1250}}}},
        {"1230", {{{"1220", 1220}, {"1150", 1260}, {"1160", 1270}}}},
        {"1030", Cows}, {"1040", Cows}, {"1050", Cows}, {"1130", Hens}, {"1140", Hens}, {"1150", Hens},
        {"1090", CowParts}, {"1100", CowParts}, {"1110", CowParts}, {"1190", HenParts}, {"1200", HenParts}, {"1210", HenParts},
        {"1220", HenParts},
        {"2011", Stars}, {"2012", Stars}, {"2013", Stars}, {"2014", Stars}, {"3410", Hedge}, {"3450", Clay}};
    return steps;
}

// All others belong to a statue.
static Steps StepsOf(const ItemInfo& item) {
    if (auto known = Known().find(item.itemId); known != Known().end())
        return known->second;
    auto statue = StatueModel::Instance().OfFamily(item.itemType);
    if (!statue)
        return {};
    std::string first = ItemRows::GetItemInfoListByType(item.itemType).front()->itemId;
    return {{{first, 1210}, {statue->preItemId, 1220}, {statue->itemId, 1230}}};
}

void StatueDlg::Explain(const ItemInfo& item) {
    DialogManager::Open<StatueDlg>("StatueDialog")->UpdateView(item);
}

void StatueDlg::UpdateView(const ItemInfo& item) {
    At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item.itemName)));
    FillRow(At<Object>("view/steps"), StepsOf(item), [](Object& card, const Step& step) {
        card.At<Image>("icon").SetPicture(ItemRows::IconOf(step.itemId));
        card.At<Label>("text").SetText(Texts::Of(step.text));
    });
}
