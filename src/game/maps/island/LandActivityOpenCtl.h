#pragma once

class Object;

// The islands' clock. Once a second, on every map, it lets the next island come when its time has come and shows it once.
// When the time of one is up, it leads the player to the gifts that are left there, and then to the farewell.
class LandActivityOpenCtl {
public:
    static void EachSecond();
    // The track; when there is nothing left to take, the farewell.
    static Object* Open();
};
