#include "game/board/BaseMoveCtl.h"

#include <climits>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Fingers.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/DropTarget.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemShowTips.h"
#include "game/board/ItemSprite.h"
#include "game/board/Likes.h"
#include "game/board/SignTap.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/GuideBase.h"
#include "game/ui/MapSigns.h"

COMPONENT(BaseMoveCtl, Component, updateComposeState, DestroyItem);

constexpr float kClickDistance = 6.2f;  // canvas units
constexpr float kHover = 0.2f;          // above the finger
constexpr float kLongPress = 0.6f;      // seconds
constexpr double kTwice = 0.5;          // seconds in which a finger taps twice
constexpr float kPicked = 0.12f, kRaised = 0.3f;  // above its shadow, in parts of its height

void BaseMoveCtl::OnCreate() { m_itemFactory = Owner().GetUp<ItemCreateFactory>(); }

void BaseMoveCtl::OnHide() {
    if (IsCarried())
        MoveToEndPos(false);
    HoldOver(nullptr);
    LetGo();
    EndPreview();
}

// Cell and place

void BaseMoveCtl::SetItem(const Rec<MapTileInfo>& tileInfo) {
    m_tileInfo = tileInfo;
    m_itemInfo = ItemRows::GetItemInfoById(tileInfo->itemId);
    if (auto item = Owner().Get<BaseItem>()) {
        Guard(Owner().Name(), [&] { item->updateItemSprite(tileInfo); });
        if (!item->Info())  // it threw before it knew what it is
            item->BaseItem::updateItemSprite(tileInfo);
    }
    UpdateSortOrder(0);
}

void BaseMoveCtl::UpdateSortOrder(int index) {
    if (auto item = Owner().Get<BaseItem>())
        item->UpdateSortOrder(index == 0 ? item->orderAtRest : index);
}

// Bubbles, countdowns and the like hang on canvases of their own.
static void ShowBadges(const Object& item, bool shown) {
    for (Object* child : item.Children())
        if (child->Get<Canvas>())
            Hanging::Show(*child, shown);
}

static void Land(Object& item) {
    item.Get<BaseItem>()->PlayEffect("ItemLands");
    Tweens::KillId("lift", &item);
    Sequence squash = Sequence::On(&item);
    squash.Append(ScaleTo(&item, {1.14f, 0.86f, 1}, 0.07f));
    squash.Append(ScaleTo(&item, 1, 0.18f).SetEase(Ease::OutBack));
    squash.SetId("lift", &item);
}

// The nearer, the faster; it comes down softly.
void BaseMoveCtl::MoveToEndPos(bool isAction) {
    Vec3 place = Home();
    Tweens::KillId("board", &Owner());
    if (!isAction) {
        Owner().SetPosition(place);
        return UpdateSortOrder(0);
    }
    float seconds = std::min(0.5f, 0.14f + 0.06f * (place - Owner().Position()).Length());
    MoveTo(&Owner(), place, seconds).SetId("board", &Owner()).OnEnd([self = Ref<BaseMoveCtl>(this)] {
        self->UpdateSortOrder(0);
        Land(self->Owner());
    });
}

// It shakes its head at what was dropped on it.
void BaseMoveCtl::StayPut() {
    MoveToEndPos(false);
    Shake(&Owner(), {0.07f, 0}, 4, 0.3f).SetId("board", &Owner());
}

void BaseMoveCtl::ChangePosition(const Rec<MapTileInfo>& tileInfo) {
    SetItem(tileInfo);
    MoveToEndPos(true);
    Owner().SendDown("DestroyPanel");
}

// The two records change cells, each with what it holds.
void BaseMoveCtl::moveToEmpty(const Rec<MapTileInfo>& tileInfo) {
    std::swap(m_tileInfo->localPos, tileInfo->localPos);
    std::swap(m_tileInfo->wordpPos, tileInfo->wordpPos);
    Map().UpdateOpenMapDic(m_tileInfo);
    Map().UpdateOpenMapDic(tileInfo);
    ChangePosition(m_tileInfo);
}

void BaseMoveCtl::SwitchItem(BaseMoveCtl& move1, BaseMoveCtl& move2) {
    move1.moveToEmpty(move2.m_tileInfo);
    move2.ChangePosition(move2.m_tileInfo);
}

void BaseMoveCtl::DestroyItem() {
    Owner().Send("GoBackWork");
    m_itemFactory->RemoveInList(&Owner());
    Tweens::Kill(&Owner());
    m_tileInfo->ResetToEmpty();
    Map().UpdateOpenMapDic(m_tileInfo);
    Owner().Destroy();
}

// Touch

bool BaseMoveCtl::MayDrag() const {
    return m_itemInfo && m_itemInfo->kindType != ItemInfo::Felling && !m_tileInfo->limit && m_tileInfo->IsOpen() &&
           !StandsFirm(*m_itemInfo);
}

void BaseMoveCtl::OnPress(const Touch& touch) {
    Likes::Pressed(touch);
    if (m_held > Held::Waits || Touches::OverWidget(touch) || CommondInfo::forbidclick || !MayPress())
        return;
    m_clicktime = touch.since;
    m_held = Held::Waits;
    if (GameCameraCtl::canmove())
        Grasp(touch);
}

void BaseMoveCtl::Grasp(const Touch& touch) {
    m_held = Held::Touched;
    m_isHeard = false;
    auto arrow = Owner().Find("jianTou");
    m_pointedAt = arrow && arrow->Alpha() > 0;
    m_longPress = Start([](BaseMoveCtl* self) -> Task {
        co_await Seconds(kLongPress);
        self->LongClick();
    }(this));
    if (MayDrag() && Fingers::IsAlone(touch))
        return Lift();
    // What stands firm gives way a little.
    Owner().SetLocalScale({1.03f, 0.96f, 1});
    ScaleTo(&Owner(), {1.07f, 0.9f, 1}, 0.07f).SetId("lift", &Owner());
}

// It answers within the frame: it grows a little and leaves the ground.
void BaseMoveCtl::Lift() {
    m_held = Held::Lifted;
    GameCameraCtl::Hold(this);
    Owner().SetLocalScale(1.06f);
    ScaleTo(&Owner(), 1.15f, 0.07f).SetId("lift", &Owner());
    RaiseTo(kPicked);
    EventManager::dispatchEvent(EventType::SELECSCENEITEM);
}

// Each touch is heard once: when the thing is carried away, or shows its family, or else as a tap.
void BaseMoveCtl::BeHeard() {
    if (!std::exchange(m_isHeard, true))
        Sounds::Play("object_tap");
}

void BaseMoveCtl::PutDown() {
    if (m_held >= Held::Lifted) {
        GameCameraCtl::Release(*this);
        RaiseTo(0);
    }
    m_held = std::min(m_held, Held::Touched);
}

void BaseMoveCtl::LetGo() {
    StopLongClick();
    if (IsCarried())
        ShowBadges(Owner(), true);
    PutDown();
    if (std::exchange(m_held, Held::Not) < Held::Touched)
        return;
    Tweens::KillId("lift", &Owner());
    ScaleTo(&Owner(), 1, 0.15f).SetEase(Ease::OutBack).SetId("lift", &Owner());
}

void BaseMoveCtl::RaiseTo(float height) {
    Tweens::KillId("raise", &Owner());
    auto raise = [this](float now) {
        m_height = now;
        ShowHanging();
    };
    NumberTo(&Owner(), m_height, height, 0.1f, raise).SetId("raise", &Owner());
}

// It leans to where it is carried, the more so the faster, and hangs straight again when the finger rests.
void BaseMoveCtl::Swing(float speed) {
    float lean = std::clamp(speed * 0.03f, -0.25f, 0.25f);
    m_lean = lean + (m_lean - lean) * std::exp(-12 * Clock::Delta());
    ShowHanging();
}

void BaseMoveCtl::ShowHanging() const {
    if (auto sprite = Owner().Get<ItemSprite>())
        sprite->Hang(m_height, m_lean * m_height / kRaised);
}

static float Units(Vec2 way) { return way.Length() / Window::Scale(); }
static float Way(const Touch& touch) { return (View::ToWorld(touch.screen) - View::ToWorld(touch.start)).XY().Length(); }
constexpr float kHalfACell = Grid::height / 2;

// Where a finger has last let go of something
static struct {
    Vec2 screen;
    double when = -10;
} s_last;

// It may only be the second of two taps, also when it hits a neighbour.
static bool IsSecond(const Touch& touch) {
    constexpr float kNear = 60;  // canvas units
    const double after = touch.since - s_last.when;
    return after >= 0 && after < kTwice && Units(touch.start - s_last.screen) < kNear;
}

// Nobody carries a thing so short a way in so short a time: that was a tap that has slipped. From the farthest zoom a slip is longer
// than half a cell, but things have to be carried there, too.
static bool HasSlipped(const Touch& touch) {
    constexpr float kMost = 1.5f * kHalfACell;
    return touch.strayed ? IsQuick(touch) && Way(touch) < kHalfACell : Way(touch) < kMost;
}

// What can't be carried leaves a finger more room to tremble, and so does a second touch.
bool BaseMoveCtl::Near(const Touch& touch) const {
    if (m_held < Held::Lifted)
        return !touch.strayed;
    return IsSecond(touch) ? Way(touch) < kHalfACell : Units(touch.screen - touch.start) < kClickDistance;
}

void BaseMoveCtl::LongClick() {
    if (!m_itemInfo || !MayShowTips())
        return;
    m_pointedAt |= IsPointedAt();
    ItemTipsObjt = ItemShowTips::Open(m_itemInfo->itemId, Owner().Position(), m_itemFactory);
    islongclick = ItemTipsObjt;
    if (!islongclick)
        return;
    BeHeard();
    EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(m_itemInfo->itemId, 1));
}

bool BaseMoveCtl::IsPointedAt() const { return GuideBase::AnyPointsAt(Owner()); }

void BaseMoveCtl::StopLongClick() {
    m_longPress.Stop();
    if (!std::exchange(islongclick, false))
        return;
    if (ItemTipsObjt)
        ItemTipsObjt->Destroy();
    EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(m_itemInfo->itemId, 2));
    TipsClosed();
}

void BaseMoveCtl::OnHold(const Touch& touch) {
    if (touch.since != m_clicktime || m_held == Held::Not)
        return;
    if (m_held == Held::Waits && GameCameraCtl::canmove() && !Touches::OverWidget(touch))
        Grasp(touch);
    if (m_held == Held::Waits)
        return;
    if (!IsCarried()) {
        if (!Fingers::IsAlone(touch))
            PutDown();
        else if (m_held == Held::Touched && MayDrag())
            Lift();
        if (Near(touch))
            return;
    }
    StopLongClick();
    if (m_held == Held::Touched)
        return LetGo();
    if (!IsCarried())
        StartDrag(touch);
    if (!HasSlipped(touch))
        BeHeard();
    DragStep(touch);
}

void BaseMoveCtl::StartDrag(const Touch& touch) {
    m_held = Held::Carried;
    Fingers::Carries(touch, this);
    RaiseTo(kRaised);
    m_grip = Owner().Position() - touch.world;
    m_marks = DragMarks::Create(Owner().Parent());
    lastVec3Int = Cell::Of(m_tileInfo->localPos);
    m_marks->ShowCell(lastVec3Int, DragMarks::Drop::Home);
    Tweens::KillId("board", &Owner());
    Owner().SendDown("DestroyPanel");
    ShowBadges(Owner(), false);
    UpdateSortOrder(200);
}

void BaseMoveCtl::DragStep(const Touch& touch) {
    HoldOver(touch.over);
    if (!m_over)
        GameCameraCtl::ScrollAtEdge(touch.screen);
    Vec3 finger = View::ToWorld(touch.screen), hover(0, kHover);
    m_grip = hover + (m_grip - hover) * std::exp(-20 * Clock::Delta());
    float before = Owner().Position().x;
    Owner().SetPosition({finger.x + m_grip.x, finger.y + m_grip.y});
    Swing((Owner().Position().x - before) / std::max(0.001f, Clock::Delta()));
    DragEventFun();
    Cell cell = GoesHomeFrom(touch) ? Cell::Of(m_tileInfo->localPos) : Grid::At(finger);
    if (m_over || cell == lastVec3Int)
        return;
    ComeOver(cell);
    const DragMarks::Drop drop = DropAt(cell);
    m_marks->ShowCell(drop == DragMarks::Drop::Fits ? LandsAt(cell) : cell, drop);
}

// Nobody finds again what lies under a button of the display. But what has come a long way, and the map with it, isn't sent back.
bool BaseMoveCtl::GoesHomeFrom(const Touch& touch) const {
    constexpr float kOutside = 0.1f;  // of the window: what stands there is half in sight
    return MapSigns::Hides(touch) && View::Shows(Home(), -kOutside);
}

Sought<DropTarget> BaseMoveCtl::Target() const { return m_over ? m_over->GetUp<DropTarget>() : nullptr; }

// Buttons and panels lie over the board: what would merge below them doesn't matter.
void BaseMoveCtl::HoldOver(Object* widget) {
    auto before = Target();
    auto target = widget ? widget->GetUp<DropTarget>() : nullptr;
    m_over = target ? widget : nullptr;
    if (target == before)
        return;
    if (before)
        before->HeldOver(nullptr);
    if (target) {
        m_preview.End();
        target->HeldOver(this);
    }
    lastVec3Int = {INT_MAX, INT_MAX};
    if (m_marks)
        m_marks->Owner().SetActive(!target);
    if (auto sprite = Owner().Get<ItemSprite>(); sprite && target)
        sprite->PlaceAt(Layer::panel, 1000);
    else
        UpdateSortOrder(200);
}

void BaseMoveCtl::DropOn(DropTarget& target) {
    EndPreview();
    if (MayDrop() && target.TakesIn(*this))
        return target.TakeIn(*this);
    MoveToEndPos(true);
    target.Refused(*this);
}

// A finger that rests sees what this is. A slow one wanted to tap: it is shown that it may, and the next press does it. What
// merges may only have been looked at: it shows no arrow, and waits for a second press soon afterwards.
void BaseMoveCtl::Rested() {
    constexpr float kForSlowFingers = 10, kSoon = 5;
    auto item = Owner().Get<BaseItem>();
    if (!item || !item->AwaitsTap())
        return;
    const int kind = m_itemInfo->kindType;
    if (kind == ItemInfo::Chest || (kind != ItemInfo::Pickup && m_itemInfo->composeId.empty()))
        Owner().Send("ShowJianTou", kForSlowFingers);
    else if (Clock::Time() - std::exchange(m_lookedAt, Clock::Time()) < kSoon)
        Owner().Send("ClickPrefaItem");
}

void BaseMoveCtl::OnRelease(const Touch& touch) {
    constexpr double kBounces = 0.12;  // a tired finger, when it has put something down
    if (touch.since != m_clicktime)
        return;
    if (m_held < Held::Touched)
        return LetGo();
    bool dragged = IsCarried(), ended = touch.phase == Phase::Ended;
    bool rested = islongclick || (dragged && Clock::Time() - touch.since >= kLongPress);
    LetGo();
    s_last = {touch.screen, Clock::Time()};
    if (dragged) {
        auto target = touch.strayed ? Target() : nullptr;
        HoldOver(nullptr);
        const bool slipped = ended && !target && HasSlipped(touch) && !(Merges() && GameCameraCtl::lessonRuns());
        if (!slipped)
            Sounds::Play("object_release");
        if (!ended)
            return CancelComp();
        if (target)
            return DropOn(*target);
        if (!slipped) {
            m_deafUntil = Clock::Time() + kBounces;
            return Drop();
        }
        CancelComp();
    }
    const bool taps = dragged ? !touch.tooMany : Near(touch);
    if (!ended || !taps || Likes::TapsOn(touch) || touch.since < m_deafUntil)
        return;
    m_deafUntil = touch.since + kTwice;
    if (m_pointedAt || IsPointedAt() || !SignTap::Take(touch, Owner())) {
        // Slow fingers, too, can do what an arrow or a lesson asks for, even if it has gone meanwhile.
        if (!rested || m_pointedAt)
            Owner().Send("ClickPrefaItem");
        else
            Rested();
    }
    if (!Sounds::Begun(0))  // the answer has none of its own
        BeHeard();
}
