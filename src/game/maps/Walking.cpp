/*
 * Puts on a body the figure for its back or its front and keeps walking clips from starting over.
 */
#include "game/maps/Walking.h"

constexpr std::string_view kAway = "_away";

static void Play(Figure& body, bool away, const std::string& clip, bool loop) {
    std::string name = body.DataName();
    // Taken off first, or a body already seen from behind would gain a second suffix.
    if (name.ends_with(kAway))
        name.resize(name.size() - kAway.size());
    body.SetData(away ? name.append(kAway) : name);
    if (!loop || body.Playing() != clip)
        body.Play(0, clip, loop);
}

void PlayOnTheWay(Figure& body, Vec3 way, const std::string& clip, bool loop) {
    constexpr float kLevel = 0.2f;  // so much of a way may lead up before one sees their back
    // A way of (3, 1, 0) is about 3.16 long: 1 is over 0.63, so the back shows.
    Play(body, way.y > kLevel * way.Length(), clip, loop);
}

void PlayStanding(Figure& body, const std::string& clip, bool loop) { Play(body, false, clip, loop); }
