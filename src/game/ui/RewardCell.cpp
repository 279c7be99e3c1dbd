#include "game/ui/RewardCell.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/ui/BaseDialog.h"

COMPONENT(RewardCell, Component, ClickCell);

void RewardCell::Show(const ItemReawrdInfo& reward, State state) {
    m_reward = reward;
    m_icon->SetPicture(GameModelManager::Instance().IconOf(ToText(reward.itemId)));
    m_num->SetText("x" + ToText(reward.itemNum));
    SetState(state);
}

void RewardCell::Rest() {
    Object& icon = m_icon->Owner();
    Tweens::Kill(&icon);
    Tweens::Kill(m_rays);
    icon.SetLocalPosition(m_place);
    icon.SetLocalRotation(0);
}

void RewardCell::SetState(State state) {
    m_state = state;
    m_light->SetActive(state == Ready);
    m_check->SetActive(state == Taken);
    m_lock->SetActive(state == Locked);
    m_icon->SetLook(state == Taken ? Look::SeeThrough : Look::Normal);
    Rest();
    if (state == Ready && Running())
        CommonUtils::DoEffect(&m_icon->Owner(), m_rays);
}

void RewardCell::ClickCell() {
    if (m_state == Ready && take)
        return take();
    if (m_state == Locked && unlock)
        return unlock();
    if (m_state == Waiting && wait)
        return wait();
    if (auto* dialog = Owner().GetUp<BaseDialog>(); dialog && m_reward.itemId)
        dialog->ClickDescPage(GameModelManager::Instance().GetItemInfoById(ToText(m_reward.itemId)), &Owner());
}
