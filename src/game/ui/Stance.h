#pragma once

#include <functional>
#include <string>

// How somebody stands in dialogs and stories while nothing else happens: "stand2", unless an event has changed them.
//     static const bool s_stance = Stance::Add("beekeeper", [] { return Hive().IsFull() ? "stand2_proud" : "stand2"; });
class Stance {
public:
    static bool Add(const std::string& figure, std::function<std::string()> clip);
    static std::string Of(const std::string& figure);
};
