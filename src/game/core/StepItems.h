#pragma once

#include <string>

// Items that an event gives in another form in each of its chapters or lines. Tables name their first form.
class StepItems {
public:
    static bool IsChapterItem(const std::string& id);
    static bool IsPumpkinItem(const std::string& id);
    // The form for now; any other item as it is.
    static std::string Current(const std::string& id);
};
