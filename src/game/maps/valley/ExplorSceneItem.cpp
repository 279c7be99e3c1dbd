/*
 * Draws one thing of the valley from its saved record and leads the player through the work on it.
 * A tap opens a panel with either a stamina price or a list of wanted items, and ClickCollect or
 * ClickNeed then asks ExplorTargetCtl to send an explorer. When the work begins, ShowCdTime hangs
 * up a clock that a coroutine keeps current. The record is shared with the model and read afresh
 * by the methods here, so UpdateItem has to run after a change to it, and Init before anything
 * else.
 */
#include "game/maps/valley/ExplorSceneItem.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorItemCreate.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/valley/ExplorSceneView.h"
#include "game/maps/valley/ExplorTargetCtl.h"
#include "game/maps/valley/ShinesMeanwhile.h"
#include "game/ui/UITipsManager.h"
#include "game/ui/WaitPrice.h"

COMPONENT(ExplorSceneItem, Component, Tell, ClickCollect, ClickNeed, ClickTime);

static ExplorModel& Model() { return ExplorModel::Instance(); }
static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

// How it looks

void ExplorSceneItem::Init(ExplorModel::Thing data) {
    m_data = std::move(data);
    Owner().SetPivot({0.5f, 0});
    Owner().Add<Sprite>();
    Owner().Add<Collider>();
    auto place = ExplorModel::PlaceOf(m_data->itemindex);
    // The place must be set before UpdateItem, which takes the drawing order from it.
    Owner().SetPosition(ExplorGround::ToWorld(place->arenaid, place->x, place->y));
    UpdateItem();
}

// How wide a finger finds it: what stands side by side shares the way between.
static float WidthToTouch(int itemindex, float width) {
    // A neighbour 60 to the side and at most 30 up or down caps the width at 60, so this box ends
    // 30 from its middle, halfway over. What is nearer than 40 doesn't count, as it would leave
    // too little to touch; that also skips the thing itself, which is 0 away.
    constexpr int kSideBySide = 30, kNearest = 40;
    auto place = ExplorModel::PlaceOf(itemindex);
    for (const auto& other : ExplorConfigManager::Things())
        if (const int away = std::abs(other->x - place->x);
            other->arenaid == place->arenaid && std::abs(other->y - place->y) <= kSideBySide && away >= kNearest)
            width = std::min(width, float(away) * View::unit);
    return width;
}

void ExplorSceneItem::UpdateItem() {
    auto row = Row();
    // A thing without a row is hidden as well, and the early return keeps the lines below from
    // reading a missing row.
    Owner().SetActive(!m_data->isremove && row);
    if (!Owner().Active())
        return LeaveTrace();
    auto sprite = Owner().Get<Sprite>();
    sprite->SetShadow(true);
    sprite->SetHeight(float(row->height));
    sprite->SetPicture(ExplorModel::LookOf(*m_data));
    // What stands lower is drawn in front: y -2 gives order 20, y 1.5 gives -15.
    sprite->SetOrder(int(std::lrint(-10 * Owner().Position().y)));
    // Has to follow the picture and the order: it may take the picture away again, and it copies
    // the order for its canvas.
    ComeAlive();
    Vec2 size = Owner().Size() * 0.9f;
    size.x = WidthToTouch(m_data->itemindex, size.x);
    Owner().Get<Collider>()->SetBox({-size.x / 2, 0, size.x, size.y});
    UpdateTaskFlag();
}

// The empty strip at the top of a picture doesn't count. With 50 of 200 trimmed, a thing 2 high
// gives 1.5; one 5 high would give 3.75 and is held at 3.2. Without a picture the full height is
// taken.
float ExplorSceneItem::Top() const {
    constexpr float kHighest = 3.2f;
    const Picture* picture = Pictures::Find(ExplorModel::LookOf(*m_data));
    return std::min(kHighest, Owner().Size().y * (picture ? 1 - std::max(0.f, picture->trimTop) / picture->size.y : 1));
}

// The layout "alive_80404" has what moves about the thing that looks like that, and its "body" in place of its picture.
void ExplorSceneItem::ComeAlive() {
    // "valley/80404" becomes "alive_80404". A look without a slash is used whole, since npos + 1
    // wraps round to 0.
    std::string look = ExplorModel::LookOf(*m_data), layout = "alive_" + look.substr(look.find('/') + 1);
    // Destroyed only when the look has changed, so that a plain refresh doesn't start the movement
    // over.
    if (m_life && m_life->Name() != layout) {
        m_life->Destroy();
        m_life = nullptr;
    }
    if (!m_life && Layouts::Exists(layout)) {
        m_life = Layouts::Create(layout, &Owner());
        auto canvas = m_life->Get<Canvas>();
        canvas->SetLayer(Layer::Default);
        canvas->SetOrder(Owner().Get<Sprite>()->Order());
    }
    // UpdateItem puts the picture back each time it gets this far, so it is cleared again here
    // even when the layout was kept.
    if (m_life && m_life->Find("body"))
        Owner().Get<Sprite>()->SetPicture("");
}

// A small picture tells for ever what stood there.
void ExplorSceneItem::LeaveTrace() {
    std::string name = "valley/" + ToText(m_data->objid) + "_trace";
    const Picture* picture = Pictures::Find(name);
    if (!m_data->isremove || !picture || m_trace)
        return;
    // It hangs beside the thing and not under it, because the thing is inactive by now and would
    // hide it. m_trace keeps a second call from making another.
    m_trace = Object::Create("trace", Owner().Parent());
    m_trace->SetPivot({0.5f, 0});
    m_trace->SetPosition(Owner().Position());
    auto& sprite = m_trace->Add<Sprite>();
    sprite.SetHeight(picture->size.y / 2);
    sprite.SetPicture(name);
    sprite.SetOrder(int(std::lrint(-10 * Owner().Position().y)));
}

// The model knows nothing here of the mist, so the view is asked too. While there is no view,
// nothing counts as misted.
static bool AnswersTap(const ExplorSceneItemData& thing) {
    const auto* view = ExplorSceneView::Instance();
    return Model().AnswersTap(thing) && !(view && view->IsInMist(thing.arenaid));
}

void ExplorSceneItem::UpdateTaskFlag() {
    bool wanted = AnswersTap(*m_data) && Model().IsNeedInTask(m_data->objid);
    if (!wanted) {
        if (m_flag)
            m_flag->Destroy();
        return;
    }
    if (!m_flag) {
        m_flag = Layouts::Create("ItemSceneTips", &Owner());
        m_flag->SetLocalPosition({0, Top() + 0.3f});
    }
    auto tips = m_flag->Get<ItemSceneTips>();
    auto needs = Row()->GetNeedItems();
    // The first kind that hasn't been brought is the wish to show. If none is left, the icon is
    // stamina, and the hammer takes its place when there was a list at all.
    auto next = std::ranges::find_if(needs, [this](const auto& need) { return !ExplorModel::HasGot(*m_data, need); });
    tips->UpdateIcon(next == needs.end() ? ExplorOpenCtl::stamina : ToText(next->itemId), ItemSceneTips::Wish);
    if (next == needs.end() && !needs.empty())  // only somebody to do it is missing
        m_flag->At<Image>("bubble/icon").SetPicture("prop/hammer");
    // CanCompleteBuild reads the blanket, so it is asked only once that is shown. The test for an
    // empty list matters as well: such a list passes as complete, and a thing that costs stamina
    // would turn green.
    bool blanketIsThere = ItemCreateFactory::Shown();  // the things are first
    if (blanketIsThere && !needs.empty() && CanCompleteBuild())
        tips->ShowGreen();
    else
        tips->HideAll();
}

bool ExplorSceneItem::CanCompleteBuild() const {
    // Each kind counts by itself, either brought or there in full: with 1 of 2 on the blanket it
    // fails. An empty list gives true, which callers have to rule out first.
    return std::ranges::all_of(Row()->GetNeedItems(), [this](const auto& need) {
        return ExplorModel::HasGot(*m_data, need) || int(ExplorItemCreate::Blanket().GetItemsById(need.itemId).size()) >= need.itemNum;
    });
}

bool ExplorSceneItem::StandsInTheWay() const {
    // A repaired thing that opens no area goes on blocking the way.
    return !m_data->isremove && !(m_data->isrepair && ExplorModel::PlaceOf(m_data->itemindex)->openareaid);
}

bool ExplorSceneItem::IsHigh() const {
    constexpr int kHigh = 250;
    return Row()->height > kHigh;
}

// What fills the screen would leave a hole in it.
void ExplorSceneItem::Pop() {
    constexpr float kAlmostThere = 0.85f;
    if (!Owner().Active())
        return;
    // From 0 or 0.85 it shoots over to 1.2 and settles at 1, in 0.4 seconds altogether.
    Owner().SetLocalScale(IsHigh() ? kAlmostThere : 0);
    Sequence pop = Sequence::On(&Owner());
    pop.Append(ScaleTo(&Owner(), 1.2f, 0.2f)).Append(ScaleTo(&Owner(), 1, 0.2f));
}

// What it wants

// The seven palms have a note each, from low to high, and a plank that sinks with it.
static void Sound(const ExplorSceneItemData& thing) {
    constexpr int kPalm = 80201, kKnocked = 80211;
    static constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11};
    if (thing.objid != kKnocked)
        return Sounds::Play("object_tap");
    // Places keep the id a palm began with, while the record has the later one, so the note stays
    // the same whatever the other palms have become. With two palms before it the note is 2, which
    // plays 4 from the scale and dips "plank3".
    auto isBefore = [&](const auto& place) { return place->objid == kPalm && place->itemindex < thing.itemindex; };
    const int note = int(std::ranges::count_if(ExplorConfigManager::Things(), isBefore)) % 7;
    Sounds::Play("palm_note", kScale[note]);
    if (auto plank = Scene::Find("plank" + ToText(note + 1)))
        PunchScale(plank, -0.12f, 0.5f);
}

void ExplorSceneItem::OnClick(const Touch&) {
    Sound(*m_data);
    Owner().SendDown("Knocked");
    // A quick second tap ends the first squash, or two sequences would pull at the same scale. The
    // new one ends at 1 wherever the old one stopped.
    Tweens::KillId("lift", &Owner());
    Sequence squash = Sequence::On(&Owner());
    squash.Append(ScaleTo(&Owner(), {1.2f, 0.8f, 1}, 0.1f).SetEase(Ease::InQuad)).Append(ScaleTo(&Owner(), 1, 0.1f).SetEase(Ease::InQuad));
    squash.SetId("lift", &Owner());
    ClickObjEvent();
}

void ExplorSceneItem::ShowTips(const char* layout, const std::function<void(Object&)>& fill) {
    constexpr float kAbove = 0.7f;
    if (Object* panel = ItemPanel::Toggle(layout, &Owner(), Top() + kAbove)) {
        panel->Add<ShinesMeanwhile>();
        // The lambda holds a copy of fill, since the reference ends with this call while the panel
        // stays open.
        ItemPanel::Keep(*panel, [fill](Object& open) {
            if (Ctl().HasRun())  // the panel may outlast it
                fill(open);
        });
    }
}

void ExplorSceneItem::Tell() {
    // ClickObjEvent toggles the panel, so calling it on an open one would close it.
    if (!ItemPanel::IsOpen(&Owner()))
        ClickObjEvent();
}

void ExplorSceneItem::ClickObjEvent() {
    if (!AnswersTap(*m_data))
        return;
    // No stamina price means that the thing wants items instead.
    if (!Row()->needtili)
        return ShowTips("materialtips", [this](Object& panel) { ShowNeeds(panel); });
    ShowTips("caijitips", [this](Object& panel) {
        auto drop = ExplorConfigManager::GetDropItems(Row()->dropid);
        // The reward is shown just for what gives again and has a drop list. Its icon is the first
        // item and its number the length of the list, so three items read "×3".
        bool known = Row()->type == ExplorItemConfig::GivesAgain && !drop.items.empty();
        panel.Find("view/rewarditem")->SetActive(known);
        if (known) {
            panel.At<Image>("view/rewarditem/icon").SetPicture(ItemRows::IconOf(drop.items.front()));
            panel.At<Label>("view/rewarditem/numtf").SetText("×" + ToText(int(drop.items.size())));
        }
        static const Color kTooMuch = Color::Hex("#FFB3A6");
        Label& price = panel.At<Label>("view/btn/row/text");
        price.SetText(ToText(Row()->needtili));
        price.SetColor(Ctl().openData->tili < Row()->needtili ? kTooMuch : Color());
    });
}

void ExplorSceneItem::ClickCollect() {
    constexpr int kNeedARest = 800857;
    // Asked again, because things may have changed while the panel was open.
    if (!Model().AnswersTap(*m_data))
        return;
    if (Ctl().openData->tili < Row()->needtili) {
        UITipsManager::ShowUiTips(Texts::Of(kNeedARest), Tone::No);
        DialogManager::Call("OpenStrengthShop");
        return;
    }
    ItemPanel::Close(&Owner());
    if (Scene::Find<ExplorTargetCtl>()->Send(*m_data))
        UpdateTaskFlag();
}

void ExplorSceneItem::ShowNeeds(Object& panel) const {
    static const Color kEnough = Color::Hex("#3A8A1B"), kShort = Color::Hex("#D11A3B");
    FillRow(*panel.Find("view/content"), Row()->GetNeedItems(), [&](Object& cell, const ItemReawrdInfo& need, int i) {
        int there = int(ExplorItemCreate::Blanket().GetItemsById(need.itemId).size());
        bool got = ExplorModel::HasGot(*m_data, need);
        // The index comes back as the argument of ClickNeed and has to fit the order of
        // GetNeedItems.
        cell.Get<Button>()->argument = ToText(i);
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(need.itemId)));
        cell.Find("complete")->SetActive(got);
        // The hand marks what can be given now: not yet brought, and enough of it on the blanket.
        cell.Find("hand")->SetActive(!got && there >= need.itemNum);
        cell.Find("tf")->SetActive(!got);
        Label& text = cell.At<Label>("tf");
        text.SetText(ToText(there) + "/" + ToText(need.itemNum));
        text.SetColor(there >= need.itemNum ? kEnough : kShort);
    });
}

// All of a kind is brought at once, or the player is led to where there is more. With the last kind an explorer sets out; what
// was brought stays, also when nobody is free.
void ExplorSceneItem::ClickNeed(int which) {
    if (!Model().AnswersTap(*m_data))
        return;
    auto need = Row()->GetNeedItems().at(size_t(which));
    // A kind that was brought earlier skips the delivery. That way a tap on it can send an
    // explorer later, if nobody was free when the last kind came.
    if (!ExplorModel::HasGot(*m_data, need)) {
        auto items = ExplorItemCreate::Blanket().GetItemsById(need.itemId);
        if (int(items.size()) < need.itemNum) {
            ItemPanel::Close(&Owner());
            // First the blanket is asked to point at something that makes the item. If it can't,
            // the event goes to ExplorSceneView, which looks for a thing that drops it.
            if (!ExplorItemCreate::Blanket().ShowWhatMakes(need.itemId))
                EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, ToText(need.itemId));
            return;
        }
        // The record takes the items before anything flies; the ghosts are only for show.
        Model().Deliver(*m_data, need);
        for (int i = 0; i < need.itemNum; ++i) {
            // The look is copied before the item is told to go, and the copy removes itself on
            // arrival.
            Object* ghost = items[size_t(i)]->CopyLook(Owner().Parent());
            items[size_t(i)]->Send("DestroyItem");
            ScaleTo(ghost, 0.7f, 0.5f);
            MoveTo(ghost, Owner().Position() + Vec3(0, Owner().Size().y / 2, -1), 0.5f).OnEnd([ghost] { ghost->Destroy(); });
        }
    }
    // More kinds are missing, so the panel stays and is filled anew.
    if (!ExplorModel::MaterialIsEnough(*m_data)) {
        if (auto panel = Owner().Find("materialtips"))
            ShowNeeds(*panel);
        return UpdateTaskFlag();
    }
    ItemPanel::Close(&Owner());
    Scene::Find<ExplorTargetCtl>()->Send(*m_data);
    UpdateTaskFlag();
}

// The clock

void ExplorSceneItem::ShowCdTime(const ExplorModel::Explorer& worker) {
    m_worker = worker;
    // The bubble is brought up to date first, as the clock hangs at the same height.
    UpdateTaskFlag();
    if (Model().GetLeftTime(*worker) < 1)
        return;
    m_clock = Layouts::Create("explortimecount", &Owner());
    m_clock->SetLocalPosition({0, Top() + 0.3f});
    Start(CountDown());
}

Task ExplorSceneItem::CountDown() {
    constexpr int kFree = 30, kBetweenVideos = 600;
    // The time left is asked from the model on each round and not counted down here, so FinishNow
    // shows within half a second. The loop also ends when the clock is gone or HasRun fails.
    for (int left = Model().GetLeftTime(*m_worker); left > 0 && m_clock && Ctl().HasRun(); left = Model().GetLeftTime(*m_worker)) {
        m_clock->At<Label>("view/time").SetText(TimeUtil::FormatTime(left));
        m_clock->Find("view/free")->SetActive(left <= kFree);
        m_clock->Find("view/video")->SetActive(left > CdDialog::kLeastForVideo && Clock::Since(Ctl().openData->workTvTime) > kBetweenVideos);
        WaitPrice::Show(*m_clock->Find("cost"), left);
        if (m_cdDlg)
            m_cdDlg->UpdateLeftTime(left, true);
        co_await Seconds(0.5f);
    }
    if (m_clock)
        m_clock->Destroy();
}

bool ExplorSceneItem::CountsDown() const {
    // The explorer may have gone to other work since, so the one at this place must still be the
    // one the clock was made for.
    return Ctl().IsOpen() && Model().At(m_data->itemindex) == m_worker && Model().GetLeftTime(*m_worker) > 0;
}

// The last half minute costs nothing.
void ExplorSceneItem::ClickTime() {
    constexpr int kFree = 30;
    if (!CountsDown())
        return;
    int left = Model().GetLeftTime(*m_worker);
    if (left <= kFree)
        return Hurry();
    m_cdDlg = DialogManager::Open<CdDialog>("CdDialog");
    // The dialog can outlast the thing, so it holds a Ref and asks whether that is still there.
    m_cdDlg->LastsWhile([self = Ref<ExplorSceneItem>(this)] { return self && self->CountsDown(); });
    m_cdDlg->HideStopBtn();
    m_cdDlg->ShowWork(ExplorModel::LookOf(*m_data));
    m_cdDlg->leastForVideo = kFree;
    m_cdDlg->UpdateLeftTime(left, true);
    m_cdDlg->callBackJiaSu = [worker = m_worker] { Model().FinishNow(*worker); };
    // A video takes time. If the work has ended meanwhile, nothing is done and workTvTime stays,
    // so the wait for the next video doesn't begin.
    m_cdDlg->callBackVideo = [self = Ref<ExplorSceneItem>(this)] {
        if (!self || !self->CountsDown())
            return;
        Model().FinishNow(*self->m_worker);
        Ctl().openData->workTvTime = Clock::Now();
        Ctl().openData.Save();
    };
}

void ExplorSceneItem::Hurry() {
    Sounds::Play("time_boost");
    // The clock isn't removed here; CountDown does that when it finds no time left.
    Model().FinishNow(*m_worker);
}
