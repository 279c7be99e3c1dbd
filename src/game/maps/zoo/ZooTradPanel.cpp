/*
 * Runs the dialog in which a grown animal is swapped for a young one of the next quality.
 * TradViewInit rebuilds both lists: Tradable picks the candidates, and those found in the bag or
 * on the board become cells. Touching one sets ChooseItemId and refills the other list from
 * OfferedFor; touching an offer sets ReceiveItemId, which enables the trade button. A trade takes
 * the old animal before it gives the new one, then starts over from TradViewInit.
 */
#include "engine/anim/Figure.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/GameModelManager.h"
#include "game/core/MyEnum.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/land/ItemInfoBar.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/UITipsManager.h"

static RoleData& Zoo() { return RoleData::Instance(); }

constexpr int kHedgeAnimal = 3440, kClayAnimal = 3480;

namespace {
// Takes a grown animal, from the bag or else from the board, and gives a young one of the next colour.
class ZooTradPanel : public BasePanel {
public:
    void InitUI() override { TradViewInit(); }
    void ChooseOrder(int order);
    void OnClickedTradBtn();

private:
    void TradViewInit();
    void ReceiveViewInit();
    void ShowChoice();
    void AddAnimal(const char* list, int itemId, int count, std::function<void()> choose);
    void ShowWhatCouldBe();
    bool ShowShelf(const std::vector<int>& given);
    void Welcome(bool nothingToGive);
    void Say(bool isJack, int text);

    // 0 stands for nothing chosen. ReceiveItemId goes back to 0 whenever ReceiveViewInit refills
    // the offers, so it can't belong to an animal chosen before.
    int ChooseItemId = 0, ReceiveItemId = 0;
};
}
COMPONENT(ZooTradPanel, BasePanel, ChooseOrder, OnClickedTradBtn);

static const bool s_opener = DialogManager::Add("ZooTradPanel", {
    .layout = "ZooTradPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// Animals

// Those of hedge and of clay count as one that is grown.
static Rec<ZooZooInfo> RowOf(int itemId) {
    // The two special ids are counted, taken and named under their own numbers, but their quality
    // and offers are read from these rows: 3440 is looked up as 4015 and 3480 as 4416.
    constexpr int kGreen = 4015, kBlue = 4416;
    return GameModelManager::Instance().ZooZooInfo().Get(itemId == kHedgeAnimal ? kGreen : itemId == kClayAnimal ? kBlue : itemId);
}

static bool Fits(int quality) {
    constexpr int kAll = 0;
    // Quality 3 passes under no order, so it is never listed as something to give. With order 2,
    // quality 1 fails and 2 passes.
    return (quality == 1 || quality == 2) && (Zoo()._tradOrderType == kAll || Zoo()._tradOrderType == quality);
}

static std::vector<int> Tradable() {
    std::vector<int> animals;
    for (int itemId : {kHedgeAnimal, kClayAnimal})
        if (auto row = RowOf(itemId); row && Fits(row->quality))
            animals.push_back(itemId);
    const auto& rows = GameModelManager::Instance().GetZooInfoList();
    // An animal is listed if the next row has another type or there is no next row, so rows of one
    // type must lie together with the grown one last. For types 7, 7, 7, 8 the third and fourth
    // rows are taken.
    for (size_t i = 0; i < rows.size(); ++i)
        if ((i + 1 == rows.size() || rows[i + 1]->type != rows[i]->type) && Fits(rows[i]->quality))
            animals.push_back(rows[i]->itemId);
    return animals;
}

static std::vector<int> OfferedFor(int itemId) {
    constexpr int kYoung = 3;
    std::vector<int> animals, types;
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    // _level is an index here and its own row counts too: at _level 2 the rows 0, 1 and 2 give
    // their types. The size check covers a level past the end of the table.
    for (size_t i = 0; i < levels.size() && int(i) <= Zoo()._level; ++i)
        types.push_back(levels[i]->unlock);
    auto given = RowOf(itemId);
    // Without a row for the given id the result is empty. For an animal of quality 1 these are the
    // ones of quality 2 at level 3 whose type is unlocked.
    for (const auto& row : GameModelManager::Instance().GetZooInfoList())
        if (given && row->quality == given->quality + 1 && row->level == kYoung && Holds(types, row->type))
            animals.push_back(row->itemId);
    return animals;
}

// The first of a family moves into its house. What becomes of the others is told when they are touched.
static const bool s_hint = ItemInfoBar::awaited.Add(MapKind::Other, [](const BaseItem& animal) {
    constexpr int kForARarerColour = 95598;
    const auto house = GameModelManager::Instance().GetZooRoomConfig(animal.Info()->itemId);
    // The house is tested first because its itemId is used right after. An animal for which the
    // panel would have no offer gets no hint.
    const bool isTraded = house && Zoo().GetZooRoomInfo(house->itemId) && Zoo().ShownLevel() >= MyEnum::LUCKTRADLEVEL &&
                          !OfferedFor(ToInt(animal.Info()->itemId)).empty();
    return isTraded ? Texts::Of(kForARarerColour) : "";
});

static bool TakeAway(int itemId) {
    // The bag goes first, so an animal on the board stays there as long as the bag can give one.
    // False means that neither had one.
    if (Zoo().TakeFromBag(itemId))
        return true;
    auto standing = ZoomItemCreateCtl::OnOpenLand(itemId);
    if (standing.empty())
        return false;
    standing.front()->Send("DestroyItem");
    return true;
}

static std::string NameOf(int itemId) {
    constexpr int kNames[] = {1279, 1281, 1285}, kAnyGreen = 13440, kAnyBlue = 13480;
    auto row = RowOf(itemId);
    if (!row)
        return "";
    if (itemId == kHedgeAnimal || itemId == kClayAnimal)
        return Texts::Of(itemId == kHedgeAnimal ? kAnyGreen : kAnyBlue);
    // Quality 1, 2 or 3 picks the first, second or third text; clamp keeps other values inside the
    // array, so 0 reads 1279 and 5 reads 1285.
    return Replace(Texts::Of(kNames[std::clamp(row->quality, 1, 3) - 1]), "|param1|", Texts::Of(row->AnimalId));
}

// The two lists

static void Mark(Object* chosen) {
    for (Object* cell : chosen->Parent()->Children())
        cell->Find("check")->SetActive(cell == chosen);
}

// Without choose the cell is just for show and can't be pressed. With it, a press marks the cell
// and then runs choose, which may rebuild the other list but not the one this cell is in.
void ZooTradPanel::AddAnimal(const char* list, int itemId, int count, std::function<void()> choose) {
    Object* cell = Owner().Find("view/animal")->Copy(At<ScrollView>(list).Content());
    cell->SetActive(true);
    AnimalCell::Show(*cell, itemId, count);
    if (!choose)
        return cell->Get<Button>()->SetInteractive(false);
    AnimalCell::ShowPlate(*cell, RowOf(itemId)->itemId);
    cell->Get<Button>()->clicked.Listen(this, [cell, choose = std::move(choose)] {
        Sounds::Play("button_click");
        Mark(cell);
        choose();
    });
}

// What one could get for any of them. False when there is nothing.
bool ZooTradPanel::ShowShelf(const std::vector<int>& given) {
    std::vector<int> offered;
    for (int itemId : given)
        for (int other : OfferedFor(itemId))
            AddOnce(offered, other);
    for (int itemId : offered)
        AddAnimal("view/receive/list", itemId, 0, {});
    return !offered.empty();
}

// One that isn't there yet is but a shape.
void ZooTradPanel::ShowWhatCouldBe() {
    constexpr int kComeBack = 95582, kEmptyShelf = 95588;
    auto wanted = Tradable();
    std::erase_if(wanted, [](int itemId) { return itemId != kHedgeAnimal && itemId != kClayAnimal && !Zoo().GetItemIsActive(ToText(itemId)); });
    for (int itemId : wanted)
        AddAnimal("view/give/list", itemId, 0, {});
    bool any = ShowShelf(wanted);
    Say(any, any ? kComeBack : kEmptyShelf);
}

void ZooTradPanel::Say(bool isJack, int text) {
    auto& trader = At<Figure>("view/trader");
    trader.SetData(isJack ? "npc_juju" : "zoo_rita");
    trader.Play(0, "talk", false);
    At<Label>("view/said/text").SetText(Texts::Of(text));
}

void ZooTradPanel::TradViewInit() {
    constexpr int kWhatHaveYouGot = 95581, kChooseFirst = 1277;
    At<Toggle>("view/tabs/row/tab" + ToText(Zoo()._tradOrderType)).SetQuietly(true);
    At<ScrollView>("view/give/list").Content()->DestroyChildren();
    std::vector<int> owned;
    for (int itemId : Tradable()) {
        // Bag and board are added up: two in the bag and one on the board show as 3.
        auto count = int(std::ranges::count(Zoo()._bagList, itemId) + std::ssize(ZoomItemCreateCtl::OnOpenLand(itemId)));
        if (count < 1)
            continue;
        owned.push_back(itemId);
        AddAnimal("view/give/list", itemId, count, [this, itemId] {
            // A second touch on the same animal changes nothing, so an offer already picked stays
            // picked.
            if (std::exchange(ChooseItemId, itemId) != itemId)
                ReceiveViewInit();
        });
    }
    // With ChooseItemId at 0, ReceiveViewInit clears the old offers and disables the button. It
    // must run before ShowShelf and the kChooseFirst text, or it would wipe them.
    ChooseItemId = 0;
    ReceiveViewInit();
    if (owned.empty())
        return ShowWhatCouldBe();
    ShowShelf(owned);
    At<Label>("view/received").SetText(Texts::Of(kChooseFirst));
    Say(true, kWhatHaveYouGot);
}

void ZooTradPanel::Welcome(bool nothingToGive) {
    constexpr int kGreen = 95583, kHedge = 95584, kBlue = 95586, kClay = 95587, kEmptyShelf = 95588;
    bool isGreen = RowOf(ChooseItemId)->quality == 1;
    if (nothingToGive)
        Say(false, kEmptyShelf);
    else if (isGreen)
        Say(true, ChooseItemId == kHedgeAnimal ? kHedge : kGreen);
    else
        Say(false, ChooseItemId == kClayAnimal ? kClay : kBlue);
}

void ZooTradPanel::ReceiveViewInit() {
    ReceiveItemId = 0;
    At<ScrollView>("view/receive/list").Content()->DestroyChildren();
    auto offered = OfferedFor(ChooseItemId);
    for (int itemId : offered)
        AddAnimal("view/receive/list", itemId, 1, [this, itemId] {
            ReceiveItemId = itemId;
            ShowChoice();
        });
    if (ChooseItemId)
        Welcome(offered.empty());
    ShowChoice();
}

void ZooTradPanel::ShowChoice() {
    At<Label>("view/given").SetText(NameOf(ChooseItemId));
    At<Label>("view/received").SetText(NameOf(ReceiveItemId));
    At<Button>("view/tradbtn").SetInteractive(ReceiveItemId != 0);
}

void ZooTradPanel::ChooseOrder(int order) {
    Sounds::Play("window_qieye");
    Zoo()._tradOrderType = order;
    RoleData::SaveRoleData();
    TradViewInit();
}

void ZooTradPanel::OnClickedTradBtn() {
    constexpr int kNotEnough = 1645, kJackIsGlad = 95585, kRitaIsGlad = 95589;
    if (Closing() || !ReceiveItemId)
        return;
    // Read now, because TradViewInit sets ChooseItemId back to 0 and the closing words still
    // depend on the colour.
    bool isGreen = RowOf(ChooseItemId)->quality == 1;
    // Nothing is given unless the old animal could be taken. If it has gone since the list was
    // built, the lists are built anew.
    if (!TakeAway(ChooseItemId)) {
        UITipsManager::ShowUiTips(Texts::Of(kNotEnough), Tone::No);
        return TradViewInit();
    }
    Sounds::Play("quest_hint");
    Give({ReceiveItemId, 1}, Owner().Find("view/received")->Position());
    // TradViewInit makes the trader speak too, so the thanks must come after it to be what stays.
    TradViewInit();
    Say(isGreen, isGreen ? kJackIsGlad : kRitaIsGlad);
}
