/*
 * Draws one way to stamina and carries out its button. UpdateTiLiView sets the shop and the cell,
 * which the other methods need, and Show then switches on the parts that fit the cell's type.
 * While the item is shown it listens for FRESHSHOPTILIITEM, so a purchase or a change of state in
 * one item makes the others redraw too. Packs and left coins are paid by the wallet, videos by
 * watching; in these cases the shop's give hands out the stamina.
 */
#include "game/shop/goods/BuyTiLiItem.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/shop/goods/Sold.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/TestCtl.h"
#include "game/ui/Wallet.h"

COMPONENT(BuyTiLiItem, Component, ClickBuyBtn, ClickVideo, ClickGetGuaGuaCai, ClickShuoMing);

constexpr int kPackGives = 90;

void BuyTiLiItem::Hear(bool on) {
    EventManager::Hear(on, this, {{EventType::FRESHSHOPTILIITEM, &BuyTiLiItem::OnFresh}});
}

void BuyTiLiItem::UpdateTiLiView(const TiLiShop& shop, const Rec<BuyTiLiInfo>& cell) {
    static const std::map<int, std::pair<int, const char*>> kLooks{
        {BuyTiLiInfo::ScratchCard, {540, "shop/card"}}, {BuyTiLiInfo::Pack, {390, "shop/pack"}},
        {BuyTiLiInfo::LeftCoins, {530, "shop/swap"}}, {BuyTiLiInfo::Video, {470, "shop/video"}}};
    m_shop = &shop;
    m_tiliInfo = cell;
    // Throws for a type without an entry; a new type needs one here as well as a case in Show.
    const auto& [title, picture] = kLooks.at(cell->type);
    At<Label>("title").SetText(Texts::Of(title));
    At<Image>("icon").SetPicture(picture);
    At<Image>("num/icon").SetPicture(shop.icon);
    Show();
}

void BuyTiLiItem::HideParts() {
    // Each redraw starts from nothing, so a part that can be switched on has to be in this list or
    // it would stay from the state before.
    for (const char* part : {"num", "help", "discount", "time", "buybtn", "freebtn", "lingqu", "videobtn", "weihao", "graybtn"})
        Owner().Find(part)->SetActive(false);
}

void BuyTiLiItem::ShowNoOpen() {
    constexpr int kOpensLater = 410;
    HideParts();
    At<Label>("title").SetText(Texts::Of(kOpensLater));
    for (const char* part : {"weihao", "graybtn"})
        Owner().Find(part)->SetActive(true);
}

void BuyTiLiItem::Show() {
    HideParts();
    // A card keeps 0, as its yield isn't known before scratching, and the number is then hidden.
    m_gives = 0;
    switch (m_tiliInfo->type) {
        case BuyTiLiInfo::ScratchCard:
            Owner().Find("help")->SetActive(true);
            ShowTurn("lingqu");
            break;
        case BuyTiLiInfo::Pack:
            m_gives = kPackGives;
            ShowPack();
            break;
        case BuyTiLiInfo::LeftCoins:
            m_gives = m_shop->LeftCoinsGive();
            // With nothing left over the whole item goes. The return matters: the lines after the
            // switch would still work on its parts.
            if (m_gives < 1)
                return Owner().Destroy();
            // Ten coins for each point of stamina: 12 points cost 120. ClickBuyBtn reckons the
            // same way, so both places have to change together.
            ShowPrice(m_gives * 10);
            break;
        default:
            m_gives = m_tiliInfo->GetVideoTiLi();
            ShowTurn("videobtn");
    }
    Owner().Find("num")->SetActive(m_gives > 0);
    At<Label>("num/text").SetText("+" + ToText(m_gives));
}

void BuyTiLiItem::ShowPrice(int coins) {
    Owner().Find(coins > 0 ? "buybtn" : "freebtn")->SetActive(true);
    At<Label>("buybtn/row/text").SetText(ToText(coins));
}

// How much cheaper this pack is than the dearest, and for how long the price stays up.
void BuyTiLiItem::ShowPack() {
    int price = m_tiliInfo->GetCostBuyTime();
    // Against the dearest of 1050, 350 is a third and 700 two thirds, hence the two texts. They
    // are fixed and don't follow other prices in buyList. The free pack matches neither price and
    // shows no discount.
    const char* off = price == m_tiliInfo->buyList.at(0) ? "-67%" : price == m_tiliInfo->buyList.at(1) ? "-33%" : nullptr;
    Owner().Find("discount")->SetActive(off);
    if (off)
        At<Label>("discount/text").SetText(off);
    ShowPrice(price);
    // No time is running, so there is no moment at which the price would fall.
    if (m_tiliInfo->freshTime < 1)
        return;
    Owner().Find("time")->SetActive(true);
    // The seconds were counted at curTime, so their sum is the moment when they are over. Show
    // then draws the pack again.
    At<Countdown>("time").Until(m_tiliInfo->curTime + m_tiliInfo->freshTime, [this] { Show(); });
}

// There is one, or the time until there is.
void BuyTiLiItem::ShowTurn(const char* button) {
    bool ready = m_tiliInfo->getState == BuyTiLiInfo::Ready;
    Owner().Find(ready ? button : "time")->SetActive(true);
    if (ready)
        return;
    int pause = m_tiliInfo->type == BuyTiLiInfo::Video ? Platfrom::Instance().VideoTiLiFresh() : 0;
    // With a pause the next video depends on when the last one was watched; without it, on the
    // fixed hours of the day.
    int64_t next = pause ? m_tiliInfo->lastfreshTime + pause : m_tiliInfo->GetNextFreshTime();
    At<Countdown>("time").Until(next);
}

void BuyTiLiItem::ClickBuyBtn() {
    if (m_tiliInfo->type == BuyTiLiInfo::Pack)
        return Wallet::Pay({ItemIds::kCoins, m_tiliInfo->GetCostBuyTime()}, this, [this] { BuyPack(); });
    const int gives = m_shop->LeftCoinsGive();
    // Nothing is charged; the player sees the new amount and has to click again.
    if (gives != m_gives)  // more coins have come meanwhile
        return Show();
    // Takes the amount along, so that what is handed out is what was paid for, even if the left
    // coins change before payment is done.
    Wallet::Pay({ItemIds::kCoins, gives * 10}, this, [this, gives] {
        Sounds::Play("get_energy");
        m_shop->give(gives, Owner().Position());
        if (m_shop->countsTasks)
            Sold::Count();
    });
    EventManager::dispatchEvent(EventType::FRESHSHOPTILIITEM);
}

void BuyTiLiItem::BuyPack() {
    BuyTiLiInfo& pack = *m_tiliInfo;
    // Read before buyTime goes up, as the price depends on it.
    const int price = pack.GetCostBuyTime();
    // The first pack, the free one, starts no time. The second does, and those bought while it
    // runs don't make it longer.
    if (++pack.buyTime > 1 && pack.freshTime < 1) {
        pack.freshTime = m_shop->packPause;
        pack.freshState = true;
        pack.curTime = Clock::Now();
    }
    // Saved before anything is handed out, so the count of packs is stored by the time the stamina
    // arrives.
    m_shop->save();
    Sounds::Play("get_energy");
    m_shop->give(kPackGives, Owner().Position());
    if (m_shop->countsTasks) {
        AdManager::GameBuryingPoint(price > 0 ? "901" : "902");
        Sold::Count();
    }
    EventManager::dispatchEvent(EventType::FRESHSHOPTILIITEM);
}

// A video that was seen to its end counts also when the shop has closed.
void BuyTiLiItem::ClickVideo() {
    // Takes copies and not the item itself, which may be gone when the video ends. The shop is
    // held as a plain pointer and therefore has to outlive the video.
    AdManager::playRewardAds([shop = m_shop, cell = m_tiliInfo, from = Owner().Position()] {
        // Read before the count goes up: after 10 videos the next still gives 30, and the one
        // after it 20.
        int gives = cell->GetVideoTiLi();
        cell->isfreeTime = false;
        cell->lastfreshTime = Clock::Now();
        ++cell->buyTime;
        // Last of the changes, because its event makes the items redraw, and they read the time
        // and the count set above.
        cell->SetTiLiState(BuyTiLiInfo::Taken);
        shop->save();
        Sounds::Play("get_energy");
        shop->give(gives, from);
        AdManager::GameBuryingPoint("957");
    }, {});
}

void BuyTiLiItem::ClickGetGuaGuaCai() { DialogManager::Open("GuaGuaCaiDialog"); }
void BuyTiLiItem::ClickShuoMing() { DialogManager::Open("GuaGuaCaiAlertPanel"); }

// A row for testers: it opens the shop and makes its items look locked. The delay belongs to no
// object, so it runs even if the caller has closed.
static const bool s_row = TestCtl::Add(19, {"skin/lock", "450", [](const std::string&) {
    DialogManager::Call("OpenStrengthShop");
    After(nullptr, 0.1f, [] {  // when it is filled
        for (const auto& way : Scene::FindAll<BuyTiLiItem>())
            way->ShowNoOpen();
    });
    return true;
}});
