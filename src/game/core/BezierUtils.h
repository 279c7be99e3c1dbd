#pragma once

#include <vector>

#include "engine/core/Math.h"

// Bezier curves, on which rewards and items fly.
class BezierUtils {
public:
    static Vec3 BezierPoint(Vec3 p0, Vec3 p1, float t) { return p0 * (1 - t) + p1 * t; }
    static Vec3 BezierPoint(Vec3 p0, Vec3 p1, Vec3 p2, float t) { return BezierPoint(t, {p0, p1, p2}); }
    static Vec3 BezierPoint(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) { return BezierPoint(t, {p0, p1, p2, p3}); }
    // Of any order; the curve begins at the first point and ends at the last.
    static Vec3 BezierPoint(float t, std::vector<Vec3> points);

    // So many points along the curve, the last at its end. The start isn't one of them.
    static std::vector<Vec3> GetBeizerPointList(Vec3 startPoint, Vec3 controlPoint, Vec3 endPoint, int segmentNum) {
        return GetBeizerPointList(segmentNum, {startPoint, controlPoint, endPoint});
    }
    static std::vector<Vec3> GetBeizerPointList(int segmentNum, const std::vector<Vec3>& points);
};
