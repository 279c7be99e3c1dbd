/*
 * Draws one goal as a row of a list and passes clicks on to the Goals it belongs to.
 * UpdateItemInfo must come first, since everything else reads the goal and the Goals kept there;
 * it writes what doesn't depend on the state and leaves the rest to UpdateItem. The Goals are held
 * by plain pointer, so they have to outlive the row.
 */
#include "game/life/tasks/TaskItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BaseDialog.h"

COMPONENT(TaskItem, Component, ClickComplete, ClickGoToFind);

void TaskItem::UpdateItemInfo(Goals& goals, const Rec<Goal>& goal, int hint, int points) {
    m_goals = &goals;
    m_goal = goal;
    auto write = [&](const char* path, const std::string& text) {
        Owner().Find(path)->SetActive(!text.empty());
        At<Label>(path).SetText(text);
    };
    auto reward = Goals::RewardOf(*goal);
    const std::string icon = ItemRows::IconOf(goal->icon), name = Texts::WithSprites(goals.TextOf(*goal));
    At<Image>("open/icon").SetPicture(icon);
    At<Image>("past/icon").SetPicture(icon);
    At<Image>("open/pay/reward/icon").SetPicture(ItemRows::IconOf(ToText(reward.itemId)));
    write("open/pay/reward/num", "+" + ToText(reward.itemNum));
    write("open/about/name", name);
    write("past/name", name);
    write("open/about/hint", hint ? Texts::WithSprites(hint) : "");
    write("open/pay/points/num", "+" + ToText(points));
    // The text "+0" isn't empty, so write wouldn't hide it; the whole block is switched off
    // instead.
    Owner().Find("open/pay/points")->SetActive(points > 0);
    UpdateItem();
}

void TaskItem::UpdateItem() {
    const int state = m_goal->isReward;
    // A running goal is capped at what it needs, so 7 of 5 reads 5/5. Done and claimed ones show a
    // full bar whatever their count says.
    const int done = state == Goal::Running ? std::min(m_goal->completeNum, m_goal->needNum) : m_goal->needNum;
    At<Slider>("open/about/bar").SetValue(float(done) / float(m_goal->needNum));
    At<Label>("open/about/bar/text").SetText(ToText(done) + "/" + ToText(m_goal->needNum));
    Owner().Find("open/claim")->SetActive(state == Goal::Done);
    Owner().Find("open/go")->SetActive(state == Goal::Running && !m_goals->IsWaitedFor(*m_goal));
    Owner().Find("light")->SetActive(state == Goal::Done);
    Owner().Find("open")->SetActive(state != Goal::Claimed);
    Owner().Find("past")->SetActive(state == Goal::Claimed);
    At<Image>("card").SetPicture(state == Goal::Done ? "tasks/row_now" : state == Goal::Claimed ? "tasks/row_past" : "skin/card");
}

void TaskItem::ClickComplete() {
    // When the claim is refused, nothing moves and no listener hears of it.
    if (!m_goals->Claim(*m_goal, Owner().Find("open/pay/reward")->Position()))
        return;
    PunchScale(Owner().Find("past/check"), 0.4f, 0.3f);
    claimed(*this);
}

void TaskItem::ClickGoToFind() {
    m_goals->Lead(*m_goal);
    // A row that doesn't sit in a dialog leads on just the same.
    if (auto dialog = Owner().GetUp<BaseDialog>())
        dialog->CloseAction();
}
