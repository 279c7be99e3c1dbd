/*
 * Keeps a numbered place for each added visual and works out in which order the shown ones are
 * drawn. Add and Remove only manage the places and report the change to SceneLists; the sorting
 * waits until Settled is next asked. Settled walks the tree below those top objects whose stamp
 * has changed, which also fills in the key, mask and picture of each place, then sorts these
 * branches and merges them all. Topmost and Above work on that settled list.
 */
#include "engine/draw/DrawOrder.h"

#include <algorithm>
#include <bit>
#include <iterator>
#include <ranges>
#include <utility>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneLists.h"
#include "engine/draw/OnePicture.h"
#include "engine/draw/View.h"

namespace {
using Found = std::vector<std::pair<DrawOrder::Key, int>>;  // sorted by their keys, which lie side by side

// What is shown below a top object
struct Branch {
    const Object* top;
    // The stamp that SceneLists had for top when found was last filled. While it stays the same,
    // found is used again without a walk.
    uint32_t sorted = 0;
    Found found;
};

struct OrderState {
    std::vector<DrawOrder::Place> places;
    std::vector<int> free, order;
    std::vector<Branch> branches;
    uint32_t sorted = 0;
};
}

static OrderState& State() {
    static auto* state = new OrderState;
    return *state;
}

int DrawOrder::Add(Visual& visual) {
    OrderState& state = State();
    // After this at least one number is free for back() below. Numbers that were given back are
    // used again, the last one first.
    if (state.free.empty()) {
        state.free.push_back(int(state.places.size()));
        state.places.emplace_back();
    }
    int number = state.free.back();
    state.free.pop_back();
    state.places[size_t(number)] = {.visual = &visual};
    SceneLists::OrderChanged(visual.Owner());
    return number;
}

void DrawOrder::Remove(int number) {
    Place& place = State().places[size_t(number)];
    // The owner is reached through the place, so this comes before the place is emptied.
    SceneLists::OrderChanged(place.visual->Owner());
    place = {};
    State().free.push_back(number);
}

const DrawOrder::Place& DrawOrder::Of(int number) { return State().places[size_t(number)]; }

static uint64_t GroupKey(Layer layer, int order, float z) {
    // Larger depths are further away. The bits of a float order like whole numbers once the sign is folded in.
    uint32_t bits = std::bit_cast<uint32_t>(-z + 0.f);
    // A depth of 1 gives 0x407FFFFF, 0 gives 0x80000000 and -1 gives 0xBF800000, so the furthest
    // has the smallest key and is drawn first.
    bits = bits & 0x80000000 ? ~bits : bits | 0x80000000;
    // The layer takes the top 4 bits, where Key::Layer reads it, the order 24 bits from bit 32,
    // the depth the rest. The offset keeps negative orders below positive ones: -1 becomes
    // 0x7FFFFF and 0 becomes 0x800000. Orders outside -8388608 to 8388607 would wrap round.
    return uint64_t(layer) << 60 | uint64_t(uint32_t(order + (1 << 23)) & 0xFFFFFF) << 32 | bits;
}

struct DrawOrder::Walk {
    Found& found;
    uint32_t tree = 0;

    struct Group {
        bool set = false;
        bool canvas = false;
        uint64_t key = 0;
        uint32_t tree = 0;
    };

    // Group, mask and whole are copies: what a component sets here holds for later looks of this
    // object and is handed to its children, but doesn't reach its siblings.
    void Visit(Object& object, Group group, Object* mask, OnePicture* whole) {
        if (!object.Shown())
            return;
        // Parents get a smaller number than their children, and earlier siblings a smaller one
        // than later ones, which settles ties between keys.
        ++tree;
        const Canvas* canvas = CanvasOf(object);  // its own look lies on it, whichever came first
        // A canvas within a canvas stays in the outer one's group unless it has an order of its
        // own.
        if (canvas && (!group.canvas || canvas->HasOwnOrder()))
            group = {true, true, GroupKey(canvas->GetLayer(), canvas->Order(), object.WorldZ()), tree};
        for (const auto& component : object.Components()) {
            if (!component->Running())
                continue;
            if (component->IsLook())
                Take(static_cast<Visual&>(*component), object, group, mask, whole);
            else if (!component->RulesDrawing())
                continue;
            else if (auto* sorting = dynamic_cast<SortingGroup*>(component.get()))
                group = {true, false, GroupKey(sorting->GetLayer(), sorting->Order(), object.WorldZ()), tree};
            else if (auto* picture = dynamic_cast<OnePicture*>(component.get()))
                whole = whole ? whole : picture;
            else if (component.get() != canvas)
                mask = &object;
        }
        for (Object* child : object.Children())
            Visit(*child, group, mask, whole);
    }

    static const Canvas* CanvasOf(const Object& object) {
        for (const auto& component : object.Components())
            if (component->RulesDrawing() && component->Running())
                if (auto* canvas = dynamic_cast<const Canvas*>(component.get()))
                    return canvas;
        return nullptr;
    }

    void Take(Visual& visual, Object& object, const Group& group, Object* mask, OnePicture* whole) {
        int number = visual.m_entry;
        if (number < 0)
            return;
        Place& place = State().places[size_t(number)];
        place.mask = mask;
        place.whole = whole;
        place.onCanvas = group.canvas;
        // Within a group the visual's own layer and depth don't count. In a sorting group its
        // order still does; on a canvas only the place in the tree decides.
        if (!group.set)
            place.key = {GroupKey(visual.GetLayer(), visual.Order(), object.WorldZ()), tree, 0, tree};
        else
            place.key = {group.key, group.tree, group.canvas ? 0 : uint32_t(visual.Order() + (1 << 23)), tree};
        found.emplace_back(place.key, number);
    }
};

const std::vector<int>& DrawOrder::Settled() {
    OrderState& state = State();
    if (state.sorted == SceneLists::Order())
        return state.order;
    state.sorted = SceneLists::Order();
    std::vector<Branch> before = std::exchange(state.branches, {});
    Found all;
    for (Object* top : Scene::Root().Children()) {
        auto same = std::ranges::find(before, top, &Branch::top);
        Branch& branch = state.branches.emplace_back(same == before.end() ? Branch{top} : std::move(*same));
        if (std::exchange(branch.sorted, SceneLists::OrderOf(*top)) != SceneLists::OrderOf(*top)) {
            branch.found.clear();
            Walk{branch.found}.Visit(*top, {}, nullptr, nullptr);
            // Two looks of one object have equal keys and must keep the order of their components,
            // so the sort has to be stable.
            std::ranges::stable_sort(branch.found, {}, &Found::value_type::first);
        }
        // Among those of one group, what is below an earlier top object is drawn first.
        const auto middle = all.insert(all.end(), branch.found.begin(), branch.found.end());
        // Tree numbers start anew in each branch, so only the groups can be compared between
        // branches.
        std::ranges::inplace_merge(all, middle, {}, [](const auto& one) { return one.first.group; });
    }
    state.order.clear();
    std::ranges::copy(all | std::views::values, std::back_inserter(state.order));
    return state.order;
}

static bool Holds(const DrawOrder::Place& place, Vec2 world) {
    const Object& object = place.visual->Owner();
    Vec2 scale = object.WorldScale();
    // At a scale of 0 there is no way back from the world to local places, so that is ruled out
    // first. The mask is asked about a box of 2 by 2 around the point: for (10, 5) it reaches from
    // (9, 4) to (11, 6).
    return scale.x != 0 && scale.y != 0 && object.Box().Holds(object.ToLocal(world)) &&
           (!place.mask || Mask::Leave(place.mask, {world.x - 1, world.y - 1, 2, 2}).Holds(world));
}

Visual* DrawOrder::Topmost(Vec2 world, const std::function<bool(Visual&)>& accept) {
    const std::vector<int>& order = Settled();
    for (size_t i = order.size(); i-- > 0;) {
        const Place& place = Of(order[i]);
        // What accept hides on the way leaves a place without a visual, which is passed over.
        if (place.visual && place.visual->StopsTouch() && Holds(place, world) && accept(*place.visual))
            return place.visual;
    }
    return nullptr;
}

bool DrawOrder::Above(const Visual& a, const Visual& b) {
    const std::vector<int>& order = Settled();
    if (a.m_entry < 0 || b.m_entry < 0)
        return a.m_entry >= 0;
    // The numbers themselves say nothing about the order, so both are looked up in the list.
    return std::ranges::find(order, int(b.m_entry)) < std::ranges::find(order, int(a.m_entry));
}
