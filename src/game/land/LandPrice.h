#pragma once

struct MapUnLockInfo;

// The energy that lifts the clouds from an area of the main map
class LandPrice {
public:
    // Whoever had enough for it before it became dearer still pays what it cost then.
    static int Of(const MapUnLockInfo& area);
};
