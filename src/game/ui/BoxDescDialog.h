#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/ui/BaseDialog.h"

// What may be in a chest, group by group, and how likely each item is.
class BoxDescDialog : public BaseDialog {
public:
    void UpdateDescItem(const std::string& boxId);

private:
    using Group = std::vector<std::pair<std::string, std::string>>;  // items and their chances

    void AddGroup(const std::string& name, const std::vector<std::string>& items);
    void ShowGroups();

    std::vector<Group> m_groups;
    std::vector<std::string> m_names;
};
