#pragma once

#include <functional>
#include <string>

#include "game/core/ServerRecords.h"

// The game's door to the phone's own layer. It turns requests into calls by name, and the answers, which come by name in
// a later frame, into the callbacks that were handed over.
class AdManager {
public:
    // Takes the device's answers from now on.
    static void Listen();

    static void GetIsEuropeanUnion();
    // Settles the language at the first start; one that the player chose stays.
    static void SetDefaultLanguage(std::function<void()> call);
    static void TouristsNativeLogin(std::function<void()> call);
    static void VekLoginGame(std::function<void(Rec<VEKUserInfo>)> call, std::function<void(const std::string& code)> failCall);
    static void LoginBackCallNative();
    static void HideSplash();
    static void GameBuryingPoint(const std::string& point);

private:
    static void Answer(const std::string& method, const std::string& argument);
};
