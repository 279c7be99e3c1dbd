#include "game/life/producers/CreatureUpgradesDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/ui/AnimalCell.h"

COMPONENT(CreatureUpgradesDialog, BaseDialog);

void CreatureUpgradesDialog::UpdatePanel(const Rec<StatueStateInfo>& statue) {
    m_stars = statue->curStar;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(statue->itemId);
    TextAt("view/caitiao/title")->SetText(Texts::Of(ToInt(item->itemName)));
    At<Image>("view/icon").SetPicture("producer/" + statue->itemId);
    for (const auto& row : ProducerRows::GetStatueInfoList(statue->statueType))
        AddStar(*row, row->star <= m_stars);
    Owner().Find("view/list/content")->ChildAt(0)->Destroy();
}

static void AddGift(Object* items, const std::string& itemId, Look look) {
    Object* gift = items->Find("gift")->Copy(items);
    gift->SetActive(true);
    gift->Get<Image>()->SetPicture(ItemRows::IconOf(itemId));
    gift->Get<Image>()->SetLook(look);
}

static void AddAnimal(Object* items, int animalId, int count, Look look) {
    Object* animal = items->Find("animal")->Copy(items);
    animal->SetActive(true);
    AnimalCell::Show(*animal, animalId, count);
    animal->Get<Image>()->SetLook(look);
    animal->Find("icon")->Get<Image>()->SetLook(look);
}

void CreatureUpgradesDialog::AddStar(const StatueInfo& row, bool reached) {
    constexpr int kLuck = 1337;
    Look look = reached ? Look::Normal : Look::Grey;
    Object* list = Owner().Find("view/list/content");
    Object* entry = list->ChildAt(0)->Copy(list);
    Object* stars = entry->Find("starList");
    for (int i = 0; i < stars->ChildCount(); ++i) {
        stars->ChildAt(i)->SetActive(i < row.star);
        stars->ChildAt(i)->Get<Image>()->SetLook(look);
    }
    std::string luck = Replace(Texts::Of(kLuck), "|param1|", ToText(StatueStateInfo::AnimalLuck(row.star)));
    entry->Find("desc")->Get<Label>()->SetText(Replace(luck, "|param2|", ToText(StatueStateInfo::GiftLuck(row.star))));
    Object* items = entry->Find("itemList");
    for (const std::string& id : DropRows::DropRandomItemList(row.dropId))
        AddGift(items, id, look);
    AddAnimal(items, row.animalId, row.dropAniamlNum, look);
    if (row.animalId2 != 0 && row.dropAnimalNum2 > 0)
        AddAnimal(items, row.animalId2, row.dropAnimalNum2, look);
}

// The player's own star comes into view.
void CreatureUpgradesDialog::PanelInit() {
    auto& list = At<ScrollView>("view/list");
    if (m_stars > 1)
        list.GlideTo(list.Within(list.OffsetOf(*Owner().Find("view/list/content")->ChildAt(m_stars - 1))), 1);
}
