#include "game/player/gallery/Painting.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"
#include "game/player/gallery/FindFaultRows.h"

COMPONENT(PaintedImage, Image);

static std::string Folder(int type, int chapter) {
    const char* folder = type == Differences    ? "finddifferentimg/diffrentchapter"
                       : type == HiddenThings ? "findgoodimg/goodchapter"
                                              : "puzzleimg/puzzlechapter";
    return "FindFaultloadImg/" + std::string(folder) + ToText(chapter) + "/";
}

std::string Painting::OfLevel(int type, int chapter, int level) {
    return Folder(type, chapter) + "content_" + ToText(type) + "_" + ToText(chapter) + "_" + ToText(level);
}

std::string Painting::OfThing(int type, const char* kind, int chapter, int level, int index) {
    return Folder(type, chapter) + kind + "_" + ToText(chapter) + "_" + ToText(level) + "_" + ToText(index + 1);
}

std::string Painting::OfChapter(int type, int chapter, bool sketch) {
    return "FindFaultloadImg/chapterimg/chapter_" + ToText(type) + "_" + ToText(chapter) + (sketch ? "_gray" : "");
}

void PaintedImage::SetPainting(const std::string& picture, const std::string& sketch, float done) {
    m_sketch = sketch;
    m_done = done;
    SetPicture(picture);
    Repaint();
}

void PaintedImage::Paint(Painter& painter) {
    constexpr int kStrokes = 90;
    const Picture *picture = Pictures::Find(PictureName(), painter.shade), *sketch = Pictures::Find(m_sketch, painter.shade);
    Rect box = Owner().Box();
    if (sketch && m_done < 1)
        painter.Draw(*sketch, box);
    if (!picture || m_done <= 0)
        return;
    if (m_done >= 1)
        return painter.Draw(*picture, box);
    for (int i = 0; i < kStrokes; ++i) {
        float low = float(i) / kStrokes, ragged = 0.02f * std::sin(low * 58) + 0.012f * std::sin(low * 27 + 1) + 0.006f * std::sin(low * 171);
        painter.DrawPart(*picture, box, {0, low, std::clamp(m_done + ragged, 0.02f, 1.f), 1.f / kStrokes + 0.002f});
    }
}
