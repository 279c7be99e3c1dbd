/*
 * Shows one stall of an animal house and answers taps on it. UpdateLiveFarmInfo hands over the
 * stall's record and its farm and must come before anything else; UpdateState then draws the
 * animal, the clock and the bubble from that record. What a tap does depends on the state: take
 * the goods, show the growing time, or offer to send a spent animal home. A successful Take is
 * sent up to the farm, which books it and refreshes its stalls.
 */
#include "game/life/producers/LiveFarmProduce.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/GrowthPanel.h"
#include "game/life/producers/ProducerItem.h"

COMPONENT(LiveFarmProduce, Component, ClickCaiJi);

using State = LivesFramsInfo;

void LiveFarmProduce::UpdateLiveFarmInfo(const Rec<LivesFramsInfo>& info, ProducerItem& farm) {
    // The farm is unset only on the first call, so the collider is added once however often the
    // stall is refreshed.
    if (!m_farm)
        Owner().Add<Collider>().SetBox({-0.32f, -0.05f, 0.64f, 0.6f});
    m_farm = &farm;
    m_liveFarmInfo = info;
    UpdateState();
}

void LiveFarmProduce::UpdateState() {
    int state = m_liveFarmInfo->state;
    auto animal = Owner().Get<Sprite>();
    animal->SetPicture(state == State::Empty ? "" : ItemRows::IconOf(m_liveFarmInfo->itemId));
    animal->SetLook(state == State::Spent || state == State::Cleared ? Look::Grey : Look::Normal);
    Owner().Get<Collider>()->SetEnabled(state != State::Empty);
    if (state == State::Growing)
        ShowClock();
    ShowBubble();
}

// What it has ready, or that it is time to say good-bye
void LiveFarmProduce::ShowBubble() {
    int state = m_liveFarmInfo->state;
    const bool ready = m_liveFarmInfo->HasGoods();
    if (m_bubble)
        m_bubble->Destroy();
    // Cleared before the early return, so that the member doesn't go on pointing at the destroyed
    // bubble.
    m_bubble = nullptr;
    if (!ready && state != State::Spent)
        return;
    m_bubble = Layouts::Create("ItemReady", &Owner());
    m_bubble->SetLocalPosition({0, 0.6f});
    // Without goods only a spent animal gets this far, and it waves. Otherwise the first of its
    // goods stands for them all.
    if (!ready)
        m_bubble->At<Image>("bubble/icon").SetPicture("prop/wave");
    else if (!m_liveFarmInfo->RewardList.empty())
        m_bubble->Get<ItemSceneTips>()->UpdateIcon(m_liveFarmInfo->RewardList.front(), ItemSceneTips::Gift);
}

void LiveFarmProduce::ShowClock() {
    // UpdateState comes here on each refresh while the animal grows, and a clock that is already
    // running must not get a second one beside it.
    if (m_clock)
        return;
    Job work = State::JobOf(m_liveFarmInfo);
    // The functions keep a copy of the job, but it reads and shortens the time in the stall's own
    // record. The clock gets a video count of 0 instead of the job's.
    m_clock = CountTimeScript::Create(&Owner(), {
        .itemId = m_liveFarmInfo->itemId,
        .left = [work] { return work.Left(); },
        .hurry = [work](int seconds) { work.Hurry(seconds); },
        .videos = std::make_shared<int>(0),
        .stop = nullptr,
        .over = [this] {
            // Must be cleared before UpdateState, or ShowClock would take the finished clock for a
            // running one and show none if the animal grows again.
            m_clock = nullptr;
            LivesFarmsModel::Instance().Grown(m_liveFarmInfo);
            UpdateState();
        },
    });
    m_clock->Owner().SetLocalScale(m_clock->Owner().LocalScale() * 0.6f);
    m_clock->Owner().SetLocalPosition({0, -0.1f});
    m_clock->At<Image>("view").SetPicture("skin/pill_blue");
}

void LiveFarmProduce::OnClick(const Touch&) {
    if (CommondInfo::usemagent || !m_liveFarmInfo)
        return;
    switch (m_liveFarmInfo->state) {
    case State::Ready:
    // The goods of an animal that was sent home are taken in the same way as a harvest.
    case State::Cleared: return void(Take());
    case State::Growing:
        Sounds::Play("object_tap");
        return GrowthPanel::Toggle(&Owner(), *m_liveFarmInfo->Row(), m_liveFarmInfo->pickTime, State::JobOf(m_liveFarmInfo),
                                   [this] {
            // The panel stays open while time runs on, so the clock may have ended before the
            // player presses the button.
            if (m_clock)
                m_clock->ClickForFree();
        });
    case State::Spent: return ShowRemoveUI();
    }
}

// Only success is reported, as "Harvested", and the farm then refreshes all its stalls. If the
// goods aren't placed, the stall redraws itself and can be tapped again.
bool LiveFarmProduce::Take() {
    const bool isPlaced = m_farm->Place(m_liveFarmInfo->RewardList);
    if (isPlaced)
        Owner().SendUp("Harvested", m_liveFarmInfo);
    else
        UpdateState();
    return isPlaced;
}

// Saying good-bye

void LiveFarmProduce::ShowRemoveUI() {
    constexpr int kSendHome = 173005;
    Sounds::Play("object_tap");
    Object* panel = ItemPanel::Toggle("CaiJiTips", &Owner());
    if (!panel)
        return;
    panel->At<Label>("view/time").SetText(Texts::WithSprites(kSendHome, m_liveFarmInfo->itemId));
    ItemPanel::ShowGoods(*panel, DropRows::DropAllItemType(m_liveFarmInfo->Row()->dropId2));
    panel->Find("view/bar")->SetActive(false);
    // The same amount that ClickCaiJi charges.
    panel->At<Label>("view/btn/row/text").SetText(ToText(m_liveFarmInfo->Row()->needTiLi));
}

// A worker is only asked for, not kept.
void LiveFarmProduce::ClickCaiJi() {
    // The worker is checked first, so that the record isn't changed when nobody is free. Stamina
    // is charged only once Clear has succeeded.
    if (!m_farm->HasFreeWorker() || !LivesFarmsModel::Instance().Clear(m_liveFarmInfo))
        return;
    ItemPanel::Close(&Owner());
    m_farm->UserTiLiScore(m_liveFarmInfo->Row()->needTiLi);
    UpdateState();
}
