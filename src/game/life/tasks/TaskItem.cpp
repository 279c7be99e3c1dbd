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
        Owner().Find(path)->Get<Label>()->SetText(text);
    };
    auto reward = Goals::RewardOf(*goal);
    Owner().Find("icon")->Get<Image>()->SetPicture(ItemRows::IconOf(goal->icon));
    Owner().Find("pay/reward/icon")->Get<Image>()->SetPicture(ItemRows::IconOf(ToText(reward.itemId)));
    write("pay/reward/num", "+" + ToText(reward.itemNum));
    write("about/name", Texts::WithSprites(goals.TextOf(*goal)));
    write("about/hint", hint ? Texts::WithSprites(hint) : "");
    write("pay/points/num", "+" + ToText(points));
    Owner().Find("pay/points")->SetActive(points > 0);
    UpdateItem();
}

void TaskItem::UpdateItem() {
    int done = std::min(m_goal->completeNum, m_goal->needNum);
    if (m_goal->isReward != Goal::Running)
        done = m_goal->needNum;
    Owner().Find("about/bar")->Get<Slider>()->SetValue(float(done) / float(m_goal->needNum));
    Owner().Find("about/bar/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(m_goal->needNum));
    Owner().Find("claim")->SetActive(m_goal->isReward == Goal::Done);
    Owner().Find("go")->SetActive(m_goal->isReward == Goal::Running);
    Owner().Find("complete")->SetActive(m_goal->isReward == Goal::Claimed);
    Owner().Get<Image>()->SetPicture(m_goal->isReward == Goal::Done ? "skin/card_done" : "skin/card");
    Owner().SetAlpha(m_goal->isReward == Goal::Claimed ? 0.6f : 1);
}

void TaskItem::ClickComplete() {
    if (!m_goals->Claim(*m_goal, Owner().Find("pay/reward")->Position()))
        return;
    UpdateItem();
    PunchScale(Owner().Find("complete"), 0.4f, 0.3f);
}

void TaskItem::ClickGoToFind() {
    m_goals->Lead(*m_goal);
    if (auto dialog = Owner().GetUp<BaseDialog>())
        dialog->CloseAction();
}
