/*
 * Opens chests and lets their contents out, in one of two ways. With the page's button, OpensOn
 * makes and lists the record at once, and LetOut empties it when the page closes; with a choice,
 * OpenWith makes a record of what was chosen and empties it immediately. Both end in
 * CreateBoxItem, which keeps the chest open while its list holds something and otherwise sends it
 * away. A later tap on an open chest goes through ClickBoxEvent straight to CreateBoxItem.
 */
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/OrdinaryItem.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Moment.h"
#include "game/ui/OpenBoxDlgNew.h"

// The record goes where the chest goes.
void OrdinaryItem::FollowChest() {
    // Saved only after a real move, so a mere refresh of the item writes nothing.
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

std::string OrdinaryItem::WhyClosed() const {
    // An empty text means that it may be opened, and NeedsRoom relies on that. The leading :: is
    // needed because this method hides the free function of the same name.
    return StaysClosed(*m_tileInfo, Board().Chests()) ? ::WhyClosed(m_itemInfo->itemId) : "";
}

bool OrdinaryItem::NeedsRoom() const { return m_itemInfo->kindType == ItemInfo::Chest && !m_buildInfo && WhyClosed().empty(); }

// Its kind decides whether the player opens it or chooses from it.
OpenBoxDlgNew* OrdinaryItem::AskToOpen() {
    auto dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    dialog->UpdateBoxInfo(m_itemInfo->itemId, m_tileInfo->localPos);
    // The drop id is copied into the lambda, and the chest is filled only when the button is
    // pressed.
    OpensOn(*dialog, [drop = m_itemInfo->dropId] { return FillChest(drop); });
    dialog->ClickCallBack = [self = Ref<OrdinaryItem>(this)](int itemId, int num) {
        if (self)
            self->OpenColorBoxCallBack(itemId, num);
    };
    return dialog;
}

// It stands open from the tap on, and is saved so, with all that is inside.
void OrdinaryItem::OpensOn(OpenBoxDlgNew& page, std::function<std::vector<std::string>()> inside) {
    page.callBackOpen = [self = Ref<OrdinaryItem>(this), page = Ref<OpenBoxDlgNew>(&page), inside = std::move(inside)] {
        // A second press finds the record already there and gets an empty list; without this the
        // chest would be filled anew.
        if (!self || self->m_boxStateInfo)
            return std::vector<std::string>();
        const ItemInfo chest = *self->m_itemInfo;
        self->m_boxStateInfo = std::make_shared<BoxStateInfo>(BoxStateInfo{self->m_tileInfo->localPos, chest.itemId, inside()});
        self->Board().Chests().AddToBoxList(self->m_boxStateInfo);
        self->updateCompose();
        self->ChestOpened(chest);
        self->Start(self->LetOut(page));
        // The page still gets the full list, because LetOut lets nothing out before the page is
        // closing.
        return self->m_boxStateInfo->dropList;
    };
}

// As soon as the map is seen again, however the page went
Task OrdinaryItem::LetOut(Ref<OpenBoxDlgNew> page) {
    constexpr float kPageFades = 0.2f;
    // A page that is already gone counts as closed, or the contents would wait forever.
    co_await Until([page] { return !page || page->Closing(); });
    co_await Seconds(kPageFades);
    // GoBackWork may have taken the record away during the wait.
    if (!m_boxStateInfo)
        co_return;
    Burst();
    CreateBoxItem(m_boxStateInfo);
}

void OrdinaryItem::Burst() {
    constexpr float kFallsOut = 1.2f;
    LookOn(kFallsOut);
    PlayEffect("ChestBursts");
}

void OrdinaryItem::OpenColorBoxCallBack(int itemId, int itemnum) {
    // A choice of 3 becomes a list with the same id three times; a negative number becomes an
    // empty list.
    if (OpenWith(std::vector(size_t(std::max(0, itemnum)), ToText(itemId))))
        Sounds::Play("chest_open");
}

// What was chosen from it falls out at once.
bool OrdinaryItem::OpenWith(const std::vector<std::string>& chosen) {
    // A copy, because CreateBoxItem may tell the emptied chest to go before ChestOpened gets the
    // row.
    const ItemInfo chest = *m_itemInfo;
    Burst();
    const bool falls = CreateBoxItem(std::make_shared<BoxStateInfo>(BoxStateInfo{m_tileInfo->localPos, chest.itemId, chosen}));
    ChestOpened(chest);
    return falls;
}

bool OrdinaryItem::CreateBoxItem(const Rec<BoxStateInfo>& info) {
    const bool falls = Board().CreateItemByList(info->dropList, m_tileInfo->localPos, Owner().Position());
    // What the board has left in the list stays in the chest. For a choice this is the first time
    // that the record is kept at all.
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
