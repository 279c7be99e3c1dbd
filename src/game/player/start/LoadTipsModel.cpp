/*
 * Draws a random tip among the table rows that fit the current scene and the player's level. The
 * scene's name becomes a kind from 1 to 5, which filters the rows and picks the saved list of ids
 * already shown.
 */
#include "game/player/start/LoadTipsModel.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"

static Table<LoadTipsInfo> s_tips("loadTipsList");
static const bool s_model = Models::Add<LoadTipsModel>();

LoadTipsModel& LoadTipsModel::Instance() {
    static LoadTipsModel model;
    return model;
}

static int SceneKind() {
    static const std::vector<std::pair<std::string, int>> kinds = {
        {"MainScene", 1}, {"ZoomScene", 2}, {"ExploreLand_800", 4}, {"FairytownScene", 5}};
    for (const auto& [scene, kind] : kinds)
        if (scene == CommondInfo::NameScene)
            return kind;
    return 3;
}

// The level text is a range with both ends included: "5,10" fits levels 5 to 10. Without exactly
// two parts a tip never fits.
static bool Suits(const LoadTipsInfo& tip, int sceneKind, int level) {
    std::vector<std::string> range = Split(tip.level, ',');
    return tip.scene == sceneKind && range.size() == 2 && ToInt(range[0]) <= level && level <= ToInt(range[1]);
}

std::vector<int>& LoadTipsModel::Shown(int sceneKind) {
    LoadTipsData& data = *loadTipsData;
    std::vector<int>* lists[] = {&data.list1, &data.list2, &data.list3, &data.list4, &data.list5};
    return *lists[sceneKind - 1];
}

Rec<LoadTipsInfo> LoadTipsModel::GetInfo() {
    if (allDone(CommondInfo::NameScene))
        return nullptr;
    int kind = SceneKind();
    std::vector<Rec<LoadTipsInfo>> tips;
    for (const auto& tip : s_tips.Rows())
        if (Suits(*tip, kind, GameData::Instance().playInfo->playerLevel))
            tips.push_back(tip);
    if (tips.empty())
        return nullptr;
    std::vector<int>& shown = Shown(kind);
    // With 5 tips that fit and 3 ids noted, at least 2 tips remain, as long as ids are unique.
    // Once as many are noted as fit, the round starts over, so the draw below has something to
    // pick.
    if (shown.size() < tips.size())
        std::erase_if(tips, [&](const auto& tip) { return std::count(shown.begin(), shown.end(), tip->id) > 0; });
    else
        shown.clear();
    auto tip = tips[size_t(Random::Range(0, int(tips.size())))];
    shown.push_back(tip->id);
    loadTipsData.Save();
    return tip;
}
