#pragma once

#include <string>

#include "engine/widgets/ScrollView.h"
#include "game/core/ProgressRecords.h"
#include "game/ui/BaseDialog.h"

class OrderItem;
struct EventData;

// All orders of the storybook friends. The chosen friend stands beside them and says how it is going; another page has
// every meal that there is, a third what the player holds.
class OrderDialog : public BaseDialog {
public:
    void InitUI() override;
    void OnValueChanged(int page);
    void Select(const std::string& roleId);
    void ClickFriend(const std::string& roleId) { Select(roleId); }
    void ClickYiGuiBtn();

    std::string m_roleId;  // whose order comes first

private:
    struct Entry {
        Rec<OrderInfo> order;
        Ref<OrderItem> card;
        Ref<Object> face;
    };
    void UpdateView();
    void AddEntry(const Rec<OrderInfo>& order);
    static void UpdateFace(const Entry& entry, bool chosen);
    void ShowFriend();
    void OnDressed(const EventData&);
    Task EachSecond();

    std::vector<Entry> m_orderList;
    Ref<Object> m_card, m_face;  // the models of both rows
    Ref<ScrollView> m_cards = Child("view/shop/orderPanel/orders");
    std::string m_shown;         // who stands there
};
