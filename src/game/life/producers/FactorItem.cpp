/*
 * Runs a building that a worker first builds and that then makes goods for stamina. Its state is
 * kept in a record of CastleModel, which Follow() ties to the tile, so that has to happen before
 * the other methods are used. Taps go by that state: they open a panel, touch the clock or
 * harvest. CastleModel is told of each step, and ShowState() then draws what the record says.
 */
#include "game/life/producers/FactorItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/board/Feast.h"
#include "game/board/ItemPanel.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/FlyingReward.h"

COMPONENT(FactorItem, ProducerItem, ClickCaiJi);

static const bool s_class = ItemCreateManager::items.OfKind(ItemInfo::Workshop, Use<FactorItem>);

using enum CastleStateInfo::StateType;

static CastleModel& Factories() { return CastleModel::Instance(); }

// The record goes where the factory goes.
void FactorItem::Follow() {
    // The first call fetches the record by item and cell; later ones bother the model only when
    // the cell differs.
    if (!m_stateInfo)
        m_stateInfo = Factories().At(m_tileInfo->itemId, m_tileInfo->localPos);
    else if (m_stateInfo->localplace != m_tileInfo->localPos)
        Factories().Move(m_stateInfo, m_tileInfo->localPos);
}

void FactorItem::ShowState() {
    ShowMarks();
    Shape().HideBubble();
    // Without rebuildings the bar stays empty and nothing is divided by zero. With 3 of 12 it is a
    // quarter full.
    const int rebuildings = m_stateInfo->castleInfo->levelUpNum;
    Shape().ShowStars(m_stateInfo->castleStarLevel, rebuildings > 0 ? float(m_stateInfo->castLevelExp) / float(rebuildings) : 0);
    switch (m_stateInfo->state) {
    case NEEDJIANZAO:
        Shape().Show(m_tileInfo->limit ? Stage::Dreaming : Stage::Waiting);
        // A limited tile dreams and calls no builder. The void() gives both arms of the choice the
        // same type.
        return m_tileInfo->limit ? void() : Shape().ShowBuilder(WhoComes());
    case INJIANZAO:
        Shape().Show(Stage::Building);
        return ShowClock();
    case INREWARD:
        // While AtIt() holds, the stage and the goods stay as they are; the marks and the stars
        // above are already redrawn.
        if (AtIt())
            return;
        Shape().Show(Stage::Ready);
        return Shape().ShowGoods(m_stateInfo->createItemList);
    default:
        Shape().Show(Stage::Working);
        Shape().ShowWish(ItemRows::IconOf(ItemIds::stamina), ToText(m_stateInfo->castleInfo->tili));
    }
}

int FactorItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    return m_stateInfo->state == INREWARD  ? Texts::tapToCollect
         : m_stateInfo->state == INJIANZAO ? Texts::workerIsBusy
                                           : Texts::sendWorker;
}

void FactorItem::Tapped() {
    switch (m_stateInfo->state) {
    case NEEDJIANZAO: return ShowBuildPanel();
    case INJIANZAO: return ClickClock();
    case INREWARD: return AtIt() ? void() : Harvest();
    default: ShowCaiJi();
    }
}

// Making something

void FactorItem::ShowCaiJi() {
    constexpr int kYouCanGet = 699;
    Object* tips = ItemPanel::Toggle("CaiJiTips", &Owner());
    if (!tips)
        return;
    const CastleInfo& row = *m_stateInfo->castleInfo;
    tips->At<Label>("view/time").SetText(Texts::Of(kYouCanGet));
    ItemPanel::ShowGoods(*tips, DropRows::DropAllItemType(row.dorpIdNormal));
    // A row with chanChuNum below 1 has no end to show, so the bar is hidden and the division
    // skipped. Otherwise 2 of 5 reads "2/5" and fills 0.4.
    bool endless = row.chanChuNum < 1;
    tips->Find("view/bar")->SetActive(!endless);
    tips->At<Label>("view/bar/text").SetText(ToText(m_stateInfo->castNum) + "/" + ToText(row.chanChuNum));
    tips->At<Slider>("view/bar").SetValue(endless ? 0 : float(m_stateInfo->castNum) / float(row.chanChuNum));
    tips->At<Label>("view/btn/row/text").SetText(ToText(row.tili));
}

void FactorItem::ClickCaiJi() {
    int cost = m_stateInfo->castleInfo->tili;
    // The worker is asked for first, so Produce() isn't even tried without one. If either says no,
    // no worker is taken and no task is counted.
    if (!HasFreeWorker() || !Factories().Produce(m_stateInfo))
        return;
    GameData::Instance().playInfoCtl.GetFreeTimeWorker();
    DestroyPanel();
    StaminaSpent(cost);
    Hooks::dailyTask(13, 1);
    Hooks::newbieTask(20, 1);
    Hooks::weeklyTask(4, 1);
    Sounds::Play("worker_mine");
    BringForth({1.1f, 0.9f, 1}, 2.8f);
}

void FactorItem::Harvest() {
    // When not everything finds its place, neither the model nor the main task hears of a harvest,
    // and the building is only drawn again.
    if (!Place(m_stateInfo->createItemList))
        return ShowState();
    Factories().Harvested(m_stateInfo);
    Hooks::mainTask(11, m_itemInfo->itemId);
    ShowState();
}

// Building

void FactorItem::BuildBegins() {
    Factories().Build(m_stateInfo);
    Hooks::newbieTask(21, 1);
}

bool FactorItem::BuilderWorks() const { return m_stateInfo->state == INJIANZAO; }

bool FactorItem::TakesRedWorker() const { return m_stateInfo->state == NEEDJIANZAO || m_stateInfo->state == INJIANZAO; }

void FactorItem::WorkStopped() {
    // The model goes first, because ShowState() at the end draws from the record.
    Factories().Stop(m_stateInfo);
    FreeWorker();
    EndClock();
    ShowState();
}

void FactorItem::WorkOver() {
    if (m_stateInfo->state != INJIANZAO)
        return;
    // Lives until the method returns, so it covers Complete(), built() and Celebrate() alike.
    const FlyingReward::Later later(kFeast);
    // Read before Complete() gets the record, so that built() hears the time of the building just
    // finished.
    int time = m_stateInfo->FullBuildTime();
    Factories().Complete(m_stateInfo);
    FreeWorker();
    EndClock();
    built(*this, time);
    Sounds::Play("time_get");
    ShowState();
    Celebrate(*this);
}
