/*
 * Shows the zoo's bag in a side panel and lets animals move between it and the board. ShowFamily
 * draws one of two views: with kNone a cell for each family plus one for the whole bag, else the
 * single animals of what was opened. Refresh redraws the current view when ZOOBAGCHANGE is heard.
 * Animals leave through the DragOut of their cells and come in through the DropTarget methods,
 * where TakesIn decides and Refused explains.
 */
#include <algorithm>
#include <vector>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/DragOut.h"
#include "game/board/DropTarget.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooItemMoveCtl.h"
#include "game/maps/zoo/ZooKeepingLessons.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/UITipsManager.h"

static RoleData& Zoo() { return RoleData::Instance(); }

static Rec<ZooZooInfo> RowOf(int itemId) { return GameModelManager::Instance().ZooZooInfo().Get(itemId); }

namespace {
using Animals = std::vector<int>;

// The bag: its animals by families, or those of one. They are dragged onto the board and back.
class ZooWarehousePanel : public ZooSidePanel, public DropTarget {
public:
    void AwakeUI() override;
    void InitUI() override;
    void OnShow() override;
    void OnHide() override;
    void ChooseOrder(int order);
    void OnClickedAddBtn();
    void OnClickedBackBtn() { ShowFamily(kNone); }

    // An item needs a row, as the sorting below reads the row of each bag entry unchecked, and the
    // bag needs room. HeldOver asks the same question, so the drop mark shows just for what would
    // be taken.
    bool TakesIn(const BaseMoveCtl& item) const override { return RowOf(ToInt(item.Info()->itemId)) && Zoo().BagHasRoom(); }
    void TakeIn(BaseMoveCtl& item) override;
    void Refused(const BaseMoveCtl& item) override;
    void HeldOver(const BaseMoveCtl* item) override { Owner().Find("view/drop")->SetActive(item && TakesIn(*item)); }

private:
    // Both share an int with the real types, so neither 0 nor -1 can serve as a type.
    static constexpr int kNone = 0, kAll = -1;

    void OnBagChange(const EventData&) { Refresh(); }
    void Refresh();
    void ShowFamily(int type);
    void AddFamily(const Animals& animals, int type);
    static std::string NameOf(int type);
    void AddAnimal(int itemId);
    void ChangeToView(const ItemInfo& info);

    int m_family = kNone;  // the open one
};
}
COMPONENT(ZooWarehousePanel, ZooSidePanel, ChooseOrder, OnClickedAddBtn, OnClickedBackBtn);

static const bool s_opener = DialogManager::Add("ZooWarehousePanel", {
    .layout = "ZooWarehousePanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// The animals, sorted

namespace {
// The values are compared with the saved _bagOrderType, which also names the tab, as in tab1 for
// Rarity, so their order must not change.
enum Order { Discovery, Rarity, Number };
}

static std::vector<int> Types() {
    std::vector<int> types;
    // Types come in the order in which levels unlock them, and a level with unlock 0 adds none.
    // Types found just in the bag follow at the end, so that no animal is left out of the
    // families.
    for (const auto& level : GameModelManager::Instance().ZooLevelInfo())
        if (level->unlock != 0)
            AddOnce(types, level->unlock);
    for (int itemId : Zoo()._bagList)
        AddOnce(types, RowOf(itemId)->type);
    return types;
}

// Older ones first
static Animals Family(int type) {
    Animals animals;
    std::ranges::copy_if(Zoo()._bagList, std::back_inserter(animals), [=](int itemId) { return RowOf(itemId)->type == type; });
    // Highest level first, which makes front() the eldest; Families, NameOf and AddFamily let it
    // stand for the family. Equal levels keep their order from the bag.
    std::ranges::stable_sort(animals, std::greater(), [](int itemId) { return RowOf(itemId)->level; });
    return animals;
}

static std::vector<Animals> Families() {
    std::vector<Animals> families;
    for (int type : Types())
        if (Animals family = Family(type); !family.empty())
            families.push_back(std::move(family));
    // The sort is stable, so families of equal quality stay in the order of Types. front() needs a
    // family that isn't empty, which the loop above sees to.
    if (Zoo()._bagOrderType == Rarity)
        std::ranges::stable_sort(families, std::greater(), [](const Animals& family) { return RowOf(family.front())->quality; });
    // With sizes 2, 5 and 2 the family of five comes first and the two pairs keep their order.
    if (Zoo()._bagOrderType == Number)
        std::ranges::stable_sort(families, std::greater(), [](const Animals& family) { return family.size(); });
    return families;
}

// What the panel shows

void ZooWarehousePanel::AwakeUI() {
    ZooItemMoveCtl::pressed.Add(this, [this](const ItemInfo& info) { ChangeToView(info); });
    At<Toggle>("view/tabs/row/tab" + ToText(Zoo()._bagOrderType)).SetQuietly(true);
}

void ZooWarehousePanel::InitUI() { Refresh(); }

void ZooWarehousePanel::OnShow() {
    ZooSidePanel::OnShow();
    EventManager::Hear(true, this, {{EventType::ZOOBAGCHANGE, &ZooWarehousePanel::OnBagChange}});
}

void ZooWarehousePanel::OnHide() {
    EventManager::Hear(false, this, {{EventType::ZOOBAGCHANGE, &ZooWarehousePanel::OnBagChange}});
    ZooSidePanel::OnHide();
}

void ZooWarehousePanel::Refresh() {
    At<Label>("view/count/num").SetText(ToText(int(Zoo()._bagList.size())) + "/" + ToText(Zoo().CountBagCapacity()));
    // When the last animal of the open family has left, the panel falls back to the families,
    // since NameOf would otherwise read the front of an empty list.
    bool any = m_family == kAll ? !Zoo()._bagList.empty() : m_family != kNone && !Family(m_family).empty();
    ShowFamily(any ? m_family : kNone);
}

void ZooWarehousePanel::ShowFamily(int type) {
    m_family = type;
    Owner().Find("view/tabs")->SetActive(type == kNone);
    Owner().Find("view/backBtn")->SetActive(type != kNone);
    At<ScrollView>("view/list").Content()->DestroyChildren();
    Animals all = Zoo()._bagList;
    std::ranges::sort(all, std::greater());
    Owner().Find("view/family")->SetActive(type != kNone);
    Owner().Find("view/dragOut")->SetActive(type != kNone);  // a family opens at a tap
    if (type != kNone) {
        At<Label>("view/family").SetText(NameOf(type));
        for (int itemId : type == kAll ? all : Family(type))
            AddAnimal(itemId);
        return;
    }
    if (!all.empty())
        AddFamily(all, kAll);
    for (const Animals& family : Families())
        AddFamily(family, RowOf(family.front())->type);
    Owner().Find("view/empty")->SetActive(all.empty());
}

std::string ZooWarehousePanel::NameOf(int type) {
    constexpr int kAllOfThem = 1255;
    return Texts::Of(type == kAll ? kAllOfThem : RowOf(Family(type).front())->AnimalId);
}

void ZooWarehousePanel::AddFamily(const Animals& animals, int type) {
    Object* cell = Owner().Find("view/relatives")->Copy(At<ScrollView>("view/list").Content());
    cell->SetActive(true);
    AnimalCell::Show(*cell, animals.front(), int(animals.size()));
    cell->At<Label>("name").SetText(NameOf(type));
    // Show has just drawn the cell as animals.front(), so the look of the whole bag has to be put
    // over it afterwards.
    if (type == kAll) {
        AnimalCell::ShowPlate(*cell, 0);
        cell->Get<Image>()->SetPicture("skin/cell_light");
        cell->At<Image>("icon").SetPicture("zoo/bag");
    }
    cell->Get<Button>()->clicked.Listen(this, [this, type] {
        Sounds::Play("object_release");
        ShowFamily(type);
    });
}

void ZooWarehousePanel::AddAnimal(int itemId) {
    Object* cell = Owner().Find("view/animal")->Copy(At<ScrollView>("view/list").Content());
    cell->SetActive(true);
    AnimalCell::Show(*cell, itemId, 1);
    DragOut& drag = cell->At<DragOut>("icon");
    drag.itemId = ToText(itemId);
    // Runs later, from the drag, so it holds the id by value. TakeFromBag's answer is passed on,
    // as the bag may have changed since the cell was drawn.
    drag.giveAway = [itemId] { return Zoo().TakeFromBag(itemId); };
    drag.begun = ZooKeepingLessons::Takes;
    drag.done = [](Object&) { ZooKeepingLessons::IsOut(); };
}

// Whoever touches an animal on the board sees its relatives in the bag.
void ZooWarehousePanel::ChangeToView(const ItemInfo& info) {
    // An item that is no animal, or one without relatives in the bag, leaves the view as it is.
    if (auto row = RowOf(ToInt(info.itemId)); row && !Family(row->type).empty())
        ShowFamily(row->type);
}

// What the player does

void ZooWarehousePanel::ChooseOrder(int order) {
    Sounds::Play("button");
    Zoo()._bagOrderType = order;
    RoleData::SaveRoleData();
    ShowFamily(kNone);
}

void ZooWarehousePanel::OnClickedAddBtn() { BasePanel::Open("ZooBagPlacePanel"); }

void ZooWarehousePanel::TakeIn(BaseMoveCtl& item) {
    // The id has to be read before DestroyItem. The list isn't redrawn here but when ZOOBAGCHANGE
    // is heard.
    int itemId = ToInt(item.Info()->itemId);
    item.DestroyItem();
    Zoo().SetBagList(itemId);
    Sounds::Play("quest_hint");
}

void ZooWarehousePanel::Refused(const BaseMoveCtl& item) {
    constexpr int kFull = 1264, kForAnimals = 1268;
    // TakesIn has two grounds for saying no, and the row tells them apart: with a row the bag had
    // no room, without one the item is no animal.
    UITipsManager::ShowUiTips(Texts::Of(RowOf(ToInt(item.Info()->itemId)) ? kFull : kForAnimals), Tone::No);
}
