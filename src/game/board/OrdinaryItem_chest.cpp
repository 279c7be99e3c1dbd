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
    if (!m_boxStateInfo)
        AskToOpen();
    else if (CreateBoxItem(m_boxStateInfo))
        Sounds::Play("chest_open");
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

// Its lid has been heard already.
void OrdinaryItem::ClickOpenBox() {
    OpenWith(CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(m_itemInfo->dropId)));
}

void OrdinaryItem::OpenColorBoxCallBack(int itemId, int itemnum) {
    if (OpenWith(std::vector(size_t(std::max(0, itemnum)), ToText(itemId))))
        Sounds::Play("chest_open");
}

bool OrdinaryItem::OpenWith(const std::vector<std::string>& items) {
    constexpr float kFallsOut = 1.2f;
    const ItemInfo chest = *m_itemInfo;
    LookOn(kFallsOut);
    PlayEffect("ChestBursts");
    const bool falls = CreateBoxItem(std::make_shared<BoxStateInfo>(BoxStateInfo{m_tileInfo->localPos, chest.itemId, items}));
    ChestOpened(chest);
    return falls;
}

bool OrdinaryItem::CreateBoxItem(const Rec<BoxStateInfo>& info) {
    const bool falls = Board().CreateItemByList(info->dropList, m_tileInfo->localPos, Owner().Position());
    if (!info->dropList.empty()) {
        m_boxStateInfo = info;
        Board().Chests().AddToBoxList(info);
        UpdateBoxTips();
        updateCompose();
        return falls;
    }
    ChestEmptied();
    PlayEffect("ItemBursts");
    Owner().Send("DestroyItem");
    return falls;
}

// What comes out next
void OrdinaryItem::UpdateBoxTips() {
    if (!m_boxStateInfo->dropList.empty())
        ShowItemTips(m_boxStateInfo->dropList.front());
}
