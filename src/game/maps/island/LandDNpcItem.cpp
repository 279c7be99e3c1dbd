/*
 * Runs one trade with somebody who stands on an island. updateItemSprite fetches the row of wishes
 * and whatever is still owed from an earlier trade, and ShowNeeds decides which of the two to
 * show. A tap ends in Answer or ClickTips; once everything is at hand, ClickTips takes it and
 * NpcExhcange either replaces the item or books what it gives in landNpcInfo. While that is set
 * nothing new is asked, and DropItem clears it only when its list has run empty. The same debt is
 * kept in the island's data, so both have to change together.
 */
#include "game/maps/island/LandDNpcItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemSprite.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/IsolaTipDlg.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandDNpcItem, LandPerson, GoBackWork);

// Evaluated while statics are set up, for the sake of the calls; the second family is registered
// only if the first call returns true.
static const bool s_class = IsolaItemCreateCtl::items.OfFamily(FamilyIds::islanders, Use<LandDNpcItem>) &&
                            IsolaItemCreateCtl::items.OfFamily(FamilyIds::guides, Use<LandDNpcItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kGiveThem = 97002;

void LandDNpcItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // The row is looked up once and kept. The debt is searched by id and cell at each update while
    // there is none, which brings back goods that were booked earlier and had found no room.
    if (!exchangNpcInfo)
        exchangNpcInfo = IslandRows::GetNpcDExchangInfo(ToInt(tileInfo->itemId));
    BaseItem::updateItemSprite(tileInfo);
    if (auto island = Data().Island(); island && !landNpcInfo)
        landNpcInfo = island->GetLandNpcInfo(ToInt(tileInfo->itemId), tileInfo->localPos);
    ShowNeeds();
}

// A treasure stays open.
void LandDNpcItem::ShowLook() {
    LandPerson::ShowLook();
    if (auto sprite = Owner().Get<ItemSprite>(); sprite && exchangNpcInfo && exchangNpcInfo->type == ExchangNpcInfo::Treasure && IsDone())
        sprite->SetPicture(ItemRows::IconOf(m_itemInfo->itemId) + "_open");
}

// Wishes

// Who asks again asks for more each time, and then begins anew.
static std::string Turn(const std::string& entries, int turn) {
    // With "3|5|8" and turn 4 the index is 4 % 3 = 1, which gives "5".
    auto parts = Split(entries, '|');
    return parts.empty() ? "" : parts[size_t(turn) % parts.size()];
}

LandDNpcItem::Needs LandDNpcItem::NeedsNow() const {
    Needs needs;
    if (!exchangNpcInfo)
        return needs;
    // Only this type has a count that changes with exchangtime. NpcExhcange picks the reward by
    // the same number and raises it afterwards, so price and reward belong to the same turn.
    if (exchangNpcInfo->type == ExchangNpcInfo::Repeating)
        return {{exchangNpcInfo->needItemId, ToInt(Turn(exchangNpcInfo->needNum, m_tileInfo->exchangtime))}};
    auto ids = exchangNpcInfo->GetNeedItems(), counts = exchangNpcInfo->GetNeeNums();
    // Two parallel lists: with three ids and two counts, only the first two are asked for.
    for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
        needs.emplace_back(ids[i], ToInt(counts[i]));
    return needs;
}

int LandDNpcItem::Have(const std::string& itemId) const {
    auto island = Data().Island();
    return LandPerson::Have(itemId) + (island ? island->GetBagItemNum(ToInt(itemId)) : 0);
}

// A treasure opens once. Who takes what is left over asks as long as more of it can come.
bool LandDNpcItem::IsDone() const {
    // Talk and Asks rely on this: whoever has no row counts as done, so the code behind them can
    // use exchangNpcInfo unchecked.
    if (!exchangNpcInfo)
        return true;
    if (exchangNpcInfo->type == ExchangNpcInfo::Repeating)
        return false;
    // With 5 wanted, 3 at hand and no source left this is done. With 5 at hand it isn't, source or
    // not, so a last trade can still be made.
    if (exchangNpcInfo->type == ExchangNpcInfo::Last)
        return std::ranges::any_of(NeedsNow(), [this](const auto& need) {
            return Have(need.first) < need.second && !IslandSources::Exist(need.first);
        });
    auto island = Data().Island();
    return island && island->BaoZangIsOpen(m_tileInfo->localPos);
}

void LandDNpcItem::ShowNeeds() {
    // What is owed goes before any wish: while landNpcInfo is set the wish stays hidden and the
    // first thing on the list is shown.
    if (m_tileInfo && !m_tileInfo->limit && m_tileInfo->IsOpen() && !landNpcInfo && !IsDone())
        return ShowWish();
    HideWish();
    if (landNpcInfo && !landNpcInfo->dropList.empty())
        ShowItemTips(landNpcInfo->dropList.front());
}

int LandDNpcItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    return landNpcInfo ? Texts::tapToCollect : IsWishing() ? kGiveThem : 0;  // asked each frame, and IsDone searches the board
}

// Trades

void LandDNpcItem::Answer() {
    // No return here: a guide opens the description and then still drops what is owed, or talks.
    if (m_itemInfo->itemType == FamilyIds::guides)
        DialogManager::Open("LandTypeCDesc");
    if (landNpcInfo)
        DropItem();
    else if (!IsDone())
        Talk();
}

// People talk about their wish, and show the way only where there is one. Treasures have no words, and open.
void LandDNpcItem::Talk() {
    constexpr int kStillMissing = 97005, kThatIsAll = 97006;
    if (exchangNpcInfo->type == ExchangNpcInfo::Treasure)
        ClickTips();
    else if (CheckAllComplete())
        SwitchTo(kThatIsAll);
    else if (IslandSources::Of(Missing()))
        SwitchTo(kStillMissing);
}

// One behind the other; a handful says enough.
static void FlyOutOfBag(const std::string& itemId, int count, const Object& taker) {
    constexpr int kMost = 5;
    constexpr float kFlight = 0.35f, kApart = 0.07f;
    Object* bag = SideButtons::Of("LandBagBtn");
    // Of 12 pieces 5 fly, the last with a delay of 0.28 s. Without a bag button none do, which
    // changes nothing in the trade: the bag has paid before.
    for (int i = 0; bag && i < std::min(count, kMost); ++i) {
        Object* piece = FlyingReward::Create(itemId, 0, Scene::Find("Canvas"), bag->Position());
        MoveTo(piece, taker.Position(), kFlight).SetDelay(kApart * float(i)).OnEnd([piece] { piece->Destroy(); });
    }
}

void LandDNpcItem::ClickTips() {
    if (!Asks())
        return;
    // Checked before the first Take, so nothing is taken for a wish that can't be met in full.
    if (!CheckAllComplete())
        return LeadTo(Missing());
    // What Take leaves unpaid, say 2 of 5, comes out of the bag.
    for (const auto& [id, count] : NeedsNow())
        if (int rest = Take(id, count); rest > 0) {
            Data().Island()->RemoveItemInBagInfo(ToInt(id), rest);
            FlyOutOfBag(id, rest, Owner());
        }
    NpcExhcange();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

void LandDNpcItem::ClickNeed(int itemId) {
    if (CheckAllComplete())
        ClickTips();
    else if (Asks())
        LeadTo(ToText(itemId));
}

// Whoever is asked for the first time learns that things come out of others.
void LandDNpcItem::LeadTo(const std::string& itemId) const {
    Object* source = IslandSources::Of(itemId);
    if (PartOf<BaseItem>(source) && exchangNpcInfo->type == ExchangNpcInfo::First)
        return IsolaTipDlg::Open(*source);
    Hooks::showTip(kGiveThem);
    IslandSources::Show(source);
}

void LandDNpcItem::NpcExhcange() {
    auto island = Data().Island();
    // Copied, and the board fetched early, because the item goes with DestroyItem: from there on
    // that branch may use locals only, and so may the lines after both branches.
    std::string cell = m_tileInfo->localPos;
    int dropId = exchangNpcInfo->dropId;
    if (exchangNpcInfo->type == ExchangNpcInfo::Repeating)
        dropId = ToInt(Turn(exchangNpcInfo->dropstr, m_tileInfo->exchangtime));
    ItemCreateFactory& board = Board();
    Sounds::Play("order_complete");
    if (dropId == 0) {
        std::string leaves = exchangNpcInfo->yuandiId ? ToText(exchangNpcInfo->yuandiId) : "";
        Owner().Send("DestroyItem");
        Object* left = leaves.empty() ? nullptr : board.CreateItemByIdLocal(leaves, cell);
        // The arrow is for the first thing left behind on this island; the flag is set only if
        // something was really created.
        if (left && !std::exchange(island->npcexchangguid, true))
            left->Send("ShowJianTou", 3.f);
        IslandPeople::UpdateWaiting(board);
    } else {
        auto drops = CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(dropId));
        // Booked before anything falls and saved below, so that goods without room are still owed
        // later.
        landNpcInfo = std::make_shared<LandNpcInfo>(LandNpcInfo{ToInt(m_tileInfo->itemId), drops, cell});
        island->AddLandNpcInfo(landNpcInfo);
        // IsDone looks this cell up, so trades that are neither Repeating nor Last happen once.
        island->AddToOpenBaoZang(cell);
        ++m_tileInfo->exchangtime;
        board.Map().UpdateOpenMapDic(m_tileInfo);
        ShowNeeds();
        // Within this half second a tap can already collect through Answer, or GoBackWork can
        // cancel, hence the check before DropItem.
        After(&Owner(), 0.5f, [this] {
            ClickAni();
            ShowLook();
            if (landNpcInfo)
                DropItem();
        });
    }
    Data().SaveIsolaStateInfo();
    if (auto land = Scene::Find<IsolaMapCreateCtl>())
        land->OpenBeside(Cell::Of(cell));
    board.Map().OpenAllNear(cell);
}

void LandDNpcItem::DropItem() {
    if (Board().CreateItemByList(landNpcInfo->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    // While something is left in the list landNpcInfo stays set, and the next tap tries again to
    // find room.
    if (landNpcInfo->dropList.empty()) {
        HideItemTips();
        Data().Island()->RemoveLandNpcInfo(std::exchange(landNpcInfo, nullptr));
    }
    Data().SaveIsolaStateInfo();
    // Comes last because it reads landNpcInfo: with the debt gone a repeating wish shows up again,
    // with the count of its next turn.
    ShowNeeds();
}

void LandDNpcItem::GoBackWork() {
    // Cancels the debt without dropping anything, here and in the island's data.
    if (auto owed = std::exchange(landNpcInfo, nullptr)) {
        Data().Island()->RemoveLandNpcInfo(owed);
        Data().SaveIsolaStateInfo();
    }
}
