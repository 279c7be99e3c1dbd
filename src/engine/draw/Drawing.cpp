#include "engine/draw/Drawing.h"

#include <SDL.h>

#include <bit>
#include <tuple>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneLists.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sdl.h"
#include "engine/draw/Textures.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"

// Where a visual stands in the drawing order: first its group (a sprite alone, a sorting group, a canvas) by layer,
// order and depth, then its place within the group.
struct OrderKey {
    uint64_t group = 0;
    uint32_t groupTree = 0;
    uint32_t inside = 0;
    uint32_t tree = 0;

    auto operator<=>(const OrderKey&) const = default;
};

struct Drawing::Entry {
    Visual* visual = nullptr;
    OrderKey key;
    Ref<Object> mask;  // the nearest one above
    std::vector<PaintedQuad> quads;
    std::vector<Vec2> places;  // of the quads' corners, in the world
    Rect bounds;               // in the world
    uint32_t moves = 0;
    float alpha = 1;
    bool changed = true;
};

struct DrawState {
    std::vector<Drawing::Entry> entries;  // a visual knows its own
    std::vector<int> free;
    std::vector<int> order;               // entries, first drawn first
    uint32_t sorted = 0;
    std::vector<Drawing::Entry*> layer;   // those of one layer that can be seen, while it is drawn
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
    Drawing::Counts counts;
};

static DrawState& State() {
    static auto* state = new DrawState;
    return *state;
}

const Drawing::Counts& Drawing::LastFrame() { return State().counts; }

void Drawing::Add(Visual& visual) {
    DrawState& state = State();
    if (visual.m_entry >= 0)
        return;
    if (state.free.empty()) {
        state.free.push_back(int(state.entries.size()));
        state.entries.emplace_back();
    }
    visual.m_entry = state.free.back();
    state.free.pop_back();
    state.entries[size_t(visual.m_entry)] = {.visual = &visual};
    SceneLists::OrderChanged();
}

void Drawing::Remove(Visual& visual) {
    if (visual.m_entry < 0)
        return;
    State().entries[size_t(visual.m_entry)] = {};
    State().free.push_back(visual.m_entry);
    visual.m_entry = -1;
    SceneLists::OrderChanged();
}

void Drawing::Repaint(Visual& visual) { State().entries[size_t(visual.m_entry)].changed = true; }

static uint64_t GroupKey(Layer layer, int order, float z) {
    // Larger depths are further away. The bits of a float order like whole numbers once the sign is folded in.
    uint32_t bits = std::bit_cast<uint32_t>(-z + 0.f);
    bits = bits & 0x80000000 ? ~bits : bits | 0x80000000;
    return uint64_t(layer) << 60 | uint64_t(uint32_t(order + (1 << 23)) & 0xFFFFFF) << 32 | bits;
}

struct TreeWalk {
    uint32_t tree = 0;

    struct Group {
        bool set = false;
        bool canvas = false;
        uint64_t key = 0;
        uint32_t tree = 0;
    };

    void Visit(Object& object, Group group, Object* mask) {
        if (!object.Shown())
            return;
        ++tree;
        for (const auto& component : object.Components()) {
            if (!component->Running())
                continue;
            if (auto* canvas = dynamic_cast<Canvas*>(component.get()))
                group = {true, true, GroupKey(canvas->GetLayer(), canvas->Order(), object.WorldZ()), tree};
            else if (auto* sorting = dynamic_cast<SortingGroup*>(component.get()))
                group = {true, false, GroupKey(sorting->GetLayer(), sorting->Order(), object.WorldZ()), tree};
            else if (dynamic_cast<Mask*>(component.get()))
                mask = &object;
            else if (component->IsLook())
                Take(static_cast<Visual&>(*component), object, group, mask);
        }
        for (Object* child : object.Children())
            Visit(*child, group, mask);
    }

    void Take(Visual& visual, Object& object, const Group& group, Object* mask);
};

void TreeWalk::Take(Visual& visual, Object& object, const Group& group, Object* mask) {
    int number = visual.m_entry;
    if (number < 0)
        return;
    Drawing::Entry& entry = State().entries[size_t(number)];
    entry.mask = mask;
    if (!group.set)
        entry.key = {GroupKey(visual.GetLayer(), visual.Order(), object.WorldZ()), tree, 0, tree};
    else
        entry.key = {group.key, group.tree, group.canvas ? 0 : uint32_t(visual.Order() + (1 << 23)), tree};
    State().order.push_back(number);
}

void Drawing::Settle() {
    DrawState& state = State();
    if (state.sorted == SceneLists::Order())
        return;
    state.sorted = SceneLists::Order();
    state.order.clear();
    TreeWalk().Visit(Scene::Root(), {}, nullptr);
    std::stable_sort(state.order.begin(), state.order.end(), [&](int a, int b) {
        return state.entries[size_t(a)].key < state.entries[size_t(b)].key;
    });
}

// Brightness that a look adds at this moment, from 0 to 1.
static float Glow(Look look) {
    switch (look) {
        case Look::Glow: return 0.35f;
        case Look::Blink: return 0.25f + 0.25f * std::sin(float(Clock::Time()) * 7);
        case Look::Sheen: return std::max(0.f, 0.6f - std::abs(std::fmod(float(Clock::Time()), 2.4f) - 0.6f) * 2);
        default: return 0;
    }
}

static bool Moves(Look look) { return look == Look::Blink || look == Look::Sheen; }

void Drawing::Paint(Entry& entry) {
    Visual& visual = *entry.visual;
    entry.changed = false;
    entry.quads.clear();
    Painter painter(entry.quads);
    painter.tint = visual.m_tint;
    if (visual.m_look == Look::SeeThrough)
        painter.tint = painter.tint.WithAlpha(painter.tint.a / 255.f * 0.5f);
    if (visual.m_look == Look::Grey)
        painter.shade = Shade::Grey;
    Guard(visual.Owner().Name(), [&] { visual.Paint(painter); });
    if (visual.m_flatPart > 0) {
        painter.shade = Shade::White;
        painter.tint = visual.m_flat.WithAlpha(visual.m_flatPart * visual.m_tint.a / 255.f);
        Guard(visual.Owner().Name(), [&] { visual.Paint(painter); });
        painter.shade = Shade::None;
    }
    if (float glow = Glow(visual.m_look); glow > 0) {
        painter.tint = Color(255, 255, 255).WithAlpha(glow);
        painter.blend = Blend::Add;
        Guard(visual.Owner().Name(), [&] { visual.Paint(painter); });
    }
    entry.moves = 0;
    ++State().counts.painted;
}

static void PlaceInWorld(Drawing::Entry& entry, const Object& object) {
    const Affine& world = object.World();
    entry.places.resize(entry.quads.size() * 4);
    entry.alpha = object.WorldAlpha();
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (size_t i = 0; i < entry.places.size(); ++i) {
        Vec2 place = entry.places[i] = world * entry.quads[i / 4].places[i % 4];
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    entry.bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
}

static Rect WorldBox(const Object& object) {
    Vec3 corners[4];
    object.Corners(corners);
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

static Rect Overlap(const Rect& a, const Rect& b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}

// What the masks above an object leave of the view.
static Rect MaskBox(const Object* mask, Rect shown) {
    for (; mask; mask = mask->Parent())
        if (mask->Get<Mask>())
            shown = Overlap(shown, WorldBox(*mask));
    return shown;
}

// Gathers quads of one texture, blend and mask, and draws them in one call.
class Batch {
public:
    Batch(DrawState& state, const Rect& shown)
        : m_state(state), m_shown(shown), m_scale(Window::Size().x / shown.w, Window::Size().y / shown.h) {}

    void SetMask(const Object* mask) {
        if (mask == m_mask)
            return;
        Flush();
        m_mask = mask;
        if (!mask) {
            SDL_RenderSetClipRect(WindowRenderer(), nullptr);
            m_box = m_shown;
            return;
        }
        m_box = MaskBox(mask, m_shown);
        Vec2 low = ToScreen({m_box.x, m_box.y + m_box.h}), high = ToScreen({m_box.x + m_box.w, m_box.y});
        SDL_Rect clip{int(std::lround(low.x)), int(std::lround(low.y)), int(std::lround(high.x - low.x)), int(std::lround(high.y - low.y))};
        SDL_RenderSetClipRect(WindowRenderer(), &clip);
    }
    const Rect& Box() const { return m_box; }

    void Add(const PaintedQuad& quad, const Vec2* places, float alpha) {
        if (quad.texture != m_texture || quad.blend != m_blend) {
            Flush();
            m_texture = quad.texture;
            m_blend = quad.blend;
        }
        int first = int(m_state.vertices.size());
        for (int i = 0; i < 4; ++i) {
            Vec2 screen = ToScreen(places[i]);
            Color color = quad.colors[i];
            m_state.vertices.push_back({{screen.x, screen.y},
                                        {color.r, color.g, color.b, uint8_t(color.a * alpha + 0.5f)},
                                        {quad.uvs[i].x, quad.uvs[i].y}});
        }
        for (int corner : {0, 1, 2, 0, 2, 3})
            m_state.indices.push_back(first + corner);
        ++m_state.counts.quads;
    }

    void Flush() {
        if (m_state.vertices.empty())
            return;
        SDL_Renderer* renderer = WindowRenderer();
        SDL_Texture* texture = Textures::Get(m_texture);
        SDL_BlendMode blend = m_blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
        if (texture)
            SDL_SetTextureBlendMode(texture, blend);
        SDL_SetRenderDrawBlendMode(renderer, blend);
        SDL_RenderGeometry(renderer, texture, m_state.vertices.data(), int(m_state.vertices.size()), m_state.indices.data(),
                           int(m_state.indices.size()));
        m_state.vertices.clear();
        m_state.indices.clear();
        ++m_state.counts.calls;
    }

private:
    // The screen counts downwards from its upper edge.
    Vec2 ToScreen(Vec2 world) const {
        return {(world.x - m_shown.x) * m_scale.x, (m_shown.y + m_shown.h - world.y) * m_scale.y};
    }

    DrawState& m_state;
    Rect m_shown;
    Rect m_box = m_shown;
    Vec2 m_scale;
    const Object* m_mask = nullptr;
    int m_texture = -1;
    Blend m_blend = Blend::Normal;
};

// Paints and places what has changed, and tells whether anything of it can be seen.
bool Drawing::Prepare(Entry& entry) {
    if (!entry.visual)
        return false;
    ++State().counts.visuals;
    if (entry.changed || Moves(entry.visual->m_look))
        Paint(entry);
    const Object& object = entry.visual->Owner();
    if (uint32_t moves = object.Moves(); moves != entry.moves) {
        entry.moves = moves;
        PlaceInWorld(entry, object);
    }
    return !entry.quads.empty() && entry.alpha > 0;
}

static void DrawQuads(Batch& batch, const Drawing::Entry& entry, bool onGround) {
    batch.SetMask(entry.mask);
    if (!entry.bounds.Touches(batch.Box()))
        return;
    for (size_t quad = 0; quad < entry.quads.size(); ++quad)
        if (entry.quads[quad].onGround == onGround)
            batch.Add(entry.quads[quad], &entry.places[quad * 4], entry.alpha);
}

void Drawing::Draw(Color background) {
    DrawState& state = State();
    state.counts = {};
    Settle();
    SDL_SetRenderDrawColor(WindowRenderer(), background.r, background.g, background.b, 255);
    SDL_RenderClear(WindowRenderer());
    Batch batch(state, View::ShownNow());
    std::vector<Entry*>& layer = state.layer;
    for (size_t i = 0; i < state.order.size();) {
        uint64_t number = state.entries[size_t(state.order[i])].key.group >> 60;
        layer.clear();
        for (; i < state.order.size(); ++i) {
            Entry& entry = state.entries[size_t(state.order[i])];
            if (entry.visual && entry.key.group >> 60 != number)
                break;
            if (Prepare(entry))
                layer.push_back(&entry);
        }
        for (bool onGround : {true, false})
            for (const Entry* entry : layer)
                DrawQuads(batch, *entry, onGround);
    }
    batch.Flush();
    batch.SetMask(nullptr);
    // Nobody may present an unseen window: its commands mustn't pile up.
    SDL_RenderFlush(WindowRenderer());
}

Visual* Drawing::Topmost(Vec2 world, const std::function<bool(Visual&)>& accept) {
    Settle();
    DrawState& state = State();
    for (size_t i = state.order.size(); i-- > 0;) {
        Entry& entry = state.entries[size_t(state.order[i])];
        if (!entry.visual)
            continue;
        const Object& object = entry.visual->Owner();
        Vec2 scale = object.WorldScale();
        if (scale.x == 0 || scale.y == 0 || !object.Box().Holds(object.ToLocal(world)))
            continue;
        if (entry.mask && !MaskBox(entry.mask, {world.x - 1, world.y - 1, 2, 2}).Holds(world))
            continue;
        if (accept(*entry.visual))
            return entry.visual;
    }
    return nullptr;
}

bool Drawing::Above(const Visual& a, const Visual& b) {
    Settle();
    if (a.m_entry < 0 || b.m_entry < 0)
        return a.m_entry >= 0;
    return State().entries[size_t(b.m_entry)].key < State().entries[size_t(a.m_entry)].key;
}
