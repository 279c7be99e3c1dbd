#pragma once

#include <functional>
#include <string>

class BaseDialog;
class Object;

// What it costs to end a wait at once: gems, or on some days coins.
class WaitPrice {
public:
    static bool InCoins();
    static int Of(int seconds);
    static std::string Icon() { return InCoins() ? "itemIcon/2015" : "itemIcon/2075"; }
    static bool CanPay(int seconds);
    // On the tag under a clock, as long as there is something to pay
    static void Show(Object& tag, int seconds);
    // Takes the price and calls back. When it is short the player is led to where there is more; nothing is taken before, nor
    // when the dialog that asks has closed meanwhile.
    static void Pay(BaseDialog& asks, int seconds, std::function<void()> paid);
};
