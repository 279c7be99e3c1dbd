#include "game/board/BaseItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/draw/Particles.h"
#include "engine/draw/View.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"

COMPONENT(BaseItem, Component, ClickPrefaItem, PlayComoseEffect, updateCompose, ShowJianTou);

constexpr float kHeight = 60;  // canvas units of an ordinary item

void BaseItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    m_tileInfo = tileInfo;
    m_itemInfo = GameModelManager::Instance().GetItemInfoById(tileInfo->itemId);
    auto* sprite = Owner().Get<Sprite>();
    if (!sprite || !m_itemInfo)
        return;
    sprite->SetPicture("itemIcon/" + m_itemInfo->pic);
    sprite->SetHeight(kHeight * (m_itemInfo->itemSize > 1 ? 1.45f : 1));
    sprite->SetShadow(true);
    sprite->SetLook(tileInfo->limit ? Look::Grey : Look::Normal);
    updateCompose();
}

void BaseItem::UpdateSortOrder(int index) {
    Cell cell = m_tileInfo ? Cell::Of(m_tileInfo->localPos) : Cell();
    if (auto* sprite = Owner().Get<Sprite>()) {
        sprite->SetOrder(index == 0 ? -(cell.x + cell.y) : index);
        sprite->SetLayer(index == 0 ? Layer::Default : Layer::feiji);
    }
}

void BaseItem::updateCompose() {
    Owner().Send("updateComposeState", m_itemInfo && !m_itemInfo->composeId.empty() && !m_tileInfo->limit);
}

// Pressed together and back, as something soft is.
void BaseItem::ClickAni() {
    Tweens::KillId("lift", &Owner());
    Sequence squash = Sequence::On(&Owner());
    squash.Append(ScaleTo(&Owner(), {1.2f, 0.8f, 1}, 0.1f).SetEase(Ease::InQuad));
    squash.Append(ScaleTo(&Owner(), 1, 0.1f).SetEase(Ease::InQuad));
    squash.SetId("lift", &Owner());
}

void BaseItem::FlyToEndPos(Vec3 endPos) {
    Vec3 start = Owner().Position();
    Vec3 bend = CommonUtils::CalcControlPosUp(start, endPos, 2, {0, 1});
    UpdateSortOrder(200);
    Ref<BaseItem> self = this;
    PathTo(&Owner(), BezierUtils::GetBeizerPointList(start, bend, endPos, 12), 0.5f, false)
        .SetId("board", &Owner())
        .OnEnd([self] { self->UpdateSortOrder(0); });
}

void BaseItem::PlayComoseEffect() {
    Owner().SetLocalScale(0.3f);
    ScaleTo(&Owner(), 1, 0.35f).SetEase(Ease::OutBack);
    Object* stars = Object::Create("mergeStars", Owner().Parent());
    stars->SetPosition(Owner().Position() + Vec3(0, 0, -1));
    stars->SetLocalScale(View::unit);
    ParticleStyle style;
    style.picture = "skin/star_bit";
    style.burst = 9;
    style.speed = 190;
    style.gravity = -260;
    style.size = 30;
    Particles& particles = stars->Add<Particles>();
    particles.SetLayer(Layer::feiji);
    particles.SetStyle(style);
    Object* ring = Object::Create("mergeRing", stars);
    ring->SetSize({110, 70});
    auto& image = ring->Add<Image>();
    image.SetPicture("skin/ring");
    image.SetLayer(Layer::feiji);
    ring->SetLocalScale(0.3f);
    ScaleTo(ring, 1.5f, 0.35f);
    FadeTo(ring, 0, 0.35f);
    stars->Destroy(1.2f);
}
