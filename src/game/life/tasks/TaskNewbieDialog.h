#pragma once

#include "game/life/tasks/GoalsPanel.h"

// The tasks of the first levels, a page a level, and the gift that waits behind all of them.
class TaskNewbieDialog : public GoalsPanel {
public:
    void OnShow() override;
    void OnValueChanged(int page);
    // Opens when everything is done; until then it shows for a moment what is in it.
    void ClickLihe();

protected:
    EventType News() const override { return EventType::UpDateNewbieTaskEvent; }
    const Goals& All() const override;
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    TallTale::Kind Tale() const override { return TallTale::FirstSteps; }

private:
    int PageToBegin() const;
    Task HideLiheReward();

    int m_page = 0;
};
