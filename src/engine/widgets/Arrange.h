#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

// Arranges its visible children in rows or columns and grows to fit them when asked. It settles within the frame in
// which something has changed; code that needs the result earlier asks for it.
class Arrange : public Component {
public:
    enum class Way { Row, Column, Grid };

    // A copy waits for its own turn, whatever its model was doing.
    void OnCreate() override { m_waiting = m_settling = false; }
    void OnShow() override { Wake(); }
    void OnChildren() override { Wake(); }
    void OnResize() override { Wake(); }

    void Settle();
    static void SettleAll();

    Way way = Way::Row;
    float gap = 0;           // between neighbours
    float lineGap = 0;       // between a grid's lines
    float padding = 0;       // around all
    Vec2 align{0.5f, 0.5f};  // where the children lie in the free room: 0 left and bottom, 1 right and top
    int columns = 0;         // of a grid; as many as fit when 0
    bool even = false;       // a grid's lines hold much the same number, each in the middle; otherwise the last begins where the others do
    bool fit = false;        // takes the size of its children
    bool shrink = false;     // a row that would be longer than its room is shown smaller
    bool stretch = false;    // a row's children are as high as it is, a column's as wide
    bool reversed = false;

private:
    struct Line {
        std::vector<Object*> children;
        Vec2 size;
    };
    void Wake();
    std::vector<Line> Lines(const std::vector<Object*>& children, float room, int most) const;
    void TakeSize(Vec2 whole);
    void ShrinkFor(float width);
    void Place(const std::vector<Line>& lines, float height, float between) const;

    bool m_waiting = false;
    bool m_settling = false;
};
