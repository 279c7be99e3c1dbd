/*
 * Keeps the tree of objects: builds it, shows and hides it, copies it, carries messages through it
 * and works out where things lie. Attaching, moving or switching an object ends in RefreshShown,
 * which first marks the whole affected subtree and only then runs the components' steps through
 * RunShown or RunHidden. Those steps may change the tree, so callbacks go over lists of Refs
 * gathered beforehand. World places are cached: setters call MarkMoved, and Refresh recomputes on
 * the next read. Destroy only moves an object to its parent's leaving list; deletion comes later.
 */
#include "engine/core/Object.h"

#include <typeinfo>

#include "engine/core/Clock.h"
#include "engine/core/InPlace.h"
#include "engine/core/Log.h"
#include "engine/core/MissingChild.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneLists.h"

// The object whose component is being made: the component's fields may look for its children already.
static Object* s_making = nullptr;

namespace {
class Making {
public:
    // Remembers the outer object, since a component's constructor may add components to another
    // one. The destructor puts it back even when that constructor throws.
    explicit Making(Object& object) : m_outer(std::exchange(s_making, &object)) {}
    ~Making() { s_making = m_outer; }

private:
    Object* m_outer;
};
}

Component::Component() : m_owner(s_making) {
    if (!m_owner)
        throw std::logic_error("a component is made by its object: Object::Add");
}

// The owner comes from s_making, not from the other component, so a copy belongs to the object it
// is being made for.
Component::Component(const Component& other) : Component() { m_enabled = other.m_enabled; }

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled)
        return;
    // On an object that isn't shown only the flag changes; RunShown reads it once the object
    // appears.
    m_enabled = enabled;
    if (!m_owner->Shown())
        return;
    if (enabled)
        Object::RunShown({Ref<Component>(this)});
    else
        Object::RunHidden({Ref<Component>(this)});
}

TaskRef Component::Start(Task task) { return Tasks::Start(m_owner, std::move(task), this); }

// Goes by the owning object, unlike Remove, which stops tasks by component.
void Component::StopTasks() { Tasks::StopOf(*m_owner); }

Object::Object(std::string name) : m_name(std::move(name)) { SceneLists::Named(*this, true); }

Object::~Object() {
    Tasks::StopOf(*this);
    // Each child leaves the list before it is deleted, so the list holds no dangling pointer while
    // destructors run.
    while (!m_children.empty()) {
        Object* child = m_children.back();
        m_children.pop_back();
        delete child;
    }
    while (!m_leaving.empty()) {
        Object* child = m_leaving.back();
        m_leaving.pop_back();
        delete child;
    }
    // Later components may hold on to earlier ones.
    while (!m_components.empty()) {
        // The lists are told while the component still exists.
        SceneLists::Typed(*m_components.back(), false);
        m_components.pop_back();
    }
    SceneLists::Named(*this, false);
}

Object* Object::Create(std::string name, Object* parent) { return Attach(Detached(std::move(name)), parent); }

std::unique_ptr<Object> Object::Detached(std::string name) {
    return std::unique_ptr<Object>(new Object(std::move(name)));
}

Object* Object::Attach(std::unique_ptr<Object> object, Object* parent) {
    // Ownership passes from the unique_ptr to the parent's child list, whose entries the parent's
    // destructor deletes. The object must have its parent before RefreshShown, which reads the
    // parent's state.
    Object* attached = object.release();
    Object* under = parent ? parent : &Scene::Root();
    attached->PutIn(under, under->m_children.size());
    attached->RefreshShown();
    return attached;
}

void Object::SetName(std::string name) {
    // Taken off the list while m_name still holds the old name, and entered again under the new
    // one.
    SceneLists::Named(*this, false);
    m_name = std::move(name);
    SceneLists::Named(*this, true);
}

std::string Object::Path() const {
    // The root is left out: "btn" under "view" under the root gives "/view/btn".
    return (m_parent && m_parent != &Scene::Root() ? m_parent->Path() : "") + "/" + m_name;
}

// Tree

Object* Object::Parent() const { return m_parent == &Scene::Root() ? nullptr : m_parent; }

Sought<Object> Object::ChildAt(int index) const {
    if (index >= 0 && index < ChildCount())
        return {m_children[size_t(index)], *this};
    return {nullptr, *this, "child " + std::to_string(index)};
}

int Object::SiblingIndex() const {
    if (!m_parent || m_dying)
        return 0;
    const auto& siblings = m_parent->m_children;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    // A dying object still has m_parent but is no longer among its children, so the erase below
    // would be handed end().
    if (!m_parent || m_dying)
        return;
    auto& siblings = m_parent->m_children;
    siblings.erase(std::find(siblings.begin(), siblings.end(), this));
    // Clamped after the erase: of four siblings three are left, so SetLast's huge index becomes 3,
    // the end.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
    SceneLists::OrderChanged(*this);
    m_parent->Tell(&Component::OnChildren);
}

void Object::TakeOut() {
    if (!m_parent)
        return;
    auto& siblings = m_parent->m_children;
    // Most objects leave in the reverse order of their coming.
    auto at = std::find(siblings.rbegin(), siblings.rend(), this);
    // A reverse iterator's base() lies one past its element, hence the step before converting.
    if (at != siblings.rend())
        siblings.erase(std::next(at).base());
    SceneLists::OrderChanged(*this);
    // m_parent is cleared before the parent's components hear of it, so they already see this
    // object without a parent.
    std::exchange(m_parent, nullptr)->Tell(&Component::OnChildren);
}

// Expects an object that is in no child list, and an index from 0 to the number of children.
// Whether it is shown is left to the caller, who calls RefreshShown afterwards.
void Object::PutIn(Object* parent, size_t at) {
    m_parent = parent;
    parent->m_children.insert(parent->m_children.begin() + ptrdiff_t(at), this);
    MarkMoved();
    SceneLists::OrderChanged(*this);
    parent->Tell(&Component::OnChildren);
}

void Object::Tell(void (Component::*step)()) const {
    // Goes by index and reads the size anew each time, because a step may add components and move
    // the vector's storage. Hidden and disabled components are told as well.
    for (size_t i = 0; i < m_components.size(); ++i)
        Guard(m_name, [&] { (m_components[i].get()->*step)(); });
}

void Object::SetParent(Object* parent, bool keepWorld) {
    Object* under = parent ? parent : &Scene::Root();
    // Going under itself or one of its own descendants would close a loop in the tree.
    if (m_dying || under == m_parent || under == this || under->IsUnder(*this))
        return;
    // Measured before TakeOut, while the old parent still counts.
    Affine world = World();
    float z = WorldZ();
    TakeOut();
    PutIn(under, under->m_children.size());
    if (keepWorld) {
        Affine local = under->World().Inverse() * world;
        // A mirrored picture has a negative determinant; the mirror stays in the scale's x.
        float mirror = local.a * local.d - local.b * local.c < 0 ? -1.f : 1.f;
        Vec2 scale = local.Scale();
        SetLocalPosition({local.x, local.y, z - under->WorldZ()});
        SetLocalScale({scale.x * mirror, scale.y, m_scale.z});
        // With a local scale of (-2, 3) and no turn, Scale() gives (2, 3) and the mirror is -1:
        // scale x becomes -2 again and the angle stays 0. A shear can't be kept, as turn and scale
        // have no room for it.
        SetLocalRotation(std::atan2(local.b * mirror, local.a * mirror) * 57.29577951f);
    }
    // Comes after the placing, so components that are now shown find the object where it belongs.
    // Between two shown parents nothing is hidden or shown again.
    RefreshShown();
}

bool Object::IsUnder(const Object& ancestor) const {
    for (const Object* at = m_parent; at; at = at->m_parent)
        if (at == &ancestor)
            return true;
    return false;
}

static Object* Below(const Object& object, std::string_view path) {
    if (path.empty())
        return const_cast<Object*>(&object);
    size_t end = path.find('/');
    std::string_view first = path.substr(0, end);
    std::string_view rest = end == std::string_view::npos ? "" : path.substr(end + 1);
    // A dead end doesn't stop the search: if the first "view" has no "btn", a later sibling named
    // "view" is tried for "view/btn".
    for (Object* child : object.Children())
        if (child->Name() == first)
            if (Object* found = Below(*child, rest))
                return found;
    return nullptr;
}

Sought<Object> Object::Find(std::string_view path) const {
    Object* found = Below(*this, path);
    // Reported only while one of this object's components is being constructed; at other times an
    // empty result is the caller's affair.
    if (!found && s_making == this)
        MissingChild::Tell(std::string(path));
    return {found, *this, path};
}

void ThrowMissing(const Object* where, const char* path, const std::type_info& wanted, bool ended) {
    std::string part;
    // A wanted Object adds no type to the text: '/view has no "btn"'. For a component its
    // registered name goes in between, or the compiler's name if it has none.
    if (wanted != typeid(Object)) {
        const Type* type = Type::Of(wanted);
        part = type ? type->name : wanted.name();
    }
    if (!where)
        throw part.empty() ? GoneError() : GoneError("used a " + part + " that is missing or gone");
    std::string missing = where == &Scene::Root() ? "the scene has no" : where->Path() + " has no";
    if (!part.empty())
        missing += " " + part;
    if (*path)
        missing += std::string(" \"") + path + "\"";
    throw GoneError(missing + (ended ? " any more" : ""));
}

// Components

Component* Object::Add(const Type& type) {
    if (!type.make)
        return nullptr;
    std::unique_ptr<Component> component;
    {
        // This scope ends before Take, which may run OnCreate: searches made there no longer count
        // as made during construction.
        Making making(*this);
        component = type.make();
    }
    return Take(std::move(component), &type);
}

Component* Object::Take(std::unique_ptr<Component> component, const Type* type) {
    component->m_type = type;
    m_components.push_back(std::move(component));
    Component* added = m_components.back().get();
    SceneLists::Typed(*added, true);
    // On a hidden object the creation step waits until RunShown comes by.
    if (m_shown)
        RunShown({Ref<Component>(added)});
    return added;
}

void Object::Remove(Component& component) {
    auto at = std::find_if(m_components.begin(), m_components.end(), [&](auto& c) { return c.get() == &component; });
    if (at == m_components.end())
        return;
    RunHidden({Ref<Component>(&component)});
    // OnDestroy answers OnCreate: a component that was never shown gets neither.
    if (component.m_created)
        Guard(m_name, [&] { component.OnDestroy(); });
    Tasks::StopOf(component);
    SceneLists::Typed(component, false);
    // Ownership moves to SceneLists, so the erase below only drops the emptied slot.
    SceneLists::Retire(std::move(*at));
    m_components.erase(at);
}

// Life

void Object::SetActive(bool active) {
    if (m_active == active)
        return;
    m_active = active;
    RefreshShown();
    // The parent's components hear of the switch even when the parent is hidden and nothing has
    // changed on screen.
    if (m_parent && !m_dying)
        m_parent->Tell(&Component::OnChildren);
}

void Object::RefreshShown() {
    // Without a parent this is false, so a detached tree can be built without any creation step
    // running.
    bool shown = m_active && m_parent && m_parent->m_shown;
    if (shown == m_shown)
        return;
    std::vector<Ref<Component>> components;
    MarkShown(shown, components);
    SceneLists::OrderChanged(*this);
    if (shown)
        RunShown(components);
    else
        RunHidden(components);
}

void Object::MarkShown(bool shown, std::vector<Ref<Component>>& components) {
    m_shown = shown;
    if (shown)
        m_shownSince = Clock::Time();
    for (const auto& component : m_components)
        components.emplace_back(component.get());
    // Inactive children keep their whole subtree out. A parent's components are gathered before
    // its children's, and that is the order in which they are shown.
    for (Object* child : m_children)
        if (child->m_active && child->m_shown != shown)
            child->MarkShown(shown, components);
}

// Those of hidden and of leaving children too.
void Object::AllComponents(std::vector<Ref<Component>>& components) const {
    for (const auto& component : m_components)
        components.emplace_back(component.get());
    for (Object* child : m_children)
        child->AllComponents(components);
    for (Object* child : m_leaving)
        child->AllComponents(components);
}

// First every creation step, then every enable step: in both, an earlier one may hide or destroy what comes later.
void Object::RunShown(const std::vector<Ref<Component>>& components) {
    for (Component* component : components) {
        // Asked again for each one, since an earlier OnCreate may have destroyed the component or
        // hidden its object.
        if (!component || component->m_created || !component->m_owner->m_shown)
            continue;
        // Set before the call, so an OnCreate that hides and shows its object isn't run twice, nor
        // one that throws tried again.
        component->m_created = true;
        Guard(component->m_owner->m_name, [&] { component->OnCreate(); });
    }
    for (Component* component : components)
        if (component && component->m_owner->m_shown && component->m_enabled)
            SetRunning(*component, true);
}

void Object::RunHidden(const std::vector<Ref<Component>>& components) {
    for (Component* component : components)
        if (component)
            SetRunning(*component, false);
    // Disabling a component also leads here, with its object still shown: the object's tasks then
    // go on. The same holds if an OnHide has shown the object again.
    for (Component* component : components)
        if (component && !component->m_owner->m_shown)
            Tasks::StopOf(*component->m_owner);
}

void Object::SetRunning(Component& component, bool running) {
    if (component.m_running == running)
        return;
    // Set before the callback, so that a nested call sees the new state. Together with the test
    // above, this keeps OnShow and OnHide alternating.
    component.m_running = running;
    SceneLists::Running(component, running);
    Guard(component.m_owner->m_name, [&] { running ? component.OnShow() : component.OnHide(); });
}

void Object::Destroy() {
    // The root and detached objects have no parent and are left alone, and a second call does
    // nothing.
    if (m_dying || !m_parent)
        return;
    m_dying = true;
    Object* parent = m_parent;
    TakeOut();
    // Its own code runs on until the frame's end, and may still ask where it is.
    m_parent = parent;
    // From here the parent holds it in m_leaving; should the parent be deleted first, its
    // destructor deletes this one too.
    parent->m_leaving.push_back(this);
    SceneLists::Leaving(*this);
}

void Object::Destroy(float afterSeconds) {
    Ref<Object> self = this;
    // The scene waits: an object's own tasks end when it is hidden.
    Tasks::Start(&Scene::Root(), [](Ref<Object> object, float seconds) -> Task {
        // Object and seconds are parameters because those are kept in the coroutine's frame;
        // captures would be gone with the lambda while the task still waits.
        co_await Seconds(seconds);
        if (object)
            object->Destroy();
    }(self, afterSeconds));
}

void Object::DestroyChildren() {
    // Ends because Destroy takes the child out of m_children at once.
    while (!m_children.empty())
        m_children.back()->Destroy();
}

std::unique_ptr<Object> Object::CopyTree(CopyingTree& copying, bool lookOnly) const {
    auto copy = Detached(m_name);
    copying.Pair(*this, *copy);
    copy->tag = tag;
    copy->m_position = m_position;
    copy->m_scale = m_scale;
    copy->m_rotation = m_rotation;
    copy->m_size = m_size;
    copy->m_pivot = m_pivot;
    copy->m_anchorMin = m_anchorMin;
    copy->m_anchorMax = m_anchorMax;
    copy->m_alpha = m_alpha;
    copy->m_active = m_active;
    // Children come before components, so a component being copied can already look for its
    // children. The copy is detached, so attaching to it runs no creation step.
    for (Object* child : m_children)
        Attach(child->CopyTree(copying, lookOnly), copy.get());
    for (const auto& component : m_components) {
        const Type* type = component->m_type;
        // A component whose type can't be copied is left out, as is one that isn't part of the
        // look when only that is wanted.
        if (!type || !type->copy || (lookOnly && !component->IsLook()))
            continue;
        std::unique_ptr<Component> twin;
        {
            Making making(*copy);
            twin = type->copy(*component);
        }
        copying.Pair(*component, *twin);
        copy->Take(std::move(twin), type);
    }
    return copy;
}

// A copy of the default name is told apart from its model, for those who search by name.
static Object* ShowCopy(std::unique_ptr<Object> copy, const Object& model, Object* parent) {
    copy->SetName(model.Name() + "(Copy)");
    // Switched on while still detached, even if the model is inactive; the tree is then shown in
    // one go by Attach.
    copy->SetActive(true);
    return Object::Attach(std::move(copy), parent ? parent : model.Parent());
}

Object* Object::Copy(Object* parent) const {
    std::unique_ptr<Object> copy;
    {
        // The scope ends the copying before ShowCopy attaches the tree and creation steps may run.
        CopyingTree copying;
        copy = CopyTree(copying, false);
    }
    return ShowCopy(std::move(copy), *this, parent);
}

Object* Object::CopyLook(Object* parent) const {
    // Lives until ShowCopy has returned, so what the copy's components do as they are shown falls
    // under it too.
    const InPlace inPlace;
    std::unique_ptr<Object> copy;
    {
        CopyingTree copying;
        copy = CopyTree(copying, true);
    }
    return ShowCopy(std::move(copy), *this, parent);
}

// Messages

void Object::Send(std::string_view method, const Value& argument) {
    if (m_shown && !m_dying)
        Deliver(method, argument);
}

void Object::Deliver(std::string_view method, const Value& argument) {
    // Gathered first because a receiver may add or remove components. One that is gone by its turn
    // is skipped.
    std::vector<std::pair<Ref<Component>, const Type::Method*>> receivers;  // most messages have few or none
    for (const auto& component : m_components)
        if (const Type::Method* found = component->m_type ? component->m_type->FindMethod(method) : nullptr)
            receivers.emplace_back(component.get(), found);
    for (const auto& [component, found] : receivers)
        if (component)
            Guard(std::string(method) + " of " + m_name, [&, &component = component, &found = found] { (*found)(*component, argument); });
}

// A row that has just been hidden still reaches the dialog that holds it.
void Object::SendUp(std::string_view method, const Value& argument) {
    // The chain is fixed before the first delivery, so a receiver that moves or destroys objects
    // doesn't change who else is asked.
    std::vector<Ref<Object>> chain;
    for (Object* at = this; at; at = at->Parent())
        chain.emplace_back(at);
    for (Object* object : chain)
        if (object && !object->m_dying)
            object->Deliver(method, argument);
}

// The first component that knows the method ends the search, even if it throws: Guard logs that
// and the answer is still true.
bool Object::SendNearest(std::string_view method, const Value& argument) {
    for (Object* at = this; at; at = at->Parent())
        for (const auto& component : at->m_components)
            if (const Type::Method* found = component->m_type->FindMethod(method)) {
                Component& receiver = *component;
                Guard(std::string(method) + " of " + at->m_name, [&] { (*found)(receiver, argument); });
                return true;
            }
    return false;
}

void Object::SendDown(std::string_view method, const Value& argument) {
    // Listed before this object gets the message, so children added by its receivers aren't
    // reached in this round.
    std::vector<Ref<Object>> children;
    for (Object* child : m_children)
        children.emplace_back(child);
    Send(method, argument);
    for (Object* child : children)
        if (child)
            child->SendDown(method, argument);
}

// Place

void Object::MarkMoved() {
    // Once an object is marked, all below it are marked too, because refreshing a child refreshes
    // its parents first. So the walk can stop here, and many moves in a row stay cheap.
    if (m_moved)
        return;
    m_moved = true;
    for (Object* child : m_children)
        child->MarkMoved();
    for (Object* child : m_leaving)
        child->MarkMoved();
}

void Object::Refresh() const {
    if (!m_moved)
        return;
    m_moved = false;
    // Counts recomputations, not setter calls: three moves between two reads raise it by one.
    ++m_moves;
    m_world = Affine::Of(m_position.XY(), m_rotation, m_scale.XY());
    m_worldZ = m_position.z;
    m_worldAlpha = m_alpha;
    if (!m_parent)
        return;
    m_world = m_parent->World() * m_world;
    // The parent's fields can be read directly, as World() has just refreshed them. Alphas
    // multiply: 0.5 under 0.5 gives 0.25.
    m_worldZ += m_parent->m_worldZ;
    m_worldAlpha *= m_parent->m_worldAlpha;
}

const Affine& Object::World() const {
    Refresh();
    return m_world;
}

float Object::WorldZ() const {
    Refresh();
    return m_worldZ;
}

float Object::WorldAlpha() const {
    Refresh();
    return m_worldAlpha;
}

uint32_t Object::Moves() const {
    // Without this a move still waiting to be worked out would not show in the count.
    Refresh();
    return m_moves;
}

void Object::SetLocalPosition(Vec3 position) {
    if (m_position == position)
        return;
    // Only z decides what is drawn in front, so moving across the plane leaves the order alone.
    if (m_position.z != position.z)
        SceneLists::OrderChanged(*this);
    m_position = position;
    MarkMoved();
}

Vec3 Object::Position() const {
    const Affine& world = World();
    return {world.x, world.y, m_worldZ};
}

void Object::SetPosition(Vec3 world) {
    // Without a parent, local and world are the same.
    if (!m_parent)
        return SetLocalPosition(world);
    SetLocalPosition(Vec3(m_parent->World().Inverse() * world.XY(), world.z - m_parent->m_worldZ));
}

void Object::SetLocalRotation(float degrees) {
    if (m_rotation == degrees)
        return;
    m_rotation = degrees;
    MarkMoved();
}

void Object::SetLocalScale(Vec3 scale) {
    if (m_scale == scale)
        return;
    m_scale = scale;
    MarkMoved();
}

void Object::SetAlpha(float alpha) {
    if (m_alpha == alpha)
        return;
    m_alpha = alpha;
    // The world alpha is cached together with the place, so Moves() grows for a change of alpha
    // too.
    MarkMoved();
}

// Rectangle

void Object::SetSize(Vec2 size) {
    if (size == m_size)
        return;
    Vec2 grown = size - m_size;
    m_size = size;
    for (Object* child : m_children) {
        // Say the width grows from 100 to 140 with the pivot at 0.5. A child anchored from 0 to 1
        // has its middle at 0.5: it shifts by 0 and grows by 40. One anchored at 1 alone shifts by
        // 20 and keeps its size.
        Vec2 middle = (child->m_anchorMin + child->m_anchorMax) / 2;
        Vec2 shift = (middle - m_pivot) * grown;
        child->SetLocalPosition(child->m_position + Vec3(shift));
        child->SetSize(child->m_size + grown * (child->m_anchorMax - child->m_anchorMin));
    }
    MarkMoved();
    // Told after the children have been fitted, so OnResize finds them in their new places.
    Tell(&Component::OnResize);
    if (m_parent)
        m_parent->Tell(&Component::OnChildren);
}

void Object::SetPivot(Vec2 pivot) {
    // At width 100, going from pivot 0.5 to 0 shifts by -50: the object moves that far along its
    // own turned and scaled axes, and its children move back by 50, so nothing is seen to move.
    Vec2 shift = (pivot - m_pivot) * m_size;
    m_pivot = pivot;
    SetLocalPosition(m_position + Vec3(Affine::Of({}, m_rotation, m_scale.XY()) * shift));
    for (Object* child : m_children)
        child->SetLocalPosition(child->m_position - Vec3(shift));
}

void Object::SetAnchors(Vec2 min, Vec2 max) {
    // Moves nothing by itself; the anchors count the next time the parent's size changes.
    m_anchorMin = min;
    m_anchorMax = max;
}

void Object::Corners(Vec3 (&corners)[4]) const {
    // The box is local, so a turned object yields turned corners, not an upright frame around
    // them.
    Rect box = Box();
    corners[0] = ToWorld({box.x, box.y});
    corners[1] = ToWorld({box.x, box.y + box.h});
    corners[2] = ToWorld({box.x + box.w, box.y + box.h});
    corners[3] = ToWorld({box.x + box.w, box.y});
}
