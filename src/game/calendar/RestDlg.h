#pragma once

#include <string>
#include <vector>

#include "game/core/EventManager.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// An event says goodbye, and what only counted in it hops out of its basket and comes down as coins. They are paid already, and
// the heap flies to its counter before the dialog closes. Its layout is one of the template "restdialog", with the event's own world, host and words.
class RestDlg : public BaseDialog {
public:
    static Object* Open(const std::string& layout, const std::vector<ItemReawrdInfo>& left, const ItemReawrdInfo& coins);
    void InitUI() override;
    void OnShow() override;
    void OnHide() override;
    void OnDestroy() override;
    void ClickClaim();

private:
    void ShowPurse(const EventData&);
    void Fly();
    void Hop(int hop, int hops, const std::string& picture);
    void Count(int landed, int hops);

    std::vector<ItemReawrdInfo> m_left;
    ItemReawrdInfo m_coins;
    Vec3 m_from;  // where the heap was seen last
    bool m_flown = false;
};
