#pragma once

#include <memory>

#include "engine/draw/Plate.h"
#include "engine/draw/Visual.h"
#include "engine/input/Touch.h"
#include "game/games/jigsaw/JigsawCut.h"

class Puzzle;
class ScrollView;

// A wooden piece. In the list a finger that goes up or down pushes the list, any other takes the piece out of it.
class PuzzlePiece : public Visual, public Touchable {
public:
    void Init(Puzzle* puzzle, int index, std::shared_ptr<Plate> sheet, std::shared_ptr<const JigsawCut> cut);

    bool StopsTouch() const override { return !m_fixed; }
    bool TakesPoint(Vec3 world) const override;
    bool TakesDrags() const override { return true; }
    void OnHold(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void OnWheel(const Touch& touch, float steps) override;

    int Index() const { return m_index; }
    // How far above the table it is: 0 it lies in its place and can't be taken up again
    void SetHeight(float height);
    void SetFixed(bool fixed);
    void Glint();

protected:
    void Paint(Painter& painter) override;

private:
    bool ComeTo(Vec3 finger);

    Ref<Puzzle> m_puzzle;
    Ref<ScrollView> m_pushed;  // the list, while the drag is its
    bool m_waits = false;      // the other thumb has a piece in the hand
    int m_index = 0;
    std::shared_ptr<Plate> m_sheet;
    std::shared_ptr<const JigsawCut> m_cut;
    std::vector<Vec2> m_outline;
    float m_height = 0;
    bool m_fixed = false;
};
