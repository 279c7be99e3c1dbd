/*
 * Lets an inhabitant of the island trade: it shows wishes, takes the things and hands out or
 * leaves something in return. A tap goes through ClickPrefaItem to ClickTips, which either points
 * at what is missing or calls Take for each need and then NpcExhcange. What is given becomes a
 * LandNpcInfo kept in the island's state, and DropItem empties it onto the board, over several
 * taps if needed. While such a debt exists no new wish is shown or accepted.
 */
#include "game/island/LandDNpcItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"

COMPONENT(LandDNpcItem, BaseItem, GoBackWork, ClickTips);

static const bool s_class = IsolaItemCreateCtl::items.OfFamily("2010", Use<LandDNpcItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kGiveThem = 97002;

void LandDNpcItem::Hear(bool on) {
    // Each of these events may change what is at hand or whether the cell is open, so they all
    // lead to ShowNeeds.
    EventManager::Hear(on, this, {
        {EventType::RECYCLETASKFRESH, &LandDNpcItem::OnNews},
        {EventType::OPENLOCKTILE, &LandDNpcItem::OnNews},
        {EventType::INITMAINITEMCOMPLETE, &LandDNpcItem::OnNews},
    });
}

void LandDNpcItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    BaseItem::updateItemSprite(tileInfo);
    if (!exchangNpcInfo)
        exchangNpcInfo = IsolaDataCtl::GetNpcDExchangInfo(ToInt(tileInfo->itemId));
    // A debt is found again by item and cell, so what was owed when the island was left can still
    // be collected. One already held is not replaced.
    if (auto island = Data().Island(); island && !landNpcInfo)
        landNpcInfo = island->GetLandNpcInfo(ToInt(tileInfo->itemId), tileInfo->localPos);
    ShowNeeds();
}

// Wishes

// Who asks again asks for more each time, and then begins anew.
static std::string Turn(const std::string& entries, int turn) {
    // The turn wraps around: of "5|8|12", turns 0, 1 and 2 give 5, 8 and 12, and turn 3 gives 5
    // again.
    auto parts = Split(entries, '|');
    return parts.empty() ? "" : parts[size_t(turn) % parts.size()];
}

LandDNpcItem::Needs LandDNpcItem::NeedsNow() const {
    Needs needs;
    if (!exchangNpcInfo)
        return needs;
    if (exchangNpcInfo->type == Repeating)
        return {{exchangNpcInfo->needItemId, ToInt(Turn(exchangNpcInfo->needNum, m_tileInfo->exchangtime))}};
    auto ids = exchangNpcInfo->GetNeedItems(), counts = exchangNpcInfo->GetNeeNums();
    // Ids and counts are paired by position; if one list is longer, its surplus is ignored.
    for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
        needs.emplace_back(ids[i], ToInt(counts[i]));
    return needs;
}

int LandDNpcItem::Have(const std::string& itemId) const {
    auto island = Data().Island();
    return Board().GetItemNumById(itemId) + (island ? island->GetBagItemNum(ToInt(itemId)) : 0);
}

bool LandDNpcItem::CheckAllComplete() const {
    Needs needs = NeedsNow();
    // An empty list must be ruled out first, since all_of is true for it and the trade would go
    // through for nothing.
    return !needs.empty() && std::ranges::all_of(needs, [this](const auto& need) { return Have(need.first) >= need.second; });
}

// A treasure opens once.
bool LandDNpcItem::IsDone() const {
    auto island = Data().Island();
    // NpcExhcange records the cell as opened for every kind that drops something, so those that go
    // on asking have to be excepted here. Without a row in the table there is nothing to ask,
    // which counts as done.
    return !exchangNpcInfo || (exchangNpcInfo->type != Last && exchangNpcInfo->type != Repeating && island &&
                               island->BaoZangIsOpen(m_tileInfo->localPos));
}

void LandDNpcItem::ShowNeeds() {
    if (!m_tileInfo || m_tileInfo->limit || !m_tileInfo->IsOpen() || landNpcInfo || IsDone()) {
        if (m_tips)
            m_tips->Destroy();
        // While something is owed, the first thing still to come is shown in place of the wishes.
        if (landNpcInfo && !landNpcInfo->dropList.empty())
            ShowItemTips(landNpcInfo->dropList.front());
        return;
    }
    if (!m_tips)
        m_tips = Layouts::Create("LandDNpcTaskTips", &Owner());
    Object* row = m_tips->Find("view/needs");
    Needs needs = NeedsNow();
    m_tips->Find("view")->SetSize({28 + 66 * float(needs.size()), 86});
    // Child 0 is the pattern and is never filled, so there is one child more than there are needs:
    // two needs make three children, and need 0 goes into child 1.
    while (row->ChildCount() <= int(needs.size()))
        row->ChildAt(0)->Copy(row)->SetActive(true);
    for (size_t i = 0; i < needs.size(); ++i) {
        const auto& [id, count] = needs[i];
        Object* cell = row->ChildAt(int(i) + 1);
        int have = Have(id);
        cell->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(id));
        // The number at hand is capped for display, so 5 of 3 reads "3/3".
        cell->Find("num")->Get<Label>()->SetText(ToText(std::min(have, count)) + "/" + ToText(count));
        cell->Find("check")->SetActive(have >= count);
    }
}

int LandDNpcItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    return landNpcInfo ? Texts::tapToCollect : IsDone() ? 0 : kGiveThem;
}

// Trades

void LandDNpcItem::ClickPrefaItem() {
    ClickAni();
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    Sounds::Play("object_tap");
    if (landNpcInfo)
        DropItem();
    else if (!IsDone())
        ClickTips();
}

void LandDNpcItem::ClickTips() {
    // ClickTips can also be called without going through ClickPrefaItem, so it checks for itself.
    if (landNpcInfo || m_tileInfo->limit || IsDone())
        return;
    if (!CheckAllComplete()) {
        for (const auto& [id, count] : NeedsNow())
            if (Have(id) < count)
                return PointAt(id);
        return;
    }
    // All needs are taken before the exchange, which may raise the turn and with it change what
    // NeedsNow returns, or destroy this item.
    for (const auto& [id, count] : NeedsNow())
        Take(id, count);
    NpcExhcange();
}

// It lies somewhere, or comes out of something that does.
void LandDNpcItem::PointAt(const std::string& itemId) const {
    Hooks::showTip(kGiveThem);
    auto info = GameModelManager::Instance().GetItemInfoById(itemId);
    // Things that come out of others are sought by those sources, in their listed order; the first
    // one found on the board gets the camera and the arrow.
    auto places = info && !info->dorpparent.empty() ? Split(info->dorpparent, ';') : std::vector{itemId};
    for (const std::string& place : places)
        if (Object* item = Board().GetItemByItemId(place)) {
            EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
            return item->Send("ShowJianTou", 3.f);
        }
}

// First from the board, then out of the bag. What flies only shows it.
void LandDNpcItem::Take(const std::string& itemId, int count) const {
    constexpr float kFlight = 0.35f;
    auto items = Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && info.itemId == itemId; });
    items.resize(std::min(items.size(), size_t(count)));
    for (Object* item : items) {
        // The copy is made before the original is destroyed, and hangs on the board so that it
        // outlives it.
        Object* flying = item->CopyLook(&Board().Owner());
        item->Send("DestroyItem");
        MoveTo(flying, Owner().Position(), kFlight).SetEase(Ease::OutSine);
        flying->Destroy(kFlight);
    }
    // If five are needed and three lay on the board, the remaining two leave the bag.
    if (int rest = count - int(items.size()); rest > 0)
        Data().Island()->RemoveItemInBagInfo(ToInt(itemId), rest);
}

void LandDNpcItem::NpcExhcange() {
    auto island = Data().Island();
    // The cell is copied, and the board fetched below, before DestroyItem may take this item away;
    // both are still needed at the end.
    std::string cell = m_tileInfo->localPos;
    int dropId = exchangNpcInfo->dropId;
    // The gift follows the same turn as the wish, so exchangtime may rise only after this has been
    // read.
    if (exchangNpcInfo->type == Repeating)
        dropId = ToInt(Turn(exchangNpcInfo->dropstr, m_tileInfo->exchangtime));
    ItemCreateFactory& board = Board();
    Sounds::Play("order_complete");
    if (dropId == 0) {
        std::string leaves = exchangNpcInfo->yuandiId ? ToText(exchangNpcInfo->yuandiId) : "";
        // The item goes first, so that its cell is free for what it leaves behind.
        Owner().Send("DestroyItem");
        if (!leaves.empty())
            board.CreateItemByIdLocal(leaves, cell);
    } else {
        auto drops = CommonUtils::AddCreateItemToList(GameModelManager::Instance().GetDropItemList(dropId));
        landNpcInfo = std::make_shared<LandNpcInfo>(LandNpcInfo{ToInt(m_tileInfo->itemId), drops, cell});
        // The debt enters the island's state and is saved before anything drops, so leaving during
        // the short delay does not lose it.
        island->AddLandNpcInfo(landNpcInfo);
        island->AddToOpenBaoZang(cell);
        ++m_tileInfo->exchangtime;
        board.Map().UpdateOpenMapDic(m_tileInfo);
        ShowNeeds();
        After(&Owner(), 0.5f, [this] {
            ClickAni();
            // A tap during the half second may already have emptied the debt, so it is asked for
            // again.
            if (landNpcInfo)
                DropItem();
        });
    }
    Data().SaveIsolaStateInfo();
    board.Map().OpenAllNear(cell);
}

void LandDNpcItem::DropItem() {
    if (Board().CreateItemByList(landNpcInfo->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    // Things still in the list stay owed and the next tap tries again. Once it is empty the field
    // is cleared before ShowNeeds, which can then show a repeating wish anew.
    if (landNpcInfo->dropList.empty()) {
        HideItemTips();
        Data().Island()->RemoveLandNpcInfo(std::exchange(landNpcInfo, nullptr));
    }
    Data().SaveIsolaStateInfo();
    ShowNeeds();
}

void LandDNpcItem::GoBackWork() {
    // Gives up the debt without dropping what is left of it.
    if (auto owed = std::exchange(landNpcInfo, nullptr)) {
        Data().Island()->RemoveLandNpcInfo(owed);
        Data().SaveIsolaStateInfo();
    }
}
