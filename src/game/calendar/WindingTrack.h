#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/RewardTrack.h"

// A track that winds into the distance: its steps glide along a curve through the window, and are small where it is far. The
// layout shows them in a straight row; what stands beside a step there stands beside it on the way. Who travels on it is a
// node "mover" beside the list, and passes between the rows.
class WindingTrack : public RewardTrack {
public:
    void OnCreate() override;

    struct Spot {
        Vec2 place, across;  // from the window's middle; what leads away from the way on its left
        float size = 1;
        float begun = 0, left = 0;  // steps from where the way comes into sight, and to where it is lost
        float Alpha(float before = 0) const { return std::clamp(std::min(begun - before / 2, left - before) / 0.5f, 0.f, 1.f); }
        Vec2 Beside(Vec2 offset) const { return place + Vec2(offset.x * size, 0) + across * (offset.y * size); }
    };
    // Of a step, or of any place between two: 2.5. It fades where the way begins and ends for the eye.
    Spot SpotOf(float step) const;
    // Between which steps the way is seen, and where on it the mover is
    float From() const;
    float To() const { return From() + float(m_bends.size() - 1); }
    float Reached() const { return m_reached; }

    std::string bends;  // "x,y,size x,y,size": where the steps stand, one after another, that can be seen at once
    float room = 0;     // for the mover, in steps

private:
    float Pitch() const;
    void ShowReached(int step, const Object& stand) const;
    void Place(Object& stand, float step) const;
    void Travel(float done);
    void Follow();

    std::vector<Spot> m_bends;
    float m_reached = 0;
    Ref<RecyclingList> m_steps = Child("list");
    Ref<ScrollView> m_window = Child("list");
    Ref<Object> m_mover = Child("mover");
};
