#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/CommonUtils.h"
#include "game/core/rows/DropRows.h"
#include "game/ui/Moment.h"
#include "game/ui/OpenBoxDlgNew.h"

// The record goes where the chest goes.
void OrdinaryItem::FollowChest() {
    if (m_boxStateInfo->localPos != m_tileInfo->localPos) {
        m_boxStateInfo->localPos = m_tileInfo->localPos;
        Board().Chests().Save();
    }
    UpdateBoxTips();
}

void OrdinaryItem::ClickBoxEvent() {
    if (m_boxStateInfo)
        CreateBoxItem(m_boxStateInfo);
    else
        AskToOpen();
}

// Its kind decides whether the player opens it or chooses from it.
OpenBoxDlgNew* OrdinaryItem::AskToOpen() {
    auto dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    dialog->UpdateBoxInfo(m_itemInfo->itemId, m_tileInfo->localPos);
    dialog->callBackOpen = [self = Ref<OrdinaryItem>(this)] {
        if (self && !self->m_boxStateInfo)
            self->ClickOpenBox();
    };
    dialog->ClickCallBack = [self = Ref<OrdinaryItem>(this)](int itemId, int num) {
        if (self)
            self->OpenColorBoxCallBack(itemId, num);
    };
    return dialog;
}

void OrdinaryItem::ClickOpenBox() {
    OpenWith(CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(m_itemInfo->dropId)));
}

void OrdinaryItem::OpenColorBoxCallBack(int itemId, int itemnum) {
    OpenWith(std::vector(size_t(std::max(0, itemnum)), ToText(itemId)));
}

void OrdinaryItem::OpenWith(const std::vector<std::string>& items) {
    constexpr float kFallsOut = 1.2f;
    const ItemInfo chest = *m_itemInfo;
    LookOn(kFallsOut);
    PlayEffect("ChestBursts");
    CreateBoxItem(std::make_shared<BoxStateInfo>(BoxStateInfo{m_tileInfo->localPos, chest.itemId, items}));
    ChestOpened(chest);
}

void OrdinaryItem::CreateBoxItem(const Rec<BoxStateInfo>& info) {
    if (Board().CreateItemByList(info->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("chest_open");
    if (!info->dropList.empty()) {
        m_boxStateInfo = info;
        Board().Chests().AddToBoxList(info);
        UpdateBoxTips();
        return updateCompose();
    }
    ChestEmptied();
    PlayEffect("ItemBursts");
    Owner().Send("DestroyItem");
}

// What comes out next
void OrdinaryItem::UpdateBoxTips() {
    if (!m_boxStateInfo->dropList.empty())
        ShowItemTips(m_boxStateInfo->dropList.front());
}
