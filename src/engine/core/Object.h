#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/core/Type.h"

// A thing in the world: a name, a place, children in drawing order, and the components that make it act.
// Widgets and board items are the same kind of object; what lies under a canvas is measured in canvas units.
class Object final : public Living {
public:
    // Under the scene's root when no parent is given. Shown at once, if its parent is.
    static Object* Create(std::string name, Object* parent = nullptr);
    // Not part of the world until it gets a parent: to be built first and shown in one go.
    static std::unique_ptr<Object> Detached(std::string name);
    static Object* Attach(std::unique_ptr<Object> object, Object* parent);
    ~Object() override;

    // Name and tags
    const std::string& Name() const { return m_name; }
    void SetName(std::string name);
    std::string Path() const;
    std::string tag;

    // Tree. Objects on their way out are not counted and not found.
    Object* Parent() const;
    int ChildCount() const { return int(m_children.size()); }
    Sought<Object> ChildAt(int index) const;
    const std::vector<Object*>& Children() const { return m_children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetFirst() { SetSiblingIndex(0); }
    void SetLast() { SetSiblingIndex(1 << 30); }
    void SetParent(Object* parent, bool keepWorld = true);
    bool IsUnder(const Object& ancestor) const;
    // A child path such as "view/btn/fb"; hidden children are found too, the first in tree order wins.
    Sought<Object> Find(std::string_view path) const;
    // What must be there: the child at a path, or its component.
    template <class T>
    T& At(std::string_view path) const;

    // Components, by class, base class or interface
    template <class T>
    Sought<T> Get() const;
    template <class T>
    T& Add();
    template <class T>
    Sought<T> GetUp() const;  // this object's or the nearest ancestor's
    template <class T>
    Sought<T> GetDown(bool hiddenToo = false) const;
    template <class T>
    std::vector<T*> AllDown(bool hiddenToo = false) const;
    Component* Add(const Type& type);
    const std::vector<std::unique_ptr<Component>>& Components() const { return m_components; }
    void Remove(Component& component);

    // Life
    bool Active() const { return m_active; }
    bool Shown() const { return m_shown; }
    double ShownSince() const { return m_shownSince; }  // in Clock::Time()
    void SetActive(bool active);
    // Leaves lists and searches at once and ends at the frame's end.
    void Destroy();
    void Destroy(float afterSeconds);
    bool Dying() const { return m_dying; }
    void DestroyChildren();
    // A live copy under the same or another parent. References inside the copied tree point at the copy;
    // listeners that code has added stay behind.
    Object* Copy(Object* parent = nullptr) const;
    // The same for the picture alone: what flies to a counter runs no game logic.
    Object* CopyLook(Object* parent = nullptr) const;

    // Messages by name; nobody listening is silence. One reaches this object alone, and only while it is shown and lives,
    void Send(std::string_view method, const Value& argument = {});
    // or it and all above it that live, the hidden ones too,
    void SendUp(std::string_view method, const Value& argument = {});
    // or it and all below it that are shown,
    void SendDown(std::string_view method, const Value& argument = {});
    // or the one nearest component that knows the method, here or above, whatever has become of it. False when there is none.
    bool SendNearest(std::string_view method, const Value& argument = {});

    // Place
    Vec3 LocalPosition() const { return m_position; }
    void SetLocalPosition(Vec3 position);
    Vec3 Position() const;
    void SetPosition(Vec3 world);
    float LocalRotation() const { return m_rotation; }
    void SetLocalRotation(float degrees);
    Vec3 LocalScale() const { return m_scale; }
    void SetLocalScale(Vec3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vec3(scale, scale, scale)); }
    Vec2 WorldScale() const { return World().Scale(); }
    const Affine& World() const;
    float WorldZ() const;
    Vec3 ToWorld(Vec2 local) const { return Vec3(World() * local, WorldZ()); }
    Vec2 ToLocal(Vec3 world) const { return World().Inverse() * world.XY(); }
    // Grows by one whenever the place in the world may have changed.
    uint32_t Moves() const;

    // Rectangle of a widget. Its pivot lies at the object's position.
    Vec2 Size() const { return m_size; }
    void SetSize(Vec2 size);
    Vec2 Pivot() const { return m_pivot; }
    void SetPivot(Vec2 pivot);  // the rectangle stays where it is
    Rect Box() const { return {-m_size.x * m_pivot.x, -m_size.y * m_pivot.y, m_size.x, m_size.y}; }
    // Which part of the parent's rectangle the corners keep their distance to when it grows.
    Vec2 AnchorMin() const { return m_anchorMin; }
    Vec2 AnchorMax() const { return m_anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    // World corners: lower left, upper left, upper right, lower right.
    void Corners(Vec3 (&corners)[4]) const;

    // See-through part of this object with all below it.
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha);
    float WorldAlpha() const;

private:
    friend class Component;
    friend class Scene;

    explicit Object(std::string name);
    std::unique_ptr<Object> CopyTree(CopyingTree& copying, bool lookOnly) const;
    void Deliver(std::string_view method, const Value& argument);
    void TakeOut();
    void PutIn(Object* parent, size_t at);
    void RefreshShown();
    void Tell(void (Component::*step)()) const;
    void MarkShown(bool shown, std::vector<Ref<Component>>& components);
    void AllComponents(std::vector<Ref<Component>>& components) const;
    void MarkMoved();
    void Refresh() const;
    Component* Take(std::unique_ptr<Component> component, const Type* type);
    static void RunShown(const std::vector<Ref<Component>>& components);
    static void RunHidden(const std::vector<Ref<Component>>& components);
    static void SetRunning(Component& component, bool running);

    std::string m_name;
    Object* m_parent = nullptr;
    std::vector<Object*> m_children;
    std::vector<Object*> m_leaving;  // destroyed children, until the frame's end
    std::vector<std::unique_ptr<Component>> m_components;

    Vec3 m_position;
    Vec3 m_scale{1, 1, 1};
    float m_rotation = 0;
    Vec2 m_size;
    Vec2 m_pivot{0.5f, 0.5f};
    Vec2 m_anchorMin{0.5f, 0.5f};
    Vec2 m_anchorMax{0.5f, 0.5f};
    float m_alpha = 1;
    double m_shownSince = 0;

    bool m_active = true;
    bool m_shown = false;
    bool m_dying = false;
    bool m_keep = false;  // outlives the scene

    mutable Affine m_world;
    mutable float m_worldZ = 0;
    mutable float m_worldAlpha = 1;
    mutable uint32_t m_moves = 0;
    mutable bool m_moved = true;
};

template <class T>
Sought<T> Object::Get() const {
    for (const auto& component : m_components)
        if (auto* found = dynamic_cast<T*>(component.get()))
            return {found, *this};
    return {nullptr, *this};
}

template <class T>
T& Object::Add() {
    Type& type = Type::Entry(typeid(T));
    if (!type.make)
        Describe<T>::Traits(type);
    return *static_cast<T*>(Add(type));
}

template <class T>
Sought<T> Object::GetUp() const {
    for (const Object* at = this; at; at = at->Parent())
        if (auto found = at->Get<T>())
            return found;
    return {nullptr, *this};
}

template <class T>
Sought<T> Object::GetDown(bool hiddenToo) const {
    if (!hiddenToo && !m_shown)
        return {nullptr, *this};
    if (auto found = Get<T>())
        return found;
    for (Object* child : m_children)
        if (auto found = child->GetDown<T>(hiddenToo))
            return found;
    return {nullptr, *this};
}

template <class T>
std::vector<T*> Object::AllDown(bool hiddenToo) const {
    std::vector<T*> all;
    if (!hiddenToo && !m_shown)
        return all;
    for (const auto& component : m_components)
        if (auto* found = dynamic_cast<T*>(component.get()))
            all.push_back(found);
    for (Object* child : m_children) {
        auto below = child->AllDown<T>(hiddenToo);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

template <class T>
T* PartOf(Object* object) {
    if constexpr (std::is_same_v<T, Object>)
        return object;
    else
        return object ? object->Get<T>().Get() : nullptr;
}

template <class T>
Sought<T> PartOf(const Sought<Object>& object) {
    if constexpr (std::is_same_v<T, Object>)
        return object;
    else
        return object ? object->Get<T>() : object.template Missing<T>();
}

template <class T>
T& Object::At(std::string_view path) const {
    return *PartOf<T>(Find(path));
}

template <class T>
T& Component::At(std::string_view path) const {
    return m_owner->At<T>(path);
}

template <class T>
ChildPath::operator Ref<T>() const {
    return PartOf<T>(from->Find(path));
}
