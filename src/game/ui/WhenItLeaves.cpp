/*
 * Hangs a component on the dialog's object that runs the callback in the first update that finds
 * the dialog ending, or at its own destruction if that comes first.
 */
#include "game/ui/WhenItLeaves.h"

#include <utility>

#include "game/ui/BaseDialog.h"

namespace {
class Leaving : public Component {
public:
    void OnUpdate() override {
        if (Owner().Get<BaseDialog>()->Ending())
            PutBack();
    }
    void OnDestroy() override { PutBack(); }

    std::function<void()> back;

private:
    void PutBack() {
        // Emptied before it runs, so that neither a later frame nor OnDestroy() runs it twice.
        if (auto run = std::exchange(back, nullptr))
            run();
    }
};
}
COMPONENT(Leaving, Component);

void WhenItLeaves(BaseDialog& dialog, std::function<void()> back) { dialog.Owner().Add<Leaving>().back = std::move(back); }
