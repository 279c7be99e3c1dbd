#include "game/calendar/EventItems.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/HelpPages.h"
#include "game/ui/Rewards.h"

void EventItems::Place(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    Object* item = board->GetItemByItemId(itemId);
    if (!item)
        item = board->CreateItemByPosition(itemId, place);
    if (!item)
        return Hooks::showTip(Texts::boardIsFull);
    LeadTo(item);
}

void EventItems::LeadTo(Object* item) {
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
    item->Send("ShowJianTou", 3.f);
}

Object* EventItems::Spot(Object& item) {
    Object* spot = item.Find("spot") ? item.Find("spot") : Object::Create("spot", &item);
    spot->SetSize({1.1f, 1.1f});
    spot->SetLocalPosition({0, 0.2f});
    return spot;
}

// After a start things take some frames to come.
static bool Holds(const GameMapInfoManager& map, const std::string& itemId) {
    return std::any_of(map.m_openDic.begin(), map.m_openDic.end(), [&](const auto& cell) { return cell.second->itemId == itemId; });
}

void EventItems::Restore(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (board && !board->GetItemByItemId(itemId) && !Holds(board->Map(), itemId))
        board->CreateItemByPosition(itemId, place);
}

bool EventItems::Wither(const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    Object* item = board ? board->GetItemByItemId(itemId) : nullptr;
    if (!item)
        return board && !Holds(board->Map(), itemId);
    const auto& work = item->Get<KanFaItem>()->Work();
    if (*work.state != FellingItem::Progress::Idle || !work.drops->empty())
        return false;
    item->Send("DestroyItem");
    return true;
}

void EventItems::Deliver(std::vector<std::string>& waiting) {
    std::vector<ItemReawrdInfo> rewards;
    for (const std::string& item : std::exchange(waiting, {})) {
        Rec<ItemChangeInfo> change = GameModelManager::Instance().GetChangeInfo(item);
        rewards.push_back({ToInt(change ? change->nItemId : item), 1});
    }
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, View::ShownNow().Centre());
}

void EventItems::StaminaFlies(int event, const std::string& tag, std::function<bool()> counts) {
    BaseItem::tiLiUsed.Add(event, [=](BaseItem& item, int stamina) {
        if (counts())
            Hooks::rewardFlies(tag, item.Owner().Position(), stamina);
    });
}

void EventItems::HandIn(const Items& items, std::function<bool(const std::string&)> wanted,
                        std::function<void(const std::string&)> pay) {
    ItemCreateManager::taps.OfIds(items, [=](BaseItem& tapped) {
        if (!wanted(tapped.Info()->itemId))
            return false;
        ItemCreateFactory::Items all;
        for (const std::string& item : items)
            if (wanted(item))
                std::ranges::copy(tapped.Board().GetObjsWithOutSelf(item, &tapped.Owner()), std::back_inserter(all));
        tapped.Board().CollectAll(
            &tapped.Owner(), all, [&](const ItemInfo& info, Vec3) { pay(info.itemId); },
            [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
        return true;
    }, Texts::tapToCollect);
}

void EventItems::ShowEffect(const char* layout, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    Object* effect = Layouts::Create(layout, &board->Owner());
    effect->SetPosition(place + effect->LocalPosition() * View::unit + Vec3(0, 0, -1));
    effect->SetLocalScale(View::unit);
}

bool EventItems::Explain(const std::vector<const char*>& families, const std::string& help, int page) {
    for (const char* family : families)
        ItemCreateManager::taps.OfFamily(family, [=](BaseItem& item) {
            ItemButton::Toggle(&item.Owner(), [=] { Help(help, page); });
            return false;
        });
    return true;
}

void EventItems::Help(const std::string& help, int page) {
    if (auto* pages = DialogManager::Open<HelpPages>(help))
        pages->only = page;
}

GiftTrack::Gift GiftRow::AsGift() const {
    return {needJf, {{ToInt(GiftTrack::ForSeason(rewardList)), ToInt(GiftTrack::ForSeason(rewardNumList))}}};
}

GiftTrack::Gift ChosenGiftRow::AsGift() const {
    constexpr int kMonuments = 14, kFirstFriends = 2;
    if (type == Season)
        return {needJf, GiftTrack::ParseRewards(GiftTrack::ForSeason(rewardList))};
    int entry = type == Monument ? std::clamp(PlayerView::Now().statueActiveLevel(), 0, kMonuments - 1)
                                 : std::max(GameData::Instance().playInfo->roleLevel - kFirstFriends, 0);
    return {needJf, GiftTrack::ParseRewards(EntryAt(Split(rewardList.at(0), ';'), entry))};
}
