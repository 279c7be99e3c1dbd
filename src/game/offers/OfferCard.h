#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/ItemReawrdInfo.h"

// One of several packs that an offer shows side by side, in the template "offercard": what is in it, and a button that sells
// it or hands it out.
class OfferCard : public Component {
public:
    void Show(const std::vector<ItemReawrdInfo>& goods);
    // One of these.
    void Sell(const std::string& price, const std::string& offer, const std::string& data, std::function<void()> bought);
    void GiveAway(std::function<void()> take);
    void Lock(int why);  // a text that a tap tells
    void SetTaken();

    void ClickGift();

private:
    void ShowOnly(const char* part);
    std::function<void()> m_take;
};
