#pragma once

#include "engine/anim/Tween.h"
#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/PlayInfo.h"

struct EventData;

// An ordinary item of the main map. What a tap does with it is told in ItemTaps, by those who know its kind; chests and
// building sites, which remember something for their cell, are told here.
class ItemPrefaScript : public BaseItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    void SelectRedWorkEvent(bool held) override;
    // It leaves the board, and with it what is kept for its cell.
    void GoBackWork();
    void DestroyPanel();

    // A chest. What comes out goes onto free cells; while some is left inside, it stays open and waits.
    void ClickBoxEvent();
    static inline Hook<void(ItemPrefaScript& chest)> emptied;

    // An item that takes time to build is a site first: a worker has to be sent.
    void ShowCdUI();
    void DelayShowCdUI();
    void StartJianZao();
    bool WantsRedWorker() const;
    // A red worker takes as much time off the work as he has left. False when there is nothing for him to do.
    bool UseRedWorker(const Rec<RedWorkerInfo>& worker);
    // One who stands on the board comes by himself.
    void ClickUseRedWork();
    void buildSuccess();
    static inline Hook<void(ItemPrefaScript& item)> built;

protected:
    bool Rests() const override { return BaseItem::Rests() || m_buildInfo; }
    void ShowLook() override;

private:
    // Chests
    void FollowChest();
    void ClickOpenBox();
    void OpenColorBoxCallBack(int itemId, int itemnum);
    void CreateBoxItem(const Rec<BoxStateInfo>& info);
    void UpdateBoxTips();

    // Sites
    void FollowSite();
    bool OnlyRedWorkerIsFree() const;
    void UpdateRedIcon(const EventData&);
    void CreateBuildUI();
    void ShowCountTime();
    void RunDown(int before);
    void SendHelperBack();
    void ClickStop();
    void FreeWorker();

    Rec<BoxStateInfo> m_boxStateInfo;  // of an open chest
    Rec<BuildInfo> m_buildInfo;        // of a building site
    Rec<WorkerInfo> m_worker;          // who is busy with it
    Ref<CountTimeScript> m_countDown;
    Tween m_runDown;       // a red worker takes time off it,
    Ref<Object> m_helper;  // and is out of sight meanwhile
    Ref<Object> m_roleIcon;
};
