#pragma once

#include "engine/input/Touch.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/ui/CdDialog.h"

// A thing of the valley: how it looks by now, what it wants, and the clock over it while somebody works there.
class ExplorSceneItem : public Component, public Touchable {
public:
    void Init(ExplorModel::Thing data);
    const ExplorModel::Thing& Data() const { return m_data; }
    void OnClick(const Touch& touch) override;

    void UpdateItem();
    // A bubble shows what a task wants of it next, with a green dot when all of that lies on the blanket.
    void UpdateTaskFlag();
    // As a tap does: tells what it costs.
    void ClickObjEvent();
    // The same for who was led here: what is told already stays.
    void Tell();
    // All that it wants has been brought, or lies on the blanket.
    bool CanCompleteBuild() const;
    void ClickCollect();
    void ClickNeed(int which);
    // It is done: it grows out of the ground in its new shape.
    void Pop();
    bool IsHigh() const;

    void ShowCdTime(const ExplorModel::Explorer& worker);
    void ClickTime();

    // One can walk through what has gone, and where it has opened a way.
    bool StandsInTheWay() const;

private:
    Rec<ExplorItemConfig> Row() const { return ExplorModel::RowOf(*m_data); }
    // Where its bubbles float: above what one sees of it, but never out of reach
    float Top() const;
    void ComeAlive();
    void LeaveTrace();
    void ShowNeeds(Object& panel) const;
    Task CountDown();
    bool CountsDown() const;
    void Hurry();
    void ShowTips(const char* layout, const std::function<void(Object&)>& fill);

    ExplorModel::Thing m_data;
    ExplorModel::Explorer m_worker;
    Ref<Object> m_flag, m_clock, m_life, m_trace;
    Ref<CdDialog> m_cdDlg;
};
