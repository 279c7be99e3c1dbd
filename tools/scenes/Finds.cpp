/*
 * Finds out where the numbered finds of a scene show in its paintings, writes those places as
 * table rows and cuts single finds out of a painting. FindPlaces gathers the outermost pixels of
 * each find, and Outline turns them into a convex shape with room for a finger. The row functions
 * and CutOut work from its result, whose index is the find's number, so the list must keep its
 * order. Positions count from the upper left corner until the rows turn them to the middle, with y
 * upwards.
 */
#include "Finds.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr float fingerRoom = 9;    // around what can be seen,
static constexpr float fingerSize = 60;   // and more where that is little

// Twice the signed area of the triangle: 0 when the three lie on one line, and the sign tells to
// which side c turns.
static float Cross(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// The line that a rubber band around the points would take.
static std::vector<Vec2> Band(std::vector<Vec2> points) {
    // Sorted from left to right, the points give one side of the band in the first pass and,
    // reversed, the other side in the second.
    std::ranges::sort(points, [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    std::vector<Vec2> band;
    for (int half = 0; half < 2; half++) {
        // Points of the first half stay out of reach of the second half's pop_back.
        const size_t first = band.size();
        for (Vec2 point : points) {
            while (band.size() >= first + 2 && Cross(band[band.size() - 2], band.back(), point) <= 0) band.pop_back();
            band.push_back(point);
        }
        // The last point of each half is the first of the other, so it goes. A single point would
        // thus give an empty band; FindPlaces brings at least two for each find it outlines.
        band.pop_back();
        std::ranges::reverse(points);
    }
    return band;
}

// What is narrow gets more room: 20 wide and 50 high gives (60 - 20) / 2 = 20 on every side. From
// 42 on in the smaller direction it stays at 9. The points must not be empty.
static float RoomAround(const std::vector<Vec2>& points) {
    const auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &Vec2::y);
    return std::max(fingerRoom, (fingerSize - std::min(right.x - left.x, bottom.y - top.y)) / 2);
}

// Twelve corners around it: each as far out as the points reach in its direction.
static std::vector<Vec2> Outline(const std::vector<Vec2>& points) {
    static constexpr int corners = 12;
    const float room = RoomAround(points);
    std::vector<Vec2> around;
    for (Vec2 point : Band(points))
        for (int i = 0; i < corners; i++) {
            const float angle = float(i) / corners * 2 * std::numbers::pi_v<float>;
            around.push_back(point + Vec2(std::cos(angle), std::sin(angle)) * room);
        }
    // The band around all these twelve-cornered rings is the first band pushed outwards by the
    // room, with its corners rounded.
    std::vector<Vec2> band = Band(around);
    // Corners that hardly show are left out, the flattest first.
    while (band.size() > corners) {
        size_t flattest = 0;
        float least = 1e9f;
        for (size_t i = 0; i < band.size(); i++) {
            // Twice the area that goes if this corner does. Adding the size before taking 1 keeps
            // the unsigned index from wrapping at corner 0.
            const float lost = std::abs(Cross(band[(i + band.size() - 1) % band.size()], band[i], band[(i + 1) % band.size()]));
            if (lost < least) least = lost, flattest = i;
        }
        band.erase(band.begin() + long(flattest));
    }
    return band;
}

// The three differences count together: 0.1 in each colour is enough, 0.05 in each is not. Alpha
// plays no part.
static bool Differ(const Color& a, const Color& b) {
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 0.24f;
}

// With two paintings only pixels that differ between them count; with one, each pixel that belongs
// to a find. The paintings must cover the scene's size, and their find numbers must stay below
// scene.Finds().
std::vector<FindPlace> FindPlaces(const Scene& scene, const std::vector<Painting>& paintings) {
    const int w = scene.Width(), h = scene.Height();
    std::vector<FindPlace> places(size_t(scene.Finds()));
    std::vector<std::vector<Vec2>> points(places.size());
    // Of each row the first and the last pixel: nothing between them reaches further out.
    for (int y = 0; y < h; y++) {
        // Starts as an empty stretch: any x is less than w, and a last pixel of -1 means that the
        // row has none.
        std::vector<std::pair<int, int>> ends(places.size(), {w, -1});
        for (int x = 0; x < w; x++) {
            if (paintings.size() > 1 && !Differ(paintings[0].picture.At(x, y), paintings[1].picture.At(x, y))) continue;
            // Keeps a pixel from counting twice in `seen` when both paintings have the same find
            // there.
            int before = -1;
            for (const Painting& painting : paintings) {
                const int find = painting.FindAt(x, y);
                if (find < 0 || find == before) continue;
                before = find;
                ends[size_t(find)] = {std::min(ends[size_t(find)].first, x), x};
                places[size_t(find)].seen++;
            }
        }
        for (size_t i = 0; i < places.size(); i++)
            if (ends[i].second >= 0) {
                // The outer edges of the pixels, not their middles: pixels 10 to 14 give 10 and
                // 15. Even a single pixel thus gives two different points, which Band needs.
                points[i].push_back({float(ends[i].first), float(y) + 0.5f});
                points[i].push_back({float(ends[i].second + 1), float(y) + 0.5f});
            }
    }
    for (size_t i = 0; i < places.size(); i++) {
        // A find that nowhere shows keeps its entry, with an empty outline and 0 seen, so that the
        // numbers of the others don't shift.
        if (points[i].empty()) continue;
        FindPlace& place = places[i];
        place.outline = Outline(points[i]);
        place.least = {1e9f, 1e9f}, place.most = {-1e9f, -1e9f};
        for (Vec2 corner : place.outline) {
            place.least = {std::min(place.least.x, corner.x), std::min(place.least.y, corner.y)};
            place.most = {std::max(place.most.x, corner.x), std::max(place.most.y, corner.y)};
        }
        // Outwards to whole pixels, which CutOut relies on when it casts them to int. The room can
        // push the box past the picture's edge, even below 0.
        place.least = {std::floor(place.least.x), std::floor(place.least.y)};
        place.most = {std::ceil(place.most.x), std::ceil(place.most.y)};
    }
    return places;
}

// Rows

static std::string PointText(float x, float y) {
    // Quotes are doubled because the text ends up inside a quoted cell, which ListCell opens and
    // closes.
    char text[48];
    std::snprintf(text, sizeof text, "{\"\"x\"\":%g,\"\"y\"\":%g}", std::round(x * 100) / 100, std::round(y * 100) / 100);
    return text;
}

template <class Text>
static std::string ListCell(const std::vector<FindPlace>& places, Text&& text) {
    std::string cell;
    for (const FindPlace& place : places) cell += (cell.empty() ? "" : ",") + text(place);
    return "\"[" + cell + "]\"";
}

static std::string PlaceCells(const Scene& scene, const std::vector<FindPlace>& places) {
    const Vec2 middle(float(scene.Width()) / 2, float(scene.Height()) / 2);
    const std::string posts = ListCell(places, [&](const FindPlace& place) {
        // In a picture of 1000 x 800, a box from (100, 100) to (200, 300) has its middle at (150,
        // 200); less (500, 400) that is (-350, -200), written as -350 and 200.
        const Vec2 at = (place.least + place.most) / 2 - middle;
        return PointText(at.x, -at.y);
    });
    const std::string sizes = ListCell(places, [](const FindPlace& place) {
        const Vec2 size = place.most - place.least;
        return PointText(size.x, size.y);
    });
    return std::to_string(scene.chapter) + "," + std::to_string(scene.level) + "," + posts + "," + sizes;
}

static std::string OutlineCell(const std::vector<FindPlace>& places) {
    return ListCell(places, [](const FindPlace& place) {
        std::string points;
        for (Vec2 corner : place.outline) {
            // From the middle of the find's own box, so that the corners fit around the post in
            // PlaceCells.
            const Vec2 at = corner - (place.least + place.most) / 2;
            points += (points.empty() ? "" : ",") + PointText(at.x, -at.y);
        }
        return "{\"\"points\"\":[" + points + "]}";
    });
}

std::string DifferencesRow(const Scene& scene, const std::vector<FindPlace>& places) {
    static constexpr float ringSize = 100, ringRoom = 1.12f;
    const std::string scales = ListCell(places, [](const FindPlace& place) {
        // How far a ring of 100 must be stretched to go around the box with 12 percent to spare: a
        // box 200 wide gives 2.24.
        const Vec2 scale = (place.most - place.least) * (ringRoom / ringSize);
        return PointText(scale.x, scale.y);
    });
    return PlaceCells(scene, places) + "," + scales + "," + OutlineCell(places);
}

std::string ThingsRow(const Scene& scene, const std::vector<FindPlace>& places) {
    return PlaceCells(scene, places) + "," + OutlineCell(places);
}

std::string PartsRow(const Scene& scene, const std::vector<FindPlace>& places) {
    // One mark for each find, 1 if the first thing with its number has side 2. Each number must
    // belong to some thing, as the result of the search is used at once.
    std::string later;
    for (int i = 0; i < int(places.size()); i++)
        later += std::string(i ? "," : "") + (std::ranges::find(scene.things, i, &Thing::find)->side == 2 ? "1" : "0");
    return PlaceCells(scene, places) + ",\"[" + later + "]\"";
}

// The least alpha with which some colour turns the one value into the other.
static float Needed(float from, float to) {
    // Darkening from 0.8 to 0.6 takes black at 0.2 / 0.8 = 0.25; lightening from 0.6 to 0.8 takes
    // white at 0.2 / 0.4 = 0.5. The 1e-4 keeps the divisor above 0.
    return to < from ? (from - to) / std::max(from, 1e-4f) : to > from ? (to - from) / std::max(1 - from, 1e-4f) : 0;
}

// Works on all that differs from `bare` within the box and its margin, so a neighbour's pixels
// there come along too. `bare` must be as large as the picture.
Raster CutOut(Painting& whole, const Raster& bare, const FindPlace& place, int find, bool isLight) {
    Raster& picture = whole.picture;
    const int shadow = std::max(14, int(place.most.x - place.least.x) / 5);
    const int left = int(place.least.x) - shadow, top = int(place.least.y) - shadow;
    Raster cut(int(place.most.x) + shadow - left, int(place.most.y) + shadow - top);
    // Only where the cut lies over the picture: with left at -20, x starts at 20. The cut keeps
    // its full size, so its middle stays that of the box.
    for (int y = std::max(0, -top); y < std::min(cut.h, picture.h - top); y++)
        for (int x = std::max(0, -left); x < std::min(cut.w, picture.w - left); x++) {
            Color& with = picture.At(left + x, top + y);
            const Color& without = bare.At(left + x, top + y);
            // The thing itself is solid; what it only darkens stays a shadow.
            const float alpha = !isLight && whole.FindAt(left + x, top + y) == find
                                    ? 1
                                    : std::min(1.f, std::max({Needed(without.r, with.r), Needed(without.g, with.g), Needed(without.b, with.b)}));
            if (alpha < 1.5f / 255) continue;
            // Colours come out already multiplied by alpha: from 0.8 to 0.5 at alpha 0.5 leaves
            // 0.5 - 0.4 = 0.1, and 0.1 + 0.8 * 0.5 gives 0.5 again.
            auto part = [=](float to, float from) { return std::clamp(to - from * (1 - alpha), 0.f, alpha); };
            cut.At(x, y) = {part(with.r, without.r), part(with.g, without.g), part(with.b, without.b), alpha};
            // Writes into `whole`, so it has to follow the cut, which reads the old colour through
            // the same reference.
            with = without;
        }
    return cut;
}
