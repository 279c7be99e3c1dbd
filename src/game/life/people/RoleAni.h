#pragma once

#include <string>

#include "engine/anim/Figure.h"
#include "game/core/Hooks.h"

// A storybook friend who lives on the map: each motion is played once, and when it has ended the friend's own habits tell
// what comes next. It sits beside the friend's figure.
class RoleAni : public Component {
public:
    // How far somebody is with what they are about
    struct Mood {
        int step = 0;
        int left = 0;
    };

    void OnCreate() override;
    // Puts on what the friend wears now, or a figure to be tried on, and begins anew.
    void LoadAni(const std::string& roleId, const std::string& triedOn = "");
    // The same without sad moments, for whoever sends it by name.
    void BeGlad(const std::string& roleId);
    // Turns to the player, then goes on.
    void Greet();
    bool isGlad = false;  // has no sad moments: there is nothing to wish for
    // A page has room for a person who is so high; who is as wide as high is smaller there. 0 leaves the figure's own height.
    float room = 0;

    // The costume that a friend wears, as a figure's name; none for everyday clothes.
    static inline Hook<std::string(const std::string& roleId)> costume;

    static const char* FirstOf(const std::string& roleId);
    static const char* Next(const std::string& roleId, Mood& mood, const std::string& done);

private:
    void Go(const std::string& done);

    Ref<Figure> m_figure;
    std::string m_roleId, m_looks;
    Mood m_mood;
};
