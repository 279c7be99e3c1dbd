#pragma once

#include "game/board/Floating.h"

// A balloon that keeps the offer for a grown animal in reach, as long as the player stays. It drifts, and can be pushed aside.
class ZooBallnoon : public Floating {
public:
    static ZooBallnoon* Release(int itemId, Vec3 place);
    void OnUpdate() override;

    int ItemId() const { return m_itemId; }

protected:
    void Clicked() override;
    void PutDown() override { m_rests = false; }

private:
    int m_itemId = 0;
    Vec3 m_speed;           // world units a second
    float m_sinceTurn = 0;  // it rises and sinks
    int m_turns = 0;
    bool m_rests = false;   // after a tap it stays where it is
};
