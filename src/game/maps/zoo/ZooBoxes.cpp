// What is in the chests and wish boxes of the zoo, and what its animals grow up to: told wherever one of them is shown

#include <cstdio>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Touch.h"
#include "engine/widgets/FillRow.h"
#include "game/core/Decimal.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooBoxInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"

static RoleData& Zoo() { return RoleData::Instance(); }
static GameModelManager& Tables() { return GameModelManager::Instance(); }

// An item's row holds the number of its name as text, and Texts turns that number into words. An
// id without a row gives an empty string.
static std::string NameOf(int itemId) {
    auto item = Tables().GetItemInfoById(ToText(itemId));
    return item ? Texts::Of(ToInt(item->itemName)) : "";
}

namespace {
// Explains something of the zoo.
class ZooDescription : public BaseDialog {
public:
    // Pass writes it and each InitUI reads it, so it has to be filled before the panel sets itself
    // up.
    int itemId = 0;
};

class ZooBoxListPanel : public ZooDescription {
public:
    void InitUI() override;

private:
    void AddGroup(int text, const std::vector<int>& items);
    void AddColours(const ZooBoxInfo& box);
};

class ZooColorBoxDesc : public ZooDescription {
public:
    void InitUI() override;
};

class ZooItemInfoPanel : public ZooDescription {
public:
    void InitUI() override;
};
}
COMPONENT(ZooDescription, BaseDialog);
COMPONENT(ZooBoxListPanel, ZooDescription);
COMPONENT(ZooColorBoxDesc, ZooDescription);
COMPONENT(ZooItemInfoPanel, ZooDescription);

static int IdOf(const Value& data) { return ToInt(data.To<std::string>()); }
// The id arrives as text. One function serves all three panels, because the base class holds the
// id for them.
static void Pass(Object& dialog, const Value& data) { PartOf<ZooDescription>(&dialog)->itemId = IdOf(data); }

static const bool s_openers =
    DialogManager::Add("OpenZooBoxListPanel", {
        .layout = "ZooBoxListPanel", .sound = "popup_tabs",
        .choose = [](const Value& data) {
            // One opener serves two pages. The box table is asked first, so an id found in both
            // tables would open the chest page. An id in neither gives an empty name.
            return Tables().ZooBoxInfo().Has(IdOf(data)) ? "ZooBoxListPanel" : Tables().ZooZooInfo().Has(IdOf(data)) ? "ZooItemInfoPanel" : "";
        },
        .pass = Pass}) &&
    DialogManager::Add("OpenZooColorBoxDesc", {.layout = "ZooColorBoxDesc", .sound = "popup_tabs", .pass = Pass});

// Chests

constexpr int kWillowIsland = 9991, kCoralIsland = 9992;

// Two ids stand for several chests: 9991 gives three of 3180, two of 3170 and one of 3190. Any
// other id stands for itself, once.
static std::vector<ItemReawrdInfo> BoxesOf(int itemId) {
    switch (itemId) {
        case kWillowIsland: return {{3180, 3}, {3170, 2}, {3190, 1}};
        case kCoralIsland: return {{3190, 4}, {3180, 3}};
        default: return {{itemId, 1}};
    }
}

// The youngest of a colour, among these families
static std::vector<int> Young(int quality, const std::vector<int>& families) {
    // A family without an animal of this colour is passed over, so the list may be shorter than
    // the families, or empty. It keeps their order.
    std::vector<int> animals;
    for (int family : families)
        if (auto animal = Tables().GetZooZooInfoByQuality(1, quality, family))
            animals.push_back(animal->itemId);
    return animals;
}

void ZooBoxListPanel::InitUI() {
    constexpr int kKnocking = 3211, kGift = 3200, kWillow = 1751, kCoral = 1752;
    // The two islands need a row in this table as well: the page closes without one, and
    // AddColours reads their colours from it.
    auto box = Tables().ZooBoxInfo().Get(itemId);
    if (!box)
        return CloseAction();
    At<Label>("view/caitiao/title").SetText(itemId == kWillowIsland  ? Texts::Of(kWillow)
                                          : itemId == kCoralIsland ? Texts::Of(kCoral)
                                                                   : NameOf(itemId));
    const auto boxes = BoxesOf(itemId);
    Rewards::Show(Owner().Find("view/opens/boxes"), boxes);
    // This holds when BoxesOf gave back the id itself. For 9991 the first chest is 3180, so its
    // chests don't become intangible.
    if (boxes.front().itemId == itemId)  // a tap would explain what this page is about
        At<Object>("view/opens/boxes").Add<Intangible>();
    // 3200 gets a single group with a text of its own, 3211 gets none, and all the others are
    // sorted by colour.
    if (itemId == kGift)
        AddGroup(box->qita, {box->list});
    else if (itemId != kKnocking)
        AddColours(*box);
    // The first child is the pattern that AddGroup copies, so it may go only after the last group
    // has been made.
    Owner().Find("view/list/content")->ChildAt(0)->Destroy();
}

// Who lives in the zoo comes out. A chest in whose colours nobody does waits for the first who will.
void ZooBoxListPanel::AddColours(const ZooBoxInfo& box) {
    // Qualities count from 1, so green is 1 and stands at index 0. A text of 0 means that this box
    // has nothing of that colour.
    const int texts[] = {box.green, box.blue, box.red};
    std::vector<int> families = Zoo().activeAnimalList;
    // The families are held by reference, so each call also sees those that the loop below has
    // added.
    auto young = [&](int quality) { return texts[quality - 1] ? Young(quality, families) : std::vector<int>(); };
    // Families are added one by one, in the order of the levels, until some colour has an animal;
    // from then on the loop changes nothing. A box with only a blue text thus waits for the first
    // family that has a blue one. The list is a copy, so the player's own animals stay as they
    // are.
    for (const auto& level : Tables().ZooLevelInfo())
        if (young(1).empty() && young(2).empty() && young(3).empty())
            families.push_back(level->unlock);
    for (int quality = 1; quality <= 3; ++quality)
        if (auto animals = young(quality); !animals.empty())
            AddGroup(texts[quality - 1], animals);
}

// Each item gets the same share: 3 items show 33.3%, 8 show 12.5%. The list must not be empty, as
// its size is the divisor; AddColours leaves out colours without animals for that reason too.
void ZooBoxListPanel::AddGroup(int text, const std::vector<int>& items) {
    auto list = Owner().Find("view/list/content");
    Object* group = list->ChildAt(0)->Copy(list);
    group->At<Label>("desc").SetText(Texts::Of(text));
    char chance[16];
    std::snprintf(chance, sizeof chance, "%.1f%%", 100 / double(items.size()));
    FillRow(*group->Find("items"), items, [&](Object& cell, int item) {
        AnimalCell::Show(cell, item, 1);
        cell.At<Label>("num").SetText(Decimal(chance));
    });
}

// Wish boxes

void ZooColorBoxDesc::InitUI() {
    struct WishBox { int text, sample; };
    constexpr int kGreen = 3241, kBlue = 3242;
    // Whatever is neither 3241 nor 3242 is treated as the third box.
    WishBox box = itemId == kGreen ? WishBox{286, 4011} : itemId == kBlue ? WishBox{287, 4411} : WishBox{288, 4811};
    At<Label>("view/caitiao/title").SetText(NameOf(itemId));
    At<Image>("view/box").SetPicture(Tables().IconOf(ToText(itemId)));
    // All the sample cells get the same picture; the layout decides how many there are.
    for (Object* sample : Owner().Find("view/samples")->Children())
        sample->Get<Image>()->SetPicture(Tables().IconOf(ToText(box.sample)));
    At<Label>("view/text").SetText(Texts::Of(box.text));
}

// Animals

void ZooItemInfoPanel::InitUI() {
    constexpr int kOfQuality = 1646;
    auto animal = Tables().ZooZooInfo().Get(itemId);
    if (!animal)
        return CloseAction();
    At<Label>("view/name").SetText(NameOf(itemId));
    // The text depends on the quality: 1 leads to text 1647, 2 to 1648. The mark in it is replaced
    // by the text whose number is in AnimalId.
    At<Label>("view/text").SetText(Replace(Texts::Of(kOfQuality + animal->quality), "|Type Name|",
                                         Texts::Of(animal->AnimalId)));
    At<Image>("view/icon").SetPicture(Tables().IconOf(ToText(itemId)));
    FillRow(At<Object>("view/family"), Tables().GetComposeChain(ToText(itemId)), [&](Object& cell, const std::string& id) {
        // The last argument is true for animals with a handbook count above 0, and for the one
        // this page is about even if it has none.
        AnimalCell::Show(cell, ToInt(id), Zoo().GetHandbookInfo(id) > 0 || ToInt(id) == itemId);
        cell.Find("num")->SetActive(false);
    });
}
