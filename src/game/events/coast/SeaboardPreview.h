#pragma once

#include <functional>
#include <string>

#include "game/events/coast/SeaboardEvent.h"
#include "game/ui/BaseDialog.h"

// A coast, seen from afar: as it will be one day, or because its shore has just been finished. Then the map is as before.
class SeaboardPreview : public BaseDialog {
public:
    static Object* Open(const std::string& layout, int seaboardid, int decorations);
    // The stretch alone stands out, and nothing on the map takes taps.
    static void Raise(int type, bool raised);

    void InitUI() override;
    void OnDestroy() override;

    std::function<void()> then;  // when the map is as before
    int seaboardid = SeaboardEvent::kOnce;
};
