#pragma once

#include <functional>

#include "engine/core/CodePlace.h"

// The models of all parts of the game. Each registers itself in its source file, each at a place of its own, and all are
// made at start, before the local save is read, so that every save slot exists by then:
//     static const bool s_model = Models::Add<HeadModel>(12);
class Models {
public:
    template <class M>
    static bool Add(int order, CodePlace code = CodePlace::Here()) {
        return Register(order, [] { M::Instance(); }, code);
    }
    static bool Register(int order, std::function<void()> make, CodePlace code = CodePlace::Here());
    // In their order. Calling it again makes nothing new.
    static void Make();
};
