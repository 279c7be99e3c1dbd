// What feeds a producer goes there by a tap too, and its parts are counted while they lie on the board.

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/UnderClouds.h"
#include "game/life/producers/DiaoXiangItem.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/ProducerItem.h"
#include "game/life/producers/StatueDlg.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/UITipsManager.h"

static StatueModel& Statues() { return StatueModel::Instance(); }

// The player sees where it goes, or is told while there is another one to send. A question that comes of it is seen at once.
static bool Send(BaseItem& item, const std::string& producerId) {
    constexpr int kIsOnItsWay = 173002;
    const auto likes = item.Board().GetObjsWithOutSelf(item.Info()->itemId, &item.Owner());
    const bool stays = std::ranges::any_of(likes, [](const Object* like) { return View::Shows(like->Position()); });
    auto producer = PartOf<ProducerItem>(ItemCreateManager::Instance()->GetItemByItemId(producerId));
    if (!producer || !producer->Swallow(*item.Owner().Get<BaseMoveCtl>()))
        return false;
    if (View::Shows(producer->Owner().Position()))
        return true;
    if (stays && !ItemPanel::IsOpen(&producer->Owner()))
        UITipsManager::ShowUiTips(Texts::WithSprites(kIsOnItsWay, producerId));
    else
        EventManager::dispatchEvent(EventType::MOVECAMERA, producer->Owner().Position());
    return true;
}

// A part goes where it belongs. What could still be merged is only offered to the statue.
static bool Feed(BaseItem& item) {
    constexpr int kSend = 970;
    Rec<StatueStateInfo> statue = Statues().OfFamily(item.Info()->itemType);
    if (!statue)
        return false;
    bool isPart = item.Info()->itemId == statue->preItemId;
    if (isPart && Send(item, statue->itemId))
        return true;
    if (isPart && DiaoXiangItem::TellOfClouds(statue->itemId)) {
        UnderClouds::LeadTo(LandRows::GetItemMapConfigPos(statue->itemId));
        return true;
    }
    if (!statue->Built())
        return isPart && (StatueDlg::Explain(*item.Info()), true);
    Object* panel = ItemPanel::Toggle("CollectUI", &item.Owner());
    if (!panel)
        return true;
    panel->At<Label>("view/collbtn/row/text").SetText(Texts::Of(kSend) + " " + Texts::Sprite(statue->itemId));
    panel->Get<CollectUI>()->UpdateCost(ItemIds::experience, ToText(item.Info()->eatExp));
    panel->Get<CollectUI>()->collectCallBack = [&item, statue] { Send(item, statue->itemId); };
    panel->Get<CollectUI>()->OfferHelp([statue] { HowtoUngradeDlg::Explain(statue->itemId, HowtoUngradeDlg::BesideFood); });
    return true;
}

// The barn or the coop to which a part or a grown animal belongs
static Rec<LivesFarmsStateInfo> FarmOf(const ItemInfo& item) {
    LivesFarmsModel& farms = LivesFarmsModel::Instance();
    const std::string home = LivesFarmsModel::HomeOf(item.itemId);
    return home == item.itemId ? farms.GetStateInfoByPreItemId(item.itemId) : farms.GetLiveFarmSateInfoByItemId(home);
}

// Whoever can't use it yet is told how it grows.
static bool BringToFarm(BaseItem& item) {
    auto farm = FarmOf(*item.Info());
    if (!farm || !Send(item, farm->itemId))
        StatueDlg::Explain(*item.Info());
    return true;
}

static const bool s_taps = [] {
    for (const char* family : {"26", "58", "59", "92", "93"})
        ItemCreateManager::taps.OfFamily(family, BringToFarm);
    for (const char* family : {"11", "12", "13", "14", "15", "16", "17", "18", "19", "20", "121", "122", "123", "124"})
        ItemCreateManager::taps.OfFamily(family, Feed);
    return true;
}();

// A part belongs to a building that still lacks it, an animal to one that stands.
static std::string HomeOf(const ItemInfo& item) {
    auto statue = Statues().GetStateInfoByPreItemId(item.itemId);
    if (statue && statue->state < StatueStateInfo::WAITCREATE)
        return statue->itemId;
    auto farm = FarmOf(item);
    const bool takesIt = farm && (farm->preItemId == item.itemId ? farm->state < LivesFarmsStateInfo::Assembled
                                                                 : farm->state == LivesFarmsStateInfo::Built);
    return takesIt ? farm->itemId : "";
}

static const bool s_hints = ItemInfoBar::wanted.Add(MapKind::Main, [](const BaseItem& item) {
    constexpr int kGoesHome = 173001;
    const std::string home = item.Tile()->limit ? "" : HomeOf(*item.Info());
    return home.empty() ? "" : Texts::WithSprites(kGoesHome, home);
});

static void Count(const ItemInfo& info) {
    if (Holds(GameData::statuePreList, info.itemId))
        Statues().UpdateAllPreItem();
    if (LivesFarmsModel::Instance().GetStateInfoByPreItemId(info.itemId))
        LivesFarmsModel::Instance().CountParts();
}

// Some are dug out, or handed to somebody else.
static struct Leavers : Living {
    void OnNews(const EventData&) {
        auto* board = ItemCreateManager::Instance();
        auto isShort = [=](const auto& home) {
            return home->preItemNum > 0 && int(board->GetItemsToGive(home->preItemId).size()) < home->preItemNum;
        };
        if (board && std::ranges::any_of(Statues().statueList, isShort))
            Statues().UpdateAllPreItem();
        if (board && std::ranges::any_of(LivesFarmsModel::Instance().liveFarmsStateList, isShort))
            LivesFarmsModel::Instance().CountParts();
    }
} s_leavers;

static const bool s_counts = [] {
    ItemCreateManager::arrived.Add(kAnyWay, [](const ItemInfo& info, Object*) { Count(info); });
    EventManager::addEventListener(EventType::RECYCLETASKFRESH, {&s_leavers, &Leavers::OnNews});
    return true;
}();
