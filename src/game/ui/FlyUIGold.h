#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// A shower of coins, experience or gems: the amount is the player's at once, and its icons fly in curves to their
// counter. The points they fly through are marks in the layout, an icon for each of a list.
class FlyUIGold : public Component {
public:
    using Marks = std::vector<Ref<Object>>;

    void OnCreate() override;
    void FlyGold(int num);
    void FlyJingYan(int num);
    void FlyZuanShi(int num);
    void DestroySelf() { Owner().Destroy(3); }

    Ref<Object> goldObj, jinYanObj, zsObj;              // where they start
    Marks goldpos;                                      // first stops: a coin has its own
    Ref<Object> jianYanPos, zsPos;                      // the others share theirs
    Marks goldCenterPos, jinYanCenterPos, zsCenterPos;  // where the curves bend

private:
    struct Way {
        const char* itemId;
        Vec3 start;
        float gather;  // how much later each icon is at its first stop
    };
    void Fly(const Way& way, const Marks& stops, const Marks& bends, int num);
};
