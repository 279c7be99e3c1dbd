/*
 * Gives producers on the board what they share: look, taps, builder, clock, rest, red workers,
 * goods and dropped items. Subclasses supply the state through hooks such as Work, AwaitsBuilder,
 * TakesRedWorker and Wants. StartJianZao or UseRedWorker calls BuildBegins, the Job from Work then
 * carries the time, and a clock, a rest or a run-down leads to WorkOver when it is up. A dropped
 * item goes through TakesIn as the question and TakeIn as the deed.
 */
#include "game/life/producers/ProducerItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/input/Rest.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Goods.h"
#include "game/board/ItemPanel.h"
#include "game/board/Workers.h"
#include "game/core/BuildModel.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/land/DragCtl.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/RedWorkerItem.h"
#include "game/land/UseRedWorkerNotenough.h"
#include "game/ui/MapSigns.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ProducerItem, BaseItem, DestroyPanel, StartJianZao, ClickUseRedWork);

static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

// A workshop, a barn or a statue is a building like those that come out of merges.
static const bool s_counts = ProducerItem::built.Add([](ProducerItem&, int) { Hooks::newbieTask(15, 1); });

// Place and look

// Its builder goes where it goes.
void ProducerItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Asked before the base call, which gets the tile. Later the item would no longer look new and
    // its listeners would never be added.
    bool first = !m_tileInfo;
    BaseItem::updateItemSprite(tileInfo);
    Follow();
    m_hasRecord = true;
    // Listeners are added once only; this method runs again at later moves, and they would pile
    // up.
    if (first) {
        EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &ProducerItem::OnWorkersChanged});
        DragCtl::inHand.Add(this, [this](const Rec<ItemInfo>& item) {
            if (m_look)
                m_look->Invite(item && !m_tileInfo->limit && Wants(*item));
        });
        m_builder = BuilderWorks() ? Board().Staff().At(tileInfo->localPos) : nullptr;
    } else {
        Board().Staff().Move(m_builder, tileInfo->localPos);
    }
    ShowState();
}

void ProducerItem::ShowLook() {
    Owner().Get<Sprite>()->SetPicture("");
    if (m_look)
        return;
    m_look = ProducerLook::Create(&Owner(), Ground(), m_itemInfo->itemId);
    // Its four cells, and so much of the house that what lies behind can still be touched
    Owner().Get<Collider>()->SetPolygons({{{-1.3f, -0.53f}, {-0.65f, -0.1f}, {-0.35f, 0.45f}, {0.35f, 0.45f},
                                           {0.65f, -0.1f}, {1.3f, -0.53f}, {0, -1.26f}}});
    Owner().Get<BaseMoveCtl>()->dragType = 4;
}

void ProducerItem::UpdateSortOrder(int index) {
    BaseItem::UpdateSortOrder(index);
    // Read after the base call, so the look follows the order that the sprite has now.
    if (auto sprite = Owner().Get<Sprite>(); m_look)
        m_look->PlaceAt(sprite->GetLayer(), sprite->Order());
}

void ProducerItem::Mark(Look look) {
    if (m_look)
        m_look->SetLook(look);
    else
        BaseItem::Mark(look);
}

void ProducerItem::DestroyPanel() { ItemPanel::Close(&Owner()); }

void ProducerItem::ClickPrefaItem() {
    if (CommondInfo::usemagent)
        return;
    ClickAni();
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    Sounds::Play("object_tap");
    Tapped();
}

// Building

static bool OnlyRedWorkerIsFree() { return Player().GetFreeWorkNum() == 0 && Player().GetRedWorkByTime(1); }

std::string ProducerItem::WhoComes() const {
    return TakesRedWorker() && OnlyRedWorkerIsFree() ? "itemIcon/2115" : "prop/hammer";
}

bool ProducerItem::LacksWorker() const {
    // A red worker makes up for the missing one only where the building takes him while it still
    // awaits its builder. A farm that is merely Assembled doesn't, so it still lacks a worker.
    const bool redOneComes = AwaitsBuilder() && TakesRedWorker() && OnlyRedWorkerIsFree();
    return TapHint() == Texts::sendWorker && !Board().Staff().AnyFree() && !redOneComes;
}

bool ProducerItem::NeedsRoom() const { return TapHint() == Texts::tapToCollect; }

void ProducerItem::OnWorkersChanged(const EventData&) {
    if (m_look && AwaitsBuilder() && !m_tileInfo->limit)
        m_look->ShowBuilder(WhoComes());
}

int ProducerItem::BuildTime() const { return GameData::Instance().GetBuildTime(FullBuildTime()); }

void ProducerItem::ShowBuildPanel() {
    Object* panel = ItemPanel::Toggle("JianZaoUi", &Owner());
    // No panel comes back when the tap has closed it, and then there is nothing to fill.
    if (!panel)
        return;
    panel->Find("view/btn/row/icon")->SetActive(false);
    ItemPanel::Keep(*panel, [this](Object& open) {
        const bool red = TakesRedWorker() && OnlyRedWorkerIsFree();
        ItemPanel::ShowTime(open, BuildTime(), FullBuildTime());
        // The two buttons exclude each other: the red one stands in only while no ordinary worker
        // is free.
        open.Find("view/btn")->SetActive(!red);
        open.Find("view/redBtn")->SetActive(red);
    });
}

bool ProducerItem::HasFreeWorker() const {
    bool free = Board().Staff().AnyFree();
    if (!free)
        Hooks::showTip(Texts::workersAreBusy);
    return free;
}

void ProducerItem::SendWorker() {
    // The worker is told how long he is busy, so the job must be running already.
    m_builder = Board().Staff().Send(m_tileInfo->localPos, Work().Left());
    Sounds::Play("build_main");
}

void ProducerItem::FreeWorker() {
    // The exchange empties m_builder first, so a second call releases nobody.
    if (auto builder = std::exchange(m_builder, nullptr))
        Board().Staff().Release(builder);
}

void ProducerItem::StartJianZao() {
    if (!AwaitsBuilder() || !HasFreeWorker())
        return;
    // The order matters: BuildBegins sets the time that SendWorker reads, and OfferFinishNow does
    // nothing unless there is a clock, so it waits until after ShowState.
    BuildBegins();
    SendWorker();
    DestroyPanel();
    ShowState();
    OfferFinishNow();
}

void ProducerItem::ClickClock() const {
    if (m_clock)
        m_clock->ClickForFree();
}

void ProducerItem::OfferFinishNow() const {
    if (m_clock)
        m_clock->OfferFinishNow();
}

void ProducerItem::ShowClock() {
    if (m_clock)
        return;
    // Copied into the callbacks below, so the clock goes on reading and hurrying the job it was
    // made for.
    Job work = Work();
    // True for any work that a red worker may shorten. Only such work counts its videos in the job
    // and can be stopped; other work gets a fresh counter at 0 and no stop.
    bool built = TakesRedWorker();
    // Needed even where it is scaled to 0 below, because its end is what calls WorkOver.
    m_clock = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [work] { return work.Left(); },
        .hurry = [work](int seconds) { work.Hurry(seconds); },
        .videos = built ? work.videos : std::make_shared<int>(0),
        .stop = built ? std::function<void()>([this] { WorkStopped(); }) : nullptr,
        .over = [this] { WorkOver(); },
        .building = BuilderWorks() ? FullBuildTime() : 0,
    });
    Object& clock = m_clock->Owner();
    clock.SetLocalPosition({0, m_look ? -0.95f : -0.42f});  // on its own ground: it takes touches
    if (!m_look)  // a field that grows tells its time when it is tapped, and isn't hurried by the way
        clock.SetLocalScale(clock.LocalScale() * (BuilderWorks() ? 0.75f : 0));
    clock.At<Image>("view").SetPicture(built || m_builder ? "skin/pill_orange" : "skin/pill_blue");
}

void ProducerItem::EndClock() {
    if (m_clock)
        m_clock->End();
    // Forgotten here, or ShowClock would take the old clock for a running one and make none.
    m_clock = nullptr;
}

// Rest

void ProducerItem::ShowRest(const std::string& picture) {
    if (m_rest)
        return;
    m_rest = Layouts::Create("ProducerRest", &Owner());
    m_rest->At<Image>("view/icon").SetPicture(picture);
    // Started last, since Rest reaches into m_rest from its first step.
    m_resting = Start(Rest());
}

void ProducerItem::EndRest() {
    // Stopped before the layout goes, because the task writes into it.
    m_resting.Stop();
    if (m_rest)
        m_rest->Destroy();
    m_rest = nullptr;
}

// Its maker still says what follows: the time may be over already.
Task ProducerItem::Rest() {
    Job work = Work();
    auto time = m_rest->Find("view/time")->Get<Label>();
    // The first pass runs even with no time left and waits 0 seconds, so that WorkOver comes after
    // a wait and not straight from ShowRest. From then on the time is written anew each second
    // until it is up.
    for (bool first = true; first || work.Left() > 0; first = false) {
        time->SetText(TimeUtil::FormatTime(work.Left()));
        m_rest->Get<MapClock>()->left = work.Left();
        m_rest->Find("view/red")->SetActive(TakesRedWorker() && Player().GetRedWorkByTime(1));
        co_await Seconds(first ? 0.f : 1.f);
    }
    EndRest();
    WorkOver();
}

// Red workers

void ProducerItem::SelectRedWorkEvent(bool held) {
    if (TakesRedWorker())
        Mark(held ? Look::Blink : Look::Normal);
}

// What both lose is saved at once; then the clock runs down before everybody's eyes.
bool ProducerItem::UseRedWorker(const Rec<RedWorkerInfo>& worker) {
    // There is one m_helper and one m_runDown, so an earlier run-down is brought to its end before
    // a new helper takes their place.
    m_runDown.Complete();
    Object* helper = worker && TakesRedWorker() ? ItemCreateManager::Instance()->GetItemByLocal(worker->localPos) : nullptr;
    // False leaves everything as it was: no worker, a building that takes none, or nobody at his
    // place on the board.
    if (!helper)
        return false;
    DestroyPanel();
    // A building not yet begun has no running time to shorten, so it is begun first.
    if (AwaitsBuilder())
        BuildBegins();
    // Read before Hurry, as the run-down needs both ends. With 600 seconds left and a worker who
    // brings 200, it counts from 600 to 400 and ends in ShowState; if nothing is left, it ends in
    // WorkOver.
    int before = Work().Left();
    Work().Hurry(worker->leftTime);
    helper->Send("StartWorker", RedWorkerItem::Job{m_tileInfo->localPos, before});
    Sounds::Play("time_boost");
    m_helper = helper;
    // Clock and rest end here, or they could call WorkOver as well while the run-down is still on
    // its way.
    EndClock();
    EndRest();
    m_runDown = CountTimeScript::RunDown(&Owner(), before, Work().Left(), [this] {
        m_runDown = {};
        Work().Left() < 1 ? WorkOver() : ShowState();
        SendHelperBack();
    });
    return true;
}

void ProducerItem::SendHelperBack() {
    // The exchange lets each helper be sent back once. The Ref is tested because he may be gone by
    // now.
    if (Ref<Object> helper = std::exchange(m_helper, nullptr)) {
        helper->SetActive(true);
        helper->Send("workComplete", Owner().Position());
    }
}

// One who stands on the board comes by himself.
void ProducerItem::ClickUseRedWork() {
    // The answer may come after this item has gone, hence the Ref and its test.
    UseRedWorkerNotenough::SendHelp(BuildTime(), [self = Ref<ProducerItem>(this)](const Rec<RedWorkerInfo>& worker) {
        if (self)
            self->UseRedWorker(worker);
    });
}

// Goods

static Ref<ProducerItem> s_asked;  // the last of which somebody has asked something
static double s_askedAt;

// Whoever waits for it sees it come, unless they turn to something else.
static const bool s_isAwaited = PopupQueue::isBusy.Add([] {
    constexpr double kSeen = 5, kFrame = 0.1;
    const double since = Clock::Time() - s_askedAt;
    // Busy for at most 5 seconds, and only without a new touch. 2 seconds after the tap, fingers
    // that have rested for 1.95 pass, as that is more than 1.9; a touch half a second ago doesn't.
    // The 0.1 leaves room for the finger of the tap itself to lift.
    return s_asked && since < kSeen && FingersRestFor() > since - kFrame;
});

void ProducerItem::BringForth(Vec3 swell, float seconds) {
    constexpr int kTimes = 7;
    s_asked = this;
    s_askedAt = Clock::Time();
    // Seven swells, each up and down, make 14 halves: 1.4 seconds give 0.1 for each, and all
    // together last just the seconds asked for.
    float half = seconds / (2 * kTimes);
    if (m_look)
        m_look->HideBubble();
    Sequence swells = Sequence::On(&Owner());
    swells.Append(ScaleTo(&Owner(), swell, half)).Append(ScaleTo(&Owner(), 1, half)).SetLoops(kTimes);
    m_incaiji = swells.OnEnd([this] {
        m_incaiji = {};
        Sounds::Play("worker_finish");
        ShowState();
    });
}

// True only when nothing is left to place, which includes a list that was empty or wholly
// outdated. False may also mean that some found room and the rest still waits in goods, so call it
// again with the same list.
bool ProducerItem::Place(std::vector<std::string>& goods) {
    Goods::RemoveOutdated(goods);
    if (goods.empty())
        return true;
    if (!Board().CreateItemByList(goods, m_tileInfo->localPos, Owner().Position()))
        return false;
    Sounds::Play("drop_object");
    // The list may be shorter now, so it is saved even if some goods remain.
    Save();
    return goods.empty();
}

void ProducerItem::StaminaSpent(int cost) {
    if (cost < 1)
        return;
    PetBuffBackCoin(cost);
    PetBuffBackMainTili(cost);
    UserTiLiScore(cost);
}

// Food

bool ProducerItem::TakesIn(const BaseMoveCtl& dropped) const {
    // A red worker is judged by this alone and never reaches Wants.
    if (dropped.Owner().Get<RedWorkerItem>())
        return TakesRedWorker();
    // Anything else is refused while it lies on a building site, even if it is wanted.
    return Wants(*dropped.Info()) && !Board().Sites().GetBuildinfoByLocalPos(dropped.Tile()->localPos);
}

void ProducerItem::TakeIn(BaseMoveCtl& dropped) {
    auto worker = dropped.Owner().Get<RedWorkerItem>();
    // Both ways report whether the item was used. If not, it is still whole and has to be moved on
    // from where it was dropped.
    if (!(worker ? UseRedWorker(worker->Record()) : Swallow(dropped)))
        dropped.MoveToEndPos(true);
}

// It is eaten before it flies.
void ProducerItem::TakeAway(BaseMoveCtl& item) {
    constexpr float kNear = 2;
    // Only a copy of its look flies. The item itself is destroyed below without waiting, so it
    // can't be used again during the flight.
    Object* ghost = item.Owner().CopyLook(item.Owner().Parent());
    // Less than 2 units away it takes a quarter of a second, from farther off a whole one. Moving
    // and shrinking share this time, so the copy can go when the shrinking ends.
    float seconds = (Owner().Position() - ghost->Position()).Length() < kNear ? 0.25f : 1;
    MoveTo(ghost, Owner().Position(), seconds);
    ScaleTo(ghost, 0.1f, seconds).OnEnd([ghost = Ref<Object>(ghost)] { ghost->Destroy(); });
    item.DestroyItem();
    Sounds::Play("object_release");
}
