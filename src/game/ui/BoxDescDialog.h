#pragma once

#include "game/ui/BaseDialog.h"

// What may be in a chest, group by group, and how likely each item is.
class BoxDescDialog : public BaseDialog {
public:
    void UpdateDescItem(const std::string& boxId);

private:
    void CreateItem(const std::string& namestr, const std::vector<std::string>& itemList);
};
