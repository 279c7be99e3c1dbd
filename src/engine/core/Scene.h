#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

// The world that is shown now: the root of all objects, searches over it, and the steps of a frame.
class Scene {
public:
    static Object& Root();
    static const std::string& Name();

    // How scenes are built, by name; the content loader sets it.
    static void SetBuilder(std::function<void(const std::string& scene)> builder);
    // At the frame's end the old scene goes, all of it, then the new one is built: every creation step before any
    // first-frame step. Objects that are kept stay.
    static void Load(std::string name);
    static bool Loading();
    static void Keep(Object& object);

    // Active objects only: a plain name anywhere, or an absolute path "/Canvas/guideDlg".
    static Sought<Object> Find(std::string_view nameOrPath);
    static Object* FindTagged(std::string_view tag, const Object& under = Root());
    // By class, base class or interface, in the order of the tree. This takes no longer in a large scene.
    template <class T>
    static Sought<T> Find();
    template <class T>
    static std::vector<T*> FindAll();

    // The steps of a frame that belong to objects, in this order; App runs them all.
    static void RunFirstFrames();
    static void RunUpdates();
    static void RunLateUpdates();
    static void RunRemovals();

    // Ends every object, the kept ones too.
    static void Clear();

private:
    // Whether a class is one that a search looks for: each is asked once.
    struct Wanted {
        bool (*fits)(Component&);
        std::vector<std::optional<bool>> known;  // by the classes' numbers
    };
    static std::vector<Component*> FindAll(Wanted& wanted);
};

template <class T>
std::vector<T*> Scene::FindAll() {
    static Wanted s_wanted{[](Component& component) { return dynamic_cast<T*>(&component) != nullptr; }, {}};
    std::vector<T*> all;
    for (Component* component : FindAll(s_wanted))
        all.push_back(dynamic_cast<T*>(component));
    return all;
}

template <class T>
Sought<T> Scene::Find() {
    const std::vector<T*> all = FindAll<T>();
    return {all.empty() ? nullptr : all.front(), Root()};
}
