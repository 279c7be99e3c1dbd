/*
 * Shows the decorations of one size as a list, with one of them in detail, and lets the player
 * bring that one to the board or go to the shop. ChooseItemId is what all parts share: the opener
 * or a tap sets it, Mark shows it in the list, and the deploy button acts on it. ListViewInit
 * rebuilds the list and ends with MessageInit, which fills the details and is called again
 * whenever the choice or its stock changes here. The counts come from _decorateList, and what is
 * on sale from _shopGoods.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooDecorateInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"

static RoleData& Zoo() { return RoleData::Instance(); }

static Rec<ZooDecorateInfo> RowOf(int itemId) { return GameModelManager::Instance().ZooDecorateList().Get(itemId); }

namespace {
// All decorations: what one has, what the shop sells, and where the others come from. Small ones in store are flown to the
// board; a large one takes the place of the one that stands there.
class ZooDecoratePanel : public BasePanel {
public:
    // The numbers are those of the type column in the table and of the tabs in the layout, tab1
    // and tab2, so they can't be changed here alone.
    enum Type { Large = 1, Small };

    void InitUI() override;
    void ChooseType(int type);
    void OnClickedDeployBtn();
    void OnClickedGetBtn();

    // 0 means that nothing has been chosen, and ListViewInit then picks one.
    int ChooseItemId = 0;

private:
    void ListViewInit(int type);
    void ShowRow(Object& row, const ZooDecorateInfo& info) const;
    void MessageInit(int itemId);
    void Mark() const;
};
}
COMPONENT(ZooDecoratePanel, BasePanel, ChooseType, OnClickedDeployBtn, OnClickedGetBtn);

// Who is led there sees the one that is meant.
static const bool s_opener = DialogManager::Add("ZooDecoratePanel", {
    .layout = "ZooDecoratePanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& itemId) {
        if (!itemId.Empty())
            dialog.Get<ZooDecoratePanel>()->ChooseItemId = itemId.To<int>();
    }});

// The goods lie in several sections, and being in one of them is enough.
static bool IsOnSale(int itemId) {
    return std::ranges::any_of(Zoo()._shopGoods, [=](const auto& section) { return section.Has(itemId); });
}

// The list: what is on sale, what one has, and the others

void ZooDecoratePanel::InitUI() {
    // This comes before the list is built, because its order, signs and buttons depend on the
    // goods through IsOnSale.
    Zoo().FreshGoods();
    auto chosen = RowOf(ChooseItemId);
    int type = chosen ? chosen->type : int(Small);
    // ChooseType would set ChooseItemId back to 0 and lose the one the player was led to. So the
    // tab is switched quietly, and the list is filled directly.
    At<Toggle>("view/tabs/row/tab" + ToText(type)).SetQuietly(true);
    ListViewInit(type);
}

void ZooDecoratePanel::ChooseType(int type) {
    Sounds::Play("window_qieye");
    // The old choice belongs to the tab that is being left.
    ChooseItemId = 0;
    ListViewInit(type);
}

void ZooDecoratePanel::ListViewInit(int type) {
    std::vector<Rec<ZooDecorateInfo>> rows;
    for (const auto& [itemId, row] : GameModelManager::Instance().ZooDecorateList())
        if (row->type == type)
            rows.push_back(row);
    // Having it is tested first, so a decoration that one has stays in the middle group even while
    // it is on sale. The sort is stable, so each group keeps the order of the table.
    std::ranges::stable_sort(rows, {}, [](const auto& row) {
        return Zoo().IsInDecorateList(row->itemId) ? 1 : IsOnSale(row->itemId) ? 0 : 2;
    });
    Object* list = At<ScrollView>("view/list").Content();
    list->DestroyChildren();
    for (const auto& row : rows) {
        Object* cell = Owner().Find("view/decoration")->Copy(list);
        // Mark finds the chosen cell by this name.
        cell->SetName(ToText(row->itemId));
        cell->SetActive(true);
        ShowRow(*cell, *row);
        // The id is copied into the handler, since row ends with its turn of the loop while the
        // cell lives on.
        cell->Get<Button>()->clicked.Listen(this, [this, id = row->itemId] {
            Sounds::Play("button_click");
            MessageInit(id);
        });
    }
    // Without a choice, the first one in store is shown, or else the first of the list. That needs
    // at least one decoration of this type.
    auto stored = First(rows, [](const auto& row) { return Zoo()._decorateList.Get(row->itemId) > 0; });
    MessageInit(ChooseItemId ? ChooseItemId : (stored ? stored : rows.front())->itemId);
}

void ZooDecoratePanel::ShowRow(Object& row, const ZooDecorateInfo& info) const {
    constexpr int kGift = 2;
    bool known = Zoo().IsInDecorateList(info.itemId), onSale = IsOnSale(info.itemId);
    row.Get<Image>()->SetPicture(known ? "skin/cell_free" : "skin/cell_locked");
    Image& icon = row.At<Image>("icon");
    icon.SetPicture(GameModelManager::Instance().IconOf(ToText(info.itemId)));
    icon.SetLook(known ? Look::Normal : Look::Grey);
    // The lock is for those that one neither has nor can buy now. The cart goes before the gift,
    // so a decoration from a gift shows the cart while it is on sale.
    row.Find("lock")->SetActive(!known && !onSale);
    row.Find("tip")->SetActive(onSale || (!known && info.getType == kGift));
    row.At<Image>("tip").SetPicture(onSale ? "shop/cart" : "prop/gift");
}

// The chosen one

static int Description(const ZooDecorateInfo& row) {
    constexpr int kInShop = 1702, kSometimesInShop = 150251, kFromEvents = 1704, kFromHouses = 1715;
    bool inShop = row.getType == 1;
    // Its own text is for a decoration one has, and for a large one that neither comes from the
    // shop nor is on sale now. The others get a hint about where to look.
    if (Zoo().IsInDecorateList(row.itemId) || (row.type == ZooDecoratePanel::Large && !inShop && !IsOnSale(row.itemId)))
        return row.desc;
    if (IsOnSale(row.itemId))
        return kInShop;
    return row.type == ZooDecoratePanel::Large ? kFromEvents : inShop ? kSometimesInShop : kFromHouses;
}

void ZooDecoratePanel::MessageInit(int itemId) {
    constexpr int kInUse = 1707;
    ChooseItemId = itemId;
    bool known = Zoo().IsInDecorateList(itemId);
    // Stored and used ones are counted apart and together make up all that one owns: 2 in store
    // and 1 in use end the line with "1/3".
    int stored = Zoo()._decorateList.Get(itemId), used = ZoomItemCreateCtl::InUse(itemId);
    auto& icon = At<Image>("view/message/icon");
    icon.SetPicture(GameModelManager::Instance().IconOf(ToText(itemId)));
    icon.SetLook(known ? Look::Normal : Look::Grey);
    At<Label>("view/message/title").SetText(Texts::Of(ToInt(GameModelManager::Instance().GetItemInfoById(ToText(itemId))->itemName)));
    At<Label>("view/message/desc").SetText(Texts::Of(Description(*RowOf(itemId))));
    At<Label>("view/message/used").SetText(
        known ? Texts::Of(kInUse) + " " + ToText(used) + "/" + ToText(stored + used) : "");
    Owner().Find("view/message/buttons/getBtn")->SetActive(IsOnSale(itemId));
    // At least one button is there at any time: what isn't on sale shows this one, greyed out or
    // not, and what is on sale shows the other. One that the player has and the shop sells shows
    // both.
    Owner().Find("view/message/buttons/deployBtn")->SetActive(known || !IsOnSale(itemId));
    At<Button>("view/message/buttons/deployBtn").SetInteractive(stored > 0);
    Mark();
}

void ZooDecoratePanel::Mark() const {
    for (Object* cell : At<ScrollView>("view/list").Content()->Children())
        cell->Find("choose")->SetActive(cell->Name() == ToText(ChooseItemId));
}

// What the player does

static ZooPrefabItem* LargeOneOnTheBoard() {
    // All large kinds are looked through, since the one that stands there may be another than the
    // chosen one.
    for (const auto& [itemId, row] : GameModelManager::Instance().ZooDecorateList())
        if (row->type == ZooDecoratePanel::Large)
            if (auto standing = ZoomItemCreateCtl::OnOpenLand(itemId); !standing.empty())
                return standing.front()->Get<ZooPrefabItem>();
    return nullptr;
}

void ZooDecoratePanel::OnClickedDeployBtn() {
    int stored = Zoo()._decorateList.Get(ChooseItemId);
    // While the panel closes, another tap must not spend a second piece.
    if (Closing() || stored < 1)
        return;
    if (RowOf(ChooseItemId)->type == Small) {
        // The piece leaves the store before it is given to the board, and the details are filled
        // anew afterwards, so that the count and the button follow.
        Zoo().SetDecorateList(ChooseItemId, stored - 1);
        Give({ChooseItemId, 1}, At<Object>("view/message/icon").Position());
        return MessageInit(ChooseItemId);
    }
    // A large one isn't taken from the store here: its id goes to the next panel together with the
    // one it is to replace. The id is copied, as this panel is closing when the function runs. If
    // no large one stands on open land, nothing opens.
    CloseAction([itemId = ToText(ChooseItemId)] {
        if (Ref<ZooPrefabItem> standing = LargeOneOnTheBoard())
            BasePanel::Open("ZooStoragePanel", std::pair(standing, itemId));
    });
}

void ZooDecoratePanel::OnClickedGetBtn() {
    // Static, so that the function below can use it without capturing it, even where it is passed
    // by reference.
    static constexpr int kDecorations = 3;  // a page of the shop
    CloseAction([] { BasePanel::Open("ZooShopPanel", kDecorations); });
}
