#pragma once

#include "engine/core/Math.h"

// Who flies the zoo's airships. One brings what was bought, won or swapped in the zoo, another what was earned elsewhere; at
// Halloween and in winter others take their place. They say something in passing.
struct Captain {
    enum Moment { FliesIn, Unloads, FindsNoRoom, WaitsLong, IsPushed, kMoments };

    static const Captain& Of(bool fromTheZoo);
    void Speak(Vec3 place, Moment moment) const;

    const char* picture;
    int texts[kMoments];  // 0 for silence
};
