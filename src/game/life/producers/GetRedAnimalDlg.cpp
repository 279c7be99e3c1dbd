#include "game/life/producers/GetRedAnimalDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooZooInfo.h"

COMPONENT(GetRedAnimalDlg, BaseDialog);

void GetRedAnimalDlg::Show(const std::string& animalId) {
    constexpr int kRed = 3;
    Rec<ZooZooInfo> animal = GameModelManager::Instance().ZooZooInfo().Get(ToInt(animalId));
    if (!animal || animal->quality != kRed)
        return;
    if (auto* dialog = DialogManager::Open<GetRedAnimalDlg>("GetRedAnimalDlg", "popup_open"))
        dialog->UpdatePanel(animalId);
}

void GetRedAnimalDlg::UpdatePanel(const std::string& itemId) {
    At<Image>("view/itemSp").SetPicture(GameModelManager::Instance().IconOf(itemId));
    Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(itemId);
    TextAt("view/itemNameTf")->SetText(CommonUtils::SetLanguageText(ToInt(item->itemName)));
}
