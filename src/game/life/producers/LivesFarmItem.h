/*
 * Puts a shed or coop on the board by answering ProducerItem's questions from one shared
 * LivesFarmsStateInfo record. The state in that record decides whether a builder is awaited or at
 * work, and Work wraps the same record in a Job, so clock, builder and save all see the same
 * times.
 */
#pragma once

#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/ProducerItem.h"

// A cow shed or a chicken coop on the main map.
class LivesFarmItem : public ProducerItem {
public:
    void OnCreate() override;
    void UpdateSortOrder(int index) override;
    int TapHint() const override;
    bool Wants(const ItemInfo& item) const override;
    bool Swallow(BaseMoveCtl& item) override;
    // A stall's goods have found room: the next thing happens there.
    void Harvested(const Rec<LivesFramsInfo>& stall);

protected:
    const char* Ground() const override { return "pen"; }
    void Follow() override;
    void ShowState() override;
    void Tapped() override;
    void Save() const override { LivesFarmsModel::Instance().Save(); }
    Job Work() const override { return LivesFarmsStateInfo::JobOf(m_info); }
    void WorkOver() override;
    void WorkStopped() override;
    bool AwaitsBuilder() const override { return m_info->state == LivesFarmsStateInfo::Assembled; }
    void BuildBegins() override;
    // Narrower than AwaitsBuilder: a farm that is only Assembled refuses red workers, so
    // UseRedWorker can't start the building here, only shorten it.
    bool TakesRedWorker() const override { return BuilderWorks(); }
    bool TakesStamina() const override;
    bool BuilderWorks() const override { return m_info->state == LivesFarmsStateInfo::Building; }

private:
    void OnPartsChanged(const struct EventData&);
    void ShowStalls();
    bool HasGoods() const;
    void TakeGoods();
    void Welcome();

    Rec<LivesFarmsStateInfo> m_info;
    Ref<Object> m_stalls;
};
