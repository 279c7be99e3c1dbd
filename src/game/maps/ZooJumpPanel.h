#pragma once

#include <functional>
#include <string>

#include "game/ui/BaseDialog.h"

// The maps to which one can travel. Each brings a card of its own, whose script is an EnterSceneItem:
//     static const bool s_card = ZooJumpPanel::Add({"landEnter", 10, ZooJumpPanel::Island, [] { return … >= 6; }});
class ZooJumpPanel : public BaseDialog {
public:
    // A guide to a map that has just opened leads to its card.
    enum Guide { None, Zoo, Island, Fairytown, Exploration, Home };
    struct Card {
        std::string layout;
        int order;
        int guide;
        std::function<bool()> shown;
        std::function<bool()> calls = {};  // seen from elsewhere: one could play on there
    };
    static bool Add(Card card);
    // Other maps than the main one
    static bool HasOthers();
    // On the main map: the player is led to the travel button, and from there to the card.
    static void ShowZooOpenGuid(int guide);
    // They are just being shown the way.
    static bool Leads();

    void InitUI() override;

    int isGuid = None;
};
