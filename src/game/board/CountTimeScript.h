#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "game/ui/CdDialog.h"

// The clock over an item on which somebody works. A tap ends the last half minute for nothing; before that it opens the
// dialog with the other ways out.
class CountTimeScript : public Component {
public:
    // `left` tells the seconds that are left.
    static CountTimeScript* Create(Object* item, std::function<int()> left);

    void ClickForFree();
    // Goes at once and tells nobody.
    void End();

    std::function<void()> onHurry;  // the rest of the wait is given or paid
    std::function<void()> onStop;   // the work is given up
    std::function<void()> onOver;   // the time has run out; the clock goes

private:
    Task Count();

    std::function<int()> m_left;
    Ref<CdDialog> m_cdDlg;
};
