/*
 * Builds the paths of the gallery's pictures and draws a chapter's picture as far as it has been
 * painted. ShowChapter turns stars into a share from 0 to 1, and SetPainting stores it with the
 * sketch. Paint lays the sketch down first and the coloured part over it, cut along the uneven
 * edge that EdgeAt gives.
 */
#include "game/player/gallery/Painting.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"
#include "game/player/gallery/FindFaultDataCtl.h"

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

// Indexes count from 0 and the file names from 1, so index 0 ends in "_1".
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

// Negative stars leave only the sketch. None give 0.12, and 10 of 20 give 0.12 + 0.88 * 0.5 =
// 0.56.
void PaintedImage::ShowChapter(int type, int chapter, float stars) {
    constexpr float kBegun = 0.12f;  // also when nobody has touched it
    const float all = float(FindFaultDataCtl::Instance().GetAllStarNumByChapter(type, chapter));
    SetPainting(Painting::OfChapter(type, chapter), Painting::OfChapter(type, chapter, true),
                stars < 0 ? 0 : std::lerp(kBegun, 1.f, stars / all));
}

// How far the brush has come at a height from 0 to 1. Each stroke is round, and ends where the hand did.
static float EdgeAt(float done, float height) {
    constexpr float kStrokes = 8, kRound = 0.05f;
    static constexpr float kEnds[] = {0, 0.022f, -0.012f, 0.014f};
    // Height 0.3 lies in stroke 2 with off = -0.2. At done = 0.5 the edge is 0.5 - 0.012 + 0.023 =
    // 0.511. The limit keeps height 1 in the last stroke.
    const float stroke = std::min(std::floor(height * kStrokes), kStrokes - 1), off = 2 * (height * kStrokes - stroke) - 1;
    return std::clamp(done + kEnds[int(stroke) % 4] + kRound * (0.5f - off * off), 0.02f, 1.f);
}

// A part of a picture, which may be thinner towards its right
static PaintedQuad Slice(const PaintedQuad& whole, Vec2 low, Vec2 high, Vec2 lowEnd, Vec2 highEnd, bool fades) {
    // Corners run from lower left by way of the top to lower right, as shares of the whole quad.
    // Places and uvs are blended alike, so the cut moves nothing within the picture; the last two
    // corners are the right-hand ones.
    const Vec2 corners[] = {low, high, highEnd, lowEnd};
    PaintedQuad slice = whole;
    for (int i = 0; i < 4; ++i) {
        const Vec2 at = corners[i];
        auto between = [at](const Vec2 (&ends)[4]) {
            return ends[0] + (ends[3] - ends[0]) * at.x + (ends[1] - ends[0]) * at.y;
        };
        slice.places[i] = between(whole.places);
        slice.uvs[i] = between(whole.uvs);
        if (fades && i > 1)
            slice.colors[i] = whole.colors[i].WithAlpha(0);
    }
    return slice;
}

void PaintedImage::Paint(Painter& painter) {
    constexpr int kSlices = 64;
    constexpr float kWet = 0.008f;  // where the colour thins out
    const Picture *picture = Pictures::Find(PictureName(), painter.shade), *sketch = Pictures::Find(m_sketch, painter.shade);
    Rect box = Owner().Box();
    if (sketch && m_done < 1)
        painter.Draw(*sketch, box);
    if (!picture || m_done <= 0)
        return;
    if (m_done >= 1)
        return painter.Draw(*picture, box);
    std::vector<PaintedQuad> whole;
    // Drawn into a list instead of onto the screen, to get the quads that are then cut.
    Painter(whole, painter.pixels).Draw(*picture, box);
    for (const PaintedQuad& quad : whole)
        for (int i = 0; i < kSlices; ++i) {
            const float low = float(i) / kSlices, high = float(i + 1) / kSlices;
            // Eight slices make one stroke. The small shift keeps both ends of a slice within its
            // own stroke, where the edge would otherwise jump to the next one's.
            const float lowEdge = EdgeAt(m_done, low + 1e-4f), highEdge = EdgeAt(m_done, high - 1e-4f);
            painter.Put(Slice(quad, {0, low}, {0, high}, {lowEdge, low}, {highEdge, high}, false));
            // A narrow strip follows the full colour and fades to nothing, so the sketch shows
            // through at the edge.
            painter.Put(Slice(quad, {lowEdge, low}, {highEdge, high}, {lowEdge + kWet, low}, {highEdge + kWet, high}, true));
        }
}
