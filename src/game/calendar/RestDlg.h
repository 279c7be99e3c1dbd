#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// Tells what has become of things that only counted in an event. They are paid already; the coins fly when it closes. Its
// layout is one of the template "restdialog", with the event's own words.
class RestDlg : public BaseDialog {
public:
    static Object* Open(const std::string& layout, const std::vector<ItemReawrdInfo>& left, const ItemReawrdInfo& coins);
    void InitUI() override;
    void OnDestroy() override;

private:
    std::vector<ItemReawrdInfo> m_left;
    ItemReawrdInfo m_coins;
};
