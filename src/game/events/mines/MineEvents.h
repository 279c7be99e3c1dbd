#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/EventManager.h"
#include "game/core/Saved.h"
#include "game/land/MineraItem.h"

// Four mines that open on the main map for half an hour. The calendar names the days of each. On its day it comes again
// every hour, and at once for a player who has worked it out and still has stamina to spare.
class MineEvents : public Living {
public:
    using Run = MineraItem::Run;
    enum Id { Crystal = 23, Wonder = 24, Gold = 25, Moon = 26 };
    static constexpr int all[] = {Crystal, Wonder, Gold, Moon};

    static MineEvents& Instance();
    MineEvents();

    // The last run of each; none when it hasn't come yet.
    Run GetMineInfoById(int mineId) const;
    static bool IsOpen(const Run& run);
    static Object* MineOf(const Run& run);  // on the map
    static bool HasBegun(const Run& run);   // somebody has worked there
    // One that hasn't come yet comes now.
    static void LeadTo(const Run& run);

    Saved<std::vector<Run>> mineInfoList{"MineInfoList", WhenMissing::CreateEmpty, {139, "mineInfoList"}};

private:
    void OnBoard(const EventData&);
    void EachSecond();
    void UpdateMineInfo(int mineId);
    void OpenMineAgain(int mineId);
    void ReStarMineActivity(int mineId, int times);
    void ShowMine(const Run& run);
    void Bring(const Run& run);
    void End(const Run& run);
    void WorkedOut(const Run& run);

    Ref<Object> m_board;  // the main map's, when all its items stand
};
