#pragma once

#include <optional>

#include "engine/draw/Visual.h"
#include "engine/input/Touch.h"

// A dark sheet over everything, with a hole or two through which the player sees and touches what lies below.
class Veil : public Visual, public Touchable {
public:
    enum class Shape { Circle, Box };
    struct Hole {
        Shape shape = Shape::Circle;
        Vec2 centre;  // in the veil's units
        Vec2 size;
        float corner = 0;
        bool operator==(const Hole&) const = default;
    };

    void SetHole(std::optional<Hole> first, std::optional<Hole> second = {});
    // Touches find it there at once; eyes see it glide there from where it was.
    void GlideTo(const Hole& hole);
    bool InHole(Vec3 world) const;
    bool TakesPoint(Vec3 world) const override { return !throughHole || !InHole(world); }
    bool StopsTouch() const override { return true; }
    // A palm may rest there: lifting it is no tap.
    void OnClick(const Touch& touch) final;

    bool throughHole = true;
    bool rim = true;  // a dashed line around the hole

protected:
    void Paint(Painter& painter) override;
    virtual void TapDark() {}

private:
    Hole Seen() const;

    std::optional<Hole> m_first, m_second;
    Vec2 m_away, m_larger;  // by which the first one is still seen elsewhere
};
