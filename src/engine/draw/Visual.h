#pragma once

#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

class Painter;

// How a picture is treated while it is drawn.
enum class Look { Normal, Grey, SeeThrough, Glow, Blink, Sheen };

// Sorting layers, lowest first.
enum class Layer { zuidiceng, Default, feiji, panel };

// Everything that can be seen. A visual paints itself in the units of its object, and only when something about it has
// changed; moving, turning, scaling and fading the object cost no painting.
class Visual : public Component {
public:
    bool IsLook() const override { return true; }
    void OnShow() override;
    void OnHide() override;
    void OnResize() override { Repaint(); }

    Color Tint() const { return m_tint; }
    void SetTint(Color tint);
    Look GetLook() const { return m_look; }
    virtual void SetLook(Look look);
    // A flat colour over the picture's shape; part 0 shows the picture, 1 the colour alone.
    void SetFlat(Color color, float part);
    // Colours over what is painted, from its highest to its lowest point.
    void SetGradient(Color top, Color bottom);

    // What is drawn first: layer, order, depth (larger z first), then tree order. Widgets take theirs from their
    // canvas, members of a sorting group from the group.
    void SetLayer(Layer layer);
    void SetOrder(int order);
    Layer GetLayer() const { return m_layer; }
    int Order() const { return m_order; }

    void Repaint();
    // Whether touches of widgets stop here.
    virtual bool StopsTouch() const { return false; }

protected:
    virtual void Paint(Painter& painter) = 0;
    // As far as it ever paints, in its object's units. What lies out of sight is painted when it comes into view.
    virtual Rect Reach() const { return {-1e6f, -1e6f, 2e6f, 2e6f}; }
    // Painted for exactly its size on the screen, and drawn on whole pixels where it stands still.
    virtual bool IsExact() const { return false; }

private:
    friend class Drawing;
    friend class DrawOrder;

    Color m_tint;
    Color m_top, m_bottom;
    Color m_flat;
    float m_flatPart = 0;
    Look m_look = Look::Normal;
    Layer m_layer = Layer::Default;
    int m_order = 0;

    // Its number in the drawing order; a copy gets one of its own.
    struct Place {
        int number = -1;
        Place() = default;
        Place(const Place&) {}
        Place& operator=(int value) {
            number = value;
            return *this;
        }
        operator int() const { return number; }
    } m_entry;
};
