/*
 * Answers a tap on a board item and ties the item to what is saved for its cell: an open chest or
 * a building site. updateItemSprite fetches those records on its first call; while one is there,
 * the item can't merge and a tap does something else. ClickPrefaItem goes by limit, site, id and
 * kind, in that order. What a tap earns is put into the profile before DestroyItem is sent, and a
 * chest keeps its item until CreateBoxItem finds nothing left inside.
 */
#include "game/board/ItemPrefaScript.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/ui/OpenBoxDlgNew.h"
#include "game/ui/OpenWuxianTili.h"
#include "game/ui/UITipsManager.h"

COMPONENT(ItemPrefaScript, BaseItem, GoBackWork, DestroyPanel, StartJianZao, DelayShowCdUI);

constexpr int kChest = 4, kPickup = 5;
constexpr int kFeedAStatue = 255;

bool ItemPrefaScript::IsChest() const {
    return m_itemInfo && (m_itemInfo->kindType == kChest || m_itemInfo->itemType == "101" || m_itemInfo->itemType == "102");
}

void ItemPrefaScript::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Has to be read before the base call: afterwards a first call would look like a later one,
    // and the saved records would not be fetched.
    bool first = !m_tileInfo;
    BaseItem::updateItemSprite(tileInfo);
    if (first)
        m_buildInfo = BuildModel::Instance().GetBuildinfoByLocalPos(tileInfo->localPos);
    if (m_buildInfo)
        FollowSite();
    if (!IsChest())
        return;
    if (first)
        m_boxStateInfo = BoxModel::Instance().GetBoxStateInfo(tileInfo->localPos);
    else if (m_boxStateInfo && m_boxStateInfo->localPos != tileInfo->localPos) {
        // The record is found by its cell, so a chest that was moved has to take the new cell
        // along, or a later lookup there would miss it.
        m_boxStateInfo->localPos = tileInfo->localPos;
        BoxModel::Instance().m_boxList.Save();
    }
    UpdateBoxTips();
    updateCompose();
}

// A merge would lose what an open chest still holds, and a site isn't yet what it will be.
void ItemPrefaScript::updateCompose() {
    if (m_boxStateInfo || m_buildInfo)
        Owner().Send("updateComposeState", false);
    else
        BaseItem::updateCompose();
}

void ItemPrefaScript::ClickPrefaItem() {
    ClickAni();
    if (!m_itemInfo)
        return;
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    if (m_buildInfo)
        return ShowCdUI();
    const std::string id = m_itemInfo->itemId;
    // These tips don't end the tap: the item is still collected or opened below if its kind says
    // so.
    if (id == "1959")
        UITipsManager::ShowGoldTips();
    else if (id == "2019")
        UITipsManager::ShowDiamondTips();
    else if (id == "2014")
        Hooks::showTip(kFeedAStatue);
    int number = ToInt(id);
    // In seconds: 2081 gives 300, 2084 gives 1200.
    if (number >= 2081 && number <= 2084)
        return ClickTiliTip((number - 2080) * 300);
    // 2091 gives 10, 2096 gives 60.
    if (number >= 2091 && number <= 2096)
        return DrinkStamina((number - 2090) * 10);
    if (m_itemInfo->kindType == kPickup)
        return ClickPickup();
    if (IsChest())
        ClickBoxEvent();
}

// Pickups

void ItemPrefaScript::ClickPickup() {
    StartFlyGold();
    Owner().Send("DestroyItem");
    Sounds::Play("get_currency");
}

// The profile has it before the icons fly.
void ItemPrefaScript::StartFlyGold() const {
    auto& game = GameData::Instance();
    for (const auto& [id, count] : GameModelManager::Instance().GetDropItemList(m_itemInfo->dropId)) {
        if (id == "1955")
            game.playInfo->nengLiang += count;
        else if (id == "2015")
            game.playInfo->gold += count;
        else if (id == "2075")
            game.playInfoCtl.AddPlayInfoDiamond(count);
        ShowAddNum(id, count);
        Hooks::rewardFlies(id, Owner().Position(), count);
    }
    game.playInfo.Save();
}

void ItemPrefaScript::ClickTiliTip(int seconds) {
    auto* question = DialogManager::Open<OpenWuxianTili>("WuxianTili", "popup_open");
    if (!question)
        return;
    // The time is granted and the item goes only when the dialog calls back; until then nothing is
    // spent.
    question->callBackOpen.Listen(this, [this, seconds] {
        GameData::Instance().playInfo->SetInfiniteTiliTime(seconds);
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
        Owner().Send("DestroyItem");
    });
}

void ItemPrefaScript::DrinkStamina(int amount) {
    auto& profile = GameData::Instance().playInfo;
    profile->tiLi += amount;
    profile.Save();
    ShowAddItem("2078", amount);
    Hooks::rewardFlies("2078", Owner().Position(), amount);
    Owner().Send("DestroyItem");
}

// Chests

// Its kind decides whether the player opens it or chooses from it.
void ItemPrefaScript::ClickBoxEvent() {
    // An open chest asks nothing and isn't counted again: the tap only tries to place what is
    // left.
    if (m_boxStateInfo)
        return CreateBoxItem(m_boxStateInfo);
    auto* dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    if (!dialog)
        return;
    dialog->UpdateBoxInfo(m_itemInfo->itemId, m_tileInfo->localPos);
    // The dialog may outlast the item, so its callbacks hold a Ref and do nothing once the item is
    // gone.
    dialog->callBackOpen = [self = Ref<ItemPrefaScript>(this)] {
        if (self)
            self->ClickOpenBox();
    };
    dialog->ClickCallBack = [self = Ref<ItemPrefaScript>(this)](int itemId, int num) {
        if (self)
            self->OpenColorBoxCallBack(itemId, num);
    };
}

// Called from the dialog's two answers and not from CreateBoxItem, which runs again with each tap
// on an open chest. So a chest counts once.
static void CountChest() {
    Hooks::dailyTask(4, 1);
    Hooks::weeklyTask(21, 1);
}

void ItemPrefaScript::ClickOpenBox() {
    auto drops = GameModelManager::Instance().GetDropItemList(m_itemInfo->dropId);
    auto info = std::make_shared<BoxStateInfo>(
        BoxStateInfo{m_tileInfo->localPos, m_itemInfo->itemId, CommonUtils::AddCreateItemToList(drops)});
    CreateBoxItem(info);
    CountChest();
}

void ItemPrefaScript::OpenColorBoxCallBack(int itemId, int itemnum) {
    if (itemId == 2076) {
        constexpr int kExperience = 1000;
        auto& profile = GameData::Instance().playInfo;
        profile->curExp += kExperience;
        profile.Save();
        Hooks::rewardFlies("2077", Owner().Position(), kExperience);
        Owner().Send("DestroyItem");
    } else {
        // One entry for each piece: an itemnum of 3 gives the same id three times. A negative one
        // is raised to 0 first, as the cast would make it huge; the empty list then lets
        // CreateBoxItem send the chest away.
        std::vector<std::string> items(size_t(std::max(0, itemnum)), ToText(itemId));
        CreateBoxItem(std::make_shared<BoxStateInfo>(BoxStateInfo{m_tileInfo->localPos, m_itemInfo->itemId, items}));
    }
    CountChest();
}

void ItemPrefaScript::CreateBoxItem(const Rec<BoxStateInfo>& info) {
    if (Board().CreateItemByList(info->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("chest_open");
    // What found a cell is no longer in the list: of five things and three free cells, two are
    // left, and the chest stays with its record.
    if (!info->dropList.empty()) {
        m_boxStateInfo = info;
        BoxModel::Instance().AddToBoxList(info);
        UpdateBoxTips();
        return updateCompose();
    }
    // The main task counts a chest when it is empty, CountChest when it is opened.
    Hooks::mainTask(8, info->itemId);
    Owner().Send("DestroyItem");
}

void ItemPrefaScript::GoBackWork() {
    // The member is cleared first, so a second call finds nothing to remove.
    if (auto info = std::exchange(m_boxStateInfo, nullptr))
        BoxModel::Instance().RemoveFromList(info);
    if (m_buildInfo) {
        // The countdown ends and the worker is freed while m_buildInfo is still set; the record
        // goes last.
        if (m_countDown)
            m_countDown->End();
        FreeWorker();
        BuildModel::Instance().RemoveBuildInfo(std::exchange(m_buildInfo, nullptr));
    }
}

void ItemPrefaScript::UpdateBoxTips() {
    if (m_boxStateInfo && !m_boxStateInfo->dropList.empty())
        ShowItemTips(m_boxStateInfo->dropList.front());
    else
        HideItemTips();
}
