#pragma once

#include "engine/core/Component.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ZooZooInfo.h"

// The life in an animal of the zoo: now and then it hops, nibbles, dozes off or turns to its neighbour, plays with a young one of
// its family, and it looks up when it is tapped. A few of those in sight do so at a time; all others cost nothing.
class ZooAnimalItem : public Component {
public:
    enum Move { Hop, Nibble, Doze, TurnRound, Stretch, kMoves };

    void SetItem(const ItemInfo& info, bool awake);
    bool IsAwake() const { return m_awake; }
    void Play(Move move);
    void LookUp();
    // With a younger one beside it; false when there is none.
    bool PlayWithYoung();

private:
    Task JumpBack();
    void Bend(float height, float lean) const;

    Rec<ZooZooInfo> m_info;
    bool m_awake = false, m_turned = false;
};

// Wakes one after another of those in sight.
class ZooLife : public Component {
public:
    void OnShow() override { Start(Wake()); }

private:
    Task Wake();
};
