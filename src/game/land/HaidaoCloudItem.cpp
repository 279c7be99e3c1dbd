/*
 * Shows on a cloud how far the gems spent go towards its plot's price, and parts it when they
 * suffice. The two gem events and the first frame lead to the same refresh, which does nothing
 * unless this plot is the current one. It draws the progress and then tests the price; a free plot
 * waits for its button instead. Both ways end in Lift, which announces the opened plot. The
 * counter lies in the player's profile and is shared by all these clouds.
 */
#include "game/land/HaidaoCloudItem.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/LandRows.h"
#include "game/ui/DialogManager.h"

COMPONENT(HaidaoCloudItem, PlotCloud, ClickEvent, ClickOpenBtn);

constexpr int kCoveStory = 2600;

void HaidaoCloudItem::Create(const Rec<ZuanshiDikuaiInfo>& plot, Object* parent) {
    auto cloud = Layouts::Create("haidaoCloud", parent)->Get<HaidaoCloudItem>();
    cloud->StandOn(Cell::Of(plot->post));
    cloud->m_unlockInfo = plot;
}

void HaidaoCloudItem::OnShow() {
    for (EventType type : {EventType::USEZUANSHI, EventType::UPDATEOPENZSDIKUAITILE})
        EventManager::addEventListener(type, {this, &HaidaoCloudItem::OnGemsSpent});
}

void HaidaoCloudItem::OnHide() {
    for (EventType type : {EventType::USEZUANSHI, EventType::UPDATEOPENZSDIKUAITILE})
        EventManager::removeEventListener(type, {this, &HaidaoCloudItem::OnGemsSpent});
}

void HaidaoCloudItem::Update() {
    // An unset plot is turned away by itself, since two empty records would compare equal.
    if (!m_unlockInfo || m_unlockInfo != LandRows::GetCurOpenZsDikuai())
        return;
    ShowProgress();
    OpenZsDikuaiTile();
}

void HaidaoCloudItem::ShowProgress() {
    const bool free = m_unlockInfo->IsFree();
    auto price = Owner().Find("price");
    price->SetActive(true);
    price->Find("open")->SetActive(free);
    price->Find("progressbar")->SetActive(!free);
    Hang(*price);
    // A free plot must leave here, before its price is used as a divisor. With 30 spent of 120,
    // the text reads 30/120 and the slider stands at 0.25.
    if (free)
        return;
    int spent = GameData::Instance().playInfo->useZuanshi;
    At<Label>("price/progressbar/text").SetText(ToText(spent) + "/" + ToText(m_unlockInfo->needZs));
    At<Slider>("price/progressbar").SetValue(float(spent) / float(m_unlockInfo->needZs));
}

// What was spent beyond the price counts towards the next.
void HaidaoCloudItem::OpenZsDikuaiTile() {
    auto& profile = GameData::Instance().playInfo;
    // A price of 0 would be reached at once, so it is excluded.
    if (m_unlockInfo->needZs == 0 || profile->useZuanshi < m_unlockInfo->needZs)
        return;
    // With 130 spent on a price of 100, 30 remain. This is saved before Lift, so whoever hears its
    // event finds the lowered counter.
    profile->useZuanshi -= m_unlockInfo->needZs;
    profile.Save();
    Lift();
}

void HaidaoCloudItem::Lift() {
    DriftAway();
    EventManager::dispatchEvent(EventType::OPENZSDIKUAITILE, m_unlockInfo);
}

void HaidaoCloudItem::ClickOpenBtn() {
    if (CommondInfo::usemagent)
        return;
    Lift();
    EventManager::dispatchEvent(EventType::PLAYSTORY, kCoveStory);
}

void HaidaoCloudItem::ClickEvent() {
    if (m_unlockInfo == LandRows::GetCurOpenZsDikuai() && !CommondInfo::usemagent)
        DialogManager::Open("ZsDikuaiShowPanel");
}
