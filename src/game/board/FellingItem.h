#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/PlayInfo.h"

// A tree, a rock or whatever else is worked off step by step. Each step costs stamina and takes time, then gives what it
// has dropped; after the last one the thing leaves its cell, or leaves something behind. Every map has rows and records of
// its own for them, and says what else a step brings.
class FellingItem : public BaseItem {
public:
    // What a step costs and brings
    struct Step {
        int stamina = 0, seconds = 0, dropId = 0, exp = 0;
        std::string leaves;  // takes its place after the last step
    };
    // How far it is: the fields of the record in which its map keeps that.
    struct Progress {
        enum State { Idle, Working, Done };

        Rec<std::string> cell;
        Rec<int> step;  // steps done
        Rec<int> state;
        Rec<int> seconds;  // that the running step takes, from `began` on
        Rec<int64_t> began;
        Rec<int> videos;                      // that may still shorten it
        Rec<std::vector<std::string>> drops;  // what waits to be placed
        std::function<void()> save;

        int Left() const;  // seconds
    };

    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override;
    bool HasWorker() const override { return m_worker != nullptr; }
    bool LacksWorker() const override;
    bool NeedsRoom() const override { return *m_work.state == Progress::Done && !m_work.drops->empty(); }
    void ClickPrefaItem() override;
    int TapHint() const override;
    // It leaves the board.
    void GoBackWork();
    void DestroyPanel();
    // The game was away for a while. Its board tells it.
    void CatchUp();

    // Starts the next step.
    void ClickCaiJi();
    // It has to go: a step under way is done at once, and this is ready for the player.
    std::vector<std::string> HandOver();

    const Progress& Work() const { return m_work; }
    // Which of several things a player is led to: what is ready first, and of trees and rocks what is used up soonest, so that those
    // which are begun get done. None without any.
    static Object* Soonest(const std::vector<Object*>& items);
    // 0 where something is ready, 1 where a step can be begun, and more the longer one has to wait for either.
    virtual int Wait() const;
    // What this player can't use yet, or needs no more, is left out of what work brings.
    static bool Falls(const std::string& itemId);

protected:
    // The map's own
    virtual std::vector<Step> Steps() const = 0;
    virtual Progress RecordAt(const std::string& cell) = 0;  // a new one where there is none
    virtual void RemoveRecord() = 0;

    // What else it brings there
    virtual int StepTime(const Step& step) const { return step.seconds; }
    virtual std::vector<std::string> MayGive(const Step& step) const;
    virtual std::function<void()> Help() const { return {}; }  // tells what it is there for
    virtual void Begun(const Step&) {}  // paid for and saved
    virtual void ShowWork();            // a step is under way, also when the game starts again
    virtual void TimeIsUp() { EndStep(); }
    virtual void Rolled(std::vector<std::string>&) {}  // what a step has dropped, before it is saved
    virtual void StepDone(const Step&) {}              // and all of it has come onto the board
    virtual std::string UsedUp(const Step& last) { return last.leaves; }  // what takes its place

    // Of the step to be worked next; after the last one that stays.
    const Step& Next() const;
    void EndStep();
    virtual void FreeWorker();
    virtual void ShowState();      // what stands over it: the time left, or what waits to be taken
    virtual void ShowTimeCount();  // the clock over it
    virtual void ShowProgress();   // between its steps: how much of it is done
    virtual void YuanDifun();      // the end, after the last harvest

    Rec<WorkerInfo> m_worker;  // who is busy with it

private:
    bool IsLastStep() const { return *m_work.step >= int(m_steps.size()); }
    void ShowCaiJITips();
    void ClickStop();
    void createItems();
    void HarvestComplete();

    Progress m_work;
    std::vector<Step> m_steps;
    Ref<CountTimeScript> m_countTime;
    Ref<Object> m_done;
};
