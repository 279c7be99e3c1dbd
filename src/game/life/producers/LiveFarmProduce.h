#pragma once

#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "game/board/CountTimeScript.h"
#include "game/life/producers/LivesFarmsModel.h"

class ProducerItem;

// A stall of an animal farm as the map shows it: its animal, what that has ready, and the time until it has something again.
class LiveFarmProduce : public Component, public Touchable {
public:
    void UpdateLiveFarmInfo(const Rec<LivesFramsInfo>& info, ProducerItem& farm);
    void OnClick(const Touch& touch) override;
    // What it has ready comes onto the map. False when it finds no room.
    bool Take();
    // A spent animal is sent home.
    void ClickCaiJi();

private:
    void UpdateState();
    void ShowRemoveUI();
    void ShowClock();
    void ShowBubble();

    Rec<LivesFramsInfo> m_liveFarmInfo;
    Ref<ProducerItem> m_farm;
    Ref<CountTimeScript> m_clock;
    Ref<Object> m_bubble;
};
