#include "game/ui/AnimalCell.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"

std::string AnimalCell::Back(int animalId) {
    static const char* const kBacks[] = {"skin/cell_locked", "skin/cell_free", "skin/cell_blue", "skin/cell_red"};
    Rec<ZooZooInfo> animal = ZooRows::ZooZooInfo().Get(animalId);
    return kBacks[animal ? std::clamp(animal->quality, 0, 3) : 0];
}

void AnimalCell::Show(Object& cell, int animalId, int count) {
    const bool comes = count > 0;
    cell.Get<Image>()->SetPicture(Back(comes ? animalId : 0));
    Image& icon = cell.At<Image>("icon");
    icon.SetPicture(animalId ? ItemRows::IconOf(ToText(animalId)) : "");
    icon.SetLook(comes ? Look::Normal : Look::Grey);
    cell.At<Label>("num").SetText(comes ? "×" + ToText(count) : "");
    if (auto lock = cell.Find("lock"))
        lock->SetActive(!comes);
}
