#pragma once

#include <string>

#include "engine/draw/Image.h"

// Pictures of the gallery by name. Those of levels come large as files and small with the others.
struct Painting {
    static std::string OfLevel(int type, int chapter, int level);
    static std::string OfThing(int type, const char* kind, int chapter, int level, int index);
    static std::string OfChapter(int type, int chapter, bool sketch = false);
};

// A painting that is still being painted: a sketch that gets its colours from the left on, stroke by stroke.
class PaintedImage : public Image {
public:
    // A chapter's, painted as far as so many of its stars go; -1 before it is open
    void ShowChapter(int type, int chapter, float stars);
    void SetPainting(const std::string& picture, const std::string& sketch, float done);

protected:
    void Paint(Painter& painter) override;

private:
    std::string m_sketch;
    float m_done = 1;
};
