#pragma once

class BaseItem;

// Somebody has waited for a thing, and now it stands: in golden light, large and before all others.
void Celebrate(BaseItem& item);
// What it pays flies off so much later: FlyingReward::Later later(kFeast).
inline constexpr float kFeast = 0.65f;
