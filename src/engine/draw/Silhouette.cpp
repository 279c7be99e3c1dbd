/*
 * Turns outlines of lines and curves into a mask of how much of each pixel they cover. Curves
 * become short lines as they are added. Fill then lets each edge note, row by row, where cover
 * changes, and a running sum from left to right turns those changes into shares. Move must come
 * before any Line or Curve, as both go on from the last point.
 */
#include "engine/draw/Silhouette.h"

#include <algorithm>
#include <cmath>
#include <utility>

Silhouette& Silhouette::Move(Vec2 to) {
    m_outlines.push_back({to});
    return *this;
}

Silhouette& Silhouette::Line(Vec2 to) {
    m_outlines.back().push_back(to);
    return *this;
}

Silhouette& Silhouette::Curve(Vec2 bend, Vec2 to) {
    Vec2 from = m_outlines.back().back();
    // Raises a curve with one bend to one with two, of the same form: each lies two thirds of the
    // way from its end to the bend.
    return Curve(from + (bend - from) * (2 / 3.f), to + (bend - to) * (2 / 3.f), to);
}

Silhouette& Silhouette::Curve(Vec2 leaves, Vec2 arrives, Vec2 to) {
    Vec2 from = m_outlines.back().back();
    float length = (leaves - from).Length() + (arrives - leaves).Length() + (to - arrives).Length();
    // Steps grow with the root of the length: 100 gives 15, 400 gives 30.
    int steps = std::clamp(int(std::sqrt(length) * 1.5f), 2, 64);
    for (int i = 1; i <= steps; ++i) {
        float t = float(i) / float(steps), s = 1 - t;
        Line(from * (s * s * s) + leaves * (3 * s * s * t) + arrives * (3 * s * t * t) + to * (t * t * t));
    }
    return *this;
}

// The mean way from an edge, which runs from left to right, to a place on its right; those on its left count nothing.
static float WayFrom(float left, float right, float place) {
    if (place <= left)
        return 0;
    // Past the edge the mean way runs from its middle. An upright edge, left equal to right, never
    // reaches the division.
    return place < right ? (place - left) * (place - left) / (2 * (right - left)) : place - (left + right) / 2;
}

// Notes in a row how much more of each pixel than of the one before lies right of an edge that crosses a part of its height.
static void Note(float* row, float left, float right, float part) {
    float before = 0;
    // An edge from 0 to 2 over a whole row has shares 0.25, 0.75 and 1, so it notes 0.25, 0.5 and
    // 0.25. Setting the share to 1 past the edge ends the loop whatever the rounding.
    for (int pixel = int(left); before < 1; ++pixel) {
        float share = WayFrom(left, right, float(pixel + 1)) - WayFrom(left, right, float(pixel));
        if (float(pixel) >= right)
            share = 1;
        row[pixel] += part * (share - before);
        before = share;
    }
}

static void Note(CoverMask& mask, Vec2 from, Vec2 to) {
    // Edges downwards add and edges upwards subtract, so the sum returns to 0 past a closed
    // outline. Level edges add nothing.
    float way = from.y < to.y ? 1.f : -1.f;
    if (way < 0)
        std::swap(from, to);
    float slope = (to.x - from.x) / std::max(to.y - from.y, 1e-9f), wide = float(mask.w - 2);
    for (int row = std::max(int(from.y), 0); row < mask.h && float(row) < to.y; ++row) {
        float top = std::max(float(row), from.y), bottom = std::min(float(row + 1), to.y);
        if (bottom <= top)
            continue;
        // What lies left of the mask is moved to its left edge, since it still covers all to its
        // right.
        float x = std::clamp(from.x + (top - from.y) * slope, 0.f, wide);
        float next = std::clamp(from.x + (bottom - from.y) * slope, 0.f, wide);
        Note(&mask.shares[size_t(row) * size_t(mask.w)], std::min(x, next), std::max(x, next), way * (bottom - top));
    }
}

CoverMask Silhouette::Fill(int width, int height) const {
    Vec2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
    for (const auto& outline : m_outlines)
        for (Vec2 point : outline) {
            least = {std::min(least.x, point.x), std::min(least.y, point.y)};
            most = {std::max(most.x, point.x), std::max(most.y, point.y)};
        }
    CoverMask mask;
    mask.x = std::max(0, int(std::floor(least.x)));
    mask.y = std::max(0, int(std::floor(least.y)));
    // Two columns more than can be seen take what happens at the right edge.
    mask.w = std::min(width, int(std::ceil(most.x))) - mask.x + 2;
    mask.h = std::min(height, int(std::ceil(most.y))) - mask.y;
    if (mask.w <= 2 || mask.h <= 0)
        return {};
    mask.shares.resize(size_t(mask.w) * size_t(mask.h));
    Vec2 corner(float(mask.x), float(mask.y));
    for (const auto& outline : m_outlines)
        for (size_t i = 0; i < outline.size(); ++i)
            Note(mask, outline[i] - corner, outline[(i + 1) % outline.size()] - corner);
    // Works in place: writing skips the two spare columns of each row and so never overtakes
    // reading.
    const float* change = mask.shares.data();
    float* share = mask.shares.data();
    for (int row = 0; row < mask.h; ++row, change += 2) {
        float sum = 0;
        for (int column = 0; column < mask.w - 2; ++column) {
            // The absolute value lets an outline run either way around; the limit of 1 holds where
            // outlines overlap.
            sum += *change++;
            *share++ = std::min(std::abs(sum), 1.f);
        }
    }
    mask.w -= 2;
    return mask;
}
