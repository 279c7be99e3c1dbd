#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/ItemReawrdInfo.h"

// One of several packs that an offer shows side by side, in the template "offercard" or "chaincard": what is in it, and a
// button that sells it or hands it out.
class OfferCard : public Component {
public:
    // One fills the card, two lie above each other, of three the first is the finest, and four are equal.
    void Show(const std::vector<ItemReawrdInfo>& goods);
    // One of these.
    void Sell(const std::string& price, const std::string& offer, const std::string& data, std::function<void()> bought);
    void GiveAway(std::function<void()> take);
    void Lock(int why, const std::string& price = {});  // a text that a tap tells
    // What comes with a purchase is locked until then.
    void GiveAwayIf(bool open, int why, std::function<void()> take) { open ? GiveAway(std::move(take)) : Lock(why); }
    void SetTaken();

    void ClickGift();

private:
    void SetSold(bool sold);
    void ShowOnly(const char* part, bool beckons);
    void ShowGift(const std::string& price, bool locked, std::function<void()> take);
    void PlayLockAni(const Object& closed);
    static void PlayBtnAni(Object& button, bool plays);

    std::function<void()> m_take;
};
