/*
 * Shows a board item: its look, its place in the drawing order and its motion. updateItemSprite
 * stores the tile and the item row, which the other methods read, and then refreshes look, marks
 * and merge state. Tweens that change the size share the id "lift" while the flight has "board",
 * so a new squash can end an old one without stopping the flight.
 */
#include "game/board/BaseItem.h"

#include <set>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemSprite.h"
#include "game/board/ItemWent.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/GuideBase.h"
#include "game/ui/MapSigns.h"

COMPONENT(BaseItem, Component, ClickPrefaItem, PlayComoseEffect, updateCompose, ShowJianTou, RemoveItemEvent,
          ShowSeaboardPreviewEvent, SelectRedWorkEvent, OnClickLongItem);

void BaseItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    m_tileInfo = tileInfo;
    m_itemInfo = ItemRows::GetItemInfoById(tileInfo->itemId);
    ShowLook();
    ShowMarks();
    updateCompose();
}

void BaseItem::ShowLook() {
    if (auto sprite = Owner().Get<ItemSprite>(); sprite && m_itemInfo)
        sprite->Show(*m_itemInfo, Rests());
}

bool BaseItem::CanMerge() const {
    // The row is tested for null but the tile is not, so once a row is set the tile must be there
    // too.
    return m_itemInfo && !m_itemInfo->composeId.empty() && !m_tileInfo->limit && m_tileInfo->IsOpen();
}

void BaseItem::updateCompose() { Owner().Send("updateComposeState", CanMerge()); }

void BaseItem::UpdateSortOrder(int index) {
    Cell cell = m_tileInfo ? Cell::Of(m_tileInfo->localPos) : Cell();
    if (auto sprite = Owner().Get<ItemSprite>())
        sprite->PlaceAt(index == 0 ? Layer::Default : Layer::feiji, index == 0 ? -(cell.x + cell.y) : index);
}

static const bool s_standsOut = GuideBase::thingStandsOut.Add([](Object& thing, bool stands) {
    if (auto item = thing.GetUp<BaseItem>())
        item->UpdateSortOrder(item->orderAtRest = stands ? GuideBase::beforeThings : 0);
});

int BaseItem::TapHint() const { return m_tileInfo->limit ? Texts::clearFirst : 0; }

bool BaseItem::AwaitsTap() const {
    constexpr int kMealIsReady = 95101, kFriendsWish = 95102, kClearField = 151551;
    static const std::set<int> kAsks{Texts::tapToCollect, Texts::tapToOpen, Texts::sendWorker, kMealIsReady, kFriendsWish, kClearField};
    // A chest counts whatever its hint says. Other kinds count only if the text their TapHint
    // gives is listed in kAsks.
    return m_itemInfo->kindType == ItemInfo::Chest || kAsks.contains(TapHint());
}

bool BaseItem::LacksRoom() const { return NeedsRoom() && !Board().Map().hasIdleTile(); }

// Marks

void BaseItem::Mark(Look look) {
    if (auto sprite = Owner().Get<Sprite>())
        sprite->SetLook(look);
}

// Those that wait there keep on running.
void BaseItem::ShowPanels(bool shown) const {
    for (Canvas* panel : Owner().AllDown<Canvas>())
        Hanging::Show(panel->Owner(), shown);
}

void BaseItem::RemoveItemEvent(int held) {
    bool removable = m_itemInfo && m_itemInfo->isRemove == 1 && !m_tileInfo->limit;
    // With the tool in hand a removable item blinks and the others turn see-through, a locked one
    // too even if its row allows removal.
    Mark(held != 1 ? Look::Normal : removable ? Look::Blink : Look::SeeThrough);
    ShowPanels(held != 1);
}

void BaseItem::ShowSeaboardPreviewEvent(int shown) {
    constexpr int kAboveTheCoast = 102;
    Mark(shown == 1 ? Look::SeeThrough : Look::Normal);
    ShowPanels(shown != 1);
    UpdateSortOrder(shown == 1 ? kAboveTheCoast : 0);
}

void BaseItem::OnClickLongItem(std::pair<std::string, int> rest) {
    // The test is on the id and not on the item, so equal items light up together. One that rests
    // is passed over.
    if (m_itemInfo && m_itemInfo->itemId == rest.first && !Rests())
        Mark(rest.second == 1 ? Look::Glow : Look::Normal);
}

// Motion

// Pressed together and back, as something soft is.
void BaseItem::ClickAni() {
    // A second tap within the 0.2 seconds of the squash would otherwise leave two sequences
    // pulling at the size.
    Tweens::KillId("lift", &Owner());
    Sequence squash = Sequence::On(&Owner());
    squash.Append(ScaleTo(&Owner(), {1.2f, 0.8f, 1}, 0.1f).SetEase(Ease::InQuad));
    squash.Append(ScaleTo(&Owner(), 1, 0.1f).SetEase(Ease::InQuad));
    squash.SetId("lift", &Owner());
}

void BaseItem::FlyToEndPos(Vec3 endPos) {
    ItemWent::Tell(*this, endPos);
    Vec3 start = Owner().Position();
    Vec3 bend = CommonUtils::CalcControlPosUp(start, endPos, 2, {0, 1});
    UpdateSortOrder(200);
    Start(LeaveSparks());
    Ref<BaseItem> self = this;
    PathTo(&Owner(), BezierUtils::GetBeizerPointList(start, bend, endPos, 12), 0.5f, false)
        .SetId("board", &Owner())
        .OnEnd([self] {
            self->UpdateSortOrder(self->orderAtRest);
            self->PlayEffect("ItemLands");
            Tweens::KillId("lift", &self->Owner(), true);  // or it would come back to the size that a tap has left it halfway
            PunchScale(&self->Owner(), 0.15f, 0.3f).SetId("lift", &self->Owner());
        });
}

// As long as a flight takes, also when a finger catches it on its way.
Task BaseItem::LeaveSparks() {
    // Nine sparks 0.05 seconds apart take 0.45 seconds, just within the 0.5 of the flight.
    for (int left = 9; left > 0; --left) {
        PlayEffect("ItemTrail");
        co_await Seconds(0.05f);
    }
}

void BaseItem::PlayComoseEffect() {
    Owner().SetLocalScale(0.3f);
    ScaleTo(&Owner(), 1, 0.35f).SetEase(Ease::OutBack).SetId("lift", &Owner());
    PlayEffect("ItemPops");
}

void BaseItem::PlayEffect(const char* layout) const {
    constexpr float kReach = 2;
    // No effect is made for an item more than 2 units outside the view.
    if (!View::ShownNow().Grown(kReach, kReach).Holds(Owner().Position().XY()))
        return;
    Object* effect = Layouts::Create(layout, Owner().Parent());
    // LocalPosition still holds the offset set in the layout, as it is read before SetPosition
    // replaces it. View::unit scales it like the effect itself.
    effect->SetPosition(Owner().Position() + effect->LocalPosition() * View::unit + Vec3(0, 0, -1));
    effect->SetLocalScale(View::unit);
}
