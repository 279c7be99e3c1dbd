#pragma once

#include <functional>

// The models of all parts of the game. Each registers itself in its source file, and all are made at start, before the
// local save is read, so that every save slot exists by then. One that needs another takes a higher number; without one it
// comes after what all features stand on:
//     static const bool s_model = Models::Add<HeadModel>();
class Models {
public:
    template <class M>
    static bool Add(int order = 45) { return Register(order, [] { M::Instance(); }); }
    static bool Register(int order, std::function<void()> make);
    // In their order. Calling it again makes nothing new.
    static void Make();
};
