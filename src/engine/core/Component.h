#pragma once

#include <string_view>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "engine/core/Value.h"

class Object;
class Type;

// The child at a path, as a field's first value: Ref<Label> m_time = Child("view/time");
// Children are complete before the components above them are made, so it finds them, hidden ones too.
struct ChildPath {
    Object* from;
    std::string_view path;

    template <class T>
    operator Ref<T>() const;
};

// Behaviour of an object. The engine calls its steps; each is a plain virtual function, and an override that wants
// its base's work calls it.
class Component : public Living {
public:
    Component();
    Component(const Component& other);
    ~Component() override;

    // Runs once, inside the call that first shows the object.
    virtual void OnCreate() {}
    // Runs each time the object is shown, after the creation steps.
    virtual void OnShow() {}
    // Runs once, at the start of the next frame: whoever opened the object has passed its arguments by then.
    virtual void OnFirstFrame() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    // Runs each time the object is hidden, also before it ends.
    virtual void OnHide() {}
    virtual void OnDestroy() {}
    // The object's rectangle has another size.
    virtual void OnResize() {}
    // A child came, left, moved among its siblings, was shown, hidden or resized.
    virtual void OnChildren() {}

    // Part of what an object looks like: such components alone go along when only its picture is copied.
    virtual bool IsLook() const { return false; }
    // Decides how what lies below its object is drawn.
    virtual bool RulesDrawing() const { return false; }

    Object& Owner() const { return *m_owner; }
    bool Enabled() const { return m_enabled; }
    // A component that is switched off is not shown and gets no updates; its object lives on.
    void SetEnabled(bool enabled);
    // Shown and switched on.
    bool Running() const { return m_running; }

    ChildPath Child(std::string_view path) const { return {m_owner, path}; }
    // What must be there, for use at once: At<Label>("view/num").SetText("5");
    template <class T>
    T& At(std::string_view path) const;

    // Starts a waiting task that ends when the object is hidden.
    TaskRef Start(Task task);
    void StopTasks();

private:
    friend class Object;
    friend class Scene;
    friend class SceneLists;

    Object* m_owner;
    const Type* m_type = nullptr;
    bool m_enabled = true;
    bool m_created = false;
    bool m_running = false;
    bool m_started = false;
};
