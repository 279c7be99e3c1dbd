#include "game/games/jigsaw/JigsawCut.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/draw/Silhouette.h"

JigsawCut::JigsawCut(const JigsawGrid& grid) : m_grid(grid) {
    m_knob = std::min(grid.cell.x, grid.cell.y) * 0.115f;
    m_margin = std::ceil(m_knob * 2.6f) + 2;
    m_width = int(grid.cell.x + m_margin * 2);
    m_height = int(grid.cell.y + m_margin * 2);
}

// A side from corner to corner, with a knob in its middle that sticks out to the left of the way, or in to its right.
static void AddSide(std::vector<Vec2>& outline, Vec2 from, Vec2 to, float knob, int out) {
    outline.push_back(from);
    if (out == 0)
        return;
    Vec2 along = (to - from) / (to - from).Length(), aside = Vec2(-along.y, along.x) * float(out), middle = (from + to) / 2;
    auto at = [&](float x, float y) { return middle + along * (x * knob) + aside * (y * knob); };
    // A round head on a narrow neck, which the side runs into softly
    constexpr float kHead = 1.42f, kFoot = 1.25f, kNeckAngle = 0.75f;
    constexpr int kSoft = 6, kRound = 22;
    Vec2 neck(std::sin(kNeckAngle), kHead - std::cos(kNeckAngle));
    for (int i = 0; i <= kSoft; ++i) {
        float t = float(i) / kSoft, s = 1 - t;
        // From the side into the neck
        Vec2 p = Vec2(-kFoot, 0) * (s * s) + Vec2(-neck.x * 0.62f, 0) * (2 * s * t) + Vec2(-neck.x, neck.y) * (t * t);
        outline.push_back(at(p.x, p.y));
    }
    for (int i = 1; i < kRound; ++i) {
        float angle = kNeckAngle + (2 * std::numbers::pi_v<float> - 2 * kNeckAngle) * float(i) / kRound;
        outline.push_back(at(-std::sin(angle), kHead - std::cos(angle)));
    }
    for (int i = kSoft; i >= 0; --i) {
        float t = float(i) / kSoft, s = 1 - t;
        Vec2 p = Vec2(kFoot, 0) * (s * s) + Vec2(neck.x * 0.62f, 0) * (2 * s * t) + Vec2(neck.x, neck.y) * (t * t);
        outline.push_back(at(p.x, p.y));
    }
}

// As on a chessboard: one piece has its knobs left and right, its neighbours above and below.
std::vector<Vec2> JigsawCut::Outline(int piece) const {
    int row = m_grid.RowOf(piece), column = m_grid.ColumnOf(piece), across = (row + column) % 2 ? -1 : 1;
    Vec2 half = m_grid.cell / 2;
    std::vector<Vec2> outline;
    // Clockwise from the upper left corner: out is on the left of the way.
    AddSide(outline, {-half.x, half.y}, half, m_knob, row == 0 ? 0 : -across);
    AddSide(outline, half, {half.x, -half.y}, m_knob, column == m_grid.columns - 1 ? 0 : across);
    AddSide(outline, {half.x, -half.y}, -half, m_knob, row == m_grid.rows - 1 ? 0 : -across);
    AddSide(outline, -half, {-half.x, half.y}, m_knob, column == 0 ? 0 : across);
    return outline;
}

Rect JigsawCut::PlaceOnSheet(int piece) const {
    return {float(m_grid.ColumnOf(piece) * m_width), float(m_grid.RowOf(piece) * m_height), float(m_width), float(m_height)};
}

// Pieces of one shape are carved once: which sides are straight, and which way the knobs go.
int JigsawCut::Shape(int piece) const {
    int row = m_grid.RowOf(piece), column = m_grid.ColumnOf(piece);
    return (row == 0) | (row == m_grid.rows - 1) << 1 | (column == 0) << 2 | (column == m_grid.columns - 1) << 3 |
           (row + column) % 2 << 4;
}

JigsawCut::Wood JigsawCut::Carve(int piece) const {
    constexpr float kLight = 0.55f, kShade = 0.42f;
    Silhouette shape;
    bool first = true;
    for (Vec2 point : Outline(piece)) {
        Vec2 at(point.x + float(m_width) / 2, float(m_height) / 2 - point.y);
        std::exchange(first, false) ? shape.Move(at) : shape.Line(at);
    }
    CoverMask mask = shape.Fill(m_width, m_height);
    Wood wood{std::vector<float>(size_t(m_width * m_height)), std::vector<float>(size_t(m_width * m_height))};
    // The edge falls off over two pixels: what it loses towards the light shines, what it loses away from it is dark.
    auto soft = [&](int x, int y) {
        float sum = 0;
        for (int i = 0; i < 9; ++i)
            sum += mask.At(x + i % 3 - 1, y + i / 3 - 1);
        return sum / 9;
    };
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x) {
            size_t at = size_t(y * m_width + x);
            wood.cover[at] = mask.At(x, y);
            if (wood.cover[at] <= 0)
                continue;
            float slope = soft(x - 1, y + 1) - soft(x + 1, y - 1);
            wood.light[at] = slope > 0 ? slope * kLight : slope * kShade;
        }
    return wood;
}

void JigsawCut::CutPiece(int piece, const Wood& wood, const PixelSheet& picture, PixelSheet& sheet) const {
    Rect place = PlaceOnSheet(piece);
    int left = int(m_grid.cell.x * float(m_grid.ColumnOf(piece)) - m_margin);
    int top = int(m_grid.cell.y * float(m_grid.RowOf(piece)) - m_margin);
    for (int y = 0; y < m_height; ++y) {
        int row = std::clamp(top + y, 0, picture.height - 1);
        uint8_t* to = &sheet.rgba[(size_t(place.y + float(y)) * size_t(sheet.width) + size_t(place.x)) * 4];
        for (int x = 0; x < m_width; ++x, to += 4) {
            size_t at = size_t(y * m_width + x);
            size_t column = size_t(std::clamp(left + x, 0, picture.width - 1));
            const uint8_t* from = &picture.rgba[(size_t(row) * size_t(picture.width) + column) * 4];
            float light = wood.light[at];
            for (int i = 0; i < 3; ++i)
                to[i] = uint8_t(light > 0 ? from[i] + (255 - from[i]) * light : from[i] * (1 + light));
            to[3] = uint8_t(wood.cover[at] * 255 + 0.5f);
        }
    }
}

PixelSheet JigsawCut::Cut(const PixelSheet& picture) const {
    PixelSheet sheet{m_width * m_grid.columns, m_height * m_grid.rows, {}};
    sheet.rgba.resize(size_t(sheet.width) * size_t(sheet.height) * 4);
    if (picture.rgba.empty())
        return sheet;
    std::map<int, Wood> carved;
    for (int piece = 0; piece < m_grid.Count(); ++piece) {
        auto [wood, isNew] = carved.try_emplace(Shape(piece));
        if (isNew)
            wood->second = Carve(piece);
        CutPiece(piece, wood->second, picture, sheet);
    }
    return sheet;
}
