#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"

// Something that is on sale for a while. A button beside the map shows it and how long it still stands, and it may come
// by itself once, when nothing else does: one in a visit, after some minutes of play, the others on the next visits.
//     static const bool s_offer = TimedOffer::Add({.button = "picnicBtn", .popup = 70, .until = PicnicEnd, .open = OpenPicnic});
//     …
//     TimedOffer::Show(70);
struct TimedOffer {
    std::string button;               // its name, and that of a layout of the template "offerbtn"
    int place = 0;                    // the highest comes first
    int popup = 0;
    std::function<int64_t()> until;   // 0 while nothing is on sale
    std::function<Sought<Object>()> open;
    std::function<std::string()> picture = {};  // where it changes
    std::function<int()> called = {};           // the number of its name, likewise
    std::function<bool()> waits = {};           // something of interest has happened
    bool forTheTired = false;                   // sells stamina: it doesn't come by itself to who has more than fits
    // Of the displays that show it, and over whose maps it comes by itself; those of islands have "landbtn".
    std::vector<std::string> rows{"activitynode"};
    std::string layout = {};  // where several share one

    static bool Add(TimedOffer offer);
    // Lets it come by itself when its turn is there.
    static void Show(int popup);
    // Another way has brought an offer to the player: those that come by themselves wait as if it were one of them.
    static void BeginPeace();
    // Its button was tapped: the player has found it, and it doesn't come by itself any more.
    static void Found(const std::string& button);
    // Something is on sale now, or no more.
    static void Update();
    static bool IsOn(const std::string& button);
    // When the dialog is gone, its picture flies to the button, where it can be found again.
    static void Lead(Object* dialog, const std::string& button);
};
