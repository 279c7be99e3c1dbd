/*
 * Opens chests and lets their contents out onto the board. ClickBoxEvent goes on emptying a chest
 * that has a record; for others it opens a dialog, whose callbacks lead to ClickOpenBox or
 * OpenColorBoxCallBack. Apart from the experience prize, both end in CreateBoxItem, which keeps
 * the record while something is left and otherwise destroys the chest. m_boxStateInfo is that
 * record and links one tap to the next.
 */
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/ui/OpenBoxDlgNew.h"

constexpr int kTapToOpen = 90272;

static bool Open(BaseItem& chest) {
    chest.Owner().Get<ItemPrefaScript>()->ClickBoxEvent();
    return true;
}
static const bool s_taps =
    ItemCreateManager::taps.OfKind(ItemInfo::Chest, Open, kTapToOpen) && ItemCreateManager::taps.OfFamily("101", Open, kTapToOpen) &&
    ItemCreateManager::taps.OfFamily("102", Open, kTapToOpen);

// The record goes where the chest goes.
void ItemPrefaScript::FollowChest() {
    // Saves only when the chest has really moved; the tip is refreshed either way.
    if (m_boxStateInfo->localPos != m_tileInfo->localPos) {
        m_boxStateInfo->localPos = m_tileInfo->localPos;
        BoxModel::Instance().m_boxList.Save();
    }
    UpdateBoxTips();
}

// Its kind decides whether the player opens it or chooses from it.
void ItemPrefaScript::ClickBoxEvent() {
    // The contents were settled when the chest was first opened, so further taps neither draw
    // again nor count as another chest.
    if (m_boxStateInfo)
        return CreateBoxItem(m_boxStateInfo);
    auto* dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    if (!dialog)
        return;
    dialog->UpdateBoxInfo(m_itemInfo->itemId, m_tileInfo->localPos);
    // The dialog can outlast the chest, so the callbacks hold a Ref and test it before use.
    dialog->callBackOpen = [self = Ref<ItemPrefaScript>(this)] {
        if (self)
            self->ClickOpenBox();
    };
    dialog->ClickCallBack = [self = Ref<ItemPrefaScript>(this)](int itemId, int num) {
        if (self)
            self->OpenColorBoxCallBack(itemId, num);
    };
}

static void CountChest() {
    Hooks::dailyTask(4, 1);
    Hooks::weeklyTask(21, 1);
}

void ItemPrefaScript::ClickOpenBox() {
    auto drops = GameModelManager::Instance().GetDropItemList(m_itemInfo->dropId);
    // The draw is made once, here, and its result goes into the record.
    auto info = std::make_shared<BoxStateInfo>(
        BoxStateInfo{m_tileInfo->localPos, m_itemInfo->itemId, CommonUtils::AddCreateItemToList(drops)});
    CreateBoxItem(info);
    CountChest();
}

void ItemPrefaScript::OpenColorBoxCallBack(int itemId, int itemnum) {
    // This prize needs no room on the board: 1000 experience goes straight into the profile,
    // whatever itemnum says, and the chest goes at once.
    if (itemId == 2076) {
        constexpr int kExperience = 1000;
        auto& profile = GameData::Instance().playInfo;
        profile->curExp += kExperience;
        profile.Save();
        Hooks::rewardFlies(ItemIds::experience, Owner().Position(), kExperience);
        Owner().Send("DestroyItem");
    } else {
        // One entry for each piece: three of item 5 give "5", "5", "5". A negative number is
        // raised to 0 first, since as a size_t it would become enormous.
        std::vector<std::string> items(size_t(std::max(0, itemnum)), ToText(itemId));
        CreateBoxItem(std::make_shared<BoxStateInfo>(BoxStateInfo{m_tileInfo->localPos, m_itemInfo->itemId, items}));
    }
    CountChest();
}

void ItemPrefaScript::CreateBoxItem(const Rec<BoxStateInfo>& info) {
    if (Board().CreateItemByList(info->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("chest_open");
    // What is still listed after the board had its turn stays in the chest for the next tap. The
    // return skips the steps below, so the task and the emptied hook wait until nothing is left.
    if (!info->dropList.empty()) {
        m_boxStateInfo = info;
        BoxModel::Instance().AddToBoxList(info);
        UpdateBoxTips();
        return updateCompose();
    }
    Hooks::mainTask(8, info->itemId);
    emptied(*this);
    PlayEffect("ItemBursts");
    Owner().Send("DestroyItem");
}

// What comes out next
void ItemPrefaScript::UpdateBoxTips() {
    // An empty list has no front to show, so the test must come first.
    if (!m_boxStateInfo->dropList.empty())
        ShowItemTips(m_boxStateInfo->dropList.front());
}
