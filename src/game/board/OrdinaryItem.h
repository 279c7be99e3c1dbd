#pragma once

#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/PlayInfo.h"

struct EventData;
class OpenBoxDlgNew;

// An ordinary item of any board. What a tap does with it is told in the board's taps. Two things are told here, because the
// board remembers them for its cell: what takes time to build is a site first, and a chest stays open as long as something
// is left inside.
class OrdinaryItem : public BaseItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override;
    bool HasWorker() const override { return m_worker != nullptr; }
    bool LacksWorker() const override;
    bool NeedsRoom() const override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    // It leaves the board, and with it what is kept for its cell.
    virtual void GoBackWork();
    void DestroyPanel();

    // A chest. What comes out goes onto free cells; it stays open as long as something is left inside.
    void ClickBoxEvent();
    OpenBoxDlgNew* AskToOpen();
    bool IsOpenChest() const { return bool(m_boxStateInfo); }
    std::string WhyClosed() const;  // what a tap on one that doesn't open yet will say

    // A site. Somebody has to be sent, and may cost stamina.
    const Rec<BuildInfo>& Site() const { return m_buildInfo; }
    void ShowCdUI();
    void DelayShowCdUI();
    void StartJianZao();
    void buildSuccess();

    // Somebody has to come before it is built.
    bool WaitsForWorker() const;

protected:
    bool Rests() const override { return BaseItem::Rests() || m_buildInfo; }

    // What a board has to say about chests
    virtual void OpenColorBoxCallBack(int itemId, int itemnum);  // the player has chosen from it
    virtual void ChestOpened(const ItemInfo&) {}
    virtual void ChestEmptied() {}

    // And about sites
    virtual int SiteStamina() const { return m_itemInfo->needTiLi; }
    virtual bool NeedsWorker() const { return true; }
    virtual int BuildTime(int seconds) const { return seconds; }
    virtual std::string WhoComes() const { return "prop/hammer"; }  // the picture over one that waits
    virtual void ShowSitePanel(Object&) {}
    virtual void ShowCountTime();
    virtual void Built() {}

    void ShowWhoComes(const EventData&);

    Rec<BuildInfo> m_buildInfo;  // of a site
    Rec<WorkerInfo> m_worker;    // who is busy with it
    Ref<CountTimeScript> m_countDown;

    // The page's button opens it, and shows what is inside before that falls out.
    void OpensOn(OpenBoxDlgNew& page, std::function<std::vector<std::string>()> inside);

private:
    void FollowChest();
    Task LetOut(Ref<OpenBoxDlgNew> page);
    void Burst();
    bool OpenWith(const std::vector<std::string>& chosen);
    bool CreateBoxItem(const Rec<BoxStateInfo>& info);
    void UpdateBoxTips();

    void FollowSite();
    Task AskForWorker();
    Object* CreateBuildUI();
    void ClickStop();
    void FreeWorker();

    Rec<BoxStateInfo> m_boxStateInfo;  // of an open chest
};
