#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "game/ui/RewardTrack.h"

// A star event's track in its world: each level is a storey. Those that are reached stand and somebody has moved in, the next
// one is walled as far as its stars go, and what is still to come is chalk on the sky. All five events build in the same way;
// their layouts say of what, and for whom.
class Tower : public Component {
public:
    void OnCreate() override;
    // The work stays in sight when a phone is folded.
    void OnResize() override;
    // A tap on a storey: whoever is at home looks out.
    void ClickHome(int level);

    std::string walls;  // how the names of its pictures begin
    // Who moves in, storey by storey: "mouse,,pig" into its three windows, "whale" into a great one
    std::string folk;

private:
    void Dress(int level, Object& row);
    void Furnish(int level, Object& storey, float part) const;
    void Grow(float done);
    void Settle(Object& storey, int level, float part);
    void DropStar();
    Task Watch();
    Task Cheer();
    std::string ToneOf(int level) const;

    float m_done = -1;
    std::vector<std::string> m_folk;
    Ref<RewardTrack> m_track = Owner().GetDown<RewardTrack>(true);
    Ref<Object> m_site = Child("site");  // the scaffold, the workers and the star: wherever they build
    Ref<Object> m_star = Child("site/hook/star"), m_crane = Child("near/crane"), m_feast = Child("feast");
};
