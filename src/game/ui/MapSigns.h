#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

// A small sign over a thing of the map, such as a bubble
class MapSign : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void Show(bool shown);

private:
    bool m_shown = true;
};

// A map's display. No half sign looks out from under its cards and buttons.
class MapSigns : public Component {
public:
    void OnUpdate() override;
    // What its cards and buttons cover of the map
    std::vector<Rect> Covered();

private:
    void FindCards();

    std::vector<Rect> m_cards;
    Rect m_seen;
    double m_foundAt = -10;
};
