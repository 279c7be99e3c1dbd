#pragma once

#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/PlayInfo.h"
#include "game/life/producers/Job.h"
#include "game/life/producers/ProducerLook.h"

class BaseMoveCtl;

// The life that all producers of the main map share. A worker builds one, for a time that can be bought, watched or handed
// to a red worker; it costs stamina to make it work; what it gives waits in its record until it has found room.
//
// How to add one: a model with a saved record, which does each step and saves it at once, without a screen; and a class
// built on this one, which finds the record (Follow), shows how it stands (ShowState) and answers taps (Tapped). The work
// that takes time is a Job over the record's own fields. Its class is registered for its items in its source file, and
// content/pictures/producers.csv gives it a house (its item's id) and perhaps a ground.
class ProducerItem : public BaseItem {
public:
    static constexpr int kNotReadyYet = 90285;  // where a tap only tells how long it takes

    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void UpdateSortOrder(int index) override;
    bool CanMerge() const override { return false; }
    bool HasWorker() const override { return m_builder != nullptr; }
    bool LacksWorker() const override;
    bool NeedsRoom() const override;
    void ClickPrefaItem() override;
    void Mark(Look look) override;
    void SelectRedWorkEvent(bool held) override;
    void DestroyPanel();

    // The panel's buttons: a worker, or a red one, begins to build.
    void StartJianZao();
    void ClickUseRedWork();
    // Whether it has a use for an item, and takes it in. False when it doesn't after all.
    virtual bool Wants(const ItemInfo&) const { return false; }
    virtual bool Swallow(BaseMoveCtl&) { return false; }
    bool TakesIn(const BaseMoveCtl& dropped) const override;
    void TakeIn(BaseMoveCtl& dropped) override;
    virtual bool TakesRedWorker() const = 0;
    // Takes as much time off its work as he has left. False when there is nothing for him to do.
    bool UseRedWorker(const Rec<RedWorkerInfo>& worker);

    // For events that count it: somebody builds it or could begin to; it asks for stamina.
    bool IsToBuild() const { return m_look && m_hasRecord && (AwaitsBuilder() || BuilderWorks()); }
    bool AsksForStamina() const { return m_hasRecord && !m_tileInfo->limit && !IsToBuild() && TakesStamina(); }
    // A builder's work has ended, which took so many seconds at first.
    static inline Hook<void(ProducerItem& item, int seconds)> built;

    // Somebody has time; otherwise the player is told that nobody has.
    bool HasFreeWorker() const;
    // Places what waits, as much as there is room for. True when nothing is left.
    bool Place(std::vector<std::string>& goods);

protected:
    using Stage = ProducerLook::Stage;

    // What each kind tells
    virtual const char* Ground() const = 0;
    virtual void Follow() = 0;  // its record, when it has come to a cell
    virtual void ShowState() = 0;
    virtual void Tapped() = 0;
    virtual void Save() const = 0;

    // Its work: that of a builder, or the time until something is ready. It is over, or the builder is called back.
    virtual Job Work() const = 0;
    virtual bool BuilderWorks() const = 0;
    virtual void WorkOver() = 0;
    virtual void WorkStopped() {}
    // Somebody can begin to build, which takes so long without what makes it quicker; he begins.
    virtual bool AwaitsBuilder() const { return false; }
    virtual int FullBuildTime() const { return m_itemInfo->needTime; }
    virtual void BuildBegins() {}
    virtual bool TakesStamina() const { return false; }  // as it stands now

    void ShowLook() override;
    ProducerLook& Shape() const { return *m_look; }

    void ShowBuildPanel();
    // The picture over one that awaits a builder: who can come.
    std::string WhoComes() const;
    // The clock over work that can be hurried; a builder can be called back too.
    void ShowClock();
    void ClickClock() const;
    // Long work has begun.
    void OfferFinishNow() const;
    void EndClock();
    // The time until something is ready, for which nobody is needed. It can be ended at once.
    void ShowRest(const std::string& picture);
    void EndRest();
    // A worker comes for as long as the work takes.
    void SendWorker();
    void FreeWorker();

    // It is at it for so many seconds, swelling again and again, before one sees what has come of it. That is saved already.
    void BringForth(Vec3 swell, float seconds);
    bool AtIt() const { return m_incaiji.Running(); }
    // What a pet finds when stamina is spent, and what events count.
    void StaminaSpent(int cost);
    // An item has become part of it.
    void TakeAway(BaseMoveCtl& item);

private:
    int BuildTime() const;
    void OnWorkersChanged(const struct EventData&);
    void SendHelperBack();
    Task Rest();

    bool m_hasRecord = false;   // not yet while its base comes to its cell
    Rec<WorkerInfo> m_builder;  // who is busy with it
    Ref<ProducerLook> m_look;
    Ref<CountTimeScript> m_clock;
    Ref<Object> m_rest;
    TaskRef m_resting;
    Tween m_incaiji;       // while it brings something forth
    Tween m_runDown;       // while a red worker helps
    Ref<Object> m_helper;
};
