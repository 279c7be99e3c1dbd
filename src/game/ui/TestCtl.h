#pragma once

#include <functional>
#include <string>

#include "engine/core/CodePlace.h"
#include "engine/core/Component.h"

// The testers' panel, "Canvas/test": it gives them what they would have to play for. It is there only when the program was
// started with --test. Each part of the game brings its own rows, by a number:
//     static const bool s_hammers = TestCtl::Add(6, {"ice/button", "+10", [](const std::string&) { return AddHammers(10); }});
class TestCtl : public Component {
public:
    static constexpr const char* kAnyBoard = "";
    struct Row {
        std::string icon;
        std::string text;  // a language text's number, or an amount
        std::function<bool(const std::string& typed)> act;  // false when there is nothing to be done now
        std::string map = "MainScene";                      // how the name of its scene begins
    };
    static bool Add(int type, Row row, CodePlace code = CodePlace::Here());
    // The number that a tester has typed, or another one without any; never less than nothing.
    static int Amount(const std::string& typed, int otherwise);
    // Onto the map that is shown now, in test mode and where it has rows.
    static void Open();

    void OnCreate() override;
    void ClickBtn(int type);
    void ClickDebugBtn();
};
