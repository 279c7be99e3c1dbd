#pragma once

#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/PlayInfo.h"

// An ordinary item of the main map: a tap collects it, opens it, or just makes it hop.
class ItemPrefaScript : public BaseItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void updateCompose() override;
    void ClickPrefaItem() override;
    // It leaves the board, and with it what is kept for its cell.
    void GoBackWork();
    void DestroyPanel();

    // An item that takes time to build is a site first: a worker has to be sent.
    void ShowCdUI();
    void DelayShowCdUI();
    void StartJianZao();
    // A red worker takes as much time off the work as he has left. False when there is nothing for him to do.
    bool UseRedWorker(const Rec<RedWorkerInfo>& worker);

private:
    // Energy, coins and gems go to their counters.
    void ClickPickup();
    void StartFlyGold() const;
    void DrinkStamina(int amount);
    void ClickTiliTip(int seconds);  // of endless stamina

    // Chests. What comes out goes onto free cells; while some is left inside, the chest stays open and waits.
    void ClickBoxEvent();
    void ClickOpenBox();
    void OpenColorBoxCallBack(int itemId, int itemnum);
    void CreateBoxItem(const Rec<BoxStateInfo>& info);
    void UpdateBoxTips();
    bool IsChest() const;

    void FollowSite();
    void CreateBuildUI();
    void ShowCountTime();
    void RunDown(int before, Ref<Object> helper);
    void ClickStop();
    void buildSuccess();
    void FreeWorker();

    Rec<BoxStateInfo> m_boxStateInfo;  // of an open chest
    Rec<BuildInfo> m_buildInfo;        // of a building site
    Ref<CountTimeScript> m_countDown;
};
