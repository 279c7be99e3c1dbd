#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/draw/Visual.h"

// A camera: the part of the world that fills the window. Its object's place is the middle of the view. One for the
// interface may stand beside the main one: canvases lie in the main view, so it sees the same part of the world.
class View : public Component {
public:
    static constexpr float normalSize = 5.3f;
    // World units a canvas unit takes at the normal size.
    static constexpr float unit = normalSize * 2 / 750;

    void OnShow() override;
    void OnHide() override;

    // The one that is shown: "MainCamera", or the first when none has this name. Without any, the functions below take
    // a plain view at the origin.
    static View* Main();

    // Half of the view's height in world units.
    float Size() const { return m_size; }
    void SetSize(float size) { m_size = size; }
    Rect Shown() const;

    // Screen points are pixels from the lower left corner; view points run from 0 to 1.
    Vec2 WorldToScreen(Vec3 world) const;
    Vec2 WorldToView(Vec3 world) const;
    Vec3 ViewToWorld(Vec2 view) const;

    static Rect ShownNow();
    // Whether the window shows a place now, and no nearer to its edge than a part of its width and height
    static bool Shows(Vec3 place, float edge = 0);
    static Vec3 ToWorld(Vec2 screen);
    static Vec2 ToScreen(Vec3 world);

private:
    float m_size = normalSize;
};

// The sheet on which widgets lie. A screen canvas covers the view and goes with it, 750 units high, or 1000 wide where the
// window is narrower than 4:3; a small one hangs on a board item and keeps its own place and size. All widgets of a canvas
// are drawn together, in tree order; those of a canvas within another too, unless it has a layer or an order of its own.
class Canvas : public Component {
public:
    bool RulesDrawing() const override { return true; }
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // For which screens are drawn.
    static constexpr Vec2 designSize{1334, 750};

    // Covers the view and goes with it.
    bool onScreen = false;
    Layer GetLayer() const { return m_layer; }
    int Order() const { return m_order; }
    void SetLayer(Layer layer);
    void SetOrder(int order);
    bool HasOwnOrder() const { return m_ownOrder; }

    // Puts every screen canvas where the view is now.
    static void FollowAll();

private:
    void Follow();

    Layer m_layer = Layer::panel;
    int m_order = 0;
    bool m_ownOrder = false;
};

// Draws all sprites below its object together, at its own layer and order; their orders count among themselves.
class SortingGroup : public Component {
public:
    bool RulesDrawing() const override { return true; }
    void OnShow() override;
    void OnHide() override;
    Layer GetLayer() const { return m_layer; }
    int Order() const { return m_order; }
    void SetLayer(Layer layer);
    void SetOrder(int order);

private:
    Layer m_layer = Layer::Default;
    int m_order = 0;
};

// Nothing below its object is drawn or touched outside its rectangle.
class Mask : public Component {
public:
    // What those of an object and its ancestors leave of a part of the world.
    static Rect Leave(const Object* object, Rect box);

    bool RulesDrawing() const override { return true; }
    void OnShow() override;
    void OnHide() override;
};
