/*
 * Lists the stored decorations that could replace one on the board, previews the chosen one in its
 * place and carries out the swap. The opener hands over the item and a first choice, and InitUI()
 * builds the rows and selects that choice. ChooseIndex() changes only the look, while
 * OnClickedRightBtn() moves the store's counts and calls ChangeTo(). OnHide() then draws whatever
 * the tile says, which takes back a preview that wasn't accepted.
 */
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooDecorateInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZooSidePanel.h"

static RoleData& Zoo() { return RoleData::Instance(); }

namespace {
// Lets another decoration take the place of one on the board. One sees how it would look there before saying yes.
class ZooStoragePanel : public ZooSidePanel {
public:
    void InitUI() override;
    void OnUpdate() override;
    void OnHide() override;
    void OnClickedRightBtn();

    Ref<ZooPrefabItem> ChangeItem;
    int ChooseItemId = 0;

private:
    // Reads the tile and not the look, so a preview doesn't change the answer. It uses ChangeItem
    // unchecked; callers must have checked it.
    int Standing() const { return ToInt(ChangeItem->Owner().Get<BaseMoveCtl>()->Tile()->itemId); }
    void AddRow(int itemId);
    void ChooseIndex(int itemId);
};
}
COMPONENT(ZooStoragePanel, ZooSidePanel, OnClickedRightBtn);

using Swap = std::pair<Ref<ZooPrefabItem>, std::string>;  // what stands there, and what might
static const bool s_opener = DialogManager::Add("ZooStoragePanel", {
    .layout = "ZooStoragePanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& swap) {
        auto panel = dialog.Get<ZooStoragePanel>();
        const auto& [item, itemId] = swap.To<Swap>();
        panel->ChangeItem = item;
        panel->ChooseItemId = ToInt(itemId);
    }});

void ZooStoragePanel::InitUI() {
    if (!ChangeItem)
        return CloseAction();
    const auto& decorations = GameModelManager::Instance().ZooDecorateList();
    constexpr float kBeside = 0.31f;  // in the middle of what the panel leaves free, in parts of the screen's height
    // Aims to the left of the decoration, so that it appears right of the middle: with a visible
    // height of 10, by 3.1.
    EventManager::dispatchEvent(EventType::MOVECAMERA, ChangeItem->Owner().Position() - Vec3(kBeside * View::ShownNow().h, 0));
    // Goes first, so that one can return to it. The loop skips its id, or spare ones in the store
    // would list it twice.
    AddRow(Standing());
    for (const auto& [itemId, stored] : Zoo()._decorateList)
        if (auto row = decorations.Get(itemId); row && stored > 0 && itemId != Standing() && row->type == decorations.Get(Standing())->type)
            AddRow(itemId);
    ChooseIndex(ChooseItemId);
}

void ZooStoragePanel::AddRow(int itemId) {
    Object* cell = Owner().Find("view/decoration")->Copy(At<ScrollView>("view/list").Content());
    // ChooseIndex() finds the chosen row by this name.
    cell->SetName(ToText(itemId));
    cell->SetActive(true);
    cell->At<Image>("icon").SetPicture(GameModelManager::Instance().IconOf(ToText(itemId)));
    cell->At<Label>("num").SetText(itemId == Standing() ? "" : "×" + ToText(Zoo()._decorateList.Get(itemId)));
    cell->Get<Button>()->clicked.Listen(this, [this, itemId] {
        Sounds::Play("button_click");
        ChooseIndex(itemId);
    });
}

void ZooStoragePanel::ChooseIndex(int itemId) {
    if (!ChangeItem)
        return CloseAction();
    ChooseItemId = itemId;
    ChangeItem->ChangeIcon(ToText(itemId));
    for (Object* cell : At<ScrollView>("view/list").Content()->Children())
        cell->Find("choose")->SetActive(cell->Name() == ToText(itemId));
    At<Label>("view/name").SetText(Texts::Of(ToInt(GameModelManager::Instance().GetItemInfoById(ToText(itemId))->itemName)));
    Owner().Find("view/here")->SetActive(itemId == Standing());
    Owner().Find("swap")->SetActive(itemId != Standing());
}

// The question stands over the decoration, wherever the map is moved.
void ZooStoragePanel::OnUpdate() {
    constexpr float kAbove = 1.7f;
    if (ChangeItem)
        Owner().Find("swap")->SetPosition(ChangeItem->Owner().Position() + Vec3(0, kAbove));
}

void ZooStoragePanel::OnClickedRightBtn() {
    if (Closing() || !ChangeItem)
        return;
    // Must be read before ChangeTo(), after which Standing() is meant to name the new decoration.
    int before = Standing();
    if (int stored = Zoo()._decorateList.Get(ChooseItemId); ChooseItemId != before && stored > 0) {
        // One leaves the store and one goes in, so the total stays the same. With 3 of the new and
        // 0 of the old stored, 2 and 1 remain.
        Zoo().SetDecorateList(ChooseItemId, stored - 1);
        Zoo().SetDecorateList(before, Zoo()._decorateList.Get(before) + 1);
        ChangeItem->ChangeTo(ToText(ChooseItemId));
        ChangeItem->PlayEffect("ItemStars");
        ChangeItem->PlayComoseEffect();
    }
    ClickClose();
}

void ZooStoragePanel::OnHide() {
    // After a swap the tile already holds the new decoration, and this keeps it.
    if (ChangeItem)
        ChangeItem->ChangeIcon(ToText(Standing()));
    ZooSidePanel::OnHide();
}
