#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "engine/world/TileMap.h"
#include "game/events/coast/SeaboardView.h"

// A stretch of the shore on which a coast stands, or its ruins, on ground of its own. Who owns another one for this stretch
// taps it and chooses.
class SeaboardItem : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnClick(const Touch& touch) override;

    // As it is now, or as it will be with so many sights
    void ShowDecorations();
    void ShowAllDecoration(int decorations);
    void SetToTop(const std::string& layer);
    void ClickChangeUIBtn();

    // What has just been delivered comes to its place, if that can be seen anywhere. Then the gift for it waits.
    static void ShowNew();

    int boardid = 0;
    int seaboardtype = 1;

private:
    void Show(int built, bool building);
    // None for the open sea
    Sought<SeaboardView> View() const { return PartOf<SeaboardView>(Owner().Find("things/shore")); }
    void InitSeaboardTile(int built, bool building);
    Task LowerPart();

    Ref<TileMap> m_ground = Child("ground");
};
