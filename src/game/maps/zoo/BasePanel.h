#pragma once

#include <functional>
#include <string>

#include "game/ui/BaseDialog.h"

// A panel of the zoo: an ordinary dialog that tells its opener when it has gone. Who leaves the zoo meanwhile finds
// all as it is saved.
//     BasePanel::Open("ZooHabitatPanel", type, [] { … });
class BasePanel : public BaseDialog {
public:
    void OnDestroy() override;

    // Opens a panel by the name of its opener. `closed` is called when it has gone; at once, where nobody has made one yet.
    static Object* Open(const std::string& panel, const Value& data = {}, std::function<void()> closed = {});
    // The same when its turn comes. What tells the same of several names who it is `of`.
    enum Turn { Story, House, Level, Animal, Lesson, Offer };
    static void Tell(Turn turn, const std::string& panel, const Value& data = {}, std::function<void()> closed = {},
                     const std::string& of = {});

    // What a lesson shows once all else has been told
    static void Teach(const std::string& lesson, std::function<void()> begins);

    std::function<void()> hideCall;
};
