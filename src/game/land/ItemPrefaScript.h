#pragma once

#include "engine/anim/Tween.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/Hooks.h"

// An ordinary item of the main map, where red workers help with what is being built.
class ItemPrefaScript : public OrdinaryItem {
public:
    bool LacksWorker() const override { return OrdinaryItem::LacksWorker() && !OnlyRedWorkerIsFree(); }
    void ClickPrefaItem() override;
    void SelectRedWorkEvent(bool held) override;
    void GoBackWork() override;
    bool TakesIn(const BaseMoveCtl& dropped) const override;
    void TakeIn(BaseMoveCtl& dropped) override;

    // A red worker takes as much time off the work as he has left. False when there is nothing for him to do.
    bool UseRedWorker(const Rec<RedWorkerInfo>& worker);
    // One who stands on the board comes by himself.
    void ClickUseRedWork();
    // The magnet brings all that are like it to the cells around it.
    void GatherLikes();

    static inline Hook<void(ItemPrefaScript& chest)> emptied;
    // How long it takes to build something: the season's pass makes it shorter.
    static inline Hook<void(const ItemPrefaScript& site, int& seconds)> buildTime;

protected:
    void ShowLook() override;
    void OpenColorBoxCallBack(int itemId, int itemnum) override;
    void ChestOpened(const ItemInfo& chest) override;
    void ChestEmptied() override;

    bool NeedsWorker() const override;
    int BuildTime(int seconds) const override;
    std::string WhoComes() const override { return OnlyRedWorkerIsFree() ? "itemIcon/2115" : OrdinaryItem::WhoComes(); }
    void ShowSitePanel(Object& panel) override;
    void ShowCountTime() override;
    void Built() override;

private:
    bool WantsRedWorker() const;
    bool OnlyRedWorkerIsFree() const;
    void RunDown(int before);
    void SendHelperBack();

    Tween m_runDown;       // a red worker takes time off it,
    Ref<Object> m_helper;  // and is out of sight meanwhile
    Ref<Object> m_roleIcon;
};
