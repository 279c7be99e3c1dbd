#include "game/core/BoxModel.h"

#include <algorithm>

#include "game/core/Models.h"

[[maybe_unused]] static const bool s_model = Models::Add<BoxModel>(3);

BoxModel& BoxModel::Instance() {
    static BoxModel model;
    return model;
}

Rec<BoxStateInfo> BoxModel::GetBoxStateInfo(const std::string& localPos) const {
    for (const auto& info : m_boxList)
        if (info->localPos == localPos)
            return info;
    return nullptr;
}

void BoxModel::AddToBoxList(const Rec<BoxStateInfo>& info) {
    if (std::find(m_boxList.begin(), m_boxList.end(), info) == m_boxList.end())
        m_boxList.push_back(info);
    m_boxList.Save();
}

void BoxModel::RemoveFromList(const Rec<BoxStateInfo>& info) {
    std::erase(m_boxList, info);
    m_boxList.Save();
}
