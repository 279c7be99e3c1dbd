/*
 * Paints a cell for an animal: plate, rarity dots, icon, number and lock. For a count of 0, Show
 * passes ShowPlate the id 0 to get the locked look, but keeps the real id for the greyed icon.
 */
#include "game/ui/AnimalCell.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"

void AnimalCell::ShowPlate(Object& cell, int animalId) {
    static const char* const kPlates[] = {"skin/cell_locked", "skin/cell_free", "skin/cell_blue", "skin/cell_red"};
    Rec<ZooZooInfo> animal = ZooRows::ZooZooInfo().Get(animalId);
    // An id without a row counts as 0. The clamp keeps the index inside the four plates, so a
    // quality of 5 is drawn as 3.
    const int rarity = animal ? std::clamp(animal->quality, 0, 3) : 0;
    cell.Get<Image>()->SetPicture(kPlates[rarity]);
    Object* dots = cell.Find("rarity").Get();
    if (!dots)
        dots = Layouts::Create("raritydots", &cell);
    constexpr Vec2 kCorner{14, -15};
    // Measured from the middle of the cell: one of 100 by 100 has its dots at (-36, 35), just
    // inside the upper left corner.
    dots->SetLocalPosition(Vec2(-cell.Size().x / 2, cell.Size().y / 2) + kCorner);
    for (int i = 0; i < dots->ChildCount(); ++i)
        dots->ChildAt(i)->SetActive(i < rarity);
}

void AnimalCell::Show(Object& cell, int animalId, int count) {
    const bool comes = count > 0;
    ShowPlate(cell, comes ? animalId : 0);
    Image& icon = cell.At<Image>("icon");
    icon.SetPicture(animalId ? ItemRows::IconOf(ToText(animalId)) : "");
    icon.SetLook(comes ? Look::Normal : Look::Grey);
    cell.At<Label>("num").SetText(comes ? "×" + ToText(count) : "");
    if (auto lock = cell.Find("lock"))
        lock->SetActive(!comes);
}
