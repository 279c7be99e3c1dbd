#pragma once

#include <string>

#include "game/core/AssetRecords.h"

// What the log tells testers about the network and about what was downloaded before.
class Probe {
public:
    // Another server of the game than the one it plays with; none when this start was given no address.
    static inline std::string pingUrl;
    // Whether it answers within three seconds: only the log says so.
    static void PingNetAddress();
    // The digest of a bundle in the list "NAME|DIGEST", a line each; "" when it has none.
    static std::string GetVesrionMd5Str(const std::string& bundname);
    // The same from the newer record; empty when there is none.
    static BundlerVersionList Bundles();
};
