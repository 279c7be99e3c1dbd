#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

struct EventData;

// Stands on the land to be looked at, in its place among the items. What belongs to a land and is tall rises out of the
// clouds until that land opens, so that players see from afar where they may get one day. Some live on the clouds and
// go with them. A child named "turning" goes round, as a mill's sails do.
class Scenery : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override;
    void OnHide() override { Hear(false); }
    // Takes its place among the items or over the clouds, whenever land has opened.
    void Sort();

    // Clouds before the feet of something that rises out of the fog hide where it stands, and nothing of the player's: one that
    // would is left out, or goes when that land opens. None hangs over the open sea.
    static void WrapFeet(Object& tall, bool rises, Color tint = {});
    // Such a cloud, or something else on a map, goes slowly. No finger finds it meanwhile.
    static void FadeAway(const Ref<Object>& thing, float seconds = 0.8f);

    std::string cell;
    int land = 0;
    bool onClouds = false;
    int round = 14;  // seconds in which "turning" goes round
    bool flat = false;  // lies on the ground, around the cell's lower corner
    bool landmark = false;  // as all that is tall

private:
    void Hear(bool on);
    void OnCloudsThin(const EventData& event);
    bool IsUnderClouds() const;
};
