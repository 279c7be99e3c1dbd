#pragma once

#include <functional>
#include <string>

#include "game/ui/BaseDialog.h"

// A family has been merged to its last item, and shows how it has got there, on a stage of the template "grandprize" that has a
// light for each of them.
class ChainShow : public BaseDialog {
public:
    void InitUI() override { RePlayAction(); }
    void OnDestroy() override;
    void RePlayAction();
    // It comes as soon as nothing else is on the screen; then whoever asked notes it.
    static void Await(const std::string& layout, std::function<void()> comes = {});

    int first = 0, last = 0;  // its items
    int story = 0;            // is told when the player has seen it

private:
    Task PlayAction();

    TaskRef m_playing;
};
