#pragma once

#include <functional>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/ItemReawrdInfo.h"

// A reward in a dialog, in the template "cell": what it is, how much, and whether it can be taken. One that is ready
// moves, and a tap takes it; a tap on any other explains the item. The rows of recycling lists fill it again and again.
class RewardCell : public Component {
public:
    // As the records of events count them; those of a paid row are locked until it is bought.
    enum State { Waiting, Ready, Taken, Locked };

    void OnHide() override { Rest(); }
    void OnShow() override { SetState(m_state); }

    void Show(const ItemReawrdInfo& reward, State state = Waiting);
    // Several things together: one sees the first and a glimpse of the next, and a tap names them all.
    void ShowGift(const std::vector<ItemReawrdInfo>& gift, State state = Waiting);
    void SetState(State state);
    State GetState() const { return m_state; }
    const ItemReawrdInfo& Reward() const { return m_reward; }
    void ClickCell();

    std::function<void()> take;    // a tap on one that is ready
    std::function<void()> unlock;  // a tap on one that is locked
    std::function<void()> wait;    // a tap on one that is still to come, where its moment matters more than the item

private:
    void Rest();
    void Explain() const;

    ItemReawrdInfo m_reward;
    std::vector<ItemReawrdInfo> m_more;  // what comes with it
    State m_state = Waiting;
    Ref<Image> m_icon = Child("icon");
    Ref<Label> m_num = Child("num");
    Ref<Image> m_next = Child("more");
    Ref<Object> m_light = Child("light"), m_rays = Child("light/rays"), m_check = Child("check"), m_lock = Child("lock");
    Vec3 m_place = m_icon->Owner().LocalPosition();
};
