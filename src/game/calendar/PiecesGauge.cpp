#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/StaminaPieces.h"

namespace {
// The pieces with which an event is played, in its own world: how many there are, and how far stamina has got with the next.
class PiecesGauge : public Component {
public:
    void OnFirstFrame() override {
        GiftTrack::changed.Add(this, [this] { Refresh(); });
        Refresh();
    }

    int event = 0;  // by one of its numbers in the calendar

private:
    void Refresh() {
        TimedEvent* shown = TimedEvent::Of(event);
        const StaminaPieces* pieces = shown && shown->HasRun() ? StaminaPieces::Of(*shown) : nullptr;
        if (!pieces)
            return;
        auto [gathered, needed] = pieces->Gauge();
        At<Label>("count/num").SetText("x" + ToText(pieces->Held()));
        At<Slider>("bar").SetValue(float(gathered) / float(std::max(1, needed)));
        At<Label>("bar/text").SetText(pieces->GaugeText());
    }
};
}
COMPONENT(PiecesGauge, Component);
SETTINGS(PiecesGauge, event);
