#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"

namespace {
// Says what one waits for. Its dots come and go, so that one sees that the game still does.
class BuyMaskPanel : public Component {
public:
    void Say(int text) {
        StopTasks();
        Start(Run(Texts::Of(text)));
    }

private:
    Task Run(std::string words) {
        for (size_t dots = 3;; dots = (dots + 1) % 4) {
            m_text->SetText(words + std::string(dots, '.') + std::string(3 - dots, ' '));
            co_await Seconds(0.5f);
        }
    }
    Ref<Label> m_text = Child("text");
};
}
COMPONENT(BuyMaskPanel, Component, Say);
