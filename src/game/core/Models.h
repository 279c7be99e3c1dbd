#pragma once

#include <functional>

// The models of all parts of the game, in no order: one that needs another asks for its Instance(), which makes it. Each
// registers itself in its source file, and all are made at start, before the local save is read, so that every save slot
// exists by then:
//     static const bool s_model = Models::Add<HeadModel>();
class Models {
public:
    template <class M>
    static bool Add() { return Register([] { M::Instance(); }); }
    static bool Register(std::function<void()> make);
    // Calling it again makes nothing new.
    static void Make();
};
