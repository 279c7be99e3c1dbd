/*
 * Shows the tasks of the first levels page by page, with a row of page marks and a gift for the
 * whole set. m_page decides what Shown returns and which mark is lit, so it has to be set before
 * the list is filled or the progress drawn. Pages count from 0 here and from 1 in the model, hence
 * the + 1 in each call of Page.
 */
#include "game/life/tasks/TaskNewbieDialog.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/UITipsManager.h"

COMPONENT(TaskNewbieDialog, GoalsPanel, OnValueChanged, ClickLihe);

static NewbieTaskModel& Model() { return NewbieTaskModel::Instance(); }

static int HowMany(int page, Goal::State state) {
    Goals::List tasks = Model().Page(page + 1);
    return int(std::ranges::count(tasks, state, [](const auto& goal) { return goal->isReward; }));
}

// The first on which something waits, else that of the player's level.
int TaskNewbieDialog::PageToBegin() const {
    // At level 3 this is index 2, the third page; above the last page's level it stays on the last
    // page.
    int latest = std::min(NewbieTaskModel::pages, GameData::Instance().playInfo->playerLevel) - 1;
    for (int page = 0; page < latest; ++page)
        if (HowMany(page, Goal::Done) > 0)
            return page;
    return latest;
}

void TaskNewbieDialog::OnShow() {
    // Chosen before the base class shows the panel, because Shown reads it.
    m_page = PageToBegin();
    GoalsPanel::OnShow();
}

const Goals& TaskNewbieDialog::All() const { return Model(); }

Goals::List TaskNewbieDialog::Shown() const { return Model().Page(m_page + 1); }

void TaskNewbieDialog::Fill(TaskItem& row, const Rec<Goal>& goal) {
    row.UpdateItemInfo(Model(), goal, NewbieTaskModel::HintOf(*goal));
}

void TaskNewbieDialog::ShowProgress() {
    int claimed = Model().ClaimedNum(), all = Model().GetTotalTaskNum();
    At<Slider>("bar").SetValue(all ? float(claimed) / float(all) : 0);
    At<Label>("bar/text").SetText(ToText(claimed) + "/" + ToText(all));
    Owner().Find("lihe/guang")->SetActive(Model().GiftWaits());
    FillRow(At<Object>("pages"), std::views::iota(0, NewbieTaskModel::pages), [this](Object& mark, int page) {
        // Level 1 opens index 0 only, level 2 opens 0 and 1.
        bool open = page < GameData::Instance().playInfo->playerLevel;
        mark.Get<Button>()->argument = ToText(page);
        mark.Get<Image>()->SetPicture(page == m_page ? "skin/disc_done" : "skin/disc");
        mark.SetAlpha(open ? 1 : 0.6f);
        mark.At<Label>("num").SetText(ToText(page + 1));
        mark.Find("lock")->SetActive(!open);
        mark.Find("red")->SetActive(open && HowMany(page, Goal::Done) > 0);
        // The tick wants every task of the page claimed; one that is merely done still keeps it
        // away.
        mark.Find("gou")->SetActive(HowMany(page, Goal::Claimed) == int(Model().Page(page + 1).size()));
    });
}

void TaskNewbieDialog::OnValueChanged(int page) {
    constexpr int kNextLevel = 296;
    if (page == m_page)
        return;
    // Locked pages can be clicked too, but they only tell the player why and leave the current
    // page as it is.
    if (page >= GameData::Instance().playInfo->playerLevel)
        return UITipsManager::ShowUiTips(Texts::Of(kNextLevel), Tone::Locked);
    Sounds::Play("window_qieye");
    m_page = page;
    Refill();
    ShowProgress();
}

void TaskNewbieDialog::ClickLihe() {
    // A waiting gift opens its own dialog and closes the one around this panel; otherwise the
    // contents are shown for three seconds.
    if (Model().GiftWaits()) {
        DialogManager::Open("NewbieReward");
        return Owner().GetUp<BaseDialog>()->CloseAction();
    }
    Sounds::Play("object_tap");
    Owner().Find("lihe/di")->SetActive(true);
    Start(HideLiheReward());
}

Task TaskNewbieDialog::HideLiheReward() {
    co_await Seconds(3);
    Owner().Find("lihe/di")->SetActive(false);
}
