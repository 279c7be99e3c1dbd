#pragma once

#include "game/ui/BaseDialog.h"

// Asks before gems are spent, and takes them together with what they pay for.
class CostDiamond : public BaseDialog {
public:
    struct Ware {
        std::string picture, num;  // num: how many, or how much
        std::string name = {};
        std::vector<Ware> beside = {};  // what the same price pays for, too
    };
    // What opens an event's second row, as it looks there
    static Ware GoldenPass(const std::string& picture = "shop/ticket");
    // One or several. Of a chest that stays closed it says why.
    static Ware Gift(const std::vector<ItemReawrdInfo>& gifts);
    // Whoever has too few gems is led to their shop instead, and none opens. The question closes together with what asks it;
    // if that stays longer than what is sold, say until when: Ask(…)->LastsWhile(…).
    static CostDiamond* Ask(const Ware& ware, int gems, const Component* asks, std::function<void()> give);
    // The same for what nothing else tells about: it opens for everybody, and leads to the shop when gems are short.
    static CostDiamond* Show(const Ware& ware, int gems, const Component* asks, std::function<void()> give);

    void UpdateView(const Ware& ware, int gems);
    void ClickBuyBtn();

    std::function<void()> callSure;

private:
    int m_gems = 0;
};
