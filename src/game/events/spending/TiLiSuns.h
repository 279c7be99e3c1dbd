#pragma once

#include <cstdint>
#include <vector>

#include "game/core/Saved.h"

struct TiLiSunInfo {
    int type = 1;
    int64_t starTime = 0;
    int leftTime = 0;  // minutes
    int64_t createTime = 0;
    Ref<class SunItem> last;  // of its lights, while they are on their way
    static constexpr int kUnsaved = 1;
    RECORD(TiLiSunInfo, type, starTime, leftTime, createTime);
};

// Stamina suns: as long as one shines, little lights with stamina drift over the main map every few minutes.
class TiLiSuns {
public:
    static constexpr int kSun = 2727;  // as a reward, so many minutes

    static TiLiSuns& Instance();
    TiLiSuns();

    void Add(int minutes);
    // Unix seconds at which the last of them sets; 0 when none shines.
    int64_t End() const;

    Saved<std::vector<Rec<TiLiSunInfo>>> suns{"tiliSunInfos", WhenMissing::CreateEmpty, {43, "tiliSunList"}};

private:
    void Shine();
    void Changed();
};
