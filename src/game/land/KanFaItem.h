#pragma once

#include "engine/anim/Figure.h"
#include "game/board/FellingItem.h"
#include "game/core/Hooks.h"
#include "game/land/KanFaModel.h"

// A tree or a rock of the main map. One sees the worker at it, who finishes his stroke when the time is over. Events add
// to what it costs and brings.
class KanFaItem : public FellingItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void UpdateSortOrder(int index) override;
    void ClickPrefaItem() override;

    // Another of its kind waits in the same place, and comes up when this one is used up.
    void AddOverIds(const std::string& itemId);
    // It goes without being used up. The next one comes up, too.
    void RemoveKanfaItem();

    // It goes when its player has known it for so long and it has nothing more to give.
    void StayFor(int seconds);
    int64_t StaysSince() const { return m_kanFaSateInfo->createTime; }

    // The step that is worked, or whose drops wait; before that, the one that comes next.
    Rec<KanFaInfo> Row() const;
    // It is full, or a worker is free and the player has the stamina for him.
    bool GivesNow() const;

    // Events take part:
    // what it looks like, when that isn't always the same;
    static inline Hook<void(const KanFaItem& item, std::string& picture)> looks;
    // what it says of itself;
    static inline Hook<std::string(const KanFaItem& item)> badge;
    // how long a step takes (some are done at once in an event's hour);
    static inline Hook<void(const KanFaItem& item, int& seconds)> stepTime;
    // what it has given, before anything of it is saved or shown;
    static inline Hook<void(const KanFaItem& item, std::vector<std::string>& drops)> rolled;
    // all of these have come onto the map;
    static inline Hook<void(const KanFaItem& item)> stepDone;
    // it is used up, and something may take its place.
    static inline Hook<void(const KanFaItem& item, std::string& next)> usedUp;
    // And they tell about what is theirs, behind a question mark on its panel.
    static inline Hook<void(const KanFaItem& item, std::function<void()>& help)> explained;

protected:
    std::vector<Step> Steps() const override;
    Progress RecordAt(const std::string& cell) override;
    void RemoveRecord() override;
    virtual bool StandsOnCell() const { return true; }  // pets and events help, and lessons lead to it
    int StepTime(const Step& step) const override;
    std::function<void()> Help() const override;
    std::vector<std::string> MayGive(const Step& step) const override;
    void Begun(const Step& step) override;
    void ShowLook() override;
    void ShowState() override;
    void ShowWork() override;
    void TimeIsUp() override {}
    void Rolled(std::vector<std::string>& drops) override;
    void StepDone(const Step& step) override;
    std::string UsedUp(const Step& last) override;
    void FreeWorker() override;
    void YuanDifun() override;

private:
    void ShowWaiting();
    void ShowBadge();
    void ShowStay();
    static void PassOn(const ItemCreateFactory& board, const std::string& cell, const std::vector<std::string>& waiting);

    std::vector<Rec<KanFaInfo>> m_rows;  // by their steps
    Rec<KanFaStateInfo> m_kanFaSateInfo;
    Ref<Figure> workSpineAni;
    Ref<Object> m_waiting, m_badge;
};
