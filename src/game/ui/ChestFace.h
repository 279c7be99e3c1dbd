#pragma once

#include <string>

#include "engine/core/Component.h"

// A chest that is awake: it blinks, and in one of ten openings something tickles its nose. What is no chest, such as a parcel,
// keeps its own picture and gets the eyes.
class ChestFace : public Component {
public:
    static bool IsChest(const std::string& itemId);
    void Show(const std::string& itemId);
    // The plate with its name has its colour and its sign.
    static void ShowPlate(Object& plate, const std::string& itemId);
    // As it sleeps among its family
    static void ShowAsleep(Object& image, const std::string& itemId);
    // Something tickles it: gives what it says.
    int Itch();
    // The lid flies up.
    void Open();

private:
    Task Blink();

    Ref<Object> m_lid = Child("lid"), m_eyes = Child("eyes");
};
