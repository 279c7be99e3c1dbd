#pragma once

#include <string>
#include <utility>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The icon of a reward on its way, with its share of the amount. The saved profile has all of it already: what arrives
// only moves the number that the screen shows. It counts once, when it arrives or when its scene ends before.
class FlyingReward : public Component {
public:
    // From a dialog: up to five icons, one behind the other.
    static void FlyGoldItem(const std::string& itemId, Vec3 startPos, int money);
    static void FlyGoldTiliItem(const std::string& itemId, Vec3 startPos, int money, int flyNum);
    // From the land: up to five icons, which scatter first.
    static void FlySceneGoldItem(const std::string& itemId, Vec3 startPos, int flyNum);

    // While one of these lives, whatever flies off starts so many seconds later: players first see what it would cover.
    class Later {
    public:
        explicit Later(float seconds) : m_before(std::exchange(s_seconds, seconds)) {}
        Later(const Later&) = delete;
        ~Later() { s_seconds = m_before; }
        static float Seconds() { return s_seconds; }

    private:
        float m_before;
        static inline float s_seconds = 0;
    };

    // Where the item's icons land: the shown widget that has its id as tag, of the topmost screen that has one.
    static Object* GetTagetIcon(const std::string& itemId);

    // Whether one is still on its way.
    static bool AnyFlies();

    static Object* Create(const std::string& itemId, int share, Object* parent, Vec3 from);
    void OnDestroy() override { Settle(); }
    void Settle();
    // What an icon counts: for the profile's currencies the shown number, for an event its points.
    static void FlyComplete(const std::string& itemId, int addNum);

private:
    std::string m_itemId;
    int m_share = 0;
};
