#include "engine/draw/Drawing.h"

#include <cmath>
#include <numbers>
#include <optional>
#include <span>

#include "engine/core/Clock.h"
#include "engine/core/InPlace.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Batch.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/OnePicture.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"

struct Drawing::Entry {
    Visual* visual = nullptr;
    std::vector<PaintedQuad> quads;
    std::vector<Vec2> places;  // of the quads' corners, in the world
    Rect reach, bounds;        // in the world: what it may paint, and what it has painted
    uint32_t moves = 0;
    float alpha = 1;
    float scale = 1;           // in the world
    float pixels = 0;          // a unit, for which it was painted
    float pixelsBefore = 0;    // a unit, in the last frame
    Vec2 screen;               // its object's place in the last frame
    bool changed = true;
    bool onGround = false;     // some of it, such as a shadow
    bool inPlace = false;      // of what was seen until now: it can't wait
    uint8_t waited = 0;        // frames that had no time to paint it
    uint32_t awaits = 0;       // the last of its pictures that is being read
    float seen = 1;            // of it: what had to be read comes in softly
    uint32_t foreseen = 0;     // the textures' age in which its pictures were asked for before it came into sight
    uint32_t age = 0;          // of the textures' places from which it was painted
    int canvas = -1;           // the texture into which it was drawn
    uint32_t canvasLife = 0;

    // Draws from places that are given up
    bool IsOld() const { return !quads.empty() && (canvas < 0 || canvasLife != Atlas::Life()) && age != Atlas::Age(); }
};

namespace {
struct DrawState {
    std::vector<Drawing::Entry> entries;  // by their numbers in the order
    std::vector<int> shown;               // the numbers of those that this frame shows, in their order
    Ref<const OnePicture> coming;         // what it covers waits in a canvas
    Batch batch;
    uint32_t age = 0;                     // of the textures' places in the last frame
    int textures = 0;                     // on which all lay when it had moved
    float zoom = 0;                       // of the last frame
    int rests = 0;                        // frames in which nobody has zoomed
    int resized = 0;                      // what has changed its size while it moved
    int old = 0;                          // what this frame has drawn from places that are given up
    std::vector<PaintedQuad> fresh;       // of what is being painted
    std::optional<double> unseenSince;    // a new scene that isn't complete
    int unseenFrames = 0;
    Color background;
    int leaving = -1;                     // a canvas with what was on the screen before,
    uint32_t leavingLife = 0;
    float leavesFor = 0;                  // that is seen for so many seconds yet
    double leftAt = 0;                    // and since when, or 0 when nobody has seen what comes
    std::optional<double> sceneSince;     // when the scene was first seen, if it came while one plays
    int gaps = 0;                         // what isn't seen yet in this frame, but will be
    double painting = 0;                  // time that this frame has painted, and some of what it has worked before
    bool isBusy = false;                  // the last frame had no time for pictures that were read
    Drawing::Counts counts;
};
}

static DrawState& State() {
    static auto* state = new DrawState;
    return *state;
}

double Drawing::MachineTime() { return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency()); }

const Drawing::Counts& Drawing::LastFrame() { return State().counts; }

void Drawing::Add(Visual& visual) {
    if (visual.m_entry >= 0)
        return;
    visual.m_entry = DrawOrder::Add(visual);
    auto& entries = State().entries;
    entries.resize(std::max(entries.size(), size_t(visual.m_entry) + 1));
    entries[size_t(visual.m_entry)] = {.visual = &visual, .inPlace = InPlace::Now()};
}

static void GiveUpCanvas(Drawing::Entry& entry) {
    if (entry.canvas < 0)
        return;
    if (entry.canvasLife == Atlas::Life())
        Atlas::Release(entry.canvas);
    entry.canvas = -1;
    entry.quads.clear();
    entry.changed = true;
}

void Drawing::Remove(Visual& visual) {
    if (visual.m_entry < 0)
        return;
    Entry& entry = State().entries[size_t(visual.m_entry)];
    GiveUpCanvas(entry);
    entry = {};
    DrawOrder::Remove(visual.m_entry);
    visual.m_entry = -1;
}

void Drawing::Repaint(Visual& visual) {
    Entry& entry = State().entries[size_t(visual.m_entry)];
    entry.changed = true;
    entry.inPlace |= InPlace::Now();
    entry.moves = 0;
}

constexpr float kSheenEvery = 2.4f, kSheenTakes = 0.7f, kBlinkEvery = 0.9f;

// Seconds of the round that is under way. After days of play a float no longer tells one frame from the next.
static float InRound(double length) { return float(std::fmod(Clock::Time(), length)); }

static float SheenPart() { return InRound(kSheenEvery) / kSheenTakes; }

// Brightness that a look adds at this moment, from 0 to 1.
static float Glow(Look look) {
    switch (look) {
        case Look::Glow: return 0.35f;
        case Look::Blink: return 0.25f + 0.25f * std::sin(InRound(kBlinkEvery) * 2 * std::numbers::pi_v<float> / kBlinkEvery);
        default: return 0;
    }
}

static bool Moves(Look look) { return look == Look::Blink || look == Look::Sheen; }

// A bright slanting band over a white shape, cut along its middle: light falls off evenly on both sides.
static void AddSheen(const std::vector<PaintedQuad>& shape, Rect box, std::vector<PaintedQuad>& quads) {
    constexpr float kBright = 0.8f, kSlant = 0.4f;
    float half = box.w * 0.25f;
    float way = box.w + half * 2 + box.h * kSlant;
    Vec2 middle{box.x - half + way * SheenPart(), box.y};
    size_t first = quads.size();
    for (const PaintedQuad& quad : shape)
        for (float side : {-1.f, 1.f})
            Cut(quad, {{middle, {side, side * kSlant}}, {middle + Vec2(half * side, 0), {-side, -side * kSlant}}},
                quads);
    for (size_t i = first; i < quads.size(); ++i)
        for (int corner = 0; corner < 4; ++corner) {
            Vec2 off = quads[i].places[corner] - middle;
            float light = kBright * (1 - std::abs(off.x + off.y * kSlant) / half);
            quads[i].colors[corner] = quads[i].colors[corner].WithAlpha(quads[i].colors[corner].a / 255.f * light);
        }
}

static void Colour(std::vector<PaintedQuad>& quads, Color top, Color bottom) {
    float low = 1e9f, high = -1e9f;
    for (const PaintedQuad& quad : quads)
        for (Vec2 place : quad.places) {
            low = std::min(low, place.y);
            high = std::max(high, place.y);
        }
    for (PaintedQuad& quad : quads)
        for (int i = 0; i < 4 && high > low; ++i)
            quad.colors[i] = quad.colors[i] * Mix(bottom, top, (quad.places[i].y - low) / (high - low));
}

static Rect BoundsOf(std::span<const Vec2> places) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vec2 place : places) {
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// In strips that are as wide as what was drawn there, and a pixel more, at which smoothing looks: the clear corners of a canvas
// would take as long as the rest.
static void LayStrips(Painter& painter, int canvas, const std::vector<PaintedQuad>& drawn, Vec2 corner, float pixels) {
    constexpr int kStrips = 12;
    const Vec2 size = Atlas::Size(canvas);
    for (int strip = 0; strip < kStrips; ++strip) {
        const float low = size.y * float(strip) / kStrips, high = size.y * float(strip + 1) / kStrips;
        float left = size.x, right = 0;
        for (const PaintedQuad& quad : drawn)
            if (const Rect box = BoundsOf(quad.places).Grown(1, 1); box.y < high && box.y + box.h > low) {
                left = std::min(left, std::max(0.f, box.x));
                right = std::max(right, std::min(size.x, box.x + box.w));
            }
        PaintedQuad piece{{{left, low}, {left, high}, {right, high}, {right, low}}, {}, {}, canvas};
        for (int i = 0; i < 4; ++i) {
            piece.uvs[i] = {piece.places[i].x, size.y - piece.places[i].y};
            piece.places[i] = corner + piece.places[i] / pixels;
        }
        if (left < right)
            painter.Put(piece);
    }
}

// In place of all its quads there are a few, with a texture that shows them.
static void DrawOnce(Drawing::Entry& entry, float shown) {
    constexpr float kLargest = 2048, kSoft = 0.5f;  // it has no sharp edges, and takes a quarter of the memory
    if (entry.quads.empty())
        return GiveUpCanvas(entry);
    std::vector<Vec2> places;
    for (const PaintedQuad& quad : entry.quads)
        places.insert(places.end(), std::begin(quad.places), std::end(quad.places));
    Rect box = BoundsOf(places);
    float pixels = std::min(shown * kSoft, kLargest / std::max(box.w, box.h));
    int width = int(std::ceil(box.w * pixels)), height = int(std::ceil(box.h * pixels));
    int old = entry.canvasLife == Atlas::Life() ? entry.canvas : -1;
    entry.canvas = Atlas::Canvas(old, width, height);
    entry.canvasLife = Atlas::Life();
    if (entry.canvas < 0)
        return;
    entry.pixels = shown;
    for (PaintedQuad& quad : entry.quads)
        for (Vec2& place : quad.places)
            place = (place - Vec2(box.x, box.y)) * pixels;
    Batch::DrawInto(entry.canvas, entry.quads);
    const std::vector<PaintedQuad> drawn = std::exchange(entry.quads, {});
    Painter painter(entry.quads);
    painter.blend = Blend::Laid;
    LayStrips(painter, entry.canvas, drawn, {box.x, box.y}, pixels);
}

bool Drawing::PaintQuads(Entry& entry, float pixels, std::vector<PaintedQuad>& quads) {
    Visual& visual = *entry.visual;
    auto paint = [&](Painter& painter) { Guard(visual.Owner().Name(), [&] { visual.Paint(painter); }); };
    Painter painter(quads, pixels);
    painter.tint = visual.m_tint;
    if (visual.m_look == Look::SeeThrough)
        painter.tint = painter.tint.WithAlpha(painter.tint.a / 255.f * 0.5f);
    if (visual.m_look == Look::Grey)
        painter.shade = Shade::Grey;
    // Where a colour covers it, nothing of it shines through.
    if (visual.m_flatPart < 1)
        paint(painter);
    if (visual.m_top != Color() || visual.m_bottom != Color())
        Colour(quads, visual.m_top, visual.m_bottom);
    if (visual.m_flatPart > 0) {
        painter.shade = Shade::White;
        painter.tint = visual.m_flat.WithAlpha(visual.m_flatPart * visual.m_tint.a / 255.f);
        paint(painter);
        painter.shade = Shade::None;
    }
    if (float glow = Glow(visual.m_look); glow > 0) {
        painter.tint = Color(255, 255, 255).WithAlpha(glow);
        painter.blend = Blend::Add;
        paint(painter);
    }
    if (visual.m_look == Look::Sheen && SheenPart() < 1) {
        std::vector<PaintedQuad> shape;
        Painter white(shape, pixels);
        white.shade = Shade::White;
        white.tint = Color().WithAlpha(visual.m_tint.a / 255.f);
        paint(white);
        AddSheen(shape, visual.Owner().Box(), quads);
    }
    ++State().counts.painted;
    return painter.still;
}

// What it was is seen until all of its pictures have been read.
void Drawing::Paint(Entry& entry, float pixels, float shown) {
    DrawState& state = State();
    state.fresh.clear();
    Pictures::missing = {};
    entry.changed = false;  // what isn't finished yet asks for the next frame
    bool still = PaintQuads(entry, pixels, state.fresh);
    entry.pixels = pixels;
    entry.awaits = Pictures::missing.number;
    if (Pictures::missing.leavesGap) {
        if (entry.quads.empty())
            entry.seen = state.unseenSince ? 1 : 0;
        return;
    }
    entry.age = Pictures::missing.isOld ? 0 : Atlas::Age();
    std::swap(entry.quads, state.fresh);
    if (still)
        DrawOnce(entry, shown);
}

static Rect ToWorld(const Affine& world, const Rect& box) {
    float right = box.x + box.w, top = box.y + box.h;
    const Vec2 corners[]{world * Vec2(box.x, box.y), world * Vec2(box.x, top), world * Vec2(right, top),
                         world * Vec2(right, box.y)};
    return BoundsOf(corners);
}

static void PlaceInWorld(Drawing::Entry& entry, const Object& object) {
    const Affine& world = object.World();
    entry.places.resize(entry.quads.size() * 4);
    for (size_t i = 0; i < entry.places.size(); ++i)
        entry.places[i] = world * entry.quads[i / 4].places[i % 4];
    entry.bounds = BoundsOf(entry.places);
    entry.onGround = std::ranges::any_of(entry.quads, &PaintedQuad::onGround);
}

// Whether what was painted is too coarse or too fine for its size on the screen. What is just growing or shrinking
// waits for its last size, unless it would look blurred.
static bool Misfits(const Drawing::Entry& entry, float pixels, bool exact) {
    bool still = std::abs(pixels - entry.pixelsBefore) <= pixels * 0.001f;
    float grown = pixels / entry.pixels;
    if (exact)
        return grown > 1.5f || (still && std::abs(grown - 1) > 0.004f);
    return grown > 1.5f || (still && (grown > 1.2f || grown < 0.6f));
}

// Nothing waits for long, however much is painted in each frame. What has waited for some frames gets more time in the next
// ones: painting all that is late at once would hold one of them up.
static bool MayWait(const DrawState& state, const Drawing::Entry& entry) {
    constexpr int kSome = 4, kLongest = 12;
    constexpr float kMore = 1.5f;
    const float time = Drawing::patience * (entry.waited < kSome || state.unseenSince ? 1 : kMore);
    return Drawing::patience > 0 && !entry.inPlace && (state.unseenSince || entry.waited < kLongest) && state.painting > time;
}

// What moves to a new texture has no haste.
static bool MovesNow(const DrawState& state) {
    constexpr float kPart = 0.3f;
    return Drawing::patience == 0 || state.painting < Drawing::patience * kPart;
}

// What lies just out of sight may come into it with the next step: its pictures are read by then.
void Drawing::Foresee(Entry& entry, float pixels, const Rect& shown) {
    constexpr float kNear = 0.15f;  // of the screen
    if (patience == 0 || entry.foreseen == Atlas::Age() || State().unseenSince || !MovesNow(State()) ||
        !entry.reach.Touches(shown.Grown(shown.w * kNear, shown.h * kNear)))
        return;
    const double began = now();
    entry.foreseen = Atlas::Age();
    State().fresh.clear();
    PaintQuads(entry, pixels, State().fresh);
    State().painting += now() - began;
}

// Paints and places what has changed, and tells whether anything of it can be seen.
bool Drawing::Prepare(Entry& entry, float zoom, const Rect& shown) {
    constexpr float kComesIn = 0.15f;
    if (!entry.visual)
        return false;
    ++State().counts.visuals;
    const Object& object = entry.visual->Owner();
    bool moved = object.Moves() != entry.moves;
    if (moved) {
        const Affine& world = object.World();
        entry.moves = object.Moves();
        entry.alpha = object.WorldAlpha();
        entry.scale = std::sqrt(std::abs(world.a * world.d - world.b * world.c));
        entry.reach = ToWorld(world, entry.visual->Reach());
    }
    if (entry.alpha <= 0 || entry.scale <= 0) {
        entry.moves = 0;
        return false;
    }
    if (!entry.reach.Touches(shown)) {
        GiveUpCanvas(entry);
        entry.changed |= moved;
        Foresee(entry, entry.scale * zoom, shown);
        return false;
    }
    float pixels = entry.scale * zoom;
    // After a zoom the whole map misfits. It is painted anew over some frames.
    constexpr int kAtOnce = 80;
    bool misfits = State().counts.resized < kAtOnce && Misfits(entry, pixels, entry.visual->IsExact());
    State().counts.resized += misfits;
    bool waits = entry.awaits > 0, come = waits && (patience == 0 || Pictures::HasCome(entry.awaits));
    bool paints = entry.changed || misfits || come || Moves(entry.visual->m_look) ||
                  (!waits && entry.IsOld() && MovesNow(State()));
    if (paints && MayWait(State(), entry)) {
        entry.changed = true;
        ++entry.waited;
    } else if (paints) {
        const double began = now();
        // What pops up begins small: it is painted for its usual size at once.
        float usual = Window::Scale() / (DrawOrder::Of(entry.visual->m_entry).onCanvas ? 1 : View::unit);
        Paint(entry, pixels == entry.pixelsBefore ? pixels : std::max(pixels, usual), pixels);
        entry.waited = 0;
        entry.inPlace = false;
        State().painting += now() - began;
        moved = true;
    }
    State().old += entry.IsOld();
    State().gaps += entry.quads.empty() && (entry.changed || entry.awaits > 0);
    if (entry.seen < 1 && !entry.quads.empty())
        entry.seen = std::min(1.f, entry.seen + Clock::Delta() / kComesIn);
    entry.pixelsBefore = pixels;
    if (moved)
        PlaceInWorld(entry, object);
    return !entry.quads.empty();
}

// Text that stands still lies on whole pixels.
static Vec2 ToWholePixels(Drawing::Entry& entry, Vec2 screen) {
    Vec2 way = screen - std::exchange(entry.screen, screen);
    const Affine& world = entry.visual->Owner().World();
    if (std::abs(way.x) + std::abs(way.y) > 0.05f || world.b != 0 || world.c != 0)
        return {};
    return Vec2(std::round(screen.x), std::round(screen.y)) - screen;
}

static void Clear(Color background) {
    SDL_SetRenderDrawColor(WindowRenderer(), background.r, background.g, background.b, 255);
    SDL_RenderClear(WindowRenderer());
}

void Drawing::DrawQuads(Batch& batch, Entry& entry, bool onGround, float seen) {
    batch.SetMask(DrawOrder::Of(entry.visual->m_entry).mask);
    if (!entry.bounds.Touches(batch.Box()))
        return;
    Vec2 shift = entry.visual->IsExact() && !onGround
               ? ToWholePixels(entry, batch.ToScreen(entry.visual->Owner().Position().XY())) : Vec2();
    for (size_t quad = 0; quad < entry.quads.size(); ++quad)
        if (entry.quads[quad].onGround == onGround)
            batch.Add(entry.quads[quad], &entry.places[quad * 4], entry.alpha * entry.seen * seen, shift);
}

// Over the whole screen
static void Lay(Batch& batch, int canvas, float seen) {
    batch.SetMask(nullptr);
    const Vec2 size = Atlas::Size(canvas);
    std::vector<PaintedQuad> quads;
    Painter painter(quads);
    painter.blend = Blend::Laid;
    painter.Draw(TexturePlace{canvas, 0, 0, size.x, size.y}, batch.Box(), {});
    for (const PaintedQuad& quad : quads)
        batch.Add(quad, quad.places, seen, {});
}

namespace {
// Brings those that are seen through as one picture into a canvas, and that onto the screen. Of one that comes and covers all it is
// the other way round: what is below waits in the canvas, and is laid over it.
class Wholes {
public:
    Wholes(Batch& batch, const OnePicture* coming) : m_batch(batch), m_coming(coming) {}
    ~Wholes() { Enter(nullptr); }

    // From here on they belong to this one, or to none. Gives how much is seen of each of them.
    float Enter(const OnePicture* whole) {
        whole = whole && whole->seen < 1 ? whole : nullptr;
        if (whole != m_whole) {
            Lay();
            m_whole = whole;
            m_canvas = whole && whole->seen > 0 && !m_coming ? Canvas() : -1;
            if (m_canvas >= 0)
                m_batch.TurnTo(m_canvas);
        }
        return !whole || whole == m_coming || m_canvas >= 0 ? 1 : std::max(0.f, whole->seen);
    }
    // It stays: making one takes a moment, and others will come and go. A window of another size needs a new one, in which
    // nothing waits yet.
    static int Canvas() {
        const Vec2 size = Window::Size();
        const int old = s_life == Atlas::Life() ? s_canvas : -1;
        if (old < 0 || Atlas::Size(old) != size)
            State().coming = {};
        s_canvas = Atlas::Canvas(old, int(size.x), int(size.y));
        s_life = Atlas::Life();
        return s_canvas;
    }

private:
    void Lay() {
        if (m_canvas >= 0) {
            m_batch.TurnTo(-1);
            Lay(m_whole->seen);
        } else if (m_whole && m_whole == m_coming)
            Lay(1 - m_whole->seen);
    }
    void Lay(float seen) {
        if (s_life == Atlas::Life())
            ::Lay(m_batch, s_canvas, seen);
    }

    Batch& m_batch;
    const OnePicture* m_coming;
    const OnePicture* m_whole = nullptr;
    int m_canvas = -1;
    static inline int s_canvas = -1;
    static inline uint32_t s_life = 0;
};
}

void Drawing::DrawWorld(int canvas) {
    const DrawState& state = State();
    const std::vector<int>& order = DrawOrder::Settled();
    const Rect shown = View::ShownNow();
    Batch batch;
    batch.Begin(shown, canvas);
    Clear(state.background);
    auto layerOf = [](int number) { return DrawOrder::Of(number).key.Layer(); };
    for (size_t first = 0, end; first < order.size(); first = end) {
        for (end = first; end < order.size() && layerOf(order[end]) == layerOf(order[first]);)
            ++end;
        for (bool onGround : {true, false})
            for (size_t i = first; i < end; ++i) {
                Entry& entry = State().entries[size_t(order[i])];
                if (entry.visual && !DrawOrder::Of(order[i]).onCanvas && !entry.visual->IsExact() && entry.alpha > 0 &&
                    entry.scale > 0 && entry.reach.Touches(shown))
                    DrawQuads(batch, entry, onGround);
            }
    }
    batch.End();
}

// Those who draw from places that are gone paint anew when they are seen.
static void ForgetOld(DrawState& state) {
    for (Drawing::Entry& entry : state.entries)
        if (entry.IsOld()) {
            entry.quads.clear();
            entry.changed = true;
        }
}

// Pictures of other sizes, and of what is long gone, lie on the textures too. When what is seen is scattered over many,
// it moves to a new one over some frames. Meanwhile drawing goes to and fro between both, so that waits until one has zoomed.
static void KeepTexturesFew(DrawState& state) {
    constexpr int kFurther = 5, kMost = 12;  // the first is large, the others small
    constexpr int kRests = 10;     // frames
    constexpr int kSwitches = 40;  // between textures in a frame, beyond which it is worth the while
    constexpr int kSome = 2;
    constexpr int kZoom = 20;      // so many change their size when one zooms
    if (Atlas::Renewing()) {
        state.resized += state.counts.resized;
        if (state.old > 0)
            return;
        ForgetOld(state);
        Atlas::EndRenewal();
        // What one zooms over meanwhile lies there in several sizes, and moves again when it has come to rest.
        state.textures = std::exchange(state.resized, 0) > kZoom ? 1 : Atlas::SharedCount();
        return;
    }
    int added = Atlas::SharedCount() - state.textures;
    bool scattered = added > kFurther || (added >= kSome && state.batch.switches > kSwitches && state.counts.resized == 0);
    if (added > kMost || (scattered && state.rests > kRests))
        Atlas::Renew();
}

// Whether all of a new scene can be seen. A player's patience ends some time.
bool Drawing::Complete(float zoom, const Rect& shown) {
    constexpr int kSetsUp = 3;  // frames, in which its first steps run
    constexpr float kLongest = 3, kNext = 0.004f;
    constexpr int kTextures = 3;  // a map with much on it may begin on so many
    DrawState& state = State();
    for (int number : DrawOrder::Settled())
        Prepare(state.entries[size_t(number)], zoom, shown);
    float waited = float(now() - *state.unseenSince);
    if (((state.gaps > 0 || Filling::count > 0) && waited < kLongest) || ++state.unseenFrames < kSetsUp)
        Pictures::AwaitNext(kNext);
    else {
        state.unseenSince.reset();
        state.sceneSince = Clock::Time();
        state.textures = std::clamp(Atlas::SharedCount(), 1, kTextures);
    }
    return !state.unseenSince;
}

static bool Holds(const Rect& box, const Rect& part) {
    return box.x <= part.x && box.y <= part.y && box.x + box.w >= part.x + part.w && box.y + box.h >= part.y + part.h;
}

// A plain colour over all that this part of the world shows
static bool Covers(const PaintedQuad& quad, std::span<const Vec2, 4> places, const Rect& shown) {
    const bool isUpright = places[0].x == places[1].x && places[1].y == places[2].y && places[2].x == places[3].x;
    return quad.texture < 0 && quad.blend == Blend::Normal && isUpright && Holds(BoundsOf(places), shown) &&
           std::ranges::all_of(quad.colors, [](Color color) { return color.a == 255; });
}

// It comes, and what it covers can wait in the canvas: no other one that is seen through needs that.
static bool Comes(const OnePicture& whole) {
    auto fades = [&](int number) {
        const OnePicture* other = DrawOrder::Of(number).whole.Get();
        return other && other != &whole && other->seen < 1;
    };
    return whole.comes && std::ranges::none_of(State().shown, fades) && Wholes::Canvas() >= 0;
}

// The place in their order of the last one that covers all before it, or the first.
size_t Drawing::TopCover(const Rect& shown) {
    const DrawState& state = State();
    for (size_t i = state.shown.size(); i-- > 0;) {
        const Entry& entry = state.entries[size_t(state.shown[i])];
        const DrawOrder::Place& place = DrawOrder::Of(state.shown[i]);
        if (!Holds(entry.bounds, shown) || place.mask || entry.alpha * entry.seen < 1 ||
            (place.whole && place.whole->seen < 1 && !Comes(*place.whole)))
            continue;
        for (size_t quad = 0; quad < entry.quads.size(); ++quad)
            if (Covers(entry.quads[quad], std::span<const Vec2, 4>(&entry.places[quad * 4], 4), shown))
                return i;
    }
    return 0;
}

// What was there when this one began to cover it, into the canvas.
void Drawing::KeepBelow(const OnePicture& coming) {
    const DrawState& state = State();
    size_t below = 0;
    while (DrawOrder::Of(state.shown[below]).whole != &coming)
        ++below;
    State().batch.TurnTo(Wholes::Canvas());
    Clear(state.background);
    DrawLayers(0, below, &coming);
    State().batch.TurnTo(-1);
}

void Drawing::DrawLayers(size_t first, size_t last, const OnePicture* coming) {
    DrawState& state = State();
    auto layerOf = [&](size_t i) { return DrawOrder::Of(state.shown[i]).key.Layer(); };
    for (size_t end; first < last; first = end) {
        for (end = first + 1; end < last && layerOf(end) == layerOf(first);)
            ++end;
        for (bool onGround : {true, false}) {
            Wholes wholes(state.batch, coming);
            for (size_t i = first; i < end; ++i)
                if (Entry& entry = state.entries[size_t(state.shown[i])]; entry.onGround || !onGround)
                    if (const float seen = wholes.Enter(DrawOrder::Of(state.shown[i]).whole); seen > 0)
                        DrawQuads(state.batch, entry, onGround, seen);
        }
    }
}

double Drawing::SceneSeenFor() {
    const DrawState& state = State();
    constexpr double kLong = 1e9;
    if (patience == 0)
        return kLong;  // all is there at once
    return state.unseenSince ? 0 : state.sceneSince ? Clock::Time() - *state.sceneSince : kLong;
}

void Drawing::GoOver(float seconds) {
    DrawState& state = State();
    std::erase_if(state.shown, [&](int number) { return !state.entries[size_t(number)].visual; });
    if (patience == 0 || state.unseenSince || state.shown.empty())
        return;
    const Vec2 size = Window::Size();
    state.leaving = Atlas::Canvas(state.leavingLife == Atlas::Life() ? state.leaving : -1, int(size.x), int(size.y));
    if (state.leaving < 0)
        return;
    state.leavingLife = Atlas::Life();
    state.leavesFor = seconds;
    state.leftAt = 0;
    SDL_SetRenderTarget(WindowRenderer(), Atlas::Texture(state.leaving));
    Clear(state.background);
    state.batch.Begin(View::ShownNow());
    DrawLayers(0, state.shown.size(), nullptr);
    state.batch.End();
    SDL_SetRenderTarget(WindowRenderer(), nullptr);
}

void Drawing::DrawLeaving() {
    DrawState& state = State();
    if (state.leaving < 0 || state.leavingLife != Atlas::Life())
        return;
    if (state.leftAt == 0)
        state.leftAt = Clock::Time();
    const float seen = 1 - float(Clock::Time() - state.leftAt) / state.leavesFor;
    if (seen > 0)
        return Lay(state.batch, state.leaving, seen);
    Atlas::Release(std::exchange(state.leaving, -1));
}

bool Drawing::Draw(Color background, float worked) {
    DrawState& state = State();
    const double began = now();
    state.counts = {};
    state.old = state.gaps = 0;
    const std::vector<int>& order = DrawOrder::Settled();
    if (std::exchange(state.age, Atlas::Age()) != Atlas::Age() && !Atlas::Renewing()) {
        state.textures = 1;
        ForgetOld(state);
        state.unseenFrames = 0;
        if (patience > 0) {
            state.unseenSince = now();
            Wholes::Canvas();
        }
    }
    if (patience == 0 || state.unseenSince)
        worked = 0;  // nobody waits for the next frame
    // After much work pictures wait for a frame, and what is new may, too. The next one has half the time for it, at least.
    state.isBusy = worked > patience / 2 && !state.isBusy;
    if (!state.isBusy)
        Pictures::PutRead(state.unseenSince ? patience : patience / 4);  // some graphics chips take it in only afterwards
    const float spent = state.isBusy ? worked : std::min(worked, patience / 2);
    state.painting = now() - began + spent;
    Rect shown = View::ShownNow();
    float zoom = Window::Size().y / shown.h;
    state.rests = std::exchange(state.zoom, zoom) == zoom ? state.rests + 1 : 0;
    if (state.unseenSince && !Complete(zoom, shown))
        return false;
    state.shown.clear();
    for (int number : order)
        if (Prepare(state.entries[size_t(number)], zoom, shown))
            state.shown.push_back(number);
    Clear(state.background = background);
    Batch& batch = state.batch;
    batch.Begin(shown);
    const size_t cover = TopCover(shown);
    const OnePicture* coming = cover > 0 ? DrawOrder::Of(state.shown[cover]).whole.Get() : nullptr;
    if (coming && coming->seen == 1)
        coming = nullptr;
    if (coming && coming != state.coming.Get())
        KeepBelow(*coming);
    state.coming = coming;
    DrawLayers(cover, state.shown.size(), coming);
    DrawLeaving();
    batch.End();
    state.counts.quads = batch.quads;
    state.counts.calls = batch.calls;
    state.counts.switches = batch.switches;
    // Nobody may present an unseen window: its commands mustn't pile up.
    SDL_RenderFlush(WindowRenderer());
    KeepTexturesFew(state);
    if (MovesNow(state))
        Atlas::Tidy();
    return true;
}
