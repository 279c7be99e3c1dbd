#include "game/core/BoxModel.h"

#include "engine/core/Lists.h"
#include "game/core/Models.h"

[[maybe_unused]] static const bool s_model = Models::Add<BoxModel>(3);

BoxModel& BoxModel::Instance() {
    static BoxModel model;
    return model;
}

Rec<BoxStateInfo> BoxModel::GetBoxStateInfo(const std::string& localPos) const {
    return First(m_boxList, [&](const auto& info) { return info->localPos == localPos; });
}

void BoxModel::AddToBoxList(const Rec<BoxStateInfo>& info) {
    if (!Holds(m_boxList, info))
        m_boxList.push_back(info);
    m_boxList.Save();
}

void BoxModel::RemoveFromList(const Rec<BoxStateInfo>& info) {
    std::erase(m_boxList, info);
    m_boxList.Save();
}
