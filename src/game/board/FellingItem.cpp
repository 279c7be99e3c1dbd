/*
 * Runs a thing that is worked off in steps, from Idle to Working to Done and back, with its state
 * kept in the record behind m_work. ClickCaiJi begins a step, EndStep closes it and rolls its
 * drops, createItems brings these onto the board, and HarvestComplete returns to Idle or, after
 * the last step, has YuanDifun replace the thing. updateItemSprite must come first, since it
 * fetches the record and the steps that the others read. Time is reckoned from the stored start,
 * so CatchUp can end work that ran out while no clock was shown.
 */
#include "game/board/FellingItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/Goods.h"
#include "game/board/ItemPanel.h"
#include "game/board/Workers.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(FellingItem, BaseItem, GoBackWork, DestroyPanel, ClickCaiJi, CatchUp);

// In seconds. A step of up to an hour may be shortened by one video, one of 3601 seconds by three.
constexpr int kShortStep = 3600;

// A step of 60 seconds begun 75 seconds ago has 0 left, not -15.
int FellingItem::Progress::Left() const { return int(std::max<int64_t>(0, *seconds - Clock::Since(*began))); }

// Rows and record

void FellingItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    BaseItem::updateItemSprite(tileInfo);
    const std::string& cell = tileInfo->localPos;
    // The record is fetched once. If a later call names another cell, the thing has been moved,
    // and worker and record follow it.
    if (!m_work.cell) {
        m_work = RecordAt(cell);
        if (*m_work.state == Progress::Working)
            m_worker = Board().Staff().At(cell);
    } else if (*m_work.cell != cell) {
        Board().Staff().Move(m_worker, cell);
        *m_work.cell = cell;
        m_work.save();
    }
    // The rows must be there before CatchUp, which may end a step at once and then reads its drops
    // from them.
    m_steps = Steps();
    CatchUp();
    ShowState();
}

// With three steps, the counts 0, 1 and 2 pick their own row and 3 still picks the last, so that
// YuanDifun can ask what is left behind. Without rows an empty step comes back.
const FellingItem::Step& FellingItem::Next() const {
    static const Step kNone;
    return m_steps.empty() ? kNone : m_steps[std::min(size_t(*m_work.step), m_steps.size() - 1)];
}

// A merge would lose what somebody works for, and what waits to be taken.
bool FellingItem::CanMerge() const { return BaseItem::CanMerge() && (!m_work.state || *m_work.state == Progress::Idle); }

void FellingItem::ShowState() {
    updateCompose();
    // A clock that exists means this work is already on display, so repeated calls don't start a
    // second one.
    if (*m_work.state == Progress::Working && !m_countTime) {
        ShowWork();
        if (m_work.Left() > 0)
            ShowTimeCount();
    }
    if (!m_work.drops->empty())
        ShowItemTips(m_work.drops->front());
    else if (*m_work.state == Progress::Done && !Next().leaves.empty())
        ShowSuccessor(Next().leaves);
    else
        HideItemTips();
    ShowProgress();
}

void FellingItem::ShowProgress() {
    bool waits = !m_steps.empty() && *m_work.step > 0 && *m_work.state == Progress::Idle;
    // Made when it is first needed, then only switched on and off. After 2 of 5 steps the bar
    // stands at 0.4.
    if (waits && !m_done)
        m_done = Layouts::Create("FellingProgress", &Owner());
    if (!m_done)
        return;
    m_done->SetActive(waits);
    if (waits)
        m_done->At<Slider>("bar").SetValue(float(*m_work.step) / float(m_steps.size()));
}

// Work

void FellingItem::ClickPrefaItem() {
    ClickAni();
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    if (m_steps.empty())
        return;
    Sounds::Play("object_tap");
    if (m_worker)
        CatchUp();  // a quick finger doesn't wait until he has put away his tool
    if (*m_work.state == Progress::Done)
        createItems();
    else if (*m_work.state == Progress::Idle)
        ShowCaiJITips();
    else if (m_countTime)
        m_countTime->ClickForFree();
}

int FellingItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    if (*m_work.state == Progress::Done)
        return Texts::tapToCollect;
    return *m_work.state == Progress::Working ? Texts::workerIsBusy : Texts::sendWorker;
}

bool FellingItem::Falls(const std::string& itemId) {
    const Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item && CommonUtils::IsOfUse(*item);
}

std::vector<std::string> FellingItem::MayGive(const Step& step) const {
    if (step.dropId == 0)
        return {step.leaves};
    auto ids = DropRows::DropAllItemType(step.dropId);
    std::erase_if(ids, std::not_fn(Falls));
    return ids;
}

void FellingItem::ShowCaiJITips() {
    Object* tips = ItemPanel::Toggle("CaiJiTips", &Owner());
    if (!tips)
        return;
    auto write = [&](const char* path, const std::string& text) { tips->At<Label>(path).SetText(text); };
    write("view/bar/text", ToText(*m_work.step) + "/" + ToText(int(m_steps.size())));
    tips->At<Slider>("view/bar").SetValue(float(*m_work.step) / float(m_steps.size()));
    ItemPanel::Keep(*tips, [this](Object& open) {
        ItemPanel::ShowGoods(open, MayGive(Next()));
        const int seconds = StepTime(Next());
        open.At<Label>("view/time").SetText(Texts::Of(980) + (seconds > 0 ? "  " + TimeUtil::FormatTime(seconds) : ""));
    });
    tips->Find("view/help")->SetActive(Help() != nullptr);
    tips->At<Button>("view/help").clicked.Listen(this, [this] {
        DestroyPanel();
        Help()();
    });
    if (Next().stamina > 0)
        write("view/btn/row/text", ToText(Next().stamina));
    else {
        write("view/btn/row/text", Texts::Of(Texts::free));
        tips->Find("view/btn/row/icon")->SetActive(false);
    }
}

// Pairs compare by the wait first and the steps left second: of two trees that both wait 1, the
// one with a single step left goes before the one with four. Anything that is no FellingItem
// counts as ready with nothing left to do. Among equals the first in the list is taken.
Object* FellingItem::Soonest(const std::vector<Object*>& items) {
    auto soonest = std::ranges::min_element(items, {}, [](const Object* item) {
        auto felled = item->Get<FellingItem>();
        if (!felled)
            return std::pair(0, 0);
        return std::pair(felled->Wait(), int(felled->m_steps.size()) - *felled->m_work.step);
    });
    return soonest == items.end() ? nullptr : *soonest;
}

// Work with 30 seconds left gives 32; the 2 added keeps even work that is just ending behind a
// step that can be begun now. If all workers are busy, an idle thing gets kLater.
int FellingItem::Wait() const {
    constexpr int kLater = 1'000'000;  // seconds
    if (*m_work.state == Progress::Working)
        return 2 + m_work.Left();
    return *m_work.state == Progress::Done ? 0 : LacksWorker() ? kLater : 1;
}

bool FellingItem::LacksWorker() const { return *m_work.state == Progress::Idle && !Board().Staff().AnyFree(); }

void FellingItem::DestroyPanel() { ItemPanel::Close(&Owner()); }

void FellingItem::ClickCaiJi() {
    const Step step = Next();
    // State, stamina and a free worker are all checked before the record is touched, so a refused
    // click changes nothing in it.
    if (*m_work.state != Progress::Idle || !Board().HasStamina(step.stamina))
        return;
    if (!Board().Staff().AnyFree())
        return Hooks::showTip(Texts::workersAreBusy);
    *m_work.seconds = StepTime(step);
    *m_work.began = Clock::Now();
    *m_work.videos = *m_work.seconds <= kShortStep ? 1 : 3;
    *m_work.state = Progress::Working;
    m_worker = Board().Staff().Send(m_tileInfo->localPos, *m_work.seconds);
    Board().SpendStamina(step.stamina, Owner().Position());
    UserTiLiScore(step.stamina);
    Begun(step);
    m_work.save();
    DestroyPanel();
    ShowState();
    // ShowState has made the clock by now if any time is left; a step that takes none gets no
    // clock and no offer.
    if (m_countTime)
        m_countTime->OfferFinishNow();
}

// Unless there is somebody to be watched, what takes no time is done after a moment.
void FellingItem::ShowWork() {
    // CatchUp looks at state and time again, so work that was stopped within the 0.3 seconds isn't
    // ended.
    if (m_work.Left() < 1)
        After(&Owner(), 0.3f, [this] { CatchUp(); });
}

void FellingItem::ShowTimeCount() {
    // The copy's fields lead to the same record, so what hurry takes off shows in left at once.
    // With 1200 seconds stored, 1800 off gives 0 and not -600.
    Progress work = m_work;
    m_countTime = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [work] { return work.Left(); },
        .hurry = [work](int seconds) {
            *work.seconds = std::max(0, *work.seconds - seconds);
            work.save();
        },
        .videos = work.videos,
        .stop = [this] { ClickStop(); },
        .over = [this] { TimeIsUp(); },
    });
}

// The stamina is gone; the step starts over.
void FellingItem::ClickStop() {
    if (*m_work.state != Progress::Working)
        return;
    *m_work.state = Progress::Idle;
    *m_work.seconds = 0;
    FreeWorker();
    m_work.save();
    if (m_countTime)
        m_countTime->End();
    ShowState();
}

void FellingItem::FreeWorker() {
    // m_worker is emptied before the release, so GoBackWork after EndStep doesn't release the same
    // worker twice.
    if (auto worker = std::exchange(m_worker, nullptr))
        Board().Staff().Release(worker);
}

// Work that came to its end while nobody looked is done at once.
void FellingItem::CatchUp() {
    // There is no cell before the first updateItemSprite nor after GoBackWork, and then no state
    // may be read.
    if (m_work.cell && *m_work.state == Progress::Working && m_work.Left() < 1)
        EndStep();
}

void FellingItem::EndStep() {
    // The clock, CatchUp and HandOver all lead here; only the first to come may count the step and
    // roll its drops.
    if (*m_work.state != Progress::Working)
        return;
    // Copied before the count goes up, because Next() then means the following step.
    const Step step = Next();
    ++*m_work.step;
    *m_work.seconds = 0;
    *m_work.state = Progress::Done;
    FreeWorker();
    *m_work.drops = CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(step.dropId));
    // Rolled may still change the list, so the save waits for it. Step, state and drops go into
    // one save: a state of Done saved without its drops would lose them.
    Rolled(*m_work.drops);
    m_work.save();
    if (m_countTime)
        m_countTime->End();
    ShowState();
    // With neither goods nor a successor there is nothing to tap for, so the thing goes by itself
    // after a second.
    if (m_work.drops->empty() && step.leaves.empty() && IsLastStep())
        After(&Owner(), 1, [this] { HarvestComplete(); });
}

// Harvest

void FellingItem::createItems() {
    Goods::RemoveOutdated(*m_work.drops);
    if (!m_work.drops->empty()) {
        const Vec3 place = Owner().Position();  // not everything that is worked at stands on a cell
        if (!Board().CreateItemByList(*m_work.drops, Grid::At(place).Key(), place))
            return;
        Sounds::Play("drop_object");
        m_work.save();
    }
    // If goods are still in the list, HarvestComplete leaves the state at Done, and a later tap
    // goes on with the rest.
    HarvestComplete();
}

std::vector<std::string> FellingItem::HandOver() {
    // Does nothing unless a step is running, so goods that were already waiting are handed over as
    // well. Emptying the list keeps createItems from placing them a second time.
    EndStep();
    auto goods = std::exchange(*m_work.drops, {});
    Goods::RemoveOutdated(goods);
    return goods;
}

void FellingItem::HarvestComplete() {
    // Needed even when goods remain, as the sign must change to the next of them.
    ShowState();
    if (*m_work.state != Progress::Done || !m_work.drops->empty())
        return;
    StepDone(Next());
    *m_work.state = Progress::Idle;
    m_work.save();
    if (!IsLastStep())
        return ShowState();
    YuanDifun();
}

void FellingItem::YuanDifun() {
    Board().Map().OpenAllNear(*m_work.cell);
    // Taken out beforehand, because DestroyItem ends this item and GoBackWork clears m_work. The
    // successor is created last, when the cell has been left.
    std::string cell = *m_work.cell, next = UsedUp(Next());
    ItemCreateFactory& board = Board();
    // Only a copy of its look shrinks away, so the item itself can go at once.
    Object* ghost = Owner().CopyLook(Owner().Parent());
    ScaleTo(ghost, 0.1f, 0.2f).OnEnd([ghost = Ref<Object>(ghost)] { ghost->Destroy(); });
    Owner().Send("DestroyItem");
    if (!next.empty())
        board.CreateItemByIdLocal(next, cell);
}

void FellingItem::GoBackWork() {
    if (!m_work.cell)
        return;
    if (m_countTime)
        m_countTime->End();
    FreeWorker();
    RemoveRecord();
    // Without a cell a second call returns at its start, and updateItemSprite would fetch a record
    // anew.
    m_work = {};
}
