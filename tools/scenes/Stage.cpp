/*
 * Paints a scene and, beside the picture, a map that holds a find's number for each pixel, or -1.
 * Paint lays down the place, then the things from back to front, then the weather, and the lights
 * last, so that dusk doesn't dim them. Put draws the shadows of one thing before its pixels, so
 * they fall on what was painted earlier but not on the thing itself.
 */
#include "Stage.h"

#include <algorithm>

#include "Brush.h"
#include "Places.h"

static constexpr uint32_t shadowColor = 0x2A1E4A;

// A part of the pixels between each two edges: the mean of what lies around each, once along and once across.
static std::vector<float> Softened(const Stamp& stamp, int reach, int& w, int& h) {
    w = stamp.pixels.w + reach * 2, h = stamp.pixels.h + reach * 2;
    std::vector<float> alpha(size_t(w) * size_t(h)), rows(alpha.size());
    for (int y = 0; y < stamp.pixels.h; y++)
        for (int x = 0; x < stamp.pixels.w; x++)
            alpha[size_t(y + reach) * size_t(w) + size_t(x + reach)] = stamp.pixels.At(x, y).a;
    // A running sum over reach + 1 pixels, written reach / 2 back so that it is centred. With a
    // reach of 4, a lone 1 at column 10 becomes 0.2 at columns 8 to 12, and the second round
    // widens it to 6 to 14. That is 4 to each side, just what the added border holds. step leads
    // to the next pixel, line to the next row or column.
    auto mean = [&](const std::vector<float>& from, std::vector<float>& to, int count, int length, size_t step, size_t line) {
        const float share = 1.f / float(reach + 1);
        for (int i = 0; i < count; i++) {
            float sum = 0;
            for (int at = 0; at < length + reach / 2; at++) {
                if (at < length) sum += from[size_t(i) * line + size_t(at) * step];
                if (at > reach) sum -= from[size_t(i) * line + size_t(at - reach - 1) * step];
                if (at >= reach / 2) to[size_t(i) * line + size_t(at - reach / 2) * step] = sum * share;
            }
        }
    };
    for (int twice = 0; twice < 2; twice++) {
        mean(alpha, rows, h, w, 1, size_t(w));
        mean(rows, alpha, w, h, size_t(w), 1);
    }
    return alpha;
}

static void PutShadow(const Stamp& stamp, Raster& onto) {
    static constexpr int reach = 4, left = 2, below = 3;
    int w = 0, h = 0;
    const std::vector<float> alpha = Softened(stamp, reach, w, h);
    const Color color = Hex(shadowColor);
    for (int y = 0; y < h; y++)
        for (int x = 0; x < w; x++) {
            // Takes off the border that Softened added, then moves the shadow 2 left and 3 down.
            const int column = stamp.x - reach - left + x, row = stamp.y - reach + below + y;
            const float part = alpha[size_t(y) * size_t(w) + size_t(x)] * 0.27f;
            if (part <= 0 || column < 0 || row < 0 || column >= onto.w || row >= onto.h) continue;
            onto.Blend(column, row, {color.r * part, color.g * part, color.b * part, part});
        }
}

void Stage::Put(const Thing& thing, Painting& painting) const {
    Raster& onto = painting.picture;
    if (const float wide = m_props.ShadowOf(thing); wide > 0) {
        const Vec2 middle = thing.foot - Vec2(wide * 0.07f, 2);
        // An oval shadow: a round one pressed flat.
        for (int y = std::max(0, int(middle.y - wide * 0.12f)); y < std::min(onto.h, int(middle.y + wide * 0.12f) + 1); y++)
            for (int x = std::max(0, int(middle.x - wide * 0.6f)); x < std::min(onto.w, int(middle.x + wide * 0.6f) + 1); x++) {
                // Counting height five times makes the oval reach 0.6 of the width to each side
                // but only 0.12 up and down, which is what the loops span.
                const Vec2 way = (Vec2(float(x) + 0.5f, float(y) + 0.5f) - middle) * Vec2(1, 5);
                const float at = way.Length() / (wide * 0.6f);
                // 0.53 in the middle, 0.33 halfway, where both formulas meet, and 0 at the rim.
                const float part = at < 0.5f ? 0.53f - at * 0.4f : std::max(0.f, (1 - at) * 0.66f);
                const Color color = Hex(shadowColor);
                if (part > 0) onto.Blend(x, y, {color.r * part, color.g * part, color.b * part, part});
            }
    }
    const Stamp stamp = m_props.Place(thing);
    const bool isLight = thing.IsLight();
    if (!isLight && thing.kind != "furniture") PutShadow(stamp, onto);
    // Light doesn't cover what it falls on.
    const float covers = !isLight ? 0.35f : thing.find < 0 ? 1 : 0.04f;
    for (int y = std::max(0, -stamp.y); y < std::min(stamp.pixels.h, onto.h - stamp.y); y++)
        for (int x = std::max(0, -stamp.x); x < std::min(stamp.pixels.w, onto.w - stamp.x); x++) {
            const Color& over = stamp.pixels.At(x, y);
            if (over.a <= 0) continue;
            if (isLight) {
                Color& under = onto.At(stamp.x + x, stamp.y + y);
                // Light fills a part of what is missing to 1, so it can't run over: 0.5 on 0.6
                // gives 0.8.
                under = {under.r + over.r * (1 - under.r), under.g + over.g * (1 - under.g), under.b + over.b * (1 - under.b), 1};
            } else {
                onto.Blend(stamp.x + x, stamp.y + y, over);
            }
            // A thing without a find writes -1 and so wipes out the marks that it covers. The
            // map's type holds numbers up to 127.
            if (over.a > covers) painting.finds[size_t(stamp.y + y) * size_t(onto.w) + size_t(stamp.x + x)] = int8_t(thing.find);
        }
}

Painting Stage::Paint(const Scene& scene, const std::function<bool(const Thing&)>& isThere) const {
    Painting painting;
    painting.picture = DrawPlace(scene.place, scene.Width(), scene.Height());
    painting.finds.assign(painting.picture.pixels.size(), -1);
    // Each thing is asked for in just one of the two rounds; one that isThere refuses leaves no
    // shadow and no mark either.
    for (bool lights : {false, true}) {
        if (lights) DrawWeather(painting.picture, scene.place);
        for (const Thing& thing : scene.things)
            if (thing.IsLight() == lights && isThere(thing)) Put(thing, painting);
    }
    return painting;
}
