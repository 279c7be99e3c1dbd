#pragma once

#include "engine/core/Object.h"

// The shelves of a stall that fills the screen, in the template "stallshop". On a higher screen they are further apart, and what
// lies on them is larger, and so is what hangs above them, in the layout's "wall".
class Shelves : public Component {
public:
    void OnResize() override;
    // Spreads a list of goods over them: high and below their middle as it was drawn.
    void Carry(Object& list, float high = 496, float below = 38) const;
    // A place in that list, as it was drawn for the usual screen: what stands there keeps to its shelf.
    void Fit(Object& place) const;

private:
    static constexpr float kDrawn = 627;
    float Higher() const { return Owner().Size().y / kDrawn; }

    float m_higher = 1;  // when the wall was last arranged
};
