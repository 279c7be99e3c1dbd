#include "game/ui/BoxDescDialog.h"

#include <cstdio>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BoxContents.h"

COMPONENT(BoxDescDialog, BaseDialog, UpdateDescItem);

static void ShowItem(Object* image, const std::string& itemId) {
    image->Get<Image>()->SetPicture(ItemRows::IconOf(itemId));
}

void BoxDescDialog::UpdateDescItem(const std::string& boxId) {
    auto& tables = GameModelManager::Instance();
    Rec<BoxInfo> box = tables.boxDic().Get(boxId);
    ShowItem(Owner().Find("view/icon"), boxId);
    if (Rec<ItemInfo> item = tables.GetItemInfoById(boxId))
        TextAt("view/caitiao/title")->SetText(Texts::Of(ToInt(item->itemName)));
    if (box) {
        CreateItem(box->bujian1, tables.ChangeItemList(boxId, box->list1));
        CreateItem(box->bujian2, box->list2);
        CreateItem(box->bujian3, box->list3);
        CreateItem(box->bujian4, box->list4);
        CreateItem(box->bujianteshu, ForThisPlayer(*box));
    }
    Owner().Find("view/list/content")->ChildAt(0)->Destroy();
}

// "|8184|" in a group's name stands for that language text.
static std::string NameOf(const std::string& namestr) {
    std::string name;
    for (const std::string& piece : Split(namestr, '|'))
        name += CommonUtils::IsNumeric(piece) ? Texts::Of(ToInt(piece)) : piece;
    return name;
}

void BoxDescDialog::CreateItem(const std::string& namestr, const std::vector<std::string>& itemList) {
    if (namestr.empty() || itemList.empty())
        return;
    Object* list = Owner().Find("view/list/content");
    Object* group = list->ChildAt(0)->Copy(list);
    group->Find("desc")->Get<Text>()->SetText(NameOf(namestr));
    Object* items = group->Find("items");
    Object* model = items->ChildAt(0);
    int total = 0, left = 1000;
    for (const std::string& entry : itemList)
        total += ToInt(Split(entry, ',').back());
    for (const std::string& entry : itemList) {
        // Tenths of a percent; the last item has what is left, so that a group is always whole.
        int weight = ToInt(Split(entry, ',').back());
        int chance = total > 0 ? int(1000.f * float(weight) / float(total) + 0.5f) : 0;
        if (&entry == &itemList.back())
            chance = left;
        left -= chance;
        char text[16];
        std::snprintf(text, sizeof text, "%d.%d%%", chance / 10, chance % 10);
        Object* cell = model->Copy(items);
        ShowItem(cell->Find("icon"), entry.substr(0, entry.find(',')));
        cell->Find("num")->Get<Text>()->SetText(text);
    }
    model->Destroy();
}
