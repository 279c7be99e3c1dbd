/*
 * Holds the tree of objects under one root, keeps lists of them by name and component class, and
 * runs the steps of a frame over them. Objects report their changes through SceneLists, which
 * fills one shared state; the name and class searches read it and pick what is shown. The frame
 * steps use up the same lists. Load only notes a wish: RunRemovals, the last step, ends what is
 * leaving, frees retired components and then swaps the scene.
 */
#include "engine/core/Scene.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/core/SceneLists.h"

namespace {
struct SceneState {
    std::string name;
    std::string next;
    bool loading = false;
    std::function<void(const std::string&)> builder;
    // These lists and the ones by class hold bare pointers, so whatever is entered must also be
    // reported as gone before it ends.
    std::unordered_map<std::string, std::vector<Object*>> names;
    std::unordered_map<const Type*, size_t> kinds;              // the numbers of component classes
    std::vector<std::vector<Component*>> componentsOf;          // by these numbers, hidden ones too
    std::unordered_map<const Object*, uint32_t> orders;         // of top objects: changes with what is drawn of them
    std::vector<Ref<Component>> fresh;  // wait for their first frame
    std::vector<Ref<Component>> updating;
    std::vector<Ref<Component>> updatingLate;
    std::vector<Ref<Object>> leaving;
    std::vector<std::unique_ptr<Component>> retired;
};
}

// Outlives every object, also those that end at the program's end.
static SceneState& State() {
    static auto* state = new SceneState;
    return *state;
}

Object& Scene::Root() {
    static Object* root = [] {
        auto* object = new Object("");
        object->m_shown = true;
        return object;
    }();
    return *root;
}

const std::string& Scene::Name() { return State().name; }

void Scene::SetBuilder(std::function<void(const std::string&)> builder) { State().builder = std::move(builder); }

// Nothing changes until RunRemovals. A second call before then replaces the name.
void Scene::Load(std::string name) {
    State().next = std::move(name);
    State().loading = true;
}

bool Scene::Loading() { return State().loading; }

void Scene::Keep(Object& object) {
    // RunRemovals looks for this mark on the root's own children only.
    object.m_keep = true;
    object.SetParent(nullptr);
}

// The last to come are mostly the first to go.
template <class Part>
static void Enlist(std::vector<Part*>& list, Part& part, bool exists) {
    // The part must be in the list when it is taken out. The base of a reverse iterator lies one
    // past its element, hence the step: in [a, b, c] the search for c gives a base at the end, and
    // one step further it is c itself.
    if (exists)
        list.push_back(&part);
    else
        list.erase(std::next(std::find(list.rbegin(), list.rend(), &part)).base());
}

void SceneLists::Named(Object& object, bool exists) {
    // The entry is found by the name the object has now, so a rename has to take it out before the
    // change and enter it after.
    auto same = State().names.try_emplace(object.Name()).first;
    Enlist(same->second, object, exists);
    if (same->second.empty())
        State().names.erase(same);
}

void SceneLists::Typed(Component& component, bool exists) {
    auto& all = State().componentsOf;
    // A class seen for the first time gets the next free number, which equals the size, and then
    // its list. Numbers are never given back, so what a search remembers by number stays true.
    const size_t kind = State().kinds.try_emplace(component.m_type, all.size()).first->second;
    if (kind == all.size())
        all.emplace_back();
    Enlist(all[kind], component, exists);
}

// What comes first in the tree has the lesser one.
static std::vector<int> PlaceOf(const Object* object) {
    std::vector<int> place;
    for (; object; object = object->Parent())
        place.push_back(object->SiblingIndex());
    std::ranges::reverse(place);
    return place;
}

// Only the destroyed object itself need be marked; what is below it counts as leaving too.
static bool Leaving(const Object* object) {
    for (; object; object = object->Parent())
        if (object->Dying())
            return true;
    return false;
}

// "/a/b" is walked from the root. "a/b" first looks for a shown "a" anywhere and walks on from
// there. A plain name comes from the list, which is in order of arrival, so the places in the tree
// decide which one is first.
static Object* FindShown(std::string_view name) {
    if (name.starts_with('/')) {
        auto found = Scene::Root().Find(name.substr(1));
        return found && found->Shown() ? found.Get() : nullptr;
    }
    if (size_t slash = name.find('/'); slash != std::string_view::npos) {
        Object* top = FindShown(name.substr(0, slash));
        auto found = top ? top->Find(name.substr(slash + 1)) : nullptr;
        return found && found->Shown() ? found.Get() : nullptr;
    }
    auto same = State().names.find(std::string(name));
    if (same == State().names.end())
        return nullptr;
    Object* first = nullptr;
    for (Object* object : same->second)
        if (object->Shown() && !Leaving(object) && (!first || PlaceOf(object) < PlaceOf(first)))
            first = object;
    return first;
}

Sought<Object> Scene::Find(std::string_view name) { return {FindShown(name), Root(), name}; }

std::vector<Component*> Scene::FindAll(Wanted& wanted) {
    const auto& all = State().componentsOf;
    // Classes may have been numbered since the last search of this kind.
    wanted.known.resize(all.size());
    std::vector<std::pair<std::vector<int>, Component*>> found;
    for (size_t kind = 0; kind < all.size(); ++kind) {
        // Unset means not asked yet. One component answers for its whole class, so a class with an
        // empty list stays unset until a later search finds a member.
        std::optional<bool>& fits = wanted.known[kind];
        if (!fits && !all[kind].empty())
            fits = wanted.fits(*all[kind].front());
        if (!fits.value_or(false))
            continue;
        for (Component* component : all[kind])
            if (component->Owner().Shown() && !Leaving(&component->Owner()))
                found.emplace_back(PlaceOf(&component->Owner()), component);
    }
    std::ranges::sort(found);
    std::vector<Component*> components;
    for (const auto& [place, component] : found)
        components.push_back(component);
    return components;
}

// Goes depth first, each child before what is below it. A hidden child hides its whole branch, and
// the starting object itself isn't tested.
Object* Scene::FindTagged(std::string_view tag, const Object& under) {
    for (Object* child : under.Children()) {
        if (!child->Shown())
            continue;
        if (child->tag == tag)
            return child;
        if (Object* found = FindTagged(tag, *child))
            return found;
    }
    return nullptr;
}

void SceneLists::Running(Component& component, bool running) {
    const Type* type = component.m_type;
    // Hiding and showing before the first frame enters a component twice; RunFirstFrames skips the
    // second entry by m_started.
    if (running && !component.m_started)
        State().fresh.emplace_back(&component);
    for (auto [wanted, list] : {std::pair(type->updates, &State().updating),
                                std::pair(type->lateUpdates, &State().updatingLate)}) {
        if (!wanted)
            continue;
        if (running)
            list->emplace_back(&component);
        else if (auto at = std::find(list->begin(), list->end(), &component); at != list->end())
            *at = nullptr;  // the list may be being walked
    }
}

void SceneLists::OrderChanged(const Object& object) {
    const Object* top = &object;
    while (const Object* parent = top->Parent())
        top = parent;
    if (top->IsUnder(Scene::Root()))  // what is still being built is shown later
        State().orders[top] = ++s_order;
}

// Gives 0 for a top object without a change so far; the numbers handed out begin at 2.
uint32_t SceneLists::OrderOf(const Object& top) { return State().orders[&top]; }

void SceneLists::Leaving(Object& object) { State().leaving.emplace_back(&object); }

void SceneLists::Retire(std::unique_ptr<Component> component) { State().retired.push_back(std::move(component)); }

// What a first-frame step creates gets its own in the same frame. The bound ends objects that create one another.
void Scene::RunFirstFrames() {
    auto& fresh = State().fresh;
    for (int round = 0; round < 100 && !fresh.empty(); ++round) {
        // The list is taken out whole, so what the steps add lands in an empty one and gets the
        // next round. Whatever is left after 100 rounds waits for the next call.
        for (Component* component : std::exchange(fresh, {})) {
            if (!component || component->m_started || !component->m_running)
                continue;
            // Set before the step, so that a component that hides and shows itself within it isn't
            // entered again.
            component->m_started = true;
            Guard(component->Owner().Name(), [&] { component->OnFirstFrame(); });
        }
    }
}

static void RunAll(std::vector<Ref<Component>>& list, void (Component::*step)()) {
    // Steps may add to the list, which can move its storage, hence the index. The count is fixed
    // first, so newcomers wait for the next run. Those that stop are only set to none and swept
    // out below.
    for (size_t i = 0, count = list.size(); i < count; ++i)
        if (Component* component = list[i])
            Guard(component->Owner().Name(), [&] { (component->*step)(); });
    std::erase_if(list, [](const Ref<Component>& component) { return !component; });
}

void Scene::RunUpdates() { RunAll(State().updating, &Component::OnUpdate); }

void Scene::RunLateUpdates() { RunAll(State().updatingLate, &Component::OnLateUpdate); }

void Scene::RunRemovals() {
    auto end = [](Object& object) {
        // Its hide steps run while it can still be reached through its handles, then its destroy steps.
        std::vector<Ref<Component>> components, shown;
        // Handles, because a hide or destroy step may end another component of the list.
        object.AllComponents(components);
        object.MarkShown(false, shown);
        Object::RunHidden(components);
        for (Component* component : components)
            if (component && component->m_created)
                Guard(object.Name(), [&] { component->OnDestroy(); });
        if (object.m_parent)
            std::erase(object.m_parent->m_leaving, &object);
        // The key is an address, and a later object may get the same one.
        State().orders.erase(&object);
        delete &object;
    };
    // A destroy step may destroy more.
    while (!State().leaving.empty())
        for (Object* object : std::exchange(State().leaving, {}))
            if (object)
                end(*object);
    State().retired.clear();

    if (!State().loading)
        return;
    // Cleared before anything is destroyed, so that a Load called from here on counts as a new
    // wish.
    State().loading = false;
    State().name = std::exchange(State().next, "");
    // A copy, as Destroy may change the children while they are walked.
    auto old = Root().Children();
    for (Object* object : old)
        if (!object->m_keep)
            object->Destroy();
    // A Load made during the Destroy calls is put aside. Otherwise the nested call would start
    // that switch before this scene is built.
    bool wanted = std::exchange(State().loading, false);
    RunRemovals();
    State().loading = wanted;
    if (State().builder)
        Guard("scene " + State().name, [] { State().builder(State().name); });
}

void Scene::Clear() {
    for (Object* object : std::vector<Object*>(Root().Children()))
        object->Destroy();
    // Drops a waiting Load, or RunRemovals would go on to build that scene.
    State().loading = false;
    RunRemovals();
    Tasks::StopOf(Root());
    State().name.clear();
    State().fresh.clear();
}
