/*
 * Runs the clock over an item while timed work goes on. Create takes a TimedJob and starts Count,
 * which reads the remaining time from the job every half second and lets Show bring the labels,
 * buttons, open dialog and worker up to date. Taps and dialog buttons shorten the work through
 * job.hurry, so the job holds the time and the clock only displays it. When nothing is left, the
 * clock goes and the job's over callback follows.
 */
#include "game/board/CountTimeScript.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Floating.h"
#include "game/board/SignTap.h"
#include "game/board/VideoPause.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/MapSigns.h"
#include "game/ui/WaitPrice.h"

COMPONENT(CountTimeScript, Component, ClickForFree);

namespace {
// It lies over what stands before the work. What can be carried away is left to the finger, which may drag it from below; a tap is
// the clock's own.
class ClockFace : public Component, public Touchable {
public:
    // A hidden clock takes nothing, and one with no collider beneath it takes the point. Over its
    // own item it answers unless isCarried is set; over another movable or floating thing it gives
    // way, and for the rest SignTap decides.
    bool TakesPoint(Vec3 world) const override {
        if (Owner().WorldAlpha() == 0)
            return false;
        const Collider* hit = Collider::Topmost(world);
        if (!hit)
            return true;
        const Object& thing = hit->Owner();
        if (Owner().IsUnder(thing))
            return !isCarried;
        return !thing.GetUp<BaseMoveCtl>() && !thing.GetUp<Floating>() && Owner().Get<SignTap>()->Takes(world, thing);
    }

    bool isCarried = false;  // with its own thing, which answers there itself
};
}
COMPONENT(ClockFace, Component);
SETTINGS(ClockFace, isCarried);

constexpr int kFreeSeconds = 30;
constexpr int kVideoSeconds = 1200;

CountTimeScript* CountTimeScript::Create(Object* item, TimedJob job) {
    auto clock = Layouts::Create("CountTime", item)->Get<CountTimeScript>();
    clock->m_job = std::move(job);
    // Looked up before the count starts, because Show needs the pack to choose between it and the
    // video.
    clock->m_pack = finishNowPack(clock->m_job.itemId);
    clock->Start(clock->Count());
    return clock;
}

// This clock gets no job and only plays numbers for half a second; ClickForFree and IsFor
// recognise it by the empty left function.
Tween CountTimeScript::RunDown(Object* item, int before, int after, std::function<void()> then) {
    Ref<Object> clock = Layouts::Create("CountTime", item);
    clock->Find("view/free")->SetActive(false);
    clock->Find("cost")->SetActive(false);
    auto text = clock->Find("view/time")->Get<Label>();
    return NumberTo(clock, float(before), float(after), 0.5f, [text](float left) {
        text->SetText(TimeUtil::FormatTime(int(left)));
    }).OnEnd([clock, then = std::move(then)] {
        clock->Destroy();
        then();
    });
}

void CountTimeScript::ShowTimes(int given, int all) {
    Owner().Find("cost")->Destroy();  // the dialog tells it
    Owner().Find("view/hourglass")->SetActive(false);
    Object* times = Layouts::Create("springtimes", Owner().Find("view"));
    times->At<Label>("num").SetText(ToText(given) + "/" + ToText(all));
}

// Its maker still says what follows: the time may be over already.
Task CountTimeScript::Count() {
    Show(m_job.left());
    co_await NextFrame();
    // The time is read afresh on each round, so whatever hurry has taken off shows within half a
    // second.
    for (int left = m_job.left(); left > 0; left = m_job.left()) {
        Show(left);
        co_await Seconds(0.5f);
    }
    Show(0);
    Sounds::Play("time_get");
    Owner().Destroy();
    m_job.over();
}

ItemCreateFactory& CountTimeScript::Board() const { return *Owner().GetUp<ItemCreateFactory>(); }

const std::string& CountTimeScript::Cell() const { return Owner().GetUp<BaseItem>()->Tile()->localPos; }

bool CountTimeScript::MayWatch() const { return *m_job.videos > 0 && Board().Videos().IsOver(); }

void CountTimeScript::Show(int left) {
    Owner().Get<MapClock>()->left = left;
    At<Label>("view/time").SetText(TimeUtil::FormatTime(left));
    Owner().Find("view/free")->SetActive(left <= kFreeSeconds);
    // While a pack is on offer for a long wait, the video button stays hidden.
    bool sellsPack = m_pack && left > CdDialog::kLongWait;
    Owner().Find("view/video")->SetActive(MayWatch() && left > CdDialog::kLeastForVideo && !sellsPack);
    // ShowTimes removes the price, so there may be none to update.
    if (auto cost = Owner().Find("cost"))
        WaitPrice::Show(*cost, left);
    if (m_cdDlg)
        Tell(left);
    // Who reminds the player of him asks the worker.
    if (auto worker = Board().Staff().At(Cell()))
        worker->leftTime = left;
}

// Needs an open dialog, which both callers check first. Stars are asked for only when the job is a
// building.
void CountTimeScript::Tell(int left) {
    m_cdDlg->ShowStars(m_job.building > 0 ? stars(Board().Kind(), *Owner().GetUp<BaseItem>()->Info(), m_job.building) : 0);
    m_cdDlg->UpdateLeftTime(left, MayWatch());
}

void CountTimeScript::End() {
    // Stopping the count first keeps it from reaching the end and calling over.
    StopTasks();
    Owner().Destroy();
}

void CountTimeScript::ClickForFree() {
    if (!m_job.left)  // it only shows how a wait runs down
        return;
    int left = m_job.left();
    if (left > kFreeSeconds)
        return OpenCdDialog();
    // With 25 seconds left, all 25 are taken off and the work is done; with 31 the dialog would
    // have opened instead.
    m_job.hurry(left);
    Recount();
}

// The old count has to stop first, or two would run side by side and each would call over.
void CountTimeScript::Recount() {
    StopTasks();
    Start(Count());
}

void CountTimeScript::OpenCdDialog() {
    m_cdDlg = DialogManager::Open<CdDialog>("CdDialog");
    if (!m_cdDlg)
        return;
    // Closes the dialog's reason to exist when the clock is gone or the time has run out.
    m_cdDlg->LastsWhile([self = Ref<CountTimeScript>(this)] { return self && self->m_job.left() > 0; });
    if (!m_job.stop)
        m_cdDlg->HideStopBtn();
    m_cdDlg->ShowWork(ItemRows::IconOf(m_job.itemId));
    if (m_job.waitsFor)
        m_cdDlg->SetTitle(m_job.waitsFor);
    m_cdDlg->SetFinishId(m_pack);
    Tell(m_job.left());
    // Holds its own copy of the job, so that what was paid for takes effect even when the clock no
    // longer exists; only the recount needs the clock.
    m_cdDlg->callBackJiaSu = [job = m_job, self = Ref<CountTimeScript>(this)] {
        job.hurry(job.left());
        if (self)
            self->Recount();
    };
    // The map may have left the screen by then.
    m_cdDlg->callBackVideo = [job = m_job, &pause = Board().Videos()] {
        // Uses up one of the job's videos, takes 20 minutes off and begins the pause that MayWatch
        // waits for. With 1500 seconds left, 300 remain, and the running count picks that up by
        // itself.
        --*job.videos;
        job.hurry(kVideoSeconds);
        pause.Begin();
    };
    m_cdDlg->callBackStop = [self = Ref<CountTimeScript>(this)] {
        if (self)
            self->m_job.stop();
    };
    m_cdDlg->callFinishNow = [self = Ref<CountTimeScript>(this)] {
        if (self)
            self->Announce(EventType::OPNEFINISHDLGEVENT);
    };
}

void CountTimeScript::OfferFinishNow() const {
    if (m_job.left() >= CdDialog::kLongWait)
        Announce(EventType::OPENFINISHNOWDLG);
}

void CountTimeScript::Announce(EventType event) const {
    // Without a pack nobody is told. The offer carries the left function instead of a number, so
    // its receiver can read the time as it stands later.
    if (m_pack)
        EventManager::dispatchEvent(event, FinishNowOffer{m_pack, m_job.itemId, Cell(), m_job.left});
}

bool CountTimeScript::IsFor(const std::string& itemId, const std::string& localPos) const {
    return m_job.left && m_job.itemId == itemId && (localPos.empty() || localPos == Cell());
}

// No recount here: the running count finds nothing left on its next round and finishes in the
// usual way.
void CountTimeScript::FinishNow() { m_job.hurry(m_job.left()); }
