#pragma once

#include <functional>
#include <string>
#include <vector>

// Plays the game by itself, line by line, in stepped time. Without a window only what a picture is taken of is drawn.
//     wait 2                 seconds of play, at 60 frames each
//     tap Canvas/view/ok     a widget or map object by name or path, or a point: tap 120,300
//     press …, move X,Y, release
//     drag A B [seconds]     from one point, widget or map object to another
//     finger 1               what follows is done with that finger, while others stay where they are
//     wheel 1, type TEXT, key back|enter|erase
//     until PATH [seconds]   waits until it is shown (10 s), "until gone PATH" until it isn't
//     expect PATH [TEXT]     fails when it isn't shown, or doesn't show this text
//     print PATH             its place and text, and what lies below it
//     shot FILE.png
//     film FOLDER            from now on a picture of each frame, as players see it; "film" ends it
//     clock +3600            moves the device's clock
//     leave 25               to another app, for so many seconds
//     size 1624x750
// Points are canvas units from the lower left corner; "cell:-2,3" is the middle of a map's cell. "#" begins a comment. A line that fails ends the play.
// From a pipe each line is played as it comes: the game stands still until the next one, and goes on after one that fails.
class Script {
public:
    static bool Play(const std::string& file);
    static bool PlayLine(const std::string& line);
    // Words of the game's own, such as "land 5".
    static void AddWord(const std::string& word, std::function<bool(const std::vector<std::string>& arguments)> play);
};
