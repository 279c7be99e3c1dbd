/*
 * Evaluates Bezier curves of any order and samples them into paths.
 */
#include "game/core/BezierUtils.h"

Vec3 BezierUtils::BezierPoint(float t, std::vector<Vec3> points) {
    if (points.empty())
        return {};
    // Each round blends neighbours and leaves one point fewer: 0, 10, 40 at t = 0.5 becomes 5, 25,
    // then 15.
    for (size_t left = points.size() - 1; left > 0; --left)
        for (size_t i = 0; i < left; ++i)
            points[i] = BezierPoint(points[i], points[i + 1], t);
    return points[0];
}

std::vector<Vec3> BezierUtils::GetBeizerPointList(int segmentNum, const std::vector<Vec3>& points) {
    std::vector<Vec3> path;
    for (int i = 1; i <= segmentNum; ++i)
        path.push_back(BezierPoint(float(i) / float(segmentNum), points));
    return path;
}
