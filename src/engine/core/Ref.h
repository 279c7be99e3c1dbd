#pragma once

#include <cstdint>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

class Object;
template <class T>
class Sought;

// Something that Ref<T> can point at: it knows when it ends. A copy is a living thing of its own.
class Living {
public:
    Living();
    Living(const Living&) : Living() {}
    virtual ~Living();
    Living& operator=(const Living&) = delete;

private:
    template <class T>
    friend class Ref;
    friend class CopyingTree;
    struct Slot {
        uint32_t mark = 1;
        Living* living = nullptr;
    };
    static std::vector<Slot>& Slots();

    uint32_t m_slot;
    uint32_t m_mark;
};

// Using a handle whose object is gone, or what a search hasn't found. The callback that did it ends there, the frame
// goes on.
struct GoneError : std::runtime_error {
    GoneError() : std::runtime_error("used an object that is missing or gone") {}
    using std::runtime_error::runtime_error;
};

// Ends who uses what a search hasn't found, or what has ended since.
[[noreturn]] void ThrowMissing(const Object* where, const char* path, const std::type_info& wanted, bool ended);

// Stands for the time in which a tree of objects is copied. Handles that are copied meanwhile are remembered; in the
// end those that point into the old tree are turned to the same place in the new one.
class CopyingTree {
public:
    CopyingTree();
    ~CopyingTree();
    void Pair(const Living& old, const Living& fresh) { m_pairs.push_back({old.m_slot, fresh.m_slot}); }

    static bool Now() { return s_current; }
    static void Note(const void** target, uint32_t* slot, uint32_t* mark);

private:
    struct Handle {
        const void** target;
        uint32_t* slot;
        uint32_t* mark;
    };
    std::vector<std::pair<uint32_t, uint32_t>> m_pairs;
    std::vector<Handle> m_handles;
    int m_thrown = std::uncaught_exceptions();
    CopyingTree* m_outer;
    static inline CopyingTree* s_current = nullptr;
};

// A handle to an object or a component that may end at any time; then it reads as none.
// Bare pointers live only within a call: whatever is kept across frames is a Ref.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target)
            return;
        const Living* living;
        if constexpr (std::is_base_of_v<Living, T>)
            living = target;
        else
            living = dynamic_cast<const Living*>(target);
        if (!living)
            return;
        m_target = target;
        m_slot = living->m_slot;
        m_mark = living->m_mark;
    }
    Ref(const Ref& other) : m_target(other.m_target), m_slot(other.m_slot), m_mark(other.m_mark) {
        if (CopyingTree::Now())
            CopyingTree::Note(&m_target, &m_slot, &m_mark);
    }
    Ref& operator=(const Ref& other) = default;
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Sought<U>& found) : Ref(static_cast<T*>(found.Get())) {}

    T* Get() const {
        if (!m_target || Living::Slots()[m_slot].mark != m_mark)
            return nullptr;
        return static_cast<T*>(const_cast<void*>(m_target));
    }
    operator T*() const { return Get(); }
    explicit operator bool() const { return Get(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target)
            ThrowMissing(nullptr, "", typeid(T), false);
        return *target;
    }
    template <class U>
    bool operator==(const Ref<U>& other) const { return Get() == other.Get(); }
    template <class U>
    bool operator==(const Sought<U>& other) const { return Get() == other.Get(); }

    // There was one.
    bool Ended() const { return m_target && !Get(); }

private:
    const void* m_target = nullptr;
    uint32_t m_slot = 0;
    uint32_t m_mark = 0;
};

// What a search has found: a handle that may be none from the first. Whoever uses none all the same, or hands it on as a
// bare pointer, ends with an error that names what was missing, and where.
//     if (auto door = house.Find("door"))         asks
//     house.Find("door")->SetActive(true);        knows
//     Object* door = house.Find("door");          knows
//     Object* door = house.Find("door").Get();    doesn't mind
template <class T>
class Sought {
public:
    Sought(std::nullptr_t) {}
    Sought(T* target) : m_target(target) {}
    Sought(T* target, const Object& where, std::string_view path = "") : m_target(target), m_where(&where) {
        m_path[path.copy(m_path, sizeof m_path - 1)] = 0;  // the path may be gone by the time of the error
    }
    T* Get() const { return m_target.Get(); }
    // What would be part of it is missing with it.
    template <class U>
    Sought<U> Missing() const { return m_where ? Sought<U>(nullptr, *m_where, m_path) : nullptr; }
    operator bool() const { return Get(); }
    bool operator==(T* other) const { return Get() == other; }
    bool operator==(const Sought& other) const { return Get() == other.Get(); }
    operator T*() const { return &**this; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target)
            ThrowMissing(m_where, m_path, typeid(T), m_target.Ended());
        return *target;
    }

private:
    Ref<T> m_target;
    Ref<const Object> m_where;
    char m_path[80];
};
template <class T>
Ref(const Sought<T>&) -> Ref<T>;
