#pragma once

#include <string>
#include <vector>

#include "engine/draw/Visual.h"

struct Picture;

// A picture in its object's rectangle.
class Image : public Visual {
public:
    enum class Fill { Whole, Horizontal, Vertical, Clock, CounterClock, Tiled };

    const std::string& PictureName() const { return m_picture; }
    // An unknown name shows nothing.
    void SetPicture(const std::string& name);

    // Gives the object the picture's own size.
    void SetNativeSize();
    // Shrinks the object to its picture's proportions within the size it has now, and never enlarges it beyond the
    // picture's own size.
    void Fit();
    // Shows a part only, from the left, the bottom or the clock's top on.
    void SetFill(Fill fill, float amount = 1);
    float FillAmount() const { return m_amount; }
    void SetFillAmount(float amount) { SetFill(m_fill, amount); }
    void SetFlip(bool flip);

    bool touch = true;
    bool StopsTouch() const override { return touch; }

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override;

private:
    std::string m_picture;
    Fill m_fill = Fill::Whole;
    float m_amount = 1;
    bool m_flip = false;
};

// A picture that stands in the world, in its own size, with its feet or its middle at the object's place. Things on
// the ground cast a soft shadow.
class Sprite : public Visual {
public:
    void SetPicture(const std::string& name);
    const std::string& PictureName() const { return m_picture; }
    // Canvas units at the normal view, as pictures are measured.
    void SetHeight(float units);
    void SetShadow(bool shadow);
    void SetFlip(bool flip);

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override;

private:
    void Measure();

    std::string m_picture;
    float m_height = 0;  // 0 is the picture's own
    bool m_shadow = false;
    bool m_flip = false;
};

// A line through points, in its object's units.
class Line : public Visual {
public:
    void SetPoints(std::vector<Vec2> points);
    void AddPoint(Vec2 point);
    void SetWidth(float width);

protected:
    void Paint(Painter& painter) override;

private:
    std::vector<Vec2> m_points;
    float m_width = 4;
};
