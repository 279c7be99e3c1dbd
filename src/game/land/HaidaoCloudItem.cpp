#include "game/land/HaidaoCloudItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "engine/world/Grid.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/ui/DialogManager.h"

COMPONENT(HaidaoCloudItem, Component, ClickEvent, ClickOpenBtn);

constexpr int kCoveStory = 2600;

void HaidaoCloudItem::Create(const Rec<ZuanshiDikuaiInfo>& plot, Object* parent) {
    Object* cloud = Layouts::Create("haidaoCloud", parent);
    Cell cell = Cell::Of(plot->post);
    cloud->SetPosition(Grid::Centre(cell));
    cloud->Get<Canvas>()->SetOrder(90 - cell.x - cell.y);
    cloud->Get<HaidaoCloudItem>()->m_unlockInfo = plot;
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
    if (!m_unlockInfo || m_unlockInfo != LandRows::GetCurOpenZsDikuai())
        return;
    ShowProgress();
    OpenZsDikuaiTile();
}

void HaidaoCloudItem::ShowProgress() {
    Owner().Get<Canvas>()->SetOrder(GridManager::aboveClouds);
    bool free = m_unlockInfo->IsFree();
    Owner().Find("open")->SetActive(free);
    Owner().Find("progressbar")->SetActive(!free);
    if (free)
        return;
    int spent = GameData::Instance().playInfo->useZuanshi;
    At<Label>("progressbar/text").SetText(ToText(spent) + "/" + ToText(m_unlockInfo->needZs));
    At<Slider>("progressbar").SetValue(float(spent) / float(m_unlockInfo->needZs));
}

// What was spent beyond the price counts towards the next.
void HaidaoCloudItem::OpenZsDikuaiTile() {
    auto& profile = GameData::Instance().playInfo;
    if (m_unlockInfo->needZs == 0 || profile->useZuanshi < m_unlockInfo->needZs)
        return;
    profile->useZuanshi -= m_unlockInfo->needZs;
    profile.Save();
    Lift();
}

// The cell is the player's at once; what drifts away is only a picture.
void HaidaoCloudItem::Lift() {
    Object* picture = Owner().CopyLook(Owner().Parent());
    MoveY(picture, picture->Position().y + 0.8f, 0.7f);
    FadeTo(picture, 0, 0.7f).OnEnd([picture = Ref<Object>(picture)] { picture->Destroy(); });
    Owner().Destroy();
    Sounds::Play("fog_open");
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
