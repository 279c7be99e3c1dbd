/*
 * Opens a popup with the picture and name of an animal, but only when its row in the zoo table has
 * quality 3. An id without a row, or with another quality, opens nothing.
 */
#include "game/life/producers/GetRedAnimalDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"

COMPONENT(GetRedAnimalDlg, BaseDialog);

void GetRedAnimalDlg::Show(const std::string& animalId) {
    constexpr int kRed = 3;
    Rec<ZooZooInfo> animal = ZooRows::ZooZooInfo().Get(ToInt(animalId));
    if (!animal || animal->quality != kRed)
        return;
    // The same id is looked up among the items to fill the panel, so such an animal needs an item
    // row besides its zoo row.
    DialogManager::Open<GetRedAnimalDlg>("GetRedAnimalDlg", "popup_open")->UpdatePanel(animalId);
}

void GetRedAnimalDlg::UpdatePanel(const std::string& itemId) {
    At<Image>("view/itemSp").SetPicture(ItemRows::IconOf(itemId));
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    At<Label>("view/itemNameTf").SetText(Texts::Of(ToInt(item->itemName)));
}
