/*
 * Finds, adds and removes opened chests by way of List and Save, which each board supplies;
 * BoxModel is the main map's.
 */
#include "game/core/BoxModel.h"

#include "engine/core/Lists.h"
#include "game/core/Models.h"

static const bool s_model = Models::Add<BoxModel>();

BoxModel& BoxModel::Instance() {
    static BoxModel model;
    return model;
}

Rec<BoxStateInfo> OpenChests::GetBoxStateInfo(const std::string& localPos) {
    return First(List(), [&](const auto& info) { return info->localPos == localPos; });
}

void OpenChests::AddToBoxList(const Rec<BoxStateInfo>& info) {
    if (!Holds(List(), info))
        List().push_back(info);
    // Also when it was already listed, so changes to its contents are written.
    Save();
}

void OpenChests::RemoveFromList(const Rec<BoxStateInfo>& info) {
    std::erase(List(), info);
    Save();
}
